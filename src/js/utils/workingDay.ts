import { useParamRef } from '@tillora/params'
import dayjs from 'dayjs'
import { isSameDay, type DateValue } from './date'

export const PLANIFICATION_DEFAULT_WORKING_START_HOUR = 6

export const workingStartHour = () =>
  useParamRef('HoraInicioJornada').value ?? PLANIFICATION_DEFAULT_WORKING_START_HOUR

/** The working day that begins on `day`: its first and its last second. */
export function workingPeriod(day: DateValue, startHour: number) {
  const start = dayjs(day).startOf('day').hour(startHour)
  return { start: start.toDate(), end: start.add(1, 'day').subtract(1, 'second').toDate() }
}

/** Before the start hour, the working day of the day before is still running. */
export const runningWorkingDay = (now: Date, startHour: number) =>
  dayjs(now)
    .subtract(now.getHours() < startHour ? 1 : 0, 'day')
    .startOf('day')
    .toDate()

/** Today, or the working day that is still running: who works on past midnight is at the day before. */
export const isAtWorkOn = (day: DateValue, now = new Date()) =>
  [now, runningWorkingDay(now, workingStartHour())].some(current => isSameDay(day, current))

export const endOfWorkingDay = (now: Date, startHour: number) =>
  workingPeriod(runningWorkingDay(now, startHour), startHour).end
