/*
 * Finds what is about to be dumped from whichever identifier is at hand: serial number, id,
 * barcode, tag or batch. The first four share one reply type, but a batch found by code and one
 * found by id have types of their own, so their results cannot be handled alike.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { Partida } from '@tillora/common/traceability/partida'
import type { RespuestaElementoProduccion, RespuestaPartida } from '@tillora/common/traceability/volcado'
import { volcado } from '../resources'

export const callObteneElementoDeProduccionPorIdentificadorNumeroSerie = (numeroSerie: string) =>
  volcado.get<RespuestaElementoProduccion>('/ArticuloNumeroSerieXNumeroSerie', { numeroSerie })

export const callObteneElementoDeProduccionPorIdArticuloNumeroSerie = (idArticuloNumeroSerie: number) =>
  volcado.get<RespuestaElementoProduccion>('/ArticuloNumeroSerieXId', { idArticuloNumeroSerie })

export const callObteneElementoDeProduccionPorCodigoDeBarras = (codigoDeBarras: string) =>
  volcado.get<RespuestaElementoProduccion>('/ElementoDeProduccionPorCodigoDeBarras', { codigoDeBarras })

/**
 * Text keeps leading zeros that a number would lose: "0123" is not 123.
 */
export const callObteneElementoDeProduccionPorCodigoTag = (codigoTag: string | number) =>
  volcado.get<RespuestaElementoProduccion>('/ElementoDeProduccionPorCodigoTag', { codigoTag })

/**
 * Stock is included unless the caller passes `false`.
 */
export const callObteneElementoDeProduccionPorCodigoPartida = (
  codigoPartida: string,
  obtenerExistencias = true,
) =>
  volcado.get<RespuestaPartida>('/ElementoDeProduccionPorCodigoPartida', {
    codigoPartida,
    obtenerExistencias,
  })

export const callObteneElementoDeProduccionPorIdPartida = (idPartida: number, obtenerExistencias = true) =>
  volcado.get<Respuesta<Partida>>('/ElementoDeProduccionPorIdPartida', { idPartida, obtenerExistencias })
