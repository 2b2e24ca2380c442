/*
 * Takes a read pallet from its state in the ERP to a reservation or a load on the current line.
 * The state is first reduced to a verdict, which either refuses the pallet, loads it at once when
 * it is already reserved here, or leads to the questions. Only after the answers do the writes
 * follow, in a fixed order: take it from the other loading order, reserve it for this sales order,
 * reserve it on this loading order, load it. Each step ends the whole course when it fails or is
 * cancelled, and all share the same `steps`.
 */
import type { EstadoPaleParaCarga } from '@tillora/common/sales/expedicion'
import { existenciasOf, isOrdered } from '@tillora/common/traceability/existencias'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { useParamRef } from '@tillora/params'
import { byAlert, type ErpSteps } from '@/composables/useErpCall'
import { askDialog, BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callMoveReservedPalletDifferentExpedition,
  callReservePaleOnSalesOrderLine,
} from '@/js/services/expeditions/reservations'
import { nameOfProducto, numberOf, pedidoOf, productosOf } from '../ordenCarga'
import { askEstado } from '../reading/askEstado'
import { isForOtherPedido, mayDropInternalReserva, verdictOf } from './readingVerdict'
import type { LineaState } from './useLinea'
import type { Loading } from './useLoading'

/**
 * Loads a pallet that the user has read and confirmed, or refuses it. All that its state calls for is asked before
 * anything is sent: whoever cancels leaves the pallet where it was.
 */
export async function decideOnPale(
  state: LineaState,
  loading: Loading,
  steps: ErpSteps,
  pale: UnidadContenedora,
) {
  const { orden, kind, outcome, linea, reservados, changes, reload, reloadDelPedido } = state
  const { text } = kind
  const pallet = pale.NumeroSerie
  const SalesOrderLine = linea.value.LineaPedidoVenta
  const names = { pallet, salesOrder: pedidoOf(SalesOrderLine) }

  const refuse = (...reasons: string[]) =>
    loading.refuse(text('commercialization.info.couldNotLoadPalletText', { pallet }), ...reasons)
  const tellNotMoved = () =>
    BkNotification.Failure(t('commercialization.info.couldNotMoveLoadingOrderPallet'))

  /** Undefined, and told, for a pallet that cannot come here. */
  async function readEstado() {
    // Without a state there is nothing left to decide, and the callers stop on undefined.
    const estado = await askEstado(steps, pale, { text, tell: BkNotification.Alert })
    if (!estado) return
    const order = numberOf(estado.OrdenCargaReserva)
    const verdict = verdictOf(estado, orden.Id, SalesOrderLine?.PedidoVenta)
    if (verdict === 'loadedElsewhere')
      return refuse(text('commercialization.info.palletAlreadyLoadedInOtherLoadingOrder', { order }))
    if (verdict === 'loadedHere')
      return loading.refuse(text('commercialization.info.palletAlreadyLoadedHere', { pallet }))
    // Moving is possible only for expeditions with a sales order, and only where the parameter
    // allows it.
    const mayMove = kind.conPedido && useParamRef('PermitirMoverPalesReservadosEnOrdenCarga').value
    if (verdict === 'reservedElsewhere' && !mayMove)
      return refuse(
        text('commercialization.info.palletIsReservedInLoadingOrder', { order }),
        text('commercialization.info.deleteLoadingOrderReservation'),
      )
    // The verdict travels with the state, so the later steps need not work it out again.
    return { ...estado, verdict }
  }

  /** From another loading order, another sales order, or both. */
  function askToTake(estado: EstadoPaleParaCarga) {
    const { OrdenCargaReserva, PedidoVentaReserva, ReservadoOrdenCarga: isOnCarga } = estado
    // Either parameter only changes the wording of the question here; the user is asked in any
    // case.
    const isAutomatic =
      useParamRef('EliminarReservaAnteriorExpediciones').value ||
      mayDropInternalReserva(estado, useParamRef('EliminarReservaClientesInternosExpediciones').value)
    const question = isAutomatic
      ? t('commercialization.info.doYouWantToDeleteReservationAndReserveToCurrent')
      : t('commercialization.info.doYouWantToDeleteThisReservation')
    // A pallet on another loading order and for another sales order gets both facts and then the
    // question. One reserved only for another sales order gets that fact and the question whether
    // to reserve it for this one.
    const sentences = [
      isOnCarga &&
        t('commercialization.info.palletIsReservedInLoadingOrder', { order: numberOf(OrdenCargaReserva) }),
      isForOtherPedido(estado, SalesOrderLine?.PedidoVenta) &&
        t('commercialization.info.palletIsReservedInSalesOrder', {
          pallet,
          salesOrder: numberOf(PedidoVentaReserva),
        }),
      isOnCarga ? question : t('commercialization.info.doYouWantToReserveInSalesOrder', names),
    ]
    return steps.ask(() => confirm({ text: sentences.filter(Boolean).join('. '), ok: t('common.confirm') }))
  }

  /** Undefined for neither. */
  async function askReserveOrLoad() {
    // The order has to match the first two buttons, since the answer is used as an index. Cancel
    // is button 2, has no entry and so gives undefined, just like a dialog without an answer.
    const ways = ['reserve', 'load'] as const
    const question = {
      text: text('commercialization.info.doYouWantToReserveAndLoad', { pallet }),
      vertical: true,
      buttons: [
        { text: text('commercialization.common.onlyReserve') },
        { text: text('commercialization.common.reserveAndLoad'), look: 'main' as const },
        { text: text('common.cancel') },
      ],
    }
    const answer = await steps.ask(() => askDialog(question))
    return answer === undefined ? undefined : ways[answer]
  }

  async function takeFromCarga({ OrdenCargaReserva }: EstadoPaleParaCarga) {
    // `what` names the write by pallet and by the loading order that loses it.
    const done = await steps.writeAction(() => callMoveReservedPalletDifferentExpedition(pale.Id), {
      what: `${t('commercialization.common.deleteReservation')} ${pallet} (${numberOf(OrdenCargaReserva)})`,
      preloader: t('commercialization.info.movingLoadingOrderPallet'),
      onRefused: tellNotMoved,
    })
    if (!done) return
    await reload({ isQuiet: true, steps }) // The ERP may have freed the pallet, or brought it here.
    // The state read before the write no longer holds, so the verdict is formed afresh: the pallet
    // may now be free, reserved here or still bound to another sales order.
    const estado = await readEstado()
    // Anything but reservedElsewhere goes back to the caller, undefined included, which readEstado
    // has already told. If the pallet is still on the other loading order, the move had no effect
    // and that is reported.
    if (estado?.verdict !== 'reservedElsewhere') return estado
    tellNotMoved()
  }

  async function reserveForPedido() {
    const done = await steps.writeAction(
      () =>
        callReservePaleOnSalesOrderLine({
          ContainerUnit: pale,
          SalesOrderLine: SalesOrderLine!,
          DeleteOtherReserves: true,
        }),
      {
        ...byAlert(t('common.information')),
        what: `${t('commercialization.common.reservePallet')} ${pallet} (${names.salesOrder})`,
        preloader: t('commercialization.info.reservingPalletInSalesOrder', names),
      },
    )
    if (!done) return false
    // Counted only after the ERP has accepted the reservation.
    changes.value++
    // Not awaited, so the refresh does not hold up the steps that follow.
    void reloadDelPedido()
    BkNotification.Toast(t('commercialization.info.palletReservedInSalesOrder', names))
    return true
  }

  async function loadReservation() {
    const findRow = () => reservados.value.find(({ UnidadContenedora }) => UnidadContenedora.Id === pale.Id)
    // The list on the page may be older than the reservation, so it is reloaded once, and only
    // when the pallet is not in it. A failed reload ends the attempt.
    if (!findRow() && !(await reload({ steps }))) return
    const row = findRow()
    // Reserved on this loading order but still not among the line's pallets means that it sits on
    // another line.
    return row
      ? loading.loadReserved(steps, [row])
      : refuse(t('commercialization.info.palletIsOnAnotherLine'))
  }

  let estado = await readEstado()
  if (!estado) return
  // Nothing has to be taken or reserved, so neither question is asked.
  if (estado.verdict === 'reservedHere') return loadReservation()
  // Only a pallet that would be taken from elsewhere passes these checks; a free one goes straight
  // to the choice between reserving and loading.
  if (estado.verdict !== 'free') {
    // The other order would lose it for nothing.
    const { Producto } = linea.value
    // One matching product among the pallet's contents is enough.
    if (!existenciasOf(pale, 'Producto').some(({ Articulo }) => isOrdered(Articulo, Producto)))
      return refuse(
        t('commercialization.info.palletHoldsOtherProduct', {
          product: productosOf(pale),
          ordered: nameOfProducto(Producto),
        }),
      )
    // The line is reloaded first so that freeFor looks at current slots. Asking before this could
    // win a consent for a pallet that has no place here.
    if (!(await reload({ steps })) || !loading.freeFor(pale)) return
    if (!(await askToTake(estado))) return
  }
  // The last question. Up to here nothing has been written, so cancelling changes nothing.
  const wanted = await askReserveOrLoad()
  if (!wanted) return

  // Replaces the state, and the checks below go by the new verdict. Reserved elsewhere may become
  // forOtherPedido, which then needs the sales order step as well, or reservedHere, which skips
  // both reservations.
  if (estado.verdict === 'reservedElsewhere') estado = await takeFromCarga(estado)
  if (!estado) return
  if (estado.verdict === 'forOtherPedido' && !(await reserveForPedido())) return
  // A pallet that the move has already brought here must not be reserved a second time.
  if (estado.verdict !== 'reservedHere' && !(await loading.reserve(steps, pale))) return
  // Loading goes through the reservation just made, so the pallet is looked up again among the
  // reserved ones.
  if (wanted === 'load') await loadReservation()
  else outcome.success(text('commercialization.info.palletIsReservedSuccessfully', { pallet }))
  void reloadDelPedido()
}
