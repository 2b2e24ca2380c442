import type { PeticionSalidaAseos } from '@tillora/common/production/presencia'
import type { Respuesta } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, reactive, type Ref } from 'vue'
import { reasonOf, toastConnectionFailed, toastRefusal, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { prompt } from '@/js/common/feedback/prompt'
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
import { loadPhotos } from '../workerPhotos'
import { oncePerWorker } from './lineEntries'

const HINT_MS = 6000
const FAILURE_MS = 14_000

const LOADS = { outside: callGetWorkersOutputLine, queue: callGetRequestWorkersOutputLine }
type ListName = keyof typeof LOADS

export interface LeaveList {
  rows: PeticionSalidaAseos[]
  isLoading: boolean
}

/** A refusal is told by the text and the reason, and followed by `reload`. */
const telling = (text: string, reload: () => unknown) => ({
  tellFailure: toastConnectionFailed,
  onRefused(refusal: Respuesta) {
    BkNotification.Failure(`${text} ${reasonOf(refusal)}`, FAILURE_MS)
    return reload()
  },
})

/** The line's queue for the toilets, and those who are out. `onMoved`: a worker has left or come back. */
export function useToiletLeaves(erp: ErpCall, linea: Ref<LineaProduccion | null>, onMoved: () => unknown) {
  const lists = reactive<Record<ListName, LeaveList>>({
    outside: { rows: [], isLoading: false },
    queue: { rows: [], isLoading: false },
  })
  const hasZones = computed(() => !!linea.value?.ZonasAutorizadasAseos?.length)

  async function load(name: ListName) {
    const id = linea.value?.Id
    if (!id || !hasZones.value) return
    // The rows stay meanwhile: without them their column would scroll back to its top after every action.
    const list = lists[name]
    list.isLoading = true
    const tell = () => {
      Object.assign(list, { rows: [], isLoading: false })
      BkNotification.Failure(t('presence.toilets.notLoaded'), FAILURE_MS)
    }
    const rows = await erp.readAction(() => LOADS[name](id), {
      latest: name,
      preloader: false,
      onRefused: tell,
      tellFailure: tell,
    })
    if (rows !== undefined)
      Object.assign(list, { rows: Array.isArray(rows) ? oncePerWorker(rows) : [], isLoading: false })
    void loadPhotos(erp, () => list.rows)
  }

  const Refresh = () => void Promise.all([load('outside'), load('queue')])

  function Clear() {
    for (const name of ['outside', 'queue'] as const) {
      erp.forget(name)
      Object.assign(lists[name], { rows: [], isLoading: false })
    }
  }

  /** Whether they are in the queue now. */
  async function AddWorkers(workers: Trabajador[]) {
    const line = linea.value
    if (line && !hasZones.value) return BkNotification.Failure(t('presence.toilets.noZones'), HINT_MS)
    if (!line || !workers.length) return BkNotification.Failure(t('presence.toilets.nobodySelected'), HINT_MS)
    const reload = () => void load('queue')
    const accepted = await erp.writeAction(
      () => {
        lists.queue.isLoading = true
        return callRequestLineOutAuthorization(line, workers, nowText())
      },
      { preloader: false, ...telling(t('presence.toilets.requestFailed'), reload), reload },
    )
    if (accepted) await load('queue')
    return !!accepted
  }

  async function AuthorizeOutputWorker({ Id }: Trabajador) {
    const options = {
      cancellable: true,
      preloader: t('presence.toilets.authorizing'),
      ...telling(t('presence.toilets.authorizeFailed'), Refresh),
    }
    const line = linea.value
    if (line && (await erp.writeAction(() => callAuthorizeOutputWorker(line.Id, Id), options)))
      await onMoved()
  }

  async function FinalizeOutputWorker({ Id }: Trabajador) {
    const options = {
      cancellable: true,
      preloader: t('presence.toilets.ending'),
      ...telling(t('presence.toilets.endFailed'), () => void load('outside')),
    }
    const line = linea.value
    if (line && (await erp.writeAction(() => callFinalizeOutputWorker(line.Id, Id, nowText()), options)))
      await onMoved()
  }

  async function AddInfoOutputWorker(peticion: PeticionSalidaAseos) {
    const typed = await prompt({
      title: t('presence.toilets.numberTitle'),
      text: t('presence.toilets.numberQuestion'),
    })
    if (typed === undefined) return
    const before = peticion.NumeroAseo
    peticion.NumeroAseo = typed
    const reload = () => void load('queue')
    function onRefused(refusal: Respuesta) {
      toastRefusal(refusal)
      reload()
    }
    if (
      !(await erp.write(() => callSavePetitionAreaAuthorization([peticion]), {
        preloader: false,
        tellFailure: toastConnectionFailed,
        onRefused,
        reload,
      }))
    )
      peticion.NumeroAseo = before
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
