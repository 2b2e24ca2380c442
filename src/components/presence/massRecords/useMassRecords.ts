import { computed, ref } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import {
  reasonOf,
  toastConnectionFailed,
  useErpCall,
  type ErpSteps,
  type Subject,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { callMakeNewRecordsWorkers } from '@/js/services/presence/clockings'
import { callRecalculateCurrentAndPreviousDays } from '@/js/services/production/lines'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { formatDate } from '@/js/utils/date'
import {
  alertInvalidActivity,
  alertMissingInstant,
  currentMoment,
  instantOf,
  isLockedPresence,
  marcajeOf,
  nowText,
  precedes,
  workerIdsOf,
} from '../clocking/marcaje'
import { useLineaAndActividad } from '../clocking/useLineaAndActividad'
import { asignacionOf } from './massFilter'
import { useGatheredWorkers } from './useGatheredWorkers'

const { Failure, Toast } = BkNotification
const ALL_LINES = 0
const REFUSAL_MS = 4000

function recalculate(steps: ErpSteps) {
  const tell = () => Failure(t('presence.mass.notRecalculated'), REFUSAL_MS)
  return steps.write(() => callRecalculateCurrentAndPreviousDays(ALL_LINES, nowText()), {
    preloader: t('presence.line.recalculating'),
    onRefused: tell,
    tellFailure: tell,
  })
}

/** One clocking, the same for many workers. */
export function useMassRecords() {
  const moment = ref(currentMoment())
  /** The date and time fields are built anew for each group of workers. */
  const startedAt = ref(Date.now())
  const instant = computed(() => instantOf(moment.value))
  const choices = useLineaAndActividad()
  const gathered = useGatheredWorkers(moment)
  const listed = gathered.workersList
  const erp = useErpCall({ subject: () => listed.value.map(({ Id }): Subject => `trabajador:${Id}`) })

  // The reply may come when the page has been opened anew, and the same workers gathered again.
  useBusEvent('mass-records-done', gathered.takeOut)

  function startNextGroup(idsDone: number[]) {
    gathered.takeOut(idsDone)
    if (listed.value.length) return
    choices.clearChoices()
    moment.value = currentMoment()
    startedAt.value = Date.now()
  }

  async function generate() {
    const [actividad, linea, at] = [choices.actividad.value, choices.lineaOfRecord.value, instant.value]
    if (!actividad) return Failure(t('presence.mass.needsActivity'))
    if (!linea && !choices.takesNoLinea.value) return Failure(t('presence.mass.needsLine'))
    if (isLockedPresence(actividad)) return alertInvalidActivity()
    if (!at) return alertMissingInstant()

    const idsListed = listed.value.map(({ Id }) => Id)
    const marcajes = listed.value
      .filter(worker => !precedes(at, asignacionOf(worker)))
      .map(worker => marcajeOf(worker, actividad, linea, at))
    if (!marcajes.length) return Failure(t('presence.mass.allOutOfRange'))
    if (marcajes.length < idsListed.length) Toast(t('presence.mass.someOutOfRange'))

    await erp.operation(async steps => {
      function finish(ids: number[]) {
        startNextGroup(ids)
        return recalculate(steps)
      }
      const saved = await steps.writeAction(() => callMakeNewRecordsWorkers(marcajes), {
        preloader: t('presence.record.saving'),
        tellFailure: toastConnectionFailed,
        onRefused(refusal) {
          Failure(reasonOf(refusal), REFUSAL_MS)
          eventBus.emit('mass-records-done', workerIdsOf(refusal.Tag))
        },
        askBeforeRepeat: {
          key: `marcajes:${actividad.Id}`,
          what: t('presence.mass.what', {
            count: marcajes.length,
            activity: actividad.Nombre,
            time: formatDate(at, 'DD/MM/YYYY HH:mm:ss'),
          }),
          sent: workerIdsOf(marcajes),
          onAlreadyDone: finish,
        },
      })
      if (!saved) return
      Toast(t('presence.mass.saved'))
      eventBus.emit('mass-records-done', workerIdsOf(marcajes))
      await finish(idsListed)
    })
  }

  void choices.chooseLinea(useTraceabilityStore().lineaDeProduccionSeleccionada)
  return { ...choices, ...gathered, moment, startedAt, instant, generate }
}
