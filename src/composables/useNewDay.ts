import { isSameDay } from '@/js/utils/date'
import { isUserOccupied, usePolling } from './usePolling'

/** For a date that is today as long as nobody has chosen another: a page may stay open overnight. */
export function useNewDay(begin: (today: Date) => unknown, isOccupied = () => isUserOccupied()) {
  let latest = new Date()
  usePolling(
    () => begin((latest = new Date())),
    1000,
    () => isSameDay(latest, new Date()) || isOccupied(),
  )
}
