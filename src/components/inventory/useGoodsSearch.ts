import { ref } from 'vue'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { notifyReadingError } from '@/js/utils/notifyReadingError'
import { findArticuloOfCode, findUnidades } from './inventoryKinds'
import type { InventoryCountFilter } from './recuento'

/** The search bar of the count, which a barcode of an article or of a logistic unit fills in. */
export function useGoodsSearch(filter: InventoryCountFilter) {
  const erp = useErpCall()
  /** What the bar starts with. Null: it is hidden. */
  const searchText = ref<string | null>(null)

  async function textOf(code: string) {
    const [articulo] = await findArticuloOfCode(code, filter.location)
    return articulo?.Nombre ?? (await findUnidades(code, true))[0]?.NumeroSerie ?? null
  }

  const readCode = useReadingQueue().inTurn(async code => {
    searchText.value = null
    const text = await erp.read(() => textOf(code), { latest: 'code', tellFailure: toastConnectionFailed })
    if (text === null) notifyReadingError(t('warehouse.info.nothingHasThisCode', { code }))
    else if (text) searchText.value = text
  })

  return { searchText, readCode }
}
