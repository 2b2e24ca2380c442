import type { ConId, Entidad } from '../entidad'
import type { Cliente, Sujeto } from '../sujetos'
import type { Articulo } from '../traceability/articulo'
import type { UnidadContenedora } from '../traceability/pale'
import type { LineaPedidoVenta } from '../traceability/pedido'

export type MuelleCarga = Entidad

export interface Transportista {
  Id: number
  Sujeto: Sujeto
}

export interface Vehiculo {
  Matricula: string
  Descripcion: string
}

/** A loading order: the expedition. */
export interface OrdenCarga {
  Id: number
  Serie: string
  Numero: number
  EstadoOrdenCarga: number
  Matricula: string | null
  Matricula2: string | null
  MuelleCarga: MuelleCarga | null
  Transportista: Transportista | null
  Conductor: string | null
  Dni: string | null
  Temperatura: number | string | null
  /** "YYYY-MM-DD HH:mm:ss", as is `FechaSalida`. */
  FechaLlegada: string | null
  FechaSalida: string | null
  Observaciones: string | null
  Lineas: LineaOrdenCarga[]
}

export interface LineaOrdenCarga {
  Id: number
  Expedicion: OrdenCarga | null
  LineaPedidoVenta?: LineaPedidoVenta | null
  /** This and the next two stand in for the sales-order line when there is none. */
  Cliente?: Cliente | null
  Direccion?: ConId | null
  Producto?: Articulo | null
  Desglose: PosicionPale[]
  CantidadTotalCargada: number
}

/** A line's slot for one pallet. */
export interface PosicionPale {
  Id: number
  UnidadContenedora: UnidadContenedora | null
}

export interface FiltroExpediciones {
  Centro: ConId
  FechaDesde?: Date | string
  FechaHasta?: Date | string
  EstadoOrdenCarga?: number[]
  Cliente?: ConId
  PedidoVenta?: ConId
  Articulo?: ConId
  Matricula?: string
  Expedicion?: { Serie?: string; Numero: number | string }
  Almacen?: ConId
  Transportista?: ConId
  Nacionalidad?: ConId | string
}

export interface LineaPedidoDisponible {
  LineaPedidoVenta: LineaPedidoVenta
}

export interface ReservaPaleLineaPedidoVenta {
  UnidadContenedora: UnidadContenedora
  ReservaExpedicion: Pick<OrdenCarga, 'Serie' | 'Numero'> | null
  Cargada: boolean
}

export interface EstadoPaleParaCarga {
  OrdenCargaReserva: Pick<OrdenCarga, 'Id' | 'Serie' | 'Numero'> | null
  ReservadoOrdenCarga: boolean
  CargadoOrdenCarga: boolean
}

/** `Id` is 0 when only one of its codes is known. */
export type PaleACargar = ConId & Partial<UnidadContenedora>

/** One reply may have pallets in both lists. */
export interface PalesCargados {
  OK: { valor: boolean; mensaje: string | null; tag: PosicionPale }[]
  ERROR: { valor: boolean; mensaje: string; tag: PaleACargar }[]
}
