import { findRecord } from '@tillora/common/entidad'
import type { LineaPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'
import { productNamesOf } from '../lines/lineas'
import { textOf } from './pedido'
import type { PedidoInHand } from './pedidoInHand'

const productOf = (linea: LineaPedidoVenta) => productNamesOf(linea).join(' + ')

/** Without its formatting. */
const wordsOf = (markup?: string | null) => markup?.replace(/<[^>]*>|&nbsp;/g, ' ').trim()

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
    changed.map(amount => amount(linea)).join(' · ') || wordsOf(linea.TextoLinea) || productOf(linea)
  return (order: PedidoVenta) => {
    const linea = findRecord(order.lineasPedidoVenta, here)
    return linea && read(read(linea) === read(here) ? before : linea)
  }
}

/**
 * What the changes made here must not go over unseen: amounts, and texts, which replace a colleague's whole. A date or a
 * choice is what the operator means.
 */
export function changedHere({ actualOrder, orderChanges }: PedidoInHand, shown: PedidoVenta) {
  const lineas = actualOrder.lineasPedidoVenta.flatMap((linea, at) =>
    linea.Id && linea.LineaEditada
      ? {
          name: `${t('commercialization.common.newSalesOrderLine')} ${at + 1}`,
          readIn: readingOf(linea, shown),
        }
      : [],
  )
  const { Cliente, DireccionEnvio, Observaciones } = orderChanges
  const notesOf = (order: PedidoVenta) => wordsOf(order.Observaciones?.Texto)
  const readNotes = (order: PedidoVenta) =>
    notesOf(order) === wordsOf(Observaciones?.Texto) ? notesOf(shown) : notesOf(order)
  return (order: PedidoVenta) => ({
    ...(DireccionEnvio && !Cliente && { [t('common.customer')]: order.Cliente?.Nombre }),
    ...(Observaciones && { [t('common.observations')]: readNotes(order) }),
    ...Object.fromEntries(lineas.map(({ name, readIn }) => [name, readIn(order)])),
  })
}
