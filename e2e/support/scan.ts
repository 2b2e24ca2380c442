import type { CDPSession, Page } from '@playwright/test'

type Part = string | (() => Promise<unknown>)

/** One for each page: closing it would also end the page's pretended lack of a network. */
const sessions = new WeakMap<Page, CDPSession>()

async function sessionOf(page: Page) {
  const session = sessions.get(page) ?? (await page.context().newCDPSession(page))
  sessions.set(page, session)
  return session
}

/** As a hardware scanner does: the keys have its times, however long the test takes between them. */
export async function scanAtPace(page: Page, ms: number, ...parts: Part[]) {
  const browser = await sessionOf(page)
  let timestamp = Date.now() / 1000
  for (const part of parts)
    if (typeof part !== 'string') await part()
    else
      for (const text of part) {
        const key = text === '\r' ? 'Enter' : text
        await browser.send('Input.dispatchKeyEvent', { type: 'keyDown', key, text, timestamp })
        timestamp += ms / 1000
      }
}

export const scanInParts = (page: Page, ...parts: Part[]) => scanAtPace(page, 4, ...parts)
