import { escapeMarkup } from '@/js/common/feedback/BKNotificationSupport'

/** For the `markup` of a question. */
export const bold = (text: string) => `<b>${escapeMarkup(text)}</b>`
