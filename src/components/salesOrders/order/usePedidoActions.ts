/*
 * Carries out what ends or shrinks an order: deleting a line, deleting the whole order, and going
 * back by button or by key. It works on the `pedido` of useWorkingOrder and on the shared store,
 * and hands out the save of usePedidoSave beside its own actions. Deleting the order does not
 * leave the page by itself: an accepted reply sets `deletedId`, and the watcher on whichever page
 * is active then queries the list and returns to the customer. Most ways out run through
 * `leaveTo`, which resets the store before the page stack moves.
 */
import type { FiltrosPedidoVenta, LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { watch } from 'vue'
import { byAlert, toastRefusal } from '@/composables/useErpCall'
import { isAccepted } from '@/js/common/erp/runTap'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callDeleteSaleOrder, callDeleteSaleOrderLine } from '@/js/services/salesOrders/salesOrders'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { withoutLineas } from '../lines/lineas'
import { confirmLineDeletion } from '../lines/useLineOpener'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { confirmDiscard } from './confirmDiscard'
import { textOf, titleOf } from './pedido'
import { hasUnsavedChanges, pedidoInHand } from './pedidoInHand'
import { deletedId } from './refreshPedido'
import { usePedidoSave } from './usePedidoSave'
import type { WorkingOrder } from './useWorkingOrder'

/** What changes the ERP or leaves the order page. */
export function usePedidoActions(
  { erp, pedido, query, reload }: WorkingOrder,
  { nuevoPedido, filtros }: { nuevoPedido: boolean; filtros: FiltrosPedidoVenta | null },
) {
  const store = useAppOrdersStore()
  const { stack, isActive, leave } = usePage()

  /** What the search page finds in hand as it opens counts as interrupted work. */
  async function leaveTo(path: string, props?: Record<string, unknown>) {
    // A reply or an answer that comes after the page was left must not reset the work that another
    // page has in hand by then.
    if (!isActive.value) return
    store.resetValuesApp()
    await stack.returnTo(path, props)
  }

  /** To the customer's orders of the same day, or else of the last one that has any left. */
  function returnToCustomer(props = {}) {
    // The day, the customer and the list have to be read before `leaveTo` runs, since it resets
    // the store.
    const day = store.orderFromErp?.FechaEntrega
    const ofCustomer = (store.salesOrderListByday ?? []).filter(
      ({ CodigoCliente }) => CodigoCliente === store.dataClient?.Codigo,
    )
    // With no order of that day, `at(-1)` takes the last one in list order. A customer without any
    // order gives undefined, and the search page opens instead.
    const order = ofCustomer.find(({ FechaEntrega }) => FechaEntrega === day) ?? ofCustomer.at(-1)
    return order ? leaveTo(SALES_ORDER_PATHS.inquiry, { order, ...props }) : leaveTo(SALES_ORDER_PATHS.search)
  }

  const deleteLine = (linea: LineaPedidoVenta) =>
    erp.operation(
      async steps => {
        // The order is looked up again when the line is dropped, because it may have left the
        // store during the question or the call.
        const drop = () => pedido.value && store.changeLines(lineas => withoutLineas(lineas, [linea]))
        if (!(await steps.ask(() => confirmLineDeletion(linea)))) return
        // Without an Id there is nothing to delete by in the ERP, so the line goes from the store
        // alone and no request is sent.
        if (!linea.Id) return void drop()
        const isDeleted = await steps.write(() => callDeleteSaleOrderLine([linea]), {
          preloader: t('commercialization.info.deletingSalesOrderLine'),
          onRefused: toastRefusal,
          tellFailure: byAlert().tellFailure,
        })
        if (!isDeleted) return
        drop()
        if (isActive.value) await reload()
      },
      {
        what: [t('commercialization.common.deleteLine'), textOf(linea), titleOf(pedido.value)].join(' · '),
      },
    )

  async function deleteOrder() {
    // Taken before the question, so that the deletion goes to the order that was confirmed.
    const id = pedido.value?.Id
    if (!id) return
    const isSure = await confirm({
      title: t('commercialization.common.youAreGoindToDeleteTheOrder'),
      text: `${titleOf(pedido.value)} · ${store.dataClient?.Nombre ?? ''}`,
      ok: t('commercialization.common.yesDiscardOrder'),
      danger: true,
      onSheet: true,
    })
    if (!isSure) return
    async function deleteInErp(id: number) {
      const reply = await callDeleteSaleOrder(id)
      // Set inside the request itself, so a refused deletion leaves `deletedId` alone and an
      // accepted one moves every page that watches it.
      if (isAccepted(reply)) deletedId.value = id
      return reply
    }
    await erp.write(() => deleteInErp(id), {
      what: `${t('commercialization.deleteOrder')} ${titleOf(pedido.value)}`,
      preloader: t('commercialization.info.deletingSalesOrder'),
      onRefused: toastRefusal,
      tellFailure: byAlert().tellFailure,
    })
  }

  // With no order in hand this compares null or a number with undefined, which is false, so an
  // empty page is not taken for a deleted order.
  watch(
    () => deletedId.value === pedido.value?.Id,
    async isDeleted => {
      if (!isDeleted || !isActive.value) return
      // Awaited first, because `returnToCustomer` picks its order from the list in the store.
      await query()
      await returnToCustomer()
    },
  )

  function isChanged() {
    const hand = pedido.value && pedidoInHand()
    return !!hand && hasUnsavedChanges(hand)
  }

  async function back() {
    // A new order asks even when nothing has changed; a stored one asks only about unsaved
    // changes.
    if (pedido.value && (nuevoPedido || isChanged()) && !(await confirmDiscard())) return
    return nuevoPedido ? leaveTo(SALES_ORDER_PATHS.search) : returnToCustomer({ filtros })
  }

  /** Below an unsaved order lies its header page, where nothing is lost yet. */
  async function backKey() {
    if (pedido.value?.Id && isChanged()) {
      if (!(await confirmDiscard())) return
      store.resetValuesApp()
    }
    await leave()
  }

  return { save: usePedidoSave(erp), deleteLine, deleteOrder, back, backKey }
}
