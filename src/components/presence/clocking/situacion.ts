import { findRecord, sameRecord, type ConId } from '@tillora/common/entidad'
import type { Asignacion, MarcajeCerco, TrabajadorAFecha } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import { useParamRef } from '@tillora/params'
import { callTrabajadoresAFecha } from '@/js/services/presence/workers'
import { idGrupo } from '@/js/stores/entorno'
import { formatDate, isSameDay } from '@/js/utils/date'
import { fechaHoraOf, instantOf, momentAtTap, precedes, type Moment } from './marcaje'

/** What a worker is on. */
export interface Situacion extends Asignacion {
  Trabajador: Trabajador
  /** What they were on at a time gone by, after which they may have clocked again. */
  atThatTime?: Asignacion[]
}

/** The first one stands for a worker in rows and filters. */
export const asignacionOf = ({ TrabajadorElementoProduccion }: TrabajadorAFecha) =>
  TrabajadorElementoProduccion[0]

/** The worker was read before an earlier time was chosen, and at that time was not on what they have begun since. */
export const withoutLater = <Worker extends TrabajadorAFecha>(
  worker: Worker,
  instant: Date | null,
): Worker => ({
  ...worker,
  TrabajadorElementoProduccion: worker.TrabajadorElementoProduccion.filter(
    asignacion => !precedes(instant, asignacion),
  ),
})

/** One for each assignment: presence may stand beside what the worker does, and before it. */
export function situacionesOf(worker: TrabajadorAFecha): Situacion[] {
  const asignaciones: Asignacion[] = worker.TrabajadorElementoProduccion
  return (asignaciones.length ? asignaciones : [{}]).map(asignacion => ({
    ...asignacion,
    Trabajador: worker,
    atThatTime: [asignacion],
  }))
}

/** With its day, unless that is today: whoever has forgotten to clock out may be at home. */
export const startTextOf = ({ FechaInicio }: Asignacion = {}) =>
  formatDate(FechaInicio, FechaInicio && !isSameDay(FechaInicio, new Date()) ? 'DD/MM HH:mm' : 'HH:mm')

/** Nothing for the clock's own. */
export function momentText(moment: Moment) {
  if (moment.running === 'dayAndTime') return ''
  const instant = instantOf(moment)
  if (moment.running === 'time') return formatDate(instant, 'DD/MM')
  return instant ? startTextOf({ FechaInicio: fechaHoraOf(instant) }) : ''
}

/** Without a line it may be any: the ERP does not always tell it. */
export const isOn = (
  now: Asignacion | MarcajeCerco,
  actividad?: ConId | null,
  linea?: Partial<ConId> | null,
) =>
  sameRecord(actividad, now.ActividadProduccion) &&
  (!linea?.Id || !now.LineaProduccion?.Id || sameRecord(linea, now.LineaProduccion))

/** What a clocking begins. Without an activity it ends whatever each worker is on. */
export interface Beginning {
  actividad?: ConId | null
  linea?: ConId | null
}

/** Undefined for who is not on it. */
export const asignacionOn = (asignaciones: Asignacion[], { actividad, linea }: Beginning) =>
  asignaciones.find(asignacion => isOn(asignacion, actividad, linea))

/** Whom a text or a code finds, with what they are on at that moment. */
export async function callWorkersAt(text: string, moment: Moment) {
  const { day, time, isDayNewer } = momentAtTap(moment)
  const at = formatDate(day, 'DD/MM/YYYY') + (isDayNewer ? '  ' : ' ') + time
  const found = await callTrabajadoresAFecha(
    `code:${text}`,
    at,
    idGrupo(),
    useParamRef('PrefijoTrabajadoresAlmacen').value ?? '',
  )
  // Who is on nothing may come without the list.
  return found.map(worker => ({
    ...worker,
    TrabajadorElementoProduccion: worker.TrabajadorElementoProduccion ?? [],
  }))
}

/** What the worker was on at that second. */
export async function callAsignacionesAt({ Id, Codigo }: Trabajador, instant: Date) {
  const found = await callWorkersAt(Codigo, { day: instant, time: formatDate(instant, 'H:mm:ss') })
  return findRecord(found, { Id })?.TrabajadorElementoProduccion ?? []
}
