/*
 * Requests to `volcado` for goods that can be taken back: lookups of what is recoverable, the
 * recoveries themselves, a print and the discards entry. Each function hands its arguments on
 * unchecked and returns what `get` gives. The argument names double as the parameter names sent,
 * through the shorthand properties, so renaming one changes the request. Nothing is kept here
 * between calls.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { ElementoRecuperable, ElementoRecuperar } from '@tillora/common/traceability/volcado'
import type { Once } from '@/js/services/once'
import { volcado } from '../resources'

export const callObtenerElementosRecuperablesDeUnaPartida = (
  idPuntoVolcado: number,
  idPartida: number,
  numeroSerie: string | undefined,
) =>
  volcado.get<Respuesta<ElementoRecuperable[]>>('/ElementosRecuperablesDeUnaPartida', {
    idPuntoVolcado,
    idPartida,
    numeroSerie,
  })

export const callObtenerElementosRecuperablesArticuloNumeroSerie = (
  idPuntoVolcado: number,
  idNumeroSerie: number,
) =>
  volcado.get<Respuesta<ElementoRecuperable[]>>('/ElementosRecuperablesArticuloNumeroSerie', {
    idPuntoVolcado,
    idNumeroSerie,
  })

export const callObtenerDatosPartidasOrigenDeUnaUnidadLogistica = (idUnidadLogistica: number) =>
  volcado.get<Respuesta<UnidadContenedora>>('/DatosPartidasOrigenDeUnaUnidadLogistica', { idUnidadLogistica })

/**
 * Boxes and kilos are passed side by side; neither is worked out from the other here, so the
 * caller has to keep them consistent. The reply type is wrapped in `Once`, which the recovery by
 * logistic unit below does not have.
 */
export const callRecuperarMercanciaVolcada = (
  idLineaProduccion: number,
  idPuntoVolcado: number,
  idPartida: number,
  numeroSerie: string | null | undefined,
  idColaVolcado: number,
  numeroDeCajasRecuperar: number,
  cantidadKilosRecuperar: number,
) =>
  volcado.get<Once<Respuesta>>('/RecuperarMercanciaVolcada', {
    idLineaProduccion,
    idPuntoVolcado,
    idPartida,
    numeroSerie,
    idColaVolcado,
    numeroDeCajasRecuperar,
    cantidadKilosRecuperar,
  })

/**
 * The path sent ends in `ArticuloNumeroSerie`, unlike this name. `get` takes only named parameters
 * here, so the elements travel as one JSON text; an empty list goes out as `[]`.
 */
export const callRecuperarMercanciaVolcadaDeUnidadLogistica = (
  idLineaProduccion: number,
  idPuntoVolcado: number,
  numeroSerie: string,
  elementos: ElementoRecuperar[],
) =>
  volcado.get<Respuesta<UnidadContenedora>>('/RecuperarMercanciaVolcadaArticuloNumeroSerie', {
    idLineaProduccion,
    idPuntoVolcado,
    numeroSerie,
    listObjEstructuraRecuperacion: JSON.stringify(elementos),
  })

export const callImprimirRecuperacionVolcadoUL = (idUnidadLogistica: number, idPuntoVolcado: number) =>
  volcado.get<Respuesta>('/ImprimirRecuperacionVolcadoUL', { idUnidadLogistica, idPuntoVolcado })

/** 0 containers with 0 kilos delete the entry's discards pallet, and `Mensaje` is then a plain text. */
export const callRegistrarDestrio = (
  idColaVolcado: number,
  idEnvase: number,
  cantidadEnvases: number,
  cantidadProducto: number,
) =>
  volcado.get<Respuesta<UnidadContenedora>>('/RegistrarDestrio', {
    idColaVolcado,
    idEnvase,
    cantidadEnvases,
    cantidadProducto,
  })
