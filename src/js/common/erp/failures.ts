import type { Respuesta } from '@tillora/common/respuesta'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'

type Refusal = Pick<Respuesta, 'Mensaje'>

export const reasonOf = ({ Mensaje }: Refusal) => Mensaje || t('common.refusedByServer')

export const alertRefusal = (refusal: Refusal) => BkNotification.Alert(reasonOf(refusal), t('common.error'))
export const toastRefusal = (refusal: Refusal) => BkNotification.Failure(reasonOf(refusal))

export const alertConnectionFailed = () =>
  BkNotification.Alert(t('common.checkYourConnection'), t('common.error'))
export const toastConnectionFailed = () => BkNotification.Failure(t('common.checkYourConnection'))

/** A dialog that shows says enough. */
export const tellStillWaiting = () =>
  void (shownDialog.value || BkNotification.Toast(t('common.stillWaiting')))
