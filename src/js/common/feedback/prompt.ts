import { reactive } from 'vue'
import { t } from '@/js/i18n'
import { askDialog } from './BKNotificationSupport'
import type { DialogField } from './dialogs'

/** Asks for one short text. Undefined when the user cancels or goes back. */
export async function prompt(question: { title?: string; text: string } & Partial<DialogField>) {
  const { title, text, value = '', inputmode } = question
  const field = reactive({ value, inputmode })
  const pressed = await askDialog({
    title,
    text,
    field,
    buttons: [{ text: t('common.cancel') }, { text: t('common.accept'), look: 'main' }],
  })
  return pressed === 1 ? field.value : undefined
}
