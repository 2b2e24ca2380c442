/*
 * Tests the frame around the pages: dashboard, side menu, progress bar, line bars, language and
 * style sheets. The processes seeded in the demo ERP become the buttons of the dashboard and the
 * menu, and tapping one puts a page on the stack that window.mainStack exposes. To get a slow,
 * failed or outdated page, the tests intercept the request for its script. Orientation and
 * analytics calls are read from the device log, which goes on growing within a test.
 */
import type { FilaProceso } from '@tillora/demo-erp/menu'
import { expect, test } from '../fixtures'

const proceso = (
  Id: number,
  nombre: string,
  Formulario: string,
  more?: Partial<FilaProceso>,
): FilaProceso => ({
  Id,
  modulo: 7529,
  Formulario,
  nombres: [nombre, nombre, nombre],
  ...more,
})

// Three cases: an empty Formulario gives a disabled button, a path that the app does not know
// leads to the not-found page, and one with other capitals and a closing slash still finds its
// page. The submodulo puts "Línea" in a group of the menu that can be folded.
test.beforeEach(({ erp }) => {
  erp.datos.procesos = [
    proceso(6622, 'Ubicaciones', ''),
    proceso(6624, 'Volcado', '/of/a/later/version'),
    proceso(7633, 'Línea', '/TEST/sideNavbar/', { submodulo: 7540 }),
  ]
})

test('the dashboard opens a process, reports it, and tells of a newer version', async ({
  page,
  app,
  erp,
}) => {
  erp.datos.versiones = [{ VersionApp: { Major: 9, Minor: 0, Revision: 0 }, RutaDescarga: 'app.apk' }]
  await app.open('/')
  await expect(page.getByRole('contentinfo')).toHaveText(/demo.*Dashboard.*Central Carcaixent.*\d\.\d/)
  await expect(page.getByRole('button', { name: 'Ubicaciones' })).toBeDisabled()

  // Two quick taps must open one page and select no text. That it was one shows at the end, where
  // a single "Volver" is enough to reach "Inicio".
  await page.getByRole('button', { name: 'Volcado' }).dblclick()
  await expect(app.screen.getByRole('heading')).toHaveText('Página no encontrada')
  expect(await page.evaluate(() => String(getSelection()))).toBe('')
  await expect(page.getByRole('contentinfo')).not.toContainText('Dashboard')
  expect(await app.deviceCalls('analytics')).toContain('screen /of/a/later/version')
  expect(await app.deviceCalls('orientation')).toEqual(['portrait'])

  await expect(app.toasts).toContainText('nueva versión')
  await app.toasts.getByRole('button', { name: 'Cerrar' }).click()
  await expect(app.toasts).toBeHidden()
  await page.getByRole('button', { name: 'Volver' }).click()
  await expect(app.screen.getByRole('heading')).toHaveText('Inicio')
})

test('the side menu folds its groups, opens the alerts and a process, and stays usable for the next user', async ({
  page,
  app,
}) => {
  const menu = page.getByRole('navigation', { name: 'Menú' })
  const openMenu = () => page.getByRole('button', { name: 'Menú' }).click()
  await app.open('/')
  await openMenu()
  await menu.getByText('Paletizado').click()
  await expect(menu.getByRole('button', { name: 'Línea' })).toBeHidden()

  await menu.getByRole('button', { name: 'Notificaciones' }).click()
  await expect(app.popup).toContainText('No tiene alertas por leer')
  await expect(menu).toBeHidden()
  await app.pressBack()

  await openMenu()
  await menu.getByRole('button', { name: 'Cerrar sesión' }).click()
  // Signing out takes the whole page stack away, so nothing of the first user's pages is left when
  // the next one signs in.
  await expect(page.getByRole('main').locator('.page-stack')).toHaveCount(0)
  app.preset({ user: 'operario' })
  await app.open('/')
  await openMenu()
  await expect(menu).toContainText('operario')
  await expect(menu).not.toContainText('Volcado')
  // A point beside the menu: a tap outside has to close it.
  await page.mouse.click(900, 400)
  await expect(menu).toBeHidden()

  await openMenu()
  await menu.getByRole('button', { name: 'Línea' }).click()
  await expect(app.screen.getByRole('heading')).toHaveText('Línea 2')
  await expect(menu).toBeHidden()
})

test('a slow page shows a progress bar; when it fails the user stays, is told and can try again', async ({
  page,
  app,
}) => {
  await app.open('/')
  await page.evaluate(() => (console.error = () => {})) // The failure is logged, and rightly so.
  // The script of the not-found page, where "Volcado" leads, hangs until fail() is called, which
  // gives time to see the progress bar. The request is then aborted. As the route serves one
  // request, the later attempt reaches the real script.
  let fail = () => {}
  const failed = new Promise<void>(resolve => (fail = resolve))
  await page.route('**/NotFound*.js', route => failed.then(() => route.abort()), { times: 1 })

  await page.getByRole('button', { name: 'Volcado' }).click()
  await expect(page.locator('.page-loading span')).toBeVisible()
  fail()
  await expect(app.toasts).toContainText('Compruebe la conexión')
  await expect(page.locator('.page-loading')).toHaveCount(0)

  // In an older browser the second tap starts the app anew, and the third opens the page.
  await expect(async () => {
    await page.getByRole('button', { name: 'Volcado' }).click()
    await expect(app.screen.getByRole('heading')).toHaveText('Página no encontrada', { timeout: 3000 })
  }).toPass({ timeout: 20_000 })
})

test('an app that was open during an update gets the new pages', async ({ page, app }) => {
  await app.open('/')
  await page.evaluate(() => (console.error = () => {}))
  let isNew = false
  // Registered after the first opening, so what sets the flag is the app loading itself again.
  // Until then the page's script answers 404, as an old file would after an update.
  page.once('framenavigated', () => (isNew = true))
  // Taken off while the page loads, the route would leave requests hanging.
  await page.route('**/NotFound*.js', route => (isNew ? route.continue() : route.fulfill({ status: 404 })))

  // A tap may be used up by the restart, which opens no page, so the tap is repeated until the
  // heading shows.
  await expect(async () => {
    await page.getByRole('button', { name: 'Volcado' }).click()
    await expect(app.screen.getByRole('heading')).toHaveText('Página no encontrada', { timeout: 3000 })
  }).toPass({ timeout: 20_000 })
})

test('the bars of a line page report their taps, and the quick one replaces the page', async ({
  page,
  app,
}) => {
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const paths = () => page.evaluate(() => window.mainStack?.pages.value.map(({ path }) => path))
  await app.open('/test/SideNavbar', { showMoreButton: true })
  for (const name of ['Volver', 'Añadir', 'Eliminar', 'Leer código', 'Más']) await tap(name)
  // The page writes down the events in the order of the taps. "Volver" arrives as "callback" and
  // the page stays open, so going back is left to the page and not done by the bar.
  await expect(app.screen.locator('output')).toHaveText('callback,add,delete,qr,more')

  await tap('Salir')
  await expect.poll(() => app.deviceCalls('orientation')).toEqual(['unlocked'])
  expect(await paths()).toEqual(['/'])

  await app.open('/test/SideNavbar')
  await expect(page.getByRole('button', { name: 'Más' })).toBeHidden()
  await tap('Paletizado')
  // The log still holds the "unlocked" from leaving the first page; the palletizing page adds
  // "landscape". The stack then has no test page between home and the new one, which tells a
  // replacement from an ordinary opening.
  await expect.poll(() => app.deviceCalls('orientation')).toEqual(['unlocked', 'landscape'])
  expect(await paths()).toEqual(['/', '/production/traceability/palletizing/FrmPalletizingHome'])
})

test('a page that is open follows the language', async ({ app }) => {
  await app.open('/production/productionLines/productiveActivityLine')
  await expect(app.screen.getByRole('checkbox', { name: 'Todas' })).toBeVisible()
  // Changed while the page is open, and left in English so that the next page starts in it and can
  // be switched the other way.
  await app.setSettings({ 'App.Idioma': { Name: 'English', Code: 'en-GB' } })
  await expect(app.screen.getByRole('checkbox', { name: 'All', exact: true })).toBeVisible()

  await app.open('/commercialisation/expedition/frmExpedition')
  await expect(app.screen).toContainText('LOADS IN PROGRESS')
  await app.setSettings({ 'App.Idioma': { Name: 'Español', Code: 'es-ES' } })
  await expect(app.screen).toContainText('CARGAS EN CURSO')
  await expect(app.screen).not.toContainText('LOADS')
})

test('a page of the newer design switches the style sheets, and going back restores them', async ({
  page,
  app,
}) => {
  // Gives the names of the enabled sheets in document order, which decides between rules of equal
  // weight. A link to css/new-styles.css yields "new-styles"; inline sheets have no href and drop
  // out.
  const sheetsOn = () =>
    page.evaluate(() =>
      [...document.styleSheets]
        .flatMap(({ href, disabled }) => (!disabled && href?.match(/css\/([\w-]+)/)?.[1]) || [])
        .join(' '),
    )
  await app.open('/')
  expect(await sheetsOn()).toMatch(/^packages old-styles old-styles-classes app /)

  await page.evaluate(() => {
    // A copy of the last route under a path of its own carries the flag, so the test does not
    // depend on which real pages have it.
    const { routes } = window.mainStack!
    routes.unshift({ ...routes.at(-1)!, path: '/newer', meta: { useNewStyles: true } })
  })
  await app.open('/newer')
  expect(await sheetsOn()).toMatch(/^packages new-styles app /)

  await app.pressBack()
  await expect.poll(sheetsOn).toMatch(/^packages old-styles old-styles-classes app /)
})
