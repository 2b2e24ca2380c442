/*
 * Exercises clocking workers in and out, singly and in crews, together with the summaries,
 * activity times and access devices around it. A second clocking on the current activity ends it,
 * so most checks make sure that repeated taps, lost replies and clockings made elsewhere do not
 * turn a beginning into an end or the reverse. The tests add clockings to the ERP's data behind
 * the page's back, hold or fail replies at chosen moments, and compare the remaining list with
 * placesOf, which gives each worker's current activity and line, or an empty text. The calls of
 * testFaults at the end pass three of these actions to a shared set of fault checks.
 */
import { haceMinutos } from '@tillora/demo-erp/packing/fechas'
import dayjs from 'dayjs'
import { expect, test, type Scene } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { testFaults } from '../support/faultTable'
import { leaveHanging } from '../support/leaveHanging'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { tapTwice } from '../support/tapTwice'
import { tapWheel } from '../support/tapWheel'
import { clockingsOf, fillRecord, linePage, massPage, placesOf } from './presencePages'

test('a worker clocks in, shows in the day and its summary, and the clocking is removed', async ({
  page,
  app,
  erp,
}) => {
  const confirm = await fillRecord({ page, app, erp }, '54008')
  const [line, activity] = [
    searchField(page, 'Línea del marcaje'),
    searchField(page, 'Actividad del marcaje'),
  ]
  await app.setParams({ NoPermitirModificarMarcajePresencia: true })
  await activity.press('Quitar')
  await activity.search('PRE')
  await expect(line.input).toBeDisabled()
  await expect(line.input).toHaveValue('')
  await confirm.click()
  await expect(app.dialog).toContainText('Actividad no valida')
  await app.answer()

  await activity.press('Quitar')
  await activity.search('MON')
  await expect(line.input).toHaveValue(/^L154/)
  // With a phone's keyboard open, the wheels of the time lie behind the buttons.
  await page.setViewportSize({ width: 412, height: 520 })
  // Runs inside the browser and so may use nothing from the test around it. It asks which element
  // lies at the button's centre; contains also accepts an icon or label within the button.
  const isOnTop = (button: Element) => {
    const { x, y, width, height } = button.getBoundingClientRect()
    return button.contains(document.elementFromPoint(x + width / 2, y + height / 2))
  }
  await expect.poll(() => confirm.evaluate(isOnTop)).toBe(true)
  await confirm.click()
  const records = page.getByRole('list', { name: 'Marcajes' }).getByRole('listitem')
  // An array given to toHaveText demands exactly this many records, so the refused PRE has left
  // none.
  await expect(records).toHaveText([/Montaje de cajas\d\d:\d\d:\d\d/])
  expect(placesOf(erp, 54_008)).toEqual(['MON 154'])

  await page.getByRole('tab', { name: 'Resumen' }).click()
  await page.getByRole('button', { name: 'Otros días' }).click()
  await expect(app.screen).toContainText(/Resumen Actividad trabajador.*Karim Haddad/)
  await app.screen.getByText('Montaje de cajas').click()
  // A single digit of minutes, as the activity began moments ago.
  await expect(app.popup).toContainText(/TOTAL\dm/)
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()
  await page.getByRole('button', { name: 'Volver' }).click()

  await page.getByRole('tab', { name: 'Actividad' }).click()
  await records.getByRole('button', { name: 'Eliminar' }).click()
  await expect(app.dialog).toContainText(/Montaje de cajas · \d\d:\d\d:\d\d/)
  // The ERP removes the clocking but its reply is lost. The page has to find out by itself that
  // the record is gone.
  erp.fail({ path: '/EliminarMarcajeTrabajador', afterWork: true, times: 1 })
  await app.answer('Confirmar')
  await expect.poll(() => clockingsOf(erp, 54_008)).toEqual([])
  await expect(records).toHaveCount(0)
  // Told as failed, the next one would be removed as well.
  expect(await app.toasts.textContent()).not.toContain('Ocurrió un error')
})

test('a summary is asked for by the clock, for another day by its noon, and when a day is picked again', async ({
  page,
  app,
  erp,
}) => {
  const month = dayjs().add(1, 'month').format('YYYY-MM')
  // The day asked for is kept for each request in order, as the time within it is what matters
  // here.
  const asked = () => erp.sent('/ObtenerResumenMarcajesTrabajador').map(({ query }) => query.fechaJornada)
  const ofDay = () => erp.sent('/ObtenerMarcajesTrabajadorXJornada')
  // Freezes the date while timers keep running, so every request for the current day bears exactly
  // 09:30.
  await page.clock.setFixedTime(`${month}-15T09:30:00`)
  await app.open('/presence/workerRecords/workerRecords')
  await app.scan('54008')
  await expect.poll(ofDay).toHaveLength(1)
  // The 15th is chosen already. Picking it once more must still fetch the day again, hence the
  // second request.
  await pickDay(page.getByLabel('Actividad del').first(), 15)
  await expect.poll(ofDay).toHaveLength(2)
  await page.getByRole('tab', { name: 'Resumen' }).click()
  await page.getByRole('button', { name: 'Otros días' }).click()
  const times = [15, 15].map(day => `${month}-${day}T09:30:00`)
  // The same day twice: the first pick changes it and the second does not, yet both have to ask.
  // The expected times end up as 09:30, 09:30, 12:00 and 12:00.
  for (const day of [14, 14]) {
    await pickDay(page.getByLabel('Fecha consulta').first(), day)
    times.push(`${month}-${day}T12:00:00`)
    await expect.poll(asked).toHaveLength(times.length)
  }
  await expect.poll(asked).toEqual(times.map(time => expect.stringContaining(time)))
})

test("a card whose number is part of others' chooses its own worker at once", async ({ page, app, erp }) => {
  const { trabajadores } = erp.datos
  const { Codigo, Sujeto } = trabajadores[0]!
  // Guards the premise. The worker's own number is counted too, so more than 1 means that some
  // other number contains it.
  expect(trabajadores.filter(other => other.Codigo.includes(Codigo)).length).toBeGreaterThan(1)
  const chosen = `${Codigo} ${Sujeto.NombreSujeto}`
  await app.open('/presence/workerRecords/workerRecords')
  await app.scan(Codigo)
  await expect(searchField(page, 'Trabajador').input).toHaveValue(chosen)

  await linePage({ page, app, erp }).open()
  await page.getByRole('button', { name: 'Nuevo marcaje manual' }).click()
  await app.scan(Codigo)
  await expect(searchField(page, 'Trabajador del nuevo marcaje').input).toHaveValue(chosen)
})

test('of a crew read without a connection, each missing card is told by its number', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.open()
  // One lost reply for each of the three cards. Every card needs a message of its own, as whoever
  // reads a stack of them cannot tell otherwise which to read again.
  erp.fail({ procedure: 'TrabajadorElementoProduccionAFecha', afterWork: true, times: 3 })
  const codes = ['54007', '54008', '54009']
  for (const code of codes) await app.scan(code)
  for (const code of codes) await expect(app.toasts).toContainText(`${code}: No hay respuesta`)
  for (const code of codes) await app.scan(code)
  await expect(app.toasts).toContainText('Trabajadores: 3 · Elena')
  await expect(mass.rows).toHaveCount(3)
  // Nobody can be clocked without an activity; the complaint shows that the list alone is not
  // enough.
  await mass.generate.click()
  await expect(app.toasts).toContainText('Debes seleccionar la actividad')
})

test('workers are gathered and clocked in bulk, and nobody twice', async ({ page, app, erp }) => {
  const mass = massPage({ page, app, erp })
  await page.clock.install()
  await mass.open()
  // The page ages by an hour, so that a clocking dated by its opening can be told from one dated
  // by the tap.
  await page.clock.fastForward('01:00:00')
  // Reading nothing opens the choice of workers instead of adding one.
  await mass.read('')
  await app.popup.getByRole('button', { name: 'Otros filtros' }).click()
  await searchField(page, 'Grupo de trabajadores').pick('Refuerzo')
  await app.popup.getByRole('checkbox', { name: 'Seleccionar todos' }).check()
  // Unticked after all were ticked, so Pau alone of the group must be absent below.
  await app.popup.getByRole('checkbox', { name: 'Pau' }).uncheck()
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  // The dashes stand where no clocking time is known for the worker.
  await expect(mass.rows).toHaveText([/Inés/, /54008 Karim Haddad \(Refuerzo\).*--:--/, /Elena/])

  await mass.read('54008')
  await expect(app.toasts).toContainText('Karim Haddad ya está en la lista')
  await mass.read('99999')
  await expect(app.toasts).toContainText('99999: No se han encontrado resultados.')
  await mass.rows.filter({ hasText: 'Inés' }).getByRole('button', { name: 'Eliminar' }).click()
  await mass.chooseActivity('MON')

  // Elena is on leave and is refused, while Karim is clocked and leaves the list.
  erp.datos.trabajadoresDeBaja = [54_009]
  await mass.generate.click()
  await expect(app.toasts).toContainText('Elena Bosch está de baja')
  await expect(mass.rows).toHaveText([/Elena/])

  // She is on it already, and one more clocking would end it.
  await mass.read('54007')
  await expect(mass.rows).toHaveCount(2)
  erp.datos.trabajadoresDeBaja = []
  // The recalculation follows the clockings and fails after half a second. What was recorded stays
  // valid and the list empties; the message just says that the recalculation is uncertain.
  erp.fail({ path: '/RecalcularProduccionTrabajadores', status: 500, delayMs: 500 })
  await mass.generate.click()
  // Teresa is on the activity and Elena is not. This answer clocks the one who is not and lets
  // Teresa carry on.
  await app.answer('Empezarla: 1')
  await expect(app.toasts).toContainText('realizados correctamente')
  await expect(app.toasts).toContainText('ya estaban en esa actividad: Teresa')
  await expect(app.toasts).toContainText('no se sabe si la producción se ha recalculado')
  await expect(app.screen).toContainText('Añade trabajadores a la lista')
  expect(placesOf(erp, 54_005, 54_007)).toEqual(['EMB 54', 'MON 154'])
  // The page was opened an hour before.
  const later = haceMinutos(-30)
  for (const id of [54_008, 54_009])
    expect(clockingsOf(erp, id).filter(({ FechaHora }) => FechaHora > later)).toMatchObject([
      { idActividad: 54_004, idLinea: 154 },
    ])
})

test('crew after crew is clocked while the working days are recalculated, once at a time', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  const recalculations = () => erp.sent('/RecalcularProduccionTrabajadores')
  // Keeps the first recalculation open while three crews are clocked. None of them may have to
  // wait for it.
  const release = erp.hold({ path: '/RecalcularProduccionTrabajadores', times: 1 })
  await mass.open()
  for (const codigo of ['54001', '54008', '54009']) {
    await mass.read(codigo)
    await expect(mass.rows).toHaveCount(1)
    await mass.chooseActivity('MON')
    await mass.generate.click()
    await expect(mass.rows).toHaveCount(0)
  }
  expect(placesOf(erp, 54_001, 54_008, 54_009)).toEqual(['MON 154', 'MON 154', 'MON 154'])
  // Still the single request of the first crew; the needs of the other two are gathered meanwhile.
  expect(recalculations()).toHaveLength(1)
  // Set before the release, so that the second recalculation is held as well. It is one for both
  // remaining crews, and the page is reloaded while it is open.
  erp.hold({ path: '/RecalcularProduccionTrabajadores' })
  release()
  await expect.poll(recalculations).toHaveLength(2)

  await page.reload()
  await mass.open()
  await mass.read('54001')
  await expect(mass.rows).toHaveCount(1)
  await expect(app.dialog).toHaveCount(0)
})

test('who is read while a crew is saved is not meant for its line', async ({ page, app, erp }) => {
  const mass = massPage({ page, app, erp })
  await mass.open()
  await mass.read('54008')
  await mass.chooseActivity('MON')
  const accept = erp.hold({ path: '/Marcajes', times: 1 })
  await mass.generate.click()
  await expect.poll(() => erp.sent('/Marcajes')).toHaveLength(1)
  // Read while Karim's clocking is on its way. Elena is listed, but the activity was chosen before
  // she came.
  await app.scan('54009')
  await expect(mass.rows).toHaveCount(2)
  accept()
  await expect(mass.rows).toHaveText([/Elena/])
  await mass.generate.click()
  await expect(app.toasts).toContainText('Debes seleccionar la actividad')
})

test('who is read while a question about a crew stands is not meant for its line', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.openWith(['54007', '54008'], 'MON')
  await mass.generate.click()
  await expect(app.dialog).toContainText('Ya están en esa actividad')
  // The card arrives while the dialog is open. The answer concerns Teresa and Karim, whom it
  // named, and has to leave Elena alone.
  await app.scan('54009')
  await expect(mass.rows).toHaveCount(3)
  await app.answer('Empezarla: 1')
  await expect(mass.rows).toHaveText([/Elena/])
  await mass.generate.click()
  await expect(app.toasts).toContainText('Debes seleccionar la actividad')
})

test('a crew that the ERP accepts late does not go to the line of the next one', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  const activity = searchField(page, 'Selecciona la actividad de producción')
  await page.clock.install()
  await mass.open()
  await mass.read('54008')
  await mass.chooseActivity('MON')
  // Taps with the reply kept back and returns the function that lets it through, so the page can
  // be used meanwhile.
  async function generateAndGoOn() {
    const accept = await leaveHanging({ page, app, erp }, { path: '/Marcajes', times: 1 }, () =>
      mass.generate.click(),
    )
    return accept
  }
  let accept = await generateAndGoOn()
  await mass.read('54009')
  await expect(mass.rows).toHaveCount(2)
  // Choosing another activity marks the list as the next crew's. The late reply then takes Karim
  // away but must leave PRE as it is.
  await activity.press('Quitar')
  await activity.search('PRE')
  await expect(activity.input).toHaveValue(/^PRE ./)
  accept()
  await expect(app.toasts).toContainText('Registrado: Karim Haddad')
  await expect(mass.rows).toHaveText([/Elena/])
  await mass.generate.click()
  await expect(mass.rows).toHaveCount(0)
  const activitiesOf = (id: number) => clockingsOf(erp, id).map(({ idActividad }) => idActividad)
  // Karim has boxes alone and Elena presence alone, so neither was sent with the other's activity.
  expect([54_008, 54_009].map(activitiesOf)).toEqual([[54_004], [54_005]])

  await mass.read('54009')
  await mass.chooseActivity('MON')
  // This time the activity is not touched while the reply is out. It still belongs to the first
  // crew and is cleared when that one is accepted.
  accept = await generateAndGoOn()
  await mass.read('54008')
  await expect(mass.rows).toHaveCount(2)
  accept()
  await expect(mass.rows).toHaveText([/Karim/])
  await expect(activity.input).toHaveValue('')
})

test('who has come in within this minute is not told to have clocked later', async ({ page, app, erp }) => {
  const mass = massPage({ page, app, erp })
  const minute = `${dayjs().add(1, 'month').format('YYYY-MM')}-15T06:00`
  // The arrival is at 06:00:30, after the opening at 06:00:05 but within the same minute. Compared
  // by seconds it would seem later than the chosen time.
  const arrival = { idTrabajador: 54_008, idActividad: 54_005, idLinea: 0, FechaHora: `${minute}:30` }
  await page.clock.setFixedTime(`${minute}:05`)
  await mass.open()
  erp.datos.marcajes.push({ Id: 1_000_000, ...arrival })
  await page.clock.setFixedTime(`${minute}:40`)
  await mass.read('54008')
  await expect(mass.rows).toContainText('Presencia')
  await expect(mass.rows).not.toContainText('más tarde')
})

test('who has come in after the chosen time is to get a later one, and holds up no other crew', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  const hour = `${dayjs().add(1, 'month').format('YYYY-MM')}-15T06`
  const arrival = { idTrabajador: 54_008, idActividad: 54_005, idLinea: 0, FechaHora: `${hour}:19:30` }
  erp.datos.marcajes.push({ Id: 1_000_000, ...arrival })
  await page.clock.setFixedTime(`${hour}:20:00`)
  await mass.open()
  await mass.read('54008')
  await expect(mass.rows).toContainText('Presencia')
  await page.getByLabel('Hora Marcaje').first().click()
  // Wheel 1 is the minutes: 06:20 less two gives 06:18, before the arrival at 06:19:30.
  await tapWheel(page, 1, -2)
  await expect(mass.rows).toContainText('Entró más tarde: elija otra hora')
  await page.locator('.popover-backdrop').click()

  await mass.read('54009')
  await mass.chooseActivity('MON')
  // Refused once, so that the chosen time has to survive a failed attempt and be used by the next.
  erp.fail({ path: '/Marcajes', refusal: 'Ahora no', times: 1 })
  await mass.generate.click()
  await expect(app.toasts).toContainText('Ahora no')
  await mass.generate.click()
  // Elena is recorded while Karim stays listed, as he had not come in yet at 06:18. One worker
  // with an unsuitable time does not block the others.
  await expect(app.toasts).toContainText('siguen en la lista: Karim Haddad')
  // A time picked from the wheels has whole minutes, hence the :00.
  expect(clockingsOf(erp, 54_009)).toMatchObject([{ FechaHora: `${hour}:18:00` }])
  await expect(mass.rows).toHaveText([/Karim/])
  await expect(mass.rows).not.toContainText('más tarde') // The time is the clock's again.
  await mass.generate.click()
  await expect(app.toasts).toContainText('Debes seleccionar la actividad')
})

test('for an earlier day chosen after the cards were read, these are read again', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  const month = dayjs().add(1, 'month').format('YYYY-MM')
  await page.clock.setFixedTime(`${month}-15T12:00:00`)
  // A clocking on the 14th, which is what the card shows when read on the 15th. For the 12th it
  // says nothing.
  const last = { idTrabajador: 54_001, idActividad: 54_003, idLinea: 54, FechaHora: `${month}-14T08:00:00` }
  erp.datos.marcajes.push({ Id: 1_000_000, ...last })
  await mass.open()
  await mass.read('54001')
  await mass.chooseActivity('MON')
  await pickDay(page.getByLabel('Fecha de marcaje').first(), 12)
  await expect(mass.rows).toContainText('búsquelo de nuevo')
  // The row still carries what was read for another day, so generating is refused until the card
  // is read again.
  await mass.generate.click()
  await expect(app.toasts).toContainText('fuera de rango')

  await mass.read('54001')
  await expect(mass.rows).not.toContainText('búsquelo de nuevo')
  await mass.generate.click()
  await expect(app.toasts).toContainText('Marcajes realizados')
  // The latest entry is the one just made, though dated before that of the 14th: clockingsOf does
  // not sort by time.
  expect(clockingsOf(erp, 54_001).at(-1)!.FechaHora).toMatch(/-12T/)
})

test('a double tap takes one worker off the list, and the next one is clocked', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.openWith(['54007', '54008', '54009'], 'MON')
  // After the first tap the next row moves up under the finger. The second tap must not remove
  // Karim with it.
  await tapTwice(mass.rows.first().getByRole('button', { name: 'Eliminar' }))
  await mass.generate.click()
  await expect(mass.rows).toHaveCount(0)
  // Both remaining workers were clocked. Had Teresa stayed instead, a question would have kept the
  // list from emptying.
  expect(placesOf(erp, 54_008, 54_009)).toEqual(['MON 154', 'MON 154'])
})

test('who is found by name joins those whose cards were read, also while a filter hides the tick', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.open()
  for (const codigo of ['54008', '54009']) await mass.read(codigo)
  // With the blank that a tablet's keyboard puts behind a word.
  await mass.read('an ')
  await app.popup.getByRole('checkbox', { name: 'Joan' }).check()
  // Hides Joan, who is ticked. The button must count him all the same, which gives 2 with Vicent.
  await app.popup.getByRole('textbox', { name: 'Filtro trabajador' }).fill('sanchis ')
  await app.popup.getByRole('checkbox', { name: 'Vicent' }).check()
  await expect(app.popup.getByRole('listitem')).toHaveCount(1)
  await app.popup.getByRole('button', { name: 'Confirmar (2)' }).click()
  // The array fixes number and order: the two read by card keep their places and the chosen ones
  // follow.
  await expect(mass.rows).toHaveText([/Karim/, /Elena/, /Vicent/, /Joan/])
})

test('of a crew that is partly on the activity, the asked part begins or ends it, and nobody else', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.openWith(['54007', '54008', '54009'], 'MON')
  await mass.generate.click()
  await expect(app.dialog).toContainText('Montaje de cajas · Montadora de cajas')
  // Those on the activity are named with the time of their beginning, the others without one,
  // since the two answers concern different people.
  await expect(app.dialog).toHaveText(
    /Ya están en esa actividad: Teresa Mompó \(\d\d:\d\d\)\..+Los demás no: Karim.+, Elena/s,
  )
  // Ends Teresa's activity alone. Karim and Elena are not on it, and a clocking for them would
  // begin it.
  await app.answer('Terminarla: 1')
  await expect(app.toasts).toContainText('realizados correctamente')
  await expect(app.toasts).toContainText('siguen en la lista: Karim Haddad, Elena Bosch')
  await expect(mass.rows).toHaveText([/Karim/, /Elena/])
  expect(placesOf(erp, 54_007, 54_008, 54_009)).toEqual(['', '', ''])

  // Whoever taps once more to send them home too does not clock them in.
  await mass.generate.click()
  await expect(app.toasts).toContainText('Debes seleccionar la actividad')
  await mass.chooseActivity('MON')

  // Karim begins it at a terminal, and a clocking would end it.
  const clocking = { ...clockingsOf(erp, 54_007)[0]!, idTrabajador: 54_008 }
  // Teresa's last clocking is now her end on boxes, so activity and line come from there; the copy
  // becomes a beginning for Karim, who was on nothing.
  const { idActividad, idLinea } = clockingsOf(erp, 54_007).at(-1)!
  erp.datos.marcajes.push({ ...clocking, idActividad, idLinea, Id: 1, FechaHora: haceMinutos(1) })
  // Karim's row is older than his clocking at the terminal. The state has to be read again before
  // sending, and he is left on the activity instead of being clocked off it.
  await mass.generate.click()
  await expect(mass.rows).toHaveCount(0)
  expect(placesOf(erp, 54_007, 54_008, 54_009)).toEqual(['', 'MON 154', 'MON 154'])
})

test('of a crew that is partly on the activity, nobody stays listed when the reply to its beginning is lost', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.openWith(['54007', '54008'], 'MON')
  // The clocking is made and its reply lost. The list may empty only because the page reads the
  // workers' state afterwards.
  erp.fail({ path: '/Marcajes', afterWork: true, times: 1 })
  await mass.generate.click()
  await app.answer('Empezarla: 1')
  await expect(app.toasts).toContainText('realizados correctamente')
  await expect(mass.rows).toHaveCount(0)
  expect(placesOf(erp, 54_007, 54_008)).toEqual(['MON 154', 'MON 154'])
})

test('of a crew whose part went home without a reply, the others are not clocked in by one more tap', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.openWith(['54007', '54008'], 'MON')
  // Neither the reply nor what the screen reads after it arrives.
  const release = erp.hold({ path: '/Marcajes', afterWork: true, status: 500, times: 1 })
  await mass.generate.click()
  await app.answer('Terminarla: 1')
  await expect.poll(() => erp.sent('/Marcajes')).toHaveLength(1)
  // Remembers how many readings there have been, so that those after the lost reply can be
  // counted.
  const read = erp.sent('TrabajadorElementoProduccionAFecha').length
  erp.fail({ path: '', status: 500 })
  release()
  // Four more readings have to be over before the ERP recovers. Mended sooner, one of them could
  // succeed and the uncertain state would never arise.
  await expect.poll(() => erp.sent('TrabajadorElementoProduccionAFecha')).toHaveLength(read + 4)
  erp.mend()

  await mass.generate.click()
  // The page still believes that Teresa is on the activity and asks again. Sending this would
  // begin it anew, so it is recognised as recorded already.
  await app.answer('Terminarla: 1')
  await expect(app.toasts).toContainText('Ya está marcado: Teresa Mompó')
  await expect(mass.rows).toHaveText([/Karim/])
  // Karim is left, and the activity is cleared. One more tap must not clock in somebody who was
  // about to go home.
  await mass.generate.click()
  await expect(app.toasts).toContainText('Debes seleccionar la actividad')
  expect(placesOf(erp, 54_007, 54_008)).toEqual(['', ''])
})

test('a crew is sent to its line while some of them come in, or begin something else', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.openWith(['54008', '54009'], 'MON')
  const [atGate] = clockingsOf(erp, 54_007).filter(({ idActividad }) => idActividad === 54_005)
  const [packing] = clockingsOf(erp, 54_001).slice(-1)
  // Karim arrives and Elena starts packing, both a minute ago and after their cards were read.
  // Neither is on boxes, so a clocking still begins it for both.
  for (const [clocking, idTrabajador] of [
    [atGate!, 54_008],
    [packing!, 54_009],
  ] as const)
    erp.datos.marcajes.push({ ...clocking, Id: idTrabajador, idTrabajador, FechaHora: haceMinutos(1) })
  await mass.generate.click()
  await expect(app.toasts).toContainText('realizados correctamente')
  expect(placesOf(erp, 54_008, 54_009)).toEqual(['MON 154', 'MON 154'])
})

test('a crew that is to be clocked out is not clocked in where one of them has begun something else', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  const [boxes, packing] = [54_007, 54_001].map(id => clockingsOf(erp, id).at(-1)!)
  // Copies a clocking to Karim, dated back by some minutes. The minutes serve as Id as well, so
  // they have to differ between calls.
  const clock = (clocking: typeof boxes, minutes: number) =>
    erp.datos.marcajes.push({
      ...clocking!,
      Id: minutes,
      idTrabajador: 54_008,
      FechaHora: haceMinutos(minutes),
    })
  clock(boxes, 2)
  await mass.openWith(['54007', '54008'], 'MON')
  // When the cards were read, both were on boxes and a clocking would end it for both. Now Karim
  // is packing, and the same clocking would begin boxes for him.
  clock(packing, 1)
  await mass.generate.click()
  await expectAlert(app, 'Karim Haddad: Montaje de cajas')
  // Nothing was sent, not even for Teresa: she is still on boxes and Karim on packing.
  expect(placesOf(erp, 54_007, 54_008)).toEqual(['MON 154', 'EMB 54'])
})

test('a crew is clocked out together while some of them do so at a terminal', async ({ page, app, erp }) => {
  const mass = massPage({ page, app, erp })
  const clocking = clockingsOf(erp, 54_007).at(-1)!
  const clock = (idTrabajador: number, minutes: number) =>
    erp.datos.marcajes.push({
      ...clocking,
      Id: idTrabajador * 10 + minutes,
      idTrabajador,
      FechaHora: haceMinutos(minutes),
    })
  clock(54_008, 2)
  clock(54_009, 24 * 60) // Yesterday she forgot to clock out.
  await mass.openWith(['54007', '54008', '54009'], 'MON')
  // Karim ends his activity after his card was read, so the question below must leave him out.
  clock(54_008, 1)
  await mass.generate.click()
  // Elena's beginning lies a day back and is shown with its date. No comma may follow Teresa, so
  // she is the last one named.
  await expect(app.dialog).toContainText(
    /^¿Terminar la actividad de Elena Bosch \(\d\d\/\d\d \d\d:\d\d\), Teresa[^,]+\?/,
  )
  // Elena goes while the question stands. The state therefore has to be read once more after the
  // answer, or she would be clocked in again.
  clock(54_009, 1)
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('ya no están en la línea: Karim Haddad, Elena Bosch.')
  await expect(mass.rows).toHaveCount(0)
  expect(placesOf(erp, 54_007, 54_008, 54_009)).toEqual(['', '', ''])
})

test('a crew’s presence ends, also for who has ended their activity meanwhile', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  const clock = (idTrabajador: number, idActividad: number, idLinea: number, minutes: number) =>
    erp.datos.marcajes.push({
      Id: idTrabajador * 100 + minutes,
      idTrabajador,
      idActividad,
      idLinea,
      FechaHora: haceMinutos(minutes),
    })
  for (const id of [54_008, 54_009]) {
    clock(id, 54_005, 0, 3)
    clock(id, 54_001, 54, 2)
  }
  await mass.open()
  for (const codigo of ['54008', '54009']) await mass.read(codigo)
  await expect(mass.rows).toHaveCount(2)
  await searchField(page, 'Selecciona la actividad de producción').search('PRE')
  await expect(searchField(page, 'Selecciona la línea de producción').input).toBeDisabled()
  // Karim's packing ends, which leaves his presence running. He must still be named among those
  // whose presence will end.
  clock(54_008, 54_001, 54, 1)
  await mass.generate.click()
  await expect(app.dialog).toContainText(/^¿Terminar la actividad de Karim Haddad .*, Elena Bosch/)
  clock(54_009, 54_005, 0, 1) // Elena goes home by the terminal.
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('ya no están en la línea: Elena Bosch.')
  // Two presence clockings each, a beginning and an end. A third for Elena, who left by the
  // terminal, would have begun it again.
  for (const id of [54_008, 54_009])
    expect(clockingsOf(erp, id).filter(({ idActividad }) => idActividad === 54_005)).toHaveLength(2)
})

test('what is entered after a lost reply is recorded, and what the ERP has is not sent again', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  // Unlike chooseActivity of the page object, this takes any activity and waits until the field
  // shows its code followed by a name.
  async function clock(codigo: string, actividad: string) {
    await mass.read(codigo)
    await expect(mass.rows).toHaveCount(1)
    const activity = searchField(page, 'Selecciona la actividad de producción')
    await activity.search(actividad)
    await expect(activity.input).toHaveValue(new RegExp(`^${actividad} .`))
    await mass.generate.click()
  }
  await mass.open()
  await mass.read('54008')
  await mass.chooseActivity('MON')
  // Neither the reply nor what the screen reads after it arrives.
  const release = erp.hold({ path: '/Marcajes', afterWork: true, status: 500, times: 1 })
  await mass.generate.click()
  await expect.poll(() => erp.sent('/Marcajes')).toHaveLength(1)
  erp.fail({ path: '', status: 500 })
  release()
  // The page has to finish its vain readings before the ERP is mended, so that the outcome stays
  // unknown to it.
  await expect.poll(() => erp.sent('TrabajadorElementoProduccionAFecha')).toHaveLength(4)
  erp.mend()
  // The same worker and activity once more, which has to be recognised as made already and not
  // sent.
  await mass.generate.click()
  await expect(app.toasts).toContainText('Ya está marcado: Karim')
  await expect(mass.rows).toHaveCount(0)

  erp.fail({ path: '/Marcajes', afterWork: true, times: 1 })
  await clock('54009', 'PRE')
  await expect(mass.rows).toHaveCount(0)
  // The same worker but another activity. This is a new wish, and the memory of the lost reply
  // must not swallow it.
  await clock('54009', 'ASE')
  await expect.poll(() => placesOf(erp, 54_008, 54_009)).toEqual(['MON 154', 'ASE 0'])
})

test('where no button ends an activity, a clocking on it asks', async ({ page, app, erp }) => {
  const mass = massPage({ page, app, erp })
  const question = /¿Terminar la actividad de Teresa Mompó \(\d\d:\d\d\)\?/
  await mass.open()
  await mass.read('54007')
  await mass.chooseActivity('MON')
  await mass.generate.click()
  await expect(app.dialog).toContainText(question)
  await app.answer('Cancelar')
  // Cancelling sends nothing, and the same tap asks again afterwards.
  expect(erp.sent('/Marcajes')).toEqual([])
  await mass.generate.click()
  await app.answer('Continuar')
  await expect(mass.rows).toHaveCount(0)
  expect(placesOf(erp, 54_007)).toEqual([''])

  // Teresa is off the activity now. The first round on the single record page begins it without a
  // question; the second would end it and has to ask.
  for (const isOn of [true, false]) {
    await (await fillRecord({ page, app, erp }, '54007')).click()
    if (!isOn) await expect(app.dialog).toContainText(question)
    if (!isOn) await app.answer('Continuar')
    await expect.poll(() => placesOf(erp, 54_007)).toEqual([isOn ? 'MON 154' : ''])
  }
})

test('after a lost reply, whoever was clocked out or in leaves the list, and is not clocked again', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.open()
  erp.fail({ path: '/Marcajes', afterWork: true })
  // Teresa is on the activity at first, so the rounds end it, begin it and end it. One request
  // more per round shows that a lost reply is not followed by a repetition. Afterwards the
  // clocking is dated back 9, 8 and 7 seconds in turn, which keeps them in order and apart.
  for (const [round, isOn] of [false, true, false].entries()) {
    await mass.read('54007')
    await mass.chooseActivity('MON')
    await mass.generate.click()
    if (!isOn) await app.answer('Continuar')
    await expect(mass.rows).toHaveCount(0)
    expect(placesOf(erp, 54_007)).toEqual([isOn ? 'MON 154' : ''])
    expect(erp.sent('/Marcajes')).toHaveLength(round + 1)
    // The ERP takes a second one of the same second for the same. Some seconds only: the shift may be as young.
    clockingsOf(erp, 54_007).at(-1)!.FechaHora = haceMinutos((9 - round) / 60)
  }
})

test('after a lost reply, a restart and a new sign-in, the same clocking does not end the activity', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  // The same steps before and after the restart, so that the second run repeats the clocking
  // exactly.
  async function clockKarim() {
    await mass.open()
    await mass.read('54008')
    await mass.chooseActivity('MON')
    await mass.generate.click()
  }
  const release = erp.hold({ path: '/Marcajes', afterWork: true, status: 500, times: 1 })
  await clockKarim()
  await expect.poll(() => erp.sent('/Marcajes')).toHaveLength(1)
  // Nor does the screen find out what came of it.
  erp.fail({ path: '', status: 500 })
  release()
  await expect(app.toasts).toContainText('ha respondido con un error')
  // The reload discards what the page holds in memory, and signing out ends the session. What was
  // sent without an answer has to outlast both, or the second tap would end Karim's activity.
  await page.reload()
  erp.mend()
  await app.open('/')
  await page.evaluate(() => window.testHooks.signOut())
  await clockKarim()
  await expect(app.toasts).toContainText('Ya está marcado: Karim Haddad')
  await expect(mass.rows).toHaveCount(0)
  expect(placesOf(erp, 54_008)).toEqual(['MON 154'])
})

test('after a lost reply, who has clocked out at a terminal begins the same anew the next morning', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  // Starts fifteen hours back, so that a whole night fits between the two shifts while the ERP's
  // data stays in the past.
  await page.clock.install({ time: haceMinutos(15 * 60) })
  await mass.openWith(['54008'], 'MON')
  const release = erp.hold({ path: '/Marcajes', afterWork: true, status: 500, times: 1 })
  await mass.generate.click()
  await expect.poll(() => clockingsOf(erp, 54_008)).toHaveLength(1)
  // Nor does the screen find out what came of it.
  erp.fail({ path: '', status: 500 })
  release()
  await expect(app.toasts).toContainText('ha respondido con un error')
  await expect(app.preloader).toBeHidden()
  erp.mend()
  // An end at a terminal seven hours ago, thus eight hours after the clocking whose reply was
  // lost.
  erp.datos.marcajes.push({ ...clockingsOf(erp, 54_008)[0]!, Id: 1, FechaHora: haceMinutos(7 * 60) })

  // 14 hours 58 minutes on, two minutes before the real present. The remembered clocking is the
  // same in worker, activity and line, yet it must not pass for this morning's.
  await page.clock.fastForward('14:58:00')
  await mass.openWith(['54008'], 'MON')
  await mass.generate.click()
  await expect(app.toasts).toContainText('realizados correctamente')
  expect(placesOf(erp, 54_008)).toEqual(['MON 154'])
})

test('of clockings that are refused in part, those that were made leave the list', async ({
  page,
  app,
  erp,
}) => {
  const mass = massPage({ page, app, erp })
  await mass.openWith(['54008', '54009'], 'MON')
  // The reply says that it failed, but its tag lists Karim, whose clocking was made. He has to
  // leave the list, or another tap would end his activity.
  const body = { valor: false, mensaje: 'Elena no puede', tag: [{ Trabajador: { Id: 54_008 } }] }
  erp.fail({ path: '/Marcajes', body, times: 1 })
  await mass.generate.click()
  await expect(app.toasts).toContainText('Elena no puede')
  await expect(mass.rows).toHaveText([/Elena/])
})

test('a card is read for its worker wherever the focus is', async ({ page, app, erp }) => {
  const mass = massPage({ page, app, erp })
  await mass.open()
  // The first card's lookup is held. The second card overtakes it, and rows are added in the order
  // in which the replies come.
  const release = erp.hold({ path: '/EjecutarSPERP', times: 1 })
  await app.scan('54005')
  await app.scan('54008')
  await expect(mass.rows).toHaveText([/54008/]) // A slow reply holds up no other card.
  release()
  await expect(mass.rows).toHaveText([/54008/, /54005/])
  // A reader types like a keyboard, into whichever field has the focus. The digits must add the
  // worker and leave the field empty.
  for (const [name, card] of [
    ['Buscar trabajador', '54009'],
    ['Selecciona la línea de producción', '54007'],
  ] as const) {
    await mass.rows.first().getByRole('button', { name: 'Eliminar' }).click()
    await page.getByRole('textbox', { name }).click()
    await app.scan(card)
    await expect(mass.rows.last()).toContainText(card)
    await expect(page.getByRole('textbox', { name })).toHaveValue('')
  }

  await app.open('/presence/workerRecords/workerRecords')
  await app.scan('54008')
  await expect(app.screen.locator('.worker-card')).toContainText('Karim')
  await app.scan('54009')
  await expect(app.screen.locator('.worker-card')).toContainText('Elena')
  // An unknown card is reported and leaves the worker shown before in place.
  await app.scan('99999')
  await expect(app.toasts).toContainText('No se han encontrado resultados')
  await expect(app.screen.locator('.worker-card')).toContainText('Elena')
})

test("the times in an activity lead to a worker's clockings", async ({ page, app, erp }) => {
  const path = '/ObtenerTrabajadoresTiemposActividad'
  // Against an allowance of 60, 90 minutes are 50 % over and 50 minutes 16.7 % under. The third
  // worker has no time and is not listed.
  const body = [90, 50, 0].map((TotalTiempo, Id) => ({
    Id,
    Trabajador: erp.datos.trabajadores[Id],
    TotalTiempo,
    TotalTiempoMaximoPermitido: 60,
  }))
  // Given once, so that the requests made after the filter is ticked get the ERP's own answer,
  // which has nobody in it.
  erp.fail({ path, body, times: 1 })
  erp.datos.marcajes = []
  await app.open('/production/workerRecords/workersActivity')
  await searchField(page, 'Buscar actividad').search('DES')
  await expect(app.screen.getByRole('listitem')).toHaveText([/1h 30m.*50 %/, /50m.*-16,7 %/])
  await app.screen.getByText('Amparo Ferrer').click()
  await expect(searchField(page, 'Trabajador').input).toHaveValue('101 Amparo Ferrer')
  await app.screen.getByRole('button', { name: 'Volver' }).click()

  await page.getByRole('checkbox', { name: 'sólo excedidos' }).check()
  await expect(app.screen).toContainText('Nadie ha superado')
  await page.getByRole('checkbox', { name: 'sólo excedidos' }).click()
  // Each change of the box asks the ERP again instead of filtering what was loaded.
  await expect
    .poll(() => erp.sent(path).map(({ query }) => query.obtenerSoloExedidos))
    .toEqual(['false', 'true', 'false'])
})

test('devices take an activity together or alone, and a failed change shows as none', async ({
  page,
  app,
  erp,
}) => {
  const activities = () => erp.datos.dispositivosAcceso.map(device => device.ActividadProduccion?.Codigo)
  const change = { path: '/DispositivosAcceso', method: 'POST' }
  await page.clock.install()
  await app.open('/production/accessDevice/accessDeviceActivity')
  await page.getByRole('checkbox', { name: 'comedor' }).uncheck()
  await searchField(page, 'Buscar actividad').search('MON')
  erp.fail({ ...change, refusal: 'Terminal ocupado', times: 1 })
  // Refused, so the ticks have to stay: the same button, still with two devices, is pressed again.
  await page.getByRole('button', { name: 'Cambiar actividad (2)' }).click()
  await expect(app.toasts).toContainText('Terminal ocupado')
  await page.getByRole('button', { name: 'Cambiar actividad (2)' }).click()
  await expect(app.screen).toContainText(/etiquetadora\s*Montaje/)
  await page.getByRole('checkbox', { name: 'comedor' }).check()
  // The devices chosen have changed together, and the one that was unticked keeps its activity.
  expect(activities()).toEqual(['MON', 'MON', 'DES', 'PRE'])
  // What the ERP refuses as a code is looked for as a name.
  erp.fail({ path: '/ObtenerActividadesProduccionPorCodigo', refusal: 'No existe', times: 1 })
  await searchField(page, 'Buscar actividad').press('Quitar')
  await searchField(page, 'Buscar actividad').search('embols')
  await page.getByRole('button', { name: 'Cambiar actividad (1)' }).click()
  await expect.poll(activities).toEqual(['MON', 'MON', 'EMB', 'PRE'])

  // The details are opened while a change hangs, so the list is read again behind them.
  erp.datos.dispositivosAcceso[0]!.DispositivoEnIncidencia = true
  const answer = erp.hold({ ...change, times: 1 })
  for (const name of ['mesas', 'etiquetadora']) await page.getByRole('checkbox', { name }).check()
  await page.getByRole('button', { name: 'Cambiar actividad (2)' }).click()
  // The devices are sent as whole records, so a fault flag that was set in the meantime must be
  // part of the request and not be overwritten.
  await expect.poll(() => erp.requests.at(-1)?.body).toMatchObject([{ DispositivoEnIncidencia: true }, {}])
  await app.pressBack()
  // Ten seconds pass without a reply. The page names the devices in question and can be used
  // again.
  await page.clock.fastForward(10_000)
  await expect(app.toasts).toContainText('Sigue en curso: Terminal de las mesas, Terminal de la etiquetadora')
  await page.getByText('Terminal del comedor').click()
  await expect(app.screen).toContainText('Detalle dispositivo')
  // The reply comes while the details of another device are open. It is reported there and must
  // not close them.
  answer()
  await expect(app.toasts).toContainText('Registrado: Terminal de las mesas')
  const field = searchField(page, 'Actividad configurada')
  await expect(app.screen).toContainText('Incidencia')
  // The change fails, so the field has to return to the activity that the device really has before
  // it is tried again.
  erp.fail({ ...change, status: 500, times: 1 })
  await field.replace('Etiquetado')
  await expect(app.toasts).toContainText('ha respondido con un error')
  await expect(field.input).toHaveValue(/^EMB/)
  await field.replace('Etiquetado')
  await expect.poll(activities).toEqual(['EMB', 'EMB', 'ETI', 'PRE'])
  await app.screen.getByRole('button', { name: 'Volver' }).click()
  await expect(app.screen).toContainText(/comedor\s*Etiquetado/)
})

/**
 * Brings the crew page to the point just before the clocking and returns the button, which the
 * fault checks press themselves.
 */
async function gatherKarim(scene: Scene) {
  const mass = massPage(scene)
  // A card that nobody has opens an empty choice, maybe below a preloader.
  const choice = scene.app.popup.filter({ hasText: 'Crear marcajes masivos' })
  // Playwright runs this handler whenever the choice is in the way of an action, at any later
  // moment of the test. A dispatched click closes it even beneath an overlay.
  await scene.page.addLocatorHandler(choice, () =>
    choice.getByRole('button', { name: 'Cerrar' }).dispatchEvent('click'),
  )
  await mass.open()
  await mass.read('54008')
  await expect(mass.rows).toHaveCount(1)
  await mass.chooseActivity('MON')
  return mass.generate
}

testFaults('one clocking', {
  path: '/Marcajes',
  findsItself: true,
  prepare: scene => fillRecord(scene, '54008'),
  refusalText: 'El marcaje no se pudo realizar',
  // Exactly one clocking: none would be a loss, and a second one would end the activity.
  expectRecorded: ({ erp }) => expect(clockingsOf(erp, 54_008)).toHaveLength(1),
  expectShown: ({ page }) =>
    expect(page.locator('[aria-label="Marcajes"]')).toContainText('Montaje de cajas'),
})

testFaults('mass clockings', {
  path: '/Marcajes',
  findsItself: true,
  prepare: gatherKarim,
  expectRecorded: ({ erp }) => expect(clockingsOf(erp, 54_008)).toHaveLength(1),
  // Which of the three messages appears depends on how the reply went astray; each tells that
  // Karim is recorded.
  expectShown: ({ app }) =>
    expect(app.toasts).toContainText(/realizados correctamente|Registrado|Ya está marcado/),
})

const dayRecords = ({ page }: Scene) => page.getByRole('list', { name: 'Marcajes' }).getByRole('listitem')

/**
 * Opens the confirmation and returns its button unpressed. It serves for retrying as well, since a
 * removal that failed has to be asked for anew.
 */
async function askToRemove(scene: Scene) {
  await dayRecords(scene).filter({ hasText: 'Montaje' }).getByRole('button', { name: 'Eliminar' }).click()
  return scene.app.dialog.getByRole('button', { name: 'Confirmar' })
}

testFaults('removing a clocking', {
  path: '/EliminarMarcajeTrabajador',
  findsItself: true,
  async prepare(scene) {
    await scene.app.open('/presence/workerRecords/workerRecords')
    await searchField(scene.page, 'Trabajador').search('54007')
    return askToRemove(scene)
  },
  retry: askToRemove,
  noReplyText: 'Ocurrió un error al eliminar',
  // Three of Teresa's clockings remain in the ERP, one of them on the day shown. Fewer would mean
  // that a repeated attempt had removed another.
  expectRecorded: ({ erp }) => expect(clockingsOf(erp, 54_007)).toHaveLength(3),
  expectShown: scene => expect(dayRecords(scene)).toHaveText([/Presencia/]),
})
