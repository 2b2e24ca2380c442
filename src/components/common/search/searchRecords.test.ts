/*
 * Checks how a record becomes text for display, for the list's filter and for comparison with a
 * search. The first tests share one record whose zero, null and nested values show where the
 * functions differ. The later ones set typed text, matched loosely and in part, against scanned
 * codes, which must match whole.
 */
import { expect, it } from 'vitest'
import { displayText, filterTextOf, recordsContaining, subtitlesOf } from './searchRecords'
import type { SearchListProps } from './searchTypes'

const line = { Codigo: 7, Bultos: 0, Tramo: 'A - B', Sujeto: { Nombre: 'Ana' }, Marca: null }
const list: SearchListProps<typeof line> = {
  propertyEntityShownListTitle: 'Codigo',
  propertyEntityShownListSubtitle: ['Tramo', 'Bultos', 'Sujeto.Nombre'],
}

// A missing value keeps its separator: `Marca.Nombre` adds a blank and nothing else, hence the two
// blanks before the 0.
it('joins nested and missing values by their separators, else by a blank', () => {
  expect(displayText(line, ['Codigo', 'Sujeto.Nombre', 'Marca.Nombre', 'Bultos'], ['-'])).toBe('7-Ana  0')
})

// Unlike in `displayText`, a zero gives an empty text here, so `Bultos` shows nothing. Two labels
// for three subtitles would be ambiguous, and none is used.
it.each([
  [
    ['De:', 'A:', 'Por:'],
    ['De: A - B', '', 'Por: Ana'],
  ],
  [
    ['De:', 'A:'],
    ['A - B', '', 'Ana'],
  ],
])('labels the subtitles only when each has a label: %j', (prePropertyEntityShownListSubtitle, shown) => {
  const subtitles = subtitlesOf(line, { ...list, prePropertyEntityShownListSubtitle })
  expect(subtitles.map(({ label, text }) => text && `${label ?? ''} ${text}`.trim())).toEqual(shown)
})

it('filters only by the parts that are named', () => {
  expect(filterTextOf(line, list)).toBe('7\nA - B')
  // A subtitle that does not exist gives an empty line, which the final trim removes.
  expect(filterTextOf(line, { ...list, searchIn: ['.subtitle2', '.subtitle9'] })).toBe('ANA')
})

it('finds what is typed without its accents or with a blank behind it, but no other scanned code', () => {
  const [limon, enye] = [{ Nombre: 'Limón Fino' }, { Nombre: 'Ñ-1' }]
  expect(recordsContaining([limon, enye], 'Nombre', 'limon')).toEqual([limon])
  expect(recordsContaining([limon, enye], 'Nombre', 'fino ')).toEqual([limon])
  // Typed, N-1 would match Ñ-1, since the tilde is stripped. Scanned codes are only put in upper
  // case, so the two stay different.
  expect(recordsContaining([limon, enye], 'Nombre', 'N-1', true)).toEqual([])
  expect(filterTextOf(limon, { propertyEntityShownListTitle: 'Nombre' })).toBe('LIMON FINO')
})

it('takes a scanned code only whole', () => {
  const [cam1, cam10] = [{ Codigo: 'CAM-1' }, { Codigo: 'CAM-10' }]
  expect(recordsContaining([cam1, cam10], ['Codigo'], 'cam-1')).toEqual([cam1, cam10])
  expect(recordsContaining([cam1, cam10], ['Codigo'], 'CAM-1', true)).toEqual([cam1])
  expect(recordsContaining([cam10], ['Codigo'], 'CAM-1', true)).toEqual([])

  // `CodigoBarras` is compared for scanned codes without being named in the paths; one digit fewer
  // finds nothing.
  const labelled = { Codigo: 'CAM-2', CodigoBarras: '3000000003' }
  expect(recordsContaining([cam1, labelled], ['Codigo'], '3000000003', true)).toEqual([labelled])
  expect(recordsContaining([cam1, labelled], ['Codigo'], '300000000', true)).toEqual([])
})
