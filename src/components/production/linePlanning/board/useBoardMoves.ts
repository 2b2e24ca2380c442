import { hasCodigo, type Respuesta } from '@tillora/common/respuesta'
import { awaitPlanned, savePlannedPlace, savePuntoOrder } from '@/components/common/lineOrders/puntoOrder'
import { byToast, newEntry, type Outcome } from '@/composables/useErpCall'
import { connectionText } from '@/js/common/erp/failures'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callEliminarPedidoPlanificadoEnPuntoPaletizado } from '@/js/services/traceability/gestionPedidos/planificacion'
import { joinNames } from '@/js/utils/joinNames'
import { numberOf, palesAt, palesIn, planningWrite, readPending } from '../planningWrite'
import {
  divided,
  NO_FILTER,
  placed,
  planningIdOf,
  productionOrderOf,
  takenBack,
  without,
  type Card,
} from './boardCards'
import type { Board } from './useBoard'
import type { CardList } from './useCardList'

const PALE_IN_PROGRESS = 214

function tellNotUnplanned({ Codigo, Mensaje }: Respuesta) {
  BkNotification.Failure(
    hasCodigo({ Codigo }, PALE_IN_PROGRESS)
      ? t('production.manageProductionLines.unplanValidation.needFinishToastText')
      : Mensaje || t('production.manageProductionLines.unplanValidation.errorToastText'),
  )
}

const reorderingOptions = (card: Card) => ({
  what: `${t('production.manageProductionLines.changeOrder.what')} · ${card.Pedido}`,
  preloader: false as const,
})

/** By its name: the pallets themselves have just been told as planned. */
const tellNoPlace = (card: Card, error: unknown) =>
  BkNotification.Alert(`${reorderingOptions(card).what}\n\n${connectionText(error)}`, t('common.error'))

/** What the planner does with the cards. Each moves at once, and the ERP follows. */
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
  refreshFiltered,
}: Board) {
  /**
   * For a move to `list` that is not done. Unless the lists load already, the card goes back to where the ERP has it, or
   * to where it stands now if nothing was sent: without a network, loading would take all cards away.
   */
  function keepPlace(card: Card, list: CardList) {
    const [atPunto, waiting, chosen] = [planned.cards, pending.cards, filter.value]
    return function putBack(outcome: Outcome<unknown> | void) {
      if (list.state === 'loading' || !list.cards.includes(card)) return
      if (outcome?.how !== 'unsent') return reloadLists()
      planned.cards = atPunto
      pending.cards = waiting
      filter.value = chosen
    }
  }

  async function plan(card: Card, position: number) {
    const [productionLineId, chosen] = [linea.value?.Id, punto.value]
    if (!productionLineId)
      return BkNotification.Failure(
        t('production.manageProductionLines.info.palletizingPointBeforePlanToastText'),
      )
    if (!chosen) {
      BkNotification.Failure(
        t('production.manageProductionLines.info.needPalletizingPointOnNewOrderToastText'),
      )
      return refresh()
    }

    const quantity = card.CantidadPalet
    const { subject, planning, callPlan } = planningWrite(card, productionLineId, chosen)
    const before = productionOrderOf(planned.cards.slice(position))
    const sent = newEntry()
    /** What the order line has pending on this line right before. */
    let pales = 0
    let isMoved = false
    const putBack = keepPlace(card, planned)
    const { planned: outcome, onPlanned } = awaitPlanned()
    const { released, ended } = erp.begin(
      async steps => {
        pending.cards = without(pending.cards, card)
        planned.cards = placed(planned.cards, card, position)
        const waiting = await readPending(steps, card, quantity, productionLineId, false)
        if (!waiting) return
        pales = waiting.pales
        const accepted = await steps.writeAction(callPlan, { preloader: false, ...byToast() })
        if (!accepted) return
        onPlanned()
        if (quantity <= 0) return accepted
        const planning = { accepted, idLineaPedido: card.IdLineaPedidoVenta, before }
        isMoved = !!(await savePlannedPlace(steps, chosen.Id, planning, {
          ...reorderingOptions(card),
          tellFailure: error => tellNoPlace(card, error),
        }))
        return accepted
      },
      {
        subject,
        counts: {
          ...planning,
          sent,
          onDone() {},
          /** One of before a restart is asked about: what was pending then is not known. */
          async look(looked) {
            if (looked !== sent || !(await refreshFiltered()) || linea.value?.Id !== productionLineId) return
            // A negative quantity, which takes planned pallets back, leaves the list like any other.
            return (pales - palesIn(pending.cards, card)) / quantity >= 1
          },
        },
      },
    )
    const tap = Promise.race([released, ended])
    const first = await Promise.race([outcome, tap])
    if (first !== true && !first?.result) return putBack(first)
    BkNotification.Toast(
      quantity > 0
        ? joinNames(
            t('production.manageProductionLines.info.orderPlannedToastText'),
            numberOf(card),
            palesAt(quantity, chosen.Nombre),
          )
        : joinNames(
            t('production.manageProductionLines.info.palletsUnplannedToastText', { quantity }),
            numberOf(card),
          ),
    )
    // What was dropped last mostly stands there already, and the lists load beside the look at its place.
    await Promise.all([tap, before.length || refreshFiltered()])
    if (before.length || isMoved) await refreshFiltered()
  }

  async function unplan(card: Card) {
    const idPunto = punto.value!.Id
    const putBack = keepPlace(card, pending)
    const { released, ended } = erp.begin(
      steps => {
        planned.cards = without(planned.cards, card)
        pending.cards = placed(pending.cards, card, 0)
        filter.value = NO_FILTER
        return steps.writeAction(
          () =>
            callEliminarPedidoPlanificadoEnPuntoPaletizado(
              planningIdOf(card),
              idPunto,
              card.IdLineaPedidoVenta,
            ),
          { preloader: false, ...byToast(), onRefused: tellNotUnplanned },
        )
      },
      {
        what: `${t('production.manageProductionLines.unplanValidation.what')} · ${card.Pedido}`,
        // No other order has to wait for a slow reply.
        subject: `planificacion:${card.IdLineaPedidoVenta}`,
      },
    )
    const outcome = await Promise.race([released, ended])
    if (!outcome?.result) return putBack(outcome)
    BkNotification.Toast(
      joinNames(t('production.manageProductionLines.info.orderUnplannedToastText'), numberOf(card)),
    )
    pending.cards = takenBack(pending.cards, card)
    if (pending.state !== 'loaded') await pending.load(linea.value?.Id)
  }

  async function reorder(card: Card, position: number) {
    const { Id: idPunto, Nombre } = punto.value!
    const options = reorderingOptions(card)
    const putBack = keepPlace(card, planned)
    const { released, ended } = erp.begin(steps => {
      planned.cards = placed(planned.cards, card, position)
      const before = productionOrderOf(planned.cards.slice(position + 1))
      return savePuntoOrder(steps, idPunto, [{ id: planningIdOf(card), before }], options)
    }, options)
    const outcome = await Promise.race([released, ended])
    if (!outcome?.result) return putBack(outcome)
    BkNotification.Toast(
      joinNames(t('production.manageProductionLines.changeOrder.successToastText'), Nombre),
    )
    await refreshFiltered()
  }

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
