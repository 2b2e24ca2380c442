import type { ConId, Entidad } from '../entidad'
import type { Cliente, Direccion } from '../sujetos'
import type { Articulo, Marca } from '../traceability/articulo'
import type { DatoComplementario } from '../traceability/datosEntidad'
import type { Confeccion } from '../traceability/envasado'

export const TipoLinea = { Producto: 0, Texto: 1 } as const

export interface CabeceraPedidoVenta {
  FechaEntrega: string
  FechaSalida: string
  Referencia: string | null
  Cliente: Cliente | null
  DireccionEnvio: Direccion | null
}

/** A whole order, as it is entered and saved. Production sees only a part of it. */
export interface PedidoVenta extends CabeceraPedidoVenta {
  /** 0 until it is saved. */
  Id: number
  Serie: string
  Numero: number | ''
  Observaciones: { Texto: string } | null
  NombreTransportista: string
  /** 0 proposed, 1 firm, 2 rejected, 3 served. */
  EstadoPedido?: number
  lineasPedidoVenta: LineaPedidoVenta[]
  /** Set on the device. */
  LineasReserva?: ReservaDePedido[]
}

export interface LineaPedidoVenta {
  /** 0 until it is saved with its order. */
  Id: number
  /** Tells unsaved lines apart. Means nothing on a saved one. */
  IdTemporal?: number | null
  TipoLinea: number
  /** The number of its mixed pallet within the order, 0 for none. */
  PaleMixto: number
  /** A saved line that has been changed on the device. */
  LineaEditada?: boolean
  TextoLinea?: string
  Articulo?: Articulo | null
  InfoProducto?: Articulo | null
  InfoEnvase?: Articulo | null
  InfoPale?: Articulo | null
  Confeccion?: Confeccion | null
  Marca?: Marca | null
  Lote?: LoteDeLinea | null
  AlmacenOrigen?: Entidad | null
  CantidadPales?: number | null
  EnvasesPorPalet?: number | null
  Precio?: number
  PrecioPor?: Entidad | null
  Observaciones?: { Texto: string | null } | null
  DatosComplementarios?: DatoComplementario[] | null
  /** Set on the device. */
  LineaReserva?: ReservaDePedido[]
}

/** `Id` 0: a typed code that the ERP does not know yet. */
export type LoteDeLinea = Pick<Entidad, 'Id' | 'Codigo'>

/** One customer's orders of one delivery date. */
export interface PedidosDeCliente {
  NombreCliente?: string
  CodigoCliente?: string
  FechaEntrega: string
  items: PedidoVenta[]
}

/** Days are "YYYY-MM-DD". The first two bound the order's own date. */
export interface FiltrosPedidoVenta {
  fechaInicio: string | null
  fechaFin: string | null
  fechaInicioEntrega: string | null
  fechaFinEntrega: string | null
  id_Pedido: number | null
  id_Cliente: number | null
  referencia: string | null
}

export interface Divisa {
  Id: number
  Simbolo: string
}

/** A packaging that a customer usually orders. */
export interface ConfeccionHabitualPedidos {
  Producto?: Articulo | null
  Envase?: Articulo | null
  Palet?: Articulo | null
  Marca?: Marca | null
  Direccion?: ConId | null
  EnvasesPorPalet: number
}

export interface ReservaDePedido {
  Id_PedidoVenta: number
  Id_LineaPedidoVenta: number
  CantidadEnvaseRealizadoReal: number
  CantidadTotal: number
}

export interface UnidadMedidaDeArticulo {
  unidadMedida?: { id: number; codigo: string; nombre: string } | null
}
