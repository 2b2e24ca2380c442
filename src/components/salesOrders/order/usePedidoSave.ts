import type { PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { reasonOf, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callSaveSaleOrder } from '@/js/services/salesOrders/salesOrders'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { hasUnsavedChanges, summaryOf, restOf } from './pedido'
import type { WorkingOrder } from './useWorkingOrder'

const REFUSAL_MS = 3500
const REST_MS = 6000

interface Sent {
  pedido: PedidoVenta
  workKey: number
}

/** Sends the order in hand, which `refresh` and `reload` bring to what the ERP has, for as long as it stays there. */
export function usePedidoSave(erp: ErpCall, { refresh, reload }: Partial<WorkingOrder> = {}) {
  const store = useAppOrdersStore()
  const { stack, isActive } = usePage()

  async function save(steps: ErpSteps) {
    const { workKey } = store
    // It goes out whole, and another tablet may have changed it.
    if (store.actualOrder?.Id && refresh && !(await refresh(steps))) return
    const { actualOrder } = store
    if (!actualOrder || store.workKey !== workKey) return
    const pedido = { ...actualOrder, Observaciones: actualOrder.Observaciones ?? { Texto: '' } }

    /** The device's copy has no ids for what was new: saved again, it would count twice. */
    async function takeSaved(sent: Sent) {
      if (!store.actualOrder || store.workKey !== workKey) return
      const isEnteredAgain = sent.workKey !== workKey
      const rest = restOf(store.actualOrder, store.orderChanges, sent.pedido, isEnteredAgain)
      const isAnyLeft = hasUnsavedChanges(rest.pedido, null, rest.changes)
      if (!isAnyLeft && isActive.value) {
        store.resetValuesApp()
        return stack.returnTo(SALES_ORDER_PATHS.search)
      }
      // Without a rest, too, the order stays for the line that may be in its editor just now.
      Object.assign(store, { actualOrder: rest.pedido, orderChanges: rest.changes, initStateOrder: null })
      if (isAnyLeft)
        BkNotification.Toast(
          t(pedido.Id ? 'commercialization.restOfOrder' : 'commercialization.restOfNewOrder'),
          REST_MS,
        )
      if (pedido.Id) await reload?.()
    }

    const isSaved = await steps.writeAction((sent: Sent) => callSaveSaleOrder(sent.pedido), {
      preloader: t('commercialization.info.savingSalesOrder'),
      onRefused: refusal => BkNotification.Failure(reasonOf(refusal), REFUSAL_MS),
      reload: () => {},
      counts: { as: 'pedidoVenta', what: summaryOf(pedido), sent: { pedido, workKey }, onDone: takeSaved },
    })
    if (isSaved) BkNotification.Toast(t('commercialization.info.salesOrderSaved'))
  }

  return () => erp.operation(save)
}
