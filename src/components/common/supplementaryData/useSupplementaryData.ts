/*
 * Loads the supplementary data of one entity from the ERP and holds the list, with its loading and
 * failure flags, in refs. Each `load` and each `clear` takes a new turn number, and a reply that
 * belongs to an older turn changes nothing. The refs therefore follow the latest request, whatever
 * the order in which replies arrive.
 */
import type { DatoComplementario, ValorComplementario } from '@tillora/common/traceability/datosEntidad'
import { ref, shallowRef } from 'vue'
import { alertConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { callObtenerDatosComplementariosEntidadSeleccionada } from '@/js/services/traceability/datosEntidad'

export interface WrappedValue {
  Valor: ValorComplementario
}

/** As the editable form holds and reports it: each value in a record, which the search field needs. */
export interface WrappedDato extends Omit<DatoComplementario, 'Valor' | 'ListaValoresParaSeleccion'> {
  Valor: WrappedValue
  ListaValoresParaSeleccion: WrappedValue[]
}

export function useSupplementaryData(onNoReply?: () => unknown) {
  const erp = useErpCall()
  const datos = shallowRef<DatoComplementario[]>([])
  const isLoading = ref(false)
  const hasFailed = ref(false)
  let turn = 0

  function tellFailure(error: unknown) {
    alertConnectionFailed(error)
    onNoReply?.()
  }

  async function load(id: number, tipo: string, withLists?: boolean) {
    const myTurn = ++turn
    const stillWanted = () => myTurn === turn
    isLoading.value = true
    hasFailed.value = false
    const loaded = await erp.readAction(
      () => callObtenerDatosComplementariosEntidadSeleccionada(id, tipo, withLists),
      { preloader: false, stillWanted, tellFailure },
    )
    if (!stillWanted()) return
    isLoading.value = false
    // Only undefined counts as a failure, and the list loaded before then stays in `datos`; null
    // counts as an empty list.
    if (loaded === undefined) hasFailed.value = true
    else datos.value = loaded ?? []
  }

  function clear() {
    // Outdates a load under way. That load then returns before it resets `isLoading`, so the flag
    // has to be lowered here.
    turn++
    datos.value = []
    isLoading.value = hasFailed.value = false
  }

  return { datos, isLoading, hasFailed, load, clear }
}
