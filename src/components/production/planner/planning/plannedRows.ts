/*
 * Reads the plannings of an order line from the ERP and narrows lists of plannings to one
 * palletizing point or one planning. The filters work on lists already read, so callers can read
 * once and then pick or add up what they need.
 */
import { sameRecord } from '@tillora/common/entidad'
import type { Planification } from '@tillora/common/production/planificador'
import type { ErpSteps, ReadOptions } from '@/composables/useErpCall'
import { callFetchPlanificationsByProductionLines } from '@/js/services/production/planner/planifications'
import type { PointPlace } from './dragAndDrop'
import { totalPallets } from './planificationParts'

/** The plannings of its order line on these production lines, from where the cards have them. */
export async function readPlanned(
  steps: ErpSteps,
  { LineaPedidoVenta }: Planification,
  lineIds: number[],
  options: ReadOptions,
) {
  const planned = await steps.read(() => callFetchPlanificationsByProductionLines(lineIds), options)
  // Undefined means that the read gave nothing, an empty list that nothing is planned:
  // deletePlanification relies on the difference.
  return planned?.filter(one => sameRecord(one.LineaPedidoVenta, LineaPedidoVenta))
}

export const lineIdOf = ({ PuntoPaletizado }: Planification) => PuntoPaletizado?.LineaProduccion?.Id ?? 0

export const plannedAt = (planned: Planification[], { palletizingPointId }: PointPlace) =>
  planned.filter(({ PuntoPaletizado }) => PuntoPaletizado?.Id === palletizingPointId)

export const palletsAt = (planned: Planification[], place: PointPlace) =>
  totalPallets(plannedAt(planned, place))

/**
 * Two plannings without this id would count as the same, so check that it is there first.
 */
export const isSamePlanning = (a: Planification, b: Planification) =>
  a.IdPartesProduccionPrevistoSalidaPuntoPaletizado === b.IdPartesProduccionPrevistoSalidaPuntoPaletizado
