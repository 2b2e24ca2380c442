/*
 * Route handlers that save, finish, reopen and delete loads, plus `crearCarga`, which also adds
 * the demo loads. Both save routes end in `guardar`, which first checks all that was sent and
 * builds the new lines, and only then frees pallets and changes the load. Refusals are thrown as
 * `Rechazo`, so nothing may be freed or attached before the last check has passed. Deleting works
 * on whole loads or on lines, and a load that loses its last line goes too.
 */
import type { ConId } from '@tillora/common/entidad'
import {
  EstadoOrdenCarga,
  type LineaExpedicion,
  type OrdenCarga,
  type PosicionPale,
} from '@tillora/common/sales/expedicion'
import type { Datos } from '../../data'
import { articuloDe, clienteDe, paleDe, porId, quitar, siguienteId } from '../../packing/buscar'
import { enHoraLocal } from '../../packing/fechas'
import { liberar } from '../../packing/reservas'
import { del, lowerCase, post, rechazar, Rechazo, valida, type Peticion } from '../../route'
import { finalizar, reabrir } from './albaranes'
import {
  cargaAbierta,
  cargaDe,
  estaCargada,
  lineaDePedido,
  lineaPedidoDelPale,
  nuevaPosicion,
  rechazarOcupado,
  sitioDelPale,
  vaciar,
} from './cargas'
import { comoOrdenCarga } from './respuestas'
import type { Carga, LineaCarga } from './tipos'

export function crearCarga(datos: Datos, resto?: Partial<Carga>) {
  // `resto` is spread last, so a caller's own `Id`, `Numero` or state wins over the defaults. The
  // number is one above the highest in use: 124 after 123, and 1 when there are no loads, thanks
  // to the 0 given to `Math.max`.
  const carga: Carga = {
    Id: siguienteId(datos),
    Serie: 'OC',
    Numero: Math.max(0, ...datos.ordenesCarga.map(({ Numero }) => Numero)) + 1,
    EstadoOrdenCarga: EstadoOrdenCarga.Pendiente,
    Matricula: null,
    Matricula2: null,
    MuelleCarga: null,
    Transportista: null,
    Conductor: null,
    Dni: null,
    Temperatura: null,
    FechaSalida: null,
    Observaciones: null,
    idCentro: 1,
    lineas: [],
    firmas: [],
    impresiones: 0,
    ...resto,
  }
  datos.ordenesCarga.push(carga)
  return carga
}

function lineaSinPosiciones(
  datos: Datos,
  { LineaPedidoVenta, Cliente, Direccion, Producto }: LineaExpedicion,
): LineaCarga {
  // With an order line, only its id is used: the customer, address and product sent beside it are
  // not read.
  if (LineaPedidoVenta) return lineaDePedido(datos, LineaPedidoVenta.Id, [])
  const cliente = clienteDe(datos, Cliente?.Id ?? 0)
  return {
    Id: siguienteId(datos),
    idLineaPedido: 0,
    Cliente: cliente,
    Direccion:
      porId(cliente.Sujeto.Direcciones, Direccion?.Id ?? 0) ?? rechazar('La dirección no es del cliente.'),
    Producto: articuloDe(datos, Producto?.Id ?? 0, 'Producto'),
    posiciones: [],
  }
}

function comprobarPale(datos: Datos, posicion: PosicionPale, conPedido: boolean) {
  // A free slot has no pallet to check. A pallet that sits in a slot already is refused when it is
  // loaded there, whatever the flags say; when it is only reserved, `MoverPaletsEntreOrdenes` lets
  // it move.
  if (!posicion.UnidadContenedora) return
  const pale = paleDe(datos, posicion.UnidadContenedora.Id)
  const sitio = sitioDelPale(datos, pale.Id)
  if (sitio && (estaCargada(sitio.posicion) || !posicion.MoverPaletsEntreOrdenes))
    rechazarOcupado(pale, sitio)
  if (!conPedido && !posicion.EliminarReservas && lineaPedidoDelPale(datos, pale))
    rechazar(`El palé ${pale.NumeroSerie} está reservado para un pedido.`)
}

/** A mixed pallet serves two products, but only one customer at one address. */
const puedenCompartirPale = (una: LineaCarga, otra: LineaCarga) =>
  una.Cliente.Id === otra.Cliente.Id &&
  una.Direccion?.Id === otra.Direccion?.Id &&
  una.Producto.Id !== otra.Producto.Id

function comprobarReparto(datos: Datos, lineas: LineaCarga[]) {
  // Each line is compared with the ones before it, so three lines give the pairs 1-0, 2-0 and 2-1,
  // each once.
  for (const [n, linea] of lineas.entries())
    for (const otra of lineas.slice(0, n)) {
      // The test on `idPale` skips free slots: they all hold 0 and would otherwise pass for one
      // shared pallet.
      const comun = linea.posiciones.find(
        ({ idPale }) => idPale && otra.posiciones.some(posicion => posicion.idPale === idPale),
      )
      if (comun && !puedenCompartirPale(linea, otra))
        rechazar(`El palé ${paleDe(datos, comun.idPale).NumeroSerie} está en dos líneas.`)
    }
}

/**
 * Counts on `comprobarPale` having passed, so a slot found here is not loaded and its pallet may
 * leave it.
 */
function soltarPale(datos: Datos, { UnidadContenedora, EliminarReservas }: PosicionPale) {
  if (!UnidadContenedora) return
  const sitio = sitioDelPale(datos, UnidadContenedora.Id)
  if (sitio) vaciar(sitio.posicion)
  if (EliminarReservas) liberar(datos, paleDe(datos, UnidadContenedora.Id))
}

/** Takes the header and the new lines. The state, and the slots that exist, change only by their own operations. */
function guardar(datos: Datos, orden: OrdenCarga, conPedido: boolean) {
  // The fields named here are left out of `cabecera`, so the `Object.assign` below cannot
  // overwrite the number, the state or the identity of a load.
  const { Id, Serie, Numero, EstadoOrdenCarga, TotalPales, TotalPalesCargados, Lineas, ...cabecera } = orden
  const existente = Id ? cargaAbierta(datos, Id) : undefined
  // Lines with an `Id` are on the load already and are not saved again. An existing load sent with
  // only those has just its header updated.
  const nuevas = (Lineas ?? []).filter(linea => !linea.Id)
  if (!existente && !nuevas.length) rechazar('La orden de carga no tiene líneas.')
  if (Lineas?.some(linea => !!linea.LineaPedidoVenta !== conPedido))
    rechazar('Una orden de carga no mezcla líneas con pedido y sin pedido.')
  const posiciones = nuevas.flatMap(({ Desglose }) => Desglose)
  for (const posicion of posiciones) comprobarPale(datos, posicion, conPedido)
  const lineas = nuevas.map(linea => ({
    ...lineaSinPosiciones(datos, linea),
    posiciones: linea.Desglose.map(({ UnidadContenedora }) => nuevaPosicion(datos, UnidadContenedora?.Id)),
  }))
  comprobarReparto(datos, lineas)
  /** An order line that is on the load already takes the new slots too. */
  const yaEnCarga = ({ idLineaPedido }: LineaCarga) =>
    idLineaPedido ? existente?.lineas.find(otra => otra.idLineaPedido === idLineaPedido) : undefined

  // This comes after the checks, so a refused save frees nothing, and before the new slots are
  // attached, so that the slot emptied is the pallet's old one.
  for (const posicion of posiciones) soltarPale(datos, posicion)
  // `crearCarga` runs only when there is no existing load, and this late, so a refused save leaves
  // no empty load in the list.
  const carga = Object.assign(existente ?? crearCarga(datos), cabecera, {
    FechaSalida: enHoraLocal(cabecera.FechaSalida),
  })
  for (const linea of lineas) {
    // The search reads the load's current lines, so on an existing load two new lines for one
    // order line end up as one: the first is pushed and the second adds its slots to it.
    const suya = yaEnCarga(linea)
    if (suya) suya.posiciones.push(...linea.posiciones)
    else carga.lineas.push(linea)
  }
  return comoOrdenCarga(datos, carga)
}

/** A save is refused by an error status, not by an envelope. */
const guardarRuta =
  (conPedido: boolean) =>
  ({ datos, body }: Peticion<OrdenCarga>) => {
    try {
      return guardar(datos, body, conPedido)
    } catch (error) {
      // Only refusals become an answer; any other error goes on to the caller.
      if (error instanceof Rechazo) return Response.json({ Mensaje: error.message }, { status: 400 })
      throw error
    }
  }

export const rutasOrdenes = [
  post('/Guardar', guardarRuta(true)),
  post('/GuardarSinPedido', guardarRuta(false)),

  lowerCase(
    post<ConId>('/CambiarEstadoExpedicion', ({ datos, body, numero, query }) => {
      // Only finishing asks for an open load. Any other `nuevoEstado` means reopening, which takes
      // the load as `cargaDe` finds it.
      const carga = cargaDe(datos, body.Id)
      if (carga.bloqueo) rechazar(carga.bloqueo)
      if (numero('nuevoEstado') === EstadoOrdenCarga.Finalizada)
        finalizar(datos, cargaAbierta(datos, carga.Id))
      else reabrir(datos, carga)
      if (query.imprimirDocumentos === 'true') carga.impresiones++
      return valida()
    }),
  ),

  del<ConId>('/Eliminar', ({ datos, body }) => {
    quitar(datos.ordenesCarga, cargaAbierta(datos, body.Id))
    return true
  }),
  del<ConId[]>('/EliminarLineas', ({ datos, body }) => {
    // The first line sent decides the load, and ids that belong to other loads match nothing in
    // the filter below.
    const duena = datos.ordenesCarga.find(({ lineas }) => porId(lineas, body[0]?.Id ?? 0))
    const carga = cargaAbierta(datos, duena?.Id ?? rechazar('La línea no existe.'))
    carga.lineas = carga.lineas.filter(({ Id }) => !porId(body, Id))
    if (!carga.lineas.length) quitar(datos.ordenesCarga, carga)
    return true
  }),
]
