/*
 * Carries a pallet through its life at a packing point. `iniciarPale` creates it empty and opens a
 * `registro`, `finalizarPale` loads the goods and closes that record, `reabrirPale` opens a new
 * one for a finished pallet, and `eliminarPale` removes the pallet with its traces. A point has at
 * most one open record, so starting and reopening both check for it first.
 */
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type { Casa } from './seeds'
import { rechazar } from '../route'
import { comprobarEnAlmacen } from './almacen'
import {
  cajasDelPale,
  kilosPorEnvase,
  paleDe,
  porId,
  puntoDe,
  quitar,
  registroAbierto,
  registroEn,
  siguienteId,
  sumar,
} from './buscar'
import { cargar, esMixto, existenciasDe } from './existencias'
import { ahora } from './fechas'
import { descontarPale, palesSinPlanificar, planificar } from './planificacion'
import { liberar } from './reservas'
import type { Pale, Registro } from './tipos'
import { volcadosEnUso } from './volcados'

export function crearPale(casa: Casa, resto: Partial<Pale>) {
  // A serial number that is passed in does not advance the counter.
  const NumeroSerie = resto.NumeroSerie ?? `${++casa.contadores.numeroSerie}`
  // Serial 42 ends the barcode as 0000000042. `resto` is spread last, so it can replace any
  // default, including the id and the barcode.
  const pale: Pale = {
    Id: siguienteId(casa),
    NumeroSerie,
    CodigoBarrasPale: `0038412345${NumeroSerie.padStart(10, '0')}`,
    FechaFabricacion: ahora(),
    Ubicacion: null,
    Existencias: [],
    tag: null,
    idPunto: 0,
    idLineaPedido: 0,
    envasado: null,
    ...resto,
  }
  casa.pales.push(pale)
  return pale
}

function comprobarLibre(casa: Casa, idPunto: number) {
  // `puntoDe` is asked for the point first, so the check works with the id of a point of this
  // house.
  if (registroEn(casa, puntoDe(casa, idPunto).Id))
    rechazar('Ya hay un palé en curso en el punto de paletizado.')
}

export function iniciarPale(
  casa: Casa,
  idPunto: number,
  envasado: TipoEnvasadoElementoProduccion,
  idLineaPedido = 0,
) {
  comprobarLibre(casa, idPunto)
  // The packing type is kept in the record for now; the pallet's own `envasado` stays null until
  // it is finished.
  const pale = crearPale(casa, { idPunto, idLineaPedido })
  casa.registros.push({
    Id: siguienteId(casa),
    idPunto,
    idPale: pale.Id,
    envasado,
    reabierto: false,
    origenes: [],
  })
  return pale
}

/** The containers by batch: as the operator gave them, as they were before a reopening, or all from the batch in use. */
function repartir(casa: Casa, { idPunto, envasado, origenes }: Registro, pale: Pale, envases: number) {
  // After a reopening the pallet still has its old lines, and these tell which batches it held.
  const anteriores = existenciasDe(pale, 'Envase').map(linea => ({
    idPartida: linea.Partida?.Id ?? 0,
    envases: linea.Cantidad,
  }))
  // A split is used only if it adds up exactly: origins of 30 and 10 fit 40 containers but not 38.
  // The operator's split is tried first.
  const completo = [origenes, anteriores].find(partes => sumar(partes, parte => parte.envases) === envases)
  // Otherwise one batch takes everything: the first known from the origins, the old lines or the
  // dumps in use. If there is none, id 0 leads to goods without a batch.
  const [primero] = [...origenes, ...anteriores, ...volcadosEnUso(casa, idPunto, envasado.Articulo)]
  return completo ?? [{ idPartida: primero?.idPartida ?? 0, envases }]
}

/** Puts the pallet at the head of the point's latest ones. */
export function darPorHecho(casa: Casa, pale: Pale, idPunto: number, Ubicacion: Ubicacion | null) {
  Object.assign(pale, { idPunto, Ubicacion, FechaFabricacion: ahora() })
  // The list runs from oldest to newest, so a reopened pallet has to leave its old place and go to
  // the end.
  quitar(casa.pales, pale)
  casa.pales.push(pale)
}

export function finalizarPale(casa: Casa, idPunto: number, ubicacion?: Ubicacion) {
  const registro = registroAbierto(casa, idPunto)
  const { envasado } = registro
  const pale = paleDe(casa, registro.idPale)
  const punto = puntoDe(casa, idPunto)
  // Boxes are counted only at points that use them and finish pallets in this way. With 38 read,
  // 38 are packed; with 0, the `||` below falls back to the full `EnvasesPorPale`.
  const leidas = punto.UtilizarUIC && punto.TipoFinPalet === 0 ? cajasDelPale(casa, pale.Id).length : 0
  const kilos = kilosPorEnvase(casa, envasado.Articulo.Id, envasado.Envase.Id, pale.idLineaPedido)

  // `repartir` reads the pallet's present lines, so it has to run before `cargar` loads the new
  // ones.
  const mercancias = repartir(casa, registro, pale, leidas || envasado.EnvasesPorPale).map(
    ({ idPartida, envases }) => ({
      Producto: envasado.Articulo,
      Envase: envasado.Envase,
      Partida: porId(casa.partidas, idPartida) ?? null,
      envases,
      kilos: envases * kilos,
    }),
  )
  cargar(casa, pale, envasado.Pale, mercancias)
  pale.envasado = envasado
  darPorHecho(casa, pale, idPunto, ubicacion ?? punto.UbicacionDefectoPalesProducidos)
  quitar(casa.registros, registro)
  // A reopened pallet was already deducted from the plan when it was first finished; doing it
  // again would count it twice.
  if (!registro.reabierto) descontarPale(casa, idPunto, pale.idLineaPedido)
  return pale
}

/** A made pallet that is in stock and at no point. */
export function paleDisponible(casa: Casa, idPale: number) {
  const pale = paleDe(casa, idPale)
  comprobarEnAlmacen(casa, pale)
  // `idPunto` is 0 until a pallet is assigned to a packing point.
  if (!pale.idPunto) rechazar(`El palé ${pale.NumeroSerie} no es un palé confeccionado.`)
  return pale
}

export function reabrirPale(casa: Casa, idPale: number, idPunto: number) {
  comprobarLibre(casa, idPunto)
  if (puntoDe(casa, idPunto).AsignacionManualDatosOrigenCajas)
    rechazar('El punto de paletizado no admite retrabajos.')
  const pale = paleDisponible(casa, idPale)
  // A record holds a single packing type, so a mixed pallet cannot be described by it.
  if (esMixto(pale)) rechazar('Un palé mixto solo puede retrabajarse en el paletizado multipunto.')
  const envasado = pale.envasado ?? rechazar('El palé no tiene un tipo de envasado.')
  // Added only after all the checks. The empty `origenes` lets `repartir` fall back on the old
  // lines, and `reabierto` keeps the plan from being reduced at the finish.
  casa.registros.push({ Id: siguienteId(casa), idPunto, idPale, envasado, reabierto: true, origenes: [] })
}

/** The pallet's boxes are free again, and an order that counted on it has one more to make. */
export function eliminarPale(casa: Casa, pale: Pale) {
  // The boxes stay in the house, so their link is set to 0 before the pallet disappears.
  for (const caja of cajasDelPale(casa, pale.Id)) caja.idPale = 0
  casa.registros = casa.registros.filter(({ idPale }) => idPale !== pale.Id)
  quitar(casa.pales, pale)
  liberar(casa, pale)
  const pedido = porId(casa.lineasPedido, pale.idLineaPedido)
  // Only a pallet with stock is planned again, since one still in its first run has not been
  // deducted yet. The order is asked after the pallet has left the list, so that it no longer
  // counts.
  if (pedido && pale.Existencias.length && palesSinPlanificar(casa, pedido) > 0)
    planificar(casa, pale.idPunto, pedido.Id, 1)
}
