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
import { alertRefusal, refusalOrThrow, tellStillWaiting } from '@/js/common/erp/failures'
import {
  followWrite,
  isAccepted,
  type AnyCounts,
  type Counts,
  type FollowedWrite,
} from '@/js/common/erp/followWrite'
import { isLocked, openBefore, watchWrites, type Screen, type Subjects } from '@/js/common/erp/openWrites'
import { settleEarlier } from '@/js/common/erp/settleEarlier'
import { watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { UnreadableReply } from '@/js/services/api'
import type { Repeatable } from '@/js/services/once'

export { isErpCallOpen, type ReadOptions } from '@/js/common/erp/attempt'
export * from '@/js/common/erp/failures'
export type { Counts } from '@/js/common/erp/followWrite'
export { isLocked, openWrites, type Open, type Subject } from '@/js/common/erp/openWrites'
export { askIfDone } from '@/js/common/erp/settleEarlier'

interface ScreenOptions {
  /** What the screen shows. Its writes lock that for every page while they are waited for, also when this one is left. */
  subject?: MaybeRefOrGetter<Subjects>
  /** Runs after a write without a usable reply, and when another page's write to the subject ends. Writes wait for it. */
  reload?: () => unknown
}

export interface WriteOptions extends CallOptions {
  /** In place of the screen's: the one row of a list that this write changes. */
  subject?: Subjects
  /** In place of the screen's, after no usable reply: the ERP may have done the work. */
  reload?: () => unknown
}

/** For a write that counts at each call, alone or `inOperation`, where only the whole counts. */
interface Counting<Sent, Reply> {
  counts: Counts<Sent, Reply> | 'inOperation'
}

interface OperationOptions<Sent> {
  subject?: Subjects
  /** For writes that only count together: the work then gives false when it was not done, and undefined when in doubt. */
  counts?: Counts<Sent, never>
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

type Judged<Reply> = Verdict<Reply> & Pick<Respuesta, 'Valor' | 'Mensaje'>

function judge<Reply extends Envelope>(reply: Reply) {
  const verdict = verdictOf(reply)
  if (!verdict) throw new UnreadableReply('The reply has no Valor')
  return verdict as Judged<Reply>
}

type SendOptions = WriteOptions & { counts?: AnyCounts | 'inOperation' }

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
    onScopeDispose(watchWrites(screen))
    onScopeDispose(() => (isLeft = true))
  }

  function reads(onCancel?: () => void) {
    /** For plain replies: lists, stored procedures. */
    async function read<Reply>(call: Call<Reply>, options: ReadOptions = {}) {
      const { latest, stillWanted = () => true } = options
      const turn = Symbol()
      if (latest) newest.set(latest, turn)
      const isWanted = () => !isLeft && (!latest || newest.get(latest) === turn) && stillWanted()
      const isAwaited = running.value > 0
      return (await attempt(call, { isAwaited, ...options }, isWanted, { onCancel, onGivenUp: onCancel }))
        ?.reply
    }

    /** For an envelope: gives what its `Mensaje` holds, or the `tag` of a lower-case one; null when that is empty. */
    async function readAction<Carga>(
      call: Call<Respuesta<Carga> | RespuestaValidacion<Carga>>,
      options: ReadOptions & Refusable<Respuesta> = {},
    ) {
      const { onRefused = options.background ? undefined : alertRefusal } = options
      const opened = await read(async () => {
        const reply = await call().catch(refusalOrThrow<Respuesta<Carga>>)
        const respuesta: Respuesta = judge(reply)
        if (!respuesta.Valor) return { refusal: respuesta }
        return { carga: 'Valor' in reply ? cargaDe(reply) : (reply.tag ?? null) }
      }, options)
      if (opened?.refusal) onRefused?.(opened.refusal)
      return opened?.carga
    }

    /** For an envelope that is a verdict, or has its payload elsewhere: gives it whole, refused or not. */
    const readReply = <Reply extends Envelope>(call: Call<Reply>, options?: ReadOptions) =>
      read(async () => judge(await call().catch(refusalOrThrow<Reply>)), options)

    return { read, readAction, readReply }
  }

  function steps(ownSubject: Subjects, beginWhole?: () => FollowedWrite) {
    const isSameSession = watchSession()
    let isCancelled = false
    const onCancel = () => void (isCancelled = true)

    /** Its outcome counts even when the page has been left: the ERP has done the work. */
    async function send<Reply>(call: (sent: never) => Promise<Reply>, options: SendOptions = {}) {
      const { subject = ownSubject, cancellable } = options
      const counts = options.counts === 'inOperation' ? undefined : options.counts
      if (isCancelled || !isSameSession()) return
      if (isLocked(subject, screen)) return tellStillWaiting()
      const isFree = !openBefore(subject, counts?.as, screen)
      const next = isFree ? { sent: counts?.sent } : await settleEarlier(subject, screen, counts)
      if (!next || !isSameSession()) return

      const write = beginWhole?.() ?? followWrite(subject, screen, counts && { ...counts, sent: next.sent })
      let isGivenUp = false
      function onGivenUp() {
        isGivenUp = isCancelled = true
        write.giveUp()
      }
      const outcome = await attempt(
        () => write.follow(() => call(write.sent as never)),
        // What has been sent is not cancelled by going back.
        { backText: cancellable ? t('common.stillWaiting') : undefined, ...options, isAwaited: true },
        () => !(isLeft && isGivenUp), // Who has left hears of the reply, and not of waiting for it.
        { onCancel, onGivenUp },
      )
      if (!outcome && !isLeft && isSameSession()) await write.reloadFor(screen, options.reload ?? reload)
      if (!outcome || !counts) return outcome
      const isDone = isAccepted(outcome.reply)
      if (isDone) await counts.onDone(write.sent as never, outcome.reply as never)
      if (isDone || !isLeft) return outcome // Otherwise the refusal has been told, with what was sent.
    }

    /** For a reply without envelope, or an empty one: gives `{ reply }` when it is done. A refusal still counts as one. */
    function write<Reply, Sent>(
      call: ((sent: Sent) => Promise<Reply>) & NoEnvelope<Reply>,
      options: WriteOptions & Refusable<Respuesta> & Counting<Sent, Reply>,
    ): Promise<{ reply: Reply } | undefined>
    function write<Reply>(
      call: Call<Reply> & NoEnvelope<Reply> & Repeatable<Reply>,
      options?: WriteOptions & Refusable<Respuesta>,
    ): Promise<{ reply: Reply } | undefined>
    async function write<Reply>(
      call: (sent: never) => Promise<Reply>,
      options: SendOptions & Refusable<Respuesta> = {},
    ) {
      const outcome = await send(call, options)
      const verdict = verdictOf(outcome?.reply)
      if (!verdict || verdict.Valor) return outcome
      await (options.onRefused ?? alertRefusal)(verdict)
    }

    /** For an envelope whose refusal the caller tells: gives it refused or not. */
    function writeReply<Reply extends Envelope, Sent>(
      call: (sent: Sent) => Promise<Reply>,
      options: WriteOptions & Counting<Sent, Verdict<Reply>>,
    ): Promise<Judged<Reply> | undefined>
    function writeReply<Reply extends Envelope>(
      call: Call<Reply> & Repeatable<Reply>,
      options?: WriteOptions,
    ): Promise<Judged<Reply> | undefined>
    async function writeReply<Reply extends Envelope>(
      call: (sent: never) => Promise<Reply>,
      options?: SendOptions,
    ) {
      return (await send(async sent => judge(await call(sent)), options))?.reply
    }

    /** For an envelope: gives it when the ERP has accepted. `onRefused` may ask and write again. */
    function writeAction<Reply extends Envelope, Sent>(
      call: (sent: Sent) => Promise<Reply>,
      options: WriteOptions & Refusable<Verdict<Reply>> & Counting<Sent, Verdict<Reply>>,
    ): Promise<Judged<Reply> | undefined>
    function writeAction<Reply extends Envelope>(
      call: Call<Reply> & Repeatable<Reply>,
      options?: WriteOptions & Refusable<Verdict<Reply>>,
    ): Promise<Judged<Reply> | undefined>
    async function writeAction<Reply extends Envelope>(
      call: (sent: never) => Promise<Reply>,
      options: SendOptions & Refusable<Verdict<Reply>> = {},
    ) {
      const respuesta = (await send(async sent => judge(await call(sent)), options))?.reply
      if (!respuesta || respuesta.Valor) return respuesta
      await (options.onRefused ? options.onRefused(respuesta) : alertRefusal(respuesta))
    }

    return { ...reads(onCancel), write, writeReply, writeAction, isCancelled: () => isCancelled }
  }
  type Steps = ReturnType<typeof steps>

  /**
   * Checks, questions and writes that belong together. Meanwhile no other write of this screen starts: the
   * preloader stops taps, but not a scanner, an NFC tag or the back key.
   */
  async function operation<Result, Sent = undefined>(
    work: (erp: Steps, sent: Sent) => Promise<Result>,
    { subject = screen.shows(), counts }: OperationOptions<Sent> = {},
  ) {
    if (running.value || isLocked(subject)) return tellStillWaiting()
    return whileBusy(async () => {
      if (!counts) return work(steps(subject), undefined as Sent)
      const next = await settleEarlier(subject, screen, counts)
      if (!next) return
      let whole: FollowedWrite | undefined
      const begin = () => (whole ??= followWrite(subject, screen, { ...counts, ...next }, 'inSteps'))
      let result: Result | undefined
      try {
        result = await work(steps(subject, begin), next.sent as Sent)
      } finally {
        await whole?.endWhole(result === undefined ? undefined : !!result)
      }
      return result
    })
  }

  /** One write as an operation of its own. */
  const alone = <Kind extends 'write' | 'writeReply' | 'writeAction'>(kind: Kind) =>
    (async (call: never, options?: WriteOptions) =>
      operation(erp => (erp[kind] as Steps['write'])(call, options), {
        subject: options?.subject,
      })) as Steps[Kind]

  return {
    busy: computed(() => running.value > 0),
    ...reads(),
    operation,
    write: alone('write'),
    writeReply: alone('writeReply'),
    writeAction: alone('writeAction'),
    /** Reads again what the screen shows, after a refusal that may mean that it has changed. Writes need not wait for it. */
    reload: () => void (isLeft || reload?.()),
    /** Drops the reply that is under way for this `latest`. */
    forget: (latest: string) => void newest.delete(latest),
  }
}
