import type { ReservaDePedido } from '@tillora/common/sales/pedidoVenta'
import type { ErpCall } from '@/composables/useErpCall'
import { callReservations } from '@/js/services/salesOrders/salesOrders'

/** Undefined when they cannot be had, which is not told: the orders are of use without them. */
export async function loadReservas(erp: ErpCall, idsPedido: number[]) {
  const respuesta = await erp.readReply(() => callReservations(idsPedido.join()), {
    background: true,
    latest: 'reservas',
  })
  return respuesta?.Valor ? (respuesta.Tag ?? []) : undefined
}

/** How much of what is reserved has been made. */
export function percentageOf(reservas: ReservaDePedido[] = []) {
  const made = reservas.reduce((sum, reserva) => sum + reserva.CantidadEnvaseRealizadoReal, 0)
  const total = reservas.reduce((sum, reserva) => sum + reserva.CantidadTotal, 0)
  return total ? Math.round((made * 100) / total) : 0
}
