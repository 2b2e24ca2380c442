/*
 * Holds the route that displays a report, imported on demand.
 */
import type { PageRoute } from '@/js/common/pageStack'

export const reportRoutes: PageRoute[] = [
  { path: '/display-report/', page: () => import('@/pages/reports/DisplayReportPage.vue') },
]
