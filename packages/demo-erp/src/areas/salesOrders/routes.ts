/*
 * Serves the sales order screens in two ways: HTTP routes that save, delete and report on orders,
 * and named procedures that search them. Writes are handed to './guardar', and found orders are
 * shaped by './respuestas'. Searches treat an empty or zero parameter as no restriction, apart
 * from the start date that the order search insists on.
 */
import type { LineaPedidoVenta, PedidoVenta, ReservaDePedido } from '@tillora/common/sales/pedidoVenta'
import { idsDe, porId } from '../../packing/buscar'
import { lineasDelPedido } from '../../packing/pedidos'
import { envasesDeLinea } from '../../packing/reservas'
import { comoLineaPedidoVenta } from '../../packing/respuestasPedido'
import { filtrar, type Procedimientos } from '../../procedure'
import { aceptada, below, del, get, post, rechazar } from '../../route'
import { eliminarLineas, eliminarPedido, guardarPedido } from './guardar'
import { UNIDADES } from './records'
import { comoPedidoVenta } from './respuestas'

/**
 * The reservation total is pallets times boxes per pallet, so 3 pallets of 40 give 120. The units
 * answer has three places in a fixed order, packaging, product and pallet, and an id of 0 leaves
 * null in its place.
 */
export const rutas = below('/api/Comercializacion/GestionComercial', [
  post<PedidoVenta>('/GuardarPedidoVenta', ({ datos, body, usuario }) => {
    // The environment comes from the stored user, not from the body. It supplies the centre and
    // warehouse of a new order and its first seller.
    const { Entorno } =
      datos.usuarios.find(({ Codigo }) => Codigo === usuario) ?? rechazar('El usuario ya no existe.')
    guardarPedido(datos, body, Entorno)
    return aceptada()
  }),

  del('/EliminarPedidoVenta', ({ datos, numero }) => {
    eliminarPedido(datos, numero('idPedidoVenta'))
    return aceptada()
  }),

  del<LineaPedidoVenta[]>('/LineasPedidoVenta', ({ datos, body }) => {
    eliminarLineas(
      datos,
      body.map(({ Id }) => Id),
    )
    return aceptada()
  }),

  get('/ReservasXIdsPedidoVenta', ({ datos, query }) => ({
    ...aceptada(),
    Tag: idsDe(query.idsPedidoVenta)
      .flatMap(id => lineasDelPedido(datos, id))
      .map(({ Id, PedidoVenta, pales, envasado }): ReservaDePedido => ({
        Id_PedidoVenta: PedidoVenta.Id,
        Id_LineaPedidoVenta: Id,
        CantidadEnvaseRealizadoReal: envasesDeLinea(datos, Id),
        CantidadTotal: pales * envasado.EnvasesPorPale,
      })),
  })),

  get('/ObtenerUnidadesMedidaPorArticulos', ({ numero }) => ({
    ...aceptada(),
    Tag: [
      numero('idEnvase') && UNIDADES.caja,
      numero('idProducto') && UNIDADES.kilo,
      numero('idPale') && UNIDADES.pale,
    ].map(unidad => ({
      unidadMedida: unidad ? { id: unidad.Id, codigo: unidad.Codigo, nombre: unidad.Nombre } : null,
    })),
  })),
])

/**
 * Compares days as text, which works because year, month and day stand in that order with fixed
 * widths. Both ends are included, and an empty bound is open. The bounds must be bare days: a
 * `desde` with a time sorts after its own day and would drop it.
 */
function entre(fecha: string, desde: string, hasta: string) {
  const dia = fecha.slice(0, 10)
  return dia >= desde && (!hasta || dia <= hasta)
}

export const procedimientos: Procedimientos = {
  /** Without any dates it finds nothing, also when asked for one order. */
  APPTILLORA_ObtenerPedidoVentaFecha({ datos, parametro }) {
    // One of the two start dates is enough; the other range then stays open at its start.
    if (!parametro('fechaInicio') && !parametro('fechaInicioEntrega')) return []
    // An empty parameter turns into 0 and so matches every order, while '7' matches only id 7. An
    // order without a sales row has no seller id and passes only when no seller is asked for.
    const es = (nombre: string, id?: number) => [0, id].includes(Number(parametro(nombre)))
    return datos.pedidos
      .filter(
        pedido =>
          entre(pedido.Fecha, parametro('fechaInicio'), parametro('fechaFin')) &&
          entre(pedido.FechaEntrega, parametro('fechaInicioEntrega'), parametro('fechaFinEntrega')) &&
          es('id_Pedido', pedido.Id) &&
          es('id_Cliente', pedido.Cliente.Id) &&
          es('idCentro', pedido.idCentro) &&
          es('idSujetoVendedor', porId(datos.ventasDePedido, pedido.Id)?.idSujetoVendedor) &&
          (pedido.Referencia ?? '').toLowerCase().includes(parametro('referencia').toLowerCase()),
      )
      .map(pedido => comoPedidoVenta(datos, pedido))
  },

  // Only the first 'Id:' in the filter is renamed to 'q:'. The callback offers series and number
  // joined by a slash as the `Codigo` of a line, since the line itself is known by its order.
  APPTILLORA_LineasPedidoVentaAPPPedidos: ({ datos, parametro }) =>
    filtrar(datos.lineasPedido, parametro('filtro').replace('Id:', 'q:'), ({ PedidoVenta }) => ({
      Codigo: `${PedidoVenta.Serie}/${PedidoVenta.Numero}`,
    }))
      .filter(({ PedidoVenta }) => entre(PedidoVenta.Fecha, parametro('fechaInicio'), parametro('fechaFin')))
      .map(linea => comoLineaPedidoVenta(datos, linea)),

  // Generic packs are offered to every client, others only to their own. An article id of 0 lifts
  // the article restriction.
  APPTILLORA_ConfeccionXIdClienteXIdEmpresa: ({ datos, parametro }) =>
    filtrar(datos.confecciones, parametro('filtro')).filter(
      ({ Generica, Cliente, Producto }) =>
        (Generica || Cliente?.Id === Number(parametro('idCliente'))) &&
        [0, Producto.Id].includes(Number(parametro('idArticulo'))),
    ),

  APPTILLORA_ConfeccionesHabitualesPedidosVenta: ({ datos, parametro }) =>
    datos.confeccionesHabituales.filter(({ idCliente }) => idCliente === Number(parametro('id_Cliente'))),

  APPTILLORA_LoteLineaXIdGrupoEmpresarial: ({ datos, parametro }) =>
    filtrar(datos.lotes, parametro('filtro')),
}
