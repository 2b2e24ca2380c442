import type { LineaProduccionPeriodoInactividad } from '@tillora/common/production/parada'
import { defineStore } from 'pinia'
import { ref } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callFetchActiveProductionLineStopsForWorkingDate } from '@/js/services/production/lineStops'
import { formatDate } from '@/js/utils/date'
import { runningWorkingDay, workingStartHour } from '@/js/utils/workingDay'

/** The active stops of one line on one working day. */
export const useProductionLineStopsStore = defineStore('productionLineStops', () => {
  const { read } = useErpCall()
  const workingDate = ref(runningWorkingDay(new Date(), workingStartHour()))
  const isLoadingStops = ref(false)
  /** Undefined until a load for the line and the day has succeeded. */
  const stops = ref<LineaProduccionPeriodoInactividad[]>()
  let latest: { lineId: number; day: string } | undefined

  const dayOf = (date: Date) => formatDate(date, 'DD/MM/YYYY')

  /** Calls for the stops of the day that is chosen now. */
  function stopsCall(lineId: number) {
    const day = dayOf(workingDate.value)
    return () => callFetchActiveProductionLineStopsForWorkingDate(lineId, day)
  }

  async function loadStops(lineId: number) {
    const load = { lineId, day: dayOf(workingDate.value) }
    if (latest?.lineId !== lineId || latest.day !== load.day) stops.value = undefined
    latest = load
    isLoadingStops.value = true
    const rows = await read(stopsCall(lineId), {
      preloader: false,
      latest: 'stops',
      tellFailure: () => BkNotification.Failure(t('planner.stops.notLoaded')),
    })
    if (latest !== load) return
    isLoadingStops.value = false
    if (rows) stops.value = rows
  }

  /** Another line may be on screen by the end of a write. If this load fails, the old list is not shown again. */
  async function reloadAfterWrite() {
    stops.value = undefined
    if (latest) await loadStops(latest.lineId)
    return !!stops.value
  }

  return { workingDate, isLoadingStops, stops, stopsCall, loadStops, reloadAfterWrite }
})
