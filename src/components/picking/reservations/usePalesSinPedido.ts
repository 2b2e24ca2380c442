import type { PaleTraspasadoReprocesado } from '@tillora/common/traceability/picking'
import { shallowRef } from 'vue'
import { reasonOf, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callEliminarMovimientosAlmacenPicking,
  callObtenerUltimosPalesTraspasadosReprocesadosSinPedido,
} from '@/js/services/traceability/picking'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { formatDate } from '@/js/utils/date'
import type { Ask } from '../reading/paleChecks'
import { pickingSubject } from './infoPicking'

/** The pallets that the user has filled today without an order. */
export function usePalesSinPedido(ask: Ask) {
  const erp: ErpCall = useErpCall({ subject: pickingSubject(0), reload })
  const pales = shallowRef<PaleTraspasadoReprocesado[] | 'loading' | 'failed'>('loading')

  async function reload() {
    const usuario = useAppConfigStore().userLoginData?.UserName ?? ''
    const today = formatDate(new Date(), 'YYYY/M/D')
    pales.value = 'loading'
    const reply = await erp.readReply(
      () => callObtenerUltimosPalesTraspasadosReprocesadosSinPedido(usuario, today),
      {
        preloader: t(
          'commercialization.picking.reservations.getReprocessedTransferWithoutOrder.preloaderText',
        ),
        backText: '',
        latest: 'pales',
        tellFailure: () => (pales.value = 'failed'),
      },
    )
    if (!reply) return
    pales.value = reply.Valor ? (reply.Tag ?? []) : 'failed'
    if (!reply.Valor)
      BkNotification.Failure(
        reply.Mensaje || t('commercialization.picking.reservations.getReprocessedTransferWithoutOrder.error'),
      )
  }
  void reload()

  async function removeMovement({ MovimientoAlmacen, UnidadContenedora }: PaleTraspasadoReprocesado) {
    const { IdMovimientoAlmacen, UnidadLogisticaOrigen: origen } = MovimientoAlmacen
    const isWanted = await ask(
      t('commercialization.picking.reservations.removeWarehouseMovementsRequest.title'),
      t('commercialization.picking.reservations.removeWarehouseMovementsRequest.text', {
        serialNumber: origen.NumeroSerie,
      }),
    )
    if (!isWanted) return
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
    if (!isRemoved) return
    BkNotification.Toast(t('commercialization.picking.reservations.removeWarehouseMovements.success'))
    await reload()
  }

  return { erp, pales, reload, removeMovement }
}
