/*
 * Runs the operations that the details of one pending order offer. Distributing and releasing
 * first read from the ERP what is still pending, stop if the order has changed too much, then
 * write, and leave the toast and the reload to tellDone. Planning goes through planOrder with the
 * same reload, while dividing changes only the store. All of them work on the planification given
 * at the start, so its numbers are those shown to the operator.
 */
import type { Planification } from '@tillora/common/production/planificador'
import { byToast } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { prompt } from '@/js/common/feedback/prompt'
import { t } from '@/js/i18n'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { callReleasePendingPallets } from '@/js/services/production/planner/planifications'
import { callDistribuirPlanificacionXLineasProduccion } from '@/js/services/traceability/gestionPedidos/planificacion'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { joinNames } from '@/js/utils/joinNames'
import { bold } from '../orderLine/questions'
import { tellDone, usePlannerErp } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import type { PlanningOrderConfirmation } from '../planning/PCProductionPlannerPlanningGridPopup.vue'
import { areSamePallets, divideOrder, totalPallets } from '../planning/planificationParts'
import { countingOnce, planOrder } from '../planning/planOrder'
import { lookInPending, readStillPending } from '../planning/planningChecks'
import { namePallets } from '../planning/planningNames'
import { pendingCall, useProductionPlanner } from '../useProductionPlanner'

/** What can be done with a pending order. Its details close once it is no longer as it was shown. */
export function usePendingOperations(planification: Planification) {
  const store = useProductionPlannerStore()
  const { erp } = usePlannerErp()
  const { reloadPendingAndLines } = useProductionPlanner()
  const { CantidadPalet, OrdenProduccion, LineaPedidoVenta, ParteProduccionPrevistoSalida } = planification

  // Called without arguments, as tellDone does, it names no line to reload.
  const reload = (lineIds: number[] = [], preloader = t('planner.refreshing')) =>
    erp.read(() => reloadPendingAndLines(lineIds), { preloader })

  function plan({ productionLine, palletizingPoint, quantity }: PlanningOrderConfirmation) {
    // Without a palletizing point the id is 0. No `before` is given either, so the pallets come
    // last.
    const to = { productionLineId: productionLine.Id, palletizingPointId: palletizingPoint?.Id ?? 0 }
    return planOrder(erp, planification, to, quantity, () => reload([productionLine.Id]))
  }

  function distribute({ productionLine, quantity }: PlanningOrderConfirmation) {
    const failed = t('planner.distribute.failed')
    // The ERP call needs the production order, the sales order line and a line that the card
    // already belongs to. Without one of them the failure is told before anything is sent.
    if (!OrdenProduccion?.Id || !LineaPedidoVenta || !assignedLineOf(planification))
      return BkNotification.Failure(failed)
    const distribution = {
      LineaPedidoVenta,
      ParteProduccionPrevistoSalida: ParteProduccionPrevistoSalida!,
      LineaProduccionDestino: productionLine,
      Cantidad: quantity,
    }
    // One call serves both the check before the write and the look at what became of it.
    const callPending = pendingCall()
    const about = joinNames(namePallets(planification, quantity), productionLine.Nombre)
    const tap = erp.operation(
      async steps => {
        // Nothing is written unless the order is still pending for this quantity. What was read is
        // also handed to the look, as the state before the write. Ending without a value keeps
        // tellDone silent.
        const pending = await readStillPending(steps, planification, callPending, quantity)
        if (!pending) return
        return steps.writeAction(() => callDistribuirPlanificacionXLineasProduccion([distribution]), {
          preloader: t('planner.distribute.distributing'),
          ...byToast(failed),
          look: lookInPending(steps, planification, callPending, pending, quantity),
        })
      },
      countingOnce([planification], about, 'distribuir'),
    )
    return tellDone(tap, { done: t('planner.distribute.done'), about, reload })
  }

  async function askForDivideOrder() {
    const typed = await prompt({
      title: t('planner.divide.button'),
      text: t('planner.divide.question', { max: CantidadPalet - 1 }),
      inputmode: 'numeric',
    })
    // A prompt that gives no answer ends quietly, whereas an empty text would go on, parse to NaN
    // and be told as not a number.
    if (typed === undefined) return
    const pallets = parseInt(typed, 10)
    if (Number.isNaN(pallets)) return BkNotification.Failure(t('planner.divide.notANumber'))
    // With 5 pallets on the card, 1 to 4 divide it, 0 and 6 are refused with a message, and 5
    // changes nothing because no second part would be left.
    if (pallets <= 0) return BkNotification.Failure(t('planner.divide.tooFew'))
    if (pallets > CantidadPalet) return BkNotification.Failure(t('planner.divide.tooMany'))
    if (pallets === CantidadPalet) return
    // divideOrder returns the store fields to replace, so nothing is sent to the ERP and no reload
    // follows.
    Object.assign(store, divideOrder(store, planification, pallets))
    BkNotification.Toast(t('planner.divide.done'))
  }

  async function askForReleasePendingPallets() {
    const [callPending, title] = [pendingCall(), t('planner.release.button')]
    const [preloader, failed] = [t('planner.release.releasing'), t('planner.release.failed')]
    // All three ids go into the release, so they are checked before the operator is asked
    // anything.
    if (!OrdenProduccion?.Id || !LineaPedidoVenta?.Id || !ParteProduccionPrevistoSalida?.Id)
      return BkNotification.Failure(failed)

    const release = {
      productionOrderId: OrdenProduccion.Id,
      salesOrderLineId: LineaPedidoVenta.Id,
      pendingPalletId: ParteProduccionPrevistoSalida.Id,
    }
    const about = getPlanificationTitle(planification)
    // The ERP knows nothing of divisions, and releases the whole output part.
    const palletsOfPart = (pending: Planification[]) =>
      totalPallets(pending.filter(one => areSamePallets(one, planification)))
    const tap = erp.operation(
      async steps => {
        // The question has to name what the ERP will really release. If a part of 5 pallets was
        // divided into 2 and 3, the card for 2 still leads to a question about 5, counted from
        // this fresh reading. When no pallets of the part are left, the objection ends the
        // operation before the question.
        const now = await steps.onNow({
          read: () => steps.read(callPending, { preloader: t('planner.refreshing'), ...byToast() }),
          objection: pending => !palletsOfPart(pending) && t('common.onNow.gone'),
        })
        if (!now) return
        const pallets = t('planner.release.pallets', { count: palletsOfPart(now) })
        const markup = t('planner.release.question', { pallets: bold(pallets) })
        return (
          (await steps.ask(() => confirm({ title, markup }))) &&
          steps.writeAction(() => callReleasePendingPallets(release), { preloader, ...byToast(failed) })
        )
      },
      { what: joinNames(title, about) },
    )
    // The reload keeps the text of the release, so the preloader does not change its message
    // between the write and the refresh.
    await tellDone(tap, { done: t('planner.release.done'), about, reload: () => reload([], preloader) })
  }

  return { plan, distribute, askForDivideOrder, askForReleasePendingPallets }
}
