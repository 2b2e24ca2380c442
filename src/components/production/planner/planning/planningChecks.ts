import type { Planification } from '@tillora/common/production/planificador'
import { toastConnectionFailed, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { getPlanificationTitle } from '../plannerFormatters'
import type { pendingCall } from '../useProductionPlanner'
import type { PointPlace } from './dragAndDrop'
import { palletsIn } from './planificationParts'
import { planningText } from './planningNames'

/** Why the pallets cannot be planned there, as far as the device can tell. */
export function knownRefusal(planification: Planification, to: PointPlace, quantity: number) {
  if (!planification.LineaPedidoVenta?.Id || !to.productionLineId || !to.palletizingPointId || !quantity)
    return t('planner.plan.failed')
  const assigned = assignedLineOf(planification)
  if (assigned && assigned.Id !== to.productionLineId)
    return t('planner.plan.assignedLine', { line: assigned.Nombre })
}

/** Why a card has gone back that was let go over a line. */
export function tellNotTaken(planification: Planification, lineId: number) {
  const plannedOn = planification.PuntoPaletizado?.LineaProduccion
  if (plannedOn?.Id === lineId) return
  const assigned = assignedLineOf(planification)
  if (plannedOn)
    BkNotification.Failure(
      planification.OrdenProduccion?.Id
        ? t('planner.distribute.toOtherLine', { button: t('planner.distribute.button') })
        : t('planner.distribute.needsProductionOrder'),
    )
  else if (assigned && assigned.Id !== lineId)
    BkNotification.Failure(t('planner.plan.assignedLine', { line: assigned.Nombre }))
  else BkNotification.Failure(t('planner.plan.dropOnPoint'))
}

/**
 * The pending pallets, if as many as are `needed` of this card can still be planned or distributed. False when another
 * tablet has left fewer, undefined when the ERP does not say.
 */
export async function readStillPending(
  steps: ErpSteps,
  planification: Planification,
  callPending: ReturnType<typeof pendingCall>,
  needed: number,
  { shown = [planification], count = palletsIn } = {},
) {
  let now: Planification[] | undefined
  const isAsNeeded = await steps.onNow({
    what: getPlanificationTitle(planification),
    read: async () =>
      (now = await steps.read(callPending, {
        preloader: planningText(planification),
        tellFailure: toastConnectionFailed,
      })),
    shown,
    judgedBy: pending => ({ [t('common.pallets')]: Math.min(count(pending, planification), needed) }),
  })
  return now && !!isAsNeeded && now
}

/** The `look` of a write that takes `quantity` pallets from those that were `pending` right before it. */
export function lookInPending(
  steps: ErpSteps,
  planification: Planification,
  callPending: ReturnType<typeof pendingCall>,
  pending: Planification[],
  quantity: number,
  count = palletsIn,
) {
  const left = count(pending, planification) - quantity
  return async () => {
    const now = await steps.read(callPending, { background: true })
    return now && count(now, planification) <= left
  }
}
