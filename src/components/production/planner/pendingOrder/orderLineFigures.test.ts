/*
 * Checks the time a history row predicts for a number of containers, and how planned pallets are
 * summed by line.
 */
import { expect, it } from 'vitest'
import { at, order } from '@/js/productionPlanner/samples'
import { distributionByLine, historyItem } from './orderLineFigures'

// Without operators the crew counts as 1: 100 * 60 / 33 is 181.8, cut to 181 minutes, or 03:01. A
// rate of 0 gives no time.
it.each([
  [500, 50, 2, '05:00 h.'],
  [100, 33, null, '03:01 h.'],
  [41, 10, 1, '04:06 h.'],
  [800, 30, 1, '26:40 h.'],
  [0, 10, 1, '00:00 h.'],
  [100, 0, 1, '—'],
])('%i containers at %i an hour with %s operators take %s', (containers, rate, operators, time) => {
  const row = { MediaEnvaseHoraOperario: rate, NroOperariosOptimos: operators }
  expect(historyItem(row, containers).remainingTime).toBe(time)
})

it('adds up the pallets of each line', () => {
  const planned = [at(71), at(31), at(72), {}].map(place =>
    order(1, { ...place, CantidadPalesTotalesDeLaLineaPedido: 20 }),
  )
  expect(distributionByLine(planned)).toMatchObject([
    { Id: 3, pallets: 5, total: 20 },
    { Id: 7, pallets: 10, total: 20 },
  ])
})
