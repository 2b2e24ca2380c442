import type { PageRoute } from '@/js/common/pageStack'

export const productionRoutes: PageRoute[] = []
