/*
 * Drives the code scanner popup in a browser and compares what it tells its host, as the test page
 * lists it under `.events`, with what was read. Each test opens /test/Reading with its own scanner
 * options, then feeds codes with `app.scan`, single keys or `showToCamera`. Where the camera
 * itself matters, `deviceCalls` gives the calls it got, in order, so a camera that is left on
 * shows as a missing `off`. A device that must deny or fail is set so before the step that meets
 * it.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'

const events = (page: Page) => page.locator('.events li')
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const continuous = { autoOpenCamera: true, continuousBarCodeReading: true }

test('typed codes come under the event of their mode, and closing is told once', async ({ page, app }) => {
  // Without `autoOpenCamera` the camera has to stay untouched, hence the empty list of calls at
  // the end. The continuous option keeps the popup open after 84001.
  const scanner = { allowManualCodeEntry: true, autofocusOnInput: true, continuousBarCodeReading: true }
  await app.open('/test/Reading', { scanner })
  await tap(page, 'Abrir el escáner')
  await expect(app.popup.getByLabel('Código de barras')).toBeFocused()
  await app.scan('84001')
  // Only the start of a code: 38 must move along to the serial number mode, where 412 completes it
  // to 38412.
  await page.keyboard.type('38')
  await app.popup.getByRole('radio', { name: 'Número de serie' }).click()
  await expect(app.popup.getByLabel('Número de serie')).toHaveValue('38')
  await app.scan('412')
  await app.pressBack()
  await expect(events(page)).toHaveText(['codigo-barras 84001', 'numero-serie 38412', 'popup-close'])
  expect(await app.deviceCalls('camera')).toEqual([])
})

test('the camera delivers the last code again only after three seconds', async ({ page, app }) => {
  await app.open('/test/Reading', { scanner: continuous })
  await tap(page, 'Abrir el escáner')
  const start = Date.now()
  // A at 0 is delivered again because B came between. A at 2999 is dropped, being the last code
  // and 2999 ms old, while C is new. C at 5998 is dropped too, but does not restart the wait: at
  // 5999 the delivered C is 3000 ms old, so C comes again. That leaves A, B, A, C, C.
  for (const [ms, code] of [
    [0, 'A'],
    [0, 'B'],
    [0, 'A'],
    [2999, 'A'],
    [2999, 'C'],
    [5998, 'C'],
    [5999, 'C'],
  ] as const) {
    // Fixes what `Date` returns but lets timers run, so the page goes on working between the
    // readings.
    await page.clock.setFixedTime(start + ms)
    await app.showToCamera(code)
  }
  await expect(events(page)).toHaveText([...'ABACC'].map(code => `code-reading ${code}`))
})

test('pages and popups hide while the camera shows, and come back', async ({ page, app }) => {
  await app.open('/test/Reading')
  await tap(page, 'Cajas')
  await tap(page, 'Origen')
  await expect(page.getByLabel('Código de la caja')).toBeHidden()
  await expect(page.getByLabel('Código del palé')).toBeHidden()
  // A hardware scanner still works while the camera shows, and its code goes to the serial number.
  await app.scan('38412')
  await app.showToCamera('C1')

  await expect(page.getByLabel('Código de la caja')).toBeVisible()
  // One press is enough to leave no dialog: the scanner popup closed by itself after C1, and only
  // the boxes popup was left.
  await app.pressBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(events(page)).toHaveText(['serie 38412', 'origen C1'])
  expect(await app.deviceCalls('camera')).toEqual(['on', 'shown', 'off'])
})

test('leaving the page releases the camera', async ({ page, app }) => {
  await app.open('/test/Reading')
  // A second page over the first, so that there is one to go back to.
  await app.open('/test/Reading', { scanner: continuous })
  await app.screen.getByRole('button', { name: 'Abrir el escáner', exact: true }).click()
  await app.showToCamera('A')
  // Leaves through the page stack while the scanner popup is still open; the `off` has to come
  // without the popup being closed first.
  await page.evaluate(() => window.mainStack?.back())
  await expect(page.getByLabel('Código del palé')).toBeVisible()
  expect(await app.deviceCalls('camera')).toEqual(['on', 'shown', 'off'])
})

test('the chosen camera is remembered, unless the switch failed', async ({ page, app }) => {
  await app.open('/test/Reading', { scanner: continuous })
  await tap(page, 'Abrir el escáner')
  await tap(page, 'Encender luz')
  await tap(page, 'Otra cámara')
  // The camera now in use offers no light, whichever label the button would have.
  await expect(page.getByRole('button', { name: /luz/ })).toHaveCount(0)
  await app.setDevice({ failing: ['camera'] })
  await tap(page, 'Otra cámara')
  // Clearing the calls makes the list below begin with the closing. Its last entry is `front`: the
  // first switch is remembered, the failed one back is not.
  await app.setDevice({ failing: [], calls: [] })
  await app.pressBack()
  await tap(page, 'Abrir el escáner')
  await expect.poll(() => app.deviceCalls('camera')).toEqual(['off', 'on', 'shown', 'front'])
})

test('a denied camera offers the settings, and a broken one can be started again', async ({ page, app }) => {
  await app.open('/test/Reading', { scanner: continuous })
  await app.setDevice({ camera: 'denied' })
  await tap(page, 'Abrir el escáner')
  await app.answer('Continuar')
  expect(await app.deviceCalls('camera')).toEqual(['settings'])

  await app.setDevice({ camera: 'authorized' })
  await tap(page, 'Cámara')
  await expect(page.getByRole('img', { name: 'Apunte al código' })).toBeVisible()
  await app.setDevice({ failing: ['camera'] })
  // A meets the failing camera and is lost, which is why the events hold B alone.
  await app.showToCamera('A')
  await app.answer()
  await app.setDevice({ failing: [] })
  await tap(page, 'Cámara')
  await app.showToCamera('B')
  await expect(events(page)).toHaveText(['code-reading B'])
})

test('a permission that comes after closing only releases the camera', async ({ page, app }) => {
  await app.open('/test/Reading', { scanner: continuous })
  await app.setDevice({ camera: 'asking' })
  await tap(page, 'Abrir el escáner')
  await app.pressBack()
  await page.evaluate(() =>
    document.dispatchEvent(new CustomEvent('pretend-camera-answer', { detail: 'authorized' })),
  )
  // No `shown` between the two: the late permission must not bring the camera up over the page.
  await expect.poll(() => app.deviceCalls('camera')).toEqual(['on', 'off'])
  await expect(page.getByLabel('Código del palé')).toBeVisible()
})

test('the result sheet shows over the camera, lets readings go on, and closes by a tap outside', async ({
  page,
  app,
}) => {
  // The sheet's text is compared whole, so the 0 of `subtitle1` must not be displayed, and the
  // `<b>` in the first code must appear as plain characters.
  const verdict = { state: 'ERROR', stateText: 'Rechazado', subtitle1: 0, issueReason: 'Ya está cargado' }
  await app.open('/test/Reading', { scanner: { ...continuous, ...verdict } })
  await tap(page, 'Abrir el escáner')
  const sheet = page.locator('.outcome.is-stop')
  for (const code of ['<b>38377', '38378']) {
    await app.showToCamera(code)
    await expect(sheet).toHaveText(`${code}Ya está cargadoRechazado`)
    await expect(sheet).toBeInViewport({ ratio: 1 })
  }
  // Clicks again until the sheet is gone within a second. The popup must outlive these taps.
  await expect(async () => {
    await page.mouse.click(100, 300)
    await expect(sheet).toBeHidden({ timeout: 1000 })
  }).toPass()
  await expect(app.popup).toBeVisible()
})

test('at a desk a code is shown to the pretend camera from the side panel', async ({ page, app }) => {
  await page.goto('/?pretend')
  await app.open('/test/Reading', { scanner: continuous })
  await tap(page, 'Abrir el escáner')
  const panel = page.locator('.pretend-device')
  await panel.getByRole('button').click()
  await panel.getByLabel('Código de barras').fill('0038412')
  await page.keyboard.press('Enter')
  await expect(events(page)).toHaveText(['code-reading 0038412'])
})
