import type { ErpSteps } from '@/composables/useErpCall'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'

/** Null when the point has none; undefined when the ERP has not told. */
export async function readPaleEnCurso(
  { readAction }: Pick<ErpSteps, 'readAction'>,
  idPuntoPaletizado: number,
  options?: Parameters<ErpSteps['readAction']>[1],
) {
  const pales = await readAction(
    () => callObtenerUltimosPalesConfeccionadosYEnConfeccion(idPuntoPaletizado, 0),
    options,
  )
  return pales === undefined ? undefined : (pales?.PalesEnCurso?.[0] ?? null)
}
