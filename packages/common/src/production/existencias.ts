/*
 * Describes the stock of an article family as one total in kilos plus rows per article, whose
 * sales units may differ from kilos and from each other.
 */
import type { Articulo } from '../traceability/articulo'

export interface CantidadPorArticulo {
  Id: number
  Articulo?: Articulo | null
  Ubicacion?: { Id: number; Nombre: string } | null
  /** In the article's sales unit. */
  Cantidad?: number | null
}

export interface CantidadPorFamiliaArticulo {
  /** Kilos. */
  Cantidad: number
}

export interface CantidadesPorFamiliaArticulo {
  CantidadPorFamiliaArticulo?: CantidadPorFamiliaArticulo | null
  CantidadesPorArticulo?: CantidadPorArticulo[] | null
}
