/*
 * Fills the demo data for one planning area: articles, packing material, two production lines,
 * stock, output rates and priorities, then orders, their plans and two stoppages. sembrar writes
 * the master data first and the orders second, all into the datos it is given. Order matters among
 * the orders too: a line has to be added before lineaPedidoDe can find it by id to give it a
 * production order.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import { TipoEntidadPrioridadProduccion } from '@tillora/common/enumsProduccion'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Datos } from '../../data'
import { poner } from '../../packing/almacen'
import { clienteDe, lineaPedidoDe, siguienteId } from '../../packing/buscar'
import { iniciarCostes } from '../../packing/costes'
import { enDias, haceMinutos } from '../../packing/fechas'
import { iniciarPale } from '../../packing/pales'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { asignar, idParteDe, planificar } from '../../packing/planificacion'
import { envase, ENVASES, FAMILIAS, MARCAS, PALETS, producto, PRODUCTOS } from '../../packing/seeds/articulos'
import { CLIENTES, PAISES } from '../../packing/seeds/clientes'
import { envasado, ENVASADOS } from '../../packing/seeds/confecciones'
import { linea, punto } from '../../packing/seeds/lineas'
import { ALMACENES, UBICACIONES } from '../../packing/seeds/ubicaciones'
import { priorizar } from './prioridades'

const lima = { Id: 57001, Codigo: 'LMA', Nombre: 'Lima Tahití' }
const kumquat = { Id: 57002, Codigo: 'KUM', Nombre: 'Kumquat' }
const LIMA = producto(57101, 'LMA48', 'Lima Tahití cat. I cal. 48', 'Lima 48', lima)
const KUMQUAT = producto(57102, 'KUM1', 'Kumquat Nagami cat. I', 'Kumquat', kumquat)

const material = (Id: number, Codigo: string, Nombre: string): Articulo => ({
  Id,
  Codigo,
  Nombre,
  TipoArticulo: 3,
})
const FONDO = material(57301, 'MT-FON', 'Fondo de estuche')
const ALVEOLO = material(57302, 'MT-ALV', 'Alvéolo de celulosa')
const FAJA = material(57303, 'MT-FAJ', 'Faja impresa')

/**
 * The case keeps what envase builds and adds its parts. ALVEOLO stands twice with quantity 1
 * rather than once with 2, so whoever works out needs must add up the rows of one article: 10
 * cases take 20 trays.
 */
const ESTUCHE: Articulo = {
  ...envase(57201, 'EST4', 'Estuche de 4 kg con alvéolos', 'Estuche 4 kg', 4),
  Composicion: {
    // One tray below the fruit and one above.
    Componentes: [FONDO, ALVEOLO, ALVEOLO, FAJA].map(Componente => ({ Componente, Cantidad: 1 })),
  },
}

const LIMAS = envasado(5701, LIMA, ESTUCHE, PALETS.europeo, MARCAS.laVega, 120)
const KUMQUATS = envasado(5702, KUMQUAT, ESTUCHE, PALETS.europeo, MARCAS.solDeRibera, 120)

function sembrarMaestros(datos: Datos) {
  // These constants are pushed by reference. A change made to one of them through datos also
  // changes the constant, and a second seeding in the same process would start from it.
  datos.familias.push(lima, kumquat)
  datos.articulos.push(LIMA, KUMQUAT, ESTUCHE, FONDO, ALVEOLO, FAJA)
  datos.lineas.push(
    linea(57, 'Estuchado de exportación', 'Estuchado', {
      PuntosDePaletizado: [
        punto(571, 'Salida norte'),
        punto(572, 'Salida sur'),
        punto(573, 'Salida auxiliar'),
      ],
    }),
    linea(157, 'Reenvasado de Alzira', 'Reenvasado', {
      Almacen: { Id: ALMACENES.alzira.Id },
      PuntosDePaletizado: [punto(1571, 'Mesa de reenvasado')],
    }),
  )
  datos.turnosLinea.push({ idLinea: 157, desde: 0, hasta: 0 })

  const { camara1, camara2, playa, recepcion } = UBICACIONES
  // The const assertion keeps each row a tuple, so Articulo, Cantidad and ubicacion get their own
  // types instead of one shared union.
  for (const [Articulo, Cantidad, ubicacion] of [
    [LIMA, 900, camara2],
    [LIMA, 900, camara1],
    [FONDO, 2400, playa],
    [FONDO, 600, recepcion],
    [ALVEOLO, 1500, playa],
  ] as const)
    poner(datos, { Articulo, Partida: null, Cantidad }, ubicacion)
  datos.existenciasSueltas.push({ Id: siguienteId(datos), Articulo: LIMA, Partida: null, Cantidad: 35 })

  // Rows with article 0 are tied to the family alone. The last one has an average of 0, so code
  // that divides by it must allow for that.
  for (const [idLinea, idArticulo, idFamilia, idEnvase, NroOperariosOptimos, MediaEnvaseHoraOperario] of [
    [57, LIMA.Id, lima.Id, ESTUCHE.Id, 4, 82.5],
    [2, LIMA.Id, lima.Id, ESTUCHE.Id, 2, 45],
    [1, PRODUCTOS.laneLate.Id, FAMILIAS.laneLate.Id, ENVASES.carton15.Id, 4, 90],
    [1, 0, FAMILIAS.clemenvilla.Id, ENVASES.carton10.Id, 5, 70],
    [3, 0, FAMILIAS.clemenvilla.Id, ENVASES.carton10.Id, 2, 0],
  ] as const)
    datos.historicos.push({
      idLinea,
      idArticulo,
      idFamilia,
      idEnvase,
      NroOperariosOptimos,
      MediaEnvaseHoraOperario,
    })

  priorizar(datos, TipoEntidadPrioridadProduccion.Cliente, CLIENTES.grunhof.Id, 80)
  priorizar(datos, TipoEntidadPrioridadProduccion.Cliente, CLIENTES.duart.Id, 40)
  priorizar(datos, TipoEntidadPrioridadProduccion.Pais, PAISES.francia.Id, 20)
}

/** An order line's id is its order's number followed by its place: 57012 is A/5701-2. */
function sembrarPedidos(datos: Datos) {
  const { laneLate, clemenvilla, navelina, limon, laneLateSegunda } = ENVASADOS
  // Each row holds number, customer, reference and pairs of packing and pallets. The place of a
  // pair decides the line's id, so inserting one in the middle shifts the ids used further down.
  const pedidos = [
    [
      5701,
      CLIENTES.grunhof,
      'GH-55140',
      [
        [laneLate, 6],
        [clemenvilla, 4],
        [LIMAS, 2],
      ],
    ],
    [
      5702,
      CLIENTES.midi,
      'CDE-3402',
      [
        [navelina, 3],
        [limon, 2],
        [laneLateSegunda, 1],
      ],
    ],
    [
      5703,
      CLIENTES.duart,
      'OC-9110',
      [
        [LIMAS, 5],
        [clemenvilla, 12],
        [KUMQUATS, 1],
      ],
    ],
    [
      5704,
      CLIENTES.llano,
      '78102',
      [
        [laneLate, 5],
        [limon, 3],
      ],
    ],
    [5705, CLIENTES.northgate, 'NG-2207', [[navelina, 4]]],
  ] as const
  for (const [Numero, { Id }, Referencia, lineas] of pedidos) {
    const idAlmacen = (Numero === 5705 ? ALMACENES.alzira : ALMACENES.central).Id
    const pedido = crearPedido(datos, clienteDe(datos, Id), {
      Numero,
      Referencia,
      idAlmacen,
      FechaSalida: enDias(0, '20:00'),
    })
    // n starts at 0, so the third line of 5703 gets 57030 + 3 = 57033. An eleventh line there
    // would get 57041, which is the first line of 5704.
    for (const [n, [que, pales]] of lineas.entries())
      anadirLinea(datos, pedido, que, pales, { Id: Numero * 10 + n + 1 })
  }
  // The lines of 5703 and 5705 stay without a production order, and so does 57023, although it is
  // planned below.
  for (const id of [57011, 57012, 57013, 57021, 57022, 57041, 57042])
    lineaPedidoDe(datos, id).idOrdenProduccion = id

  planificar(datos, 571, 57011, 4)
  planificar(datos, 571, 57012, 4)
  planificar(datos, 571, 57021, 3).estado = 2
  planificar(datos, 572, 57011, 2)
  // Planned and pending orders are numbered apart, so their numbers may meet.
  planificar(datos, 572, 57013, 2).Id = 57031
  planificar(datos, 572, 57022, 2).estado = 3
  planificar(datos, 572, 57023, 1)
  iniciarPale(datos, 571, laneLate, 57011)
  iniciarCostes(datos, idParteDe(lineaPedidoDe(datos, 57011), 57), haceMinutos(15))

  asignar(datos, 57041, 57, 5)
  asignar(datos, 57042, 1, 3)
}

export function sembrar(datos: Datos) {
  sembrarMaestros(datos)
  sembrarPedidos(datos)
  // Negative minutes lie ahead: the first stoppage begins in 120 minutes and ends in 165, so it
  // lasts 45. The second began 20 minutes ago and has the empty date as its end, so it is still
  // open.
  for (const [idLinea, idMotivo, FechaInicio, FechaFin] of [
    [57, 2, haceMinutos(-120), haceMinutos(-165)],
    [3, 1, haceMinutos(20), FECHA_VACIA],
  ] as const)
    datos.paradas.push({
      Id: siguienteId(datos),
      idLinea,
      idMotivo,
      FechaInicio,
      FechaFin,
      finalizada: false,
    })
}
