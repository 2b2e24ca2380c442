/*
 * Draws on the canvas of /test/Signature with mouse or touch and examines the image that results,
 * through the shares of dark and white that inkOf measures. A signature has to survive a resize of
 * its canvas, be reported when signed or cleared, and contain the last stroke even if the button
 * is tapped at once.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { press } from '../support/buttons'
import { expectHeard } from '../support/expectHeard'
import { inkOf } from '../support/inkOf'

// With two device pixels to each CSS pixel, a canvas 380 wide must hold 760 pixels, which is why
// the tests compare its width with 2 * 380.
test.use({ deviceScaleFactor: 2, hasTouch: true })

/**
 * The offsets are counted from the left edge of the canvas, and the line runs 100 below its top.
 * The intermediate steps make it a stroke of many points.
 */
async function drawLine(page: Page, from = 40, to = 300) {
  const { x, y } = (await page.locator('canvas').boundingBox())!
  await page.mouse.move(x + from, y + 100)
  await page.mouse.down()
  await page.mouse.move(x + to, y + 100, { steps: 20 })
  await page.mouse.up()
}

test('a signature is a JPEG of dark ink on white, and outlives turning the device', async ({ page, app }) => {
  await app.open('/test/Signature')
  await expect(page.getByText('Recibido por*')).toBeVisible()
  await drawLine(page)
  await page.setViewportSize({ width: 412, height: 915 })
  // Waiting for the new width makes sure that the canvas has been rebuilt before signing;
  // otherwise the image could still come from the old one.
  await expect(page.locator('canvas')).toHaveJSProperty('width', 2 * 380)
  await press(page, 'Firmar')

  await expectHeard(page, 'data:image/jpeg;base64')
  const { dark, white, centre } = await inkOf(page.getByAltText('signature'))
  expect(dark).toBeGreaterThan(0.003)
  expect(white).toBeGreaterThan(0.95)
  // The line was drawn 100 from the top, so its centre is expected near 100 / 202, about 0.495,
  // with a tolerance of 0.05.
  expect(centre, 'the ink is where the finger was').toBeCloseTo(100 / 202, 1)
})

test('what would lie beyond the edge of a turned device is drawn smaller', async ({ page, app }) => {
  await app.open('/test/Signature')
  // The whole line lies between 400 and 480, past the 380 that remain after turning. Redrawn at
  // its old size it would vanish and leave no dark pixels.
  await drawLine(page, 400, 480)
  await page.setViewportSize({ width: 412, height: 915 })
  await expect(page.locator('canvas')).toHaveJSProperty('width', 2 * 380)
  await press(page, 'Firmar')
  expect((await inkOf(page.getByAltText('signature'))).dark).toBeGreaterThan(0.001)
})

test('editing starts blank and tells nothing; clearing wipes and tells', async ({ page, app }) => {
  await app.open('/test/Signature')
  await page.getByLabel('Guardada').fill('/favicon.svg')
  // Emptying the field does not take away the stored picture, which must still be shown before
  // editing starts.
  await page.getByLabel('Guardada').clear()
  await expect(page.getByAltText('signature')).toHaveAttribute('src', '/favicon.svg')

  await press(page, 'Editar')
  await drawLine(page)
  await press(page, 'Borrar')
  await page.getByRole('button', { name: 'Firmar' }).dblclick()
  // The double click on Firmar yields one image, and starting to edit yields no report.
  await expectHeard(page, 'cleared', 'data:image/jpeg;base64')
  // A white share of 1 shows that neither the stored picture nor the wiped line got into the new
  // image.
  expect(await inkOf(page.getByAltText('signature'))).toMatchObject({ white: 1 })
})

test('the tap right after a flourish signs', async ({ page, app }) => {
  await app.open('/test/Signature')
  const { x, y } = (await page.locator('canvas').boundingBox())!
  const finger = await page.context().newCDPSession(page)
  let timestamp = Date.now() / 1000 // Its own, as a finger that waits for a busy machine makes no flourish.
  // Each event is stamped 10 ms after the one before, so steps of 20 pixels make a fast stroke
  // however slowly the events are really sent.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: (timestamp += 0.01) })
  await touch('touchStart', { x: x + 40, y: y + 100 })
  for (let to = 60; to <= 300; to += 20) await touch('touchMove', { x: x + to, y: y + 100 })
  await touch('touchEnd')

  // The tap follows the end of the stroke with no wait, so it must not be taken for a part of the
  // gesture, and the stroke must already be in the image.
  await page.getByRole('button', { name: 'Firmar' }).tap()
  expect((await inkOf(page.getByAltText('signature'))).dark).toBeGreaterThan(0.001)
})
