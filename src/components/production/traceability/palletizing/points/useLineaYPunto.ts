import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import { computed, shallowRef, watch } from 'vue'
import { useSortedProductionLines } from '@/composables/useSortedProductionLines'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { onPageShown, usePage } from '@/js/common/pageStack'
import { conPuntosEnUso } from '@/js/controllers/TraceabilityController'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

interface Listeners {
  /** A point was chosen, the same one again, or none. */
  alElegir: () => unknown
  /** The page is back in front, at the point where it was left. */
  alVolver: () => unknown
}

/** Where the palletizer works. The page has its own copy of the choice, since other pages write the store's too. */
export function useLineaYPunto({ alElegir, alVolver }: Listeners) {
  const store = useTraceabilityStore()
  const { isActive } = usePage()
  const { sortedProductionLines: lineas } = useSortedProductionLines()
  const linea = shallowRef<LineaProduccion | null>(null)
  const punto = shallowRef<PuntoPaletizado | null>(null)
  const puntos = computed(() => linea.value?.PuntosDePaletizado ?? [])

  function elegirPunto(elegido: PuntoPaletizado | null) {
    store.puntoDePaletizadoSeleccionado = punto.value = elegido
    alElegir()
  }

  function elegirLinea(elegida: LineaProduccion | null) {
    if (!elegida && !linea.value) return
    linea.value = elegida && conPuntosEnUso(elegida)
    if (linea.value) store.lineaDeProduccionSeleccionada = linea.value
    elegirPunto(puntos.value[0] ?? null)
    if (elegida && !punto.value)
      BkNotification.Toast(t('production.palletizing.info.lineHasNoPalletizingPoints'))
  }

  const recordada = computed(
    () => store.lineaDeProduccionSeleccionada ?? store.lineasDeProduccionDelUsuarioDefinidaEnERP,
  )

  /** The offered line of that id is preferred: its points are fresh and sorted. */
  const elegirRecordada = () =>
    elegirLinea(lineas.value.find(({ Id }) => Id === recordada.value?.Id) ?? recordada.value)

  onPageShown(() => {
    const sigueIgual =
      linea.value?.Id === recordada.value?.Id && punto.value?.Id === store.puntoDePaletizadoSeleccionado?.Id
    if (sigueIgual) alVolver()
    else elegirRecordada()
  })
  // Right after a sign-in the user's line may still be on its way.
  watch(recordada, (_, anterior) => !anterior && !linea.value && isActive.value && elegirRecordada())

  return { lineas, linea, puntos, punto, elegirLinea, elegirPunto }
}
