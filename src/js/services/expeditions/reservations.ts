/*
 * Reserves pallets for loading orders or sales order lines, moves and releases those reservations,
 * and lists them. `reserve` and `release` make functions that take the same three ids in the same
 * order. All three are plain numbers, so the compiler does not notice when two are swapped.
 */
import type { Respuesta, RespuestaValidacion } from '@tillora/common/respuesta'
import type { ReservaPaleLineaPedidoVenta } from '@tillora/common/sales/expedicion'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { asList } from '@/js/services/api'
import { del, get, post } from './resource'

// Here `idLineaOrdenCarga` is the id of a pallet slot, not of its line.

const reserve =
  (path: string) => (idArticuloNumeroSerie: number, idLineaOrdenCarga: number, idOrdenCarga: number) =>
    post<RespuestaValidacion>(path, { idArticuloNumeroSerie, idLineaOrdenCarga, idOrdenCarga }, null)

/**
 * Sends the same ids as `reserve`, but as a deletion and without a body.
 */
const release =
  (path: string) => (idArticuloNumeroSerie: number, idLineaOrdenCarga: number, idOrdenCarga: number) =>
    del<unknown>(path, { idArticuloNumeroSerie, idLineaOrdenCarga, idOrdenCarga })

export const callReservarPaleXOrdenCarga = reserve('/ReservarPaleXOrdenCarga')

export const callReservarPaleXOrdenCargaSinPedido = reserve('/ReservarPaleXOrdenCargaSinPedido')

export const callBorrarReservaXOrdenCarga = release('/BorrarReservaXOrdenCarga')

/**
 * Counterpart of `callReservarPaleXOrdenCargaSinPedido`; the variant without a sales order has its
 * own path for both steps.
 */
export const callBorrarReservaXOrdenCargaSinPedido = release('/BorrarReservaXOrdenCargaSinPedido')

/**
 * Sends only the serial number's id, and no target expedition.
 */
export const callMoveReservedPalletDifferentExpedition = (serialNumberId: number) =>
  post<Respuesta>('/MoveReservedPalletDifferentExpedition', { serialNumberId }, null)

/** Without those whose pallet the ERP no longer has: nothing could be done with them. */
export async function callReservedSerialNumbersXSalesOrderLines(idLineaPedidoVenta: number) {
  const path = '/ReservasPalesXLineaPedidoVenta'
  // `asList` comes first, because the filter below needs an array.
  const reservas = await asList(get<ReservaPaleLineaPedidoVenta[]>(path, { idLineaPedidoVenta }))
  return reservas.filter(({ UnidadContenedora }) => UnidadContenedora)
}

/**
 * The object is the request body as it stands, so its member names are part of what the ERP
 * receives.
 */
export const callReservePaleOnSalesOrderLine = (reservation: {
  ContainerUnit: UnidadContenedora
  SalesOrderLine: LineaPedidoVenta
  DeleteOtherReserves: boolean
}) => post<Respuesta>('/ReservarPaleEnLineaPedido', {}, reservation)
