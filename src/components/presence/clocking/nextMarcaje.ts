import type { ConId } from '@tillora/common/entidad'
import type { Asignacion, MarcajeCerco } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import dayjs from 'dayjs'
import { precisionOf } from './marcaje'
import { callMarcajesAround } from './marcajesAround'
import { asignacionOn, callAsignacionesAt, isOn } from './situacion'

// An end is a clocking on the activity that the worker is on. So an earlier one that is entered or taken out may turn
// the next one round: what began an activity ends it, and the hours since are gone.

export const nextOf = (marcajes: MarcajeCerco[], instant: Date) =>
  marcajes
    .filter(({ FechaHora }) => dayjs(FechaHora).isAfter(instant))
    .toSorted((a, b) => dayjs(a.FechaHora).diff(b.FechaHora))[0]

/** With the line that it begins on: the ERP may tell that only of what the worker is on after it. */
async function callNextMarcaje(worker: Trabajador, instant: Date) {
  const next = nextOf(await callMarcajesAround(worker.Id, instant), instant)
  if (!next || next.LineaProduccion) return next
  const after = await callAsignacionesAt(worker, dayjs(next.FechaHora).endOf(precisionOf(next)).toDate())
  const begun = asignacionOn(after, { actividad: next.ActividadProduccion })
  return { ...next, LineaProduccion: begun?.LineaProduccion ?? null }
}

/** The workers whose next clocking is on this activity too, each with that one. At the present time there is none. */
export async function callFollowed(
  workers: Trabajador[],
  { actividad, linea, instant }: { actividad?: ConId; linea?: ConId | null; instant: Date },
) {
  const followed = new Map<Trabajador, MarcajeCerco>()
  if (!actividad || !dayjs(instant).isBefore(new Date(), 'minute')) return followed
  const add = async (worker: Trabajador) => {
    const next = await callNextMarcaje(worker, instant)
    if (next && isOn(next, actividad, linea)) followed.set(worker, next)
  }
  await Promise.all(workers.map(add))
  return followed
}

/** What the next clocking would become, if the worker were on something else right before it. */
export function turnedInto(next: MarcajeCerco, now: Asignacion[], instead: Asignacion[]) {
  const isEnd = (before: Asignacion[]) =>
    before.some(asignacion => isOn(asignacion, next.ActividadProduccion, next.LineaProduccion))
  if (isEnd(now) === isEnd(instead)) return undefined
  return isEnd(instead) ? 'end' : 'beginning'
}

/** The next clocking and what it becomes, if taking this one out turns it round. */
export async function callTurnedWithout(trabajador: Trabajador, marcaje: MarcajeCerco) {
  const instant = dayjs(marcaje.FechaHora)
  const made = instant.endOf(precisionOf(marcaje)).toDate()
  const next = await callNextMarcaje(trabajador, made)
  if (!next) return null
  const [now, instead] = await Promise.all([
    callAsignacionesAt(trabajador, made),
    callAsignacionesAt(trabajador, instant.subtract(1, 'second').toDate()),
  ])
  const into = turnedInto(next, now, instead)
  return into ? { next, into } : null
}
