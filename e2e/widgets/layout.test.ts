/*
 * Checks the parts that frame a page: tab bars, progress bars, main buttons and dropdowns. Most
 * tests open /test/Layout, with options where a variant is needed, and look for elements within
 * app.screen, so that a page lower in the stack is not matched by mistake.
 */
import { expect, test, type App } from '../fixtures'
import { expectHeard } from '../support/expectHeard'
import { PAGE_SAMPLES } from '../support/pageSamples'

const PAGE = '/test/Layout'
const button = (app: App, name: string) => app.screen.getByRole('button', { name })
const activeTab = (app: App) => app.screen.locator('.tab-link-active')

test('a tab bar stays in view and switches the tabs of its own page only', async ({ page, app }) => {
  await app.open(PAGE)
  // The same page now lies twice on the stack, with the bar at the bottom in the upper one. Two
  // equal bars are what would reveal a tab switch that reaches the wrong page.
  await app.open(PAGE, { toolbar: { isBottom: true } })
  await expect(app.screen.locator('.tab-link')).toHaveText(['Sin Asignar 12', 'Asignadas'])
  await button(app, 'Asignadas').click()
  await expect(app.screen.getByText('Caja 1', { exact: true })).toBeVisible()
  await expect(activeTab(app)).toHaveText('Asignadas')
  await expect(activeTab(app)).toBeInViewport({ ratio: 1 })
  await expectHeard(page, 'Asignadas')

  await app.pressBack()
  await expect(button(app, 'Ayuda')).toBeVisible()
  // The lower page must still be on its first tab, although Asignadas was tapped in the page above
  // it.
  await expect(activeTab(app)).toHaveText('Sin Asignar 12')
  await button(app, 'Asignadas').click()
  // Scrolling far down the long tab shows that the bar does not move away with the content.
  await app.screen.getByText('Caja 60').scrollIntoViewIfNeeded()
  await expect(activeTab(app)).toBeInViewport({ ratio: 1 })
})

test('a fixed link tells its tap and opens its route', async ({ page, app }) => {
  const links = { titleTab1: 'Cliente', titleTab2: 'Detalle', titleTab3: 'Otros', href2: '/test/Signature' }
  // The third link is active from the start because the options say so, not because of a tap. Only
  // the second link gets a route, and its tap must do both things: report "second" and open the
  // signature page.
  await app.open(PAGE, { toolbar: { tabbarLink: '2', tabLinkActive: '3', ...links } })
  await expect(activeTab(app)).toHaveText('Otros')
  await button(app, 'Detalle').click()
  await expect(app.screen).toContainText('Recibido por')
  await expectHeard(page, 'second')
})

test('progress tells its whole percentage, while the bar stops at full', async ({ page, app }) => {
  await app.open(PAGE)
  await expect(page.locator('.uc-progress')).toHaveText(['25%', '150%', '0%', ''])
  // This is the bar of the 150% sample. The identity matrix means that the fill is not shifted at
  // all, so it ends at full width while the text goes on to 150%.
  await expect(page.locator('.progressbar > span').nth(1)).toHaveCSS('transform', 'matrix(1, 0, 0, 1, 0, 0)')
  await expect(page.locator('.progressbar-infinite')).toHaveCount(1)
})

test('on a phone the main buttons show their whole text', async ({ page, app, erp }) => {
  await PAGE_SAMPLES['/FrmDetailDumpMerchandise']!.reach({ page, app, erp })
  await page.setViewportSize({ width: 360, height: 740 })
  const buttons = app.screen.locator('.toolbar .button')
  await expect(buttons).toHaveText(['Volcar una parte', 'Volcar todo'])
  // A scroll width greater than the client width means that text is cut off. A difference of 0 at
  // 360 pixels wide means that each button shows all of its text.
  for (const button of await buttons.all())
    expect(await button.evaluate(element => element.scrollWidth - element.clientWidth)).toBe(0)
})

test('a dropdown opens by a tap or by its screen, and closes by back or when disabled', async ({
  page,
  app,
}) => {
  await app.open(PAGE)
  await button(app, 'Ayuda').click()
  // Disabling must also close a dropdown that is open at that moment, not just prevent the next
  // opening.
  await page.getByRole('button', { name: 'Desactivar' }).click()
  await expect(page.getByText('Kilos por hora')).toBeHidden()

  await page.getByText('Punto 1').click()
  await expect(page.getByText('Pedido 184')).toBeVisible()
  await app.pressBack()
  await expect(page.getByText('Pedido 184')).toBeHidden()
})
