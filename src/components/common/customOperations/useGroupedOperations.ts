import type { OperacionesDeEntidad } from '@tillora/common/personalizacion'
import { computed, shallowRef } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import {
  ExistePersonalizacion,
  ObtenerOperacionesPersonalizadasEntidadMultiple,
} from '@/js/services/soportePersonalizacion'
import { afterNextPicture } from '@/js/utils/sleep'

/** Every list asks with this kind, whatever its entities are. */
const ENTITY_KIND = 1

/** For a list whose cards each show `PCOperacionesPersonalizadas`: one request gives the `datos` of them all. */
export function useGroupedOperations(formulario: string, componente: string) {
  const { read } = useErpCall()
  const isCustomized = computed(() => ExistePersonalizacion(formulario, componente))
  const datos = shallowRef<OperacionesDeEntidad[] | null>(null)

  async function load(ids: number[]) {
    if (!isCustomized.value) return
    await afterNextPicture() // The cards themselves come first.
    const entidades = [...new Set(ids)].map(Id => ({ Id }))
    const groups = await read(
      () => ObtenerOperacionesPersonalizadasEntidadMultiple(entidades, ENTITY_KIND, formulario, componente),
      { background: true, latest: 'operaciones' },
    )
    if (groups !== undefined) datos.value = groups
  }

  return { isCustomized, datos, load }
}
