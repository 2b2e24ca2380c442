import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { sentBy, tellNotSent } from './failures'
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

/** Only the operator can tell whether the ERP has the earlier one. */
export const askIfDone = <Sent>(earlier: Open<Sent>, now: Sent, others: OtherAnswer<Sent>[] = []) =>
  ask<'done' | { send: Sent }>(earlier, [
    { text: t('common.unconfirmed.done'), answer: 'done' },
    {
      text: t(earlier.stage === 'done' ? 'common.unconfirmed.isAnother' : 'common.unconfirmed.sendAgain'),
      answer: { send: now },
    },
    ...others.map(({ text, send }) => ({ text, answer: { send } })),
  ])

/** Whether to send while an earlier write of another kind may still arrive, and would then come last. */
const askToOvertake = (earlier: Open) =>
  ask(
    earlier,
    [{ text: t('common.unconfirmed.sendAnyway'), answer: 'overtake' as const }],
    t('common.unconfirmed.stillRuns'),
  )

/** What is about to be sent. */
type Next = Partial<AnyCounts>

/** The ERP has the earlier one. Whether the next is something else, and so to be sent as well. */
async function isAnother(earlier: Open, { as, what, entries }: Next) {
  if (what !== earlier.what && as !== earlier.as) return true
  if (!as) return what !== earlier.what
  const areKnown = entries && earlier.entries
  if (!areKnown || entries.some(entry => earlier.entries!.includes(entry))) {
    if (what !== earlier.what) tellNotSent(what)
    return false
  }
  const answers = [{ text: t('common.unconfirmed.isAnother'), answer: true }]
  return what !== earlier.what || !!(await ask(earlier, answers))
}

/**
 * Before a write: settles the earlier ones at its place, by asking about them or by the replies that come meanwhile.
 * Gives what is to be sent, "done" when the ERP has that already, and undefined when nobody wants it sent.
 */
export async function settleEarlier(subjects: Subjects, asker: Screen, job: Job, next: Next) {
  let { sent } = next as { sent?: unknown }
  /** With their stages when that was said: a reply that comes before the next one is sent changes it. */
  const settled = new Map<Open, Open['stage']>()

  for (;;) {
    const changed = [...settled].find(([{ stage }, before]) => stage !== before)?.[0]
    const earlier = changed ?? openBefore(subjects, next.as, asker, job, settled)
    if (!earlier) break
    const stage = settled.get(earlier) ?? earlier.stage
    if (!changed) {
      if (asker.isLeft() || !asker.isInFront()) return
      const answer = await (!next.as || next.as !== earlier.as
        ? askToOvertake(earlier)
        : next.decide
          ? next.decide(earlier as Open<never>)
          : askIfDone(earlier, sent))
      if (earlier.stage === stage) {
        if (!answer) return
        if (answer === 'done') {
          Object.assign(earlier, { answer: 'done', isDone: true, stage: 'done' })
          close(earlier)
          await next.onDone?.(earlier.sent as never)
          if (!(await isAnother(earlier, next))) return 'done'
        } else if (answer !== 'overtake') sent = answer.send
        settled.set(earlier, earlier.stage)
        continue
      }
    }
    if (earlier.stage === 'done' && earlier.isDone && !(await isAnother(earlier, next))) return 'done'
    // Refused, or something else: it is no longer in the way. Without a reply it is asked about again.
    if (earlier.stage === 'unanswered') settled.delete(earlier)
    else settled.set(earlier, earlier.stage)
  }

  for (const [earlier] of settled) {
    if (earlier.isDone !== undefined) continue
    earlier.job?.stop()
    if (earlier.as && earlier.as !== next.as) earlier.isOvertaken = true
    else {
      earlier.answer = 'again'
      close(earlier)
    }
  }
  return { sent }
}
