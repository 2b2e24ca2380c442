import { onScopeDispose, shallowReactive } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import type { ReadingOutcome } from '@/components/common/reading/useLastReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { tellStillWaiting, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import type { PaleReading } from './lookUpPale'
import type { Outcome } from './useOutcome'

/** One that the ERP is to carry out at once may run on while the next is dealt with. */
type Taking = Promise<unknown> | ReturnType<ErpCall['begin']>

/** Readings are dealt with in the order of their arrival. `take` gives in the end whether the pallet was taken. */
export function usePaleReadings(
  { lastReading }: Outcome,
  take: (reading: PaleReading, erp: ErpCall) => Taking,
) {
  const erp = useErpCall() // Not the page's: readings do not wait while that loads again.
  const { inTurn, dropWaiting, pending } = useReadingQueue(erp)
  /** By their codes, until their outcome is known. */
  const waiting = new Set<string>()
  const inHand = new Set<string>()

  async function settle(taking: Taking, { codigo }: PaleReading, shown: ReadingOutcome) {
    try {
      const { how, result } = 'ended' in taking ? await taking.ended : { how: 'done', result: await taking }
      if (how === 'notBegun') refuseReading(codigo)
      shown.state = how === 'unanswered' ? how : result ? 'accepted' : 'refused'
    } finally {
      inHand.delete(codigo)
    }
  }

  function read(reading: PaleReading) {
    const { codigo } = reading
    if (waiting.has(codigo) || inHand.has(codigo)) return tellStillWaiting(codigo)
    waiting.add(codigo)
    const shown = shallowReactive<ReadingOutcome>({ codigo, state: 'waiting' })
    lastReading.value = shown
    inTurn(() => {
      waiting.delete(codigo)
      inHand.add(codigo)
      const taking = take(reading, erp)
      const settled = settle(taking, reading, shown)
      return 'released' in taking ? Promise.race([taking.released, settled]) : settled
    })(codigo)
  }

  let closePreloader: (() => void) | undefined
  /** For a reading that shows a popup, which would lie under the preloader. What waits for it still comes after it. */
  function stopWaiting() {
    closePreloader?.()
    closePreloader = undefined
  }
  onScopeDispose(stopWaiting)

  /** Back has taken the preloader away: whoever goes back once more waits no longer. */
  let isImpatient = false

  /** Once the readings so far have ended, or the user waits no longer for them. Later ones wait for it. */
  function afterReadings(work: () => unknown) {
    function goOnAtOnce() {
      dropWaiting()
      waiting.clear()
      lastReading.value = null
      return work()
    }
    if (pending.value && isImpatient) return goOnAtOnce()
    if (pending.value)
      closePreloader ??= openPreloader(
        undefined,
        button => {
          closePreloader = undefined
          isImpatient = button === undefined
          if (!isImpatient) void goOnAtOnce()
        },
        { makesWay: true },
      )
    inTurn(() => {
      isImpatient = false
      stopWaiting()
      return work()
    })('')
  }

  return { read, afterReadings, stopWaiting, pending }
}
