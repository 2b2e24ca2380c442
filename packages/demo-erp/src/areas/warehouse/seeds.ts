/*
 * Fills the warehouse area with example data whose quantities fit together. The constants describe
 * the places, articles and batches; `sembrar` adds them to the data and then lays pallets and
 * loose stock, and after that adds the purchases to put away and the sales to pick. Lists, stock
 * and defaults refer to the same constants, so a changed quantity or place in one function can
 * leave a list in another without its goods.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Partida } from '@tillora/common/traceability/partida'
import type { Datos } from '../../data'
import { poner } from '../../packing/almacen'
import { cargar } from '../../packing/existencias'
import { crearPale } from '../../packing/pales'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { reservar } from '../../packing/reservas'
import { articulo, ENVASES, FAMILIAS, MARCAS, PALETS } from '../../packing/seeds/articulos'
import { CLIENTES } from '../../packing/seeds/clientes'
import { envasado } from '../../packing/seeds/confecciones'
import { partida } from '../../packing/seeds/partidas'
import { almacen, ubicacion } from '../../packing/seeds/ubicaciones'
import type { Pedido, Ubicacion } from '../../packing/tipos'

const NAVE = almacen(52001, 'N2', 'Nave norte')
const CAMIONETA = almacen(52002, 'RPT', 'Camioneta de reparto', { AlmacenMovil: true })

/**
 * Exported because picking uses `preparacion` as the place where an order's goods are brought
 * together. The van is a warehouse of its own, so defaults set for the north building do not apply
 * there.
 */
export const LUGARES = {
  entrada: ubicacion(52001, 'N-ENT', 'Entrada de proveedores', NAVE),
  estanteA: ubicacion(52002, 'EST-A', 'Estantería A', NAVE),
  estanteB: ubicacion(52003, 'EST-B', 'Estantería B', NAVE),
  frio: ubicacion(52004, 'N-FRIO', 'Frío de la nave norte', NAVE),
  preparacion: ubicacion(52005, 'N-PREP', 'Zona de preparación', NAVE),
  obras: ubicacion(52006, 'EST-X', 'Estantería en obras', NAVE),
  camioneta: ubicacion(52007, 'RPT-1', 'Caja de la camioneta', CAMIONETA),
}
const { entrada, estanteA, estanteB, frio, preparacion, obras, camioneta } = LUGARES

/**
 * The bar code ends in the id: 52001 gives 8400000052001. `resto` comes last and can replace it.
 */
const conCodigo = (Id: number, Codigo: string, Nombre: string, resto: Partial<Articulo>) =>
  articulo('Producto')(Id, Codigo, Nombre, Nombre, { CodigosBarras: [{ Codigo: `84000000${Id}` }], ...resto })

const FRUTA = { Familia: FAMILIAS.generica, PrecisionCantidades: 1 }
/** Neither pallet, container nor product. */
const MATERIAL = { TipoArticulo: 3 }

const salustiana = conCodigo(52001, 'SALU', 'Naranja Salustiana', FRUTA)
const sanguina = conCodigo(52002, 'SANG', 'Naranja Sanguinelli', FRUTA)
const cinta = conCodigo(52003, 'CINTA', 'Rollo de cinta de embalar', MATERIAL)
/**
 * Its stock and its list lines are in tenths of a litre, such as 10.1, so it needs the precision
 * that the tape goes without.
 */
const jabon = conCodigo(52004, 'JABON', 'Detergente de lavado, en litros', {
  ...MATERIAL,
  PrecisionCantidades: 1,
})
/**
 * Counted by piece: each one is a stock line of its own with quantity 1 and a serial number.
 */
const termografo = conCodigo(52005, 'TERMO', 'Termógrafo de transporte', {
  ...MATERIAL,
  PeticionNumeroSerie: true,
})

/**
 * The id follows from the number, 46,800 + 5201 = 52001, and must come after the spread to replace
 * the one that `partida` gives.
 */
const partidaPropia = (Numero: number, Articulo: Articulo): Partida => ({
  ...partida(Numero, Articulo),
  Id: 46_800 + Numero,
})
const PARTIDAS = [
  partidaPropia(5201, salustiana),
  partidaPropia(5202, salustiana),
  partidaPropia(5203, sanguina),
] as const
const [p5201, p5202, p5203] = PARTIDAS

function sembrarPales(datos: Datos) {
  // Makes a pallet in the cold store from one or more batches. Each batch must have an article,
  // since the product is read from it.
  function pale(...mercancias: [Partida: Partida, envases: number, kilos: number][]) {
    const nuevo = crearPale(datos, { Ubicacion: frio })
    const carga = mercancias.map(([Partida, envases, kilos]) => ({
      Producto: Partida.Articulo!,
      Envase: ENVASES.cajon,
      Partida,
      envases,
      kilos,
    }))
    cargar(datos, nuevo, PALETS.europeo, carga)
    return nuevo
  }
  pale([p5201, 40, 500])
  pale([p5201, 40, 523.4])
  // A mixed pallet: 20 crates with 250 kg of one batch and 16 with 200 kg of another, 36 crates
  // and 450 kg in all.
  pale([p5201, 20, 250], [p5202, 16, 200])
  reservar(datos, pale([p5202, 40, 500]), 0)
  // Only the link is made here. The recorder TG-100 itself is laid loose in the cold store by
  // `sembrarSueltas`.
  datos.accesoriosDePale.push({ idPale: pale([p5202, 32, 400]).Id, NumeroSerie: 'TG-100' })
}

function sembrarSueltas(datos: Datos) {
  const suelta = (Articulo: Articulo, Cantidad: number, donde: Ubicacion, Partida: Partida | null = null) =>
    poner(datos, { Articulo, Partida, Cantidad }, donde)
  suelta(sanguina, 10, estanteA, p5203)
  suelta(sanguina, 6, estanteB, p5203)
  suelta(sanguina, 12.5, camioneta, p5203)
  suelta(salustiana, 60, estanteA, p5202)
  suelta(salustiana, 25, camioneta, p5202)
  // Together with the next line it puts rounding to the test: 0.1 + 0.2 is 0.30000000000000004 in
  // plain arithmetic.
  suelta(jabon, 0.1, estanteA)
  suelta(jabon, 0.2, estanteB)
  suelta(cinta, 30, estanteA)
  // Exactly what the three put-away lists ask for: 24 + 18 + 12 = 54. The 10.1 litres below and
  // the recorders TG-201 and TG-202 cover the other two lines.
  suelta(cinta, 54, entrada)
  suelta(jabon, 10.1, entrada)
  // Text keys keep the order in which they are written, so TG-102 is laid before TG-101.
  const series = {
    'TG-100': frio,
    'TG-102': estanteB,
    'TG-101': estanteB,
    'TG-201': entrada,
    'TG-202': entrada,
  }
  for (const [NumeroSerie, donde] of Object.entries(series))
    poner(datos, { Articulo: termografo, Partida: null, Cantidad: 1, NumeroSerie }, donde)
}

function sembrarCompras(datos: Datos) {
  // Each line gets its own empty `posicionada`, which the put-away route later adds to.
  const linea = (Id: number, Articulo: Articulo, CantidadPosicionar: number, Ubicacion: Ubicacion) => ({
    Id,
    Articulo,
    CantidadPosicionar,
    Ubicacion,
    posicionada: [],
  })
  datos.albaranesCompra.push(
    { Id: 52001, Serie: 'AC', Numero: 318, Proveedor: { NombreProveedor: 'Suministros del Júcar, S.L.' } },
    { Id: 5_200_002, Serie: 'AC', Numero: 319, Proveedor: { NombreProveedor: 'Embalajes Levante, S.A.' } },
  )
  // The number is what the id has above 52,000, so list 52011 is number 11. All the lists wait at
  // the suppliers' entrance.
  const lista = (Id: number, idAlbaran: number) => ({
    Id,
    Serie: 'LU',
    Numero: Id - 52_000,
    idAlbaran,
    idRecepcion: entrada.Id,
  })
  // The three lists cover a note with several articles, a note with a single line, and a list with
  // no note at all.
  datos.listasAUbicar.push(
    {
      ...lista(52011, 52001),
      lineas: [
        linea(52101, cinta, 24, estanteA),
        linea(52102, jabon, 10.1, estanteA),
        linea(52103, termografo, 2, estanteB),
      ],
    },
    { ...lista(52012, 5_200_002), lineas: [linea(52104, cinta, 18, estanteA)] },
    { ...lista(52013, 0), lineas: [linea(52105, cinta, 12, estanteA)] },
  )
}

function sembrarVentas(datos: Datos) {
  // Adds an order line of one pallet and records how many kilos a box holds for that line. Picking
  // needs that weight to turn boxes into a quantity.
  function linea(pedido: Pedido, Id: number, Articulo: Articulo, envases: number, kilos: number) {
    const { carton10 } = ENVASES
    anadirLinea(
      datos,
      pedido,
      envasado(Id, Articulo, carton10, PALETS.expositor, MARCAS.laVega, envases),
      1,
      { Id },
    )
    datos.capacidades.push({ idProducto: Articulo.Id, idEnvase: carton10.Id, idLineaPedido: Id, kilos })
  }
  const pedido = (EstadoPedido: number) => crearPedido(datos, CLIENTES.midi, { EstadoPedido })

  // Five boxes of 2.5 kg ask for 12.5 kg of sanguina. Shelf A has only 10, but the van has exactly
  // 12.5.
  const surtido = pedido(1)
  linea(surtido, 52201, sanguina, 5, 2.5)
  linea(surtido, 52202, salustiana, 4, 10)
  linea(surtido, 52203, termografo, 1, 1)
  // The same article and box twice with different weights, 2 x 2 kg and 1 x 3 kg, so the lines ask
  // for 4 and 3.
  const repetido = pedido(1)
  linea(repetido, 52204, sanguina, 2, 2)
  linea(repetido, 52205, sanguina, 1, 3)
  // Orders in the states that picking refuses. Their lines get the ids 52210, 52212 and 52213.
  for (const estado of [0, 2, 3]) linea(pedido(estado), 52210 + estado, salustiana, 4, 10)

  // The first list stands alone and has no preparation place; the second belongs to a production
  // part and is looked up by the part's id, 52031.
  datos.listasARecoger.push(
    {
      Id: 52021,
      Serie: 'LR',
      Numero: 21,
      parte: null,
      idPreparacion: 0,
      lineas: [{ Id: 52301, Articulo: cinta, Cantidad: 6 }],
    },
    {
      Id: 52022,
      Serie: 'LR',
      Numero: 22,
      parte: { Id: 52031, Serie: 'PP', Numero: 77 },
      idPreparacion: preparacion.Id,
      lineas: [{ Id: 52302, Articulo: cinta, Cantidad: 4 }],
    },
  )
}

export function sembrar(datos: Datos) {
  datos.almacenes.push(NAVE, CAMIONETA)
  datos.ubicaciones.push(...Object.values(LUGARES))
  datos.articulos.push(salustiana, sanguina, cinta, jabon, termografo)
  // Copied, so that a change to a batch in the data does not reach the constants that a later call
  // starts from.
  datos.partidas.push(...structuredClone(PARTIDAS))
  datos.ubicacionesBloqueadas.push({ idUbicacion: obras.Id, motivo: 'en obras' })
  // Salustiana is left out on purpose of the table below, so it has no default location.
  datos.ubicacionesPorDefecto.push(
    ...[sanguina, cinta, jabon].map(({ Id }) => ({ idArticulo: Id, Ubicacion: estanteA })),
    { idArticulo: termografo.Id, Ubicacion: estanteB },
  )
  sembrarPales(datos)
  sembrarSueltas(datos)
  sembrarCompras(datos)
  sembrarVentas(datos)
}
