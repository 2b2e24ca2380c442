/*
 * Answers requests about the orders of a production line: those still open, those completed on a
 * given day, and the reopening of a completed one. pedidosDe gathers the order lines and pairs
 * each with its costs on that line; both lists filter those pairs and turn them into rows with
 * comoPedido. State is not stored but follows from the cost record: its absence means waiting, its
 * last stretch tells running from paused, and its FechaFinal tells whether it is finished.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type {
  PedidoCompletadoLineaProduccion,
  PedidoDeLinea,
  PedidoPlanificadoLineaProduccion,
} from '@tillora/common/traceability/planificacion'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { lineaPedidoDe, porId } from '../../packing/buscar'
import { idParteDe, planificacionesDeLinea } from '../../packing/planificacion'
import { palesDeLinea } from '../../packing/reservas'
import { pesosDe } from '../../packing/respuestasPedido'
import type { Coste, LineaPedido } from '../../packing/tipos'
import { aceptada, below, del, get, rechazar } from '../../route'

/**
 * The id is worked out from both the order line and the production line, so costs are looked up
 * per line and not per order.
 */
const costeDe = (datos: Datos, linea: LineaPedido, idLinea: number) =>
  porId(datos.costes, idParteDe(linea, idLinea))

const haTerminado = (coste?: Coste) => !!coste && coste.FechaFinal !== FECHA_VACIA

function estadoDe(coste?: Coste) {
  if (!coste) return 'PENDIENTE'
  // An empty end on the last stretch means that work goes on. A record without stretches counts as
  // paused, since at(-1) then gives undefined.
  return coste.tramos.at(-1)?.FechaFinReal === FECHA_VACIA ? 'INICIADO' : 'PAUSADO'
}

/** The order lines with a production order whose costs have begun on the line, then those that wait for it. */
function pedidosDe(datos: Datos, idLinea: number) {
  const empezados = datos.lineasPedido.filter(linea => costeDe(datos, linea, idLinea))
  const previstos = [
    ...planificacionesDeLinea(datos, idLinea),
    ...datos.asignaciones.filter(fila => fila.idLinea === idLinea),
  ].map(({ idLineaPedido }) => lineaPedidoDe(datos, idLineaPedido))
  // The Set keeps the first place of a line that is both begun and planned, or planned at several
  // exits. It compares objects, so it relies on lineaPedidoDe giving back the very objects held in
  // datos.lineasPedido.
  return [...new Set([...empezados, ...previstos])]
    .filter(({ idOrdenProduccion }) => idOrdenProduccion)
    .map(linea => ({ linea, coste: costeDe(datos, linea, idLinea) }))
}

export const pedidosEnCurso = (datos: Datos, idLinea: number) =>
  pedidosDe(datos, idLinea).filter(({ coste }) => estadoDe(coste) === 'INICIADO')

function comoPedido(datos: Datos, linea: LineaPedido, idLinea: number): PedidoDeLinea {
  const { PedidoVenta: pedido, envasado, pales, observaciones } = linea
  return {
    IdLineaPedidoVenta: linea.Id,
    Id_PedidoVenta: pedido.Id,
    Id_ParteProduccion: idParteDe(linea, idLinea),
    IdParteProduccionReal: idParteDe(linea, idLinea),
    SerieParteProduccion: `PP${idLinea}`,
    NumeroParteProduccion: linea.idOrdenProduccion,
    Pedido: `${pedido.Serie}-${pedido.Numero}-${linea.Orden}`,
    NombreCompleto: pedido.Cliente.Nombre,
    Producto: envasado.Articulo.Nombre,
    Envase: envasado.Envase.Nombre,
    CodigoLote: linea.lote,
    Referencia: pedido.Referencia,
    DireccionEnvio: pedido.DireccionEnvio?.Direccion ?? null,
    ObservacionesCabecera: observaciones.pedido,
    ObservacionesLinea: observaciones.linea,
    PesoNeto: pesosDe(datos, linea, pales).PesoNeto,
    CantidadPalet: pales,
    CantidadEnvase: pales * envasado.EnvasesPorPale,
    CantidadReservada: palesDeLinea(datos, linea.Id).length,
  }
}

/**
 * 2 of 5 pallets give 40. More pallets than ordered stay at 100, and CantidadPalet must be above
 * 0.
 */
const porcentajeDe = ({ CantidadReservada, CantidadPalet }: PedidoDeLinea) =>
  Math.min(Math.round((CantidadReservada * 100) / CantidadPalet), 100)

export const rutasPedidos = below('/api/Produccion/GestionPedidos', [
  get('/PedidosPlanificadosLineaProduccion', ({ datos, numero }) => {
    const idLinea = numero('idLineaProduccion')
    const abiertos = pedidosDe(datos, idLinea).filter(({ coste }) => !haTerminado(coste))
    // n counts the open orders from 0, begun ones included. At 10:20 a waiting order in third
    // place gets priority 3 and 10:00 plus 3 hours, so 13:00.
    return aceptada(
      abiertos.map(({ linea, coste }, n): PedidoPlanificadoLineaProduccion => {
        const pedido = comoPedido(datos, linea, idLinea)
        return {
          ...pedido,
          Estado: estadoDe(coste),
          Prioridad: n + 1,
          // One that waits is expected an hour after the one before it.
          HoraInicio: dayjs(
            coste?.FechaInicio ??
              dayjs()
                .startOf('hour')
                .add(n + 1, 'hour'),
          ).format('HH:mm'),
          CantidadEnvaseRealizadoReal: pedido.CantidadReservada * linea.envasado.EnvasesPorPale,
          PorcentajeRealCompletado: porcentajeDe(pedido),
        }
      }),
    )
  }),

  get('/PedidosCompletadosLineaProduccionXJornada', ({ datos, numero, query }) => {
    const idLinea = numero('idLineaProduccion')
    return aceptada(
      pedidosDe(datos, idLinea).flatMap(({ linea, coste }): PedidoCompletadoLineaProduccion[] => {
        // The day is compared as text without leading zeros, so the fifth of March must arrive as
        // 5/3 and not as 05/03, followed by the four-digit year.
        if (!coste || dayjs(coste.FechaFinal).format('D/M/YYYY') !== query.jornada) return []
        const pedido = comoPedido(datos, linea, idLinea)
        return [{ ...pedido, FechaInicio: coste.FechaInicio, Porcentaje: porcentajeDe(pedido) }]
      }),
    )
  }),

  // The order's last stretch stays closed, so it comes back paused.
  del('/EliminarFechaFinCostesPedido', ({ datos, numero }) => {
    const coste = porId(datos.costes, numero('IdParteProduccionReal'))
    // rechazar does not return, so below this line coste exists and is finished.
    if (!coste || !haTerminado(coste)) rechazar('Los costes del pedido no están finalizados.')
    coste.FechaFinal = FECHA_VACIA
    return { ...aceptada(), Mensaje: 'El pedido se ha reabierto.' }
  }),
])
