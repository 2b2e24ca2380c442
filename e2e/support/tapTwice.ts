import type { Locator } from '@playwright/test'

/** As on a slow tablet: the second half of the double tap comes late. The tap after it counts. */
export async function tapTwice(button: Locator) {
  const page = button.page()
  // However late the next tap comes on a busy machine. The clock pauses only ahead, and nothing may be booked ahead.
  await page.clock.install({ time: Date.now() - 60_000 })
  await page.clock.pauseAt(Date.now() - 1000)
  await button.click()
  await page.clock.runFor(550)
  await page.mouse.down()
  await page.mouse.up()
  await page.clock.runFor(100)
  await page.clock.resume()
}
