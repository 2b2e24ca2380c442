import type { ActividadProduccion, Asignacion, MarcajeCerco } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import { useParamRef } from '@tillora/params'
import dayjs from 'dayjs'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** What a date field and a time field have reported. */
export interface Moment {
  day: Date | null
  /** "9:05" or "9:05:07". */
  time: string
  /** The day was reported after the time. */
  isDayNewer?: boolean
  /** Else it only stands beside the time, and gives way to today when another time is chosen hours later. */
  isDayChosen?: boolean
  /**
   * What nobody has chosen yet, and so is the clock's; false once that is nothing. A chosen time keeps the day that
   * stood beside it. Missing in a form that never follows the clock.
   */
  running?: 'dayAndTime' | 'time' | false
}

export const currentMoment = (withSeconds = true): Moment => ({
  day: dayjs().startOf('day').toDate(),
  time: dayjs().format(withSeconds ? 'H:mm:ss' : 'H:mm'),
})

/** For a page that stays open from one clocking to the next. */
export const runningMoment = (): Moment => ({ ...currentMoment(), running: 'dayAndTime' })

/** Now, but for what has been chosen. */
export function momentAtTap(moment: Moment): Moment {
  if (!moment.running) return moment
  return moment.running === 'time' ? { ...currentMoment(), day: moment.day } : currentMoment()
}

export function instantOf(moment: Moment) {
  const { day, time } = momentAtTap(moment)
  const [hours = 0, minutes = 0, seconds = 0] = time.split(':').map(Number)
  return day && new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, minutes, seconds)
}

/** Local time to the second, with its offset. */
export const fechaHoraOf = (instant: Date) => dayjs(instant).format()

/** The ERP may keep no seconds. */
export const precisionOf = ({ FechaHora }: Pick<MarcajeCerco, 'FechaHora'>) =>
  dayjs(FechaHora).second() ? 'second' : 'minute'

export const nowText = () => dayjs().format('YYYY-MM-DD HH:mm:ss')

/** Yesterday, today and tomorrow, as the bounds of a date field. */
export const nearDays = () => ({
  minDate: dayjs().subtract(1, 'day').toDate(),
  maxDate: dayjs().add(1, 'day').toDate(),
})

/** Presence and toilets are recorded without a line. */
export const IsProductionActivity = (actividad: ActividadProduccion | null) =>
  !!actividad && !['PRE', 'ASE'].includes(actividad.Codigo)

export const isLockedPresence = (actividad?: ActividadProduccion | null) =>
  actividad?.Codigo === 'PRE' && useParamRef('NoPermitirModificarMarcajePresencia').value

export const alertInvalidActivity = () =>
  BkNotification.Alert(t('presence.record.invalidActivity'), t('presence.record.invalidActivityTitle'))

export const alertMissingInstant = () =>
  BkNotification.Alert(t('presence.record.needsTime'), t('presence.record.needsTimeTitle'))

/** The worker's last clocking is later than this. */
export const precedes = (instant: Date | null, asignacion?: Asignacion) =>
  !!instant && !!asignacion?.FechaInicio && dayjs(instant).isBefore(asignacion.FechaInicio)

/** Without the worker's photo: on a weak connection those of a crew take half a minute. */
export const marcajeOf = (
  { Sujeto, ...trabajador }: Trabajador,
  ActividadProduccion: ActividadProduccion,
  LineaProduccion: MarcajeCerco['LineaProduccion'],
  instant: Date,
): MarcajeCerco => ({
  Id: 0,
  Trabajador: { ...trabajador, Sujeto: { ...Sujeto, ImagenPerfil: null } },
  LineaProduccion,
  ActividadProduccion,
  FechaHora: fechaHoraOf(instant),
})

export const workerIdsOf = (marcajes?: MarcajeCerco[] | null) =>
  Array.isArray(marcajes) ? marcajes.map(({ Trabajador }) => Trabajador?.Id) : []
