/*
 * Loads the planner calendar for a set of lines and hands out each line's share through `workOf`.
 * Forecasts are fetched side by side, then one call gets the stops of the lines that have a
 * forecast, and the yields follow if the store asks for them. A change of the lines or a retry
 * starts again with an empty record.
 */
import type { EstimacionTrabajo } from '@tillora/common/production/estimacion'
import type { LineaProduccionPeriodoInactividad } from '@tillora/common/production/parada'
import { shallowReactive, shallowRef, watch } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { callFetchActiveProductionLineStops } from '@/js/services/production/lineStops'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { useLineForecast } from '../useLineForecast'
import type { LineWork, Yields } from './calendarBars'

/**
 * Reactive on its own fields and map entries only. New lists must be assigned, as a push into
 * `estimations` or `stops` would not be noticed.
 */
const emptyLoad = () =>
  shallowReactive({
    isLoading: true,
    isLoadingYields: false,
    /** Where no bars are, they may only be missing. */
    hasFailed: false,
    estimations: [] as EstimacionTrabajo[],
    stops: [] as LineaProduccionPeriodoInactividad[],
    yields: shallowReactive(new Map<number, Yields>()),
  })

const lineIdOf = (estimation: EstimacionTrabajo) => estimation.EstimacionTrabajoLineaProduccion?.Id

/** The forecasts of the lines, then their stops; the yields colour the bars once the chart is drawn. */
export function useProductionPlannerCalendarChart(lineIds: () => number[]) {
  const store = useProductionPlannerStore()
  const { read } = useErpCall()
  const { fetchForecast, fetchYields } = useLineForecast()

  // Each load fills a record of its own, so one that is overtaken changes nothing on screen.
  const current = shallowRef(emptyLoad())

  async function loadLines(ids: number[]) {
    const load = (current.value = emptyLoad())
    const forecasts = await Promise.all(ids.map(fetchForecast))
    // One missing forecast marks the load as failed, yet the lines that did arrive are still
    // shown.
    load.hasFailed = forecasts.includes(undefined)
    load.estimations = forecasts.filter(estimation => !!estimation)
    const productionLineIds = ids.filter(id =>
      load.estimations.some(estimation => lineIdOf(estimation) === id),
    )
    if (productionLineIds.length) {
      const callStops = () => callFetchActiveProductionLineStops({ productionLineIds })
      const stops = await read(callStops, { background: true })
      load.hasFailed ||= !stops
      load.stops = stops ?? []
    }
    load.isLoading = false

    // Without yields the map stays empty, `workOf` gives undefined for them and the bars look
    // 'unknown'.
    if (!store.autoFetchYieldsInCalendar) return
    load.isLoadingYields = true
    // Each line's entry is set as soon as its own yields arrive, so its bars need not wait for the
    // slowest line.
    await Promise.all(productionLineIds.map(async id => load.yields.set(id, await fetchYields(id))))
    load.isLoadingYields = false
  }
  // The returned array is compared by identity, so changing the same array in place does not load
  // again.
  watch(lineIds, loadLines, { immediate: true })

  const workOf = (lineId: number): LineWork => ({
    estimation: current.value.estimations.find(estimation => lineIdOf(estimation) === lineId),
    stops: current.value.stops.filter(({ LineaProduccion }) => LineaProduccion?.Id === lineId),
    yields: current.value.yields.get(lineId),
  })

  return { load: current, workOf, retry: () => loadLines(lineIds()) }
}
