import type { Planification } from '@tillora/common/production/planificador'
import { cargaLegibleDe, type Respuesta } from '@tillora/common/respuesta'
import { savePuntoOrder } from '@/components/common/lineOrders/puntoOrder'
import {
  toastConnectionFailed,
  type ErpCall,
  type ErpSteps,
  type WriteOptions,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { callPlanificarPedidoEnPuntoPaletizado } from '@/js/services/traceability/gestionPedidos/planificacion'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { joinNames } from '@/js/utils/joinNames'
import { tellDone, toasting } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { pendingCall, useProductionPlanner } from '../useProductionPlanner'
import type { PointPlace, Target } from './dragAndDrop'
import { palletsIn } from './planificationParts'
import { plannedAt, readPlanned } from './plannedRows'

export const planningText = (planification: Planification) =>
  t('planner.plan.planning', { title: getPlanificationTitle(planification) })

export const reorderingOptions = (planification: Planification) => ({
  what: `${t('planner.reorder.what')} · ${getPlanificationTitle(planification)}`,
  ...toasting({ preloader: t('planner.reorder.reordering'), failed: t('planner.reorder.failed') }),
})

/** In the operator's words. `to`: a point, whose name goes with it. */
export function namePallets(planification: Planification, pallets: number, to?: PointPlace) {
  const points = useProductionPlannerStore().unfilteredLinesPlanifications.flatMap(
    ({ PuntosDePaletizado }) => PuntosDePaletizado ?? [],
  )
  const at = points.find(({ Id }) => Id === to?.palletizingPointId)?.Nombre
  return joinNames(getPlanificationTitle(planification), `${withColon(t('common.pallets'))} ${pallets}`, at)
}

/** For what counts once at the places of its order lines, where the board and the outputs plan too. */
export const countingOnce = (orders: Planification[], what: string, as: 'planificar' | 'distribuir') => ({
  subject: orders.map(({ LineaPedidoVenta }) => `planificacion:${LineaPedidoVenta?.Id ?? 0}` as const),
  // There is nothing to take off: the columns show what the ERP has.
  counts: { as, what, sent: null, onDone() {} },
})

/**
 * For its writes. Once the columns show what has become of them, another try is meant. Else the next one asks, also
 * after a restart: so it is not for the whole.
 */
export const look = async () => ((await useProductionPlanner().reloadColumns()) ? false : undefined)

/** Why it cannot be planned there, as far as the device can tell. */
export function knownRefusal(planification: Planification, to: PointPlace, quantity: number) {
  if (!planification.LineaPedidoVenta?.Id || !to.productionLineId || !to.palletizingPointId || !quantity)
    return t('planner.plan.failed')
  const assigned = assignedLineOf(planification)
  if (assigned && assigned.Id !== to.productionLineId)
    return t('planner.plan.assignedLine', { line: assigned.Nombre })
}

/** Why a card has gone back that was let go over a line. */
export function tellNotTaken(planification: Planification, lineId: number) {
  const [assigned, own] = [assignedLineOf(planification), planification.PuntoPaletizado?.LineaProduccion]
  if (own?.Id === lineId) return
  const reason =
    assigned && assigned.Id !== lineId
      ? t('planner.plan.assignedLine', { line: assigned.Nombre })
      : t(own ? 'planner.distribute.needsProductionOrder' : 'planner.plan.dropOnPoint')
  BkNotification.Failure(reason)
}

export const callPlanPallets = (planification: Planification, to: PointPlace, quantity: number) =>
  callPlanificarPedidoEnPuntoPaletizado({
    productionLineId: to.productionLineId,
    palletizingPointId: to.palletizingPointId,
    quantity,
    salesOrderLineId: planification.LineaPedidoVenta!.Id,
    productionOrderId: planification.OrdenProduccion?.Id || null,
    plannedProductionOutputPartId: planification.ParteProduccionPrevistoSalida?.Id || null,
  })

export async function planPallets(
  steps: ErpSteps<true>,
  planification: Planification,
  to: Target,
  quantity: number,
  options?: Pick<WriteOptions, 'look'> & { onRefused: (refusal: Respuesta) => unknown },
) {
  const accepted = await steps.writeAction(() => callPlanPallets(planification, to, quantity), {
    what: namePallets(planification, quantity, to),
    ...toasting({ preloader: planningText(planification), failed: t('planner.plan.failed') }),
    look,
    ...options,
  })
  if (!accepted || !to.before?.length) return accepted
  // A reply that was lost has taken the id with it.
  const findId = async () =>
    plannedAt((await readPlanned(steps, planification, { background: true })) ?? [], to)
      ?.IdPartesProduccionPrevistoSalidaPuntoPaletizado
  const id = cargaLegibleDe(accepted) || (await findId())
  if (id)
    await savePuntoOrder(
      steps,
      to.palletizingPointId,
      [{ id, before: to.before, hasGrown: true }],
      reorderingOptions(planification),
    )
  return accepted
}

/**
 * Whether its pallets are still pending as they were `shown`, so that they can be planned, distributed or released.
 * Others plan too. More than are `needed` make no difference.
 */
export const arePending = (
  steps: ErpSteps,
  planification: Planification,
  callPending: ReturnType<typeof pendingCall>,
  shown: Planification[],
  needed = Infinity,
) =>
  steps.onNow({
    what: getPlanificationTitle(planification),
    read: () =>
      steps.read(callPending, {
        preloader: planningText(planification),
        tellFailure: toastConnectionFailed,
      }),
    shown,
    judgedBy: pending => ({ [t('common.pallets')]: Math.min(palletsIn(pending, planification), needed) }),
  })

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
  const [callPending, shown] = [pendingCall(), useProductionPlannerStore().allPendingPlanifications]
  const about = namePallets(planification, quantity, to)
  const tap = erp.operation(
    async steps =>
      (await arePending(steps, planification, callPending, shown)) &&
      planPallets(steps, planification, to, quantity),
    countingOnce([planification], about, 'planificar'),
  )
  return tellDone(tap, { done: t('planner.plan.done'), about, reload })
}
