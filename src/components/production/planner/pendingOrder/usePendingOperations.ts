import type { Planification } from '@tillora/common/production/planificador'
import type { ErpSteps } from '@/composables/useErpCall'
import { BkNotification, ConfirmDialogQX } from '@/js/common/feedback/BKNotificationSupport'
import { prompt } from '@/js/common/feedback/prompt'
import { t } from '@/js/i18n'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { callReleasePendingPallets } from '@/js/services/production/planner/planifications'
import { callDistribuirPlanificacionXLineasProduccion } from '@/js/services/traceability/gestionPedidos/planificacion'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { bold } from '../orderLine/questions'
import { refuseUnsent, usePlannerErp, writeAndTell, writeOnceAndTell } from '../plannerErp'
import type { PlanningOrderConfirmation } from '../planning/PCProductionPlannerPlanningGridPopup.vue'
import { areSamePallets, divideOrder, totalPallets } from '../planning/planificationParts'
import { distributionTexts, placeOfOrderLine, planOrder } from '../planning/planningCalls'
import { useProductionPlanner } from '../useProductionPlanner'

/** What can be done with a pending order. `onDone`: it is no longer as it was shown, or may not be. */
export function usePendingOperations(planification: Planification, onDone: () => void) {
  const store = useProductionPlannerStore()
  const { erp } = usePlannerErp()
  const { reloadPendingAndLines } = useProductionPlanner()
  const { CantidadPalet, OrdenProduccion, LineaPedidoVenta, ParteProduccionPrevistoSalida } = planification

  const reload = (steps: ErpSteps, lineIds: number[] = [], preloader = t('planner.refreshing')) =>
    steps.read(() => reloadPendingAndLines(lineIds), { preloader })

  const plan = ({ productionLine, palletizingPoint, quantity }: PlanningOrderConfirmation) =>
    erp.operation(async steps => {
      const to = { productionLineId: productionLine.Id, palletizingPointId: palletizingPoint?.Id ?? 0 }
      const outcome = await planOrder(steps, planification, to, quantity)
      if (outcome === 'refused' || outcome === 'unsent') return
      onDone()
      await reload(steps, [productionLine.Id])
    })

  const distribute = ({ productionLine, quantity }: PlanningOrderConfirmation) =>
    erp.operation(async steps => {
      if (!OrdenProduccion?.Id || !LineaPedidoVenta || !assignedLineOf(planification))
        return void refuseUnsent(t('planner.distribute.failed'))
      const distribution = {
        LineaPedidoVenta,
        ParteProduccionPrevistoSalida: ParteProduccionPrevistoSalida!,
        LineaProduccionDestino: productionLine,
        Cantidad: quantity,
      }
      const outcome = await writeOnceAndTell(
        steps,
        callDistribuirPlanificacionXLineasProduccion,
        distributionTexts(),
        { ...placeOfOrderLine(planification, quantity), as: 'distribuir', sent: [distribution] },
      )
      if (outcome === 'unsent') return
      onDone()
      await reload(steps)
    })

  const askForDivideOrder = () =>
    erp.operation(async () => {
      const typed = await prompt({
        title: t('planner.divide.button'),
        text: t('planner.divide.question', { max: CantidadPalet - 1 }),
        inputmode: 'numeric',
      })
      if (typed === undefined) return
      const pallets = parseInt(typed, 10)
      if (Number.isNaN(pallets)) return BkNotification.Failure(t('planner.divide.notANumber'))
      if (pallets <= 0) return BkNotification.Failure(t('planner.divide.tooFew'))
      if (pallets > CantidadPalet) return BkNotification.Failure(t('planner.divide.tooMany'))
      if (pallets === CantidadPalet) return
      Object.assign(store, divideOrder(store, planification, pallets))
      BkNotification.Toast(t('planner.divide.done'))
      onDone()
    })

  const askForReleasePendingPallets = () =>
    erp.operation(async steps => {
      // The ERP knows nothing of divisions, and releases all the parts.
      const count = totalPallets(
        store.allPendingPlanifications.filter(other => areSamePallets(other, planification)),
      )
      const question = t('planner.release.question', {
        pallets: bold(t('planner.release.pallets', { count })),
      })
      if (!(await ConfirmDialogQX(question, t('planner.release.button')))) return
      if (!OrdenProduccion?.Id || !LineaPedidoVenta?.Id || !ParteProduccionPrevistoSalida?.Id)
        return void refuseUnsent(t('planner.release.failed'))

      const release = {
        productionOrderId: OrdenProduccion.Id,
        salesOrderLineId: LineaPedidoVenta.Id,
        pendingPalletId: ParteProduccionPrevistoSalida.Id,
      }
      const preloader = t('planner.release.releasing')
      const outcome = await writeAndTell(steps, () => callReleasePendingPallets(release), {
        preloader,
        done: t('planner.release.done'),
        failed: t('planner.release.failed'),
      })
      if (outcome === 'refused') return
      onDone()
      await reload(steps, [], preloader)
    })

  return { plan, distribute, askForDivideOrder, askForReleasePendingPallets }
}
