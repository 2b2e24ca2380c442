/*
 * Routes a single internal gallery page, imported on demand, without a `form`.
 */
import type { PageRoute } from '@/js/common/pageStack'

export default [
  { path: '/testComponent', page: () => import('@/pages/internal/gallery/TestComponent.vue') },
] satisfies PageRoute[]
