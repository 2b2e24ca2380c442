/*
 * Serves the auction's HTTP endpoints. Handlers read the body or query, work directly on the
 * in-memory lists or through `guardarListin`, and shape stored records with the functions of
 * `respuestas`. Writes answer with `aceptada()`, and those that save a listing or an order line
 * put it in `Tag`.
 */
import type { Entorno } from '@tillora/common/entorno'
import type {
  CambiarEstadoListines,
  EstadoMercanciaPedida,
  ListinVenta,
  ListinVentaRequest,
  NuevaLineaPedidoVenta,
} from '@tillora/common/sales/subasta'
import type { Datos } from '../../data'
import { articuloDe, clienteDe, pedidoDe, porId, quitar, siguienteId, sumar } from '../../packing/buscar'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { PALETS } from '../../packing/seeds/articulos'
import { aceptada, below, del, get, post } from '../../route'
import { guardarListin, listinDe } from './listines'
import { comoLineaPedido, comoListin, comoListinBreve } from './respuestas'

/** The house counts an order line in pallets: loose packages make one pallet, and the weight typed sets their kilos. */
function crearLineaPedido(datos: Datos, body: NuevaLineaPedidoVenta) {
  const Articulo = articuloDe(datos, body.InfoProducto?.Id ?? 0, 'Producto')
  const Envase = articuloDe(datos, body.InfoEnvase?.Id ?? 0, 'Envase')
  // Without a pallet in the request, the line gets the field pallet.
  const Pale = articuloDe(datos, body.InfoPale?.Id ?? PALETS.campo.Id, 'Palet')
  const { Id, Cliente } = body.PedidoVenta
  // An order id adds the line to that order; without one, a new order is created for the customer.
  const pedido = Id ? pedidoDe(datos, Id) : crearPedido(datos, clienteDe(datos, Cliente?.Id ?? 0))

  const envases = body.CantidadEnvases ?? 0
  // 120 packages on 3 pallets stay 3 pallets of 40. 100 on 3 do not divide evenly and become 1
  // pallet of 100, as does a request without a pallet count.
  const pales = body.CantidadPales && envases % body.CantidadPales === 0 ? body.CantidadPales : 1
  const linea = anadirLinea(
    datos,
    pedido,
    { Id: siguienteId(datos), Articulo, Envase, Pale, Marca: null, EnvasesPorPale: envases / pales },
    pales,
  )
  // The typed weight is stored per package and for this order line: 600 kilos over 120 packages
  // make 5. The check also avoids dividing by zero.
  if (envases)
    datos.capacidades.push({
      idProducto: Articulo.Id,
      idEnvase: Envase.Id,
      idLineaPedido: linea.Id,
      kilos: (body.PesoNeto ?? 0) / envases,
    })
  return linea
}

export const rutas = below('/api/Alhondigas/Subasta', [
  post<Entorno>('/OpenSalesListings', ({ datos, body }) =>
    datos.listines
      .filter(({ idVenta, EstadoListin }) => idVenta === body.EntornoDeTrabajo.Venta?.Id && !EstadoListin)
      .map(listin => comoListin(datos, listin)),
  ),

  get('/GetSalesListingXVenArtPreCliCor', ({ datos, numero, query }) => {
    // Equal means the same sale, seller, article, customer, price and cut; broker and cause are
    // not compared. A missing cut is matched as an empty one, the way `guardarListin` stores it.
    const igual = datos.listines.find(
      listin =>
        (['idVenta', 'idVendedor', 'idArticulo', 'idCliente'] as const).every(
          campo => listin[campo] === numero(campo),
        ) &&
        listin.Precio === numero('precio') &&
        listin.Corte === (query.corte ?? ''),
    )
    return { ...aceptada(), Tag: igual ? comoListinBreve(datos, igual) : null }
  }),

  post<ListinVentaRequest>('/SalesListing', ({ datos, body }) => ({
    ...aceptada(),
    Tag: comoListinBreve(datos, guardarListin(datos, body)),
  })),

  del('/SalesListing', ({ datos, numero }) => {
    // Removing the listing also frees its packages, because what is left of a batch is counted
    // from `datos.listines` each time.
    quitar(datos.listines, listinDe(datos, numero('id')))
    return aceptada()
  }),

  post<CambiarEstadoListines>('/SalesListingStatus', ({ datos, body }) => {
    // `map` looks up all the ids before the loop changes the first listing, so an unknown id is
    // refused with no state changed.
    for (const listin of body.IdsListines.map(id => listinDe(datos, id)))
      listin.EstadoListin = body.NuevoEstado
    return aceptada()
  }),

  get(
    '/GetAuthorized',
    ({ datos, numero }) => porId(datos.corredores, numero('idCorredor'))?.autorizados ?? [],
  ),

  post('/GetSalesOrderLines', ({ datos, numero }) =>
    datos.lineasPedido
      .filter(
        ({ PedidoVenta }) => PedidoVenta.Cliente.Id === numero('idCliente') && PedidoVenta.EstadoPedido === 1,
      )
      .filter(
        ({ envasado }) =>
          envasado.Articulo.Id === numero('idArticulo') &&
          [0, envasado.Envase.Id].includes(numero('idEnvase')),
      )
      .map(linea => comoLineaPedido(datos, linea)),
  ),

  post<NuevaLineaPedidoVenta>('/OrderLine', ({ datos, body }) => ({
    ...aceptada(),
    Tag: comoLineaPedido(datos, crearLineaPedido(datos, body)),
  })),

  post<ListinVenta>('/OrderedGoodsStatus', ({ datos, body }): EstadoMercanciaPedida => {
    // An order line of 3 pallets with 40 packages has 120 ordered; listings with 30 sold against
    // it leave 90 pending. If the line is not found, both counts are 0: `linea?.Id` is then
    // undefined, which does not match the 0 of listings without an order line.
    const linea = porId(datos.lineasPedido, body.LineaPedidoVenta?.Id ?? 0)
    const BultosPedido = linea ? linea.pales * linea.envasado.EnvasesPorPale : 0
    const vendidas = datos.listines.flatMap(({ idLineaPedido, lineas }) =>
      idLineaPedido === linea?.Id ? lineas : [],
    )
    return { BultosPedido, BultosPedidoPendiente: BultosPedido - sumar(vendidas, ({ bultos }) => bultos) }
  }),
])
