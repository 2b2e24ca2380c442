/*
 * Finds unfinished repair jobs for the production screens, and starts and ends the time workers
 * spend on them. A job is shown as a ParteProduccion, with its interventions as the workers of the
 * real production. Starting checks everything before it changes the job, and ending works from the
 * id of the intervention alone.
 */
import type { ParteProduccion } from '@tillora/common/production/parte'
import type { Datos } from '../../data'
import { clienteDe, lineaDe, porId, siguienteId } from '../../packing/buscar'
import { ahora } from '../../packing/fechas'
import { get, lowerCase, post, rechazar, valida } from '../../route'
import { abiertas, idsActivos, parteAbierto, SERIE, tecnicoDe } from './partes'
import type { ParteReparacion } from './tipos'

const codigoDe = ({ Numero }: ParteReparacion) => `PR${Numero}`

const comoParteProduccion = (datos: Datos, parte: ParteReparacion): ParteProduccion => ({
  Id: parte.Id,
  Serie: SERIE,
  Numero: parte.Numero,
  Codigo: codigoDe(parte),
  Descripcion: parte.observacionesOrden,
  Sujeto: clienteDe(datos, parte.idCliente).Sujeto,
  LineasProduccion: parte.idsLinea.map(id => ({ LineaProduccion: lineaDe(datos, id) })),
  ParteProduccionReal: {
    Trabajadores: parte.intervenciones.map(({ Id, idTrabajador, idLinea, fin }) => ({
      Id,
      Trabajador: tecnicoDe(datos, idTrabajador),
      LineaProduccion: lineaDe(datos, idLinea || 56),
      EnCurso: !fin,
    })),
  },
})

/**
 * The search text is put in upper case and looked for inside a text such as R/5012 PR5012, so
 * r/50, pr5012 and 5012 all find that job. An empty search gives all unfinished jobs.
 */
export const rutasIntervenciones = [
  get('/ParteProduccionBuqueda', ({ datos, query: { cadenaBusqueda = '' } }) =>
    datos.partesReparacion
      .filter(parte => !parte.FechaFin)
      .filter(parte => `${SERIE}/${parte.Numero} ${codigoDe(parte)}`.includes(cadenaBusqueda.toUpperCase()))
      .map(parte => comoParteProduccion(datos, parte)),
  ),

  get('/ParteProduccionXTrabajadorActivo', ({ datos, numero }) =>
    datos.partesReparacion
      .filter(parte => idsActivos(parte).includes(numero('idTrabajador')))
      .map(parte => comoParteProduccion(datos, parte)),
  ),

  lowerCase(
    post('/IntervencionTrabajadorXParteProduccionIniciar', ({ datos, numero }) => {
      const parte = parteAbierto(datos, numero('idParteProduccion'))
      const idTrabajador = tecnicoDe(datos, numero('idTrabajador')).Id
      const idLinea = numero('idLineaProduccion')
      if (!parte.idsLinea.includes(idLinea)) rechazar('La línea no es del parte.')
      // Looks at this job only; the same worker may be active on another one.
      if (idsActivos(parte).includes(idTrabajador)) rechazar('El trabajador ya está activo en el parte.')
      // Takes a valued job back to work in progress, and FinishPart will refuse it until it is
      // valued again.
      parte.estado = 'enCurso'
      // Keeps the first start when work is taken up again later.
      parte.FechaInicio ??= ahora()
      parte.intervenciones.push({
        Id: siguienteId(datos),
        idTrabajador,
        idLinea,
        idPuesto: null,
        tipo: 'trabajo',
        inicio: ahora(),
        fin: null,
      })
      return valida()
    }),
  ),

  lowerCase(
    post('/IntervencionTrabajadorXParteProduccionFinalizar', ({ datos, numero }) => {
      // The id is that of the intervention, not of the job, so open ones are searched across all
      // jobs. One already ended is not among them and is refused, which protects its end time.
      const intervencion =
        porId(datos.partesReparacion.flatMap(abiertas), numero('idParteProduccionRealTrabajador')) ??
        rechazar('La intervención no está en curso.')
      intervencion.fin = ahora()
      return valida()
    }),
  ),
]
