import dayjs from 'dayjs'
import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import type { AnyCounts } from './followWrite'
import { close, openBefore, type Open, type Screen, type Subjects } from './openWrites'

/** One more way out of the question. */
export interface OtherAnswer<Sent> {
  text: string
  send: Sent
}

function describe({ at, user = '', what, stage }: Open) {
  const time = dayjs(at).format(dayjs(at).isSame(dayjs(), 'day') ? 'HH:mm' : 'DD/MM/YYYY HH:mm')
  const outcome = {
    givenUp: t('common.unconfirmed.mayArrive'),
    unanswered: t('common.unconfirmed.noReply'),
    done: t('common.unconfirmed.recorded'),
  }[stage as 'done']
  if (!what) return t('common.unconfirmed.earlier', { time })
  return `${t('common.unconfirmed.sentBy', { time, user })}\n${what}\n\n${outcome}`
}

/** Undefined when the question is closed, as it is by the reply that still comes. */
async function ask<Answer>(earlier: Open, answers: { text: string; answer: Answer }[]) {
  const { stage } = earlier
  const buttons = [{ text: t('common.cancel') }, ...answers.map(({ text }) => ({ text }))]
  const question = {
    title: t('common.unconfirmed.title'),
    text: describe(earlier),
    vertical: true,
    buttons,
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
  ask(earlier, [{ text: t('common.unconfirmed.sendAnyway'), answer: 'overtake' as const }])

/**
 * Before a write: asks about the earlier ones at its place. Gives what is to be sent, or undefined when nothing is:
 * the user has said so, or the reply has come meanwhile, and what the screen holds may no longer be right.
 */
export async function settleEarlier(subjects: Subjects, asker: Screen, counts?: AnyCounts) {
  let sent = counts?.sent
  /** To be sent again or overtaken, if nothing comes between. With their stages when that was said. */
  const overruled = new Map<Open, Open['stage']>()
  for (let earlier; (earlier = openBefore(subjects, counts?.as, asker, overruled));) {
    const { stage } = earlier
    const answer = await (counts?.as !== earlier.as || !counts
      ? askToOvertake(earlier)
      : counts.decide
        ? counts.decide(earlier as Open<never>)
        : askIfDone(earlier, sent))
    if (!answer || earlier.stage !== stage) return
    if (answer === 'done') {
      earlier.answer = 'done'
      close(earlier)
      return void (await counts?.onDone(earlier.sent as never))
    }
    overruled.set(earlier, stage)
    if (answer !== 'overtake') sent = answer.send
  }

  if ([...overruled].some(([earlier, stage]) => earlier.stage !== stage)) return
  for (const earlier of overruled.keys()) {
    if (earlier.as && earlier.as !== counts?.as) earlier.isOvertaken = true
    else {
      earlier.answer = 'again'
      close(earlier)
    }
  }
  return { sent }
}
