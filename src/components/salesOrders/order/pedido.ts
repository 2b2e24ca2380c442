import type { CabeceraPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { deepToRaw } from '@/js/utils/deepToRaw'
import { asNewLineas } from '../lines/lineas'

export const subjectOf = (idPedido: number) => `pedidoVenta:${idPedido || 'new'}` as const

export const titleOf = (pedido: PedidoVenta | null) => `${pedido?.Serie ?? ''} / ${pedido?.Numero ?? ''}`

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

/** The ERP's order, with everything that has been entered on the device and not saved yet. */
export function withLocalWork(
  fromErp: PedidoVenta,
  local: PedidoVenta,
  changes: Partial<PedidoVenta>,
): PedidoVenta {
  const saved = fromErp.lineasPedidoVenta.map(
    linea => local.lineasPedidoVenta.find(({ Id, LineaEditada }) => LineaEditada && Id === linea.Id) ?? linea,
  )
  const unsaved = asNewLineas(
    local.lineasPedidoVenta.filter(({ Id }) => !Id),
    saved.length,
  )
  return deepToRaw({ ...fromErp, ...changes, lineasPedidoVenta: [...saved, ...unsaved] })
}

const withoutReservas = (pedido: PedidoVenta) =>
  JSON.stringify(pedido, (key, value) =>
    key === 'LineaReserva' || key === 'LineasReserva' ? undefined : value,
  )

/** Until the snapshot is taken, the marks that changes leave tell. */
export const hasUnsavedChanges = (
  pedido: PedidoVenta,
  snapshot: PedidoVenta | null,
  changes: Partial<PedidoVenta>,
) =>
  Object.keys(changes).length > 0 ||
  pedido.lineasPedidoVenta.some(({ Id, LineaEditada }) => !Id || LineaEditada) ||
  (!!snapshot && withoutReservas(snapshot) !== withoutReservas(pedido))
