import { confirm, type Confirmation } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'

/** Whether the user goes on without what was entered. `isSent`: it has no answer yet, and may be recorded all the same. */
export const confirmLeaving = (isSent: boolean, loss: Confirmation) =>
  confirm({
    ...loss,
    ...(isSent && { title: t('common.unconfirmed.leaveTitle'), text: t('common.unconfirmed.leaveText') }),
    danger: true,
  })
