/*
 * Answers the clock-in requests of the demo: marks, access devices, the pairing of lines with
 * activities, and a worker search by card, number or name. Handlers read and change the shared
 * datos object directly, and leave the rules of marking to ./marcajes. A refusal goes out through
 * rechazar, and the lines after it count on it not returning. Both route lists get their prefix
 * from below and then pass through lowerCase.
 */
import type {
  DispositivoAcceso,
  IncidenciaMarcaje,
  MarcajeCerco,
  TiempoTrabajadorEnActividad,
  TrabajadorAFecha,
} from '@tillora/common/production/presencia'
import dayjs from 'dayjs'
import { porId, quitar } from '../../packing/buscar'
import { ahora, enHoraLocal } from '../../packing/fechas'
import { filtrar, type Procedimientos } from '../../procedure'
import { below, del, get, invalida, lowerCase, post, rechazar, valida, veredictoDe } from '../../route'
import {
  asignacionesDe,
  comoMarcaje,
  marcajesDeLaJornada,
  marcar,
  reglaDe,
  resumenDelDia,
  seHaceEn,
} from './marcajes'

/** That there are none is told by a refusal. */
const siHay = <Fila>(filas: Fila[]) => (filas.length ? filas : rechazar('No hay datos.'))

const marcajes = [
  post<MarcajeCerco[]>('/Marcajes', ({ datos, body }) => {
    // Marks are tried one by one, and a refused one does not undo or stop the others. With three
    // marks and the second refused, the reply carries the second's verdict while tag lists the
    // first and third.
    const veredictos = body.map(marcaje => veredictoDe(() => marcar(datos, marcaje)))
    // Verdicts keep the order of the body, so the index pairs each mark with its own.
    const tag = body.filter((_, n) => veredictos[n]?.valor)
    // The first refusal decides the reply. With none, or with an empty body, it is valida().
    return { ...(veredictos.find(({ valor }) => !valor) ?? valida()), tag }
  }),
  del('/EliminarMarcajeTrabajador', ({ datos, numero }) => {
    const marcaje = porId(datos.marcajes, numero('idMarcaje'))
    // A mark of another worker gets the same answer as a missing one, since both fail this
    // comparison.
    if (marcaje?.idTrabajador !== numero('idTrabajador')) rechazar('El marcaje ya no existe.')
    quitar(datos.marcajes, marcaje)
    return invalida('')
  }),
  get('/ObtenerMarcajesTrabajadorXJornada', ({ datos, query, numero }) =>
    siHay(marcajesDeLaJornada(datos, numero('idTrabajador'), query.fechaConsulta)).map(fila => {
      // Seconds are dropped from the time shown: 07:00:42 is answered as 07:00. The stored mark
      // keeps them.
      const { Id, ActividadProduccion, FechaHora } = comoMarcaje(datos, fila)
      return { Id, ActividadProduccion, FechaHora: enHoraLocal(dayjs(FechaHora).startOf('minute')) }
    }),
  ),
  get('/ObtenerResumenMarcajesTrabajador', ({ datos, query, numero }) =>
    siHay(resumenDelDia(datos, numero('idTrabajador'), query.fechaJornada)),
  ),
  get('/ObtenerTrabajadoresTiemposActividad', ({ datos, query, numero }) => {
    const idActividad = numero('idActividadProduccion')
    // 0 means that the activity has no limit.
    const maximo = reglaDe(datos, idActividad)?.minutosPermitidos ?? 0
    // When only excesses are asked for, the total must be above the limit: with 20 allowed, 20 is
    // left out and 30 stays. An activity without a limit then yields no rows, which siHay turns
    // into a refusal.
    return siHay(
      datos.trabajadores
        .flatMap(Trabajador =>
          resumenDelDia(datos, Trabajador.Id, query.fechaJornada)
            .filter(({ ActividadProduccion }) => ActividadProduccion.Id === idActividad)
            .map(({ TotalTiempo }): TiempoTrabajadorEnActividad => ({
              Id: Trabajador.Id,
              Trabajador,
              TotalTiempo,
              TotalTiempoMaximoPermitido: maximo,
            })),
        )
        .filter(
          ({ TotalTiempo }) => query.obtenerSoloExedidos !== 'true' || (maximo && TotalTiempo > maximo),
        ),
    )
  }),
  get('/ConsultarIncidenciasMarcajes', ({ datos, numero }) =>
    datos.incidenciasMarcaje
      .filter(({ idLinea }) => idLinea === numero('idLineaProduccion'))
      .map(({ Id, idTrabajador, Descripcion }): IncidenciaMarcaje => ({
        Id,
        Trabajador: { Id: idTrabajador },
        Descripcion,
      })),
  ),
]

const dispositivos = [
  get('/DispositivosAcceso', ({ datos }) => datos.dispositivosAcceso),
  post<DispositivoAcceso[]>('/DispositivosAcceso', ({ datos, body }) => {
    // All changes are checked before the first is made, so one refused device leaves the others as
    // they were.
    const cambios = body.map(({ Id, Nombre, ActividadProduccion }) => {
      const dispositivo = porId(datos.dispositivosAcceso, Id)
      // An unknown device is refused here too, which is what lets the code below use it without a
      // check.
      if (!dispositivo?.PermiteCambioActividad) rechazar(`${Nombre} no permite cambiar de actividad.`)
      // The stored activity is assigned, not the one sent in the body.
      const actividad =
        porId(datos.actividades, ActividadProduccion?.Id ?? 0) ?? rechazar('La actividad no existe.')
      return { dispositivo, actividad }
    })
    for (const { dispositivo, actividad } of cambios) dispositivo.ActividadProduccion = actividad
    return valida()
  }),
  post('/ReiniciarServicioCapturaMarcajes', ({ datos }) => {
    datos.reiniciosDeCaptura.push(ahora())
    return valida()
  }),
]

export const rutasPresencia = below('/api/Presencia', [...marcajes, ...dispositivos]).map(lowerCase)

/**
 * The first two routes ask seHaceEn the same question from opposite sides. It takes the activity
 * first and the line second.
 */
export const rutasProduccion = below('/api/Produccion', [
  get('/ObtenerActividadesProduccionAutorizadasXLineaProduccion', ({ datos, numero }) =>
    datos.actividades.filter(({ Id }) => seHaceEn(datos, Id, numero('idLineaProduccion'))),
  ),
  get('/ObtenerLineasProduccionXActividad', ({ datos, numero }) =>
    datos.lineas.filter(({ Id }) => seHaceEn(datos, numero('idActividadProduccion'), Id)),
  ),
  get('/RecalcularProduccionTrabajadores', ({ datos, query, numero }) => {
    datos.recalculosDeJornada.push({ idLinea: numero('idLineaProduccion'), desde: query.fechaJornada ?? '' })
    return valida()
  }),
]).map(lowerCase)

export const procedimientosPresencia: Procedimientos = {
  /** A worker's number or card finds that worker; any other text is looked for in the names. */
  APPTRAZABILIDAD_TrabajadorElementoProduccionAFecha({ datos, parametro }) {
    // The prefix goes only from the start of the text: code:54001 is looked up as 54001.
    const texto = parametro('filtro').replace(/^code:/, '')
    // Day, month and year are turned round before parsing: 1/2/2030 08:00 becomes 2030-2-1 08:00.
    // Text in another form passes unchanged.
    const momento = enHoraLocal(parametro('Momento').replace(/^(\d+)\/(\d+)\/(\d+) +/, '$3-$2-$1 '))
    // Stays undefined when no card matches, and then the comparison of Id below finds nobody.
    const deTarjeta = datos.tarjetasTrabajador.find(({ tarjeta }) => tarjeta === texto)?.idTrabajador
    const exactos = datos.trabajadores.filter(({ Id, Codigo }) => Codigo === texto || Id === deTarjeta)
    // Used only when no number or card matched.
    const porNombre = filtrar(datos.trabajadores, `q:${texto}`, ({ Sujeto }) => ({
      Nombre: Sujeto.NombreSujeto,
    }))

    return siHay(exactos.length ? exactos : porNombre).map((trabajador): Partial<TrabajadorAFecha> => {
      const asignaciones = asignacionesDe(datos, trabajador.Id, momento)
        .map(fila => comoMarcaje(datos, fila))
        .map(({ FechaHora, LineaProduccion, ActividadProduccion }) => ({
          FechaInicio: FechaHora,
          LineaProduccion,
          ActividadProduccion,
        }))
      const TrabajadorElementoProduccion = asignaciones.length ? asignaciones : undefined
      // The empty list of groups comes first so that a worker's own groups replace it.
      return { GruposTrabajadores: [], ...trabajador, TrabajadorElementoProduccion }
    })
  },
}
