import { shallowRef } from 'vue'
import { t } from '@/js/i18n'
import { askDialog } from './BKNotificationSupport'

export interface Confirmation {
  title?: string
  text?: string
  /** In place of `text`: with a few tags, such as `<b>`. What goes into it passes `escapeMarkup` first. */
  markup?: string
  /** The words of the two buttons: "Continue" and "Cancel" unless given. */
  ok?: string
  cancel?: string
  /** Going on loses something: its button is red, and reads "Delete" unless `ok` is given. */
  danger?: boolean
  /** Asks from below, on a sheet that a tap beside it closes. Its button reads "Confirm" unless `ok` is given. */
  onSheet?: boolean
  /** What the other button of a sheet does. It does not run after the back key, or a tap beside the sheet. */
  onCancel?: () => unknown
}

/** Any other tag shows as text, and no attribute passes. */
const cleanMarkup = (markup: string) => markup.replace(/<(?!\/?(?:b|strong|i|em|br|p|span)\s*\/?>)/gi, '&lt;')

/** The latest question for the app's one sheet. */
export const askedOnSheet = shallowRef<Confirmation & { answer: (isYes: boolean) => void }>()

/** Whether the user goes on. The back key counts as no. */
export async function confirm(question: Confirmation) {
  if (question.onSheet) return new Promise<boolean>(answer => (askedOnSheet.value = { ...question, answer }))
  const { title, text, markup, ok, cancel, danger } = question
  const pressed = await askDialog({
    title,
    text,
    markup: markup && cleanMarkup(markup),
    buttons: [
      { text: cancel ?? t('common.cancel') },
      { text: ok ?? t(danger ? 'common.delete' : 'common.continue'), look: danger ? 'danger' : 'main' },
    ],
  })
  return pressed === 1
}
