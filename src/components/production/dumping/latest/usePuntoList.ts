import { computed, ref, shallowRef } from 'vue'
import { useErpCall, type ErpCall, type ReadOptions } from '@/composables/useErpCall'
import { useTraceabilityStore } from '@/js/stores/traceability'

/**
 * A list of the selected dump point, which loads when its host says so. Rows that cannot be read again go: they may
 * lack what has just been dumped.
 */
export function usePuntoList<Row>(
  read: (erp: ErpCall, idPunto: number, options: ReadOptions) => Promise<Row[] | null | undefined>,
) {
  const erp = useErpCall()
  const store = useTraceabilityStore()
  const rows = shallowRef<Row[] | null>(null)
  const options: ReadOptions = {
    preloader: false,
    latest: 'rows',
    tellFailure: () => (rows.value = null),
  }
  const openLoads = ref(0)
  const wasAsked = ref(false)

  /** Gives the new rows, if any came. */
  async function ActualizarDatos() {
    const punto = store.puntoDeVolcadoSeleccionado
    if (!punto) return
    wasAsked.value = true
    openLoads.value++
    const loaded = await read(erp, punto.Id, options)
    openLoads.value--
    if (loaded !== undefined) return (rows.value = loaded ?? [])
  }

  const state = computed<ListState>(() => {
    if (rows.value?.length) return 'rows'
    if (openLoads.value) return 'loading'
    return wasAsked.value && !rows.value ? 'failed' : 'empty'
  })

  return { rows, state, ActualizarDatos }
}

export type ListState = 'rows' | 'loading' | 'failed' | 'empty'
