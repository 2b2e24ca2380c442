/*
 * Plays a second tablet, or the floor, by changing the demo ERP's data directly while the page
 * still shows what it loaded before. The test then acts on the stale screen and checks two sides:
 * what the user is told, and what the ERP holds afterwards. The order of steps matters: the change
 * has to fall between the page's load and the tap that relies on it, or there is no conflict to
 * see. Where a refusal must come before anything is sent, the count of planning requests proves
 * it.
 */
import { lineaPedidoDe } from '@tillora/demo-erp/packing/buscar'
import { iniciarCostes } from '@tillora/demo-erp/packing/costes'
import { ahora, haceMinutos } from '@tillora/demo-erp/packing/fechas'
import { asignar, planificacionEn, planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { searchField } from '../support/searchField'
import { cardIn, ESTUCHADO, handleOf, listOf, openPlanner, palletsOf, plannedAt } from './plannerPage'

const PLANNING = '/PlanificarPedidoEnPuntoPaletizado'

test('pallets that the floor has made meanwhile are not planned again', async ({ page, app, erp }) => {
  // Drags move the mouse to coordinates taken from bounding boxes, so both points have to lie
  // inside the viewport.
  await page.setViewportSize({ width: 1280, height: 2000 })
  const planner = await openPlanner({ page, app, erp })
  await planner.openLine(ESTUCHADO)
  const [north, spare] = [planner.region('Salida norte'), planner.region('Salida auxiliar')]
  const card = cardIn(north, 'A/5701-2')
  // Takes one pallet off the row at point 571 in the ERP alone. The page isn't told, so its card
  // goes on showing the old number.
  const finishPale = () => planificacionEn(erp.datos, 571, 57012)!.CantidadPalet--

  await expect(palletsOf(card)).toHaveText('4')
  finishPale()
  await planner.drag(handleOf(card), listOf(spare))
  await expect(app.dialog).toContainText('Palés: 4 → 3')
  await app.answer()
  await expect(palletsOf(card)).toHaveText('3')
  // The drag moved nothing: the three pallets that are left are still at 571, and the other point,
  // 573, has none.
  expect(plannedAt(erp, 57012)).toEqual({ 571: 3 })

  // Enough are left: what stays is reckoned from them.
  finishPale()
  // The card still says 3 while the ERP now holds 2. Sending 1 to the other point must leave 2 − 1
  // = 1 here; reckoned from the card it would be 2, one pallet too many.
  await planner.openDetails(card)
  await button(app.popup, 'Distribuir pedido').click()
  await planner.setPallets(1)
  await (await planner.choose(ESTUCHADO, 'Salida auxiliar')).click()
  await expect(palletsOf(card)).toHaveText('1')
  await expect(app.popup).toHaveCount(0)
  expect(plannedAt(erp, 57012)).toEqual({ 571: 1, 573: 1 })
})

test('pallets that another tablet has planned are not planned again', async ({ page, app, erp }) => {
  const planner = await openPlanner({ page, app, erp })
  const { pending, tick, action } = planner
  const card = cardIn(pending, 'A/5703-1')
  async function plan(pallets: number) {
    await planner.openDetails(card)
    await button(app.popup, 'Planificar').click()
    await planner.setPallets(pallets)
    await (await planner.choose(ESTUCHADO, 'Salida auxiliar')).click()
  }

  // The order line has five pallets and the card was loaded with all of them. With 2 taken here
  // and 2 planned below, 5 − 2 − 2 = 1 must remain on the card.
  planificar(erp.datos, 571, 57031, 2)
  await plan(2) // As three are left.
  await expect(palletsOf(card)).toHaveText('1')
  // Takes the last pallet, so the next attempt finds nothing to plan, although the card still
  // offers one.
  planificar(erp.datos, 571, 57031, 1)
  await plan(1)
  await expect(app.dialog).toContainText('Palés: 1 → 0')
  await app.answer()
  await expect(card).toHaveCount(0)
  await expect(app.popup).toHaveCount(0)
  expect(plannedAt(erp, 57031)).toEqual({ 571: 3, 573: 2 })
  // The one request is that of the first plan. The second attempt was stopped before anything went
  // out, which is why 573 keeps its 2.
  expect(erp.sent(PLANNING)).toHaveLength(1)

  await planner.settled()
  await tick('A/5703-2')
  await tick('A/5703-3')
  await planner.region('Criterios de planificación').getByLabel('Disponibilidad Stock por Familia').uncheck()
  await action('Proponer planificación').click()
  async function confirm() {
    await action('Confirmar planificación').click()
    await button(app.dialog, 'Confirmar').click()
  }
  const pendingLoads = () => erp.sent('/PlanificacionesPendientes')
  // Counted before the failure is set up, so that the poll below can wait for exactly two more
  // loads: the failed one and the one the page makes by itself.
  const loads = pendingLoads().length
  erp.fail({ path: '/PlanificacionesPendientes', status: 500, times: 1 })
  // Confirming reads the pending orders again first. That read fails here, so nothing may be
  // planned on the strength of the old list.
  await confirm()
  await expect(app.toasts).toContainText('ha respondido con un error')
  expect(erp.sent(PLANNING)).toHaveLength(1)

  // The page loads again by itself, and would drop a proposal that is planned by then.
  await expect.poll(pendingLoads).toHaveLength(loads + 2)
  planificar(erp.datos, 571, 57032, 12)
  await confirm()
  await expect(app.dialog.filter({ hasText: 'nada: A/5703-2' })).toBeVisible()
  // Answering drops the order that has nothing left and sends no planning. The proposal for
  // A/5703-3 survives and needs a confirmation of its own, hence (1/1) below.
  await app.answer()
  expect(erp.sent(PLANNING)).toHaveLength(1)
  await confirm()
  await expect(app.toasts).toContainText('Se han planificado todos los pedidos (1/1)')
  expect(plannedAt(erp, 57032)).toEqual({ 571: 12 })
  // Which point the proposal chose is left open; what counts is that the line was planned at a
  // single one.
  expect(Object.values(plannedAt(erp, 57033))).toHaveLength(1)
})

test('a proposal whose order has got a production order on another line is not planned twice', async ({
  page,
  app,
  erp,
}) => {
  const { pending, region, tick, tab, action } = await openPlanner({ page, app, erp })
  await region('Criterios de planificación').getByLabel('Disponibilidad Stock por Familia').uncheck()
  await tick('A/5703-2')
  await tick('A/5703-3')
  await action('Proponer planificación').click()
  async function confirm() {
    await action('Confirmar planificación').click()
    await button(app.dialog, 'Confirmar').click()
  }
  // Waits until the proposal stands, so that the change below falls between proposing and
  // confirming.
  await expect(app.screen.getByText('Pendiente planificar:')).toContainText('3')

  lineaPedidoDe(erp.datos, 57032).idOrdenProduccion = 57032
  // The twelve pallets go to a line and not to a point. That is why plannedAt stays empty at the
  // end, and the card among the orders with a production order has to show them.
  asignar(erp.datos, 57032, 157, 12)
  await confirm()
  await expect(app.dialog.filter({ hasText: 'nada: A/5703-2' })).toBeVisible()
  await app.answer()
  expect(erp.sent(PLANNING)).toEqual([])
  await confirm()
  await expect(app.toasts).toContainText('(1/1)')
  expect(plannedAt(erp, 57032)).toEqual({})
  await tab('Con orden').click()
  await expect(palletsOf(cardIn(pending, 'A/5703-2'))).toHaveText('12')
})

test('proposals are confirmed up to the first that another tablet has planned; the others stay', async ({
  page,
  app,
  erp,
}) => {
  const { region, pending, action } = await openPlanner({ page, app, erp })
  await region('Criterios de planificación').getByLabel('Disponibilidad Stock por Familia').uncheck()
  await pending.getByLabel('Seleccionar todos').check()
  await action('Proponer planificación').click()
  await action('Confirmar planificación').click()
  // Set before the tap, so that the first planning request is caught under way and the run can be
  // changed in its middle.
  const release = erp.hold({ path: PLANNING, times: 1 })
  await button(app.dialog, 'Confirmar').click()
  // Without this wait the other tablet might plan A/5703-2 before the run has begun, which is the
  // case of the tests above.
  await expect.poll(() => erp.sent(PLANNING)).toHaveLength(1)
  planificar(erp.datos, 571, 57032, 12)
  release()
  await expect(app.dialog.filter({ hasText: 'A/5703-2' })).toBeVisible()
  await app.answer()
  await expect(app.dialog).toContainText('(1/4)')
  await app.answer()
  await expect(app.screen.getByText('Pendiente planificar:')).toContainText('1')
  // The run stopped at the order that was taken: one of four went through, and no request was sent
  // for those behind it.
  expect(erp.sent(PLANNING)).toHaveLength(1)
  await action('Confirmar planificación').click()
  await button(app.dialog, 'Confirmar').click()
  await expect(app.toasts).toContainText('(1/1)')
  expect(plannedAt(erp, 57032)).toEqual({ 571: 12 })
})

test('a stop that ends while its form is open, and is listed no longer, can still be changed', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const stop = erp.datos.paradas.find(({ idLinea }) => idLinea === 57)!
  // The stop ends one minute from now. The page's clock is later moved on by two minutes, so for
  // the page it ended a minute ago while the form was open.
  Object.assign(stop, { FechaInicio: ahora(), FechaFin: haceMinutos(-1) })
  const planner = await openPlanner({ page, app, erp })
  await button(planner.region(ESTUCHADO), 'Ver más opciones de la línea').click()
  await button(app.popup, 'Gestionar paradas de la línea').click()
  await button(planner.popup('Gestionar paradas'), 'Editar la parada').click()
  const form = planner.popup('Modificar parada')
  await searchField(form, 'Motivo').replace('Avería')
  await page.clock.fastForward('02:00')
  const procedure = 'APPTILLORA_LineaProduccionPeriodosInactividadActivosXJornada'
  // Moving the page's clock doesn't move the ERP's, so an empty reply, given once, plays the list
  // of active stops without this one.
  erp.fail({ procedure, body: [], times: 1 })
  await form.getByRole('button', { name: /^Modificar parada/ }).click()
  await expect(form).toHaveCount(0)
  expect(stop.idMotivo).toBe(1)
})

test('what another tablet has done to a stop, or to the costs of an order, stands and shows', async ({
  page,
  app,
  erp,
}) => {
  const stop = erp.datos.paradas.find(({ idLinea }) => idLinea === 57)!
  stop.FechaInicio = ahora() // As seeded, the stop starts in two hours: maybe on the next working day.
  const planner = await openPlanner({ page, app, erp })
  await button(planner.region(ESTUCHADO), 'Ver más opciones de la línea').click()
  await button(app.popup, 'Gestionar paradas de la línea').click()
  const edit = button(planner.popup('Gestionar paradas'), 'Editar la parada')
  await edit.click()
  const form = planner.popup('Modificar parada')
  // Changed while the form is open. The user touches only the reason, so saving must not put the
  // form's older end date back over this one.
  stop.FechaFin = '2099-12-31T10:00:00'
  await searchField(form, 'Motivo').replace('Avería')
  await form.getByRole('button', { name: /^Modificar parada/ }).click()
  await expect(form).toHaveCount(0)
  expect(stop).toMatchObject({ FechaFin: '2099-12-31T10:00:00', idMotivo: 1 })

  // The same field: what is entered last stands.
  await edit.click()
  await searchField(form, 'Motivo').replace('Limpieza')
  stop.idMotivo = 3
  await form.getByRole('button', { name: /^Modificar parada/ }).click()
  await expect(form).toHaveCount(0)
  expect(stop.idMotivo).toBe(2)

  await edit.click()
  await searchField(form, 'Motivo').replace('Avería')
  // This time the stop itself is over, so the change can't be saved. The form stays open after the
  // notice and has to be closed by hand.
  stop.finalizada = true
  await form.getByRole('button', { name: /^Modificar parada/ }).click()
  await expect(app.dialog).toContainText('Ya no está en el ERP')
  await app.answer()
  await planner.close('Modificar parada')
  for (const title of ['Gestionar paradas', 'Detalles de la línea']) await planner.close(title)

  await planner.openLine(ESTUCHADO)
  await planner.openDetails(cardIn(planner.region('Salida norte'), 'A/5701-2'))
  // Started elsewhere after the details were opened, so the button to start the costs is still
  // there. Pressing it must end in showing them as started.
  iniciarCostes(erp.datos, 57012057)
  await button(app.popup, 'Iniciar costes de producción').click()
  await app.answer('Continuar')
  await expect(app.popup.getByRole('region', { name: 'Costes de producción' })).toContainText('Iniciados')
})
