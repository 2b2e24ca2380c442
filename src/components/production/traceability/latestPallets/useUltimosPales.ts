import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import { reactive, ref, shallowRef } from 'vue'
import { toastRefusal, useErpCall } from '@/composables/useErpCall'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'
import { useTraceabilityStore } from '@/js/stores/traceability'

export type EstadoLista = 'vacia' | 'cargando' | 'cargada' | 'fallida'
export type Lista = ReturnType<typeof useUltimosPales>['completa']

/** The two lists of a point's made pallets. Every reply also publishes its pallet in progress in the store. */
export function useUltimosPales() {
  const store = useTraceabilityStore()
  const { readAction, forget } = useErpCall()
  /** The point that the lists belong to. */
  const idPunto = ref<number>()

  function lista(registros: number, alFallar?: () => void) {
    const latest = `${registros} pales`
    const pales = shallowRef<PaleConfeccionado[]>([])
    const estado = ref<EstadoLista>('vacia')

    function vaciar() {
      forget(latest)
      pales.value = []
      estado.value = 'vacia'
    }

    function fallar() {
      pales.value = []
      estado.value = 'fallida'
      alFallar?.()
    }

    /** What is on show stays until the reply is there. */
    async function cargar({ background = false } = {}) {
      const id = idPunto.value
      if (id === undefined) return
      if (!background && estado.value !== 'cargada') estado.value = 'cargando'
      const ultimos = await readAction(
        () => callObtenerUltimosPalesConfeccionadosYEnConfeccion(id, registros),
        {
          preloader: false,
          background,
          latest,
          // With no point selected the list goes on showing the last one.
          stillWanted: () => (store.puntoDePaletizadoSeleccionado?.Id ?? id) === id,
          onRefused: respuesta => background || (fallar(), toastRefusal(respuesta)),
          tellFailure: fallar, // The list itself says so.
        },
      )
      if (ultimos === undefined) return
      store.paleEnCurso = ultimos?.PalesEnCurso?.[0] ?? null
      pales.value = ultimos?.PalesFinalizados ?? []
      estado.value = 'cargada'
    }

    return reactive({ pales, estado, vaciar, cargar })
  }

  // After a finish, a pallet in progress that could not be checked would be the wrong one.
  const resumen = lista(10, () => (store.paleEnCurso = null))
  const completa = lista(30)

  function RestablecerValores() {
    resumen.vaciar()
    completa.vaciar()
    store.paleEnCurso = null
  }

  /** False when the store has no point. */
  function tomarPunto() {
    const id = store.puntoDePaletizadoSeleccionado?.Id
    if (id === undefined) return false
    if (id !== idPunto.value) RestablecerValores()
    idPunto.value = id
    return true
  }

  return { idPunto, resumen, completa, tomarPunto, RestablecerValores }
}
