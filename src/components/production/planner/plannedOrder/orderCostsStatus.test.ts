/*
 * Checks which costs status follows from the start and end dates of the real production part and
 * from the end of its last line. Earlier lines may be closed without effect, and a final date wins
 * even over a last line that is open.
 */
import { FECHA_VACIA as NONE } from '@tillora/common/entidad'
import { expect, it } from 'vitest'
import { order } from '@/js/productionPlanner/samples'
import { ORDER_COSTS_STATUSES, orderCostsStatusOf } from './orderCostsStatus'

const SET = '2024-05-06T09:00:00'

it.each([
  ['PENDING', SET, NONE, []],
  ['PENDING', NONE, SET, [NONE]],
  ['STARTED', SET, NONE, [SET, NONE]],
  ['PAUSED', SET, NONE, [SET]],
  ['FINISHED', SET, SET, [SET]],
  ['FINISHED', SET, SET, [NONE]],
] as const)('costs are %s from %s to %s with the ends %j', (status, FechaInicio, FechaFinal, ends) => {
  const ParteProduccion = {
    Id: 1,
    ParteProduccionReal: { Id: 1, FechaInicio, FechaFinal },
    LineasProduccion: ends.map(FechaFinReal => ({ FechaFinReal })),
  }
  expect(orderCostsStatusOf(order(1, { ParteProduccion }))).toBe(ORDER_COSTS_STATUSES[status])
})
