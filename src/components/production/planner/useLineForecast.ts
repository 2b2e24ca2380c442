import { cargaDe } from '@tillora/common/respuesta'
import { useErpCall } from '@/composables/useErpCall'
import { callForecastOrdersEndXProductionLine } from '@/js/services/production/planner/forecasts'
import { callObtenerRendimientosEstimadosLineasPedidosActivosDeXLineaProduccion as callYields } from '@/js/services/traceability/gestionPedidos/pedidosDeLinea'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'

/** What the ERP expects of a line. Both give undefined after a failure, which is only logged. */
export function useLineForecast() {
  const store = useProductionPlannerStore()
  const { read } = useErpCall()
  const of = (productionLineId: number) => ({
    productionLineId,
    yieldCalculationType: store.yieldCalculationType,
  })

  return {
    fetchForecast: (lineId: number) =>
      read(
        async () => (await callForecastOrdersEndXProductionLine({ ...of(lineId), includeStops: true }))[0],
        {
          background: true,
        },
      ),
    fetchYields: (lineId: number) =>
      read(async () => cargaDe(await callYields(of(lineId))) ?? [], { background: true }),
  }
}
