/*
 * Drives the /test/PalletFinder page and checks which entries it hands over, heard once on the bus
 * and once as an event, and which it answers with a dialog. The first test works against the demo
 * ERP's stock; the second is offline, where what was entered is handed over unchecked and the ERP
 * receives no pallet lookup.
 */
import { expect, test } from '../fixtures'
import { expectHeard } from '../support/expectHeard'

test('hands over a pallet in stock; any other is told and keeps its text', async ({ page, app, erp }) => {
  const field = page.getByLabel('Número de serie del palé')
  await app.open('/test/PalletFinder')
  await app.scan('38405')
  await expectHeard(page, 'bus 38405', 'event 38405')
  await expect(field).toHaveValue('')

  for (const [code, text] of [
    ['38401', 'No se ha encontrado en existencias'],
    ['99999', 'No existe ningún palé'],
    ['38404', 'No se ha podido comprobar'],
  ] as const) {
    // Set just before 38404 is scanned, so the two codes before it still get the demo ERP's own
    // answer.
    if (code === '38404')
      erp.fail({ path: '/PalePorNumeroDeSerie', body: { Valor: true, Mensaje: '{"Id":4}' } })
    await app.scan(code)
    await expect(app.dialog).toContainText(text)
    await app.answer()
    await expect(field).toHaveValue(code)
  }

  await page.getByRole('button', { name: 'Leer código' }).click()
  await page.getByRole('button', { name: 'Cámara' }).click()
  await app.showToCamera('00384123450000038401')
  await expect(app.dialog).toContainText('No se ha encontrado el palé 38401')
  await expect(page.getByLabel('Código de barras del palé')).toHaveValue('00384123450000038401')
  // No entries are passed, because none of the four reads since 38405 may have been handed over.
  await expectHeard(page)
})

test('offline it hands over what was entered, but never an empty field', async ({ page, app, erp }) => {
  await app.open('/test/PalletFinder', { offline: true })
  await page.getByLabel('Número de serie del palé').press('Enter')
  await app.scan('7')
  await expectHeard(page, 'bus {"NumeroSerie":"7"}', 'event {"NumeroSerie":"7"}')

  await page.getByLabel('Número de serie del palé').fill('8')
  // The 8 was typed as a serial number. Switching carries it into the barcode field, so Enter
  // hands it over as CodigoBarrasPale.
  await page.getByRole('radio', { name: 'Código de barras' }).click()
  await page.getByLabel('Código de barras del palé').press('Enter')
  await expectHeard(page, 'bus {"CodigoBarrasPale":"8"}', 'event {"CodigoBarrasPale":"8"}')
  expect(erp.requests.filter(({ path }) => path.includes('PalePor'))).toEqual([])
})
