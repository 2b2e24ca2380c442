import type { ConId } from './entidad'

/** A picking list by locations. */
export type ListaDeUbicacionesParaRecoleccion = ConId

/** A quantity taken from one stock line for one line of a picking list. */
export interface ElementoRecoleccionPicking {
  MercanciaListaDeUbicacionesParaRecoleccion: ConId
  Existencia: ConId
  Cantidad: number
  UbicacionDestino: ConId
}

/** A stock count. */
export interface RecuentoExistencia {
  Id: number
  CantidadRecontada: number
  FechaRecuento: string
  UnidadContenedora: { Ubicacion: ConId | null } | null
  Regularizado: boolean
}
