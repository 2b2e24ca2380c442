import { findRecord } from '@tillora/common/entidad'
import { ref, type Ref } from 'vue'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { failureText, toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { t, withColon } from '@/js/i18n'
import { entorno } from '@/js/stores/entorno'
import { notifyReadingError } from '@/js/utils/notifyReadingError'
import { alertMissingInstant, type Moment } from '../clocking/marcaje'
import { nameOf } from '../clocking/workerNames'
import { callWorkersAt } from '../clocking/situacion'
import type { LocalTrabajador } from './massFilter'

/** The workers who are to get a clocking: read one by one, or picked from a search's results. */
export function useGatheredWorkers(moment: Ref<Moment>) {
  const erp = useErpCall()
  const readings = useReadingQueue()
  const workersList = ref<LocalTrabajador[]>([])
  const completeList = ref<LocalTrabajador[]>([])
  const isPicking = ref(false)
  const searchFieldValue = ref('')
  /** What has found each worker last. */
  const texts = new Map<number, string>()

  function add(worker: LocalTrabajador) {
    const listed = findRecord(workersList.value, worker)
    if (listed) {
      // Another moment may have been chosen since.
      listed.TrabajadorElementoProduccion = worker.TrabajadorElementoProduccion
      return BkNotification.Toast(t('presence.mass.alreadyListed', { name: nameOf(worker) }))
    }
    workersList.value.push({ ...worker, checked: true })
    // The camera hides the list, and on a phone its end is soon out of sight.
    BkNotification.Toast(
      `${withColon(t('presence.line.workers'))} ${workersList.value.length} · ${nameOf(worker)}`,
    )
    // Read right after a card that has opened the choice, which would drop whoever is not in it.
    if (isPicking.value) completeList.value.push({ ...worker, checked: true })
  }

  function offer(found: LocalTrabajador[]) {
    const marked = [...workersList.value, ...completeList.value.filter(worker => worker.checked)]
    completeList.value = found.map(worker => ({ ...worker, checked: !!findRecord(marked, worker) }))
    isPicking.value = true
  }

  async function find(text: string) {
    if (!entorno()) return
    const asked = moment.value
    if (!asked.day) return alertMissingInstant()
    const found: LocalTrabajador[] | undefined = await erp.read(() => callWorkersAt(text, asked), {
      tellFailure: error =>
        text ? notifyReadingError(`${withColon(text)} ${failureText(error)}`) : toastConnectionFailed(error),
    })
    for (const { Id } of found ?? []) texts.set(Id, text)
    // Left there when it was read without a connection.
    if (found && searchFieldValue.value === text) searchFieldValue.value = ''
    if (!found) searchFieldValue.value ||= text
    else if (found.length === 1) add(found[0]!)
    // No choice of nobody: it would stand in the way of the next card.
    else if (!found.length && text)
      notifyReadingError(`${withColon(text)} ${t('searchEntityERP.noResultsToastText')}`)
    else offer(found)
  }

  /** Each card is a place of its own: one after another, a crew would take minutes when replies are slow. */
  const search = (text: string) => readings.inTurn(find, text)(text)

  /** What these workers are on at that moment. Of a whole crew one reply may well be lost, and so has a second try. */
  async function readAgain(workers: LocalTrabajador[], at: Moment) {
    const asked = [...new Set(workers.map(({ Id }) => texts.get(Id)!))]
    const replies = await Promise.all(
      asked.map(text => callWorkersAt(text, at).catch(() => callWorkersAt(text, at))),
    )
    return replies.flat()
  }

  /** Shows what they are on by now. */
  function renew(found: LocalTrabajador[]) {
    for (const worker of workersList.value) {
      const now = findRecord(found, worker)
      if (now) worker.TrabajadorElementoProduccion = now.TrabajadorElementoProduccion
    }
  }

  /** Emptied at once: a card reader may be typing the next code already. */
  function searchTyped() {
    const text = searchFieldValue.value.trim()
    searchFieldValue.value = ''
    search(text)
  }

  /** Of those who are listed, only who was there to be picked can leave the list. */
  function pick(marked: LocalTrabajador[]) {
    const others = workersList.value.filter(worker => !findRecord(completeList.value, worker))
    workersList.value = [...others, ...marked]
    completeList.value = completeList.value.map(worker => ({ ...worker, checked: false }))
    isPicking.value = false
  }

  function takeOut(ids: number[]) {
    workersList.value = workersList.value.filter(({ Id }) => !ids.includes(Id))
    for (const worker of completeList.value) if (ids.includes(worker.Id)) worker.checked = false
  }

  function removeByHand({ Id }: LocalTrabajador) {
    shieldUntilSeen() // The next one moves under the finger, and would miss their clocking.
    takeOut([Id])
  }

  return {
    workersList,
    completeList,
    isPicking,
    searchFieldValue,
    search,
    searchTyped,
    readAgain,
    renew,
    pick,
    takeOut,
    removeByHand,
  }
}
