/*
 * Checks the order of a point's plannings after a drop, with all cards shown, with some hidden by
 * a filter, and with a proposal among them.
 */
import { expect, it } from 'vitest'
import { order } from '@/js/productionPlanner/samples'
import { reorderedIds } from './pointOrder'

const all = [1, 2, 3, 4].map(Id => order(Id))
/**
 * Shares Id 1 with a planned order, so the Id alone cannot tell them apart.
 */
const proposal = order(1, {
  PropuestoParaPlanificacion: true,
  IdPartesProduccionPrevistoSalidaPuntoPaletizado: 0,
})

it.each([
  ['all are shown', all, 2, 0, [503, 501, 502, 504]],
  ['a filter hides two, which keep their places', [all[1]!, all[3]!], 3, 0, [501, 504, 503, 502]],
  ['it is dropped behind a proposal with its own number', [...all, proposal], 0, 4, [502, 503, 504, 501]],
])('the sequence of a point when %s', (_, shown, moved, newIndex, ids) => {
  expect(reorderedIds(all, shown, all[moved]!, newIndex)).toEqual(ids)
})
