/*
 * Opens pages of the app at 22:00 on an installed browser clock, moves that clock through the
 * night and checks which day the page then shows, asks the ERP for or stores. The tables PAGES and
 * FORMS feed parameterised tests, while the other tests walk through one job each. Results are
 * read from two sides: the screen, mostly its date fields, and the requests logged in erp.sent. A
 * test waits for the state of the evening before it moves the clock, as otherwise the first load
 * could already run with the later time.
 */
import dayjs from 'dayjs'
import { haceMinutos } from '@tillora/demo-erp/packing/fechas'
import { auction, labelOf, VENTA } from './auctions/auctionPage'
import { expeditionPages, seal } from './expeditions/expeditionPages'
import { expect, test, type Scene } from './fixtures'
import { countPage } from './inventory/countPage'
import { ESTUCHADO, openPlanner, PLANNER } from './planner/plannerPage'
import { openStatus, pickDay as pickDate } from './planningStatus/statusPage'
import { clockingsOf, fillLineChange, fillRecord, linePage } from './presence/presencePages'
import { card, LIST as REPAIRS } from './repairs/repairs'
import { button } from './support/buttons'
import { pickDay } from './support/pickDay'
import { searchField } from './support/searchField'

/**
 * 22:00 of today in the local time of the test runner. The nine hours are added as elapsed time,
 * so morning is 07:00 of the next day, except in a night when the clocks change.
 */
const evening = dayjs().startOf('day').hour(22)
const morning = evening.add(9, 'hours')
/**
 * The pattern is not anchored, so it fits the bare value of an input as well as a longer text,
 * such as that of a dialog.
 */
const shown = (day: dayjs.Dayjs) => new RegExp(day.format('DD/MM/YYYY'))
const NIGHT_MS = morning.diff(evening)
/** For requests that name a day by the instant at which it begins. */
const AS_INSTANT = `[${morning.startOf('day').toISOString()}]`

// The clock has to be in place before a page is opened, so that the first date the app reads is
// that of the evening. From then on time runs by itself until a test moves it.
test.beforeEach(({ page }) => page.clock.install({ time: evening.toDate() }))

/**
 * The field asks names the request that loads the data, and day is a dayjs format for the date in
 * it. Text in square brackets is taken over as it stands: 'DD/MM/YYYY [06:00]' gives the new date
 * followed by 06:00, and AS_INSTANT is literal from end to end.
 */
const PAGES: { of: string; open: (scene: Scene) => Promise<unknown>; asks: string; day: string }[] = [
  { of: 'the repairs', open: ({ app }) => app.open(REPAIRS), asks: '/FetchWorkParts', day: AS_INSTANT },
  {
    of: 'a worker',
    async open({ app }) {
      await app.open('/presence/workerRecords/workerRecords')
      await searchField(app.screen, 'Trabajador').search('54008')
    },
    asks: '/ObtenerMarcajesTrabajadorXJornada',
    day: 'YYYY-MM-DD',
  },
  {
    of: "a line's workers",
    open: scene => linePage(scene).open(),
    asks: '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha',
    day: 'YYYY-MM-DD',
  },
  {
    of: 'the kilos',
    async open({ app }) {
      await app.open('/production/traceability/frmKiloRecord')
      await searchField(app.screen, 'Línea de producción').search('Exprimidora')
    },
    asks: '/LineaProduccionArticuloUtilizadoXFechaXLinea',
    day: AS_INSTANT,
  },
  { of: 'the planner', open: openPlanner, asks: '/PlanificacionesPendientes', day: 'DD/MM/YYYY [06:00]' },
  {
    of: 'the expeditions',
    open: ({ app }) => app.open('/commercialisation/expedition/frmExpedition'),
    asks: '/Buscar',
    day: 'YYYY-MM-DD',
  },
  {
    of: 'the returnables',
    open: ({ app }) => app.open('/commercialisation/returnableManagement/frmReturnableManagement'),
    asks: 'APPTILLORA_MovimientosArticulosRetornablesXFechaXCuenta',
    day: 'DD/MM/YYYY',
  },
]

for (const { of, open, asks, day } of PAGES)
  test(`in the morning the page of ${of} shows the new day`, async ({ page, app, erp }) => {
    await open({ page, app, erp })
    const field = app.screen.locator('.uc-date-picker input').first()
    await expect(field).toHaveValue(shown(evening))
    await expect.poll(() => erp.sent(asks)).not.toHaveLength(0) // What it loads before would count as given up.
    // A fast-forward fires each due timer at most once, like a device that wakes up after nine
    // hours of sleep.
    await page.clock.fastForward(NIGHT_MS)
    await expect(field).toHaveValue(shown(morning))
    // The log also holds the requests for the evening, so the last one counts. The poll bridges
    // the time between the change of the field and the request that follows it.
    await expect.poll(() => JSON.stringify(erp.sent(asks).at(-1))).toContain(morning.format(day))
  })

// The jumps lead to 02:00 and 07:00. At 02:00 the calendar has a new date but the planner must
// not, neither on the open page nor after it was left and opened again.
test('the planner stays on its working day until that is over, also from one visit to the next', async ({
  page,
  app,
  erp,
}) => {
  const field = app.screen.locator('.uc-date-picker input').first()
  await openPlanner({ page, app, erp })
  await page.clock.fastForward('04:00:00')
  // Running two more seconds lets timers that were started by the jump fire too. Without it, an
  // unchanged date could merely mean that the change had not come yet.
  await page.clock.runFor(2000)
  await expect(field).toHaveValue(shown(evening))
  await app.pressBack()
  await app.open(PLANNER)
  await expect(field).toHaveValue(shown(evening))
  await page.clock.fastForward('05:00:00')
  await expect(field).toHaveValue(shown(morning))
})

// The jumps lead to 00:40 and then to about 06:10. At 00:40 the way back must still end at the
// evening's list, with the order just finished among the finished loads.
test("who finishes a load past midnight comes back to this night's loads, until the morning", async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  const field = app.screen.locator('.uc-date-picker input')
  seal(erp, 121)
  await at.openOrden(121)
  await page.clock.fastForward('02:40:00')
  await at.button('Finalizar expedición').click()
  await app.answer('Finalizar')
  await expect(at.title).toContainText('Albaranes')
  await at.button('Volver').click()
  await expect(field).toHaveValue(shown(evening))
  await page.clock.runFor(2000)
  await at.showGroup('Cargas terminadas')
  await expect(at.rows.filter({ hasText: 'OC/121' })).not.toHaveCount(0)
  await page.clock.fastForward('05:30:00')
  await expect(field).toHaveValue(shown(morning))
})

// The same way back, but taken at 05:10, when the new day must be there at once.
test("who goes back in the morning from a load of the evening finds the new day's loads", async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  seal(erp, 121)
  await at.openOrden(121)
  await at.button('Finalizar expedición').click()
  await app.answer('Finalizar')
  await expect(at.title).toContainText('Albaranes')
  await page.clock.fastForward('07:10:00')
  // Emptied so that the searches of the evening do not count in the last check, which looks at
  // what was asked from 05:10 on.
  erp.requests = []
  await at.button('Volver').click()
  await expect(app.screen.locator('.uc-date-picker input')).toHaveValue(shown(morning))
  expect(JSON.stringify(erp.sent('/Buscar'))).not.toContain(evening.format('YYYY-MM-DD'))
})

// The jumps lead to 23:50, 01:40, 05:10 and 07:00. The counts entered at the first two times lie
// on either side of midnight, yet both must be sent with the date of the evening.
test('who works on past midnight keeps the day until the next shift takes over', async ({
  page,
  app,
  erp,
}) => {
  const count = countPage({ page, app, erp })
  await count.open()
  await page.clock.fastForward('01:50:00')
  await (await count.enter('Fleje', '45')).click()
  // Waits until the first count has been sent, so that the next jump cannot overtake it.
  await expect.poll(() => erp.sent('/Recuento')).toHaveLength(1)
  await page.clock.fastForward('01:50:00')
  await page.clock.runFor(2000)
  await (await count.enter('Grapa', '7')).click()
  await expect.poll(() => erp.sent('/Recuento')).toHaveLength(2)
  for (const { body } of erp.sent('/Recuento'))
    expect(JSON.stringify(body)).toContain(evening.format('YYYY/MM/DD'))

  await page.clock.fastForward('03:30:00')
  // Shift types nothing into a field, so the key is a sign of somebody at the device and no change
  // to the count.
  await page.keyboard.press('Shift')
  await page.clock.fastForward('01:50:00')
  await expect(app.dialog).toContainText(shown(morning))
})

test('a technician who works on past midnight may still finish the day and travel', async ({ page, app }) => {
  await app.open(REPAIRS)
  // A locator is looked up anew at each use, so it still finds the button at 00:30 if the card was
  // drawn again in the meantime.
  const start = button(card(app, 5601), 'Iniciar trayecto')
  await expect(start).toBeVisible()
  await button(app.screen, 'Jornada').click()
  const finish = button(app.screen, 'Finalizar día')
  await expect(finish).toBeVisible()
  await page.clock.fastForward('02:30:00')
  await finish.click()
  await app.answer('Continuar')
  await start.click()
  await expect(button(card(app, 5601), 'Pausar trayecto')).toBeVisible()
})

test('a clocking that is added past midnight is said to be for the new day', async ({ page, app }) => {
  await app.open('/presence/workerRecords/workerRecords')
  await searchField(app.screen, 'Trabajador').search('54008')
  const add = app.screen.getByRole('button', { name: /^Nuevo/ })
  await expect(add).not.toContainText('hoy')
  // At 00:30 the calendar date is already that of morning, so the label must now name it.
  await page.clock.fastForward('02:30:00')
  await expect(add).toContainText(`hoy, ${morning.format('DD/MM')}`)
})

const FORMS: { of: string; open: (scene: Scene) => Promise<unknown> }[] = [
  { of: 'a clocking', open: scene => fillRecord(scene, '54008') },
  {
    of: 'a line change',
    async open(scene) {
      await linePage(scene).open()
      await fillLineChange(scene)
    },
  },
  {
    of: 'a worker count',
    async open(scene) {
      const { button, count } = await openStatus(scene)
      await button(5501, 'Trabajadores').click()
      await count.fill('8')
    },
  },
]

for (const { of, open } of FORMS)
  test(`the form of ${of} does not wait for the morning with the time of the evening, unless that was chosen`, async ({
    page,
    app,
    erp,
  }) => {
    // The forms label their date differently, hence the two alternatives. If several fields match,
    // the last one is taken.
    const day = page.getByLabel(/^Fecha de (marcaje|inicio)/).last()
    await open({ page, app, erp })
    await expect(day).toHaveValue(shown(evening))
    // By then nobody is at work.
    await page.clock.fastForward('04:10:00')
    await expect(day).toBeHidden()

    await open({ page, app, erp })
    // Once picked by hand, the evening's date has to outlast a jump of 24 hours, whereas the
    // untouched form had to be gone after 04:10 hours.
    await pickDate(page, day, evening)
    await page.clock.fastForward('24:00:00')
    await page.clock.runFor(2000)
    await expect(day).toHaveValue(shown(evening))
  })

test('those of the next shift are not ticked with a crew that is still there', async ({ page, app, erp }) => {
  const line = linePage({ page, app, erp })
  await line.open()
  // A copy of the last clocking of worker 54001 under another number: apart from the ids and the
  // time, the newcomer is clocked in just like that worker. It is put straight into the ERP's
  // data, so the page learns of it when it loads again.
  const clocking = { ...clockingsOf(erp, 54_001).at(-1)!, Id: 54_008, idTrabajador: 54_008 }
  erp.datos.marcajes.push({ ...clocking, FechaHora: haceMinutos(1) })
  await page.clock.fastForward('04:10:00')
  await expect(app.toasts).toContainText('No incluidos, porque han llegado entretanto: Karim Haddad.')
  await expect(line.row('Karim').getByRole('checkbox')).not.toBeChecked()
})

test('a day that was chosen stays', async ({ page, app }) => {
  await app.open('/presence/workerRecords/workerRecordsSearch')
  const field = app.screen.locator('.uc-date-picker input')
  await pickDay(field, 15)
  await page.clock.fastForward(NIGHT_MS)
  await page.clock.runFor(2000)
  // The 15th of the evening's month: even when the night leads into another month, the field must
  // not follow.
  await expect(field).toHaveValue(shown(evening.date(15)))
})

test('a sales order that is entered in the morning is for that day', async ({ page, app }) => {
  await app.open('/frmNewOrder')
  const delivery = app.screen.getByLabel('Fecha de entrega')
  const departure = app.screen.getByLabel('Fecha de salida')
  await expect(delivery).toHaveValue(shown(evening))
  await page.clock.fastForward(NIGHT_MS)
  await expect(delivery).toHaveValue(shown(morning))
  await expect(departure).toHaveValue(shown(morning))
})

test("the planner opens on today's orders again, unless another day was chosen", async ({
  page,
  app,
  erp,
}) => {
  const field = app.screen.locator('.uc-date-picker input').first()
  // Taking the end of the morning's month keeps the pick from lying in the past. With an evening
  // of 30 April, morning is 1 May and ahead is 31 May.
  const ahead = morning.endOf('month') // A chosen day that is over gives way to today.
  await openPlanner({ page, app, erp })
  await app.pressBack()
  await page.clock.fastForward(NIGHT_MS)
  await app.open(PLANNER)
  await expect(field).toHaveValue(shown(morning))
  await pickDay(field, ahead.date())
  await expect(field).toHaveValue(shown(ahead))
  await app.pressBack()
  await app.open(PLANNER)
  await expect(field).toHaveValue(shown(ahead))
})

test('in the morning an open line of the planner has lost what was made at night', async ({
  page,
  app,
  erp,
}) => {
  const { region, openLine } = await openPlanner({ page, app, erp })
  await openLine(ESTUCHADO)
  // Shows that there is something to lose, since the final count of 0 would also hold for a line
  // that was empty from the start.
  await expect(region(ESTUCHADO).getByRole('article')).not.toHaveCount(0)
  erp.datos.planificaciones = []
  await page.clock.fastForward(NIGHT_MS)
  await expect(region(ESTUCHADO).getByRole('article')).toHaveCount(0)
})

for (const opened of ['in the evening', 'past midnight'])
  test(`what is counted in the morning, at a location opened ${opened}, is stored for that day`, async ({
    page,
    app,
    erp,
  }) => {
    const count = countPage({ page, app, erp })
    const search = await count.choose()
    // At 00:30 the location still opens with the day of the evening, so both variants share the
    // next check. The long jump then ends at 07:00 or at 09:30.
    if (opened === 'past midnight') await page.clock.fastForward('02:30:00')
    await search.click()
    await expect(app.screen).toContainText(shown(evening))
    await page.clock.fastForward(NIGHT_MS)
    await expect(app.dialog).toContainText(shown(morning))
    await app.answer()
    await expect(app.screen).toContainText(shown(morning))
    await (await count.enter('Fleje', '45')).click()
    await expect
      .poll(() => JSON.stringify(erp.sent('/Recuento').at(-1)?.body))
      .toContain(morning.format('YYYY/MM/DD'))
  })

for (const from of ['sale', 'listing'])
  test(`in the morning the auction goes on from its ${from} with the sale of the new day`, async ({
    page,
    app,
    erp,
  }) => {
    if (from === 'sale') await app.open(VENTA)
    else await auction({ page, app }).openPartidas()
    await expect(app.screen).toContainText('VENTA: 12')
    const { ventasSubasta, usuarios } = erp.datos
    // The sale is changed for every user, so it does not matter who is signed in. This comes after
    // sale 12 was seen on the screen, so 13 can only come from a later load.
    for (const { Entorno } of usuarios) Entorno.Venta = ventasSubasta.find(venta => venta.NumeroVenta === 13)!
    await page.clock.fastForward(NIGHT_MS)
    await expect(app.screen).toContainText('VENTA: 13')
  })

test('an auction that goes on past midnight stays in its sale', async ({ page, app }) => {
  const { openPartidas, row } = auction({ page, app })
  await openPartidas()
  // Leads to 23:59, and the next jump to 00:09: the row scanned just before midnight has to
  // outlast the change of date.
  await page.clock.fastForward('01:59:00')
  await app.scan(labelOf(5003))
  await expect(row(5003)).toBeVisible()
  await page.clock.fastForward('00:10:00')
  await page.clock.runFor(2000)
  await expect(row(5003)).toBeVisible()
})
