import { onScopeDispose, readonly, ref } from 'vue'
import { whileOthersWait } from '@/js/common/erp/attempt'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { logError } from '@/js/utils/log'
import { refuseReading } from './refuseReading'

const PATIENCE_MS = 5000

/** Readings come faster than the ERP answers. Handlers wrapped by one `inTurn` run strictly one after another. */
export function useReadingQueue() {
  const queue: { codigo: string; handle: (codigo: string) => unknown }[] = []
  /** The one in hand included. */
  const pending = ref(0)
  let busySince = 0

  async function work() {
    for (let reading; (reading = queue[0]); pending.value = queue.length) {
      busySince = Date.now()
      try {
        await whileOthersWait(() => reading.handle(reading.codigo))
      } catch (error) {
        logError(error)
        refuseReading(reading.codigo)
      }
      queue.shift()
    }
  }

  /** Work that is no reading, such as a save, takes its turn with an empty code. */
  const inTurn = (handle: (codigo: string) => unknown) => (codigo: string) => {
    pending.value = queue.push({ codigo, handle })
    if (queue.length === 1) void work()
    else if (codigo && Date.now() - busySince > PATIENCE_MS)
      BkNotification.Toast(t('codeScanner.info.readingWaits', { codigo }))
  }

  /** Refuses the readings that still wait: for when what they were meant for is gone. */
  function dropWaiting() {
    const dropped = queue.splice(1)
    pending.value = queue.length
    refuseReading(dropped.flatMap(({ codigo }) => codigo || []).join(', '))
  }
  onScopeDispose(dropWaiting)

  return { inTurn, dropWaiting, pending: readonly(pending) }
}
