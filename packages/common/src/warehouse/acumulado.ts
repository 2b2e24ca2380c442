import type { ConId } from '../entidad'
import type { Articulo } from '../traceability/articulo'
import type { Lote, Partida } from '../traceability/partida'
import type { Ubicacion } from '../traceability/ubicacion'

/** A stock line: how much of an article, batch and lot lies in which location and logistic unit. */
export interface AcumuladoExistencias {
  Id: number
  Articulo: Articulo
  Partida: Partida | null
  Lote: Lote | null
  /** Null for stock that lies loose. */
  UnidadContenedora: { Id: number; NumeroSerie: string } | null
  /** The line's own; empty when it has none. */
  NumeroSerie: string | null
  Ubicacion: Ubicacion | null
  Almacen: { Id: number; Nombre: string; AlmacenMovil: boolean } | null
  Cantidad: number
  UbicacionDefectoArticulo: Ubicacion | null
}

/** A stock line inside a put-away or picking list, where it need not have an id. */
export type ExistenciaDeLista = Omit<AcumuladoExistencias, 'Id'> & Partial<ConId>

/** A stock line on the stock-movement page. These fields travel to the ERP with a move. */
export interface ExistenciaAMover extends AcumuladoExistencias {
  checked: boolean
  /** The quantity chosen. */
  Seleccion: number
  /** The same, once it is sent. */
  CantidadFinal: number
  CantidadTotal: number
  /** The quantity is that of several places together. Not sent. */
  isShared?: boolean
  /** The key of this choice: another quantity keeps it, choosing anew gives another. Not sent. */
  entry?: string
}
