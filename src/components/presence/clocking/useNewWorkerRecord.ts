import type { Trabajador } from '@tillora/common/sujetos'
import { ref, type Ref } from 'vue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { callMakeNewRecordsWorkers } from '@/js/services/presence/clockings'
import { formatDate } from '@/js/utils/date'
import {
  alertInvalidActivity,
  alertMissingInstant,
  currentMoment,
  instantOf,
  isLockedPresence,
  marcajeOf,
} from './marcaje'
import { useLineaAndActividad } from './useLineaAndActividad'

const { Alert, Toast } = BkNotification

/** One clocking for one worker. */
export function useNewWorkerRecord(worker: Ref<Trabajador | null>, onSaved: () => void) {
  const choices = useLineaAndActividad()
  const erp = useErpCall({
    subject: () => worker.value && `trabajador:${worker.value.Id}`,
    // An earlier form's clocking for this worker has come to its end: this one must not repeat it at a tap.
    reload: choices.clearChoices,
  })
  const moment = ref(currentMoment())

  const reloadLists = () => eventBus.emit('new-record-done')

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

    function finish() {
      reloadLists()
      onSaved()
    }
    const saved = await erp.writeAction(
      () => callMakeNewRecordsWorkers([marcajeOf(trabajador, actividad, linea, instant)]),
      {
        preloader: t('presence.record.saving'),
        onRefused: () => Alert(t('presence.record.refused'), t('presence.record.refusedTitle')),
        tellFailure: toastConnectionFailed,
        reload: reloadLists,
        // A second clocking on the same activity would end it.
        askBeforeRepeat: {
          key: `marcaje:${trabajador.Id}:${actividad.Id}`,
          what: [
            trabajador.Sujeto.NombreSujeto,
            actividad.Nombre,
            formatDate(instant, 'DD/MM/YYYY HH:mm:ss'),
          ].join(' · '),
          onAlreadyDone: finish,
        },
      },
    )
    if (!saved) return
    Toast(t('presence.record.saved'))
    finish()
  }

  return { ...choices, moment, ConfirmOperation }
}
