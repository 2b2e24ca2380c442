/*
 * Serves the planner's reading and moving of pallets between three states: waiting without a line,
 * assigned to a production line, and planned at a palletizing point. Plans are kept in
 * datos.planificaciones and assignments in datos.asignaciones, and the routes here shift
 * quantities within or between them. The routes that change data run their checks before they
 * write, so a refused request leaves both lists as they were. The answers are shaped by the
 * helpers in respuestas.
 */
import type {
  CantidadLineaProduccion,
  ParteProduccionPrevistoSalida as Parte,
  Planification,
} from '@tillora/common/production/planificador'
import type { InfoDistribucionPlanificacion } from '@tillora/common/traceability/planificacion'
import type { Datos } from '../../data'
import {
  comprobarPuntoDeLinea,
  idsDe,
  lineaDe,
  lineaDelPunto,
  lineaPedidoDe,
  porId,
  quitar,
} from '../../packing/buscar'
import { trabajadoresEnLinea } from '../../packing/personal'
import {
  asignar,
  planificacionDe,
  planificar,
  registroDePlanificacion,
  partesDelId,
  planificacionesDeLinea,
} from '../../packing/planificacion'
import type { Planificacion } from '../../packing/tipos'
import { filtrar, type Procedimientos } from '../../procedure'
import { aceptada, below, get, post, rechazar } from '../../route'
import { OPERARIOS_OPTIMOS } from './prevision'
import { comoPlanificado, pendientesDe } from './respuestas'

/** From "DD/MM/YYYY HH:mm" to a text that compares with the ERP's dates. */
const enIso = (fecha = '') => fecha.replace(/(\d+)\/(\d+)\/(\d+) /, '$3-$2-$1T')

/**
 * Guards the routes that shrink or remove a plan: once a pallet is in progress for it, its
 * quantity has to stay put.
 */
function comprobarSinPale(datos: Datos, planificacion: Planificacion) {
  if (registroDePlanificacion(datos, planificacion)) rechazar('El pedido tiene un palé en curso.', 214)
}

function comprobarCantidad(cantidad: number, maximo: number) {
  // Written as a negated range so that NaN is refused too, since any comparison with it is false.
  // With a maximum of 0, no quantity passes.
  if (!(cantidad > 0 && cantidad <= maximo)) rechazar(`La cantidad de palés debe estar entre 1 y ${maximo}.`)
}

/**
 * The test against undefined lets an idLinea of 0 still act as a filter.
 */
const asignados = (datos: Datos, idLineaPedido: number, idLinea?: number) =>
  datos.asignaciones.filter(
    fila => fila.idLineaPedido === idLineaPedido && (idLinea === undefined || fila.idLinea === idLinea),
  )

/** Where an order line is made, and how much of it: no ids, and no point. */
const comoReparto = ({
  ParteProduccionPrevistoSalida,
  CantidadPalet,
  CantidadPalesTotalesDeLaLineaPedido,
}: Planification) => ({
  ParteProduccionPrevistoSalida: { LugarProduccion: ParteProduccionPrevistoSalida?.LugarProduccion },
  CantidadPalet,
  CantidadPalesTotalesDeLaLineaPedido,
})

const delPlanificador = below('/api/Produccion/Planificador', [
  get('/PlanificacionesXLineasProduccion', ({ datos, query }) =>
    idsDe(query.idsLineasProduccion)
      .flatMap(id => planificacionesDeLinea(datos, id))
      .map(fila => comoPlanificado(datos, fila)),
  ),

  get('/PlanificacionesXLineaPedidoVenta', ({ datos, numero }) =>
    datos.planificaciones
      .filter(fila => fila.idLineaPedido === numero('idLineaPedidoVenta'))
      .map(fila => comoReparto(comoPlanificado(datos, fila))),
  ),

  get('/PlanificacionesPendientes', ({ datos, query, numero }) => {
    // Adding ":59" takes in departures during the last minute. Without an end date the limit is
    // just ":59", and as a colon sorts after the digits, it then lets through any date that starts
    // with one. An empty start date sets no lower limit.
    const [desde, hasta, almacen] = [
      enIso(query.fechaInicio),
      `${enIso(query.fechaFin)}:59`,
      numero('idAlmacen'),
    ]
    // The dates are compared as text, which works because year, month, day and time follow in that
    // order.
    return datos.lineasPedido
      .filter(({ PedidoVenta: { FechaSalida = '', idAlmacen, EstadoPedido } }) => {
        const esFirme = EstadoPedido === 1
        return esFirme && FechaSalida >= desde && FechaSalida <= hasta && (!almacen || idAlmacen === almacen)
      })
      .flatMap(linea => pendientesDe(datos, linea))
  }),

  post('/DistribuirPedidoPlanificado', ({ datos, numero }) => {
    // The id is that of the plan, the same one comoPlanificado sends out as
    // IdPartesProduccionPrevistoSalidaPuntoPaletizado.
    const origen =
      porId(datos.planificaciones, numero('idPartesProduccionPrevistoSalidaPuntoPaletizado')) ??
      rechazar('El pedido ya no está planificado en el punto de paletizado.')
    const [idPunto, pales] = [numero('idPuntoPaletizado'), numero('cantidad')]
    comprobarPuntoDeLinea(datos, idPunto, numero('idLineaProduccion'))
    comprobarSinPale(datos, origen)
    comprobarCantidad(pales, origen.CantidadPalet)
    // Moving 2 of 5 pallets leaves 3 here and plans 2 at the target point. Moving all 5 leaves 0,
    // and the emptied plan is taken out of the list.
    origen.CantidadPalet -= pales
    if (!origen.CantidadPalet) quitar(datos.planificaciones, origen)
    planificar(datos, idPunto, origen.idLineaPedido, pales)
    return aceptada()
  }),

  post('/LiberarPalesPendientes', ({ datos, numero }) => {
    const linea = lineaPedidoDe(datos, numero('idLineaPedidoVenta'))
    const [deLineas, idParte] = [asignados(datos, linea.Id), numero('idParteProduccionPrevistoSalida')]
    // The id of the pending part changes with the number of pallets planned, so a request based on
    // an outdated list no longer matches and is refused. With nothing pending there is no first
    // entry, which is refused as well.
    if (!deLineas.length || pendientesDe(datos, linea)[0]?.ParteProduccionPrevistoSalida?.Id !== idParte)
      rechazar('El parte de producción ya no tiene palés pendientes.')
    // The amounts passed to asignar are changes, and -Infinity exceeds whatever a line could hold.
    // The loop runs over a filtered copy, so changes to datos.asignaciones do not disturb it.
    for (const { idLinea } of deLineas) asignar(datos, linea.Id, idLinea, -Infinity)
    return aceptada()
  }),
])

const gestion = below('/api/Produccion/GestionPedidos', [
  get('/EliminarPedidoPlanificadoEnPuntoPaletizado', ({ datos, numero }) => {
    const linea = lineaPedidoDe(datos, numero('idLineaPedidoVenta'))
    const idPunto = numero('idPuntoPaletizado')
    const planificacion = planificacionDe(datos, numero('idParteProduccionPrevSalidaPPal'), idPunto, linea.Id)
    comprobarSinPale(datos, planificacion)
    quitar(datos.planificaciones, planificacion)
    // With a production order, the pallets go back to the line that the point belongs to. Without
    // one there is no line to return them to, so removing the plan is enough.
    if (linea.idOrdenProduccion)
      asignar(datos, linea.Id, lineaDelPunto(datos, idPunto).Id, planificacion.CantidadPalet)
    return aceptada()
  }),

  post<InfoDistribucionPlanificacion[]>('/DistribuirPlanificacionXLineasProduccion', ({ datos, body }) => {
    // The first pass checks and resolves the entries, the second one writes. Joining the two would
    // leave earlier moves in place when a later entry is refused.
    const repartos = body.map(
      ({ LineaPedidoVenta, ParteProduccionPrevistoSalida, LineaProduccionDestino, Cantidad }) => {
        const { Id = 0, LugarProduccion } = (ParteProduccionPrevistoSalida ?? {}) as Partial<Parte>
        // The source line comes from the part's place of production or, when that is not sent,
        // from the line encoded in the part's id.
        const de = LugarProduccion?.Id ?? partesDelId(Id).idLinea
        // A source line that has no assignment gives a maximum of 0, which refuses the move.
        comprobarCantidad(Cantidad, asignados(datos, LineaPedidoVenta.Id, de)[0]?.pales ?? 0)
        const a = lineaDe(datos, LineaProduccionDestino.Id).Id
        return { idLineaPedido: LineaPedidoVenta.Id, de, a, Cantidad }
      },
    )
    for (const { idLineaPedido, de, a, Cantidad } of repartos) {
      // The same amount is taken from one line and given to the other, so the order line's
      // assigned total is meant to stay equal.
      asignar(datos, idLineaPedido, de, -Cantidad)
      asignar(datos, idLineaPedido, a, Cantidad)
    }
    return aceptada()
  }),
])

export const rutasPlanificacion = [...delPlanificador, ...gestion]

export const procedimientosPlanificacion: Procedimientos = {
  APPTILLORA_CantidadPlanificacionesLineasProduccion: ({ datos, parametro }) =>
    idsDe(parametro('idsLineasProduccion')).map((Id): CantidadLineaProduccion => {
      // This counts plans, not pallets. A line without any asks for 0 workers.
      const CantidadPlanificados = planificacionesDeLinea(datos, Id).length
      return {
        LineaProduccion: { Id },
        CantidadPlanificados,
        CantidadTrabajadores: trabajadoresEnLinea(datos, Id).length,
        CantidadTrabajadoresOptimos: CantidadPlanificados ? OPERARIOS_OPTIMOS : 0,
      }
    }),

  // The reference travels as Nombre for filtrar and gets its own name back afterwards. Orders
  // without a reference are left out.
  APPTILLORA_ReferenciasPedidosVenta: ({ datos, parametro }) =>
    filtrar(
      datos.pedidos.flatMap(({ Id, Referencia }) => (Referencia ? { Id, Nombre: Referencia } : [])),
      parametro('filtro'),
    ).map(({ Id, Nombre }) => ({ Id, Referencia: Nombre })),
}
