/*
 * Builds the order that the sales screens receive from records kept in separate arrays. Product
 * lines come from the shared order lines, with the sales data laid over them, and text lines are
 * appended after them.
 */
import { TipoLinea, type LineaPedidoVenta, type PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import type { Datos } from '../../data'
import { porId } from '../../packing/buscar'
import { lineasDelPedido } from '../../packing/pedidos'
import type { LineaPedido, Pedido } from '../../packing/tipos'
import { UNIDADES } from './records'

/** For the lines that were not entered here. */
const PRECIO_DE_TARIFA = 0.85

/**
 * The sales row is spread last, so its price, unit and remarks win over the defaults above; a line
 * without such a row keeps them. A key that the row holds as undefined wins too, while an absent
 * key does not. A lot code with no matching lot is still shown, with id 0.
 */
const comoLinea = (
  datos: Datos,
  { Id, envasado, pales, lote, observaciones, PedidoVenta }: LineaPedido,
): LineaPedidoVenta => ({
  Id,
  IdTemporal: 0,
  TipoLinea: TipoLinea.Producto,
  PaleMixto: 0,
  TextoLinea: '',
  Articulo: envasado.Articulo,
  InfoProducto: envasado.Articulo,
  InfoEnvase: envasado.Envase,
  InfoPale: envasado.Pale,
  Marca: envasado.Marca,
  Confeccion: porId(datos.confecciones, envasado.Id) ?? null,
  Lote: lote ? { Id: datos.lotes.find(({ Codigo }) => Codigo === lote)?.Id ?? 0, Codigo: lote } : null,
  AlmacenOrigen: porId(datos.almacenes, PedidoVenta.idAlmacen),
  CantidadPales: pales,
  EnvasesPorPalet: envasado.EnvasesPorPale,
  Precio: PRECIO_DE_TARIFA,
  PrecioPor: UNIDADES.kilo,
  Observaciones: { Texto: observaciones.linea },
  ...porId(datos.ventasDeLinea, Id),
})

export function comoPedidoVenta(datos: Datos, pedido: Pedido): PedidoVenta {
  // The sales row wins even when its remarks are empty, and the first line's copy is used only if
  // there is no row. An empty text then becomes null in the answer.
  const Texto =
    porId(datos.ventasDePedido, pedido.Id)?.observaciones ??
    lineasDelPedido(datos, pedido.Id)[0]?.observaciones.pedido
  return {
    Id: pedido.Id,
    Serie: pedido.Serie ?? '',
    Numero: pedido.Numero,
    Referencia: pedido.Referencia || null,
    Cliente: pedido.Cliente,
    DireccionEnvio: pedido.DireccionEnvio,
    FechaEntrega: pedido.FechaEntrega,
    FechaSalida: pedido.FechaSalida ?? pedido.FechaEntrega,
    EstadoPedido: pedido.EstadoPedido,
    NombreTransportista: pedido.NombreTransportista ?? '',
    Observaciones: Texto ? { Texto } : null,
    lineasPedidoVenta: [
      ...lineasDelPedido(datos, pedido.Id).map(linea => comoLinea(datos, linea)),
      ...datos.textosDePedido
        .filter(({ idPedido }) => idPedido === pedido.Id)
        .map(({ Id, TextoLinea }) => ({
          Id,
          IdTemporal: 0,
          TipoLinea: TipoLinea.Texto,
          PaleMixto: 0,
          TextoLinea: `<div>${TextoLinea}&nbsp;</div>`,
        })),
    ],
  }
}
