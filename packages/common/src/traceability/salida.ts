import type { TipoEnvasadoElementoProduccion } from './envasado'
import type { PuntoPaletizado } from './linea'
import type { LineaPedidoVenta } from './pedido'
import type { ConId } from '../entidad'

export interface SalidaProduccion {
  Id: number
  DescripcionCorta: string
  PuntoPaletizadoRelacionado: PuntoPaletizado | null
  EnProduccion: boolean
}

export interface SalidaDeLinea {
  SalidaProduccion: SalidaProduccion
  LineaPedidoVenta: LineaPedidoVenta | null
  TipoEnvasado: TipoEnvasadoElementoProduccion | null
  LoteActual: { Codigo: string } | null
  Seleccionada: boolean
}

export interface CantidadProducidaEnPunto {
  PuntoPaletizado: ConId
  CantidadEnvasesReservadosPuntoPaletizado: number
  CantidadEnvasesPorPale: number
}
