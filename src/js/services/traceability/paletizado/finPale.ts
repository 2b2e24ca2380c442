/*
 * Finishes the pallet at a palletizing point, with variants that differ in what the caller knows:
 * nothing more than the line, a destination, the bar code of the last box, or the goods on the
 * pallet. It also confirms precalibrated pallets. The two calls that carry goods use `post`, with
 * ids and flags in the query and the goods as the body; the others put all their values in the
 * query through `get`.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type { Once } from '@/js/services/once'
import { paletizado } from '../resources'

/**
 * Passes neither a destination nor a print flag; the variant below requires both.
 */
export const callFinalizarPale = (
  idPuntoPaletizado: number,
  idLineaProduccion: number,
  tipoDeFinAtendiendoAPlanificacion: boolean,
) =>
  paletizado.get<Respuesta>('/FinalizarPale', {
    idPuntoPaletizado,
    idLineaProduccion,
    tipoDeFinAtendiendoAPlanificacion,
  })

/** `Mensaje` is a plain text or null, on success too. */
export const callFinalizarPaleEnUbicacion = (
  idPuntoPaletizado: number,
  idLineaProduccion: number,
  tipoDeFinAtendiendoAPlanificacion: boolean,
  idUbicacionDestinoPale: number,
  imprimirEtiqueta: boolean,
) =>
  paletizado.get<Respuesta>('/FinalizarPaleEnUbicacion', {
    idPuntoPaletizado,
    idLineaProduccion,
    tipoDeFinAtendiendoAPlanificacion,
    idUbicacionDestinoPale,
    imprimirEtiqueta,
  })

/**
 * Sends no line and no planning flag: the point and the bar code are the whole request.
 */
export const callFinalizarPaleConLecturaUltimoBulto = (
  idPuntoPaletizado: number,
  codigoBarrasArticuloElaborado: string,
) =>
  paletizado.get<Respuesta>('/FinalizarPaleConLecturaUltimoBulto', {
    idPuntoPaletizado,
    codigoBarrasArticuloElaborado,
  })

/** `Codigo` 301: the line has reserved pallets, and `Mensaje` is a question for the user. */
export const callFinalizarPaleConInformacionDeExistencias = (
  idPuntoPaletizado: number,
  idArticuloTipoPale: number,
  idPedidoVenta: number,
  idLineaPedidoVenta: number,
  existenciasDelPale: MercanciaIncluidaEnPale[],
  verificarReservaDePalesAntesDeGeneraNuevoPaleDePedido: boolean,
) =>
  paletizado.post<Once<Respuesta<UnidadContenedora>>>(
    '/FinalizarPaleConInformacionDeExistencias',
    {
      idPuntoPaletizado,
      idArticuloTipoPale,
      idPedidoVenta,
      idLineaPedidoVenta,
      verificarReservaDePalesAntesDeGeneraNuevoPaleDePedido,
    },
    existenciasDelPale,
  )

/**
 * For a reworked pallet. It drops the pallet type, the order and the order line that the call
 * above needs, and sends `idAnsRetrabajado` and the mode by kilos instead. The goods have the same
 * row type in both calls, and so does the reply.
 */
export const callFinalizarPaleRetrabajoConInformacionDeExistencias = (
  idPuntoPaletizado: number,
  idAnsRetrabajado: number,
  existenciasDelPale: MercanciaIncluidaEnPale[],
  modoRetrabajoPorKilos: boolean,
) =>
  paletizado.post<Once<Respuesta<UnidadContenedora>>>(
    '/FinalizarPaleRetrabajoConInformacionDeExistencias',
    { idPuntoPaletizado, idAnsRetrabajado, modoRetrabajoPorKilos },
    existenciasDelPale,
  )

/** `idUnidadLogistica` 0 asks for a new pallet. */
export const callConfirmarPalePrecalibrado = (
  idPuntoPaletizado: number,
  idLineaProduccion: number,
  idUnidadLogistica: number,
  idEnvase: number,
  idPartidaEntrada: number,
  idPale: number,
  idProducto: number,
  numCajas: number,
  pesoNetoNormalizado: number,
  confirmadaUbicacionPorDefecto: boolean,
) =>
  paletizado.get<Once<Respuesta>>('/ConfirmarPalePrecalibrado', {
    idPuntoPaletizado,
    idLineaProduccion,
    idUnidadLogistica,
    idEnvase,
    idPartidaEntrada,
    idPale,
    idProducto,
    numCajas,
    pesoNetoNormalizado,
    confirmadaUbicacionPorDefecto,
  })
