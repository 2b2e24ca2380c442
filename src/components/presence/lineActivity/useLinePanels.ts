import type { PeticionSalidaAseos } from '@tillora/common/production/presencia'
import { nextTick, reactive, shallowRef, watch, type ComponentPublicInstance, type Ref } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { t } from '@/js/i18n'
import { entriesOfWorkers, oncePerWorker, type LineEntry } from './lineEntries'
import type { useLineWorkers } from './useLineWorkers'

/** What opens and closes on the line's screen. Its two panels do so only where there is no room for columns. */
export function useLinePanels(
  { linea, entries, selected, isLoading, hasFailed, refresh, toilets }: ReturnType<typeof useLineWorkers>,
  hasColumns: Ref<boolean>,
  toiletsCard: Readonly<Ref<ComponentPublicInstance | null>>,
) {
  const opened = reactive({ selections: false, records: false, manual: false, lineChange: false })
  const detailed = shallowRef<LineEntry | null>(null)

  /** Opens its worker. As a filter it would leave the others ticked, and so in the next action unseen. */
  async function readCard(codigo: string) {
    const find = () => entries.value.find(({ Trabajador }) => Trabajador.Codigo === codigo)
    if (!linea.value) return refuseReading(codigo, t('presence.line.chooseLine'))
    const isListed = !!find()
    const isLoaded = isListed || (await refresh()) // Whoever has just come in is not on the list yet.
    const read = find()
    if (read && (isListed || !document.querySelector('.modal-in'))) detailed.value = read
    else refuseReading(codigo, !read && isLoaded ? t('presence.line.notOnLine') : undefined)
  }

  /** The details close on a list that shows the new state, unless the next clocking is being entered by then. */
  async function closeDetails() {
    const entry = detailed.value
    await refresh()
    const isInUse = document.querySelectorAll('.modal-in').length > 1
    if (detailed.value === entry && !isInUse) detailed.value = null
  }

  // The outcome of an action shows on the workers' rows, which its panel would cover. Opened meanwhile, the panel stays:
  // with a late reply, the next action is being entered there.
  let hasActed = false
  watch(
    () => opened.records,
    () => (hasActed = false),
  )
  function act(action: () => unknown) {
    hasActed = true
    void action()
  }
  const failedEntries = () => entries.value.filter(entry => entry.lastRecordError)
  watch([isLoading, failedEntries], ([isReloading, failed]) => {
    if (hasActed && (isReloading || failed.length) && !opened.manual) opened.records = false
  })

  // After a failure the panel would show nobody away and nobody waiting, and cover what reads the line again.
  watch(hasFailed, isFailed => (opened.selections &&= !isFailed))

  /** Sent to the toilets' queue, and not seen there so far. */
  const requested = new Set<number>()

  function requestLeave() {
    const workers = oncePerWorker(selected.value).map(entry => entry.Trabajador)
    for (const { Id } of workers) requested.add(Id)
    return toilets.AddWorkers(workers)
  }

  /** The queue is all that tells of a request, and it stands below the edge or in a closed panel. */
  async function showRequested(queue: PeticionSalidaAseos[]) {
    const workers = queue.map(({ Trabajador }) => Trabajador).filter(({ Id }) => requested.delete(Id))
    if (!workers.length) return
    for (const entry of entriesOfWorkers(entries.value, workers)) entry.checked = false
    if (!hasColumns.value) {
      if (document.querySelector('.modal-in')) return
      opened.selections = true
    }
    await nextTick()
    toiletsCard.value?.$el.scrollIntoView({ block: 'nearest' })
  }
  watch(() => toilets.lists.queue.rows, showRequested)

  return { opened, detailed, closeDetails, readCard, act, requestLeave }
}
