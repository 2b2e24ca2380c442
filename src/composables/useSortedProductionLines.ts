import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import { useSettingRef } from '@tillora/settings'
import { computed } from 'vue'
import { useTraceabilityStore } from '@/js/stores/traceability'

const natural = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' })

const byField = (campo: 'Id' | 'Codigo' | 'Nombre') => (a: PuntoPaletizado, b: PuntoPaletizado) => {
  if (campo === 'Id') return a.Id - b.Id
  const isText = campo === 'Codigo' || campo === 'Nombre' // An old installation may have left anything.
  return isText && a[campo] && b[campo] ? natural.compare(a[campo], b[campo]) : 0
}

/** The user's lines, with their palletizing points in the order chosen in the settings. */
export function useSortedProductionLines() {
  const store = useTraceabilityStore()
  const setting = useSettingRef('PuntosPaletizado.CampoOrdenacionPuntosPaletizado')

  const sortedProductionLines = computed(() => {
    const campo = setting.value
    if (!campo) return store.getLineasProduccion
    return store.getLineasProduccion.map(linea => ({
      ...linea,
      PuntosDePaletizado: [...(linea.PuntosDePaletizado ?? [])].sort(byField(campo)),
    }))
  })

  return { sortedProductionLines }
}
