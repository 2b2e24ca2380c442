// These numbers travel in the ERP's records and requests.

type Member<Enum> = Enum[keyof Enum]

export const TipoFinPaletPuntoPaletizado = Object.freeze({
  ManualLecturaBultoABulto: 0,
  ManualLecturaUltimoBulto: 1,
  AutomaticoLecturaYFin: 2,
  AutomaticoSoloFin: 3,
  /** Every screen treats it as `ManualLecturaUltimoBulto`. */
  ManualLecturaUltimoBultoReservado: 4,
})
export type TipoFinPaletPuntoPaletizado = Member<typeof TipoFinPaletPuntoPaletizado>

export const ModoPartidaPuntoPaletizado = Object.freeze({
  TodasDelTiempoConfeccionPalet: 0,
  ActivaMomentoInicioPalet: 1,
  ActivaMomentoFinPalet: 2,
  AsignadasIUC: 3,
})
export type ModoPartidaPuntoPaletizado = Member<typeof ModoPartidaPuntoPaletizado>

export const TipoIncidenciaPlanificacionLineaPedidoVenta = Object.freeze({
  AUMENTO: 0,
  DISMINUCION: 1,
  CAMBIOENVASE: 2,
})
export type TipoIncidenciaPlanificacionLineaPedidoVenta = Member<
  typeof TipoIncidenciaPlanificacionLineaPedidoVenta
>

export const TipoMovimientoPicking = Object.freeze({ NC: 0, TRASPASO: 1, REPROCESADO: 2 })
export type TipoMovimientoPicking = Member<typeof TipoMovimientoPicking>
