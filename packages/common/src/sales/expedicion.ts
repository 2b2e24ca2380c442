import type { ConId, Entidad } from '../entidad'
import type { Cliente, Direccion, Sujeto } from '../sujetos'
import type { Articulo, Marca } from '../traceability/articulo'
import type { UnidadContenedora } from '../traceability/pale'
import type { LineaPedidoVenta, PedidoVenta } from '../traceability/pedido'

export const EstadoOrdenCarga = Object.freeze({ Pendiente: 0, EnProceso: 1, Finalizada: 2 })

/** A pallet in a pending slot counts as reserved too. */
export const EstadoPosicion = Object.freeze({ Pendiente: 0, Reservada: 1, Cargada: 2 })

/** When the reservation of an internal customer's order may be deleted automatically. */
export const EliminacionReservaClienteInterno = Object.freeze({
  Nunca: 0,
  Siempre: 1,
  SinGeneracionDeDocumentosAutomaticos: 2,
})

export type MuelleCarga = Entidad

export interface Transportista {
  Id: number
  Codigo?: string
  Sujeto: Sujeto & { NombreCompleto?: string }
}

export interface Vehiculo {
  Matricula: string
  Descripcion: string
}

/** A loading order: the expedition. */
export interface OrdenCarga {
  /** 0 until it has been saved. */
  Id: number
  Serie: string | null
  Numero: number
  EstadoOrdenCarga: number
  Matricula: string | null
  Matricula2: string | null
  MuelleCarga: MuelleCarga | null
  Transportista: Transportista | null
  Conductor: string | null
  Dni: string | null
  Temperatura: number | string | null
  FechaLlegada?: string | null
  FechaSalida: string | null
  Observaciones: string | null
  TotalPales: number
  TotalPalesCargados: number
  /** Missing in the order that a line carries. */
  Lineas?: LineaExpedicion[] | null
}

export interface LineaExpedicion {
  /** Missing or 0 in a line that was made on the device. */
  Id?: number
  TemporalId?: number
  Expedicion?: OrdenCarga | null
  /** Null in every line of an order without sales order. */
  LineaPedidoVenta?: LineaPedidoVenta | null
  Orden?: number
  Cliente?: Cliente | null
  Direccion?: Direccion | null
  Producto?: Articulo | null
  Envase?: Articulo | null
  Marca?: Marca | null
  Pale?: Articulo | null
  Formato?: string | null
  CantidadTotalPales: number
  /** In a new line of a sales order: the pallets that this load takes. */
  CantidadPales?: number
  CantidadTotalCargada?: number
  Desglose: PosicionPale[]
  RelacionesConOtrasCargas?: { Desglose: PosicionPale[] }[] | null
}

/** A line's slot for one pallet. */
export interface PosicionPale {
  Id: number
  Estado: number
  UnidadContenedora: UnidadContenedora | null
  Orden?: number
  TemperaturaPale?: number | string | null
  /** What the ERP is to do with the pallet of a new slot. */
  MoverPaletsEntreOrdenes?: boolean
  EliminarReservas?: boolean
}

export interface FiltroExpediciones {
  Centro?: ConId
  FechaDesde?: string
  FechaHasta?: string
  EstadoOrdenCarga?: number[]
  Cliente?: ConId[]
  PedidoVenta?: ConId[]
  Articulo?: ConId[]
  Matricula?: string[] | string
  Expedicion?: ConId[] | { Serie?: string; Numero: string }
  Almacen?: ConId[]
  Transportista?: ConId[]
  /** A country; with "-" in front, any but that one. */
  Nacionalidad?: string
}

export interface LineaPedidoDisponible {
  LineaPedidoVenta: LineaPedidoVenta
  CantidadPalesPaletizados: number
  CantidadPalesPendientes: number
  CantidadPalesCargados: number
  CantidadPalesReservados: number
  /** Slots of loading orders that have no pallet yet. */
  CantidadPosicionesAsignadas: number
}

export interface ReservaPaleLineaPedidoVenta {
  UnidadContenedora: UnidadContenedora
  ReservaExpedicion: Pick<OrdenCarga, 'Serie' | 'Numero'> | null
  Cargada: boolean
}

export interface ClienteDeReserva extends Cliente {
  ClienteInterno?: boolean
  /** Set when the customer's documents are generated automatically. */
  ProveedorRelacionado?: ConId | null
}

export interface EstadoPaleParaCarga {
  OrdenCargaReserva: Pick<OrdenCarga, 'Id' | 'Serie' | 'Numero'> | null
  ReservadoOrdenCarga: boolean
  CargadoOrdenCarga: boolean
  PedidoVentaReserva: (Pick<PedidoVenta, 'Serie' | 'Numero'> & { Cliente: ClienteDeReserva | null }) | null
}

/** `Id` is 0 when only one of its codes is known. */
export type PaleACargar = ConId & Partial<UnidadContenedora>

/** One reply may have pallets in both lists. */
export interface PalesCargados {
  OK: { valor: boolean; mensaje: string | null; tag: PosicionPale }[]
  ERROR: { valor: boolean; mensaje: string; tag: PaleACargar }[]
}

/** A sales delivery note. */
export interface AlbaranVenta {
  Id: number
  Serie: string
  Numero: number
  Referencia: string | null
  NombreCliente: string
  Cliente: ConId | null
}

/** The consignment note of a delivery note. */
export interface DocumentoCMR {
  NombreRemitente: string | null
  IdentificadorFiscalRemitente: string | null
  Id_DireccionRemitente: number | null
  PoblacionCargaRemitente: string | null
  Id_PaisCarga: number | string | null
  TotalPalets: number | null
  TotalPaletsDevueltos: number | null
  Id_DireccionLugarEntrega: number | null
  Observaciones: string | null
  ObservacionesAdicionales: { Id: number; Texto: string | null } | null
  Referencia: string | null
  FechaCarga: string | null
}

/** The record has further fields, which go back to the ERP as they came. */
export interface DocumentacionExpedicion {
  DocumentacionExpedicionCMR: DocumentoCMR
}
