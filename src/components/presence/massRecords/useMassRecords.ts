import { findRecord } from '@tillora/common/entidad'
import { computed, ref } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import {
  openWrites,
  reasonOf,
  toastConnectionFailed,
  useErpCall,
  type ErpSteps,
  type Subject,
} from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callRecalculateCurrentAndPreviousDays } from '@/js/services/production/lines'
import { useTraceabilityStore } from '@/js/stores/traceability'
import {
  alertInvalidActivity,
  alertMissingInstant,
  instantOf,
  isLockedPresence,
  marcajeOf,
  nowText,
  precedes,
  runningMoment,
} from '../clocking/marcaje'
import { isAmong, sendMarcajes, type Marcado } from '../clocking/sendMarcajes'
import { useLineaAndActividad } from '../clocking/useLineaAndActividad'
import { asignacionOf, isOn } from './massFilter'
import { useGatheredWorkers } from './useGatheredWorkers'

const { Failure, Toast } = BkNotification
const ALL_LINES = 0
const REFUSAL_MS = 4000
const CHANGED_MS = 6000

function recalculate(steps: ErpSteps) {
  const call = () => callRecalculateCurrentAndPreviousDays(ALL_LINES, nowText())
  // Nobody waits after a late reply.
  if (steps.isCancelled()) return steps.read(call, { background: true })
  const tell = () => Failure(t('presence.mass.notRecalculated'), REFUSAL_MS)
  return steps.write(call, {
    preloader: t('presence.line.recalculating'),
    onRefused: tell,
    tellFailure: tell,
  })
}

/** One clocking, the same for many workers. */
export function useMassRecords() {
  const moment = ref(runningMoment())
  /** The date and time fields are built anew for each group of workers. */
  const startedAt = ref(Date.now())
  const instant = computed(() => instantOf(moment.value))
  const choices = useLineaAndActividad()
  const gathered = useGatheredWorkers(moment)
  const listed = gathered.workersList
  const erp = useErpCall({ subject: () => listed.value.map(({ Id }): Subject => `trabajador:${Id}`) })

  const errors = useFieldErrors({
    worker() {
      const text = gathered.searchFieldValue.value.trim()
      return text && t('searchEntityERP.notChosen', { text })
    },
  })

  function startNextGroup(idsDone: number[]) {
    gathered.takeOut(idsDone)
    if (listed.value.length) return
    choices.clearChoices()
    moment.value = runningMoment()
    startedAt.value = Date.now()
  }

  /** Whoever is to get another clocking stays. */
  const takeOutDone = (done: Marcado[]) =>
    startNextGroup(
      listed.value
        .filter(worker => isAmong(done, worker, choices.actividad.value, choices.lineaOfRecord.value))
        .map(({ Id }) => Id),
    )
  useBusEvent('some-records-done', takeOutDone)

  async function generate() {
    if (!errors.check()) return
    const [actividad, linea] = [choices.actividad.value, choices.lineaOfRecord.value]
    const at = instantOf(moment.value)
    if (!actividad) return Failure(t('presence.mass.needsActivity'))
    if (!linea && !choices.takesNoLinea.value) return Failure(t('presence.mass.needsLine'))
    if (isLockedPresence(actividad)) return alertInvalidActivity()
    if (!at) return alertMissingInstant()

    const inTime = listed.value.filter(worker => !precedes(at, asignacionOf(worker)))
    if (!inTime.length) return Failure(t('presence.mass.allOutOfRange'))
    if (inTime.length < listed.value.length) Toast(t('presence.mass.someOutOfRange'))
    // One more clocking would end the activity of who is on it. If all are, that is what is wanted.
    const others = inTime.filter(worker => !isOn(worker, actividad, linea))
    const sentFor = others.length ? others : inTime
    const idsLeftOut = listed.value.filter(worker => !sentFor.includes(worker)).map(({ Id }) => Id)
    const marcajes = sentFor.map(worker => marcajeOf(worker, actividad, linea, at))

    const saved = await erp.operation(async steps => {
      const options = { preloader: t('presence.record.saving'), tellFailure: toastConnectionFailed }
      const now = await steps.read(() => gathered.readAgain(sentFor), options)
      if (!now) return
      // Clocked at a terminal since they were listed: one more clocking would end what is to begin.
      const changed = sentFor.filter(worker => {
        const read = findRecord(now, worker)
        const isAskedAbout = openWrites('marcaje', `trabajador:${worker.Id}`).length
        return read && !isAskedAbout && isOn(read, actividad, linea) !== isOn(worker, actividad, linea)
      })
      if (changed.length) {
        gathered.takeOut([...idsLeftOut, ...changed.map(({ Id }) => Id)])
        const names = changed.map(({ Sujeto }) => Sujeto.NombreSujeto ?? Sujeto.Nombre).join(', ')
        return Failure(t('presence.mass.changedMeanwhile', { names }), CHANGED_MS)
      }
      return sendMarcajes(steps, marcajes, {
        ...options,
        onRefused: refusal => Failure(reasonOf(refusal), REFUSAL_MS),
        onDone(done) {
          if (!steps.isCancelled()) Toast(t('presence.mass.saved'))
          takeOutDone(done)
          return recalculate(steps)
        },
      })
    })
    if (saved && idsLeftOut.length) startNextGroup(idsLeftOut)
  }

  void choices.chooseLinea(useTraceabilityStore().lineaDeProduccionSeleccionada)
  return { ...choices, ...gathered, errors, moment, startedAt, instant, generate }
}
