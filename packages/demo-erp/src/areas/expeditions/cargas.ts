/*
 * Holds the rules for placing pallets in the slots of a load. A load has lines, a line has slots,
 * and a slot with idPale 0 is free. Slots are handled together with their line and load, as
 * references to the stored objects, so a write to one changes the records directly. A pallet is
 * looked up across all loads before it is placed, which keeps it from being given to two of them.
 * Loading usually starts with lineasPara to narrow the lines, and then cargarEn picks the slot.
 */
import { EstadoOrdenCarga, EstadoPosicion } from '@tillora/common/sales/expedicion'
import { isOrdered } from '@tillora/common/traceability/existencias'
import type { Datos } from '../../data'
import { comprobarEnAlmacen } from '../../packing/almacen'
import { lineaPedidoDe, porId, siguienteId } from '../../packing/buscar'
import { existenciasDe } from '../../packing/existencias'
import { reservasDelPale } from '../../packing/reservas'
import type { Pale } from '../../packing/tipos'
import { rechazar } from '../../route'
import type { Carga, LineaCarga, Posicion } from './tipos'

export const nombreDe = ({ Serie, Numero }: Pick<Carga, 'Serie' | 'Numero'>) => `${Serie}/${Numero}`

export const cargaDe = ({ ordenesCarga }: Datos, id: number) =>
  porId(ordenesCarga, id) ?? rechazar('La orden de carga no existe.')

/**
 * For changes that a finished load must not take; cargaDe finds a load in whatever state it is.
 */
export function cargaAbierta(datos: Datos, id: number) {
  const carga = cargaDe(datos, id)
  if (carga.EstadoOrdenCarga === EstadoOrdenCarga.Finalizada)
    rechazar(`La orden de carga ${nombreDe(carga)} está finalizada.`)
  return carga
}

export const estaCargada = ({ Estado }: Posicion) => Estado === EstadoPosicion.Cargada

/**
 * Keeps the order of loads, lines and slots, which decides what counts as the first free slot.
 */
export const sitiosDe = (cargas: Carga[]) =>
  cargas.flatMap(carga =>
    carga.lineas.flatMap(linea => linea.posiciones.map(posicion => ({ carga, linea, posicion }))),
  )

export type Sitio = ReturnType<typeof sitiosDe>[number]

/**
 * Finished loads are searched too, so a pallet that left with one still counts as taken.
 */
export const sitioDelPale = ({ ordenesCarga }: Datos, idPale: number) =>
  sitiosDe(ordenesCarga).find(({ posicion }) => posicion.idPale === idPale)

/** The order line that the pallet is reserved for, or else was made for. */
export const lineaPedidoDelPale = (datos: Datos, pale: Pale) =>
  porId(datos.lineasPedido, reservasDelPale(datos, pale.Id)[0]?.idLineaPedido ?? pale.idLineaPedido)

/**
 * One matching product in the pallet is enough, so a mixed pallet may suit several lines.
 */
export const llevaProducto = (pale: Pale, { Producto }: LineaCarga) =>
  existenciasDe(pale, 'Producto').some(({ Articulo }) => isOrdered(Articulo, Producto))

export const nuevaPosicion = (datos: Datos, idPale = 0, Estado = 0): Posicion => ({
  Id: siguienteId(datos),
  Estado,
  idPale,
  TemperaturaPale: 0,
})

/**
 * Customer, address and product are taken from the order line; the slots are made by the caller.
 */
export function lineaDePedido(datos: Datos, idLineaPedido: number, posiciones: Posicion[]): LineaCarga {
  const { PedidoVenta, envasado } = lineaPedidoDe(datos, idLineaPedido)
  const { Cliente, DireccionEnvio: Direccion } = PedidoVenta
  return {
    Id: siguienteId(datos),
    idLineaPedido,
    Cliente,
    Direccion,
    Producto: envasado.Articulo,
    posiciones,
  }
}

export function rechazarOcupado({ NumeroSerie }: Pale, { carga, posicion }: Sitio): never {
  const estado = estaCargada(posicion) ? 'cargado' : 'reservado'
  rechazar(`El palé ${NumeroSerie} ya está ${estado} en la orden de carga ${nombreDe(carga)}.`)
}

/**
 * Resets the slot but keeps its Id and its place in the line.
 */
export const vaciar = (posicion: Posicion) =>
  void Object.assign(posicion, { idPale: 0, Estado: EstadoPosicion.Pendiente, TemperaturaPale: 0 })

/**
 * The checks run before the write, so a refused pallet leaves the slot as it was. A pallet already
 * reserved is refused even if it is for this same slot.
 */
export function reservarEn(datos: Datos, { linea, posicion }: Sitio, pale: Pale) {
  const ocupado = sitioDelPale(datos, pale.Id)
  if (ocupado) rechazarOcupado(pale, ocupado)
  comprobarEnAlmacen(datos, pale)
  if (posicion.idPale) rechazar('La posición ya tiene un palé.')
  if (!llevaProducto(pale, linea)) rechazar(`El palé ${pale.NumeroSerie} no lleva ${linea.Producto.Nombre}.`)
  Object.assign(posicion, { idPale: pale.Id, Estado: EstadoPosicion.Reservada })
}

/**
 * Sets the load in process whatever its state was, so callers should first make sure it is not
 * finished.
 */
export function cargarSitio({ carga, posicion }: Sitio) {
  posicion.Estado = EstadoPosicion.Cargada
  carga.EstadoOrdenCarga = EstadoOrdenCarga.EnProceso
}

/** Loads the pallet in the slot that reserves it on one of these lines, or else in the first free one. */
export function cargarEn(datos: Datos, carga: Carga, lineas: LineaCarga[], pale: Pale) {
  const propio = sitioDelPale(datos, pale.Id)
  // A pallet's own slot is accepted if it is just reserved and its line is among lineas. includes
  // compares by identity, so lineas must hold the stored line objects, not copies.
  if (propio && (estaCargada(propio.posicion) || !lineas.includes(propio.linea)))
    rechazarOcupado(pale, propio)
  comprobarEnAlmacen(datos, pale)
  const delProducto = lineas.filter(linea => llevaProducto(pale, linea))
  // A pallet with a reserved slot skips the product test, which reservarEn has already made.
  if (!propio && !delProducto.length)
    rechazar(`No hay ninguna línea con el producto del palé ${pale.NumeroSerie}.`)

  // The reserved slot comes first, then the first free one on a line with the product. With slots
  // 7, 0, 0 on such a line, the second is taken.
  const sitio =
    propio ??
    sitiosDe([carga]).find(({ linea, posicion }) => delProducto.includes(linea) && !posicion.idPale) ??
    rechazar(`No queda ninguna posición libre para el palé ${pale.NumeroSerie}.`)
  sitio.posicion.idPale = pale.Id
  cargarSitio(sitio)
  return sitio
}

/** The lines of a load that may take the pallet: its order's, when it is meant for one. */
export function lineasPara(datos: Datos, carga: Carga, pale: Pale) {
  const suya = lineaPedidoDelPale(datos, pale)
  // A pallet that already has a slot gets all the lines, leaving cargarEn to judge that slot. So
  // does one meant for no order.
  if (!suya || sitioDelPale(datos, pale.Id)) return carga.lineas
  const lineas = carga.lineas.filter(({ idLineaPedido }) => idLineaPedido === suya.Id)
  if (!lineas.length)
    rechazar(`El palé ${pale.NumeroSerie} está reservado para el pedido ${nombreDe(suya.PedidoVenta)}.`)
  return lineas
}
