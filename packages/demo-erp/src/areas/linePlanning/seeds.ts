import { TipoComponentePersonalizacion } from '@tillora/common/personalizacion'
import { TipoIncidenciaPlanificacionLineaPedidoVenta as Tipo } from '@tillora/common/traceability/enumeradosTA'
import type { Datos } from '../../data'
import { clienteDe } from '../../packing/buscar'
import { enDias } from '../../packing/fechas'
import { iniciarPale } from '../../packing/pales'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { asignar, planificar } from '../../packing/planificacion'
import { PRODUCTOS } from '../../packing/seeds/articulos'
import { CLIENTES } from '../../packing/seeds/clientes'
import { ENVASADOS } from '../../packing/seeds/confecciones'
import { linea, punto } from '../../packing/seeds/lineas'
import { partida, volcar } from '../../packing/seeds/partidas'

const { laneLate, laneLateSegunda, clemenvilla, navelina, limon, malla } = ENVASADOS

/** Number, customer, reference, days until it leaves, and its lines. */
// prettier-ignore
const PEDIDOS = [
  [4301, CLIENTES.llano, '78230', 0, [[laneLate, 6], [navelina, 4]]],
  [4302, CLIENTES.grunhof, 'GH-55203', 0, [[clemenvilla, 3], [limon, 5]]],
  [4303, CLIENTES.midi, 'CDE-3455', 0, [[laneLateSegunda, 2]]],
  [4304, CLIENTES.duart, 'OC-9172', 0, [[laneLate, 5], [limon, 3]]],
  [4305, CLIENTES.grunhof, 'GH-55218', 2, [[clemenvilla, 6], [navelina, 0]]],
  [4306, CLIENTES.midi, 'CDE-3470', 0, [[navelina, 4], [limon, 2]]],
  [4307, CLIENTES.llano, '78251', 1, [[malla, 8], [navelina, 3], [malla, 2]]],
] as const
/**
 * The lines of this order get idOrdenProduccion 0, while those of the others reuse the line's own
 * id. None of the calls below plans or assigns them.
 */
const SIN_ORDEN = 4306

/** An order line's id is its order's number followed by its place: 43012 is A/4301-2. */
function sembrarPedidos(datos: Datos) {
  for (const [Numero, cliente, Referencia, dias, lineas] of PEDIDOS) {
    const pedido = crearPedido(datos, clienteDe(datos, cliente.Id), {
      Numero,
      Referencia,
      FechaSalida: enDias(dias, '20:00'),
    })
    for (const [n, [envasado, pales]] of lineas.entries()) {
      // Ten lines fit under one order: an eleventh line of 4301 would get 43021, which is the
      // first line of 4302.
      const Id = Numero * 10 + n + 1
      // Priority grows with the days left and the place in the order: the third line of 4307,
      // which leaves in 1 day, gets 1 + 2 + 1 = 4.
      anadirLinea(datos, pedido, envasado, pales, {
        Id,
        idOrdenProduccion: Numero === SIN_ORDEN ? 0 : Id,
        prioridad: dias + n + 1,
      })
    }
  }
  // The pallets planned here match the order lines in full, such as 6 for 43011 and 5 for 43022.
  // Both points receive lines of 4301 and 4302, so one order is split between two points.
  planificar(datos, 431, 43011, 6)
  planificar(datos, 431, 43021, 3)
  planificar(datos, 431, 43031, 2)
  planificar(datos, 432, 43022, 5)
  planificar(datos, 432, 43012, 4)
  // Point 431 starts with a pallet in progress for 43011, the first line planned there.
  iniciarPale(datos, 431, laneLate, 43011)
  asignar(datos, 43041, 43, 5)
  asignar(datos, 43042, 43, 3)
  // The customer of 43051 has since asked for two more pallets.
  asignar(datos, 43051, 43, 4)
  // The order line itself asks for 0 pallets, so its assignment is written straight into the list
  // with the same 0.
  datos.asignaciones.push({ idLineaPedido: 43052, idLinea: 43, pales: 0 })

  // The plan is kept because sembrarOperaciones needs its Id to attach a button to exactly this
  // card.
  const enElRobot = planificar(datos, 438, 43071, 8)
  planificar(datos, 438, 43072, 3)
  asignar(datos, 43073, 143, 2)
  return enElRobot
}

function sembrarOperaciones(datos: Datos, idEnElRobot: number) {
  // Each button is bound to one component and one entity id. A pending card has no id of its own
  // here, so it joins order line and production line: 43042 * 1000 + 43 = 43042043.
  for (const [componente, id, Codigo, Nombre, Icono, Orden] of [
    ['PCTarjetaPlanificacion', idEnElRobot, 'DESPLANIFICAR', 'Desplanificar Korvnel', 'undo.svg', 3],
    ['PCTarjetaPendientePlanificacion', 43042 * 1000 + 43, 'ETIQUETAS', 'Pedir etiquetas', 'print.svg', 1],
    ['PCSelectorPuntoPaletizado', 432, 'LIMPIEZA', 'Pedir limpieza', 'build.svg', 1],
  ] as const)
    datos.personalizaciones.push({
      Formulario: 'frmGestionLineaProduccion',
      Componentes: [componente],
      idsEntidad: [id],
      operacion: {
        TipoComponente: TipoComponentePersonalizacion.Boton,
        Nombre,
        Icono,
        Orden,
        AccionEjecucion: { Codigo },
      },
    })
}

function sembrarSalidas(datos: Datos) {
  // One entry for each output, by position: the first three point at order lines planned above,
  // and the empty one leaves the fourth output without point or order.
  const usos = [
    { idPunto: 431, enProduccion: true, idLineaPedido: 43011, envasado: laneLate },
    { idPunto: 431, idLineaPedido: 43021 },
    { idPunto: 432, enProduccion: true, idLineaPedido: 43022, envasado: limon },
    {},
  ]
  for (const [n, uso] of usos.entries()) {
    const Nombre = `Salida ${n + 1}`
    // Outputs are numbered by position, from 43001 and S1 to 43004 and S4, and the entry's own
    // fields are added last.
    datos.salidas.push({
      Id: 43001 + n,
      Codigo: `S${n + 1}`,
      Nombre,
      DescripcionCorta: Nombre,
      idLinea: 43,
      ...uso,
    })
  }
  datos.envasesContados.push({ idPunto: 431, envases: 31 }, { idPunto: 432, envases: 85 })

  const { laneLateCampo, limonCampo } = PRODUCTOS
  // 4301 to 4303 are batches here, held apart from the orders that carry the same numbers.
  datos.partidas.push(partida(4301, laneLateCampo), partida(4302, limonCampo), partida(4303, laneLateCampo))
  volcar(datos, [431, 4301, '43501', 4200, 150, 95])
  volcar(datos, [431, 4302, '43502', 2100, 90])
  volcar(datos, [431, 4302, '43503', 1900, 70])
  volcar(datos, [431, 4303, '43504', 3900, 25])
}

export function sembrar(datos: Datos) {
  datos.lineas.push(
    linea(43, 'Confección de tarde', 'Tarde', {
      PuntosDePaletizado: [
        punto(431, 'Paletizador norte'),
        punto(432, 'Paletizador sur'),
        punto(433, 'Paletizador de apoyo'),
      ],
    }),
    linea(143, 'Embolsadora integrada', 'Bolsas', {
      DispositivoBaseDatos: { Id: 43001 },
      PuntosDePaletizado: [
        punto(437, 'Mesa de repaso'),
        punto(438, 'Robot de bolsas', { UsoEnIntegracion: true }),
      ],
    }),
  )
  // The argument runs first, so orders and plans exist before the buttons are added.
  sembrarOperaciones(datos, sembrarPedidos(datos).Id)
  sembrarSalidas(datos)

  // The pallets are given without a sign, and the type says whether they are added or taken away:
  // 2 more for 43042, 1 fewer for 43041.
  for (const [idLineaPedido, tipo, pales, Mensaje] of [
    [43042, Tipo.AUMENTO, 2, 'El cliente pide 2 palés más de limón.'],
    [43041, Tipo.DISMINUCION, 1, 'El cliente anula 1 palé de naranja.'],
    [43021, Tipo.CAMBIOENVASE, 0, 'La caja de cartón pasa a llevar la marca del cliente.'],
    [43031, 7, 0, 'La hora de carga se adelanta a las 18:00.'],
  ] as const)
    datos.incidenciasPlanificacion.push({ idLinea: 43, idLineaPedido, Tipo: tipo, pales, Mensaje })
}

/** The first line has 200 orders planned, and as many waiting. */
export function sembrarCampana(datos: Datos) {
  // Ids 10201 to 10400 are taken, at most 200 lines, each with its full number of pallets. Order
  // lines must be in the data beforehand, or nothing is assigned.
  for (const { Id, pales } of datos.lineasPedido.filter(({ Id }) => Id > 10_200 && Id <= 10_400))
    asignar(datos, Id, 1, pales)
}
