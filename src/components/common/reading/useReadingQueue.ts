import { onScopeDispose, readonly, ref } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { keepUnsent } from '@/js/common/erp/openWrites'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { logError } from '@/js/utils/log'
import { refuseReading } from './refuseReading'

/** After this the next code of a scanner is told that it waits. */
const NOTICE_MS = 5000
/** So long a reading holds up the next one. */
const PATIENCE_MS = 10_000

interface QueuedReading {
  codigo: string
  handle: (codigo: string) => unknown
  /** Takes it off the list of what would be told after a restart. */
  forget: () => void
}

/**
 * Readings come faster than the ERP answers. Handlers wrapped by one `inTurn` run one after another. A slow one lets
 * the next go ahead after ten seconds: what it has begun at `erp` runs on, and tells its own outcome.
 */
export function useReadingQueue(erp?: Pick<ErpCall, 'letGo'>) {
  const queue: QueuedReading[] = []
  /** The one in hand included. */
  const pending = ref(0)
  let busySince = 0
  let letNextGoAhead = () => {}

  async function run({ codigo, handle }: QueuedReading) {
    try {
      await handle(codigo)
    } catch (error) {
      logError(error)
      refuseReading(codigo)
    }
    return 'ended'
  }

  const untilOverdue = () =>
    new Promise<void>(resolve => {
      letNextGoAhead = () => queue.length > 1 && Date.now() - busySince >= PATIENCE_MS && resolve()
      setTimeout(() => letNextGoAhead(), PATIENCE_MS)
    })

  async function work() {
    for (let reading; (reading = queue[0]); pending.value = queue.length) {
      busySince = Date.now()
      reading.forget()
      if (!(await Promise.race([run(reading), untilOverdue()]))) await erp?.letGo()
      queue.shift()
    }
  }

  /** Work that is no reading, such as a save, takes its turn with an empty code. */
  const inTurn = (handle: (codigo: string) => unknown) => (codigo: string) => {
    pending.value = queue.push({ codigo, handle, forget: codigo ? keepUnsent(codigo) : () => {} })
    if (queue.length === 1) return void work()
    if (codigo && Date.now() - busySince > NOTICE_MS)
      BkNotification.Toast(t('codeScanner.info.readingWaits', { codigo }))
    letNextGoAhead()
  }

  /** Refuses the readings that still wait: for when what they were meant for is gone. */
  function dropWaiting() {
    const dropped = queue.splice(1)
    pending.value = queue.length
    for (const { forget } of dropped) forget()
    refuseReading(dropped.flatMap(({ codigo }) => codigo || []).join(', '))
  }
  onScopeDispose(dropWaiting)

  return { inTurn, dropWaiting, pending: readonly(pending) }
}
