/*
 * Serves the picking of goods for orders, production parts and lists that stand alone. An order's
 * list is built from its lines at each request, while the others are stored. Picking moves the
 * goods and adds a row to `recogidas`, which ties the line to the stock it now lies in; the lists
 * read those rows to tell what is done and what is still on offer. `GenerarAlbaran` finally takes
 * an order's picked goods out of stock and closes the order.
 */
import type { RespuestaValidacion } from '@tillora/common/respuesta'
import {
  OrigenLista,
  type ElementoRecoleccionPicking,
  type ListaDeUbicacionesParaRecoleccion,
} from '@tillora/common/warehouse/listas'
import type { Datos } from '../../data'
import { comprobarToma, moverExistencia, tomar } from '../../packing/almacen'
import { kilosPorEnvase, pedidoDe, porId, redondear, registroDelPale, sumar } from '../../packing/buscar'
import { ahora } from '../../packing/fechas'
import { lineasDelPedido } from '../../packing/pedidos'
import type { LineaPedido } from '../../packing/tipos'
import type { Procedimientos } from '../../procedure'
import { aceptada, invalida, lowerCase, post, rechazar, Rechazo, valida } from '../../route'
import { acumulados, anidadas, destinoDe, idDeAnidada } from './existencias'
import type { LineaARecoger, ListaARecoger } from './records'
import { LUGARES } from './seeds'

/**
 * The only order state in which goods can be picked or a delivery note made.
 */
const FIRME = 1
const SERVIDO = 3

/**
 * Turns an order line into kilos to pick: 1 pallet of 5 boxes at 2.5 kg gives 12.5. The line's id
 * is kept, so that picks can be counted against it.
 */
function aRecoger(
  datos: Datos,
  { Id, pales, envasado: { Articulo, Envase, EnvasesPorPale } }: LineaPedido,
): LineaARecoger {
  const kilos = kilosPorEnvase(datos, Articulo.Id, Envase.Id, Id)
  return { Id, Articulo, Cantidad: redondear(pales * EnvasesPorPale * kilos) }
}

/**
 * Adds up the picks of one list line or of one stock line, depending on `clave`.
 */
const recogido = ({ recogidas }: Datos, clave: 'idLinea' | 'idExistencia', id: number) =>
  sumar(recogidas, fila => (fila[clave] === id ? fila.cantidad : 0))

/** What has been picked for any list is not offered again. */
const disponibles = (datos: Datos, { Articulo }: LineaARecoger, idPreparacion: number) =>
  acumulados(
    datos,
    ({ linea, pale, Ubicacion }) =>
      linea.Articulo.Id === Articulo.Id &&
      !!Ubicacion &&
      Ubicacion.Id !== idPreparacion &&
      !(pale && registroDelPale(datos, pale.Id)),
  )
    .map(fila => ({ ...fila, Cantidad: redondear(fila.Cantidad - recogido(datos, 'idExistencia', fila.Id)) }))
    .filter(({ Cantidad }) => Cantidad > 0)

const comoLista = (
  datos: Datos,
  { parte, idPreparacion, lineas, ...lista }: ListaARecoger,
): ListaDeUbicacionesParaRecoleccion => ({
  ...lista,
  Fecha: ahora(),
  TipoDocumentoOrigen: parte ? OrigenLista.ParteProduccion : OrigenLista.Ninguno,
  DocumentoOrigen: parte,
  UbicacionParaPreparacion: porId(datos.ubicaciones, idPreparacion) ?? null,
  Lineas: lineas.map(linea => {
    // Picked goods remain in stock at their destination, so they are subtracted there. If 6 picked
    // join a row of 10, the row holds 16 and 10 stay on offer.
    const existencias = disponibles(datos, linea, idPreparacion)
    return {
      ...linea,
      CantidadPosicionadaAlmacenDestino: recogido(datos, 'idLinea', linea.Id),
      CantidadDisponibleAlmacenOrigen: sumar(existencias, ({ Cantidad }) => Cantidad),
      AcumuladoExistencias: anidadas(existencias),
    }
  }),
})

function listasDePedido(datos: Datos, Id: number): ListaDeUbicacionesParaRecoleccion[] {
  const pedido = porId(datos.pedidos, Id)
  if (!pedido) return []
  const { Serie, Numero, Cliente } = pedido
  const lineas = lineasDelPedido(datos, Id).map(linea => aRecoger(datos, linea))
  // `comoLista` sees no production part and would give no origin, so the order's type and document
  // must come after the spread.
  return [
    {
      ...comoLista(datos, {
        Id,
        Serie: 'LR',
        Numero,
        parte: null,
        idPreparacion: LUGARES.preparacion.Id,
        lineas,
      }),
      TipoDocumentoOrigen: OrigenLista.PedidoVenta,
      DocumentoOrigen: { Id, Serie, Numero, Cliente: { Sujeto: { NombreCompleto: Cliente.Nombre } } },
    },
  ]
}

export const procedimientosRecogida: Procedimientos = {
  APPTILLORA_ListaDeUbicacionesParaRecoleccion({ datos, parametro }) {
    const [id, tipo] = [Number(parametro('id')), Number(parametro('tipoDocumento'))]
    if (tipo === OrigenLista.PedidoVenta) return listasDePedido(datos, id)
    // A production part is searched by its own id, which passes over lists without one. Other
    // types use the list's id.
    return datos.listasARecoger
      .filter(lista => (tipo === OrigenLista.ParteProduccion ? lista.parte : lista)?.Id === id)
      .map(lista => comoLista(datos, lista))
  },
}

/**
 * Order lines are searched before stored lists, so their ids must not overlap. Only order lines
 * depend on the state of an order.
 */
function lineaARecoger(datos: Datos, id: number) {
  const dePedido = porId(datos.lineasPedido, id)
  if (!dePedido)
    return (
      porId(
        datos.listasARecoger.flatMap(({ lineas }) => lineas),
        id,
      ) ?? rechazar('La línea no existe.')
    )
  if (dePedido.PedidoVenta.EstadoPedido !== FIRME) rechazar('El pedido no está en firme.')
  return aRecoger(datos, dePedido)
}

/**
 * Picks one element and answers for it alone. A rejection becomes an invalid answer, so the
 * remaining elements still get their turn; other errors go on to the caller.
 */
function recoger(datos: Datos, elemento: ElementoRecoleccionPicking): RespuestaValidacion {
  const { Existencia, Cantidad: cantidad, UbicacionDestino } = elemento
  try {
    const linea = lineaARecoger(datos, elemento.MercanciaListaDeUbicacionesParaRecoleccion.Id)
    const quedan = redondear(linea.Cantidad - recogido(datos, 'idLinea', linea.Id))
    if (cantidad > quedan) rechazar(`Solo quedan ${quedan} por recoger.`)
    // The result is the stock line where the goods lie now. Its id is the one to record, since the
    // delivery note takes them from there.
    const puesta = moverExistencia(
      datos,
      idDeAnidada(datos, Existencia),
      cantidad,
      destinoDe(datos, UbicacionDestino.Id),
    )
    datos.recogidas.push({ idLinea: linea.Id, idExistencia: puesta.Id, cantidad })
    return valida()
  } catch (error) {
    if (error instanceof Rechazo) return invalida(error.message)
    throw error
  }
}

export const rutasRecogida = [
  lowerCase(
    post<ElementoRecoleccionPicking[]>('/UbicacionesVentas/ActualizarCantidades', ({ datos, body }) => {
      if (!body.length) rechazar('No hay mercancía que recoger.')
      // All are tried before `every` looks at the answers; a failure neither stops later elements
      // nor undoes earlier ones. Each sees what those before it have picked.
      const respuestasValidacion = body.map(elemento => recoger(datos, elemento))
      const valor = respuestasValidacion.every(({ valor }) => valor)
      return { valor, mensaje: valor ? '' : 'No se ha recogido todo.', respuestasValidacion }
    }),
  ),

  /** What was picked for the order leaves the stock. */
  post<ListaDeUbicacionesParaRecoleccion>('/UbicacionesVentas/GenerarAlbaran', ({ datos, body }) => {
    const pedido = pedidoDe(datos, body.DocumentoOrigen?.Id ?? 0)
    if (pedido.EstadoPedido !== FIRME) rechazar('El pedido no está en firme.')
    const lineas = lineasDelPedido(datos, pedido.Id)
    const recogidas = datos.recogidas.filter(({ idLinea }) => porId(lineas, idLinea))
    if (!recogidas.length) rechazar('No se ha recogido nada para el pedido.')
    // Lines can share a stock line, so their sum is checked: picks of 4 and 3 need 7. Checking
    // everything first keeps a rejection from leaving the order half taken.
    for (const { idExistencia } of recogidas)
      comprobarToma(datos, idExistencia, recogido({ ...datos, recogidas }, 'idExistencia', idExistencia))

    for (const fila of recogidas) {
      tomar(datos, fila.idExistencia, fila.cantidad)
      // These are the rows of `datos.recogidas` themselves. Without the link they no longer reduce
      // what a stock line offers, yet still count as picked for their order line.
      fila.idExistencia = 0
    }
    // Set last; from here on, further picks and a second delivery note are rejected.
    pedido.EstadoPedido = SERVIDO
    return aceptada()
  }),
]
