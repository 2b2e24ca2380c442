import { onScopeDispose, shallowReactive } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import type { ReadingOutcome } from '@/components/common/reading/useLastReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { tellStillWaiting, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import type { PaleReading } from './lookUpPale'
import type { Outcome } from './useOutcome'

/** Each reading is one operation, in the order of their arrival. `handle` gives whether the pallet was taken. */
export function usePaleReadings(
  erp: ErpCall,
  { lastReading }: Outcome,
  handle: (steps: ErpSteps, reading: PaleReading) => Promise<unknown>,
) {
  const { inTurn, dropWaiting, pending } = useReadingQueue()
  const queued = new Set<string>()

  async function run(reading: PaleReading, shown: ReadingOutcome) {
    const done = await erp.operation(async steps => ({ isTaken: await handle(steps, reading) }))
    if (!done) refuseReading(reading.codigo)
    shown.state = done?.isTaken ? 'accepted' : 'refused'
  }

  function read(reading: PaleReading) {
    const { codigo } = reading
    if (queued.has(codigo)) return tellStillWaiting()
    queued.add(codigo)
    const shown = shallowReactive<ReadingOutcome>({ codigo, state: 'waiting' })
    lastReading.value = shown
    inTurn(() => run(reading, shown).finally(() => queued.delete(codigo)))(codigo)
  }

  let closePreloader: (() => void) | undefined
  function stopWaiting() {
    closePreloader?.()
    closePreloader = undefined
  }
  onScopeDispose(stopWaiting)

  /** Once the readings so far have ended, or the user waits no longer for them. Later ones wait for it. */
  function afterReadings(work: () => unknown) {
    if (pending.value)
      closePreloader ??= openPreloader(undefined, button => {
        closePreloader = undefined
        if (button === undefined) return
        dropWaiting()
        lastReading.value = null
        void work()
      })
    inTurn(() => {
      stopWaiting()
      return work()
    })('')
  }

  return { read, afterReadings, pending }
}
