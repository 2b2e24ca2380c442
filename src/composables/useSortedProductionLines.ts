/*
 * Gives the store's production lines with their palletizing points sorted by the field that the
 * setting names. The result is computed, so it follows both the setting and the store.
 */
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import { useSettingRef } from '@tillora/settings'
import { computed } from 'vue'
import { useTraceabilityStore } from '@/js/stores/traceability'

/**
 * Numeric, so that P2 comes before P10; case and accents make no difference.
 */
const natural = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' })

const byField = (field: 'Id' | 'Codigo' | 'Nombre') => (a: PuntoPaletizado, b: PuntoPaletizado) => {
  if (field === 'Id') return a.Id - b.Id
  const isText = field === 'Codigo' || field === 'Nombre' // An old installation may have left anything.
  // For an unknown field each pair gives 0, and the stable sort keeps the stored order.
  return isText && a[field] && b[field] ? natural.compare(a[field], b[field]) : 0
}

/** The user's lines, with their palletizing points in the order chosen in the settings. */
export function useSortedProductionLines() {
  const store = useTraceabilityStore()
  const setting = useSettingRef('PuntosPaletizado.CampoOrdenacionPuntosPaletizado')

  const sortedProductionLines = computed(() => {
    const field = setting.value
    if (!field) return store.getLineasProduccion
    // Copies the line and its points, because `sort` works in place and would reorder the store.
    return store.getLineasProduccion.map(linea => ({
      ...linea,
      PuntosDePaletizado: [...(linea.PuntosDePaletizado ?? [])].sort(byField(field)),
    }))
  })

  return { sortedProductionLines }
}
