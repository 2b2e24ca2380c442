import type {
  LineaProduccionMotivoParada,
  LineaProduccionPeriodoInactividad,
  ParadaGuardada,
} from '@tillora/common/production/parada'
import { onMounted, shallowRef } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callFetchProductionLineStopsReasons,
  callFinishProductionLineStop,
  callSaveProductionLineStop,
} from '@/js/services/production/lineStops'
import { formatDate, isSameDay } from '@/js/utils/date'
import { usePlannerErp, writeAndTell, writeOnceAndTell } from '../plannerErp'
import { SECONDS_FORMAT } from '../plannerFormatters'
import { runningWorkingDay, workingStartHour } from '../workingDay'
import { useProductionLineStopsStore } from './productionLineStopsStore'

const CREATING = [
  'planner.stops.create.running',
  'planner.stops.create.done',
  'planner.stops.create.failed',
] as const
const EDITING = [
  'planner.stops.edit.running',
  'planner.stops.edit.done',
  'planner.stops.edit.failed',
] as const
const DELETING = [
  'planner.stops.delete.running',
  'planner.stops.delete.done',
  'planner.stops.delete.failed',
] as const

const textsOf = ([preloader, done, failed]: readonly [string, string, string]) => ({
  preloader: t(preloader),
  done: t(done),
  failed: t(failed),
})

/** The stops of one line. Every write ends with a reload, whatever its outcome. */
export function useLineStops(lineId: number) {
  const store = useProductionLineStopsStore()
  const { erp } = usePlannerErp()
  const subject = `parada:${lineId}` as const
  const { read } = useErpCall({ subject, reload: store.reloadAfterWrite })
  const stopReasons = shallowRef<LineaProduccionMotivoParada[]>([])
  const reload = () => store.loadStops(lineId)

  const openedOn = runningWorkingDay(new Date(), workingStartHour())
  store.workingDate = openedOn
  store.stops = undefined
  void reload()

  onMounted(async () => {
    const tellFailure = () => BkNotification.Failure(t('planner.stops.reasonsNotLoaded'))
    stopReasons.value =
      (await read(callFetchProductionLineStopsReasons, { preloader: false, tellFailure })) ?? []
  })

  function handleWorkingDateChange(date: Date | null) {
    if (!date || isSameDay(date, store.workingDate)) return
    store.workingDate = date
    void reload()
  }

  /** At night today is no longer the working day that is running. */
  const newStopDay = () => (isSameDay(store.workingDate, openedOn) ? new Date() : store.workingDate)

  /** True once it has been sent. */
  const saveStop = (stop: ParadaGuardada) =>
    erp.operation(async steps => {
      const texts = textsOf(stop.Id ? EDITING : CREATING)
      const outcome = await writeOnceAndTell(steps, callSaveProductionLineStop, texts, {
        subject,
        as: 'parada',
        what: t('planner.stops.since', { start: formatDate(stop.FechaInicio, SECONDS_FORMAT) }),
        sent: stop,
        // The list is that of one day, and a new stop may be of another.
        shownByReload: stop.Id ? true : undefined,
        reload: store.reloadAfterWrite,
      })
      if (outcome === 'unsent') return false
      void store.reloadAfterWrite()
      return true
    })

  const confirmDelete = ({ Id }: LineaProduccionPeriodoInactividad) =>
    erp.operation(async steps => {
      const question = { title: t('planner.stops.delete.title'), text: t('planner.stops.delete.question') }
      if (!(await confirm({ ...question, ok: t('planner.stops.delete.ok'), danger: true }))) return
      await writeAndTell(steps, () => callFinishProductionLineStop(Id), textsOf(DELETING))
      void store.reloadAfterWrite()
    })

  return { openedOn, newStopDay, stopReasons, reload, handleWorkingDateChange, saveStop, confirmDelete }
}
