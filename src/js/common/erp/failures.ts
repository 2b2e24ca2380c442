import type { Respuesta } from '@tillora/common/respuesta'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { isAxiosError } from '@/js/utils/isAxiosError'

type Refusal = Pick<Respuesta, 'Mensaje'>

export const reasonOf = ({ Mensaje }: Refusal) => Mensaje || t('common.refusedByServer')

/** An error reply of the ERP may say why. */
export const mensajeOf = (error: unknown) =>
  isAxiosError(error) ? (error.response?.data as Partial<Refusal> | null | undefined)?.Mensaje : undefined
export const failureText = (error: unknown) => mensajeOf(error) || t('common.checkYourConnection')

export const alertRefusal = (refusal: Refusal) => BkNotification.Alert(reasonOf(refusal), t('common.error'))
export const toastRefusal = (refusal: Refusal) => BkNotification.Failure(reasonOf(refusal))

export const alertConnectionFailed = () =>
  BkNotification.Alert(t('common.checkYourConnection'), t('common.error'))
export const toastConnectionFailed = () => BkNotification.Failure(t('common.checkYourConnection'))

/** A dialog that shows says enough. */
export const tellStillWaiting = () =>
  void (shownDialog.value || BkNotification.Toast(t('common.stillWaiting')))
