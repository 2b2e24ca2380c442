/*
 * Checks the field that finds a container unit or a batch, whichever way its code comes in:
 * scanner, camera, tag or typing. Each test starts on a freshly opened test page, whose "Leídos"
 * text announces what was found.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { press } from '../support/buttons'

const readPartidas = (page: Page) => page.getByRole('radio', { name: 'Partida' }).click()
const field = (page: Page, name: string) => page.getByRole('textbox', { name })

test.beforeEach(({ app }) => app.open('/test/ProductionElement'))

test('finds a unit or batch by number, barcode, camera and tag', async ({ page, app, erp }) => {
  // The reading is already under way when it is passed in. Only the end of the text is compared,
  // so earlier announcements may stand before it.
  async function finds(reading: Promise<unknown>, announcement: string) {
    await reading
    await expect(page.getByLabel('Leídos')).toHaveText(new RegExp(`${announcement}$`))
  }
  await finds(app.scan('21001'), 'uc 21001 true')
  await readPartidas(page)
  // The short number 1195 is completed to 2000001195, while 1186 is announced as it was read.
  await finds(app.scan('1195'), 'p 2000001195 true')
  await finds(app.scan('1186'), 'p 1186 false')

  await press(page, 'ESCANEAR')
  // The barcode is announced as unit 38401 although batches are selected, and the batch field
  // stays empty.
  await finds(app.showToCamera('00384123450000038401'), 'uc 38401 false')
  await expect(field(page, 'Partida')).toHaveValue('')

  await finds(press(page, 'Tag'), 'p 2000001196 true')
  await press(page, 'Desactivar')
  await press(page, 'Tag')
  await finds(app.scan('2000001195'), 'p 2000001195 true')
  // Two tags were read but one request went out: the tag read after "Desactivar" was ignored,
  // while scanning still works.
  expect(erp.sent('/ElementoDeProduccionPorCodigoTag')).toHaveLength(1)
})

test('a failure keeps the code; a refusal is told and clears it', async ({ page, app, erp }) => {
  erp.fail({ path: '/ArticuloNumeroSerieXNumeroSerie', status: 500 })
  await app.scan('999')
  await expect(app.toasts).toContainText('ha respondido con un error')
  await readPartidas(page)
  // The code survives both the error and the switch to batches, so Enter can send it again.
  await expect(field(page, 'Partida')).toHaveValue('999')

  await field(page, 'Partida').press('Enter')
  await expect(app.dialog).toContainText('No existe ninguna partida con el código 999.')
  await app.answer()
  await expect(field(page, 'Partida')).toHaveValue('')

  const body = { Valor: true, TipoBusquedaEntidad: 2, Mensaje: 'Es una caja.' }
  erp.fail({ path: '/ElementoDeProduccionPorCodigoTag', body })
  await press(page, 'Tag')
  await expect(app.dialog).toContainText('Es una caja.')
  await app.answer()

  // With no message and an Id of 0 there is nothing to quote, so a general refusal is shown.
  const empty = { ...body, TipoBusquedaEntidad: 0, UnidadContenedora: { Id: 0 }, Mensaje: null }
  erp.fail({ path: '/ElementoDeProduccionPorCodigoTag', body: empty })
  await press(page, 'Tag')
  await expect(app.dialog).toContainText('ha rechazado')
  await expect(page.getByLabel('Leídos')).toBeEmpty()
})
