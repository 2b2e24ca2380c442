import type {
  LineaProduccionMotivoParada,
  LineaProduccionPeriodoInactividad,
  ParadaGuardada,
} from '@tillora/common/production/parada'
import { parametrosSP, type Fecha, type Respuesta } from '@tillora/common/respuesta'
import { ApiModule, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { callExecuteSPERP } from '@/js/services/procedures'

const { post } = resource(ApiModule.Production)

export const callFetchActiveProductionLineStops = ({
  productionLineIds = [] as number[],
  startDate = null as Fecha | null,
  endDate = null as Fecha | null,
} = {}) =>
  callExecuteSPERP<LineaProduccionPeriodoInactividad>(
    'APPTILLORA_LineaProduccionPeriodosInactividadActivos',
    parametrosSP({
      idsLineasProduccion: productionLineIds.join(),
      fechaInicio: startDate,
      fechaFin: endDate,
    }),
    'Produccion.LineaProduccionPeriodoInactividadJSON',
  )

/** `fechaJornada` is "DD/MM/YYYY". */
export const callFetchActiveProductionLineStopsForWorkingDate = (
  idLineaProduccion: number,
  fechaJornada: string,
) =>
  callExecuteSPERP<LineaProduccionPeriodoInactividad>(
    'APPTILLORA_LineaProduccionPeriodosInactividadActivosXJornada',
    parametrosSP({ idLineaProduccion, fechaJornada }),
    'Produccion.LineaProduccionPeriodoInactividadJSON',
  )

export const callFetchProductionLineStopsReasons = (filtro = '') =>
  callExecuteSPERP<LineaProduccionMotivoParada>(
    'APPTILLORA_LineaProduccionMotivoParada',
    parametrosSP({ filtro }),
    'Produccion.LineaProduccionMotivoParadaJSON',
  )

/** Creates the stop when its `Id` is 0, else updates it. */
export const callSaveProductionLineStop = (stop: ParadaGuardada) =>
  post<Once<Respuesta>>('/SaveProductionLineStop', {}, stop)

export const callFinishProductionLineStop = (stopId: number) =>
  post<Respuesta>('/FinishProductionLineStop', { stopId }, null)
