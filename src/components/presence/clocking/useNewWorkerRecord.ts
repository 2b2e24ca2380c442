import type { Trabajador } from '@tillora/common/sujetos'
import { ref, type Ref } from 'vue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import {
  alertInvalidActivity,
  alertMissingInstant,
  currentMoment,
  instantOf,
  isLockedPresence,
  marcajeOf,
} from './marcaje'
import { isAmong, sendMarcajes, type Marcado } from './sendMarcajes'
import { useLineaAndActividad } from './useLineaAndActividad'

const { Alert, Toast } = BkNotification

/** One clocking for one worker. `onSaved`: the one that the form holds is made. */
export function useNewWorkerRecord(worker: Ref<Trabajador | null>, onSaved: () => void) {
  const choices = useLineaAndActividad()
  const erp = useErpCall({ subject: () => worker.value && `trabajador:${worker.value.Id}` })
  const moment = ref(currentMoment())

  const reloadLists = () => eventBus.emit('new-record-done')

  function finish(done: Marcado[]) {
    reloadLists()
    if (isAmong(done, worker.value, choices.actividad.value, choices.lineaOfRecord.value)) onSaved()
  }

  async function ConfirmOperation() {
    const [trabajador, actividad, linea] = [
      worker.value,
      choices.actividad.value,
      choices.lineaOfRecord.value,
    ]
    const instant = instantOf(moment.value)
    if (!actividad) return Alert(t('presence.record.needsActivity'), t('presence.record.needsActivityTitle'))
    if (!trabajador) return Alert(t('presence.record.needsWorker'), t('presence.record.needsWorkerTitle'))
    if (!instant) return alertMissingInstant()
    if (!linea && !choices.takesNoLinea.value)
      return Alert(t('presence.record.needsLine'), t('presence.record.needsLineTitle'))
    if (actividad.Codigo === 'NOA' || isLockedPresence(actividad)) return alertInvalidActivity()

    const saved = await erp.operation(steps =>
      sendMarcajes(steps, [marcajeOf(trabajador, actividad, linea, instant)], {
        preloader: t('presence.record.saving'),
        onRefused: () => Alert(t('presence.record.refused'), t('presence.record.refusedTitle')),
        tellFailure: toastConnectionFailed,
        reload: reloadLists,
        onDone: finish,
      }),
    )
    if (saved) Toast(t('presence.record.saved'))
  }

  return { ...choices, moment, ConfirmOperation }
}
