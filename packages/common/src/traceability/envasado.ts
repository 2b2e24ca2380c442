/*
 * Shapes for how a product is packed, either as used at a palletizing point or as a packaging
 * record that may be tied to a customer.
 */
import type { Articulo, Marca } from './articulo'
import type { PuntoPaletizado } from './linea'
import type { ClienteDePedido } from './pedido'
import type { Entidad } from '../entidad'

export interface TipoEnvasadoElementoProduccion {
  Id: number
  /** The product. */
  Articulo: Articulo
  Envase: Articulo
  Pale: Articulo
  Marca: Marca | null
  EnvasesPorPale: number
}

export interface PlantillaTipoEnvasado {
  Id: number
  PuntoPaletizado: PuntoPaletizado
  TipoEnvasado: TipoEnvasadoElementoProduccion
}

/**
 * `Palet` and `EnvasesPorPalet` here are `Pale` and `EnvasesPorPale` in
 * `TipoEnvasadoElementoProduccion`, so neither type can stand in for the other.
 */
export interface Confeccion extends Entidad {
  Producto: Articulo
  Envase: Articulo
  Marca: Marca | null
  Palet: Articulo
  EnvasesPorPalet: number
  Generica: boolean
  Cliente: ClienteDePedido | null
}
