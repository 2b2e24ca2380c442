import type { Planification } from '@tillora/common/production/planificador'
import { reactive, watch } from 'vue'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { getCompletedPercentageForOrderLineEstimation } from '../plannerFormatters'
import { isInProduction } from '../planning/unplanification'
import { useLineForecast } from '../useLineForecast'

const DEBOUNCE_MS = 300
/** The browser has six connections to the ERP, and the operator's own requests must not wait for a free one. */
const FORECASTS_AT_A_TIME = 3

/** How much of each card's order line is done, from the forecasts of the lines that have been loaded. */
export function usePlanificationsProgress() {
  const store = useProductionPlannerStore()
  const { fetchForecast } = useLineForecast()
  const progressByOrderLine = reactive(new Map<number, number>())
  const linesWithForecast = new Set<number>()
  const waitingLines = new Set<number>()
  let isRoundRunning = false

  async function loadLine(lineId: number) {
    const forecast = await fetchForecast(lineId)
    if (forecast) linesWithForecast.add(lineId)
    for (const estimation of forecast?.EstimacionTrabajoLineaPedido ?? [])
      progressByOrderLine.set(estimation.Id, getCompletedPercentageForOrderLineEstimation(estimation))
  }

  /** Few at a time: a forecast is costly, and every load of a line asks for those of all. */
  async function loadProgress(lineIds: number[]) {
    if (!store.showProgressIndicatorInPlanningCards) return
    for (const id of lineIds) waitingLines.add(id)
    if (isRoundRunning) return
    isRoundRunning = true
    while (waitingLines.size) {
      const round = [...waitingLines].slice(0, FORECASTS_AT_A_TIME)
      for (const id of round) waitingLines.delete(id)
      await Promise.all(round.map(loadLine))
    }
    isRoundRunning = false
  }

  watch(
    () => ({ ...store.isLoadingLinePlanifications }),
    (requested, _, onCleanup) => {
      const timer = setTimeout(() => loadProgress(Object.keys(requested).map(Number)), DEBOUNCE_MS)
      onCleanup(() => clearTimeout(timer))
    },
  )

  function getCompletedPercentageForPlanification(planification: Planification) {
    if (!store.showProgressIndicatorInPlanningCards) return
    if (planification.PropuestoParaPlanificacion || isInProduction(planification)) return
    return progressByOrderLine.get(planification.LineaPedidoVenta?.Id ?? 0)
  }

  return {
    getCompletedPercentageForPlanification,
    loadMissingProgress: (lineId: number) => linesWithForecast.has(lineId) || loadProgress([lineId]),
  }
}
