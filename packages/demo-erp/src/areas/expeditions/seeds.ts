/*
 * Fills the demo data with loads at different stages, and with the customers, orders and pallets
 * they need. The small helpers inside `sembrarCargas` build on each other: a pallet is created,
 * reserved for an order line, put in a slot, and the slots go into lines and loads. Carriers,
 * docks and the lists for articles and pallets must be in `datos` beforehand.
 * `sembrarMuchasCargas` adds volume only, with no pallets.
 */
import { EstadoOrdenCarga, EstadoPosicion, type ClienteDeReserva } from '@tillora/common/sales/expedicion'
import type { TipoEnvasadoElementoProduccion as Envasado } from '@tillora/common/traceability/envasado'
import type { Datos } from '../../data'
import { siguienteId } from '../../packing/buscar'
import { enDias } from '../../packing/fechas'
import { anadirMercancias, crearPaleDe } from '../../packing/mercancias'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { reservar } from '../../packing/reservas'
import { cliente, CLIENTES } from '../../packing/seeds/clientes'
import { ENVASADOS } from '../../packing/seeds/confecciones'
import { partida } from '../../packing/seeds/partidas'
import { UBICACIONES } from '../../packing/seeds/ubicaciones'
import type { Cliente, LineaPedido } from '../../packing/tipos'
import { finalizar } from './albaranes'
import { lineaDePedido, nuevaPosicion } from './cargas'
import { crearCarga } from './ordenes'
import type { Carga, LineaCarga } from './tipos'

const { laneLate, clemenvilla, navelina, limon, zumo } = ENVASADOS
const { llano, grunhof, midi, duart, zumos } = CLIENTES
const { Reservada, Cargada } = EstadoPosicion

const interno = (
  Id: number,
  Nombre: string,
  direccion: [string, string],
  resto?: Partial<ClienteDeReserva>,
) => Object.assign(cliente(Id, Nombre, null, [direccion]), { ClienteInterno: true }, resto)

/**
 * The factory runs once for each slot, so none of them share an object; filling one must not fill
 * the others.
 */
const libres = (datos: Datos, cuantas: number) => Array.from({ length: cuantas }, () => nuevaPosicion(datos))

export function sembrarCargas(datos: Datos) {
  const central = interno(46001, 'Cítricos La Vega, central', ['Central', 'Camí de la Vega 2, Carcaixent'])
  const exportadora = interno(46002, 'La Vega Exportación, S.A.', ['Terminal', 'Muelle norte, Sagunto'], {
    ProveedorRelacionado: { Id: 46002 },
  })
  const lote = partida(4600, laneLate.Articulo)
  datos.clientes.push(central, exportadora)
  datos.partidas.push(lote)

  const pedido = (de: Cliente, Referencia: string) =>
    crearPedido(datos, de, { Referencia, NombreTransportista: datos.transportistas[0]?.Sujeto.NombreSujeto })
  const pedir = (de: Cliente, referencia: string, envasado: Envasado, pales: number) =>
    anadirLinea(datos, pedido(de, referencia), envasado, pales)
  const suelto = (numero: number, envasado: Envasado) =>
    crearPaleDe(datos, envasado, lote, { NumeroSerie: `${numero}`, Ubicacion: UBICACIONES.muelle2 })
  // The pallet is reserved for the order line but has no slot; `con` is the one that also places
  // it.
  function para(linea: LineaPedido, numero: number) {
    const pale = suelto(numero, linea.envasado)
    reservar(datos, pale, linea.Id)
    return pale
  }
  const con = (linea: LineaPedido, numero: number, estado: number) =>
    nuevaPosicion(datos, para(linea, numero).Id, estado)
  const cargada = (linea: LineaPedido, numero: number) =>
    lineaDePedido(datos, linea.Id, [con(linea, numero, Cargada)])
  // An `idLineaPedido` of 0 marks a line without an order, so the customer, address and product
  // have to be given here.
  const sinPedido = ({ Articulo }: Envasado, pales: number): LineaCarga => ({
    Id: siguienteId(datos),
    idLineaPedido: 0,
    Cliente: llano,
    Direccion: llano.Sujeto.Direcciones[0]!,
    Producto: Articulo,
    posiciones: libres(datos, pales),
  })
  // The number settles the rest: 121 gets `Id` 46121, the carrier at index 1 (121 % 3) and the
  // dock at index 1 (121 % 2). `resto` comes last and may replace any of it.
  const carga = (
    Numero: number,
    hora: string,
    Matricula: string | null,
    lineas: LineaCarga[],
    resto?: Partial<Carga>,
  ) =>
    crearCarga(datos, {
      Id: 46000 + Numero,
      Numero,
      FechaSalida: enDias(0, hora),
      Matricula,
      Transportista: datos.transportistas[Numero % 3],
      MuelleCarga: datos.muelles[Numero % 2],
      lineas,
      ...resto,
    })

  // A load in progress for an order of two lines. The oranges have four slots: one loaded, one
  // reserved and two free, these reversed so that their order differs from that of their creation.
  const naranjas = pedir(duart, 'OC-9040', laneLate, 4)
  const mandarinas = anadirLinea(datos, naranjas.PedidoVenta, clemenvilla, 2)
  carga(
    121,
    '13:30',
    '4821KLM',
    [
      lineaDePedido(datos, naranjas.Id, [
        con(naranjas, 46001, Cargada),
        con(naranjas, 46002, Reservada),
        ...libres(datos, 2).reverse(),
      ]),
      lineaDePedido(datos, mandarinas.Id, libres(datos, 2)),
    ],
    {
      EstadoOrdenCarga: EstadoOrdenCarga.EnProceso,
      Matricula2: 'R7305BCD',
      Conductor: 'Vicent Marí',
      Temperatura: '2/4 ºC',
    },
  )
  // Pallets that are made and reserved but in no slot, ready to be loaded into the free places of
  // load 121.
  para(naranjas, 46003)
  for (const numero of [46004, 46005]) para(mandarinas, numero)

  const exportacion = pedir(grunhof, 'GH-55030', laneLate, 6)
  // Built before load 122, because the second line there needs its `Id` for `idRelacionada`. The
  // load that holds it, 117 in centre 2, can follow later, since the relation is looked up only
  // when an answer is made.
  const enAlzira = lineaDePedido(datos, exportacion.Id, [con(exportacion, 46007, Reservada)])
  carga(122, '15:00', '9157JTR', [
    lineaDePedido(datos, exportacion.Id, [con(exportacion, 46006, Reservada), ...libres(datos, 1)]),
    { ...lineaDePedido(datos, exportacion.Id, libres(datos, 2)), idRelacionada: enAlzira.Id },
  ])
  carga(117, '17:00', '9157JTR', [enAlzira], { idCentro: 2 })
  // Lines without an order: the first two are alike in customer, address and product, while the
  // third differs only in product and so may share a mixed pallet with either.
  carga(123, '18:15', null, [sinPedido(laneLate, 2), sinPedido(laneLate, 2), sinPedido(limon, 1)])

  // An order with all three pallets made and no load yet.
  const sinCarga = pedir(midi, 'CDE-3340', navelina, 3)
  for (const numero of [46021, 46022, 46023]) para(sinCarga, numero)

  // Stock with no reservation, which a load without an order can take.
  for (const numero of [46010, 46011, 46012, 46013, 46014]) suelto(numero, laneLate)
  suelto(46015, limon)
  const { Articulo: Producto, Envase } = limon
  // Turns 46016 into a mixed pallet by adding 12 packages of lemons, 120 kilos, to its oranges.
  anadirMercancias(datos, suelto(46016, laneLate), [
    { Producto, Envase, Partida: lote, envases: 12, kilos: 120 },
  ])
  para(pedir(central, 'Traspaso', laneLate, 1), 46017)
  para(pedir(exportadora, 'Traspaso', laneLate, 1), 46018)

  const sinAlbaran = [
    carga(118, '06:30', 'R7305BCD', [cargada(pedir(midi, 'CDE-3322', limon, 1), 46031)]),
    carga(119, '07:45', '9157JTR', [cargada(pedir(llano, '77850', limon, 1), 46032)]),
  ]
  for (const terminada of sinAlbaran) finalizar(datos, terminada)
  // Drops the delivery notes of loads 118 and 119, so they are finished loads without one. Load
  // 120 is finished after this and is not touched by the filter.
  datos.albaranesVenta = datos.albaranesVenta.filter(
    ({ idOrdenCarga }) => !sinAlbaran.some(({ Id }) => Id === idOrdenCarga),
  )
  // Set after finishing. From here on the route that changes the state refuses load 118 with this
  // text.
  sinAlbaran[0]!.bloqueo = 'La aduana ya ha despachado esta carga.'
  finalizar(
    datos,
    carga(120, '09:00', '4821KLM', [
      cargada(pedir(llano, '77852', laneLate, 1), 46033),
      cargada(pedir(zumos, 'Z-310', zumo, 1), 46034),
    ]),
  )
}

export function sembrarMuchasCargas(datos: Datos) {
  for (let n = 0; n < 200; n++) {
    // Every load has an order of its own with twelve free slots. For n = 25 the customer is the
    // one at index 1, the number 1025 and the departure 11:00; the hours run from 10 to 21, so
    // they have two digits without padding.
    const linea = anadirLinea(datos, crearPedido(datos, [llano, grunhof, midi, duart][n % 4]!), laneLate, 12)
    crearCarga(datos, {
      Numero: 1000 + n,
      FechaSalida: enDias(0, `${10 + (n % 12)}:00`),
      Matricula: `${1000 + n}KLM`,
      lineas: [lineaDePedido(datos, linea.Id, libres(datos, 12))],
    })
  }
}
