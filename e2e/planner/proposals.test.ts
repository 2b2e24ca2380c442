/*
 * Runs the planner page against an ERP the tests control, following proposals from the ticked
 * orders to the pallets that end up planned. Requests are read back with `erp.sent`, stored
 * results with `plannedAt` or `erp.datos`, and faults are set with `erp.fail`, `erp.hold` or
 * `page.route` before the click that triggers the request. Most scenarios share the orders
 * A/5703-1, -2 and -3, whose ids are 57031, 57032 and 57033. A proposal belongs to one order at
 * one point, so the counters on the page can exceed the number of orders.
 */
import type { Planification, PlanningRequest } from '@tillora/common/production/planificador'
import { planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import {
  CALIBRADOR,
  cardIn,
  ESTUCHADO,
  openPlanner,
  palletsOf,
  plannedAt,
  PLANNER,
  plannerPage,
} from './plannerPage'

test('a proposal is made, restored, made again, changed and confirmed', async ({ page, app, erp }) => {
  const planner = await openPlanner({ page, app, erp })
  const { region, pending, action, popup } = planner
  const toPlan = app.screen.getByText('Pendiente planificar:')

  // Leaves the page with three open proposals: one for A/5703-1 and two for A/5703-2. A/5703-3 is
  // ticked as well but adds none, because the stock criterion is still on and it has no stock.
  // Waiting for the counter keeps later steps from running before the reply is shown.
  async function propose() {
    await pending.getByLabel('Seleccionar todos').check()
    await action('Proponer planificación').click()
    // The twelve pallets stand at two points, under one id.
    await expect(toPlan).toContainText('3')
  }

  await planner.tick('A/5703-3')
  await propose()
  const { PlanningOrders } = erp.sent('/ProponerPlanificaciones')[0]!.body as PlanningRequest
  expect(PlanningOrders.map(({ Id }) => Id)).toEqual([57033, 57031, 57032])
  await expect(region(CALIBRADOR)).toContainText('Propuestos planificación: 3')
  await button(app.screen, 'Mostrar incidencias de la propuesta de planificación').click()
  await expect(app.popup.locator('article strong')).toHaveText(['A/5703-3 - Sin existencias', 'A/5703-3'])
  await planner.close('Errores de propuesta')
  await action('Restaurar').click()
  await button(app.dialog, 'Confirmar').click()
  await expect(pending.getByRole('article')).toHaveCount(3)
  await expect(toPlan).toHaveCount(0)

  await propose()
  await planner.openLine(CALIBRADOR)
  await planner.openDetails(cardIn(region(CALIBRADOR), 'A/5703-1'))
  const details = popup('Detalle de la línea de pedido A/5703-1')
  // A/5703-1 has five pallets of 480 KG. Each round moves two of them to the other line, leaving 3
  // × 480 = 1.440 and then 1 × 480. Checking the weight at the end of a round also makes sure the
  // first change has landed before the second begins.
  for (const left of ['1.440', '480']) {
    await button(details, 'Cambiar planificación propuesta').click()
    await planner.setPallets(2)
    await (await planner.choose(ESTUCHADO, 'Salida auxiliar')).click()
    await expect(details).toContainText(`${left} KG`)
  }
  await planner.close('Detalle de la línea')

  // Proposals outlive the page.
  await app.pressBack()
  // The counter has to vanish first, which shows that the planner was really left before it is
  // opened again.
  await expect(toPlan).toHaveCount(0)
  await app.open(PLANNER)
  // Both moves of two pallets went to the same point, so they count as one proposal here, not two.
  await expect(region(ESTUCHADO)).toContainText('Propuestos planificación: 1')

  await action('Confirmar planificación').click()
  // Four proposals for two orders: A/5703-1 at points 11 and 573, A/5703-2 at 12 and 13.
  await expect(app.dialog).toContainText('se empezarán a planificar 4 pedidos propuestos')
  // The first reply is lost, the second proposal is refused.
  erp.fail({ path: '/PlanificarPedidoEnPuntoPaletizado', refusal: 'El punto está cerrado.', times: 1 })
  // With `afterWork` the ERP plans the pallets and only the reply goes missing, so this proposal
  // must count as planned and must not be sent twice. `times: 1` limits each fault to a single
  // request, and the remaining two proposals go through.
  erp.fail({ path: '/PlanificarPedidoEnPuntoPaletizado', afterWork: true, times: 1 })
  await button(app.dialog, 'Confirmar').click()
  await expect(toPlan).toHaveCount(0)
  // Six of the twelve pallets were placed at point 13; the refused six return to the pending
  // order.
  await expect(palletsOf(cardIn(pending, 'A/5703-2'))).toHaveText('6')
  // These are the rest of A/5703-2 and A/5703-3, which never got a proposal.
  await expect(pending.getByRole('article')).toHaveCount(2)
  // A repeated request after the lost reply would show up here as too many pallets. As it is, the
  // five of 57031 are split 1 and 4, and 57032 has only the half that was not refused.
  expect([plannedAt(erp, 57031), plannedAt(erp, 57032)]).toEqual([{ 11: 1, 573: 4 }, { 13: 6 }])
})

test('an order that is refused when all are confirmed is in sight afterwards', async ({ page, app, erp }) => {
  const { region, pending, action } = await openPlanner({ page, app, erp })
  // Without this criterion A/5703-3 can be proposed despite its missing stock, so all the orders
  // leave the pending list and the refused one is the only card to come back.
  await region('Criterios de planificación').getByLabel('Disponibilidad Stock por Familia').uncheck()
  await pending.getByLabel('Seleccionar todos').check()
  // A look at the calendar costs no ticks.
  const day = app.screen.getByLabel('Fecha Producción')
  // `parseInt` keeps just the leading digits of the date shown, so the day picked is the one
  // already set. The ticks made above must survive that.
  await pickDay(day, parseInt(await day.inputValue()))
  await action('Proponer planificación').click()
  await action('Confirmar planificación').click()
  erp.fail({ path: '/PlanificarPedidoEnPuntoPaletizado', refusal: 'El punto está cerrado.', times: 1 })
  await button(app.dialog, 'Confirmar').click()
  // Which order is sent first is not fixed here, hence `\d` in place of a certain line number.
  await expect(app.toasts).toContainText(/5703-\d no ha podido ser planificado\. El punto está cerrado/)
  await expect(pending.getByRole('article')).toHaveText([/5703-/])
})

test('without a network the confirmation stops, and what is left stays proposed', async ({
  page,
  app,
  erp,
}) => {
  const { tick, action } = await openPlanner({ page, app, erp })
  await tick('A/5703-1')
  await tick('A/5703-2')
  await action('Proponer planificación').click()
  const toPlan = app.screen.getByText('Pendiente planificar:')
  await expect(toPlan).toContainText('3')
  await action('Confirmar planificación').click()
  // The first request reaches the ERP and its reply is fetched before the network goes. Going
  // offline ahead of `fulfill` matters: once the page has its reply it may send the next proposal,
  // which must already fail. The outcome is one planned out of three, with two still proposed.
  await page.route('**/PlanificarPedidoEnPuntoPaletizado*', async route => {
    const response = await route.fetch()
    await page.context().setOffline(true)
    await route.fulfill({ response })
  })
  await button(app.dialog, 'Confirmar').click()
  await expect(app.dialog.filter({ hasText: 'No se han planificado todos los pedidos (1/3)' })).toBeVisible()
  await app.answer()
  await expect(toPlan).toContainText('2')
})

test('an order that was not placed is no longer ticked', async ({ page, app, erp }) => {
  const { region, pending, openLine, tick, action } = await openPlanner({ page, app, erp })
  await openLine(ESTUCHADO)
  // A/5703-3 is the order that finds no place, since the stock criterion stays on. Its tick is the
  // one that could be left behind after "Restaurar".
  await tick('A/5703-3')
  await tick('A/5703-1')
  await action('Proponer planificación').click()
  await expect(region(ESTUCHADO).getByRole('heading')).toHaveCount(0)
  await action('Restaurar').click()
  await button(app.dialog, 'Confirmar').click()
  await expect(pending.getByRole('article')).toHaveCount(3)
  await expect(pending.getByRole('checkbox', { checked: true })).toHaveCount(0)
})

test('the line that a proposal is for comes into view', async ({ page, app, erp }) => {
  await app.open(PLANNER)
  const { region, settled, tick, action } = plannerPage({ page, app, erp })
  await region('Mesas de níspero').scrollIntoViewIfNeeded()
  // Makes sure the line starts out of sight; otherwise the last check would pass without any
  // scrolling.
  await expect(region(CALIBRADOR)).not.toBeInViewport()
  await settled()
  await tick('A/2184-2')
  await action('Proponer planificación').click()
  await expect(region(CALIBRADOR).getByText('Propuestos planificación: 1')).toBeInViewport()
})

test('a proposal whose pallets are planned elsewhere while it waits is dropped', async ({
  page,
  app,
  erp,
}) => {
  const { tick, action } = await openPlanner({ page, app, erp })
  const toPlan = app.screen.getByText('Pendiente planificar:')
  await tick('A/5703-1')
  await tick('A/5703-2')
  await action('Proponer planificación').click()
  await expect(toPlan).toContainText('3')

  await app.pressBack()
  await expect(toPlan).toHaveCount(0)
  // Plans two of the five pallets of 57031 straight in the ERP's data, while the planner is
  // closed. The waiting proposal for all five no longer fits and is dropped on return, which
  // leaves the two for A/5703-2.
  planificar(erp.datos, 573, 57031, 2)
  await app.open(PLANNER)
  await expect(app.toasts).toContainText('Se han descartado las propuestas')
  await expect(toPlan).toContainText('2')
})

test('all are planned where only the proposals have their output parts numbered', async ({
  page,
  app,
  erp,
}) => {
  // Gives each proposal in the reply its own output part number, 900, 901 and 902, while the ERP's
  // stored data stay as they were. The route has to be in place before the proposal is asked for.
  await page.route('**/ProponerPlanificaciones', async route => {
    const response = await route.fetch()
    const json = (await response.json()) as { Tag: { SuccessfulPlans: Planification[] } }
    for (const [n, plan] of json.Tag.SuccessfulPlans.entries())
      plan.ParteProduccionPrevistoSalida!.Id = 900 + n
    await route.fulfill({ response, json })
  })
  const { tick, action } = await openPlanner({ page, app, erp })
  await tick('A/5703-1')
  await tick('A/5703-2')
  await action('Proponer planificación').click()
  await action('Confirmar planificación').click()
  await button(app.dialog, 'Confirmar').click()
  await expect(app.toasts).toContainText('(3/3)')
  expect([plannedAt(erp, 57031), plannedAt(erp, 57032)]).toEqual([{ 11: 5 }, { 12: 6, 13: 6 }])
})

test('after a lost reply the other proposals are planned, as far as the ERP still has their pallets', async ({
  page,
  app,
  erp,
}) => {
  const path = '/PlanificarPedidoEnPuntoPaletizado'
  const { region, pending, tick, action } = await openPlanner({ page, app, erp })
  await region('Criterios de planificación').getByLabel('Disponibilidad Stock por Familia').uncheck()
  // Waits only until the confirmation dialog is gone, not until the orders are planned, so a
  // caller can step in while a request is still held.
  async function proposeAndConfirm() {
    await action('Proponer planificación').click()
    await action('Confirmar planificación').click()
    await button(app.dialog, 'Confirmar').click()
    await expect(app.dialog).toBeHidden()
  }

  await tick('A/5703-1')
  await tick('A/5703-3')
  // The held request does its work in the ERP and is answered with a 500 on release. That leaves
  // time to change the other order's pallets in between.
  const release = erp.hold({ path, status: 500, afterWork: true, times: 1 })
  await proposeAndConfirm()
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  // Either order may be sent first, so the one still waiting is worked out from the request
  // itself. Query values are strings, which is why the comparison is with '57031'.
  const other = erp.sent(path)[0]!.query.idLineaPedido === '57031' ? 57033 : 57031
  const { pales } = erp.datos.lineasPedido.find(({ Id }) => Id === other)!
  // Takes every pallet of the waiting order, so its proposal shrinks from `pales` to 0 and only
  // one of the two can be planned by the page.
  planificar(erp.datos, 571, other, pales)
  release()
  await expect(app.dialog).toContainText(`Palés: ${pales} → 0`)
  await app.answer()
  await expect(app.dialog).toContainText('(1/2)')
  await app.answer()
  await expect(pending.getByRole('article')).toHaveText([/5703-2/])
  // Only the plan made directly at point 571 exists; the page has added nothing to it.
  expect(plannedAt(erp, other)).toEqual({ 571: pales })

  // The order's twelve pallets are proposed at two points.
  await tick('A/5703-2')
  // Here the lost reply concerns one half of an order whose other half is still to be sent. Both
  // halves must be planned once each, giving 6 and 6 at whichever points were proposed.
  erp.fail({ path, afterWork: true, times: 1 })
  await proposeAndConfirm()
  await expect(app.toasts).toContainText('(2/2)')
  await expect(cardIn(pending, 'A/5703-2')).toHaveCount(0)
  expect(Object.values(plannedAt(erp, 57032))).toEqual([6, 6])
})

test('criteria, their order, weights and priorities steer the proposal', async ({ page, app, erp }) => {
  const planner = await openPlanner({ page, app, erp })
  const criteria = planner.region('Criterios de planificación')
  // A function, so that the priorities are read at the time of the call and not before the
  // changes.
  const priorities = () =>
    erp.datos.prioridades.map(fila => `${fila.TipoEntidad}/${fila.idEntidad}: ${fila.Prioridad}`)

  const countries = searchField(criteria, 'Prioridad País destino')
  await countries.press('Buscar')
  await expect(countries.rows.first()).toContainText(/Francia\s*20/)
  const spain = countries.rows.filter({ hasText: 'España' })
  await spain.getByRole('button').click()
  await planner.answerPrompt('100')
  await expect(app.toasts).toContainText('La prioridad no puede ser superior a 99')
  await spain.getByRole('button').click()
  // Decimals are cut off, not rounded: 12.9 becomes 12.
  await planner.answerPrompt('12.9')
  await expect(spain.getByRole('button')).toHaveText('12')
  // Setting a priority must not select the country as well.
  await expect(spain.getByRole('checkbox')).not.toBeChecked()
  await app.pressBack()
  await searchField(criteria, 'Prioridad Cliente').search('Duart')
  await expect(button(criteria, 'Quitar')).toBeVisible()
  await criteria.getByLabel('Disponibilidad Stock por Familia').uncheck()

  await button(criteria, 'Configuración').click()
  const list = (name: string) => app.popup.getByRole('region', { name })
  // Looked up anew at each use, so `nth(1)` names the dragged criterion before the drop and its
  // successor afterwards.
  const applied = list('Selección y ordenación').getByRole('listitem')
  await applied.first().getByRole('button').click()
  // Typed with a decimal comma; the request further down carries it as the number 0.5.
  await planner.answerPrompt('0,5')
  await planner.drag(applied.nth(1).locator('span'), list('Otros criterios no aplicables').getByRole('list'))
  await expect(applied.nth(1)).toContainText('2. Prioridad País destino')

  await button(app.popup, 'Gestión de prioridades').click()
  await searchField(app.popup, 'Tipo de entidad').search('País')
  const rows = planner.popup('Gestión de prioridades').getByRole('listitem')
  await expect(rows.nth(1)).toContainText(/España\s*12/)
  const entities = searchField(planner.popup('Gestión de prioridades'), 'Entidad')
  await entities.press('Buscar')
  for (const name of ['Francia', 'España', 'Alemania']) await entities.rows.filter({ hasText: name }).click()
  await entities.list.locator('.button-fill').click()
  await button(app.popup, 'Modificar para todos').click()
  // Counts the loads so far and holds the next one, so that the list can be looked at between
  // saving and reloading. The three rows must stay in place meanwhile instead of being emptied.
  const loads = erp.sent('APPTILLORA_Paises').length
  const release = erp.hold({ procedure: 'APPTILLORA_Paises' })
  await planner.answerPrompt('20')
  await expect.poll(() => erp.sent('APPTILLORA_Paises')).toHaveLength(loads + 1)
  await expect(rows, 'which stay where they were scrolled to').toHaveCount(3)
  release()
  await expect(rows).toHaveText([/Alemania\s*20/, /España\s*20/, /Francia\s*20/])
  expect(erp.sent('/SaveProductionPriorityEntity')).toHaveLength(3)
  expect(priorities()).toEqual(expect.arrayContaining(['2/1: 20', '2/2: 20', '2/3: 20']))
  await planner.close('Gestión de prioridades')

  // With the model removed, closing the popup falls back to the linear one, which is sent below as
  // `Model` 2.
  await searchField(app.popup, 'Modelo').press('Quitar')
  await planner.close('Criterios de planificación')
  await expect(app.toasts).toContainText('Se ha seleccionado automáticamente "Modelo de programación lineal"')

  await planner.tick('A/5703-3')
  await planner.action('Proponer planificación').click()
  await planner.openLine(CALIBRADOR)
  await planner.openDetails(cardIn(planner.region(CALIBRADOR), 'A/5703-3'))
  await button(app.popup, 'Distribución de la prioridad de la propuesta de planificación').click()
  await expect(app.popup.getByRole('row').nth(1).getByRole('cell')).toHaveText([
    '1',
    'Prioridad Cliente',
    '2,5',
    '33,33%',
  ])

  const { Criteria, Model } = erp.sent('/ProponerPlanificaciones')[0]!.body as PlanningRequest
  expect(Model).toBe(2)
  // Each pair is place and type. The missing 6 shows that a criterion left out of the request
  // keeps its place in the numbering.
  expect(Criteria.map(({ Type, Order }) => `${Order}:${Type}`).join(' ')).toBe(
    '1:1 2:3 3:4 4:6 5:7 7:9 8:10 9:12',
  )
  expect(Criteria[0]).toMatchObject({ Name: 'Prioridad Cliente', Weight: 0.5, Value: [{ Id: 4 }] })
  expect(Criteria[2]).not.toHaveProperty('Value')
})

test('a criterion stays in sight while it is typed into with the keyboard open', async ({
  page,
  app,
  erp,
}) => {
  const { region } = await openPlanner({ page, app, erp })
  for (const name of ['Prioridad Cliente', 'Prioridad Certificación']) {
    const { input } = searchField(region('Criterios de planificación'), name)
    await page.setViewportSize({ width: 1280, height: 800 })
    await input.click()
    // Shrinking the height from 800 to 430 imitates the keyboard opening. Each round starts again
    // at full height, and `ratio: 1` asks for the whole field to be visible.
    await page.setViewportSize({ width: 1280, height: 430 })
    await expect(input).toBeInViewport({ ratio: 1 })
  }
})
