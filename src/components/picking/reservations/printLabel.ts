import type { Respuesta } from '@tillora/common/respuesta'
import { toastConnectionFailed, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** A new pallet has no id, and so no label, before it is posted. */
export async function printLabel(
  erp: ErpCall,
  call: (idPale: number) => Promise<Respuesta>,
  idPale?: number,
) {
  const tellNotPrinted = () => BkNotification.Failure(t('common.labelCannotBePrinted'))
  if (!idPale) return tellNotPrinted()
  const isPrinted = await erp.writeAction(() => call(idPale), {
    isAside: true,
    what: t('common.print'),
    onRefused: tellNotPrinted,
    tellFailure: toastConnectionFailed,
    reload: () => {},
  })
  if (isPrinted) BkNotification.Toast(t('common.successfulPrinting'))
}
