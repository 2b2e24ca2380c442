import { BkNotification, CANCELLED, openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { logError } from '@/js/utils/log'
import { alertConnectionFailed } from './failures'

export type Call<Reply> = () => Promise<Reply>

export interface CallOptions {
  /** Its text, or false for none. */
  preloader?: string | false
  /** Back toasts "Proceso cancelado.", and the operation sends no further write. */
  cancellable?: boolean
  /** What back toasts instead. */
  backText?: string
  /** No usable reply: in place of the connection alert. */
  tellFailure?: (error: unknown) => unknown
}

export interface ReadOptions extends CallOptions {
  /** Of the reads of one subject only the newest counts. */
  latest?: string
  /** Asked when the reply is there; false drops it. */
  stillWanted?: () => boolean
  /** A periodic refresh: no preloader, and a failure is only logged. */
  background?: boolean
  /** The user has cancelled it. Its reply is given all the same. */
  onCancelled?: () => void
}

const GIVEN_UP_MS = 60_000
const openCalls = new Set<{ since: number }>()

/** Whether a user waits for the ERP. A call that hangs for good does not count for ever. */
export const isErpCallOpen = () => [...openCalls].some(({ since }) => Date.now() - since < GIVEN_UP_MS)

/** One call under its preloader. Undefined when it failed, or when nobody wants its reply any more. */
export async function attempt<Reply>(
  call: Call<Reply>,
  {
    preloader,
    cancellable,
    backText,
    background,
    onCancelled,
    tellFailure = alertConnectionFailed,
  }: ReadOptions,
  isWanted: () => boolean,
  onCancel?: () => void,
) {
  function onBack() {
    if (cancellable) for (const tell of [onCancel, onCancelled]) tell?.()
    BkNotification.Toast(backText ?? (cancellable ? CANCELLED : null))
  }
  const isSameSession = watchSession()
  const open = { since: Date.now() }
  if (!background) openCalls.add(open)
  const closePreloader = background || preloader === false ? undefined : openPreloader(preloader, onBack)

  const outcome = await (async () => ({ reply: await call() }))().catch((error: unknown) => ({ error }))
  closePreloader?.()
  openCalls.delete(open)

  if ('error' in outcome) logError(outcome.error)
  if (!isSameSession() || !isWanted()) return
  if ('reply' in outcome) return outcome
  if (!background) tellFailure(outcome.error)
}
