import type { Articulo } from './articulo'
import type { ArticuloElaborado } from './caja'
import type { DatoOrigen, Lote, Partida } from './partida'
import type { InfoArticulo, LineaPedidoVenta, PedidoVenta } from './pedido'
import type { Ubicacion } from './ubicacion'

/** A stock line. A pallet has lines for its product, its container and its pallet type. */
export interface Existencia {
  Id: number
  Articulo: Articulo
  Partida: Partida | null
  PartidaOrigen?: Partida | null
  Lote?: Lote | null
  Cantidad: number
  /** On product lines. */
  PesoBruto?: number
  IdPartida?: number
  CantidadEnvases?: number
  Ubicacion?: Ubicacion | null
  /** From here on, in the reads for dumping, which list the merchandise alone. */
  Cajas?: number
  PesoNeto?: number
  NumeroSerie?: string
  IdUnidadLogistica?: number
}

/** A logistic unit: in practice, a pallet. */
export interface UnidadContenedora {
  Id: number
  /** The same id, as the lists of latest pallets name it. */
  Id_NumeroSerie?: number
  NumeroSerie: string
  CodigoBarrasPale: string
  FechaFabricacion?: string
  Ubicacion?: Ubicacion | null
  /** Empty when the pallet is not in stock. */
  Existencias: Existencia[]
  ArticulosElaborados?: ArticuloElaborado[]
  LineaPedidoVentaOrigen?: LineaPedidoVenta | null
  DatosOrigen?: DatoOrigen[]
  PedidoVenta?: PedidoVenta | null
  Mixta?: boolean
  CantidadEnvases?: number
  CantidadProducto?: number
  PesoBruto?: number
  InfoProducto?: InfoArticulo | null
  InfoEnvase?: InfoArticulo | null
  InfoPale?: InfoArticulo | null
  /** Set on the device, as is `CajasTraspasar`. */
  CajasDisponibles?: number
  CajasTraspasar?: number
}

/** A unit that was read, or one that is only named by a dump. */
export type UnidadSeleccionada = Pick<UnidadContenedora, 'Id' | 'NumeroSerie'> & Partial<UnidadContenedora>

export const FAMILIA_NACIONAL = 1
export const FAMILIA_IMPORTACION = 2

/** A source pallet of the pallet in progress, with the containers taken from each of its batches. */
export interface VolcadosPorArticuloNumeroSerie {
  Id: number
  /** 0 not applicable, 1 national, 2 import. */
  TipoArticuloFamiliaConfeccion: number
  ArticuloNumeroSerie?: {
    Id?: number
    NumeroSerie: string
    CantidadEnvases?: number
    DatosOrigen?: DatoOrigen[] | null
  } | null
  /** `Partidas` holds one batch. */
  MercanciaColaVolcado?: { Partidas: Partida }[] | null
}
