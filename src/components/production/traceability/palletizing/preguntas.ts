import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** Whether the user goes on. Back counts as no. */
export async function confirmarContinuar(title: string, text: string) {
  const buttons = [{ text: t('common.cancel') }, { text: t('common.continue'), look: 'main' as const }]
  return (await askDialog({ title, text, buttons })) === 1
}

/** The `Codigo` with which the ERP refuses one more pallet for an order line that has reserved ones. */
export const PALES_RESERVADOS = 301

/** Puts the ERP's question, which comes as the `Mensaje` of that refusal. */
export const confirmarPalesReservados = (mensaje: string | null) =>
  confirmarContinuar(t('production.palletizing.labels.reservedPallets'), mensaje ?? '')
