/*
 * Opens the gallery at /testComponent and uses its samples as a user would. The tests cover the
 * filter over the entries, a search answered with a worker from the ERP data of the fixture, and
 * the moment at which an entry asks for its data.
 */
import { expect, test } from '../fixtures'

test('the gallery filters its entries, and a sample keeps its state', async ({ page, app }) => {
  await app.open('/testComponent')
  const placeholders = app.screen.locator('.uc-preload .group')
  await page.getByRole('button', { name: 'UCPreload' }).click()
  await page.getByRole('button', { name: 'Aumentar' }).click()

  await page.getByPlaceholder('Buscar').first().fill('nada')
  await expect(page.getByText('No hay resultados', { exact: true })).toBeVisible()
  // The filter matches part of a name in any case, so "prelo" finds UCPreload. The three
  // placeholders that follow were set before "nada" hid the entry, so filtering must hide a sample
  // without resetting it.
  await page.getByPlaceholder('Buscar').first().fill('prelo')
  await expect(app.screen.locator('section:visible')).toHaveCount(1)
  await expect(placeholders).toHaveCount(3)
  await page.getByRole('button', { name: 'Desactivar' }).click()
  await expect(placeholders).toHaveCount(0)
})

test('its search sample finds a worker of the ERP', async ({ page, app, erp }) => {
  const { Codigo, Sujeto } = erp.datos.trabajadores[1]!
  await app.open('/testComponent')
  await page.getByRole('button', { name: 'UCSearchEntityERP' }).click()
  const field = page.getByPlaceholder('Código…').first()
  await field.pressSequentially(`${Sujeto.NombreSujeto}\n`)
  // Searching by name fills the field with the code followed by the name, although the field asks
  // for a code.
  await expect(field).toHaveValue(`${Codigo} ${Sujeto.NombreSujeto}`)
})

test('its supplementary data are asked for while their entry is still closed', async ({ page, app, erp }) => {
  await app.open('/testComponent')
  // The request is awaited before the entry is opened. Asking only on opening would leave the
  // count at 0, and asking twice would make it 2.
  await expect.poll(() => erp.sent('/DatosComplementariosEntidad')).toHaveLength(1)
  await page.getByRole('button', { name: 'UCSupplementaryData' }).click()
  await expect(page.getByRole('cell', { name: 'Ecológica' })).toBeVisible()
})
