import { findRecord, sameRecord, type ConId } from '@tillora/common/entidad'
import type { Asignacion, MarcajeCerco, TrabajadorAFecha } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import { useParamRef } from '@tillora/params'
import { callTrabajadoresAFecha } from '@/js/services/presence/workers'
import { idGrupo } from '@/js/stores/entorno'
import { formatDate, isSameDay } from '@/js/utils/date'
import { fechaHoraOf, instantOf, momentAtTap, type Moment } from './marcaje'

/** What a worker is on. */
export interface Situacion extends Asignacion {
  Trabajador: Trabajador
  /** What they were on at a time gone by, after which they may have clocked again. */
  atThatTime?: Asignacion[]
}

/** Only a worker's first assignment counts. */
export const asignacionOf = ({ TrabajadorElementoProduccion }: TrabajadorAFecha) =>
  TrabajadorElementoProduccion?.[0]

export function situacionOf(worker: TrabajadorAFecha): Situacion {
  const asignacion = asignacionOf(worker) ?? {}
  return { ...asignacion, Trabajador: worker, atThatTime: [asignacion] }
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

export const isOn = (
  now: Asignacion | MarcajeCerco | undefined,
  actividad: ConId | null,
  linea?: Partial<ConId> | null,
) =>
  sameRecord(actividad, now?.ActividadProduccion) && (!linea?.Id || sameRecord(linea, now?.LineaProduccion))

/** Whom a text or a code finds, with what they are on at that moment. */
export function callWorkersAt(text: string, moment: Moment) {
  const { day, time, isDayNewer } = momentAtTap(moment)
  const at = formatDate(day, 'DD/MM/YYYY') + (isDayNewer ? '  ' : ' ') + time
  return callTrabajadoresAFecha(
    `code:${text}`,
    at,
    idGrupo(),
    useParamRef('PrefijoTrabajadoresAlmacen').value ?? '',
  )
}

/** What the worker was on at that second. */
export async function callAsignacionesAt({ Id, Codigo }: Trabajador, instant: Date) {
  const found = await callWorkersAt(Codigo, { day: instant, time: formatDate(instant, 'H:mm:ss') })
  return findRecord(found, { Id })?.TrabajadorElementoProduccion ?? []
}
