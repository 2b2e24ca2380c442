/*
 * Shows which order lines are pending or planned on each production line, moves pallets between
 * lines and creates production orders. Pending pallets are held by production line in asignaciones
 * and planned ones by palletizing point in planificaciones, so totals have to combine the two.
 * Changes to pending pallets go through asignar, which takes a signed number.
 */
import type { LineaPedidoParaProduccion, PalesDeParte } from '@tillora/common/traceability/planificacion'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { idsDe, lineaDe, lineaDelPunto, lineaPedidoDe, siguienteId, sumar } from '../../packing/buscar'
import {
  asignar,
  idParteDe,
  palesSinPlanificar,
  partesDelId,
  planificacionesDeLinea,
} from '../../packing/planificacion'
import { comoPedidoPendiente, comoPedidoPlanificado } from '../../packing/respuestasPedido'
import type { LineaPedido } from '../../packing/tipos'
import type { Procedimientos } from '../../procedure'
import { aceptada, below, get, rechazar } from '../../route'

/**
 * The filter makes a new array, so sorting it does not reorder datos.asignaciones.
 */
const pendientesDe = (datos: Datos, idLinea: number) =>
  datos.asignaciones
    .filter(fila => fila.idLinea === idLinea)
    .sort((a, b) => a.idLineaPedido - b.idLineaPedido)

export const rutasPedidos = below('/api/Produccion/GestionPedidos', [
  get('/PedidosPendientesPlanificacionXLineaProduccion', ({ datos, numero }) =>
    aceptada(
      pendientesDe(datos, lineaDe(datos, numero('idLineaProduccion')).Id).map(
        ({ idLineaPedido, idLinea, pales }) =>
          comoPedidoPendiente(datos, lineaPedidoDe(datos, idLineaPedido), idLinea, pales),
      ),
    ),
  ),

  get('/PlanificacionesEnPuntoPaletizadoXLinea', ({ datos, numero }) =>
    planificacionesDeLinea(datos, numero('idLineaProduccion')).map(fila => ({
      ...comoPedidoPlanificado(datos, fila),
      // The line's number within its order, as the outputs beside it have it.
      Orden: lineaPedidoDe(datos, fila.idLineaPedido).Orden,
    })),
  ),

  get('/AsignarPalesDeLineaPedidoEnOtraLineaDeProduccion', ({ datos, numero }) => {
    const idParte = numero('idParteProduccionPrevistoSalida')
    // Only the production line is taken from the part's id. The order line is found by building
    // the id of each pending row again and comparing.
    const { idLinea } = partesDelId(idParte)
    const [destino, pales] = [
      lineaDe(datos, numero('idNuevaLineaProduccion')),
      numero('cantidadPalesCambiar'),
    ]
    const origen = pendientesDe(datos, idLinea).find(
      fila => idParteDe(lineaPedidoDe(datos, fila.idLineaPedido), idLinea) === idParte,
    )
    // With 5 pallets pending, 1 to 5 are accepted, and 0 or 6 rejected. Written as a negated
    // range, the test also rejects NaN.
    if (!origen || !(pales > 0 && pales <= origen.pales)) rechazar('El parte no tiene esos palés pendientes.')
    // What one line loses the other gains, so the order line keeps the same number of pending
    // pallets: moving 2 sends -2 here and +2 there.
    asignar(datos, origen.idLineaPedido, idLinea, -pales)
    asignar(datos, origen.idLineaPedido, destino.Id, pales)
    return aceptada()
  }),

  // Nothing stops a second order for the same line, so that a double shows.
  get('/GetOrderAndProductionPartByOrderLine', ({ datos, query, numero }) => {
    const { Id } = lineaDe(datos, numero('idLineaProduccion'))
    // All the ids are resolved before the loop, and each order line then gets a new production
    // order number that replaces the one it had.
    for (const linea of idsDe(query.idsLineaPedidoVenta).map(id => lineaPedidoDe(datos, id))) {
      linea.idOrdenProduccion = siguienteId(datos)
      // Only pallets without a plan are assigned. If more are planned than ordered, the negative
      // remainder becomes 0 and takes nothing away.
      asignar(datos, linea.Id, Id, Math.max(0, palesSinPlanificar(datos, linea)))
    }
    return aceptada()
  }),
])

/** One row for each line that has pallets of it, pending or planned. */
function filasDe(datos: Datos, linea: LineaPedido): LineaPedidoParaProduccion[] {
  const { Id, Orden, PedidoVenta, envasado, pales, idOrdenProduccion } = linea
  const ParteProduccion = idOrdenProduccion ? { Serie: 'PP', Numero: idOrdenProduccion } : null
  // Without a production order no row counts, so such an order line shows no outputs.
  const esSuya = (fila: { idLineaPedido: number }) => !!ParteProduccion && fila.idLineaPedido === Id
  // Planned rows know their point but not their line, so they are first brought to the same shape
  // as the pending ones.
  const repartos = [
    ...datos.asignaciones.filter(esSuya),
    ...datos.planificaciones
      .filter(esSuya)
      .map(fila => ({ idLinea: lineaDelPunto(datos, fila.idPunto).Id, pales: fila.CantidadPalet })),
  ]
  // Each production line appears once: 3 pallets pending and 2 planned on the same line make one
  // output of 5.
  const salidas = [...new Set(repartos.map(({ idLinea }) => idLinea))].map(idLinea => ({
    LugarProduccion: null,
    LineaProduccion: { Nombre: lineaDe(datos, idLinea).Nombre ?? '' },
    ParteProduccionPrevisto: { ParteProduccion },
    Cantidad: sumar(repartos, fila => (fila.idLinea === idLinea ? fila.pales : 0)),
  }))
  // The single null keeps an order line without outputs in the result, as one row.
  return (salidas.length ? salidas : [null]).map(ParteProduccionPrevistoSalida => ({
    IdLineaPedidoVenta: Id,
    LineaPedidoVenta: {
      Id,
      Orden,
      PedidoVenta,
      CantidadPales: pales,
      CantidadEnvases: pales * envasado.EnvasesPorPale,
    },
    Producto: envasado.Articulo,
    Envase: envasado.Envase,
    Pale: envasado.Pale,
    Marca: envasado.Marca,
    DireccionDeEnvio: PedidoVenta.DireccionEnvio?.Direccion,
    ParteProduccion,
    ParteProduccionPrevistoSalida,
  }))
}

export const procedimientosPedidos: Procedimientos = {
  /** One row for each output part of the line, with all its pallets, wherever they are planned. */
  APPTRAZABILIDAD_PalesTotalesYFabricadosPedidosPlanificadosYPendientes({ datos, parametro }) {
    const idLinea = Number(parametro('idLineaProduccion'))
    // Planned rows get a pales field so that they can be added up with the pending ones.
    const suyos = [
      ...planificacionesDeLinea(datos, idLinea).map(fila => ({ ...fila, pales: fila.CantidadPalet })),
      ...pendientesDe(datos, idLinea),
    ]
    // With 4 pallets planned and 6 pending here, CantidadPalet is 10, while the total beside it is
    // the whole order line's, including what other lines have.
    return [...new Set(suyos.map(({ idLineaPedido }) => idLineaPedido))].map((id): PalesDeParte => {
      const linea = lineaPedidoDe(datos, id)
      return {
        Id: idParteDe(linea, idLinea),
        CantidadPalet: sumar(suyos, fila => (fila.idLineaPedido === id ? fila.pales : 0)),
        CantidadPalesTotalesDeLaLineaPedido: linea.pales,
      }
    })
  },

  APPTILLORA_LineasPedidoVentaParaParteYOrdenProduccion({ datos, parametro }) {
    const diaDe = (nombre: string) => dayjs(parametro(nombre)).format('YYYY-MM-DD')
    // Dates are compared as text. No hour reaches 24, so ending in T24 takes in the whole last day
    // up to T23:59 and leaves out the next. A missing departure date becomes an empty text, which
    // sorts before any day and is left out.
    const [desde, hasta] = [diaDe('fechaSalidaDesde'), `${diaDe('fechaSalidaHasta')}T24`]
    return datos.lineasPedido
      .filter(
        ({ PedidoVenta: { FechaSalida = '', EstadoPedido } }) =>
          EstadoPedido === 1 && FechaSalida >= desde && FechaSalida < hasta,
      )
      .flatMap(linea => filasDe(datos, linea))
  },
}
