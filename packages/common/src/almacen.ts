import type { ConId } from './entidad'
import type { Articulo } from './traceability/articulo'
import type { Lote } from './traceability/partida'

/** The logistic unit of a count. Loose goods have one without `Id`, which only carries their location. */
export interface UnidadDeRecuento {
  Id?: number
  NumeroSerie?: string
  Codigo?: string
  Nombre?: string
  Ubicacion?: ConId | null
}

/** A stock line at the date of a count. */
export interface ExistenciaParaRecuento {
  Id: number
  Articulo: Articulo
  Almacen: ConId | null
  Ubicacion?: ConId | null
  Lote: Lote | null
  UnidadContenedora: UnidadDeRecuento | null
  Partida: ConId | null
  NumeroSerie: string | null
  Cantidad: number
}

/** A stock count. */
export interface RecuentoExistencia extends ExistenciaParaRecuento {
  FechaRecuento: string
  CantidadExistencias: number
  CantidadRecontada: number
  /** Null while it is not counted. */
  Regularizado?: boolean | null
}
