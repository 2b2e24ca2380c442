import { escapeMarkup } from '@/js/common/feedback/BKNotificationSupport'

/** For the text of `ConfirmDialogQX`. */
export const bold = (text: string) => `<b>${escapeMarkup(text)}</b>`
