/*
 * Builds the answers the app receives from the stored loads, which hold only ids for their pallets
 * and order lines. A load passes through `comoOrdenCarga`, `comoLinea`, `comoPosicion` and
 * `comoPaleEnPosicion`, each level looking up what it needs and counting totals afresh.
 * `comoDisponibles` goes the other way: it starts from order lines and sums up their slots over
 * the loads.
 */
import {
  EstadoOrdenCarga,
  type LineaExpedicion,
  type LineaPedidoDisponible,
  type OrdenCarga,
  type PosicionPale,
} from '@tillora/common/sales/expedicion'
import type { Datos } from '../../data'
import { paleDe, porId, TIPOS_ARTICULO } from '../../packing/buscar'
import { palesDeLinea } from '../../packing/reservas'
import { comoUnidad } from '../../packing/respuestasPale'
import { comoLineaPedidoVenta } from '../../packing/respuestasPedido'
import type { LineaPedido } from '../../packing/tipos'
import { estaCargada, lineaPedidoDelPale, sitiosDe } from './cargas'
import type { Carga, LineaCarga, Posicion } from './tipos'

/** In a slot, the type of a stock line's article is a number. */
function comoPaleEnPosicion(datos: Datos, idPale: number) {
  const pale = paleDe(datos, idPale)
  // `expedido`, where set, takes the place of the pallet's present stock. The number is the type's
  // index in `TIPOS_ARTICULO`, or -1 for a type that is not listed.
  const Existencias = (pale.expedido ?? pale.Existencias).map(({ Articulo, ...linea }) => ({
    ...linea,
    Articulo: { ...Articulo, TipoArticulo: TIPOS_ARTICULO.findIndex(tipo => tipo === Articulo.TipoArticulo) },
  }))
  return { ...comoUnidad(datos, pale, { pedido: false }), Existencias }
}

/**
 * `Orden` counts from 1 and is found by identity, so `posicion` must be the very object held in
 * `linea.posiciones`; a copy would give 0.
 */
export const comoPosicion = (datos: Datos, linea: LineaCarga, posicion: Posicion): PosicionPale => ({
  Id: posicion.Id,
  Estado: posicion.Estado,
  TemperaturaPale: posicion.TemperaturaPale,
  Orden: linea.posiciones.indexOf(posicion) + 1,
  UnidadContenedora: posicion.idPale ? comoPaleEnPosicion(datos, posicion.idPale) : null,
})

const desgloseDe = (datos: Datos, linea: LineaCarga) =>
  linea.posiciones.map(posicion => comoPosicion(datos, linea, posicion))

function comoLinea(datos: Datos, linea: LineaCarga): LineaExpedicion {
  const { Id, Cliente, Direccion, Producto, posiciones, idRelacionada } = linea
  const pedida = porId(datos.lineasPedido, linea.idLineaPedido)
  // The related line sits in another load, so the lines of all loads are searched. If it is gone,
  // the relation is left out. Only its slots are sent, not its own relations, so two lines that
  // name each other cause no endless descent.
  const relacionada =
    idRelacionada &&
    porId(
      datos.ordenesCarga.flatMap(({ lineas }) => lineas),
      idRelacionada,
    )
  return {
    Id,
    Cliente,
    Direccion,
    Producto,
    LineaPedidoVenta: pedida ? comoLineaPedidoVenta(datos, pedida) : null,
    Envase: pedida?.envasado.Envase ?? null,
    Marca: pedida?.envasado.Marca ?? null,
    Pale: pedida?.envasado.Pale ?? null,
    CantidadTotalPales: posiciones.length,
    CantidadTotalCargada: posiciones.filter(estaCargada).length,
    Desglose: desgloseDe(datos, linea),
    RelacionesConOtrasCargas: relacionada ? [{ Desglose: desgloseDe(datos, relacionada) }] : [],
  }
}

export function comoOrdenCarga(datos: Datos, carga: Carga): OrdenCarga {
  // Fields kept for the server's own use are taken out here, and the rest forms the header.
  const { idCentro, lineas, firmas, impresiones, bloqueo, ...cabecera } = carga
  const posiciones = lineas.flatMap(linea => linea.posiciones)
  const Expedicion = {
    ...cabecera,
    TotalPales: posiciones.length,
    TotalPalesCargados: posiciones.filter(estaCargada).length,
  }
  // Each line repeats the header. `Expedicion` carries no `Lineas`, which keeps the answer free of
  // cycles.
  return {
    ...Expedicion,
    Lineas: lineas.map((linea, n) => ({ ...comoLinea(datos, linea), Orden: n + 1, Expedicion })),
  }
}

/** Not those that were made for it and have been reserved for another since. */
export const palesPara = (datos: Datos, idLineaPedido: number) =>
  palesDeLinea(datos, idLineaPedido).filter(pale => lineaPedidoDelPale(datos, pale)?.Id === idLineaPedido)

export function comoDisponibles(datos: Datos, lineas: LineaPedido[]) {
  // The places that a lorry has left without are no longer taken.
  const sitios = sitiosDe(datos.ordenesCarga).filter(
    ({ carga, posicion }) => estaCargada(posicion) || carga.EstadoOrdenCarga !== EstadoOrdenCarga.Finalizada,
  )
  return lineas.map((pedida): LineaPedidoDisponible => {
    const posiciones = sitios
      .filter(({ linea }) => linea.idLineaPedido === pedida.Id)
      .map(({ posicion }) => posicion)
    // For 4 pallets ordered, 3 made, and four slots of which one is loaded and two are free: 1
    // pending, 1 loaded, 4 - 1 - 2 = 1 reserved and 2 assigned places. More pallets made than
    // ordered gives 0 pending, not a negative number.
    const hechos = palesPara(datos, pedida.Id).length
    const cargados = posiciones.filter(estaCargada).length
    const libres = posiciones.filter(({ idPale }) => !idPale).length
    return {
      LineaPedidoVenta: comoLineaPedidoVenta(datos, pedida),
      CantidadPalesPaletizados: hechos,
      CantidadPalesPendientes: Math.max(0, pedida.pales - hechos),
      CantidadPalesCargados: cargados,
      CantidadPalesReservados: posiciones.length - cargados - libres,
      CantidadPosicionesAsignadas: libres,
    }
  })
}
