import { findRecord } from '@tillora/common/entidad'
import type { LineaPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'
import { productNamesOf } from '../lines/lineas'
import { textOf } from './pedido'
import type { PedidoInHand } from './pedidoInHand'

const productOf = (linea: LineaPedidoVenta) => productNamesOf(linea).join(' + ')

/** With what each amount is of, or reckoned with: nobody means it for anything else. */
const AMOUNTS = [
  (linea: LineaPedidoVenta) =>
    `${textOf(linea)} · ${formatNumber(linea.EnvasesPorPalet)} × ${linea.InfoEnvase?.Nombre ?? ''}`,
  (linea: LineaPedidoVenta) =>
    `${productOf(linea)} · ${formatNumber(linea.Precio, 6, 2)} / ${linea.PrecioPor?.Codigo ?? ''}`,
]

/** How a line that was changed here reads in another copy of the order. The same change made there too is none. */
function readingOf(here: LineaPedidoVenta, shown: PedidoVenta) {
  const before = findRecord(shown.lineasPedidoVenta, here) ?? here
  const changed = AMOUNTS.filter(amount => amount(before) !== amount(here))
  const read = (linea: LineaPedidoVenta) =>
    changed.map(amount => amount(linea)).join(' · ') || here.TextoLinea || productOf(linea)
  return (order: PedidoVenta) => {
    const linea = findRecord(order.lineasPedidoVenta, here)
    return linea && read(read(linea) === read(here) ? before : linea)
  }
}

/** What the changes made here must not go over. A date, a text or a choice is what the operator means. */
export function changedHere({ actualOrder, orderChanges }: PedidoInHand, shown: PedidoVenta) {
  const lineas = actualOrder.lineasPedidoVenta.flatMap((linea, at) =>
    linea.Id && linea.LineaEditada
      ? {
          name: `${t('commercialization.common.newSalesOrderLine')} ${at + 1}`,
          readIn: readingOf(linea, shown),
        }
      : [],
  )
  const isAddressAlone = orderChanges.DireccionEnvio && !orderChanges.Cliente
  return (order: PedidoVenta) => ({
    ...(isAddressAlone && { [t('common.customer')]: order.Cliente.Nombre }),
    ...Object.fromEntries(lineas.map(({ name, readIn }) => [name, readIn(order)])),
  })
}
