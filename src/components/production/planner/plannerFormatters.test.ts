/*
 * Checks the titles, departure dates and short weights shown on cards, and where a working day
 * ends.
 */
import { expect, it } from 'vitest'
import { order } from '@/js/productionPlanner/samples'
import { endOfWorkingDay } from '@/js/utils/workingDay'
import {
  getPlanificationCompactNetWeight,
  getPlanificationDepartureDate,
  getPlanificationTitle,
} from './plannerFormatters'

const sale = { Id: 1, Serie: null, Numero: 1523, Cliente: null }

// Order 0 is still part of the title, a date in year 1 counts as not set and gives way to that of
// the sale, and without a sale the title is empty.
it.each([
  [{ Orden: 0, PedidoVenta: { ...sale, Serie: 'A' } }, 'A/1523-0', '—'],
  [
    { FechaSalida: '0001-01-01T00:00:00', PedidoVenta: { ...sale, FechaSalida: '2024-05-06T19:30:00' } },
    '/1523',
    '06/05/2024 19:30',
  ],
  [{ Orden: 2, FechaSalida: '2024-05-07T08:00:00' }, '', '07/05/2024 08:00'],
])('names the order line %j and finds its departure', (line, title, departure) => {
  const planification = order(1, { LineaPedidoVenta: { Id: 1, ...line } })
  expect([getPlanificationTitle(planification), getPlanificationDepartureDate(planification)]).toEqual([
    title,
    departure,
  ])
})

// The space at the end stays because these samples have no unit.
it('shortens a weight, 0 too, but invents none', () => {
  const weights = [1250, 0, null].map(PesoNeto => getPlanificationCompactNetWeight(order(1, { PesoNeto })))
  expect(weights).toEqual([expect.stringMatching(/^1,3\smil $/), '0 ', undefined])
})

// With a start at 6, 03:40 still belongs to the day before and ends at 05:59:59 on the same date,
// while 06:00 sharp opens a new day.
it.each([
  ['10:15', 6, '07T05:59:59'],
  ['06:00', 6, '07T05:59:59'],
  ['03:40', 6, '06T05:59:59'],
  ['00:30', 0, '06T23:59:59'],
])('at %s the working day that starts at %i ends on %s', (time, hour, end) => {
  expect(endOfWorkingDay(new Date(`2024-05-06T${time}`), hour)).toEqual(new Date(`2024-05-${end}`))
})
