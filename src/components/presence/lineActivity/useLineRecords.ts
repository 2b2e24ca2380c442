import type { ActividadProduccion, MarcajeCerco } from '@tillora/common/production/presencia'
import dayjs from 'dayjs'
import { ref, shallowRef } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { alertRefusal, useErpCall, type Subject } from '@/composables/useErpCall'
import { showToast } from '@/js/common/feedback/BkNotificationExSupport'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callCaptureServiceRestart } from '@/js/services/presence/clockings'
import { callRecalculateCurrentAndPreviousDays } from '@/js/services/production/lines'
import {
  alertInvalidActivity,
  alertMissingInstant,
  instantOf,
  isLockedPresence,
  precedes,
  runningMoment,
  workerIdsOf,
} from '../clocking/marcaje'
import { isAmong, sendMarcajes, type Marcado } from '../clocking/sendMarcajes'
import { areStillSo } from './areStillSo'
import { endRecords, entriesToMove, markFailed, newActivityRecords, type LineEntry } from './lineEntries'
import type { useLineWorkers } from './useLineWorkers'

const TOAST_MS = 6000
const fail = (text: string) => BkNotification.Failure(text, TOAST_MS)

const NEW_ACTIVITY = {
  title: undefined,
  doing: 'presence.record.saving',
  done: 'presence.line.recordsMade',
  refused: 'presence.line.recordsRefused',
}
const END_OF_ACTIVITY = {
  title: 'presence.line.end',
  doing: 'presence.line.ending',
  done: 'presence.line.ended',
  refused: 'presence.line.endRefused',
}

/** What a supervisor does to the selected workers, and to the line. */
export function useLineRecords({
  erp,
  linea,
  entries,
  selected,
  refresh,
}: ReturnType<typeof useLineWorkers>) {
  const actividad = shallowRef<ActividadProduccion | null>(null)
  const moment = ref(runningMoment())
  /** Their places are the workers, wherever they are clocked. */
  const clockings = useErpCall({
    subject: () => entries.value.map(({ Trabajador }): Subject => `trabajador:${Trabajador.Id}`),
    reload: refresh,
  })

  function ClearWrongRecords() {
    for (const entry of entries.value)
      Object.assign(entry, { lastRecordError: false, lastRecordErrorText: undefined })
  }

  /** Those whose record was made lose their tick, so that another try is for the others only. */
  function ProcessWrongRecords(sentFor: LineEntry[], made?: MarcajeCerco[]) {
    ClearWrongRecords()
    const idsMade = workerIdsOf(made)
    for (const entry of sentFor)
      if (idsMade.includes(entry.Trabajador.Id)) entry.checked = false
      else markFailed(entry)
  }

  /** At the next tap they would end the activity that they have begun. */
  function untick(done: Marcado[]) {
    for (const entry of entries.value)
      if (isAmong(done, entry.Trabajador, actividad.value)) entry.checked = false
  }
  useBusEvent('some-records-done', untick)

  const send = (
    sentFor: LineEntry[],
    marcajes: MarcajeCerco[],
    texts: typeof NEW_ACTIVITY | typeof END_OF_ACTIVITY,
  ) =>
    clockings.operation(async steps => {
      const options = { linea: linea.value, preloader: t(texts.doing), reload: refresh }
      if (!(await areStillSo(steps, sentFor, options))) return
      const accepted = await sendMarcajes(steps, marcajes, {
        title: texts.title && t(texts.title),
        preloader: t(texts.doing),
        onRefused({ Tag }) {
          ProcessWrongRecords(sentFor, Tag)
          fail(t(texts.refused))
        },
        onDone: untick,
        // Who has ended leaves the line.
        shownByReload: texts === END_OF_ACTIVITY || undefined,
      })
      if (!accepted) return
      BkNotification.Toast(t(texts.done), TOAST_MS)
      await refresh() // A new load would tick everybody, and the next tap end what they have just begun.
    })

  function NewRecordSelectedWorker() {
    const instant = instantOf(moment.value)
    if (!selected.value.length) return fail(t('presence.line.needsWorkers'))
    if (!actividad.value) return fail(t('presence.line.needsActivity'))
    if (isLockedPresence(actividad.value)) return alertInvalidActivity()
    if (!instant) return alertMissingInstant()

    const sentFor = entriesToMove(selected.value, actividad.value)
    for (const entry of selected.value) entry.checked = sentFor.includes(entry)
    return send(sentFor, newActivityRecords(sentFor, actividad.value, instant), NEW_ACTIVITY)
  }

  function NewRecordEndOfActivitySelectedWorker() {
    ClearWrongRecords()
    const instant = instantOf(moment.value)
    const working = selected.value.filter(entry => entry.ActividadProduccion)
    if (!working.length || !linea.value) return fail(t('presence.line.needsWorkersToEnd'))
    if (!instant) return alertMissingInstant()

    const tooEarly = working.filter(entry => precedes(instant, entry))
    for (const entry of tooEarly) markFailed(entry, t('presence.line.endTooEarly'))
    if (tooEarly.length) return fail(t('presence.line.notEnded'))
    return send(working, endRecords(working, linea.value, instant), END_OF_ACTIVITY)
  }

  async function RecalculateCurrentAndPreviousDays() {
    const id = linea.value?.Id
    const yesterday = dayjs().subtract(1, 'day').format('YYYY-MM-DD')
    const options = {
      preloader: t('presence.line.recalculating'),
      onRefused(refusal: Parameters<typeof alertRefusal>[0]) {
        alertRefusal(refusal)
        return refresh()
      },
    }
    if (id && (await erp.write(() => callRecalculateCurrentAndPreviousDays(id, yesterday), options)))
      await refresh()
  }

  async function restartCaptureService() {
    const reply = await erp.writeReply(callCaptureServiceRestart, {
      preloader: t('presence.restart.doing'),
      tellFailure: () => fail(t('presence.restart.failed')),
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
    actividad,
    moment,
    NewRecordSelectedWorker,
    NewRecordEndOfActivitySelectedWorker,
    RecalculateCurrentAndPreviousDays,
    restartCaptureService,
  }
}
