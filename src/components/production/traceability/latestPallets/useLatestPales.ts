import type { PaleConfeccionado, UltimosPales } from '@tillora/common/traceability/paletizado'
import { reactive, ref, shallowRef } from 'vue'
import { reasonOf, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'
import { useTraceabilityStore } from '@/js/stores/traceability'

export type ListState = 'empty' | 'loading' | 'loaded' | 'failed'
export type PalesListing = ReturnType<typeof useLatestPales>['full']

/** The two lists of a point's made pallets. Every reply also publishes its pallet in progress in the store. */
export function useLatestPales() {
  const store = useTraceabilityStore()
  const { readAction, forget } = useErpCall()
  /** The point that the lists belong to. */
  const idPunto = ref<number>()

  function list(registros: number, onFailed?: () => void) {
    const latest = `${registros} pales`
    const pales = shallowRef<PaleConfeccionado[]>([])
    const state = ref<ListState>('empty')

    function clear() {
      forget(latest)
      pales.value = []
      state.value = 'empty'
    }

    function fail() {
      pales.value = []
      state.value = 'failed'
      onFailed?.()
    }

    function show(loaded: UltimosPales | null) {
      store.paleEnCurso = loaded?.PalesEnCurso?.[0] ?? null
      pales.value = loaded?.PalesFinalizados ?? []
      state.value = 'loaded'
    }

    /** What is on show stays until the reply is there. */
    async function load({ background = false } = {}) {
      const id = idPunto.value
      if (id === undefined) return
      if (!background) state.value = 'loading'
      const loaded = await readAction(
        () => callObtenerUltimosPalesConfeccionadosYEnConfeccion(id, registros),
        {
          preloader: false,
          background,
          latest,
          // With no point selected the list goes on showing the last one.
          stillWanted: () => (store.puntoDePaletizadoSeleccionado?.Id ?? id) === id,
          // Mostly there are none yet, and the reason says so.
          onRefused(refusal) {
            if (background) return
            show(null)
            BkNotification.Toast(reasonOf(refusal))
          },
          tellFailure: fail, // The list itself says so.
        },
      )
      if (loaded !== undefined) show(loaded)
    }

    return reactive({ pales, state, clear, load })
  }

  // After a finish, a pallet in progress that could not be checked would be the wrong one.
  const summary = list(10, () => (store.paleEnCurso = null))
  const full = list(30)

  function RestablecerValores() {
    summary.clear()
    full.clear()
    store.paleEnCurso = null
  }

  /** False when the store has no point. */
  function takePunto() {
    const id = store.puntoDePaletizadoSeleccionado?.Id
    if (id === undefined) return false
    if (id !== idPunto.value) RestablecerValores()
    idPunto.value = id
    return true
  }

  return { idPunto, summary, full, takePunto, RestablecerValores }
}
