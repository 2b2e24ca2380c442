import type {
  ListinVenta,
  ListinVentaLinea,
  ListinVentaLineaCustom as Row,
  PartidaSubasta,
} from '@tillora/common/sales/subasta'

export const numberOf = ({ Serie, Numero }: { Serie?: string | null; Numero: number }) =>
  `${Serie ?? ''}/${Numero}`

export const barcodeOf = (partida: PartidaSubasta) => `10020${partida.IdentificadorUnicoCodigoBarras}1`

const rowOf = (linea: ListinVentaLinea): Row => ({
  ...linea,
  EnvasesIniales: linea.BultosVendidos,
  CantidadVendidaInicial: linea.CantidadVendida,
  Changed: false,
  FirstReading: false,
})

/** One row for each batch, in order of first appearance. */
export function rowsOf(lineas: ListinVentaLinea[] | null | undefined) {
  const byPartida = new Map<number, ListinVentaLinea>()
  for (const linea of lineas ?? []) {
    const sum = byPartida.get(linea.Partida.Id)
    if (!sum) byPartida.set(linea.Partida.Id, { ...linea })
    else {
      sum.BultosVendidos += linea.BultosVendidos
      sum.CantidadVendida += linea.CantidadVendida
    }
  }
  return [...byPartida.values()].map(rowOf)
}

/** A batch is sold with all that is left of it, on top of what the listing has of it already. */
export function readRow(Partida: PartidaSubasta, lineas?: ListinVentaLinea[] | null): Row {
  const before = rowsOf(lineas).find(row => row.Partida.Id === Partida.Id)
  const BultosVendidos = Partida.Envases + (before?.BultosVendidos ?? 0)
  const CantidadVendida = Partida.PesoNeto + (before?.CantidadVendida ?? 0)
  const row = rowOf({ Id: 0, Estado: 0, Partida, BultosVendidos, CantidadVendida })
  return { ...row, FirstReading: true, ...(before && { added: Partida.Envases }) }
}

/** The kilos of a package stay. */
export function withBultos(row: Row, bultos: number): Row {
  if (!Number.isInteger(bultos) || bultos < 1) return row
  const CantidadVendida = row.BultosVendidos ? (row.CantidadVendida / row.BultosVendidos) * bultos : 0
  return { ...row, BultosVendidos: bultos, CantidadVendida, Changed: bultos !== row.EnvasesIniales }
}

/** What a row puts on top of the stored listing; below 0 when it takes packages out. */
export const addedBultos = (row: Row) =>
  row.FirstReading ? (row.added ?? row.EnvasesIniales) : row.BultosVendidos - row.EnvasesIniales

/** The row's count when only `pending` more packages may be sold. */
export const bultosThatFit = (row: Row, pending: number) => row.BultosVendidos - addedBultos(row) + pending

/** The container in which the listing's batches came in. */
export const idEnvaseOf = (listin?: ListinVenta | null) => listin?.Lineas?.[0]?.Partida.IdEnvaseEntrada ?? 0

export function hasRightEnvase(listin: ListinVenta, { IdEnvaseEntrada }: PartidaSubasta) {
  if (listin.LineaPedidoVenta) return listin.LineaPedidoVenta.InfoEnvase?.Id === IdEnvaseEntrada
  return !listin.Lineas?.length || idEnvaseOf(listin) === IdEnvaseEntrada
}
