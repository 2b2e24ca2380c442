import { BkNotification, CANCELLED, openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { onSessionEnd, watchSession } from '@/js/common/session'
import { logError } from '@/js/utils/log'
import { alertConnectionFailed, GivenUp } from './failures'

export type Call<Reply> = () => Promise<Reply>

export interface CallOptions {
  /** Its text, or false for none. */
  preloader?: string | false
  /** Back toasts "Proceso cancelado.", or that the write is still under way. The operation sends no further one. */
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
  /** Something else waits for it, such as the next reading: without a preloader it is soon given up. */
  isAwaited?: boolean
}

/** How long a call without a preloader may take while something waits for it. */
const PATIENCE_MS = 10_000
/** The same for one that holds up nothing: a list shows its skeleton meanwhile. */
const LONG_PATIENCE_MS = 60_000

let openCalls = 0
let awaitedWorks = 0

/** For work that holds up more of its kind, as a reading in a queue does: all its calls are awaited. */
export async function whileOthersWait<Result>(work: () => Result) {
  awaitedWorks++
  try {
    return await work()
  } finally {
    awaitedWorks--
  }
}

/** Whether a user waits for the ERP. */
export const isErpCallOpen = () => openCalls > 0

/**
 * One call under its preloader. Requests have no time-out, so one that is given up has failed there and then,
 * whatever comes of it later. Undefined when it failed, or when nobody wants its reply any more.
 */
export async function attempt<Reply>(
  call: Call<Reply>,
  options: ReadOptions,
  isWanted: () => boolean,
  { onCancel, onGivenUp }: { onCancel?: () => void; onGivenUp?: () => void } = {},
) {
  const { preloader, cancellable, backText, background, tellFailure = alertConnectionFailed } = options
  const isSameSession = watchSession()
  let giveUp = () => {}
  const givenUp = new Promise<never>((_, reject) => {
    giveUp = () => {
      onGivenUp?.()
      reject(new GivenUp())
    }
  })
  let timer: ReturnType<typeof setTimeout> | undefined

  /** Back only takes the preloader away. */
  function onPreloaderClosed(button?: number) {
    if (button !== undefined) return giveUp()
    timer = setTimeout(giveUp, PATIENCE_MS)
    if (cancellable) for (const tell of [onCancel, options.onCancelled]) tell?.()
    BkNotification.Toast(backText ?? (cancellable ? CANCELLED : null))
  }

  const closePreloader =
    background || preloader === false ? undefined : openPreloader(preloader, onPreloaderClosed)
  const isAwaited = options.isAwaited || awaitedWorks > 0
  if (!closePreloader) timer = setTimeout(giveUp, isAwaited ? PATIENCE_MS : LONG_PATIENCE_MS)
  const stopListening = onSessionEnd(giveUp)
  if (!background) openCalls++

  const outcome = await (async () => ({ reply: await Promise.race([call(), givenUp]) }))().catch(
    (error: unknown) => ({ error }),
  )
  closePreloader?.()
  clearTimeout(timer)
  stopListening()
  if (!background) openCalls--

  if ('error' in outcome) logError(outcome.error)
  if (!isSameSession() || !isWanted()) return
  if ('reply' in outcome) return outcome
  if (!background) tellFailure(outcome.error)
}
