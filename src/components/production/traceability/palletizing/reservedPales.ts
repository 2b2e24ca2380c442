import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'

/** The `Codigo` with which the ERP refuses one more pallet for an order line that has reserved ones. */
export const RESERVED_PALES = 301

/** Puts the ERP's question, which comes as the `Mensaje` of that refusal. */
export const confirmReservedPales = (mensaje: string | null) =>
  confirm({ title: t('production.palletizing.labels.reservedPallets'), text: mensaje ?? '' })
