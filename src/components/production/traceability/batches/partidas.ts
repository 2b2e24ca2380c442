/*
 * Pure helpers for showing dumped batches: they order rows, name an order line, tell how far a
 * batch is in use and weigh what was packed against what was dumped. The sorts work on a copy, so
 * the caller's array keeps its order.
 */
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type {
  PartidaEnPuntoDevolcado,
  PartidaVolcadaSegunConsumo,
} from '@tillora/common/traceability/partida'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { toDate } from '@/js/utils/date'

/**
 * An active row maps to 0 and any other to 1; the sort is stable, so rows keep their order within
 * each group.
 */
export const activeFirst = (rows: PartidaEnPuntoDevolcado[]) =>
  [...rows].sort((a, b) => Number(!a.Activa) - Number(!b.Activa))

export const newestFirst = <Row>(rows: Row[], dateOf: (row: Row) => string) =>
  [...rows].sort((a, b) => toDate(dateOf(b)).getTime() - toDate(dateOf(a)).getTime())

/** "A/10-1" */
export const lineaPedidoText = ({ PedidoVenta, Orden }: LineaPedidoVenta) =>
  `${PedidoVenta.Serie ?? ''}/${PedidoVenta.Numero}-${Orden}`

export function usageOf({ FueraUso, Detalle }: PartidaVolcadaSegunConsumo) {
  // The batch's own flag outranks its lines. A batch in use whose lines are all out of use is
  // still 'partial', and one without lines is 'active'.
  if (FueraUso) return 'inactive'
  return Detalle?.some(linea => linea.FueraUso) ? 'partial' : 'active'
}

/** Whole kilos. `balance` is negative while some remain to be packed. */
export function partidaKilos(
  { Partida, PesoVolcado, CantidadConfeccionada }: PartidaEnPuntoDevolcado,
  mercancia: MercanciaIncluidaEnPale[],
) {
  const volcados = Math.trunc(PesoVolcado ?? 0)
  const envasados = mercancia
    // The ERP's figure already holds the goods of a reopened pallet.
    .filter(registro => registro.Partida.Id === Partida?.Id && !registro.MovimientoDeRetrabajo)
    .reduce(
      (sum, { CantidadKilos }) => sum + Math.trunc(CantidadKilos),
      Math.trunc(CantidadConfeccionada ?? 0),
    )
  // With 1500 dumped and 800 packed the balance is -700.
  return { volcados, envasados, balance: envasados - volcados }
}
