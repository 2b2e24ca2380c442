/*
 * Checks a search field whose radio buttons choose between customer and pallet: a reply for the
 * old mode must not fill the field, and undoing the switch restores the mode.
 */
import { expect, test } from '../fixtures'
import { searchField } from '../support/searchField'

test('each mode searches its own way, and a switch drops the reply of the last', async ({
  page,
  app,
  erp,
}) => {
  const customerReply = erp.hold({ procedure: 'Clientes', body: [{ Id: 1, Codigo: 'C1', Nombre: 'Frutas' }] })
  erp.fail({ procedure: 'Pales', body: [{ Id: 9, Codigo: '38412', Nombre: 'Naranja' }] })
  await app.open('/test/Search')
  const field = searchField(page, 'Código o nombre')
  await field.search('C1')
  await expect(app.preloader).toBeVisible()
  await app.pressBack()
  await page.getByRole('radio', { name: 'Por palé' }).click()
  // The wait is set up before the held reply is released, or it could miss it. Once the reply has
  // fully arrived, the empty field below shows that it was dropped.
  const reply = page.waitForResponse('**/EjecutarSPERP')
  customerReply()
  await (await reply).finished()

  await field.press('Leer un código')
  await expect(field.input).toHaveValue('')
  await app.popup.getByRole('textbox').click()
  await app.scan('38412')
  await expect(field.input).toHaveValue('38412 Naranja')
  expect(erp.sent('Pales')[0]?.body).toMatchObject({
    Parametros: [{ Valor: 'numeroserie:barcode:38412' }, { NombreParametro: 'idAlmacen', Valor: 7 }],
  })

  await page.getByRole('button', { name: 'Deshacer el cambio' }).click()
  await expect(page.getByRole('radio', { name: 'Por cliente' })).toBeChecked()
  await expect(field.input).toHaveValue('')
})
