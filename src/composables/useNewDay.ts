import dayjs from 'dayjs'
import { isErpCallOpen } from '@/js/common/erp/attempt'
import { isSameDay } from '@/js/utils/date'
import { runningWorkingDay, workingStartHour } from '@/js/utils/workingDay'
import { isUserOccupied, usePolling } from './usePolling'

/** Nobody is at work on a device that has not been touched for so long. */
const IN_USE_MS = 4 * 3600_000

let touchedAt = Date.now()
/** The first touch after such a rest. */
let takenUpAt = 0

function touch() {
  const now = Date.now()
  if (now - touchedAt >= IN_USE_MS) takenUpAt = now
  touchedAt = now
}
for (const type of ['pointerdown', 'keydown']) document.addEventListener(type, touch, true)

/** Of a day that nobody has chosen. Who takes the device up past midnight does not go on with the day before. */
export function isDayOver(day: Date) {
  const isAtWork =
    new Date().getHours() < workingStartHour() &&
    Date.now() - touchedAt < IN_USE_MS &&
    !dayjs(takenUpAt).isAfter(day, 'day')
  return !isSameDay(day, new Date()) && !isAtWork
}

/** For a form that closes on a new day: begun less than an hour ago, it is still being filled in. */
export const isFormInUse = (openedAt: Date) => isErpCallOpen() || dayjs().diff(openedAt, 'hour') < 1

interface NewDayOptions {
  /** The new day waits meanwhile. */
  isOccupied?: () => boolean
  /** The day before is over at this hour, also for who works on. */
  startHour?: number
  /** The day that the page shows: opened past midnight, it may still be that of the evening. */
  shown?: Date
}

/**
 * For a date that is today as long as nobody has chosen another: a page may stay open overnight. Who works on past
 * midnight keeps the day until the next working day begins: then another shift takes over, often on the same device.
 */
export function useNewDay(
  begin: (today: Date) => unknown,
  { isOccupied = () => isUserOccupied(), startHour, shown = new Date() }: NewDayOptions = {},
) {
  const runningDay = (now = new Date()) => runningWorkingDay(now, startHour ?? 0)
  let latest = runningDay(shown)
  const isDue = () => (startHour === undefined ? isDayOver(latest) : !isSameDay(latest, runningDay()))

  function beginDay() {
    latest = runningDay()
    begin(new Date())
  }
  usePolling(beginDay, 1000, () => !isDue() || isOccupied())
}
