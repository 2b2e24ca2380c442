import type { Locator } from '@playwright/test'
import { atRest } from './atRest'

/** Picks a day of the month on which the calendar of this field opens. */
export async function pickDay(field: Locator, day: number) {
  await field.click()
  const calendar = field.page().locator('.calendar.modal-in')
  await atRest(calendar)
  // The last days of the month before may show too.
  const ofMonth = '.calendar-month-current .calendar-day:not(.calendar-day-prev, .calendar-day-next)'
  await calendar.locator(`${ofMonth}[data-day="${day}"]`).click()
}
