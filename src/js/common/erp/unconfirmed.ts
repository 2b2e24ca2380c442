import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { useUnconfirmedWritesStore } from '@/js/stores/unconfirmedWrites'

/** For a write that would count twice, where a reload cannot tell whether the ERP has done it. */
export interface AskBeforeRepeat<Sent> {
  /** The same for a write and its repetition: "picking:7". */
  key: string
  /** What is being sent, in the operator's words, for the question. */
  what?: string
  /** Plain data, kept for `onAlreadyDone`: more may have been entered by then. */
  sent?: Sent
  /** The operator says that the ERP has the earlier one: clear what it carried. Nothing is sent. */
  onAlreadyDone: (sent: Sent) => unknown
}

/** Whether the last write with this key has no verdict, or none yet. Reactive. */
export const isUnconfirmed = (key: string) => key in useUnconfirmedWritesStore().notes

/** The outcome is known now, by a verdict or because a reload has shown it. */
export const forgetUnconfirmed = (key: string) => void delete useUnconfirmedWritesStore().notes[key]

export function noteUnconfirmed<Sent>({ key, what, sent }: AskBeforeRepeat<Sent>) {
  useUnconfirmedWritesStore().notes[key] = JSON.parse(JSON.stringify({ what, sent }))
}

/** Undefined when the question is closed. `otherWay` words a further way of sending. */
export async function askIfDone(title: string, text: string, otherWay?: string) {
  const answers = [
    { text: t('common.cancel') },
    { text: t('common.unconfirmed.done'), answer: 'done' as const },
    { text: t('common.unconfirmed.sendAgain'), answer: 'again' as const },
    ...(otherWay ? [{ text: otherWay, answer: 'otherWay' as const }] : []),
  ]
  return answers[(await askDialog({ title, text, vertical: true, buttons: answers })) ?? 0]?.answer
}

/** Whether an unconfirmed write is to be sent again. */
export async function mayRepeat<Sent>({ key, onAlreadyDone }: AskBeforeRepeat<Sent>) {
  const { what, sent } = useUnconfirmedWritesStore().notes[key] ?? {}
  const text = [what, t('common.unconfirmed.text')].filter(Boolean).join('\n\n')
  const answer = await askIfDone(t('common.unconfirmed.title'), text)
  if (answer === 'done') {
    forgetUnconfirmed(key)
    await onAlreadyDone(sent as Sent)
  }
  return answer === 'again'
}
