/*
 * Times one tap as the user feels it, from the release of the pointer to the painted picture.
 * Sign-in, the taps on the way and the screen's own preparation run at full speed; then the
 * processor is slowed and the last button pressed. Both times are taken by the page's clock, so
 * the delay between test and browser stays out.
 */
import type { Tablet } from '../lab'
import type { Opening } from '../screen'

/** The first visit after a sign-in, until the picture that has a row in each of the screen's lists. */
export async function openPage(tablet: Tablet, { idLinea = 1, contracts, taps, rows, prepare }: Opening) {
  const { page } = tablet
  const button = (name?: string) =>
    page.locator('.page-current, .modal-in').getByRole('button', { name, exact: true }).last()

  await tablet.signIn(idLinea, contracts)
  for (const name of taps.slice(0, -1)) {
    await button(name).click()
    await tablet.quiet()
  }
  await prepare?.(tablet)
  // Scrolls the button into view and leaves the mouse on it, so that no search for it falls into
  // the timed part.
  await button(taps.at(-1)).hover()

  await tablet.slowDown()
  // The promise travels inside an object, since evaluateHandle would wait for a bare one, and it
  // settles only after the tap below.
  const watch = await page.evaluateHandle(
    rows => {
      if (rows.every(row => document.querySelector(row))) throw new Error('The rows are there before the tap')
      const { next, present, painted } = window.probe
      return { times: Promise.all([next('pointerup'), present(rows).then(painted)]) }
    },
    rows.map(row => `:is(.page-current, .modal-in) ${row}`),
  )
  await page.mouse.down()
  await page.mouse.up()
  const [tapped, shown] = await watch.evaluate(({ times }) => times)
  return { time: shown - tapped }
}
