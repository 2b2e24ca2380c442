import type { Locator } from '@playwright/test'
import { atRest } from './atRest'

/** Picks a day of the month on which the calendar of this field opens. */
export async function pickDay(field: Locator, day: number) {
  await field.click()
  const calendar = field.page().locator('.calendar.modal-in')
  await atRest(calendar)
  await calendar.locator(`.calendar-month-current [data-day="${day}"]`).click()
}
