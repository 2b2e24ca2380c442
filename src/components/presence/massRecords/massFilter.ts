/*
 * Narrows a list of workers to those who meet all the criteria set at once, and gathers from such
 * a list the lines, activities and groups that can be offered as criteria. Both work on the
 * workers handed in and keep no state, so the choices are only as complete as that list.
 */
import { containsTyped } from '@/components/common/search/searchRecords'
import { sameRecord, type ConId, type Entidad } from '@tillora/common/entidad'
import type { TrabajadorAFecha } from '@tillora/common/production/presencia'
import type { GrupoTrabajadores } from '@tillora/common/sujetos'
import { nameOf } from '../clocking/workerNames'
import { asignacionOf } from '../clocking/situacion'

export type LocalTrabajador = TrabajadorAFecha & { checked?: boolean }

export interface MassFilter {
  name: string
  /**
   * Null here, as in the next two, sets no condition.
   */
  linea: Entidad | null
  actividad: Entidad | null
  grupo: GrupoTrabajadores | null
}

/** Only a worker's first assignment and first group count. */
export const applyFilters = (workers: LocalTrabajador[], { name, linea, actividad, grupo }: MassFilter) =>
  workers.filter(
    worker =>
      (!linea || sameRecord(linea, asignacionOf(worker)?.LineaProduccion)) &&
      (!actividad || sameRecord(actividad, asignacionOf(worker)?.ActividadProduccion)) &&
      (!grupo || sameRecord(grupo, worker.GruposTrabajadores?.[0])) &&
      containsTyped(nameOf(worker), name),
  )

/**
 * Compares by Id alone and keeps the first row of each, in order: Ids 3, 5, 3 give 3, 5.
 */
const distinct = <Row extends ConId>(rows: Row[]) =>
  rows.filter((row, n) => rows.findIndex(other => other.Id === row.Id) === n)

export function filterChoicesOf(workers: LocalTrabajador[]) {
  const asignaciones = workers.flatMap(worker => worker.TrabajadorElementoProduccion)
  // An assignment without a line yields an empty array, which flatMap drops, so no null gets among
  // the choices.
  return {
    lineas: distinct(asignaciones.flatMap(({ LineaProduccion }) => LineaProduccion ?? [])),
    actividades: distinct(asignaciones.flatMap(({ ActividadProduccion }) => ActividadProduccion ?? [])),
    grupos: distinct(workers.flatMap(worker => worker.GruposTrabajadores ?? [])),
  }
}
