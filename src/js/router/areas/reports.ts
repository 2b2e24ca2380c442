import type { PageRoute } from '@/js/common/pageStack'

export default [
  { path: '/display-report/', page: () => import('@/pages/reports/DisplayReportPage.vue') },
] satisfies PageRoute[]
