/*
 * Starts, creates, looks up, deletes, tags and moves pallets in progress by sending flat
 * parameters to the palletizing resource. A pallet enters either through the start call, which
 * names an order line, or through the generate call, which names the pallet type, packaging,
 * quantity, brand and product instead. That choice carries over to deletion: a pallet without
 * order at point 5 is deleted with 5, 0, 0, 0. Parameter names double as request keys, so renaming
 * one changes the request.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { PaleActivoEnLinea, PaleSinPedidoPlanificado } from '@tillora/common/traceability/paletizado'
import { paletizado } from '../resources'

/** `Codigo` 301: the line has reserved pallets, and `Mensaje` is a question for the user. */
export const callIniciarPale = (
  idPuntoPaletizado: number,
  idLineaProduccion: number,
  idLineaPedidoVenta: number,
  verificarPalesPlanificadosReservados: boolean,
) =>
  paletizado.get<Respuesta>('/IniciarPale', {
    idPuntoPaletizado,
    idLineaProduccion,
    idLineaPedidoVenta,
    verificarPalesPlanificadosReservados,
  })

/**
 * Seven numbers in a row, which the compiler cannot tell apart: check the order at the call site
 * when adding or moving one.
 */
export const callGenerarPaleSinAsociarAPedidoPlanificado = (
  idPuntoPaletizado: number,
  idLineaProduccion: number,
  idArticuloTipoPale: number,
  idArticuloTipoEnvase: number,
  cantidadEnvasesPorPalet: number,
  idMarca: number,
  idArticuloProducto: number,
) =>
  paletizado.get<Respuesta>('/GenerarPaleSinAsociarAPedidoPlanificado', {
    idPuntoPaletizado,
    idLineaProduccion,
    idArticuloTipoPale,
    idArticuloTipoEnvase,
    cantidadEnvasesPorPalet,
    idMarca,
    idArticuloProducto,
  })

/** A refusal means that there is none. */
export const callObtenerPaleActivoSinPedidoPlanificado = (idPuntoDePaletizado: number) =>
  paletizado.get<Respuesta<PaleSinPedidoPlanificado>>('/PaleActivoSinPedidoPlanificado', {
    idPuntoDePaletizado,
  })

/**
 * Asks by line, not by point, and the payload is a list because several pallets can be active at
 * once.
 */
export const callObtenerPalesActivosEnLineaProduccion = (idLineaProduccion: number) =>
  paletizado.get<Respuesta<PaleActivoEnLinea[]>>('/PalesActivosEnLineaProduccion', { idLineaProduccion })

/** For a pallet without order the last three are 0. */
export const callEliminarPaleEnCursoEnPuntoPaletizado = (
  idPuntoPaletizado: number,
  idLineaPedido: number,
  idPartesProduccionPrevistoSalidaPuntoPaletizado: number,
  idOrdenProduccion: number,
) =>
  paletizado.get<Respuesta>('/EliminarPaleEnCursoEnPuntoPaletizado', {
    idPuntoPaletizado,
    idLineaPedido,
    idPartesProduccionPrevistoSalidaPuntoPaletizado,
    idOrdenProduccion,
  })

/**
 * The serial number id may be left out, and the tag is passed on as text or number, just as it was
 * read.
 */
export const callAsignarTagNFCPorPale = (tag: string | number, idNumeroSerie?: number) =>
  paletizado.get<Respuesta>('/AsignarTagNFCPorPale', { tag, idNumeroSerie })

/**
 * The source is an `idAns` and the destination an `idPP`. Both are plain numbers, so swapping them
 * compiles.
 */
export const callMoverPalePuntoPaletizadoParaRetrabajarlo = (idAnsOrigen: number, idPPDestino: number) =>
  paletizado.get<Respuesta>('/MoverPalePuntoPaletizadoParaRetrabajarlo', { idAnsOrigen, idPPDestino })
