import { findRecord } from '@tillora/common/entidad'
import { computed, onScopeDispose, ref } from 'vue'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { onPageShown, usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { deepToRaw } from '@/js/utils/deepToRaw'
import { loadReservas } from '../reservas'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { queryPedidos } from '../search/queryPedidos'
import { copyOf, subjectOf, withLocalWork } from './pedido'

const SNAPSHOT_MS = 2000

/** Whichever page shows it leaves it: the one that has sent the deletion may be gone. */
export const deletedId = ref<number | null>(null)

export type WorkingOrder = ReturnType<typeof useWorkingOrder>

/** The order that was in hand when the page opened, for as long as it still is. */
export function useWorkingOrder(nuevoPedido: boolean) {
  const store = useAppOrdersStore()
  const { stack, isActive } = usePage()
  const { workKey } = store
  const idPedido = store.actualOrder?.Id ?? 0
  const pedido = computed(() => (store.workKey === workKey ? store.actualOrder : null))
  const isLoadingReservas = ref(true)
  const erp: ErpCall = useErpCall({
    subject: subjectOf(idPedido),
    reload: () => isActive.value && deletedId.value !== idPedido && reload(),
  })
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  const query = (reads: Pick<ErpCall, 'read'> = erp) => queryPedidos(reads, t('common.updatingInformation'))

  /** Gives whether the order in hand is the ERP's by now, with all that has been entered. */
  async function refresh(reads?: Pick<ErpCall, 'read'>) {
    if (isLeft || !pedido.value?.Id) return false
    const found = await query(reads)
    const fromErp = found?.findLast(({ Id }) => Id === idPedido)
    if (!fromErp || !pedido.value) return !!found
    const edited = pedido.value.lineasPedidoVenta.filter(({ Id, LineaEditada }) => Id && LineaEditada)
    store.actualOrder = withLocalWork(fromErp, pedido.value, store.orderChanges)
    if (edited.every(linea => findRecord(fromErp.lineasPedidoVenta, linea))) return true
    BkNotification.Failure(t('commercialization.editedLineIsGone'))
    return false
  }

  async function attachReservas() {
    const reservas = pedido.value && (await loadReservas(erp, [idPedido]))
    if (!reservas || !pedido.value) return
    for (const linea of pedido.value.lineasPedidoVenta)
      linea.LineaReserva = reservas.filter(({ Id_LineaPedidoVenta }) => Id_LineaPedidoVenta === linea.Id)
    isLoadingReservas.value = false
  }

  async function reload() {
    await refresh()
    void attachReservas()
  }

  async function start() {
    store.dropMixedPallet()
    if (!nuevoPedido) await refresh()
    void attachReservas()
    setTimeout(() => {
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

  function duplicateOrder() {
    if (!pedido.value) return
    const { actualOrder, initStateOrder, dataClient, orderChanges } = store
    putBack = () =>
      Object.assign(store, {
        actualOrder,
        initStateOrder,
        dataClient,
        orderChanges,
        workKey,
        estadoPedidoCopiado: false,
      })
    store.takeOrder(copyOf(pedido.value))
    store.estadoPedidoCopiado = true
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
    refresh,
    reload,
    duplicateOrder,
    editOrder: () => stack.open(SALES_ORDER_PATHS.header, { editarCabecera: true }),
  }
}
