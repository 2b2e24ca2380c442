/*
 * Prints a pallet's label through the service call that the caller passes in, and confirms it with
 * a toast if the printing succeeded.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { byToast, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

export async function printLabel(
  erp: ErpCall,
  call: (idPale: number) => Promise<Respuesta>,
  { Id, NumeroSerie }: Partial<UnidadContenedora>,
) {
  // Without an id, or with id 0, nothing is printed and nothing is told.
  if (!Id) return
  const isPrinted = await erp.print(() => call(Id), {
    ...byToast(t('common.labelCannotBePrinted')),
    what: t('production.weighingSystem.printLabel.of', { pallet: NumeroSerie }),
  })
  if (isPrinted) BkNotification.Toast(t('common.successfulPrinting'))
}
