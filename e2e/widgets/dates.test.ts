/*
 * Tests the calendar field and the time wheels on the /test/Dates page, which gets its options
 * through app.open. The clock is set to 10 March 2026, 9:05, before each test, so default values
 * and calendar days are known. Tests tap, turn wheels or press keys, then compare the field's text
 * and, with expectHeard, the values reported to the page in their order. Later checks in a test
 * name only what was reported since the one before.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { atRest } from '../support/atRest'
import { press } from '../support/buttons'
import { expectHeard } from '../support/expectHeard'
import { tapWheel } from '../support/tapWheel'

/**
 * data-date counts months from zero, so 2026-2-5 is 5 March. The class keeps to the month shown,
 * as a neighbouring month may draw the same day again.
 */
const day = (page: Page, day: number) => page.locator(`.calendar-month-current [data-date="2026-2-${day}"]`)

test.beforeEach(({ page }) => page.clock.setFixedTime('2026-03-10T09:05:00'))

test('a day is picked, and clearing puts the default back', async ({ page, app }) => {
  // The limit lies at 15:00, yet 5 March can be picked and only the 4th is disabled: the time of
  // day does not count.
  await app.open('/test/Dates', { date: { minDate: new Date('2026-03-05T15:00') } })
  const field = page.getByLabel('Día')
  await expectHeard(page, '10/3 0:00')

  await field.click()
  await expect(day(page, 4)).toHaveClass(/disabled/)
  await day(page, 5).click()
  await expect(field).toHaveValue('05/03/2026')
  await press(page, 'Borrar')
  await expect(field).toHaveValue('10/03/2026')
  await expect(page.getByRole('button', { name: 'Elegir fecha' })).toBeVisible()
  await press(page, 'Vaciar')
  await expect(field).toHaveValue('')
  // Clearing reports the default day at midnight. Emptying reports the current moment, 9:05,
  // although the field shows nothing.
  await expectHeard(page, '5/3 0:00', '10/3 0:00', '10/3 9:05')

  await press(page, 'Reiniciar')
  await press(page, 'Reiniciar')
  await field.click()
  // Two resets in a row must not leave an earlier calendar behind next to the one that opens.
  await expect(page.locator('.calendar')).toHaveCount(1)
})

test('a look at the calendar changes neither a date that was set nor an emptied field', async ({
  page,
  app,
}) => {
  await app.open('/test/Dates', { date: {} })
  const field = page.getByLabel('Día')
  // The order matters: the second round empties the field after a date was set, so the calendar
  // must have forgotten the 20th.
  for (const [button, selected, shown] of [
    ['Poner', ['20'], '20/03/2026'],
    ['Vaciar', [], ''],
  ] as const) {
    await press(page, button)
    await field.click()
    await expect(day(page, 20)).toBeVisible()
    await expect(page.locator('.calendar-day-selected')).toHaveText([...selected])
    await app.pressBack()
    await expect(page.locator('.calendar')).toHaveCount(0)
    await expect(field).toHaveValue(shown)
  }
  await expectHeard(page, '10/3 0:00', '20/3 14:30', '20/3 14:30', '10/3 9:05')
})

test('a double tap on the field only opens the calendar', async ({ page, app }) => {
  await app.open('/test/Dates', { date: { style: 'margin-top: 380px' } })
  await page.clock.pauseAt('2026-03-10T09:06:00') // However late the second tap comes on a busy machine.
  await page.getByLabel('Día').dblclick({ delay: 40 })
  await page.clock.resume()
  // Waits for the calendar to stop sliding, which needs the clock running again; a tap before that
  // could miss the day.
  await atRest(page.locator('.calendar.modal-in'))
  await day(page, 5).click()
  // Had the second tap hit a day in the opening calendar, that day would be reported ahead of 5/3.
  await expectHeard(page, '10/3 0:00', '5/3 0:00')
})

test("above a phone's keyboard the calendar shows its month and every week", async ({ page, app }) => {
  await app.open('/test/Dates', { date: {} })
  await page.setViewportSize({ width: 412, height: 480 })
  await page.getByLabel('Día').click()
  await expect(page.locator('.calendar .current-month-value')).toBeInViewport({ ratio: 1 })
  // The 31st is in the last week of March 2026. With the month's name above and this day below
  // both fully in view, nothing between them is cut off.
  await expect(day(page, 31)).toBeInViewport({ ratio: 1 })
})

test('a range is two days, or one twice when the calendar is dismissed', async ({ page, app }) => {
  await app.open('/test/Dates', {
    date: { rangePicker: true, initNull: true, defaultValue: null, dateFormat: 'dd/mm' },
  })
  const field = page.getByLabel('Día')
  await press(page, 'Elegir fecha')
  await day(page, 12).click()
  // Picked backwards on purpose: the 12th and then the 9th still give a range from 9 to 12, and
  // the second day closes the calendar by itself.
  await day(page, 9).click()
  await expect(field).toHaveValue('09/03/2026 - 12/03/2026')
  await expect(page.locator('.calendar')).toHaveCount(0)

  await field.click()
  await day(page, 20).click()
  // With one day picked, closing uses it for both ends of the range.
  await app.pressBack()
  await expect(field).toHaveValue('20/03/2026 - 20/03/2026')
  await press(page, 'Borrar')
  await expectHeard(page, '9/3 0:00 - 12/3 0:00', '20/3 0:00 - 20/3 0:00', 'undefined - undefined')
})

test('a day comes with its time of day', async ({ page, app }) => {
  await app.open('/test/Dates', { date: { timePicker: true } })
  await page.getByLabel('Día').click()
  const time = page.locator('.calendar-time-selector .link')
  await expect(time).toHaveCSS('height', '48px') // For a gloved finger.
  await time.click()
  // Wheel 0 holds the hours, and the tap moves it on by one, from 0:00 to 1:00. Nothing is
  // reported until a day is picked, which then carries that time.
  await tapWheel(page, 0)
  await app.pressBack()
  await day(page, 11).click()
  await expectHeard(page, '10/3 0:00', '11/3 1:00')
  await expect(page.getByLabel('Día')).toHaveValue('11/03/2026 1:00')
})

test('a field that was reached with Tab opens by Enter or the arrow down', async ({ page, app }) => {
  await app.open('/test/Dates', { date: {}, time: { template: 'P2' } })
  await page.getByLabel('Día').focus()
  await page.keyboard.press('Enter')
  await day(page, 11).click()
  await expect(page.getByLabel('Día')).toHaveValue('11/03/2026')
  await page.getByLabel('Salida').focus()
  await page.keyboard.press('ArrowDown')
  await expect(page.locator('.picker')).toBeVisible()
})

test('an open calendar leaves with its page', async ({ page, app }) => {
  // Gives the stack a page to return to.
  await app.open('/')
  await app.open('/test/Dates', { date: {} })
  await page.getByLabel('Día').click()
  await page.locator('.calendar .current-month-value').click()
  // Goes back on the stack directly, because app.pressBack would close the open popover first and
  // leave the page where it is.
  await page.evaluate(() => window.mainStack?.back())
  await expect(page.locator('.calendar, .calendar-popover, .backdrop-in')).toHaveCount(0)
  await expectHeard(page, '10/3 0:00')
})

test.describe('while it slides', () => {
  // Lets the page animate, so that a closing popover is still there for a moment.
  test.use({ contextOptions: { reducedMotion: 'no-preference' } })

  test('a list of months that is closing leaves with its page', async ({ page, app }) => {
    await app.open('/')
    await app.open('/test/Dates', { date: {} })
    await page.getByLabel('Día').click()
    await page.locator('.calendar .current-month-value').click()
    await atRest(page.locator('.calendar-month-picker-popover.modal-in'))
    // Starts the closing, and the page goes back at once without waiting for it to end. The
    // popover must be fully open beforehand, or there would be no closing to interrupt.
    await app.pressBack()
    await page.evaluate(() => window.mainStack?.back())
    await expect(page.locator('.calendar, .calendar-popover, .backdrop-in')).toHaveCount(0)
  })
})

test('the wheels report their start once, each turn, and a time that is set', async ({ page, app }) => {
  await app.open('/test/Dates', { time: { showInput: true, showSeconds: true } })
  await expectHeard(page, '9:05:00')
  // Wheel 1 holds the minutes, so one step turns 9:05 into 9:06.
  await tapWheel(page, 1)
  await expect(page.getByLabel('Salida')).toHaveValue('9:06:00')
  await press(page, 'Poner')
  await expect(page.locator('.picker-item-selected')).toHaveText(['17', '30', '00'])
  await expectHeard(page, '9:06:00', '17:30:00')
  await press(page, 'Ahora')
  await expect(page.locator('.picker-item-selected')).toHaveText(['9', '05', '00'])
  await expectHeard(page, '9:05')
})

test('an empty time field opens at the current time, which is chosen by a tap or by closing the wheels', async ({
  page,
  app,
}) => {
  await app.open('/test/Dates', { time: { template: 'P2', dateTimeDefault: null } })
  await press(page, 'Elegir hora')
  await expect(page.locator('.picker')).toBeVisible()
  // Opening the wheels alone must not fill the field; a value comes only from a tap or from
  // closing them.
  await expect(page.getByLabel('Salida')).toHaveValue('')
  await tapWheel(page, 0)
  await app.pressBack()
  await press(page, 'Vaciar')
  await press(page, 'Elegir hora')
  await tapWheel(page, 0, 0)
  await app.pressBack()
  await press(page, 'Vaciar')
  await press(page, 'Elegir hora')
  await expect(page.locator('.picker')).toBeVisible()
  await app.pressBack()
  await expectHeard(page, '10:05', 'null', '10:05', 'null', '10:05')
})

test('wheels made in a closed popup stand at their time when it opens', async ({ page, app }) => {
  await app.open('/test/Dates', { inPopup: true })
  // The wheels report their time while the popup is still closed. Opening it must add no report of
  // its own, so after the turn only 10:05 is heard.
  await expectHeard(page, '9:05')
  await press(page, 'Abrir')
  await tapWheel(page, 0)
  await app.pressBack()
  await expect(page.locator('.picker')).toHaveCount(0)
  await press(page, 'Abrir')
  // The picker was gone in between, so the hour chosen before has to be restored when the popup
  // opens again.
  await expect(page.locator('.picker-item-selected')).toHaveText(['10', '05'])
  await expectHeard(page, '10:05')
})
