/*
 * Checks how the page moves between lines and points, how it loads and refreshes, and how planned
 * orders are put in a new order by button or by dragging. The tests hold, fail or delay the demo
 * ERP's replies to bring about overlaps, such as a reload during a drag or a late list for a point
 * already left. Results are then compared on both sides: the cards on the screen, and ordersAt or
 * the requests sent. Changes go to the ERP one after another, so a hanging one affects those after
 * it. The tests on a phone use touch and a narrow screen.
 */
import { finalizarPale, iniciarPale } from '@tillora/demo-erp/packing/pales'
import { lineaPedidoDe } from '@tillora/demo-erp/packing/buscar'
import { planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test } from '../../fixtures'
import { leaveHanging } from '../../support/leaveHanging'
import { slide } from '../../support/slide'
import { HOME, homePage, openAt, ordersAt, palletAt } from './homePage'

const ORDERS = '/PedidosPlanificadosPuntoDePaletizado'
const SEQUENCE = '/CambiarOrdenPedidosPlanificados'

test('lines and points: the choice is kept, an integration point only shows, a line may have none', async ({
  app,
  erp,
}) => {
  app.preset({ settings: { 'Paletizado.PaleActivo.MostrarInformacion': true } })
  const home = await openAt({ app, erp }, 21)
  await expect(home.points.first()).toContainText(/En curso.*38418/s)
  await home.line.getByRole('button', { name: 'Siguiente' }).click()
  // A list with one pattern also demands that there is exactly one point.
  await expect(home.points).toHaveText([/Robot paletizador/])
  await home.select(1)
  await expect(app.toasts).toContainText('lo gobierna una integración')
  await expect(home.tool('Nuevo')).toBeDisabled()
  // The class is checked, not the disabled state, while "Nuevo" just above is truly disabled.
  await expect(home.finish).toContainClass('disabled')

  await app.screen.getByRole('navigation').getByRole('button', { name: 'Salir' }).click()
  // Opened directly and not through openAt, which would set the default line again and hide
  // whether the choice was kept.
  await app.open(HOME)
  await expect(home.points).toHaveText([/Robot paletizador/])
  await home.settled()
  await home.line.getByRole('button', { name: 'Quitar' }).click()
  await expect(home.now).toContainText('Elija una línea')
  await home.line.getByRole('button', { name: 'Buscar' }).click()
  // This line has no points, and the page has to say so instead of waiting for some.
  await app.popup.getByText('Drencher').click()
  await expect(app.toasts).toContainText('no tiene puntos de paletizado')
})

test('slow lists are waited for, and those that never come for a minute', async ({ page, app, erp }) => {
  await page.clock.install()
  const home = await openAt({ app, erp }, 13)
  // No path is given, so the hold is not limited to one list.
  const letCome = erp.hold({})
  await home.refresh.click()
  await page.clock.fastForward(15_000)
  await expect(home.now.locator('.pedidos-list')).toHaveCSS('opacity', '0.55') // Else they would look up to date.
  letCome()
  await home.settled()
  await expect(home.inProgress).toContainText('Palé sin pedido')

  erp.mend()
  const release = erp.hold({})
  await home.refresh.click()
  // Makes sure that the load has begun; a clock moved before that would not count towards its
  // minute.
  await expect(home.line.getByRole('button', { name: 'Siguiente' })).toBeDisabled()
  // After the minute the page gives up by itself: it can be used again and says that the load
  // failed, though the replies are still held.
  await page.clock.fastForward(60_000)
  await home.settled()
  await expect(home.now).toContainText('No se han podido cargar')
  release()
})

test('the pallet without order is asked for with the orders, and waited for only where none is in progress', async ({
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 12)
  const letCome = erp.hold({ path: ORDERS })
  // This one is never let go. That settled() passes below shows that the orders, with their pallet
  // in progress, were enough.
  erp.hold({ path: '/PaleActivoSinPedidoPlanificado' })
  const count = erp.sent('/PaleActivoSinPedidoPlanificado').length
  await home.refresh.click()
  // The count rises while the orders are still held, so the second request does not wait for the
  // first one's reply.
  await expect.poll(() => erp.sent('/PaleActivoSinPedidoPlanificado').length).toBe(count + 1)
  letCome()
  await home.settled()
  await expect(home.inProgress).toContainText('38415')
})

test('another point can be chosen while the ERP is silent about the last one, whose work stays there', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const home = await openAt({ app, erp }, 11)
  // The refresh gets no answer, so the end of the order tapped after it has to wait and has not
  // been sent when the point is changed.
  const release = await leaveHanging({ page, app, erp }, { path: ORDERS, times: 1 }, async () => {
    await home.refresh.click()
    await home.select(0)
    await home.tool('Terminar').click()
  })

  // Tapped directly, as choosePoint would also wait for the loads to end.
  await home.points.nth(1).locator('strong').click()
  await expect(home.inProgress).toContainText('38415')
  release()
  // The waiting work belonged to point 11. With another point on show it is dropped and told, not
  // sent.
  await expect(app.dialog).toContainText('No se ha enviado: Terminar A-2184-1')
  await app.answer()
  await home.settled()
  await expect(home.cards).toHaveCount(ordersAt(erp, 12).length)
  expect(erp.sent('/FinalizarFabricacionLineaPedido')).toEqual([])
})

test('orders are moved by button and by dragging; quick moves are saved in turn', async ({
  page,
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 11)
  // Only the first save is held, so the taps that follow pile up behind it.
  const release = erp.hold({ path: SEQUENCE, times: 1 })
  await home.select(2)
  // From 111, 112, 113 the third card goes up to 111, 113, 112, then to 113, 111, 112. The third
  // "Subir" finds it at the top and only tells so, and "Bajar" returns to 111, 113, 112.
  for (const tool of ['Subir', 'Subir', 'Subir', 'Bajar']) await home.tool(tool).click()
  await expect(app.toasts).toContainText('ya es el primero')
  release()
  await home.settled()
  const saved = () => erp.sent(SEQUENCE).map(({ query }) => query.idsPedidosPlanificados)
  // Two saves for three real moves: the first as it was sent, the second with the final order. The
  // state between them, with 113 first, is not sent.
  expect(saved()).toEqual(['1111,1113,1112', '1111,1113,1112'])

  const handle = (await home.cards.nth(1).locator('.grip').boundingBox())!
  const top = (await home.cards.first().boundingBox())!
  await page.mouse.move(handle.x + 20, handle.y + 20)
  await page.mouse.down()
  // The pointer moves in ten steps, since a drag is followed by its move events and a single jump
  // might not start it.
  await page.mouse.move(handle.x + 20, top.y + 10, { steps: 10 })
  // The cards change places while the button is still down; the save comes with the release.
  await expect(home.cards.first()).toContainText('A-2196')
  await page.mouse.up()

  await expect.poll(() => ordersAt(erp, 11)).toEqual([113, 111, 112])
  await expect(home.cards).toHaveText([/A-2196/, /A-2184/, /A-2179/])
  // One save for the whole drag, however many steps it took.
  expect(saved()).toHaveLength(3)
})

test('a refused move is taken back on the screen, though the next one is saved', async ({ app, erp }) => {
  const home = await openAt({ app, erp }, 11)
  const release = erp.hold({ path: ORDERS, times: 1 })
  // Only the first save is refused, so the second move meets an ERP that accepts it again.
  erp.fail({ path: SEQUENCE, refusal: 'Orden bloqueada.', times: 1 })
  await home.select(2)
  await home.tool('Subir').click()
  await home.select(0)
  await home.tool('Bajar').click()
  release()
  await app.answer()
  await home.settled()
  expect(erp.sent(SEQUENCE)).toHaveLength(2)
  // Screen and ERP must agree in the end, and both stand at the order in which the point was
  // opened.
  expect(ordersAt(erp, 11)).toEqual([111, 112, 113])
  await expect(home.cards).toHaveText([/A-2184/, /A-2179/, /A-2196/])
})

test('without a network a move is taken back on the screen, and the next tap sends it', async ({
  page,
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 11)
  await home.select(2)
  await page.context().setOffline(true)
  await home.tool('Subir').click()
  await expect(app.dialog).toContainText('No se ha enviado')
  await app.answer()
  await expect(home.cards).toHaveText([/A-2184/, /A-2179/, /A-2196/])
  await page.context().setOffline(false)
  // The card is not tapped again: the move was undone, but its selection stayed.
  await home.tool('Subir').click()
  await expect.poll(() => ordersAt(erp, 11)).toEqual([111, 113, 112])
})

test('a move that is taken back at a question leaves the order as it was, and holds up none after it', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const home = await openAt({ app, erp }, 11)
  const end = '/FinalizarFabricacionLineaPedido'
  // The end of the third order is left without a reply, so the page has a reason to ask before it
  // sends further changes.
  await leaveHanging({ page, app, erp }, { path: end }, async () => {
    await home.select(2)
    await home.tool('Terminar').click()
  })
  await home.settled()

  await home.select(1)
  await home.tool('Subir').click()
  // Cancelling puts the cards back and must leave nothing waiting, or the same move could not be
  // tried again below.
  await app.answer('Cancelar')
  await expect(home.cards).toHaveText([/A-2184/, /A-2179/, /A-2196/])
  await home.settled()
  await home.tool('Subir').click()
  await app.answer('Enviar de todos modos')
  // The second order has moved up once, not twice, so the cancelled move was not added to the sent
  // one.
  await expect.poll(() => ordersAt(erp, 11)).toEqual([112, 111, 113])
})

test('a pallet in progress is in sight although urgent orders have been put before it', async ({
  app,
  erp,
}) => {
  const urgent = [111, 112, 113, 141, 142, 143, 511, 512, 521].map(id => planificar(erp.datos, 12, id, 1))
  // With nine orders the places run from -9 to -1, all before the orders already planned here.
  for (const [place, planificacion] of urgent.entries()) planificacion.Orden = place - urgent.length
  const home = await openAt({ app, erp }, 12)
  // A ratio of 1 asks for the whole button, so the list must have scrolled to the card by itself.
  await expect(home.finish).toBeInViewport({ ratio: 1 })
  await home.finish.click()
  // With the pallet finished, the list has to go to its start, where the next one can be begun.
  await expect(home.start.first()).toBeInViewport({ ratio: 1 })
})

test('a started pallet can be finished without a swipe, though its card is higher than the list', async ({
  page,
  app,
  erp,
}) => {
  // Low enough that a card does not fit into the list, so the page must choose which part to show.
  await page.setViewportSize({ width: 1024, height: 480 })
  const home = await openAt({ app, erp }, 11)
  await home.start.first().click()
  await expect(home.finish).toBeInViewport({ ratio: 1 })
})

test("a planning message's action sets the planned pallets", async ({ app, erp, page }) => {
  const home = await openAt({ app, erp }, 14)
  // The filter goes by the notice, so the locator finds nothing once the notice is gone, even if
  // the card remains. The last expectation relies on that.
  const card = home.cards.filter({ hasText: 'Tiene avisos' })
  await card.getByRole('button', { name: 'Detalle' }).click()
  await app.popup.getByRole('button', { name: /corregir|solucionar/i }).click()
  await page.getByRole('alertdialog').getByRole('button').last().click()

  await expect(app.toasts).toContainText('Palés por hacer: 3')
  await expect(app.popup).toBeHidden()
  await expect(card).toBeHidden()
})

for (const [what, fault, point] of [
  ['the orders fail', { path: ORDERS, status: 500 }, 11],
  ['the orders are no list', { path: ORDERS, body: { Valor: true, Mensaje: '{}' } }, 11],
  ['the pallet without order fails', { path: '/PaleActivoSinPedidoPlanificado', status: 500 }, 13],
] as const)
  test(`when ${what}, the point is said not to be loaded, and nothing is done until it is`, async ({
    page,
    app,
    erp,
  }) => {
    // Some of the faults open a dialog and others may not, so one is answered whenever it gets in
    // the way of a step.
    await page.addLocatorHandler(app.dialog, () => app.answer())
    const home = await openAt({ app, erp }, point)
    // Set after the page has opened well, and for one reply only: the refresh meets it, and
    // "Reintentar" does not.
    erp.fail({ ...fault, times: 1 })
    await home.refresh.click()
    await home.settled()
    await home.tool('Nuevo').click()
    await expect(app.toasts).toContainText('No se han podido cargar los pedidos')
    await home.now.getByRole('button', { name: 'Reintentar' }).click()
    await expect(home.cards.first()).toBeVisible()
  })

test('an order with little more than its ids is shown and started', async ({ app, erp }) => {
  // An order with no product and an empty pallet: each missing value has to be left out of the
  // card, not written as null or NaN.
  const bare = { IdPedidoVenta: 1, IdLineaPedidoVenta: 111, Pedido: 2184, Orden: 1, Producto: null, Pale: {} }
  const listed = (TipoEstado: number) => ({ Valor: true, Mensaje: JSON.stringify([{ ...bare, TipoEstado }]) })
  erp.fail({ path: ORDERS, body: listed(0), times: 1 })
  const home = await openAt({ app, erp }, 11)
  // In place before the start is tapped, so that the reload after it gets the order with the other
  // TipoEstado, which the card shows as in progress.
  erp.fail({ path: ORDERS, body: listed(1) })
  await home.start.click()
  await expect(home.inProgress).toContainText('2184-1')
  await expect(home.inProgress).not.toContainText(/null|undefined|NaN/)
  expect(palletAt(erp, 11)?.idLineaPedido).toBe(111)
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 412, height: 915 }, hasTouch: true })

  test('no word of the tools or of the bar is cut, on a narrow one or on a tablet', async ({
    page,
    app,
    erp,
  }) => {
    const home = await openAt({ app, erp }, 11)
    const bar = app.screen.getByRole('navigation').locator('> div')
    // The list ends with 390, so the bar is measured at that width after the loop.
    for (const width of [360, 800, 1024, 390]) {
      await page.setViewportSize({ width, height: 844 })
      await expect(home.now.locator('fieldset')).toHaveCSS('height', '56px') // One row.
    }
    // A row whose content is no wider than itself gives 0; a positive number would be the pixels
    // that are cut off.
    for (const row of [bar.first(), bar.last()])
      expect(await row.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0)
  })

  test('a finger drags a card by its pressed handle, and scrolls the list by swiping over it', async ({
    page,
    app,
    erp,
  }) => {
    const home = await openAt({ app, erp }, 11)
    // The finger is still down when slide returns, so the new place can be seen before drop lets
    // go.
    const drop = await slide(page, home.cards.nth(1).locator('.grip'), -240)
    await expect(home.cards.first()).toContainText('A-2179')
    await drop()
    await expect.poll(() => ordersAt(erp, 11)).toEqual([112, 111, 113])

    // The last argument leaves out the press that would pick the card up, so the same movement
    // counts as a swipe.
    const lift = await slide(page, home.cards.nth(1).locator('.grip'), -240, false)
    await lift()
    await expect(home.cards.last()).toBeInViewport()
    // The one save is that of the drag; the swipe sent none.
    expect(erp.sent(SEQUENCE)).toHaveLength(1)
  })

  test('a card held at the edge scrolls the list, so that the last can become the first', async ({
    page,
    app,
    erp,
  }) => {
    // Three orders and these four make seven cards, more than the screen can hold.
    for (const idLineaPedido of [121, 122, 141, 142]) planificar(erp.datos, 11, idLineaPedido, 1)
    const home = await openAt({ app, erp }, 11)
    await expect(home.cards).toHaveCount(7)
    const grip = home.cards.last().locator('.grip')
    await grip.scrollIntoViewIfNeeded()
    const edge = (await home.now.locator('.pedidos-list').boundingBox())!.y
    // The way from the grip up to the list's top edge, a negative number. The finger then rests
    // there while the list scrolls beneath it.
    const drop = await slide(page, grip, edge - (await grip.boundingBox())!.y)
    await expect(home.cards.first()).toContainText('Limón')
    await drop()
    await expect.poll(() => ordersAt(erp, 11)[0]).toBe(142)
  })

  test('the list rests with a finger back from its edge; a touch that the system takes away moves nothing', async ({
    page,
    app,
    erp,
  }) => {
    const home = await openAt({ app, erp }, 11)
    const list = home.now.locator('.pedidos-list')
    const scrolled = () => list.evaluate(({ scrollTop }) => scrollTop)
    const { y, height } = (await list.boundingBox())!
    const grip = home.cards.first().locator('.grip')
    // Aims at 65 pixels above the list's lower end, near enough to the edge to start the
    // scrolling.
    const held = await slide(page, grip, y + height - 65 - (await grip.boundingBox())!.y)
    await expect.poll(scrolled).toBeGreaterThan(0)
    await held.moveOn(-height / 3)
    const rested = await scrolled()
    await expect(home.cards.first()).toContainText('A-2179')
    // A real pause of 300 milliseconds in the page, long enough for a list that still scrolled to
    // give a different position.
    await page.evaluate(() => new Promise(done => setTimeout(done, 300)))
    expect(await scrolled()).toBe(rested)

    // A cancelled touch is not a drop: the card returns to its place and no order is saved.
    await held.cancel()
    await expect(home.cards.first()).toContainText('A-2184')
    expect(erp.sent(SEQUENCE)).toEqual([])
  })

  test('a card in the hand is moved, although the point is loaded again meanwhile', async ({
    page,
    app,
    erp,
  }) => {
    await page.clock.install()
    const home = await openAt({ app, erp }, 11)
    const end = '/FinalizarFabricacionLineaPedido'
    // The third order's end stays unanswered until the drag is under way, so its reload falls into
    // the middle of it.
    const release = await leaveHanging({ page, app, erp }, { path: end }, async () => {
      await home.select(2)
      await home.tool('Terminar').click()
    })

    // Selecting the third card may have scrolled the list, and the slide needs the first two in
    // sight.
    await home.cards.first().locator('.grip').scrollIntoViewIfNeeded()
    const drop = await slide(page, home.cards.nth(1).locator('.grip'), -240)
    await expect(home.cards.first()).toContainText('A-2179')
    release()
    await expect(app.toasts).toContainText('Registrado')
    await drop()
    // The reload took 113 away while the card was held. The drop must save the new list, 112
    // before 111, without the ended order.
    await expect.poll(() => ordersAt(erp, 11)).toEqual([112, 111])
    await expect(home.cards).toHaveText([/A-2179/, /A-2184/])
  })

  test('a card in the hand goes with its page', async ({ page, app, erp }) => {
    const home = await openAt({ app, erp }, 11)
    await slide(page, home.cards.first().locator('.grip'), 100)
    await expect(page.locator('.sortable-drag')).toBeAttached()
    await app.pressBack()
    // The picked-up card has an element of its own with this class, which would stay on the next
    // page if leaving did not end the drag.
    await expect(page.locator('.sortable-drag')).toHaveCount(0)
  })

  test('every figure of a card shows, and a card moved by button stays in sight', async ({ app, erp }) => {
    const home = await openAt({ app, erp }, 11)
    for (const figure of ['5.499,12', '5.040'])
      await expect(home.cards.first().getByText(figure)).toBeInViewport({ ratio: 1 })

    await home.select(0)
    await home.tool('Bajar').click()
    await home.tool('Bajar').click()
    await expect(home.cards.last()).toContainText('A-2184')
    // Slightly less than the whole card is enough here, unlike the ratio of 1 for the figures
    // above.
    await expect(home.cards.last()).toBeInViewport({ ratio: 0.95 })
  })
})

test('a late refresh of one point never shows at the next', async ({ page, app, erp }) => {
  await page.clock.install()
  const home = await openAt({ app, erp }, 11)
  const release = erp.hold({ path: ORDERS, times: 1 })
  await page.clock.fastForward(30_000)
  // One request from the opening and one from the refresh; the latter is the one held.
  await expect.poll(() => erp.sent(ORDERS)).toHaveLength(2)
  // The hold was for a single request, so the orders of the second point come through at once.
  await home.choosePoint(1)
  const late = page.waitForResponse(response => response.url().includes(ORDERS))
  release()
  await late

  await home.select(1)
  // Both cards belong to the second point; the late reply for the first must leave them as they
  // are.
  await expect(home.cards).toHaveText([/A-2190/, /A-2196/])
})

test('back from a page that chose another line, the home follows it', async ({ app, erp }) => {
  const home = await openAt({ app, erp }, 12)
  // Opens a second home on top of the first, which stays behind it and is the one that "back"
  // returns to.
  await app.open(HOME)
  await homePage({ app }).settled()
  await home.line.getByRole('button', { name: 'Siguiente' }).click()
  await expect(home.points.first()).toContainText('Mesa caja a caja')
  await app.pressBack()

  await expect(home.line).toContainText('Encajado manual')
  await expect(home.inProgress).toContainText('2 de 6 cajas')
})

test('the alerts are asked for the orders and the point on show', async ({ app, erp }) => {
  app.preset({ settings: { 'Alertas.ActivarConFiltro': true } })
  await openAt({ app, erp }, 12)
  // Searches the requests from the end for one whose body begins with a search text, and gives all
  // its texts. Bodies of other shapes are passed over.
  const lastAsked = () =>
    erp.requests
      .map(({ body }) => body as { TextoBusqueda: string }[] | undefined)
      .findLast(body => body?.[0]?.TextoBusqueda)
      ?.map(({ TextoBusqueda }) => TextoBusqueda)
  // Polled, as a request made before the orders had come may still be the last one at first.
  await expect
    .poll(lastAsked)
    .toEqual(['pedido de venta A-2190', 'pedido de venta A-2196', 'en el punto de paletizado P2'])
})

test.describe('with 200 orders at the point', () => {
  test.use({ dataSet: 'large' })

  test('the refresh brings the news and moves nothing', async ({ page, app, erp }) => {
    await page.clock.install()
    const home = await openAt({ app, erp }, 11)
    // Only eight of the orders are drawn at first. Scrolling to the last of them brings more,
    // which the eleventh card below depends on.
    await expect(home.cards).toHaveCount(8)
    await home.cards.last().scrollIntoViewIfNeeded()
    await home.select(10)
    const card = home.cards.nth(10)
    const button = card.getByRole('button', { name: 'Detalle' })
    await button.focus()
    // Kept to compare with the place after the refresh, which must be the same to the pixel.
    const place = await card.boundingBox()

    // Another tablet begins and finishes a pallet of the first order, so the refresh has news
    // above the card that is being watched.
    iniciarPale(erp.datos, 11, lineaPedidoDe(erp.datos, 111).envasado, 111)
    const { NumeroSerie } = finalizarPale(erp.datos, 11)
    await page.clock.fastForward(30_000)
    await expect(home.cards.first()).toContainText('5palés')
    await expect(home.latest).toContainText(NumeroSerie)
    await expect(card).toHaveAttribute('aria-current', 'true')
    // Focus is lost when an element is replaced, so this also shows that the refresh kept the
    // button itself.
    await expect(button).toBeFocused()
    expect(await card.boundingBox()).toEqual(place)

    await home.tool('Nuevo').click()
    const typed = app.popup.getByRole('textbox').last()
    await typed.fill('33')
    const asked = erp.sent(ORDERS).length
    await page.clock.fastForward(30_000)
    await expect(typed).toHaveValue('33')
    // With the popup open no refresh is sent, so the count stays the same and what was typed is
    // left alone.
    expect(erp.sent(ORDERS)).toHaveLength(asked)
  })
})
