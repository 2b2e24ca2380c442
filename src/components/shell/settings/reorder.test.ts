/*
 * Checks that a move reorders the shown keys alone, also with hidden keys between them, a
 * duplicate or an index out of range.
 */
import { expect, it } from 'vitest'
import { reorder } from './reorder'

it.each([
  ['abcd', 'abcd', 0, 3, 'bcda'],
  ['abcd', 'abcd', 2, 1, 'acbd'],
  ['abcde', 'bde', 2, 0, 'aecbd'],
  ['abca', 'abc', 0, 1, 'bac'],
  ['abc', 'abc', 7, 0, 'abc'],
])('order %s, of which %s is shown: %i to %i gives %s', (order, shown, from, to, expected) =>
  expect(reorder([...order], [...shown], { from, to }).join('')).toBe(expected),
)
