import type { TipoCalculoRendimiento } from '@tillora/common/enumsProduccion'
import type { EstimacionTrabajo, RendimientoSegunHistorico } from '@tillora/common/production/estimacion'
import { parametrosSP, type Fecha } from '@tillora/common/respuesta'
import { callExecuteSPERP } from '@/js/services/procedures'

type Id = number | null

/** Without a date it is the forecast from now. */
export const callForecastOrdersEndXProductionLine = (forecast: {
  productionLineId: number
  date?: Fecha | null
  yieldCalculationType: TipoCalculoRendimiento
  includeStops: boolean
}) =>
  callExecuteSPERP<EstimacionTrabajo>(
    'APPTILLORA_PrevisionFinPedidosXLineaProduccion',
    parametrosSP({
      idLineaProduccion: forecast.productionLineId,
      fechaHoraInicio: forecast.date ?? null,
      tipoCalculoRendimiento: forecast.yieldCalculationType,
      incluirParadas: forecast.includeStops,
    }),
    'Produccion.Quillon.EstimacionTrabajo',
  )

export const callPerformanceByProductHistory = ({
  productionLineId = null as Id,
  articleId = null as Id,
  containerId = null as Id,
} = {}) =>
  callExecuteSPERP<RendimientoSegunHistorico>(
    'APPTILLORA_RendimientoSegunHistoricoProducto',
    parametrosSP({ idLineaProduccion: productionLineId, idArticulo: articleId, idEnvase: containerId }),
    'Produccion.Quillon.RendimientoSegunHistoricoProductoJSON',
  )

export const callPerformanceByFamilyHistory = ({
  productionLineId = null as Id,
  familyId = null as Id,
  containerId = null as Id,
} = {}) =>
  callExecuteSPERP<RendimientoSegunHistorico>(
    'APPTILLORA_RendimientoSegunHistoricoFamilia',
    parametrosSP({ idLineaProduccion: productionLineId, idFamilia: familyId, idEnvase: containerId }),
    'Produccion.Quillon.RendimientoSegunHistoricoFamiliaJSON',
  )
