import type { PageRoute } from '@/js/common/pageStack'

export default [
  {
    path: '/warehouse/inventoryRegularization/frmInventoryRegularizationHome',
    page: () => import('@/pages/inventory/FrmInventoryRegularizationHome.vue'),
  },
  {
    path: '/warehouse/inventoryRegularization/frmInventoryRegularizationAndCount',
    page: () => import('@/pages/inventory/FrmInventoryRegularizationAndCount.vue'),
  },
] satisfies PageRoute[]
