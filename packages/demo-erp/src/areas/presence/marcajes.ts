/*
 * Records clockings and reads from them what a worker is doing, on which line and for how long.
 * marcar checks a clocking and adds it; the other functions only read. A clocking stores no end of
 * its own, so times are worked out from the one that follows it. marcajesDeLaJornada decides which
 * clockings belong to a working day, and asignacionesDe and resumenDelDia build on its sorted
 * result.
 */
import type { MarcajeCerco, MarcajesPorActividad } from '@tillora/common/production/presencia'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { lineaDe, porId, siguienteId } from '../../packing/buscar'
import { ahora, enHoraLocal } from '../../packing/fechas'
import { marcajesEnVigor, termina } from '../../packing/personal'
import type { Marcaje } from '../../packing/tipos'
import { rechazar } from '../../route'

export const trabajadorDe = ({ trabajadores }: Datos, id: number) =>
  porId(trabajadores, id) ?? rechazar('El trabajador no existe.')

export const reglaDe = ({ reglasActividad }: Datos, id: number) =>
  reglasActividad.find(({ idActividad }) => idActividad === id)

export function seHaceEn(datos: Datos, idActividad: number, idLinea: number) {
  // A line with a single activity admits just that one, and the rules are not asked. Otherwise
  // idsLinea decides, and a missing rule or list admits every line.
  const unica = datos.actividadUnica.find(fila => fila.idLinea === idLinea)
  return unica
    ? unica.idActividad === idActividad
    : (reglaDe(datos, idActividad)?.idsLinea?.includes(idLinea) ?? true)
}

export const marcajeEnVigor = (datos: Datos, id: number, momento?: string) =>
  marcajesEnVigor(datos, momento).find(({ idTrabajador }) => idTrabajador === id)

export function comoMarcaje(datos: Datos, marcaje: Marcaje) {
  const linea = porId(datos.lineas, marcaje.idLinea)
  return {
    Id: marcaje.Id,
    Trabajador: trabajadorDe(datos, marcaje.idTrabajador),
    LineaProduccion: linea ? { Id: linea.Id, Codigo: linea.Codigo, Nombre: linea.Nombre } : null,
    ActividadProduccion: porId(datos.actividades, marcaje.idActividad) ?? null,
    FechaHora: marcaje.FechaHora,
  } satisfies MarcajeCerco
}

export function marcar(
  datos: Datos,
  { Trabajador, ActividadProduccion, LineaProduccion, ...enviado }: MarcajeCerco,
) {
  const { Id: idTrabajador, Sujeto } = trabajadorDe(datos, Trabajador.Id)
  const actividad =
    porId(datos.actividades, ActividadProduccion?.Id ?? 0) ?? rechazar('La actividad no existe.')
  // Brought to the stored form first, because the check for duplicates below compares texts.
  const FechaHora = enHoraLocal(enviado.FechaHora)
  if (actividad.Codigo === 'NOA') rechazar('No se puede marcar en esta actividad.')
  if (datos.trabajadoresDeBaja.includes(idTrabajador)) rechazar(`${Sujeto.NombreSujeto} está de baja.`)
  if (
    datos.marcajes.some(
      otro =>
        otro.idTrabajador === idTrabajador &&
        otro.idActividad === actividad.Id &&
        otro.FechaHora === FechaHora,
    )
  )
    rechazar('Ya hay un marcaje para la misma actividad, fecha y hora.')

  // A line sent with Id 0 asks to stay on the worker's own line. That is the line of the clocking
  // in force at the given time, or failing that, of the one found without a time. With no line
  // sent, or for PRE and ASE with Id 0, the result is 0.
  const sigueEnSuLinea = LineaProduccion && !LineaProduccion.Id && !['PRE', 'ASE'].includes(actividad.Codigo)
  const suLinea = sigueEnSuLinea
    ? (marcajeEnVigor(datos, idTrabajador, FechaHora) ?? marcajeEnVigor(datos, idTrabajador))?.idLinea
    : 0
  const idLinea = LineaProduccion?.Id ? lineaDe(datos, LineaProduccion.Id).Id : (suLinea ?? 0)
  datos.marcajes.push({ Id: siguienteId(datos), idTrabajador, idActividad: actividad.Id, idLinea, FechaHora })
}

const HORAS_DE_DESCANSO = 8

/** A working day goes on past midnight, until the worker has gone home for the night. */
export function marcajesDeLaJornada({ marcajes }: Datos, id: number, fecha?: string) {
  const suyos = marcajes
    .filter(({ idTrabajador }) => idTrabajador === id)
    .sort((a, b) => a.FechaHora.localeCompare(b.FechaHora))
  let inicio: string | undefined
  // inicio is carried from one clocking to the next, which works only because suyos is sorted.
  // Clockings at 22:00, 02:00 and 06:00 all belong to the day of the first, as no gap reaches 8
  // hours. diff drops fractions, so 7 h 59 min counts as 7.
  return suyos.filter(({ FechaHora }, n) => {
    const anterior = suyos[n - 1]?.FechaHora
    if (!anterior || dayjs(FechaHora).diff(anterior, 'hour') >= HORAS_DE_DESCANSO) inicio = FechaHora
    return dayjs(inicio).isSame(fecha, 'day')
  })
}

/** What a worker is on. Presence stands first, and lasts beside whatever they do. */
export function asignacionesDe(datos: Datos, id: number, momento: string) {
  const actual = marcajeEnVigor(datos, id, momento)
  const esPresencia = ({ idActividad }: Marcaje) => porId(datos.actividades, idActividad)?.Codigo === 'PRE'
  const presencias = marcajesDeLaJornada(datos, id, momento).filter(
    marcaje => marcaje.FechaHora <= momento && esPresencia(marcaje),
  )
  const [ultima] = presencias.slice(-1)
  // Presence clockings alternate between in and out, so an odd number means the worker is still
  // in. The Set avoids giving one clocking twice when presence itself is in force.
  if (presencias.length % 2) return [...new Set([ultima, actual])].flatMap(marcaje => marcaje ?? [])
  return actual && actual !== ultima ? [actual] : []
}

/** An activity lasts until the next clocking; the last one of a day until now, or until that day's end. */
export function resumenDelDia(datos: Datos, idTrabajador: number, fecha?: string) {
  const marcajes = marcajesDeLaJornada(datos, idTrabajador, fecha)
  // Both are texts in the same form, so sorting puts the earlier first: now for today, the end of
  // the day for a past date.
  const [finDelDia] = [ahora(), enHoraLocal(dayjs(fecha).endOf('day'))].sort()
  const resumen = new Map<number, MarcajesPorActividad>()
  let enVigor: Marcaje | undefined

  for (const [n, marcaje] of marcajes.entries()) {
    // Done before the activity is looked up, so that a clocking with an unknown activity still
    // replaces the one before. One that ends something is listed in its row but adds no time.
    enVigor = termina(marcaje, enVigor) ? undefined : marcaje
    const ActividadProduccion = porId(datos.actividades, marcaje.idActividad)
    if (!ActividadProduccion) continue
    const fila: MarcajesPorActividad = resumen.get(marcaje.idActividad) ?? {
      ActividadProduccion,
      TotalTiempo: 0,
      Marcajes: [],
    }
    resumen.set(marcaje.idActividad, fila)
    fila.Marcajes.push(comoMarcaje(datos, marcaje))
    // A working day may run past midnight. A last clocking at 01:00 then lies after finDelDia for
    // a past date, and the maximum with 0 keeps the difference from being taken off the total.
    if (enVigor)
      fila.TotalTiempo += Math.max(
        0,
        dayjs(marcajes[n + 1]?.FechaHora ?? finDelDia).diff(marcaje.FechaHora, 'minute'),
      )
  }
  return [...resumen.values()]
}
