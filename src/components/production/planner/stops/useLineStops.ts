/*
 * Loads, saves and ends the stops of one line for the panel that shows them. The list, the chosen
 * day and the loading state live in a shared store, while the reasons belong to this use. An edit
 * is first merged with the stop as the ERP has it now, and only then written. After a successful
 * write the list is loaded again without waiting for it.
 */
import { findRecord } from '@tillora/common/entidad'
import type {
  LineaProduccionMotivoParada,
  LineaProduccionPeriodoInactividad,
  ParadaGuardada,
} from '@tillora/common/production/parada'
import { shallowRef } from 'vue'
import { byToast, toastConnectionFailed, useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callFetchProductionLineStopsReasons,
  callFinishProductionLineStop,
  callSaveProductionLineStop,
} from '@/js/services/production/lineStops'
import { formatDate, isDateNull, isSameDay } from '@/js/utils/date'
import { joinNames } from '@/js/utils/joinNames'
import { runningWorkingDay, workingStartHour } from '@/js/utils/workingDay'
import { SECONDS_FORMAT } from '../plannerFormatters'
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

const ERP_FORMAT = 'YYYY-MM-DD HH:mm:ss'

/** What the form edits: a new stop, or one as it was when the form was opened. */
export interface Editing {
  /** Of this opening of the form. */
  entry: string
  /**
   * Its absence means a new stop: that picks the texts and skips the merge.
   */
  stopToEdit?: Stop
}

type Stop = LineaProduccionPeriodoInactividad
type Saved = Pick<ParadaGuardada, 'FechaInicio' | 'FechaFin' | 'LineaProduccionMotivoParada'>

/**
 * Brings a stop into the form's own shape, so that both can be compared as plain strings:
 * 2024-05-06T09:00:00 becomes 2024-05-06 09:00:00. An empty end date becomes undefined, and a
 * missing reason gets id 0.
 */
const savedOf = ({ FechaInicio, FechaFin, LineaProduccionMotivoParada: reason }: Stop): Saved => ({
  FechaInicio: formatDate(FechaInicio, ERP_FORMAT),
  FechaFin: isDateNull(FechaFin) ? undefined : formatDate(FechaFin, ERP_FORMAT),
  LineaProduccionMotivoParada: { Id: reason?.Id ?? 0 },
})

const hasEnded = ({ FechaFin }: Stop) => !isDateNull(FechaFin) && new Date(FechaFin!) < new Date()

/** What has been changed in the form: another tablet may have changed the rest. */
function changesOf(stop: ParadaGuardada, before: Stop) {
  const saved = savedOf(before)
  const { FechaInicio, FechaFin, LineaProduccionMotivoParada: reason } = stop
  // An end that was cleared in the form stays in the result as a key with the value undefined.
  // Spread over the stop later, it still overwrites the end that the ERP has.
  return {
    ...(FechaInicio !== saved.FechaInicio && { FechaInicio }),
    ...(FechaFin !== saved.FechaFin && { FechaFin }),
    ...(reason.Id !== saved.LineaProduccionMotivoParada.Id && { LineaProduccionMotivoParada: reason }),
  }
}

/** The stops of one line. `onSaved` is told the opening of the form whose stop the ERP has. */
export function useLineStops(lineId: number, onSaved: (entry: string) => void) {
  const store = useProductionLineStopsStore()
  const subject = `parada:${lineId}` as const
  const erp = useErpCall({ subject, reload: store.reloadAfterWrite })
  const stopReasons = shallowRef<LineaProduccionMotivoParada[]>([])

  async function loadReasons() {
    const tellFailure = () => BkNotification.Failure(t('planner.stops.reasonsNotLoaded'))
    const reasons = await erp.read(callFetchProductionLineStopsReasons, { preloader: false, tellFailure })
    if (reasons) stopReasons.value = reasons
  }

  function reload() {
    // The reasons are asked for again as long as there are none, so a failed load is made good by
    // the next reload or change of day. The stops do not wait for them.
    if (!stopReasons.value.length) void loadReasons()
    return store.loadStops(lineId)
  }

  // Kept as it was on opening, even if the working day changes while the panel is open. The store
  // outlives the panel, so its day and list are reset here, before the first load reads the day
  // and before stops of another line could show.
  const openedOn = runningWorkingDay(new Date(), workingStartHour())
  store.workingDate = openedOn
  store.stops = undefined
  void reload()

  function handleWorkingDateChange(date: Date | null) {
    // A cleared date field, or the same day chosen again, loads nothing.
    if (!date || isSameDay(date, store.workingDate)) return
    store.workingDate = date
    void reload()
  }

  /** At night today is no longer the working day that is running. */
  const newStopDay = () => (isSameDay(store.workingDate, openedOn) ? new Date() : store.workingDate)

  /** Lays what has been changed here over the stop as the ERP has it now. */
  async function onNow(steps: ErpSteps, stop: ParadaGuardada, before: Stop, preloader: string) {
    // Fixes the day for the reading: another day chosen on screen meanwhile does not change which
    // list the stop is looked up in.
    const callStops = store.stopsCall(lineId)
    const now = await steps.onNow({
      async read() {
        // A failed read passes its empty result on, whereas null stands for a stop that is gone
        // from the list and had not ended.
        const stops = await steps.read(callStops, { preloader, tellFailure: toastConnectionFailed })
        // One that has ended while the form was open may be listed no longer.
        return stops && (findRecord(stops, stop) ?? (hasEnded(before) ? before : null))
      },
    })
    // The order of the spreads decides. If only the reason was changed here while another tablet
    // moved the end from 10:00 to 11:00, the result has the new reason and the end of 11:00.
    return now && { ...stop, ...savedOf(now), ...changesOf(stop, before) }
  }

  async function saveStop(stop: ParadaGuardada, { entry, stopToEdit }: Editing) {
    const [preloader, done, failed] = stopToEdit ? EDITING : CREATING
    const what = t('planner.stops.since', { start: formatDate(stop.FechaInicio, SECONDS_FORMAT) })
    const isSaved = await erp.operation(
      async (steps, sent) => {
        // A new stop has nothing to be merged with and is written as sent. If the merge yields
        // nothing, no write follows.
        const merged = stopToEdit ? await onNow(steps, sent.stop, stopToEdit, t(preloader)) : sent.stop
        return (
          merged &&
          steps.writeAction(() => callSaveProductionLineStop(merged), {
            preloader: t(preloader),
            ...byToast(t(failed)),
            // The list is that of one day, and a new stop may be of another.
            look: stopToEdit && (async () => ((await store.reloadAfterWrite()) ? false : undefined)),
          })
        )
      },
      {
        counts: {
          as: 'parada',
          what,
          sent: { stop, entry },
          // Takes the entry from what was sent, so the opening that is reported is the one this
          // stop came from.
          onDone: ({ entry }) => onSaved(entry),
        },
      },
    )
    if (!isSaved) return
    BkNotification.Toast(joinNames(t(done), what))
    void store.reloadAfterWrite()
  }

  async function confirmDelete({ Id, FechaInicio }: Stop) {
    const title = t('planner.stops.delete.title')
    const stop = t('planner.stops.since', { start: formatDate(FechaInicio, SECONDS_FORMAT) })
    const text = `${stop}\n${t('planner.stops.delete.question')}`
    if (!(await confirm({ title, text, ok: t('planner.stops.delete.ok'), danger: true }))) return
    const [preloader, done, failed] = DELETING
    // Deleting calls the ERP's finishing of the stop, by its id alone, with no merge before it.
    const isDeleted = await erp.writeAction(() => callFinishProductionLineStop(Id), {
      what: joinNames(title, stop),
      preloader: t(preloader),
      ...byToast(t(failed)),
    })
    if (!isDeleted) return
    BkNotification.Toast(joinNames(t(done), stop))
    void store.reloadAfterWrite()
  }

  return { openedOn, newStopDay, stopReasons, reload, handleWorkingDateChange, saveStop, confirmDelete }
}
