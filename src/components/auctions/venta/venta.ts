import type { EntornoDeTrabajo, Venta } from '@tillora/common/entorno'
import { useParamRef } from '@tillora/params'
import { watch } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { entorno } from '@/js/stores/entorno'

export const ventaName = () => `${t('common.sale')} ${entorno()?.Venta?.NumeroVenta ?? ''}`

export function ventaTitle() {
  const annotator = `${withColon(t('common.annotator').toUpperCase())} ${entorno()?.Vendedor?.Codigo ?? ''}`
  const numero = entorno()?.Venta?.NumeroVenta ?? t('alhondiga.auctions.labels.noSale')
  return `${annotator}  ${withColon(t('common.sale').toUpperCase())} ${numero}`
}

/** The sale that the auction works on. */
let taken: Pick<EntornoDeTrabajo, 'Venta' | 'CentroSubasta'> | undefined

const putTaken = () => void Object.assign(entorno() ?? {}, taken)

/** The ERP is not told: the choice lasts until the auction is opened anew. */
export function takeVenta(venta: Venta) {
  taken = { Venta: venta, CentroSubasta: venta.CentroSubasta ?? entorno()?.CentroSubasta ?? null }
  putTaken()
}

export const forgetVenta = () => void (taken = undefined)

/** While the page lives, an environment that is loaded for some other reason brings no other sale. */
export function keepVenta() {
  const store = useAppConfigStore()
  watch(() => store.userEnviroment, putTaken, { flush: 'sync' })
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
