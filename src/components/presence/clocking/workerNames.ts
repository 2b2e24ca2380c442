/*
 * Turns workers into short texts for messages: all their names, or the first few with a count of
 * the rest, if wanted with the start of what they are on.
 */
import type { Asignacion } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import { startTextOf } from './situacion'

export const nameOf = ({ Sujeto }: Trabajador) => Sujeto.NombreSujeto ?? Sujeto.Nombre ?? ''

export const namesOf = <T extends Trabajador>(workers: T[], textOf: (worker: T) => string = nameOf) =>
  workers.map(textOf).join(', ')

const NAMES = 3

/**
 * Five workers give three names and " +2"; three give no suffix.
 */
export function briefNamesOf<T extends Trabajador>(workers: T[], textOf: (worker: T) => string = nameOf) {
  const more = workers.length - NAMES
  return namesOf(workers.slice(0, NAMES), textOf) + (more > 0 ? ` +${more}` : '')
}

/** With since when they are on it. Whoever has forgotten to end yesterday's comes first. */
export function briefNamesSince<T extends Trabajador>(
  workers: T[],
  asignacionOf: (worker: T) => Asignacion | undefined,
) {
  const startOf = (worker: T) => asignacionOf(worker)?.FechaInicio ?? ''
  // Sorted before the cut, so the oldest starts are among those named. A worker without a start
  // counts as '' and comes before them.
  const byStart = workers.toSorted((a, b) => startOf(a).localeCompare(startOf(b)))
  return briefNamesOf(byStart, worker => `${nameOf(worker)} (${startTextOf(asignacionOf(worker))})`)
}
