/*
 * Runs the rules for moving, splitting and merging proposed pallets, for finding a proposal again
 * after a move, and for sharing out a priority. The cases share one fixture: order 7 stands twice,
 * with 5 pallets at point 41 and 1 at point 42, and order 3 stands at point 51 for the same sale
 * line as order 7. Nothing alters the fixture between cases, so each starts from the same three
 * proposals.
 */
import { expect, it } from 'vitest'
import { at, line, order } from '@/js/productionPlanner/samples'
import { changeProposal, findProposal } from './changeProposal'
import { priorityShares } from './priorityShares'

const sameSale = { ...order(7).LineaPedidoVenta!, Id: 70 }
const proposals = [
  order(7, at(41)),
  order(7, { ...at(42), CantidadPalet: 1 }),
  order(3, { ...at(51), LineaPedidoVenta: sameSale }),
]

function change(pointId: number, quantity: number) {
  const productionLine = line(Math.floor(pointId / 10), [order(1)])
  const palletizingPoint = productionLine.PuntosDePaletizado!.find(({ Id }) => Id === pointId)!
  return changeProposal(proposals, proposals[0]!, { productionLine, palletizingPoint, quantity }, 99)
}

it.each([
  ['moves it whole', 52, 5, '7:5@52 7:1@42 3:5@51'],
  ['splits it, beside another line of the same sale', 51, 2, '7:3@41 7:1@42 3:5@51 99:2@51'],
  ['merges a part', 42, 2, '7:3@41 7:3@42 3:5@51'],
  ['merges all of it', 42, 5, '7:6@42 3:5@51'],
  ['leaves it where it is', 41, 5, '7:5@41 7:1@42 3:5@51'],
  ['refuses fewer at its own point', 41, 2, 'planner.proposal.restStays'],
  ['finds no more pallets than it has', 52, 6, '7:5@41 7:1@42 3:5@51'],
  ['refuses one pallet onto one', 42, 1, 'planner.proposal.singlePallet'],
])('a change of proposal %s', (_, pointId, quantity, outcome) => {
  const changed = change(pointId, quantity)
  // A refusal comes back as a message key in place of the list, and is compared as it is.
  const text = Array.isArray(changed)
    ? changed.map(one => `${one.Id}:${one.CantidadPalet}@${one.PuntoPaletizado?.Id}`).join(' ')
    : changed
  expect(text).toBe(outcome)
})

it('a moved proposal names its new line, and takes none of its cards along', () => {
  const moved = change(51, 5)[0]
  expect(moved).toMatchObject({ ParteProduccionPrevistoSalida: { LugarProduccion: { Id: 5 } } })
  expect(JSON.stringify(moved)).not.toContain('Planificaciones')
})

it('follows a moved proposal, but never takes the other one of its id for it', () => {
  // Order 3 is found at 51 although it is asked for at 41, because its id occurs once. Order 7
  // occurs twice, so its point has to match as well.
  expect(findProposal(proposals, order(3, at(41)))).toBe(proposals[2])
  expect(findProposal(proposals, order(7, at(42)))).toBe(proposals[1])
  expect(findProposal(proposals, order(7, at(52)))).toBeUndefined()
})

it('shares a priority out by weight', () => {
  const shares = (...weights: number[]) =>
    priorityShares(
      weights.map((Peso, n) => ({ Nombre: 'AB'[n]!, Peso })),
      10,
    ).map(Object.values)
  // Of a total weight of 3, B has 2: 66.67 percent, or 6.667 of the 10.
  expect(shares(1, 2)).toEqual([
    ['B', 66.67, 6.667],
    ['A', 33.33, 3.333],
  ])
  expect(shares(0)).toEqual([['A', 0, 0]])
})
