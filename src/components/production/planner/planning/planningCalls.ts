import type { Planification } from '@tillora/common/production/planificador'
import { toastConnectionFailed, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { callFetchPlanificationsBySalesOrderLine } from '@/js/services/production/planner/planifications'
import {
  callEliminarPedidoPlanificadoEnPuntoPaletizado,
  callPlanificarPedidoEnPuntoPaletizado,
} from '@/js/services/traceability/gestionPedidos/planificacion'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { refuseUnsent, writeAndTell, writeOnceAndTell, type Outcome, type WriteTexts } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { callPending } from '../useProductionPlanner'
import type { PointPlace } from './dragAndDrop'
import { isOvertaken } from './planificationParts'

const planningTexts = (planification: Planification): WriteTexts => ({
  preloader: t('planner.plan.planning', { title: getPlanificationTitle(planification) }),
  done: t('planner.plan.done'),
  failed: t('planner.plan.failed'),
})

const unplanningTexts = (): WriteTexts => ({
  preloader: t('planner.unplan.unplanning'),
  done: t('planner.unplan.done'),
  failed: t('planner.unplan.failed'),
})

/** Why it cannot be planned there, as far as the device can tell. */
function knownRefusal(planification: Planification, to: PointPlace, quantity: number, failed?: string) {
  if (!planification.LineaPedidoVenta?.Id || !to.productionLineId || !to.palletizingPointId || !quantity)
    return failed
  const assigned = assignedLineOf(planification)
  if (assigned && assigned.Id !== to.productionLineId)
    return t('planner.plan.assignedLine', { line: assigned.Nombre })
}

/** The board and the outputs plan at the same place. */
export const placeOfOrderLine = (planification: Planification, pallets: number) =>
  ({
    subject: `planificacion:${planification.LineaPedidoVenta!.Id}`,
    what: `${getPlanificationTitle(planification)} · ${withColon(t('common.pallets'))} ${pallets}`,
    shownByReload: true,
  }) as const

/** The floor and other tablets go on working while a card is shown. Gives why nothing may be sent for it. */
async function refuseOutdated(
  erp: ErpSteps,
  planification: Planification,
  callCurrent: () => Promise<Planification[]>,
  isAsShown: (current: Planification[]) => boolean,
): Promise<Outcome | undefined> {
  const { preloader } = planningTexts(planification)
  const current = await erp.read(callCurrent, { preloader, tellFailure: toastConnectionFailed })
  if (!current) return 'unsent'
  if (isAsShown(current)) return
  BkNotification.Failure(t('planner.plan.changed'))
  return 'changed'
}

/** Plans pallets of a pending card. */
export async function planOrder(
  erp: ErpSteps,
  planification: Planification,
  to: PointPlace,
  quantity: number,
) {
  const shown = useProductionPlannerStore().allPendingPlanifications
  const refusal = await refuseOutdated(
    erp,
    planification,
    callPending,
    current => !isOvertaken(planification, shown, current),
  )
  return refusal ?? planPallets(erp, planification, to, quantity)
}

/** For pallets that are known to be pending still. */
export async function planPallets(
  erp: ErpSteps,
  planification: Planification,
  to: PointPlace,
  quantity: number,
  texts = planningTexts(planification),
) {
  const refusal = knownRefusal(planification, to, quantity, texts.failed)
  if (refusal) return refuseUnsent(refusal)
  const planning = {
    ...to,
    quantity,
    salesOrderLineId: planification.LineaPedidoVenta!.Id,
    productionOrderId: planification.OrdenProduccion?.Id || null,
    plannedProductionOutputPartId: planification.ParteProduccionPrevistoSalida?.Id || null,
  }
  return writeOnceAndTell(erp, callPlanificarPedidoEnPuntoPaletizado, texts, {
    ...placeOfOrderLine(planification, quantity),
    as: 'planificar',
    sent: planning,
  })
}

export async function deletePlanification(
  erp: ErpSteps,
  planification: Planification,
  texts = unplanningTexts(),
) {
  const {
    IdPartesProduccionPrevistoSalidaPuntoPaletizado: id,
    PuntoPaletizado,
    LineaPedidoVenta,
  } = planification
  if (!id || !PuntoPaletizado || !LineaPedidoVenta) return refuseUnsent(texts.failed)
  return writeAndTell(
    erp,
    () => callEliminarPedidoPlanificadoEnPuntoPaletizado(id, PuntoPaletizado.Id, LineaPedidoVenta.Id),
    texts,
  )
}

/**
 * The ERP cannot move pallets between the points of a line: all are unplanned, `quantity` is planned at the
 * new point and the rest at the old one. What is left unplanned by a failure is back among the pending ones.
 */
export async function moveWithinLine(
  erp: ErpSteps,
  planification: Planification,
  to: PointPlace,
  quantity: number,
) {
  const refusal = knownRefusal(planification, to, quantity, t('planner.plan.failed'))
  if (refusal) return refuseUnsent(refusal)
  const { IdPartesProduccionPrevistoSalidaPuntoPaletizado: planningId, CantidadPalet } = planification
  const outdated = await refuseOutdated(
    erp,
    planification,
    () => callFetchPlanificationsBySalesOrderLine(planification.LineaPedidoVenta!.Id),
    current =>
      current.some(
        other =>
          other.IdPartesProduccionPrevistoSalidaPuntoPaletizado === planningId &&
          other.CantidadPalet === CantidadPalet,
      ),
  )
  if (outdated) return outdated

  const unplanned = await deletePlanification(erp, planification)
  if (unplanned !== 'done') return unplanned
  const planned = await planPallets(erp, planification, to, quantity)
  const rest = CantidadPalet - quantity
  if (planned === 'unsent') return 'refused' // By the user, when asked about an earlier one.
  if (planned !== 'done' || rest <= 0) return planned
  return planPallets(
    erp,
    planification,
    { ...to, palletizingPointId: planification.PuntoPaletizado!.Id },
    rest,
  )
}

export const distributionTexts = (): WriteTexts => ({
  preloader: t('planner.distribute.distributing'),
  done: t('planner.distribute.done'),
  failed: t('planner.distribute.failed'),
})
