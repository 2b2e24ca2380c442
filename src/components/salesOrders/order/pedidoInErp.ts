import { findRecord } from '@tillora/common/entidad'
import type { FiltrosPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { callObtenerPedidoVentaFecha } from '@/js/services/salesOrders/lookups'
import { entorno } from '@/js/stores/entorno'
import { formatDayToISO } from '@/js/utils/date'
import { sellerSubjectId } from '../salesOrderKinds'
import { NO_FILTERS } from '../search/pedidoFilters'
import { newIdsOf } from './pedidoInHand'

/** As a search by order dates: an order that is asked for by its number may have any day of delivery by now. */
const onAnyDay = ({ fechaInicio, fechaFin }: Partial<FiltrosPedidoVenta>) => ({
  fechaInicio: fechaInicio ?? '2000-01-01',
  fechaFin: fechaFin ?? '2070-12-31',
  fechaInicioEntrega: null,
  fechaFinEntrega: null,
})

export async function findPedidos(filtros: Partial<FiltrosPedidoVenta>) {
  const pedidos = await callObtenerPedidoVentaFecha(
    { ...NO_FILTERS, ...filtros, ...(filtros.id_Pedido && onAnyDay(filtros)) },
    entorno()?.Centro?.Id,
    entorno()?.Empresa?.Id,
    sellerSubjectId(),
  )
  // The ERP may send null.
  for (const pedido of pedidos) pedido.lineasPedidoVenta ??= []
  return pedidos
}

/** Null when it is gone. */
export const fetchPedido = async (id: number) => findRecord(await findPedidos({ id_Pedido: id }), { Id: id })

/** The reply to a new order does not tell its id: it is the last one that has what was sent, and the least besides. */
export async function fetchSaved(sent: PedidoVenta) {
  if (sent.Id) return fetchPedido(sent.Id)
  const day = formatDayToISO(sent.FechaEntrega)
  const found = await findPedidos({
    id_Cliente: sent.Cliente?.Id ?? null,
    fechaInicioEntrega: day,
    fechaFinEntrega: day,
  })
  return (
    found
      .filter(({ Referencia }) => (Referencia ?? '').trim() === (sent.Referencia ?? '').trim())
      .filter(pedido => newIdsOf(sent, pedido))
      .toSorted((a, b) => a.lineasPedidoVenta.length - b.lineasPedidoVenta.length || b.Id - a.Id)[0] ?? null
  )
}
