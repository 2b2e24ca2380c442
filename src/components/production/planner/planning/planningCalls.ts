/*
 * Plans pallets of a pending card at a palletizing point, and moves them before other plannings
 * when the target names some. planOrder first checks without the ERP, then runs one operation:
 * read what is still pending, write the planning, save the place. The steps share one call for the
 * pending pallets, so the counts before and after the write are comparable. Each step stops the
 * ones after it when it gives nothing.
 */
import type { Planification } from '@tillora/common/production/planificador'
import { cargaLegibleDe } from '@tillora/common/respuesta'
import { savePuntoOrder } from '@/components/common/lineOrders/puntoOrder'
import { byToast, type ErpCall, type ErpSteps, type WriteOptions } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callPlanificarPedidoEnPuntoPaletizado } from '@/js/services/traceability/gestionPedidos/planificacion'
import { joinNames } from '@/js/utils/joinNames'
import { tellDone } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { pendingCall } from '../useProductionPlanner'
import type { PointPlace, Target } from './dragAndDrop'
import { plannedAt, readPlanned } from './plannedRows'
import { knownRefusal, lookInPending, readStillPending } from './planningChecks'
import { namePallets, planningText } from './planningNames'

/** For a tap that counts once at the places of its order lines, where the board and the outputs plan too. */
export const countingOnce = (orders: Planification[], what: string, as: 'planificar' | 'distribuir') => ({
  subject: orders.map(({ LineaPedidoVenta }) => `planificacion:${LineaPedidoVenta?.Id ?? 0}` as const),
  // There is nothing to take off: the columns show what the ERP has.
  counts: { as, what, sent: null, onDone() {} },
})

export const reorderingOptions = (planification: Planification) => ({
  what: joinNames(t('planner.reorder.what'), getPlanificationTitle(planification)),
  preloader: t('planner.reorder.reordering'),
  ...byToast(t('planner.reorder.failed')),
})

/**
 * Expects a planification with an order line, so callers other than planOrder must check that
 * themselves. Ids of 0 become null, which tells the ERP of no production order or output part
 * rather than of one numbered 0.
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

/** Plans the pallets, then puts them in their place among the others of the point. */
export async function planPallets(
  steps: ErpSteps<true>,
  planification: Planification,
  to: Target,
  quantity: number,
  options: Required<Pick<WriteOptions, 'look'>> & Partial<Pick<ReturnType<typeof byToast>, 'onRefused'>>,
) {
  const accepted = await steps.writeAction(() => callPlanPallets(planification, to, quantity), {
    what: namePallets(planification, quantity, to),
    preloader: planningText(planification),
    ...byToast(t('planner.plan.failed')),
    ...options,
  })
  // Without plannings to go before, whether `before` is missing or empty, there is nothing to
  // reorder and the planning is complete.
  if (!accepted || !to.before?.length) return accepted
  // A reply that was lost has taken the id with it.
  async function findId() {
    const planned = await readPlanned(steps, planification, { background: true })
    return planned && plannedAt(planned, to)?.IdPartesProduccionPrevistoSalidaPuntoPaletizado
  }
  const id = cargaLegibleDe(accepted) || (await findId())
  // A movement must name its planning. Without an id the pallets stay planned and the order of the
  // point is left alone.
  if (id) {
    const movement = { id, before: to.before, hasGrown: true }
    await savePuntoOrder(steps, to.palletizingPointId, [movement], reorderingOptions(planification))
  }
  // Tells of the planning only: callers get the same value whether or not the reordering went
  // through.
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
  const callPending = pendingCall()
  const about = namePallets(planification, quantity, to)
  const tap = erp.operation(
    async steps => {
      const pending = await readStillPending(steps, planification, callPending, quantity)
      // Covers both false, when too few pallets are left, and undefined, when the ERP gave no
      // answer. Neither may lead to a write.
      if (!pending) return
      // Built before the write, since it fixes the number that should remain: 6 pending less 4
      // planned leaves 2, and a later count of 2 or fewer confirms the planning.
      const look = lookInPending(steps, planification, callPending, pending, quantity)
      return planPallets(steps, planification, to, quantity, { look })
    },
    countingOnce([planification], about, 'planificar'),
  )
  return tellDone(tap, { done: t('planner.plan.done'), about, reload })
}
