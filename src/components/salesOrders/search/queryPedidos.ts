import { markRaw } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { callObtenerPedidoVentaFecha } from '@/js/services/salesOrders/lookups'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { entorno } from '@/js/stores/entorno'
import { sellerSubjectId } from '../salesOrderKinds'
import { groupByCustomer, NO_FILTERS } from './pedidoFilters'

/** Runs the store's search and leaves its groups there. Undefined when it fails. */
export async function queryPedidos(erp: Pick<ErpCall, 'read'>, preloader: string) {
  const store = useAppOrdersStore()
  const filtros = { ...NO_FILTERS, ...store.filters }
  store.salesOrderListByday = null
  const pedidos = await erp.read(
    () =>
      callObtenerPedidoVentaFecha(filtros, entorno()?.Centro?.Id, entorno()?.Empresa?.Id, sellerSubjectId()),
    { preloader, latest: 'pedidos' },
  )
  // Raw, or every change of the store would walk through a season's orders.
  if (pedidos) store.salesOrderListByday = markRaw(groupByCustomer(pedidos))
  return pedidos
}
