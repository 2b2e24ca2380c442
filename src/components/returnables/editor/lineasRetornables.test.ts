/*
 * Pins how edits to returnable lines are combined with what the ERP holds by the time they are
 * saved, and how forms, balances and departure times derive from a record. The small builders
 * below make lines, orders and an earlier delivery, and each case overrides just the values it is
 * about. Most cases compare three states of the same lines: as they were read, as edited here and
 * as they are now.
 */
import type {
  LineaRetornable,
  PedidoArticuloRetornable,
  PedidoArticuloRetornableLinea,
} from '@tillora/common/sales/retornables'
import { expect, it, vi } from 'vitest'
import { getAccountLabel, getOrderState, isReturnableOrder } from '../retornable'
import {
  balancesOf,
  cantidadOf,
  formOf,
  judgedIn,
  lineaOf,
  mergedLineas,
  withConceptos,
} from './lineasRetornables'
import { movedTo, transporteOf } from './transporte'

const linea = (values: Partial<PedidoArticuloRetornableLinea>) =>
  ({
    Id: 1,
    PedidoArticuloRetornable: null,
    Cantidad: 9,
    CantidadServida: 2,
    ...values,
  }) as PedidoArticuloRetornableLinea
const pedido = (...Lineas: PedidoArticuloRetornableLinea[]): PedidoArticuloRetornable => ({
  Id: 1,
  Fecha: '2024-05-03T00:00:00',
  CuentaInventarioRetornable: null,
  Lineas,
})
const Servido = [
  {
    LineaMovimientoArticuloRetornable: {
      Concepto: 'served',
      MovimientoArticRetornables: { Id: 4, FechaSalida: '2024-05-02T14:35:00' },
    },
  },
]

it('an order without account is still an order', () =>
  expect([isReturnableOrder(pedido()), getAccountLabel(pedido())]).toEqual([true, null]))

it.each([
  [[], 0],
  [[3, 3], 3],
  [[2], 2],
  [[0, 2], 1],
  [[2, 3], 1],
])('lines in %j make an order %i', (estados, estado) =>
  expect(getOrderState(pedido(...estados.map(EstadoLinea => linea({ EstadoLinea }))))).toBe(estado),
)

it("an order's concepts survive the balance reply, those of added lines by position", () => {
  // The first line has no concept of its own and falls back to that of its delivery. In the second
  // the empty string counts as its own and hides "served".
  const posted = pedido(
    linea({ Servido }),
    linea({ Id: 2, Servido, Concepto: '' }),
    linea({ Id: 0, Concepto: 'a' }),
    linea({ Id: 0, Concepto: 'b' }),
  )
  const returned = pedido(...[1, 2, 0, 0].map(Id => linea({ Id })))
  expect(withConceptos(returned, posted).Lineas?.map(({ Concepto }) => Concepto)).toEqual([
    'served',
    '',
    'a',
    'b',
  ])
})

it("an order's line keeps what was ordered; one added to it is served as it is edited", () => {
  // The existing line keeps its 9 ordered while 5 are served. The added line has no order behind
  // it, so editing it from 5 to 7 moves both quantities.
  const form = { ...formOf(undefined, null), cantidad: 5 }
  expect(lineaOf(form, true, linea({}))).toMatchObject({ Cantidad: 9, CantidadServida: 5 })
  expect(lineaOf({ ...form, cantidad: 7 }, true, lineaOf(form, true))).toMatchObject({
    Id: 0,
    Cantidad: 7,
    CantidadServida: 7,
  })
})

it.each([
  ['nothing edited', [], 150, [150]],
  ['this delivery comes on top of the others', [1], 160, [210]],
  ['also beyond what was ordered', [1], 290, [340]],
  ['but the rest is what is left by now', [1], 300, [300]],
])("an order's lines after another tablet has served some: %s", (_, edited, here, expected) => {
  // The page read 100 served and the ERP has 150 by now. Entering 160 means 60 more, so 150 + 160
  // - 100 = 210. Entering 300 completes the order, so the total stays 300 instead of becoming 350.
  const served = (CantidadServida: number) => [linea({ Cantidad: 300, CantidadServida })]
  const Almacen = { Id: 9, Codigo: 'A9', Nombre: '' } // The page's own, where the ERP's lines have another.
  const local = served(here).map(linea => ({ ...linea, Almacen }))
  const merged = mergedLineas(served(150), served(100), local, new Set(edited))
  expect(merged.map(cantidadOf)).toEqual(expected)
  expect(merged[0]?.Almacen).toEqual(Almacen)
})

it.each([
  ['a part of the order', 250, 200, false],
  ['the rest of it', 300, 200, true],
  ['what may be the same delivery', 250, 250, true],
  ['nothing but a concept', 100, 200, false],
])('serving %s', (_, here, now, isRefused) => {
  const served = (CantidadServida: number) => [linea({ Cantidad: 300, CantidadServida })]
  // Entering 250 over 100 is a part, judged by the 100 first read, so another tablet's 200 changes
  // nothing. A rest, or a total that the ERP already shows, is judged by the ERP's present
  // quantity, which then differs from 100.
  const judgedBy = judgedIn(served(100), served(here), new Set([1]))
  const [before, after] = [100, now].map(cantidad => Object.values(judgedBy(pedido(...served(cantidad)))))
  expect(after).toEqual(isRefused ? [now] : before)
})

it("a movement's lines keep what was edited, deleted and added here, and all else as it is now", () => {
  const of = (Id: number, Cantidad: number) => ({ Id, Cantidad }) as LineaRetornable
  const before = [of(1, 1), of(2, 2), of(3, 3)]
  const merged = mergedLineas(
    [of(1, 9), of(2, 9), of(3, 9), of(4, 9)],
    before,
    [of(1, 1), of(2, 5), of(0, 7)],
    new Set([2]),
  )
  expect(merged.map(({ Id }) => Id)).toEqual([1, 2, 4, 0])
  expect(merged.map(cantidadOf)).toEqual([9, 5, 9, 7])
})

it('each article has one balance', () => {
  const Articulo = { Id: 1, Codigo: '', Nombre: '' }
  expect(
    balancesOf([linea({ Articulo: null }), linea({ Id: 2, Articulo }), linea({ Id: 3, Articulo })]).map(
      ({ Id }) => Id,
    ),
  ).toEqual([2])
})

it('an order departs on its day, its second delivery now; a day or a time changes only its own part', () => {
  // The clock is fixed so that "now" can be compared exactly: the order with a delivery departs at
  // 14:35, the one without on its own date at midnight.
  vi.setSystemTime(new Date(2024, 4, 2, 14, 35))
  const { salida } = transporteOf(pedido(linea({ Servido })))
  expect([salida, transporteOf(pedido()).salida]).toEqual([new Date(), new Date(2024, 4, 3)])
  vi.useRealTimers()
  expect(movedTo(salida, null, '7:05')).toEqual(new Date(2024, 4, 2, 7, 5))
  expect(movedTo(salida, new Date(2024, 5, 1))).toEqual(new Date(2024, 5, 1, 14, 35))
  // The very same Date object comes back when the time is unchanged or unreadable. The empty text
  // gives hour 0 but no minute, which makes the moment invalid.
  for (const time of ['14:35', '', 'x:y']) expect(movedTo(salida, null, time)).toBe(salida)
})
