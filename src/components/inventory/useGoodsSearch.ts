import type { FamiliaArticulo } from '@tillora/common/traceability/articulo'
import { ref, type Ref } from 'vue'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { filtroOf } from '@/components/common/search/searchKind'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { notifyReadingError } from '@/js/utils/notifyReadingError'
import { findArticulos, findUnidades } from './inventoryKinds'
import type { InventoryCountFilter } from './recuento'

/** The search bar of the count, which a barcode of an article or of a logistic unit fills in. */
export function useGoodsSearch(filter: InventoryCountFilter, familia: Ref<FamiliaArticulo | null>) {
  const erp = useErpCall()
  /** What the bar starts with. Null: it is hidden. */
  const searchText = ref<string | null>(null)

  async function textOf(code: string) {
    const [articulo] = await findArticulos(filtroOf(code, true), familia.value, filter.location)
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
