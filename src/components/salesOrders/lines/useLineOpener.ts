/*
 * Opens the editor for a line and passes the line through the store. The opener leaves the line
 * and two flags there before it opens the page, and the editor collects them with
 * `takeHandedLine`, which resets the flags. A line that is added comes with no source.
 */
import type { LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { joinNames } from '@/js/utils/joinNames'
import { textOf } from '../order/pedido'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { kindOf, type LineKind } from './lineas'

export const confirmLineDeletion = (linea: LineaPedidoVenta) =>
  confirm({
    title: joinNames(t('commercialization.deleteOrderLine.title'), textOf(linea)),
    text: t('commercialization.deleteOrderLine.text'),
    danger: true,
  })

/** Hands a line to its editor. Within a mixed pallet that is always the product editor. */
export function useLineOpener(props: { nuevoPedido?: boolean; palletMixed?: true } = {}) {
  const store = useAppOrdersStore()
  const { stack } = usePage()

  function open(kind: LineKind, linea?: LineaPedidoVenta, isCopy = false) {
    if (!props.palletMixed) store.dropMixedPallet()
    // For a new line the previous one stays here, so the flag below tells whether it counts.
    if (linea) store.salesOrderLine = linea
    store.estadoLineaEditada = !!linea
    store.estadoLineaCopiada = isCopy
    return stack.open(SALES_ORDER_PATHS[props.palletMixed ? 'complete' : kind], props)
  }

  return {
    addLine: (kind: LineKind) => open(kind),
    editLine: (linea: LineaPedidoVenta) => open(kindOf(linea), linea),
    duplicateLine: (linea: LineaPedidoVenta) => open(kindOf(linea), linea, true),
  }
}

/** The editor's side: what has been handed to it. This holds for one opening only. */
export function takeHandedLine() {
  const store = useAppOrdersStore()
  // Must be read before the flags are reset. A second call would get no source and no copy, so the
  // caller keeps the result.
  const handed = {
    source: store.estadoLineaEditada ? store.salesOrderLine : null,
    isCopy: store.estadoLineaCopiada,
  }
  store.estadoLineaEditada = store.estadoLineaCopiada = false
  return handed
}
