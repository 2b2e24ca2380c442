/*
 * Covers how two dates become one text: a range, a single day, and missing dates, where 1900-01-01
 * counts as missing too.
 */
import { expect, it } from 'vitest'
import { daysText } from './partTexts'

it.each([
  ['2025-03-05T08:00:00', '2025-03-07T17:00:00', '05/03/2025 — 07/03/2025'],
  ['2025-03-05T08:00:00', '2025-03-05T17:00:00', '05/03/2025'],
  ['2025-03-05T08:00:00', '1900-01-01T00:00:00', '05/03/2025'],
  [null, '2025-03-07T17:00:00', '07/03/2025'],
  [null, null, ''],
])('writes the days from %s to %s as "%s"', (first, last, text) => expect(daysText(first, last)).toBe(text))
