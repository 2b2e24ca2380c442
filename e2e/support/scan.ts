import type { Page } from '@playwright/test'

type Part = string | (() => Promise<unknown>)

/** As a hardware scanner does: the keys have its times, however long the test takes between them. */
export async function scanAtPace(page: Page, ms: number, ...parts: Part[]) {
  const browser = await page.context().newCDPSession(page)
  let timestamp = Date.now() / 1000
  for (const part of parts)
    if (typeof part !== 'string') await part()
    else
      for (const text of part) {
        const key = text === '\r' ? 'Enter' : text
        await browser.send('Input.dispatchKeyEvent', { type: 'keyDown', key, text, timestamp })
        timestamp += ms / 1000
      }
  await browser.detach()
}

export const scanInParts = (page: Page, ...parts: Part[]) => scanAtPace(page, 4, ...parts)
