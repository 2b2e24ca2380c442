/*
 * Records who travels to or works on a repair part, and the ticks of the working day. Each
 * `accion` route reads the workers from the body, finds the part and hands both to a callback,
 * which checks first and then changes the state and the interventions. abrir adds interventions
 * with a null `fin`, and cerrar fills it in. Ticks are stored apart from interventions, but the
 * day cannot be finished while the worker is still active in a part.
 */
import type { DatosParteReparacion } from '@tillora/common/reparaciones'
import type { Datos } from '../../data'
import { porId, siguienteId } from '../../packing/buscar'
import { ahora } from '../../packing/fechas'
import { aceptada, get, post, rechazada, rechazar } from '../../route'
import { abiertas, idsActivos, parteAbierto, parteDe, SERIE, tecnicoDe } from './partes'
import type { Intervencion, ParteReparacion } from './tipos'

type Enviado = Pick<Intervencion, 'idTrabajador' | 'idPuesto'>

const nombreDe = (datos: Datos, id: number) => tecnicoDe(datos, id).Sujeto.NombreCompleto

/**
 * Searches every part for the worker and returns the first match in stored order, or undefined
 * when the worker is free.
 */
const parteEnCursoDe = (datos: Datos, id: number) =>
  datos.partesReparacion.find(parte => idsActivos(parte).includes(id))

/**
 * Runs before anything is changed, so a busy worker rejects the whole request. StartPart passes
 * its own part as `salvoEn`, because people who are still on their way to it count as active
 * there.
 */
function comprobarLibres(datos: Datos, enviados: Enviado[], salvoEn?: ParteReparacion) {
  for (const { idTrabajador } of enviados) {
    const parte = parteEnCursoDe(datos, idTrabajador)
    if (parte && parte !== salvoEn)
      rechazar(`${nombreDe(datos, idTrabajador)} tiene abierto el parte ${SERIE}/${parte.Numero}.`)
  }
}

function comprobarEstado(parte: ParteReparacion, ...estados: ParteReparacion['estado'][]) {
  if (!estados.includes(parte.estado)) rechazar('El estado del parte no lo permite.')
}

/**
 * The state of the part decides the type of the new interventions, so a caller that changes
 * `estado` must do it first. StartRoute sets 'trayecto' and gets travel, while StartPart sets
 * 'enCurso' and gets work.
 */
function abrir(datos: Datos, parte: ParteReparacion, enviados: Enviado[]) {
  const tipo = parte.estado === 'trayecto' ? 'trayecto' : 'trabajo'
  const comun = { tipo, idLinea: parte.idsLinea[0] ?? 0, inicio: ahora(), fin: null } as const
  // Keeps the first start. If StartRoute has already set it, a later StartPart or resume leaves it
  // alone.
  parte.FechaInicio ??= ahora()
  parte.intervenciones.push(...enviados.map(enviado => ({ Id: siguienteId(datos), ...enviado, ...comun })))
}

function cerrar(datos: Datos, parte: ParteReparacion, enviados: Enviado[]) {
  // Every worker is matched before any intervention is closed. If two are sent and only the first
  // is active, the second causes the rejection while the first is still open.
  const suyas = enviados.map(
    ({ idTrabajador }) =>
      abiertas(parte).find(fila => fila.idTrabajador === idTrabajador) ??
      rechazar(`${nombreDe(datos, idTrabajador)} no está activo en este parte.`),
  )
  for (const intervencion of suyas) intervencion.fin = ahora()
}

const accion = (path: string, hacer: (datos: Datos, parte: ParteReparacion, enviados: Enviado[]) => void) =>
  post<DatosParteReparacion>(path, ({ datos, body: { ParteProduccion, Trabajadores } }) => {
    // `Trabajadores` wins when present, and carries no position. The list inside
    // ParteProduccionReal is read only when it is null or undefined; an empty `Trabajadores` does
    // not fall back and is rejected below.
    const enviados =
      Trabajadores?.map(({ Id }) => ({ idTrabajador: Id, idPuesto: null })) ??
      ParteProduccion.ParteProduccionReal?.Trabajadores?.map(({ Trabajador, PuestoTrabajo }) => ({
        idTrabajador: Trabajador.Id,
        idPuesto: PuestoTrabajo?.Id ?? null,
      }))
    if (!enviados?.length) rechazar('No se ha indicado ningún trabajador.')
    hacer(datos, parteAbierto(datos, ParteProduccion.Id), enviados)
    return aceptada()
  })

/**
 * Builds a query that picks worker ids from one part and resolves each through tecnicoDe.
 */
const trabajadores = (path: string, idsDe: (parte: ParteReparacion) => number[]) =>
  get(path, ({ datos, numero }) =>
    idsDe(parteDe(datos, numero('idParteProduccion'))).map(id => tecnicoDe(datos, id)),
  )

const tickajeAbierto = (datos: Datos, id: number) =>
  datos.tickajes.find(({ idTrabajador, fin }) => idTrabajador === id && !fin)

const puedeTerminar = (datos: Datos, id: number) => !!tickajeAbierto(datos, id) && !parteEnCursoDe(datos, id)

export const rutasTrabajo = [
  trabajadores('/FetchExpectedWorkers', parte => parte.idsTrabajador),
  trabajadores('/FetchActiveWorkers', idsActivos),
  trabajadores('/FetchInactiveWorkers', parte =>
    parte.idsTrabajador.filter(id => !idsActivos(parte).includes(id)),
  ),
  get('/FetchWorkPositions', ({ datos }) => datos.puestosTrabajo),

  accion('/StartRoute', (datos, parte, enviados) => {
    comprobarEstado(parte, 'calle')
    comprobarLibres(datos, enviados)
    parte.estado = 'trayecto'
    abrir(datos, parte, enviados)
  }),
  accion('/RegisterRouteChange', (datos, parte, enviados) => {
    // Ends the current leg of these workers and starts another. The state stays 'trayecto', so the
    // new interventions are travel too, and cerrar already requires each worker to be active here.
    comprobarEstado(parte, 'trayecto')
    cerrar(datos, parte, enviados)
    abrir(datos, parte, enviados)
  }),
  accion('/StartPart', (datos, parte, enviados) => {
    comprobarEstado(parte, 'trayecto', 'taller')
    comprobarLibres(datos, enviados, parte)
    // Closes every open intervention of the part, including those of workers not named in the
    // request. It must come before abrir, or the new work would be closed at once. From 'taller'
    // with nothing open, the list is empty and nothing happens.
    cerrar(datos, parte, abiertas(parte))
    parte.estado = 'enCurso'
    abrir(datos, parte, enviados)
  }),
  accion('/RegisterPauseAction', cerrar),
  accion('/RegisterResumeAction', (datos, parte, enviados) => {
    // Pausing leaves `estado` untouched, so resuming continues with travel or work according to
    // the state the part was left in.
    comprobarEstado(parte, 'trayecto', 'enCurso')
    comprobarLibres(datos, enviados)
    abrir(datos, parte, enviados)
  }),

  post<{ idTrabajador: number; idPuestoTrabajo: number }>('/RegisterTickAction', ({ datos, body }) => {
    const { idTrabajador } = body
    // The position is checked first, so an unknown one does not close the running tick.
    const puesto = porId(datos.puestosTrabajo, body.idPuestoTrabajo) ?? rechazar('El puesto no existe.')
    const anterior = tickajeAbierto(datos, idTrabajador)
    if (anterior) anterior.fin = ahora()
    datos.tickajes.push({ idTrabajador, idPuesto: puesto.Id, inicio: ahora(), fin: null })
    return aceptada()
  }),
  get('/CheckWorkerDayCompletion', ({ datos, numero }) =>
    puedeTerminar(datos, numero('idTrabajador')) ? aceptada() : rechazada(''),
  ),
  post<{ idTrabajador: number }>('/FinishLatestTickAction', ({ datos, body: { idTrabajador } }) => {
    // Passing this check guarantees an open tick, which is what the non-null assertion below
    // relies on.
    if (!puedeTerminar(datos, idTrabajador)) rechazar('Hay una intervención abierta, o ningún tickaje.')
    tickajeAbierto(datos, idTrabajador)!.fin = ahora()
    return aceptada()
  }),
]
