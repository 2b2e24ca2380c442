/*
 * Requests to `volcado` that check a batch, tip goods at a point and tie the result to sales order
 * lines. The checks and the tipping are separate calls, and none of them triggers another, so the
 * caller decides the order and what a refusal stops. Small arguments go through `get`; the two
 * calls that tie order lines use `post`.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type { ColaVolcado } from '@tillora/common/traceability/volcado'
import type { Once } from '@/js/services/once'
import { volcado } from '../resources'

/**
 * The lines are turned into one JSON text because they go as a named parameter of `get`, whereas
 * the `post` calls below hand over the array itself.
 */
export const callComprobarCompatibilidadVolcadoAPedido = (idPartida: number, lineas: LineaPedidoVenta[]) =>
  volcado.get<Respuesta>('/ComprobarCompatibilidadVolcadoAPedido', {
    idPartida,
    listaLineasPedidoVenta: JSON.stringify(lineas),
  })

/** A refusal means that older batches are waiting. */
export const callComprobarExistenciaPartidasAnterioresParaVolcado = (
  idPartida: number,
  idArticuloNumeroSerie: number,
) => volcado.get<Respuesta>('/ComprobarExistenciaPartidasFechaPrevia', { idPartida, idArticuloNumeroSerie })

export const callVolcarTodaLaMercanciaArticuloNumeroSerie = (
  idLineaProduccion: number,
  idPuntoVolcado: number,
  idArticuloNumeroSerie: number,
  idProceso: number,
) =>
  volcado.get<Respuesta<ColaVolcado[]>>('/VolcarTodaLaMercanciaArticuloNumeroSerie', {
    idLineaProduccion,
    idPuntoVolcado,
    idArticuloNumeroSerie,
    idProceso,
  })

export const callVolcarMercancia = (
  idLineaProduccion: number,
  idPuntoVolcado: number,
  idPartida: number,
  idUnidadLogistica: number,
  cantidadEnvases: number,
) =>
  volcado.get<Once<Respuesta>>('/VolcarMercancia', {
    idLineaProduccion,
    idPuntoVolcado,
    idPartida,
    idUnidadLogistica,
    cantidadEnvases,
  })

export const callVolcarPartidaCompleta = (idPuntoVolcado: number, idPartida: number) =>
  volcado.get<Respuesta>('/VolcarPartidaCompleta', { idPuntoVolcado, idPartida })

/**
 * The two ids go in the second argument and the bare array of lines in the third, so the ids are
 * not part of what is sent as the list.
 */
export const callAsociarLineasPedidoVentaVolcadoXUnidadLogistica = (
  idPuntoVolcado: number,
  idUnidadLogistica: number,
  lineas: LineaPedidoVenta[],
) =>
  volcado.post<Respuesta>(
    '/AsociarLineasPedidoVentaVolcadoXUnidadLogistica',
    { idPuntoVolcado, idUnidadLogistica },
    lineas,
  )

/**
 * The capitals in the parameter names matter: the shorthand makes them the keys of the object
 * sent.
 */
export const callAsociarVolcadosXLineasPedidoVenta = (
  LineasPedidoVenta: LineaPedidoVenta[],
  ColasVolcado: ColaVolcado[],
) => volcado.post<Respuesta>('/AsociarVolcadosXLineasPedidoVenta', {}, { LineasPedidoVenta, ColasVolcado })
