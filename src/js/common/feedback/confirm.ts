import { t } from '@/js/i18n'
import { askDialog } from './BKNotificationSupport'

export interface Confirmation {
  title?: string
  text: string
  /** The words of the two buttons: "Continue" and "Cancel" unless given. */
  ok?: string
  cancel?: string
  /** Going on loses something: its button is red, and reads "Delete" unless `ok` is given. */
  danger?: boolean
}

/** Whether the user goes on. The back key counts as no. */
export async function confirm({ title, text, ok, cancel, danger }: Confirmation) {
  const pressed = await askDialog({
    title,
    text,
    buttons: [
      { text: cancel ?? t('common.cancel') },
      { text: ok ?? t(danger ? 'common.delete' : 'common.continue'), look: danger ? 'danger' : 'main' },
    ],
  })
  return pressed === 1
}
