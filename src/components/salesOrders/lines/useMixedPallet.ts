/*
 * Runs the page of one mixed pallet, whose lines are gathered in the store apart from the order
 * until they are saved. At setup a handed line brings in its whole pallet, or a copy with new ids
 * and a new number. Deletions are only noted at first; `save` merges the pallet into the order,
 * then has the ERP delete the noted lines, and returns to the order.
 */
import type { LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { computed, ref } from 'vue'
import { byAlert, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callDeleteSaleOrderLine } from '@/js/services/salesOrders/salesOrders'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { subjectOf, textOf, titleOf } from '../order/pedido'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { asNewLineas, nextIdTemporal, nextPaleMixto, withoutLineas } from './lineas'
import { confirmLineDeletion, takeHandedLine } from './useLineOpener'

export function useMixedPallet(nuevoPedido: boolean) {
  const store = useAppOrdersStore()
  const { stack, isActive } = usePage()
  const erp = useErpCall({ subject: subjectOf(store.actualOrder?.Id ?? 0) })
  /** The order page empties the store's list as it opens, while this page still shows. */
  const savedLineas = ref<LineaPedidoVenta[]>([])
  // An emptied pallet is an empty list and is shown as such; only a missing list falls back to the
  // saved lines.
  const lineas = computed(() => store.mixedOrderLines ?? savedLineas.value)

  const { source, isCopy } = takeHandedLine()
  if (source) {
    const ofOrder = store.actualOrder?.lineasPedidoVenta ?? []
    // The handed line stands for its pallet: all lines with the same number come along.
    const ofPallet = ofOrder.filter(({ PaleMixto }) => PaleMixto === source.PaleMixto)
    const PaleMixto = (store.mixedPalletNumber = isCopy ? nextPaleMixto(ofOrder) : source.PaleMixto)
    store.mixedOrderLines = isCopy
      ? asNewLineas(ofPallet, nextIdTemporal(ofOrder)).map(linea => ({ ...linea, PaleMixto }))
      : ofPallet
  }

  async function deleteLine(linea: LineaPedidoVenta) {
    if (!(await confirmLineDeletion(linea))) return
    store.mixedOrderLines = withoutLineas(lineas.value, [linea])
    // An unsaved line is unknown to the ERP, so dropping it from the list is enough.
    if (linea.Id) store.deletedMixedLines.push(linea)
  }

  const returnToOrder = (isNew: boolean) =>
    stack.returnTo(SALES_ORDER_PATHS.detail, { nuevoPedido: isNew, navbarBtn: true })

  /** A saved line stays in the order until the ERP has deleted it: it would be shipped unseen. */
  function save() {
    const { mixedPalletNumber } = store
    const deleted = [...store.deletedMixedLines]
    return erp.operation(
      async steps => {
        const staysForNow = ({ Id, PaleMixto }: LineaPedidoVenta) =>
          PaleMixto !== mixedPalletNumber || deleted.some(linea => linea.Id === Id)
        if (mixedPalletNumber) store.changeLines(ofOrder => [...ofOrder.filter(staysForNow), ...lineas.value])
        if (deleted.length)
          await steps.write(() => callDeleteSaleOrderLine(deleted), {
            preloader: t('commercialization.info.editingMixedPallet'),
            onRefused: toastRefusal,
            tellFailure: byAlert().tellFailure,
          })
        // Must come before the return, during which the store's list is emptied.
        savedLineas.value = lineas.value
        if (isActive.value) await returnToOrder(nuevoPedido && !deleted.length)
      },
      {
        what: deleted.length
          ? [
              t('commercialization.common.deleteLine'),
              ...deleted.map(textOf),
              titleOf(store.actualOrder),
            ].join(' · ')
          : null,
      },
    )
  }

  return { lineas, deleteLine, save, back: () => returnToOrder(nuevoPedido) }
}
