/*
 * Checks the two parts of `nextMarcaje` that work without the ERP: `turnedInto`, by a table of
 * situations written as short texts that `on` parses, and `nextOf`, by times out of order.
 */
import type { Asignacion, MarcajeCerco } from '@tillora/common/production/presencia'
import { expect, it } from 'vitest'
import { nextOf, turnedInto } from './nextMarcaje'

const NAMES = ['packing', 'resting', 'presence']
const named = (name: string) => ({ Id: NAMES.indexOf(name), Codigo: name, Nombre: name })

/** "packing 1": on line 1. */
function on(text: string): Asignacion {
  const [name, line] = text.split(' ')
  const LineaProduccion = line ? { Id: Number(line), Codigo: line, Nombre: line } : null
  return { ActividadProduccion: named(name!), LineaProduccion }
}

// The columns are now, instead, next and the result. In the first row `packing 1` is missing from
// now but present in instead, so it becomes an end; where both sides agree, the result is
// undefined.
it.each([
  ['a break that was worked through', 'resting 1', 'packing 1', 'packing 1', 'end'],
  ['the beginning of what was ended', 'packing 1', 'presence', 'packing 1', 'beginning'],
  ['an end before another beginning', '', 'packing 1', 'packing 1', 'end'],
  ['a break after an end', 'resting 1', '', 'packing 1', undefined],
  ['a break on the way home', 'resting 1', 'packing 1', 'presence', undefined],
  ['work between two passages of the gate', 'presence, packing 1', 'presence', 'presence', undefined],
  ['a break on the way to another line', 'resting 1', 'packing 1', 'packing 2', undefined],
])('what the next clocking becomes without %s', (_, now, instead, next, into) => {
  // Splitting an empty text would give one nameless assignment, so it becomes an empty list here.
  const all = (texts: string) => (texts ? texts.split(', ').map(on) : [])
  expect(turnedInto(on(next) as MarcajeCerco, all(now), all(instead))).toBe(into)
})

it('finds the next clocking in any order', () => {
  const marcajes = ['08:00', '06:10', '06:00'].map(time => ({ FechaHora: `2027-01-15T${time}:00` }))
  const nextAfter = (time: string) =>
    nextOf(marcajes as MarcajeCerco[], new Date(`2027-01-15T${time}`))?.FechaHora.slice(11, 16)
  // Later means strictly later: 06:00 gives 06:10, not itself, and 08:00 has nothing after it.
  expect(['05:00', '06:00', '07:00', '08:00'].map(nextAfter)).toEqual(['06:00', '06:10', '08:00', undefined])
})
