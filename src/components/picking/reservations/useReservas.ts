/*
 * Reads the reservations of one order line and offers two writes on them: taking one off and
 * reserving a whole pallet. `linea` is a getter, so the reads and the places of the writes are
 * worked out from the line that is current at the call. Both writes go through the same `erp`,
 * report a refused write with its reason, and only after success show a toast and read the list
 * again.
 */
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type { ReservaLineaPedidoVentaPicking } from '@tillora/common/traceability/picking'
import { reasonOf, useErpCall, type Subject } from '@/composables/useErpCall'
import { useLoadedList } from '@/composables/useLoadedList'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callEliminarReservaDePaleLineaPedidoParaPicking,
  callReservarPalesLineaPedido,
  callReservasLineasPedidoVentaParaPicking,
} from '@/js/services/traceability/picking'
import { joinNames } from '@/js/utils/joinNames'
import { nameOfLinea } from '../pickingTexts'
import { RemoveReservationPale, ValidateUsePaleInMerchandise } from '../reading/paleChecks'
import { pickingSubject } from './infoPicking'

/** The pallets that the ERP has reserved for an order line. */
export function useReservas(linea: () => LineaPedidoVenta) {
  const place = () => [`pedidoVenta:${linea().PedidoVenta.Id}`, pickingSubject(linea().Id)] as const
  const { rows: reservas, reload } = useLoadedList(
    ({ readAction }, options) =>
      readAction(() => callReservasLineasPedidoVentaParaPicking(linea().Id), options),
    linea,
  )
  const erp = useErpCall({ subject: () => [...place()], reload })
  /** A place of its own: no pallet waits for the outcome of another one. */
  const onPale = (action: string, pallet: string) => ({
    what: `${action} ${pallet}`,
    subject: place().map((subject): Subject => `${subject}/${pallet}`),
  })

  async function remove(reserva: ReservaLineaPedidoVentaPicking, undoTransfer = false) {
    if (!reserva.Reserva?.Id) {
      // Without its `Id` the ERP would remove every reservation of the pallet.
      BkNotification.Failure(t('commercialization.picking.reservations.delete.nothingToDelete'))
      // Nothing is written in this case; the list is read again, since the row shown has no id to
      // delete by.
      return reload()
    }
    const isDeleted = await erp.writeAction(
      () => callEliminarReservaDePaleLineaPedidoParaPicking([reserva], undoTransfer),
      {
        ...onPale(
          t('commercialization.common.deleteReservation'),
          reserva.UnidadContenedora?.NumeroSerie ?? '',
        ),
        preloader: t('commercialization.info.deletingReservation'),
        onRefused: refusal =>
          BkNotification.Failure(
            t('commercialization.picking.reservations.delete.error', { error: reasonOf(refusal) }),
          ),
      },
    )
    if (!isDeleted) return
    BkNotification.Toast(t('commercialization.picking.reservations.delete.success'))
    void reload()
  }

  async function reserveWhole(pale: UnidadContenedora) {
    // Taken once, before the first wait: the check, the reservation and the toast then speak of
    // the same line, even if another one is selected meanwhile.
    const lineaPicked = linea()
    const isReserved = await erp.operation(
      async steps => {
        const check = { erp: steps, pale, linea: lineaPicked }
        const allowed = await ValidateUsePaleInMerchandise(check, 'reservation')
        if (!allowed) return
        const { reserva, origen } = allowed
        const taken = { NumeroSerie: pale.NumeroSerie, LineaPedidoVentaOrigen: origen }
        // A reservation that the check has found must go before the new one is made. If its
        // removal does not succeed, the work ends here with undefined, so nothing is reserved, and
        // the toast and the reload below are skipped.
        if (reserva && !(await RemoveReservationPale(steps, reserva, taken))) return
        return steps.writeAction(() => callReservarPalesLineaPedido(lineaPicked.Id, [pale]), {
          preloader: t('commercialization.info.makingReservation'),
          onRefused: refusal =>
            BkNotification.Failure(
              t('commercialization.picking.reservations.processTotal.error', { error: reasonOf(refusal) }),
            ),
        })
      },
      onPale(t('commercialization.common.reservePallet'), pale.NumeroSerie),
    )
    if (!isReserved) return
    BkNotification.Toast(
      joinNames(t('commercialization.picking.reservations.processTotal.success'), nameOfLinea(lineaPicked)),
    )
    void reload()
  }

  return { erp, reservas, reload, remove, reserveWhole }
}
