/*
 * Checks which planifications the two views show, and in what order, by comparing ids alone. The
 * samples give customer, product and reference the id of their order, so a filter on 2 points at
 * order 2.
 */
import { expect, it } from 'vitest'
import { at, line, order } from './samples'
import { linesView, pendingView, planificationsOf } from './views'

const NONE = { productionLinesIds: [], clientsIds: [], productsIds: [], references: [] }
const anonymous = order(3, { LineaPedidoVenta: null })

it.each([
  ['no warehouse', undefined, {}, {}],
  ['no filter', 1, {}, { 4: [1, 2, 3, 9], 5: [] }],
  ['a line, which takes its proposals with it', 1, { productionLinesIds: [5] }, { 5: [] }],
  ['a customer, which spares proposals and lines', 1, { clientsIds: [2] }, { 4: [2, 9], 5: [] }],
  [
    'two filters, which must both hold',
    1,
    { productsIds: [1, 2], references: ['R1', 'r2'] },
    { 4: [1, 9], 5: [] },
  ],
])('the lines view with %s', (_, warehouseId, filters, shown) => {
  const lines = [line(4, [order(1), order(2), anonymous]), line(5), line(6, [], 2)]
  const view = linesView(lines, warehouseId, { ...NONE, ...filters }, [order(9, at(42))])
  expect(Object.fromEntries(view.map(one => [one.Id, planificationsOf(one).map(({ Id }) => Id)]))).toEqual(
    shown,
  )
})

it.each([
  ['the latest part first, after its origin', {}, [], [7, 11, 10, 8]],
  ['parts last when their origin is filtered out', { clientsIds: [8] }, [], [8, 10, 11]],
  ['nothing that is proposed', {}, [order(7), order(11)], [10, 8]],
])('the pending view has %s', (_, filters, proposals, ids) => {
  // Each part goes right behind origin 7, so 11 pushes 10 back: 7, 10, 8 becomes 7, 11, 10, 8.
  const parts = [10, 11].map(Id => order(Id, { PlanificacionDivididaIdOrigen: 7 }))
  const view = pendingView([order(7), order(8)], parts, { ...NONE, ...filters }, proposals)
  expect(view.map(({ Id }) => Id)).toEqual(ids)
})
