import type { ArticuloElaborado, TrabajadorDeCaja } from '../traceability/caja'

/** A box as a line's lists have it, where `NumeroSerie` is its pallet. */
export interface CajaDeLinea extends Omit<ArticuloElaborado, 'NumeroSerie'> {
  NumeroSerie?: { Id: number; NumeroSerie: string; CantidadEnvasesPrevista: number } | null
}

/** The boxes of one product or one pallet that a worker, or several together, have filled. */
export interface FilaTrabajador {
  /** Product, container and workers: what a tick selects. */
  key: string
  Trabajadores: TrabajadorDeCaja[]
  Cantidad?: number
  checked?: boolean
}

/** The boxes of one container that wait for a pallet. */
export interface GrupoEnvase {
  EnvaseId?: number
  NombreAgrupacion?: string
  Productos: { NombreLista?: string; items: FilaTrabajador[] }[]
}

export interface GrupoPale {
  Id: number
  NombreAgrupacion: string
  NombreEnvase?: string
  NombreProducto?: string
  CantidadMaxima: number
  items: FilaTrabajador[]
}
