import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { isAxiosError } from '@/js/utils/isAxiosError'

/** For `tellFailure`: an error reply of the ERP may say why. */
export const alertFailure = (title: string) => (error: unknown) => {
  const body = isAxiosError(error)
    ? (error.response?.data as { Mensaje?: string } | null | undefined)
    : undefined
  BkNotification.Alert(body?.Mensaje || t('common.checkYourConnection'), title)
}
