/*
 * Asks for a point's pallets and gives the first one in progress, or null when the reply has no
 * Valor.
 */
import { cargaDe } from '@tillora/common/respuesta'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'

/** Null when the point has none. */
export async function fetchPaleEnCurso(idPuntoPaletizado: number) {
  const reply = await callObtenerUltimosPalesConfeccionadosYEnConfeccion(idPuntoPaletizado, 0)
  return (reply.Valor && cargaDe(reply)?.PalesEnCurso?.[0]) || null
}
