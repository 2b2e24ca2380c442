import type { Tablet } from '../lab'
import type { Tap } from '../taps'

export const REPLY_MS = 1000

/** From a tap until its outcome shows, while each reply of the ERP takes a second. */
export async function roundTrips(tablet: Tablet, { menuEntry, idLinea = 1, prepare, outcome }: Tap) {
  const { page, erp, quiet } = tablet
  await tablet.signIn(idLinea)
  await tablet.menuEntry(menuEntry).click()
  await quiet()
  const tap = await prepare(page)
  await quiet()

  const shown = outcome(page.locator('.page-current'))
  if (await shown.isVisible()) throw new Error('The outcome is there before the tap')
  erp.fail({ path: '', delayMs: REPLY_MS })
  const tappedAt = Date.now()
  await tap()
  await shown.waitFor()
  return { time: Date.now() - tappedAt }
}
