import type { Cliente } from '../sujetos'
import type { Articulo, Marca } from './articulo'
import type { TipoEnvasadoElementoProduccion } from './envasado'
import type { ConId } from '../entidad'

export interface ClienteDePedido extends Cliente {
  Alias?: string | null
}

export type InfoArticulo = Pick<Articulo, 'Nombre'> & Partial<Articulo>

/** What the other areas see of a sales order. `sales/pedidoVenta` has the whole one, with its lines inside. */
export interface PedidoVenta {
  Id: number
  Serie: string | null
  Numero: number
  Cliente: ClienteDePedido | null
  Referencia?: string
  FechaPedido?: string
  FechaSalida?: string
  NombreTransportista?: string | null
  DireccionEnvio?: { Direccion: string } | null
}

export interface LineaPedidoVenta {
  Id: number
  PedidoVenta: PedidoVenta
  /** The line's number within its order. */
  Orden: number
  CantidadPales?: number
  CantidadEnvases?: number
  EnvasesPorPalet?: number
  PesoNeto?: number
  PesoBruto?: number
  FechaPrevistaEntrega?: string
  InfoProducto?: InfoArticulo | null
  InfoEnvase?: InfoArticulo | null
  InfoPale?: InfoArticulo | null
}

export interface MensajeInformacion {
  TextoMensaje: string
  /** `RutinaEjecucion` names the event that carries the action out. */
  AccionesRequeridas: { TextoMensaje: string; RutinaEjecucion: string }[] | null
}

export type Observaciones = { Texto: string } | string

/** A sales-order line planned at a palletizing point. */
export interface PedidoPlanificadoParaPaletizado {
  IdPedidoVenta: number
  IdLineaPedidoVenta: number
  /** The id of the planning itself. */
  IdPartesProduccionPrevistoSalidaPuntoPaletizado: number
  Pedido: string
  /** The order line's number. The point's sequence is that of the list. */
  Orden: number
  /** 1 while it is in production. */
  TipoEstado: number
  Producto: Articulo
  Envase: Articulo
  Pale: Articulo
  Marca: Marca | null
  Confeccion: { Codigo: string } | null
  Lote: { Codigo: string } | null
  CantidadPalet: number
  NumeroEnvases: number
  Cantidad: number
  CantidadPalesTotalesDeLaLineaPedido: number
  CantidadEnvasesPorPalet: number
  UnidadesPorEnvase: number
  /** Set on the device. */
  EnvasesConfeccionados?: number
  PesoBruto: number
  PesoNeto: number
  PaleReabierto: boolean
  TipoEnvasadoElementoProduccion: TipoEnvasadoElementoProduccion
  NombreCliente: string
  AliasCliente: string | null
  ReferenciaPedidoVenta: string | null
  MensajesInformacion: MensajeInformacion[]
  Dividido: boolean
  Prioridad?: number
  OrdenProduccion: (ConId & { Serie?: string; Numero?: number }) | null
  ParteProduccion: ConId | null
  ParteProduccionPrevistoSalida: ConId | null
  ObservacionesPedidoVenta?: Observaciones | null
  ObservacionesLineaPedidoVenta?: Observaciones | null
  ObservacionesPorte?: Observaciones | null
  PuntoPaletizado?: (ConId & { UbicacionPalesProducidos?: { Nombre: string } | null }) | null
  DireccionDeEnvio?: string | null
  FechaEntrega?: string | null
  FechaSalida?: string | null
}

export interface DatoAuxiliar {
  Orden: number
  Nombre: string
  Valor: string
}
