import type { PageRoute } from '@/js/common/pageStack'

export const shellRoutes: PageRoute[] = [{ path: '/', page: () => import('@/pages/shell/HomePage.vue') }]
