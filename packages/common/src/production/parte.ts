/*
 * Describes a production part with its lines and, under `ParteProduccionReal`, the workers'
 * interventions, each of which names its own line.
 */
import type { Sujeto, Trabajador } from '../sujetos'
import type { LineaProduccion } from '../traceability/linea'

/** A worker's intervention in a production part. */
export interface ParteProduccionRealTrabajador {
  Id: number
  Trabajador: Trabajador
  LineaProduccion: LineaProduccion
  EnCurso: boolean
}

export interface ParteProduccion {
  Id: number
  Serie: string
  Numero: number
  Codigo: string
  Descripcion: string
  Sujeto: Sujeto | null
  LineasProduccion: { LineaProduccion: LineaProduccion }[]
  /**
   * Null leaves no `Trabajadores` list either, so check it first.
   */
  ParteProduccionReal: { Trabajadores: ParteProduccionRealTrabajador[] } | null
}
