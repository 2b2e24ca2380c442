/*
 * Shows the dump queue, the dumped lots and the dumped families, and ends what is active at the
 * dump points. The lot queries reply with a bare array and so pass through `asList`; the others
 * reply with a `Respuesta`, whose outcome the caller has to check.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { ColaVolcado, LoteVolcado, ResumenFamiliaVolcada } from '@tillora/common/traceability/volcado'
import { asList } from '@/js/services/api'
import { volcado, type Ids } from '../resources'

export const callObtenerColaDeVolcadoPorIdPuntoVolcado = (idPuntoVolcado: number, cantidad: number) =>
  volcado.get<Respuesta<ColaVolcado[]>>('/ColaDeVolcadoPorIdPuntoVolcado', { idPuntoVolcado, cantidad })

/**
 * Starts from a dump point; the flag asks for the related dump queues as well.
 */
export const callObtenerLotesVolcadosParaXPuntoVolcado = (
  idPuntoVolcado: number,
  fechaJornada: Date | string,
  obtenerColasVolcadoRelacionadas: boolean,
) =>
  asList(
    volcado.get<LoteVolcado[]>('/ObtenerLotesVolcadosParaXPuntoVolcado', {
      idPuntoVolcado,
      fechaJornada,
      obtenerColasVolcadoRelacionadas,
    }),
  )

/**
 * Same parameters and rows as the query above, but the id is that of a palletizing point.
 */
export const callDumpLotsXPalletizingPoints = (
  idPuntoPaletizado: number,
  fechaJornada: Date | string,
  obtenerColasVolcadoRelacionadas: boolean,
) =>
  asList(
    volcado.get<LoteVolcado[]>('/ObtenerLotesVolcadosParaXPuntoPaletizado', {
      idPuntoPaletizado,
      fechaJornada,
      obtenerColasVolcadoRelacionadas,
    }),
  )

export const callObtenerResumenFamiliasMercanciaVolcada = (idPuntoVolcado: number) =>
  volcado.get<Respuesta<ResumenFamiliaVolcada[]>>('/ResumenDeVolcadosPorFamilia', { idPuntoVolcado })

/**
 * Narrows the point's dumps to one family, in the same row type as the queue.
 */
export const callObtenerVolcadosDeUnaFamilia = (idPuntoVolcado: number, idFamilia: number) =>
  volcado.get<Respuesta<ColaVolcado[]>>('/VolcadosDeUnaFamilia', { idPuntoVolcado, idFamilia })

export const callFinalizarPartidasActivasPuntoVolcado = (idsPuntosVolcado: Ids) =>
  volcado.post<Respuesta>('/FinalizarPartidasActivasPuntoVolcado', { idsPuntosVolcado })

/**
 * Batches and lots are ended by separate requests; calling one does not send the other.
 */
export const callFinalizarLotesActivosPuntoVolcado = (idsPuntosVolcado: Ids) =>
  volcado.post<Respuesta>('/FinalizarLotesActivosPuntoVolcado', { idsPuntosVolcado })
