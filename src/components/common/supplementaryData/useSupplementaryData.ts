import type { DatoComplementario, ValorComplementario } from '@tillora/common/traceability/datosEntidad'
import { ref, shallowRef } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { callObtenerDatosComplementariosEntidadSeleccionada } from '@/js/services/traceability/datosEntidad'

export interface ValorEnvuelto {
  Valor: ValorComplementario
}

/** As the editable form holds and reports it: each value in a record, which the search field needs. */
export interface DatoEnvuelto extends Omit<DatoComplementario, 'Valor' | 'ListaValoresParaSeleccion'> {
  Valor: ValorEnvuelto
  ListaValoresParaSeleccion: ValorEnvuelto[]
}

export function useSupplementaryData() {
  const erp = useErpCall()
  const datos = shallowRef<DatoComplementario[]>([])
  const cargando = ref(false)
  let turno = 0

  async function cargar(id: number, tipo: string, conListas?: boolean) {
    const miTurno = ++turno
    const stillWanted = () => miTurno === turno
    cargando.value = true
    const leidos = await erp.readAction(
      () => callObtenerDatosComplementariosEntidadSeleccionada(id, tipo, conListas),
      { preloader: false, stillWanted },
    )
    if (leidos !== undefined) datos.value = leidos ?? []
    if (stillWanted()) cargando.value = false
  }

  function vaciar() {
    turno++
    datos.value = []
    cargando.value = false
  }

  return { datos, cargando, cargar, vaciar }
}
