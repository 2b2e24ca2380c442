import { cargaLegibleDe, type Respuesta } from '@tillora/common/respuesta'
import { toastConnectionFailed, toastRefusal, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callObtenerPedidosPendientesPlanificacionXLineaProduccion } from '@/js/services/traceability/gestionPedidos/pedidosDeLinea'
import {
  callEliminarPedidoPlanificadoEnPuntoPaletizado,
  callPlanificarPedidoEnPuntoPaletizado,
} from '@/js/services/traceability/gestionPedidos/planificacion'
import { callCambiarOrdenPedidosPlanificados } from '@/js/services/traceability/paletizado/pedidos'
import { isStillAsShown, palesIn, planningWrite } from '../planningWrite'
import {
  divided,
  NO_FILTER,
  placed,
  planningIdOf,
  productionOrderOf,
  without,
  withPlanningId,
  type Card,
} from './boardCards'
import type { Board } from './useBoard'

const PALE_IN_PROGRESS = '214'

/** The card has moved already. Unless it is done, the lists are reloaded, and it is where the ERP has it. */
const BEHIND_THE_CARD = { preloader: false, tellFailure: toastConnectionFailed } as const

function tellNotUnplanned({ Codigo, Mensaje }: Respuesta) {
  BkNotification.Failure(
    `${Codigo}` === PALE_IN_PROGRESS
      ? t('production.manageProductionLines.unplanValidation.needFinishToastText')
      : Mensaje || t('production.manageProductionLines.unplanValidation.errorToastText'),
  )
}

/** What the planner does with the cards. */
export function useBoardMoves({
  erp,
  linea,
  punto,
  planned,
  pending,
  shownPending,
  filter,
  reloadLists,
  refresh,
}: Board) {
  async function saveOrder(steps: ErpSteps) {
    const ids = productionOrderOf(planned.cards).join()
    return !!(await steps.writeAction(() => callCambiarOrdenPedidosPlanificados(ids), { preloader: false }))
  }

  function plan(card: Card, position: number) {
    const [productionLineId, palletizingPointId] = [linea.value?.Id, punto.value?.Id]
    if (!productionLineId)
      return BkNotification.Failure(
        t('production.manageProductionLines.info.palletizingPointBeforePlanToastText'),
      )
    if (!palletizingPointId) {
      BkNotification.Failure(
        t('production.manageProductionLines.info.needPalletizingPointOnNewOrderToastText'),
      )
      return refresh()
    }

    return erp.operation(async steps => {
      const quantity = card.CantidadPalet
      const { subject, planning } = planningWrite(card, productionLineId, palletizingPointId)
      const shown = pending.cards
      pending.cards = without(pending.cards, card)
      planned.cards = placed(planned.cards, card, position)
      const callCurrent = () => callObtenerPedidosPendientesPlanificacionXLineaProduccion(productionLineId)
      const accepted =
        (await isStillAsShown(card, shown, callCurrent, false)) &&
        (await steps.writeAction(callPlanificarPedidoEnPuntoPaletizado, {
          ...BEHIND_THE_CARD,
          onRefused: toastRefusal,
          reload: reloadLists,
          subject,
          // Without a verdict in time the lists are reloaded anyway.
          counts: { ...planning, onDone: () => {}, shownByReload: true },
        }))
      if (!accepted) return planned.cards.includes(card) && reloadLists()
      if (quantity <= 0) {
        BkNotification.Toast(
          t('production.manageProductionLines.info.palletsUnplannedToastText', { quantity }),
        )
        return planned.load(punto.value?.Id)
      }
      BkNotification.Toast(t('production.manageProductionLines.info.orderPlannedToastText'))

      // An order that lacks some of the point's plannings must not be saved.
      const id = Number(cargaLegibleDe(accepted))
      if (!id || planned.state !== 'loaded' || !planned.cards.includes(card)) return reloadLists()
      const isJoined = card.Dividido || productionOrderOf(planned.cards).includes(id)
      planned.cards = withPlanningId(planned.cards, card, id)
      if (await saveOrder(steps)) await refresh()
      else if (isJoined) await reloadLists()
    })
  }

  const unplan = (card: Card) =>
    erp.operation(async steps => {
      const idPunto = punto.value!.Id
      planned.cards = without(planned.cards, card)
      pending.cards = placed(pending.cards, card, 0)
      filter.value = NO_FILTER
      const accepted = await steps.writeAction(
        () =>
          callEliminarPedidoPlanificadoEnPuntoPaletizado(
            planningIdOf(card),
            idPunto,
            card.IdLineaPedidoVenta,
          ),
        { ...BEHIND_THE_CARD, onRefused: tellNotUnplanned, reload: reloadLists },
      )
      if (!accepted) return pending.cards.includes(card) && reloadLists()
      BkNotification.Toast(t('production.manageProductionLines.info.orderUnplannedToastText'))
      pending.cards = withPlanningId(pending.cards, card, 0)
      if (pending.state !== 'loaded') await pending.load(linea.value?.Id)
    })

  const reorder = (card: Card, position: number) =>
    erp.operation(async steps => {
      planned.cards = placed(planned.cards, card, position)
      if (!(await saveOrder(steps))) return
      BkNotification.Toast(t('production.manageProductionLines.changeOrder.successToastText'))
      await refresh()
    })

  /** The ERP keeps no order of the pending cards. `position` counts those that the filters let through. */
  function reorderPending(card: Card, position: number) {
    pending.cards = placed(pending.cards, card, pending.cards.indexOf(shownPending.value[position]!))
  }

  function divide(card: Card, pales: number) {
    pending.cards = divided(pending.cards, card, pales)
  }

  /** Undefined when the ERP has not said. */
  const pendingPalesOf = (card: Card) =>
    pending.state === 'loaded' ? palesIn(pending.cards, card) : undefined

  return { plan, unplan, reorder, reorderPending, divide, pendingPalesOf }
}
