import { onScopeDispose, readonly, ref } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { isErpCallOpen } from '@/js/common/erp/attempt'
import { keepUnsent } from '@/js/common/erp/taps'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { logError } from '@/js/utils/log'
import { refuseReading } from './refuseReading'

/** After this the next code of a scanner is told that it waits. */
const NOTICE_MS = 5000
/** So long a reading that waits for the ERP holds up the next one. */
const PATIENCE_MS = 10_000

interface QueuedReading {
  codigo: string
  handle: (codigo: string) => unknown
  /** What it is read for, such as a box. */
  place?: string
  /** For one that waits: takes it off the list of what would be told after a restart. */
  forget?: () => void
  /** Since when the ERP has been asked: an open question is no delay. Undefined before its turn. */
  busySince?: number
}

const waitedMs = ({ busySince }: QueuedReading) => (busySince === undefined ? 0 : Date.now() - busySince)

/** A label waits for its own box, however long. */
const holdsUp = (earlier: QueuedReading, later: QueuedReading) =>
  earlier.place && later.place ? earlier.place === later.place : waitedMs(earlier) < PATIENCE_MS

/**
 * Readings come faster than the ERP answers. Handlers wrapped by one `inTurn` run one after another; those of different
 * places run side by side. A slow one lets the next go ahead after ten seconds: what it has begun at `erp` runs on, and
 * tells its own outcome.
 */
export function useReadingQueue(erp?: Pick<ErpCall, 'letGo'>) {
  const queue: QueuedReading[] = []
  /** How many wait or are in hand. */
  const pending = ref(0)

  function leave(reading: QueuedReading) {
    const position = queue.indexOf(reading)
    if (position >= 0) queue.splice(position, 1)
    pending.value = queue.length
  }

  async function run(reading: QueuedReading) {
    const { codigo, handle } = reading
    reading.busySince = Date.now()
    const timer = setInterval(() => {
      if (isErpCallOpen()) startNext()
      else reading.busySince = Date.now()
    }, 1000)
    try {
      const handled = handle(codigo)
      reading.forget?.() // What it sends is on that list by now.
      await handled
    } catch (error) {
      reading.forget?.()
      logError(error)
      refuseReading(codigo)
    } finally {
      clearInterval(timer)
    }
    leave(reading)
    startNext()
  }

  function startNext() {
    for (const reading of [...queue]) {
      const earlier = queue.slice(0, Math.max(queue.indexOf(reading), 0))
      if (reading.busySince !== undefined || earlier.some(other => holdsUp(other, reading))) continue
      const overdue = earlier.filter(({ place }) => !place)
      overdue.forEach(leave)
      reading.busySince = Date.now()
      if (erp && overdue.length) void erp.letGo().then(() => run(reading))
      else void run(reading)
    }
  }

  /**
   * Work that is no reading, such as a save, takes its turn with an empty code. `what` names a reading after a restart,
   * when the code alone does not tell which one it was.
   */
  const inTurn =
    (handle: (codigo: string) => unknown, place?: string, what?: string | null) => (codigo: string) => {
      const reading: QueuedReading = { codigo, handle, place }
      const isLate = queue.some(other => waitedMs(other) > NOTICE_MS && holdsUp(other, reading))
      if (codigo && isLate) BkNotification.Toast(t('codeScanner.info.readingWaits', { codigo }))
      pending.value = queue.push(reading)
      startNext()
      if (codigo && reading.busySince === undefined) reading.forget = keepUnsent(what ?? codigo)
    }

  /** Refuses the readings that still wait: for when what they were meant for is gone. */
  function dropWaiting() {
    const dropped = queue.filter(({ busySince }) => busySince === undefined)
    for (const reading of dropped) {
      reading.forget?.()
      leave(reading)
    }
    refuseReading(dropped.flatMap(({ codigo }) => codigo || []).join(', '))
  }
  onScopeDispose(dropWaiting)

  /** Reactive. */
  const isPendingAt = (place: string) => pending.value > 0 && queue.some(reading => reading.place === place)

  return { inTurn, dropWaiting, pending: readonly(pending), isPendingAt }
}
