/*
 * Adds orders and lines to the lists in `casa` and returns the stored objects themselves, so a
 * later change to one shows in the lists.
 */
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import { siguienteId } from './buscar'
import type { Casa } from './seeds'
import { lineaPedido, pedido } from './seeds/pedidos'
import type { Cliente, LineaPedido, Pedido } from './tipos'

export const lineasDelPedido = ({ lineasPedido }: Casa, idPedido: number) =>
  lineasPedido.filter(({ PedidoVenta }) => PedidoVenta.Id === idPedido)

/** A firm order that leaves today or tomorrow, under the next number. */
export function crearPedido(casa: Casa, cliente: Cliente, resto?: Partial<Pedido>) {
  // A `Numero` from the caller leaves the counter alone. Otherwise the counter goes up first, so
  // 500 gives order 501.
  const nuevo = { ...pedido(resto?.Numero ?? ++casa.contadores.numeroPedido, cliente, ''), ...resto }
  casa.pedidos.push(nuevo)
  return nuevo
}

/** The new line has no production order yet, and is planned nowhere. */
export function anadirLinea(
  casa: Casa,
  de: Pedido,
  envasado: TipoEnvasadoElementoProduccion,
  pales: number,
  resto?: Partial<LineaPedido>,
) {
  const Orden = Math.max(0, ...lineasDelPedido(casa, de.Id).map(linea => linea.Orden)) + 1
  const linea = lineaPedido(resto?.Id ?? siguienteId(casa), de, Orden, envasado, pales, {
    idOrdenProduccion: 0,
    FechaEntrega: de.FechaEntrega,
    observaciones: { pedido: '', linea: '', porte: '' },
    datosAuxiliares: [],
    ...resto,
  })
  casa.lineasPedido.push(linea)
  return linea
}
