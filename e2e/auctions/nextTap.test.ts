/*
 * Plays the auction screens in the browser against a demo ERP, and checks both what the page shows
 * and what the ERP's data ends up holding. Timing matters most here: what a tap, a key or a label
 * counts for when a listing has just come up, a save is held back or a search has not answered.
 * `auction` supplies the controls, while `listinOf` and `soldIn` look straight into the data,
 * which some tests also alter while the page is open. A plain `expect` on data does not retry, so
 * a wait usually has to come before it.
 */
import { expect, test } from '../fixtures'
import { searchField } from '../support/searchField'
import { auction, BERNAL, labelOf, listinOf, ORTEGA, SAVE, soldIn, VENTA } from './auctionPage'

test('the listing that comes up after a closing takes nothing until it is tapped', async ({
  page,
  app,
  erp,
}) => {
  const { button, openPartidas, option, row, articulo, precio } = auction({ page, app })
  async function close() {
    await button('Cerrar listines').click()
    await option('Este listín').click()
    await expect(page.getByRole('alertdialog')).toContainText('Bernal')
    await app.answer('Continuar')
    await expect(app.screen).toContainText('Seguir con este')
  }
  await openPartidas()
  await close()
  // The untapped listing answers this scan with a message, and 102 keeps its 20 packages of 5002.
  // After the tap the same label adds 10 of 5003, so it was the missing tap that stopped it.
  await app.scan(labelOf(5003))
  await expect(app.toasts).toContainText('Toque antes el listín')
  expect(soldIn(erp, 102)).toEqual({ 5002: 20 })
  await app.screen.locator('.not-tapped').click()
  await app.scan(labelOf(5003))
  await expect(row(5003)).toBeVisible()
  expect(soldIn(erp, 102)).toEqual({ 5002: 20, 5003: 10 })

  await test.step('the rest of a batch is sold as it was in the one that was closed', async () => {
    Object.assign(listinOf(erp, 104)!, { idCliente: BERNAL, EstadoListin: 0, idArticulo: 50003 })
    await openPartidas()
    await close()
    // With another listing of the same buyer open, article and price must still come from the one
    // just closed.
    await button('Reenganche').click()
    await expect(articulo.input).toHaveValue(/Sandía/)
    await expect(precio).toHaveValue('33')
  })
})

test('each tap counts while a label is still saved, for the listing that showed with it', async ({
  page,
  app,
  erp,
}) => {
  const { button, openPartidas, option, row } = auction({ page, app })
  await openPartidas()
  await row(5001).getByRole('textbox').fill('5')
  await row(5001).getByRole('textbox').blur()
  // Only the first save is held, so the taps down to `release()` fall while the label is being
  // saved. The poll makes sure that the save has left before the first of them.
  const release = erp.hold({ path: SAVE, times: 1 })
  await app.scan(labelOf(5003))
  await expect.poll(() => erp.sent(SAVE)).toHaveLength(1)
  await button('Siguiente').click()
  await button('Siguiente').click()
  // Siguiente has been tapped twice by now, yet the count of 5 and the closing both belong to 101,
  // which was on screen. Hence the question names LV/101.
  await row(5001).getByRole('button', { name: 'Confirmar' }).click()
  await button('Cerrar listines').click()
  await option('Este listín').click()
  release()
  await expect(app.dialog).toContainText('LV/101')
  await app.answer('Continuar')
  await expect.poll(() => listinOf(erp, 101)?.EstadoListin).toBe(1)
  expect(soldIn(erp, 101)).toEqual({ 5001: 5, 5003: 10 })
  await expect(app.screen).toContainText('Sandía')
  await expect(button('Cerrar listines')).toBeVisible()
})

test('the rest of a batch is not sold at the price of another listing', async ({ page, app, erp }) => {
  const { button, openPartidas, showTab, row, cliente, corredor, precio } = auction({ page, app })
  await openPartidas()
  await row(5001).getByRole('textbox').fill('5')
  await row(5001).getByRole('textbox').blur()
  await row(5001).getByRole('button', { name: 'Confirmar' }).click()
  await button('Siguiente').click()
  await expect(row(5002)).toBeVisible()
  await button('Reenganche').click()
  await expect(precio).toHaveValue('58')
  await cliente.search('93001')
  await expect(corredor.input).toHaveValue(/Amat/)
  await showTab('Partidas')
  // Neither listing may have got the rest: 101 stays at the 5 just confirmed, and 105, the next
  // number after the four listings in the data, has nothing.
  expect([soldIn(erp, 101), soldIn(erp, 105)]).toEqual([{ 5001: 5 }, {}])
})

test('half a price is none, and a whole one outlasts a wrong article', async ({ page, app, erp }) => {
  const { button, articulo, cliente, precio } = auction({ page, app })
  await app.open(VENTA)
  await button('Nuevo listín').click()
  await articulo.search('PIM')
  await expect(precio).toHaveValue('125')
  const release = erp.hold({ procedure: 'APPTILLORA_ClientesSubastasXIdGrupoEmpresarialActividad' })
  await cliente.search('930')
  await expect(precio).toBeFocused()
  // A single digit typed while the buyer search is held is an unfinished price. Choosing the buyer
  // turns it into 0, neither 6 nor the earlier 125, and leaves the focus there for the 61.
  await page.keyboard.type('6')
  release()
  await cliente.rows.filter({ hasText: 'Bernal' }).click()
  await expect(precio).toHaveValue('0')
  await expect(precio).toBeFocused()
  await page.keyboard.type('61')

  await articulo.press('Quitar')
  await articulo.search('TOM')
  // The field read 61 before the article changed too, so the price is checked only once this
  // button is enabled.
  await expect(button('Bajar al precio siguiente')).toBeEnabled()
  await expect(precio).toHaveValue('61')
})

test('without authorised persons, a broker that came with a buyer goes with them', async ({
  page,
  app,
  erp,
}) => {
  erp.datos.personalizaciones = []
  const { openListin, cliente } = auction({ page, app })
  const corredor = searchField(app.screen, 'Corredor')
  await openListin('Bernal')
  await cliente.press('Quitar')
  await cliente.search('93002')
  await expect(corredor.input).toHaveValue('Julián Prats')
  await expect.poll(() => listinOf(erp, 101)).toMatchObject({ idCliente: ORTEGA, idCorredor: 50002 })
})

test('a blocked sale gives way to the next one, or to any that is chosen', async ({ page, app, erp }) => {
  const { button } = auction({ page, app })
  const sales = erp.datos.ventasSubasta
  sales.find(({ NumeroVenta }) => NumeroVenta === 12)!.Bloqueo = 2
  await app.open(VENTA)
  await expect(button('Nuevo listín · Venta 13')).toBeVisible()
  await app.pressBack()

  // With 12 and 13 both blocked, the sales are offered in a popup, where a blocked one can still
  // be chosen.
  erp.datos.usuarios[0]!.Entorno.Venta = sales.find(({ NumeroVenta }) => NumeroVenta === 12) ?? null
  sales.find(({ NumeroVenta }) => NumeroVenta === 13)!.Bloqueo = 2
  await app.open(VENTA)
  await app.popup.getByText('Venta 12', { exact: true }).click()
  await expect(app.screen).toContainText('Bernal')
  await app.screen.getByPlaceholder('Buscar', { exact: true }).fill('Ortega')
  await expect(app.screen).not.toContainText('Bernal')
  // Going to 13 and back to 12 must drop the text searched for, or Bernal would stay hidden.
  for (const venta of ['Venta 13', 'Venta 12']) {
    await button('Elegir venta').click()
    await app.popup.getByText(venta, { exact: true }).click()
    await expect(app.popup).toBeHidden()
  }
  await expect(app.screen).toContainText('Bernal')
})

test('a listing is found by the buyer that another tablet has just given it', async ({ page, app, erp }) => {
  const { button } = auction({ page, app })
  await app.open(VENTA)
  await expect(app.screen).toContainText('Ortega')
  // Changed after the list has loaded, so filtering the rows already on the page could not find
  // the new buyer.
  listinOf(erp, 101)!.idCliente = 50003
  await app.screen.getByPlaceholder('Buscar', { exact: true }).fill('Pastor')
  await expect(app.screen).toContainText('Exportaciones Pastor')
  await expect(button('Elegir venta')).toBeDisabled()

  await app.screen.locator('.card').click()
  await button('Buscar listín').click()
  listinOf(erp, 101)!.idCliente = BERNAL
  await app.popup.getByRole('searchbox').fill('Bernal')
  await expect(app.popup.getByRole('listitem')).toContainText('Bernal')
})

test('a buyer is chosen from the list, also after a tap that came to the field as it opened', async ({
  page,
  app,
}) => {
  const { openListin, cliente } = auction({ page, app })
  await openListin('Bernal')
  await cliente.press('Quitar')
  await cliente.search('930')
  await expect(cliente.rows.first()).toBeVisible()
  await cliente.input.focus()
  // The mouse button stays down for 200 ms. If the list closed on the press, the release would no
  // longer hit the row.
  await cliente.rows.filter({ hasText: 'Ortega' }).click({ delay: 200 })
  await expect(cliente.input).toHaveValue(/Ortega/)
  await expect(cliente.list).toBeHidden()
})
