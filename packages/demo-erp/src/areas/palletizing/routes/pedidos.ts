/*
 * Plans how many pallets of an order line are to be made at each palletizing point, and in which
 * order. One group of routes lists, reorders and ends the plans; the other creates them and
 * adjusts their pallet counts. Both work on the rows of `datos.planificaciones`, where `Orden`
 * holds the place at the point. Pallets can also be assigned to a production line without a point,
 * and `asignar` moves that count up or down.
 */
import {
  comprobarPuntoDeLinea,
  idsDe,
  lineaDe,
  lineaDelPunto,
  lineaPedidoDe,
  porId,
  puntoDe,
  quitar,
  siguienteId,
} from '../../../packing/buscar'
import {
  asignar,
  palesSinAsignar,
  palesSinPlanificar,
  planificacionDe,
  planificacionEn,
  planificacionesDe,
  planificar,
  registroDePlanificacion,
} from '../../../packing/planificacion'
import { comoPedidoPlanificado, pesosDe } from '../../../packing/respuestasPedido'
import { aceptada, below, get, rechazada, rechazar } from '../../../route'

const delPunto = below('/api/Trazabilidad/Paletizado', [
  get('/PedidosPlanificadosPuntoDePaletizado', ({ datos, numero }) => {
    const planificaciones = planificacionesDe(datos, puntoDe(datos, numero('idPuntoDePaletizado')).Id)
    if (!planificaciones.length)
      return rechazada('No hay pedidos planificados en el punto de paletizado.', 214)
    return aceptada(planificaciones.map(fila => comoPedidoPlanificado(datos, fila)))
  }),

  get('/PedidosPlanificadosLineaDeProduccion', ({ datos, numero }) => {
    // A line without points gives an accepted empty list, whereas the route for a single point
    // rejects when nothing is planned. `pesosDe` is spread last so that its weights replace those
    // of the planned order.
    const puntos = lineaDe(datos, numero('idLineaProduccion')).PuntosDePaletizado ?? []
    return aceptada(
      puntos
        .flatMap(({ Id }) => planificacionesDe(datos, Id))
        .map(fila => ({
          ...comoPedidoPlanificado(datos, fila),
          // In this list the weights are one pallet's: the app multiplies them by `Cantidad`.
          ...pesosDe(datos, lineaPedidoDe(datos, fila.idLineaPedido), 1),
        })),
    )
  }),

  get('/CambiarOrdenPedidosPlanificados', ({ datos, query }) => {
    // The order of a reopened pallet is listed with id 0 when it is not planned at the point.
    const nombradas = idsDe(query.idsPedidosPlanificados)
      .filter(Boolean)
      .map(id => porId(datos.planificaciones, id) ?? rechazar('Uno de los pedidos ya no está planificado.'))
    // When only zeros were sent no row is left, and 0 is used as the point.
    const idPunto = nombradas[0]?.idPunto ?? 0
    if (nombradas.some(fila => fila.idPunto !== idPunto))
      return rechazada('Los pedidos no son del mismo punto de paletizado.')

    // A Set keeps first insertion order and drops repeats, so the named rows lead and the others
    // of the point follow as they stood. With A, B and C planned and C, A named, the places become
    // C 1, A 2 and B 3.
    const todas = new Set([...nombradas, ...planificacionesDe(datos, idPunto)])
    for (const [lugar, fila] of [...todas].entries()) fila.Orden = lugar + 1
    return aceptada()
  }),

  get('/FinalizarFabricacionLineaPedido', ({ datos, numero }) => {
    const id = numero('idPartesProduccionPrevistoSalidaPuntoPaletizado')
    const planificacion = planificacionDe(
      datos,
      id,
      numero('idPuntoPaletizado'),
      numero('idLineaPedidoVenta'),
    )
    // Checked before the removal, so a plan with a pallet under way keeps its row.
    if (registroDePlanificacion(datos, planificacion))
      return rechazada('El pedido tiene un palé en curso.', 214)
    quitar(datos.planificaciones, planificacion)
    return aceptada()
  }),
])

const gestion = below('/api/Produccion/GestionPedidos', [
  get('/DatosAuxiliaresXLineaPedidoVenta', ({ datos, numero }) =>
    aceptada(lineaPedidoDe(datos, numero('idLineaPedidoVenta')).datosAuxiliares),
  ),

  get('/PlanificarPedidoEnPuntoPaletizado', ({ datos, numero }) => {
    const [idPunto, pales] = [numero('idPuntoPaletizado'), numero('cantidad')]
    comprobarPuntoDeLinea(datos, idPunto, numero('idLineaProduccion'))
    const linea = lineaPedidoDe(datos, numero('idLineaPedido'))
    // The negated test also rejects NaN. Zero passes and ends early below with 0 as the answer,
    // leaving the point without a new plan.
    if (!(pales >= 0)) return rechazada('La cantidad de palés no puede ser negativa.')
    // The line gets a production order id only if it has none yet and still has pallets to plan.
    // This is asked before the calls below change the counts.
    if (palesSinPlanificar(datos, linea) > 0) linea.idOrdenProduccion ||= siguienteId(datos)
    // The pallets were already assigned to the production line, so they are taken off there before
    // they are planned at the point.
    if (numero('idParteProduccionPrevistoSalida'))
      asignar(datos, linea.Id, numero('idLineaProduccion'), -pales)
    if (!pales) return aceptada(0)
    // Both values must be read before `planificar` runs, or the new row would count as already
    // there. A new plan goes in front of the first one listed: if that has place 1, the new one
    // gets 0. A plan that existed keeps its place.
    const [antes] = planificacionesDe(datos, idPunto)
    const esNueva = !planificacionEn(datos, idPunto, linea.Id)
    const planificacion = planificar(datos, idPunto, linea.Id, pales)
    // Its place is for the app to say.
    if (antes && esNueva) planificacion.Orden = antes.Orden - 1
    return aceptada(planificacion.Id)
  }),

  get('/ActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido', ({ datos, numero }) => {
    const linea = lineaPedidoDe(datos, numero('idLineaPedidoVenta'))
    const id = numero('idParteProduccionPrevistoSalidaPuntoPaletizado')
    const [idPunto, diferencia] = [numero('idPuntoPaletizado'), palesSinAsignar(datos, linea)]
    // Without a plan id the unassigned pallets go to the production line that owns the point, and
    // no plan is touched.
    if (!id) {
      asignar(datos, linea.Id, lineaDelPunto(datos, idPunto).Id, diferencia)
      return { Valor: true, Mensaje: 'Palés pendientes actualizados.' }
    }
    const planificacion = planificacionDe(datos, id, idPunto, linea.Id)
    // The difference can lower the plan as well as raise it: 5 planned and a difference of -2 give
    // 3. With -5 the result is 0, which is rejected before anything is stored.
    const pales = planificacion.CantidadPalet + diferencia
    if (pales <= 0) return rechazada('El pedido no tiene palés pendientes para este punto.')
    planificacion.CantidadPalet = pales
    return { Valor: true, Mensaje: `Planificación actualizada. Palés por hacer: ${pales}.` }
  }),
])

export const rutasPedidos = [...delPunto, ...gestion]
