/*
 * Tests the dumping home: the chosen line and point, the orders and production outputs tied to a
 * point, and the saved options. A test changes something on screen and then compares the field,
 * the toasts, the requests sent and the ERP data, which should tell the same story. Failures and
 * held replies are set up just before the action they are meant to hit, and data that the home
 * should find on opening is changed before openHome.
 */
import { expect, test, type App } from '../fixtures'
import { searchField } from '../support/searchField'
import { signInForm, signOut } from '../support/signInForm'
import { dumpingPages, HOME } from './dumpingPages'

const salidasOf = (app: App) => app.screen.getByRole('textbox', { name: 'Salidas de producción' })

test('what is tied to a point goes with it to the reader, and no further', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  const pedidos = app.screen.getByRole('textbox', { name: 'Líneas de pedido de venta' })
  const salidas = salidasOf(app)
  const punto = searchField(app.screen, 'Punto de volcado')
  await at.openHome(411)
  await expect(salidas).toHaveValue('Fruta gruesa')

  await at.button('Buscar: Líneas de pedido de venta').click()
  await app.popup.getByRole('checkbox', { name: 'A / 4102 - 1' }).click()
  await app.popup.getByLabel('Referencia').fill('tria-204')
  await app.popup.getByRole('checkbox', { name: 'Marcar todo' }).click()
  await app.popup.getByRole('button', { name: 'Detalle de la línea' }).first().click()
  await expect(app.popup).toContainText(/Fecha de entrega\d+\/\d+\/\d{4}$/)
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()
  // Leaving the list with back keeps the marks, with no need for 'Confirmar'.
  await app.pressBack()
  await expect(pedidos).toHaveValue('A/4102-1, A/4101-1, A/4101-2')
  await expect(app.toasts).toHaveText('Pedidos asociados: A/4102-1, A/4101-1, A/4101-2')

  // A list that cannot be loaded says nothing about the orders, so closing it must leave the three
  // tied ones as they were.
  erp.fail({ path: '/LineasPedidoVentaParaPicking', status: 500, times: 2 })
  await at.button('Buscar: Líneas de pedido de venta').click()
  await app.answer()
  await expect(app.popup).toContainText('No se ha podido cargar')
  await app.popup.getByRole('button', { name: 'Volver' }).click()
  await expect(app.popup).toBeHidden()
  await expect(pedidos).toHaveValue('A/4102-1, A/4101-1, A/4101-2')

  async function chooseSalidas(...names: string[]) {
    await at.button('Buscar: Salidas de producción').click()
    for (const name of names) await app.popup.getByRole('checkbox', { name }).click()
    await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  }
  // The refusal is used up by the first save. Until a save succeeds, the field must go on showing
  // the link the ERP really has.
  erp.fail({ path: '/GuardarPuntosVolcadoElementoProduccion', refusal: 'No.', times: 1 })
  await chooseSalidas('S3')
  await expect(app.toasts).toContainText('No se han podido guardar')
  await expect(salidas).toHaveValue('Fruta gruesa')
  // The clicks toggle: S1 is linked already and gets unmarked, S2 gets marked. So 'Fruta gruesa'
  // gives way to 'Fruta mediana', which is element 412.
  await chooseSalidas('S1', 'S2')
  await expect
    .poll(() => erp.datos.enlacesPuntoVolcado)
    .toMatchObject([{ idPuntoVolcado: 411, idElemento: 412 }])
  await expect(salidas).toHaveValue('Fruta mediana')
  await expect(app.toasts).toContainText('guardadas · Fruta mediana')

  await at.enter('Volcar')
  await expect(app.screen.locator('.linea-punto')).toHaveText(
    /Tría \/ Volcador de cajones.*A\/4102-1, A\/4101-1, A\/4101-2.*Salida 2/,
  )
  await at.back('Volcado')
  // Changing the point changes what the reader's header shows: this one has no output to name.
  await punto.replace('a mano')
  await at.enter('Volcar')
  await expect(app.screen.locator('.linea-punto')).not.toContainText('Salida')
  await at.back('Volcado')
  await punto.replace('palots')
  await expect(salidas).toHaveValue('')
  // Back on the first point, the orders are still gone: they were tied to the earlier choice and
  // do not return with it.
  await punto.replace('cajones')
  await expect(pedidos).toHaveValue('')
  await at.enter('Volcar')
  await expect(app.screen).not.toContainText('A/4101')
})

test('links of a point are made once, whatever becomes of their replies', async ({ page, app, erp }) => {
  const path = '/GuardarPuntosVolcadoElementoProduccion'
  const at = dumpingPages({ page, app, erp })
  const row = app.popup.getByRole('checkbox', { name: 'S2' })
  const confirm = app.popup.getByRole('button', { name: 'Confirmar' })
  const linksOf2 = () => erp.datos.enlacesPuntoVolcado.filter(({ idElemento }) => idElemento === 412)
  const openSalidas = () => at.button('Buscar: Salidas de producción').click()
  // The clock has to be installed before the home opens, so that the page's timers run on it and
  // fastForward can move them.
  await page.clock.install()
  await at.openHome(411)
  // Opening the home already sends one request to this path, so the counts below start from 1.
  await expect.poll(() => erp.sent(path)).toHaveLength(1)

  // The reply to the first save stays out until release is called, while the same output is marked
  // and confirmed again.
  const release = erp.hold({ path, times: 1 })
  await openSalidas()
  await row.click()
  await confirm.click()
  await expect.poll(() => erp.sent(path)).toHaveLength(2)
  await openSalidas()
  await page.clock.fastForward(10_000)
  await row.click()
  await confirm.click()
  // With the first save still unanswered, the app asks instead of linking S2 a second time. The s
  // flag lets the pattern run across line breaks.
  await expect(app.dialog).toContainText(/Fruta mediana.*puede llegar/s)
  release()
  await expect(app.toasts).toContainText('Registrado')
  // One link, although S2 was confirmed twice.
  expect(linksOf2()).toHaveLength(1)

  await openSalidas()
  await app.popup.getByRole('checkbox', { name: 'S3' }).click()
  // With afterWork the ERP does the work and just the reply is lost. The list fails in the same
  // way once, so the app cannot learn at once that S3 was linked.
  erp.fail({ path, afterWork: true, times: 1 })
  erp.fail({ path: '/SalidaProduccionxLineaProduccionPuntoVolcado', afterWork: true, times: 1 })
  await confirm.click()
  await app.answer()
  await openSalidas()
  await expect(row).toBeChecked()
  await confirm.click()
  await expect.poll(() => erp.sent(path)).toHaveLength(4)
  // Once the list has been read again, S3 counts as linked. Confirming then leaves nothing to add,
  // and the request goes out with an empty list.
  expect(erp.sent(path)[3]?.body).toEqual([])
})

test('the outputs field says what the ERP has, also without a network', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  const openSalidas = () => at.button('Buscar: Salidas de producción').click()
  const confirm = app.popup.getByRole('button', { name: 'Confirmar' })
  // Fails the first load of the outputs only, so 'Reintentar' in the popup gets the list.
  erp.fail({ path: '/SalidaProduccionxLineaProduccionPuntoVolcado', status: 500, times: 1 })
  await at.openHome(411)
  await app.answer()
  await expect(salidasOf(app)).toHaveAttribute('placeholder', 'No se ha podido cargar la lista')
  await openSalidas()
  await app.popup.getByRole('button', { name: 'Reintentar' }).click()
  await app.popup.getByRole('checkbox', { name: 'S2' }).click()
  await page.context().setOffline(true)
  await confirm.click()
  await expect(app.dialog).toContainText('No se ha enviado')
  await app.answer()
  // Nothing has reached the ERP, so the field must not show S2 yet.
  await expect(salidasOf(app)).toHaveValue('Fruta gruesa')

  await page.context().setOffline(false)
  await openSalidas()
  // S2 is not clicked again: its mark has outlived the failed send, and a click here would remove
  // it.
  await confirm.click()
  await expect(salidasOf(app)).toHaveValue('Fruta gruesa, Fruta mediana')
  await expect.poll(() => erp.datos.enlacesPuntoVolcado.map(({ idElemento }) => idElemento)).toContain(412)
})

test('an output is not taken for the palletizing point with the same id', async ({ page, app, erp }) => {
  const path = '/GuardarPuntosVolcadoElementoProduccion'
  const at = dumpingPages({ page, app, erp })
  const kinds = app.popup.getByRole('combobox')
  const confirm = app.popup.getByRole('button', { name: 'Confirmar' })
  const [enlace] = erp.datos.enlacesPuntoVolcado
  // Copies the existing link but with type 3 and element 412, the same number as output S2.
  // Matching by idElemento alone would show 'Fruta mediana' as linked, while it is the palletizing
  // point 'Mesa de segunda' that is.
  erp.datos.enlacesPuntoVolcado.push({ ...enlace!, Id: 7, tipo: 3, idElemento: 412 })
  await at.openHome(411)
  await expect(salidasOf(app)).toHaveValue('Fruta gruesa')
  await at.button('Buscar: Salidas de producción').click()
  await kinds.selectOption('Punto de paletizado')
  await expect(app.popup.getByRole('checkbox', { name: 'Mesa de segunda' })).toBeChecked()
  await kinds.selectOption('Salida de producción')
  await app.popup.getByRole('checkbox', { name: 'S2' }).click()
  erp.fail({ path, status: 500, times: 1 })
  await confirm.click()
  await expect(app.dialog).toBeVisible()
  // A negative expectation passes at once if the toast has not come yet, which is why the dialog
  // is awaited first.
  await expect(app.toasts).not.toContainText('guardadas')
})

test('marked outputs are saved although the other type of element still loads', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await at.openHome(411)
  await expect(salidasOf(app)).toHaveValue('Fruta gruesa')
  await at.button('Buscar: Salidas de producción').click()
  await app.popup.getByRole('checkbox', { name: 'S2' }).click()
  // The hold is not released in this test, so the list of palletizing points stays loading while
  // the popup is closed. Closing must still save the mark on S2.
  erp.hold({ path: '/SalidaProduccionxLineaProduccionPuntoVolcado', times: 1 })
  await app.popup.getByRole('combobox').selectOption('Punto de paletizado')
  await app.popup.getByRole('button', { name: 'Volver' }).click()
  await expect(app.screen.getByLabel('Salidas de producción').first()).toHaveValue(
    'Fruta gruesa, Fruta mediana',
  )
  expect(erp.datos.enlacesPuntoVolcado.map(({ idElemento }) => idElemento)).toContain(412)
})

test('an output that another tablet has linked meanwhile shows as linked', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  await at.openHome(411)
  await expect(salidasOf(app)).toHaveValue('Fruta gruesa')
  // Added after the home has loaded its outputs, so the popup shows S2 as checked only if it asks
  // the ERP again on opening.
  erp.datos.enlacesPuntoVolcado.push({ ...erp.datos.enlacesPuntoVolcado[0]!, Id: 7, idElemento: 412 })
  await at.button('Buscar: Salidas de producción').click()
  await expect(app.popup.getByRole('checkbox', { name: 'S2' })).toBeChecked()
})

test('saved defaults reach the home and the ERP; a remembered line beats them', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  const linea = searchField(app.screen, 'Línea de producción')
  const punto = searchField(app.screen, 'Punto de volcado')
  await at.openHome()

  await at.button('Configuración').click()
  await searchField(app.popup, 'Línea por defecto').replace('Lavado')
  await app.popup.getByText('Confirmar antes de volcar').click()
  // Refused once: the popup must stay open with the choices intact, since 'Guardar' is pressed
  // again without filling anything in.
  erp.fail({ path: '/GuardarUsuarioLineaProduccion', refusal: 'No.', times: 1 })
  await app.popup.getByRole('button', { name: 'Guardar' }).click()
  await expect(app.toasts).toContainText('No se ha podido guardar')
  await app.popup.getByRole('button', { name: 'Guardar' }).click()
  await expect(punto.input).toHaveValue('V9 Balsa de lavado')
  // Index 1 is the save that went through. It carries both lines, because the old default has to
  // be cleared: 141 takes over with point 419, and 41 loses its mark and its point.
  expect(erp.sent('/GuardarUsuarioLineaProduccion')[1]?.body).toMatchObject([
    { Id: 141, LineaPorDefecto: true, PuntoVolcadoDefecto: { Id: 419 }, ConfirmacionPreviaVolcado: false },
    { Id: 41, LineaPorDefecto: false, PuntoVolcadoDefecto: null },
  ])

  await linea.replace('Tría')
  // Choosing the line by hand has left no point, so the reader must not open.
  await at.button('Volcar').click()
  await expect(app.toasts).toContainText('Elija antes la línea y el punto')
  await app.pressBack()
  await app.open(HOME)
  // The line chosen by hand is still there after leaving and returning, although the default is
  // now 141. After leaving once more through 'Volver', the default comes back.
  await expect(linea.input).toHaveValue('L41 Tría y selección')
  await at.button('Volver').click()
  await app.open(HOME)
  await expect(linea.input).toHaveValue('L141 Lavado y encerado')
})

test('saving an option leaves the chosen point, its orders and the other options alone', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  const punto = searchField(app.screen, 'Punto de volcado')
  // The tablet's setting says false while the default line in the ERP says true. The save further
  // down must send true, so the ERP's value has to win over the tablet's.
  app.preset({ settings: { 'Volcado.ConfirmacionAntesDeVolcar': false } }) // Switched on again on another tablet.
  await at.openHome()
  await punto.press('Quitar')
  await punto.press('Leer un código')
  await app.showToCamera('V1')
  await expect(punto.input).toHaveValue('V1 Volcador de cajones')
  await at.tie('A / 4101 - 1')
  await at.button('Configuración').click()
  // Changes one option that has nothing to do with the point, the orders or the confirmation;
  // those are then checked to be as before.
  await app.popup.getByText('Leer códigos de barras por defecto').click()
  await app.popup.getByRole('button', { name: 'Guardar' }).click()
  await expect(app.toasts).toContainText('Configuración guardada')
  expect(erp.sent('/GuardarUsuarioLineaProduccion')[0]?.body).toMatchObject([
    { ConfirmacionPreviaVolcado: true },
  ])
  await expect(app.popup).toBeHidden()
  await expect(punto.input).toHaveValue('V1 Volcador de cajones')
  const pedidos = app.screen.getByRole('textbox', { name: 'Líneas de pedido de venta' })
  await expect(pedidos).toHaveValue('A/4101-1')

  const look = async () => {
    await at.button('Buscar: Líneas de pedido de venta').click()
    await expect(app.popup.getByRole('checkbox', { name: 'A / 4101 - 1' })).toBeVisible()
  }
  // The same list is left in two ways without touching a mark: back keeps the order tied, while
  // 'Volver' unties it and the toast names it.
  await look()
  await app.pressBack()
  await expect(app.popup).toBeHidden()
  await expect(pedidos).toHaveValue('A/4101-1')
  await look()
  await app.popup.getByRole('button', { name: 'Volver' }).click()
  await expect(app.toasts).toContainText('queda sin pedidos asociados · ya no: A/4101-1')

  await at.tie('A / 4101 - 1')
  await expect(pedidos).toHaveValue('A/4101-1')
  // Unlike the failed load in the first test, a refusal counts as a list without orders, and
  // confirming it empties the field.
  erp.fail({ path: '/LineasPedidoVentaParaPicking', refusal: 'No hay pedidos.' })
  await at.tie()
  await expect(pedidos).toHaveValue('')
})

test('orders that stay tied overnight show their day, wherever the tablet was left', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  const header = app.screen.locator('.linea-punto')
  const pedidos = app.screen.getByRole('textbox', { name: 'Líneas de pedido de venta' })
  await page.clock.install()
  await at.openHome(411)
  await at.tie('A / 4101 - 1')
  await expect(pedidos).toHaveValue('A/4101-1')
  await at.enter('Volcar')
  // The lookahead makes sure that no day follows the order while it is still the day it was tied.
  await expect(header).toContainText(/A\/4101-1(?!\s\()/)
  // Moves the page past midnight with the reader open. The header must gain the day by itself, and
  // the home below must show it too on return.
  await page.clock.fastForward('24:00:00')
  await expect(header).toContainText(/A\/4101-1\s\(\d+\/\d+\)/)
  await at.back('Volcado')
  await expect(pedidos).toHaveValue(/^A\/4101-1\s\(\d+\/\d+\)$/)
})

test('who has switched off the question before a dump finds it off after a colleague, who is asked', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  const toggle = app.popup.getByRole('switch', { name: 'Confirmar antes de volcar' })
  await at.openHome()
  await at.button('Configuración').click()
  await toggle.uncheck({ force: true })
  await app.popup.getByRole('button', { name: 'Guardar' }).click()
  await expect(app.popup).toBeHidden()
  // The colleague comes first and must find the question on; 'demo' then signs in again and must
  // find it off. The order matters for the end as well, which needs 'demo' signed in.
  for (const user of ['operario', 'demo']) {
    await app.pressBack()
    await signOut(page)
    await signInForm(page).submit(user)
    await expect(app.screen).toBeVisible()
    await app.open(HOME)
    await at.button('Configuración').click()
    await expect(toggle).toBeChecked({ checked: user !== 'demo' })
    // Closes the popup, so that the back at the start of the next round leaves the home.
    await app.pressBack()
  }
  await at.enter('Volcar')
  // The scan alone dumps the unit: the toast has to come with no question answered in between.
  await app.scan('41503')
  await expect(app.toasts).toContainText('Palé 41503 volcado')
})
