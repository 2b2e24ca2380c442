import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, ref, watch } from 'vue'
import { useSortedProductionLines } from '@/composables/useSortedProductionLines'
import { onPageShown, usePage } from '@/js/common/pageStack'
import { useTraceabilityStore } from '@/js/stores/traceability'

interface Options {
  /** The page opens, or a line was chosen: another, the same one again, or none. */
  onChosen: (linea: LineaProduccion | null) => unknown
  /** The page is back in front, and its line is still the remembered one. */
  onReturn?: () => unknown
  /** Makes the page's record of a chosen line. */
  prepare?: (linea: LineaProduccion) => LineaProduccion
  /** False: a line chosen here is not handed on to the other screens. */
  remembers?: boolean
}

/**
 * Production screens open on the line last chosen in any of them, else on the user's own.
 * Each page has its own copy of the choice, since a page in front of it may choose another.
 */
export function useRememberedLinea({
  onChosen,
  onReturn,
  prepare = linea => linea,
  remembers = true,
}: Options) {
  const store = useTraceabilityStore()
  const { isActive } = usePage()
  const { sortedProductionLines: lineas } = useSortedProductionLines()
  const linea = ref<LineaProduccion | null>(null)
  const remembered = computed(
    () => store.lineaDeProduccionSeleccionada ?? store.lineasDeProduccionDelUsuarioDefinidaEnERP,
  )

  /** None empties the page, and leaves the remembered line as it is. */
  function chooseLinea(chosen: LineaProduccion | null) {
    if (!chosen && !linea.value) return
    linea.value = chosen && prepare(chosen)
    if (linea.value && remembers) store.lineaDeProduccionSeleccionada = linea.value
    return onChosen(linea.value)
  }

  function chooseRemembered() {
    const offered = lineas.value.find(({ Id }) => Id === remembered.value?.Id)
    return chooseLinea(offered ?? remembered.value)
  }

  onPageShown(() =>
    linea.value && linea.value.Id === remembered.value?.Id ? onReturn?.() : chooseRemembered(),
  )
  // Right after a sign-in the user's line may still be on its way.
  watch(remembered, (_, before) => !before && !linea.value && isActive.value && chooseRemembered())

  return { lineas, linea, chooseLinea, chooseRemembered }
}
