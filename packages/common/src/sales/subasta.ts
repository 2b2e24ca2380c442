import type { ConId, Entidad } from '../entidad'
import type { EntornoDeTrabajo } from '../entorno'
import type { TipoBloqueoEntidad } from '../enums'
import type { Bloqueo, Cliente, Sujeto } from '../sujetos'
import type { Articulo } from '../traceability/articulo'
import type { Confeccion } from '../traceability/envasado'
import type { LineaPedidoVenta, PedidoVenta } from '../traceability/pedido'

export const EstadoListin = Object.freeze({ Abierto: 0, Cerrado: 1, Capturado: 2 })

export interface ArticuloSubasta extends Articulo {
  Bloqueos?: Bloqueo[] | null
  /** `Archivo` is a PNG picture in Base64. */
  ArticuloAgro?: { ArticuloAlhondiga?: { Imagenes?: { Archivo: string }[] | null } | null } | null
}

export interface ClienteSubasta extends Cliente {
  BloqueosPorProceso?: { TipoBloqueo: TipoBloqueoEntidad; Motivo: string }[] | null
}

/** A broker. */
export interface Corredor {
  Id: number
  Codigo: string
  NombreAuxiliar: string
}

export interface CausaSinVender {
  Id: number
  Nombre?: string
}

/** A step of a sale's price list, in currency units. */
export interface CorteSubasta {
  Id: number
  PrecioFunc: number
}

/** A cut. A listing keeps only its name. */
export interface CorteSubastaGenerico {
  Id: number
  Nombre: string
}

/** `Envases` and `PesoNeto` are what is still for sale. */
export interface PartidaSubasta {
  Id: number
  Serie: string | null
  Numero: number
  Fecha: string
  Envases: number
  PesoNeto: number
  IdEnvaseEntrada: number
  IdentificadorUnicoCodigoBarras: string
  Articulo: Articulo | null
}

/** A sales listing. */
export interface ListinVenta {
  Id: number
  Serie: string | null
  Numero: number
  Centro: ConId | null
  Vendedor?: EntornoDeTrabajo['Vendedor']
  /** In currency units on the wire, in hundredths on the listing pages. */
  Precio: number
  EstadoListin: number
  Articulo: ArticuloSubasta
  Cliente: ClienteSubasta | null
  Corredor: Corredor | null
  Autorizado?: Sujeto | null
  Corte: string | null
  /** `Id` 0 means none. */
  CausaSinVender: CausaSinVender | null
  Observaciones: string | null
  LineaPedidoVenta?: LineaPedidoVenta | null
  Lineas: ListinVentaLinea[] | null
}

/** What a save and the search for an equal listing answer. */
export type ListinBreve = Pick<ListinVenta, 'Id' | 'EstadoListin' | 'Precio' | 'Lineas'>

export type ListinVentaRequest = Omit<ListinVenta, 'Serie' | 'Numero' | 'Centro' | 'Vendedor'> &
  Pick<EntornoDeTrabajo, 'Venta' | 'Vendedor'>

/** One for each batch and logistic unit. New and changed ones are saved with `Id` and `Estado` 0, the others with `Estado` 1. */
export interface ListinVentaLinea {
  Id: number
  Estado: number
  Partida: PartidaSubasta
  BultosVendidos: number
  CantidadVendida: number
}

/** All the lines of one batch, as the clerk edits them. */
export interface ListinVentaLineaCustom extends ListinVentaLinea {
  EnvasesIniales: number
  CantidadVendidaInicial: number
  Changed: boolean
  FirstReading: boolean
  /** The packages that a further reading of the batch has brought. */
  added?: number
}

export interface CambiarEstadoListines {
  IdsListines: number[]
  /** 0 reopens, 1 closes. */
  NuevoEstado: 0 | 1
}

export interface EstadoMercanciaPedida {
  BultosPedido: number
  BultosPedidoPendiente: number
}

export type Formulacion = Entidad

export interface NuevaLineaPedidoVenta extends Omit<LineaPedidoVenta, 'PedidoVenta' | 'Orden'> {
  /** With `Id` 0 the ERP makes a new order for the customer. */
  PedidoVenta: Pick<PedidoVenta, 'Id' | 'Cliente'>
  Confeccion: Confeccion | null
  Formulacion: Formulacion | null
}
