import type { ErpCall, ReadOptions } from '@/composables/useErpCall'
import { useLoadedList } from '@/composables/useLoadedList'
import { useTraceabilityStore } from '@/js/stores/traceability'

/** A list of the selected dump point, which loads when its host says so. */
export function usePuntoList<Row>(
  load: (
    erp: Pick<ErpCall, 'read' | 'readAction'>,
    idPunto: number,
    options: ReadOptions,
  ) => Promise<Row[] | null | undefined> | null,
) {
  const store = useTraceabilityStore()
  const { rows, reload } = useLoadedList<Row>((erp, options) => {
    const punto = store.puntoDeVolcadoSeleccionado
    return punto && load(erp, punto.Id, options)
  })
  return { rows, ActualizarDatos: reload }
}
