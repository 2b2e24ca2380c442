import { markRaw } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { findPedidos } from '../order/pedidoInErp'
import { groupByCustomer } from './pedidoFilters'

/** Runs the store's search and leaves its groups there. Undefined when it fails. */
export async function queryPedidos(erp: Pick<ErpCall, 'read'>, preloader: string) {
  const store = useAppOrdersStore()
  const filtros = { ...store.filters }
  store.salesOrderListByday = null
  const pedidos = await erp.read(() => findPedidos(filtros), { preloader, latest: 'pedidos' })
  // Raw, or every change of the store would walk through a season's orders.
  if (pedidos) store.salesOrderListByday = markRaw(groupByCustomer(pedidos))
  return pedidos
}
