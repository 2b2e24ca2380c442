/*
 * Answers the searches and lookups about loads, without changing any record. A search first tests
 * the load's own data, then its lines, and drops the loads left with no line. Other routes filter
 * the lists of customers, articles, warehouses, docks and order lines to choose from. The last two
 * report where a pallet stands, from the slot that holds it and the order line it is meant for.
 */
import type { ConId } from '@tillora/common/entidad'
import type {
  EstadoPaleParaCarga,
  FiltroExpediciones,
  ReservaPaleLineaPedidoVenta,
} from '@tillora/common/sales/expedicion'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { articulosDeTipo, paleDe, porId } from '../../packing/buscar'
import { comoUnidad } from '../../packing/respuestasPale'
import { filtrar } from '../../procedure'
import { get, post } from '../../route'
import { estaCargada, lineaPedidoDelPale, nombreDe, sitioDelPale } from './cargas'
import { comoDisponibles, comoOrdenCarga, palesPara } from './respuestas'
import type { Carga, LineaCarga } from './tipos'

const PEDIDO_FIRME = 1

/**
 * An absent or empty list admits everything. A missing id counts as 0, so it fails a list that
 * does not contain 0.
 */
const admite = (lista: ConId[] | undefined, id = 0) => !lista?.length || !!porId(lista, id)

/**
 * Centro is compared directly, so it is not optional like the rest. An empty EstadoOrdenCarga list
 * matches no load, unlike the lists that go through admite. Expedicion is either a list of loads
 * or a typed number, whose Serie may be in lower case or left out.
 */
function cumpleCabecera(carga: Carga, filtro: FiltroExpediciones) {
  const { Centro, FechaDesde, FechaHasta, EstadoOrdenCarga, Expedicion = [] } = filtro
  // Both date limits are inclusive: a departure exactly at either one passes.
  const salida = dayjs(carga.FechaSalida)
  // One plate or a list of them ends up as a flat list, and no plate as an empty one, which admits
  // any load.
  const matriculas = [filtro.Matricula ?? []].flat()
  return (
    carga.idCentro === Centro?.Id &&
    !(FechaDesde && salida.isBefore(FechaDesde)) &&
    !(FechaHasta && salida.isAfter(FechaHasta)) &&
    (EstadoOrdenCarga?.includes(carga.EstadoOrdenCarga) ?? true) &&
    (!matriculas.length || matriculas.includes(carga.Matricula ?? '')) &&
    admite(filtro.Transportista, carga.Transportista?.Id) &&
    (Array.isArray(Expedicion)
      ? admite(Expedicion, carga.Id)
      : Number(Expedicion.Numero) === carga.Numero &&
        (Expedicion.Serie?.toUpperCase() ?? carga.Serie) === carga.Serie)
  )
}

function cumpleLinea(
  datos: Datos,
  { Cliente, Producto, idLineaPedido }: LineaCarga,
  filtro: FiltroExpediciones,
) {
  // A line may have no order. It then fails a filter by order, and counts as being in warehouse 1.
  const pedido = porId(datos.lineasPedido, idLineaPedido)?.PedidoVenta
  // A leading minus excludes the country: "-ES" splits into "-" and "ES" and keeps customers from
  // elsewhere, while "ES" keeps those from Spain. An empty text leaves pais empty and filters
  // nothing.
  const [, salvo, pais] = /^(-?)(.*)$/.exec(filtro.Nacionalidad ?? '') ?? []
  return (
    admite(filtro.Cliente, Cliente.Id) &&
    admite(filtro.Articulo, Producto.Id) &&
    admite(filtro.PedidoVenta, pedido?.Id) &&
    admite(filtro.Almacen, pedido?.idAlmacen ?? 1) &&
    (!pais || (Cliente.Pais.Codigo === pais) === !salvo)
  )
}

/**
 * Buscar copies a load before narrowing its lines, so the stored one keeps them all, and sort
 * works on the new array. Loads come out by departure, earliest first.
 */
export const rutasConsultas = [
  post<FiltroExpediciones>('/Buscar', ({ datos, body }) =>
    datos.ordenesCarga
      .filter(carga => cumpleCabecera(carga, body))
      .map(carga => ({ ...carga, lineas: carga.lineas.filter(linea => cumpleLinea(datos, linea, body)) }))
      .filter(({ lineas }) => lineas.length)
      .sort((a, b) => dayjs(a.FechaSalida).diff(b.FechaSalida))
      .map(carga => comoOrdenCarga(datos, carga)),
  ),
  post<{ OrdenCarga: ConId; Estados: number[] }>('/Detalle', ({ datos, body }) =>
    datos.ordenesCarga
      .filter(
        ({ Id, EstadoOrdenCarga }) => Id === body.OrdenCarga.Id && body.Estados.includes(EstadoOrdenCarga),
      )
      .map(carga => comoOrdenCarga(datos, carga)),
  ),

  get('/Clientes', ({ datos, query }) => filtrar(datos.clientes, query.filtro ?? '')),
  get('/Articulos', ({ datos, query }) => filtrar(articulosDeTipo(datos, '2'), query.filtro ?? '')),
  get('/Almacenes', ({ datos, query }) => filtrar(datos.almacenes, query.filtro ?? '')),
  get('/Muelles', ({ datos, query }) => filtrar(datos.muelles, query.filtro ?? '')),

  get('/LineasPedidoVentaDisponiblesParaExpedicion', ({ datos, query }) =>
    comoDisponibles(
      datos,
      filtrar(
        datos.lineasPedido.filter(({ PedidoVenta }) => PedidoVenta.EstadoPedido === PEDIDO_FIRME),
        // What is scanned is the code on the order's sheet.
        query.filtro?.replace('Id:', 'code:') ?? '',
        ({ PedidoVenta, Orden }) => ({
          Codigo: `${nombreDe(PedidoVenta)}-${Orden}`,
          Nombre: PedidoVenta.Cliente.Nombre,
        }),
      ),
    ),
  ),
  get('/ReservasPalesXLineaPedidoVenta', ({ datos, numero }) =>
    palesPara(datos, numero('idLineaPedidoVenta')).map((pale): ReservaPaleLineaPedidoVenta => {
      // The load is given whether the pallet is reserved or already loaded; Cargada tells the two
      // apart.
      const sitio = sitioDelPale(datos, pale.Id)
      return {
        UnidadContenedora: comoUnidad(datos, pale, { pedido: false }),
        ReservaExpedicion: sitio ? { Serie: sitio.carga.Serie, Numero: sitio.carga.Numero } : null,
        Cargada: !!sitio && estaCargada(sitio.posicion),
      }
    }),
  ),
  get('/EstadoArticuloNumeroSerieParaCargas', ({ datos, numero }): EstadoPaleParaCarga => {
    const pale = paleDe(datos, numero('idArticuloNumeroSerie'))
    // The empty object stands for a pallet in no load: the load comes out as null and both flags
    // as false. For a pallet with a slot, exactly one flag is true.
    const { carga, posicion } = sitioDelPale(datos, pale.Id) ?? {}
    return {
      OrdenCargaReserva: carga ? { Id: carga.Id, Serie: carga.Serie, Numero: carga.Numero } : null,
      CargadoOrdenCarga: !!posicion && estaCargada(posicion),
      ReservadoOrdenCarga: !!posicion && !estaCargada(posicion),
      PedidoVentaReserva: lineaPedidoDelPale(datos, pale)?.PedidoVenta ?? null,
    }
  }),
]
