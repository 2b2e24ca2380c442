/*
 * Checks the wording at the edges between units, before and after the date, and the empty result
 * for unreadable dates.
 */
import { expect, test } from 'vitest'
import { timeSince } from './timeSince'

const SYNC = String(new Date(2025, 0, 10, 12))
const after = (seconds: number) => Date.parse(SYNC) + seconds * 1000

// Flooring sets the half seconds apart: 0.5 becomes 0, which is now, while -0.5 becomes -1, a
// second ahead.
test.each([
  [0.5, 'Ahora mismo'],
  [1, 'hace 1 segundos'],
  [119, 'hace 1 minuto'],
  [3599, 'hace 59 minutos'],
  [86_400, 'ayer'],
  [1_209_600, 'hace 2 semanas'],
  [29_030_399, 'hace 11 meses'],
  [5_806_080_000, 'hace 2 centuries'],
  [58_060_800_000, SYNC],
  [-0.5, 'dentro de 1 segundos'],
  [-3600, 'dentro de una hora'],
  [-259_200, 'dentro de 3 días'],
])('%d seconds after the earlier date it is "%s"', (seconds, text) =>
  expect(timeSince([String(new Date(after(9e6))), SYNC], after(seconds))).toBe(text),
)

test.each(['', 'nunca'])('there is no text with the date "%s"', other =>
  expect(timeSince([SYNC, other])).toBe(''),
)
