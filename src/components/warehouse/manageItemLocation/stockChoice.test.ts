/*
 * Checks the arithmetic of choosing stock and the grouping of lines, on plain objects without a
 * screen or a store. Units are written as short texts, and the tables give the quantities expected
 * on every line, since one choice also changes other lines. The functions under test change the
 * lines they are given, so each case builds its own.
 */
import { expect, it } from 'vitest'
import { existencia, ubicacion } from '../testStock'
import {
  AjustarAcumulados,
  choose,
  chooseAmong,
  leavesLoadBehind,
  movedTo,
  UpdateCantidadFinal,
} from './stockChoice'
import { byUbicacion, byUnit, groupsOf } from './stockGroups'

/**
 * The letter that starts a word decides its article type, by which the code under test tells
 * pallet, containers and product apart.
 */
const TIPOS = { P: '0', E: '1', K: '2' } as const

/** "P1 E40 K500/2": a pallet, 40 containers, and 500 kilos of batch 2. */
const unitOf = (text: string) =>
  text.split(' ').map((word, Id) => {
    // "K500/2" gives 500 of batch 2, and "K500" falls back to batch 1. The position of the word
    // becomes the Id, so a choice can name its line by index.
    const [cantidad, partida = 1] = word.slice(1).split('/').map(Number)
    const Articulo = { Id, Codigo: word, Nombre: word, TipoArticulo: TIPOS[word[0] as keyof typeof TIPOS] }
    return UpdateCantidadFinal(
      existencia(Id, cantidad!, { Articulo, Partida: { Id: partida, Serie: 'P', Numero: partida } }),
    )
  })

// Choosing 30.9 containers is cut to 30, which takes 30 × 500 / 40 = 375 kilos. Of "P1 E3 K7", 5
// kilos need 5 × 3 / 7 = 2.14 containers, rounded up to 3; these are all there are, so the pallet
// goes too. A whole line takes its partner exactly, hence 10.005 and not 10.01.
it.each<[string, [line: number, quantity: number][], number[]]>([
  ['P1 E40 K500', [[2, 250]], [0, 20, 250]],
  ['P1 E40 K500', [[2, 500]], [1, 40, 500]],
  ['P1 E40 K500', [[1, 30.9]], [0, 30, 375]],
  [
    'P1 E40 K500',
    [
      [2, 500],
      [2, 0],
    ],
    [0, 0, 0],
  ],
  ['P1 E3 K7', [[2, 5]], [1, 3, 5]],
  ['P1 E40 K523.4', [[2, 523.4]], [1, 40, 523.4]],
  ['P1 E3 K10.005', [[1, 3]], [1, 3, 10.005]],
  ['P2 E40 K500', [[1, 30]], [0, 30, 375]],
  ['P1 K500', [[1, 0]], [0, 0]],
  ['P1 K500', [[1, 500]], [1, 500]],
  ['P1 E40 K0', [[2, Infinity]], [0, 0, 0]],
  ['P1 E20 K250 E16/2 K200/2', [[4, 100]], [0, 0, 0, 8, 100]],
  ['P1 E20 K250 E16/2 K200/2', [[2, 250]], [0, 20, 250, 0, 0]],
  ['P1 E20 E10 K250 K100', [[4, 100]], [0, 0, 10, 0, 100]],
  ['P1 E20 E10 K250 K100', [[1, 10]], [0, 10, 0, 125, 0]],
  [
    'P1 E20 K250 E16/2 K200/2',
    [
      [2, 250],
      [3, 16],
    ],
    [1, 20, 250, 16, 200],
  ],
])('on the unit %s, choosing %j takes %j', (text, choices, expected) => {
  // The choices are applied in turn to the same unit, so a later one starts from what the earlier
  // left.
  const unit = unitOf(text)
  for (const [line, quantity] of choices) AjustarAcumulados(unit[line]!, unit, quantity)
  expect(unit.map(({ Seleccion, checked }) => [Seleccion, checked])).toEqual(expected.map(n => [n, n > 0]))
})

// With 60, the shelf gets 30 and the second place 30. The shelf's 30 then move to the others: the
// second place is filled to 50.1, and the last gives the remaining 9.9.
it.each([
  [24, { 2: 24 }],
  [60, { 2: 50.1, 3: 9.9 }],
  [Infinity, { 2: 50.1, 3: 10 }],
  [0, {}],
])('fills up the shelf that has 30 of the goods with %d from the other places', (quantity, expected) => {
  const lineas = [30, 50.1, 10].map((cantidad, at) =>
    UpdateCantidadFinal(existencia(at + 1, cantidad, { Ubicacion: ubicacion(at + 1) })),
  )
  // Put first and with plenty of stock, so it would be drawn on if `movedTo` ignored the row test.
  const otherRow = UpdateCantidadFinal(existencia(9, 40, { Ubicacion: ubicacion(2) }))
  chooseAmong(lineas, quantity)
  const moved = movedTo(1, [otherRow, ...lineas], a => a.Id !== 9)
  expect(Object.fromEntries(moved.map(({ Id, Seleccion }) => [Id, Seleccion]))).toEqual(expected)
})

it('moves nothing in place of what was chosen at the destination itself', () => {
  const lineas = [1, 2].map(at => UpdateCantidadFinal(existencia(at, 30, { Ubicacion: ubicacion(at) })))
  choose(lineas[1]!, 24)
  expect(movedTo(2, lineas, () => true)).toEqual([])
})

// The containers of both batches count as the load: with 20 of 20 and 0 of 16 chosen, the pallet
// would still leave something behind.
it('asks about the pallet until the containers of all its batches go', () => {
  const unit = unitOf('P1 E20 E16/2')
  chooseAmong([unit[1]!], 20)
  expect(leavesLoadBehind(unit[0]!, unit)).toBe(true)
  chooseAmong([unit[2]!], 16)
  expect(leavesLoadBehind(unit[0]!, unit)).toBe(false)
})

// The decimal cases guard against floating point remainders: 10.1 - 10 must come out as 0.1.
// Negative stock gives nothing and does not raise what the next line has to supply.
it.each([
  [[10, 6], 12, [10, 2]],
  [[10, 6], 2.5, [2.5, 0]],
  [[10, 6], 20, [10, 6]],
  [[0.1, 0.2], 0.3, [0.1, 0.2]],
  [[10, 6], 10.1, [10, 0.1]],
  [[1.234, 1.2], Infinity, [1.234, 1.2]],
  [[-3, 6], 4, [0, 4]],
])('lines of %j share out %d as %j', (stock, quantity, expected) => {
  const lineas = stock.map((cantidad, id) => UpdateCantidadFinal(existencia(id, cantidad)))
  chooseAmong(lineas, quantity)
  expect(lineas.map(({ Seleccion }) => Seleccion)).toEqual(expected)
})

it('keeps pallet 7 apart from the loose line 7, and lines without a location last', () => {
  const lineas = [
    existencia(7, 1, { Ubicacion: null }),
    existencia(8, 1, { Ubicacion: ubicacion(2), UnidadContenedora: { Id: 7, NumeroSerie: 'S' } }),
    existencia(9, 1),
    existencia(10, 1, { Ubicacion: ubicacion(2) }),
  ].map(UpdateCantidadFinal)
  // The prefixes in `unitOf` keep them apart; by bare Id, the first two lines would fall into one
  // group.
  expect(groupsOf(lineas, byUnit)).toHaveLength(4)
  expect(groupsOf(lineas, byUbicacion).map(({ name, items }) => [name, items.map(({ Id }) => Id)])).toEqual([
    ['Ubicación 2', [8, 10]],
    ['Ubicación 1', [9]],
    ['', [7]],
  ])
})
