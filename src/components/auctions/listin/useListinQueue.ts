import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'

const REPORT_MS = 500

export type ListinQueue = ReturnType<typeof useListinQueue>

/**
 * There is no save button: changes, readings and moves take their turns, so that none overtakes or drops another. Each
 * save sends the whole listing, so the next one waits for it, however long.
 */
export function useListinQueue(isBusy: Ref<boolean>, saveHead: () => Promise<unknown>) {
  /** A move waits for its turn: what is entered now would land on another listing. */
  const isLeaving = ref(false)
  const readings = useReadingQueue()
  let move: (() => unknown) | undefined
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

  /** Goes on after all that was entered has been sent, whatever came of it. */
  async function afterSaves(leave: () => unknown) {
    if (isLeaving.value) return
    ;(document.activeElement as HTMLElement | null)?.blur() // A field gives up what is typed only when it is left.
    report() // What could not be saved is tried once more.
    isLeaving.value = true
    move = leave
    await inTurn(() => move?.())
    isLeaving.value = false
  }

  /** The move that still waits for its turn. */
  const dropMove = () => void (move = undefined)

  return { isLeaving, inTurn, report, reportSoon, afterSaves, dropMove }
}
