/*
 * Follows the unread alerts from the demo ERP to the count on the bell and the list behind it. The
 * criteria are put into localStorage before the app starts, the app sends them with its load
 * request, and the tests then watch the count change as alerts are marked, loads fail or the
 * feature is switched off. Where a minute has to pass, the page's clock is replaced and moved on
 * by hand. Requests and ERP rows are checked beside the screen, which alone would not show what
 * was sent.
 */
import { expect, test } from '../fixtures'

const LOAD = '/ObtenerAlertasNotificacion'
const MARK = '/CambiarEstadoAlertaNotificacion'
const CRITERIA = ['pedido de venta ', 'en el punto de paletizado P1'].map(TextoBusqueda => ({
  TextoBusqueda,
}))

test.use({ preset: { settings: { 'Alertas.ActivarConFiltro': true } } })

/**
 * Open at the end, because the count follows the word, as in "Avisos3".
 */
const bell = { name: /^(Avisos|Alertas y notificaciones)/ }

// Runs in the page ahead of the app's own scripts, so the criteria are there at the first load.
// They go in as an argument because the function is serialised and cannot see this module's
// constants.
test.beforeEach(({ page }) =>
  page.addInitScript(
    criteria =>
      (localStorage.traceability = JSON.stringify({
        criteriosDeBusquedaParaAlertasNotificacionDelUsuario: criteria,
      })),
    CRITERIA,
  ),
)

test('lists the alerts of the criteria, shows one whole and marks them read', async ({ page, app, erp }) => {
  await app.open('/test/SideNavbar')
  await expect(page.getByRole('button', bell)).toHaveText('Avisos3')
  // One entry in the outer array: opening the page has sent one load, with the criteria unchanged,
  // down to the blank that ends the first text.
  expect(erp.sent(LOAD).map(({ body }) => body)).toEqual([CRITERIA])

  await page.getByRole('button', bell).click()
  await page.getByText(/^Se ha modificado.*\.\.\.$/).click()
  const detail = page.getByRole('dialog', { name: 'Detalle de la notificación' })
  await expect(detail).toContainText('carga de las 13:30.')
  await detail.getByRole('button', { name: 'Marcar como leída' }).click()
  await expect(page.getByRole('button', bell)).toHaveText('Avisos2')
  await app.pressBack()

  await page.getByRole('button', { name: 'Marcar todas' }).click()
  await expect(page.getByRole('button', bell)).toHaveText('Avisos')
  // The bell counted 3 of these 4 rows. One was marked by itself and two by "Marcar todas", while
  // the row outside the count stays pending.
  expect(erp.datos.alertas.map(({ Situacion }) => Situacion)).toEqual([
    'Leida',
    'Leida',
    'Leida',
    'Pendiente',
  ])
})

test('a read mark that fails or is refused comes undone; a failed load says so and keeps the count', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  await app.open('/test/SideNavbar')
  await page.getByRole('button', bell).click()
  const marks = page.getByRole('button', { name: 'Marcar como leída' })

  // Holding the reply makes the early change visible: the mark drops the buttons from 3 to 2
  // before the ERP answers, and the fault, once released, brings back 3. An HTTP error and a
  // refusal in a normal reply must end alike.
  for (const fault of [{ status: 500 }, { body: { valor: false } }]) {
    const release = erp.hold({ path: MARK, ...fault })
    await marks.first().click()
    await expect(marks).toHaveCount(2)
    release()
    await expect(marks).toHaveCount(3)
  }

  erp.fail({ path: LOAD, status: 500 })
  await marks.first().click()
  await expect(app.toasts).toHaveText('No se han podido consultar las alertas.')
  await expect(page.getByRole('button', bell)).toHaveText('Avisos3')

  const retry = app.popup.getByRole('button', { name: 'Reintentar' })
  // Nothing releases this hold. The retry button goes while the request is open and has to return
  // after 60 seconds without an answer, or the user could not ask again.
  erp.hold({ path: LOAD })
  await retry.click()
  await expect(retry).toBeHidden()
  await page.clock.fastForward(60_000)
  await expect(retry).toBeVisible()
})

test('asks once a minute when the interval is no use, and no more once switched off', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ settings: { 'Alertas.TiempoActualizacionAutomatica': 0 } })
  await page.clock.install()
  await app.open('/test/SideNavbar')
  await expect(page.getByRole('button', bell)).toHaveText('Avisos3')

  erp.datos.alertas.shift()
  await page.clock.fastForward(60_000)
  await expect(page.getByRole('button', bell)).toHaveText('Avisos2')

  // A refusal counts as an empty list: the number goes and no toast shows, unlike the status 500
  // in the test above.
  erp.fail({ path: LOAD, refusal: 'No hay alertas.', times: 1 })
  await page.clock.fastForward(60_000)
  await expect(page.getByRole('button', bell)).toHaveText('Avisos')
  await expect(app.toasts).toHaveText('')

  await app.setSettings({ 'Alertas.ActivarConFiltro': false })
  await page.clock.fastForward(60_000)
  await page.getByRole('button', bell).click()
  await expect(app.popup).toContainText('Las alertas están desactivadas')
  await expect(page.getByRole('button', bell)).toHaveText('Avisos')
  // One load at the opening and one for each of the first two minutes. The third minute passes
  // with the alerts off and adds none.
  expect(erp.sent(LOAD)).toHaveLength(3)
})

test('a pushed message opens its alert, and a viewer that goes leaves the other one listening', async ({
  page,
  app,
}) => {
  await app.open('/test/SideNavbar')
  await page.getByRole('button', { name: 'Recibir mensaje' }).click()
  await app.toasts.getByText('Camión en muelle').click()
  await expect(app.popup).toContainText('Carga A/12105/03 - 09:05')
  await app.pressBack()
  await page.evaluate(() => window.mainStack!.back()) // The test page has another use for the key.

  await page.getByRole('button', { name: 'Menú' }).click()
  await page.getByRole('button', { name: 'Notificaciones', exact: true }).click()
  await expect(app.popup).toContainText('No tiene alertas por leer')
})

test('a new user is told how to switch the alerts on, and gets those of the first point', async ({
  page,
  app,
}) => {
  app.preset({ settings: { 'Alertas.ActivarConFiltro': false } })
  await app.open('/')
  await app.screen.getByRole('button', { name: 'Paletizado por pedidos' }).click()
  await app.screen.getByRole('button', { name: 'Más', exact: true }).waitFor()
  await app.screen.getByRole('button', bell).click()
  await expect(app.popup).toContainText('«Más»')
  await app.pressBack()

  await page.getByRole('button', { name: 'Más', exact: true }).click()
  await app.popup.locator('.toggle').first().click()
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  await app.screen.getByRole('button', bell).click()
  await expect(app.popup.getByRole('article')).toHaveText([/A-2184/, /punto de paletizado P1/])
})
