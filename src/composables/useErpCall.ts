import { verdictOf, type Envelope, type Respuesta, type Verdict } from '@tillora/common/respuesta'
import { computed, getCurrentScope, onScopeDispose, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { type Call, type CallOptions, type ReadOptions } from '@/js/common/erp/attempt'
import {
  alertConnectionFailed,
  alertRefusal,
  reasonOf,
  refusalOrThrow,
  wasNotDone,
} from '@/js/common/erp/failures'
import { tellStillWaiting } from '@/js/common/erp/lateOutcomes'
import { followWrite, isAccepted, type AnyCounts, type Counts } from '@/js/common/erp/followWrite'
import { judge, readsBy, useErpReads, type Judged, type Refusable } from '@/composables/useErpReads'
import { changeSince, type Basis } from '@/js/common/erp/onNow'
import { startJob, type Job } from '@/js/common/erp/job'
import { openBefore, waitingAt, watchWrites, type Screen, type Subjects } from '@/js/common/erp/openWrites'
import { settleEarlier } from '@/js/common/erp/settleEarlier'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { watchPageInFront } from '@/js/common/pageStack'
import { watchSession } from '@/js/common/session'
import type { Repeatable } from '@/js/services/once'
import { logError } from '@/js/utils/log'
import { sleep } from '@/js/utils/sleep'

export { isErpCallOpen, type ReadOptions } from '@/js/common/erp/attempt'
export * from '@/js/common/erp/failures'
export * from '@/js/common/erp/lateOutcomes'
export { newEntry, type Counts } from '@/js/common/erp/followWrite'
export { isLocked, openWrites, type Open, type Subject } from '@/js/common/erp/openWrites'
export { askIfDone } from '@/js/common/erp/settleEarlier'

interface ScreenOptions {
  /** What the screen shows. Its writes lock that for every page while they are waited for, also when this one is left. */
  subject?: MaybeRefOrGetter<Subjects>
  /** Reads again what the screen shows: after a refusal or a missing reply, and when another page has changed it. */
  reload?: () => unknown
}

export interface WriteOptions extends CallOptions {
  /** Names it when its outcome is told later. Default: as its operation, or what it `counts`. */
  what?: string
  /** In place of the screen's: the one row of a list that this write changes. */
  subject?: Subjects
  /** In place of the screen's. After a refusal it does not run. */
  reload?: () => unknown
  /** Its texts name what they are about, and so tell also what nobody has waited for. */
  tellsByName?: boolean
  /** Holds neither the screen nor a place: for printing. Its `preloader` is a toast. */
  isAside?: boolean
}

/** For a write that counts at each call, alone or `inOperation`, where only the whole counts. */
interface Counting<Sent, Reply> {
  counts: Counts<Sent, Reply> | 'inOperation'
}

type OperationOptions<Sent> = {
  subject?: Subjects
} & (
  | {
      /** Names it when its outcome is told later. Null for one that only reads. */
      what: string | null
      counts?: undefined
      reload?: undefined
    }
  | {
      what?: undefined
      /** For writes that only count together: the work gives false when it was not done, and undefined when in doubt. */
      counts: Counts<Sent, never>
      /** In place of the screen's, when it is in doubt. */
      reload?: () => unknown
    }
)

/** Makes the compiler turn down a call that answers an envelope. */
type NoEnvelope<Reply> = [Reply] extends [Envelope] ? 'An envelope is for writeAction' : unknown

/** What stands alone needs a name. In an operation it may go by that of the whole. */
type Options<Own, IsAlone> = IsAlone extends true ? [Own & { what: string }] : [Own?]

interface Writes<IsAlone extends boolean> {
  /** For a reply without envelope, or an empty one: gives `{ reply }` when it is done. A refusal still counts as one. */
  write<Reply, Sent>(
    call: ((sent: Sent) => Promise<Reply>) & NoEnvelope<Reply>,
    options: WriteOptions & Refusable<Respuesta> & Counting<Sent, Reply>,
  ): Promise<{ reply: Reply } | undefined>
  write<Reply>(
    call: Call<Reply> & NoEnvelope<Reply> & Repeatable<Reply>,
    ...options: Options<WriteOptions & Refusable<Respuesta>, IsAlone>
  ): Promise<{ reply: Reply } | undefined>

  /** For an envelope whose refusal the caller tells: gives it refused or not. */
  writeReply<Reply extends Envelope, Sent>(
    call: (sent: Sent) => Promise<Reply>,
    options: WriteOptions & Counting<Sent, Verdict<Reply>>,
  ): Promise<Judged<Reply> | undefined>
  writeReply<Reply extends Envelope>(
    call: Call<Reply> & Repeatable<Reply>,
    ...options: Options<WriteOptions, IsAlone>
  ): Promise<Judged<Reply> | undefined>

  /** For an envelope: gives it when the ERP has accepted. `onRefused` may ask and write again. */
  writeAction<Reply extends Envelope, Sent>(
    call: (sent: Sent) => Promise<Reply>,
    options: WriteOptions & Refusable<Verdict<Reply>> & Counting<Sent, Verdict<Reply>>,
  ): Promise<Judged<Reply> | undefined>
  writeAction<Reply extends Envelope>(
    call: Call<Reply> & Repeatable<Reply>,
    ...options: Options<WriteOptions & Refusable<Verdict<Reply>>, IsAlone>
  ): Promise<Judged<Reply> | undefined>
}

export type ErpCall = ReturnType<typeof useErpCall>

/** The calls of one `operation`. */
export type ErpSteps = Parameters<Parameters<ErpCall['operation']>[0]>[0]

type Send = (sent: never) => Promise<unknown>
type SendOptions = WriteOptions & { counts?: AnyCounts | 'inOperation' }

/**
 * The server calls of one screen: under the preloader, one operation at a time, and no failure left untold. What has
 * been tapped runs on to its end, also when nobody waits for it any more. Each call gives undefined when there is
 * nothing to go on with.
 */
export function useErpCall({ subject: shown, reload }: ScreenOptions = {}) {
  const running = ref(0)
  const { takeTurn, ...reads } = useErpReads()
  const jobs = new Set<Job>()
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
    isInFront: watchPageInFront(),
    reload: () => reload && whileBusy(reload),
  }
  if (getCurrentScope()) {
    onScopeDispose(watchWrites(screen))
    onScopeDispose(() => (isLeft = true))
  }

  /** `reloadsAtEnd`: what a part without a reply leaves on the screen is for the whole to show. */
  function steps(job: Job, ownSubject: Subjects, reloadsAtEnd = false) {
    const isSameSession = watchSession()
    const canTell = () => job.isAwaited() && !isLeft && isSameSession()

    async function read<Reply>(call: Call<Reply>, options: ReadOptions = {}) {
      if (!job.goesOn()) return void job.cut()
      const isNewest = takeTurn(options)
      const outcome = await job.step(call, options)
      if (job.goesOn() && 'reply' in outcome && isNewest()) return outcome.reply
      job.cut()
      const { background, tellFailure = alertConnectionFailed } = options
      if ('error' in outcome && job.goesOn() && canTell() && !background) tellFailure(outcome.error)
    }

    /** Undefined when nobody is there to answer: what the work still lacks is then told by name. */
    async function ask<Answer>(question: () => Promise<Answer>) {
      if (!isLeft && screen.isInFront()) return question()
      job.cut()
    }

    /**
     * Reads again what a write builds on, right before it. Undefined when it is gone, or no longer what the operator
     * has judged by: that is told, the screen loads again, and nothing may be sent.
     */
    async function onNow<Shown>({ what = job.what, read, ...basis }: Basis<Shown>) {
      const now = await read()
      if (now === undefined) return void job.note(what, 'unsent')
      const reason = changeSince(basis, now)
      if (!reason) return now!
      job.refused()
      job.note(what, { reason })
      if (canTell()) alertRefusal({ Mensaje: [what, reason].filter(Boolean).join('\n\n') })
    }

    /** Gives what is to be sent, if anything is. */
    async function settle(subject: Subjects, what: string | undefined, counts?: AnyCounts) {
      const next = await settleEarlier(subject, screen, job, { what, ...counts })
      if (next === 'done') {
        job.note(what, 'done')
        if (counts?.shownByReload) job.refused()
        return
      }
      if (!next) job.note(what, 'unsent')
      return next
    }

    async function send<Reply>(call: (sent: never) => Promise<Reply>, options: SendOptions = {}) {
      const { subject = ownSubject } = options
      const counts = options.counts === 'inOperation' ? undefined : options.counts
      const what = options.what ?? counts?.what ?? job.what
      if (!job.goesOn()) return void job.cut()
      const waiting = waitingAt(subject, screen)
      if (waiting) {
        job.note(what, 'unsent')
        return tellStillWaiting(waiting.what)
      }
      const isFree = !openBefore(subject, counts?.as, screen, job)
      const next = isFree ? { sent: counts?.sent } : await settle(subject, what, counts)
      if (!next || !job.goesOn()) return

      const { write, end, reloadFor } = followWrite(job, subject, screen, { ...counts, ...next, what })
      job.begin(what)
      job.reload = () => reloadFor(screen, options.reload ?? reload)
      const request = () => call(write.sent as never).catch(refusalOrThrow<Reply>)
      const outcome = await job.step(request, options, true)

      const isAnswered = 'reply' in outcome
      const isDone = isAnswered ? isAccepted(outcome.reply) : wasNotDone(outcome.error) ? false : undefined
      if (isDone) job.note(what, 'done')
      else if (isAnswered) job.note(what, { reason: reasonOf(verdictOf(outcome.reply)!) })
      else job.note(what, isDone === false ? 'unsent' : 'unanswered')
      if (options.tellsByName || (write.answer && !job.isWhole)) job.hush()

      if (!isAnswered && (canTell() || options.tellsByName))
        (options.tellFailure ?? alertConnectionFailed)(outcome.error)
      await end(isDone, isAnswered ? outcome.reply : undefined)
      if (!isAnswered) {
        if (canTell() && (counts || options.reload || !reloadsAtEnd)) await job.reload()
        return
      }
      if (!isDone && !options.reload) job.refused()
      // Once nobody waits, a refusal has been told by name.
      if (isDone || canTell() || options.tellsByName) return { reply: outcome.reply }
    }

    async function write(call: Send, options: SendOptions & Refusable<Respuesta> = {}) {
      const outcome = await send(call, options)
      const verdict = verdictOf(outcome?.reply)
      if (!verdict || verdict.Valor) return outcome
      await (options.onRefused ?? alertRefusal)(verdict)
    }

    const writeReply = async (call: Send, options?: SendOptions) =>
      (await send(async sent => judge((await call(sent)) as Envelope), options))?.reply

    async function writeAction(call: Send, options: SendOptions & Refusable<Respuesta> = {}) {
      const respuesta = await writeReply(call, options)
      if (!respuesta || respuesta.Valor) return respuesta
      await (options.onRefused ?? alertRefusal)(respuesta as Respuesta)
    }

    const writes = { write, writeReply, writeAction } as Writes<false>
    return { ...readsBy(read), ...writes, ask, onNow, isCancelled: () => !job.goesOn() }
  }
  type Steps = ReturnType<typeof steps>

  /** Gives the result to a screen that still waits, else undefined at once. */
  async function begin<Result>(job: Job, work: () => Promise<Result>) {
    const isSameSession = watchSession()
    jobs.add(job)
    async function run() {
      try {
        return await work()
      } catch (error) {
        if (job.isAwaited()) throw error
        job.cut()
        logError(error)
      } finally {
        jobs.delete(job)
        job.end()
        if (job.isRefused() && job.isAwaited() && !isLeft) void reload?.()
      }
    }
    const result = await Promise.race([run(), job.released])
    if (job.isAwaited()) return result as Result
    if (!isLeft && isSameSession()) await job.reload?.()
  }

  /**
   * Checks, questions and writes that belong together. Meanwhile no other write of this screen starts: the
   * preloader stops taps, but not a scanner, an NFC tag or the back key.
   */
  async function operation<Result, Sent = undefined>(
    work: (erp: Steps, sent: Sent) => Promise<Result>,
    { what, subject = screen.shows(), counts, reload: ownReload }: OperationOptions<Sent>,
  ): Promise<Result | undefined> {
    const waiting = waitingAt(subject)
    if (running.value || waiting) return tellStillWaiting(waiting?.what)
    const job = startJob(screen, what ?? counts?.what, true)
    return whileBusy(() =>
      begin(job, async () => {
        const next = counts ? await settleEarlier(subject, screen, job, counts) : { sent: undefined }
        if (next === 'done' && counts?.shownByReload) job.refused()
        if (!next || next === 'done') return void job.cancel()
        const { end, drop, reloadFor } = job.what
          ? followWrite(job, subject, screen, { ...counts, ...next, what: job.what }, job.endings)
          : { end() {}, drop() {}, reloadFor() {} }
        let result: Result | undefined
        try {
          result = await work(steps(job, subject, counts?.shownByReload), next.sent as Sent)
        } finally {
          const isDone = result === undefined && !job.isRefused() ? undefined : !!result
          if (counts && job.hasSent()) await end(isDone)
          else drop()
          if (counts?.shownByReload && isDone === undefined && job.hasSent() && job.isAwaited())
            await reloadFor(screen, ownReload)
        }
        return result
      }),
    )
  }

  /** One write as an operation of its own. */
  const alone = (kind: keyof Writes<true>) => async (call: never, options: SendOptions) => {
    const { subject = screen.shows(), counts, preloader, isAside } = options
    const what = options.what ?? (counts as AnyCounts | undefined)?.what
    const send = (options: SendOptions) => {
      const job = startJob(screen, what)
      return begin(job, () => (steps(job, subject)[kind] as Steps['write'])(call, options as never))
    }
    if (isAside) {
      BkNotification.Toast(preloader || null)
      return send({ ...options, subject: null, preloader: false })
    }
    const waiting = waitingAt(subject)
    if (running.value || waiting) return tellStillWaiting(waiting?.what)
    return whileBusy(() => send(options))
  }
  const writes = { write: alone('write'), writeReply: alone('writeReply'), writeAction: alone('writeAction') }

  return {
    busy: computed(() => running.value > 0),
    ...reads,
    operation,
    ...(writes as Writes<true>),
    /**
     * The screen waits no longer for what is under way: something else is to go ahead, once this has ended. It runs on,
     * and tells its end. The screen loads again only then.
     */
    async letGo() {
      for (const job of jobs) {
        job.reload = undefined
        job.letGo({ isQuiet: true })
      }
      await sleep(0) // Until the callers have returned.
    },
    /** Reads again what the screen shows, after a refusal that may mean that it has changed. Writes need not wait for it. */
    reload: () => void (isLeft || reload?.()),
  }
}
