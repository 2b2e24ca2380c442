import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { tellStillWaiting } from '@/composables/useErpCall'

const REPORT_MS = 500

export type ListinQueue = ReturnType<typeof useListinQueue>

/**
 * There is no save button: changes, readings and moves take their turns, so that none overtakes or drops another. Each
 * save sends the whole listing, so the next one waits for it, as long as the screen does.
 */
export function useListinQueue(isBusy: Ref<boolean>, saveHead: () => Promise<unknown>) {
  /** Those that wait for their turns, and the one in hand. */
  const moves = ref(0)
  /** What is entered now would land on another listing. */
  const isLeaving = computed(() => moves.value > 0)
  const waiting = new Set<() => unknown>()
  let isLastAStep = false
  const readings = useReadingQueue()
  let timer: ReturnType<typeof setTimeout> | undefined

  const untilBusyChanges = () =>
    new Promise<void>(resolve => void watch(isBusy, () => resolve(), { once: true }))

  const inTurn = (work: () => unknown, codigo = '') =>
    new Promise<void>(done =>
      readings.inTurn(async () => {
        try {
          // After a late reply the listings load again, and until then nothing could be sent.
          while (isBusy.value) await untilBusyChanges()
          await work()
        } finally {
          done()
        }
      }, 'listin')(codigo),
    )

  function stopTimer() {
    clearTimeout(timer)
    timer = undefined
  }
  onScopeDispose(stopTimer)

  function report() {
    stopTimer()
    void inTurn(saveHead)
  }

  /** A burst of changes makes one save. */
  function reportSoon() {
    stopTimer()
    timer = setTimeout(report, REPORT_MS)
  }

  /**
   * Goes on after all that was entered has been sent, whatever came of it. Steps from one listing or tab to another add
   * up; where any other move leads, the next tap must see.
   */
  async function afterSaves(leave: () => unknown, { isStep = false } = {}) {
    if (isLeaving.value && !isLastAStep) return tellStillWaiting()
    ;(document.activeElement as HTMLElement | null)?.blur() // A field gives up what is typed only when it is left.
    if (!isLeaving.value) report() // What could not be saved is tried once more.
    isLastAStep = isStep
    moves.value++
    waiting.add(leave)
    await inTurn(() => waiting.delete(leave) && leave())
    moves.value--
  }

  /** Those that still wait for their turns. */
  const dropMoves = () => waiting.clear()

  return { isLeaving, inTurn, report, reportSoon, afterSaves, dropMoves }
}
