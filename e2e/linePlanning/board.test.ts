/*
 * Exercises the board on which pending order lines are dragged to a palletizing point, put in
 * order and taken back, along with its popups for dividing, distributing, incidents and production
 * orders. boardOf wraps the page and supplies the lists and gestures, while plannedAt and
 * pendingOf read the demo ERP's data, so that what is shown and what is recorded are checked
 * apart. Changes made directly to erp.datos stand for other tablets or the floor, and reach the
 * board with its next reload, which the tests bring on by moving the clock. board.settled() comes
 * between gestures, so that one is finished before the next begins. Entries such as '43041:2' pair
 * an order line with its number of pallets.
 */
import { lineaPedidoDe } from '@tillora/demo-erp/packing/buscar'
import { finalizarPale, iniciarPale } from '@tillora/demo-erp/packing/pales'
import { asignar, planificacionesDe, planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test } from '../fixtures'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { boardOf, pendingOf, plannedAt } from './linePlanningPages'

const ORDER = '/CambiarOrdenPedidosPlanificados'

test('an order line is divided, planned, reordered and taken back', async ({ page, app, erp }) => {
  await page.clock.install()
  const board = boardOf({ page, app, erp })
  const { planned, pending } = board
  await board.open()
  // The first order is in progress and has no grip, so it cannot be dragged from its place.
  await expect(planned.first().locator('.grip')).toHaveCount(0)
  await expect(pending.nth(1)).toContainText('Pedir etiquetas')

  await board.edit('A-4304-1')
  await app.popup.getByRole('textbox', { name: 'Dividir' }).fill('2')
  await board.inPopup('Confirmar').click()
  await expect(page.locator('.popup:visible')).toHaveCount(0)
  // Takes one of the three pallets of A-4304-2 away. The board learns of it only by the reload
  // within the next thirty seconds, and then shows 2.
  asignar(erp.datos, 43042, 43, -1) // By another tablet.
  await page.clock.fastForward(30_000)
  await expect(pending).toHaveText([
    /3 palés.*Dividido/,
    /2 palés.*Dividido/,
    /A-4304-2.*2 palés/,
    /A-4305-1/,
    /A-4305-2/,
  ])

  // The second card is the part of 2 split off from the 5 pallets of A-4304-1. It takes the place
  // of the card it is dropped on, and the 3 that are left go back to a single undivided card.
  await board.drag(pending.nth(1), planned.nth(1))
  await expect.poll(() => plannedAt(erp, 431)).toEqual(['43011:6', '43041:2', '43021:3', '43031:2'])
  await expect(pending).toHaveText([/A-4304-1.*3 palés/, /A-4304-2/, /A-4305-1/, /A-4305-2/])
  await board.settled()

  // Dropping the third card on the second swaps 43041 and 43021; the order in progress stays
  // first.
  await board.drag(planned.nth(2), planned.nth(1))
  await expect(app.toasts).toContainText('Secuencia de pedidos guardada')
  expect(plannedAt(erp, 431)).toEqual(['43011:6', '43021:3', '43041:2', '43031:2'])
  await board.settled()

  const cliente = searchField(app.screen, 'Cliente')
  await cliente.pick('Duart')
  await expect(pending).toHaveCount(2)
  // A long name leaves the cards their room.
  expect((await pending.first().boundingBox())!.y).toBeLessThan(260)
  // The order taken back, A-4302, is not one of the filtered customer's, so the filter is cleared;
  // otherwise the card would vanish from both lists.
  await board.drag(planned.nth(1), pending.first())
  await expect(app.toasts).toContainText('Pedido desplanificado')
  await expect(cliente.input).toHaveValue('')
  await expect(pending).toHaveText([/A-4302/, /A-4304-1/, /A-4304-2/, /A-4305-1/, /A-4305-2/])
  expect(pendingOf(erp, 43021)).toEqual({ 43: 3 })

  await board.drag(pending.last(), planned.nth(1))
  await expect(app.toasts).toContainText('Palés desplanificados: 0')
  await expect(planned).toHaveCount(3)
  // Two savings of the order: one for the drop into the middle of the list and one for the swap.
  // Neither taking a card back nor the last drop, which leaves three planned, adds another.
  expect(erp.sent(ORDER)).toHaveLength(2)
})

test("whoever plans one customer's orders keeps the filter until the last of them", async ({
  page,
  app,
  erp,
}) => {
  const board = boardOf({ page, app, erp })
  const { planned, pending } = board
  await board.open()
  await searchField(app.screen, 'Cliente').pick('Duart')
  // With the saving of the order held back, the toast below proves that planning is told as soon
  // as it is done, before the new sequence is saved.
  const saveOrder = erp.hold({ path: ORDER })
  await board.drag(pending.first(), planned.nth(1))
  await expect(app.toasts).toContainText('Pedido planificado · A-4304-1 · 5 palés en Paletizador norte')
  saveOrder()
  await board.settled()
  // One line of the customer is left, so the filter stays. Once that is planned too, the filter
  // would show an empty list, and the other customers' orders appear instead.
  await expect(pending).toHaveText([/A-4304-2/])
  await board.drag(pending.first(), planned.nth(1))
  await expect(pending).toHaveText([/A-4305-1/, /A-4305-2/])
})

test('an order that the floor has finished leaves the open board', async ({ page, app, erp }) => {
  await page.clock.install()
  const board = boardOf({ page, app, erp })
  await board.open()
  await expect(board.planned).toHaveText([/A-4301.*En curso/, /A-4302/, /A-4303/])
  // Cut down to a single pallet, so that finishing the one in progress finishes the order. This
  // has to come before finalizarPale; with the original six the order would go on.
  planificacionesDe(erp.datos, 431)[0]!.CantidadPalet = 1
  asignar(erp.datos, 43011, 43, 2) // Some of the same order may still wait for a point.
  finalizarPale(erp.datos, 431)
  // The next order starts its pallet, which is why A-4302 is the one shown in progress after the
  // reload.
  iniciarPale(erp.datos, 431, lineaPedidoDe(erp.datos, 43021).envasado, 43021)
  await page.clock.fastForward(30_000)
  await expect(board.planned).toHaveText([/A-4302.*En curso/, /A-4303/])
})

test('an order planned right before palletizing is opened shows there', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  await board.open()
  // Held across the change of page: the palletizing page first loads without the new order, and
  // has to take it in when the planning is accepted, in second place where it was dropped.
  const release = erp.hold({ path: '/PlanificarPedidoEnPuntoPaletizado' })
  await board.drag(board.pending.first(), board.planned.nth(1))
  await app.screen.getByTitle('Paletizado', { exact: true }).click()
  const pedidos = app.screen.getByRole('region', { name: 'Ahora' }).getByRole('article')
  await expect(pedidos).toHaveText([/A-4301/, /A-4302/, /A-4303/])
  release()
  await expect(pedidos).toHaveText([/A-4301/, /A-4304/, /A-4302/, /A-4303/])
})

test('more pallets of the order in progress leave it in its place', async ({ page, app, erp }) => {
  // Gives the order in progress two more pallets to plan. Dropped further down, they join its
  // existing entry, 6 + 2 = 8, rather than forming a second one.
  asignar(erp.datos, 43011, 43, 2)
  const board = boardOf({ page, app, erp })
  await board.open()
  await board.drag(board.pending.filter({ hasText: 'A-4301' }), board.planned.nth(2))
  await expect(app.toasts).toContainText('Pedido planificado')
  await board.settled()
  expect(plannedAt(erp, 431)).toEqual(['43011:8', '43021:3', '43031:2'])
})

test('a card moves up by one place at the upper edge of a long list', async ({ page, app, erp }) => {
  // With the three already there this makes eight, enough for the list to scroll. 43012 comes
  // fourth and 43022 fifth.
  for (const id of [43012, 43022, 43041, 43042, 43051]) planificar(erp.datos, 431, id, 1)
  const board = boardOf({ page, app, erp })
  await board.open()
  const { planned } = board
  // Brings the fourth card to the upper edge of the list, where a drag could also set off
  // scrolling.
  await planned.nth(3).evaluate(card => card.scrollIntoView())
  const { x, y } = (await planned.nth(3).boundingBox())!
  await planned.nth(4).locator('.grip').hover()
  await page.mouse.down()
  // Moves in steps, because a drag is recognised by the movement between press and release; a
  // single jump might not count as one.
  await page.mouse.move(x + 100, y + 50, { steps: 5 })
  await page.waitForTimeout(300) // Near its edge the list would scroll meanwhile.
  await page.mouse.up()
  await expect(app.toasts).toContainText('Secuencia de pedidos guardada')
  // From the third place on: 43031 is untouched, and 43022 now stands before 43012, one place up
  // and no further.
  await expect.poll(() => plannedAt(erp, 431).slice(2, 5)).toEqual(['43031:2', '43022:1', '43012:1'])
})

test('orders dropped one after the other at the end of a long list stay in that order', async ({
  page,
  app,
  erp,
}) => {
  // Nine in all: ten are drawn at first.
  for (const id of [43012, 43022, 43061, 43062, 43071, 43072]) planificar(erp.datos, 431, id, 1)
  const board = boardOf({ page, app, erp })
  await board.open()
  const column = board.plannedList.locator('..')
  await column.evaluate(list => list.scrollTo(0, list.scrollHeight))
  // Only y is to change; x and width stay together in across.
  const { y, height, ...across } = (await column.boundingBox())!
  // Stands in for a locator, of which only boundingBox is supplied: an area that begins 72 pixels
  // above the lower edge of the column, below the last card. The list grows with each drop, so the
  // place is tied to the column and not to a card.
  const belowLast = { boundingBox: async () => ({ ...across, height, y: y + height - 72 }) }
  for (const [planned, place] of [
    ['43041:5', board.planned.last()],
    ['43042:3', belowLast],
    ['43051:4', belowLast],
  ] as const) {
    // The first pending card is a different one each time, since the one before it has left the
    // list by then. Waiting for the ERP and for the board keeps the next drop from overtaking this
    // one.
    await board.drag(board.pending.first(), place)
    await expect.poll(() => plannedAt(erp, 431)).toContain(planned)
    await board.settled()
  }
  // The first was dropped on the last card and so stands before 43072; the other two were dropped
  // below it and follow in the order of their drops.
  expect(plannedAt(erp, 431).slice(-4)).toEqual(['43041:5', '43072:1', '43042:3', '43051:4'])
})

test('on an upright tablet a point is chosen anywhere on its card', async ({ page, app, erp }) => {
  await page.setViewportSize({ width: 800, height: 1280 })
  const { open, button } = boardOf({ page, app, erp })
  await open()
  // Choosing the other point first brings its operations into view, whose height on the screen is
  // needed for the click.
  await button('Paletizador sur').click()
  const operation = (await button('Pedir limpieza').boundingBox())!
  const norte = (await button('Paletizador norte').boundingBox())!
  // Across, the click lies within the northern point; down, it is level with an operation of the
  // southern one. It therefore meets the card of the northern point away from its name.
  await page.mouse.click(norte.x + 20, operation.y + operation.height / 2)
  await expect(button('Paletizador norte')).toHaveAttribute('aria-pressed', 'true')
})

test('the pending orders are within reach on a phone held sideways', async ({ page, app, erp }) => {
  await page.setViewportSize({ width: 915, height: 412 })
  const board = boardOf({ page, app, erp })
  await board.open()
  await board.edit('A-4304-1')
  await expect(app.popup).toContainText('A-4304')
})

test('far down the pending orders, a chosen customer and an order taken back come into sight', async ({
  page,
  app,
  erp,
}) => {
  await page.setViewportSize({ width: 1280, height: 480 })
  const board = boardOf({ page, app, erp })
  await board.open()
  await board.pending.last().scrollIntoViewIfNeeded()
  // Dropped at the far end, A-4302 still sorts to the front of the pending orders, so the list has
  // to scroll up for it to be seen.
  await board.drag(board.planned.nth(1), board.pending.last())
  await expect(board.pending.first()).toContainText('A-4302')
  await expect(board.pending.first()).toBeInViewport({ ratio: 0.9 })
  await board.settled()

  await board.pending.last().scrollIntoViewIfNeeded()
  await searchField(app.screen, 'Cliente').pick('Duart')
  await expect(board.pending).toHaveCount(2)
  await expect(board.pending.first()).toBeInViewport({ ratio: 0.9 })
})

test('refused steps are told, and a card dropped on a list that failed to load comes last', async ({
  page,
  app,
  erp,
}) => {
  const board = boardOf({ page, app, erp })
  const { planned, pending } = board
  await board.open()

  // Refused in the body of an otherwise normal reply. The app has to turn the code into words and
  // put the card back among the planned ones.
  erp.fail({
    path: '/EliminarPedidoPlanificadoEnPuntoPaletizado',
    body: { Valor: false, Codigo: 214 },
    times: 1,
  })
  await board.drag(planned.nth(1), pending.first())
  await expect(app.toasts).toContainText('Finalice el palé en curso')
  await expect(planned).toHaveText([/A-4301/, /A-4302/, /A-4303/])
  await board.settled()

  erp.fail({ path: ORDER, refusal: 'Orden bloqueado.', times: 1 })
  await board.drag(planned.nth(2), planned.nth(1))
  await expect(app.dialog).toContainText('Orden bloqueado.')
  await app.answer()

  // The list of the southern point cannot load, so the board does not know which orders are there.
  // The card is dropped on the list itself, and the ERP's own order afterwards has it behind
  // A-4302 and A-4301.
  erp.fail({ path: '/PedidosPlanificadosPuntoDePaletizado', status: 500, times: 1 })
  await board.button('Paletizador sur').click()
  await app.answer()
  await expect(board.button('Pedir limpieza')).toBeVisible()
  await board.drag(pending.first(), board.plannedList)
  await expect(planned).toHaveText([/A-4302/, /A-4301/, /A-4304/])
})

test('an order line is spread over two lines, moved, and follows its order', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  await board.open()

  await board.edit('A-4304-1')
  await board.inPopup('Repartir entre líneas').click()
  const destino = searchField(app.popup, 'Línea de destino')
  // The order line is already on L43, which therefore cannot be a destination.
  await destino.search('L43')
  await expect(app.toasts).toContainText('ya está en esa línea')
  // One pallet for L2 and then one more for the same line add up to a single entry of 2, not to
  // two entries.
  await board.addDestination('L2', 1)
  await app.popup.getByRole('textbox', { name: 'Palés' }).fill('1')
  await board.inPopup('Añadir').click()
  await destino.press('Quitar')
  await board.addDestination('L5', 2)
  await expect(app.popup.locator('.destination')).toHaveText([/L2.*2/, /L5.*2/])
  // What was chosen and not added would not be sent.
  await destino.press('Quitar')
  await destino.search('L1')
  await expect(destino.input).toHaveValue(/ L1$/)
  await board.inPopup('Confirmar').click()
  await expect(app.toasts).toContainText('Añada la línea')
  await destino.press('Quitar')
  const path = '/DistribuirPlanificacionXLineasProduccion'
  const answer = erp.hold({ path })
  await board.inPopup('Confirmar').click()
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  // Has to be set before answer(), because the reload follows the reply at once. In between, the
  // old card would still offer five pallets, so its button must stay disabled until the reload is
  // in.
  const release = erp.hold({ path: '/PedidosPendientesPlanificacionXLineaProduccion' })
  answer()
  // The five pallets cannot be sent off again from the old card.
  await expect(app.popup).toBeHidden()
  await expect(board.pending.first().getByRole('button', { name: 'Detalle' })).toBeDisabled()
  release()
  // The lookahead admits only the singular, since the card must no longer speak of several
  // pallets.
  await expect(board.pending.first()).toContainText(/1 palé(?!s)/)
  expect(pendingOf(erp, 43041)).toEqual({ 43: 1, 2: 2, 5: 2 })

  // A target that was chosen and left behind moves nothing later.
  await board.edit('A-4304-1')
  await searchField(app.popup, 'Mover a otra línea').search('Drencher')
  await board.inPopup('Cerrar').click()
  await board.edit('A-4304-2')
  await expect(searchField(app.popup, 'Mover a otra línea').input).toHaveValue('')
  await searchField(app.popup, 'Mover a otra línea').search('Encajado manual')
  const division = app.popup.getByRole('textbox', { name: 'Dividir' })
  await division.fill('1')
  await board.inPopup('Confirmar').click()
  await expect(app.toasts).toContainText('no las dos cosas')
  await division.fill('3')
  await board.inPopup('Confirmar').click()
  await expect(board.pending).toHaveCount(3)
  expect(pendingOf(erp, 43042)).toEqual({ 2: 3 })

  await board.edit('A-4305-1')
  await board.inPopup('Solucionar').click()
  await board.sheet.getByRole('button', { name: 'Confirmar' }).click()
  await expect(board.pending.nth(1)).toContainText('6 palés')
  await expect(app.popup).toBeHidden()
})

test('order lines that a search hides stay ticked, and get their orders too', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  await board.open()
  await board.button('Seleccionar pedidos').click()
  const [cards, search] = [
    app.popup.locator('.card'),
    (name: string) => app.popup.getByRole('textbox', { name }),
  ]
  await expect(cards.first()).toBeVisible()
  await search('Referencias').fill('CDE-3470')
  await expect(cards).toHaveCount(2)
  await cards.first().click()
  // A look at the calendar costs no ticks.
  const day = app.popup.getByLabel('Salida')
  // parseInt reads the leading digits of the field, so the day picked is the one already set. The
  // choice itself must not reload the list and lose the ticks.
  await pickDay(day, parseInt(await day.inputValue()))
  await search('Producto').fill('limx')
  await expect(cards).toHaveCount(0)
  await search('Producto').fill('lim')
  await expect(cards).toHaveCount(1)
  await cards.first().click()
  // The remaining card is the other of the two lines. The first is still ticked though the search
  // hides it, hence two marked lines in the question below.
  await expect(app.popup.getByRole('checkbox', { name: 'Marcar todo' })).toBeChecked()
  await board.inPopup('Confirmar').click()
  const asked = `Salida: ${await day.inputValue()}.*Confección de tarde\\s.*Líneas marcadas: 2`
  // The flag s lets the dots match across line breaks, as the sheet spreads these texts over
  // several lines.
  await expect(board.sheet).toContainText(new RegExp(asked, 's'))
  const path = '/GetOrderAndProductionPartByOrderLine'
  const accept = erp.hold({ path })
  await board.sheet.getByRole('button', { name: 'Confirmar' }).click()
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  // The reply and the reload are held separately, so that the moment between them can be tested:
  // the search has been emptied, but the list is still the old one. Set before accept(), or the
  // reload might slip through.
  const showList = erp.hold({ procedure: 'LineasPedidoVentaParaParteYOrdenProduccion' })
  accept()
  // What is searched next, while the list is still on its way, stays.
  await expect(search('Referencias')).toHaveValue('')
  await search('Referencias').fill('CDE-34')
  showList()
  await expect(cards.filter({ hasText: 'Partes' })).toHaveCount(5)
  await expect(search('Referencias')).toHaveValue('CDE-34')
  expect([43061, 43062].map(id => pendingOf(erp, id))).toEqual([{ 43: 4 }, { 43: 2 }])
})

test('one more tap after the orders were created does not ask for lines again', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const board = boardOf({ page, app, erp })
  await board.open()
  await board.tickOrderLines('CDE-3470')
  // On a narrow screen the confirmation of the sheet lies over that of the popup, so a second tap
  // reaches the button underneath.
  await page.setViewportSize({ width: 412, height: 915 }) // Both buttons lie in the same place.
  await board.inPopup('Confirmar').click()
  await expect(board.sheet).toBeInViewport()
  // From here time moves only through runFor, so the second tap comes half a second after the
  // first by the app's own clock.
  await page.clock.pauseAt(Date.now() + 60_000) // However late the next tap comes on a busy machine.
  await board.sheet.getByRole('button', { name: 'Confirmar' }).click()
  await expect(app.popup.getByRole('textbox', { name: 'Referencias' })).toHaveValue('')
  await page.clock.runFor(500)
  await expect(page.locator('.actions-backdrop')).toBeHidden()
  // Pressed without moving the mouse, so it lands exactly where the sheet's button was.
  await page.mouse.down()
  await page.mouse.up()
  await page.clock.runFor(50)
  // The whole text is compared: had the second tap counted, the request to tick a line would stand
  // here as well.
  await expect(app.toasts).toHaveText('2 órdenes creadas · Confección de tarde')
})

test('one more tap after an incident was settled opens no other page', async ({ page, app, erp }) => {
  await page.clock.install()
  const board = boardOf({ page, app, erp })
  await page.setViewportSize({ width: 412, height: 915 }) // The bar with the pages lies below the button.
  await board.open()
  await board.pressIncident('Aumento')
  const confirm = board.sheet.getByRole('button', { name: 'Confirmar' })
  await expect(confirm).toBeInViewport()
  await page.clock.pauseAt(Date.now() + 60_000) // However late the next tap comes on a busy machine.
  await confirm.click()
  await expect(app.toasts).toContainText('Incidencia resuelta')
  await page.clock.runFor(500)
  await expect(page.locator('.popup:visible, .actions-backdrop:visible')).toHaveCount(0)
  await page.mouse.down()
  await page.mouse.up()
  // Time runs again so that a change of page, had the tap begun one, could come to its end.
  // Checking the board earlier could pass while the page was still about to change.
  await page.clock.resume()
  await page.waitForFunction(() => !window.mainStack!.changes.value)
  await expect(board.button('Seleccionar pedidos')).toBeVisible()
})

test('the order lines stay where they were scrolled to when one far down gets its order', async ({
  page,
  app,
  erp,
}) => {
  const board = boardOf({ page, app, erp })
  await board.open()
  await board.button('Seleccionar pedidos').click()
  // The wheel acts on what lies under the mouse, so the pointer has to be over the list first.
  await app.popup.locator('.card').first().hover()
  const card = app.popup.locator('.card', { hasText: 'A / 4306 - 2' })
  // The distance is not fixed: the list is turned by 300 at a time, with a short look after each
  // turn, until the card is in sight.
  await expect(async () => {
    await page.mouse.wheel(0, 300)
    await expect(card).toBeInViewport({ timeout: 200 })
  }).toPass()
  await card.click()
  await board.inPopup('Confirmar').click()
  await board.sheet.getByRole('button', { name: 'Confirmar' }).click()
  await expect(card).toContainText('Partes')
  await expect(card).toBeInViewport()

  await app.popup.getByRole('textbox', { name: 'Producto' }).fill('naranja')
  await expect(card).toHaveCount(0)
  // A new search is different from a reload: the scrolled position is given up, and the results
  // begin at the top.
  await expect(app.popup.locator('.card').first()).toBeInViewport()
})

test('incidents are counted, settled on the chosen line, and left with their own', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const board = boardOf({ page, app, erp })
  const confirm = board.sheet.getByRole('button', { name: 'Confirmar' })
  await board.open()

  await board.pressIncident('Aumento en A/4304-2')
  const linea = searchField(board.sheet, 'Línea de producción')
  // The incident comes with a line filled in. Clearing it shows that a line is required before
  // another can be chosen.
  await linea.press('Quitar')
  await confirm.click()
  await expect(app.toasts).toContainText('Elija la línea')
  await linea.pick('Encajado manual')
  await confirm.click()
  await expect(board.button('3 Incidencias')).toBeVisible()
  expect(pendingOf(erp, 43042)).toEqual({ 43: 3, 2: 2 })

  await board.pressIncident('Cambio de envase')
  await confirm.click()
  await expect(board.button('2 Incidencias')).toBeVisible()
  // The second request: this kind carries no pallets and keeps the line it came with, not the one
  // chosen for the incident before.
  expect(erp.sent('/GestionarIncidenciasPlanificacionLineaPedidoVenta')[1]!.body).toMatchObject([
    { TipoIncidencia: 2, CantidadPales: 0, LineaProduccion: { Id: 43 } },
  ])

  await board.settled()
  await board.button('Incidencias').click()
  // Settled elsewhere while the popup is open; the list in the popup has to follow with the
  // reload.
  erp.datos.incidenciasPlanificacion.pop()
  await page.clock.fastForward(60_000)
  await expect(app.popup.locator('.card')).toHaveCount(1)

  // One of a kind that the app does not know is only read.
  Object.assign(erp.datos.incidenciasPlanificacion[0]!, { Tipo: 9, Mensaje: 'Cambio de etiqueta' })
  await page.clock.fastForward(60_000)
  await app.popup.getByRole('button', { name: 'Cambio de etiqueta' }).click()
  await expect(board.sheet).toContainText('Cambio de etiqueta')
  await expect(confirm).toHaveCount(0)
  await board.sheet.getByRole('button', { name: 'Cerrar' }).click()
  await board.inPopup('Cerrar').click()

  // Without a number of times the fault lasts. After the change of line the count belonging to the
  // line before must not be left standing.
  erp.fail({ path: '/IncidenciasPlanificacion', status: 500 })
  await searchField(app.screen, 'Línea de producción').press('Siguiente')
  await expect(board.button('Incidencias')).toBeHidden()
})

test("an integrated line's held order stays put, and the next line knows nothing of it", async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const board = boardOf({ page, app, erp })
  await board.open(143)
  await expect(board.planned).toHaveText([/0 de 8.*Desplanificar Korvnel/, /0 de 3/])
  await expect(board.button('Mesa de repaso')).toBeHidden()
  await expect(board.planned.first().locator('.grip')).toHaveCount(0)
  await expect(board.planned.last().locator('.grip')).toHaveCount(1)

  const held = erp.datos.personalizaciones.find(({ operacion }) =>
    operacion.Nombre?.startsWith('Desplanificar'),
  )!
  // Moves the hold from the first planned order to the second, as the ERP would; the reload has to
  // take the grip away from that card.
  held.idsEntidad = [planificacionesDe(erp.datos, 438)[1]!.Id]
  await page.clock.fastForward(30_000)
  await expect(board.planned.last().locator('.grip')).toHaveCount(0)

  await board.planned.last().getByRole('button', { name: 'Detalle' }).click()
  await expect(board.inPopup('Cerrar')).toBeVisible()
  // Opening the details is no attempt to move the card and gives no reason for the hold. A tap on
  // the card itself, below, does.
  expect(await app.toasts.textContent()).not.toContain('Korvanel')
  await board.inPopup('Cerrar').click()
  await board.planned.last().locator('strong').click()
  await expect(app.toasts).toContainText('Korvanel')

  await searchField(app.screen, 'Línea de producción').press('Anterior')
  await expect(board.planned).toHaveText([/336 envases/, /288 envases/, /160 envases/])
  // Counting in pallets, as in '0 de 8', belongs to the integrated line and must not be carried
  // over to this one.
  await expect(board.planned.first()).not.toContainText('de 6')
})

test('a card in the hand is still planned when the order before it is accepted late', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const board = boardOf({ page, app, erp })
  const { planned, pending, plannedList } = board
  await board.open()
  const release = erp.hold({ path: '/PlanificarPedidoEnPuntoPaletizado', times: 1 })
  await board.drag(pending.first(), planned.nth(1))
  await expect.poll(() => erp.sent('/PlanificarPedidoEnPuntoPaletizado')).toHaveLength(1)
  // After ten seconds the app stops waiting and says that the request is still going on. The board
  // is usable again, though the planning has not been answered.
  await page.clock.fastForward(10_000)
  await expect(app.toasts).toContainText('Sigue en curso')
  await board.settled()

  // The first card is still listed while its planning is open, so the next order line is the
  // second card.
  await pending.nth(1).locator('.grip').hover()
  await page.mouse.down()
  await planned.nth(1).hover()
  // A second movement over the same card makes the drag take hold there; the ghost in the planned
  // list confirms it before the late reply is let in.
  await planned.nth(1).hover({ position: { x: 60, y: 20 } })
  await expect(plannedList.locator('.sortable-ghost')).toHaveCount(1)
  release()
  await expect(app.toasts).toContainText('Registrado')
  await page.mouse.up()
  // The reply redraws the lists under the card in the hand. Both orders must be planned; which of
  // them comes first is left open.
  await expect.poll(() => plannedAt(erp, 431)).toEqual(expect.arrayContaining(['43041:5', '43042:3']))
  await board.settled()
  await expect(pending).toHaveText([/A-4305-1/, /A-4305-2/])
})
