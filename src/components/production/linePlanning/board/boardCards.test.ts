/*
 * Checks how cards are divided, renewed, counted, ordered and filtered. `card` builds a minimal
 * card and `told` writes a list as text, so that one string such as `1:3* 1:2*` compares order,
 * pallets and division at once.
 */
import { describe, expect, it } from 'vitest'
import {
  asCard,
  divided,
  filtered,
  NO_FILTER,
  productionOrderOf,
  renewedInPlace,
  withCounts,
  type Card,
} from './boardCards'

/**
 * Each call gives a new key, so two cards with the same id stand for two parts of one order line.
 */
const card = (id: number, CantidadPalet: number, rest?: Partial<Card>) =>
  asCard({
    IdLineaPedidoVenta: id,
    IdPartesProduccionPrevistoSalidaPuntoPaletizado: 0,
    ParteProduccionPrevistoSalida: { Id: id },
    CantidadPalet,
    ...rest,
  } as Card)

const told = (cards: Card[]) =>
  cards.map(c => `${c.IdLineaPedidoVenta}:${c.CantidadPalet}${c.Dividido ? '*' : ''}`).join(' ')

describe('dividing', () => {
  const [first, second] = [card(1, 5), card(2, 4)]

  // The held card with 9 pallets is not in the list, so its line is found by id and the listed 4
  // are split into 1 and 3. Taking all 4 changes nothing, as no pallet would remain on the first
  // card.
  it.each([
    ['a listed card', first, 2, '1:3* 1:2* 2:4'],
    ['a card from before a reload, by what is listed now', card(2, 9), 3, '1:5 2:1* 2:3*'],
    ['more than is listed now', card(2, 9), 4, '1:5 2:4'],
    ['nothing', first, 0, '1:5 2:4'],
    ['a card that is gone', card(3, 5), 2, '1:5 2:4'],
  ])('%s', (_, held, pales, expected) => expect(told(divided([first, second], held, pales))).toBe(expected))

  // The first division gives 2 and 3; taking 1 from the 3 leaves 2, and the new card goes right
  // behind the first part.
  it('takes from the part that was opened, and puts the new one after the first', () => {
    const parts = divided([first], first, 3)
    expect(told(divided(parts, parts[1]!, 1))).toBe('1:2* 1:1* 1:2*')
  })
})

it('what is divided here outlasts the next list, and what only the ERP calls divided does not', () => {
  const [first, second] = [card(1, 5), card(2, 4, { Dividido: true })]
  const now = [card(1, 4), card(2, 3, { Dividido: true })]
  expect(told(renewedInPlace(divided([first, second], first, 2), now))).toBe('1:3* 1:2* 2:3*')
})

// Only card 1 takes the 7. Card 2 is divided, 3 is also in the other list, 4 is there twice and 5
// has no row.
it('new counts leave alone what has only some of its part', () => {
  const rows = [1, 2, 3, 4, 9].map(Id => ({ Id, CantidadPalet: 7, CantidadPalesTotalesDeLaLineaPedido: 9 }))
  const pending = [card(1, 1), card(2, 1, { Dividido: true }), card(3, 1), card(4, 1), card(4, 1), card(5, 1)]
  expect(told(withCounts(pending, [card(3, 2)], rows))).toBe('1:7 2:1* 3:1 4:1 4:1 5:1')
})

it('the production order has no id twice and no 0', () => {
  const cards = [41, 0, 17, 41].map(id => card(1, 1, { IdPartesProduccionPrevistoSalidaPuntoPaletizado: id }))
  expect(productionOrderOf(cards)).toEqual([41, 17])
})

/**
 * March, at 15:00: a departure at midnight on the 5th passes a filter starting that day only
 * because the bounds are widened to whole days.
 */
const day = (n: number) => new Date(2025, 2, n, 15)

it.each([
  [{}, [1, 2, 3]],
  [{ date: { Init: day(4), End: day(5) } }, [1, 2]],
  [{ date: { Init: day(5) } }, [1, 2]],
  [{ date: { End: day(4) } }, []],
  [{ customerName: 'Duart' }, [1, 3]],
  [{ customerName: 'Duart', reference: 'A' }, [1]],
])('the filter %j lets %j through', (filter, ids) => {
  // Card 3 has no departure, so either date bound drops it. The lower-case `duart` shows that
  // names must match exactly.
  const cards = [
    card(1, 1, { NombreCliente: 'Duart', ReferenciaPedidoVenta: 'A', FechaSalida: '2025-03-05T00:00:00' }),
    card(2, 1, { NombreCliente: 'duart', ReferenciaPedidoVenta: 'A', FechaSalida: '2025-03-05T08:00:00' }),
    card(3, 1, { NombreCliente: 'Duart' }),
  ]
  expect(filtered(cards, { ...NO_FILTER, ...filter }).map(c => c.IdLineaPedidoVenta)).toEqual(ids)
})
