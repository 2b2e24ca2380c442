/*
 * Checks the worker, activity, line and time of a form, then makes one clocking of them through
 * `recordMarcajes` and tells the outcome. The choices come from `useLineaAndActividad` and are
 * passed on to the form together with the moment. Each missing or invalid input ends the
 * confirmation with an alert before anything is read or sent.
 */
import type { Trabajador } from '@tillora/common/sujetos'
import { ref, type Ref } from 'vue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { formatDate } from '@/js/utils/date'
import { joinNames } from '@/js/utils/joinNames'
import { askIfSame } from './askIfSame'
import {
  alertInvalidActivity,
  alertMissingInstant,
  currentMoment,
  instantOf,
  isLockedPresence,
  marcajeOf,
} from './marcaje'
import { entryOf, recordMarcajes } from './recordMarcajes'
import { callWorkersAt, situacionesOf } from './situacion'
import { useLineaAndActividad } from './useLineaAndActividad'
import { nameOf } from './workerNames'

const { Alert, Toast } = BkNotification
const SAVED_MS = 4000

/** One clocking for one worker. `onSaved`: the one that the form holds is made. */
export function useNewWorkerRecord(worker: Ref<Trabajador | null>, onSaved: () => void) {
  const choices = useLineaAndActividad()
  const reloadLists = () => eventBus.emit('new-record-done')
  const erp = useErpCall({
    subject: () => worker.value && `trabajador:${worker.value.Id}`,
    reload: reloadLists,
  })
  const moment = ref(currentMoment())

  // The form may hold something else by the time the ERP answers. The lists are reloaded in any
  // case, but `onSaved` runs only if the worker, activity and line now in the form are among those
  // done.
  function finish(done: string[]) {
    reloadLists()
    const { actividad, lineaOfRecord } = choices
    if (worker.value && done.includes(entryOf(worker.value, actividad.value, lineaOfRecord.value))) onSaved()
  }

  async function ConfirmOperation() {
    // Taken once, before the first await, so that what is checked, sent and named in the toast is
    // the same clocking even if the form changes meanwhile.
    const [trabajador, actividad, linea] = [
      worker.value,
      choices.actividad.value,
      choices.lineaOfRecord.value,
    ]
    const at = moment.value
    const instant = instantOf(at)
    if (!actividad) return Alert(t('presence.record.needsActivity'), t('presence.record.needsActivityTitle'))
    if (!trabajador) return Alert(t('presence.record.needsWorker'), t('presence.record.needsWorkerTitle'))
    if (!instant) return alertMissingInstant()
    // Reached only with an activity chosen, so a line is asked for just where that activity takes
    // one.
    if (!linea && !choices.takesNoLinea.value)
      return Alert(t('presence.record.needsLine'), t('presence.record.needsLineTitle'))
    if (actividad.Codigo === 'NOA' || isLockedPresence(actividad)) return alertInvalidActivity()

    const isSaved = await recordMarcajes(erp, {
      workers: [trabajador],
      actividad,
      linea,
      instant,
      // Gives one row for each assignment at the chosen moment, and a row without an activity for
      // a worker who is on nothing.
      read: async () => (await callWorkersAt(trabajador.Codigo, at)).flatMap(situacionesOf),
      mayEnd: true,
      mayPrecede: (steps, next) => askIfSame(steps, trabajador, next, instant),
      marcajesOf: () => [marcajeOf(trabajador, actividad, linea, instant)],
      preloader: t('presence.record.saving'),
      tellFailure: toastConnectionFailed,
      onDone: finish,
      onRefused: ({ Mensaje }) =>
        Alert(
          [t('presence.record.refused'), Mensaje].filter(Boolean).join('\n\n'),
          t('presence.record.refusedTitle'),
        ),
    })
    const about = joinNames(
      nameOf(trabajador),
      actividad.Nombre,
      linea?.Codigo,
      formatDate(instant, 'DD/MM HH:mm'),
    )
    if (isSaved) Toast(`${t('presence.record.saved')} ${about}`, SAVED_MS)
  }

  return { ...choices, moment, ConfirmOperation }
}
