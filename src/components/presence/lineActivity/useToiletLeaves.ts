import { findRecord } from '@tillora/common/entidad'
import type { PeticionSalidaAseos } from '@tillora/common/production/presencia'
import type { Respuesta } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, reactive, type Ref } from 'vue'
import { loadPhotos } from '@/components/common/workerPhotos'
import { byToast, reasonOf, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { prompt } from '@/js/common/feedback/prompt'
import { closeFailure } from '@/js/common/feedback/toasts'
import { t } from '@/js/i18n'
import {
  callAuthorizeOutputWorker,
  callFinalizeOutputWorker,
  callGetRequestWorkersOutputLine,
  callGetWorkersOutputLine,
  callRequestLineOutAuthorization,
  callSavePetitionAreaAuthorization,
} from '@/js/services/production/lineExits'
import { nowText } from '../clocking/marcaje'
import { nameOf, namesOf } from '../clocking/workerNames'
import { oncePerWorker } from './lineEntries'

const HINT_MS = 6000
const FAILURE_MS = 14_000

const LOADS = { outside: callGetWorkersOutputLine, queue: callGetRequestWorkersOutputLine }
type ListName = keyof typeof LOADS

export interface LeaveList {
  rows: PeticionSalidaAseos[]
  isLoading: boolean
}

/** For nobody the ERP may answer anything but a list. */
const rowsOf = (tag: PeticionSalidaAseos[] | null) => (Array.isArray(tag) ? tag : [])

/** The line's queue for the toilets, and those who are out. `onMoved`: a worker has left or come back. */
export function useToiletLeaves(erp: ErpCall, linea: Ref<LineaProduccion | null>, onMoved: () => unknown) {
  const lists = reactive<Record<ListName, LeaveList>>({
    outside: { rows: [], isLoading: false },
    queue: { rows: [], isLoading: false },
  })
  const hasZones = computed(() => !!linea.value?.ZonasAutorizadasAseos?.length)
  let refused = ''

  const telling = (text: string) => ({
    ...byToast(),
    onRefused(refusal: Respuesta) {
      refused = `${text} ${reasonOf(refusal)}`
      BkNotification.Failure(refused, FAILURE_MS)
    },
  })

  async function load(name: ListName, preloader: string | false = false) {
    const id = linea.value?.Id
    if (!id || !hasZones.value) return
    // The rows stay meanwhile: without them their column would scroll back to its top after every action.
    const list = lists[name]
    list.isLoading = true
    const tellFailure = () => {
      Object.assign(list, { rows: [], isLoading: false })
      BkNotification.Failure(t('presence.toilets.notLoaded'), FAILURE_MS)
    }
    const rows = await erp.readAction(() => LOADS[name](id), {
      latest: name,
      preloader,
      mayBeNone: true,
      tellFailure,
    })
    if (rows !== undefined) Object.assign(list, { rows: oncePerWorker(rowsOf(rows)), isLoading: false })
    void loadPhotos(erp, () => list.rows)
  }

  const Refresh = () => void Promise.all([load('outside'), load('queue')])

  function Clear() {
    for (const name of ['outside', 'queue'] as const) {
      erp.forget(name)
      Object.assign(lists[name], { rows: [], isLoading: false })
    }
  }

  async function AddWorkers(workers: Trabajador[]) {
    const line = linea.value
    if (line && !hasZones.value) return BkNotification.Failure(t('presence.toilets.noZones'), HINT_MS)
    if (!line || !workers.length) return BkNotification.Failure(t('presence.toilets.nobodySelected'), HINT_MS)
    const preloader = t('common.saving')
    const accepted = await erp.writeAction(() => callRequestLineOutAuthorization(line, workers, nowText()), {
      what: `${t('presence.toilets.request')} · ${namesOf(workers)}`,
      preloader,
      ...telling(t('presence.toilets.requestFailed')),
    })
    if (accepted) await load('queue', preloader)
  }

  /**
   * Once accepted: the lists come two replies later, and meanwhile the same would be tapped again. An earlier refusal
   * that still shows would look like the answer to this.
   */
  function takeOff(name: ListName, worker: Trabajador) {
    closeFailure(refused)
    shieldUntilSeen() // One more tap would send out, or back, whoever's row takes this one's place.
    const { rows } = lists[name]
    lists[name].rows = rows.filter(({ Trabajador }) => Trabajador.Id !== worker.Id)
    return rows.filter(({ Trabajador }) => Trabajador.Id === worker.Id)
  }

  /** After no reply. Told as failed, it would be tapped again, where by then the next worker's row stands. */
  const lookWhether =
    (isOut: boolean, { Id }: LineaProduccion, worker: Trabajador) =>
    async () => {
      const rows = await erp.readAction(() => LOADS.outside(Id), { background: true })
      if (rows === undefined) return undefined
      return isOut === rowsOf(rows).some(({ Trabajador }) => Trabajador.Id === worker.Id)
    }

  async function AuthorizeOutputWorker(worker: Trabajador) {
    const line = linea.value
    if (!line) return
    const options = {
      what: `${t('presence.toilets.authorize')} · ${nameOf(worker)}`,
      preloader: t('presence.toilets.authorizing'),
      ...telling(t('presence.toilets.authorizeFailed')),
      look: lookWhether(true, line, worker),
    }
    if (!(await erp.writeAction(() => callAuthorizeOutputWorker(line.Id, worker.Id), options))) return
    lists.outside.rows.push(...takeOff('queue', worker))
    await onMoved()
  }

  async function FinalizeOutputWorker(worker: Trabajador) {
    const line = linea.value
    if (!line) return
    const options = {
      what: `${t('presence.toilets.end')} · ${nameOf(worker)}`,
      preloader: t('presence.toilets.ending'),
      ...telling(t('presence.toilets.endFailed')),
      look: lookWhether(false, line, worker),
    }
    if (!(await erp.writeAction(() => callFinalizeOutputWorker(line.Id, worker.Id, nowText()), options)))
      return
    takeOff('outside', worker)
    await onMoved()
  }

  async function AddInfoOutputWorker(peticion: PeticionSalidaAseos) {
    const line = linea.value
    const NumeroAseo = await prompt({
      title: t('presence.toilets.numberTitle'),
      text: t('presence.toilets.numberQuestion'),
    })
    if (NumeroAseo === undefined || !line) return
    const options = {
      preloader: t('common.saving'), // The next tap lets the worker go, and would be refused meanwhile.
      ...byToast(),
    }

    /** The row goes back whole, and so as the ERP has it now: the worker may be out already. */
    async function readAgain(steps: ErpSteps) {
      for (const load of [LOADS.queue, LOADS.outside]) {
        const rows = await steps.readAction(() => load(line!.Id), options)
        if (rows === undefined) return
        const now = findRecord(rowsOf(rows), peticion)
        if (now) return now
      }
      return null
    }

    /** The lists may have been read again while it was typed or saved. */
    function show(number: PeticionSalidaAseos['NumeroAseo']) {
      const row = findRecord([...lists.queue.rows, ...lists.outside.rows], peticion)
      if (row) row.NumeroAseo = number
    }
    const before = peticion.NumeroAseo
    show(NumeroAseo)
    const isSaved = await erp.operation(
      async steps => {
        const now = await steps.onNow({ read: () => readAgain(steps) })
        return now && steps.write(() => callSavePetitionAreaAuthorization([{ ...now, NumeroAseo }]), options)
      },
      { what: `${t('presence.toilets.numberTitle')} ${NumeroAseo} · ${nameOf(peticion.Trabajador)}` },
    )
    show(isSaved ? NumeroAseo : before)
  }

  return {
    lists,
    hasZones,
    Refresh,
    Clear,
    AddWorkers,
    AuthorizeOutputWorker,
    FinalizeOutputWorker,
    AddInfoOutputWorker,
  }
}
