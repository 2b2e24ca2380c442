/*
 * Types for what a production line puts out: an output joined with its order line, packaging and
 * current lot, plus the package counts per palletizing point that the device adds.
 */
import type { TipoEnvasadoElementoProduccion } from './envasado'
import type { PuntoPaletizado } from './linea'
import type { LineaPedidoVenta } from './pedido'
import type { ConId } from '../entidad'

export interface SalidaProduccion {
  Id: number
  DescripcionCorta: string
  PuntoPaletizadoRelacionado: PuntoPaletizado | null
  EnProduccion: boolean
  /** Set on the device. */
  EnvasesConfeccionados?: CantidadProducidaEnPunto[]
}

export interface SalidaDeLinea {
  SalidaProduccion: SalidaProduccion
  /**
   * An output may lack its order line, packaging or lot, so readers must handle null for these
   * three.
   */
  LineaPedidoVenta: LineaPedidoVenta | null
  TipoEnvasado: TipoEnvasadoElementoProduccion | null
  LoteActual: { Codigo: string } | null
  /** Set on the device. */
  Seleccionada?: boolean
}

export interface CantidadProducidaEnPunto {
  PuntoPaletizado: ConId
  CantidadEnvasesReservadosPuntoPaletizado: number
  CantidadEnvasesPorPale: number
}
