import { roundTo } from '@/js/utils/number'

/** Sums and differences leave crumbs: 10.1 - 10 is 0.0999…64. */
export const tidy = (value: number) => roundTo(value, 6)

export const sumOf = <Row>(rows: readonly Row[], valueOf: (row: Row) => number) =>
  tidy(rows.reduce((sum, row) => sum + valueOf(row), 0))

/** What each stock line gives of a quantity: all that it has, in their order, until the quantity is reached. */
export function shareOut<Linea extends { Cantidad: number }>(lineas: readonly Linea[], quantity: number) {
  let missing = quantity
  return lineas.map(linea => {
    const cantidad = Math.max(0, tidy(linea.Cantidad) <= missing ? linea.Cantidad : missing)
    missing = tidy(missing - cantidad)
    return { linea, cantidad }
  })
}
