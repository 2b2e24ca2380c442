import type { ConId } from '@tillora/common/entidad'
import type { Trabajador } from '@tillora/common/sujetos'
import { asignacionOn, type Beginning, type Situacion } from './situacion'

export const rowsOf = (rows: Situacion[], { Id }: ConId) =>
  rows.filter(({ Trabajador }) => Trabajador.Id === Id)

/** What the worker is on at the clocking's time. */
export const asignacionesOf = (rows: Situacion[], worker: ConId) =>
  rowsOf(rows, worker).flatMap(row => row.atThatTime ?? [row])

/** Sorts the workers of a clocking by what they are on `now`. */
export function whoNeedsIt(now: Situacion[], workers: Trabajador[], begun: Beginning) {
  const isOnIt = (worker: Trabajador) => !!asignacionOn(asignacionesOf(now, worker), begun)

  // Somebody has always just clocked out at a terminal. The others do not wait for that, unless all have gone.
  const found = workers.filter(worker => rowsOf(now, worker).length)
  const here = found.length ? found : workers
  return {
    needed: here.filter(worker => !isOnIt(worker)),
    /** One more clocking would end it for them. */
    onIt: here.filter(isOnIt),
  }
}
