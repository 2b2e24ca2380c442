import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type { ReservaEliminar, ReservaLineaPedidoVentaPicking } from '@tillora/common/traceability/picking'
import { shallowRef, watch } from 'vue'
import { reasonOf, useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callEliminarReservaDePaleLineaPedidoParaPicking,
  callReservarPalesLineaPedido,
  callReservasLineasPedidoVentaParaPicking,
} from '@/js/services/traceability/picking'
import { ValidateUsePaleInMerchandise, type Ask } from '../reading/paleChecks'
import { pickingSubject } from './infoPicking'

/** The pallets that the ERP has reserved for an order line. */
export function useReservas(linea: () => LineaPedidoVenta, ask: Ask) {
  const erp: ErpCall = useErpCall({
    subject: () => [`pedidoVenta:${linea().PedidoVenta.Id}`, pickingSubject(linea().Id)],
    reload,
  })
  const reservas = shallowRef<ReservaLineaPedidoVentaPicking[] | 'loading' | 'failed'>('loading')

  async function reload() {
    reservas.value = 'loading'
    const found = await erp.readAction(() => callReservasLineasPedidoVentaParaPicking(linea().Id), {
      preloader: false,
      latest: 'reservas',
      onRefused({ Mensaje }) {
        reservas.value = 'failed'
        BkNotification.Failure(Mensaje || t('commercialization.picking.reservations.getReservation.error'))
      },
      tellFailure: () => (reservas.value = 'failed'),
    })
    if (found !== undefined) reservas.value = found ?? []
  }
  watch(linea, reload, { immediate: true })

  async function SENDDeleteReservation(steps: ErpSteps, reserva: ReservaEliminar, undoTransfer = false) {
    const isDeleted = await steps.writeAction(
      () => callEliminarReservaDePaleLineaPedidoParaPicking([reserva], undoTransfer),
      {
        preloader: t('commercialization.info.deletingReservation'),
        backText: '',
        onRefused: refusal =>
          BkNotification.Failure(
            t('commercialization.picking.reservations.delete.error', { error: reasonOf(refusal) }),
          ),
      },
    )
    if (!isDeleted) return false
    BkNotification.Toast(t('commercialization.picking.reservations.delete.success'))
    void reload()
    return true
  }

  function remove(reserva: ReservaLineaPedidoVentaPicking, undoTransfer = false) {
    if (reserva.Reserva?.Id)
      return erp.operation(steps => SENDDeleteReservation(steps, reserva, undoTransfer))
    // Without its `Id` the ERP would remove every reservation of the pallet.
    BkNotification.Failure(t('commercialization.picking.reservations.delete.nothingToDelete'))
    return reload()
  }

  const reserveWhole = (pale: UnidadContenedora) =>
    erp.operation(async steps => {
      const { Id, PedidoVenta } = linea()
      const check = { erp: steps, pale, idPedido: PedidoVenta.Id }
      if (!(await ValidateUsePaleInMerchandise(check, 'reservation', ask, SENDDeleteReservation))) return

      const isReserved = await steps.writeAction(() => callReservarPalesLineaPedido(Id, [pale]), {
        preloader: t('commercialization.info.makingReservation'),
        backText: '',
        onRefused: refusal =>
          BkNotification.Failure(
            t('commercialization.picking.reservations.processTotal.error', { error: reasonOf(refusal) }),
          ),
      })
      if (!isReserved) return
      BkNotification.Toast(t('commercialization.picking.reservations.processTotal.success'))
      void reload()
    })

  return { erp, reservas, reload, remove, reserveWhole }
}
