/*
 * Number tables frozen at run time, each paired with a type of the same name built from its
 * values, so that one name serves both as the value and as the type of a field.
 */
import type { ValueOf } from '../enums'

// The numbers travel in the ERP's records and requests.

export const TipoFinPaletPuntoPaletizado = Object.freeze({
  ManualLecturaBultoABulto: 0,
  ManualLecturaUltimoBulto: 1,
  AutomaticoLecturaYFin: 2,
  AutomaticoSoloFin: 3,
  /** Every screen treats it as `ManualLecturaUltimoBulto`. */
  ManualLecturaUltimoBultoReservado: 4,
})
export type TipoFinPaletPuntoPaletizado = ValueOf<typeof TipoFinPaletPuntoPaletizado>

export const ModoPartidaPuntoPaletizado = Object.freeze({
  TodasDelTiempoConfeccionPalet: 0,
  ActivaMomentoInicioPalet: 1,
  ActivaMomentoFinPalet: 2,
  AsignadasIUC: 3,
})
export type ModoPartidaPuntoPaletizado = ValueOf<typeof ModoPartidaPuntoPaletizado>

export const TipoIncidenciaPlanificacionLineaPedidoVenta = Object.freeze({
  AUMENTO: 0,
  DISMINUCION: 1,
  CAMBIOENVASE: 2,
})
export type TipoIncidenciaPlanificacionLineaPedidoVenta = ValueOf<
  typeof TipoIncidenciaPlanificacionLineaPedidoVenta
>

/**
 * `Object.freeze` keeps the literal types of a flat object of numbers, so the type below covers 0,
 * 1 and 2 without `as const`.
 */
export const TipoMovimientoPicking = Object.freeze({ NC: 0, TRASPASO: 1, REPROCESADO: 2 })
export type TipoMovimientoPicking = ValueOf<typeof TipoMovimientoPicking>
