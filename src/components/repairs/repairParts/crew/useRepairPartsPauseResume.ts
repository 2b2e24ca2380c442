import { sameRecord } from '@tillora/common/entidad'
import type { PuestoTrabajo, WorkPartDetails, WorkPartItem } from '@tillora/common/reparaciones'
import type { Trabajador } from '@tillora/common/sujetos'
import { reactive } from 'vue'
import { byToast, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { SelectionActions } from '@/js/enums/externalRepairParts'
import { t } from '@/js/i18n'
import { useRepairPartsStore } from '@/js/stores/repairParts'
import { joinNames } from '@/js/utils/joinNames'
import { moveItemToFrontByProp } from '@/js/utils/moveItemToFrontByProp'
import { partNumber, workText } from '../partTexts'
import { failsWith, subjectOf } from '../repairCalls'
import type { CrewAction } from './crewActions'

const { PAUSE, RESUME } = SelectionActions
const DONE_MS = 4000

type Part = WorkPartItem | WorkPartDetails

const isPauseOrResume = ({ kind }: CrewAction) => kind === PAUSE || kind === RESUME

interface Begun {
  action: CrewAction
  part: Part
  onDone: () => unknown
}

/** Pauses, resumes and starts: asks for the workers and the work position that are still missing, then sends. */
export function useRepairPartsPauseResume(erp: ErpCall) {
  const store = useRepairPartsStore()
  const { isActive } = usePage()
  let begun: Begun | undefined
  let selectedWorkers: Trabajador[] = []
  let selectedWorkPosition: PuestoTrabajo | null = null

  const namesOf = (workers: Trabajador[]) => workers.map(({ Sujeto }) => Sujeto?.NombreCompleto).join(', ')
  const describe = ({ action, part }: Begun, workers: Trabajador[] = []) =>
    workText(partNumber(part), t(action.name), namesOf(workers))

  function loadCandidates(steps: ErpSteps, { action: { candidates }, part }: Begun) {
    const options = { preloader: t(candidates.loading), ...failsWith(t(candidates.failed)) }
    return steps.read(() => candidates.load(part.Id_ParteProduccion), options)
  }

  function askForWorkers(now: Begun, candidates: Trabajador[]) {
    crew.selectWorkersData = candidates
    crew.askedFor = describe(now)
    crew.isSelectWorkPositionPopupOpened = false
    crew.isSelectWorkersPopupOpened = isActive.value
  }

  function askForPosition(now: Begun, workers: Trabajador[]) {
    crew.askedFor = describe(now, workers)
    crew.canChooseOthers = selectedWorkers.length > 0 && crew.selectWorkersData.length > 1
    crew.isSelectWorkersPopupOpened = false
    crew.isSelectWorkPositionPopupOpened = true
  }

  /**
   * What was chosen is taken out before it is sent: should that take long, the next choice must not go with it. Gives
   * who did it on what, and at which position.
   */
  async function send(steps: ErpSteps, { action, part }: Begun, workers: Trabajador[]) {
    const position = action.asksPosition ? selectedWorkPosition : null
    const { onRefused, ...options } = byToast(t(action.failed))
    crew.isSelectWorkersPopupOpened = crew.isSelectWorkPositionPopupOpened = false
    selectedWorkers = []
    selectedWorkPosition = null
    const accepted = await steps.writeAction(() => action.send(part.Id_ParteProduccion, workers, position), {
      ...options,
      preloader: t(action.sending),
      onRefused(refusal) {
        if (action.kind === RESUME) selectedWorkPosition ??= position // For another try.
        onRefused(refusal)
      },
    })
    return accepted && joinNames(partNumber(part), namesOf(workers), position?.Descripcion)
  }

  /** `choose` counts only if the step may run: a tap during a write must not change what that write is about. */
  async function nextStep(now: Begun | undefined, choose: (worker: Trabajador) => void) {
    const { worker } = store
    if (!now || !worker) return
    const { action, part } = now
    const step = async (steps: ErpSteps) => {
      choose(worker)
      if (action.candidates.count(part) > 1 && !selectedWorkers.length) {
        const candidates = await loadCandidates(steps, now)
        if (!candidates) return
        const isOnlyTheUser = candidates.length === 1 && sameRecord(candidates[0], worker)
        if (!isOnlyTheUser) return { candidates }
        selectedWorkers = crew.selectWorkersData = candidates
      }
      const workers = selectedWorkers.length ? selectedWorkers : [worker]
      if (action.asksPosition && !selectedWorkPosition) return { workers }
      return { done: await send(steps, now, workers) }
    }
    const next = await erp.operation(step, {
      what: describe(now),
      subject: subjectOf(part.Id_ParteProduccion),
    })
    if (next?.candidates) {
      askForWorkers(now, next.candidates)
      if (!next.candidates.length && isPauseOrResume(action)) await now.onDone() // A colleague has done it already.
      return
    }
    if (next?.workers) return askForPosition(now, next.workers)
    if (!next?.done) return
    BkNotification.Toast([t(action.done), next.done].join('\n'), DONE_MS)
    await now.onDone()
  }

  /**
   * An abandoned pause or resume goes on where it stopped, until the part is loaded again: then it is another object.
   * A refused resume keeps its position for another try.
   */
  function keepWhatStillHolds({ action, part }: Begun) {
    const goesOn = action === begun?.action && part === begun.part && isPauseOrResume(action)
    if (!goesOn) selectedWorkers = []
    if (action.kind !== RESUME) selectedWorkPosition = null
  }

  const crew = reactive({
    isSelectWorkersPopupOpened: false,
    isSelectWorkPositionPopupOpened: false,
    selectWorkersData: [] as Trabajador[],
    /** The part, the action and its workers, for the popups. */
    askedFor: '',
    /** The workers that a position is asked for were chosen, maybe wrongly. */
    canChooseOthers: false,

    begin(action: CrewAction, part: Part, onDone: () => unknown) {
      const next = { action, part, onDone }
      return nextStep(next, () => {
        keepWhatStillHolds(next)
        begun = next
      })
    },
    applyWorkers: (workers: Trabajador[]) =>
      nextStep(begun, worker => (selectedWorkers = moveItemToFrontByProp(workers, worker.Id, 'Id'))),
    chooseOthers: () => nextStep(begun, () => (selectedWorkers = [])),
    applyPosition: (position: PuestoTrabajo) => nextStep(begun, () => (selectedWorkPosition = position)),
  })
  return crew
}
