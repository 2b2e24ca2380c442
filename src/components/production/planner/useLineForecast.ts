/*
 * Fetches the expected end of a line's orders and its estimated yields. Each comes as a bare call,
 * for callers that handle failures themselves, and as a background read around that same call.
 */
import { cargaDe } from '@tillora/common/respuesta'
import { useErpCall } from '@/composables/useErpCall'
import { callForecastOrdersEndXProductionLine } from '@/js/services/production/planner/forecasts'
import { callObtenerRendimientosEstimadosLineasPedidosActivosDeXLineaProduccion as callEstimatedYields } from '@/js/services/traceability/gestionPedidos/pedidosDeLinea'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'

/** What the ERP expects of a line. Those that fetch give undefined after a failure, which is only logged. */
export function useLineForecast() {
  const store = useProductionPlannerStore()
  const { read } = useErpCall()
  // Built anew for each call, so a changed way of calculating yields applies from the next request
  // on.
  const of = (productionLineId: number) => ({
    productionLineId,
    yieldCalculationType: store.yieldCalculationType,
  })

  // Null means that the ERP has no forecast for the line, which differs from the undefined of a
  // failed fetch.
  const callForecast = async (lineId: number) =>
    (await callForecastOrdersEndXProductionLine({ ...of(lineId), includeStops: true }))[0] ?? null
  const callYields = async (lineId: number) => cargaDe(await callEstimatedYields(of(lineId))) ?? []

  return {
    callForecast,
    callYields,
    fetchForecast: (lineId: number) => read(() => callForecast(lineId), { background: true }),
    fetchYields: (lineId: number) => read(() => callYields(lineId), { background: true }),
  }
}
