import {
  cargaDe,
  verdictOf,
  type Envelope,
  type Respuesta,
  type RespuestaValidacion,
  type Verdict,
} from '@tillora/common/respuesta'
import { computed, getCurrentScope, onScopeDispose, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { attempt, type Call, type CallOptions, type ReadOptions } from '@/js/common/erp/attempt'
import { alertRefusal, tellStillWaiting } from '@/js/common/erp/failures'
import { isLocked, lock, watchLocks, type Screen, type Subjects } from '@/js/common/erp/locks'
import {
  forgetUnconfirmed,
  isUnconfirmed,
  mayRepeat,
  noteUnconfirmed,
  type AskBeforeRepeat,
} from '@/js/common/erp/unconfirmed'
import { watchSession } from '@/js/common/session'
import { UnreadableReply } from '@/js/services/api'

export { isErpCallOpen, type ReadOptions } from '@/js/common/erp/attempt'
export * from '@/js/common/erp/failures'
export { isLocked, type Subject } from '@/js/common/erp/locks'
export { forgetUnconfirmed, isUnconfirmed } from '@/js/common/erp/unconfirmed'

interface ScreenOptions {
  /** What the screen shows. Its writes lock that until their reply, for every page, also when this one is left. */
  subject?: MaybeRefOrGetter<Subjects>
  /** Runs after a write without a usable reply, and when another page's write to the subject ends. Writes wait for it. */
  reload?: () => unknown
}

export interface WriteOptions<Sent = unknown> extends CallOptions {
  /** In place of the screen's: the one row of a list that this write changes. */
  subject?: Subjects
  /** In place of the screen's, after no usable reply: the ERP may have done the work. */
  reload?: () => unknown
  askBeforeRepeat?: AskBeforeRepeat<Sent>
}

interface Refusable<Reply> {
  /** `Valor` false: in place of the alert with `Mensaje`. */
  onRefused?: (respuesta: Reply) => unknown
}

/** Makes the compiler turn down a call that answers an envelope. */
type NoEnvelope<Reply> = [Reply] extends [Envelope] ? 'An envelope is for writeAction' : unknown

export type ErpCall = ReturnType<typeof useErpCall>

/** The calls of one `operation`. */
export type ErpSteps = Parameters<Parameters<ErpCall['operation']>[0]>[0]

function judge<Reply extends Envelope>(reply: Reply) {
  const verdict = verdictOf(reply)
  if (!verdict) throw new UnreadableReply('The reply has no Valor')
  return verdict as Verdict<Reply> & Pick<Respuesta, 'Valor' | 'Mensaje'>
}

/**
 * The server calls of one screen: under the preloader, one write at a time, late replies dropped and no
 * failure left untold. Each gives undefined when there is nothing to go on with.
 */
export function useErpCall({ subject: shown, reload }: ScreenOptions = {}) {
  const running = ref(0)
  const newest = new Map<string, symbol>()
  let isLeft = false

  async function whileBusy<Result>(work: () => Result) {
    running.value++
    try {
      return await work()
    } finally {
      running.value--
    }
  }

  const screen: Screen = {
    shows: () => toValue(shown),
    isLeft: () => isLeft,
    reload: () => reload && whileBusy(reload),
  }
  if (getCurrentScope()) {
    onScopeDispose(watchLocks(screen))
    onScopeDispose(() => (isLeft = true))
  }

  function reads(onCancel?: () => void) {
    /** For plain replies: lists, stored procedures. */
    async function read<Reply>(call: Call<Reply>, options: ReadOptions = {}) {
      const { latest, stillWanted = () => true } = options
      const turn = Symbol()
      if (latest) newest.set(latest, turn)
      const isWanted = () => !isLeft && (!latest || newest.get(latest) === turn) && stillWanted()
      return (await attempt(call, options, isWanted, onCancel))?.reply
    }

    /** For an envelope: gives what its `Mensaje` holds, or the `tag` of a lower-case one; null when that is empty. */
    async function readAction<Carga>(
      call: Call<Respuesta<Carga> | RespuestaValidacion<Carga>>,
      options: ReadOptions & Refusable<Respuesta> = {},
    ) {
      const { onRefused = options.background ? undefined : alertRefusal } = options
      const opened = await read(async () => {
        const reply = await call()
        const respuesta: Respuesta = judge(reply)
        if (!respuesta.Valor) return { refusal: respuesta }
        return { carga: 'Valor' in reply ? cargaDe(reply) : (reply.tag ?? null) }
      }, options)
      if (opened?.refusal) onRefused?.(opened.refusal)
      return opened?.carga
    }

    /** For an envelope that is a verdict, or has its payload elsewhere: gives it whole, refused or not. */
    const readReply = <Reply extends Envelope>(call: Call<Reply>, options?: ReadOptions) =>
      read(async () => judge(await call()), options)

    return { read, readAction, readReply }
  }

  function steps(ownSubject: Subjects) {
    const isSameSession = watchSession()
    let isCancelled = false
    const cancel = () => void (isCancelled = true)

    /** Its outcome counts even when the page has been left: the ERP has done the work. */
    async function send<Reply, Sent>(call: Call<Reply>, options: WriteOptions<Sent> = {}) {
      const { subject = ownSubject, askBeforeRepeat: repeat } = options
      if (isCancelled || !isSameSession()) return
      if (isLocked(subject, screen)) return tellStillWaiting()
      if (repeat && isUnconfirmed(repeat.key) && !(await mayRepeat(repeat))) return

      if (repeat) noteUnconfirmed(repeat) // Beforehand: the app may be closed before the reply.
      const unlock = lock(subject, screen)
      const outcome = await attempt(call, options, isSameSession, cancel).finally(unlock)
      if (outcome && repeat) forgetUnconfirmed(repeat.key)
      if (!outcome && !isLeft && isSameSession()) await (options.reload ?? reload)?.()
      return outcome
    }

    /** For a reply without envelope, or an empty one: gives `{ reply }` when it is done. A refusal still counts as one. */
    async function write<Reply, Sent>(
      call: Call<Reply> & NoEnvelope<Reply>,
      options: WriteOptions<Sent> & Refusable<Respuesta> = {},
    ) {
      const outcome = await send<Reply, Sent>(call, options)
      const verdict = verdictOf(outcome?.reply)
      if (!verdict || verdict.Valor) return outcome
      await (options.onRefused ?? alertRefusal)(verdict)
    }

    /** For an envelope whose refusal the caller tells: gives it refused or not. */
    const writeReply = async <Reply extends Envelope, Sent>(
      call: Call<Reply>,
      options?: WriteOptions<Sent>,
    ) => (await send(async () => judge(await call()), options))?.reply

    /** For an envelope: gives it when the ERP has accepted. `onRefused` may ask and write again. */
    async function writeAction<Reply extends Envelope, Sent>(
      call: Call<Reply>,
      options: WriteOptions<Sent> & Refusable<Verdict<Reply>> = {},
    ) {
      const respuesta = await writeReply(call, options)
      if (!respuesta || respuesta.Valor) return respuesta
      await (options.onRefused ? options.onRefused(respuesta) : alertRefusal(respuesta))
    }

    return { ...reads(cancel), write, writeReply, writeAction, isCancelled: () => isCancelled }
  }
  type Steps = ReturnType<typeof steps>

  /**
   * Checks, questions and writes that belong together. Meanwhile no other write of this screen starts: the
   * preloader stops taps, but not a scanner, an NFC tag or the back key.
   */
  async function operation<Result>(
    work: (erp: Steps) => Promise<Result>,
    { subject = screen.shows() }: Pick<WriteOptions, 'subject'> = {},
  ) {
    if (running.value || isLocked(subject)) return tellStillWaiting()
    return whileBusy(() => work(steps(subject)))
  }

  /** One write as an operation of its own. */
  const alone = <Kind extends 'write' | 'writeReply' | 'writeAction'>(kind: Kind) =>
    ((call: Call<Envelope>, options?: WriteOptions) =>
      operation(erp => (erp[kind] as Steps['writeReply'])(call, options), options)) as Steps[Kind]

  return {
    busy: computed(() => running.value > 0),
    ...reads(),
    operation,
    write: alone('write'),
    writeReply: alone('writeReply'),
    writeAction: alone('writeAction'),
    /** Drops the reply that is under way for this `latest`. */
    forget: (latest: string) => void newest.delete(latest),
  }
}
