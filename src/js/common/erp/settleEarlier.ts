import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { sentBy, tellNotSent, tellNotSentAgain } from './lateOutcomes'
import type { AnyCounts } from './followWrite'
import type { Job } from './job'
import { close, openBefore, type Open, type Screen, type Subjects } from './openWrites'

/** One more way out of the question. */
export interface OtherAnswer<Sent> {
  text: string
  send: Sent
}

const outcomeOf = ({ stage }: Open) =>
  ({
    givenUp: t('common.unconfirmed.mayArrive'),
    unanswered: t('common.unconfirmed.noReply'),
    done: t('common.unconfirmed.recorded'),
  })[stage as 'done']

/** Undefined when the question is closed, as it is by the reply that still comes. */
async function ask<Answer>(
  earlier: Open,
  answers: { text: string; answer: Answer }[],
  outcome = outcomeOf(earlier),
) {
  const { stage } = earlier
  const question = {
    title: t('common.unconfirmed.title'),
    text: `${sentBy(earlier)}\n${earlier.what}\n\n${outcome}`,
    vertical: true,
    buttons: [{ text: t('common.cancel') }, ...answers.map(({ text }) => ({ text }))],
  }
  const pressed = (await askDialog(question, () => earlier.stage !== stage)) ?? 0
  return answers[pressed - 1]?.answer
}

/** What is about to be sent. */
type Next = Partial<AnyCounts>

/** Whether the next is what the earlier one has sent already. Undefined when only the operator knows. */
function isSame(earlier: Open, { as, what, entries }: Next) {
  if (as !== earlier.as) return false
  if (!as) return what === earlier.what
  if (!entries || !earlier.entries) return
  if (entries.some(entry => earlier.entries!.includes(entry))) return true
  return what === earlier.what ? undefined : false
}

/** Only the operator can tell whether the ERP has the earlier one. */
export const askIfDone = <Sent>(
  earlier: Open<Sent>,
  now: Sent,
  others: OtherAnswer<Sent>[] = [],
  isAnother = earlier.stage === 'done',
) =>
  ask<'done' | { send: Sent }>(earlier, [
    { text: t('common.unconfirmed.done'), answer: 'done' },
    {
      text: t(isAnother ? 'common.unconfirmed.isAnother' : 'common.unconfirmed.sendAgain'),
      answer: { send: now },
    },
    ...others.map(({ text, send }) => ({ text, answer: { send } })),
  ])

/** The earlier one is in the ERP, and the next is not the same. */
const ANOTHER = Symbol()

async function askAbout(earlier: Open, next: Next, sent: unknown) {
  const isRepeated = isSame(earlier, next)
  const mayBeAnother = earlier.stage !== 'done' && isRepeated === undefined
  const another = { text: t('common.unconfirmed.doneAndAnother'), send: ANOTHER }
  const others = mayBeAnother ? [another as OtherAnswer<never>] : []
  const isAnother = earlier.stage === 'done' || isRepeated === false
  const askAsUsual = () => askIfDone<never>(earlier as Open<never>, sent as never, others, isAnother)
  return next.decide ? next.decide(earlier as Open<never>, askAsUsual) : askAsUsual()
}

/** Whether to send while an earlier write of another kind may still arrive, and would then come last. */
const askToOvertake = (earlier: Open) =>
  ask(
    earlier,
    [{ text: t('common.unconfirmed.sendAnyway'), answer: 'overtake' as const }],
    t('common.unconfirmed.stillRuns'),
  )

/** The ERP has the earlier one, as its reply has just told. */
const askIfAnother = (earlier: Open) =>
  ask(earlier, [{ text: t('common.unconfirmed.isAnother'), answer: true }])

/**
 * Before a write: settles the earlier ones at its place, by asking about them or by the replies that come meanwhile.
 * Gives what is to be sent, "done" when the ERP has that already, and undefined when nobody wants it sent.
 * `endedSince`: those that still went on at the tap, and have ended before this write.
 */
export async function settleEarlier(
  subjects: Subjects,
  asker: Screen,
  job: Job,
  next: Next,
  endedSince: Open[] = [],
) {
  let { sent } = next as { sent?: unknown }
  const isRecordedAndAnother = (earlier: Open) => earlier.stage === 'done' && isSame(earlier, next) === false
  /** With their stages when that was said: a reply that comes before the next one is sent changes it. */
  const settled = new Map<Open, Open['stage']>(endedSince.map(write => [write, 'givenUp']))

  for (;;) {
    const changed = [...settled].find(([{ stage }, before]) => stage !== before)?.[0]
    const earlier = changed ?? openBefore(subjects, next.as, asker, job, settled)
    if (!earlier) break
    const stage = settled.get(earlier) ?? earlier.stage
    if (!changed && !isRecordedAndAnother(earlier)) {
      if (asker.isLeft() || !asker.isInFront()) return
      const answer = await (next.as && next.as === earlier.as
        ? askAbout(earlier, next, sent)
        : askToOvertake(earlier))
      if (earlier.stage === stage) {
        if (!answer) return
        const isAnother = typeof answer === 'object' && answer.send === ANOTHER
        if (answer === 'done' || isAnother) {
          Object.assign(earlier, { answer: 'done', isDone: true, stage: 'done' })
          close(earlier)
          // Entered anew and reading the same, it is what the operator means: the next tap would send it.
          const isEnteredAnew =
            !isAnother && earlier.entries && next.entries && isSame(earlier, next) === undefined
          await next.onDone?.((isEnteredAnew ? next.sent : earlier.sent) as never)
          if (!isAnother && isSame(earlier, next) !== false) {
            if (next.what !== earlier.what) tellNotSent(next.what)
            else if (isEnteredAnew) tellNotSentAgain(next.what)
            return 'done'
          }
        } else if (answer !== 'overtake') sent = answer.send
        settled.set(earlier, earlier.stage)
        continue
      }
    }
    if (earlier.stage === 'done' && earlier.isDone) {
      const isRepeated = isSame(earlier, next) ?? !(await askIfAnother(earlier))
      if (isRepeated) {
        if (next.what !== earlier.what) tellNotSent(next.what)
        else if (!next.as) tellNotSentAgain(next.what)
        return 'done'
      }
    }
    // Refused, or something else: it is no longer in the way. Without a reply it is asked about again.
    if (earlier.stage === 'unanswered') settled.delete(earlier)
    else settled.set(earlier, earlier.stage)
  }

  for (const [earlier] of settled) {
    if (isRecordedAndAnother(earlier)) continue // Its like still asks.
    const isOver = earlier.isDone !== undefined
    const isSentAgain = isSame(earlier, next) !== false
    if (!isOver) earlier.job?.stop(isSentAgain)
    if (!isOver && earlier.as && earlier.as !== next.as) continue
    if (!isOver) {
      earlier.answer = earlier.as && isSentAgain ? 'again' : 'another'
      earlier.next = job
    }
    close(earlier)
  }
  return { sent }
}
