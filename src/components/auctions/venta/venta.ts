import type { Venta } from '@tillora/common/entorno'
import { useParamRef } from '@tillora/params'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { entorno } from '@/js/stores/entorno'

export function ventaTitle() {
  const annotator = `${withColon(t('common.annotator').toUpperCase())} ${entorno()?.Vendedor?.Codigo ?? ''}`
  const numero = entorno()?.Venta?.NumeroVenta ?? t('alhondiga.auctions.labels.noSale')
  return `${annotator}  ${withColon(t('common.sale').toUpperCase())} ${numero}`
}

/** The ERP is not told: the choice lasts until the environment is loaded again. */
export function takeVenta(venta: Venta) {
  Object.assign(entorno() ?? {}, { Venta: venta, CentroSubasta: venta.CentroSubasta })
}

/** Says so when the sale may have no further open listing, of which other tablets may have closed some meanwhile. */
export async function mayOpenListin(known: number, countAgain: () => Promise<number | undefined>) {
  const max = useParamRef('MaximoNumeroListinesAbiertos').value ?? 0
  if (max <= 0 || known < max) return true
  const open = await countAgain()
  if (open === undefined) return false // A load that fails has been told.
  if (open >= max) BkNotification.Failure(t('alhondiga.auctions.info.maximumListins'))
  return open < max
}
