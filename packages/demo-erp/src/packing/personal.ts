/*
 * Replays the clockings up to a moment to find who is at work, then lists those on one line with
 * their worker, activity and shift.
 */
import type { TrabajadorElementoProduccion } from '@tillora/common/sujetos'
import { lineaDe, porId } from './buscar'
import { ahora } from './fechas'
import type { Casa } from './seeds'
import type { Marcaje } from './tipos'

/**
 * False without an earlier clocking, so a worker's first one starts work.
 */
export const termina = (marcaje: Marcaje, anterior?: Marcaje) =>
  anterior?.idActividad === marcaje.idActividad && anterior.idLinea === marcaje.idLinea

/** Each worker's clocking that is in force at the moment. A second one on the same activity and line ends the first. */
export function marcajesEnVigor({ marcajes }: Casa, momento = ahora()) {
  const enVigor = new Map<number, Marcaje>()
  // `filter` makes a new array, so the sort below leaves `casa.marcajes` in its own order.
  const hechos = marcajes.filter(({ FechaHora }) => FechaHora <= momento)
  for (const marcaje of hechos.sort((a, b) => a.FechaHora.localeCompare(b.FechaHora))) {
    // On one line, activity 1 at 08:00, activity 2 at 09:00 and activity 2 again at 10:00 leave
    // the worker out: the second replaces the first, the third ends it.
    if (termina(marcaje, enVigor.get(marcaje.idTrabajador))) enVigor.delete(marcaje.idTrabajador)
    else enVigor.set(marcaje.idTrabajador, marcaje)
  }
  return [...enVigor.values()]
}

export function trabajadoresEnLinea(casa: Casa, idLinea: number, momento?: string) {
  const { Id } = lineaDe(casa, idLinea)
  return marcajesEnVigor(casa, momento)
    .filter(marcaje => marcaje.idLinea === Id)
    .map((marcaje): TrabajadorElementoProduccion => ({
      Id: marcaje.Id,
      Trabajador: porId(casa.trabajadores, marcaje.idTrabajador)!,
      ActividadProduccion: porId(casa.actividades, marcaje.idActividad)!,
      FechaInicio: marcaje.FechaHora,
      TurnoHorario: porId(casa.trabajadores, marcaje.idTrabajador)?.turno ?? null,
      FueraDeLinea: marcaje.fueraDeLinea ?? false,
    }))
}
