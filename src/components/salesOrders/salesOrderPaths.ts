/**
 * Route paths of the sales order pages, which other code opens by key through the page stack.
 */
export const SALES_ORDER_PATHS = {
  search: '/commercialisation/salesOrder/frmSalesOrder',
  inquiry: '/orderInquiry/',
  detail: '/orderDetail/',
  header: '/frmNewOrder',
  otherInformation: '/frmOtherOrderInformation',
  complete: '/frmOrderCompleteProducto',
  mixed: '/newMixtedOrderLine/',
  text: '/frmNewTextOrderLine/',
}
