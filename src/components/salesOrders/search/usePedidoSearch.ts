/*
 * Drives the sales order search page: it holds the filters being edited, runs searches and opens
 * the pages that follow. A search copies the filters into the store, from which queryPedidos reads
 * them and where it leaves the grouped result. The day chosen last gives the delivery window and
 * is kept for returning from a range search. On mounting, an order left unfinished in the store is
 * offered for continuing.
 */
import type { FiltrosPedidoVenta, PedidosDeCliente, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { onMounted, reactive, ref } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { summaryOf } from '../order/pedido'
import { hasUnsavedChanges, pedidoInHand } from '../order/pedidoInHand'
import { isAllSaved } from '../order/usePedidoSave'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { deliveryWindow, NO_FILTERS } from './pedidoFilters'
import { queryPedidos } from './queryPedidos'

export function usePedidoSearch(earlier: FiltrosPedidoVenta | null) {
  const store = useAppOrdersStore()
  const erp = useErpCall()
  const { stack } = usePage()
  // A copy, so that edits do not write into the shared NO_FILTERS.
  const filtros = reactive({ ...NO_FILTERS })
  const isLoading = ref(true)
  let day = new Date()

  async function search() {
    isLoading.value = true
    store.filters = { ...filtros }
    await queryPedidos(erp, t('commercialization.info.loadingSalesOrdersList'))
    isLoading.value = false
  }

  function changeDay(chosen: Date | null) {
    day = chosen ?? new Date()
    Object.assign(filtros, deliveryWindow(day))
    return search()
  }

  /** Once its range is emptied, a search goes by the day again. */
  function change(changes: Partial<FiltrosPedidoVenta>) {
    // Must run before the changes are assigned, as it needs the old fechaInicio to see that a
    // range is being cleared.
    if (filtros.fechaInicio && changes.fechaInicio === null) Object.assign(filtros, deliveryWindow(day))
    Object.assign(filtros, changes)
  }

  /** A range search looks at order dates only. */
  function searchByPanel(referencia: string) {
    filtros.referencia = referencia || null
    if (filtros.fechaInicio) filtros.fechaInicioEntrega = filtros.fechaFinEntrega = null
    return search()
  }

  function reset() {
    Object.assign(filtros, NO_FILTERS)
    // The day outlives the reset, so the list returns to its delivery window.
    return changeDay(day)
  }

  /** An expired session or a restart has closed its pages, and the next new order would replace it. */
  async function askToGoOn(pedido: PedidoVenta) {
    const answer = await askDialog({
      title: t('commercialization.interrupted.title'),
      text: summaryOf(pedido),
      buttons: [
        { text: t('commercialization.interrupted.discard'), look: 'danger' },
        { text: t('commercialization.interrupted.goOn'), look: 'main' },
      ],
    })
    // Answers are positions in buttons: 0 discards, 1 goes on, and anything else leaves the order
    // in the store untouched.
    if (answer === 0) store.resetValuesApp()
    if (answer !== 1) return
    return store.estadoPedidoCopiado
      ? stack.open(SALES_ORDER_PATHS.header)
      : stack.open(SALES_ORDER_PATHS.detail, { nuevoPedido: !pedido.Id, navbarBtn: true })
  }

  // By now the day picker has reported its day, which has started the first search.
  onMounted(() => {
    // Comes before the order is read, so one that is fully saved is cleared and not offered again.
    if (isAllSaved()) store.resetValuesApp()
    const hand = pedidoInHand()
    if (hand && (!hand.actualOrder.Id || hasUnsavedChanges(hand))) void askToGoOn(hand.actualOrder)
    if (!earlier) return
    filtros.fechaInicioEntrega = earlier.fechaInicioEntrega
    filtros.fechaFinEntrega = earlier.fechaFinEntrega
  })

  function openGroup(order: PedidosDeCliente) {
    // Orders are grouped by customer code and delivery date, so the first one can speak for the
    // group.
    store.dataClient = order.items[0]?.Cliente ?? null
    // Passes the filters last searched with, as filtros may have been edited since.
    return stack.open(SALES_ORDER_PATHS.inquiry, { order, filtros: store.filters })
  }

  function newOrder() {
    store.estadoPedidoCopiado = false
    return stack.open(SALES_ORDER_PATHS.header)
  }

  return { filtros, isLoading, search, changeDay, change, searchByPanel, reset, openGroup, newOrder }
}
