/*
 * Covers how popups, action sheets and other overlays are laid out, how they live beside the page
 * below, and how they treat taps that come too fast. Layout is measured from the edges of elements
 * after resizing the window. The tests about timing replace the clock of the page, so that the gap
 * between two taps does not depend on the speed of the machine.
 */
import type { Locator } from '@playwright/test'
import { expect, test } from '../fixtures'
import { atRest } from '../support/atRest'
import { openForm, openFormsPage, popupForm } from '../palletizing/forms/formsPage'
import { openAt } from '../palletizing/home/homePage'

const edgesOf = (part: Locator) =>
  part.evaluate(element => element.getBoundingClientRect().toJSON() as DOMRect)

test.describe('a form in a popup', () => {
  test.beforeEach(async ({ page, app, erp }) => {
    await openFormsPage(app, erp, 15)
    await openForm(page, 'Nuevo')
  })

  test('fills a narrow screen, and on a wide one is as high as its content', async ({ page, app }) => {
    // Both sizes count as narrow, so 800 pixels of width still give a popup over the whole screen.
    // At 1280 it becomes 800 wide and its height follows the content.
    for (const size of [
      { width: 412, height: 915 },
      { width: 800, height: 1280 },
    ]) {
      await page.setViewportSize(size)
      await expect.poll(() => app.popup.boundingBox()).toEqual({ x: 0, y: 0, ...size })
    }

    await page.setViewportSize({ width: 1280, height: 800 })
    const content = await edgesOf(app.popup.locator('.page-content > *').first())
    // The footer starts where the content ends, within half a pixel, so there is no empty space
    // between them.
    expect((await edgesOf(app.popup.locator('> .page > .toolbar'))).top).toBeCloseTo(content.bottom, 0)
    expect((await edgesOf(app.popup)).width).toBe(800)
  })

  for (const width of [412, 1280])
    test(`keeps the focused field above its footer when the keyboard comes, ${width} wide`, async ({
      page,
    }) => {
      const { popup, quantity } = popupForm(page, 'Nuevo palé sin pedido')
      await page.setViewportSize({ width, height: 915 })
      await quantity.click()
      // Lowering the height from 915 to 380 stands for the keyboard taking its part of the screen
      // while the field has the focus.
      await page.setViewportSize({ width, height: 380 })

      const footer = popup.locator('> .page > .toolbar')
      await expect(footer).toBeInViewport({ ratio: 1 })
      // The gap between the bottom of the field and the top of the footer must become positive. It
      // is polled because the field may be scrolled into place some time after the resize.
      await expect
        .poll(async () => (await edgesOf(footer)).top - (await edgesOf(quantity)).bottom)
        .toBeGreaterThan(0)
    })

  test('marks every missing value until it is given, and none when it opens again', async ({ page }) => {
    const form = popupForm(page, 'Nuevo palé sin pedido')
    const marked = form.popup.locator('.has-error > .reason')
    await form.press('Confirmar')
    await expect(marked).toHaveText([/producto/, /tipo de palé/, /envase/])
    // Giving one value removes its own mark and leaves the others, without another press on
    // Confirmar.
    await form.fill({ Palé: 'EU-01' })
    await expect(marked).toHaveText([/producto/, /envase/])

    await form.press('Cancelar')
    await openForm(page, 'Nuevo')
    // The form has to be there first, as a count of 0 marks would also be met while nothing is
    // open.
    await expect(form.quantity).toBeVisible()
    await expect(marked).toHaveCount(0)
  })
})

test('the scan button stands in a bar below the rows, the last of which scrolls clear of it', async ({
  page,
  app,
  erp,
}) => {
  await page.setViewportSize({ width: 412, height: 600 })
  const home = await openAt({ app, erp }, 11)
  await home.latest.getByRole('button', { name: 'Ver más' }).click()
  const bar = app.popup.locator('.scanner-button', { has: page.getByRole('button', { name: 'ESCANEAR' }) })
  await expect.poll(() => edgesOf(bar)).toMatchObject({ left: 0, right: 412, bottom: 600 })

  const lastButton = app.popup.getByRole('listitem').getByRole('button').last()
  // Focusing the button makes the browser scroll it into view. It must stop above the bar and not
  // behind it.
  await lastButton.focus()
  expect((await edgesOf(lastButton)).bottom).toBeLessThanOrEqual((await edgesOf(bar)).top)
})

for (const kind of ['popup', 'actions', 'outcome'])
  test(`a row comes and goes beside an open overlay, which has its page's styles: ${kind}`, async ({
    page,
    app,
  }) => {
    await app.open('/test/Overlays', { kind })
    await app.screen.getByRole('button', { name: 'Abrir' }).click()
    const overlay = page.locator('.own.modal-in')
    // The row is added, removed and added again from within the overlay, so the page below must
    // keep updating while it is covered.
    for (const count of [1, 0, 1]) {
      await overlay.getByRole('button', { name: 'Cambiar' }).click()
      await expect(app.screen.getByText('Fila')).toHaveCount(count)
    }
    await expect(overlay).toHaveCSS('word-spacing', '3px')
  })

for (const kind of ['popup', 'actions'])
  test(`a double tap on what closes an overlay counts once: ${kind}`, async ({ page, app }) => {
    await app.open('/test/Overlays', { kind })
    await app.screen.getByRole('button', { name: 'Abrir' }).click()
    const overlay = page.locator('.own.modal-in')
    // The second click falls while the overlay is closing. The page must count one acceptance, not
    // two.
    await overlay.getByRole('button', { name: 'Aceptar' }).dblclick()
    await expect(overlay).toHaveCount(0)
    await expect(app.screen.getByRole('status')).toHaveText('1')
  })

for (const kind of ['popup', 'actions'])
  test(`a slow second tap does not close what the first one has opened: ${kind}`, async ({ page, app }) => {
    await page.clock.install()
    await app.open('/test/Overlays', { kind })
    const open = app.screen.getByRole('button', { name: 'Abrir' })
    // The position is taken before anything opens, because the later taps must hit the same point
    // of the screen, whatever lies there by then.
    const { x, y } = (await open.boundingBox())!
    const tap = () => page.mouse.click(x + 2, y + 2)
    const overlay = page.locator('.own.modal-in')
    await page.clock.pauseAt(Date.now() + 60_000) // However late the next tap comes on a busy machine.

    await tap()
    await atRest(overlay)
    // On the paused clock the tap after 550 ms is ignored, and the one 100 ms later closes the
    // overlay. A change to that waiting time must keep it between those two values.
    await page.clock.runFor(550)
    await tap()
    await page.clock.runFor(100)
    await expect(overlay).toBeVisible()
    await tap()
    await expect(overlay).toHaveCount(0)
  })

test('the second half of a double tap on "back" does not reach the page below', async ({ page, app }) => {
  await page.clock.install()
  await app.open('/settings/')
  // Another page is opened first so that a second step back would have somewhere to go and would
  // show in the count.
  await app.open('/common/reports/frmReports')
  const { x, y, width, height } = (await app.screen.getByRole('button', { name: 'Volver' }).boundingBox())!
  const tap = () => page.mouse.click(x + width / 2, y + height / 2)
  await page.clock.pauseAt(Date.now() + 60_000)
  const pages = page.locator('main > .page-stack > *')

  await tap()
  await page.clock.runFor(550)
  await tap()
  // The third tap comes 550 ms after the ignored one and must work. The wait therefore runs from
  // the change of page and is not started again by an ignored tap.
  await page.clock.runFor(550)
  await expect(pages).toHaveCount(2)
  await tap()
  await expect(pages).toHaveCount(1)
})

test('a sheet that opens again while it leaves keeps no hold on later taps', async ({ page, app }) => {
  // With reduced motion the sheet might have no leaving phase, and this test needs one in which to
  // open it again.
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await page.clock.install()
  await app.open('/')
  await app.open('/test/Overlays', { kind: 'actions' })
  const open = app.screen.getByRole('button', { name: 'Abrir' })
  const sheet = page.locator('.own.modal-in')

  await open.click()
  await atRest(sheet)
  await app.pressBack()
  // A dispatched event does not wait for the leaving sheet to uncover the button, so the new
  // opening falls within the closing.
  await open.dispatchEvent('click')
  await page.clock.runFor(300)
  await atRest(sheet)
  await app.pressBack()
  await page.evaluate(() => window.mainStack?.back())
  await expect(open).toHaveCount(0)
  await page.mouse.click(400, 400)
})
