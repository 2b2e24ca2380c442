import type { OperacionesDeEntidad } from '@tillora/common/personalizacion'
import { computed, shallowRef } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import {
  ExistePersonalizacion,
  ObtenerOperacionesPersonalizadasEntidadMultiple,
} from '@/js/services/soportePersonalizacion'

/** Every list asks with this kind, whatever its entities are. */
const TIPO_ENTIDAD = 1

/** For a list whose cards each show `PCOperacionesPersonalizadas`: one request gives the `datos` of them all. */
export function useOperacionesAgrupadas(formulario: string, componente: string) {
  const { read } = useErpCall()
  const personalizado = computed(() => ExistePersonalizacion(formulario, componente))
  const datos = shallowRef<OperacionesDeEntidad[] | null>(null)

  async function cargar(ids: number[]) {
    if (!personalizado.value) return
    const entidades = [...new Set(ids)].map(Id => ({ Id }))
    const grupos = await read(
      () => ObtenerOperacionesPersonalizadasEntidadMultiple(entidades, TIPO_ENTIDAD, formulario, componente),
      { background: true, latest: 'operaciones' },
    )
    if (grupos !== undefined) datos.value = grupos
  }

  return { personalizado, datos, cargar }
}
