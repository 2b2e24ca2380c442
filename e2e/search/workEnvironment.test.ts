/*
 * Exercises the popup in which a user changes company, centre, warehouse and working date.
 * openPopup returns its fields together with the tap on 'Aplicar', and stored reads the copy of
 * the environment that the app keeps in localStorage. A change is followed along that path: fields
 * filled in, request sent to SET, stored copy updated. Several tests alter the ERP's data or make
 * its replies fail, hang or come late. Before each test the ERP's date is set and then the app is
 * opened, in that order.
 */
import type { Page } from '@playwright/test'
import { expect, test, type App } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { leaveHanging } from '../support/leaveHanging'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'

const SET = '/SetUserWorkEnvironment'

async function openPopup(page: Page, app: App) {
  await app.screen.locator('.panel-open').click()
  await page.getByRole('button', { name: 'Entorno de trabajo' }).click()
  const popup = page.getByRole('dialog', { name: 'Entorno de trabajo' })
  await expect(popup).toBeVisible()
  await expect(app.preloader).toBeHidden()
  // These are locators, resolved at each use, so a test may close the popup, call openPopup again
  // and go on with the same ones.
  return {
    popup,
    group: searchField(popup, 'Grupo empresarial'),
    company: searchField(popup, 'Empresa'),
    centre: searchField(popup, 'Centro'),
    warehouse: searchField(popup, 'Almacén de trabajo'),
    date: popup.getByLabel('Fecha de trabajo'),
    apply: () => popup.getByRole('button', { name: 'Aplicar' }).click(),
  }
}

const stored = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.appConfig).userEnviroment.EntornoDeTrabajo)

// Midnight in Madrid on 12 March is 23:00 UTC the day before, and the dates expected below rest on
// that offset.
test.use({ timezoneId: 'Europe/Madrid' })
test.beforeEach(async ({ app, erp }) => {
  erp.datos.usuarios[0]!.Entorno.FechaTrabajo = '2026-03-10T00:00:00'
  await app.open('/')
})

test('a popup whose code has not come opens at a later tap', async ({ page, app }) => {
  // The abort serves one request, so the code can load at the later tap.
  await page.route('**/PCWorkEnvironmentPopup*.js', route => route.abort(), { times: 1 })
  await app.screen.locator('.panel-open').click()
  await page.getByRole('button', { name: 'Entorno de trabajo' }).click()
  await expectAlert(app, 'Compruebe la conexión')
  // In an older browser the second tap starts the app anew.
  await expect(async () => {
    // A dialog left open would cover the button, so each retry answers it before it tries the
    // popup again.
    if (await app.dialog.isVisible()) await app.answer()
    await openPopup(page, app)
  }).toPass({ timeout: 30_000 })
})

test('changes company, centre, warehouse and working date', async ({ page, app, erp }) => {
  const { popup, company, centre, warehouse, date, apply } = await openPopup(page, app)
  await expect(warehouse.input).toHaveValue('A1 Almacén central')
  await warehouse.press('Quitar')
  await warehouse.input.fill('A2')
  await apply()
  await expect(app.toasts).toContainText('«A2» no está elegido')
  // Going back drops the typed text: the reopened popup shows A1 again, and applying it finds no
  // change.
  await app.pressBack()
  await openPopup(page, app)
  await expect(warehouse.input).toHaveValue('A1 Almacén central')
  await expect(date).toHaveValue('10/03/2026')
  await apply()
  await expect(app.toasts).toContainText('No hay cambios')

  await company.press('Quitar')
  await expect(centre.input).toHaveValue('')
  await apply()
  await expect(app.toasts).toContainText('Elija una empresa')
  await company.search('export')
  await expect(centre.input).toHaveValue('SAG Terminal de Sagunto')
  await warehouse.press('Quitar')
  await warehouse.pick('Cámaras')
  await date.click()
  // The month in data-date counts from zero, so 2026-2-12 is 12 March 2026.
  await page.locator('.calendar-month-current [data-date="2026-2-12"]').click()
  await apply()

  await expect(popup).toBeHidden()
  // One midnight in two forms: the request carries local date text with GMT+0100, the stored copy
  // the instant 2026-03-11T23:00:00.000Z.
  expect(erp.sent(SET).map(({ body }) => body)).toEqual([
    {
      GrupoEmpresarial: { Id: 1 },
      Empresa: { Id: 2 },
      Centro: { Id: 3 },
      FechaTrabajo: expect.stringMatching(/^Thu Mar 12 2026 00:00:00 GMT\+0100 \(.+\)$/),
      Almacen: { Id: 2 },
    },
  ])
  expect(await stored(page)).toMatchObject({ Centro: { Id: 3 }, FechaTrabajo: '2026-03-11T23:00:00.000Z' })
})

test('a warehouse whose look-up fails is not taken away with a change of the date', async ({
  page,
  app,
  erp,
}) => {
  erp.fail({ procedure: 'AlmacenesXGrupoEmpresarial', status: 500, times: 1 })
  const { popup, date, apply } = await openPopup(page, app)
  await expect(date).toHaveValue('10/03/2026')
  await pickDay(date, 12)
  await apply()
  await expect(popup).toBeHidden()
  // Warehouse 1 is still sent although its look-up failed, since a request without Almacen would
  // mean that no warehouse is wanted.
  expect(erp.sent(SET)).toMatchObject([{ body: { Almacen: { Id: 1 } } }])
})

test('a group with one of everything fills the rest in, also after a slow one', async ({
  page,
  app,
  erp,
}) => {
  const { group, company, centre, warehouse } = await openPopup(page, app)
  await group.press('Quitar')
  const body = [{ Id: 1, Codigo: 'CLV', Nombre: 'Cítricos La Vega' }]
  // Holds the reply for the first group, GLV, which names company CLV; with times: 1 the look-up
  // for GVS is answered normally.
  const lateReply = erp.hold({ procedure: 'EmpresasXEntornoAccesible', body, times: 1 })
  await group.search('GLV')
  await group.press('Quitar')
  await group.search('GVS')
  await expect(centre.input).toHaveValue('EJI Central El Ejido')
  await expect(warehouse.input).toHaveValue('V1 Almacén El Ejido')
  // Listening starts before the release, or the reply could slip by unseen; finished() then waits
  // for its whole body.
  const reply = page.waitForResponse('**/EjecutarSPERP')
  lateReply()
  await (await reply).finished()
  // Clearing the centre keeps the company, and a company of VS rather than CLV shows that the late
  // reply was ignored.
  await centre.press('Quitar')
  await expect(company.input).toHaveValue(/^VS /)

  await app.pressBack()
  await openPopup(page, app)
  await expect(centre.input).toHaveValue('CAR Central Carcaixent')
})

test('a failure keeps the choice and the stored environment; no warehouse is a choice', async ({
  page,
  app,
  erp,
}) => {
  const { popup, warehouse, apply } = await openPopup(page, app)
  await warehouse.press('Quitar')
  // Three failures in the order of the work: the ERP refuses, the request breaks, and reading the
  // environment back yields an empty object. Each serves one tap, and the cleared warehouse has to
  // stay cleared in the popup for the tap after them.
  for (const [fault, toast] of [
    [{ path: SET, body: { Valor: false, Mensaje: 'Ejercicio cerrado' } }, 'Ejercicio cerrado'],
    [{ path: SET, status: 500 }, 'No se ha podido cambiar'],
    [{ path: '/ObtenerEntornoUsuario', body: {} }, 'No se ha podido leer'],
  ] as const) {
    erp.fail({ ...fault, times: 1 })
    await apply()
    await expect(app.toasts).toContainText(toast)
    expect(await stored(page)).toMatchObject({ Almacen: { Id: 1 } })
  }
  await apply()
  await expect(popup).toBeHidden()
  // No warehouse is told by leaving Almacen out of the body; at(-1) takes the last of several
  // requests.
  expect(erp.sent(SET).at(-1)?.body).not.toHaveProperty('Almacen')

  await openPopup(page, app)
  await apply()
  await expect(app.toasts).toContainText('No hay cambios')
})

test('a change whose reply is lost shows what the ERP now holds', async ({ page, app, erp }) => {
  const { warehouse, apply } = await openPopup(page, app)
  await warehouse.press('Quitar')
  await warehouse.pick('Cámaras')
  // With afterWork the ERP makes the change and still answers 500, so the stored copy must follow
  // the ERP and not the error.
  erp.fail({ path: SET, status: 500, afterWork: true })
  await apply()
  await expect.poll(() => stored(page)).toMatchObject({ Almacen: { Id: 2 } })
})

test("days after the sign-in, another warehouse does not bring the sign-in's date back", async ({
  page,
  app,
  erp,
}) => {
  // The app is already open with 10 March in hand; the ERP moves on to the 12th, and the request
  // must carry the newer day.
  erp.datos.usuarios[0]!.Entorno.FechaTrabajo = '2026-03-12T00:00:00'
  const { popup, warehouse, date, apply } = await openPopup(page, app)
  await expect(date).toHaveValue('12/03/2026')
  await warehouse.replace('Cámaras')
  await apply()
  await expect(popup).toBeHidden()
  expect(erp.sent(SET)).toMatchObject([{ body: { FechaTrabajo: expect.stringContaining('Mar 12 2026') } }])
})

test('the app works where the ERP does, also when the change comes late', async ({ page, app, erp }) => {
  await page.clock.install()
  const { popup, centre, apply } = await openPopup(page, app)
  await centre.press('Quitar')
  await centre.pick('Alzira')
  const release = await leaveHanging({ page, app, erp }, { path: SET }, () => apply())
  // The reply is still out when the popup closes, so the toast and the stored copy must come
  // without it.
  await app.pressBack()
  await expect(popup).toBeHidden()
  release()
  await expect(app.toasts).toContainText('Registrado: Entorno de trabajo: Planta de Alzira')
  await expect.poll(() => stored(page)).toMatchObject({ Centro: { Id: 2 } })

  // As after a change from which no reply has ever come.
  erp.datos.usuarios[0]!.Entorno.Centro = { Id: 1, Codigo: 'CAR', Nombre: 'Central Carcaixent' }
  await openPopup(page, app)
  await centre.press('Quitar')
  await centre.pick('Carcaixent')
  await apply()
  await expect(popup).toBeHidden()
  expect(await stored(page)).toMatchObject({ Centro: { Id: 1 } })
  // Still one request in all: the ERP already had centre 1, so the second 'Aplicar' just brings
  // the stored copy from 2 back to 1.
  expect(erp.sent(SET)).toHaveLength(1)
})

// In these rows 6284 alone opens the date, and 6179 opens the warehouse when it comes with 6284;
// the first row has 6179 without it and opens nothing.
for (const [operations, editable] of [
  [[6183, 6182, 6179], []],
  [[6284], ['date']],
  [
    [6284, 6179],
    ['warehouse', 'date'],
  ],
] as [number[], string[]][])
  test(`the operations ${operations} open: ${editable.join(', ') || 'nothing'}`, async ({
    page,
    app,
    erp,
  }) => {
    erp.datos.operacionesEntorno = erp.datos.operacionesEntorno.filter(({ Id }) => operations.includes(Id))
    const { popup, date } = await openPopup(page, app)
    await expect(date).toHaveValue('10/03/2026')
    await expect(date).toBeEnabled({ enabled: editable.includes('date') })
    const crosses = popup.locator('.search-bar button:enabled')
    await expect(crosses).toHaveCount(Number(editable.includes('warehouse')))
  })

test('a change on another tablet is told at the next page and at the next start', async ({
  page,
  app,
  erp,
}) => {
  const { Entorno } = erp.datos.usuarios[0]!
  const [own, other] = [Entorno.Centro, { Id: 3, Codigo: 'SAG', Nombre: 'Terminal de Sagunto' }]
  Entorno.Centro = other
  await app.open('/production/commercialization/picking/FrmPicking')
  await expect(app.dialog).toContainText('Ahora trabaja en: Terminal de Sagunto')
  await app.answer()
  expect(await stored(page)).toMatchObject({ Centro: { Id: 3 } })

  Entorno.Centro = own
  await page.reload()
  await expect(app.dialog).toContainText(`Ahora trabaja en: ${own.Nombre}`)

  // A changed warehouse is named, by its code A2 when it has no name; with the warehouse gone, the
  // centre is named instead.
  for (const [Almacen, place] of [
    [{ Id: 2, Codigo: 'A2', Nombre: null as unknown as string }, 'A2'],
    [null, own.Nombre],
  ] as const) {
    Entorno.Almacen = Almacen
    await page.reload()
    await expect(app.dialog).toContainText(`Ahora trabaja en: ${place}.`)
  }
})
