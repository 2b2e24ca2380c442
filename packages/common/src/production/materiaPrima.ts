import type { Articulo } from '../traceability/articulo'
import type { LineaProduccion } from '../traceability/linea'
import type { Partida } from '../traceability/partida'

export interface PartidaEntrada {
  Partida: Partida
  Cantidad: number
}

/** Raw material used on a line. */
export interface LineaProduccionArticuloUtilizado {
  Id: number
  LineaProduccion: LineaProduccion
  Partida: Partida | null
  Articulo: Articulo | null
  /** Kilos. */
  Cantidad: number
  FechaInicioProduccion: string
  /** `FECHA_VACIA` while it is open. */
  FechaFinProduccion: string
}

/** To be created: without an end it is open. */
export type NuevoArticuloUtilizado = Omit<LineaProduccionArticuloUtilizado, 'Id' | 'FechaFinProduccion'> & {
  Id?: 0
  FechaFinProduccion: string | null
}
