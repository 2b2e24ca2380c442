/*
 * Saves and deletes sales orders in the arrays of `datos`. An order is spread over several of
 * them: the order and its product lines are shared with production, while prices, seller and text
 * lines sit in arrays of their own, tied by id. Both saving and deleting run their checks before
 * they write, so that a refusal leaves the data as it was. Rows are replaced by building a new
 * array without the old row, so references to the former arrays go stale.
 */
import type { EntornoDeTrabajo } from '@tillora/common/entorno'
import { TipoLinea, type LineaPedidoVenta, type PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import type { Datos } from '../../data'
import { articuloDe, clienteDe, pedidoDe, porId, siguienteId } from '../../packing/buscar'
import { anadirLinea, crearPedido, lineasDelPedido } from '../../packing/pedidos'
import { palesDeLinea } from '../../packing/reservas'
import type { Pedido } from '../../packing/tipos'
import { rechazar } from '../../route'

const SERVIDO = 3

/** The house's own line on each new order. */
const CONDICIONES = 'Según condiciones generales de venta'

const sin = <Row extends { Id: number }>(rows: Row[], ids: number[]) =>
  rows.filter(({ Id }) => !ids.includes(Id))

/**
 * Gate for every change to an existing order: once its state is `SERVIDO`, neither its lines nor
 * its header can be touched.
 */
function pedidoAbierto(datos: Datos, id: number) {
  const pedido = pedidoDe(datos, id)
  return pedido.EstadoPedido === SERVIDO ? rechazar('El pedido ya está servido.') : pedido
}

/**
 * Ids missing from the sent line become 0 and the boxes per pallet default to 0. The labels passed
 * to `articuloDe` tell the three lookups apart.
 */
const envasadoDe = (datos: Datos, linea: LineaPedidoVenta) => ({
  Id: linea.Confeccion?.Id ?? 0,
  Articulo: articuloDe(datos, linea.Articulo?.Id ?? 0, 'Producto'),
  Envase: articuloDe(datos, linea.InfoEnvase?.Id ?? 0, 'Envase'),
  Pale: articuloDe(datos, linea.InfoPale?.Id ?? 0, 'Palet'),
  Marca: porId(datos.marcas, linea.Marca?.Id ?? 0) ?? null,
  EnvasesPorPale: linea.EnvasesPorPalet ?? 0,
})

/**
 * A new line has id 0, finds no stored text and is added under a fresh id; an existing one only
 * has its text replaced.
 */
function guardarTexto(datos: Datos, pedido: Pedido, { Id, TextoLinea = '' }: LineaPedidoVenta) {
  const texto = porId(datos.textosDePedido, Id)
  if (texto) texto.TextoLinea = TextoLinea
  else datos.textosDePedido.push({ Id: siguienteId(datos), idPedido: pedido.Id, TextoLinea })
}

function guardarProducto(datos: Datos, pedido: Pedido, enviada: LineaPedidoVenta) {
  const { PaleMixto, Precio, PrecioPor, Confeccion, AlmacenOrigen, Observaciones, DatosComplementarios } =
    enviada
  const [envasado, pales] = [envasadoDe(datos, enviada), enviada.CantidadPales ?? 0]
  // A new line is created, an existing one reused, and the assignment below then writes the same
  // fields in both cases. From here on use the `Id` of the stored line, since a new line was sent
  // with 0.
  const linea = porId(datos.lineasPedido, enviada.Id) ?? anadirLinea(datos, pedido, envasado, pales)
  const { Id } = Object.assign(linea, { envasado, pales, lote: enviada.Lote?.Codigo ?? '' })
  linea.observaciones.linea = Observaciones?.Texto ?? ''
  datos.ventasDeLinea = [
    ...sin(datos.ventasDeLinea, [Id]),
    { Id, PaleMixto, Precio, PrecioPor, Confeccion, AlmacenOrigen, Observaciones },
  ]

  // Sending no complementary values, or an empty list, keeps those already stored. Otherwise the
  // whole set for the line is replaced, not merged code by code.
  if (!DatosComplementarios?.length) return
  datos.valoresComplementarios = [
    ...datos.valoresComplementarios.filter(
      fila => fila.tipoEntidad !== 'LineaPedidoVenta' || fila.idEntidad !== Id,
    ),
    {
      tipoEntidad: 'LineaPedidoVenta',
      idEntidad: Id,
      porCodigo: Object.fromEntries(DatosComplementarios.map(({ Codigo, Valor }) => [Codigo, Valor])),
    },
  ]
}

/** Takes over the new and the edited lines. Those that are not sent stay: only a deletion removes a line. */
export function guardarPedido(datos: Datos, enviado: PedidoVenta, entorno: EntornoDeTrabajo) {
  const Cliente = clienteDe(datos, enviado.Cliente?.Id ?? 0)
  const DireccionEnvio = porId(Cliente.Sujeto.Direcciones, enviado.DireccionEnvio?.Id ?? 0) ?? null
  // An address id is searched only among those of the chosen client. Sending no address is allowed
  // and stores null.
  if (enviado.DireccionEnvio && !DireccionEnvio) rechazar('La dirección de envío no es de ese cliente.')
  // Takes a line with id 0, or one flagged as edited. A line with id 7 and no flag is skipped and
  // keeps its stored values.
  const lineas = enviado.lineasPedidoVenta.filter(({ Id, LineaEditada }) => !Id || LineaEditada)
  for (const linea of lineas) {
    // The result is dropped on purpose: if one of the article lookups throws, it does so before an
    // order has been created or changed.
    if (linea.TipoLinea === TipoLinea.Producto) envasadoDe(datos, linea)
    if (linea.Id && !porId(datos.lineasPedido, linea.Id) && !porId(datos.textosDePedido, linea.Id))
      rechazar('Una de las líneas ya no existe.')
  }

  const pedido = enviado.Id
    ? pedidoAbierto(datos, enviado.Id)
    : crearPedido(datos, Cliente, { idCentro: entorno.Centro?.Id ?? 1, idAlmacen: entorno.Almacen?.Id ?? 1 })
  // Has to follow `crearPedido`, whose id it needs, and runs for new orders only, so later saves
  // do not repeat the text.
  if (!enviado.Id)
    datos.textosDePedido.push({ Id: siguienteId(datos), idPedido: pedido.Id, TextoLinea: CONDICIONES })
  const { FechaEntrega, FechaSalida, NombreTransportista } = enviado
  Object.assign(pedido, {
    Cliente,
    DireccionEnvio,
    FechaEntrega,
    FechaSalida,
    NombreTransportista,
    Referencia: enviado.Referencia ?? '',
  })
  for (const linea of lineas)
    (linea.TipoLinea === TipoLinea.Texto ? guardarTexto : guardarProducto)(datos, pedido, linea)

  const observaciones = enviado.Observaciones?.Texto ?? ''
  // The seller is fixed by the first save: a later save by another user keeps the stored one. It
  // must be read before the row is replaced below.
  const idSujetoVendedor =
    porId(datos.ventasDePedido, pedido.Id)?.idSujetoVendedor ?? entorno.Usuario?.Sujeto?.Id ?? 0
  datos.ventasDePedido = [
    ...sin(datos.ventasDePedido, [pedido.Id]),
    { Id: pedido.Id, idSujetoVendedor, observaciones },
  ]
  // Comes after the lines are saved so that new ones are included. Lines that were not sent also
  // take the new delivery date and remarks.
  for (const linea of lineasDelPedido(datos, pedido.Id)) {
    linea.FechaEntrega = FechaEntrega
    linea.observaciones.pedido = observaciones
  }
}

export function eliminarLineas(datos: Datos, ids: number[]) {
  // All ids are checked before the first removal, so a single refused line keeps the whole batch.
  // An id may belong to a product line or to a text line.
  for (const id of ids) {
    pedidoAbierto(
      datos,
      porId(datos.lineasPedido, id)?.PedidoVenta.Id ??
        porId(datos.textosDePedido, id)?.idPedido ??
        rechazar('La línea de pedido no existe.'),
    )
    const esSuya = ({ idLineaPedido }: { idLineaPedido: number }) => idLineaPedido === id
    if (palesDeLinea(datos, id).length) rechazar('La línea ya tiene palés confeccionados o reservados.')
    if ([...datos.planificaciones, ...datos.asignaciones].some(esSuya))
      rechazar('La línea está planificada en producción.')
  }
  datos.lineasPedido = sin(datos.lineasPedido, ids)
  datos.ventasDeLinea = sin(datos.ventasDeLinea, ids)
  datos.textosDePedido = sin(datos.textosDePedido, ids)
}

export function eliminarPedido(datos: Datos, id: number) {
  // Needed although `eliminarLineas` makes the same check, because an order without lines would
  // pass through that loop unchecked.
  pedidoAbierto(datos, id)
  const textos = datos.textosDePedido.filter(({ idPedido }) => idPedido === id)
  // Lines go first: if one has pallets or is planned, the refusal comes while the order is still
  // there.
  eliminarLineas(
    datos,
    [...lineasDelPedido(datos, id), ...textos].map(({ Id }) => Id),
  )
  datos.pedidos = sin(datos.pedidos, [id])
  datos.ventasDePedido = sin(datos.ventasDePedido, [id])
}
