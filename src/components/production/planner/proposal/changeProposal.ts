import type { Planification } from '@tillora/common/production/planificador'
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { areSamePallets, withPallets } from '../planning/planificationParts'

interface Change {
  productionLine: LineaProduccion
  palletizingPoint: PuntoPaletizado
  quantity: number
}

/** Only the names of line and point: the records themselves hold every card of the line. */
function placedAt(proposal: Planification, { productionLine, palletizingPoint }: Change): Planification {
  const { Id, Codigo, Nombre, Almacen } = productionLine
  return {
    ...proposal,
    ParteProduccionPrevistoSalida: proposal.ParteProduccionPrevistoSalida && {
      ...proposal.ParteProduccionPrevistoSalida,
      LugarProduccion: { Id, Codigo, Nombre, Almacen },
    },
    PuntoPaletizado: {
      Id: palletizingPoint.Id,
      Nombre: palletizingPoint.Nombre,
      DescripcionCorta: palletizingPoint.DescripcionCorta,
      LineaProduccion: { Id },
    },
  }
}

/** The ERP may place one order at two points under one `Id`: then only the point tells them apart. */
export function findProposal(proposals: Planification[], { Id, PuntoPaletizado }: Planification) {
  const withId = proposals.filter(other => other.Id === Id)
  return withId.length === 1
    ? withId[0]
    : withId.find(other => other.PuntoPaletizado?.Id === PuntoPaletizado?.Id)
}

/**
 * Moves pallets of `current`, an entry of the list, to a point: onto the proposal of the same pallets there,
 * or whole, or as a new part with `newId`. Gives the list afterwards, which is the same one when nothing changes, or
 * the text that says why it cannot be done.
 */
export function changeProposal(
  proposals: Planification[],
  current: Planification,
  change: Change,
  newId: number,
) {
  const { palletizingPoint, quantity } = change
  const rest = current.CantidadPalet - quantity
  const target = proposals.find(
    other => other.PuntoPaletizado?.Id === palletizingPoint.Id && areSamePallets(other, current),
  )
  const staysAtPoint = current.PuntoPaletizado?.Id === palletizingPoint.Id
  if (target?.CantidadPalet === 1 && quantity === 1) return 'planner.proposal.singlePallet'
  if (staysAtPoint && rest > 0) return 'planner.proposal.restStays'
  if (staysAtPoint || !assignedLineOf(current) || rest < 0) return proposals

  const moved = withPallets(placedAt(current, change), quantity)
  if (!target && !rest) return proposals.map(other => (other === current ? moved : other))

  const others = proposals.flatMap(other => {
    if (other === current) return rest ? withPallets(current, rest) : []
    return other === target ? withPallets(target, target.CantidadPalet + quantity) : other
  })
  return target ? others : [...others, { ...moved, Id: newId }]
}
