import type { LineaProduccionPeriodoInactividad } from '@tillora/common/production/parada'
import dayjs from 'dayjs'
import { isDateNull } from '@/js/utils/date'
import { clockText, NO_VALUE } from '../plannerFormatters'

/** The day of `date` at a time such as "9:05:07"; what the text lacks is 0. */
export function getDateObjectFromTimeString(date: Date, time: string | null) {
  const [hours = 0, minutes = 0, seconds = 0] = (time ?? '').split(':').map(part => parseInt(part, 10) || 0)
  return new Date(date.getFullYear(), date.getMonth(), date.getDate(), hours, minutes, seconds)
}

function formatRemainingTime(ms: number) {
  const seconds = Math.floor(ms / 1000)
  return clockText(Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60)
}

/** Null once the stop is over. One without an end counts down to the start hour of the next day. */
export function remainingTimeOf(
  { FechaInicio, FechaFin }: LineaProduccionPeriodoInactividad,
  now: Date,
  startHour: number | null | undefined,
) {
  if (dayjs(FechaInicio).isAfter(now)) return NO_VALUE
  if (!isDateNull(FechaFin)) {
    const left = dayjs(FechaFin).diff(now)
    return left < 1000 ? null : formatRemainingTime(left)
  }
  if (startHour == null || !Number.isInteger(startHour)) return NO_VALUE
  return formatRemainingTime(dayjs(now).add(1, 'day').startOf('day').hour(startHour).diff(now))
}
