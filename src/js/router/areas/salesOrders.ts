/*
 * Holds the sales order routes, from the query page to the pages for a new order and its lines.
 * Only '/commercialisation/salesOrder/frmSalesOrder' has a form; the others have just a path and a
 * page. Final slashes vary, but the uniqueness test ignores them.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { Commercialisation } = ModuleProcessMappings
/**
 * Two paths lead to this page, one with a form and one without. Sharing the loader keeps both on
 * the same component.
 */
const queryOrders = () => import('@/pages/salesOrders/QueryOrders.vue')

export default [
  {
    path: '/commercialisation/salesOrder/frmSalesOrder',
    page: queryOrders,
    form: { module: Commercialisation, ...Commercialisation.Processes.SalesOrders },
  },
  { path: '/QueryOrders', page: queryOrders },
  { path: '/orderInquiry/', page: () => import('@/pages/salesOrders/OrderInquiry.vue') },
  { path: '/orderDetail/', page: () => import('@/pages/salesOrders/OrderDetail.vue') },
  { path: '/frmNewOrder', page: () => import('@/pages/salesOrders/FrmNewOrder.vue') },
  {
    path: '/frmOtherOrderInformation',
    page: () => import('@/pages/salesOrders/FrmOtherOrderInformation.vue'),
  },
  {
    path: '/frmSelectCompleteOrMixt/',
    page: () => import('@/pages/salesOrders/FrmSelectCompleteOrMixt.vue'),
  },
  {
    path: '/frmOrderCompleteProducto',
    page: () => import('@/pages/salesOrders/FrmOrderCompleteProducto.vue'),
  },
  { path: '/newMixtedOrderLine/', page: () => import('@/pages/salesOrders/NewMixtedOrderLine.vue') },
  { path: '/frmNewTextOrderLine/', page: () => import('@/pages/salesOrders/FrmNewTextOrderLine.vue') },
] satisfies PageRoute[]
