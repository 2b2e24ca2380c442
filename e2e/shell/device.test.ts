/*
 * Checks how the app answers the device: the back key, the browser's history buttons, Tab, the
 * on-screen keyboard and a refused reading. The tests open layers or pages and then undo them step
 * by step, counting what is left in the page stack. Effects outside the page, such as vibration or
 * the keyboard's bar, are read from a log of device calls that keeps their order.
 */
import { expect, test } from '../fixtures'

test('back undoes one thing at a time, the newest first, and never leaves the app', async ({ page, app }) => {
  const pages = page.locator('main > .page-stack > *')
  const sheet = page.locator('.sheet-modal.modal-in')
  await app.open('/test/Device')
  await page.getByRole('button', { name: 'Abrir todo' }).click()
  await expect(app.dialog).toBeVisible()

  await app.pressBack()
  await expect(app.dialog).toBeHidden()
  await expect(app.popup).toBeVisible()
  // Escape takes a turn between two presses of the back key, as it has to close the same one
  // layer.
  await page.keyboard.press('Escape')
  await expect(app.popup).toBeHidden()
  await expect(sheet).toBeVisible()
  await app.pressBack()
  await expect(sheet).toBeHidden()
  await expect(pages).toHaveCount(2)
  await app.pressBack()
  await expect(pages).toHaveCount(1)

  await app.screen.locator('.panel-open').click()
  await expect(page.locator('.panel-in')).toBeVisible()
  await app.pressBack()
  await expect(page.locator('.panel-in')).toBeHidden()
})

test("the browser's button goes back in the app, and forward does nothing", async ({ page, app }) => {
  const pages = page.locator('main > .page-stack > *')
  await app.open('/test/Device')
  await page.getByLabel('Texto').click()
  await app.open('/settings/')
  // Home, the device page and the settings make a stack of 3. Going back leaves 2, then 1, and a
  // further step stays at 1 because home is not left.
  for (const count of [2, 1, 1]) {
    await page.goBack()
    await expect(pages).toHaveCount(count)
  }
  await app.open('/settings/')
  await page.goForward()
  await page.reload()
  await expect(app.screen.getByRole('heading')).toHaveText('Inicio')
  await app.open('/settings/')
  await page.goBack()
  await expect(pages).toHaveCount(1)
})

test('Tab stays with what lies in front, and goes on from where it was tapped', async ({ page, app }) => {
  await app.open('/test/Device')
  await page.getByRole('button', { name: 'Abrir todo' }).click()
  await page.keyboard.press('Tab')
  // The dialog has one button, so the second Tab must come round to it and not move on to what
  // lies behind.
  await page.keyboard.press('Tab')
  await expect(app.dialog.getByRole('button')).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(app.dialog).toBeHidden()
  for (const key of ['Tab', 'Shift+Tab', 'Shift+Tab', 'Shift+Tab']) {
    await page.keyboard.press(key)
    await expect(app.popup.locator(':focus')).toHaveCount(1)
  }

  await app.open('/test/Overlays', { kind: 'popup' })
  // A dispatched click moves no focus, unlike a real one, so the popup opens without the button
  // behind it having been focused.
  await app.screen.getByRole('button', { name: 'Abrir' }).dispatchEvent('click')
  await app.popup.getByRole('button', { name: 'Cambiar' }).click()
  await page.keyboard.press('Tab')
  await expect(app.popup.getByRole('button', { name: 'Aceptar' })).toBeFocused()
})

test('a refused reading sounds and vibrates where the customer wants it', async ({ page, app }) => {
  await app.open('/test/Device')
  await app.setParams({ AlertaSonoraVibracionLecturaCodigoBarras: false })
  await page.getByRole('button', { name: 'Rechazar' }).click()
  await expect(app.toasts).toHaveText('Caja repetida')

  await app.setParams({ AlertaSonoraVibracionLecturaCodigoBarras: true })
  await page.getByRole('button', { name: 'Rechazar' }).click()
  // Two readings were refused but one vibration is logged, so the first, with the parameter off,
  // caused none.
  expect(await app.deviceCalls('vibration')).toEqual(['200'])
  await expect(page.locator('audio')).toHaveJSProperty('ended', true)
})

test('the page makes room for the keyboard, whose bar shows for pickers only', async ({ page, app }) => {
  // Plays the keyboard's part by announcing its height in pixels: 300 leaves 500 of the body's
  // 800, and 0 gives them back.
  const setKeyboard = (detail: number) =>
    page.evaluate(detail => document.dispatchEvent(new CustomEvent('pretend-keyboard', { detail })), detail)
  await app.open('/test/Device')

  await page
    .getByLabel('Fecha', { exact: true })
    .dispatchEvent('touchstart', { targetTouches: [{ identifier: 0 }] })
  await page.getByLabel('Texto').dispatchEvent('touchstart', { targetTouches: [{ identifier: 0 }] })
  await setKeyboard(300)
  await expect(page.locator('body')).toHaveCSS('height', '500px')
  await setKeyboard(0)
  await expect(page.locator('body')).toHaveCSS('height', '800px')
  // Compared whole and in order, so a call too many fails the test just as a lost one does.
  expect(await app.deviceCalls('keyboard')).toEqual(['bar hidden', 'bar shown', 'bar hidden', 'bar shown'])
})
