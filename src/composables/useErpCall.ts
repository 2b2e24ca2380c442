import { cargaDe, type Respuesta } from '@tillora/common/respuesta'
import { getCurrentScope, onScopeDispose, readonly, ref } from 'vue'
import { BkNotification, CANCELLED, openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { UnreadableReply } from '@/js/services/api'
import { logError } from '@/js/utils/log'

interface CallOptions {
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
}

export interface WriteOptions extends CallOptions {
  /** No usable reply, so the ERP may have done the work: reload here. The next write waits for it. */
  reload?: () => unknown
}

interface Refusable<Reply> {
  /** `Valor` false: in place of the alert with `Mensaje`. */
  onRefused?: (respuesta: Reply) => unknown
}

type Call<Reply> = () => Promise<Reply>

export type ErpCall = ReturnType<typeof useErpCall>

/** The calls of one `operation`. */
export type ErpSteps = Parameters<Parameters<ErpCall['operation']>[0]>[0]

export const alertConnectionFailed = () =>
  BkNotification.Alert(t('common.checkYourConnection'), t('common.error'))
export const toastConnectionFailed = () => BkNotification.Toast(t('common.checkYourConnection'), 3000)
export const alertRefusal = ({ Mensaje }: Pick<Respuesta, 'Mensaje'>) =>
  BkNotification.Alert(Mensaje || t('common.refusedByServer'), t('common.error'))
export const toastRefusal = ({ Mensaje }: Pick<Respuesta, 'Mensaje'>) =>
  BkNotification.Toast(Mensaje || t('common.refusedByServer'), 3000)

const GIVEN_UP_MS = 60_000
const openCalls = new Set<{ since: number }>()

/** Whether a user waits for the ERP. A call that hangs for good does not count for ever. */
export const isErpCallOpen = () => [...openCalls].some(({ since }) => Date.now() - since < GIVEN_UP_MS)

async function envelope<Reply extends Respuesta>(call: Call<Reply>) {
  const respuesta = await call()
  if (typeof respuesta?.Valor !== 'boolean') throw new UnreadableReply('The reply has no Valor')
  return respuesta
}

/** One call under its preloader. Undefined when it failed, or when nobody wants its reply any more. */
async function attempt<Reply>(
  call: Call<Reply>,
  { preloader, cancellable, backText, background, tellFailure = alertConnectionFailed }: ReadOptions,
  isWanted: () => boolean,
  onCancel?: () => void,
) {
  function onBack() {
    if (cancellable) onCancel?.()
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

/**
 * The server calls of one screen: under the preloader, one write at a time, late replies dropped and no
 * failure left untold. Each gives undefined when there is nothing to go on with.
 */
export function useErpCall() {
  const busy = ref(false)
  const newest = new Map<string, symbol>()
  let isLeft = false
  if (getCurrentScope()) onScopeDispose(() => (isLeft = true))

  function reads(onCancel?: () => void) {
    /** For plain replies: lists, stored procedures. */
    async function read<Reply>(call: Call<Reply>, options: ReadOptions = {}) {
      const { latest, stillWanted = () => true } = options
      const turn = Symbol()
      if (latest) newest.set(latest, turn)
      const isWanted = () => !isLeft && (!latest || newest.get(latest) === turn) && stillWanted()
      return (await attempt(call, options, isWanted, onCancel))?.reply
    }

    /** For a `Respuesta`: gives what its `Mensaje` holds, null when that is empty. */
    async function readAction<Carga>(
      call: Call<Respuesta<Carga>>,
      options: ReadOptions & Refusable<Respuesta<Carga>> = {},
    ) {
      const { onRefused = options.background ? undefined : alertRefusal } = options
      const opened = await read(async () => {
        const respuesta = await envelope(call)
        return { respuesta, carga: respuesta.Valor ? cargaDe(respuesta) : undefined }
      }, options)
      if (opened && !opened.respuesta.Valor) onRefused?.(opened.respuesta)
      return opened?.carga
    }

    /** For a `Respuesta` that is a verdict, or has its payload elsewhere: gives it whole, refused or not. */
    const readReply = <Reply extends Respuesta>(call: Call<Reply>, options?: ReadOptions) =>
      read(() => envelope(call), options)

    return { read, readAction, readReply }
  }

  function steps() {
    const isSameSession = watchSession()
    let isCancelled = false
    const cancel = () => void (isCancelled = true)

    /** Its outcome counts even when the page has been left: the ERP has done the work. */
    async function write<Reply>(call: Call<Reply>, options: WriteOptions = {}) {
      if (isCancelled || !isSameSession()) return
      const outcome = await attempt(call, options, isSameSession, cancel)
      if (!outcome && !isLeft && isSameSession()) await options.reload?.()
      return outcome?.reply
    }

    /** For a `Respuesta`: gives it when the ERP has accepted. `onRefused` may ask and write again. */
    async function writeAction<Reply extends Respuesta>(
      call: Call<Reply>,
      options: WriteOptions & Refusable<Reply> = {},
    ) {
      const respuesta = await write(() => envelope(call), options)
      if (!respuesta || respuesta.Valor) return respuesta
      await (options.onRefused ?? alertRefusal)(respuesta)
    }

    return { ...reads(cancel), write, writeAction, isCancelled: () => isCancelled }
  }

  /**
   * Checks, questions and writes that belong together. Meanwhile no other write of this screen starts: the
   * preloader stops taps, but not a scanner, an NFC tag or the back key.
   */
  async function operation<Result>(work: (erp: ReturnType<typeof steps>) => Promise<Result>) {
    if (busy.value) return void (shownDialog.value || BkNotification.Toast(t('common.stillWaiting')))
    busy.value = true
    try {
      return await work(steps())
    } finally {
      busy.value = false
    }
  }

  return {
    busy: readonly(busy),
    ...reads(),
    operation,
    write: <Reply>(call: Call<Reply>, options?: WriteOptions) => operation(erp => erp.write(call, options)),
    writeAction: <Reply extends Respuesta>(call: Call<Reply>, options?: WriteOptions & Refusable<Reply>) =>
      operation(erp => erp.writeAction(call, options)),
    /** Drops the reply that is under way for this subject. */
    forget: (latest: string) => void newest.delete(latest),
  }
}
