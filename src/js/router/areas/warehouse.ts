/*
 * Holds the warehouse routes: item location, and an index with a details page for each of shopping
 * and sales locations. The index pages and the item location page carry a Warehouse form, while
 * the details pages have none.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { Warehouse } = ModuleProcessMappings

export default [
  {
    path: '/warehouse/manageItemLocation/frmManageItemLocationHome',
    // Its Name is written out here, where the index pages below spread theirs from
    // Warehouse.Processes.
    page: () => import('@/pages/warehouse/manageItemLocation/FrmManageItemLocationHome.vue'),
    form: { module: Warehouse, Name: 'Movimientos de Mercancía' },
  },
  {
    path: '/warehouse/manageShoppingLocation/frmManageShoppingLocation',
    page: () => import('@/pages/warehouse/manageShoppingLocation/FrmManageShoppingLocationIndex.vue'),
    form: { module: Warehouse, ...Warehouse.Processes.ManageShoppingLocation },
  },
  {
    path: '/warehouse/manageShoppingLocation/frmManageShoppingLocationDetails',
    // Has no form, so it is not expected in the demo menu; the same holds for the sales details.
    page: () => import('@/pages/warehouse/manageShoppingLocation/FrmManageShoppingLocationDetails.vue'),
  },
  {
    path: '/warehouse/manageSalesLocation/frmManageSalesLocation',
    page: () => import('@/pages/warehouse/manageSalesLocation/FrmManageSalesLocationIndex.vue'),
    form: { module: Warehouse, ...Warehouse.Processes.ManageSalesLocation },
  },
  {
    path: '/warehouse/manageSalesLocation/frmManageSalesLocationDetails',
    page: () => import('@/pages/warehouse/manageSalesLocation/FrmManageSalesLocationDetails.vue'),
  },
] satisfies PageRoute[]
