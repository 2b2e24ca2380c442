import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'

/** Blank when the ERP does not tell the order. */
export const titleOfLinea = ({ PedidoVenta: { Serie, Numero, Cliente }, Orden }: LineaPedidoVenta) =>
  Numero ? `${Serie ?? ''} / ${Numero}-${Orden} ${Cliente?.Nombre ?? ''}` : ''

export const nameOfLinea = ({ PedidoVenta: { Serie, Numero }, Orden }: LineaPedidoVenta) =>
  `${Serie ?? ''}/${Numero}-${Orden}`

/** The parameters of the texts that name a line's order. */
export const pedidoParams = ({ PedidoVenta }: LineaPedidoVenta) => ({
  serial: PedidoVenta.Serie ?? '',
  number: PedidoVenta.Numero,
})
