/*
 * Applies the operator's changes to the planned orders of one point. A new sequence shows on
 * screen at once and is saved behind it, so the code afterwards has to put the former list back or
 * load again when the save falls short. Moves made while a save runs join the queue of that point
 * instead of opening a second request. Ending an order and correcting its quantity go through the
 * station's `operate` instead, and load the work again only once the ERP has accepted.
 */
import { hasCodigo } from '@tillora/common/respuesta'
import { savePuntoOrder, type Movement } from '@/components/common/lineOrders/puntoOrder'
import {
  failureText,
  isLocked,
  reasonOf,
  tellStillWaiting,
  toastRefusal,
  useErpCall,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido } from '@/js/services/traceability/gestionPedidos/planificacion'
import { callFinalizarFabricacionLineaPedido } from '@/js/services/traceability/paletizado/pedidos'
import { joinNames } from '@/js/utils/joinNames'
import { textOf, type Pedido } from '../work'
import { puntoSubject } from '../puntoSubject'
import type { Station } from '../useStation'

const HAS_PALE_EN_CURSO = 214

const { Failure, Toast } = BkNotification

const idOf = (pedido: Pedido) => pedido.IdPartesProduccionPrevistoSalidaPuntoPaletizado

/** The card without which both lists read the same. */
function movedAmong(before: Pedido[], after: Pedido[]): Pedido | undefined {
  // At the first place that differs, either a card has come up or one has left downwards. From A B
  // C to C A B, place 0 holds C with A right behind it, so C was moved. From A B C to B C A, C
  // follows instead of A, so A was moved. Equal lists give -1, and with it undefined.
  const place = after.findIndex((pedido, i) => pedido !== before[i])
  return (after[place + 1] === before[place] ? after : before)[place]
}

/** What is done to the planned orders themselves: their sequence, their end, their quantity. */
export function usePlannedPedidos(station: Station) {
  const { punto, pedidos, pedidoSeleccionado, operate, reload } = station
  const subject = () => punto.value && puntoSubject(punto.value)
  const saving = useErpCall({ subject })
  const { isSavingOrder } = station
  /** Of one point: what has been moved since its last request went out. */
  let queue: { idPunto: number; movements: Movement[] } | undefined

  /** Quick moves are saved one after another, and those that wait together. */
  async function sort(updated: Pedido[], moved = movedAmong(pedidos.value, updated)) {
    const idPunto = punto.value?.Id
    if (!idPunto || !moved) return
    // A queue of another point does not count, since its loop sends everything under its own
    // `idPunto`.
    const underWay = queue?.idPunto === idPunto ? queue : undefined
    if (!underWay && (saving.busy.value || isLocked(subject()))) return tellStillWaiting()
    // Predates the first move of the queue, so putting it back also undoes the moves that joined
    // later.
    const former = pedidos.value
    station.reorder(updated)
    const id = idOf(moved)
    if (!id) return
    // The ids of the cards now below the moved one. When C has moved to give A C B D, these are B
    // and D. Cards without an id are left out.
    const before = updated.slice(updated.indexOf(moved) + 1).flatMap(pedido => idOf(pedido) || [])
    if (underWay) return void underWay.movements.push({ id, before })

    const mine = { idPunto, movements: [{ id, before }] }
    isSavingOrder.value = true
    const what = t('production.palletizing.works.sort', { point: punto.value?.Nombre })
    const { released, ended } = saving.begin(
      async steps => {
        queue = mine // Not before: a question may have been answered with "cancel".
        const saved: boolean[] = []
        while (mine.movements.length) {
          // Empties the shared array in place, so that moves arriving during the await gather in
          // it for the next round. Two moves made during the first request go out together in the
          // second.
          const movements = mine.movements.splice(0)
          saved.push(!!(await savePuntoOrder(steps, idPunto, movements, { what, preloader: false })))
        }
        // No await lies between the last look at the length and this line, so no move can join a
        // queue that is about to be dropped.
        if (queue === mine) queue = undefined
        return saved
      },
      { what },
    )
    // When `released` wins there is no outcome yet, and so neither the way back nor the success
    // message applies.
    const outcome = await Promise.race([released, ended])
    isSavingOrder.value = false
    const saved = outcome?.result
    const isAllSaved = saved?.every(Boolean)
    // A load since then may have read the former order.
    const hasLoaded = station.isLoading.value || !pedidos.value.includes(moved)
    // `how` tells of the last one. Of quick moves an earlier one may be saved.
    if (outcome?.how === 'unsent' && !saved?.some(Boolean) && !hasLoaded) station.reorder(former)
    else if (hasLoaded || (outcome && !isAllSaved)) void station.reloadWork()
    if (isAllSaved) Toast(t('production.palletizing.info.orderChangedSuccessfully'))
  }

  function move(step: -1 | 1) {
    const pedido = pedidoSeleccionado.value
    if (!pedido) return Failure(t('production.palletizing.info.needToSelectAnOrder'))
    const position = pedidos.value.indexOf(pedido)
    // Beyond either end this is undefined, which leads to the message below.
    const neighbour = pedidos.value[position + step]
    // Names the card, because a swap of neighbours does not show which one was moved: from A B to
    // B A, `movedAmong` gives B even if A went down. `with` copies, so the list on show stays
    // intact for `sort` to keep as the former one.
    if (neighbour) return sort(pedidos.value.with(position, neighbour).with(position + step, pedido), pedido)
    Failure(
      step < 0
        ? t('production.palletizing.info.orderAlreadyHasHighestPriority')
        : t('production.palletizing.info.orderAlreadyHasLowestPriority'),
    )
  }

  async function end(pedido: Pedido) {
    const { IdPartesProduccionPrevistoSalidaPuntoPaletizado: idPlanificacion, IdLineaPedidoVenta } = pedido
    const tellNotEnded = (reason: string) =>
      Failure(`${t('production.palletizing.endOrder.failed')}. ${reason}`, 6000)
    const ended = await operate(t('production.palletizing.works.end', { order: textOf(pedido) }), erp => {
      const idPunto = punto.value!.Id
      return erp.writeAction(
        () => callFinalizarFabricacionLineaPedido(idPlanificacion, idPunto, IdLineaPedidoVenta),
        {
          preloader: t('production.palletizing.endOrder.preloaderText'),
          // A pallet in progress gets its own explanation; any other refusal is told in the words
          // that `reasonOf` finds.
          onRefused: refusal =>
            tellNotEnded(
              hasCodigo(refusal, HAS_PALE_EN_CURSO)
                ? t('production.palletizing.endOrder.hasPallet')
                : reasonOf(refusal),
            ),
          tellFailure: error => tellNotEnded(failureText(error)),
        },
      )
    })
    if (!ended) return
    Toast(joinNames(t('production.palletizing.endOrder.success'), textOf(pedido)))
    void reload()
  }

  /** Sets the planned pallets to those that the customer still waits for. `onAnswer` runs on a yes and on a no. */
  async function adjustQuantity(pedido: Pedido, onAnswer: () => void) {
    const what = t('production.palletizing.works.quantity', { order: textOf(pedido) })
    const reply = await operate(what, erp => {
      const idPunto = punto.value!.Id
      return erp.writeReply(
        () =>
          callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido(
            idPunto,
            pedido.IdLineaPedidoVenta,
            pedido.IdPartesProduccionPrevistoSalidaPuntoPaletizado,
            pedido.OrdenProduccion?.Id ?? 0,
          ),
        { preloader: t('common.updatingQuantities') },
      )
    })
    // No reply is not an answer, so `onAnswer` is left uncalled here, whereas a refusal further
    // down has already run it.
    if (!reply) return
    onAnswer()
    if (!reply.Valor) return toastRefusal(reply)
    Toast(reply.Mensaje)
    void reload()
  }

  return { sort, move, end, adjustQuantity }
}
