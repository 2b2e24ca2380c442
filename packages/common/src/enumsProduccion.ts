/*
 * Names the numeric states, priorities and yield calculations of production planning, each as a
 * frozen table with a union type of the same name.
 */
import type { ValueOf } from './enums'

/**
 * `EnCola` is 0, so where a state is optional, check for undefined: truthiness would treat a
 * queued item as having none.
 */
export const TipoEstadoProduccionPuntoPaletizado = Object.freeze({
  EnCola: 0,
  EnProduccion: 1,
  Detenido: 2,
  Producido: 3,
})
export type TipoEstadoProduccionPuntoPaletizado = ValueOf<typeof TipoEstadoProduccionPuntoPaletizado>

export const TipoLineaProduccionPedidoSituacion = Object.freeze({ Previsto: 0, Retrasado: 1, Critico: 2 })
export type TipoLineaProduccionPedidoSituacion = ValueOf<typeof TipoLineaProduccionPedidoSituacion>

export const TipoEntidadPrioridadProduccion = Object.freeze({
  NoAplica: 0,
  Cliente: 1,
  Pais: 2,
  TipoCliente: 3,
})
export type TipoEntidadPrioridadProduccion = ValueOf<typeof TipoEntidadPrioridadProduccion>

export const TipoCalculoRendimiento = Object.freeze({ Estandar: 0, Historico: 1 })
export type TipoCalculoRendimiento = ValueOf<typeof TipoCalculoRendimiento>
