import { onScopeDispose } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { tellStillWaiting, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import type { PaleReading } from './lookUpPale'

/** Each reading is one operation, in the order of their arrival. */
export function usePaleReadings(
  erp: ErpCall,
  handle: (steps: ErpSteps, reading: PaleReading) => Promise<unknown>,
) {
  const { inTurn, dropWaiting, pending } = useReadingQueue()
  const queued = new Set<string>()

  async function run(reading: PaleReading) {
    const wasTaken = await erp.operation(steps => handle(steps, reading).then(() => true))
    if (!wasTaken) refuseReading(reading.codigo)
  }

  function read(reading: PaleReading) {
    const { codigo } = reading
    if (queued.has(codigo)) return tellStillWaiting()
    queued.add(codigo)
    inTurn(() => run(reading).finally(() => queued.delete(codigo)))(codigo)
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
        void work()
      })
    inTurn(() => {
      stopWaiting()
      return work()
    })('')
  }

  return { read, afterReadings, pending }
}
