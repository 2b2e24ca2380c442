import { expect, type Page } from '@playwright/test'

/** Waits until the test page has heard exactly these events since the last call. */
export async function expectHeard(page: Page, ...events: string[]) {
  await expect.poll(() => page.evaluate(() => window.heard ?? [])).toEqual(events)
  await page.evaluate(() => void (window.heard = []))
}
