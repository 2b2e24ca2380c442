import { findRecord } from '@tillora/common/entidad'
import { useParamRef } from '@tillora/params'
import { ref, type Ref } from 'vue'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callTrabajadoresAFecha } from '@/js/services/presence/workers'
import { entorno } from '@/js/stores/entorno'
import { formatDate } from '@/js/utils/date'
import { alertMissingInstant, momentAtTap, type Moment } from '../clocking/marcaje'
import type { LocalTrabajador } from './massFilter'

const momentoOf = ({ day, time, isDayNewer }: Moment) =>
  formatDate(day, 'DD/MM/YYYY') + (isDayNewer ? '  ' : ' ') + time

/** The workers who are to get a clocking: read one by one, or picked from a search's results. */
export function useGatheredWorkers(moment: Ref<Moment>) {
  const erp = useErpCall()
  const prefijo = useParamRef('PrefijoTrabajadoresAlmacen')
  const workersList = ref<LocalTrabajador[]>([])
  const completeList = ref<LocalTrabajador[]>([])
  const isPicking = ref(false)
  const searchFieldValue = ref('')
  /** What has found each worker last. */
  const requests = new Map<number, () => Promise<LocalTrabajador[]>>()

  function add(worker: LocalTrabajador) {
    if (findRecord(workersList.value, worker))
      return BkNotification.Toast(t('presence.mass.alreadyListed', { name: worker.Sujeto.Nombre }))
    workersList.value.push({ ...worker, checked: true })
    // Read right after a card that has opened the choice, which would drop whoever is not in it.
    if (isPicking.value && completeList.value.length) completeList.value.push({ ...worker, checked: true })
  }

  function offer(found: LocalTrabajador[]) {
    const marked = [...workersList.value, ...completeList.value.filter(worker => worker.checked)]
    completeList.value = found.map(worker => ({ ...worker, checked: !!findRecord(marked, worker) }))
    isPicking.value = true
  }

  const search = useReadingQueue().inTurn(async text => {
    const grupo = entorno()?.GrupoEmpresarial
    if (!grupo) return
    if (!moment.value.day) return alertMissingInstant()
    const asked = moment.value
    const request = () =>
      callTrabajadoresAFecha(`code:${text}`, momentoOf(momentAtTap(asked)), grupo.Id, prefijo.value ?? '')
    const found = await erp.read(request, { tellFailure: toastConnectionFailed })
    for (const { Id } of found ?? []) requests.set(Id, request)
    if (!found) searchFieldValue.value ||= text
    else if (found.length === 1) add(found[0]!)
    else offer(found)
  })

  /** Asks for these workers again. Of a whole crew one reply may well be lost: who is missing stays as listed. */
  async function readAgain(workers: LocalTrabajador[]) {
    const asked = [...new Set(workers.map(({ Id }) => requests.get(Id)))]
    const replies = await Promise.allSettled(asked.map(request => request?.()))
    return replies.flatMap(reply => (reply.status === 'fulfilled' && reply.value) || [])
  }

  /** Emptied at once: a card reader may be typing the next code already. */
  function searchTyped() {
    const text = searchFieldValue.value
    searchFieldValue.value = ''
    search(text)
  }

  /** A misread card finds nobody, and must not wipe the list. */
  function pick(marked: LocalTrabajador[]) {
    if (completeList.value.length) workersList.value = marked
    completeList.value = completeList.value.map(worker => ({ ...worker, checked: false }))
    isPicking.value = false
  }

  function takeOut(ids: number[]) {
    workersList.value = workersList.value.filter(({ Id }) => !ids.includes(Id))
    for (const worker of completeList.value) if (ids.includes(worker.Id)) worker.checked = false
  }

  return {
    workersList,
    completeList,
    isPicking,
    searchFieldValue,
    search,
    searchTyped,
    readAgain,
    pick,
    takeOut,
  }
}
