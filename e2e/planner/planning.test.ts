/*
 * Drives the planner screen against the demo ERP and checks each step twice where it can: on the
 * cards, and in what the ERP holds or was sent. openPlanner trims the data, opens the page and
 * hands back the gestures that the tests combine. Data that the first load must contain is changed
 * before that call; data that is to differ from the screen is changed after it. Replies are
 * scripted with erp.fail and erp.hold ahead of the tap that triggers them. Steps within a test
 * build on one another, and so do their request counts.
 */
import type { Planification } from '@tillora/common/production/planificador'
import { planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { slide } from '../support/slide'
import {
  CALIBRADOR,
  cardIn,
  DRAG_TICK,
  ESTUCHADO,
  handleOf,
  listOf,
  openPlanner,
  palletsOf,
  plannedAt,
  PLANNER,
} from './plannerPage'

test.describe('on a screen high enough for a whole line', () => {
  // The mouse is moved to page coordinates, so the points of an open line have to be within the
  // viewport together for a drag to reach them.
  test.use({ viewport: { width: 1280, height: 2000 } })

  test('orders are dragged onto a point, within it, to another one and back', async ({ page, app, erp }) => {
    const { region, pending, drag, openLine, openDetails, tab } = await openPlanner({ page, app, erp })
    await expect(region(ESTUCHADO)).toContainText('Planificados: 7')
    // A line that is still closed shows its count without having loaded its plannings; these are
    // asked for once it is opened.
    expect(erp.sent('/PlanificacionesXLineasProduccion')).toEqual([])
    await openLine(ESTUCHADO)
    const [north, spare] = [region('Salida norte'), region('Salida auxiliar')]

    // Part of the order has a pallet in progress at the other point.
    await expect(handleOf(cardIn(region('Salida sur'), 'A/5701-1'))).toHaveCount(0)

    await drag(handleOf(cardIn(pending, 'A/5703-1')), listOf(spare))
    await expect(palletsOf(cardIn(spare, 'A/5703-1'))).toHaveText('5')
    await expect(cardIn(pending, 'A/5703-1')).toHaveCount(0)
    // Order lines are counted, not pallets: the five pallets of A/5703-1 add one to the seven.
    await expect(region(ESTUCHADO)).toContainText('Planificados: 8')

    // The floor may be shown only today's orders.
    erp.fail({ path: '/PedidosPlanificadosPuntoDePaletizado', refusal: 'Ninguno para hoy.' })
    // The card is held over the top of the second one, so it takes that place and moves from third
    // to second. The refused list of the floor must not get in the way of the new order.
    await drag(handleOf(cardIn(north, 'A/5702-1')), north.getByRole('article').nth(1))
    await expect(north.getByRole('article')).toHaveText([/5701-1/, /5702-1/, /5701-2/])

    // Not unplanned, so not planned again.
    erp.fail({ path: '/EliminarPedidoPlanificadoEnPuntoPaletizado', refusal: 'Está bloqueado.', times: 1 })
    // Moving between points means unplanning at the old one before planning at the new one. The
    // first half is refused here, so the second must not follow and all 4 pallets stay at 571.
    await drag(handleOf(cardIn(north, 'A/5701-2')), listOf(spare))
    await expect(app.toasts).toContainText('Está bloqueado.')
    await expect(cardIn(north, 'A/5701-2')).toBeVisible()
    expect(plannedAt(erp, 57012)).toEqual({ 571: 4 })

    // The refusal held for one request, so the same drag now goes through and the 4 pallets change
    // from 571 to 573.
    await drag(handleOf(cardIn(north, 'A/5701-2')), listOf(spare))
    await expect(cardIn(spare, 'A/5701-2')).toBeVisible()
    expect(plannedAt(erp, 57012)).toEqual({ 573: 4 })

    // The order has a production order, so it comes back under that tab, which then counts three.
    await drag(handleOf(cardIn(spare, 'A/5701-2')), listOf(pending))
    await expect(tab('Con orden')).toContainText('3')
    await tab('Con orden').click()
    await expect(cardIn(pending, 'A/5701-2')).toContainText(ESTUCHADO)
    expect(plannedAt(erp, 57012)).toEqual({})

    await drag(handleOf(cardIn(pending, 'A/5704-2')), listOf(spare))
    await expect(app.toasts).toContainText(`debe planificarse en la línea "${CALIBRADOR}"`)
    await tab('Sin orden').click()
    // A closed line has no list to drop the card into, so the user is asked to open it first.
    await drag(handleOf(cardIn(pending, 'A/5703-2')), region(CALIBRADOR))
    await expect(app.toasts).toContainText('Abra la línea')
    await tab('Con orden').click()
    // Across a point that would take it, but released beside all.
    await drag(handleOf(cardIn(pending, 'A/5704-1')), listOf(spare), region('Acciones'))
    // The two are A/5703-1 and the second attempt with A/5701-2. Reordering, the refused
    // unplanning and the drops that the page itself turned down sent none.
    expect(erp.sent('/PlanificarPedidoEnPuntoPaletizado')).toHaveLength(2)
    // The first click after a card has been put back counts.
    await drag(handleOf(cardIn(pending, 'A/5704-1')), region(CALIBRADOR))
    await openDetails(cardIn(pending, 'A/5704-1'))
    await button(app.popup, 'Cerrar').click()

    // Planned, but neither a usable reply nor the reload arrives: the old card must not be planned again.
    const planning = { path: '/PlanificarPedidoEnPuntoPaletizado', status: 500, afterWork: true, times: 1 }
    // Held as well as failed: the ERP does the planning, but its reply waits until the failures of
    // the reloads below are in place.
    const endPlanning = erp.hold(planning)
    await drag(handleOf(cardIn(pending, 'A/5704-1')), listOf(spare))
    await expect.poll(() => erp.sent('/PlanificarPedidoEnPuntoPaletizado')).toHaveLength(3)
    const reloads = () => erp.sent('/PlanificacionesPendientes').length
    const before = reloads()
    // Two failures, so that the reload after the lost reply and the next attempt both come to
    // nothing and the page is left with its old list.
    erp.fail({ path: '/PlanificacionesPendientes', status: 500, times: 2 })
    endPlanning()
    await expect.poll(reloads).toBe(before + 2)
    await expect(cardIn(spare, 'A/5704-1')).toBeVisible()
    // The old list may still offer what has just been planned, so its cards can't be used until a
    // load succeeds.
    await expect(pending.locator('article:not([inert])')).toHaveCount(0)
    await button(pending, 'Reintentar').click()
    // Three orders were under this tab; the fresh list lacks A/5704-1, which proves that it was
    // planned. Its 5 pallets are at 573 once, not twice.
    await expect(pending.getByRole('article')).toHaveCount(2)
    expect(plannedAt(erp, 57041)).toEqual({ 573: 5 })
  })

  test('after a card has been put back, the next drag takes the one under the pointer', async ({
    page,
    app,
    erp,
  }) => {
    const { region, pending, drag, openLine, openDetails, setPallets, choose } = await openPlanner({
      page,
      app,
      erp,
    })
    await openLine(ESTUCHADO)
    const north = region('Salida norte')
    // Changed after the page has loaded: the card says 3 and the ERP holds 2, so the drag ends in
    // a notice and the card is put back where it was.
    erp.datos.planificaciones.find(({ idLineaPedido }) => idLineaPedido === 57021)!.CantidadPalet--
    await drag(handleOf(cardIn(north, 'A/5702-1')), listOf(region('Salida auxiliar')))
    await expect(app.dialog).toContainText('Palés: 3 → 2')
    await app.answer()

    await openDetails(cardIn(pending, 'A/5703-1'))
    await button(app.popup, 'Planificar').click()
    await setPallets(2)
    // choose gives back the confirming button and doesn't press it, hence the inner await before
    // the click.
    await (await choose(ESTUCHADO, 'Salida norte')).click()
    await expect(app.toasts).toContainText('planificado correctamente · A/5703-1 · Palés: 2 · Salida norte')
    // The card to go is the one just planned. Had the drag kept hold of the card put back earlier,
    // A/5702-1 would be unplanned instead; the last check shows its 2 pallets still in place.
    await drag(handleOf(cardIn(north, 'A/5703-1')), listOf(pending))
    await expect(app.toasts).toContainText('desplanificado correctamente · A/5703-1')
    expect([plannedAt(erp, 57021), plannedAt(erp, 57031)]).toEqual([{ 571: 2 }, {}])
  })

  test('more pallets of the order in production leave it in its place', async ({ page, app, erp }) => {
    // Raised before the page loads, so that A/5701-1 has pallets waiting in the pending column
    // while others of it are already in production at the point.
    erp.datos.lineasPedido.find(({ Id }) => Id === 57011)!.pales += 3
    const { region, pending, drag, openLine } = await openPlanner({ page, app, erp })
    await openLine(ESTUCHADO)
    const cards = region('Salida norte').getByRole('article')
    // Dropped on the third card, yet the order stays first: the pallets join the card that is in
    // production, which adds up to 7, and the sequence doesn't change.
    await drag(handleOf(cardIn(pending, 'A/5701-1')), cards.nth(2))
    await expect(palletsOf(cards.first())).toHaveText('7')
    await expect(cards).toHaveText([/5701-1/, /5701-2/, /5702-1/])
  })

  test('what stays at a point keeps its place, and an order left at no point is named', async ({
    page,
    app,
    erp,
  }) => {
    const planner = await openPlanner({ page, app, erp })
    await planner.openLine(ESTUCHADO)
    const [north, spare] = [planner.region('Salida norte'), planner.region('Salida auxiliar')]
    const card = cardIn(north, 'A/5701-2')
    await planner.openDetails(card)
    await button(app.popup, 'Distribuir pedido').click()
    await planner.setPallets(1)
    // The ERP carries out the work but the reply fails, for up to two requests. The page has to go
    // by what the ERP then holds rather than take the order for unplanned.
    erp.fail({ path: '/PlanificarPedidoEnPuntoPaletizado', afterWork: true, times: 2 })
    await (await planner.choose(ESTUCHADO, 'Salida auxiliar')).click()
    await expect(palletsOf(cardIn(spare, 'A/5701-2'))).toHaveText('1')
    // The order that was divided keeps its second place, though some of its pallets have gone to
    // the other point.
    await expect(north.getByRole('article')).toHaveText([/5701-1/, /5701-2/, /5702-1/])

    // Only planning is refused, so the unplanning before it succeeds. The pallets have then left
    // one point without reaching the other, and the notice must name the order so that it isn't
    // lost from sight.
    erp.fail({ path: '/PlanificarPedidoEnPuntoPaletizado', refusal: 'Está cerrado.', times: 1 })
    await planner.drag(handleOf(card), listOf(spare))
    await expect(app.dialog).toContainText(
      /Está cerrado\..*A\/5701-2 \(.*\) puede haber quedado sin planificar/s,
    )
    await app.answer()
    await expect(card).toHaveCount(0)
  })

  test('a point takes a card on its name, and the pending column on its notice', async ({
    page,
    app,
    erp,
  }) => {
    // With these two orders out of the way nothing is pending, so the column shows its notice and
    // has no card to aim at.
    for (const pedido of erp.datos.pedidos) if ([5703, 5704].includes(pedido.Numero)) pedido.EstadoPedido = 0
    const { region, pending, drag, openLine } = await openPlanner({ page, app, erp })
    await openLine(ESTUCHADO)
    const [north, spare] = [region('Salida norte'), region('Salida auxiliar')]

    // The drop is on the point's name, above its list, and must count as a drop on the point.
    await drag(handleOf(cardIn(north, 'A/5702-1')), spare.getByRole('heading'))
    await expect(cardIn(spare, 'A/5702-1')).toBeVisible()
    await drag(handleOf(cardIn(spare, 'A/5702-1')), pending.getByText('No hay pedidos pendientes'))
    await expect(cardIn(pending, 'A/5702-1')).toBeVisible()
    await expect(spare.getByRole('article')).toHaveCount(0)
    // The column is emptied again, this time by dragging its last card away.
    await drag(handleOf(cardIn(pending, 'A/5702-1')), listOf(spare))
    await expect(cardIn(spare, 'A/5702-1')).toBeVisible()
    await expect(pending.getByRole('article')).toHaveCount(0)
  })

  test('a card lands at the point that it is held over', async ({ page, app, erp }) => {
    // Leaves the middle point empty, so the first card has to land in a list that holds nothing.
    erp.datos.planificaciones = erp.datos.planificaciones.filter(({ idPunto }) => idPunto !== 572)
    const { region, pending, pickUp, holdOver, letGo, openLine } = await openPlanner({ page, app, erp })
    await openLine(ESTUCHADO)
    const points = ['Salida norte', 'Salida sur', 'Salida auxiliar'].map(region)
    // The number is the index of the target point; the card passes over the one above it first. In
    // the second round that is the middle point, whose first card is the one just dropped there.
    for (const [n, pedido] of [
      [1, 'A/5703-1'],
      [2, 'A/5703-3'],
    ] as const) {
      // The gestures are made one by one, because drag holds over each target twice to make up for
      // cards that shift. Held once, a point that moved would be missed and the test would fail.
      await pickUp(handleOf(cardIn(pending, pedido)))
      // The point above must not move the next one when the card leaves it.
      await holdOver(points[n - 1]!.getByRole('article').first())
      await holdOver(listOf(points[n]!))
      await letGo()
      await expect(cardIn(points[n]!, pedido)).toBeVisible()
    }
  })
})

test('a long day fills a large screen, and stays where it is scrolled to', async ({ page, app, erp }) => {
  await page.setViewportSize({ width: 1920, height: 1200 })
  const model = erp.datos.lineasPedido.find(({ Id }) => Id === 57031)!
  // The order has three lines of its own; 57 copies, numbered 4 to 60, bring the column to 60
  // cards.
  for (let Orden = 4; Orden <= 60; Orden++)
    erp.datos.lineasPedido.push({ ...model, Id: 5703000 + Orden, Orden })
  const { pending, action, settled } = await openPlanner({ page, app, erp })

  // Cards are added as the column is scrolled, so the last one present is brought into view again
  // and again until all 60 are there.
  await expect(async () => {
    await pending.getByRole('article').last().scrollIntoViewIfNeeded()
    expect(await pending.getByRole('article').count()).toBe(60)
  }).toPass({ intervals: [50] })
  await cardIn(pending, 'A/5703-60').scrollIntoViewIfNeeded()
  await action('Refrescar').click()
  await settled()
  // Refreshing must neither cut the column back to its first cards nor jump to the top; either
  // would take the last card out of view.
  await expect(cardIn(pending, 'A/5703-60')).toBeInViewport()
})

test('a long line that could not be loaded again says so wherever it is scrolled to', async ({
  page,
  app,
  erp,
}) => {
  const { region, openLine, openDetails } = await openPlanner({ page, app, erp })
  await openLine(ESTUCHADO)
  const line = region(ESTUCHADO)
  const last = cardIn(line, 'A/5702-3')
  await openDetails(last)
  // Set once the line is open and its first load is over, so it hits the reload that follows the
  // unplanning.
  erp.fail({ path: '/PlanificacionesXLineasProduccion', status: 500, times: 1 })
  await button(app.popup, 'Desplanificar').click()
  await app.answer('Continuar')
  await expect(line.getByText('No se han podido cargar los datos')).toBeInViewport()
  // The card is still shown because the list is the old one. Both it and the message are in view,
  // so the message doesn't depend on scrolling to the top.
  await expect(last).toBeInViewport()
  await button(line, 'Reintentar').click()
  // The unplanning itself had worked; the retry merely brings the list up to date.
  await expect(last).toHaveCount(0)
})

test('a card moves up by one place at the upper edge of a long column', async ({ page, app, erp }) => {
  const model = erp.datos.lineasPedido.find(({ Id }) => Id === 57031)!
  // Eight extra lines, 4 to 11, each with one pallet at the same point, make a column longer than
  // the screen.
  for (let Orden = 4; Orden < 12; Orden++) {
    erp.datos.lineasPedido.push({ ...model, Id: 5703000 + Orden, Orden })
    planificar(erp.datos, 573, 5703000 + Orden, 1)
  }
  const { region, openLine, pickUp, holdOver, letGo, settled } = await openPlanner({ page, app, erp })
  await openLine(ESTUCHADO)
  await settled()
  const cards = region('Salida auxiliar').getByRole('article')
  // Brings the fourth card, number 7, to the upper edge. The fifth, number 8, is then lifted over
  // it, close to where scrolling would set in.
  await cards.nth(3).evaluate(card => card.scrollIntoView())
  const scrolled = () => app.screen.locator('.production-lines').evaluate(({ scrollTop }) => scrollTop)
  const before = await scrolled()
  await pickUp(handleOf(cards.nth(4)))
  await holdOver(cards.nth(3).getByText('Estuche de 4 kg'))
  // Being held near the edge must not scroll the column, or the card would end up more than one
  // place higher.
  expect(await scrolled()).toBe(before)
  await letGo()
  // Numbers 7 and 8 have changed places, and the rest are as they were.
  await expect(cards).toHaveText([/-4 /, /-5 /, /-6 /, /-8 /, /-7 /, /-9 /, /-10 /, /-11 /])

  // Pushed on beyond the column, it scrolls there.
  await pickUp(handleOf(cards.nth(4)))
  await holdOver(region('Planificación en líneas').getByRole('heading').first())
  await expect.poll(scrolled).toBe(0)
  // Back from its lower edge, the column stands still.
  await page.mouse.move(60, 740)
  // Near the lower edge the column must start to move before the pointer goes back, or standing
  // still afterwards would prove nothing.
  await expect.poll(scrolled).toBeGreaterThan(0)
  await page.mouse.move(60, 480)
  // Read once the pointer is away from the edge. The lists look at the pointer on a timer, so the
  // wait after it gives them time to scroll on if they were going to.
  const rested = await scrolled()
  await page.evaluate(DRAG_TICK)
  expect(await scrolled()).toBe(rested)
  await page.mouse.move(60, page.viewportSize()!.height - 5)
  await expect(cards.last()).toBeInViewport()
  await letGo()
})

test('a finger presses a handle to move a planned order, and only scrolls by swiping over it', async ({
  page,
  app,
  erp,
}) => {
  const { region, openLine, settled } = await openPlanner({ page, app, erp })
  await openLine(ESTUCHADO)
  const north = region('Salida norte')
  const grip = handleOf(cardIn(north, 'A/5702-1'))

  await settled()
  const scrolled = () => app.screen.locator('.production-lines').evaluate(({ scrollTop }) => scrollTop)
  const before = await scrolled()
  // This slide must not pick the card up: no dragged card appears, and the lines scroll instead.
  // It ends when the returned function is called.
  const lift = await slide(page, grip, -130, false)
  await expect(page.locator('.sortable-drag')).toHaveCount(0)
  await lift()
  await expect.poll(scrolled).toBeGreaterThan(before)

  await settled()
  // The same distance over the same handle, now with the press that picks the card up.
  const drop = await slide(page, grip, -130)
  // Checked before the finger is lifted: the card already shows its new place while it is held.
  await expect(north.getByRole('article').nth(1)).toContainText('5702-1')
  await drop()
  await expect(north.getByRole('article')).toHaveText([/5701-1/, /5702-1/, /5701-2/])
  // One request for the two gestures, so the swipe changed no order.
  expect(erp.sent('/CambiarOrdenPedidosPlanificados')).toHaveLength(1)
})

test('stock that lies in hundreds of places opens with the first of them, and scrolls to the last', async ({
  page,
  app,
  erp,
}) => {
  const { pending, popup, openDetails } = await openPlanner({ page, app, erp })
  const CantidadesPorArticulo = Array.from({ length: 400 }, (_, index) => {
    const Ubicacion = { Id: index + 1, Nombre: `Hueco ${index + 1}` }
    return { Id: index + 1, Cantidad: 840, Ubicacion }
  })
  // No failure is meant here: the body simply takes the place of the ERP's own reply, with 400
  // places of 840 each.
  erp.fail({ procedure: 'APPTILLORA_ExistenciasProductos', body: [{ CantidadesPorArticulo }] })
  await openDetails(cardIn(pending, 'A/5703-1'))
  await button(app.popup, 'Ver existencias actuales').click()

  const places = popup('Existencias actuales').getByRole('region', { name: /^Hueco/ })
  await expect(places.first()).toBeVisible()
  // A bound rather than an exact number, since how many are drawn at first may depend on the
  // screen; what matters is that it isn't all 400.
  expect(await places.count()).toBeLessThan(100)
  await expect(async () => {
    await places.last().scrollIntoViewIfNeeded()
    // The short timeout makes a pass give up quickly and scroll again. With the usual one, each
    // pass would wait long for a name that comes only after more scrolling.
    await expect(places.last()).toHaveAccessibleName('Hueco 400', { timeout: 50 })
  }).toPass({ intervals: [50] })
})

test('a pending order is read, divided, released, distributed and planned', async ({ page, app, erp }) => {
  const planner = await openPlanner({ page, app, erp })
  const { pending, popup, openDetails, tab } = planner

  await openDetails(cardIn(pending, 'A/5703-1'))
  await expect(app.popup).toContainText('OC-9110')
  // This order has no production order yet, so there is nothing to release. The button works
  // further down for A/5704-1, which has one.
  await expect(button(app.popup, 'Liberar palés pendientes')).toBeDisabled()
  await button(app.popup, 'Histórico de tiempos').click()
  await expect(app.popup.getByRole('row').nth(1).getByRole('cell')).toHaveText([
    '1',
    ESTUCHADO,
    '4',
    '01:49 h.',
    '82,5',
  ])

  const stock = popup('Existencias actuales')
  await button(app.popup, 'Ver existencias actuales').click()
  await expect(stock.getByRole('note')).toContainText('Se necesitan 2.400 kg y hay 1.835 kg disponibles')
  await expect(stock.locator('.is-done')).toHaveText(['3.000'])
  await expect(stock.locator('.is-stop')).toHaveText(['1.500', '0'])
  await planner.close('Existencias actuales')

  // Unknown stock is not judged.
  for (const name of ['ExistenciasProductos', 'PendienteDeConsumirMaterialesPlanificacionesEnCurso'])
    erp.fail({ procedure: `APPTILLORA_${name}`, status: 500 })
  await button(app.popup, 'Ver existencias actuales').click()
  // One alert for each of the two replies that failed. Without both figures no amount may be
  // marked as enough or as lacking.
  await expect(stock.getByRole('alert')).toHaveCount(2)
  await expect(stock.locator('.is-done, .is-stop, [role=note]')).toHaveCount(0)
  await planner.close('Existencias actuales')
  await planner.close('Detalle de la línea de pedido A/5703-1')

  await tab('Con orden').click()
  const parts = cardIn(pending, 'A/5704-1')
  await openDetails(parts)
  await button(app.popup, 'Dividir pedido').click()
  // The line has 5 pallets, so 6 is turned down and the division has to be started anew.
  await planner.answerPrompt('6')
  await expect(app.toasts).toContainText('no puede ser mayor que la cantidad del pedido')
  await button(app.popup, 'Dividir pedido').click()
  await planner.answerPrompt('2')
  // The 2 entered are split off: 5 − 2 = 3 stay in the first part.
  await expect(palletsOf(parts)).toHaveText(['3', '2'])

  await openDetails(parts.first())
  await button(app.popup, 'Liberar palés pendientes').click()
  // Opened from the part with 3 pallets, yet 5 are named: a release covers both parts of the
  // order, 3 + 2.
  await expect(app.dialog).toContainText('Se van a liberar 5 palés pendientes.')
  await app.answer('Cancelar')
  await button(app.popup, 'Planificar').click()
  await expect(button(app.popup, CALIBRADOR)).toBeDisabled()
  await planner.setPallets(2) // As many are left as this part had.
  // No line is named, since the order's own is already chosen and the other is disabled; the point
  // is enough.
  const plan = await planner.choose('Salida auxiliar')
  erp.fail({ path: '/PlanificarPedidoEnPuntoPaletizado', refusal: 'El punto está lleno.', times: 1 })
  await plan.click()
  await expect(app.toasts).toContainText('El punto está lleno.')
  await planner.settled()
  await expect(palletsOf(parts)).toHaveText(['3', '2'])
  // After the refusal the grid is still open with its choice, so the same button plans without
  // entering anything again.
  await plan.click()
  await expect(palletsOf(parts)).toHaveText(['3'])
  expect(plannedAt(erp, 57041)).toEqual({ 573: 2 })

  // A refusal here means that there is nothing to show, not that something broke. It holds once,
  // so the second look finds the 2 planned of 5.
  erp.fail({ path: '/PlanificacionesXLineaPedidoVenta', refusal: 'No hay planificaciones.', times: 1 })
  await openDetails(parts)
  await button(app.popup, 'Distribución de la producción').click()
  await expect(app.popup).toContainText('Sin datos de distribución')
  await planner.close('Detalle')
  await openDetails(parts)
  await button(app.popup, 'Distribución de la producción').click()
  await expect(app.popup).toContainText('2 de 5')
  await button(app.popup, 'Distribuir pedido').click()
  await expect(button(app.popup, ESTUCHADO)).toBeDisabled()
  // A line without a point: the 3 pallets that are left move to the other line and go on waiting
  // in the pending column.
  await (await planner.choose(CALIBRADOR)).click()
  await expect(app.popup).toHaveCount(0)
  await expect(parts).toContainText(CALIBRADOR)
  await planner.settled()
  await openDetails(parts)
  await button(app.popup, 'Distribuir pedido').click()
  // Sends 1 of the 3 back, so the order waits on two lines at once, as 2 and 1.
  await planner.setPallets(1)
  await (await planner.choose(ESTUCHADO)).click()
  await expect(palletsOf(parts)).toHaveText(['2', '1'])

  // They are all of one output part.
  await openDetails(parts.first())
  await button(app.popup, 'Liberar palés pendientes').click()
  // The 2 + 1 that wait on the two lines are released together; the 2 already planned at a point
  // don't count.
  await expect(app.dialog).toContainText('Se van a liberar 3 palés pendientes.')
  await app.answer('Continuar')
  await tab('Sin orden').click()
  // Without a production order nothing tells the parts apart, so they are one card of 3 again.
  await expect(palletsOf(parts)).toHaveText(['3'])
})

test('the details close after a release that takes only the production order', async ({ page, app, erp }) => {
  const { pending, openDetails, tab } = await openPlanner({ page, app, erp })
  await tab('Con orden').click()
  await openDetails(cardIn(pending, 'A/5704-1'))
  // Put in place after the details were opened, so the page knows the order with its production
  // order. From here on the list comes as the ERP gives it, except that the production orders are
  // blanked.
  await page.route('**/PlanificacionesPendientes?*', async route => {
    const response = await route.fetch()
    const json = ((await response.json()) as Planification[]).map(one => ({ ...one, OrdenProduccion: null }))
    await route.fulfill({ response, json })
  })
  // The release is answered as done, so the blanked list is the one sign of change: the pallets
  // stay the same. The details must close even so.
  erp.fail({ path: '/LiberarPalesPendientes', body: { Valor: true } })
  await button(app.popup, 'Liberar palés pendientes').click()
  await app.answer('Continuar')
  await expect(app.popup).toHaveCount(0)
})

/**
 * Asked when costs are to be stopped. The test plays three replies in turn: a refusal and a
 * contradictory answer each end in a message, and a plain no opens the sheet of unfinished
 * pallets.
 */
const CHECK = '/ComprobarSiTodosLosPalesYEnvasesDeLaLineaPedidoHanSidoReservadoAlPedido'

test('a planned order has its costs kept, is distributed and is unplanned', async ({ page, app, erp }) => {
  const planner = await openPlanner({ page, app, erp })
  await planner.openLine(ESTUCHADO)
  const card = cardIn(planner.region('Salida norte'), 'A/5701-2')
  await expect(card.getByRole('progressbar')).toBeAttached()

  // Opens the details afresh and checks the status before pressing. It serves after steps that
  // have closed the details; after a failed step they are still open and the button is pressed
  // directly.
  async function operate(status: string, name: string) {
    await planner.openDetails(card)
    await expect(app.popup.getByRole('region', { name: 'Costes de producción' })).toContainText(status)
    await button(app.popup, name).click()
  }
  const sheet = planner.popup('Palés no completados')
  const refusal = 'El parte está bloqueado.'

  // Ticked merely to be looked at later: the refused start of another order's costs must not clear
  // the choice in the pending column.
  await planner.tick('A/5703-1')
  await operate('Sin iniciar', 'Iniciar costes de producción')
  await expect(app.popup).toContainText('Completado 0%')
  erp.fail({ path: '/IniciarCostesPedido', refusal, times: 1 })
  await app.answer('Continuar')
  await expect(app.toasts).toContainText(refusal)
  await planner.settled()
  await expect(cardIn(planner.pending, 'A/5703-1').getByRole('checkbox')).toBeChecked()
  await button(app.popup, 'Iniciar costes de producción').click()
  await app.answer('Continuar')
  erp.fail({ path: CHECK, refusal, times: 1 })
  await operate('Iniciados', 'Detener costes de producción')
  await expect(app.toasts).toContainText(refusal)
  erp.fail({ path: CHECK, body: { Valor: true, Mensaje: 'no' }, times: 1 })
  await button(app.popup, 'Detener costes de producción').click()
  await expect(app.toasts).toContainText('Ha ocurrido un error en la consulta de reservas')
  erp.fail({ path: CHECK, body: { Valor: false, Mensaje: 'false' }, times: 1 })
  await button(app.popup, 'Detener costes de producción').click()
  await button(sheet, 'Pausar').click()
  await operate('Pausados', 'Reanudar costes de producción')
  // The ERP resumes the costs but the reply fails. The details stay open and have to offer the
  // stop button, which shows that the new state was read again.
  erp.fail({ path: '/ReanudarCostesPedido', afterWork: true })
  await app.answer('Continuar')
  await button(app.popup, 'Detener costes de producción').click()
  await button(sheet, 'Finalizar').click()

  await operate('Finalizados', 'Distribuir pedido')
  // The button is fetched before the number is entered and pressed after it, so one pallet goes
  // and not the number first offered.
  const confirm = await planner.choose(ESTUCHADO, 'Salida auxiliar')
  await expect(button(app.popup, 'Salida norte')).toBeDisabled()
  await planner.setPallets(1)
  await confirm.click()
  await expect(palletsOf(card)).toHaveText('3')
  // The 4 pallets are now 3 + 1. Planning must neither lose one nor count the moved one twice.
  expect(plannedAt(erp, 57012)).toEqual({ 571: 3, 573: 1 })

  // The order leaves on another day than the one that is shown, and the reply is lost.
  erp.datos.pedidos.find(({ Numero }) => Numero === 5701)!.FechaSalida = '2099-01-02T20:00:00'
  // The unplanning is done although its reply is lost, so the card must go. The message gives the
  // new departure date, which the page can know only by asking the ERP again.
  erp.fail({ path: '/EliminarPedidoPlanificadoEnPuntoPaletizado', afterWork: true, times: 1 })
  await operate('Finalizados', 'Desplanificar')
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('Los pendientes de esta fecha no incluyen A/5701-2 (Fecha salida')
  await expect(card).toHaveCount(0)
  await expect(app.popup).toHaveCount(0)

  // Without a production order.
  await planner.openDetails(cardIn(planner.region('Salida sur'), 'A/5702-3'))
  await button(app.popup, 'Distribuir pedido').click()
  // Moving to another line needs a production order, which this one lacks. The grid and the
  // details stay open after the message and are closed one after the other.
  await (await planner.choose(CALIBRADOR, 'Salida de granel')).click()
  await expect(app.toasts).toContainText('no tiene orden de producción')
  await planner.close('Distribuir el pedido')
  await planner.close('Detalle de la línea')

  const options = button(planner.region(ESTUCHADO), 'Ver más opciones de la línea')
  // Fails once: the first look shows a dash in place of a time, and the second, after reopening, a
  // real figure.
  erp.fail({ procedure: 'APPTILLORA_PrevisionFinPedidosXLineaProduccion', status: 500, times: 1 })
  await options.click()
  await expect(app.popup).toContainText('Ocupado —')
  await planner.close('Detalles de la línea')

  // Of the seven, two belong to an order in production and one is produced.
  await options.click()
  await expect(app.popup).toContainText(/Ocupado \d/)
  await button(app.popup, 'Desplanificar todo').click()
  await expect(app.dialog).toContainText('4 líneas de pedido')
  // One of the four is refused and the others go on, hence 3/4. Of the seven cards on the line, 7
  // − 3 = 4 remain.
  erp.fail({ path: '/EliminarPedidoPlanificadoEnPuntoPaletizado', refusal: 'No.', times: 1 })
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('Se han desplanificado 3/4 pedidos')
  await expect(app.toasts).toContainText('no incluyen 2 líneas de pedido (Fecha salida 02/01/2099)')
  await expect(planner.region(ESTUCHADO).getByRole('article')).toHaveCount(4)
})

test('filters narrow the columns and are kept; another warehouse reloads both', async ({
  page,
  app,
  erp,
}) => {
  const planner = await openPlanner({ page, app, erp })
  const { region, pending } = planner
  const lines = region('Planificación en líneas')

  await button(region(CALIBRADOR), 'Ver los trabajadores de la línea: 3').click()
  await expect(
    app.popup.getByRole('article').filter({ hasText: 'Joan Climent' }).locator('img'),
  ).toBeVisible()
  await planner.close('Trabajadores')

  await button(lines, 'Configuración').click()
  await searchField(app.popup, 'Líneas de producción').search('Estuchado')
  await searchField(app.popup, 'Referencias').search('CDE-3402')
  await expect(button(app.popup, 'Quitar')).toHaveCount(2)
  await expect(searchField(app.popup, 'Referencias').input).toHaveValue('CDE-3402')
  await planner.close('Acciones sobre pedidos planificados')
  await button(lines, 'Expandir todo').click()
  await expect(lines.getByRole('article')).toHaveText([/5702-1/, /5702-2/, /5702-3/])

  await planner.tick('A/5703-2')
  await button(pending, 'Configuración').click()
  await searchField(app.popup, 'Productos').search('Kumquat Nagami')
  await expect(pending.getByRole('article')).toHaveText([/5703-3/])
  await planner.close('Acciones sobre pedidos pendientes')
  // The ticked order is hidden by the filter. It must not be proposed unseen, so the button has
  // nothing to work on.
  await expect(planner.action('Proponer planificación')).toBeDisabled()

  // The filters must outlast a reload of the page, for both columns.
  await page.reload()
  await app.open(PLANNER)
  await expect(pending.getByRole('article')).toHaveText([/5703-3/])
  await expect(region(ESTUCHADO)).toBeVisible()
  await expect(region(CALIBRADOR)).toHaveCount(0)
  for (const column of [lines, pending]) {
    await button(column, 'Configuración').click()
    await button(app.popup, 'Quitar').first().click()
    await button(app.popup, 'Cerrar').click()
  }

  await searchField(app.screen, 'Almacén').press('Siguiente')
  await expect(region('Reenvasado de Alzira')).toContainText('Planificados: 0')
  await expect(pending.getByRole('article')).toHaveText([/5705-1/])
})

test('a day that was chosen is kept until it is over', async ({ page, app, erp }) => {
  // The time is fixed before the page opens, so that the days below are reckoned from 10 March.
  await page.clock.setFixedTime('2026-03-10T12:00:00')
  await openPlanner({ page, app, erp })
  const date = app.screen.getByLabel('Fecha Producción')
  await pickDay(date, 11)
  // Each row gives the time now, the day to be shown and perhaps a day to choose next. The 11th
  // holds at two in the night of the 12th, which still belongs to it, and gives way by seven. The
  // 9th, chosen on the 12th, likewise lasts until that working day is over and not until midnight.
  for (const [now, shown, next] of [
    ['2026-03-12T02:00:00', '11/03/2026'], // The night shift belongs to it.
    ['2026-03-12T07:00:00', '12/03/2026', 9],
    ['2026-03-13T02:00:00', '09/03/2026'], // Who looks back goes on doing so on that working day.
    ['2026-03-13T07:00:00', '13/03/2026'],
  ] as const) {
    // Set before the reload, since the page decides while opening whether the chosen day still
    // holds.
    await page.clock.setFixedTime(now)
    await page.reload()
    await app.open(PLANNER)
    await expect(date).toHaveValue(shown)
    if (next) await pickDay(date, next)
  }
})
