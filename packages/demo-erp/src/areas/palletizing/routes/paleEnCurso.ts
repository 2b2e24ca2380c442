/*
 * Takes a pallet in progress on a palletizing point from start to finish: starting or reopening
 * it, changing its packaging, and then finishing or deleting it. The open record of the point ties
 * the steps together, and registroAbierto refuses a point that has none. Handlers run their checks
 * first and call the function that changes the data last, so a refused request leaves the pallet
 * as it was. The three route lists are joined at the end under one prefix.
 */
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type { PaleActivoEnLinea } from '@tillora/common/traceability/paletizado'
import {
  articuloDe,
  cajasDelPale,
  comprobarPuntoDeLinea,
  lineaDe,
  lineaPedidoDe,
  paleDe,
  porId,
  registroAbierto,
  registroEn,
  siguienteId,
} from '../../../packing/buscar'
import { cajaDe } from '../../../packing/cajas'
import { eliminarPale, finalizarPale, iniciarPale, reabrirPale } from '../../../packing/pales'
import { comprobarReservas, planificacionEn } from '../../../packing/planificacion'
import { comoPaleEnProduccion, comoUnidad } from '../../../packing/respuestasPale'
import { aceptada, below, get, post, rechazada, rechazar, type Peticion } from '../../../route'

/**
 * Builds a new packaging description, with its own id, from the ids in the request. It changes no
 * pallet, point or output; callers decide where to put it.
 */
function envasadoPedido({ datos, numero }: Peticion): TipoEnvasadoElementoProduccion {
  const [idMarca, EnvasesPorPale] = [numero('idMarca'), numero('cantidadEnvasesPorPalet')]
  // Written as a negation so that a value that is not a number is refused as well as 0 and
  // negatives.
  if (!(EnvasesPorPale > 0)) rechazar('La cantidad de envases por palé debe ser mayor que cero.')
  // Brand 0 means no brand and gives null, whereas an id that matches no brand is refused.
  return {
    Id: siguienteId(datos),
    Articulo: articuloDe(datos, numero('idArticuloProducto'), 'Producto'),
    Envase: articuloDe(datos, numero('idArticuloTipoEnvase'), 'Envase'),
    Pale: articuloDe(datos, numero('idArticuloTipoPale'), 'Palet'),
    Marca: idMarca ? (porId(datos.marcas, idMarca) ?? rechazar('La marca no existe.')) : null,
    EnvasesPorPale,
  }
}

function cambiarEnvasado(peticion: Peticion, idPunto: number) {
  const registro = registroAbierto(peticion.datos, idPunto)
  const envasado = envasadoPedido(peticion)
  // The new size may equal the boxes already on the pallet but not be smaller: with 40 boxes, 40
  // is accepted and 39 refused.
  if (envasado.EnvasesPorPale < cajasDelPale(peticion.datos, registro.idPale).length)
    return rechazada('El palé ya tiene más cajas que las indicadas.')
  registro.envasado = envasado
  return aceptada()
}

function cambiarEnvasadoDeSalida(peticion: Peticion) {
  const salida = porId(peticion.datos.salidas, peticion.numero('idElemento'))
  // The id alone is not enough, the element type must also be that of an output. No box count is
  // compared, since the packaging belongs to the output and not to a pallet.
  if (!salida || peticion.query.tipoElemento !== 'SalidaProduccion')
    return rechazada('El elemento de producción no existe.')
  salida.envasado = envasadoPedido(peticion)
  return aceptada()
}

const inicio = [
  get('/IniciarPale', ({ datos, query, numero }) => {
    const idPunto = numero('idPuntoPaletizado')
    comprobarPuntoDeLinea(datos, idPunto, numero('idLineaProduccion'))
    const linea = lineaPedidoDe(datos, numero('idLineaPedidoVenta'))
    // An order line can only start a pallet at a point where it is planned.
    if (!planificacionEn(datos, idPunto, linea.Id))
      return rechazada('El pedido no está planificado en el punto de paletizado.')
    // Reservations are checked on request, and only when the point has no pallet open.
    if (query.verificarPalesPlanificadosReservados === 'true' && !registroEn(datos, idPunto))
      comprobarReservas(datos, linea)
    // The packaging comes from the order line, not from the request.
    iniciarPale(datos, idPunto, linea.envasado, linea.Id)
    return aceptada()
  }),

  get('/GenerarPaleSinAsociarAPedidoPlanificado', peticion => {
    const { datos, numero } = peticion
    comprobarPuntoDeLinea(datos, numero('idPuntoPaletizado'), numero('idLineaProduccion'))
    // No order line is passed, so the packaging has to come from the request.
    return aceptada(
      comoUnidad(datos, iniciarPale(datos, numero('idPuntoPaletizado'), envasadoPedido(peticion))),
    )
  }),

  get('/MoverPalePuntoPaletizadoParaRetrabajarlo', ({ datos, numero }) => {
    reabrirPale(datos, numero('idAnsOrigen'), numero('idPPDestino'))
    return aceptada()
  }),
]

const enCurso = [
  get('/PaleActivoSinPedidoPlanificado', ({ datos, numero }) => {
    const registro = registroAbierto(datos, numero('idPuntoDePaletizado'))
    // A reopened pallet is accepted even if it belongs to an order.
    if (!registro.reabierto && paleDe(datos, registro.idPale).idLineaPedido)
      return rechazada('El palé en curso es de un pedido planificado.')
    return aceptada(comoPaleEnProduccion(datos, registro))
  }),

  get('/PalesActivosEnLineaProduccion', ({ datos, numero }) => {
    const { PuntosDePaletizado } = lineaDe(datos, numero('idLineaProduccion'))
    // Points without an open pallet add nothing, so a line with three points and one pallet in
    // progress gives one entry.
    const activos = (PuntosDePaletizado ?? []).flatMap((PuntoPaletizado): PaleActivoEnLinea[] => {
      const registro = registroEn(datos, PuntoPaletizado.Id)
      if (!registro) return []
      return [
        {
          Id: registro.Id,
          PuntoPaletizado,
          UnidadLogistica: comoUnidad(datos, paleDe(datos, registro.idPale)),
        },
      ]
    })
    // A line with no pallets in progress is a refusal, not an empty list.
    return activos.length ? aceptada(activos) : rechazada('No hay palés en curso en la línea.')
  }),

  get('/CambiarTipoEnvasadoXPuntoPaletizado', peticion =>
    cambiarEnvasado(peticion, peticion.numero('idPuntoPaletizado')),
  ),

  post('/ModificarDatosEnvasadoEnElementoDeProduccion', peticion =>
    peticion.query.tipoElemento === 'PuntoPaletizado'
      ? cambiarEnvasado(peticion, peticion.numero('idElemento'))
      : cambiarEnvasadoDeSalida(peticion),
  ),

  get('/AsignarTagNFCPorPale', ({ datos, query: { tag }, numero }) => {
    const pale = paleDe(datos, numero('idNumeroSerie'))
    if (!tag) return rechazada('Falta la etiqueta NFC.')
    // The pallet itself is left out of the search, so giving it the tag it already has is
    // accepted.
    const otro = datos.pales.find(otro => otro !== pale && otro.tag === tag)
    if (otro) return rechazada(`La etiqueta NFC ya está asignada al palé ${otro.NumeroSerie}.`)
    pale.tag = tag
    return aceptada()
  }),
]

const fin = [
  get('/FinalizarPaleEnUbicacion', ({ datos, query, numero }) => {
    const [idPunto, idUbicacion] = [numero('idPuntoPaletizado'), numero('idUbicacionDestinoPale')]
    comprobarPuntoDeLinea(datos, idPunto, numero('idLineaProduccion'))
    const { idLineaPedido } = paleDe(datos, registroAbierto(datos, idPunto).idPale)
    if ((query.tipoDeFinAtendiendoAPlanificacion === 'true') !== Boolean(idLineaPedido))
      return rechazada(
        idLineaPedido
          ? 'El palé en curso es de un pedido planificado.'
          : 'El palé en curso no es de ningún pedido.',
      )
    // A location of 0 is passed on as undefined, while an unknown id is refused here, while the
    // pallet is still open.
    const ubicacion = idUbicacion
      ? (porId(datos.ubicaciones, idUbicacion) ?? rechazar('La ubicación no existe.'))
      : undefined

    const pale = finalizarPale(datos, idPunto, ubicacion)
    // The label needs the finished pallet's id, so it is noted afterwards and only on request.
    if (query.imprimirEtiqueta === 'true') datos.etiquetas.push({ idPale: pale.Id })
    return { Valor: true, Mensaje: `Palé ${pale.NumeroSerie} finalizado.` }
  }),

  get('/FinalizarPaleConLecturaUltimoBulto', ({ datos, query, numero }) => {
    const { idPunto } = registroAbierto(datos, numero('idPuntoPaletizado'))
    const caja = cajaDe(datos, query.codigoBarrasArticuloElaborado)
    // Checked before the pallet is finished, so scanning a box that is already on a pallet does
    // not close this one.
    if (caja.idPale) return rechazada('La caja ya está en un palé.')
    // Finishing gives back the pallet, whose id links the last box to it. The label is noted
    // without being asked for.
    caja.idPale = finalizarPale(datos, idPunto).Id
    datos.etiquetas.push({ idPale: caja.idPale })
    return aceptada()
  }),

  get('/EliminarPaleEnCursoEnPuntoPaletizado', ({ datos, numero }) => {
    const pale = paleDe(datos, registroAbierto(datos, numero('idPuntoPaletizado')).idPale)
    // The caller must name the pallet's order line, or 0 for one without an order, which guards
    // against deleting a pallet that has since changed.
    if (pale.idLineaPedido !== numero('idLineaPedido'))
      return rechazada('El palé en curso no es del pedido indicado.')
    eliminarPale(datos, pale)
    return aceptada()
  }),
]

export const rutasPaleEnCurso = below('/api/Trazabilidad/Paletizado', [...inicio, ...enCurso, ...fin])
