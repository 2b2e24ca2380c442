import type { FiltrosPedidoVenta, LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { ref, watch } from 'vue'
import { toastRefusal } from '@/composables/useErpCall'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callDeleteSaleOrder, callDeleteSaleOrderLine } from '@/js/services/salesOrders/salesOrders'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { withoutLineas } from '../lines/lineas'
import { confirmLineDeletion } from '../lines/useLineOpener'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { alertFailure } from './alertFailure'
import { hasUnsavedChanges } from './pedido'
import { savePedido } from './savePedido'
import type { WorkingOrder } from './useWorkingOrder'

const deletedId = ref<number | null>(null)

interface Options {
  nuevoPedido: boolean
  filtros: FiltrosPedidoVenta | null
  mayDiscard: () => Promise<boolean>
}

/** What changes the ERP or leaves the order page. */
export function usePedidoActions(
  { erp, pedido, query, reload }: WorkingOrder,
  { nuevoPedido, filtros, mayDiscard }: Options,
) {
  const store = useAppOrdersStore()
  const { stack, isActive, leave } = usePage()

  const returnToSearch = () => isActive.value && stack.returnTo(SALES_ORDER_PATHS.search)

  function returnToCustomer(props = {}) {
    const order = store.salesOrderListByday?.findLast(
      ({ CodigoCliente }) => CodigoCliente === store.dataClient?.Codigo,
    )
    if (!order || !isActive.value) return returnToSearch()
    return stack.returnTo(SALES_ORDER_PATHS.inquiry, { order, ...props })
  }

  const deleteLine = (linea: LineaPedidoVenta) =>
    erp.operation(async steps => {
      const drop = () => pedido.value && store.changeLines(lineas => withoutLineas(lineas, [linea]))
      if (!(await confirmLineDeletion())) return
      if (!linea.Id) return void drop()
      const isDeleted = await steps.write(() => callDeleteSaleOrderLine([linea]), {
        preloader: t('commercialization.info.deletingSalesOrderLine'),
        tellFailure: alertFailure(t('commercialization.info.couldNotDeleteLine')),
        onRefused(refusal) {
          toastRefusal(refusal)
          return reload()
        },
      })
      if (!isDeleted) return
      drop()
      if (isActive.value) await reload()
    })

  async function deleteOrder() {
    const id = pedido.value?.Id
    if (!id) return
    const isDeleted = await erp.write(() => callDeleteSaleOrder(id), {
      preloader: t('commercialization.info.deletingSalesOrder'),
      onRefused: toastRefusal,
      tellFailure: alertFailure(t('commercialization.info.couldNotDeleteSalesOrder')),
      reload: async () => (await query())?.every(({ Id }) => Id !== id) && returnToCustomer(),
    })
    if (isDeleted) deletedId.value = id
  }

  // Whichever page shows the order leaves it: the one that has sent the deletion may be gone.
  watch(
    () => deletedId.value === pedido.value?.Id,
    async isDeleted => {
      if (!isDeleted || !isActive.value) return
      await query()
      await returnToCustomer()
    },
  )

  const isChanged = () =>
    !!pedido.value && hasUnsavedChanges(pedido.value, store.initStateOrder, store.orderChanges)

  async function back() {
    if (pedido.value && (nuevoPedido || isChanged()) && !(await mayDiscard())) return
    if (!nuevoPedido) return returnToCustomer({ filtros })
    await returnToSearch()
    store.resetValuesApp()
  }

  /** Below an unsaved order lies its header page, where nothing is lost yet. */
  async function backKey() {
    if (pedido.value?.Id && !erp.busy.value && isChanged() && !(await mayDiscard())) return
    await leave()
  }

  return { save: () => savePedido(erp, returnToSearch), deleteLine, deleteOrder, back, backKey }
}
