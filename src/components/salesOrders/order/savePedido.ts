import { reasonOf, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callSaveSaleOrder } from '@/js/services/salesOrders/salesOrders'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { alertFailure } from './alertFailure'

const REFUSAL_MS = 3500

/** Sends the working order. `finish` runs when the ERP has it, also if the page has been left by then. */
export async function savePedido(erp: ErpCall, finish: () => unknown) {
  const store = useAppOrdersStore()
  const { actualOrder, workKey } = store
  if (!actualOrder) return
  const pedido = { ...actualOrder, Observaciones: actualOrder.Observaciones ?? { Texto: '' } }

  /** The device's copy has no ids for what was new: saved again, it would count twice. */
  function onSaved() {
    if (store.workKey === workKey) store.resetValuesApp()
    BkNotification.Toast(t('commercialization.info.salesOrderSaved'))
    return finish()
  }

  const creates = !pedido.Id || pedido.lineasPedidoVenta.some(({ Id }) => !Id)
  const isSaved = await erp.writeAction(() => callSaveSaleOrder(pedido), {
    preloader: t('commercialization.info.savingSalesOrder'),
    onRefused: refusal => BkNotification.Failure(reasonOf(refusal), REFUSAL_MS),
    tellFailure: alertFailure(t('commercialization.info.salesOrderNotCreated')),
    reload: () => {},
    askBeforeRepeat: creates ? { key: `pedidoVenta:${workKey}`, onAlreadyDone: onSaved } : undefined,
  })
  if (isSaved) await onSaved()
}
