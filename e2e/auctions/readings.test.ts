/*
 * Works the auction screens with scanned labels, typed batch numbers and ERP replies that are slow
 * or fail, and checks where a reading ends up. The locators come from auction(), and the ERP is
 * steered through erp: hold() keeps replies back until the function it returns is called, fail()
 * breaks requests, and sent() gives the requests to count or inspect. The timing tests share one
 * order: hold, act, wait until the request is out, act again, then release. What counts in the end
 * is the ERP's own data, read with soldIn(), besides what the screen shows.
 */
import { expect, test } from '../fixtures'
import { auction, labelOf, SAVE, soldIn, VENTA } from './auctionPage'

test('a label opens a new listing wherever the focus is, and no other field keeps it', async ({
  page,
  app,
  erp,
}) => {
  const { button, articulo, cliente, corte } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  // The first pass scans with the cursor in the article field, the second after that field has
  // lost it, so the label must find its way without the focus.
  for (const isFocused of [true, false]) {
    if (isFocused) await articulo.input.click()
    else await articulo.input.blur()
    // Without this reset the second pass would find the first pass's look-up at index 0 and pass
    // even if nothing had been sent.
    erp.requests = []
    await app.scan(labelOf(5003))
    await expect(articulo.input).toHaveValue(/Tomate/)
    expect(JSON.stringify(erp.sent('APPTILLORA_ArticulosVentaPDA')[0]?.body)).toContain(`cb:${labelOf(5003)}`)
    // The article is already filled, so a second label is refused with a toast. The focused field
    // must stay empty too: the code of a refused label may not be left in it as if it had been
    // typed.
    for (const { input } of [cliente, corte]) {
      await input.click()
      await app.scan(labelOf(5004))
      await expect(app.toasts).toContainText(`${labelOf(5004)}. Abra antes «Partidas», o quite el artículo`)
      await expect(input).toHaveValue('')
    }
    // Removing the article empties the field for the next pass and must bring the focus back to
    // it.
    await articulo.press('Quitar')
    await expect(articulo.input).toBeFocused()
  }
})

test('the number of a label that cannot be read is typed, and brings its batch along', async ({
  page,
  app,
}) => {
  const { button, articulo } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  // The whole label code goes through the article search here instead of app.scan, and must still
  // bring the batch along, not just the article.
  await articulo.search(labelOf(5003))
  await expect(articulo.input).toHaveValue(/Tomate/)
  await expect(app.screen).toContainText('Partida P/5003')
})

test('a code that comes while an article is still looked up does not empty it', async ({
  page,
  app,
  erp,
}) => {
  const { button, articulo } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  // Both look-ups are held, the one for «TOM» and the one for the scanned code, so that they
  // overlap.
  const release = erp.hold({ procedure: 'APPTILLORA_ArticulosVentaPDA' })
  await articulo.search('TOM')
  await app.scan('93001')
  // Two requests show that the scan did not wait for the search. Releasing earlier would let the
  // search finish first and the overlap would not be tested.
  await expect.poll(() => erp.sent('APPTILLORA_ArticulosVentaPDA')).toHaveLength(2)
  release()
  await expect(app.dialog).toContainText('No hay mercancía disponible')
  // The dialog belongs to the scanned code. The article found by the search has to survive it.
  await expect(articulo.input).toHaveValue(/Tomate/)
})

test('a batch number that was typed without Enter is not left behind', async ({ page, app, erp }) => {
  const { button, openPartidas, articulo, row } = auction({ page, app })
  await openPartidas()
  const field = app.screen.getByRole('textbox', { name: 'Etiqueta de la partida' })
  // No Enter follows, so the number is still text in the field and not yet a reading.
  await field.pressSequentially('5003', { delay: 150 })
  // This first tap must not leave the screen: it warns about the unread number and keeps the
  // field, where Enter then reads it. The second tap goes through.
  await button('Nuevo listín').click()
  await expect(app.toasts).toContainText('«5003» no se ha leído')
  await field.press('Enter')
  await expect(row(5003)).toBeVisible()
  await button('Nuevo listín').click()
  await expect(articulo.input).toBeVisible()
  // The equality is exact. Batch 5001 is not read in this test, so its 12 were in listing 101
  // before; 5003 adds its 10 once, although it was typed once and sent after a warning.
  expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10 })
})

test('a typed number that two series have lets the clerk choose the batch', async ({ page, app, erp }) => {
  const { button, openPartidas, row } = auction({ page, app })
  const { entradasSubasta, partidas } = erp.datos
  const partida = partidas.find(({ Numero }) => Numero === 5003)!
  const entrada = entradasSubasta.find(({ idPartida }) => idPartida === partida.Id)!
  // The copy keeps the number 5003 but gets its own Id and series, so the number alone no longer
  // tells which batch is meant. Its auction entry is copied as well and points to the new Id.
  partidas.push({ ...partida, Id: 4999, Serie: 'Q' })
  entradasSubasta.push({ ...entrada, idPartida: 4999 })
  await openPartidas()
  const field = app.screen.getByRole('textbox', { name: 'Etiqueta de la partida' })
  await field.fill('5003')
  await field.press('Enter')
  await expect(app.popup.getByRole('listitem')).toHaveCount(2)
  await app.popup.getByText('Q/5003').click()
  await expect(app.screen.getByRole('listitem').filter({ hasText: 'Q/5003' })).toBeVisible()
  // Picking Q/5003 must not read P/5003 along with it.
  await expect(row(5003)).toBeHidden()
  // The field is empty now, so the magnifier offers batches that nobody typed, such as P/5004.
  // Going back closes the popup before the next step.
  await button('Buscar partida').click()
  await expect(app.popup.getByText('P/5004')).toBeVisible()
  await app.pressBack()

  await test.step('the magnifier looks for what is typed, and the choice takes its place', async () => {
    await field.fill('5004')
    await button('Buscar partida').click()
    // An array makes this check the number of items as well: exactly one entry, P/5004.
    await expect(app.popup.getByRole('listitem')).toHaveText([/P\/5004/])
    await app.popup.getByText('P/5004').click()
    await expect(row(5004)).toBeVisible()
    await expect(field).toHaveValue('')
  })
})

test('the next lot is read into a new listing, which starts with the article of the last one', async ({
  page,
  app,
}) => {
  const { button, openPartidas, articulo, cliente, precio } = auction({ page, app })
  await openPartidas()
  await button('Nuevo listín').click()
  await expect(articulo.input).toHaveValue(/Tomate/)
  await expect(precio).toHaveValue('50')
  // The article shown so far was carried over from the last lot, not read, so a label may replace
  // it: Tomate at 50 becomes Pimiento at 125.
  await app.scan(labelOf(5012))
  await expect(app.screen).toContainText('Partida P/5012')
  await expect(articulo.input).toHaveValue(/Pimiento/)
  await expect(precio).toHaveValue('125')
  await expect(cliente.input).toBeFocused()
  // Now the article comes from a label, and a further label is refused instead of replacing it.
  await app.scan(labelOf(5003))
  await expect(app.toasts).toContainText(`${labelOf(5003)}. Abra antes «Partidas», o quite el artículo`)
  await expect(articulo.input).toHaveValue(/Pimiento/)
})

test('a reattachment keeps its price for its own article, and another one is priced anew', async ({
  page,
  app,
}) => {
  const { button, openPartidas, articulo, precio } = auction({ page, app })
  await openPartidas()
  await button('Reenganche').click()
  await expect(precio).toHaveValue('55')
  await app.scan(labelOf(5003))
  await expect(app.screen).toContainText('Partida P/5003')
  // The price stays at 55 although a batch was read. After the article is removed, batch 5012
  // brings 125, the same price that it gets in an ordinary new listing.
  await expect(precio).toHaveValue('55')
  await articulo.press('Quitar')
  await app.scan(labelOf(5012))
  await expect(app.screen).toContainText('Partida P/5012')
  await expect(precio).toHaveValue('125')
})

test('a label that could not be looked up for a new listing, or is unknown, is named', async ({
  page,
  app,
  erp,
}) => {
  const { button, openPartidas, articulo } = auction({ page, app })
  await openPartidas()
  await button('Nuevo listín').click()
  await expect(articulo.input).toHaveValue(/Tomate/)
  // The two requests behind a label fail in turn. Each failure lasts for one request, so the next
  // scan starts afresh, and the toast has to name the label concerned.
  for (const [procedure, numero] of [
    ['ArticulosVentaPDA', 5003],
    ['PartidasPdtesVenta', 5004],
  ] as const) {
    erp.fail({ procedure, status: 500, times: 1 })
    await app.scan(labelOf(numero))
    await expect(app.toasts).toContainText(`${labelOf(numero)}. No se ha podido buscar`)
  }
  await app.scan(labelOf(5999))
  await expect(app.dialog).toContainText('1002000059991 · No hay mercancía disponible')
  await app.answer()
  await expect(articulo.input).toHaveValue('') // It was the last lot's.
  await app.scan(labelOf(5004))
  await expect(app.screen).toContainText('Partida P/5004')
})

test('an open listing tells where its batches are read, and shows how each reading fares', async ({
  page,
  app,
  erp,
}) => {
  const { corte, openListin, showTab, row } = auction({ page, app })
  await openListin('Bernal')
  await app.scan(labelOf(5004))
  await expect(app.toasts).toContainText(`${labelOf(5004)}. Abra antes «Partidas».`)
  // The label is refused on this tab, and text already typed in the focused field must stay as it
  // was.
  await corte.input.fill('Extra')
  await app.scan(labelOf(5004))
  await expect(corte.input).toHaveValue('Extra')
  await showTab('Partidas')

  const last = app.screen.getByRole('status').filter({ hasText: 'Última lectura' })
  // Taken before the readings, so that the check below sees a change in the ERP and not only on
  // the screen.
  const sold = soldIn(erp, 101)
  const release = erp.hold({ path: '/SalesListing' })
  await app.scan(labelOf(5004))
  await expect(last).toContainText(/1002000050041.*Esperando/)
  await app.scan(labelOf(5003))
  // The second reading of 5004 is queued while the first still waits for its reply. It must not
  // end in a dialog.
  await app.scan(labelOf(5004))
  release()
  await expect(last).toContainText(/1002000050031.*Leída/)
  await expect(row(5004)).toBeVisible()
  expect(soldIn(erp, 101)).not.toEqual(sold)
  await expect(app.dialog).toBeHidden()

  // A failed look-up gives a toast, while a batch without goods, as 5999 below, is marked as
  // rejected and opens a dialog.
  erp.fail({ procedure: 'PartidasPdtesVenta', status: 500, times: 1 })
  await app.scan(labelOf(5998))
  await expect(app.toasts).toContainText('1002000059981 · No se ha podido buscar la partida')

  await app.scan(labelOf(5999))
  await expect(last).toContainText(/1002000059991.*Rechazada/)
  await expect(app.dialog).toContainText('1002000059991 · Tomate pera · No hay mercancía disponible')
})

test('labels read while a new listing is saved wait for its batches', async ({ page, app, erp }) => {
  const { button, articulo, cliente, precio, tab, row } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  await articulo.search('TOM')
  // The customer's authorisation is still open when the tab is tapped, so the screen has to show
  // «Guardando» before the save itself can be answered.
  const findAuthorized = erp.hold({ path: '/GetAuthorized' })
  await cliente.search('93001')
  await precio.fill('61')
  const release = erp.hold({ path: SAVE })
  await tab('Partidas').click()
  await expect(app.screen).toContainText('Guardando')
  findAuthorized()
  // Both labels are read while the save is held, when the new listing has no answer from the ERP
  // yet. They must be kept and sold after it.
  await app.scan(labelOf(5003))
  await app.scan(labelOf(5004))
  release()
  await expect(row(5003)).toBeVisible()
  await expect(row(5004)).toBeVisible()
})

for (const path of ['/OpenSalesListings', SAVE])
  test(`with slow replies of ${path} each label waits for the one before, and all are sold`, async ({
    page,
    app,
    erp,
  }) => {
    // The clock has to be replaced before the app opens, or timers started by then would not
    // follow fastForward.
    await page.clock.install()
    const { openPartidas, row } = auction({ page, app })
    await openPartidas()
    // Opening the listing may already have used this path, so the test waits for one request more
    // than before.
    const before = erp.sent(path).length
    const release = erp.hold({ path })
    await app.scan(labelOf(5003))
    await expect.poll(() => erp.sent(path).length).toBeGreaterThan(before)
    await app.scan(labelOf(5004))
    // Fifteen seconds pass at once while the first label hangs. The second must go on waiting,
    // without a dialog.
    await page.clock.fastForward(15_000)
    release()
    await expect(row(5004)).toBeVisible()
    await expect(app.dialog).toBeHidden()
    expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10, 5004: 48 })
  })

test('a tap on «Nuevo listín» counts while the last label is still looked up', async ({ page, app, erp }) => {
  const { button, openPartidas, articulo } = auction({ page, app })
  const lookUps = () => erp.sent('APPTILLORA_PartidasPdtesVenta').length
  await openPartidas()
  const save = erp.hold({ path: SAVE })
  await app.scan(labelOf(5003))
  await expect.poll(() => erp.sent(SAVE)).toHaveLength(1)
  await app.scan(labelOf(5004))
  // The first label's look-up is already counted here. A higher count therefore means that the
  // second label, queued behind the held save, is now being looked up.
  const before = lookUps()
  const findPartida = erp.hold({ procedure: 'APPTILLORA_PartidasPdtesVenta' })
  save()
  await expect.poll(lookUps).toBeGreaterThan(before)
  await button('Nuevo listín').click()
  findPartida()
  await expect(articulo.input).toBeVisible()
  // Read once, without polling: when the new listing appears, the 48 of batch 5004 must already be
  // in the old one.
  expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10, 5004: 48 })
})
