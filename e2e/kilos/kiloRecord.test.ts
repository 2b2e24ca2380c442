/*
 * Checks the kilo record screen of a production line against the demo ERP, by what the screen
 * shows and by the records that the ERP then holds. An open record is stopped in two requests to
 * the same path: a DELETE of it, then a POST of a closed one with the weighed kilos. Between the
 * two the ERP holds neither, so many tests break the sequence at one point with erp.fail or
 * erp.hold and then expect a single record with the right kilos. openLinea loads the list that
 * enterRecord and stopWith build on.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import { enDias } from '@tillora/demo-erp/packing/fechas'
import { expect, test, type Erp, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { leaveHanging } from '../support/leaveHanging'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { tapWheel } from '../support/tapWheel'

const path = '/LineaProduccionArticuloUtilizado'
/**
 * The last minute of today, so an end at this time falls on the current day at whatever hour the
 * tests run.
 */
const TONIGHT = enDias(0, '23:59')

/** The records of a batch: "468 open". */
const kilosOf = ({ datos }: Erp, numero: number) =>
  datos.registrosKilos
    .filter(({ Partida }) => Partida?.Numero === numero)
    .map(
      ({ Cantidad, FechaFinProduccion }) =>
        `${Cantidad} ${FechaFinProduccion === FECHA_VACIA ? 'open' : 'closed'}`,
    )

async function openLinea({ app }: Scene) {
  await app.open('/production/traceability/frmKiloRecord')
  await searchField(app.screen, 'Línea de producción').search('Exprimidora')
  // Waits until the list is there, because some tests change the ERP's data right afterwards and
  // need the old rows on the screen.
  await expect(app.screen).toContainText('P/4512')
}

/**
 * Returns the last button untapped, so the caller decides when the record is sent. The 702 is
 * filled in from the batch, not typed; waiting for it makes sure that 1196 has been found.
 */
async function enterRecord(scene: Scene) {
  const { screen } = scene.app
  await openLinea(scene)
  await searchField(screen, 'Partida').search('1196')
  await expect(screen.getByRole('textbox', { name: 'Cantidad (Kg)' })).toHaveValue('702')
  return screen.getByRole('button', { name: 'Crear orden' })
}

/**
 * Needs a single STOP on the screen, since a Playwright click fails when its locator matches
 * several buttons. It returns after the tap on Confirmar and does not wait for the outcome, which
 * is left to the caller.
 */
async function stopWith({ app }: Scene, kilos: string) {
  await app.screen.getByRole('button', { name: 'STOP' }).click()
  await app.popup.getByRole('textbox', { name: 'Cantidad (Kg)' }).fill(kilos)
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
}

test('records are listed, narrowed, created, stopped and removed', async ({ page, app, erp }) => {
  const scene = { page, app, erp }
  const rows = app.screen.locator('.card strong')
  for (const record of erp.datos.registrosKilos.slice(0, 2)) record.FechaFinProduccion = TONIGHT
  const naranja = erp.datos.partidas.find(({ Numero }) => Numero === 4511)!
  // 14511 contains 4511 and now stands before it, so a search that took the first partial match
  // would choose the wrong batch. The copy is made before Serie is set to null below, and so keeps
  // its own.
  erp.datos.partidas.unshift({ ...naranja, Id: 9001, Numero: 14511 })
  for (const { Partida } of erp.datos.registrosKilos)
    if (Partida?.Numero === 4511) Partida.Serie = null as never
  await openLinea(scene)
  await expect(rows).toHaveText(['P/4512', 'Sin Partida', '/4511'])
  await app.screen.getByRole('button', { name: 'Fecha Inicio', exact: true }).click()
  // The event goes straight to the element, without Playwright's usual wait for it to be visible,
  // still and uncovered.
  await page.locator('.popover.modal-in').getByText('Partidas').dispatchEvent('click')
  await expect(rows).toHaveText(['/4511', 'P/4512', 'Sin Partida'])
  await app.screen.getByLabel('Buscar por partida').fill('12')
  await expect(rows).toHaveText(['P/4512'])
  // The '12' is not cleared first, yet the row without a batch comes up: the article filter takes
  // the place of the batch filter and is not added to it.
  await app.screen.getByLabel('Buscar por articulo').fill('POMELO')
  await expect(rows).toHaveText(['Sin Partida'])
  await app.screen.getByLabel('Buscar por articulo').fill('limon')
  await expect(rows).toHaveText(['P/4512'])
  await app.screen.getByRole('button', { name: 'Actualizar' }).click()

  await searchField(app.screen, 'Artículo').search('POMG')
  await stopWith(scene, 'mucho')
  await expect(app.toasts).toContainText('Indique los kilos')
  // Text that is no number is turned down before the DELETE. The popup stays open, so the kilos
  // are corrected without another tap on STOP.
  expect(erp.sent(path)).toEqual([])
  // Typed with a decimal comma; the ERP has to end up with the number 512.5.
  await app.popup.getByRole('textbox', { name: 'Cantidad (Kg)' }).fill('512,5')
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  await expect(app.screen).toContainText('512,5 Kg')
  expect(kilosOf(erp, 4512)).toEqual(['512.5 closed'])
  // Request 0 was the removal, request 1 is the closed record that takes its place. It goes out as
  // a new one, with Id 0.
  expect(erp.sent(path)[1]?.body).toMatchObject([
    { Id: 0, FechaInicioProduccion: expect.stringMatching(/ \d\d:\d\d$/) },
  ])

  await expect(searchField(app.screen, 'Artículo').input).toHaveValue(/Pomelo/) // The stop has left it alone.
  await app.scan('1196')
  await expect(searchField(app.screen, 'Artículo').input).toHaveValue(/Navelina/)
  await app.screen.getByRole('button', { name: 'Crear orden' }).click()
  await expect(app.toasts).toContainText('guardado')
  await expect(rows.first()).toHaveText('P/1196')
  // Only the batch was scanned, yet its article and its 702 kilos go along. The end is null, and
  // kilosOf counts such a record as open once it is stored.
  expect(erp.sent(path)[2]?.body).toMatchObject([
    { Articulo: { Codigo: 'NAVC' }, Cantidad: 702, FechaFinProduccion: null },
  ])

  const partida = searchField(app.screen, 'Partida').input
  const kilos = app.screen.getByRole('textbox', { name: 'Cantidad (Kg)' })
  await app.scan('99999')
  await expect(app.toasts).toContainText('99999')
  await expect(partida).toHaveValue('') // Or the next kilos would go to the last batch.
  await expect(kilos).toHaveValue('0')
  await app.scan('4511')
  await expect(partida).toHaveValue('/4511')
  // 4511 is still chosen, and a second scan does not replace it: the user has to take the first
  // batch off.
  await app.scan('4512')
  await expect(app.toasts).toContainText('Quite antes lo elegido')

  await rows.first().click()
  await expect(app.dialog).toContainText('P/1196')
  await app.answer('Confirmar')
  await expect(rows).toHaveCount(3)
  expect(kilosOf(erp, 1196)).toEqual([])

  // When the list itself is refused, the rows of the earlier load have to go, or they would pass
  // for the answer.
  erp.fail({ path: `${path}XFechaXLinea`, refusal: 'Nada ese día.' })
  await app.screen.getByRole('button', { name: 'Actualizar' }).click()
  await expect(app.toasts).toContainText('Nada ese día.')
  await expect(app.screen).toContainText('No hay registros')
})

test('a batch is found by its label, and no other one in its place', async ({ page, app, erp }) => {
  const { partidas, pales } = erp.datos
  const naranja = partidas.find(({ Numero }) => Numero === 4511)!
  // 11960 begins with 1196 and has an empty barcode, while 1196 itself loses its article on the
  // next line. That leaves a near match which a loose search would take.
  partidas.push({ ...naranja, Id: 9001, Numero: 11960, IdentificadorUnicoCodigoDeBarras: '' })
  partidas.find(({ Numero }) => Numero === 1196)!.Articulo = undefined
  const partida = searchField(app.screen, 'Partida')
  await openLinea({ page, app, erp })
  const Mensaje = 'No hay ninguna partida.'
  // The lookup by series and number fails once, and the label 2000004511 must lead to P/4511 all
  // the same.
  erp.fail({ path: '/ObtenerPartidaEntradaPorSerieNumero', status: 400, body: { Mensaje }, times: 1 })
  await app.scan('2000004511')
  await expect(partida.input).toHaveValue('P/4511')
  await partida.press('Quitar')
  // The first code is the label of 1196, which has no article now; the second belongs to a pallet.
  // Both have to be named in a toast and leave the field empty.
  for (const codigo of ['2000001196', pales[0]!.CodigoBarrasPale!]) {
    await app.scan(codigo)
    await expect(app.toasts).toContainText(codigo)
    await expect(partida.input).toHaveValue('')
  }
  await app.scan('P/1196')
  await expect(app.popup).toContainText('P/11960') // To be chosen, not taken.
  await expect(app.screen.getByRole('textbox', { name: 'Cantidad (Kg)' })).toHaveValue('0')
})

test('on a tablet held upright, a long day leaves the new record within reach', async ({
  page,
  app,
  erp,
}) => {
  await page.setViewportSize({ width: 800, height: 1280 })
  const [first] = erp.datos.registrosKilos
  // Nineteen copies, Id 9001 to 9019, of a record that is closed, so the long list still has one
  // STOP, that of P/4512.
  for (let Id = 9001; Id < 9020; Id++) erp.datos.registrosKilos.push({ ...first!, Id })
  await openLinea({ page, app, erp })
  await expect(app.screen.getByRole('button', { name: 'Crear orden' })).toBeInViewport()
  await expect(app.screen.getByRole('button', { name: 'STOP' })).toBeInViewport()
})

test('what was typed or chosen stays when the label is read, and midnight begins a new day', async ({
  page,
  app,
  erp,
}) => {
  // Installed before the screen opens, so that the start it proposes is taken from this time and
  // not from the real one.
  await page.clock.install({ time: new Date('2026-05-12T22:20:00') })
  const kilos = app.screen.getByRole('textbox', { name: 'Cantidad (Kg)' })
  const partida = searchField(app.screen, 'Partida')
  // Looks at the latest request, so a record must have been sent before the call: without a body
  // JSON.stringify gives undefined, and match would throw.
  const lastStart = () =>
    JSON.stringify(erp.sent(path).at(-1)?.body).match(/"FechaInicioProduccion":"(.*?)"/)?.[1]
  await app.open('/production/traceability/frmKiloRecord')
  await searchField(app.screen, 'Línea de producción').search('Exprimidora')
  await kilos.fill('500')
  await app.screen.getByLabel('Hora').first().click()
  // The tap moves the hour from 22 to 23, which makes the proposed 22:20 the 23:20 expected below.
  await tapWheel(page, 0)
  await app.pressBack()
  await app.scan('1196')
  await expect(partida.input).toHaveValue('P/1196')
  await expect(kilos).toHaveValue('500')
  await app.screen.getByRole('button', { name: 'Crear orden' }).click()
  await expect.poll(() => kilosOf(erp, 1196)).toEqual(['500 open'])
  expect(lastStart()).toMatch(/^2026-05-12 23:20/)
  await expect(app.screen.getByRole('button', { name: 'P/1196' })).toBeVisible() // Nothing is under way any more.
  // The second 1196 still starts at the chosen 23:20, the 4512 after it at the clock's time again.
  // Its pattern leaves the last digit of the minutes open, because the installed clock runs on
  // from 22:20.
  for (const [numero, start] of [
    ['1196', /^2026-05-12 23:20/],
    ['4512', /^2026-05-12 22:2/],
  ] as const) {
    await app.scan(numero)
    await expect(kilos).not.toHaveValue('0')
    await app.screen.getByRole('button', { name: 'Crear orden' }).click()
    // The kilos return to 0 once the record is made, so lastStart then reads this request and not
    // the one before it.
    await expect(kilos).toHaveValue('0')
    expect(lastStart()).toMatch(start)
  }

  // setSystemTime changes the date without firing any timer; runFor then lets two seconds of
  // timers run, so that the screen can notice the new day.
  await page.clock.setSystemTime(new Date('2026-05-13T00:40:00'))
  await page.clock.runFor(2000)
  await app.scan('4511')
  await expect(kilos).toHaveValue('702')
  await app.screen.getByRole('button', { name: 'Crear orden' }).click()
  // The hour has one digit here, 0:40 and not 00:40. Polling is needed because the start of the
  // previous record is the latest one until the request goes out.
  await expect.poll(lastStart).toMatch(/^2026-05-13 0:40/)
  await expect(
    app.screen.locator('.card', { hasText: 'P/4511' }).getByRole('button', { name: 'STOP' }),
  ).toBeVisible()
})

test('an end with only its hour is asked for, or taken off', async ({ page, app, erp }) => {
  const create = await enterRecord({ page, app, erp })
  // Start and end both have an hour field, and the end's comes last.
  const endHour = app.screen.getByLabel('Hora').last()
  await endHour.click()
  await tapWheel(page, 0)
  await app.pressBack()
  await create.click()
  await expect(app.toasts).toContainText('Indique la fecha y la hora de fin')
  expect(erp.sent(path)).toEqual([])
  // Without its hour the end is wholly empty again, which is allowed and creates an open record.
  await app.screen.locator('.uc-time-picker').last().getByRole('button', { name: 'Borrar' }).click()
  await create.click()
  await expect.poll(() => kilosOf(erp, 1196)).toEqual(['702 open'])
})

test('a stop that fails leaves the record as it was', async ({ page, app, erp }) => {
  const scene = { page, app, erp }
  const confirm = app.popup.getByRole('button', { name: 'Confirmar' })
  await openLinea(scene)
  await page.context().setOffline(true)
  await stopWith(scene, '500')
  await expect(app.dialog).toContainText('No se ha enviado')
  await app.answer()
  await expect(app.screen).toContainText('P/4512')
  // Nothing was sent while offline, and the popup is still open; it has to be closed before STOP
  // can be tapped again.
  await app.popup.getByRole('button', { name: 'Cancelar' }).click()
  await page.context().setOffline(false)

  erp.fail({ path, method: 'DELETE', status: 500, times: 1 })
  await stopWith(scene, '500')
  await app.answer()
  // Just the failed DELETE has gone out. While the old record may still be there, no closed one is
  // sent, as the kilos would count twice.
  expect(erp.sent(path)).toHaveLength(1)

  // The popup is still open from the failed removal, so Confirmar alone tries again. This time the
  // DELETE succeeds and the first POST is refused; a second POST puts the open record back, hence
  // 468 open below.
  erp.fail({ path, method: 'POST', refusal: 'Periodo cerrado.', times: 1 })
  await confirm.click()
  await expect(app.dialog).toContainText(/No ha sido posible almacenar.*Periodo cerrado/s)
  await app.answer()
  await expect(app.popup).toBeHidden()
  expect(kilosOf(erp, 4512)).toEqual(['468 open'])

  erp.fail({ path, method: 'POST', status: 400, body: {}, times: 1 })
  await stopWith(scene, '500')
  await expect(app.dialog).toContainText(/No ha sido posible almacenar.*error \(400\)/s)
  await app.answer()
  await expect(app.popup).toBeHidden()
  expect(kilosOf(erp, 4512)).toEqual(['468 open'])

  // The closed record is stored but its reply is lost. The app must find it in the ERP: another
  // POST would make a second record, and putting the old one back would leave 468 open.
  erp.fail({ path, method: 'POST', afterWork: true, times: 1 })
  await stopWith(scene, '500')
  await expect(app.screen).toContainText('500 Kg')
  expect(kilosOf(erp, 4512)).toEqual(['500 closed'])
})

// In each of these cases the open record is gone and no closed one is stored. The refusal has to
// strike twice, since the app answers the first by sending the old record again.
for (const [mishap, fault] of [
  [
    'the removal loses its reply, and the list does not come',
    { method: 'DELETE', afterWork: true, times: 1 },
  ],
  ['nobody knows whether the closed record was created', { method: 'POST', status: 504, times: 1 }],
  ['neither record is accepted', { method: 'POST', refusal: 'Periodo cerrado.', times: 2 }],
  ['the network goes after the removal', undefined],
] as const)
  test(`a stop is finished later, also after a restart and a new sign-in, when ${mishap}`, async ({
    page,
    app,
    erp,
  }) => {
    const scene = { page, app, erp }
    const unfinished = 'a medio guardar'
    await openLinea(scene)
    if (fault) erp.fail({ path, ...fault })
    else
      await page.route(`**${path}`, async route => {
        // The DELETE really reaches the ERP, and the browser is made to look offline before its
        // reply is handed over. The app thus knows of the removal but cannot send what follows; a
        // POST is cut off in any case.
        if (route.request().method() !== 'DELETE') return route.abort()
        const response = await route.fetch()
        await page.evaluate(() => Object.defineProperty(navigator, 'onLine', { value: false }))
        await route.fulfill({ response })
      })
    // Set after openLinea, whose own loading of the list would otherwise use it up. With the list
    // failing too, the app cannot look whether the record is gone.
    if (fault?.method === 'DELETE') erp.fail({ path: `${path}XFechaXLinea`, status: 500, times: 1 })
    await stopWith(scene, '500')
    await app.answer()
    await expect(app.popup).toContainText(unfinished)
    await app.popup.getByRole('button', { name: 'Cancelar' }).click()
    await expect(app.screen).toContainText(unfinished)
    // The ERP has no trace of the record at this point, so the kilos can come back only from what
    // the app has kept.
    expect(kilosOf(erp, 4512)).toEqual([])

    await page.unroute(`**${path}`)
    // The new document also has its own navigator, without the onLine value forced above.
    await page.reload()
    await page.locator('.page-stack > .page-current').first().waitFor({ state: 'attached' })
    await page.waitForFunction(() => window.testHooks)
    await page.evaluate(() => window.testHooks.signOut())
    await app.open('/production/traceability/frmKiloRecord')
    await searchField(app.screen, 'Línea de producción').search('Exprimidora')
    // STOP is not tapped here: choosing the line is enough to bring up the unfinished stop.
    await app.popup.getByRole('button', { name: 'Confirmar' }).click()
    await expect(app.screen).toContainText('500 Kg')
    await expect(app.screen).not.toContainText(unfinished)
    expect(kilosOf(erp, 4512)).toEqual(['500 closed'])
  })

test('a half-done stop is offered before the next one, and none of the two is lost', async ({
  page,
  app,
  erp,
}) => {
  const confirm = app.popup.getByRole('button', { name: 'Confirmar' })
  const stopOf = (partida: string) =>
    app.screen.locator('.card', { hasText: partida }).getByRole('button', { name: 'STOP' })
  async function confirmInVain() {
    erp.fail({ path, method: 'POST', status: 500, times: 1 })
    await confirm.click()
    await app.answer()
  }
  const cancel = () => app.popup.getByRole('button', { name: 'Cancelar' }).click()
  // Opens a second record, so that there are two STOP buttons and stopOf has to pick one by its
  // card.
  erp.datos.registrosKilos[0]!.FechaFinProduccion = FECHA_VACIA
  await openLinea({ page, app, erp })
  await stopOf('P/4512').click()
  await confirmInVain()
  await cancel()
  await stopOf('P/4511').click()
  await expect(app.popup).toContainText(/P\/4512.*a medio guardar/s)
  await cancel()
  // The unfinished P/4512 was offered and put off, so the second tap gets through to P/4511.
  await stopOf('P/4511').click()
  await expect(app.popup).toContainText('P/4511')
  await expect(app.popup).not.toContainText('a medio guardar')
  // Now both stops are half done. Confirming finishes P/4511, the one in the popup, and Reintentar
  // then brings back P/4512 with its 468 kilos.
  await confirmInVain()
  await confirm.click()
  await expect(app.popup).toBeHidden()
  expect(kilosOf(erp, 4511)).toEqual(['2340 closed'])
  await app.screen.getByRole('button', { name: 'Reintentar' }).click()
  await confirm.click()
  await expect.poll(() => kilosOf(erp, 4512)).toEqual(['468 closed'])
})

test('a removal without a reply is looked for, and the stop goes on', async ({ page, app, erp }) => {
  await openLinea({ page, app, erp })
  // The record is removed but no reply comes. The app sees in the list that it is gone and goes on
  // to the POST by itself, so no dialog is answered here.
  erp.fail({ path, method: 'DELETE', afterWork: true, times: 1 })
  await stopWith({ page, app, erp }, '500')
  await expect(app.screen).toContainText('500 Kg')
  await expect(app.popup).toBeHidden()
  expect(kilosOf(erp, 4512)).toEqual(['500 closed'])
})

for (const looks of [1, 2])
  test(`a removal that the ERP carries out only after look ${looks} leads on to the closed record`, async ({
    page,
    app,
    erp,
  }) => {
    await openLinea({ page, app, erp })
    erp.fail({ path, method: 'DELETE', status: 504, times: 1 })
    await stopWith({ page, app, erp }, '500')
    await app.answer()
    // With 1 the record disappears before Confirmar is tapped. With 2 it is still there at that
    // moment and goes while a second DELETE is held, which on release finds nothing to remove.
    const release = looks === 2 ? erp.hold({ path, method: 'DELETE' }) : undefined
    if (!release) erp.datos.registrosKilos.pop()
    await app.popup.getByRole('button', { name: 'Confirmar' }).click()
    if (release) {
      await expect.poll(() => erp.sent(path)).toHaveLength(2)
      erp.datos.registrosKilos.pop()
      release()
    }
    await expect(app.popup).toBeHidden()
    await expect(app.dialog).toBeHidden()
    expect(kilosOf(erp, 4512)).toEqual(['500 closed'])
  })

test('a record of the day before is stopped today, where it is then listed, although the reply is lost', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install({ time: new Date('2026-05-13T10:00:00') })
  erp.datos.registrosKilos.at(-1)!.FechaInicioProduccion = '2026-05-12T22:00:00'
  await openLinea({ page, app, erp })
  // The screen shows the 12th, while the closed record ends on the 13th and is listed there. With
  // the reply lost, looking for it on the chosen day would not find it.
  await pickDay(app.screen.getByLabel('Filtrar por fecha'), 12)
  erp.fail({ path, method: 'POST', afterWork: true, times: 1 })
  await stopWith({ page, app, erp }, '500')
  await expect(app.popup).toBeHidden()
  expect(kilosOf(erp, 4512)).toEqual(['500 closed'])
})

for (const method of ['DELETE', 'POST'])
  test(`a stop whose ${method} hangs runs on to its end, and frees the line`, async ({ page, app, erp }) => {
    const scene = { page, app, erp }
    await page.clock.install()
    await openLinea(scene)
    const release = erp.hold({ path, method, times: 1 })
    await stopWith(scene, '500')
    await expect.poll(() => erp.sent(path).at(-1)?.method).toBe(method)
    // Moves the installed clock on by ten seconds, so the button to stop waiting appears without a
    // real wait.
    await page.clock.fastForward(10_000)
    await page.getByRole('button', { name: 'Dejar de esperar' }).click()
    await expect(app.popup).toBeHidden()
    if (method === 'DELETE') {
      // The row still offers STOP while its removal is under way. This second attempt must be
      // turned away, and its 600 kilos must not show up in the end.
      await stopWith(scene, '600')
      await expect(app.toasts).toContainText('Sigue en curso')
      await expect(app.popup).toBeHidden()
    }
    await searchField(app.screen, 'Partida').search('1196')
    await app.screen.getByRole('button', { name: 'Crear orden' }).click()
    await expect(app.screen).toContainText('702 Kg')

    // Nobody taps anything after this: the stop has to run to its end in the background, although
    // another record was created meanwhile.
    release()
    await expect(app.screen).toContainText('500 Kg')
    await expect(app.screen).not.toContainText('a medio guardar')
    expect(kilosOf(erp, 4512)).toEqual(['500 closed'])
  })

test('an unfinished stop is not booked on top of the same stop from another device', async ({
  page,
  app,
  erp,
}) => {
  const scene = { page, app, erp }
  const confirm = app.popup.getByRole('button', { name: 'Confirmar' })
  await openLinea(scene)
  erp.fail({ path, method: 'DELETE', status: 500, times: 1 })
  // If the list came, it would show the record still in place and the stop would simply have
  // failed. With both requests failing the app cannot tell, and keeps the stop as unfinished.
  erp.fail({ path: `${path}XFechaXLinea`, status: 500, times: 1 })
  await stopWith(scene, '500')
  await app.answer()
  await expect(app.popup).toContainText('a medio guardar')

  // Turns the ERP's record into what another device would leave behind: a different Id, 510 kilos
  // and an end.
  Object.assign(erp.datos.registrosKilos.at(-1)!, {
    Id: 1,
    Cantidad: 510,
    FechaFinProduccion: TONIGHT,
  })
  await confirm.click()
  await expect(app.dialog).toContainText('registro cerrado de 510 Kg')
  await app.answer('Cancelar')
  await confirm.click()
  // Gives up the own 500 kilos in favour of the 510 already booked. Cancelar before it decided
  // nothing, so the same question came again.
  await app.answer('Ya está hecho')
  await expect(app.popup).toBeHidden()
  expect(kilosOf(erp, 4512)).toEqual(['510 closed'])
})

test('a record that another device has removed is told, and not created again by its stop', async ({
  page,
  app,
  erp,
}) => {
  await openLinea({ page, app, erp })
  // Done after the list has loaded, so the screen still offers STOP for a record that the ERP no
  // longer has.
  erp.datos.registrosKilos = erp.datos.registrosKilos.filter(({ Partida }) => Partida?.Numero !== 4512)
  await stopWith({ page, app, erp }, '500')
  await expect(app.dialog).toContainText('ya no existe')
  await app.answer()
  await expect(app.popup).toBeHidden()
  await expect(app.screen).toContainText('P/4511')
  await expect(app.screen.locator('.card', { hasText: 'P/4512' })).toHaveCount(0)
  await expect(app.screen).not.toContainText('a medio guardar')
})

test('a removal that fails is told, and the list shows what the ERP holds', async ({ page, app, erp }) => {
  const row = app.screen.getByRole('button', { name: 'P/4512' })
  await openLinea({ page, app, erp })
  // The refusal comes first because it leaves the record in place for the second round, where the
  // removal is carried out and just the reply is lost.
  for (const [fault, text, rows] of [
    [{ refusal: 'Periodo cerrado.' }, 'Periodo cerrado', 1],
    [{ afterWork: true }, 'conexión', 0],
  ] as const) {
    erp.fail({ path, times: 1, ...fault })
    await row.click()
    await app.answer('Confirmar')
    await expect(app.dialog.filter({ hasText: 'Error' })).toContainText(text)
    await app.answer()
    // Waits for a loaded list; on an empty one the count of 0 would hold without proving anything.
    await expect(app.screen).toContainText('P/4511')
    await expect(row).toHaveCount(rows)
  }
})

test('a late reply leaves alone what is to be recorded for another line', async ({ page, app, erp }) => {
  await page.clock.install()
  const create = await enterRecord({ page, app, erp })
  const release = await leaveHanging({ page, app, erp }, { path, times: 1 }, () => create.click())
  await searchField(app.screen, 'Línea de producción').replace('Montadora')
  release()
  await expect(app.toasts).toContainText('Registrado')
  // A record that is created normally empties the form. This reply belongs to the line left
  // behind, so the 702 entered for Montadora's record must remain.
  await expect(app.screen.getByRole('textbox', { name: 'Cantidad (Kg)' })).toHaveValue('702')
})

testFaults('recording kilos', {
  path,
  prepare: enterRecord,
  counts: {
    what: 'P/1196 · Naranja Navelina de campo · 702 kg',
    enterMore: async ({ app }) => {
      await searchField(app.screen, 'Partida').press('Quitar')
      await searchField(app.screen, 'Partida').search('4511')
      await expect(app.screen.getByRole('textbox', { name: 'Cantidad (Kg)' })).toHaveValue('702')
    },
    sendsMoreAtOnce: true,
    // The 2340 closed was there from the start; the 702 open is the one added.
    expectMore: ({ erp }) => expect(kilosOf(erp, 4511)).toEqual(['2340 closed', '702 open']),
  },
  expectRecorded: ({ erp }) => expect(kilosOf(erp, 1196)).toEqual(['702 open']),
  expectShown: ({ app }) => expect(app.screen).toContainText('702 Kg'),
})
