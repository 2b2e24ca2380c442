/*
 * Checks the countdown of a stop at its edges, each case with its own clock time in May 2024.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import { expect, it } from 'vitest'
import { remainingTimeOf } from './stopTimes'

// Without an end the count runs to 06:00 of the next calendar day, so passing midnight makes it
// jump: 6.5 hours at 23:30, but 29.5 at 00:30.
it.each([
  ['not begun', '05T09:00', '2024-05-08T00:00:00', 6, '—'],
  ['two days and two hours from its end', '06T10:00', '2024-05-08T12:00:00', 6, '50:00:00'],
  ['over', '06T10:00', '2024-05-06T10:00:00', 6, null],
  ['without end, before midnight', '06T23:30', FECHA_VACIA, 6, '06:30:00'],
  ['without end, after midnight', '07T00:30', FECHA_VACIA, 6, '29:30:00'],
  ['without end or start hour', '06T10:00', null, null, '—'],
])('a stop that is %s', (_, now, FechaFin, startHour, remaining) => {
  const stop = {
    Id: 1,
    LineaProduccion: { Id: 1 },
    LineaProduccionMotivoParada: null,
    FechaInicio: '2024-05-06T00:00:00',
    FechaFin,
  }
  expect(remainingTimeOf(stop, new Date(`2024-05-${now}`), startHour)).toBe(remaining)
})
