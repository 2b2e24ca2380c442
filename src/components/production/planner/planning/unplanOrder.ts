import { sameRecord } from '@tillora/common/entidad'
import type { Planification } from '@tillora/common/production/planificador'
import { byToast, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callEliminarPedidoPlanificadoEnPuntoPaletizado } from '@/js/services/traceability/gestionPedidos/planificacion'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { joinNames } from '@/js/utils/joinNames'
import { tellDone } from '../plannerErp'
import { getPlanificationDepartureDate, getPlanificationTitle } from '../plannerFormatters'
import { isSamePlanning, lineIdOf, readPlanned } from './plannedRows'

/** With what leads to it among the pending orders. */
const nameWithDay = (planification: Planification) =>
  `${getPlanificationTitle(planification)} (${t('planner.orderLine.departure')} ${getPlanificationDepartureDate(planification)})`

/** Of several only the days: a line may have held dozens. */
function nameNotListed(hidden: Planification[]) {
  if (hidden.length === 1) return nameWithDay(hidden[0]!)
  const days = new Set(hidden.map(order => getPlanificationDepartureDate(order, 'DD/MM/YYYY')))
  return `${t('planner.unplanAll.orders', { count: hidden.length })} (${t('planner.orderLine.departure')} ${[...days].join(', ')})`
}

const nameUnplanning = (planification: Planification) =>
  joinNames(t('planner.unplan.button'), getPlanificationTitle(planification))

/** The pallets may have been taken off their point, and that must not pass by as a toast. */
export const tellLeft = (planification: Planification, reason?: string) =>
  BkNotification.Alert(
    [reason, t('planner.plan.left', { title: nameWithDay(planification) })].filter(Boolean).join('\n\n'),
    t('common.error'),
  )

/** `onUnsure`: there is no reply, and the ERP does not say either whether it is still planned. */
export async function deletePlanification(
  steps: ErpSteps,
  planification: Planification,
  preloader: string,
  onUnsure = async () => {},
) {
  const {
    IdPartesProduccionPrevistoSalidaPuntoPaletizado: id,
    PuntoPaletizado,
    LineaPedidoVenta,
  } = planification
  const failed = t('planner.unplan.failed')
  if (!id || !PuntoPaletizado || !LineaPedidoVenta) return void BkNotification.Failure(failed)
  return steps.writeAction(
    () => callEliminarPedidoPlanificadoEnPuntoPaletizado(id, PuntoPaletizado.Id, LineaPedidoVenta.Id),
    {
      what: nameUnplanning(planification),
      preloader,
      ...byToast(failed),
      async look() {
        const planned = await readPlanned(steps, planification, [lineIdOf(planification)], {
          background: true,
        })
        if (!planned) await onUnsure()
        return planned && !planned.some(one => isSamePlanning(one, planification))
      },
    },
  )
}

/** The lines hold the orders of all days, but the pending column shows one: what is unplanned may be out of sight. */
export function tellNotListed(unplanned: Planification[]) {
  const { allPendingPlanifications: shown, isPendingOutdated } = useProductionPlannerStore()
  const hidden = unplanned.filter(
    one => !shown.some(other => sameRecord(other.LineaPedidoVenta, one.LineaPedidoVenta)),
  )
  if (hidden.length && !isPendingOutdated)
    BkNotification.Toast(t('planner.unplan.notListed', { orders: nameNotListed(hidden) }), 8000)
}

export function unplanOrder(
  erp: ErpCall,
  planification: Planification,
  preloader: string,
  reload: () => Promise<unknown>,
) {
  const tap = erp.operation(
    steps =>
      deletePlanification(steps, planification, preloader, () =>
        steps.ask(async () => tellLeft(planification)),
      ),
    { what: nameUnplanning(planification) },
  )
  return tellDone(tap, {
    done: t('planner.unplan.done'),
    about: getPlanificationTitle(planification),
    reload: () => reload().then(() => tellNotListed([planification])),
  })
}
