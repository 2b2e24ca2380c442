/*
 * Routes the home page of the inventory regularization and its counting page, both imported on
 * demand.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { Warehouse } = ModuleProcessMappings

export default [
  {
    path: '/warehouse/inventoryRegularization/frmInventoryRegularizationHome',
    // The process is spread after `module`, so a member of that name in it would win.
    page: () => import('@/pages/inventory/FrmInventoryRegularizationHome.vue'),
    form: { module: Warehouse, ...Warehouse.Processes.InventoryRegularization },
  },
  {
    path: '/warehouse/inventoryRegularization/frmInventoryRegularizationAndCount',
    page: () => import('@/pages/inventory/FrmInventoryRegularizationAndCount.vue'),
  },
] satisfies PageRoute[]
