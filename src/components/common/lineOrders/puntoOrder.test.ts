/*
 * Pins where `withMoved` puts an id among 1 to 4, including ids it does not find there.
 */
import { expect, it } from 'vitest'
import { withMoved } from './puntoOrder'

it.each([
  ['to its place', 3, [1, 2], '3 1 2 4'],
  ['behind all', 1, [], '2 3 4 1'],
  ['before the next one, once the first of them is finished', 4, [9, 2], '1 4 2 3'],
  ['anew', 5, [2], '1 5 2 3 4'],
])('moves a planning %s', (_, id, before, expected) =>
  expect(withMoved([1, 2, 3, 4], { id, before }).join(' ')).toBe(expected),
)
