import { EliminacionReservaClienteInterno, type EstadoPaleParaCarga } from '@tillora/common/sales/expedicion'
import type { PedidoVenta } from '@tillora/common/traceability/pedido'
import { numberOf } from '../ordenCarga'

export const isForOtherPedido = (
  { PedidoVentaReserva: other }: EstadoPaleParaCarga,
  pedido?: PedidoVenta | null,
) => !!pedido && !!other && numberOf(other) !== numberOf(pedido)

/** Where a read pallet stands, seen from a line of this loading order and, if any, this sales order. */
export function verdictOf(estado: EstadoPaleParaCarga, idOrdenCarga: number, pedido?: PedidoVenta | null) {
  const isHere = estado.OrdenCargaReserva?.Id === idOrdenCarga
  if (estado.CargadoOrdenCarga) return isHere ? 'loadedHere' : 'loadedElsewhere'
  if (estado.ReservadoOrdenCarga) return isHere ? 'reservedHere' : 'reservedElsewhere'
  return isForOtherPedido(estado, pedido) ? 'forOtherPedido' : 'free'
}

/** Whether the house's rule lets the reservation of an internal customer go. */
export function mayDropInternalReserva(
  { PedidoVentaReserva }: EstadoPaleParaCarga,
  rule: number | null | undefined,
) {
  const { ClienteInterno, ProveedorRelacionado } = PedidoVentaReserva?.Cliente ?? {}
  const { Siempre, SinGeneracionDeDocumentosAutomaticos } = EliminacionReservaClienteInterno
  return (
    !!ClienteInterno &&
    (rule === Siempre || (rule === SinGeneracionDeDocumentosAutomaticos && !ProveedorRelacionado))
  )
}
