import { sameRecord, type ConId } from '@tillora/common/entidad'
import type { Asignacion, TrabajadorAFecha } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import { useParamRef } from '@tillora/params'
import { callTrabajadoresAFecha } from '@/js/services/presence/workers'
import { idGrupo } from '@/js/stores/entorno'
import { formatDate, isSameDay } from '@/js/utils/date'
import { momentAtTap, type Moment } from './marcaje'

/** What a worker is on. */
export interface Situacion extends Asignacion {
  Trabajador: Trabajador
  /** They have begun it after the chosen time, and had something else between. */
  isBegunAgain?: boolean
}

/** Only a worker's first assignment counts. */
export const asignacionOf = ({ TrabajadorElementoProduccion }: TrabajadorAFecha) =>
  TrabajadorElementoProduccion?.[0]

export const situacionOf = (worker: TrabajadorAFecha): Situacion => ({
  ...asignacionOf(worker),
  Trabajador: worker,
})

/** With its day, unless that is today: whoever has forgotten to clock out may be at home. */
export const startTextOf = ({ FechaInicio }: Asignacion = {}) =>
  formatDate(FechaInicio, FechaInicio && !isSameDay(FechaInicio, new Date()) ? 'DD/MM HH:mm' : 'HH:mm')

export const isOn = (now: Asignacion | undefined, actividad: ConId, linea?: ConId | null) =>
  sameRecord(actividad, now?.ActividadProduccion) && (!linea || sameRecord(linea, now?.LineaProduccion))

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
