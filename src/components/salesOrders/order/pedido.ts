import type { CabeceraPedidoVenta, LineaPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { t } from '@/js/i18n'
import { deepToRaw } from '@/js/utils/deepToRaw'
import { formatNumber } from '@/js/utils/number'
import { asNewLineas, kindOf, productNamesOf } from '../lines/lineas'

export const subjectOf = (idPedido: number) => `pedidoVenta:${idPedido || 'new'}` as const

/** A copy has the number of its original until it is saved. Without an order in hand there is no title. */
export const titleOf = (pedido: PedidoVenta | null) =>
  pedido?.Id
    ? `${pedido.Serie ?? ''} / ${pedido.Numero}`
    : pedido
      ? t('commercialization.common.newSalesOrder')
      : ''

export const isUnsaved = ({ Id, LineaEditada }: LineaPedidoVenta) => !Id || LineaEditada

export const newPedido = (cabecera: CabeceraPedidoVenta): PedidoVenta => ({
  ...cabecera,
  Observaciones: null,
  Serie: '',
  Numero: '',
  Id: 0,
  lineasPedidoVenta: [],
  NombreTransportista: '',
})

export const copyOf = (pedido: PedidoVenta): PedidoVenta => ({
  ...deepToRaw(pedido),
  Id: 0,
  lineasPedidoVenta: asNewLineas(pedido.lineasPedidoVenta, 0),
})

/** A value that is chosen anew counts as the same. A lot that the ERP does not know yet has no `Id`. */
function contentOf(value: unknown) {
  const record = Object(value)
  return JSON.stringify('Texto' in record ? (record.Texto ?? '') : record.Id || (value ?? ''))
}

/** The fields in which `now` differs from `before`. */
export const changedFields = <Pedido extends object>(before: Partial<Pedido>, now: Pedido) =>
  Object.fromEntries(
    Object.entries(now).filter(
      ([field, value]) => contentOf(value) !== contentOf(before[field as keyof Pedido]),
    ),
  ) as Partial<Pedido>

/** A line in a few words. */
export const textOf = (linea: LineaPedidoVenta) =>
  kindOf(linea) === 'text'
    ? t('common.text')
    : `${formatNumber(linea.CantidadPales)} × ${productNamesOf(linea).join(' + ')}`

/** For the question about an order without an answer. */
export const summaryOf = (pedido: PedidoVenta) =>
  [
    titleOf(pedido),
    pedido.Cliente?.Nombre,
    pedido.Referencia,
    pedido.lineasPedidoVenta.filter(isUnsaved).map(textOf).join(', '),
  ]
    .filter(Boolean)
    .join(' · ')

/** What may have been forgotten, for a question before the save. */
export function lackOf({ lineasPedidoVenta }: PedidoVenta) {
  if (!lineasPedidoVenta.length) return t('commercialization.incomplete.noLines')
  const empty = lineasPedidoVenta.filter(
    linea => isUnsaved(linea) && kindOf(linea) !== 'text' && !(linea.CantidadPales && linea.EnvasesPorPalet),
  )
  return empty.length && t('commercialization.incomplete.noPackages', { lines: empty.map(textOf).join(', ') })
}
