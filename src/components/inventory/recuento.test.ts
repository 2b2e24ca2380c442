/*
 * Checks the rules of stock counting on plain objects, without the ERP: how lines are grouped,
 * where a quantity starts, what is sent, and how a later read is compared with what was sent or
 * listed. The fixtures build on one another: `stock` gives a row of 10, `line` passes it through
 * `groupLines` to get an uncounted line, and `count` makes a stored count of that. They take
 * overrides, so a case names just what differs.
 */
import type { ExistenciaParaRecuento } from '@tillora/common/almacen'
import { describe, expect, it } from 'vitest'
import {
  countOf,
  countRuleOf,
  emptyFilter,
  groupLines,
  hasStockChanged,
  isCounted,
  isStored,
  newCountOf,
  startQuantityOf,
  type CountLine,
} from './recuento'

const Articulo = { Id: 1, Codigo: 'A', Nombre: 'Cera', PrecisionCantidades: 3 }
const Lote = { Id: 5, Codigo: 'L5' }
const location = { Id: 9, Codigo: 'U', Nombre: 'Estantería' }
/**
 * Late in the evening by the device's clock. At UTC-5 the ISO text already says 6 March, while the
 * tests below expect the local day, 2025/03/05.
 */
const filter = { ...emptyFilter(), location, date: new Date(2025, 2, 5, 23, 30).toISOString() }

const stock = (rest?: Partial<ExistenciaParaRecuento>): ExistenciaParaRecuento => ({
  Id: 7,
  Articulo,
  Almacen: null,
  Lote: null,
  UnidadContenedora: null,
  Partida: null,
  NumeroSerie: '',
  Cantidad: 10,
  ...rest,
})
const line = (rest?: Partial<CountLine>): CountLine => ({
  ...groupLines([], [stock()], filter.date)[0]!.items[0]!,
  ...rest,
})

// The index serves as `Id`, so 0 is the regularized count, while false and null both land in the
// middle group. All three are of the same goods as the stock row, which is listed nevertheless.
it('puts only regularized counts into the last group, and merges nothing', () => {
  const counts = [true, false, null].map((Regularizado, Id) => line({ Id, Regularizado }))
  expect(
    groupLines(counts, [stock()], filter.date).map(({ items }) =>
      items.map(({ Id, eRec }) => `${Id} ${eRec}`),
    ),
  ).toEqual([['7 false'], ['1 true', '2 true'], ['0 true']])
})

it.each([
  ['its stock', {}, false, 10],
  ['its count', { eRec: true, CantidadRecontada: 4 }, false, 4],
  ['0 when that was counted', { eRec: true }, false, 0],
  ['0 when blind', { CantidadRecontada: 4 }, true, 0],
  ['0 for a negative stock', { CantidadExistencias: -5 }, false, 0],
  ['1 at most with a serial number', { NumeroSerie: 'S' }, false, 1],
])('a line starts at %s', (_, rest, isBlind, quantity) =>
  expect(startQuantityOf(line(rest), isBlind)).toBe(quantity),
)

const count = (Id: number, CantidadRecontada: number, rest?: Partial<CountLine>) =>
  line({ Id, eRec: true, CantidadRecontada, ...rest })

// The columns are the case, the `Id` sent, the count listed afterwards, whether it was to be
// regularized, and the answer. With `Id` 0 the count is sought by its goods among those that were
// not there before: number 4 with quantity 8 is it, but with quantity 7 it may be another's, so
// the answer is undefined. With `Id` 3 only the count of that number matters.
it.each([
  ['a new count, which lacks its batch', 0, count(4, 8, { Partida: null }), false, true],
  ['the same of another article', 0, count(4, 8, { Articulo: { ...Articulo, Id: 2 } }), false, false],
  ["a colleague's count of another pallet", 0, count(4, 8, { UnidadContenedora: { Id: 8 } }), false, false],
  ['the same that was there before', 0, count(3, 8), false, false],
  ['a new count of another quantity', 0, count(4, 7), false, undefined],
  ['a correction', 3, count(3, 8), false, true],
  ['a correction that is not there yet', 3, count(3, 7), false, false],
  ['a regularization that is not there yet', 3, count(3, 8), true, false],
])('after a lost reply the ERP lists %s', (_, Id, listed, isRegularized, expected) => {
  const sent = line({ Id, CantidadRecontada: 8, Partida: { Id: 6 }, UnidadContenedora: { Id: 7 } })
  expect(isStored(sent, [count(3, 7)], [listed], isRegularized)).toBe(expected)
})

it("steps by the article's last decimal", () =>
  expect(countRuleOf(line())).toMatchObject({ decimals: 3, step: 0.001 }))

// The line has 10. Rows of other goods are left out, and if no row remains, nothing counts as
// changed. Otherwise the amounts are compared as joined text, so two rows of 10 give "10,10"
// against "10".
it.each([
  ['is gone', [], false],
  ['is the same, with a unit of id 0', [{ UnidadContenedora: { Id: 0 }, NumeroSerie: null }], false],
  [
    'stands beside other goods',
    [{}, { UnidadContenedora: { Id: 3 } }, { Lote }, { Partida: { Id: 2 } }, { NumeroSerie: 'S' }],
    false,
  ],
  ['has another quantity', [{ Cantidad: 11 }], true],
  ['stands twice', [{}, {}], true],
])('a stock that %s', (_, rows, hasChanged) =>
  expect(
    hasStockChanged(
      line(),
      rows.map(row => stock(row)),
      [],
    ),
  ).toBe(hasChanged),
)

it('a stored count can be corrected on the stock that is listed now', () => {
  const count = line({ eRec: true, Cantidad: 4 })
  const listed = [stock({ Articulo: { ...Articulo, Id: 2 }, Cantidad: 3 }), stock()]
  // The count's own 4 plays no part: the fresh amount is compared with the 10 that is listed now.
  // A row with batch 6 still matches, as the count has no batch, and 11 against 10 is then a
  // change.
  const hasChanged = (Cantidad: number, Partida: CountLine['Partida'] = null) =>
    hasStockChanged(count, [stock({ Cantidad, Partida })], listed)
  expect([hasChanged(10), hasChanged(11), hasChanged(11, { Id: 6 })]).toEqual([false, true, true])
})

it('sends a copy: new for a stock line, in the counted location, without its tick', () => {
  const tapped = line({ checked: true, UnidadContenedora: { Id: 3, Ubicacion: { Id: 1 } } })
  const sent = countOf(tapped, 8, filter)
  expect(sent).toMatchObject({
    Id: 0,
    CantidadRecontada: 8,
    UnidadContenedora: { Id: 3, Ubicacion: { Id: 9 } },
  })
  // The set allows the plain blank alone, so a narrow no-break space before AM would fail here.
  expect(sent.FechaRecuento).toMatch(/^2025\/03\/05 [\w:. ]+$/)
  expect(sent).not.toHaveProperty('checked')
  expect(tapped).toMatchObject({ Id: 7, CantidadRecontada: 0 })
  // A stored count keeps its `Id`, which marks what is sent as a correction and not as a new
  // count.
  expect(countOf(line({ eRec: true }), 8, filter).Id).toBe(7)
})

describe('new goods', () => {
  const goods = (flags = {}) => ({
    articulo: { ...Articulo, ...flags },
    lote: Lote,
    unidad: { Id: 3, Ubicacion: { Id: 1 } },
    numeroSerie: 'S1',
  })

  // With a serial number the unit is dropped, so its `Id` becomes 0. In all three cases the
  // location is the filter's, not the unit's own 1.
  it.each([
    [{}, null, 3, null],
    [{ PeticionLote: true }, Lote, 3, null],
    [{ PeticionNumeroSerie: true }, null, 0, 'S1'],
  ])('carry only what an article with %j asks for', (flags, Lote, Id, NumeroSerie) =>
    expect(newCountOf(goods(flags), 2, filter)).toMatchObject({
      Lote,
      NumeroSerie,
      UnidadContenedora: { Id, Ubicacion: location },
      FechaRecuento: '2025/03/05',
    }),
  )

  it('are not similar to a count with another serial number', () => {
    // The unit 3 of the goods does not prevent a match with a line that has no unit, since it is
    // dropped for an article that asks for a serial number.
    const isSimilarTo = (NumeroSerie: string) =>
      isCounted(goods({ PeticionNumeroSerie: true }), [line({ NumeroSerie })])
    expect(['S1', 'S2'].map(isSimilarTo)).toEqual([true, false])
  })
})
