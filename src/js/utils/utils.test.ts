/*
 * Pins the small helpers for quantities, dates, records, colours, marked text, reactive copies and
 * rounding, mostly through tables of inputs and results. Number reading and writing follow the
 * shared `locale`, so the same typed text can give different values. Tests that change the
 * language do it through that ref, and the time zone is stubbed for one test alone.
 */
import { findRecord, sameRecord } from '@tillora/common/entidad'
import { expect, it, onTestFinished, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { locale } from '@/js/i18n'
import { getContrastColor, highlight } from './color'
import { formatDate, formatDateToISO, isDateNull, toDate } from './date'
import { deepToRaw } from './deepToRaw'
import { formatNumber, parseQuantity, quantityHint, roundTo } from './number'

// With a decimal comma, "1.020" could be 1020 or a mistyped 1.02, so it gives null rather than a
// guess. "1.020.500" has two points, which can only group thousands, and "0.125" can only be a
// decimal.
it.each([
  [['12,5', ' 12.5 ', 12.5], 12.5],
  [['0', '0,', ',0'], 0],
  [['-3'], -3],
  [['1.020,5', '1,020.5', '1 020,5', '1020.500'], 1020.5],
  [['1,020', '1.02', '01.020'], 1.02],
  [['0.125'], 0.125],
  [['1.020.500'], 1020500],
  [['', ' ', ',', '12 kg', '1.020', '-12.500', '1.23,5', '1.234.5', '1,2,3', '1e3', '0x10', NaN, null], null],
])('reads the typed quantities %j as %j', (typed, expected) => {
  for (const text of typed) expect(parseQuantity(text)).toBe(expected)
})

// The second argument settles the unclear case: "1.200" is then 1200, while "1.2" has no group of
// three and stays a decimal.
it('reads a whole number in one way', () =>
  expect(['1.200', '-1.200', '1.2', '1200'].map(text => parseQuantity(text, true))).toEqual([
    1200, -1200, 1.2, 1200,
  ]))

it.each([
  ['en-GB', '1,020', null],
  ['en-GB', '1.020', 1.02],
  ['fr-FR', '1\u202f020', 1020],
  ['fr-FR', '1.020', 1.02],
] as const)('in %s, reads %j as %j', (language, typed, expected) => {
  const before = locale.value
  locale.value = language
  const outcome = [parseQuantity(typed), !!quantityHint(typed)]
  // Put back before the check, so that a failing row does not leave its language to the next ones.
  locale.value = before
  expect(outcome).toEqual([expected, expected === null])
})

it('writes numbers in the current language', () => {
  expect([formatNumber(1234.567), formatNumber(2, 2, 2), formatNumber(null)]).toEqual([
    '1.234,57',
    '2,00',
    '',
  ])
  locale.value = 'en-GB'
  expect(formatNumber(12345.678)).toBe('12,345.68')
})

it('takes dates without a zone as local time, west of Greenwich too', () => {
  // Lima is five hours behind UTC. A bare date read as UTC midnight would fall on the evening of
  // the 4th there.
  vi.stubEnv('TZ', 'America/Lima')
  onTestFinished(() => void vi.unstubAllEnvs())
  expect(toDate('2024-03-05').getDate()).toBe(5)
  expect(formatDate('2024-03-05T00:30:00', 'DD/MM HH:mm')).toBe('05/03 00:30')
  expect(formatDateToISO('2024-03-05T02:00:00Z')).toBe('2024-03-04T21:00:00.000')
})

it('knows what is no date', () => {
  const none = [null, '', 5, 'soon', '1900-01-01T00:00:00', '0001-01-01T00:00:00', new Date(NaN)]
  expect([...none, '2024-03-05T10:00:00', new Date()].filter(isDateNull)).toEqual(none)
  expect([formatDate(undefined, 'DD'), formatDate('soon', 'DD')]).toEqual(['', ''])
})

// An id of 0 counts as an id, so a plain truthiness test would not do.
it('compares records by their id, and never two missing ones', () => {
  expect([sameRecord({ Id: 0 }, { Id: 0 }), sameRecord(null, null), sameRecord({}, {})]).toEqual([
    true,
    false,
    false,
  ])
  expect(findRecord([{ Id: 1 }, { Id: 2, Nombre: 'B' }], { Id: 2 })?.Nombre).toBe('B')
})

it('picks a readable text colour', () => {
  expect(['#ffffff', '#000000', '00ff00', 'red'].map(getContrastColor)).toEqual([
    '#000',
    '#fff',
    '#000',
    '#fff',
  ])
})

// Square brackets stand for the highlighting span. The term is matched literally, as ".b (" would
// not even be a valid regular expression, and markup in the text comes out escaped.
it.each([
  ['Paletizado pal', 'pal', '[Pal]etizado [pal]'],
  ['a.b (axb)', '.b (', 'a[.b (]axb)'],
  ['<b>6</b>', '6', '&#60;b&#62;[6]&#60;/b&#62;'],
  ['a<b', '<', 'a[&#60;]b'],
])('marks in %s the term %s', (text, term, expected) => {
  expect(highlight(text, term)).toBe(
    expected.replaceAll('[', '<span class="highlighted-text">').replaceAll(']', '</span>'),
  )
})

it('copies reactive data so that it can be cloned', () => {
  const day = new Date(2024, 2, 5)
  const copy = deepToRaw(reactive({ lines: [ref(1), reactive({ day })], none: null }))
  // `structuredClone` throws on a proxy, so this also proves that no nested one is left.
  expect(structuredClone(copy)).toEqual({ lines: [1, { day }], none: null })
})

// 1.005 is stored slightly below its written value, so multiplying by 100 and rounding would give
// 1 instead of 1.01.
it.each([
  [0.125, 2, 0.13],
  [0.285, 2, 0.29],
  [1.005, 2, 1.01],
  [1.004, 2, 1],
  [0.999, 2, 1],
  [12345.675, 2, 12345.68],
  [1e-9, 2, 0],
  [10.1 - 10, 6, 0.1],
])('rounds %d to %d decimals', (value, decimals, rounded) => expect(roundTo(value, decimals)).toBe(rounded))
