/*
 * Lists stock and moves it between locations, and lends its lookups to purchases and sales.
 * `acumulados` reads the current stock through a filter, and the procedures add the emptied rows
 * to it. `rutaMovimiento` checks the destination and all quantities first, then moves loose goods
 * one by one and whole pallets through `llevarPale`.
 */
import type { AcumuladoExistencias, ExistenciaDeLista } from '@tillora/common/warehouse/acumulado'
import type { Datos } from '../../data'
import {
  comoAcumulado,
  comprobarToma,
  moverExistencia,
  moverPale,
  todasLasExistencias,
  type Existente,
} from '../../packing/almacen'
import { redondear, ubicacionDe } from '../../packing/buscar'
import { liberar, reservasDelPale } from '../../packing/reservas'
import type { Pale, Ubicacion } from '../../packing/tipos'
import type { Procedimientos } from '../../procedure'
import { aceptada, post, rechazar } from '../../route'

/**
 * The default depends on the warehouse of `donde`, so an article can have none in one warehouse
 * and one in another. Without a location the result is null.
 */
export const ubicacionPorDefecto = (
  { ubicacionesPorDefecto }: Datos,
  idArticulo: number,
  donde: Ubicacion | null,
) =>
  ubicacionesPorDefecto.find(
    fila => fila.idArticulo === idArticulo && fila.Ubicacion.Almacen.Id === donde?.Almacen.Id,
  )?.Ubicacion ?? null

export const acumulados = (datos: Datos, filtro: (existente: Existente) => boolean): AcumuladoExistencias[] =>
  todasLasExistencias(datos)
    .filter(filtro)
    .map(existente => ({
      ...comoAcumulado(existente),
      UbicacionDefectoArticulo: ubicacionPorDefecto(datos, existente.linea.Articulo.Id, existente.Ubicacion),
    }))

/** What has lain there before stays listed, with 0. */
export const conAgotadas = <Fila extends AcumuladoExistencias>(filas: Fila[]): Fila[] =>
  filas.flatMap(fila => [{ ...fila, Id: -fila.Id, Cantidad: 0 }, fila])

/** Inside a list the stock lines have no id. */
export const anidadas = (filas: AcumuladoExistencias[]): ExistenciaDeLista[] =>
  conAgotadas(filas).map(({ Id, ...fila }) => fila)

/**
 * Stands in for the id that nested rows lack. The quantity is left out, since it may have changed
 * after the list was sent.
 */
const claveDe = ({ Articulo, Partida, Lote, NumeroSerie, UnidadContenedora, Ubicacion }: ExistenciaDeLista) =>
  [Articulo.Id, Partida?.Id, Lote?.Id, NumeroSerie, UnidadContenedora?.Id, Ubicacion?.Id].join()

/**
 * The row with 0 that `conAgotadas` adds has the same key as the real one, so either leads to the
 * real stock line. If several lines share a key, the first is taken.
 */
export function idDeAnidada(datos: Datos, existencia: ExistenciaDeLista) {
  const clave = claveDe(existencia)
  const fila = acumulados(datos, () => true).find(fila => claveDe(fila) === clave)
  return fila?.Id ?? rechazar('La existencia ya no está en el almacén.')
}

/**
 * Gives the location for an id, but rejects a blocked one, so call it before moving anything.
 */
export function destinoDe(datos: Datos, id: number) {
  const ubicacion = ubicacionDe(datos, id)
  const bloqueo = datos.ubicacionesBloqueadas.find(({ idUbicacion }) => idUbicacion === id)
  if (bloqueo) rechazar(`La ubicación ${ubicacion.Codigo} está bloqueada: ${bloqueo.motivo}.`)
  return ubicacion
}

export const procedimientosExistencias: Procedimientos = {
  APPTRAZABILIDAD_ReservasXIdUnidadLogistica: ({ datos, parametro }) =>
    reservasDelPale(datos, Number(parametro('IdUL'))),

  // Joins what lies on the pallet with its accessories, found by serial number wherever they are.
  APPTRAZABILIDAD_AcumuladoExistenciasXAnsDetalle({ datos, parametro }) {
    const id = Number(parametro('IdANS'))
    const accesorios = datos.accesoriosDePale.filter(({ idPale }) => idPale === id)
    return conAgotadas(
      acumulados(
        datos,
        ({ pale, linea }) =>
          pale?.Id === id || accesorios.some(fila => fila.NumeroSerie === linea.NumeroSerie),
      ),
    )
  },

  APPTRAZABILIDAD_AcumuladoExistenciasXArticuloDetalle: ({ datos, parametro }) =>
    conAgotadas(acumulados(datos, ({ linea }) => linea.Articulo.Id === Number(parametro('IdArticulo')))),

  APPTRAZABILIDAD_AcumuladoExistenciasXPartidaDetalle: ({ datos, parametro }) =>
    conAgotadas(acumulados(datos, ({ linea }) => linea.Partida?.Id === Number(parametro('IdPartida')))),
}

/** The pallet goes with what was chosen of it; the rest stays loose where it stood. */
function llevarPale(datos: Datos, pale: Pale, cantidades: Map<number, number>, destino: Ubicacion) {
  // A pallet without a location has no place to leave the rest, so that goes to the destination.
  const origen = pale.Ubicacion ? ubicacionDe(datos, pale.Ubicacion.Id) : destino
  // Loops over a copy, so that rows leaving the pallet on the way cannot make it skip others.
  for (const { Id, Cantidad } of [...pale.Existencias]) {
    // Of a row of 500 with 200 chosen, 300 stay behind. A row that was not chosen counts as 0 and
    // stays whole.
    const resto = redondear(Cantidad - (cantidades.get(Id) ?? 0))
    if (resto > 0) moverExistencia(datos, Id, resto, origen)
  }
  moverPale(datos, pale, destino)
  liberar(datos, pale)
}

export const rutaMovimiento = post<AcumuladoExistencias[]>(
  '/Ubicaciones/MovementMerchandiseChangeLocation',
  ({ datos, body, numero }) => {
    // If an id comes twice, its last quantity counts.
    const cantidades = new Map(body.map(({ Id, Cantidad }) => [Id, Cantidad]))
    if (!cantidades.size) rechazar('No hay mercancía que mover.')
    const destino = destinoDe(datos, numero('IdLocationDestination'))
    // All quantities are checked before the first move, so one that cannot be taken stops the
    // request with nothing moved.
    const tomas = [...cantidades].map(([id, cantidad]) => ({
      ...comprobarToma(datos, id, cantidad),
      cantidad,
    }))

    // A pallet travels as a whole only if its own pallet article is among the chosen rows. The set
    // keeps it from being moved twice.
    const pales = new Set(
      tomas.flatMap(({ linea, pale }) => (pale && linea.Articulo.TipoArticulo === 'Palet' ? pale : [])),
    )
    // Rows on a travelling pallet are left to `llevarPale`; moving them here as well would take
    // them off it. Goods chosen without their pallet leave it and move alone.
    for (const { linea, pale, cantidad } of tomas)
      if (!pale || !pales.has(pale)) moverExistencia(datos, linea.Id, cantidad, destino)
    for (const pale of pales) llevarPale(datos, pale, cantidades, destino)
    return aceptada()
  },
)
