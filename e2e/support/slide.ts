import { expect, type Locator, type Page } from '@playwright/test'

/**
 * A finger on a card's handle, which first presses it, or just swipes. Gives what lifts the finger, after a last move, or
 * has the system take the touch away.
 */
export async function slide(page: Page, from: Locator, down: number, isPressed = true) {
  const screen = await page.context().newCDPSession(page)
  await from.click({ trial: true }) // Else a dialog that still closes could take the touch.
  const { x, y } = (await from.boundingBox())!
  const at = (part: number) => [{ x: x + 24, y: y + 20 + down * part }]
  const start = screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
  // A swipe must not wait for the reply: on a busy machine that alone would be a press.
  if (isPressed) await start.then(() => expect(page.locator('.sortable-chosen')).toBeAttached())
  for (let step = 1; step <= 20; step++) {
    const moved = screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(step / 20) })
    if (isPressed || step === 20) await moved
  }
  const end = (type: 'touchEnd' | 'touchCancel') => () =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints: [] })
  const moveOn = (further: number) =>
    screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(1 + further / down) })
  return Object.assign(end('touchEnd'), { cancel: end('touchCancel'), moveOn })
}
