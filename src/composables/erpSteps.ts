import { verdictOf, type Envelope, type Respuesta, type Verdict } from '@tillora/common/respuesta'
import type { Call, CallOptions, ReadOptions } from '@/js/common/erp/attempt'
import {
  alertConnectionFailed,
  alertNotLoaded,
  alertRefusal,
  alertUnsent,
  reasonOf,
  refusalOrThrow,
} from '@/js/common/erp/failures'
import { followWrite, isAccepted, type AnyCounts, type Counts } from '@/js/common/erp/followWrite'
import type { Job } from '@/js/common/erp/job'
import { tellStillWaiting } from '@/js/common/erp/lateOutcomes'
import { changeSince, type Basis } from '@/js/common/erp/onNow'
import {
  openBefore,
  overlap,
  runningOn,
  waitingAt,
  type Open,
  type Screen,
  type Subjects,
} from '@/js/common/erp/openWrites'
import { settleEarlier } from '@/js/common/erp/settleEarlier'
import { watchSession } from '@/js/common/session'
import type { Repeatable } from '@/js/services/once'
import { judge, readsBy, type Judged, type Refusable } from './useErpReads'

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

/** Makes the compiler turn down a call that answers an envelope. */
type NoEnvelope<Reply> = [Reply] extends [Envelope] ? 'An envelope is for writeAction' : unknown

/** What stands alone needs a name. In an operation it may go by that of the whole. */
type Options<Own, IsAlone> = IsAlone extends true ? [Own & { what: string }] : [Own?]

export interface Writes<IsAlone extends boolean> {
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

type Send = (sent: never) => Promise<unknown>
export type SendOptions = WriteOptions & { counts?: AnyCounts | 'inOperation' }

interface Around {
  screen: Screen
  /** What its writes lock, unless they say otherwise. */
  subject: Subjects
  reload?: () => unknown
  /** What a part without a reply leaves on the screen is for the whole to show. */
  reloadsAtEnd?: boolean
  takeTurn: (options: ReadOptions) => () => boolean
}

/** The calls of one job. They go on when its screen waits no longer, or has been left. */
export function stepsOf(job: Job, { screen, subject: ownSubject, reload, reloadsAtEnd, takeTurn }: Around) {
  const isSameSession = watchSession()
  const ranOnAtTap = runningOn(ownSubject)
  const canTell = () => job.isAwaited() && !screen.isLeft() && isSameSession()

  async function read<Reply>(call: Call<Reply>, options: ReadOptions = {}) {
    if (!job.goesOn()) return void job.cut()
    const isNewest = takeTurn(options)
    const outcome = await job.step(call, options)
    if (job.goesOn() && 'reply' in outcome && isNewest()) return outcome.reply
    job.cut()
    if (!('error' in outcome) || !job.goesOn() || !canTell() || options.background) return
    if (options.tellFailure) options.tellFailure(outcome.error)
    else if (job.what && !job.hasSent()) alertUnsent(job.what, outcome.error)
    else alertNotLoaded(outcome.error)
  }

  /** Undefined when nobody is there to answer: what the work still lacks is then told by name. */
  async function ask<Answer>(question: () => Promise<Answer>) {
    if (!screen.isLeft() && screen.isInFront()) return question()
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
  async function settle(
    subject: Subjects,
    what: string | undefined,
    counts: AnyCounts | undefined,
    endedSince: Open[],
  ) {
    const next = await settleEarlier(subject, screen, job, { what, ...counts }, endedSince)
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
    const endedSince = ranOnAtTap.filter(
      ({ stage, subjects }) => stage !== 'givenUp' && overlap(subjects, subject),
    )
    const isFree = !endedSince.length && !openBefore(subject, counts?.as, screen, job)
    const next = isFree ? { sent: counts?.sent } : await settle(subject, what, counts, endedSince)
    if (!next || !job.goesOn()) return

    const { write, end, reloadFor } = followWrite(job, subject, screen, { ...counts, ...next, what })
    job.begin(what)
    job.reload = () => reloadFor(screen, options.reload ?? reload)
    const request = () => call(write.sent as never).catch(refusalOrThrow<Reply>)
    const outcome = await job.step(request, options, true)

    const isAnswered = 'reply' in outcome
    const isDone = isAnswered ? isAccepted(outcome.reply) : outcome.isUnsent ? false : undefined
    if (isDone) job.note(what, 'done')
    else if (isAnswered) job.note(what, { reason: reasonOf(verdictOf(outcome.reply)!) })
    else job.note(what, isDone === false ? 'unsent' : 'unanswered')

    if (!isAnswered && (canTell() || options.tellsByName))
      (options.tellFailure ?? alertConnectionFailed)(outcome.error)
    await end(isDone, isAnswered ? outcome.reply : undefined)
    if (options.tellsByName || (write.answer && !job.isWhole)) job.hush()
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
  return { ...readsBy(read), ...writes, ask, onNow }
}
