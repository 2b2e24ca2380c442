/*
 * Checks the stops of a production line and the calendars that draw them, from the planner's
 * popups down to the body the ERP receives. Each test changes the ERP's data or the browser's
 * clock before openPlanner, so that the screen loads with them in place. Three tests set the
 * clock; the last runs on real time and takes its stops through a failed load, an edit, a lost
 * reply, a deletion and both calendars.
 */
import dayjs from 'dayjs'
import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { tapWheel } from '../support/tapWheel'
import { ESTUCHADO, openPlanner } from './plannerPage'

test('at night the stops of the working day that is still running are listed', async ({ page, app, erp }) => {
  const today = dayjs().startOf('day')
  // The installed clock starts at 02:00 and keeps running. The stop lasts from 01:00 to 05:00, so
  // three hours remain at first and 02:59 and some seconds soon after, which is why both texts are
  // accepted.
  await page.clock.install({ time: today.hour(2).toDate() })
  const stop = erp.datos.paradas.find(({ idLinea }) => idLinea === 57)!
  Object.assign(stop, {
    FechaInicio: today.hour(1).format('YYYY-MM-DDTHH:mm:ss'),
    FechaFin: today.hour(5).format('YYYY-MM-DDTHH:mm:ss'),
  })
  const planner = await openPlanner({ page, app, erp })
  await button(planner.region(ESTUCHADO), 'Ver más opciones de la línea').click()
  await button(app.popup, 'Gestionar paradas de la línea').click()
  await expect(planner.popup('Gestionar paradas').getByRole('article')).toHaveText([
    /Restante03:00:00|Restante02:59/,
  ])
})

test('a stop for another day starts on that day, and an end without its date is asked for', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.setFixedTime('2026-03-10T12:00:00')
  const planner = await openPlanner({ page, app, erp })
  await button(planner.region(ESTUCHADO), 'Ver más opciones de la línea').click()
  await button(app.popup, 'Gestionar paradas de la línea').click()
  // This sets the day alone; the hour still comes from the clock, so the new stop starts on 11
  // March at 12:00.
  await pickDay(app.popup.getByLabel('Fecha de la jornada'), 11)
  await button(app.popup, 'Añadir').click()
  await app.popup.getByLabel('Hora de fin').click()
  await tapWheel(page, 0)
  await app.pressBack()

  // With an hour but no day for its end, the stop is refused. The requests polled below must
  // amount to exactly one, so anything sent by this first press would fail the test.
  await app.popup.getByRole('button', { name: /^Crear parada/ }).click()
  await expect(app.toasts).toContainText('la fecha de fin')
  await pickDay(app.popup.getByLabel('Fecha de fin'), 12)
  await app.popup.getByRole('button', { name: /^Crear parada/ }).click()
  await expect
    .poll(() => erp.sent('/SaveProductionLineStop'))
    .toMatchObject([{ body: { FechaInicio: '2026-03-11 12:00:00', FechaFin: '2026-03-12 13:00:00' } }])
})

test('a new stop starts now, whichever one has been looked at before', async ({ page, app, erp }) => {
  await page.clock.setFixedTime('2026-03-10T12:00:00')
  const stop = erp.datos.paradas.find(({ idLinea }) => idLinea === 57)!
  Object.assign(stop, { FechaInicio: '2026-03-10T08:15:00', FechaFin: '2026-03-10T13:00:00' })
  const planner = await openPlanner({ page, app, erp })
  await button(planner.region(ESTUCHADO), 'Ver más opciones de la línea').click()
  await button(app.popup, 'Gestionar paradas de la línea').click()
  // The stop looked at starts at 08:15. Were its values left in the form, the new one would start
  // then and not at the clock's 12:00.
  await button(app.popup, 'Editar la parada').click()
  await planner.close('Modificar parada')
  await button(app.popup, 'Añadir').click()
  await app.popup.getByRole('button', { name: /^Crear parada/ }).click()
  await expect
    .poll(() => erp.sent('/SaveProductionLineStop'))
    .toMatchObject([{ body: { FechaInicio: '2026-03-10 12:00:00' } }])
})

test('stops are kept, and show on both calendars beside the orders', async ({ page, app, erp }) => {
  erp.datos.turnosLinea = [{ idLinea: 0, desde: 0, hasta: 24 }]
  const stop = erp.datos.paradas.find(({ idLinea }) => idLinea === 57)!
  const tomorrow = dayjs().add(1, 'day').format('YYYY-MM-DD')
  const today = dayjs().format('YYYY-MM-DD')
  // The odd seconds show whether an edit of the reason alone hands the end back whole: 23:05:07
  // has to return in the request, with a space in place of the T.
  Object.assign(stop, { FechaInicio: `${today}T00:00:00`, FechaFin: `${tomorrow}T23:05:07` })
  const chartScripts: string[] = []
  // Collects the requests for the chart's code, to show below that none is made before a calendar
  // is opened.
  page.on('request', request => request.url().includes('LinesCalendar') && chartScripts.push(request.url()))

  const planner = await openPlanner({ page, app, erp })
  await button(planner.region(ESTUCHADO), 'Ver más opciones de la línea').click()
  await page.context().setOffline(true)
  await button(app.popup, 'Gestionar paradas de la línea').click()
  await expect(button(app.popup, 'Reintentar')).toBeVisible()
  await page.context().setOffline(false)
  await button(app.popup, 'Reintentar').click()
  const stops = planner.popup('Gestionar paradas').getByRole('article')
  await expect(stops).toHaveText([/Limpieza.*Restante\d\d:\d\d:\d\d/])

  await button(stops, 'Editar la parada').click()
  await searchField(planner.popup('Modificar parada'), 'Motivo').replace('Avería')
  await planner
    .popup('Modificar parada')
    .getByRole('button', { name: /^Modificar parada/ })
    .click()
  await expect(stops).toContainText('Avería')
  expect(erp.sent('/SaveProductionLineStop')[0]?.body).toEqual({
    Id: stop.Id,
    FechaInicio: `${today} 00:00:00`,
    FechaFin: `${tomorrow} 23:05:07`,
    LineaProduccion: { Id: 57 },
    LineaProduccionMotivoParada: { Id: 1 },
  })

  await button(app.popup, 'Añadir').click()
  // The ERP records the stop and then the reply is lost. The toast speaks of the connection, yet
  // the list must show two stops, the edited one and the new one.
  erp.fail({ path: '/SaveProductionLineStop', afterWork: true })
  await app.popup.getByRole('button', { name: /^Crear parada/ }).click()
  await expect(app.toasts).toContainText('Compruebe la conexión')
  await planner.close('Crear parada')
  await expect(stops).toHaveCount(2)
  await button(stops.filter({ hasText: 'Avería' }), 'Borrar la parada').click()
  await app.answer('Borrar')
  // What remains is the stop created with neither day nor hour for its end, which is allowed and
  // shown as a dash.
  await expect(stops).toHaveText([/Fin—/])
  await planner.close('Gestionar paradas')
  await planner.close('Detalles de la línea')

  // Out of the way, since it lies over the orders.
  const open = erp.datos.paradas.at(-1)!
  open.idLinea = 1
  expect(chartScripts).toEqual([])
  erp.fail({ procedure: 'APPTILLORA_PrevisionFinPedidosXLineaProduccion', status: 500, times: 1 })
  await button(app.screen, 'Ver calendario de las líneas de producción').click()
  // Without its forecast, a line would look as if nothing was planned, and without its stops as if it ran.
  const callStops = 'APPTILLORA_LineaProduccionPeriodosInactividadActivos'
  await expect(button(app.popup, 'Reintentar')).toBeVisible()
  // Reintentar is already on screen after the first failure, so seeing it proves nothing about the
  // second. One more call than before does, and the button is pressed again after that.
  const asked = erp.sent(callStops).length
  erp.fail({ procedure: callStops, status: 500, times: 1 })
  await button(app.popup, 'Reintentar').click()
  await expect.poll(() => erp.sent(callStops)).toHaveLength(asked + 1)
  await button(app.popup, 'Reintentar').click()
  const row = (name: string) => app.popup.getByRole('group', { name })
  await expect(row('Calibrador').locator('.stop')).toBeVisible()
  await expect(button(app.popup, 'Reintentar')).toHaveCount(0)
  await row('Calibrador').locator('.stop').click()
  // The check on the panel needs a single match, so the panel of the first stop must have closed
  // by then.
  await row('Punto 1').locator('.stop').click()
  const panel = page.locator('.v-popper__popper--shown')
  await expect(panel).toContainText('Parada: N.º 1')
  await expect(row('Punto 3').locator('.g-gantt-bar')).toHaveCount(0)
  await planner.close('Calendario de los puntos')

  await row('Estuchado').locator('.delayed').first().click()
  await row('Punto 1').locator('.delayed').first().click()
  await expect(panel).toContainText('Pedido: A/5701-1')
  await expect(panel).toContainText('Envases producidos: 0 de 336 previstos')
  await app.popup.getByText('Calendario de los puntos').click() // By day the panel covers one row, by night another.
  await expect(panel).toHaveCount(0)
  expect(chartScripts).not.toEqual([])
})
