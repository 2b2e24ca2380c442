import { expect, test } from '../fixtures'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import { auction, BERNAL, labelOf, listinOf, ORTEGA, SAVE, soldIn, VENTA } from './auctionPage'

// One long working day in order: each part builds on the listings and batches that the former one
// has left.
test('a clerk opens a listing by label, reads and cuts down batches, sells the rest and closes', async ({
  page,
  app,
  erp,
}) => {
  const { button, tab, showTab, option, articulo, cliente, corredor, precio, row } = auction({ page, app })
  await app.open(VENTA)
  await expect(app.screen).toContainText('VENTA: 12')
  await expect(button('Elegir venta')).toBeDisabled()
  await button('Nuevo listín').click()
  await tab('Partidas').click()
  await expect(app.toasts).toContainText('Faltan datos: Artículo, Cliente, Corredor, Precio')

  await articulo.input.click()
  // The label stands in for typing the article. It also proposes the price, and the focus goes on
  // to the buyer.
  await app.scan(labelOf(5003))
  await expect(precio).toHaveValue('50')
  await expect(cliente.input).toBeFocused()
  await cliente.search('93001')
  await expect(corredor.input).toHaveValue('Corredurías Amat')
  await button('Bajar al precio siguiente').click()
  await showTab('Partidas')
  // The test data ends at 104, so the new listing is 105. One step down from 50 gives 45 cents.
  expect(listinOf(erp, 105)).toMatchObject({ Precio: 0.45, idCliente: BERNAL, Autorizado: { Id: 50101 } })

  await app.scan(labelOf(5005))
  await expect(app.toasts).toContainText('La partida P/5005 viene en otro envase')
  await app.scan(labelOf(5004))
  // 30 of the batch's 48 packages, at 18 kg each, make the 540 kg. The count is typed but not
  // confirmed, which locks the other row.
  await row(5004).getByRole('textbox').fill('30')
  await row(5004).getByRole('textbox').blur()
  await expect(row(5004)).toContainText('540 kg')
  await expect(row(5003).getByRole('textbox')).toBeDisabled()

  await test.step('a count that is not confirmed goes out with no other save', async () => {
    // The first attempt to save the remark fails. The second opens the sheet again without typing,
    // so the text has to have been kept.
    erp.fail({ path: SAVE, status: 500, times: 1 })
    await button('Opciones').click()
    await option('Observaciones').click()
    await page.getByPlaceholder('Texto').fill('Sin tapa')
    await option('Aceptar').click()
    await app.answer()
    await button('Opciones').click()
    await option('Observaciones').click()
    await option('Aceptar').click()
    await expect.poll(() => listinOf(erp, 105)?.Observaciones).toBe('Sin tapa')
    // The remark is stored, yet 5004 still counts 48: the 30 on the screen did not go along.
    expect(soldIn(erp, 105)).toEqual({ 5003: 10, 5004: 48 })
  })

  // Both ways of leaving are stopped while the count is open.
  for (const leave of [() => button('Siguiente').click(), app.pressBack]) {
    await leave()
    await expect(app.toasts).toContainText('Confirme o deshaga')
    // Waits for the message to go. Otherwise the next check could be met by the one from this
    // round.
    await expect(app.toasts).not.toContainText('Confirme o deshaga')
  }
  await button('Cerrar listines').click()
  await option('Este listín').click()
  await expect(app.toasts).toContainText('Confirme o deshaga')

  await row(5004).getByRole('button', { name: 'Confirmar' }).click()
  // Starts a further listing with what the cut has freed, 48 − 30 = 18 packages. It takes over the
  // price but not the remark.
  await button('Reenganche').click()
  await expect(app.screen).toContainText('Partida P/5004')
  await cliente.search('93002')
  await showTab('Partidas')
  expect(listinOf(erp, 106)).toMatchObject({ Precio: 0.45, idCliente: ORTEGA, Observaciones: '' })
  expect([soldIn(erp, 105), soldIn(erp, 106)]).toEqual([{ 5003: 10, 5004: 30 }, { 5004: 18 }])

  await button('Cerrar listines').click()
  await option('Todos los del artículo').click()
  await app.answer('Continuar')
  await expect(app.screen).toContainText('Sandía')
  // Turns an empty list into a refusal by the ERP. The page has to show that as having no open
  // listings, not as an error to be answered.
  await page.route('**/OpenSalesListings*', async route => {
    const response = await route.fetch()
    const isEmpty = !((await response.json()) as unknown[]).length
    await route.fulfill(isEmpty ? { json: { Valor: false, Mensaje: 'No hay ninguno.' } } : { response })
  })
  await button('Eliminar listín').click()
  await app.answer('Continuar')
  await expect(app.screen).toContainText('No hay listines abiertos')
  await expect(app.dialog).toHaveCount(0)
  // Four listings at the start and two new ones, less the deleted one, leave five, all of them
  // closed.
  expect(erp.datos.listines.map(({ EstadoListin }) => EstadoListin)).toEqual([1, 1, 1, 1, 1])
})

// Both keys send the buyer's code off and move on to the price, where the clerk types without
// waiting.
for (const key of ['Enter', 'Tab'])
  test(`a price is taken whole, also while its buyer is still looked up after ${key}`, async ({
    page,
    app,
    erp,
  }) => {
    const { button, articulo, cliente, precio } = auction({ page, app })
    await page.clock.install()
    await app.open(VENTA)
    await button('Nuevo listín').click()
    await articulo.search('TOM')
    await expect(precio).toHaveValue('50')
    // Keeps the buyer's reply back, so that one digit can be typed before it and one after.
    const release = erp.hold({ procedure: 'APPTILLORA_ClientesSubastasXIdGrupoEmpresarialActividad' })
    await cliente.input.fill('93001')
    await page.clock.pauseAt(Date.now() + 1000) // On a busy tablet the next keys come before any timer.
    await cliente.input.press(key)
    await expect(precio).toBeFocused()
    await page.clock.resume()
    // The first digit replaces the proposed 50. The reply that comes next must not select the
    // field again, or the 7 would replace the 5.
    await page.keyboard.type('5', { delay: 150 })
    release()
    await expect(cliente.input).toHaveValue(/Bernal/)
    await page.keyboard.type('7')
    await precio.press('Enter')
    await expect(precio).toHaveValue('57')
  })

// The reply says that there is no such buyer. Normally that calls the clerk back to the buyer's
// field, but not while a price is being typed.
for (const isSlow of [false, true])
  test(`a price is typed on while its buyer turns out to be unknown, ${isSlow ? 'late' : 'at once'}`, async ({
    page,
    app,
    erp,
  }) => {
    const { button, tab, articulo, cliente, precio } = auction({ page, app })
    await page.clock.install()
    await app.open(VENTA)
    await button('Nuevo listín').click()
    await articulo.search('TOM')
    await expect(precio).toHaveValue('50')
    await expect(cliente.input).toBeFocused()
    const release = erp.hold({ procedure: 'APPTILLORA_ClientesSubastasXIdGrupoEmpresarialActividad' })
    await cliente.search('99999')
    await expect(precio).toBeFocused()
    // Stops the page's time, so that the app's timers run only in the steps given below, whatever
    // the speed of the machine.
    await page.clock.pauseAt(Date.now() + 5000)
    // In the slow case the refusal falls between the two digits, in the other before both.
    if (isSlow) await page.keyboard.type('5')
    release()
    await expect(app.toasts).toContainText('No se han encontrado resultados')
    // Gives a delayed change of focus the time to happen before the next keys, and the longer run
    // after them does so once more.
    await page.clock.runFor(300)
    await page.keyboard.type(isSlow ? '7' : '57')
    await page.clock.runFor(1000)
    await expect(precio).toBeFocused()
    await expect(precio).toHaveValue('57')
    await page.clock.resume()
    await tab('Partidas').click()
    // The missing buyer is still not forgotten: it holds up the change of tab, and now the focus
    // does go there.
    await expect(app.toasts).toContainText('Faltan datos: Cliente')
    await expect(cliente.input).toBeFocused()

    // An unknown code and a buyer who is blocked: either way the focus stays for another try.
    for (const refused of ['99999', '43007']) {
      await cliente.search(refused)
      await expect(cliente.input).toBeFocused() // Nothing is typed on this time.
    }
  })

// The article's reply is the slow one here. Buyer and price are both entered before it comes, once
// after a label and once after a code.
for (const isLabel of [true, false])
  test(`buyer and price are taken whole while the article of a ${isLabel ? 'label' : 'code'} is still looked up`, async ({
    page,
    app,
    erp,
  }) => {
    const { button, articulo, cliente, precio } = auction({ page, app })
    await app.open(VENTA)
    await button('Nuevo listín').click()
    const release = erp.hold({ procedure: 'APPTILLORA_ArticulosVentaPDA' })
    await articulo.input.click()
    if (isLabel) await app.scan(labelOf(5003))
    else await articulo.search('TOM')
    // The focus moves on without waiting for the article.
    await expect(cliente.input).toBeFocused()
    await page.keyboard.type('93001', { delay: 150 })
    await page.keyboard.press('Enter')
    await expect(cliente.input).toHaveValue(/Bernal/)
    await page.keyboard.type('57', { delay: 150 })
    // Taken before the reply, to be compared once the article's name and the batch have been put
    // on the page.
    const place = await precio.boundingBox()
    release()
    await expect(articulo.input).toHaveValue('Tomate pera')
    if (isLabel) await expect(app.screen).toContainText('Partida P/5003')
    // The proposed price comes with the article and must not replace the 57.
    await expect(precio).toHaveValue('57')
    expect(await precio.boundingBox()).toEqual(place) // Or a finger on its way there misses it.
  })

// Here the clerk skips the buyer and taps the price, so the late article must not send the focus
// back.
test('a price is typed where the clerk has tapped, also while the article of a label is still looked up', async ({
  page,
  app,
  erp,
}) => {
  const { button, articulo, cliente, precio } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  const release = erp.hold({ procedure: 'APPTILLORA_ArticulosVentaPDA' })
  await articulo.input.click()
  await app.scan(labelOf(5003))
  await expect(cliente.input).toBeFocused()
  await expect(app.preloader).toBeVisible()
  // The preloader is showing, and `force` skips Playwright's check that the field can receive the
  // tap.
  await precio.click({ force: true })
  await page.keyboard.type('57', { delay: 150 })
  release()
  await expect(articulo.input).toHaveValue('Tomate pera')
  await expect(precio).toHaveValue('57')
  // An empty buyer shows that no digit went astray into the field that had the focus before.
  await expect(cliente.input).toHaveValue('')
})

// The proposal arrives when the price already has the focus. It has to be selected then, or typing
// would add to the 50 rather than replace it.
test('a price typed right after the proposed one has come replaces it', async ({ page, app, erp }) => {
  const { button, articulo, cliente, precio } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  const release = erp.hold({ procedure: 'APPTILLORA_PreciosVenta' })
  await articulo.search('TOM')
  await cliente.search('93001')
  await expect(precio).toBeFocused()
  release()
  await expect(precio).toHaveValue('50')
  await page.keyboard.type('57', { delay: 150 })
  await expect(precio).toHaveValue('57')
})

// Two replies cross: the label's article comes while the buyer's is held. The focus stays at the
// price, and each reply fills its own field.
test('a label read while the buyer is still looked up leaves the clerk at the price', async ({
  page,
  app,
  erp,
}) => {
  const { button, articulo, cliente, precio } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  await articulo.search('PIM')
  await expect(precio).toHaveValue('125')
  const release = erp.hold({ procedure: 'APPTILLORA_ClientesSubastasXIdGrupoEmpresarialActividad' })
  await cliente.search('93001')
  await expect(precio).toBeFocused()
  // Changes the article from the one at 125 to the one at 50, so the field gets a new proposal
  // just before the clerk types.
  await app.scan(labelOf(5003))
  await page.keyboard.type('57', { delay: 150 })
  release()
  await expect(cliente.input).toHaveValue(/Bernal/)
  await expect(articulo.input).toHaveValue('Tomate pera')
  await expect(precio).toHaveValue('57')
})

// The clerk is already at the price when the label changes the article, so the new proposal has to
// be selected again.
test('a price typed after a label replaces the proposed one, also when the buyer came first', async ({
  page,
  app,
}) => {
  const { button, articulo, cliente, precio } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  await articulo.search('PIM')
  await cliente.search('93001')
  await expect(precio).toHaveValue('125')
  await expect(precio).toBeFocused()
  await app.scan(labelOf(5003))
  await expect(articulo.input).toHaveValue('Tomate pera')
  await expect(precio).toHaveValue('50')
  // This label is turned away with a notice, which must not take the focus or the selection from
  // the price.
  await app.scan(labelOf(5004))
  await expect(page.getByText('Lectura no atendida')).toBeVisible()
  await page.keyboard.type('57', { delay: 150 })
  await expect(precio).toHaveValue('57')
})

test('a price that the clerk has typed outlasts the label of another article, also if it was the proposed one', async ({
  page,
  app,
}) => {
  const { button, articulo, precio } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  await articulo.search('TOM')
  await expect(precio).toHaveValue('50')
  await precio.click()
  // The same number as the proposal. Comparing values could not tell that the clerk has entered
  // it, so the typing itself has to count.
  await page.keyboard.type('50', { delay: 150 })
  await page.keyboard.press('Enter')
  await app.scan(labelOf(5012))
  await expect(app.screen).toContainText('Partida P/5012')
  // Batch 5012 is of another article, yet its label brings no new price, as the clerk's own
  // stands.
  await expect(precio).toHaveValue('50')
})

// The comma shows that the clerk thinks in units. Reading it as a number of cents, or falling back
// to the proposed 50, would sell at a wrong price.
test('a price typed in units is refused, and the goods are not sold at the proposed one', async ({
  page,
  app,
  erp,
}) => {
  const { button, tab, articulo, cliente, precio } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  await articulo.search('TOM')
  await cliente.search('93001')
  await expect(precio).toHaveValue('50')
  await expect(precio).toBeFocused()
  await expect(precio).toHaveAttribute('inputmode', 'numeric')
  await page.keyboard.type('0,57')
  await tab('Partidas').click()
  await expect(app.toasts).toContainText('Escriba el precio en céntimos')
  // The refused entry counts as no price at all, so the change of tab is held up and the focus
  // returns to the field.
  await expect(app.toasts).toContainText('Faltan datos: Precio')
  await expect(precio).toBeFocused()
  await page.keyboard.type('57')
  await tab('Partidas').click()
  await expect(button('Nuevo listín')).toBeVisible()
  // 57 cents are stored as 0.57.
  expect(erp.datos.listines.at(-1)).toMatchObject({ idCliente: BERNAL, Precio: 0.57 })
})

test('a search for the next listing goes on while the last change is still saved', async ({
  page,
  app,
  erp,
}) => {
  const { button, openListin, precio } = auction({ page, app })
  await openListin('Bernal')
  // The save of the new price stays open while the search is used.
  const release = erp.hold({ path: SAVE })
  await precio.fill('57')
  await precio.press('Enter')
  await expect.poll(() => erp.sent(SAVE)).toHaveLength(1)
  await button('Buscar listín').click()
  await app.popup.getByRole('searchbox').fill('Bernal')
  const rows = app.popup.getByRole('listitem')
  // The row shows the stored 55 at first. After the release the same search shows 57 without being
  // typed again, so the refresh keeps both the popup and its text.
  await expect(rows).toHaveText([/Precio: 55/])
  release()
  await expect(rows).toHaveText([/Precio: 57/])
})

test('while a listing is closed nothing else can be tapped', async ({ page, app, erp }) => {
  const { button, openPartidas, option } = auction({ page, app })
  await openPartidas()
  // Set after the listing has been opened, so that it holds the fresh read before the question and
  // not the first load.
  const readNow = erp.hold({ path: '/OpenSalesListings' })
  await button('Cerrar listines').click()
  await option('Este listín').click()
  await expect(app.preloader).toContainText('Actualizando')
  readNow()
  // The second hold covers the change of status itself. Between the two the question has to
  // appear, and the preloader tells which step is running.
  const release = erp.hold({ path: '/SalesListingStatus' })
  await app.answer('Continuar')
  await expect(app.preloader).toContainText('Cambiando el estado')
  release()
  await expect(app.screen).toContainText('Ortega')
  expect(listinOf(erp, 101)?.EstadoListin).toBe(1)
})

test('a listing whose closing is no longer waited for is the one that the question closes', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const { button, openPartidas, option } = auction({ page, app })
  await openPartidas()
  // The read before the question is left hanging, so the page is free again and the clerk can move
  // on.
  const release = await leaveHanging({ page, app, erp }, { path: '/OpenSalesListings' }, async () => {
    await button('Cerrar listines').click()
    await option('Este listín').click()
  })
  await button('Siguiente').click()
  await expect(app.screen).toContainText('Ortega')
  release()
  // The question comes late, with listing 102 on the screen. It has to name 101 and close that
  // one, not whichever is shown.
  await expect(app.dialog).toContainText('LV/101')
  await app.answer('Continuar')
  await expect.poll(() => listinOf(erp, 101)?.EstadoListin).toBe(1)
  expect(listinOf(erp, 102)?.EstadoListin).toBe(0)
})

test('nothing entered during a save, or just before a move, is dropped', async ({ page, app, erp }) => {
  const { button, tab, openListin, showTab, cliente, corredor, corte, precio, row } = auction({ page, app })
  await openListin('Bernal')
  // The lowered price is on its way while the buyer is replaced, so a second save has to follow
  // with the new buyer.
  let release = erp.hold({ path: SAVE })
  await button('Bajar al precio siguiente').click()
  await expect.poll(() => erp.sent(SAVE)).toHaveLength(1)
  await cliente.press('Quitar')
  await cliente.search('93002')
  await expect(cliente.input).toHaveValue(/Ortega/)
  release()
  // The broker belongs to the buyer and changes along with it.
  await expect(corredor.input).toHaveValue('Julián Prats')
  // Both changes arrive: the price from the first save, and the buyer entered during it.
  await expect.poll(() => listinOf(erp, 101)).toMatchObject({ Precio: 0.5, idCliente: ORTEGA })

  await corte.input.fill('Extra')
  await precio.fill('47')
  release = erp.hold({ path: SAVE })
  // Taps both tabs and then the arrow without waiting in between, all while the save is held. The
  // fields typed just before still have to be stored for 101.
  for (const name of ['Partidas', 'Datos generales']) await tab(name).click()
  await button('Siguiente').click()
  release()
  await expect(precio).toHaveValue('58')
  expect(listinOf(erp, 101)).toMatchObject({ Precio: 0.47, Corte: 'Extra' })
  // Between removing the old buyer and finding the new one the field was empty, and no save may go
  // out in that state.
  expect(erp.sent(SAVE).map(({ body }) => (body as { Cliente: unknown }).Cliente)).not.toContain(null)

  // With this parameter labels can be read one after the other, so the second one comes while the
  // sale of the first is held.
  await app.setParams({ LecturaContinuaPartidasEnListinSubasta: true })
  await showTab('Partidas')
  release = erp.hold({ path: SAVE })
  await app.scan(labelOf(5003))
  await app.scan(labelOf(5004))
  await button('Anterior').click()
  release()
  await expect(row(5001)).toBeVisible()
  // Both batches belong to 102, where they were read, although the clerk had gone back to 101
  // before the sales were through.
  expect([soldIn(erp, 101), soldIn(erp, 102)]).toEqual([{ 5001: 12 }, { 5002: 20, 5003: 10, 5004: 48 }])
})

test('a refused new listing stays on screen, and an equal one is taken or reopened', async ({
  page,
  app,
  erp,
}) => {
  const { button, tab, openListin, articulo, cliente, corredor, precio, row } = auction({
    page,
    app,
  })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  await articulo.search('PIM')
  await expect(cliente.input).toBeFocused()
  await cliente.search('93001')
  await expect(corredor.input).toHaveValue(/Amat/)
  await expect(precio).toHaveValue('125')

  await button('Bajar al precio siguiente').click()
  // A refusal by the ERP, unlike a failure, is shown in its own words, and the entry stays as it
  // was, at 115.
  erp.fail({ path: SAVE, refusal: 'Sin crédito', times: 1 })
  await tab('Partidas').click()
  await expect(app.dialog).toContainText('Sin crédito')
  await app.answer()
  await expect(tab('Datos generales')).toHaveAttribute('aria-selected', 'true')
  await expect(precio).toHaveValue('115')

  // Back at 125 the entry equals a stored listing, the one with batch 5011. After the question
  // that one is opened.
  await button('Subir al precio siguiente').click()
  await tab('Partidas').click()
  await app.answer('Continuar')
  await expect(row(5011)).toBeVisible()
  // Still four listings, all open, so none was added.
  expect(erp.datos.listines.map(({ EstadoListin }) => EstadoListin)).toEqual([0, 0, 0, 0])

  await test.step('values refused as a repeat never go out with a batch', async () => {
    // Gives 102 the same buyer as 101, so that one step up from 55 makes 101 a repeat of it.
    listinOf(erp, 102)!.idCliente = BERNAL
    await openListin('Bernal, S.L. Precio 55')
    await button('Subir al precio siguiente').click()
    await expect(app.toasts).toContainText('Ya hay un listín')
    await tab('Partidas').click()
    await app.answer('Continuar')
    await app.scan(labelOf(5003))
    await expect(row(5003)).toBeVisible()
    // The sale of a batch saves the listing too. It has to carry the stored 55 cents, not the
    // refused price.
    expect(listinOf(erp, 101)?.Precio).toBe(0.55)
  })
})

// Unsold goods have a cause instead of a buyer. Two listings that differ in just the cause must
// not be taken for one another.
test('an unsold batch does not go by itself to the listing of another cause', async ({ page, app, erp }) => {
  const { button, showTab, articulo, row } = auction({ page, app })
  async function enterUnsold(numero: number, causa: string) {
    await articulo.input.click()
    await app.scan(labelOf(numero))
    await expect(app.screen).toContainText(`Partida P/${numero}`)
    await button('Sin vender').click()
    await app.popup.getByText(causa).click()
    await showTab('Partidas')
  }
  await app.open(VENTA)
  await button('Nuevo listín').click()
  await enterUnsold(5003, 'Mala calidad')
  await expect(row(5003)).toBeVisible()
  await app.pressBack()
  await button('Nuevo listín').click()
  await enterUnsold(5004, 'Sin comprador')
  await expect(app.dialog).toContainText('Causa: Mala calidad')
  await app.answer()
  // After the dialog the listing holds its own batch alone: 5004 was not put in along the way.
  expect(soldIn(erp, 105)).toEqual({ 5003: 10 })
  // Reading the label again on the open listing is the clerk's own decision, and then the batch is
  // added.
  await app.scan(labelOf(5004))
  await expect.poll(() => soldIn(erp, 105)).toEqual({ 5003: 10, 5004: 48 })
})

test('blocks refuse a choice, but never empty a stored listing', async ({ page, app, erp }) => {
  const { button, openListin, cliente, precio, notice } = auction({ page, app })
  // Blocks the article of the listing that is opened next.
  erp.datos.articulosSubasta[0]!.Bloqueos = [{ TipoBloqueo: 10, Motivo: 'Retenido' }]
  await openListin('Bernal')
  await expect(notice).toContainText('Retenido')
  await cliente.press('Quitar')
  // This buyer exists but is blocked, so the choice is refused and the field stays empty.
  await cliente.search('43007')
  await expect(notice).toContainText('límite de riesgo')
  await expect(app.screen).toContainText('Sin guardar. Faltan datos: Cliente, Corredor')
  // The form lacks a buyer now, and therefore nothing is sent: the stored listing keeps the one it
  // had.
  expect(erp.sent(SAVE)).toEqual([])

  await cliente.search('99999')
  await expect(app.toasts).toContainText('No se han encontrado resultados')
  await expect(cliente.input).toBeFocused() // And lets go of it at the next tap.
  // Marking the goods as unsold is the one step here that clears buyer and price in the stored
  // listing. The batch in it stays.
  await button('Sin vender').click()
  await app.popup.getByText('Mala calidad').click()
  await expect.poll(() => listinOf(erp, 101)).toMatchObject({ idCausa: 50003, idCliente: 0, Precio: 0 })
  await expect(precio).toBeDisabled()
  expect(soldIn(erp, 101)).toEqual({ 5001: 12 })
})

test('a notice leaves the buttons free, so that the next listing can be begun at once', async ({
  page,
  app,
  erp,
}) => {
  const { button, openPartidas, cliente, notice } = auction({ page, app })
  erp.datos.articulosSubasta[0]!.Bloqueos = [{ TipoBloqueo: 10, Motivo: 'Retenido' }]
  await openPartidas()
  await button('Siguiente').click()
  await expect(notice).toContainText('Retenido')
  // Playwright clicks only if nothing covers the button, so this also proves that the notice does
  // not lie over it.
  await button('Nuevo listín').click()
  await expect(cliente.input).toBeVisible()
})

test('a second price is asked about, and a sale that is blocked meanwhile ends the page', async ({
  page,
  app,
  erp,
}) => {
  const { button, openPartidas, row } = auction({ page, app })
  await openPartidas()
  // The question of who else uses the batch fails, and without that answer no sale may be sent.
  erp.fail({ procedure: 'APPTILLORA_PartidasEnUsoxVenta', status: 500, times: 1 })
  await app.scan(labelOf(5002))
  await app.answer()
  expect(erp.sent(SAVE)).toEqual([])
  await app.scan(labelOf(5002))
  // Listing 102 sells the same batch at 58, this one at 55, so the clerk is asked before a second
  // price comes about.
  await expect(app.dialog).toContainText('Precio distinto')
  await app.answer('Continuar')
  await row(5001).getByRole('button', { name: 'Eliminar' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('Quitar partida P/5001')
  // Holds the removal, so that the next tap meets the row while it is on its way out.
  const letRemovalGo = erp.hold({ path: SAVE, times: 1 })
  await app.answer('Continuar')
  await row(5001).getByRole('button', { name: 'Eliminar' }).click() // Nothing is asked about it once it is gone.
  letRemovalGo()
  await expect.poll(() => soldIn(erp, 101)).toEqual({ 5002: 10 })

  // Blocks the sale in the data alone. The page learns of it when the next batch is chosen, gives
  // up the sale and leaves the listing.
  erp.datos.ventasSubasta.find(({ NumeroVenta }) => NumeroVenta === 12)!.Bloqueo = 2
  await button('Buscar partida').click()
  await app.popup.getByText('P/5003').click()
  await expect(app.toasts).toContainText('La venta está bloqueada')
  await expect(button('Nuevo listín')).toHaveClass(/button-fill/)
  expect(soldIn(erp, 101)).toEqual({ 5002: 10 })
})

// First an order line that exists, then one that is made from the listing.
test('a listing is tied to an order line, filled up to it and closed; or to a new line', async ({
  page,
  app,
  erp,
}) => {
  const { button, option, openPartidas, row } = auction({ page, app })
  async function openOrderLines() {
    await button('Opciones').click()
    await option('Línea de pedido').click()
  }
  await openPartidas()
  // The ERP answers with a refusal when there are no lines. The page shows that as an empty list,
  // and a second visit reads again.
  erp.fail({ path: '/GetSalesOrderLines', refusal: 'No hay pedidos.', times: 1 })
  await openOrderLines()
  await expect(app.screen).toContainText('El cliente no tiene líneas de pedido')
  await app.pressBack()
  await openOrderLines()
  await app.screen.getByRole('button', { name: 'Pedido - A / 5001' }).click()
  await expect.poll(() => listinOf(erp, 101)?.idLineaPedido).toBeGreaterThan(0)
  await app.scan(labelOf(5003))
  // The line has room for 4 of the batch's 10 packages. At 20 kg each they make the 80 kg shown
  // below.
  await expect(app.dialog).toContainText('dejarla en 4 envases')
  expect(erp.sent('/OrderedGoodsStatus')).toMatchObject([{ body: { Precio: 0.55 } }])
  await app.answer('Continuar')
  await expect(row(5003)).toContainText('80 kg')
  await app.scan(labelOf(5004))
  // Now the line is full, so the next label leads to an offer to close the listing, and its batch
  // is not sold.
  await expect(app.dialog).toContainText(/P\/5004 .*cerrar el listín/)
  await app.answer('Continuar')
  await expect.poll(() => listinOf(erp, 101)).toMatchObject({ EstadoListin: 1, Precio: 0.55 })
  expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 4 })

  await openPartidas('Ortega, S.A. Precio 58')
  await openOrderLines()
  await button('Crear línea nueva').click()
  await expect(searchField(app.screen, 'Envase *').input).toHaveValue(/CAJ20/)
  // Tried before the weight is there, to see it named. Nothing may be sent by this tap, as the
  // check of the first request below relies on it.
  await button('Guardar').click()
  await expect(app.toasts).toContainText('Faltan datos: Peso neto')
  for (const [name, value] of Object.entries({
    'Envases por palé': '40',
    Palés: '3',
    'Peso neto': '2280,46',
  }))
    await app.screen.getByRole('textbox', { name, exact: true }).fill(value)
  // Leaving the field sets off the rounding, here from 2280,46 to 2280,5.
  await page.keyboard.press('Tab')
  await expect(app.toasts).toContainText('se ha cambiado a 2280,5')
  await button('Guardar').click()
  await expect(row(5002)).toBeVisible()
  // 40 packages on each of 3 pallets make 120. The order's id is 0, as it does not exist yet.
  expect(erp.sent('/OrderLine')[0]?.body).toMatchObject({
    CantidadEnvases: 120,
    PesoNeto: 2280.5,
    PedidoVenta: { Id: 0, Cliente: { Id: ORTEGA } },
  })
  // The listing is tied to the line that was just made, and its price stays at 58 cents.
  await expect
    .poll(() => listinOf(erp, 102))
    .toMatchObject({ Precio: 0.58, idLineaPedido: erp.datos.lineasPedido.at(-1)?.Id })
})

// The sale of 5003 is stored but unknown to the page when the order line is chosen. Tying the
// listing saves it again, and that must not drop the batch.
test('a batch whose reply was lost outlasts a visit to the order lines', async ({ page, app, erp }) => {
  const { button, option, openPartidas, row } = auction({ page, app })
  await openPartidas()
  const release = erp.hold({ path: SAVE, status: 500, afterWork: true, times: 1 })
  await app.scan(labelOf(5003))
  await expect.poll(() => erp.sent(SAVE)).toHaveLength(1)
  // Keeps the page from finding out about the sale until the order lines have been visited.
  erp.fail({ path: '/OpenSalesListings', status: 500, times: 2 })
  release()
  await app.answer()
  await button('Opciones').click()
  await option('Línea de pedido').click()
  await app.screen.getByRole('button', { name: 'Pedido - A / 5001' }).click()
  await expect.poll(() => listinOf(erp, 101)?.idLineaPedido).toBeGreaterThan(0)
  await expect(row(5003)).toBeVisible()
  expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10 })
})

test('without authorised persons no broker is needed; a new entry may change the sale', async ({
  page,
  app,
  erp,
}) => {
  const { button, option, showTab, articulo, cliente, precio } = auction({ page, app })
  // Empties the settings, listings and brokers, so that the broker, missing elsewhere, must not be
  // asked for here.
  erp.datos.personalizaciones = []
  erp.datos.listines = []
  erp.datos.corredores = []
  erp.fail({ path: '/OpenSalesListings', refusal: 'Sin listines.', times: 1 })
  await app.open(VENTA)
  await expect(app.screen).toContainText('No hay listines abiertos')
  await button('Nuevo listín').click()
  await articulo.input.click()
  await app.scan(labelOf(5003))
  // With the data emptied the proposal is 58, where the other tests get 50.
  await expect(precio).toHaveValue('58')

  await button('Elegir venta').click()
  await app.popup.getByText('Venta 13', { exact: true }).click()
  await expect(app.screen).toContainText('VENTA: 13')
  // Another sale has its own open batches, so they are asked for a second time. The batch that was
  // read stays if it is there too.
  await expect.poll(() => erp.sent('APPTILLORA_PartidasPdtesVenta')).toHaveLength(2)
  await expect(app.screen).toContainText('P/5003')
  // The batch goes with its article, so the listing below is stored without lines.
  await articulo.press('Quitar')
  await expect(app.screen).not.toContainText('P/5003')

  await articulo.search('PIM')
  await expect(cliente.input).toBeFocused()
  await cliente.search('93001')
  await expect(precio).toBeFocused()
  await showTab('Partidas')
  // Stored for sale 13, whose id is 50013, without a broker or an authorised person.
  expect(erp.datos.listines).toMatchObject([
    { idVenta: 50013, idCliente: BERNAL, idCorredor: 0, Autorizado: null, lineas: [] },
  ])
  await button('Opciones').click()
  await expect(option('Observaciones')).toBeVisible()
  await expect(option('Línea de pedido')).toBeHidden()
})

test('the clerk chooses a sale when none is coming, within the limit of open listings', async ({
  page,
  app,
  erp,
}) => {
  const { button, showTab } = auction({ page, app })
  // Puts every sale in the past. None can be proposed then, and the page opens the choice by
  // itself.
  for (const venta of erp.datos.ventasSubasta) venta.Fecha = '2020-03-02T09:00:00'
  app.preset({ params: { MaximoNumeroListinesAbiertos: 3 } })
  await app.open(VENTA)
  await app.popup.getByText('Venta 12', { exact: true }).click()
  // The search ignores accents and capitals: `sandia` finds Sandía.
  for (const [text, count] of [
    ['sandia', 1],
    ['ortega', 2],
  ] as const) {
    await app.screen.getByPlaceholder('Buscar', { exact: true }).fill(text)
    await expect(app.screen.locator('.card')).toHaveCount(count)
  }
  // Beginning a listing reads the open ones first. When that fails and is tried again, the search
  // text and its result have to be as before.
  erp.fail({ path: '/OpenSalesListings', status: 500, times: 1 })
  await button('Nuevo listín').click()
  await button('Reintentar').click()
  await expect(app.screen.getByPlaceholder('Buscar', { exact: true })).toHaveValue('ortega')
  await expect(app.screen.locator('.card')).toHaveCount(2)
  await button('Nuevo listín').click()
  // This time the read succeeds, and the limit of 3 refuses the new listing.
  await expect(app.toasts).toContainText('máximo de listines')

  await app.screen.locator('.card').first().click()
  await showTab('Partidas')
  listinOf(erp, 101)!.EstadoListin = 1 // On another tablet.
  // The tap gets through now, so the limit goes by a fresh read and not by what the page had
  // loaded.
  await button('Nuevo listín').click()
  await expect(app.screen).toContainText('se guarda al pasar a')
  await app.pressBack()
  await expect(button('Nuevo listín')).toBeVisible()

  await app.pressBack()
  // Listings need a seller. For a user without one the page closes itself, which leaves a single
  // page in the stack.
  erp.datos.usuarios[0]!.Entorno.Vendedor = null
  await app.open(VENTA)
  await expect(app.toasts).toContainText('no tiene vendedor')
  await expect.poll(() => page.evaluate(() => window.mainStack?.pages.value.length)).toBe(1)
})
