/*
 * Answers the picking requests: which pallets are reserved for an order line, reserving and
 * freeing them, and recording or undoing movements of boxes between pallets. A pallet can be tied
 * to a line in two ways, by its own `idLineaPedido` or by rows in `datos.reservas`, and listing
 * and freeing look at both. Handlers that make several changes either check all their input first
 * or run the work on a copy, because a rejection does not take back what was already written.
 */
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type {
  EstadoUnidadLogisticaPicking,
  InfoPicking,
  PaleTraspasadoReprocesado,
  ReservaEliminar,
  ReservaLineaPedidoVentaPicking,
} from '@tillora/common/traceability/picking'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { comprobarEnAlmacen } from '../../packing/almacen'
import { lineaPedidoDe, paleDe, porId, quitar, sumar } from '../../packing/buscar'
import { envasesDe, existenciasDe } from '../../packing/existencias'
import { liberar, palesDeLinea, reservar, reservasDelPale } from '../../packing/reservas'
import { comoUnidad } from '../../packing/respuestasPale'
import { comoLineaPedidoVenta } from '../../packing/respuestasPedido'
import type { Pale } from '../../packing/tipos'
import type { Procedimientos } from '../../procedure'
import { aceptada, below, get, post, rechazada, rechazar, veredictoDe, type Peticion } from '../../route'
import { deshacerTraspaso, envasesMovidos, registrarMovimientos } from './movimientos'

/**
 * Stock and order details are left out to keep the answer small in content; `InfoProducto` is the
 * first product on the pallet, or null when it holds none.
 */
const unidadDe = (datos: Datos, pale: Pale) => ({
  ...comoUnidad(datos, pale, { existencias: false, pedido: false }),
  InfoProducto: existenciasDe(pale, 'Producto')[0]?.Articulo ?? null,
})

/**
 * Both 0 and a missing id mean that the goods did not come from another pallet.
 */
function origenDe(datos: Datos, idPaleOrigen = 0) {
  return idPaleOrigen ? unidadDe(datos, paleDe(datos, idPaleOrigen)) : null
}

/** There is no rollback, so the work is tried on a copy first. */
function enteroONada<Result>(datos: Datos, work: (datos: Datos) => Result) {
  // A rejection in this trial run leaves the real data as it was. That holds only if `work` uses
  // the `datos` it is given, which is why the callers' parameter shadows the outer one.
  work(structuredClone(datos))
  return work(datos)
}

/** A pallet that was made for the line is listed too, without a reservation of its own. */
function filasDe(datos: Datos, idLinea: number, pale: Pale): ReservaLineaPedidoVentaPicking[] {
  const reservas = reservasDelPale(datos, pale.Id).filter(({ idLineaPedido }) => idLineaPedido === idLinea)
  // Only the boxes not covered by this line's reservations count as made for it. A pallet of 100
  // boxes with 30 reserved gives a row with id 0 and 70 boxes, then the reservation's row with 30.
  // When reservations cover everything, the row with id 0 is left out.
  const hechos =
    pale.idLineaPedido === idLinea ? envasesDe(pale) - sumar(reservas, ({ envases }) => envases) : 0
  return [...(hechos > 0 ? [{ Id: 0, envases: hechos, idPaleOrigen: 0 }] : []), ...reservas].map(reserva => ({
    Reserva: { Id: reserva.Id },
    UnidadContenedora: unidadDe(datos, pale),
    EnvasesExistenciasUL: envasesDe(pale),
    EnvasesReservados: reserva.envases,
    UnidadContenedoraOrigenTraspaso: origenDe(datos, reserva.idPaleOrigen),
  }))
}

/**
 * Clears both ties, the reservations and the pallet's own line. The warehouse check comes first,
 * so a rejected pallet keeps them.
 */
function liberarDelTodo(datos: Datos, pale: Pale) {
  comprobarEnAlmacen(datos, pale)
  liberar(datos, pale)
  pale.idLineaPedido = 0
}

function eliminarReserva(datos: Datos, { Reserva, UnidadContenedora }: ReservaEliminar, deshace: boolean) {
  if (!Reserva) rechazar('No se ha indicado la reserva.')
  // Id 0 is what `filasDe` gives to boxes without a reservation. There is no row to remove, so the
  // whole pallet is freed, including its reservations for other lines.
  if (!Reserva.Id) {
    const pale = paleDe(datos, UnidadContenedora?.Id ?? 0)
    if (!pale.idLineaPedido && !reservasDelPale(datos, pale.Id).length)
      rechazar(`El palé ${pale.NumeroSerie} no tiene ninguna reserva.`)
    return liberarDelTodo(datos, pale)
  }
  quitar(datos.reservas, porId(datos.reservas, Reserva.Id) ?? rechazar('La reserva no existe.'))
  // The movement that created the reservation carries its id. Without `deshace` the boxes stay on
  // the destination pallet and only the reservation goes.
  const movimiento = datos.movimientosPicking.find(({ idReserva }) => idReserva === Reserva.Id)
  if (deshace && movimiento) deshacerTraspaso(datos, movimiento)
}

function imprimir({ datos, numero }: Peticion) {
  datos.etiquetas.push({ idPale: paleDe(datos, numero('idPale')).Id })
  return aceptada()
}

export const rutasPicking = below('/api/Picking', [
  get('/ReservasLineasPedidoVentaParaPicking', ({ datos, numero }) => {
    const { Id } = lineaPedidoDe(datos, numero('idLineaPedidoVenta'))
    return aceptada(palesDeLinea(datos, Id).flatMap(pale => filasDe(datos, Id, pale)))
  }),

  get('/ConsultarEstadoULPicking', ({ datos, numero }) => {
    const pale = paleDe(datos, numero('idAns'))
    const reservas = reservasDelPale(datos, pale.Id)
    const idsLineas = [pale.idLineaPedido || [], reservas.map(({ idLineaPedido }) => idLineaPedido)].flat()
    if (!idsLineas.length) rechazar('El palé no tiene reservas.')
    return aceptada<EstadoUnidadLogisticaPicking[]>([
      {
        Reservas: idsLineas.map(id => ({
          LineaPedidoVenta: id ? comoLineaPedidoVenta(datos, lineaPedidoDe(datos, id)) : null,
        })),
        UnidadLogistica: unidadDe(datos, pale),
        UnidadContenedoraOrigenTraspaso: origenDe(datos, reservas[0]?.idPaleOrigen),
      },
    ])
  }),

  post<UnidadContenedora[]>('/ReservarPalesLineaPedido', ({ datos, numero, body }) => {
    const { Id } = lineaPedidoDe(datos, numero('idLineaPeidoVenta'))
    const pales = body.map(unidad => paleDe(datos, unidad.Id))
    // All pallets are checked before the second loop changes the first one, so one bad pallet
    // rejects the request with nothing reserved.
    for (const pale of pales) {
      comprobarEnAlmacen(datos, pale)
      if (palesDeLinea(datos, Id).includes(pale)) rechazar(`El palé ${pale.NumeroSerie} ya es de esta línea.`)
    }
    for (const pale of pales) {
      // The pallet is freed from whatever line it had, so it ends up tied to the new line alone.
      liberarDelTodo(datos, pale)
      reservar(datos, pale, Id)
    }
    return aceptada()
  }),

  post<ReservaEliminar[]>('/EliminarReservaDePaleLineaPedidoParaPicking', ({ datos, query, body }) => {
    // The rows are handled as one unit: if any of them is rejected, none is removed.
    enteroONada(datos, datos =>
      body.forEach(fila => eliminarReserva(datos, fila, query.deshacerTraspasos === 'true')),
    )
    return aceptada()
  }),

  post<InfoPicking[]>('/GuardarTraspasosYReprocesadosPicking', ({ datos, usuario, query, body }) => {
    const registrar = (datos: Datos) =>
      registrarMovimientos(datos, usuario, body, query.replanQuantity === 'true')
    // The trial on a copy is done here and not through `enteroONada`, because the rejection has to
    // be caught and its message sent as the text of a JSON list. Only after an accepted trial does
    // the same work run on the real data.
    const { valor, mensaje } = veredictoDe(() => registrar(structuredClone(datos)))
    if (!valor) return rechazada(JSON.stringify([mensaje]))
    const nuevo = registrar(datos)
    // `Tag` is null when all goods went to pallets that already existed.
    return aceptada([{ Tag: nuevo ? { NumeroSerie: nuevo.NumeroSerie } : null }])
  }),

  get('/UltimosPalesTraspasadosReprocesadosSinPedido', ({ datos, query }) => ({
    ...aceptada(),
    Tag: datos.movimientosPicking
      .filter(({ idLineaPedido, usuario }) => !idLineaPedido && usuario === query.usuario)
      .filter(({ Fecha }) => dayjs(Fecha).format('YYYY/M/D') === query.fechaJornada)
      .reverse()
      .map(({ Id, tipo, idOrigen, idDestino, mercancias }): PaleTraspasadoReprocesado => ({
        UnidadContenedora: unidadDe(datos, paleDe(datos, idDestino)),
        NumeroEnvasesTotales: envasesDe(paleDe(datos, idDestino)),
        TipoMovimiento: tipo,
        MovimientoAlmacen: {
          IdMovimientoAlmacen: Id,
          NumeroEnvases: envasesMovidos(mercancias),
          UnidadLogisticaOrigen: unidadDe(datos, paleDe(datos, idOrigen)),
        },
      })),
  })),

  post<number[]>('/EliminarMovimientosAlmacenPicking', ({ datos, numero, body }) => {
    enteroONada(datos, datos => {
      // Looks only among movements out of the named pallet, so an id that belongs to another
      // source is rejected and the whole request with it.
      const delOrigen = datos.movimientosPicking.filter(({ idOrigen }) => idOrigen === numero('idUlOrigen'))
      for (const id of body)
        deshacerTraspaso(datos, porId(delOrigen, id) ?? rechazar('El movimiento no existe.'))
    })
    return aceptada()
  }),

  get('/ImprimirEtiquetaPalePicking', imprimir),
  get('/ImprimirEtiquetaPalePickingSinPedido', imprimir),
])

export const procedimientosPicking: Procedimientos = {
  APPTILLORA_ArticuloNumeroSerieXArticuloElaborado({ datos, parametro }) {
    const caja = datos.cajas.find(({ CodigoBarras }) => CodigoBarras === parametro('codigoArticuloElaborado'))
    // An unknown code leaves no box, and 0 is looked up instead. The procedure answers with rows,
    // so no pallet means an empty list and not a rejection.
    const pale = porId(datos.pales, caja?.idPale ?? 0)
    return pale ? [comoUnidad(datos, pale, { pedido: false, cajas: true })] : []
  },
}
