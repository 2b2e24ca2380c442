/*
 * Moves boxes between pallets, either as they are (a transfer) or repacked as another product or
 * packaging, and can undo a transfer. `registrarMovimientos` handles each record in turn: it takes
 * the goods from the source, adds them to the destination, reserves them for an order if one is
 * given, and writes the movement. Goods leave a pallet through `tomarDe`, which keeps the
 * reservations in step. Changes are made directly in `datos`, so a rejection halfway leaves the
 * earlier steps in place unless the caller tries the work on a copy first.
 */
import { TipoMovimientoPicking } from '@tillora/common/traceability/enumeradosTA'
import type { InfoPicking } from '@tillora/common/traceability/picking'
import type { Datos } from '../../data'
import {
  articuloDe,
  cajasDelPale,
  kilosPorEnvase,
  lineaPedidoDe,
  paleDe,
  porId,
  quitar,
  siguienteId,
  sumar,
  ubicacionDe,
} from '../../packing/buscar'
import { envasesDe, type Mercancia } from '../../packing/existencias'
import { ahora } from '../../packing/fechas'
import { anadirMercancias, tomarEnvases, type Toma } from '../../packing/mercancias'
import { crearPale } from '../../packing/pales'
import { reservasDelPale } from '../../packing/reservas'
import type { Pale } from '../../packing/tipos'
import { rechazar } from '../../route'

/** Goods that went from one pallet to another. */
export interface MovimientoPicking {
  Id: number
  tipo: TipoMovimientoPicking
  usuario: string
  Fecha: string
  /**
   * For a repacking this is the pallet named in the record, while the goods are taken from the
   * pallets listed in `MercanciaAReprocesar`.
   */
  idOrigen: number
  idDestino: number
  /** As they arrived. */
  mercancias: Mercancia[]
  /**
   * Lets an undo return exactly the boxes that moved. Empty for a repacking.
   */
  idsCajas: number[]
  /** Both 0 without an order. */
  idLineaPedido: number
  /**
   * Lets the movement be found from its reservation when that is removed.
   */
  idReserva: number
}

export const envasesMovidos = (mercancias: Mercancia[]) => sumar(mercancias, ({ envases }) => envases)

/** No pallet stays reserved for more boxes than it holds. */
function tomarDe(datos: Datos, pale: Pale, toma: Toma) {
  const tomadas = tomarEnvases(datos, pale, toma)
  // Counted after the take, then handed out in list order, so later reservations shrink first. A
  // pallet of 100 boxes with reservations of 60 and 40 that loses 30 has 70 left: the first keeps
  // 60 and the second drops to 10. One that reaches 0 is removed.
  let libres = envasesDe(pale)
  for (const reserva of reservasDelPale(datos, pale.Id)) {
    reserva.envases = Math.min(reserva.envases, libres)
    libres -= reserva.envases
    if (!reserva.envases) quitar(datos.reservas, reserva)
  }
  return tomadas
}

/** The line that loses the boxes has that many more pallets to make, where it is planned. */
function replanificar(datos: Datos, idLinea: number | undefined, envases: number) {
  // Without an origin line nothing matches and nothing changes. If the line is planned at several
  // points, only the first plan found grows.
  const planificacion = datos.planificaciones.find(({ idLineaPedido }) => idLineaPedido === idLinea)
  if (!planificacion) return
  const { envasado } = lineaPedidoDe(datos, planificacion.idLineaPedido)
  // Rounded up to whole pallets: 50 boxes at 40 per pallet add 2.
  planificacion.CantidadPalet += Math.ceil(envases / envasado.EnvasesPorPale)
}

function nuevoPale(datos: Datos, { InfoNuevoPale: info, ConfeccionReprocesado: confeccion }: InfoPicking) {
  // The pallet type and location come from the new pallet's own data when it has a type, and
  // otherwise from the repacking data.
  const { TipoPale, Ubicacion } =
    info && 'TipoPale' in info
      ? info
      : { TipoPale: confeccion?.Pale, Ubicacion: confeccion?.UbicacionDestino }
  return {
    tipoPale: articuloDe(datos, TipoPale?.Id ?? 0, 'Palet'),
    pale: crearPale(datos, { Ubicacion: ubicacionDe(datos, Ubicacion?.Id ?? 0) }),
  }
}

function traspasar(datos: Datos, info: InfoPicking, destino: Pale) {
  const origen = paleDe(datos, info.UnidadContenedoraOrigen.Id)
  const nombradas = info.UnidadContenedoraOrigen.ArticulosElaborados ?? []
  if (origen === destino) rechazar('El palé de origen y el de destino son el mismo.')
  // Naming boxes is optional, but once any are named there must be as many as are moved.
  if (nombradas.length && nombradas.length !== info.NumeroEnvasesTraspaso)
    rechazar('Las cajas indicadas no coinciden con la cantidad.')
  const suyas = cajasDelPale(datos, origen.Id)
  const cajas = nombradas.map(
    ({ Id, CodigoBarras }) => porId(suyas, Id) ?? rechazar(`La caja ${CodigoBarras} no está en el palé.`),
  )

  // The checks stand above this call because it already changes the source pallet.
  const mercancias = tomarDe(datos, origen, { envases: info.NumeroEnvasesTraspaso })
  // A source that ends up empty gives up all its boxes, named or not. Otherwise only the named
  // ones move, and if none were named no box record changes pallet.
  const movidas = origen.Existencias.length ? cajas : suyas
  for (const caja of movidas) caja.idPale = destino.Id
  return { mercancias, idsCajas: movidas.map(({ Id }) => Id) }
}

/** The new boxes go under the first batch that was taken. */
function reprocesar(datos: Datos, { MercanciaAReprocesar, ConfeccionReprocesado: confeccion }: InfoPicking) {
  const Producto = articuloDe(datos, confeccion?.Producto?.Id ?? 0, 'Producto')
  const Envase = articuloDe(datos, confeccion?.Envase?.Id ?? 0, 'Envase')
  // `||` rejects 0 as well as a missing value.
  const envases = confeccion?.EnvasesPorPale || rechazar('Faltan los envases por palé.')
  // Every listed row is taken from its pallet, although only the first batch is kept. Rows with 0
  // boxes are dropped beforehand so that they cannot supply that batch.
  const [primera] = (MercanciaAReprocesar ?? [])
    .filter(({ NumeroEnvases }) => NumeroEnvases)
    .flatMap(({ IdUnidadLogistica, IdPartida, NumeroEnvases }) =>
      tomarDe(datos, paleDe(datos, IdUnidadLogistica), { envases: NumeroEnvases, idPartida: IdPartida }),
    )
  if (!primera) rechazar('No hay mercancía que reprocesar.')
  // The weight is worked out anew from the packaging: 40 boxes of 5 kilos give 200, whatever was
  // taken.
  const kilos = envases * kilosPorEnvase(datos, Producto.Id, Envase.Id)
  return { mercancias: [{ Producto, Envase, Partida: primera.Partida, envases, kilos }], idsCajas: [] }
}

/** Gives the new pallet, which all the records that ask for one share. */
export function registrarMovimientos(
  datos: Datos,
  usuario: string,
  infos: InfoPicking[],
  replanifica: boolean,
) {
  let nuevo: ReturnType<typeof nuevoPale> | undefined
  for (const info of infos.filter(({ NumeroEnvasesTraspaso }) => NumeroEnvasesTraspaso)) {
    // Created by the first record that asks for it, whose type and location then hold for the
    // rest.
    if (info.InfoNuevoPale) nuevo ??= nuevoPale(datos, info)
    const destino = info.InfoNuevoPale ? nuevo!.pale : paleDe(datos, info.UnidadContenedoraDestino?.Id ?? 0)
    const esTraspaso = info.TipoMovimiento === TipoMovimientoPicking.TRASPASO
    const movido = esTraspaso ? traspasar(datos, info, destino) : reprocesar(datos, info)
    anadirMercancias(datos, destino, movido.mercancias, nuevo?.tipoPale)

    const idOrigen = info.UnidadContenedoraOrigen.Id
    // `&&` passes the 0 of a missing order on to both ids, so no reservation is made.
    const idLineaPedido = info.LineaPedidoVenta.Id && lineaPedidoDe(datos, info.LineaPedidoVenta.Id).Id
    const idReserva = idLineaPedido && siguienteId(datos)
    if (idReserva)
      datos.reservas.push({
        Id: idReserva,
        idPale: destino.Id,
        idLineaPedido,
        envases: envasesMovidos(movido.mercancias),
        idPaleOrigen: esTraspaso ? idOrigen : 0,
      })
    datos.movimientosPicking.push({
      Id: siguienteId(datos),
      tipo: info.TipoMovimiento,
      usuario,
      Fecha: ahora(),
      idOrigen,
      idDestino: destino.Id,
      ...movido,
      idLineaPedido,
      idReserva,
    })

    // A transfer has no list of goods to repack, so the record itself serves as the single take.
    const tomas = info.MercanciaAReprocesar ?? [{ ...info, NumeroEnvases: info.NumeroEnvasesTraspaso }]
    if (replanifica)
      for (const toma of tomas) replanificar(datos, toma.LineaPedidoVentaOrigen?.Id, toma.NumeroEnvases)
  }
  return nuevo?.pale
}

export function deshacerTraspaso(datos: Datos, movimiento: MovimientoPicking) {
  if (movimiento.tipo !== TipoMovimientoPicking.TRASPASO) rechazar('Un reprocesado no se puede deshacer.')
  const origen = paleDe(datos, movimiento.idOrigen)
  const destino = paleDe(datos, movimiento.idDestino)
  // Taken back by batch and through `tomarDe`, so reservations on the destination shrink to what
  // it still holds.
  for (const { envases, Partida } of movimiento.mercancias)
    anadirMercancias(datos, origen, tomarDe(datos, destino, { envases, idPartida: Partida?.Id }))
  // A box that has since gone to a third pallet is not on the destination any more and stays where
  // it is.
  for (const caja of cajasDelPale(datos, destino.Id))
    if (movimiento.idsCajas.includes(caja.Id)) caja.idPale = origen.Id
  quitar(datos.movimientosPicking, movimiento)
}
