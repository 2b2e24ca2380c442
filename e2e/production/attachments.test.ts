/*
 * Checks how the attachments of an entity are shown, as a gallery and as a list, on a test page
 * that takes the widget and the entity ids. Attachments and faults are set on the ERP fixture or
 * on the network before the step that needs them. The cases cover moving between pictures, files
 * that cannot be opened, and loads that fail and are tried again.
 */
import { expect, test } from '../fixtures'
import { press } from '../support/buttons'

const PAGE = '/test/EntityData'

test('the gallery opens the tapped picture, over its popup', async ({ page, app }) => {
  await app.open(PAGE, { widget: 'gallery', ids: [184] })
  await press(page, 'Abrir')
  await expect(page.getByRole('region', { name: 'PDF' })).toContainText('Ficha de confección')
  await press(page, 'Montaje del palé')

  await expect(app.popup).toContainText('2 de 2')
  // A natural width of 400 proves that the picture itself was loaded; an img element that failed
  // would be there too, with a width of 0.
  await expect(app.popup.getByAltText('Montaje del palé')).toHaveJSProperty('naturalWidth', 400)
  await press(page, 'Anterior')
  await expect(app.popup.getByAltText('Colocación en la caja')).toBeInViewport({ ratio: 0.9 })
  await app.pressBack()
  await expect(app.popup).toContainText('Detalle')

  // The gallery was left on the first picture, so "2 de 2" shows that the tap decides where it
  // opens, not the last position.
  await press(page, 'Montaje del palé')
  await expect(app.popup).toContainText('2 de 2')
})

test('a picture that does not load says so, and is tried again', async ({ page, app }) => {
  await page.route('**/*', route =>
    route.request().resourceType() === 'image' ? route.abort() : route.fallback(),
  )
  await app.open(PAGE, { widget: 'gallery', ids: [184] })
  await press(page, 'Abrir')
  await press(page, 'Montaje del palé')
  const failed = app.popup.getByText('No se ha podido cargar la imagen').last()
  await expect(failed).toBeInViewport()
  // The block must be lifted before the retry, or the new request would be aborted as well.
  await page.unrouteAll()
  await app.popup.getByRole('button', { name: 'Reintentar' }).last().click()
  await expect(app.popup.getByAltText('Montaje del palé')).toHaveJSProperty('naturalWidth', 400)
})

test('the list tells what it cannot open, and hands a PDF to the report page', async ({ page, app, erp }) => {
  const comun = { tipoEntidad: 'PedidoVenta', idEntidad: 190, Texto: null, Archivo: null }
  // These follow the two attachments the entity already has, hence the numbers 3 to 5: images and
  // PDFs share one count. The capital extension of the last one still makes it a PDF.
  erp.datos.adjuntos.push(
    { ...comun, Id: 91, RutaImagenVinculada: null, Archivo: btoa('GIF89a') },
    { ...comun, Id: 92, RutaImagenVinculada: 'C:\\wwwroot\\a.tif' },
    { ...comun, Id: 93, RutaImagenVinculada: 'C:\\fuera\\a.PDF' },
  )
  await app.open(PAGE, { widget: 'list', ids: [190] })
  await press(page, 'Abrir')
  for (const [line, toast] of [
    ['Imagen 3', 'no está soportado'],
    ['Imagen 4', 'la extensión ".tif"'],
    ['PDF adjunto 5', 'la URL del archivo PDF'],
  ] as const) {
    await app.popup.getByText(line).click()
    await expect(app.toasts).toContainText(toast)
  }

  await app.popup.getByText('PDF adjunto 2').click()
  // The path below is read only once, so the closing of the popup is awaited first.
  await expect(app.popup).toBeHidden()
  expect(await page.evaluate(() => window.mainStack?.pages.value.at(-1)?.path)).toBe('/display-report/')
})

test("a failed load shows no other entity's files, and a retry and the next opening try again", async ({
  page,
  app,
  erp,
}) => {
  await app.open(PAGE, { widget: 'list', ids: [184, 190] })
  await press(page, 'Abrir')
  await expect(app.popup.getByRole('listitem')).toHaveCount(3)
  await app.pressBack()
  await press(page, 'Otra')

  // Two failures cover the opening and the retry. With the earlier load of the other entity that
  // makes three requests, and the opening after them succeeds.
  erp.fail({ path: '/DatosAdjuntosEntidad', status: 500, times: 2 })
  await press(page, 'Abrir')
  await expect(app.toasts).toContainText('No se han podido cargar los datos adjuntos')
  await expect(app.popup.getByRole('listitem')).toHaveCount(0)
  await expect(app.popup).not.toContainText('No hay datos adjuntos.')
  await expect(page.getByLabel('Eventos')).toHaveText('loadingError')
  await press(page, 'Reintentar')
  await expect.poll(() => erp.sent('/DatosAdjuntosEntidad')).toHaveLength(3)
  await expect(app.popup.getByRole('alert')).toBeVisible()

  await app.pressBack()
  await press(page, 'Abrir')
  await expect(app.popup.getByRole('listitem')).toHaveText(['Imagen 1', 'PDF adjunto 2'])
})
