import type { ConId, Entidad } from '../entidad'
import type { Trabajador } from '../sujetos'
import type { LineaProduccion } from '../traceability/linea'

export type ActividadProduccion = Entidad

/** A clocking. */
export interface MarcajeCerco {
  Id: number
  Trabajador: Trabajador
  LineaProduccion: LineaProduccion | null
  ActividadProduccion: ActividadProduccion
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
  Nombre: string
  ActividadProduccion: ActividadProduccion | null
}

/** A worker's request to leave the line for the washrooms. */
export interface PeticionSalidaAseos {
  Id: number
  Trabajador: Trabajador
  /** As the supervisor typed it. */
  NumeroAseo: number | string | null
}
