import type { Page } from '@playwright/test'

/** Taps the value below the middle of a wheel, or the middle one. Playwright's own click would scroll the wheel. */
export async function tapWheel(page: Page, column: number, rowsBelow = 1) {
  const wheel = page.locator('.picker-items').nth(column)
  await wheel.hover()
  const { width = 0, height = 0 } = (await wheel.boundingBox()) ?? {}
  await wheel.click({ position: { x: width / 2, y: height / 2 + rowsBelow * 44 } })
}
