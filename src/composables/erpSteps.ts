import { verdictOf, type Envelope, type Respuesta, type Verdict } from '@tillora/common/respuesta'
import type { Call, CallOptions, ReadOptions } from '@/js/common/erp/attempt'
import {
  alertConnectionFailed,
  alertNotLoaded,
  alertRefusal,
  alertUnsent,
  reasonOf,
  rejectionOrThrow,
  Unsent,
  wasNotDone,
} from '@/js/common/erp/failures'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { changeSince, forgetDifference, isToldAgain, type Basis } from '@/js/common/erp/onNow'
import { isAccepted, type Look, type Run } from '@/js/common/erp/runTap'
import { hasSent, type Screen } from '@/js/common/erp/taps'
import { t } from '@/js/i18n'
import type { Repeatable } from '@/js/services/once'
import { judge, readsBy, type Judged, type Refusable } from './useErpReads'

export interface WriteOptions extends CallOptions {
  /** Names it when its outcome is told later. Default: as its tap. */
  what?: string
  /** The call's texts name what they are about, and so tell also what nobody has waited for. */
  tellsByName?: boolean
  /** After no reply: of a part that can be looked for on its own. Default, if it is named as its tap: as that `counts`. */
  look?: Look
}

/** Makes the compiler turn down a call that answers an envelope. */
export type NoEnvelope<Reply> = [Reply] extends [Envelope] ? 'An envelope is for writeAction' : unknown

/** Only a tap that `counts` may send what counts at each call. */
type Allowed<Reply, Counted> = [Counted] extends [true] ? unknown : Repeatable<Reply>

/** The writes of a tap. */
export interface Writes<Counted = boolean> {
  /** For a reply without envelope, or an empty one: gives `{ reply }` when it is done. A refusal still counts as one. */
  write<Reply>(
    call: Call<Reply> & NoEnvelope<Reply> & Allowed<Reply, Counted>,
    options?: WriteOptions & Refusable<Respuesta>,
  ): Promise<{ reply: Reply } | undefined>

  /** For an envelope whose refusal the caller tells: gives it refused or not. */
  writeReply<Reply extends Envelope>(
    call: Call<Reply> & Allowed<Reply, Counted>,
    options?: WriteOptions,
  ): Promise<Judged<Reply> | undefined>

  /** For an envelope: gives it when the ERP has accepted. `onRefused` may ask and write again. */
  writeAction<Reply extends Envelope>(
    call: Call<Reply> & Allowed<Reply, Counted>,
    options?: WriteOptions & Refusable<Verdict<Reply>>,
  ): Promise<Judged<Reply> | undefined>
}

/** Stands for a reply that was lost, when the ERP shows that the work was done. */
const FOUND: Respuesta = { Valor: true, Mensaje: null }

type SendOptions = WriteOptions & Refusable<Respuesta>

/** The calls of one tap. They go on when its screen waits no longer, or has been left. */
export function stepsOf<Counted extends boolean>(
  run: Run,
  screen: Screen,
  takeTurn: (options: ReadOptions) => () => boolean,
) {
  const name = run.tap.what
  /** When what the operator has judged by was loaded. */
  const loadedAt = screen.loadedAt()

  async function read<Reply>(call: Call<Reply>, options: ReadOptions = {}) {
    if (!run.goesOn()) return void run.cut()
    const isNewest = takeTurn(options)
    const outcome = await run.step(call, options)
    if (run.goesOn() && 'reply' in outcome && isNewest()) return outcome.reply
    run.cut()
    if (!('error' in outcome) || !run.goesOn() || !run.isSeen() || options.background) return
    if (options.tellFailure) options.tellFailure(outcome.error)
    else if (name && !hasSent(run.tap)) alertUnsent(name, outcome.error)
    else alertNotLoaded(outcome.error)
  }

  /** Undefined when nobody is there to answer: what the work still lacks is then told by name. */
  async function ask<Answer>(question: () => Promise<Answer>) {
    if (screen.isInFront()) return question()
    run.cut()
  }

  /**
   * Reads again what a write builds on, right before it. Undefined when it is gone, or no longer what the operator
   * has judged by: that is told, the screen loads again, and nothing may be sent. If it is found once more after that,
   * the operator may send what the screen shows.
   */
  async function onNow<Shown>({ what = name, read, ...basis }: Basis<Shown>) {
    const now = await read()
    if (now === undefined) return void run.note(what, 'unsent')
    const reason = changeSince(basis, now)
    if (!reason) {
      forgetDifference(what)
      return now!
    }
    const text = [what, reason].filter(Boolean).join('\n\n')
    const isDifference = basis.shown !== undefined && (now === null || 'judgedBy' in basis)
    if (isDifference && isToldAgain(what, reason, loadedAt) && run.isSeen()) {
      if (await confirm({ text, ok: t('common.unconfirmed.sendAnyway') })) return basis.shown
      return void run.note(what, 'unsent')
    }
    run.note(what, { reason })
    if (run.isSeen()) BkNotification.Alert(text)
  }

  async function send<Reply>(call: Call<Reply>, options: SendOptions) {
    const { what = name, tellsByName, tellFailure = alertConnectionFailed, look } = options
    if (!run.goesOn()) return void run.cut()
    if (tellsByName) run.tellsByName()
    run.note(what, 'unanswered')
    const outcome = await run.step(() => call().catch(rejectionOrThrow<Reply>), options, true)
    if ('reply' in outcome) {
      const isDone = isAccepted(outcome.reply)
      run.note(what, isDone ? 'done' : { reason: reasonOf(verdictOf(outcome.reply)!) })
      // Once nobody waits, a refusal has been told by name.
      return isDone || run.isSeen() || tellsByName ? { reply: outcome.reply } : undefined
    }
    const isUnsent = outcome.error instanceof Unsent || wasNotDone(outcome.error)
    run.note(what, isUnsent ? 'unsent' : 'unanswered')
    // First: what reads as a failure would be done again.
    if (!isUnsent && (await run.lookFor(what, look))) {
      run.note(what, 'done')
      return { reply: FOUND as Reply }
    }
    if (run.isSeen() || tellsByName) tellFailure(outcome.error)
    else run.cut({ isTold: false })
  }

  async function write(call: Call<unknown>, options: SendOptions = {}) {
    const outcome = await send(call, options)
    const verdict = verdictOf(outcome?.reply)
    if (!verdict || verdict.Valor) return outcome
    await (options.onRefused ?? alertRefusal)(verdict)
  }

  const writeReply = async (call: Call<unknown>, options: SendOptions = {}) =>
    (await send(async () => judge((await call()) as Envelope), options))?.reply

  async function writeAction(call: Call<unknown>, options: SendOptions = {}) {
    const respuesta = await writeReply(call, options)
    if (!respuesta || respuesta.Valor) return respuesta
    await (options.onRefused ?? alertRefusal)(respuesta as Respuesta)
  }

  const writes = { write, writeReply, writeAction } as Writes<Counted>
  return { ...readsBy(read), ...writes, ask, onNow }
}
