import { cargaDe } from '@tillora/common/respuesta'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'

/** Null when the point has none. */
export async function fetchPaleEnCurso(idPuntoPaletizado: number) {
  const respuesta = await callObtenerUltimosPalesConfeccionadosYEnConfeccion(idPuntoPaletizado, 0)
  return (respuesta.Valor && cargaDe(respuesta)?.PalesEnCurso?.[0]) || null
}
