/*
 * Checks what stays with the points of the multipoint page when the production line changes, a
 * load fails, the form is reset or the user visits another page. The tests act through the page
 * object of openMultipoint or, where its waits could not be met, open the page themselves.
 * Failures are set up on the ERP before the action that sends the request. A reload then shows
 * whether a state was stored or merely displayed.
 */
import { expect, test } from '../fixtures'
import { searchField } from '../support/searchField'
import { FINISH, MULTIPOINT, openMultipoint } from './multipointPage'

const ACTIVE = '/PalesActivosEnLineaProduccion'

test('goods wait at their points while another line, or none, is shown', async ({ page, app, erp }) => {
  app.preset({ settings: { 'PuntosPaletizado.CampoOrdenacionPuntosPaletizado': 'Codigo' } })
  const multi = await openMultipoint({ page, app, erp })
  const line = searchField(multi.line, 'Línea de producción')
  // Opening the page must ask for the active line's points once, not again for each part that
  // shows them.
  expect(erp.sent(ACTIVE)).toHaveLength(1)
  await multi.applyTemplates()
  await multi.p10.fillUpTo(4)
  // Typed but not confirmed, unlike the four at P10. After the change of line P9 is therefore back
  // at 0, while P10 keeps 4 × 12.5 = 50 kg.
  await multi.p9.enter(2)

  await line.press('Siguiente')
  await expect(app.toasts).toContainText('La línea no tiene puntos')
  await line.press('Anterior')
  // The order follows the number in the code. Sorted as plain text, P10 and P11 would come before
  // P9.
  await expect(multi.cards.locator('strong')).toHaveText(['P9', 'P10', 'P11'])
  await multi.p10.expectTotals(4, '50,00')
  await multi.p9.expectTotals(0, '0,00')

  await multi.p10.button('P10').click()
  await line.press('Quitar')
  await expect(multi.points).toContainText('Elija una línea')
  // The line was just removed, yet reload() waits for three cards, so the page has to find a line
  // again by itself.
  await multi.reload()
  await multi.p10.expectTotals(4, '50,00')
})

test('without a reply there are no points; a refusal is told, and they can be worked on', async ({
  page,
  app,
  erp,
}) => {
  erp.fail({ path: ACTIVE, times: 1, status: 500 })
  // Opened directly, because openMultipoint waits for three cards and a failed first load shows
  // none.
  await app.open(MULTIPOINT)
  await app.answer()
  await expect(app.screen.getByRole('article')).toHaveCount(0)
  // A refusal is an answer, unlike the 500 before it: its text is told in a toast and the points
  // appear all the same.
  erp.fail({ path: ACTIVE, times: 1, refusal: 'Línea bloqueada.' })
  await page.getByRole('button', { name: 'Reintentar' }).click()
  await expect(app.toasts).toContainText('Línea bloqueada.')
  await expect(app.screen.getByRole('article')).toHaveCount(6)
})

test('templates need a batch', async ({ page, app, erp }) => {
  erp.datos.volcados = []
  await app.open(MULTIPOINT)
  await page.getByRole('button', { name: 'Cargar Modelo' }).click()
  await expect(app.toasts).toContainText('Es necesario establecer una linea de producción y una partida')
  await expect(app.popup).toBeHidden()
  // Playwright clicks an element when nothing covers it, so this also shows that no popup or
  // question is left in front of the points.
  await app.screen.getByRole('article').first().click()
})

test('templates that could not be loaded can be tried again; a refusal may mean that there are none', async ({
  page,
  app,
  erp,
}) => {
  const path = '/PlantillasDeTipoEnvasadoParaPuntosDePaletizado'
  const multi = await openMultipoint({ page, app, erp })
  erp.fail({ path, refusal: 'Sin plantillas.', times: 1 })
  await multi.showTemplates()
  await expect(app.toasts).toContainText('Sin plantillas.')
  await expect(app.popup).toContainText('No hay plantillas disponibles')
  await multi.inPopup('Cancelar').click()
  // With a 500 the popup offers a retry instead of the text for an empty list. The failure is
  // limited to one request, so the retry gets the three templates.
  erp.fail({ path, status: 500, times: 1 })
  await multi.showTemplates()
  await multi.inPopup('Reintentar').click()
  await expect(app.popup.getByRole('article')).toHaveCount(3)
})

test('the reset asks first, then clears all work for good, and leaves where the pallets go', async ({
  page,
  app,
  erp,
}) => {
  const multi = await openMultipoint({ page, app, erp })
  await multi.p10.enterOrder('2184')
  await searchField(app.popup, 'Ubicación de los palés').replace('CAM-2')
  await multi.confirmPopup()
  await multi.p10.fillUpTo(4)
  // Left unconfirmed on purpose: the reset meets both recorded goods (4) and an open entry (6).
  await multi.p10.enter(6)
  await app.screen.getByRole('navigation').getByRole('button', { name: 'Más' }).click()
  await multi.inPopup('Restablecer formulario').click()
  await app.answer('Cancelar')
  await expect(multi.p10.card).toContainText('2184')
  // Cancelling the question leaves the menu popup open, so the entry can be tapped again without
  // «Más».
  await multi.inPopup('Restablecer formulario').click()
  await app.answer('Confirmar')
  await expect(app.toasts).toContainText('Se ha restrablecido el formulario.')
  await expect(multi.p9.button('Envasado')).toBeVisible()

  await multi.reload()
  await multi.p10.expectTotals(0, '0,00')
  await expect(multi.p10.card).toContainText('Sin envasado')
  await expect(multi.p10.card).not.toContainText('2184')
  // The order and its packaging are gone, but the location CAM-2 chosen with them still counts as
  // changed.
  await expect(multi.p10.card).toContainText('UBICACIÓN MOD')
})

test('follows the line that a page in front of it has chosen', async ({ page, app, erp }) => {
  const multi = await openMultipoint({ page, app, erp })
  await app.open('/production/traceability/palletizing/FrmPalletizingHome')
  await searchField(multi.line, 'Línea de producción').press('Anterior')
  await app.pressBack()
  // Two cards instead of the three of L6 show that the page took over the line chosen on the home
  // page.
  await expect(multi.cards).toHaveCount(2)
  await expect(multi.batches).toContainText('1190')
})

test('a changed location stays with its point over another line and the home', async ({ page, app, erp }) => {
  const multi = await openMultipoint({ page, app, erp })
  await multi.applyTemplates()
  await multi.p10.button('Envasado').click()
  const location = searchField(app.popup, 'Ubicación de los palés')
  await location.press('Quitar')
  await location.pick('MUE-2')
  await multi.confirmPopup()
  await multi.p10.fillUpTo(4)

  const line = searchField(multi.line, 'Línea de producción')
  await line.press('Siguiente')
  await expect(app.toasts).toContainText('La línea no tiene puntos')
  await line.press('Anterior')
  await expect(multi.p10.card).toContainText('UBICACIÓN MOD')
  await app.open('/production/traceability/palletizing/FrmPalletizingHome')
  // Reloads the home page first and then opens the multipoint page, so the location has to survive
  // a full restart as well.
  await multi.reload()

  await multi.p10.button('Finalizar').click()
  await expect(app.toasts).toContainText('Palé finalizado')
  // An array in toMatchObject must match in length too, so this also proves that the pallet was
  // finished once.
  expect(erp.sent(FINISH)).toMatchObject([
    { body: [{ PuntoDePaletizado: { UbicacionPalesProducidos: { Codigo: 'MUE-2' } } }] },
  ])
})
