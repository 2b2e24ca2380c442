/*
 * Checks what the list of loads asks the ERP for, what it shows of the answer and what it
 * remembers. The filters are the thread through the tests: they are set in a popup, told in the
 * search line, sent with /Buscar and partly kept for the next visit. Several tests therefore
 * compare three things after a step, namely the rows, the summary and the newest request. The same
 * list is also the way to a loaded pallet, which is read here and opens its line. Data that a test
 * needs otherwise is changed in erp.datos before the app loads it.
 */
import dayjs from 'dayjs'
import { expect, test } from '../fixtures'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { cargaOf, expeditionPages, LIST } from './expeditionPages'

test('the day in three groups, filters that are remembered, and the search for a loaded pallet', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  // The requests are collected anew at each call, in the order of sending, so at(-1) is the latest
  // one.
  const asked = () => erp.sent('/Buscar').map(({ body }) => body as Record<string, unknown>)
  const openFilters = () => app.screen.locator('.uc-search-empty').click()
  const day = app.screen.getByPlaceholder('Fecha')
  await app.open(LIST)

  await at.showGroup('Cargas en curso')
  await expect(at.rows.first()).toContainText(
    /13:30.*OC\/121 - A\/4601-1.*Mercados Duart.*4821KLM - Polígono.*1 de 4/,
  )
  // The states 0 and 1 have each been asked for once. They are sorted because either request may
  // go first.
  expect(
    asked()
      .map(({ EstadoOrdenCarga }) => `${EstadoOrdenCarga}`)
      .sort(),
  ).toEqual(['0', '1'])

  await at.showGroup('Cargas pendientes')
  await expect(at.rows).toHaveCount(5)
  await openFilters()
  await at.inPopup('TODOS').click()
  await page.getByText('EXTRANJERA').click()
  await at.inPopup('Aplicar').click()
  // An array stands for all the rows, so these two have to be the only ones.
  await expect(at.rows).toHaveText([/Grünhof/, /Grünhof/])
  // The destination goes to the ERP as a code, and a customer that was not chosen as an empty
  // list.
  expect(asked().at(-1)).toMatchObject({ Nacionalidad: '-ES', Cliente: [] })

  await openFilters()
  await searchField(app.popup, 'Orden de carga').search('OC/123')
  await at.inPopup('Aplicar').click()
  // Both filters hold together: OC/123 exists, but not among the foreign loads.
  await expect(app.screen).toContainText('No hay cargas')

  await at.button('Volver').click()
  await app.open(LIST)
  // The three rows are the three lines of OC/123.
  await expect(at.rows, 'the order is remembered, the destination is not').toHaveCount(3)
  await expect(app.screen).toContainText('Orden de carga: 123')
  await expect(day).toHaveValue('')
  // With an order to look for, the day is left empty and the ERP is asked without a starting date.
  expect(asked().at(-1)).toMatchObject({ FechaDesde: '', Expedicion: [{ Numero: 123 }] })

  // Pallet 46002 is only reserved, and the search finds loaded ones only.
  await at.read(46002)
  await expect(app.toasts).toContainText('no está cargado en ninguna expedición')
  await at.read(46001)
  await expect(at.list('Palés cargados').locator('.highlighted')).toContainText('46001')
  // The pallet was opened on its line, so the first step back leads to the order and the second to
  // the list.
  await app.pressBack()
  await expect(at.button('Finalizar expedición')).toBeEnabled()
  await app.pressBack()

  await openFilters()
  // Two failures, as the list sends two requests when it loads. With a single one, part of it
  // would still arrive.
  erp.fail({ path: '/Buscar', status: 500, times: 2 })
  await at.inPopup('Restablecer').click()
  await expect(app.screen).toContainText('ha respondido con un error (500)')
  await at.button('Reintentar').click()
  await expect(at.rows).toHaveCount(5)
  // Resetting brings the day back, which the search for an order had emptied.
  await expect(day).not.toHaveValue('')
})

test("once the centre has been changed on another tablet, the new one's loads are listed", async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  // The app has to be started with the old centre first; only then is the change made behind its
  // back.
  await app.open('/')
  erp.datos.usuarios[0]!.Entorno.Centro = { Id: 2, Codigo: 'ALZ', Nombre: 'Planta de Alzira' }
  await app.open(LIST)
  // The app tells of the changed centre in a dialog, which is answered before the list can be
  // used.
  await app.answer()
  await at.showGroup('Cargas pendientes')
  await expect(at.rows).toHaveText([/OC\/117/])
})

test('loads and reservations that the ERP refuses because there are none are empty lists', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  // The ERP refuses with a message instead of sending an empty list. The app must show that as no
  // loads, not as a failure that can be tried again.
  const body = { Valor: false, Mensaje: 'No hay.' }
  erp.fail({ path: '/Buscar', body, times: 2 })
  erp.fail({ path: '/ReservasPalesXLineaPedidoVenta', body })
  await app.open(LIST)
  await at.showGroup('Cargas en curso')
  await expect(app.screen).toContainText('No hay cargas')
  await expect(at.button('Reintentar')).toBeHidden()

  // Both refusals of /Buscar are used up by now, so the order can be found in the list.
  await at.openOrden(121)
  await at.openLinea(0)
  await expect(at.list('Palés reservados para el pedido')).toContainText('0')
  await expect(at.button('Reintentar')).toBeHidden()
})

test('a pallet that is looked for is in sight on its line', async ({ page, app }) => {
  // So low that the pallet would lie below the edge unless the page scrolls to it. The ratio of 1
  // below asks for the whole of it.
  await page.setViewportSize({ width: 412, height: 420 })
  const at = expeditionPages({ page, app })
  await app.open(LIST)
  await at.read(46001)
  await expect(at.list('Palés cargados').locator('.highlighted')).toBeInViewport({ ratio: 1 })
})

test('the search line tells the filters that the groups go by, and an emptied one is applied too', async ({
  page,
  app,
}) => {
  const at = expeditionPages({ page, app })
  const summary = app.screen.locator('.uc-search-empty')
  const cliente = searchField(app.popup, 'Cliente')
  await app.open(LIST)
  await summary.click()
  await cliente.search('43002')
  await expect(cliente.input).toHaveValue(/Grünhof/)
  // The popup is closed without applying, so the customer is chosen but does not narrow anything
  // yet.
  await at.inPopup('Cerrar').click()
  await expect(summary).not.toContainText('Cliente')
  const today = dayjs().date()
  // First another day, then today again. The 15th and 16th exist in every month, and the second
  // one is for when today is the 15th.
  for (const date of [today === 15 ? 16 : 15, today]) {
    await pickDay(app.screen.getByPlaceholder('Fecha'), date)
    await expect(summary, 'another day is loaded with it').toContainText('Cliente: Grünhof')
  }

  await summary.click()
  await cliente.press('Quitar')
  // Closed without applying once more: the customer is gone from the popup, but the groups were
  // loaded with it.
  await at.inPopup('Cerrar').click()
  await at.showGroup('Cargas terminadas')
  await expect(at.rows).not.toHaveCount(0)
  // Opening a further group does not apply the change either, so the summary still names the
  // customer.
  await expect(summary, 'the other groups are still narrowed').toContainText('Cliente: Grünhof')
  await summary.click()
  await at.inPopup('Aplicar').click()
  await expect(summary).not.toContainText('Cliente')
  await at.showGroup('Cargas pendientes')
  await expect(at.rows).toHaveCount(5)
})

test('an order is found by a plate that is no vehicle of the ERP', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  // Set before the list is opened, on an order whose plate no vehicle of the ERP has.
  cargaOf(erp, 122).Matricula = '1111ZZZ'
  await app.open(LIST)
  await app.screen.locator('.uc-search-empty').click()
  await searchField(app.popup, 'Matrícula').search('1111ZZZ')
  // The search for a vehicle finds none, yet the typed plate stays and is used as the filter.
  await expect(app.toasts).toContainText('No se han encontrado')
  await at.inPopup('Aplicar').click()
  await expect(app.screen.locator('.uc-search-empty')).toContainText('Matrícula: 1111ZZZ')
  await at.showGroup('Cargas pendientes')
  // Both rows are lines of the same order.
  await expect(at.rows).toHaveText([/OC\/122/, /OC\/122/])

  await app.screen.locator('.uc-search-empty').click()
  await at.inPopup('Restablecer').click()
  await expect(at.rows).toHaveCount(5)
})

test("a vehicle's load is copied without its pallets", async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  await app.open(`${LIST}DocumentNew`)
  await searchField(app.screen, 'Matrícula').pick('4821KLM')
  await app.popup.getByText('OC/121').click()
  await at.button('Siguiente').click()
  await at.button('Guardar').click()

  await expect(at.title).toHaveText('OC / 124')
  // The copy has as many positions as OC/121, four and two, but an idPale of 0 in each, so no
  // pallet is planned twice.
  expect(
    erp.datos.ordenesCarga.at(-1)?.lineas.map(({ posiciones }) => posiciones.map(({ idPale }) => idPale)),
  ).toEqual([
    [0, 0, 0, 0],
    [0, 0],
  ])
})

test('back from an order the list shows the day that was chosen, or that of a saved order', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  const day = app.screen.getByPlaceholder('Fecha')
  const today = dayjs()
  // Another day of the same month, so the calendar need not be turned.
  const other = today.date(today.date() === 15 ? 16 : 15)
  cargaOf(erp, 122).FechaSalida = other.format('YYYY-MM-DDT15:00:00')

  await app.open(LIST)
  await pickDay(day, other.date())
  await at.showGroup('Cargas pendientes')
  await at.rows.first().click()
  await expect(at.title).toHaveText('OC / 122')
  // Loading a pallet puts the order in progress, which is why it is looked for in another group
  // further down.
  await at.read(46006)
  await expect(at.outcome).toContainText('Palé 46006 cargado')
  await at.button('Volver').click()
  // The order was read on but not saved, so the chosen day stays.
  await expect(day).toHaveValue(other.format('DD/MM/YYYY'))

  await at.showGroup('Cargas en curso')
  await at.rows.first().click()
  await expect(at.title).toHaveText('OC / 122')
  await at.option('Editar orden')
  // Changed in the ERP after the form was opened. Midnight of today has always passed.
  cargaOf(erp, 122).FechaSalida = today.format('YYYY-MM-DDT00:00:00') // One that is still to come would stay.
  await app.screen.getByRole('button', { name: 'Guardar' }).click()
  await expect(at.title).toHaveText('OC / 122')
  await at.button('Volver').click()
  // After saving, the list goes to the day of the order and no longer to the one chosen before.
  await expect(day).toHaveValue(today.format('DD/MM/YYYY'))
})
