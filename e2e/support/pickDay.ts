import type { Locator, Page } from '@playwright/test'

/** A tap on a calendar that is still on its way in may miss its day. */
export const calendarAtRest = (page: Page) =>
  page
    .locator('.calendar.modal-in')
    .evaluate(calendar => Promise.allSettled(calendar.getAnimations().map(({ finished }) => finished)))

/** Picks a day of the month on which the calendar of this field opens. */
export async function pickDay(field: Locator, day: number) {
  await field.click()
  await calendarAtRest(field.page())
  await field.page().locator(`.calendar-month-current [data-day="${day}"]`).click()
}
