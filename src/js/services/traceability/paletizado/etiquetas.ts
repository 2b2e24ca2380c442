/*
 * Requests the printing of labels for pallets and for batches, naming the palletizing point in
 * each request. The key of that point is spelled in two ways, so copy it from the matching call.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import { paletizado } from '../resources'

/**
 * Shares its endpoint with the function below. The key sent tells them apart: the logistic unit
 * here, the pallet's serial number there.
 */
export const callImprimirEtiquetaPale = (idUnidadLogistica: number, idPuntoDePaletizado: number) =>
  paletizado.get<Respuesta>('/ImprimirEtiquetaPaleParaProcesoDePaletizado', {
    idUnidadLogistica,
    idPuntoDePaletizado,
  })

export const callImprimirEtiquetaPaleParaProcesoDePaletizado = (
  idNumeroSeriePale: number,
  idPuntoDePaletizado: number,
) =>
  paletizado.get<Respuesta>('/ImprimirEtiquetaPaleParaProcesoDePaletizado', {
    idNumeroSeriePale,
    idPuntoDePaletizado,
  })

export const callImprimirEtiquetaPartidaDePale = (
  idPartida: number,
  idUnidadLogistica: number,
  idPuntoPaletizado: number,
) =>
  paletizado.get<Respuesta>('/ImprimirEtiquetaPartidaDePale', {
    idPartida,
    idUnidadLogistica,
    idPuntoPaletizado,
  })

export const callImprimirEtiquetaIncluirPartidaEnPaleDePuntoPaletizado = (
  idPuntoPaletizado: number,
  idPartida: number,
  idEnvase: number,
  cantidadKilos: number,
  cantidadEnvases: number,
) =>
  paletizado.get<Respuesta>('/ImprimirEtiquetaIncluirPartidaEnPaleDePuntoPaletizado', {
    idPuntoPaletizado,
    idPartida,
    idEnvase,
    cantidadKilos,
    cantidadEnvases,
  })
