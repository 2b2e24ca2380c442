import { askDialog } from '@/js/common/feedback/BKNotificationSupport'

/** Two answers of equal rank: true for the first. Undefined when the question is closed. */
export async function askEither(title: string, text: string, ...answers: [string, string]) {
  const pressed = await askDialog({ title, text, buttons: answers.map(text => ({ text })) })
  return [true, false][pressed ?? -1]
}
