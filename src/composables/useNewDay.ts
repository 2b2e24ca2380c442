import { onScopeDispose } from 'vue'
import { isSameDay } from '@/js/utils/date'
import { runningWorkingDay, workingStartHour } from '@/js/utils/workingDay'
import { isUserOccupied, usePolling } from './usePolling'

/** Nobody is at work on a device that has not been touched for so long. */
const IN_USE_MS = 4 * 3600_000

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
  let touchedAt = Date.now()
  const isAtWork = () =>
    startHour === undefined &&
    new Date().getHours() < workingStartHour() &&
    Date.now() - touchedAt < IN_USE_MS
  const isDue = () => !isSameDay(latest, runningDay()) && !isAtWork()

  /** The first tap of the morning may come before the new day does. */
  function touch() {
    if (!isDue()) touchedAt = Date.now()
  }
  const touches = ['pointerdown', 'keydown']
  touches.forEach(type => document.addEventListener(type, touch, true))
  onScopeDispose(() => touches.forEach(type => document.removeEventListener(type, touch, true)))

  function beginDay() {
    latest = runningDay()
    begin(new Date())
  }
  usePolling(beginDay, 1000, () => !isDue() || isOccupied())
}
