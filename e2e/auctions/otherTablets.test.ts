/*
 * Checks how the auction screens cope with data that changes underneath them, by altering the demo
 * ERP's objects while the page still holds what it loaded. A test typically opens listing 101,
 * changes it as another tablet would, acts on the page, and compares screen and data. The order of
 * these steps carries the meaning: a sale made before the page loads is known to it, the same sale
 * afterwards is not. Such changes go round the page's requests, so `erp.sent(SAVE)` counts only
 * what the page itself has saved.
 */
import { crearListin, repartir } from '@tillora/demo-erp/areas/auctions/listines'
import { expect, test, type Erp } from '../fixtures'
import { auction, BERNAL, labelOf, listinOf, ORTEGA, SAVE, soldIn, VENTA } from './auctionPage'

/** As another tablet does it. */
const sellElsewhere = ({ datos }: Erp, numero: number, partida: number, bultos: number) =>
  datos.listines
    .find(({ Numero }) => Numero === numero)!
    .lineas.push(...repartir(datos, 0, partida - 1000, bultos))

/** The line of Bernal's order, which takes 16 packages. */
const idLineaOf5001 = ({ datos }: Erp) =>
  datos.lineasPedido.find(({ PedidoVenta }) => PedidoVenta.Numero === 5001)!.Id

test('a save keeps what another tablet has done to the listing, and does not open it again', async ({
  page,
  app,
  erp,
}) => {
  const { button, openPartidas, showTab, corte, row } = auction({ page, app })
  await openPartidas()
  // Sold after loading, so the page does not know of these 10 when it saves 5004. Writing back the
  // lines it had loaded would lose them.
  sellElsewhere(erp, 101, 5003, 10)
  await app.scan(labelOf(5004))
  await expect(row(5004)).toBeVisible()
  expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10, 5004: 48 })

  // This is the object in the ERP's own data, which saves change in place, so it can be altered
  // and checked below without being looked up again.
  const listin = listinOf(erp, 101)!
  // `idPartida` is the label's number less 1000, as in `sellElsewhere`, so this takes off 5004.
  // The price step that follows must neither bring it back nor undo the new Corte.
  listin.lineas = listin.lineas.filter(({ idPartida }) => idPartida !== 4004)
  listin.Corte = 'Destrío'
  await showTab('Datos generales')
  await button('Bajar al precio siguiente').click()
  await expect(corte.input).toHaveValue('Destrío')
  await expect.poll(() => listin).toMatchObject({ Precio: 0.5, Corte: 'Destrío' })
  expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10 })

  // Closed elsewhere, the listing must refuse the next step: Precio stays at 0.5 and
  // `EstadoListin` does not return to 0.
  listin.EstadoListin = 1
  await button('Bajar al precio siguiente').click()
  await expect(app.toasts).toContainText('ya no está abierto')
  await expect(app.screen).toContainText('VENTA: 12')
  expect(listin).toMatchObject({ Precio: 0.5, EstadoListin: 1 })
})

test('a listing that goes to another customer leaves the order of the one before', async ({
  page,
  app,
  erp,
}) => {
  const { button, option, openPartidas, showTab, cliente, corredor } = auction({ page, app })
  async function openOrderLines() {
    await openPartidas()
    await button('Opciones').click()
    await option('Línea de pedido').click()
  }
  const order = app.screen.getByRole('button', { name: 'Pedido - A / 5001' })
  const listin = listinOf(erp, 101)!
  await openOrderLines()
  await order.click()
  await expect(app.screen).toContainText('Pedido A/5001')

  await showTab('Datos generales')
  await cliente.press('Quitar')
  await cliente.search('93002')
  await expect(app.toasts).toContainText('no va con el pedido A/5001')
  await expect(corredor.input).toHaveValue('Julián Prats')
  expect(listin).toMatchObject({ idCliente: ORTEGA, idLineaPedido: 0 })

  await test.step('also when it goes while the order is being chosen', async () => {
    listin.idCliente = BERNAL
    // The earlier message has to be gone first, since the last check waits for the same words and
    // would otherwise pass on the old one.
    await expect(app.toasts).not.toContainText('no va con el pedido')
    await openOrderLines()
    // The order is already on offer when the buyer changes, so the mismatch can only be noticed
    // once it is tapped.
    listin.idCliente = ORTEGA
    await order.click()
    await expect(app.toasts).toContainText('no va con el pedido A/5001')
    expect(listin).toMatchObject({ idCliente: ORTEGA, idLineaPedido: 0 })
  })
})

test('a batch read for a new listing goes to the open one with the same values, as far as it is left', async ({
  page,
  app,
  erp,
}) => {
  const { button, showTab, articulo, cliente, corredor, precio, row } = auction({ page, app })
  // Fills in a new listing as far as the buyer, but does not sell yet; that happens on going to
  // Partidas. A price other than 0 shows that the label has been read.
  async function enter(partida: number) {
    await app.open(VENTA)
    await button('Nuevo listín').click()
    await articulo.input.click()
    await app.scan(labelOf(partida))
    await expect(precio).not.toHaveValue('0')
    await cliente.search('93001')
    await expect(corredor.input).toHaveValue(/Amat/)
  }
  await enter(5003)
  await button('Subir al precio siguiente').click()
  await showTab('Partidas')
  await expect(row(5003)).toBeVisible()
  // No listing has been added for Bernal, who still has two: the batch went into 101.
  expect(erp.datos.listines.filter(({ idCliente }) => idCliente === BERNAL)).toHaveLength(2)
  expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10 })

  await enter(5004)
  // Sold between reading the label and selling the batch. Of the 48 packages of 5004, 48 − 8 = 40
  // are left for the new listing 105.
  sellElsewhere(erp, 102, 5004, 8)
  await showTab('Partidas')
  await expect(row(5004)).toBeVisible()
  expect(soldIn(erp, 105)).toEqual({ 5004: 40 })
})

test('what another tablet sells during a question is not sold again', async ({ page, app, erp }) => {
  const { openPartidas, row } = auction({ page, app })
  const listin = listinOf(erp, 101)!
  await openPartidas()
  await app.scan(labelOf(5002))
  await expect(app.dialog).toContainText('Precio distinto')
  // The batch changes hands while the question stands, so the answer must lead to a fresh look at
  // what is left. Here that means showing the row and sending no save.
  sellElsewhere(erp, 101, 5002, 10)
  await app.answer('Continuar')
  await expect(row(5002)).toBeVisible()
  expect(erp.sent(SAVE)).toEqual([])

  await test.step('nor more than the order line has left by then', async () => {
    // Leaves batch 5001 alone with its 12 packages. The order line takes 16, so only 16 − 12 = 4
    // of the 10 on label 5003 fit.
    listin.lineas = listin.lineas.filter(({ idPartida }) => idPartida === 4001)
    listin.idLineaPedido = idLineaOf5001(erp)
    await app.scan(labelOf(5003))
    await expect(app.dialog).toContainText('dejarla en 4 envases')
    // One more package on the same listing leaves 16 − 13 = 3. The first answer was given for 4,
    // so the question has to come again with the new number.
    sellElsewhere(erp, 101, 5004, 1)
    await app.answer('Continuar')
    await expect(app.dialog).toContainText('dejarla en 3 envases')
    await app.answer('Continuar')
    await expect(row(5003)).toBeVisible()
    expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 3, 5004: 1 })
  })
})

test('observations are edited as another tablet has left them', async ({ page, app, erp }) => {
  const { openPartidas, button, option, row } = auction({ page, app })
  const text = page.getByPlaceholder('Texto')
  async function edit() {
    await button('Opciones').click()
    await option('Observaciones').click()
  }
  await openPartidas()
  await edit()
  await text.fill('Sin tapa')
  await option('Aceptar').click()
  await expect.poll(() => listinOf(erp, 101)!.Observaciones).toBe('Sin tapa')
  await app.scan(labelOf(5003)) // Once it shows, so do the observations.
  await expect(row(5003)).toBeVisible()
  // The scan of 5004 brings the page up to date with this text. If the editor opened with the old
  // one, accepting it would overwrite the colleague's.
  listinOf(erp, 101)!.Observaciones = 'Con tapa'
  await app.scan(labelOf(5004))
  await expect(row(5004)).toBeVisible()
  await edit()
  await expect(text).toHaveValue('Con tapa')
})

test('a batch that another tablet has changed or taken off is not cut down unseen', async ({
  page,
  app,
  erp,
}) => {
  const { openPartidas, row } = auction({ page, app })
  const listin = listinOf(erp, 101)!
  const count = row(5004).getByRole('textbox')
  // Leaving the field does not save the count; that takes `confirm`, which allows a change from
  // elsewhere to slip in between the two.
  async function enter(bultos: number) {
    await count.fill(`${bultos}`)
    await count.blur()
  }
  const confirm = () => row(5004).getByRole('button', { name: 'Confirmar' }).click()

  // These 20 are known to the page, as they are sold before it opens. The 4 sold after typing 6
  // are not, so confirming tells of 20 → 24 and puts 24 in the field instead of cutting the batch
  // down.
  sellElsewhere(erp, 101, 5004, 20)
  await openPartidas()
  await enter(6)
  sellElsewhere(erp, 101, 5004, 4)
  await confirm()
  await expect(app.dialog).toContainText('P/5004: 20 → 24')
  await app.answer()
  await expect(count).toHaveValue('24')

  await enter(6)
  // Only batch 5001 stays, so 5004 goes from the 24 now known to none, which the dialog shows as a
  // dash.
  listin.lineas = listin.lineas.filter(({ idPartida }) => idPartida === 4001)
  await confirm()
  await expect(app.dialog).toContainText('P/5004: 24 → –')
  await app.answer()
  await expect(row(5004)).toBeHidden()
  expect(erp.sent(SAVE)).toEqual([])
})

test('a label does not go to the buyer, or at the price, that another tablet has set meanwhile', async ({
  page,
  app,
  erp,
}) => {
  const { openPartidas, row } = auction({ page, app })
  const listin = listinOf(erp, 101)!
  await openPartidas()
  // Holding this request keeps both labels waiting, so they are read under the old buyer and price
  // but dealt with after both have changed.
  const release = erp.hold({ path: '/OpenSalesListings' })
  await app.scan(labelOf(5003))
  await app.scan(labelOf(5004)) // Read for Bernal too.
  Object.assign(listin, { idCliente: ORTEGA, Precio: 0.4 })
  release()
  // Each of the two labels is refused with a dialog of its own. In the pattern `[^]*` also crosses
  // line breaks, which `.*` does not. A Precio of 0.4 shows as 40.
  for (let told = 0; told < 2; told++) {
    await expect(app.dialog).toContainText(/Bernal.* → .*Ortega[^]*55 → 40/)
    await app.answer()
  }
  await expect(app.dialog).toBeHidden()
  expect(soldIn(erp, 101)).toEqual({ 5001: 12 })
  await app.scan(labelOf(5003))
  await expect(row(5003)).toBeVisible()

  await test.step('but a batch is cut down whatever the price', async () => {
    // Cutting down does not depend on the price, so no question comes, and the save must leave the
    // other tablet's 0.35 alone.
    listin.Precio = 0.35
    await row(5001).getByRole('textbox').fill('5')
    await row(5001).getByRole('textbox').blur()
    await row(5001).getByRole('button', { name: 'Confirmar' }).click()
    await expect.poll(() => soldIn(erp, 101)).toEqual({ 5001: 5, 5003: 10 })
    expect(listin.Precio).toBe(0.35)
  })
})

test('a label that was refused, as the order line was full, is taken when it is read again', async ({
  page,
  app,
  erp,
}) => {
  const { openPartidas, row } = auction({ page, app })
  const listin = listinOf(erp, 101)!
  // At 16 packages the order line is full. The test keeps hold of this object so that it can make
  // room later by lowering `bultos`.
  const sold = { ...listin.lineas[0]!, bultos: 16 }
  listin.lineas = [sold]
  listin.idLineaPedido = idLineaOf5001(erp)
  await openPartidas()
  await app.scan(labelOf(5003))
  await expect(app.dialog).toContainText('cerrar el listín')
  await app.pressBack()
  // Now 16 − 6 = 10 packages fit, exactly what label 5003 brings.
  sold.bultos = 6
  // Until then the same label is told to be still in work.
  await expect(app.screen).toContainText('Rechazada')
  await app.scan(labelOf(5003))
  await expect(row(5003)).toBeVisible()
  expect(soldIn(erp, 101)).toEqual({ 5001: 6, 5003: 10 })
})

test('closing takes what is open by then, also what a colleague has sold or opened since', async ({
  page,
  app,
  erp,
}) => {
  const { openPartidas, button, option } = auction({ page, app })
  const { idVenta, idArticulo, idCliente } = listinOf(erp, 101)!
  const estados = () => erp.datos.listines.map(({ EstadoListin }) => EstadoListin)
  async function close(choice: string) {
    await button('Cerrar listines').click()
    await option(choice).click()
    await app.answer('Continuar')
  }
  await openPartidas()
  sellElsewhere(erp, 101, 5003, 4)
  // Two more listings for the same buyer, 105 with 3 packages and 106 with none. Closing all of
  // the buyer's takes 105 but leaves the empty 106 open, hence the last two states, 1 and 0.
  crearListin(erp.datos, { idVenta, idArticulo, idCliente, lineas: repartir(erp.datos, 0, 4004, 3) })
  crearListin(erp.datos, { idVenta, idArticulo, idCliente, lineas: [] })
  await close('Todos los del cliente')
  await expect(app.screen).toContainText('Seguir con este')
  expect(estados()).toEqual([1, 0, 1, 0, 1, 0])

  await openPartidas('Tomate pera 93002')
  // Both changes come after the page has opened: 102 is already closed when the closing reaches
  // it, and 106 is no longer empty, so it must be closed this time.
  listinOf(erp, 102)!.EstadoListin = 1
  sellElsewhere(erp, 106, 5004, 1)
  await close('Todos los listines')
  await expect.poll(estados).toEqual([1, 1, 1, 1, 1, 1])
})

test('what a colleague has sold or written meanwhile goes with no deletion or note', async ({
  page,
  app,
  erp,
}) => {
  const { openPartidas, button, option, row } = auction({ page, app })
  const listin = listinOf(erp, 101)!
  async function expectChange(text: string) {
    await expect(app.dialog.filter({ hasText: text })).toBeVisible()
    await app.answer()
    // Waits until loading is over, so that the next change made in the data is really news to the
    // page.
    await expect(app.preloader).toBeHidden()
  }
  await openPartidas()

  sellElsewhere(erp, 101, 5003, 4)
  await button('Eliminar listín').click()
  await app.answer('Continuar')
  await expectChange('P/5001 (12) → P/5001 (12), P/5003 (4)')
  await expect(row(5003)).toBeVisible()

  // Another order of the rows is no change.
  listin.lineas.reverse()
  await button('Eliminar listín').click()
  // The refusal can only appear if the save was sent, which proves that the reversed rows did not
  // stop the deletion. It also keeps the listing for the steps below.
  erp.fail({ path: SAVE, refusal: 'No se elimina', times: 1 })
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('No se elimina')
  // Then the list loads again, and must not yet show what is sold next.
  await expect.poll(() => erp.requests.at(-1)!.path).toMatch(/OpenSalesListings$/)

  sellElsewhere(erp, 101, 5003, 2)
  await row(5003).getByRole('button', { name: 'Eliminar' }).click()
  await app.answer('Continuar')
  await expectChange('P/5003: 4 → 6')

  await button('Opciones').click()
  await option('Observaciones').click()
  await page.getByPlaceholder('Texto').fill('Sin tapa')
  // Changed while the editor is open, so accepting must report the colleague's note and not
  // replace it.
  listin.Observaciones = 'Con tapa'
  await option('Aceptar').click()
  await expectChange('→ Con tapa')

  expect(erp.sent(SAVE)).toHaveLength(1) // The refused one.
  expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 6 })
  expect(listin.Observaciones).toBe('Con tapa')
})
