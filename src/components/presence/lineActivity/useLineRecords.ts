import type { Entidad } from '@tillora/common/entidad'
import type { ActividadProduccion, MarcajeCerco } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import dayjs from 'dayjs'
import { ref, shallowRef, watch } from 'vue'
import { failureText, Unsent, useErpCall, type Subject } from '@/composables/useErpCall'
import { useNewDay } from '@/composables/useNewDay'
import { showToast } from '@/js/common/feedback/BkNotificationExSupport'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callCaptureServiceRestart } from '@/js/services/presence/clockings'
import { callRecalculateCurrentAndPreviousDays } from '@/js/services/production/lines'
import { formatDate } from '@/js/utils/date'
import {
  alertInvalidActivity,
  alertMissingInstant,
  instantOf,
  isLockedPresence,
  marcajeOf,
  nowText,
  precedes,
  runningMoment,
  workerIdsOf,
} from '../clocking/marcaje'
import { entryOf, recordMarcajes } from '../clocking/recordMarcajes'
import { isOn, type Situacion } from '../clocking/situacion'
import { briefNamesOf } from '../clocking/workerNames'
import { callWorkersOn } from './callWorkersOn'
import {
  endRecords,
  entriesOfWorkers,
  inSelection,
  markFailed,
  oncePerWorker,
  showsBeside,
  type LineEntry,
} from './lineEntries'
import type { useLineWorkers } from './useLineWorkers'

const TOAST_MS = 6000
const fail = (text: string) => BkNotification.Failure(text, TOAST_MS)
/** For what only its reply tells, unless it was not even sent. */
const failWithoutReply = (text: string) => (error: unknown) =>
  fail(error instanceof Unsent ? failureText(error) : text)

/** What a supervisor does to the selected workers, and to the line. */
export function useLineRecords({
  erp,
  linea,
  loaded,
  entries,
  selected,
  refresh,
}: ReturnType<typeof useLineWorkers>) {
  const actividad = shallowRef<ActividadProduccion | null>(null)
  const moment = ref(runningMoment())
  /** The places of clockings are the workers, wherever they are clocked. */
  const clockings = useErpCall({
    subject: () => entries.value.map(({ Trabajador }): Subject => `trabajador:${Trabajador.Id}`),
    reload: refreshForRetry,
  })

  /** What these workers are to begin. Once a list shows it, also after a lost reply, they do not go along with others. */
  let toBegin = new Map<number, ActividadProduccion>()
  watch(loaded, () => {
    for (const entry of loaded.value) {
      const { Id } = entry.Trabajador
      const begun = toBegin.get(Id)
      if (!begun || !isOn(entry, begun)) continue
      entry.checked = false
      toBegin.delete(Id)
    }
  })

  const onLine = (line: Entidad, instant: Date) => ({
    instant,
    seen: entries.value,
    read: () => callWorkersOn(line, nowText()),
    reload: refreshForRetry,
  })

  /** A stop may be entered when its people have had their break since, and are back on what they did before it. */
  async function readSince(instant: Date, line: Entidad): Promise<Situacion[]> {
    const now = await callWorkersOn(line, nowText())
    if (!now.some(row => precedes(instant, row))) return now
    const before = await callWorkersOn(line, formatDate(instant, 'YYYY-MM-DD HH:mm:ss'))
    return now.map(row =>
      precedes(instant, row) ? { ...row, atThatTime: entriesOfWorkers(before, [row.Trabajador]) } : row,
    )
  }

  function ClearWrongRecords() {
    for (const entry of entries.value)
      Object.assign(entry, { lastRecordError: false, lastRecordErrorText: undefined })
  }

  function untick(done: string[], nueva?: ActividadProduccion | null) {
    for (const entry of entries.value) {
      if (!done.includes(entryOf(entry.Trabajador, nueva))) continue
      entry.checked = false
      toBegin.delete(entry.Trabajador.Id) // Who is ticked again before the list comes is wanted for something else.
    }
  }

  /** Workers whose record was made lose their tick, so that another try is for the others only. */
  function ProcessWrongRecords(sentFor: Trabajador[], made?: MarcajeCerco[]) {
    const idsMade = workerIdsOf(made)
    function mark() {
      for (const entry of entriesOfWorkers(entries.value, sentFor))
        if (idsMade.includes(entry.Trabajador.Id)) entry.checked = false
        else markFailed(entry)
    }
    watch(loaded, mark, { once: true }) // The list that is read after each refusal.
  }

  const isWholeLine = () => selected.value.length === entries.value.length

  /** The list may be hours old, and then "all" of a group are not those who have joined it since. */
  function watchNewcomers(nueva?: ActividadProduccion | null, destino?: Entidad) {
    const needsIt = (entry: LineEntry) => !nueva || !isOn(entry, nueva, destino)
    const [isForAll, line] = [isWholeLine(), linea.value]
    const group = inSelection(loaded.value).filter(entry => isForAll || needsIt(entry))
    const areAll = group.length > 0 && group.every(({ checked }) => checked)
    const isOfGroup = showsBeside(loaded.value)
    return function leaveOut(staysTicked = false) {
      if (!areAll || linea.value?.Id !== line?.Id) return
      const missed = entries.value.filter(
        entry => needsIt(entry) && isOfGroup(entry) && !entriesOfWorkers(group, [entry.Trabajador]).length,
      )
      if (!staysTicked) for (const entry of missed) entry.checked = false
      const workers = oncePerWorker(missed).map(({ Trabajador }) => Trabajador)
      if (workers.length) fail(t('presence.line.cameSince', { names: briefNamesOf(workers) }))
    }
  }

  /** The next tap is for the same workers: at the end of a shift, those of the next one would go home with them. */
  async function refreshForRetry() {
    const leaveOut = watchNewcomers()
    const isLoaded = await refresh()
    leaveOut()
    return isLoaded
  }

  /** Unasked. As long as the night shift is there, the next one must not go home with it. */
  useNewDay(async () => {
    const before = entries.value
    const leaveOut = watchNewcomers()
    await refresh()
    if (entries.value.some(({ Trabajador }) => entriesOfWorkers(before, [Trabajador]).length)) leaveOut()
  })

  /** Begun at the tap. */
  function doneWith(text: string, nueva?: ActividadProduccion | null, destino?: Entidad) {
    const leaveOut = watchNewcomers(nueva, destino)
    return async (staysTicked?: boolean) => {
      BkNotification.Toast(text, TOAST_MS)
      await refresh()
      leaveOut(staysTicked)
    }
  }

  async function NewRecordSelectedWorker() {
    const [nueva, line, instant] = [actividad.value, linea.value, instantOf(moment.value)]
    const tellDone = doneWith(t('presence.line.recordsMade'), nueva)
    if (!selected.value.length || !line) return fail(t('presence.line.needsWorkers'))
    if (!nueva) return fail(t('presence.line.needsActivity'))
    if (isLockedPresence(nueva)) return alertInvalidActivity()
    if (!instant) return alertMissingInstant()

    const workers = oncePerWorker(selected.value).map(({ Trabajador }) => Trabajador)
    const begun = (toBegin = new Map(workers.map(({ Id }) => [Id, nueva])))
    // A whole line mostly goes on to its next activity together.
    const staysTicked = isWholeLine() && instant <= new Date()
    const isDone = await recordMarcajes(clockings, {
      ...onLine(line, instant),
      read: () => readSince(instant, line),
      workers,
      mayHaveMoved: inSelection(entries.value).length === entries.value.length,
      actividad: nueva,
      // The empty line leaves each worker on theirs.
      marcajesOf: others => others.map(worker => marcajeOf(worker, nueva, {}, instant)),
      preloader: t('presence.record.saving'),
      onDone: (done, isAnswered) =>
        staysTicked && isAnswered ? begun.clear() : untick(done, actividad.value),
      onRefused({ Tag, Mensaje }, sentFor) {
        ProcessWrongRecords(sentFor, Tag)
        fail(`${t('presence.line.recordsRefused')} ${Mensaje || t('presence.line.recordExists')}`)
      },
    })
    if (isDone) await tellDone(staysTicked)
  }

  async function NewRecordEndOfActivitySelectedWorker() {
    ClearWrongRecords()
    const tellDone = doneWith(t('presence.line.ended'))
    const [line, instant] = [linea.value, instantOf(moment.value)]
    const working = selected.value.filter(entry => entry.ActividadProduccion)
    if (!working.length || !line) return fail(t('presence.line.needsWorkersToEnd'))
    if (!instant) return alertMissingInstant()

    const tooEarly = working.filter(entry => precedes(instant, entry))
    for (const entry of tooEarly) markFailed(entry, t('presence.line.endTooEarly'))
    if (tooEarly.length) return fail(t('presence.line.notEnded'))

    const workers = oncePerWorker(working).map(({ Trabajador }) => Trabajador)
    const isDone = await recordMarcajes(clockings, {
      ...onLine(line, instant),
      title: t('presence.line.end'),
      workers,
      marcajesOf: others => endRecords(entriesOfWorkers(working, others), line, instant),
      preloader: t('presence.line.ending'),
      onDone: done => untick(done), // The workers stay on the list until the chosen time comes.
      onRefused({ Tag, Mensaje }, sentFor) {
        ProcessWrongRecords(sentFor, Tag)
        fail([t('presence.line.endRefused'), Mensaje].filter(Boolean).join(' '))
      },
    })
    if (isDone) await tellDone()
  }

  async function RecalculateCurrentAndPreviousDays() {
    const line = linea.value
    const yesterday = dayjs().subtract(1, 'day').format('YYYY-MM-DD')
    const options = {
      what: `${t('presence.line.recalculate')} · ${line?.Nombre}`,
      subject: null, // Recalculating may take minutes, and nothing else on the line depends on it.
      preloader: t('presence.line.recalculating'),
      tellFailure: failWithoutReply(t('presence.line.recalculationUnknown')),
    }
    if (line && (await erp.write(() => callRecalculateCurrentAndPreviousDays(line.Id, yesterday), options)))
      await refresh()
  }

  async function restartCaptureService() {
    const [title, text] = [t('presence.restart.title'), t('presence.restart.question')]
    if (!(await confirm({ title, text, onSheet: true }))) return
    const reply = await erp.writeReply(callCaptureServiceRestart, {
      what: t('presence.restart.button'),
      preloader: t('presence.restart.doing'),
      tellFailure: failWithoutReply(t('presence.restart.unknown')),
      reload: () => {},
    })
    if (!reply) return
    showToast({
      title: t('presence.restart.toastTitle'),
      text: reply.Valor ? t('presence.restart.done') : reply.Mensaje || t('presence.restart.refused'),
      type: reply.Valor ? 'success' : 'danger',
      horizontalPosition: 'right',
      typeIcon: true,
      closeButton: true,
      closeTimeout: TOAST_MS,
    })
  }

  return {
    clockings,
    refreshForRetry,
    doneWith,
    actividad,
    moment,
    NewRecordSelectedWorker,
    NewRecordEndOfActivitySelectedWorker,
    RecalculateCurrentAndPreviousDays,
    restartCaptureService,
  }
}
