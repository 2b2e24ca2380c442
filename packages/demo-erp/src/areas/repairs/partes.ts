/*
 * Finds repair jobs and the records they point to, and shapes a job as a list row or as a detail.
 * The route modules begin with parteDe when reading and with parteAbierto when the job must still
 * be unfinished. Both return the stored object, so what a handler writes to it stays. comoFila and
 * comoDetalle build on the same common fields.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { WorkPart, WorkPartDetails, WorkPartItem } from '@tillora/common/reparaciones'
import type { Datos } from '../../data'
import { clienteDe, porId } from '../../packing/buscar'
import { rechazar } from '../../route'
import { ESTADOS, type ParteReparacion } from './tipos'

export const SERIE = 'R'

export const parteDe = (datos: Datos, id = 0) =>
  porId(datos.partesReparacion, id) ?? rechazar('El parte no existe.')

/**
 * FechaFin alone decides whether a job is finished; the estado is not looked at.
 */
export function parteAbierto(datos: Datos, id?: number) {
  const parte = parteDe(datos, id)
  return parte.FechaFin ? rechazar('El parte ya está finalizado.') : parte
}

export const tecnicoDe = (datos: Datos, id: number) =>
  porId(datos.trabajadores, id) ?? rechazar('El trabajador no existe.')

/**
 * Takes for granted that idMaquina points to a stored serial number. Callers destructure the
 * result at once and would fail without it.
 */
export const maquinaDe = (datos: Datos, parte: ParteReparacion) => porId(datos.numerosSerie, parte.idMaquina)!

/**
 * An intervention is open until it has a fin. The list is new but its items are the stored ones,
 * so setting fin on one of them closes it.
 */
export const abiertas = ({ intervenciones }: ParteReparacion) => intervenciones.filter(({ fin }) => !fin)

export const idsActivos = (parte: ParteReparacion) => abiertas(parte).map(({ idTrabajador }) => idTrabajador)

/**
 * The order has no lookup of its own here: its id is the job's plus 500. An unfinished job reports
 * FECHA_VACIA as its end, and the two flags are 1 or 0, not booleans. The first assigned worker
 * counts as the owner.
 */
function camposComunes(datos: Datos, parte: ParteReparacion): WorkPart {
  const estado = ESTADOS[parte.estado]
  const { NumeroSerie, InfoProducto } = maquinaDe(datos, parte)
  return {
    Id_ParteProduccion: parte.Id,
    Id_OrdenProduccion: parte.Id + 500,
    Id_ParteProduccionEstado: estado.Id,
    Codigo_ParteProduccionEstado: estado.Codigo,
    Nombre_ParteProduccionEstado: estado.Nombre,
    Color_ParteProduccionEstado: estado.Color,
    NombreArticulo: InfoProducto.Nombre,
    NumeroSerie,
    Prioridad: parte.Prioridad,
    ObservacionesOrden: parte.observacionesOrden,
    FechaFinalizacionOrden: parte.FechaFin ?? FECHA_VACIA,
    NombreCliente: clienteDe(datos, parte.idCliente).Nombre,
    Id_TrabajadorPropietario: parte.idsTrabajador[0] ?? 0,
    NumeroTrabajadoresActivos: abiertas(parte).length,
    NumeroTrabajadoresPrevistos: parte.idsTrabajador.length,
    TrabajosEnDomicilio: parte.direccion ? 1 : 0,
    TieneIntervencionActiva: abiertas(parte).length ? 1 : 0,
  }
}

/**
 * Needs at least one assigned worker, because the name is that of the first and tecnicoDe refuses
 * when it finds none.
 */
export const comoFila = (datos: Datos, parte: ParteReparacion): WorkPartItem => ({
  ...camposComunes(datos, parte),
  Fecha: parte.Fecha,
  Serie: SERIE,
  Numero: parte.Numero,
  FechaInicio: parte.FechaInicio,
  NombreTrabajadorCompleto: tecnicoDe(datos, parte.idsTrabajador[0]!).Sujeto.NombreCompleto,
  DireccionClienteCompleta: parte.direccion,
  Latitud: parte.coordenadas?.[0] ?? null,
  Longitud: parte.coordenadas?.[1] ?? null,
  Distancia: null,
  FirmaParte: parte.firma,
  FirmaAlbaran: parte.albaran?.firma ?? null,
})

/**
 * The order number follows from the job's: job 5012 belongs to order 12. A job not yet started
 * shows its own date as the start, where the list row leaves the start as it is.
 */
export const comoDetalle = (datos: Datos, parte: ParteReparacion): WorkPartDetails => ({
  ...camposComunes(datos, parte),
  SerieParte: SERIE,
  NumeroParte: parte.Numero,
  SerieOrden: 'OR',
  NumeroOrden: parte.Numero - 5000,
  ObservacionesParte: parte.observacionesParte,
  Id_Articulo: maquinaDe(datos, parte).InfoProducto.Id,
  FechaInicio: parte.FechaInicio ?? parte.Fecha,
})
