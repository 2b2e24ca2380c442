import type { Articulo, Marca } from './articulo'
import type { PuntoPaletizado } from './linea'
import type { ClienteDePedido } from './pedido'
import type { Maestro } from './referencia'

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

export interface Confeccion extends Maestro {
  Producto: Articulo
  Envase: Articulo
  Marca: Marca | null
  Palet: Articulo
  EnvasesPorPalet: number
  Generica: boolean
  Cliente: ClienteDePedido | null
}
