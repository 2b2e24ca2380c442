import type { ConId, Entidad } from '../entidad'
import type { Trabajador } from '../sujetos'

export interface ActividadProduccion extends Entidad {
  /** 1: it is clocked twice, at its start and at its end. */
  ModoMarcaje?: number
}

/** What a worker is doing since their last clocking. */
export interface Asignacion {
  FechaInicio?: string | null
  LineaProduccion?: Entidad | null
  ActividadProduccion?: ActividadProduccion | null
}

/** A worker with the assignments in force at the moment that was asked for. */
export interface TrabajadorAFecha extends Trabajador {
  TrabajadorElementoProduccion: Asignacion[]
}

/** A clocking. */
export interface MarcajeCerco {
  Id: number
  Trabajador: Trabajador
  /** An empty record leaves the worker on their line. */
  LineaProduccion: Partial<Entidad> | null
  /** One that is read back may have none. */
  ActividadProduccion: ActividadProduccion | null
  FechaHora: string
}

export interface IncidenciaMarcaje {
  Id: number
  Trabajador: ConId
  Descripcion: string
}

export interface MarcajesPorActividad {
  ActividadProduccion: ActividadProduccion
  /** Minutes. */
  TotalTiempo: number
  Marcajes: MarcajeCerco[]
}

export interface TiempoTrabajadorEnActividad {
  Id: number
  Trabajador: Trabajador
  /** Minutes, as is the maximum. */
  TotalTiempo: number
  /** 0 when the activity has none. */
  TotalTiempoMaximoPermitido: number
}

/** A clocking device, with the activity that it records for. */
export interface DispositivoAcceso {
  Id: number
  Nombre: string | null
  ActividadProduccion: ActividadProduccion | null
  PermiteCambioActividad: boolean
  DispositivoEnIncidencia: boolean
}

/** A worker's request to leave the line for the washrooms. */
export interface PeticionSalidaAseos {
  Id: number
  Trabajador: Trabajador
  /** As the supervisor typed it. */
  NumeroAseo: number | string | null
}
