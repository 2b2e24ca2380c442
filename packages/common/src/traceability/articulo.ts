import type { Entidad } from '../entidad'
import type { Bloqueo } from '../sujetos'

export interface FamiliaArticulo extends Entidad {
  FamiliaNivelSuperior?: { Id: number; EsFiltroEnAsignacionPartidasOrigenTrazabilidad: boolean } | null
}

export interface Articulo extends Entidad {
  Descripcion?: string
  DescripcionCorta?: string
  /** A name in a pallet's stock lines; the number as text in those of the warehouse procedures. */
  TipoArticulo?: number | 'Palet' | 'Envase' | 'Producto' | `${number}`
  Familia?: FamiliaArticulo | null
  Marca?: Marca | null
  Bloqueos?: Bloqueo[] | null
  Composicion?: { Componentes: ArticuloComponente[] } | null
  CantidadKilosPorEnvase?: number | ''
  PeticionNumeroSerie?: boolean
  PeticionLote?: boolean
  PrecisionCantidades?: number
  PrecisionPrecios?: number
  CodigosBarras?: { Codigo: string }[] | null
  UnidadMedidaVentas?: (Partial<Entidad> & { Abreviatura?: string }) | null
}

export interface ArticuloComponente {
  Componente: Articulo
  /** How much of it one of the composed article takes. */
  Cantidad?: number
  CantidadVariable?: boolean
  /** The components at place 2 give an order line its title. */
  Orden?: number
  Nombre?: string
}

export type Marca = Entidad

/** Kilos of a product in one container. */
export interface CantidadPorEnvase {
  Envase: Articulo
  Articulo: Articulo
  Cantidad: number
}
