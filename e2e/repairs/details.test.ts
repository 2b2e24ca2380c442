/*
 * Follows the detail page of a repair part through its articles, observations, dates, machine,
 * workers and valuation. The tests act on the screen and then look at the simulated `erp`, whose
 * records they also change directly to play a colleague on another tablet. `erp.fail` prepares
 * refusals and errors, and `erp.hold` keeps a reply back until the function it returns is called.
 * Most of the cases depend on order: the page loads first, the record changes behind it, and only
 * then comes the tap that has to notice.
 */
import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { searchField } from '../support/searchField'
import {
  ANDREU,
  applyWorkers,
  card,
  chooseOption,
  consumedBy,
  LIST,
  markPosition,
  openDetails,
  parteOf,
  popupNamed,
  QUIM,
  setStarted,
  stockOf,
  workingOn,
} from './repairs'

test('articles are searched, scanned, priced, corrected and deleted', async ({ page, app, erp }) => {
  setStarted(erp, 5603)
  // Both lists of articles must show a refusal as having no data.
  erp.fail({ path: 'Consumptions', refusal: 'No hay artículos.', times: 2 })
  await openDetails(app, 5603)
  const consumed = app.screen.getByRole('region', { name: 'Artículos Consumidos' })
  for (const list of [consumed, app.screen.getByRole('region', { name: 'Artículos Previstos' })])
    await expect(list).toContainText('No hay datos')
  const popup = popupNamed(app, 'Añadir artículo')
  const field = searchField(popup, 'Búsqueda de artículos')
  const save = popup.getByRole('button', { name: 'Guardar artículo' })

  await button(consumed, 'Artículos').click()
  await field.press('Buscar')
  await expect(app.toasts).toContainText('Escriba algo más')
  await field.search('VARIOS')
  await popup.getByLabel('Descripción').fill('Bridas')
  await popup.getByLabel('Precio').fill('diez')
  await expect(save).toBeDisabled()
  await popup.getByLabel('Precio').fill('10,5')
  // The new row has to appear while the reload of the part is still held back, so it cannot come
  // from that reload.
  const answerPart = erp.hold({ path: '/FetchWorkPartDetail', times: 1 })
  await save.click()
  await expect(consumed).toContainText('(Bridas)')
  answerPart()
  // The comma is read as the decimal sign: `10,5` is stored as 10.5. Before that, `diez` had kept
  // the save button disabled.
  expect(parteOf(erp, 5603).consumos[0]).toMatchObject({ Precio: 10.5, Cantidad: 1 })

  await button(consumed, 'Artículos').click()
  await field.press('Leer un código')
  await expect(app.popup.getByRole('textbox')).toBeFocused()
  await app.scan('8456000000123')
  await expect(field.input).toHaveValue(/COR-T10/)
  await field.press('Quitar')
  // This time without opening the scanner: the search popup itself takes the reading.
  await app.scan('8456000000123')
  // An article is already chosen, so a different code is refused and must leave the choice alone.
  await app.scan('8456000000116')
  await expect(app.toasts).toContainText('8456000000116. Quite antes lo elegido.')
  await expect(field.input).toHaveValue(/COR-T10/)
  // More than the 12 in stock. The quantity is lowered to 12 with a message, and the popup stays
  // open for another value.
  await popup.getByLabel('Cantidad').fill('22')
  await save.click()
  await expect(app.toasts).toContainText('se ha cambiado a 12')
  await popup.getByLabel('Cantidad').fill('2')
  await save.click()
  const correa = consumed.getByRole('row').filter({ hasText: 'COR-T10' })
  await expect(correa).toBeVisible()
  await expect(button(consumed, 'Editar cantidad')).toHaveCount(0)

  // The button for editing a quantity appears only with this parameter, and without reloading the
  // page.
  await app.setParams({ PermitirModificarCantidadArticulosConsumidosReparaciones: true })
  await button(correa, 'Editar cantidad').click()
  const sheet = page.locator('.actions-modal.modal-in')
  await expect(sheet.getByRole('textbox')).toHaveValue('2')
  await sheet.getByRole('textbox').fill('5')
  await button(sheet, 'Confirmar').click()
  await expect(correa.getByRole('cell', { name: '5', exact: true })).toBeVisible()
  // 12 in stock less the corrected 5 leaves 7; the earlier 2 must not be taken off as well.
  // Deleting the row brings back 12.
  expect(stockOf(erp, 'COR-T10')).toEqual([7])

  await button(correa, 'Borrar artículo').click()
  await app.answer('Eliminar')
  await expect(correa).toBeHidden()
  expect(consumedBy(erp, 5603)).toEqual([['TR', 'VARIOS', 1]])
  expect(stockOf(erp, 'COR-T10')).toEqual([12])
})

test('observations, start and machine are changed, and the history is that of the machine shown', async ({
  page,
  app,
  erp,
}) => {
  setStarted(erp, 5603)
  await openDetails(app, 5603)

  await app.screen.getByLabel('Observaciones del parte').fill('Eje <b>roto</b>')
  await button(app.screen, 'Confirmar').click()
  // The markup has to be shown and stored as the characters that were typed, not rendered.
  await expect(app.dialog).toContainText('Eje <b>roto</b>')
  await app.answer('Continuar')
  await expect(button(app.screen, 'Cancelar')).toBeHidden()
  expect(parteOf(erp, 5603).observacionesParte).toBe('Eje <b>roto</b>')

  await chooseOption(app, app.screen, 'Cambiar fecha')
  await expect(app.popup.getByLabel('Hora del parte')).toHaveValue('9:05')
  // Nothing has been changed yet, so there is nothing to confirm.
  await expect(button(app.popup, 'Confirmar')).toBeDisabled()
  await app.popup.getByText('Fecha del parte').click()
  // The calendar counts months from 0, so 2025-1-12 is 12 February. The time 9:05 is kept, giving
  // 2025-02-12T09:05:00.
  await page.locator('.calendar-month-current [data-date="2025-1-12"]').click()
  await button(app.popup, 'Confirmar').click()
  await expect(app.screen).toContainText('12/02/2025')
  expect(parteOf(erp, 5603).FechaInicio).toBe('2025-02-12T09:05:00')

  async function changeMachine(serial: string) {
    await chooseOption(app, app.screen, 'Cambiar máquina')
    await app.popup.getByRole('listitem').filter({ hasText: serial }).click()
    await button(app.popup, 'Confirmar cambio de máquina').click()
    await app.answer('Continuar')
    await expect(app.screen.locator('.machine')).toContainText(serial)
  }
  await changeMachine('CE-20417')
  await chooseOption(app, app.screen, 'Histórico de partes')
  await app.popup.getByRole('button', { name: 'Ruido en el eje' }).click()
  await expect(app.popup.getByRole('table')).toContainText('ROD-6204')
  await expect(app.popup.getByRole('cell', { name: '1,5', exact: true })).toBeVisible()
  await app.pressBack()

  await changeMachine('EN-7730')
  // The history of the previous machine has already been shown; after this error no popup may stay
  // open with it.
  erp.fail({ path: '/FetchMachineHistory', status: 500 })
  await chooseOption(app, app.screen, 'Histórico de partes')
  await expect(app.toasts).toContainText('No se ha podido obtener el histórico de partes')
  await expect(app.popup).toBeHidden()
})

test('both observations are saved, one while the other is on its way, and valuing waits for them', async ({
  app,
  erp,
}) => {
  setStarted(erp, 5603)
  await openDetails(app, 5603)
  // Holds only the part's observations, so those of the order, sent second, are confirmed first.
  const release = erp.hold({ path: '/ModifyPartObservations' })
  for (const label of ['Observaciones del parte', 'Observaciones de la orden']) {
    await app.screen.getByLabel(label).fill('Eje roto')
    await button(app.screen, 'Confirmar').click()
    await app.answer('Continuar')
  }
  await expect(app.toasts).toContainText('correctamente las observaciones de la orden')
  await button(app.screen, 'Valorar').click()
  // Valuing is refused while a save is on its way, and the message names the part and the field
  // concerned.
  await expect(app.toasts).toContainText('Sigue en curso: R/5603 · Observaciones del parte')
  release()
  await expect(app.toasts).toContainText('correctamente las observaciones del parte')
  expect(parteOf(erp, 5603)).toMatchObject({ observacionesParte: 'Eje roto', observacionesOrden: 'Eje roto' })
})

test('an observation follows what a colleague saved, and replaces it only when asked', async ({
  app,
  erp,
}) => {
  setStarted(erp, 5603, ANDREU)
  // Closes the open work, so that the part can be valued.
  parteOf(erp, 5603).intervenciones[0]!.fin = parteOf(erp, 5603).Fecha
  await openDetails(app, 5603)
  await button(app.screen, 'Valorar').click()
  await app.answer('Continuar')
  await expect(app.screen.getByRole('heading')).toHaveText('Parte de reparación')
  // Written while the valuation page is in front; going back has to fetch the part again.
  parteOf(erp, 5603).observacionesParte = 'Escrito por Marta'
  await button(app.screen, 'Volver').click()
  const field = app.screen.getByLabel('Observaciones del parte')
  await expect(field).toHaveValue('Escrito por Marta')

  // This change comes while the page already shows Marta's text. Confirming has to discover it and
  // show both texts before anything is replaced.
  parteOf(erp, 5603).observacionesParte = 'Escrito por Quim'
  await field.fill('Eje roto')
  await button(app.screen, 'Confirmar').click()
  await expect(app.dialog).toContainText(
    'Eje rotoSustituirá lo que se ha escrito entretanto:Escrito por Quim',
  )
  await app.answer('Cancelar')
  await button(app.screen, 'Cancelar').click()
  // Giving up the own text must leave the colleague's newer one, not the one that was loaded
  // first.
  await expect(field).toHaveValue('Escrito por Quim')
})

test('hours corrected after a valuation are still there after the next one', async ({ page, app, erp }) => {
  setStarted(erp, 5603, ANDREU)
  parteOf(erp, 5603).intervenciones[0]!.fin = parteOf(erp, 5603).Fecha
  await openDetails(app, 5603)
  await button(app.screen, 'Valorar').click()
  await app.answer('Continuar')
  await expect(app.screen.getByRole('heading')).toHaveText('Parte de reparación')
  await button(app.screen, 'Volver').click()
  await button(app.screen, 'Editar cantidad').click()
  await page.locator('.actions-modal.modal-in').getByRole('textbox').fill('1,5')
  await button(page.locator('.actions-modal.modal-in'), 'Confirmar').click()
  await expect(app.screen.getByRole('cell', { name: '1,5', exact: true })).toBeVisible()

  await button(app.screen, 'Valorar').click()
  // The hours already exist from the first valuation, so the second one asks for them to be
  // checked.
  await expect(app.dialog).toContainText('Compruebe las horas')
  await app.answer('Continuar')
  await expect(app.screen.getByRole('heading')).toHaveText('Parte de reparación')
  // One line with the corrected 1.5: the second valuation neither adds another nor resets the
  // hours. It has no warehouse, hence the undefined.
  expect(consumedBy(erp, 5603)).toEqual([[undefined, 'MO-HORA', 1.5]])
})

test('a refused action shows what another tablet has done to the part', async ({ app, erp }) => {
  await app.open(LIST)
  const start = button(card(app, 5603), 'Iniciar el parte')
  await expect(start).toBeVisible()
  // The list is already on screen, so its start button is out of date from here on.
  setStarted(erp, 5603)
  await start.click()
  await (await markPosition(app)).click()
  await expect(app.toasts).toContainText('El estado del parte no lo permite')

  // The refusal has also refreshed the card, which now offers access to the part in place of the
  // start.
  await button(card(app, 5603), 'Acceder al parte').click()
  await expect(button(app.screen, 'Reanudar')).toBeVisible()
  // Finishes the part behind the open page. The refused resume must also take the button away.
  Object.assign(parteOf(erp, 5603), { estado: 'finalizado', FechaFin: parteOf(erp, 5603).Fecha })
  await button(app.screen, 'Reanudar').click()
  await (await markPosition(app)).click()
  await expect(app.toasts).toContainText('El parte ya está finalizado')
  await expect(button(app.screen, 'Reanudar')).toBeHidden()
})

test("a helper resumes but neither values nor changes the part, and a failed load never shows another's", async ({
  page,
  app,
  erp,
}) => {
  setStarted(erp, 5603)
  await openDetails(app, 5604)
  await expect(button(app.screen, 'Valorar')).toBeHidden()
  await button(app.screen, 'Más opciones').click()
  // The menu is compared whole: changing the date or the machine must be absent for a helper.
  await expect(page.locator('.actions-modal.modal-in button')).toHaveText(['Histórico de partes', 'Cancelar'])
  await app.pressBack()
  await button(app.screen, 'Almacenes').click()
  await expect(app.popup).toContainText('No hay almacenes')
  await app.pressBack()

  await button(app.screen, 'Reanudar').click()
  await app.popup.getByRole('checkbox', { name: 'Andreu' }).click()
  await button(app.popup, 'Aplicar').click()
  await (await markPosition(app)).click()
  await expect(button(app.screen, 'Pausar')).toBeVisible()

  await app.pressBack()
  // Part 5604 was shown just before. When 5603 cannot be loaded the list has to stay, not a page
  // with the other part's data.
  erp.fail({ path: '/FetchWorkPartDetail', status: 500 })
  await button(card(app, 5603), 'Acceder al parte').click()
  await expect(app.toasts).toContainText('No se ha podido obtener detalle del parte')
  await expect(card(app, 5603)).toBeVisible()
})

test('a tap that finds everybody paused by a colleague shows that', async ({ app, erp }) => {
  setStarted(erp, 5602, QUIM)
  await openDetails(app, 5602)
  await expect(button(app.screen, 'Pausar')).toBeVisible()
  // Started again without a worker, so nobody is at the part although the page still offers to
  // pause.
  setStarted(erp, 5602)
  await button(app.screen, 'Pausar').click()
  await expect(app.popup).toContainText('No hay datos')
  await app.pressBack()
  // Closing the empty list is enough for the page to show the state it found.
  await expect(button(app.screen, 'Reanudar')).toBeVisible()
})

test('the work of a colleague who is alone at the part can be paused', async ({ app, erp }) => {
  setStarted(erp, 5602, QUIM)
  await openDetails(app, 5602)
  await button(app.screen, 'Pausar').click()
  // The colleague is picked from the list by name; the pause is then booked for him.
  await applyWorkers(app, 'Quim')
  await (await markPosition(app)).click()
  await expect(app.toasts).toContainText('Quim Ribelles · Mecánico')
  expect(workingOn(erp, 5602)).toEqual([])
})

test('each resume is booked at the position that was chosen for it', async ({ app, erp }) => {
  setStarted(erp, 5603)
  await openDetails(app, 5603)
  const resume = async (position: string) => {
    await button(app.screen, 'Reanudar').click()
    await (await markPosition(app, position)).click()
  }
  // Only the first attempt is refused, which leaves a chosen position without a booking.
  erp.fail({ path: '/RegisterResumeAction', refusal: 'Aún no', times: 1 })
  await resume('Mecánico')
  await expect(app.toasts).toContainText('Aún no')
  // No position is marked this time: the one chosen before the refusal is used again, as the toast
  // shows.
  await button(app.screen, 'Reanudar').click()
  await expect(app.toasts).toContainText('Andreu Solbes · Mecánico')

  // Another tablet pauses it, and the page shows that when it is in front again.
  parteOf(erp, 5603).intervenciones[0]!.fin = parteOf(erp, 5603).Fecha
  await app.open('/common/reports/frmReports')
  await app.pressBack()
  // After a resume that succeeded the position is asked again, and Electricista must replace
  // Mecánico.
  await resume('Electricista')
  await expect(app.toasts).toContainText('Andreu Solbes · Electricista')
  // The first two positions in the data are expected in the order they were chosen, one for each
  // booking.
  const positions = erp.datos.puestosTrabajo.slice(0, 2).map(({ Id }) => Id)
  expect(parteOf(erp, 5603).intervenciones.map(({ idPuesto }) => idPuesto)).toEqual(positions)
})

test("an article that is read comes from the part's own warehouse, or else from one that has it", async ({
  app,
  erp,
}) => {
  setStarted(erp, 5601, ANDREU)
  await openDetails(app, 5601)
  await button(app.screen, 'Artículos').click()
  await expect(app.popup).toBeVisible()
  // Without a reply it would come from another one.
  erp.fail({ path: '/FetchWarehouses', afterWork: true, times: 1 })
  await app.scan('8456000000116')
  await expect(app.toasts).toContainText('Compruebe la conexión')
  // A refusal is an answer, unlike the lost reply before: the part has no warehouse of its own to
  // offer, so the article comes from another.
  erp.fail({ path: '/FetchWarehouses', refusal: 'No hay almacenes', times: 1 })
  await app.scan('8456000000116')
  await expect(button(app.popup, 'Guardar artículo · Taller de repuestos')).toBeVisible()
  await searchField(app.popup, 'Búsqueda de artículos').press('Quitar')
  // Copies a stock row of ROD-6204 under another warehouse and quantity, to build a reply in which
  // the part's own warehouse is listed but empty.
  const lineOf = (codigo: string, Cantidad: number) => ({
    ...erp.datos.existenciasSueltas.find(({ Articulo }) => Articulo.Codigo === 'ROD-6204'),
    Almacen: erp.datos.almacenes.find(({ Codigo }) => Codigo === codigo),
    Cantidad,
  })
  erp.fail({
    procedure: 'ObtenerAcumuladoExistencias',
    body: [lineOf('F1', 0), lineOf('TR', 40)],
    times: 1,
  })
  await app.scan('8456000000116')
  await expect(button(app.popup, 'Guardar artículo · Taller de repuestos')).toBeVisible()
  await searchField(app.popup, 'Búsqueda de artículos').press('Quitar')
  // With the ordinary replies the part's own warehouse has the article and is preferred, and the
  // saved line carries its code F1.
  await app.scan('8456000000116')
  await button(app.popup, 'Guardar artículo · Furgoneta 1').click()
  await expect(app.toasts).toContainText('guardado correctamente')
  expect(consumedBy(erp, 5601)).toEqual([['F1', 'ROD-6204', 1]])
})

test('an article that is found late neither replaces the one chosen since, nor comes up in the next popup', async ({
  app,
  erp,
}) => {
  setStarted(erp, 5603, ANDREU)
  await openDetails(app, 5603)
  const field = searchField(app.popup, 'Búsqueda de artículos')
  // Starts a reading whose stock query is held, leaves the waiting indicator with back, and
  // returns the function that lets the late reply through. One query is held, so later searches
  // are answered at once.
  async function readAndGiveUp() {
    const release = erp.hold({ procedure: 'ObtenerAcumuladoExistencias', times: 1 })
    await app.scan('8456000000116')
    await expect(app.preloader).toBeVisible()
    await app.pressBack()
    return release
  }

  await button(app.screen, 'Artículos').click()
  await expect(field.input).toBeVisible()
  const answerFirst = await readAndGiveUp()
  await field.search('COR')
  await expect(field.input).toHaveValue(/COR-T10/)
  // The late article meets a field that is already filled, and is refused with the same message as
  // a second reading.
  answerFirst()
  await expect(app.toasts).toContainText('8456000000116. Quite antes lo elegido.')
  await expect(field.input).toHaveValue(/COR-T10/)

  await field.press('Quitar')
  const answerSecond = await readAndGiveUp()
  await app.pressBack()
  await expect(app.popup).toBeHidden()
  await button(app.screen, 'Artículos').click()
  await expect(field.input).toBeVisible()
  answerSecond()
  // The reply belongs to a popup that is gone. Had it filled this one, the new code would be
  // refused and COR-T10 would not appear.
  await app.scan('8456000000123')
  await expect(field.input).toHaveValue(/COR-T10/)
})

test('what another tablet has done to a part is built on, or told', async ({ page, app, erp }) => {
  setStarted(erp, 5603, ANDREU)
  const parte = parteOf(erp, 5603)
  // Copies the rows, so that changing a quantity here leaves part 5604 as it is.
  parte.consumos = parteOf(erp, 5604).consumos.map(consumo => ({ ...consumo, Id_ParteProduccion: parte.Id }))
  await openDetails(app, 5603)
  await app.setParams({ PermitirModificarCantidadArticulosConsumidosReparaciones: true })
  const sheet = page.locator('.actions-modal.modal-in')
  const correa = app.screen.getByRole('row').filter({ hasText: 'COR-T10' })
  async function changeTo(quantity: string) {
    await button(correa, 'Editar cantidad').click()
    await sheet.getByRole('textbox').fill(quantity)
    await button(sheet, 'Confirmar').click()
  }

  // The page still shows the old quantity. The change to 3 must be stopped and the 4 reported,
  // since it was decided on a value that no longer holds.
  parte.consumos[0]!.Cantidad = 4
  await changeTo('3')
  await expect(app.dialog).toContainText(/Cantidad: \d+ → 4/)
  await app.answer()
  await expect(correa.locator('.quantity')).toHaveText('4')
  expect(parte.consumos[0]!.Cantidad).toBe(4)
  // Now the page knows the 4, so the same change goes through.
  await changeTo('3')
  await expect(correa.locator('.quantity')).toHaveText('3')

  // The work is closed elsewhere; valuing has to go by the current record, not by the worker that
  // the page loaded.
  parte.intervenciones[0]!.fin = parte.Fecha
  await button(app.screen, 'Valorar').click()
  await app.answer('Continuar')
  await expect(app.screen.getByRole('heading')).toHaveText('Parte de reparación')
})

test('a part is neither left nor valued while an observation is typed and not saved', async ({
  app,
  erp,
}) => {
  setStarted(erp, 5603)
  Object.assign(parteOf(erp, 5603), { observacionesOrden: null })
  await openDetails(app, 5603)
  const field = app.screen.getByLabel('Observaciones de la orden')
  await field.fill('E')
  // Typing and erasing leaves an empty text where the record has null. That counts as unchanged,
  // so valuing gets as far as its question.
  await field.fill('')
  await button(app.screen, 'Valorar').click()
  await app.answer('Cancelar')
  await field.fill('Eje roto')
  // Both ways out are tried with the text unsaved. Waiting for the toasts to empty makes sure that
  // the second message is a new one.
  for (const leave of [app.pressBack, () => button(app.screen, 'Valorar').click()]) {
    await leave()
    await expect(app.toasts).toContainText('Observaciones de la orden: Sin guardar')
    await expect(app.toasts).toBeEmpty()
  }
  await expect(app.dialog).toBeHidden()
  await button(app.screen, 'Confirmar').click()
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('correctamente las observaciones')
  // Once the observation is saved, nothing stands in the way of valuing.
  await button(app.screen, 'Valorar').click()
  await app.answer('Continuar')
  await expect(app.screen.getByRole('heading')).toHaveText('Parte de reparación')
})
