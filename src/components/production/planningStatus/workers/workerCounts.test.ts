/*
 * Checks, against a clock fixed at 09:00, that an interval is active from its very start until
 * just before its end, and how a picked day and time are written as text.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { isActive, momentoOf } from './workerCounts'

const at = (time: string) => `2024-03-07T${time}:00`

test.each([
  ['open, begun just now', at('09:00'), '1900-01-01T00:00:00', true],
  ['open by the other null date', at('08:00'), '0001-01-01T00:00:00', true],
  ['ends later', at('08:00'), at('09:01'), true],
  ['ends just now', at('08:00'), at('09:00'), false],
  ['begins later', at('09:01'), '1900-01-01T00:00:00', false],
  ['has an unreadable end', at('08:00'), 'soon', false],
])('an interval that %s', (_, HoraInicio, HoraFin, expected) => {
  expect(isActive({ Id: 1, HoraInicio, HoraFin, NumeroTrabajadores: 3 }, dayjs(at('09:00')))).toBe(expected)
})

test('a picked moment has its day first, and ends in a blank', () => {
  // The Date constructor counts months from 0, so 2 is March and comes out as 3.
  expect(momentoOf(new Date(2024, 2, 7), '9:05')).toBe('7/3/2024 9:05 ')
})
