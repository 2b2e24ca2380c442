/*
 * Follows a code from the moment it is read or typed to the message about it and to the pallets
 * the ERP then holds. The same pallet may be read on the order's page or within one of its lines,
 * and the two send different requests and word their messages differently. Replies are held back
 * with erp.hold where a test needs to see the time in between, and let go by calling what it
 * returned. The parameter for continuous reading is preset before an order is opened.
 */
import { expect, test } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { scanAtPace } from '../support/scan'
import { searchField } from '../support/searchField'
import { barcodeOf, cargaOf, expeditionPages, LIST, palesOf } from './expeditionPages'

test('the labels of order lines are read one after another into a new order', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  const codes = ['A/4603-1', 'A/4604-1']
  const path = '/LineasPedidoVentaDisponiblesParaExpedicion'
  await app.open(`${LIST}EditLines`)
  // An unknown code must leave the field empty, or the next code would be added to its text.
  await app.scan('99999999')
  await expect(app.toasts).toContainText('No se han encontrado resultados')
  await expect(searchField(app.screen, 'Línea de pedido').input).toHaveValue('')
  // While the reply is held, the second label is read before the first has been answered, so
  // neither may push the other out.
  const release = erp.hold({ path })
  for (const code of codes) await app.scan(code)
  release()
  for (const code of codes) await expect(app.screen).toContainText(code)
  // The first request was for the unknown code and is cut off. The rest must be one search per
  // label, in the order of reading.
  expect(
    erp
      .sent(path)
      .slice(1)
      .map(({ query }) => query.filtro),
  ).toEqual(codes.map(code => `Id:${code}`))

  await at.button('Continuar').click()
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 124')
})

test('no temperature and no plate is a code, read fast or slowly, long or short', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(121)
  await at.openLinea(0)
  await at.act('Palés cargados', [46001], 'Cambiar temperatura')
  const temperature = at.sheet.getByRole('textbox')
  await temperature.fill('4,5')
  // An open sheet takes no codes: the scan is answered with a toast, and the 4,5 typed before must
  // stay untouched.
  await app.scan(barcodeOf(46002))
  await expect(app.toasts).toContainText('Cierre antes esta ventana')
  await expect(temperature).toHaveValue('4,5')
  await scanAtPace(page, 4, '4600\r')
  await expect(temperature).toHaveValue('4,5')
  await temperature.fill('')
  // At this slow pace the keys look like typing. Whatever they leave in the emptied field, Guardar
  // must refuse it as a temperature.
  await scanAtPace(page, 200, `${barcodeOf(46002)}\r`)
  await at.choose('Guardar')
  await expect(app.toasts).toContainText('Escriba la temperatura en grados')
  await temperature.fill('4,5')
  await at.choose('Guardar')
  await expect(at.list('Palés cargados')).toContainText('Temperatura 4,5°C')

  await at.button('Volver').click()
  await expect(at.button('Finalizar expedición')).toBeVisible()
  await at.option('Editar orden')
  const plate = searchField(app.screen, 'Matrícula').input
  // Remembered so that the saved order can show that the scan made in the plate field has left
  // nothing behind.
  const before = await plate.inputValue()
  for (const field of [app.screen.getByLabel('Temperatura'), plate]) {
    await field.click()
    await app.scan(barcodeOf(46002))
    await expect(app.toasts).toContainText('Aquí no se leen códigos')
  }
  // A number in the form of a serial number is refused even with a unit after it, while a range
  // such as -2 a 2 ºC is accepted and stored as the text it is.
  await app.screen.getByLabel('Temperatura').fill('4600 ºC')
  await at.button('Guardar').click()
  await expect(app.toasts).toContainText('Escriba la temperatura en grados')
  await app.screen.getByLabel('Temperatura').fill('-2 a 2 ºC')
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 121')
  expect(cargaOf(erp, 121)).toMatchObject({ Matricula: before, Temperatura: '-2 a 2 ºC' })
})

test('with continuous reading each pallet shows as waiting, accepted or refused; a serial number is typed once', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(123, 'Cargas pendientes')
  await at.openLinea(1)
  await at.openScanner()
  const last = app.popup.getByRole('status').filter({ hasText: 'Última lectura' })

  // This choice holds for one reading: 46010 is taken as a serial number, and the codes after it
  // are barcodes again without another choice.
  await app.popup.getByRole('radio', { name: 'Número de serie' }).check()
  // Holds the first loading alone, which gives time to see it as waiting; later pallets are
  // answered at once.
  const release = erp.hold({ path: '/ReservarYCargarPaleXOrdenCarga', times: 1 })
  await app.scan('46010')
  await expect(last).toContainText(/46010.*Esperando/)
  release()
  await expect(last).toContainText(/46010.*Leída/)
  await app.scan(barcodeOf(46033))
  await expect(last).toContainText(/46033.*Rechazada/)
  await app.scan(barcodeOf(46999))
  await expect(last).toContainText(/46999.*Rechazada/)
  await app.scan(barcodeOf(46011))
  await expect(last).toContainText(/46011.*Leída/)
  // Refusals stay listed beside the later success, in the order of reading. The s flag lets the
  // dots match across line breaks.
  await expect(at.outcome).toContainText(/46033.*46999.*Palé 46011 cargado/s)
  expect(palesOf(erp, 123)).toEqual([[], ['46010:2', '46011:2'], []])
})

test('a refusal that names no pallet is told with the one that was read', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  // The same refusal is used for both requests. On the order's page the message is led by the
  // serial number, within a line by the whole barcode.
  const fault = { refusal: 'Puerta cerrada.', times: 1 }
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(121)
  erp.fail({ path: '/CargarPaleXOrdenCargaSinLineaOrdenCarga', ...fault })
  await at.read(46002)
  await expect(at.outcome).toContainText('46002: Puerta cerrada.')
  // With continuous reading the popup stays open after a pallet, so it is closed before a line is
  // opened.
  await at.inPopup('Cerrar').click()

  await at.openLinea(0)
  erp.fail({ path: '/ReservarYCargarPaleXOrdenCarga', ...fault })
  await at.read(46002)
  await expect(at.outcome).toContainText(`${barcodeOf(46002)}: Puerta cerrada.`)
})

test('of pallets that are refused in a row, those that have had their time are shown no more', async ({
  page,
  app,
}) => {
  const at = expeditionPages({ page, app })
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(121)
  await page.clock.install()
  await at.openScanner()
  // Each refusal has its own time, which later ones do not renew. At the end 46001 is 8 seconds
  // old, 46033 is 4 and 46034 is new, so the first must be gone.
  for (const pale of [46001, 46033, 46034]) {
    await app.scan(barcodeOf(pale))
    await expect(at.outcome).toContainText(`El palé ${pale} ya está cargado`)
    if (pale !== 46034) await page.clock.runFor(4000)
  }
  await expect(at.outcome).not.toContainText('46001')
})

test('a serial number that was typed as a barcode is told to be of the other kind', async ({ page, app }) => {
  const at = expeditionPages({ page, app })
  app.preset({ params: { IntroduccionManualCBLecturaPalesExpeciones: false } }) // With the camera.
  await at.openOrden(121)
  await at.openScanner()
  await app.popup.getByRole('radio', { name: 'Número de serie' }).check()
  await at.inPopup('Cerrar').click()
  await at.openScanner() // For a barcode again.
  await app.scan('46010')
  await expect(at.outcome).toContainText('46010. Si es otro tipo de código, elija antes «Número de serie».')
  // Within a line the same hint comes as an alert, not among the outcomes.
  await at.openLinea(0)
  await at.openScanner()
  await app.scan('46010')
  await expectAlert(app, 'elija antes «Número de serie»')
})

test('a pallet that is found only after its line was left is told to be read again', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(121)
  await at.openLinea(0)
  const release = erp.hold({ path: '/ObtenePalePorCodigoDeBarras' })
  await at.read(46002)
  await expect(app.preloader).toBeVisible()
  await expect(app.popup).toBeHidden()
  // The first step back hides the preloader, and the second wants to leave the line but waits for
  // the reading. It takes two more to leave without it.
  await app.pressBack()
  await expect(app.preloader).toBeHidden()
  await app.pressBack()
  await expect(app.preloader).toBeVisible() // For the reading, unless the user goes back once more.
  await app.pressBack()
  await app.pressBack()
  await expect(at.button('Finalizar expedición')).toBeVisible()
  // The pallet is found when its line is no longer open. It is not loaded unasked; the user is
  // told which code to read again.
  release()
  await expect(app.toasts).toContainText(`${barcodeOf(46002)}. Vuelva a leer`)
})

test('whoever goes back while a pallet is looked up still sees what it asks', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(121)
  await at.openLinea(0)
  // Two lookups follow each other, first the pallet by its barcode and then its state. Both are
  // held, so that going back can be tried during each.
  const release = [
    erp.hold({ path: '/ObtenePalePorCodigoDeBarras' }),
    erp.hold({ path: '/EstadoArticuloNumeroSerieParaCargas' }),
  ]
  await at.read(46010)
  for (const next of release) {
    await expect(app.preloader).toBeVisible()
    await expect(app.popup).toBeHidden()
    await app.pressBack()
    await expect(app.preloader).toBeHidden()
    await app.pressBack()
    await expect(app.preloader).toBeVisible()
    next()
    // The popup comes between the two lookups: the second request is not sent until the pallet has
    // been confirmed.
    if (next === release[0]) await at.inPopup('Confirmar').click()
  }
  await app.answer('Reservar y cargar')
  await expect(at.button('Finalizar expedición')).toBeVisible()
  // Back was pressed during both lookups, yet one page may be left. Waiting until no page change
  // is open makes sure that a second one would show in the title.
  await page.waitForFunction(() => window.mainStack?.changes.value === 0)
  await expect(at.title, 'it has gone back one page only').toHaveText('OC / 121')
  expect(palesOf(erp, 121)[0]).toContain('46010:2')
})

test('a refusal stays long enough to be read, and makes way for the next pallet', async ({ page, app }) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(122, 'Cargas pendientes')
  await page.clock.install()
  await at.read(46015)
  await expect(at.outcome).toContainText('No hay ninguna línea con el producto del palé 46015')
  // After 4 seconds the refusal must still be there, as nothing has replaced it. The next pallet
  // then brings its own outcome.
  await page.clock.runFor(4000)
  await expect(at.outcome).toContainText('46015')
  await at.read(46006)
  await expect(at.outcome).toContainText('Palé 46006 cargado')
})
