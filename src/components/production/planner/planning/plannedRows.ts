import type { Planification } from '@tillora/common/production/planificador'
import type { ErpSteps, ReadOptions } from '@/composables/useErpCall'
import { callFetchPlanificationsBySalesOrderLine } from '@/js/services/production/planner/planifications'
import type { PointPlace } from './dragAndDrop'

/** All plannings of its order line, wherever they are. */
export const readPlanned = (steps: ErpSteps, planification: Planification, options: ReadOptions) =>
  steps.read(() => callFetchPlanificationsBySalesOrderLine(planification.LineaPedidoVenta!.Id), options)

export const plannedAt = (planned: Planification[], { palletizingPointId }: PointPlace) =>
  planned.find(({ PuntoPaletizado }) => PuntoPaletizado?.Id === palletizingPointId)

export const isSamePlanning = (a: Planification, b: Planification) =>
  a.IdPartesProduccionPrevistoSalidaPuntoPaletizado === b.IdPartesProduccionPrevistoSalidaPuntoPaletizado
