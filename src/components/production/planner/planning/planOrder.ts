/*
 * Plans pallets of an order line at a palletizing point and then saves their place among the other
 * plannings there. planOrder turns down what the device can already tell is impossible, then opens
 * one ERP operation that reads the pending pallets again and hands over to planPallets. The order
 * matters: that read gives the count against which the later `look` is measured, and a place is
 * saved only for a planning that was accepted. The reordering reads the plannings of the point's
 * production line through the same steps.
 */
import type { Planification } from '@tillora/common/production/planificador'
import { awaitPlanned, savePlannedPlace } from '@/components/common/lineOrders/puntoOrder'
import {
  byToast,
  toastConnectionFailed,
  type ErpCall,
  type ErpSteps,
  type WriteOptions,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callFetchPlanificationsByProductionLines } from '@/js/services/production/planner/planifications'
import { callPlanificarPedidoEnPuntoPaletizado } from '@/js/services/traceability/gestionPedidos/planificacion'
import { joinNames } from '@/js/utils/joinNames'
import { tellDone } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { pendingCall } from '../useProductionPlanner'
import type { PointPlace, Target } from './dragAndDrop'
import { plannedAt } from './plannedRows'
import { knownRefusal, lookInPending, readStillPending } from './planningChecks'
import { namePallets, planningText } from './planningNames'

/** For a tap that counts once at the places of its order lines, where the board and the outputs plan too. */
export const countingOnce = (orders: Planification[], what: string, as: 'planificar' | 'distribuir') => ({
  subject: orders.map(({ LineaPedidoVenta }) => `planificacion:${LineaPedidoVenta?.Id ?? 0}` as const),
  // There is nothing to take off: the columns show what the ERP has.
  counts: { as, what, sent: null, onDone() {} },
})

export const nameReordering = (planification: Planification) =>
  joinNames(t('planner.reorder.what'), getPlanificationTitle(planification))

/** For the order of a point's plannings. The floor's list of them may be shorter than the planner's. */
export const reorderingOptions = (steps: ErpSteps, planification: Planification, place: PointPlace) => {
  const options = { preloader: t('planner.reorder.reordering'), ...byToast(t('planner.reorder.failed')) }
  return {
    what: nameReordering(planification),
    ...options,
    async readPlanned() {
      const call = () => callFetchPlanificationsByProductionLines([place.productionLineId])
      // The spread comes first so that `tellFailure` here wins over anything of that name in the
      // shared options.
      const planned = await steps.read(call, { ...options, tellFailure: toastConnectionFailed })
      // No answer stays distinct from an empty point: a read without result is passed on as it is,
      // while a point without plannings gives an empty list.
      return (
        planned &&
        plannedAt(planned, place).map(one => ({ ...one, IdLineaPedidoVenta: one.LineaPedidoVenta?.Id }))
      )
    },
  }
}

/**
 * The order line must exist, which planOrder ensures through knownRefusal. An `Id` of 0 is sent as
 * null, like a missing one, for both the production order and the output part.
 */
export const callPlanPallets = (planification: Planification, to: PointPlace, quantity: number) =>
  callPlanificarPedidoEnPuntoPaletizado({
    productionLineId: to.productionLineId,
    palletizingPointId: to.palletizingPointId,
    quantity,
    salesOrderLineId: planification.LineaPedidoVenta!.Id,
    productionOrderId: planification.OrdenProduccion?.Id || null,
    plannedProductionOutputPartId: planification.ParteProduccionPrevistoSalida?.Id || null,
  })

type PlanningOptions = Required<Pick<WriteOptions, 'look'>> &
  Partial<Pick<ReturnType<typeof byToast>, 'onRefused'>> & { onPlanned?: () => void }

/** Plans the pallets, then puts them in their place among the others of the point. */
export async function planPallets(
  steps: ErpSteps<true>,
  planification: Planification,
  to: Target,
  quantity: number,
  { onPlanned, ...options }: PlanningOptions,
) {
  // The caller's options come last, so an `onRefused` of its own replaces the one from byToast.
  const accepted = await steps.writeAction(() => callPlanPallets(planification, to, quantity), {
    what: namePallets(planification, quantity, to),
    preloader: planningText(planification),
    ...byToast(t('planner.plan.failed')),
    ...options,
  })
  if (!accepted) return
  // Called before the reordering starts, so whoever waits for the planning need not wait for its
  // place.
  onPlanned?.()
  if (to.before) {
    const planning = { accepted, idLineaPedido: planification.LineaPedidoVenta!.Id, before: to.before }
    const options = reorderingOptions(steps, planification, to)
    // The result is not looked at: the planning stands even if its place was not saved, and the
    // caller still gets `accepted`.
    await savePlannedPlace(steps, to.palletizingPointId, planning, options)
  }
  return accepted
}

/** Plans pallets of a pending card. `reload`: the columns that it changes. */
export function planOrder(
  erp: ErpCall,
  planification: Planification,
  to: Target,
  quantity: number,
  reload: () => Promise<unknown>,
) {
  const refusal = knownRefusal(planification, to, quantity)
  if (refusal) return BkNotification.Failure(refusal)
  // Made once per tap, so the check before the write and the look after it use the same call.
  const callPending = pendingCall()
  const about = namePallets(planification, quantity, to)
  const { planned, onPlanned } = awaitPlanned()
  const tap = erp.operation(
    async steps => {
      const pending = await readStillPending(steps, planification, callPending, quantity)
      if (!pending) return
      // Needs the list from before the write. With 5 pallets pending and 2 to plan, the look
      // confirms the planning once 3 or fewer are left.
      const look = lookInPending(steps, planification, callPending, pending, quantity)
      return planPallets(steps, planification, to, quantity, { look, onPlanned })
    },
    countingOnce([planification], about, 'planificar'),
  )
  return tellDone(tap, { done: t('planner.plan.done'), about, reload, outcome: planned })
}
