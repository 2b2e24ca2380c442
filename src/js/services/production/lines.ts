import type { Fecha } from '@tillora/common/respuesta'
import type { TrabajadorElementoProduccion } from '@tillora/common/sujetos'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { ApiModule, asList, resource } from '@/js/services/api'
import { asListOrNone } from '@/js/services/asListOrNone'

const { get, post } = resource(ApiModule.Production)

export const callProductionLineSearchCode = (codigo: string) =>
  asListOrNone(get<LineaProduccion[]>('/ObtenerLineasProduccionPorCodigo', { codigo }))

export const callProductionLineListAuthorized = (codigoUsuario?: string) =>
  asList(get<LineaProduccion[]>('/ObtenerLineasDeProduccionAutorizadas', { codigoUsuario }))

export const callLinesListXActivity = (idActividadProduccion: number) =>
  asList(get<LineaProduccion[]>('/ObtenerLineasProduccionXActividad', { idActividadProduccion }))

export const callLineWorkersToDate = (idLineaProduccion: number, fechaMomento: Fecha) =>
  asListOrNone(
    get<TrabajadorElementoProduccion[]>('/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha', {
      idLineaProduccion,
      fechaMomento,
    }),
  )

/** Line 0 means all of them. */
export const callRecalculateCurrentAndPreviousDays = (idLineaProduccion: number, fechaJornada: Fecha) =>
  get<unknown>('/RecalcularProduccionTrabajadores', { idLineaProduccion, fechaJornada })

export const callAutomaticGenerationOfProductionRecords = (line: LineaProduccion) =>
  post<unknown>('/GenerarRegistrosProduccion', {}, line)
