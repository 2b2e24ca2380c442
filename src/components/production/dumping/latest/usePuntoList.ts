import { computed, ref, shallowRef } from 'vue'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { useTraceabilityStore } from '@/js/stores/traceability'

const QUIET = { preloader: false, latest: 'rows' } as const

/** A list of the selected dump point, which loads when its host says so. A failure leaves the rows as they are. */
export function usePuntoList<Row>(
  read: (erp: ErpCall, idPunto: number, options: typeof QUIET) => Promise<Row[] | null | undefined>,
) {
  const erp = useErpCall()
  const store = useTraceabilityStore()
  const rows = shallowRef<Row[] | null>(null)
  const openLoads = ref(0)
  const wasAsked = ref(false)

  /** Gives the new rows, if any came. */
  async function ActualizarDatos() {
    const punto = store.puntoDeVolcadoSeleccionado
    if (!punto) return
    wasAsked.value = true
    openLoads.value++
    const loaded = await read(erp, punto.Id, QUIET)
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
