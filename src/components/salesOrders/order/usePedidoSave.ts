import { watch } from 'vue'
import { byAlert, reasonOf, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callSaveSaleOrder } from '@/js/services/salesOrders/salesOrders'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { joinNames } from '@/js/utils/joinNames'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { lackOf, summaryOf, titleOf } from './pedido'
import { fetchPedido } from './pedidoInErp'
import { changesSince, pedidoInHand, withLocalWork, type PedidoInHand } from './pedidoInHand'
import { basisOf, refreshPedido } from './refreshPedido'

const REFUSAL_MS = 3500
const REST_MS = 6000

/** Whether the ERP has all of the order in hand by now. */
export function isAllSaved() {
  const hand = pedidoInHand()
  return !!hand?.savedOrder && !changesSince(hand.savedOrder, hand).isAny
}

/** Saves the order in hand, and leaves it or goes on with what has been entered meanwhile. */
export function usePedidoSave(erp: ErpCall) {
  const store = useAppOrdersStore()
  const { stack, isActive } = usePage()

  /** The order as it goes out: a stored one goes on what the ERP has now, since other tablets may have changed it. */
  async function requestFor(steps: ErpSteps<true>, hand: PedidoInHand) {
    const { actualOrder: pedido } = hand
    if (!pedido.Id) return pedido
    const now = await steps.onNow({
      read: () =>
        steps.read(() => fetchPedido(pedido.Id), { preloader: t('commercialization.info.savingSalesOrder') }),
      ...basisOf(hand),
    })
    return now && withLocalWork(hand, now)
  }

  async function save() {
    const text = store.actualOrder && lackOf(store.actualOrder)
    if (text && !(await confirm({ title: t('commercialization.incomplete.title'), text }))) return
    // An earlier save may have ended during that question: what was new then is stored by now.
    if (store.savedOrder && !(await refreshPedido(erp.read))) return
    const hand = pedidoInHand()
    if (!hand) return
    const { actualOrder: pedido } = hand
    const { workKey } = store
    const what = summaryOf(pedido)

    const isSaved = await erp.operation(
      async steps => {
        const request = await requestFor(steps, hand)
        if (!request) return
        const Observaciones = request.Observaciones ?? { Texto: '' }
        return steps.writeAction(() => callSaveSaleOrder({ ...request, Observaciones }), {
          preloader: t('commercialization.info.savingSalesOrder'),
          onRefused: refusal => BkNotification.Failure(reasonOf(refusal), REFUSAL_MS),
          tellFailure: byAlert().tellFailure,
        })
      },
      {
        reload: () => {}, // What is new would show twice: the next try asks first.
        counts: {
          as: 'pedidoVenta',
          what,
          sent: { pedido, workKey },
          entries: [`${workKey}`],
          onDone: sent => void (sent.workKey === store.workKey && (store.savedOrder = sent.pedido)),
        },
      },
    )
    if (isSaved)
      BkNotification.Toast(
        joinNames(
          t('commercialization.info.salesOrderSaved'),
          pedido.Id > 0 && titleOf(pedido),
          pedido.Cliente?.Nombre,
        ),
      )
  }

  // Whichever page shows the order goes on: the one that has sent it may be gone.
  watch(
    () => isActive.value && store.savedOrder,
    async isSaved => {
      if (!isSaved) return
      if (isAllSaved()) {
        store.resetValuesApp()
        return stack.returnTo(SALES_ORDER_PATHS.search)
      }
      BkNotification.Toast(t('commercialization.restOfOrder'), REST_MS)
      await refreshPedido(erp.read)
    },
    { immediate: true },
  )

  return save
}
