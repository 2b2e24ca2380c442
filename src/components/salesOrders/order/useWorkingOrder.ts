/*
 * Binds a page to the order that the store holds under the current `workKey`, and keeps that order
 * up to date while the page lives. Opening the page reads the ERP, then attaches the reservations,
 * and two seconds later notes the starting state if there is none. Later reloads go through
 * `refreshPedido` and attach the reservations anew. Once the store goes on to another `workKey`,
 * `pedido` turns null, and the steps here that wait for a reply check it again before they write.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { onPageShown, usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { deepToRaw } from '@/js/utils/deepToRaw'
import { loadReservas } from '../reservas'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { queryPedidos } from '../search/queryPedidos'
import { confirmDiscard } from './confirmDiscard'
import { copyOf, subjectOf } from './pedido'
import { hasUnsavedChanges, pedidoInHand } from './pedidoInHand'
import { deletedId, refreshPedido } from './refreshPedido'

const SNAPSHOT_MS = 2000

export type WorkingOrder = ReturnType<typeof useWorkingOrder>

/** The order that was in hand when the page opened, for as long as it still is. */
export function useWorkingOrder(nuevoPedido: boolean) {
  const store = useAppOrdersStore()
  const { stack, isActive } = usePage()
  const { workKey } = store
  const pedido = computed(() => (store.workKey === workKey ? store.actualOrder : null))
  /** A new order has none, until it is saved and goes on. */
  const idPedido = () => pedido.value?.Id ?? 0
  const isLoadingReservas = ref(true)
  const erp: ErpCall = useErpCall({
    subject: () => subjectOf(idPedido()),
    // An order that has just been deleted is not read again: `refreshPedido` would tell the user
    // that it cannot be found.
    reload: () => isActive.value && deletedId.value !== idPedido() && reload(),
  })
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  const query = () => queryPedidos(erp, t('common.updatingInformation'))

  const refresh = async () => !!pedido.value && !isLeft && refreshPedido(erp.read)

  async function attachReservas() {
    // A failed read ends here with `isLoadingReservas` still true; a line without reservations, by
    // contrast, gets an empty list.
    const reservas = pedido.value && (await loadReservas(erp, [idPedido()]))
    if (!reservas || !pedido.value) return
    for (const linea of pedido.value.lineasPedidoVenta)
      linea.LineaReserva = reservas.filter(({ Id_LineaPedidoVenta }) => Id_LineaPedidoVenta === linea.Id)
    isLoadingReservas.value = false
  }

  async function reload() {
    // The refresh may put other line objects in the store, so the reservations are attached after
    // it.
    await refresh()
    void attachReservas()
  }

  async function start() {
    store.dropMixedPallet()
    // A new order is not read from the ERP. For a stored one, list and order are read side by
    // side.
    if (!nuevoPedido) await Promise.all([query(), refresh()])
    void attachReservas()
    setTimeout(() => {
      // `??=` keeps an earlier starting state. If the page is left or the order replaced within
      // the two seconds, none is taken.
      if (!isLeft && pedido.value) store.initStateOrder ??= deepToRaw(pedido.value)
    }, SNAPSHOT_MS)
  }
  void start()

  /** A copy takes this order's place in the store, until the user comes back without saving it. */
  let putBack: (() => void) | undefined
  onPageShown(() => {
    putBack?.()
    putBack = undefined
  })

  async function duplicateOrder() {
    const hand = pedido.value && pedidoInHand()
    // Once the copy is saved, nobody comes back to the original.
    if (!hand || (hasUnsavedChanges(hand) && !(await confirmDiscard())) || !pedido.value) return
    const { dataClient } = store
    // Gathered before `takeOrder` replaces the store's contents. The `workKey` goes back along
    // with the order, since `pedido` shows it under that key alone.
    const original = { ...pedidoInHand(), workKey, dataClient, estadoPedidoCopiado: false }
    putBack = () => Object.assign(store, original)
    store.takeOrder(copyOf(pedido.value))
    store.estadoPedidoCopiado = true
    // If the header page cannot be opened, the original returns at once and the error still
    // reaches the caller.
    return stack.open(SALES_ORDER_PATHS.header).catch(error => {
      putBack?.()
      throw error
    })
  }

  return {
    erp,
    pedido,
    isLoadingReservas,
    observations: computed({
      get: () => pedido.value?.Observaciones?.Texto ?? '',
      set: (Texto: string | null) => store.changeOrder({ Observaciones: { Texto: Texto ?? '' } }),
    }),
    query,
    reload,
    duplicateOrder,
    editOrder: () => stack.open(SALES_ORDER_PATHS.header, { editarCabecera: true }),
  }
}
