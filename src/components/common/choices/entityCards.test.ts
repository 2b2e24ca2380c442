/*
 * Checks how entries are grouped into cards and how a title is put together from names.
 */
import { expect, it } from 'vitest'
import { cardsOf, titleOf, type EntitySelectionItem } from './entityCards'

// The numbers are the counts per card, in list order. Having an `Id` property decides, even a null
// one, so A and B share a card.
it.each<[string, EntitySelectionItem[], number[]]>([
  ['by id', [{ Id: 1, Codigo: 'A' }, { Id: 2, Codigo: 'A' }, { Id: 1 }], [2, 1]],
  ['by code without an id', [{ Codigo: 'A' }, { Codigo: 'A' }, { Codigo: 'B' }], [2, 1]],
  [
    'by id even when it is null',
    [
      { Id: null, Codigo: 'A' },
      { Id: null, Codigo: 'B' },
    ],
    [2],
  ],
  ['never an id as a code', [{ Id: 1 }, { Codigo: 1 }], [1, 1]],
])('counts entries %s', (_, entries, counts) => {
  expect(cardsOf(entries).map(({ count }) => count)).toEqual(counts)
})

// A single name reads the literal key with the dot, hence "entero". Among several, the third level
// is cut off, and parts without a value leave no separator behind.
it.each([
  [[], ''],
  [['Articulo.Nombre'], 'entero'],
  [['Articulo.Nombre.sobra', 'Codigo'], 'Lechuga - C1'],
  [['Codigo', '.Nombre', 'Marca.Nombre'], 'C1'],
])('makes the title of %j', (names, title) => {
  const entry = { Codigo: 'C1', Articulo: { Nombre: 'Lechuga' }, 'Articulo.Nombre': 'entero' }
  expect(titleOf(entry, names, ' - ')).toBe(title)
})
