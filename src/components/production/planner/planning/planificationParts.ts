import { sameRecord } from '@tillora/common/entidad'
import type { Planification } from '@tillora/common/production/planificador'
import { assignedLineOf } from '@/js/productionPlanner/views'

/** The same order line with another number of pallets. Boxes follow from the pallets; weights are in proportion. */
export function withPallets(planification: Planification, CantidadPalet: number): Planification {
  const scaled = (weight: number | null | undefined) =>
    weight == null ? weight : (CantidadPalet * weight) / planification.CantidadPalet
  const NumeroEnvases = CantidadPalet * planification.CantidadEnvasesPorPalet
  return {
    ...planification,
    CantidadPalet,
    NumeroEnvases,
    Cantidad: NumeroEnvases * planification.UnidadesPorEnvase,
    PesoBruto: scaled(planification.PesoBruto),
    PesoNeto: scaled(planification.PesoNeto),
  }
}

interface Lists {
  unfilteredPendingPlanifications: Planification[]
  dividedPendingPlanifications: Planification[]
  proposedPlanifications: Planification[]
}

/** Above every number in use: the pending column hides whatever has the `Id` of a proposal. */
export const unusedId = (lists: Lists) =>
  [
    ...lists.unfilteredPendingPlanifications,
    ...lists.dividedPendingPlanifications,
    ...lists.proposedPlanifications,
  ].reduce((highest, { Id }) => Math.max(highest, Id), 0) + 1

/** A proposal without production order has an output part of `Id` 0. */
const partIdOf = ({ ParteProduccionPrevistoSalida: part }: Planification) => part?.Id || 0

/** Whether the ERP holds the two as one: same order line, same output part. */
export const areSamePallets = (a: Planification, b: Planification) =>
  !!a.LineaPedidoVenta && a.LineaPedidoVenta.Id === b.LineaPedidoVenta?.Id && partIdOf(a) === partIdOf(b)

export const totalPallets = (list: Planification[]) => list.reduce((sum, one) => sum + one.CantidadPalet, 0)

const ofOrderLine = (list: Planification[], { LineaPedidoVenta }: Planification) =>
  list.filter(other => sameRecord(other.LineaPedidoVenta, LineaPedidoVenta))

/** Waiting on its production line. Once some are planned, the ERP may give the rest another output part. */
export const palletsIn = (list: Planification[], planification: Planification) =>
  totalPallets(
    ofOrderLine(list, planification).filter(
      other => assignedLineOf(other)?.Id === assignedLineOf(planification)?.Id,
    ),
  )

/** On any production line: a proposal names one that its pallets may not have yet. */
export const palletsOfOrderLine = (list: Planification[], planification: Planification) =>
  totalPallets(ofOrderLine(list, planification))

/** Whether some of a proposal's pallets, pending when they were `shown`, are no longer so `now`. */
export const isOvertaken = (proposal: Planification, shown: Planification[], now: Planification[]) =>
  palletsOfOrderLine(now, proposal) < palletsOfOrderLine(shown, proposal)

/** Splits `pallets` off a pending planification. Gives the two lists as they are afterwards. */
export function divideOrder(lists: Lists, planification: Planification, pallets: number) {
  const marked = { ...planification, PlanificacionDividida: true }
  const rest = withPallets(marked, marked.CantidadPalet - pallets)
  const part = {
    ...withPallets(marked, pallets),
    Id: unusedId(lists),
    PlanificacionDivididaIdOrigen: marked.Id,
  }
  const withRest = (list: Planification[]) => list.map(other => (other.Id === rest.Id ? rest : other))
  return {
    unfilteredPendingPlanifications: withRest(lists.unfilteredPendingPlanifications),
    dividedPendingPlanifications: [...withRest(lists.dividedPendingPlanifications), part],
  }
}
