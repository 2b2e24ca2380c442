/*
 * Checks the order of the groups, their members and their `group` value, with list positions
 * standing for the records.
 */
import { expect, it } from 'vitest'
import { groupByPath } from './accordionOptions'

// For 30, 4, 17, 4 the key 4 comes first, with positions 1 and 3. '07' has a leading zero, so it
// ranks as a name.
it.each([
  ['whole numbers in their order', [30, 4, 17, 4], [[1, 3], [2], [0]]],
  ['names as they come, after the numbers', ['b', 'a', '07', 2, 'b'], [[3], [0, 4], [1], [2]]],
  ['names that every object has', ['__proto__', 'constructor', '__proto__'], [[0, 2], [1]]],
  ['missing keys apart from null ones', [undefined, null, undefined], [[0, 2], [1]]],
])('groups by %s', (_, keys, positions) => {
  const lineas = keys.map((Id, position) => ({ position, Ubicacion: Id === undefined ? null : { Id } }))
  const groups = groupByPath(lineas, 'Ubicacion.Id')
  expect(groups.map(({ items }) => items.map(({ position }) => position))).toEqual(positions)
  for (const { group, items } of groups) expect(group).toBe(items[0]?.Ubicacion)
})
