import type { ConId } from '@tillora/common/entidad'
import { TipoMovimientoPicking } from '@tillora/common/traceability/enumeradosTA'
import type { DatosMovimientoPicking, InfoPicking, PalePicking } from '@tillora/common/traceability/picking'
import { totalOf } from '../palletizing/movement'

/** Where movements for an order line are posted; 0 is without an order. */
export const pickingSubject = (idLinea: number) => `picking:${idLinea}` as const

/** The records that post a movement for an order line. */
export function infoPickingOf(movement: DatosMovimientoPicking, LineaPedidoVenta: ConId) {
  const { TipoMovimiento, Base, Mercancia, InfoNuevoPale } = movement
  const record = (origen: PalePicking, NumeroEnvasesTraspaso: number): InfoPicking => ({
    TipoMovimiento,
    UnidadContenedoraDestino: InfoNuevoPale ? null : Base,
    UnidadContenedoraOrigen: origen,
    NumeroEnvasesTraspaso,
    LineaPedidoVenta,
    LineaPedidoVentaOrigen: origen.LineaPedidoVentaOrigen,
    InfoNuevoPale,
    MercanciaAReprocesar: movement.MercanciaAReprocesar ?? null,
    ConfeccionReprocesado: movement.ConfeccionReprocesado ?? null,
  })
  return TipoMovimiento === TipoMovimientoPicking.REPROCESADO
    ? Mercancia.slice(0, 1).map(first => record(first, totalOf(Mercancia)))
    : Mercancia.map(pale => record(pale, pale.CajasTraspasar))
}

/** Whether any of the goods were taken from another order line. */
export const canReplan = (movements: DatosMovimientoPicking[], idLinea: number) =>
  movements
    .flatMap(({ Mercancia }) => Mercancia)
    .some(({ LineaPedidoVentaOrigen: origen }) => origen && origen.Id !== idLinea)

/** Rows of one pallet count once while they follow each other. A row without a pallet counts as one. */
export const countPales = (pales: (Partial<PalePicking> | null | undefined)[]) =>
  pales.filter((pale, index) => !pale?.Id || pale.NumeroSerie !== pales[index - 1]?.NumeroSerie).length
