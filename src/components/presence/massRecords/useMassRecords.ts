import { findRecord } from '@tillora/common/entidad'
import type { Trabajador } from '@tillora/common/sujetos'
import dayjs from 'dayjs'
import { computed, ref } from 'vue'
import {
  reasonOf,
  toastConnectionFailed,
  useErpCall,
  type ErpCall,
  type Subject,
} from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'
import {
  alertInvalidActivity,
  alertMissingInstant,
  instantOf,
  isLockedPresence,
  marcajeOf,
  precedes,
  runningMoment,
  workerIdsOf,
} from '../clocking/marcaje'
import { entryOf, recordMarcajes } from '../clocking/recordMarcajes'
import {
  asignacionOf,
  asignacionOn,
  situacionesOf,
  withoutLater,
  type Beginning,
} from '../clocking/situacion'
import { useLineaAndActividad } from '../clocking/useLineaAndActividad'
import { briefNamesOf } from '../clocking/workerNames'
import { askWhoIsMeant } from './askWhoIsMeant'
import type { LocalTrabajador } from './massFilter'
import { recalculateProduction } from './recalculateProduction'
import { useGatheredWorkers } from './useGatheredWorkers'

const { Failure, Toast } = BkNotification
const REFUSAL_MS = 4000
const CHANGED_MS = 6000

const isOnIt = ({ TrabajadorElementoProduccion }: LocalTrabajador, chosen: Beginning) =>
  !!asignacionOn(TrabajadorElementoProduccion, chosen)

/** Has ended the chosen activity, which presence may outlast, or gone home. */
function hasLeft(before: LocalTrabajador, now: LocalTrabajador, chosen: Beginning) {
  const [had, has] = [before.TrabajadorElementoProduccion.length, now.TrabajadorElementoProduccion.length]
  return has < had && (!has || (isOnIt(before, chosen) && !isOnIt(now, chosen)))
}

interface Saving {
  /** Who gets it. */
  group: number[]
  /** With those who could have got it, too. */
  crew: number[]
}

/** One clocking, the same for many workers. */
export function useMassRecords() {
  const moment = ref(runningMoment())
  /** The date and time fields are built anew for each group of workers. */
  const startedAt = ref(Date.now())
  /** The clock's is that of the whole minute, as the field shows it: its seconds would stand still here. */
  const instant = computed(() => {
    const at = instantOf(moment.value)
    return at && moment.value.running ? dayjs(at).endOf('minute').toDate() : at
  })
  const choices = useLineaAndActividad()
  const gathered = useGatheredWorkers(moment)
  const listed = gathered.workersList
  /** What the user waits for, or what has come to nothing so far. */
  let saving: Saving | undefined
  const erp: ErpCall = useErpCall({
    subject: () => listed.value.map(({ Id }): Subject => `trabajador:${Id}`),
    reload,
  })

  const errors = useFieldErrors({
    worker() {
      const text = gathered.searchFieldValue.value.trim()
      return text && t('searchEntityERP.notChosen', { text })
    },
  })

  /** Whoever of the group is left may need another try. A card that was read while it was saved is of the next one. */
  function startNextGroup(idsDone: number[], saved = saving) {
    gathered.takeOut(idsDone)
    const areLeft = (ids?: number[]) => listed.value.some(({ Id }) => !ids || ids.includes(Id))
    if (areLeft(saved?.group)) return
    choices.clearChoices()
    // Who is left was on something else when the others went home. The time is for them too.
    if (areLeft(saved?.crew)) return
    moment.value = runningMoment()
    startedAt.value = Date.now()
  }

  /** Whoever is to get another clocking stays, unless that is for the next group, which has been read since. */
  function takeOutDone(clocked: Trabajador[], done: string[], saved: Saving) {
    const [actividad, linea] = [choices.actividad.value, choices.lineaOfRecord.value]
    const isSameChosen = clocked.every(worker => done.includes(entryOf(worker, actividad, linea)))
    const isNextRead = listed.value.some(worker => !findRecord(clocked, worker))
    const ids = clocked.map(({ Id }) => Id)
    if (isSameChosen) startNextGroup(ids, saved)
    else if (isNextRead) gathered.takeOut(ids)
  }

  /** Whoever has begun or ended the chosen activity meanwhile has nothing left to be sent. */
  async function reload() {
    const found = await erp.read(() => gathered.readAgain(listed.value, moment.value), { background: true })
    const chosen = { actividad: choices.actividad.value, linea: choices.lineaOfRecord.value }
    const done = listed.value.filter(worker => {
      const [before, now] = [withoutLater(worker, instant.value), findRecord(found, worker)]
      return now && (isOnIt(before, chosen) ? hasLeft(before, now, chosen) : isOnIt(now, chosen))
    })
    // Asked for the chosen time, the ERP says nothing of those who came after it, and they would get a clocking.
    const late = listed.value.filter(worker => precedes(instant.value, asignacionOf(worker)))
    gathered.renew((found ?? []).filter(worker => !findRecord(late, worker)))
    if (!done.length) return
    Toast(t('presence.record.alreadyRecorded', { what: briefNamesOf(done) }), CHANGED_MS)
    startNextGroup(done.map(({ Id }) => Id))
  }

  async function generate() {
    if (!errors.check()) return
    const [actividad, linea, at] = [choices.actividad.value, choices.lineaOfRecord.value, moment.value]
    const recordedAt = instantOf(at)
    if (!actividad) return Failure(t('presence.mass.needsActivity'))
    if (!linea && !choices.takesNoLinea.value) return Failure(t('presence.mass.needsLine'))
    if (isLockedPresence(actividad)) return alertInvalidActivity()
    if (!recordedAt) return alertMissingInstant()

    const inTime = listed.value.filter(worker => !precedes(recordedAt, asignacionOf(worker)))
    if (!inTime.length) return Failure(t('presence.mass.allOutOfRange'))
    if (inTime.length < listed.value.length) Toast(t('presence.mass.someOutOfRange'))

    const listedAtTap = [...listed.value] // Cards are read while the question stands, too.
    const crew = inTime.map(({ Id }) => Id)
    const workers = await askWhoIsMeant(inTime, actividad, linea, recordedAt)
    if (!workers) return
    const seen = workers.map(worker => withoutLater(worker, recordedAt))
    const isPart = workers.length < inTime.length
    const saved = (saving = { group: isPart ? workers.map(({ Id }) => Id) : crew, crew })
    const isSaved = await recordMarcajes(erp, {
      workers,
      actividad,
      linea,
      instant: recordedAt,
      seen: seen.flatMap(situacionesOf),
      mayHaveMoved: true,
      // Without those who have clocked out since they were read.
      read: async () =>
        (await gathered.readAgain(workers, at))
          .filter(worker => !hasLeft(findRecord(seen, worker) ?? worker, worker, { actividad, linea }))
          .flatMap(situacionesOf),
      mayEnd: true,
      isEndAsked: isPart,
      marcajesOf: clocked => clocked.map(worker => marcajeOf(worker, actividad, linea, recordedAt)),
      preloader: t('presence.record.saving'),
      tellFailure: toastConnectionFailed,
      onDone(done) {
        const isDone = (worker: Trabajador) => done.includes(entryOf(worker, actividad, linea))
        takeOutDone(workers.filter(isDone), done, saved)
        recalculateProduction(erp)
      },
      onRefused(refusal) {
        Failure(reasonOf(refusal), REFUSAL_MS)
        startNextGroup(workerIdsOf(refusal.Tag))
      },
    })
    if (!isSaved) return
    saving = undefined
    Toast(t('presence.mass.saved'))
    // Or the next crew would take them along.
    const others = listedAtTap.filter(worker => !workers.includes(worker))
    if (others.length) Toast(t('presence.mass.stillListed', { names: briefNamesOf(others) }), CHANGED_MS)
  }

  void choices.chooseLinea(useTraceabilityStore().lineaDeProduccionSeleccionada)
  return { ...choices, ...gathered, errors, moment, startedAt, instant, generate }
}
