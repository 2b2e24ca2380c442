import type { Respuesta } from '@tillora/common/respuesta'
import { toastConnectionFailed, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

export async function printLabel(erp: ErpCall, call: (idPale: number) => Promise<Respuesta>, idPale: number) {
  const isPrinted = await erp.print(() => call(idPale), {
    what: t('common.print'),
    onRefused: () => BkNotification.Failure(t('common.labelCannotBePrinted')),
    tellFailure: toastConnectionFailed,
  })
  if (isPrinted) BkNotification.Toast(t('common.successfulPrinting'))
}
