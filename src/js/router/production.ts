/*
 * Lists two palletizing routes with only path and page; areas/palletizing.ts declares the same
 * paths with their forms.
 */
import type { PageRoute } from '@/js/common/pageStack'

export const productionRoutes: PageRoute[] = [
  {
    path: '/production/traceability/palletizing/FrmPalletizingHome',
    page: () => import('@/pages/production/traceability/palletizing/FrmPalletizingHome.vue'),
  },
  {
    path: '/production/traceability/palletizing/FrmWeighingSystem',
    page: () => import('@/pages/production/traceability/palletizing/FrmWeighingSystem.vue'),
  },
]
