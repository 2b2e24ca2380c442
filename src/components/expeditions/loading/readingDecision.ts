import type { EstadoPaleParaCarga } from '@tillora/common/sales/expedicion'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { useParamRef } from '@tillora/params'
import type { ErpSteps } from '@/composables/useErpCall'
import { askDialog, BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callMoveReservedPalletDifferentExpedition,
  callReservePaleOnSalesOrderLine,
} from '@/js/services/expeditions/reservations'
import { alerted } from '../erpFailure'
import { numberOf, pedidoOf } from '../ordenCarga'
import { askEstado } from '../reading/askEstado'
import { mayDropInternalReserva, verdictOf } from './readingVerdict'
import type { LineaState } from './useLinea'
import type { Loading } from './useLoading'

/** Loads a pallet that the user has read and confirmed, after the questions that its state calls for; or refuses it. */
export function decideOnPale(state: LineaState, loading: Loading, steps: ErpSteps, pale: UnidadContenedora) {
  const { orden, kind, outcome, linea, reservados, changes, reload, reloadDelPedido } = state
  const { text } = kind
  const pallet = pale.NumeroSerie

  const refuse = (...reasons: string[]) =>
    loading.refuse(text('commercialization.info.couldNotLoadPalletText', { pallet }), ...reasons)
  const tellNotMoved = () =>
    BkNotification.Failure(t('commercialization.info.couldNotMoveLoadingOrderPallet'))

  const ask = (sentences: string[]) =>
    steps.ask(() => confirm({ text: sentences.join('. '), ok: t('common.confirm') }))

  async function decide(wasMoved = false): Promise<unknown> {
    const estado = await askEstado(steps, pale, { text, tell: BkNotification.Alert })
    if (!estado) return
    const order = numberOf(estado.OrdenCargaReserva)

    switch (verdictOf(estado, orden.Id, linea.value.LineaPedidoVenta?.PedidoVenta)) {
      case 'loadedElsewhere':
        return refuse(text('commercialization.info.palletAlreadyLoadedInOtherLoadingOrder', { order }))
      case 'loadedHere':
        return loading.refuse(text('commercialization.info.palletAlreadyLoadedHere', { pallet }))
      case 'reservedElsewhere':
        if (wasMoved) return tellNotMoved()
        if (kind.conPedido && useParamRef('PermitirMoverPalesReservadosEnOrdenCarga').value)
          return offerMove(estado)
        return refuse(
          text('commercialization.info.palletIsReservedInLoadingOrder', { order }),
          text('commercialization.info.deleteLoadingOrderReservation'),
        )
      case 'reservedHere':
        return loadReservation()
      case 'forOtherPedido':
        return offerThisPedido(estado)
      case 'free':
        return offerReservation()
    }
  }

  async function loadReservation() {
    const findRow = () => reservados.value.find(({ UnidadContenedora }) => UnidadContenedora.Id === pale.Id)
    if (!findRow() && !(await reload({ steps }))) return
    const row = findRow()
    return row
      ? loading.loadReserved(steps, [row])
      : refuse(t('commercialization.info.palletIsOnAnotherLine'))
  }

  async function offerMove(estado: EstadoPaleParaCarga) {
    const isAutomatic =
      useParamRef('EliminarReservaAnteriorExpediciones').value ||
      mayDropInternalReserva(estado, useParamRef('EliminarReservaClientesInternosExpediciones').value)
    const sentences = [
      t('commercialization.info.palletIsReservedInLoadingOrder', {
        order: numberOf(estado.OrdenCargaReserva),
      }),
      t(
        isAutomatic
          ? 'commercialization.info.doYouWantToDeleteReservationAndReserveToCurrent'
          : 'commercialization.info.doYouWantToDeleteThisReservation',
      ),
    ]
    if (!(await ask(sentences))) return

    const done = await steps.writeAction(() => callMoveReservedPalletDifferentExpedition(pale.Id), {
      what: `${t('commercialization.common.deleteReservation')} ${pallet} (${numberOf(estado.OrdenCargaReserva)})`,
      preloader: t('commercialization.info.movingLoadingOrderPallet'),
      onRefused: tellNotMoved,
    })
    if (!done) return
    await reload({ isQuiet: true, steps }) // The ERP may have freed the pallet, or brought it here.
    return decide(true)
  }

  async function offerThisPedido({ PedidoVentaReserva }: EstadoPaleParaCarga) {
    const SalesOrderLine = linea.value.LineaPedidoVenta!
    const names = { pallet, salesOrder: pedidoOf(SalesOrderLine) }
    const sentences = [
      t('commercialization.info.palletIsReservedInSalesOrder', {
        pallet,
        salesOrder: numberOf(PedidoVentaReserva),
      }),
      t('commercialization.info.doYouWantToReserveInSalesOrder', names),
    ]
    if (!(await ask(sentences))) return

    const done = await steps.writeAction(
      () =>
        callReservePaleOnSalesOrderLine({ ContainerUnit: pale, SalesOrderLine, DeleteOtherReserves: true }),
      {
        ...alerted(t('common.information')),
        what: `${t('commercialization.common.reservePallet')} ${pallet} (${names.salesOrder})`,
        preloader: t('commercialization.info.reservingPalletInSalesOrder', names),
      },
    )
    if (!done) return
    changes.value++
    BkNotification.Toast(t('commercialization.info.palletReservedInSalesOrder', names))
    void reloadDelPedido()
    return decide()
  }

  async function offerReservation() {
    const [ONLY_RESERVE, RESERVE_AND_LOAD] = [0, 1]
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
    if (answer !== ONLY_RESERVE && answer !== RESERVE_AND_LOAD) return

    const row = await loading.reserve(steps, pale)
    if (row && answer === RESERVE_AND_LOAD) await loading.loadReserved(steps, [row])
    else if (row) outcome.success(text('commercialization.info.palletIsReservedSuccessfully', { pallet }))
    void reloadDelPedido()
  }

  return decide()
}
