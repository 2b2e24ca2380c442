/*
 * Gives a line editor the line that was handed to it and stores the result. The handed line is
 * taken once, at setup, and decides whether a save replaces a line or adds one. The save then goes
 * to the mixed pallet's list or to the working order, and returns to the matching page.
 */
import type { LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { usePage } from '@/js/common/pageStack'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { deepToRaw } from '@/js/utils/deepToRaw'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { nextIdTemporal, nextPaleMixto, replaceLinea } from './lineas'
import { takeHandedLine } from './useLineOpener'

export type LineContent = Omit<LineaPedidoVenta, 'Id' | 'IdTemporal' | 'PaleMixto' | 'LineaEditada'>

/** Where the line of an editor comes from and goes to: the working order, or the mixed pallet at hand. */
export function useLineEditor(nuevoPedido: boolean, palletMixed = false) {
  const store = useAppOrdersStore()
  const { stack } = usePage()
  const { source, isCopy } = takeHandedLine()
  // A copy still fills the editor through `source`, but replaces nothing, so it is added as a new
  // line.
  let replaced = isCopy ? null : source

  const back = () =>
    palletMixed
      ? stack.returnTo(SALES_ORDER_PATHS.mixed, { nuevoPedido })
      : stack.returnTo(SALES_ORDER_PATHS.detail, { nuevoPedido, navbarBtn: true })

  function save(content: LineContent) {
    const ofOrder = store.actualOrder?.lineasPedidoVenta ?? []
    const ofPallet = store.mixedOrderLines ?? []
    // The first line saved on a new pallet fixes its number, and later ones share it.
    if (palletMixed) store.mixedPalletNumber ||= nextPaleMixto(ofOrder)
    const linea: LineaPedidoVenta = {
      ...deepToRaw(content),
      Id: replaced?.Id ?? 0,
      IdTemporal: replaced ? replaced.IdTemporal : nextIdTemporal(ofOrder, ofPallet),
      PaleMixto: palletMixed ? store.mixedPalletNumber : 0,
      LineaEditada: !!replaced?.Id,
    }
    const merge = (lineas: LineaPedidoVenta[]) =>
      replaced ? replaceLinea(lineas, linea) : [...lineas, linea]
    if (palletMixed) store.mixedOrderLines = merge(ofPallet)
    else store.changeLines(merge)
    replaced = linea // Saved once more, it is not added twice.
    return back()
  }

  return { source, save, back }
}
