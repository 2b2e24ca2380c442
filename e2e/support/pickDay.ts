import type { Locator } from '@playwright/test'

/** Picks a day of the month on which the calendar of this field opens. */
export async function pickDay(field: Locator, day: number) {
  await field.click()
  await field.page().locator(`.calendar-month-current [data-day="${day}"]`).click()
}
