/*
 * Checks how the work of a line becomes bars, how the yields choose their look and where the time
 * axis changes its unit. The builders give two order lines at point 41 and one open stop, so the
 * cases differ only in situations, point or dates.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import { expect, it } from 'vitest'
import { chartPrecision, lineBars, pointBars, type LineWork, type Yields } from './calendarBars'

const END = '2024-05-07 05:59'
const FechaInicio = '2024-05-06T09:00:00'

/**
 * Each flag becomes one interval with its index as `Id`. The indices start again for each order
 * line, so bar ids need the order line's `Id` as well.
 */
const orderLine = (Id: number, ...productive: boolean[]) => ({
  Id,
  PuntoPaletizado: { Id: 41 },
  EnvasesReservadosLineaPedido: 0,
  EnvasesRestantesLineaPedido: 1,
  NroOperariosOptimos: 1,
  IntervalosAfectados: productive.map((Productivo, Id) => ({
    Id,
    Productivo,
    FechaInicio,
    FechaFin: FechaInicio,
  })),
})

/** The situations of order lines 1, 2... */
const workWith = (situations?: (number | null)[]): LineWork => ({
  estimation: { EstimacionTrabajoLineaPedido: [orderLine(1, true, false, true), orderLine(2, true)] },
  stops: [
    {
      Id: 9,
      LineaProduccion: { Id: 4 },
      LineaProduccionMotivoParada: null,
      FechaInicio,
      FechaFin: FECHA_VACIA,
    },
  ],
  yields: situations?.map((situation, n) => ({
    LineaPedidoVenta: { Id: n + 1 },
    LineaProduccionPedidoSituacion:
      situation === null ? null : { TipoLineaProduccionPedidoSituacion: situation },
  })) as Yields,
})

it('gives every bar of a row its own id, and an open stop the end of the window', () => {
  const bars = pointBars(workWith(), 41, END)
  expect(bars.map(({ id }) => id)).toEqual([
    'order-1-0',
    'shift_schedule_stop-1-1',
    'order-1-2',
    'order-2-0',
    'stop-9',
  ])
  expect(bars.at(-1)).toMatchObject({ startDate: '2024-05-06 09:00', endDate: END, stopOrder: 1 })
  expect(pointBars(workWith(), 42, END)).toEqual([])
  expect(lineBars({ ...workWith(), estimation: {} }, END)).toEqual([])
})

it.each([
  [undefined, 'unknown', 'unknown', 'unknown'],
  [[], 'planned', 'planned', 'planned'],
  [[null], 'unknown', 'planned', 'unknown'],
  [[1, 2], 'delayed', 'critical', 'critical'],
  [[null, 0], 'unknown', 'planned', 'planned'],
])('with the situations %j the orders are %s and %s, and their line %s', (situations, ...looks) => {
  const [first, , , second] = pointBars(workWith(situations), 41, END)
  expect([first, second, lineBars(workWith(situations), END)[0]].map(bar => bar?.look)).toEqual(looks)
})

// Exactly two days stay by hour, while one hour more counts as a third day. 5 July is 60 days
// away, the first count by month, and an empty end counts as 0 days.
it.each([
  ['2024-05-08 10:00', 'hour'],
  ['2024-05-08 11:00', 'day'],
  ['2024-07-05 10:00', 'month'],
  ['', 'hour'],
])('from 6 May 10:00 to "%s" the axis is by %s', (end, precision) => {
  expect(chartPrecision('2024-05-06 10:00', end)).toBe(precision)
})
