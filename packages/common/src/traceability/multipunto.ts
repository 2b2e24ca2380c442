import type { Articulo } from './articulo'
import type { TipoEnvasadoElementoProduccion } from './envasado'
import type { PuntoPaletizado } from './linea'
import type { UnidadContenedora } from './pale'
import type { PedidoPlanificadoParaPaletizado } from './pedido'
import type { Ubicacion } from './ubicacion'

// What multipoint palletizing keeps on the device, one entry of each kind a point.

/** One that was formed from a reopened pallet knows only its articles, and may lack the pallet type. */
export type EnvasadoDePunto = Pick<TipoEnvasadoElementoProduccion, 'Articulo' | 'Envase'> &
  Partial<Omit<TipoEnvasadoElementoProduccion, 'Pale'>> & { Pale?: Articulo | null }

export type PaleEnRetrabajo = Pick<UnidadContenedora, 'Id' | 'NumeroSerie'> & {
  /** What the ERP had on it when it was reopened. */
  Contenido?: { envases: number; kilos: number }
  /** What the point packed until then, and its order goes on with. */
  EnvasadoAnterior?: EnvasadoEnPunto
}

export interface EnvasadoEnPunto {
  PuntoPaletizado: PuntoPaletizado
  TipoEnvasadoElementoProduccion: EnvasadoDePunto
  PaleEnRetrabajo: PaleEnRetrabajo | null
  /** Kilos in one container. */
  CapacidadProductoPorEnvase: number
}

export interface PedidoEnPunto {
  PuntoPaletizado: PuntoPaletizado
  Pedido: PedidoDePunto
}

/** Its `CantidadPalet` goes down with each pallet made at the point, unless the ERP's figure changes. */
export interface PedidoDePunto extends PedidoPlanificadoParaPaletizado {
  /** The ERP's last figure, where that has not gone down as well. */
  PalesEnERP?: number
}

/** Where the point's pallets go, in place of the location that the ERP has for it. */
export interface UbicacionEnPunto {
  PuntoPaletizado: PuntoPaletizado
  /** Undefined for the point's default, whatever that is by then. */
  Ubicacion?: Ubicacion | null
}
