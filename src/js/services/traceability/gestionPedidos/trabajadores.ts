/*
 * Reads and saves the number of workers on a production line, either for the line as a whole or
 * for one order line on it. The calls for an order line add its id and that of the production
 * part, and the three ids together pick the workforce concerned. Saving and deleting go through
 * `get`, like the reads. To delete an interval, list the intervals first, since the start of the
 * chosen one is part of the request.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { IntervaloNumeroTrabajadores } from '@tillora/common/traceability/planificacion'
import type { ConId } from '@tillora/common/entidad'
import { gestionPedidos } from '../resources'

// `momento` is local time as "d/M/yyyy H:m:s", without leading zeros.

export const callObtenerDatosDeTrabajadoresQueIntervienenEnLineaProduccion = (
  idLineaProduccion: number,
  momento: string,
) =>
  gestionPedidos.get<Respuesta<ConId[]>>('/DatosDeTrabajadoresQueIntervienenEnLineaProduccion', {
    idLineaProduccion,
    momento,
  })

/**
 * Gives just the count, where the call above gives records with ids for the same line and moment.
 */
export const callObtenerNumeroDeTrabajadoresQueIntervienenEnLineaProduccion = (
  idLineaProduccion: number,
  momento: string,
) =>
  gestionPedidos.get<Respuesta<number>>('/NumeroDeTrabajadoresQueIntervienenEnLineaProduccion', {
    idLineaProduccion,
    momento,
  })

/**
 * `momento` is passed on as text without a check, so the caller has to format it: seven seconds
 * past 9:05 is written 9:5:7.
 */
export const callGuardarNumeroTrabajadoresLinea = (
  idLineaProduccion: number,
  numeroTrabajadores: number,
  momento: string,
) =>
  gestionPedidos.get<Respuesta>('/GuardarNumeroTrabajadoresLinea', {
    idLineaProduccion,
    numeroTrabajadores,
    momento,
  })

export const callObtenerUltimosIntervalosLineaProduccionNumeroTrabajadores = (
  idLineaProduccion: number,
  numeroIntervalosConsulta: number,
) =>
  gestionPedidos.get<Respuesta<IntervaloNumeroTrabajadores[]>>(
    '/UltimosIntervalosLineaProduccionNumeroTrabajadores',
    { idLineaProduccion, numeroIntervalosConsulta },
  )

export const callObtenerNumeroDeTrabajadoresLineaPedidoVentaProduccion = (
  idLineaProduccion: number,
  idLineaPedidoVenta: number,
  idParteProduccion: number,
  momento: string,
) =>
  gestionPedidos.get<Respuesta<number>>('/NumeroDeTrabajadoresLineaPedidoVentaProduccion', {
    idLineaProduccion,
    idLineaPedidoVenta,
    idParteProduccion,
    momento,
  })

/**
 * Four numbers stand in a row, so the compiler can't catch two that are swapped. The order is
 * line, order line, part, then the count.
 */
export const callGuardarNumeroTrabajadoresLineaPedidoVentaProduccion = (
  idLineaProduccion: number,
  idLineaPedidoVenta: number,
  idParteProduccion: number,
  numeroTrabajadores: number,
  momento: string,
) =>
  gestionPedidos.get<Respuesta>('/GuardarNumeroTrabajadoresLineaPedidoVentaProduccion', {
    idLineaProduccion,
    idLineaPedidoVenta,
    idParteProduccion,
    numeroTrabajadores,
    momento,
  })

/**
 * Takes no moment and no limit, unlike the query for the whole line, which asks for a number of
 * intervals.
 */
export const callObtenerIntervalosNumeroTrabajadoresLineaPedidoVentaProduccion = (
  idLineaProduccion: number,
  idLineaPedidoVenta: number,
  idParteProduccion: number,
) =>
  gestionPedidos.get<Respuesta<IntervaloNumeroTrabajadores[]>>(
    '/IntervalosNumeroTrabajadoresLineaPedidoVentaProduccion',
    { idLineaProduccion, idLineaPedidoVenta, idParteProduccion },
  )

/** Here `momento` is the interval's `HoraInicio`. */
export const callEliminarIntervaloFuerzaTrabajo = (
  idLineaProduccion: number,
  idLineaPedidoVenta: number,
  idParteProduccion: number,
  momento: string,
) =>
  gestionPedidos.get<Respuesta>('/EliminarIntervaloFuerzaTrabajo', {
    idLineaProduccion,
    idLineaPedidoVenta,
    idParteProduccion,
    momento,
  })
