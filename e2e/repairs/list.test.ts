/*
 * Drives the list of repair parts in a browser and checks both what the screen says and what the
 * ERP behind it holds afterwards. A test prepares `erp.datos` and the faults or delays it needs,
 * opens the list, acts through the helpers of ./repairs, and then reads the data or the sent
 * requests back. That order matters: `erp.hold` and `erp.fail` have to be set before the click or
 * load whose request they are meant to catch. Checks on the data do not wait by themselves, so
 * they follow a toast or a button that shows the change is done, or they are polled.
 */
import type { Locator, Page } from '@playwright/test'
import dayjs from 'dayjs'
import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import {
  ANDREU,
  applyWorkers,
  card,
  chooseOption,
  consumedBy,
  fillNewRepair,
  LIST,
  markPosition,
  MARTA,
  openDetails,
  parteOf,
  QUIM,
  popupNamed,
  setStarted,
  workingOn,
} from './repairs'

test('a user who is no technician is turned away', async ({ app, erp }) => {
  erp.datos.tecnicos = []
  await app.open(LIST)
  await expect(app.dialog).toContainText('No se han podido obtener los datos del trabajador')
  await expect(app.screen).not.toContainText('Pendientes')
  // Read after the dialog has shown, so the refusal must have come without asking for any parts.
  expect(erp.sent('/FetchWorkParts')).toEqual([])
})

test.describe('without a position', () => {
  test.use({ device: { position: null } })

  test('the list loads, shows the latest request, and tells a failure from an empty day', async ({
    app,
    erp,
  }) => {
    // Holds the first request alone, so the one that the change of tab sends can overtake it. Card
    // 5605 has to appear while the first answer is still outstanding.
    const release = erp.hold({ path: '/FetchWorkParts', times: 1 })
    await app.open(LIST)
    await expect(app.toasts).toContainText('No se ha podido obtener acceso a la ubicación')
    await expect(app.screen.getByRole('img', { name: 'No hay acceso' })).toBeVisible()
    // Polled because the page sends the request in its own time; until then the list is empty and
    // `?.` gives undefined. Without a position both coordinates go out as the text '0'.
    await expect
      .poll(() => erp.sent('/FetchWorkParts')[0]?.query)
      .toMatchObject({ latitud: '0', longitud: '0' })
    await app.screen.getByRole('tab', { name: 'Finalizados' }).click()
    await expect(card(app, 5605)).toBeVisible()
    release()

    // Opening and cancelling the menu puts some time between the release and the next check.
    // `toBeHidden` passes as soon as the card is absent, so asked at once it could pass before the
    // late answer had a chance to replace the finished parts.
    await chooseOption(app, card(app, 5605), 'Cancelar')
    await expect(card(app, 5601)).toBeHidden()
    // The refusal holds for one request only. The data is emptied after the alert has shown, so
    // the retry succeeds with no parts and must give the message for an empty day instead of the
    // alert.
    erp.fail({ path: '/FetchWorkParts', refusal: 'Base de datos ocupada.', times: 1 })
    await button(app.screen, 'Refrescar los partes de trabajo').click()
    await expect(app.screen.getByRole('alert')).toContainText('Base de datos ocupada.')
    erp.datos.partesReparacion = []
    await button(app.screen, 'Reintentar').click()
    await expect(app.screen).toContainText(/No hay partes finalizados de \d\d\/\d\d\/\d{4}/)
  })
})

test('a crew is chosen with the technician first, and an abandoned pause goes on where it stopped', async ({
  app,
  erp,
}) => {
  await app.open(LIST)
  const parte = card(app, 5602)
  await button(parte, 'Iniciar trayecto').click()
  await expect(button(app.popup, 'Aplicar')).toBeDisabled()
  // The names are ticked as Quim, Andreu, Marta but stored as Andreu, Quim, Marta: the technician
  // moves to the front and the others keep the order in which they were picked.
  await applyWorkers(app, 'Quim', 'Andreu', 'Marta')
  await button(parte, 'Pausar trayecto').click()
  expect(workingOn(erp, 5602)).toEqual([ANDREU, QUIM, MARTA])

  await applyWorkers(app, 'Marta', 'Quim')
  await markPosition(app)
  // A second click on the same position leaves Aplicar disabled, while the single click after
  // reopening makes it usable. Dropping or doubling one of these clicks changes the outcome.
  await expect(await markPosition(app)).toBeDisabled()
  await app.pressBack()
  // No workers are chosen this time: the pause reopens at the positions with Marta and Quim still
  // selected, which is why only Andreu is left at work below.
  await button(parte, 'Pausar trayecto').click()
  await (await markPosition(app)).click()
  await expect(app.toasts).toContainText('El trayecto se ha pausado correctamente')
  expect(workingOn(erp, 5602)).toEqual([ANDREU])

  await chooseOption(app, parte, 'Mapa')
  await expect(app.toasts).toContainText('El parte no tiene establecidas las coordenadas')

  await button(parte, 'Iniciar el parte').click()
  await applyWorkers(app, 'Marta')
  await (await markPosition(app)).click()
  await expect(app.screen).toContainText('Detalles del parte')
  await app.pressBack()
  await expect(button(parte, 'Acceder al parte')).toBeVisible()
})

test('an abandoned pause says whom it is for, and ends with the next load of the list', async ({
  app,
  erp,
}) => {
  setStarted(erp, 5602, ANDREU, MARTA, QUIM)
  // Has to follow `setStarted`, which sets the state to 'enCurso' and would overwrite this one.
  parteOf(erp, 5602).estado = 'trayecto'
  await app.open(LIST)
  const pause = button(card(app, 5602), 'Pausar trayecto')
  await pause.click()
  await applyWorkers(app, 'Marta')
  await markPosition(app)
  await app.pressBack()

  // This load is what drops the abandoned pause. Afterwards the workers have to be chosen again,
  // where without a load the pause would go straight on to the positions.
  await button(app.screen, 'Refrescar los partes de trabajo').click()
  await pause.click()
  await expect(app.popup).toContainText('R/5602 · Pausar trayecto')
  await applyWorkers(app, 'Marta')
  await expect(app.popup).toContainText('R/5602 · Pausar trayecto · Marta')
  // Going back to the workers replaces the earlier choice instead of adding to it: the title then
  // names Quim alone, and in the end only Quim has stopped while Marta works on.
  await button(app.popup, 'Seleccionar trabajadores').click()
  await applyWorkers(app, 'Quim')
  await expect(app.popup).toContainText('R/5602 · Pausar trayecto · Quim')
  await (await markPosition(app)).click()
  await expect(app.toasts).toContainText('El trayecto se ha pausado correctamente')
  expect(workingOn(erp, 5602)).toEqual([ANDREU, MARTA])
})

/** Gives its year, its month from 0 on, and its day. */
async function pickOtherDay(page: Page, field: Locator) {
  await field.locator('label').click()
  // Takes the first day of the displayed month that is not today and not a filler from a
  // neighbouring month. With the current month displayed that is the 2nd when today is the 1st,
  // and the 1st on every other day.
  const otherDay = page
    .locator('.calendar.modal-in .calendar-month-current .calendar-day')
    .and(page.locator(':not(.calendar-day-today, .calendar-day-prev, .calendar-day-next)'))
    .first()
  // The attribute counts months from 0, as Date does: '2025-1-14' becomes [2025, 1, 14], the 14th
  // of February. It is read before the click because the locator is looked up anew at each use and
  // might no longer match the same day.
  const date = (await otherDay.getAttribute('data-date'))!.split('-').map(Number)
  await otherDay.click()
  return date as [number, number, number]
}

test('travel is for today only, and so is the end of the day', async ({ page, app, erp }) => {
  await app.open(LIST)
  const days = app.screen.locator('.uc-date-picker')
  const finishDay = async () => {
    await button(app.screen, 'Jornada').click()
    await button(app.screen, 'Finalizar día').click()
  }
  await expect(card(app, 5601)).toBeVisible()
  const [year, month, day] = await pickOtherDay(page, days)
  // Moves the part to the chosen day, or the list would not show it there. Noon in UTC keeps the
  // same calendar date in time zones less than twelve hours away.
  parteOf(erp, 5601).Fecha = new Date(Date.UTC(year, month, day, 12)).toISOString()
  await app.pressBack()
  await button(app.screen, 'Refrescar los partes de trabajo').click()
  const start = button(card(app, 5601), 'Iniciar trayecto')
  await expect(start).toBeDisabled()
  // Playwright would wait for a disabled button to become enabled; `force` skips that wait. The
  // button has to explain itself even while it is disabled.
  await start.click({ force: true })
  await expect(app.toasts).toContainText('operaciones de trayecto de otros días')
  await finishDay()
  await expect(app.toasts).toContainText('el día seleccionado no es hoy')
  // With this parameter on, the same button for the same other day becomes usable.
  await app.setParams({ PermitirTrayectosMultiplesDiasParteReparacion: true })
  await expect(button(card(app, 5601), 'Iniciar trayecto')).toBeEnabled()

  // Brings the picker back to today, so that ending the day now gets as far as the confirmation
  // instead of the refusal seen above.
  await days.getByRole('button').click()
  await finishDay()
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('El día ha sido finalizado')
  // Checks the stored clock entry as well as the toast: a null `fin` would mean that the day is
  // still open.
  expect(erp.datos.tickajes[0]!.fin).not.toBeNull()
  await button(app.screen, 'Jornada').click()
  await expect(button(app.screen, 'Tickar')).toBeVisible()
  await expect(button(app.screen, 'Finalizar día')).toBeHidden()
  await app.screen.getByRole('tab', { name: 'Pendientes' }).click()
  await expect(button(app.screen, 'Tickar')).toBeHidden()
})

test('travel begins on the day that was chosen the evening before, and still past midnight', async ({
  page,
  app,
  erp,
}) => {
  // Next month keeps the 15th and 16th ahead of the real date whenever the test runs. Run in
  // January 2025, it plays from 2025-02-15 at 20:00, with the part due on the 16th at noon.
  const month = dayjs().add(1, 'month').format('YYYY-MM')
  parteOf(erp, 5601).Fecha = `${month}-16T12:00:00`
  // Installed before the page opens, so that the page takes its time and timers from this clock
  // from the start.
  await page.clock.install({ time: `${month}-15T20:00:00` })
  await app.open(LIST)
  await pickDay(app.screen.locator('.uc-date-picker label'), 16)
  await app.pressBack()
  const start = button(card(app, 5601), 'Iniciar trayecto')
  await expect(start).toBeDisabled()
  // From 20:00 on the 15th, eleven hours lead to 07:00 on the 16th, the chosen day. The button
  // must become enabled by itself, without a reload.
  await page.clock.fastForward('11:00:00')
  await expect(start).toBeEnabled()
  await button(app.screen, 'Jornada').click()
  await button(app.screen, 'Finalizar día').click()
  await expect(app.dialog).toContainText('finalizará el día')
  await app.answer('Cancelar')
  // 07:00 plus 17:30 is 00:30 on the 17th, yet travel for the 16th may still begin. Six hours
  // later, at 06:30, pausing is no longer offered. The day was not ended before, because the
  // dialog was answered with Cancelar.
  await page.clock.fastForward('17:30:00')
  await start.click()
  await expect(app.toasts).toContainText('El trayecto se ha iniciado')
  await page.clock.fastForward('06:00:00')
  await expect(button(card(app, 5601), 'Pausar trayecto')).toBeDisabled()
})

test('the end of the day is offered once the repair is paused that ran when the page opened', async ({
  app,
  erp,
}) => {
  // Set in the data before the page opens, so the page finds the repair already running and has
  // not seen it start.
  setStarted(erp, 5603, ANDREU)
  await openDetails(app, 5603)
  await button(app.screen, 'Pausar').click()
  await (await markPosition(app)).click()
  await expect(button(app.screen, 'Reanudar')).toBeVisible()
  await app.pressBack()
  await button(app.screen, 'Jornada').click()
  await expect(button(app.screen, 'Finalizar día')).toBeVisible()
})

test('each line leaves the warehouse that it was found in', async ({ app, erp }) => {
  await app.open(LIST)
  await chooseOption(app, card(app, 5603), 'Artículos')
  await expect(app.popup.getByRole('table').first()).toContainText('No hay datos')
  await app.pressBack()
  await chooseOption(app, card(app, 5603), 'Almacén')
  const popup = popupNamed(app, 'Añadir artículo')
  const warehouse = searchField(popup, 'Búsqueda del almacén')
  const articles = searchField(popup, 'Búsqueda de artículos')
  await expect(articles.input).toBeDisabled()

  await warehouse.pick('Taller')
  await articles.search('ROD')
  // Filled in before COR is added, so the 3 belongs to ROD; COR keeps the quantity 1 that nobody
  // typed.
  await popup.getByLabel('Cantidad').fill('3')
  await articles.search('COR')
  // Changing the warehouse must leave the two lines already selected as they are. ROD is then
  // found again in the second one and makes a line of its own, hence four lines in all.
  await warehouse.replace('Furgoneta')
  await articles.press('Buscar')
  for (const code of ['ROD', 'GRA']) await articles.rows.filter({ hasText: code }).click()
  await button(articles.list, 'Seleccionar').click()
  await expect(popup).toContainText('Artículos seleccionados (4)')
  // Empties the warehouse field before the lines are added, which shows that each line carries its
  // own warehouse and does not take it from the field.
  await warehouse.press('Quitar')
  await button(popup, 'Añadir selección').click()

  await expect(app.toasts).toContainText('Los artículos se han añadido correctamente al parte')
  // ROD appears twice, with 3 from TR and 1 from F1, and the two are not merged. The quantities
  // for F1 were not typed; they are the ones the page proposed, 0.4 for the grease.
  expect(consumedBy(erp, 5603)).toEqual([
    ['TR', 'ROD-6204', 3],
    ['TR', 'COR-T10', 1],
    ['F1', 'ROD-6204', 1],
    ['F1', 'GRA-AL', 0.4],
  ])
  await chooseOption(app, card(app, 5603), 'Artículos')
  await expect(app.popup.getByRole('table').first()).toContainText('Grasa alimentaria')
  await expect(app.popup.getByRole('table').last()).toContainText('No hay datos')
})

test('what cannot be read without a connection is not told as empty, and can be read again there', async ({
  page,
  app,
  erp,
}) => {
  await app.open(LIST)
  // Expects the failure in the popup, without the words for an empty result, and retries from
  // there. It relies on `times: 1` in the faults, which lets the second request through.
  const readAgain = async (failed: string) => {
    await expect(app.popup).toContainText(failed)
    await expect(app.popup).not.toContainText('No hay datos')
    await button(app.popup, 'Reintentar').click()
  }

  erp.fail({ path: '/FetchRealConsumptions', status: 500, times: 1 })
  await chooseOption(app, card(app, 5601), 'Artículos')
  await readAgain('No se han podido obtener los artículos reales')
  await expect(app.popup.getByRole('table')).toHaveCount(2)
  await app.pressBack()

  erp.fail({ path: '/FetchExpectedWorkers', status: 500, times: 1 })
  await button(card(app, 5602), 'Iniciar trayecto').click()
  await expect(app.toasts).toContainText('No se han podido obtener los trabajadores previstos')
  // Without the expected workers no popup stays open, so there is nothing to retry in; the toast
  // alone reports the failure.
  await expect(app.popup).toBeHidden()

  erp.fail({ path: '/FetchWorkPositions', status: 500, times: 1 })
  await button(card(app, 5603), 'Iniciar el parte').click()
  await readAgain('No se han podido obtener los puestos de trabajo')
  await (await markPosition(app)).click()
  // Polled, since no toast or button has yet shown that the start has reached the data.
  await expect.poll(() => workingOn(erp, 5603)).toEqual([ANDREU])
  await expect(app.screen).toContainText('Parte de producción R/5603')
  await app.pressBack()

  const access = button(card(app, 5603), 'Acceder al parte')
  await expect(access).toBeVisible()
  // The connection is cut only after the button has shown, so the list is loaded by then and the
  // failure can only concern opening the part. The user must stay on the list.
  await page.context().setOffline(true)
  await access.click()
  await expect(app.toasts).toContainText('Compruebe la conexión')
  await expect(card(app, 5603)).toBeVisible()
})

test('a new repair for a machine whose serial number is created on the way', async ({ app, erp }) => {
  await app.open(LIST)
  await button(app.screen, 'Nueva orden y parte').click()
  const create = button(app.screen, 'Crear orden y parte')
  await expect(create).toBeDisabled()
  await app.scan('ce-20417')
  await expect(app.toasts).toContainText('ce-20417. Elija antes el cliente')
  // Leaves the form, because `fillNewRepair` opens it again from the list.
  await app.pressBack()
  await fillNewRepair(app)
  const article = searchField(app.screen, 'Artículo')
  const serial = searchField(app.screen, 'Número de serie')

  // The serial number alone is enough to fill in its article, even when typed in lower case.
  await serial.search('ce-20417')
  await expect(article.input).toHaveValue(/MQ-CE4/)
  await expect(create).toBeEnabled()
  await article.press('Quitar')
  await expect(article.input).toBeFocused() // Or it would take the next field's Enter.
  await expect(create).toBeDisabled()
  // The angle brackets must come back in the message as typed, not taken as markup. Without an
  // article an unknown number is only reported; with one chosen, below, the page offers to create
  // it.
  await serial.search('N<b>1')
  await expect(app.toasts).toContainText('"N<b>1" no se ha encontrado. Seleccione un artículo')

  await article.search('Flejadora')
  await expect(article.input).toHaveValue(/MQ-FL1/)
  await serial.search('N<b>1')
  await expect(app.dialog).toContainText('"N<b>1" no existe para el artículo MQ-FL1/')
  // Refusing the creation empties the field, while accepting it for FL-9 fills it in with the
  // article beside it.
  await app.answer('Cancelar')
  await expect(serial.input).toHaveValue('')
  await serial.search('FL-9')
  await app.answer('Continuar')
  await expect(serial.input).toHaveValue(/FL-9 MQ-FL1/)

  await app.screen.getByText('Reparación en cliente').click()
  await app.screen.getByLabel('Observaciones').fill('No arranca')
  await create.click()
  await expect(card(app, 5610)).toContainText('No arranca')
  const { body } = erp.sent('/CreateOrderAndPartForClient')[0]!
  expect(body).not.toHaveProperty('Direccion')
  // `toMatchObject` looks at the named fields only, so further ones in the body do not break the
  // test.
  expect(body).toMatchObject({
    TipoLugarProduccionParaReparaciones: 1,
    LineaProduccion: { Id: 56 },
    ActividadProduccion: { Id: 56_001 },
    ArticuloNumeroSerie: { NumeroSerie: 'FL-9' },
  })
})

test('a new repair that still waits for its answer is not left unasked, and a refusal keeps it', async ({
  app,
  erp,
}) => {
  await app.open(LIST)
  await fillNewRepair(app)
  const serial = searchField(app.screen, 'Número de serie')
  await serial.pick('CE-20417')
  // Delays the answer and makes it a refusal, so that it can arrive while the question about
  // leaving is open.
  const release = erp.hold({ path: '/CreateOrderAndPartForClient', refusal: 'Sin crédito.' })
  await button(app.screen, 'Crear orden y parte').click()
  await expect(app.preloader).toContainText('Creando orden')
  // Two presses of back during the wait must end in the question, not outside the form.
  await app.pressBack()
  await app.pressBack()
  await expect(app.dialog).toContainText('habrá que introducirlos de nuevo')
  release()
  await expect(app.toasts).toContainText('Sin crédito.')
  // The refusal settles the matter: the question goes away by itself, and the form keeps the
  // serial number for another attempt.
  await expect(app.dialog).toBeHidden()
  await expect(serial.input).toHaveValue(/CE-20417/)
})

test('a new repair for another day says for when it was created, as the list does not show it', async ({
  page,
  app,
}) => {
  await app.open(LIST)
  await fillNewRepair(app)
  await searchField(app.screen, 'Número de serie').pick('CE-20417')
  const [year, month, day] = await pickOtherDay(page, app.screen.locator('.uc-date-picker'))
  await button(app.screen, 'Crear orden y parte').click()
  // The month needs no correction, as `pickOtherDay` and Date both count from 0.
  await expect(app.toasts).toContainText(
    `creados para el ${dayjs(new Date(year, month, day)).format('DD/MM/YYYY')}`,
  )
  // Waits until the list is back with its cards. Otherwise the check that 5610 is hidden would
  // pass before anything was shown.
  await expect(card(app, 5601)).toBeVisible()
  await expect(card(app, 5610)).toBeHidden()
})
