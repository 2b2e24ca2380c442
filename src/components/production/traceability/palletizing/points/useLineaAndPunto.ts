/*
 * Holds the line and point chosen on a page and mirrors the point into the traceability store. The
 * raw choice is kept apart from its pallet destination, which is merged in from the store's
 * collection, so a changed destination shows without choosing again. Choosing a line leads on to
 * its first point, and choosing a point ends in `onPunto`.
 */
import { sameRecord } from '@tillora/common/entidad'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { computed, shallowRef } from 'vue'
import { useRememberedLinea } from '@/components/common/productionLine/useRememberedLinea'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { withPuntosInUse } from '@/js/controllers/TraceabilityController'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { isAt, puntoWithUbicacion } from './puntoUbicacion'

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
      // With no point on either side both ids are undefined, which counts as unchanged.
      if (punto.value?.Id === store.puntoDePaletizadoSeleccionado?.Id) onBack()
      else chooseRemembered()
    },
  })
  const chosenPunto = shallowRef<PuntoPaletizado | null>(null)

  const withUbicacion = (punto: PuntoPaletizado) =>
    puntoWithUbicacion(punto, store.coleccionUbicacionesEnPuntosDePaletizado)
  const puntos = computed(() => linea.value?.PuntosDePaletizado?.map(withUbicacion) ?? [])
  const punto = computed(() => chosenPunto.value && withUbicacion(chosenPunto.value))

  function choosePunto(chosen: PuntoPaletizado | null) {
    chosenPunto.value = chosen
    // `punto` derives from `chosenPunto`, so this must follow the assignment above; `onPunto` then
    // finds both up to date.
    store.puntoDePaletizadoSeleccionado = punto.value
    onPunto()
  }

  /** Undefined for the default. */
  function changeUbicacion(PuntoPaletizado: PuntoPaletizado, chosen: Ubicacion | null | undefined) {
    const isDefault = sameRecord(chosen, PuntoPaletizado.UbicacionDefectoPalesProducidos)
    // Undefined lets `puntoWithUbicacion` fill in the default, whereas null passes through and
    // overrides it.
    const Ubicacion = isDefault ? undefined : chosen
    const others = store.coleccionUbicacionesEnPuntosDePaletizado?.filter(
      entry => !isAt(PuntoPaletizado)(entry),
    )
    store.coleccionUbicacionesEnPuntosDePaletizado = [...(others ?? []), { PuntoPaletizado, Ubicacion }]
    // The store holds a copy merged earlier, which would otherwise keep the old destination.
    store.puntoDePaletizadoSeleccionado = punto.value
  }

  return { lineas, linea, puntos, punto, chooseLinea, choosePunto, changeUbicacion }
}
