import type { Planification } from '@tillora/common/production/planificador'
import { awaitPlanned } from '@/components/common/lineOrders/puntoOrder'
import {
  byToast,
  reasonOf,
  toastConnectionFailed,
  type ErpCall,
  type ErpSteps,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callDistributePlannedOrder } from '@/js/services/production/planner/planifications'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { tellDone } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { ownPlaceOf, type PointPlace, type Target } from './dragAndDrop'
import { isSamePlanning, lineIdOf, palletsAt, readPlanned } from './plannedRows'
import { countingOnce, planPallets } from './planOrder'
import { knownRefusal } from './planningChecks'
import { namePallets, planningText } from './planningNames'
import { deletePlanification, tellLeft } from './unplanOrder'

const palletsOf = (planned: Planification[], planification: Planification) =>
  planned.find(one => isSamePlanning(one, planification))?.CantidadPalet ?? 0

/**
 * What is planned of its order line on its own production line and on that `to` which it goes, if this card still has
 * the pallets that are `needed`: the floor makes them.
 */
const readStillPlanned = (
  steps: ErpSteps<true>,
  planification: Planification,
  to: PointPlace,
  needed: number,
) =>
  steps.onNow({
    what: getPlanificationTitle(planification),
    read: () =>
      readPlanned(steps, planification, [...new Set([lineIdOf(planification), to.productionLineId])], {
        preloader: planningText(planification),
        tellFailure: toastConnectionFailed,
      }),
    shown: [planification],
    judgedBy: planned => ({ [t('common.pallets')]: Math.min(palletsOf(planned, planification), needed) }),
  })

/** The `look` of pallets that go to a point, where `others` of their order line may have been planned before. */
const lookAtPoint =
  (steps: ErpSteps, planification: Planification, others: Planification[], at: PointPlace, pallets: number) =>
  async () => {
    const planned = await readPlanned(steps, planification, [at.productionLineId], { background: true })
    return planned && palletsAt(planned, at) >= palletsAt(others, at) + pallets
  }

/**
 * The ERP cannot move pallets between the points of a line: all are unplanned, `quantity` is planned at the
 * new point and the rest at the old one. What is left unplanned by a refusal is back among the pending ones.
 * `others`: what else is planned of the order line.
 */
async function moveWithinLine(
  steps: ErpSteps<true>,
  planification: Planification,
  others: Planification[],
  from: Target,
  to: Target,
  quantity: number,
  onPlanned: () => void,
) {
  const tell = () => steps.ask(async () => tellLeft(planification))
  if (!(await deletePlanification(steps, planification, t('planner.unplan.unplanning'), tell))) return

  const rest = planification.CantidadPalet - quantity
  const plan = (at: Target, pallets: number, isLast = false) =>
    planPallets(steps, planification, at, pallets, {
      onPlanned: isLast ? onPlanned : undefined,
      onRefused: refusal => tellLeft(planification, reasonOf(refusal)),
      async look() {
        const isPlanned = await lookAtPoint(steps, planification, others, at, pallets)()
        if (!isPlanned) await tell()
        return isPlanned
      },
    })
  const planned = await plan(to, quantity, rest <= 0)
  return planned && rest > 0 ? plan(from, rest, true) : planned
}

const callDistribute = (planification: Planification, to: PointPlace, quantity: number) =>
  callDistributePlannedOrder({
    productionOrderId: planification.OrdenProduccion!.Id,
    salesOrderLineId: planification.LineaPedidoVenta!.Id,
    pendingPalletId: planification.IdPartesProduccionPrevistoSalidaPuntoPaletizado!,
    productionLineId: to.productionLineId,
    palletizingPointId: to.palletizingPointId,
    quantity,
  })

/** Moves pallets of a planned card to another point. */
export function movePallets(
  erp: ErpCall,
  planification: Planification,
  to: Target,
  quantity: number,
  reload: () => Promise<unknown>,
) {
  const isSameLine = lineIdOf(planification) === to.productionLineId
  const refusal = isSameLine && knownRefusal(planification, to, quantity)
  if (refusal) return BkNotification.Failure(refusal)
  const from = ownPlaceOf(useProductionPlannerStore().unfilteredLinesPlanifications, planification)
  const { planned: outcome, onPlanned } = awaitPlanned()
  async function move(steps: ErpSteps<true>) {
    const planned = await readStillPlanned(steps, planification, to, quantity)
    if (!planned) return
    const others = planned.filter(one => !isSamePlanning(one, planification))
    const now = { ...planification, CantidadPalet: palletsOf(planned, planification) }
    if (isSameLine) return moveWithinLine(steps, now, others, from, to, quantity, onPlanned)
    return steps.writeAction(() => callDistribute(planification, to, quantity), {
      preloader: t('planner.distribute.distributing'),
      ...byToast(t('planner.distribute.failed')),
      look: lookAtPoint(steps, planification, others, to, quantity),
    })
  }
  const about = namePallets(planification, quantity, to)
  return tellDone(erp.operation(move, countingOnce([planification], about, 'planificar')), {
    done: t(isSameLine ? 'planner.plan.done' : 'planner.distribute.done'),
    about,
    reload,
    outcome,
  })
}
