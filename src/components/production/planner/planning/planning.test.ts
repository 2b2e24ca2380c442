/*
 * Checks the planner's rules on sample orders: how dividing shares out pallets and ids, when an
 * output part counts as under way, and which plannings a dropped order goes before.
 */
import { expect, it } from 'vitest'
import { at, line, order } from '@/js/productionPlanner/samples'
import { targetWithinPoint } from './dragAndDrop'
import { divideOrder } from './planificationParts'
import { isManufacturing } from './unplanification'

it('divides an order, and a part of it again, under numbers that nothing else has', () => {
  const lists = {
    unfilteredPendingPlanifications: [order(57), order(7)],
    dividedPendingPlanifications: [],
    proposedPlanifications: [order(60)],
  }
  // divideOrder gives back only two of the three lists. The spread keeps the proposals, whose 60
  // makes the first new id 61 and the next 62.
  const once = { ...lists, ...divideOrder(lists, order(7), 2) }
  const twice = divideOrder(once, once.dividedPendingPlanifications[0]!, 1)

  // Order 7 goes from 5 pallets to 3, and its boxes, units and weight follow. The part of 2 is
  // then halved: 61 keeps 1 and still points to 7, while 62 points to 61.
  expect(twice).toMatchObject({
    unfilteredPendingPlanifications: [
      { Id: 57, CantidadPalet: 5 },
      {
        Id: 7,
        CantidadPalet: 3,
        NumeroEnvases: 120,
        Cantidad: 240,
        PesoNeto: 600,
        PlanificacionDividida: true,
      },
    ],
    dividedPendingPlanifications: [
      { Id: 61, CantidadPalet: 1, PesoBruto: 220, PlanificacionDivididaIdOrigen: 7 },
      { Id: 62, CantidadPalet: 1, PesoBruto: 220, PlanificacionDivididaIdOrigen: 61 },
    ],
  })
})

// The numbers are the order's own state, the number of points and the state at the sibling. In the
// first row the sibling is in production, yet with a single point only the order's own state
// counts.
it.each([
  ['stopped at its one point', 2, 1, 1, false],
  ['in production at its one point', 1, 1, 0, true],
  ['produced at its one point', 3, 1, 0, true],
  ['waiting, as at its other point', 0, 2, 0, false],
  ['waiting, but produced at its other point', 0, 2, 3, true],
  ['without a list of points', 1, undefined, 1, false],
] as const)('an order that is %s', (_, own, points, sibling, isUnderWay) => {
  const part = { Id: 8, PuntosPaletizadoProduccion: points && Array(points).fill({ Id: 1 }) }
  const both = [own, sibling].map(TipoEstado => order(1, { TipoEstado, ParteProduccionPrevistoSalida: part }))
  // Order 2 is in production but is not given part 8, so it must not make the waiting rows true.
  expect(isManufacturing(both[0]!, [...both, order(2, { TipoEstado: 1 })])).toBe(isUnderWay)
})

it.each([
  ['before the next one that is shown', 0, [504]],
  ['behind the last one that is shown, not behind the hidden ones', 1, [505, 506]],
])('an order is put %s', (_, index, before) => {
  const orders = [1, 2, 3, 4, 5, 6].map(Id => order(Id, at(11)))
  const shown = orders.filter(({ Id }) => [2, 4].includes(Id))
  const to = { productionLineId: 1, palletizingPointId: 11 }
  // Order 2 is the one that moves, which leaves 4 as the only other one shown. Index 0 is before
  // it; index 1 is behind it, hence before the hidden 5 and 6.
  expect(targetWithinPoint([line(1, shown)], [line(1, orders)], to, shown[0]!, index)).toEqual({
    ...to,
    before,
  })
})
