/*
 * Pins down the rules of the sales listings as plain functions: price steps, block verdicts, rows
 * per batch, the merge of a head, the request of a save, customer codes and the closing of
 * listings. The small builders below make the data, so a test names just the fields it varies, and
 * casts stand for the rest. Each call of `listin()` builds its lines afresh, which lets a test
 * compare them with an untouched copy. Stored prices are in hundredths (29), while a request
 * carries units (0.29).
 */
import type { EntornoDeTrabajo } from '@tillora/common/entorno'
import type { ListinVenta, PartidaSubasta } from '@tillora/common/sales/subasta'
import { describe, expect, it } from 'vitest'
import { bloqueoOf, type Blockable } from './bloqueos'
import { addedBultos, bultosThatFit, readRow, rowsOf, withBultos } from './lineas'
import {
  fullClienteCode,
  headOf,
  ListClosureTypes,
  listinesToClose,
  mergeHead,
  missingFields,
  requestOf,
  type ListClosureType,
} from './listin'
import { precioAbove, precioBelow, startPrecio, toHundredths } from './precios'

/**
 * 20 net per package here against the 25 that `linea` sells, so a quantity worked out from the
 * batch instead of the line would show: 4 packages are 100, not 80.
 */
const partida = (Id: number, Envases = 10) => ({ Id, Envases, PesoNeto: Envases * 20 }) as PartidaSubasta
const linea = (Id: number, idPartida: number, BultosVendidos: number) => ({
  Id,
  Estado: 1,
  Partida: partida(idPartida),
  BultosVendidos,
  CantidadVendida: BultosVendidos * 25,
})
const named = (Id: number) => ({ Id, Codigo: `${Id}`, Nombre: '' })
const listin = (values: Partial<ListinVenta> = {}) =>
  ({
    Id: 1,
    Precio: 29,
    Articulo: named(5),
    Cliente: named(7),
    Lineas: [linea(1, 1, 4), linea(2, 2, 3), linea(3, 1, 2)],
    ...values,
  }) as ListinVenta

describe('prices', () => {
  const ladder = [55, 50, 45, 40]

  // 0.29 * 100 is 28.999999999999996 in floating point, so cutting instead of rounding would give
  // 28.
  it('are whole hundredths', () => expect([0.29, 1.15, 0.58].map(toHundredths)).toEqual([29, 115, 58]))

  // 47 is no step of the ladder and still finds its neighbours. A price on a step never finds
  // itself, and past either end there is undefined.
  it.each([
    [47, 50, 45],
    [55, undefined, 50],
    [40, 45, undefined],
  ])('step from %i', (precio, above, below) =>
    expect([precioAbove(ladder, precio), precioBelow(ladder, precio)]).toEqual([above, below]),
  )

  // With 55 and 50 open, the lowest is 50 and the next step down 45. The 0 counts as unsold; if it
  // were kept, the start would fall to 40. At the lowest step the price stays there, and an empty
  // ladder gives 0.
  it.each([
    [ladder, [], 40],
    [ladder, [55, 50], 45],
    [ladder, [55, 0, 50], 45],
    [ladder, [40], 40],
    [[], [50], 0],
  ])('of %j start, with %j open, at %i', (steps, open, start) => expect(startPrecio(steps, open)).toBe(start))
})

// Position in the list does not decide between types: the 5 wins over the 15 before it. Of two
// equal types the later reason is given. A 0 in `Bloqueos` yields no verdict at all.
it.each([
  [
    {
      Bloqueos: [
        [15, 'a'],
        [5, 'b'],
      ],
    },
    { refuses: true, nameKey: 'common.outOfUse', motivo: 'b' },
  ],
  [
    {
      Bloqueos: [
        [10, 'a'],
        [10, 'b'],
      ],
    },
    { refuses: true, nameKey: 'common.block', motivo: 'b' },
  ],
  [
    { Bloqueos: [[15, 'a']], BloqueosPorProceso: [[0, 'b']] },
    { refuses: false, nameKey: 'common.warning', motivo: 'a' },
  ],
  [
    {
      BloqueosPorProceso: [
        [1, 'a'],
        [0, 'b'],
      ],
    },
    { refuses: true, nameKey: 'common.blockedProcess', motivo: 'b' },
  ],
  [{ Bloqueos: [[0, 'a']] }, undefined],
])('the blocks %j are judged', (lists, verdict) => {
  // Turns the short pairs into records. A list that a case leaves out stays absent here, not
  // empty.
  const item = Object.fromEntries(
    Object.entries(lists).map(([name, list]) => [
      name,
      list.map(([TipoBloqueo, Motivo]) => ({ TipoBloqueo, Motivo })),
    ]),
  )
  expect(bloqueoOf(item as Blockable)).toEqual(verdict)
})

describe('rows', () => {
  const { Lineas } = listin()
  // Batch 1, with 6 packages and 150 kilos. The tests below share this row, so `withBultos` must
  // not alter it.
  const first = rowsOf(Lineas)[0]!

  it('join the lines of a batch, and leave those alone', () => {
    expect(rowsOf(Lineas).map(row => [row.Partida.Id, row.BultosVendidos, row.CantidadVendida])).toEqual([
      [1, 6, 150],
      [2, 3, 75],
    ])
    // Adding up inside the first line would leave it with 6 packages instead of 4.
    expect(Lineas).toEqual(listin().Lineas)
  })

  it('keep the kilos of a package, and take only whole counts', () => {
    // 150 / 6 is 25 kilos a package, so 4 packages make 100.
    expect(withBultos(first, 4)).toMatchObject({ CantidadVendida: 100, Changed: true })
    // Back at its first count the row equals the untouched one: `Changed` marks a difference, not
    // an edit.
    expect(withBultos(withBultos(first, 4), 6)).toEqual(first)
    for (const bultos of [0, -1, 1.5, NaN]) expect(withBultos(first, bultos)).toBe(first)
  })

  // What fits includes what the row already holds: batch 1 has 6, and 3 pending make 9. Raising it
  // from 6 to 10 adds 4.
  it.each([
    ['a new batch', readRow(partida(9), Lineas), 10, 3],
    ['a batch read again', readRow(partida(1, 5), Lineas), 5, 9],
    ['a raised count', withBultos(first, 10), 4, 9],
  ])('tell what %s adds, and what fits with three pending', (_, row, added, fit) =>
    expect([addedBultos(row), bultosThatFit(row, 3)]).toEqual([added, fit]),
  )
})

describe('a save', () => {
  const entorno = {} as EntornoDeTrabajo
  const stored = listin({
    Autorizado: { Id: 3 },
    Cliente: { ...named(7), Bloqueos: [{ TipoBloqueo: 15, Motivo: '' }] },
  })

  it('sends a changed batch first and as one new line, with the stored head', () => {
    const request = requestOf(stored, { row: withBultos(rowsOf(stored.Lineas)[0]!, 5) }, entorno, true)
    expect(request).toMatchObject({ Precio: 0.29, Cliente: { Id: 7, Bloqueos: [] }, Autorizado: { Id: 3 } })
    expect(request.Lineas?.map(({ Id, Estado, BultosVendidos }) => [Id, Estado, BultosVendidos])).toEqual([
      [0, 0, 5],
      [2, 1, 3],
    ])
  })

  it('drops every line of a removed batch, and the authorised person outside that mode', () =>
    expect(requestOf(stored, { idPartidaRemoved: 1 }, entorno, false)).toMatchObject({
      Lineas: [{ Id: 2 }],
      Autorizado: null,
    }))

  it('does not overwrite what was changed meanwhile', () => {
    // The arguments are the head as it is now, as it was sent, and as it is stored. The client
    // differs from what was sent and is kept; the price does not, so 29 replaces 33.
    const sent = { ...headOf(stored), Price: 33 }
    expect(mergeHead({ ...sent, Client: named(8) }, sent, headOf(stored))).toMatchObject({
      Client: { Id: 8 },
      Price: 29,
    })
  })

  // Cause, buyer and price move together: a change to one of them keeps that whole group as it is
  // now. A changed cut lies outside the group and joins the stored head.
  it('mixes no unsold cause with a buyer or a price that was changed meanwhile', () => {
    const sold = headOf(stored)
    const unsold = { ...headOf(null), Article: sold.Article, Cause: { Id: 3 } }
    expect(mergeHead({ ...sold, Price: 33 }, sold, unsold)).toEqual({ ...sold, Price: 33 })
    expect(mergeHead(unsold, sold, { ...sold, Authorized: { Id: 4 } })).toEqual(unsold)
    expect(mergeHead({ ...sold, Cut: 'Extra' }, sold, unsold)).toEqual({ ...unsold, Cut: 'Extra' })
  })

  it('needs only the article of what is unsold', () => {
    expect(missingFields(headOf(null), true)).toEqual(['Article', 'Client', 'Broker', 'Price'])
    expect(missingFields({ ...headOf(null), Cause: { Id: 1 } }, true)).toEqual(['Article'])
  })
})

// The length counts the prefix: 6 less the 2 of CL leaves 4 digits, so 15 becomes 0015. Longer
// numbers are not cut, and without a prefix nothing is padded.
it.each([
  ['15', 'CL', 6, 'CL0015'],
  ['12345', 'CL', 6, 'CL12345'],
  ['15', 'CL', null, 'CL15'],
  ['15', null, 6, '15'],
  ['', 'CL', 6, ''],
])('the customer code %j with %j and %j is %j', (typed, prefix, length, code) =>
  expect(fullClienteCode(typed, prefix, length)).toBe(code),
)

// Listing 2 shares the customer of 1, listing 3 its article, and listing 4 would match both but
// has no lines. The expected order follows the declaration of `ListClosureTypes`.
it('closes only listings with lines', () => {
  const open = [
    listin(),
    listin({ Id: 2, Articulo: named(6) }),
    listin({ Id: 3, Cliente: null }),
    listin({ Id: 4, Lineas: [] }),
  ]
  const idsToClose = (choice: ListClosureType, shown = open[0]!) =>
    listinesToClose(choice, shown, open).map(({ Id }) => Id)
  expect(Object.values(ListClosureTypes).map(choice => idsToClose(choice))).toEqual([
    [1],
    [1, 2],
    [1, 3],
    [1, 2, 3],
  ])
  // A listing without a customer matches none by customer, not even itself.
  expect(idsToClose(ListClosureTypes.Customer, open[2])).toEqual([])
})
