import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { computed, shallowRef } from 'vue'
import { useRememberedLinea } from '@/components/common/productionLine/useRememberedLinea'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { withPuntosInUse } from '@/js/controllers/TraceabilityController'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

interface Listeners {
  /** A point was chosen, the same one again, or none. */
  onPunto: () => unknown
  /** The page is back in front, at the point where it was left. */
  onBack: () => unknown
}

/** Where the palletizer works. The page has its own copy of the choice, since other pages write the store's too. */
export function useLineaAndPunto({ onPunto, onBack }: Listeners) {
  const store = useTraceabilityStore()
  const { lineas, linea, chooseLinea, chooseRemembered } = useRememberedLinea({
    prepare: withPuntosInUse,
    onChosen(chosen) {
      choosePunto(chosen?.PuntosDePaletizado?.[0] ?? null)
      if (chosen && !punto.value)
        BkNotification.Failure(t('production.palletizing.info.lineHasNoPalletizingPoints'))
    },
    onReturn() {
      if (punto.value?.Id === store.puntoDePaletizadoSeleccionado?.Id) onBack()
      else chooseRemembered()
    },
  })
  const punto = shallowRef<PuntoPaletizado | null>(null)
  const puntos = computed(() => linea.value?.PuntosDePaletizado ?? [])

  function choosePunto(chosen: PuntoPaletizado | null) {
    store.puntoDePaletizadoSeleccionado = punto.value = chosen
    onPunto()
  }

  /** It lives only on the device, and goes to the ERP with each finish. */
  function changeUbicacion(ubicacion: Ubicacion | null) {
    if (punto.value) punto.value.UbicacionPalesProducidos = ubicacion
  }

  return { lineas, linea, puntos, punto, chooseLinea, choosePunto, changeUbicacion }
}
