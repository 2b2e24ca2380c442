import type {
  IncidenciaMarcaje,
  MarcajeCerco,
  MarcajesPorActividad,
  TiempoTrabajadorEnActividad,
} from '@tillora/common/production/presencia'
import type { Fecha, RespuestaValidacion } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import { ApiModule, asList, resource } from '@/js/services/api'
import { asListOrNone } from '@/js/services/asListOrNone'
import type { Once } from '@/js/services/once'

const { get, post, del } = resource(ApiModule.Presence)

export const callWorkerRecords = (idTrabajador: number, soloJornadaActual: boolean) =>
  asList(get<MarcajeCerco[]>('/ObtenerMarcajesTrabajador', { idTrabajador, soloJornadaActual }))

export const callWorkerRecordsXDate = (idTrabajador: number, fechaConsulta: Fecha) =>
  asListOrNone(get<MarcajeCerco[]>('/ObtenerMarcajesTrabajadorXJornada', { idTrabajador, fechaConsulta }))

export const callRecordsByActivityGroup = (idTrabajador: number, fechaJornada: Fecha) =>
  asListOrNone(
    get<MarcajesPorActividad[]>('/ObtenerResumenMarcajesTrabajador', { idTrabajador, fechaJornada }),
  )

// "Exedidos" is the ERP's spelling.
export const callGetWorkersTimesActivity = (
  idActividadProduccion: number,
  fechaJornada: Fecha,
  obtenerSoloExedidos: boolean,
) =>
  asListOrNone(
    get<TiempoTrabajadorEnActividad[]>('/ObtenerTrabajadoresTiemposActividad', {
      idActividadProduccion,
      fechaJornada,
      obtenerSoloExedidos,
    }),
  )

export const callGetWorkersWithRecordsBetweenDates = (
  idActividadProduccion: number,
  fechaDesde: Fecha,
  fechaHasta: Fecha,
) =>
  asList(
    get<Trabajador[]>('/ObtenerTrabajadoresConMarcajesEntreFechas', {
      idActividadProduccion,
      fechaDesde,
      fechaHasta,
    }),
  )

/** `fechaJornada` is "YYYY-MM-DD HH:mm:ss". */
export const callMarkingIncidents = (idLineaProduccion: number, fechaJornada: string) =>
  asList(get<IncidenciaMarcaje[]>('/ConsultarIncidenciasMarcajes', { idLineaProduccion, fechaJornada }))

/** When some are refused, `tag` has those that were made. */
export const callMakeNewRecordsWorkers = (clockings: MarcajeCerco[]) =>
  post<Once<RespuestaValidacion<MarcajeCerco[]>>>('/Marcajes', {}, clockings)

export const callRemoveWorkerRecord = (
  idTrabajador: number,
  idMarcaje: number,
  idActividadProduccion: number,
) => del<unknown>('/EliminarMarcajeTrabajador', { idTrabajador, idMarcaje, idActividadProduccion })

export const callCaptureServiceRestart = () => post<RespuestaValidacion>('/ReiniciarServicioCapturaMarcajes')
