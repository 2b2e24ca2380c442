import { BkNotification, CANCELLED, openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { onSessionEnd, watchSession } from '@/js/common/session'
import { logError } from '@/js/utils/log'
import { alertNotLoaded, GivenUp } from './failures'

export type Call<Reply> = () => Promise<Reply>

export interface CallOptions {
  /** The preloader's text, or false for none. */
  preloader?: string | false
  /** The back key toasts "Proceso cancelado.", and the operation sends nothing more. Not once a write has gone. */
  cancellable?: boolean
  /** What the back key toasts instead. */
  backText?: string
  /** Called in place of the connection alert when no usable reply has come. */
  tellFailure?: (error: unknown) => unknown
}

export interface ReadOptions extends CallOptions {
  /** Of the reads of one subject only the newest counts. */
  latest?: string
  /** Asked when the reply is there; false drops it. */
  stillWanted?: () => boolean
  /** A periodic refresh: no preloader, and a failure is only logged, unless it is to be told. */
  background?: boolean | 'told'
  /** The user has cancelled it. Its reply is given all the same. Not for the reads of a tap. */
  onCancelled?: () => void
}

/** How long the screen waits once back has taken the preloader away, or for a write that has none. */
export const PATIENCE_MS = 10_000
/** For a read without a preloader: a slow ERP may still answer. */
export const LONG_PATIENCE_MS = 60_000

let openCalls = 0

/** Whether a user waits for the ERP. */
export const isErpCallOpen = () => openCalls > 0

interface Wait {
  /** How long to wait for a call without a preloader. */
  patience?: number
  onCancel?: () => void
  /** Nobody waits any longer. The ERP may still do the work. */
  onLetGo: () => void
}

/** Shows that a call is under way. Gives the function that ends that. */
export function wait(options: ReadOptions, { patience = LONG_PATIENCE_MS, onCancel, onLetGo }: Wait) {
  const { preloader, cancellable, backText, background } = options
  let timer: ReturnType<typeof setTimeout> | undefined

  /** Its button frees the screen at once, the back key a little later. */
  function onPreloaderClosed(button?: number) {
    if (button !== undefined) return onLetGo()
    timer = setTimeout(onLetGo, PATIENCE_MS)
    BkNotification.Toast(backText ?? (cancellable ? CANCELLED : null))
    if (cancellable) onCancel?.()
  }

  const closePreloader =
    background || preloader === false ? undefined : openPreloader(preloader, onPreloaderClosed)
  if (!closePreloader) timer = setTimeout(onLetGo, patience)
  const stopListening = onSessionEnd(onLetGo)
  if (!background) openCalls++
  let isOver = false

  return () => {
    if (isOver) return
    isOver = true
    closePreloader?.()
    clearTimeout(timer)
    stopListening()
    if (!background) openCalls--
  }
}

/**
 * One read under its preloader. Requests have no time-out: one that the user gives up has failed, even if its
 * reply still comes. Undefined when it failed, or when nobody wants its reply any more.
 */
export async function attempt<Reply>(call: Call<Reply>, options: ReadOptions, isWanted: () => boolean) {
  const { background, tellFailure = alertNotLoaded } = options
  const isSameSession = watchSession()
  let stopWaiting = () => {}
  const givenUp = new Promise<never>((_, reject) => {
    stopWaiting = wait(options, { onCancel: options.onCancelled, onLetGo: () => reject(new GivenUp()) })
  })
  const outcome = await (async () => ({ reply: await Promise.race([call(), givenUp]) }))().catch(
    (error: unknown) => ({ error }),
  )
  stopWaiting()

  if ('error' in outcome) logError(outcome.error)
  if (!isSameSession() || !isWanted()) return
  if ('reply' in outcome) return outcome
  if (!background || background === 'told') tellFailure(outcome.error)
}
