/*
 * Loads the list of pallets filled without an order and lets the user remove the movement behind
 * one of them. The list is requested as soon as the composable is used, and read again after a
 * removal. Removing asks for confirmation first, then writes to the ERP and tells the outcome.
 */
import type { PaleTraspasadoReprocesado } from '@tillora/common/traceability/picking'
import { reasonOf, useErpCall } from '@/composables/useErpCall'
import { useLoadedList } from '@/composables/useLoadedList'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callEliminarMovimientosAlmacenPicking,
  callObtenerUltimosPalesTraspasadosReprocesadosSinPedido,
} from '@/js/services/traceability/picking'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { formatDate } from '@/js/utils/date'
import { pickingSubject } from './infoPicking'

/** The pallets that the user has filled today without an order. */
export function usePalesSinPedido() {
  const { rows: pales, reload } = useLoadedList(async ({ readReply }, options) => {
    const usuario = useAppConfigStore().userLoginData?.UserName ?? ''
    // Worked out at each load, so a reload after midnight asks for the new day.
    const today = formatDate(new Date(), 'YYYY/M/D')
    const reply = await readReply(
      () => callObtenerUltimosPalesTraspasadosReprocesadosSinPedido(usuario, today),
      {
        ...options,
        preloader: t(
          'commercialization.picking.reservations.getReprocessedTransferWithoutOrder.preloaderText',
        ),
        backText: '',
      },
    )
    if (reply?.Valor) return reply.Tag ?? null
    // A refused reply is passed to the list's own handler. Without a reply there is nothing left
    // to do here.
    if (reply) options.onRefused(reply)
  })
  // Not awaited: the caller gets `pales` at once and the rows follow.
  void reload()
  // The subject for id 0 is the one under which `usePendingMovements` posts movements without an
  // order.
  const erp = useErpCall({ subject: pickingSubject(0), reload })

  async function removeMovement({ MovimientoAlmacen, UnidadContenedora }: PaleTraspasadoReprocesado) {
    const { IdMovimientoAlmacen, UnidadLogisticaOrigen: origen } = MovimientoAlmacen
    const isWanted = await confirm({
      title: t('commercialization.picking.reservations.removeWarehouseMovementsRequest.title'),
      text: t('commercialization.picking.reservations.removeWarehouseMovementsRequest.text', {
        serialNumber: origen.NumeroSerie,
      }),
      onSheet: true,
    })
    if (!isWanted) return
    // The movement is named by its own id together with that of the pallet the goods came from,
    // not the pallet that was filled.
    const isRemoved = await erp.writeAction(
      () => callEliminarMovimientosAlmacenPicking([IdMovimientoAlmacen], origen.Id),
      {
        what: `${t('common.delete')} ${origen.NumeroSerie} → ${UnidadContenedora.NumeroSerie}`,
        preloader: t('commercialization.picking.reservations.removeWarehouseMovements.preloaderText'),
        onRefused: refusal =>
          BkNotification.Failure(
            t('commercialization.picking.reservations.removeWarehouseMovements.error', {
              error: reasonOf(refusal),
            }),
          ),
      },
    )
    // A refusal has been told by `onRefused`; the list stays as it was.
    if (!isRemoved) return
    BkNotification.Toast(t('commercialization.picking.reservations.removeWarehouseMovements.success'))
    // Awaited, so `removeMovement` ends after the list has been asked for again.
    await reload()
  }

  return { erp, pales, reload, removeMovement }
}
