import type { TipoEnvasadoElementoProduccion } from './envasado'
import type { PuntoPaletizado } from './linea'
import type { EnvasadoDePunto } from './multipunto'
import type { UnidadContenedora } from './pale'
import type { Partida } from './partida'
import type { PedidoPlanificadoParaPaletizado } from './pedido'
import type { ConId } from '../entidad'

/** The making of one pallet at a point. */
export interface PuntoPaletizadoRegistro {
  Id: number
  PuntoPaletizado: PuntoPaletizado
  ArticuloNumeroSerie: UnidadContenedora
  /** The finished pallet that was reopened for rework. */
  ArticuloNumeroSerieOrigen: UnidadContenedora | null
  /** Containers that the pallet takes. */
  Cantidad: number
}

/** What the card of a point shows of its pallet in progress. Nothing else may rest on it. */
export interface ElementoPaleEnProduccion {
  PuntoPaletizadoRegistro: { PuntoPaletizado: ConId; ArticuloNumeroSerie?: { NumeroSerie?: string } | null }
  TipoEnvasadoElementoProduccion: Omit<TipoEnvasadoElementoProduccion, 'Marca'>
}

export interface PaleSinPedidoPlanificado {
  PuntoPaletizadoRegistro: PuntoPaletizadoRegistro
  TipoEnvasadoElementoProduccion: TipoEnvasadoElementoProduccion
  /** The order that a reopened pallet came from. */
  InformacionPedidoOrigen: PedidoPlanificadoParaPaletizado | null
}

export interface PaleActivoEnLinea {
  Id: number
  PuntoPaletizado: PuntoPaletizado
  UnidadLogistica: UnidadContenedora
}

/** An entry of a point's latest pallets. */
export interface PaleConfeccionado {
  Id?: number
  Id_NumeroSerie: number
  NumeroSerie: string
  Codigo_PuntoPaletizado: string
  NombreProducto: string
  FechaFabricacion_NumeroSerie: string
  PedidoVenta_NombreCliente: string | null
  PedidoVenta_Serie: string | null
  PedidoVenta_Numero: number | null
  PedidoVenta_Orden: number | null
  NroEnvases: number | null
  PaleReabierto?: boolean
}

export interface UltimosPales {
  /** One at most. */
  PalesEnCurso: PaleConfeccionado[]
  PalesFinalizados: PaleConfeccionado[]
}

/** Goods of one batch and packaging that were packed at a point and are not yet a pallet in the ERP. */
export interface MercanciaIncluidaEnPale {
  LineaDeProduccion: ConId
  PuntoDePaletizado: PuntoPaletizado
  Partida: Partida
  CantidadEnvases: number
  CantidadKilos: number
  /** Goods taken over from a reopened pallet know only their product and container. */
  TipoEnvasado: EnvasadoDePunto
  MovimientoDeRetrabajo: boolean
  /** What was entered one by one. The device alone keeps it. */
  Entradas?: EntradaDeMercancia[]
}

export interface EntradaDeMercancia {
  clave: string
  CantidadEnvases: number
  CantidadKilos: number
  /** Came with a reopened pallet. */
  MovimientoDeRetrabajo?: boolean
}
