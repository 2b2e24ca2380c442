/*
 * Routes that reserve, load, move and free pallets in the slots of a load. Those for one pallet
 * find the slot through `sitioPedido`, or through `sitioConPale` when the pallet must be in it
 * already; both insist on an open load. Those for several pallets pass a loading function to
 * `cargarVarios`, which gathers the outcome of each. The last two routes start from the pallet
 * instead, to take it out of its slot or to reserve it for an order line.
 */
import type { ConId } from '@tillora/common/entidad'
import { EstadoPosicion, type PaleACargar, type PalesCargados } from '@tillora/common/sales/expedicion'
import type { Datos } from '../../data'
import { comprobarEnAlmacen } from '../../packing/almacen'
import { lineaPedidoDe, paleDe, palePor, porId } from '../../packing/buscar'
import { liberar, reservar } from '../../packing/reservas'
import type { Pale } from '../../packing/tipos'
import { aceptada, del, lowerCase, post, rechazar, Rechazo, valida, type Peticion } from '../../route'
import {
  cargaAbierta,
  cargarEn,
  cargarSitio,
  estaCargada,
  lineasPara,
  rechazarOcupado,
  reservarEn,
  sitioDelPale,
  sitiosDe,
  vaciar,
  type Sitio,
} from './cargas'
import { comoPosicion } from './respuestas'

/** Where it names one pallet, `idLineaOrdenCarga` is a slot. */
function sitioPedido({ datos, numero }: Peticion) {
  const sitio =
    sitiosDe(datos.ordenesCarga).find(({ posicion }) => posicion.Id === numero('idLineaOrdenCarga')) ??
    rechazar('La posición no existe.')
  // Called only for its refusal; the slot was found among all the loads, open or not.
  cargaAbierta(datos, sitio.carga.Id)
  return sitio
}

function sitioConPale(peticion: Peticion) {
  const sitio = sitioPedido(peticion)
  // The slot may have received another pallet in the meantime, and the request must not act on
  // that one.
  if (sitio.posicion.idPale !== peticion.numero('idArticuloNumeroSerie'))
    rechazar('El palé no está en esa posición.')
  return sitio
}

function reservarPale(peticion: Peticion) {
  const sitio = sitioPedido(peticion)
  reservarEn(peticion.datos, sitio, paleDe(peticion.datos, peticion.numero('idArticuloNumeroSerie')))
  return { ...valida(), id: sitio.posicion.Id }
}

function borrarReserva(peticion: Peticion) {
  const { posicion } = sitioConPale(peticion)
  // Checked before `vaciar`, so a loaded pallet keeps its slot until its state has been set back.
  if (estaCargada(posicion)) rechazar('El palé está cargado: elimine antes su carga.')
  vaciar(posicion)
  return valida()
}

/** Each pallet is loaded or refused by itself. */
function cargarVarios(datos: Datos, pales: PaleACargar[], cargar: (pale: Pale) => Sitio) {
  // Of three pallets with the second refused, `OK` gets two, `ERROR` one and `Valor` is false; the
  // two stay loaded. An error that is not a `Rechazo` ends the whole run.
  const Tag: PalesCargados = { OK: [], ERROR: [] }
  for (const enviado of pales)
    try {
      const { Id, NumeroSerie, CodigoBarrasPale } = enviado
      // A function, so that nothing is looked up by code when an `Id` came. Without one, the
      // serial number goes before the barcode.
      const leido = () =>
        NumeroSerie
          ? palePor(datos, 'NumeroSerie', NumeroSerie)
          : palePor(datos, 'CodigoBarrasPale', CodigoBarrasPale)
      const { linea, posicion } = cargar(Id ? paleDe(datos, Id) : leido())
      Tag.OK.push({ valor: true, mensaje: null, tag: comoPosicion(datos, linea, posicion) })
    } catch (error) {
      if (!(error instanceof Rechazo)) throw error
      Tag.ERROR.push({ valor: false, mensaje: error.message, tag: enviado })
    }
  return { Valor: !Tag.ERROR.length, Mensaje: '', Tag }
}

/**
 * Each variant yields two routes, four in all, and the variants share their handlers: with or
 * without an order, the slot is found in the same way.
 */
export const rutasPales = [
  ...['', 'SinPedido'].flatMap(variante => [
    lowerCase(post(`/ReservarPaleXOrdenCarga${variante}`, reservarPale)),
    lowerCase(del(`/BorrarReservaXOrdenCarga${variante}`, borrarReserva)),
  ]),
  lowerCase(
    post('/CambiarEstadoPaleXOrdenCarga', peticion => {
      const sitio = sitioConPale(peticion)
      // Any state other than `Cargada` puts the slot back to pending, and the pallet stays in it.
      if (peticion.numero('estado') === EstadoPosicion.Cargada) cargarSitio(sitio)
      else sitio.posicion.Estado = EstadoPosicion.Pendiente
      return valida()
    }),
  ),
  lowerCase(
    post('/CambiarTemperaturaPaleLineaOrdenCarga', peticion => {
      sitioConPale(peticion).posicion.TemperaturaPale = peticion.numero('temperatura')
      return valida()
    }),
  ),

  post<PaleACargar[]>('/ReservarYCargarPaleXOrdenCarga', ({ datos, body, numero }) => {
    const carga = cargaAbierta(datos, numero('idOrdenCarga'))
    // Here `idLineaOrdenCarga` is a line, not a slot, and it must belong to the load named in the
    // request.
    const linea = porId(carga.lineas, numero('idLineaOrdenCarga')) ?? rechazar('La línea no existe.')
    return cargarVarios(datos, body, pale => cargarEn(datos, carga, [linea], pale))
  }),
  post<PaleACargar[]>('/CargarPaleXOrdenCargaSinLineaOrdenCarga', ({ datos, body, numero }) => {
    const carga = cargaAbierta(datos, numero('idOrdenCarga'))
    // The candidate lines are worked out inside the callback, pallet by pallet, so they take
    // account of those just loaded, and a refusal there counts against that pallet alone.
    return cargarVarios(datos, body, pale => cargarEn(datos, carga, lineasPara(datos, carga, pale), pale))
  }),

  post('/MoveReservedPalletDifferentExpedition', ({ datos, numero }) => {
    const pale = paleDe(datos, numero('serialNumberId'))
    const sitio = sitioDelPale(datos, pale.Id) ?? rechazar('El palé no está en ninguna orden de carga.')
    if (estaCargada(sitio.posicion)) rechazarOcupado(pale, sitio)
    vaciar(sitio.posicion)
    return aceptada()
  }),
  post<{ ContainerUnit: ConId; SalesOrderLine: ConId; DeleteOtherReserves: boolean }>(
    '/ReservarPaleEnLineaPedido',
    ({ datos, body }) => {
      const pale = paleDe(datos, body.ContainerUnit.Id)
      const linea = lineaPedidoDe(datos, body.SalesOrderLine.Id)
      // Goes before `liberar`, so that a refusal leaves the pallet's present reservations as they
      // are.
      comprobarEnAlmacen(datos, pale)
      if (body.DeleteOtherReserves) liberar(datos, pale)
      reservar(datos, pale, linea.Id)
      return aceptada()
    },
  ),
]
