import type { Casa } from './seeds'
import { rechazar } from '../route'
import { lineaDe, paleDe, quitar, registroEn, siguienteId, sumar } from './buscar'
import { reservasDeLinea } from './reservas'
import type { LineaPedido, Planificacion } from './tipos'

export const planificacionesDe = ({ planificaciones }: Casa, idPunto: number) =>
  planificaciones.filter(fila => fila.idPunto === idPunto).sort((a, b) => a.Orden - b.Orden)

/** A production order has one output part, and one real part of the same id, on each line that works on it. */
export const idParteDe = ({ idOrdenProduccion }: LineaPedido, idLinea: number) =>
  idOrdenProduccion * 1000 + idLinea

export const partesDelId = (idParte: number) => ({
  idOrden: Math.floor(idParte / 1000),
  idLinea: idParte % 1000,
})

export const planificacionesDeLinea = (casa: Casa, idLinea: number) =>
  (lineaDe(casa, idLinea).PuntosDePaletizado ?? []).flatMap(({ Id }) => planificacionesDe(casa, Id))

export const planificacionEn = (casa: Casa, idPunto: number, idLineaPedido: number) =>
  planificacionesDe(casa, idPunto).find(fila => fila.idLineaPedido === idLineaPedido)

export function planificacionDe(casa: Casa, id: number, idPunto: number, idLineaPedido: number) {
  const planificacion = planificacionEn(casa, idPunto, idLineaPedido)
  return planificacion?.Id === id
    ? planificacion
    : rechazar('El pedido ya no está planificado en el punto de paletizado.')
}

/** A reopened pallet has been counted already, so it does not put its order in progress. */
export function registroDePlanificacion(casa: Casa, { idPunto, idLineaPedido }: Planificacion) {
  const registro = registroEn(casa, idPunto)
  if (registro && !registro.reabierto && paleDe(casa, registro.idPale).idLineaPedido === idLineaPedido)
    return registro
}

export const palesHechos = ({ pales }: Casa, idLineaPedido: number) =>
  pales.filter(pale => pale.idLineaPedido === idLineaPedido && (pale.expedido ?? pale.Existencias).length)

/** Negative when more are planned than the customer still waits for. */
export const palesSinPlanificar = (casa: Casa, { Id, pales }: LineaPedido) =>
  pales -
  palesHechos(casa, Id).length -
  sumar(casa.planificaciones, fila => (fila.idLineaPedido === Id ? fila.CantidadPalet : 0))

/** An order line's pallets that are neither at a point nor waiting for one on a line. */
export const palesSinAsignar = (casa: Casa, linea: LineaPedido) =>
  palesSinPlanificar(casa, linea) -
  sumar(casa.asignaciones, fila => (fila.idLineaPedido === linea.Id ? fila.pales : 0))

export function planificar(casa: Casa, idPunto: number, idLineaPedido: number, pales: number) {
  let planificacion = planificacionEn(casa, idPunto, idLineaPedido)
  if (!planificacion) {
    const Orden = (planificacionesDe(casa, idPunto).at(-1)?.Orden ?? 0) + 1
    planificacion = { Id: siguienteId(casa), idPunto, idLineaPedido, Orden, CantidadPalet: 0 }
    casa.planificaciones.push(planificacion)
  }
  planificacion.CantidadPalet += pales
  return planificacion
}

/** Adds pallets to those that wait for a point on a line, or takes some away. */
export function asignar(casa: Casa, idLineaPedido: number, idLinea: number, pales: number) {
  const antes = casa.asignaciones.find(
    fila => fila.idLineaPedido === idLineaPedido && fila.idLinea === idLinea,
  )
  const quedan = (antes?.pales ?? 0) + pales
  if (antes) quitar(casa.asignaciones, antes)
  if (quedan > 0) casa.asignaciones.push({ idLineaPedido, idLinea, pales: quedan })
}

/** In multipoint work a pallet may be made at another point than the one where it was planned. */
export function descontarPale(casa: Casa, idPunto: number, idLineaPedido: number) {
  const planificacion =
    planificacionEn(casa, idPunto, idLineaPedido) ??
    casa.planificaciones.find(fila => fila.idLineaPedido === idLineaPedido)
  if (planificacion && --planificacion.CantidadPalet <= 0) quitar(casa.planificaciones, planificacion)
}

export function comprobarReservas(casa: Casa, { Id }: LineaPedido) {
  const palesReservados = new Set(reservasDeLinea(casa, Id).map(({ idPale }) => idPale)).size
  if (palesReservados)
    rechazar(
      `La línea de pedido ya tiene palés reservados en almacén (${palesReservados}). ¿Desea confeccionar otro?`,
      '301',
    )
}
