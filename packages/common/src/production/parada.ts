import type { ConId } from '../entidad'

export interface LineaProduccionMotivoParada {
  Id: number
  Codigo: string
  Descripcion: string
}

/** A stop of a production line. */
export interface LineaProduccionPeriodoInactividad {
  Id: number
  LineaProduccion: ConId
  LineaProduccionMotivoParada: LineaProduccionMotivoParada | null
  FechaInicio: string
  /** While the stop has no end: missing, or a date of the year 1900 or 1. */
  FechaFin?: string | null
}

/** As it is saved: `Id` 0 for a new one, and for no reason. */
export type ParadaGuardada = Omit<LineaProduccionPeriodoInactividad, 'LineaProduccionMotivoParada'> & {
  LineaProduccionMotivoParada: ConId
}
