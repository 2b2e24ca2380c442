/*
 * Checks reading signed tag bytes as a number in either byte order, and the way back.
 */
import { expect, it } from 'vitest'
import { tagIdOf, tagNumber } from './tagNumber'

it.each([
  [[-48, -109, -10, 32], false, 553030608],
  [[-48, -109, -10, 32], true, 3499357728],
  [[5], false, 5],
  [[1, 0, 2], true, 0x010002],
  [[-128, 97, 82, 67, 52, 37, 5], true, Number(0x80615243342505n)],
])('the id %j, reversed %s, reads %d', (id, reversed, number) => {
  expect(tagNumber(id, reversed)).toBe(number)
})

it('makes the id of a pretend tag', () => {
  expect(tagIdOf(553030608)).toEqual([-48, -109, -10, 32])
  // 1001 is 0x3e9, padded to 03e9; 0xe9 as a signed byte is -23.
  expect(tagIdOf(1001)).toEqual([-23, 3])
})
