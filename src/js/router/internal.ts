/*
 * Declares a route to a component gallery page, imported on demand.
 */
import type { PageRoute } from '@/js/common/pageStack'

export const internalRoutes: PageRoute[] = [
  { path: '/testComponent', page: () => import('@/pages/internal/gallery/TestComponent.vue') },
]
