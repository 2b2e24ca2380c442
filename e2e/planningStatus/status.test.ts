/*
 * Drives the planning status screen of a production line in a browser and compares three things:
 * what the cards show, which requests reach the ERP, and what its data holds afterwards. Every
 * test starts with openStatus, acts through the locators it returns, and arranges faults or held
 * replies just before the tap that meets them. Tests that depend on elapsed time install the
 * page's clock before opening, so that minutes can pass at once. Requests leave some time after a
 * tap, hence the polling of erp.sent; a check that nothing was sent is placed after something
 * visible has happened.
 */
import dayjs from 'dayjs'
import { expect, test } from '../fixtures'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import { COMPLETED, costsOf, countsOf, openStatus, pickDay, SHARED_WORKERS } from './statusPage'

const LINE = 'Línea de producción'
const YIELDS = '/RendimientosEstimadosLineasPedidosActivosDeXLineaProduccion'
const CHECK = '/ComprobarSiTodosLosPalesYEnvasesDeLaLineaPedidoHanSidoReservadoAlPedido'
const SAVE = '/GuardarNumeroTrabajadoresLineaPedidoVentaProduccion'

test('a supervisor starts, pauses, resumes, ends and reopens the orders of a line', async ({
  page,
  app,
  erp,
}) => {
  // Has to precede the opening, or the page's timers would run on real time and the jumps of a
  // minute below would not fire them.
  await page.clock.install()
  const { cards, card, button, option, lineaWorkers, sheetButton } = await openStatus({ page, app, erp })
  // With an array, toContainText looks for these texts in this order among the cards and tolerates
  // further ones. That there are four follows from the count of 3 after one order has ended.
  await expect(cards).toContainText(['En curso', 'En curso', 'Pausado', 'Pendiente'])
  await expect(card(5501)).toContainText(/3\.000\s*Kilos\s*2 de 5\s*Palés\s*200 de 500\s*Envases/)
  // 200 of 500 containers, like 2 of 5 pallets, make 40 %. The estimate may be anything from 60 to
  // 69 %.
  await expect(card(5501)).toContainText(/Real 40 %\s*Estimado 6\d %/)
  await expect(card(5501).getByRole('progressbar').first()).toHaveClass(/color-orange/)
  await expect(card(5503).getByRole('progressbar')).toHaveClass(/color-blue/)
  await expect(lineaWorkers).toContainText('7')
  await expect(button(5501, 'Trabajadores')).toContainText('4')

  await page.clock.fastForward(60_000)
  // One request came from opening and one from the minute that passed. The list itself was asked
  // for once, so the minute's refresh reads the yields alone.
  await expect.poll(() => erp.sent(YIELDS)).toHaveLength(2)
  expect(erp.sent('/PedidosPlanificadosLineaProduccion')).toHaveLength(1)

  // A failed refresh must not end the series: the third request meets the error, and the fourth
  // one below still brings the 77 %.
  erp.fail({ path: YIELDS, status: 500, times: 1 })
  await page.clock.fastForward(60_000)
  await expect.poll(() => erp.sent(YIELDS)).toHaveLength(3)
  // The entry without an order line comes first, so that reading the second one proves that the
  // null was stepped over. 55011 is the line of order 5501.
  const yields = [null, { Id: 55011 }].map(LineaPedidoVenta => ({
    LineaPedidoVenta,
    PorcentajeEstimadoCompletado: 77,
  }))
  // Used here for a successful answer with chosen content. Mensaje is itself JSON text inside the
  // JSON body, so the list is stringified before it goes in.
  erp.fail({ path: YIELDS, body: { Valor: true, Mensaje: JSON.stringify(yields) }, times: 1 })
  await page.clock.fastForward(60_000)
  await expect(card(5501)).toContainText('Estimado 77 %')

  await button(5503, 'Detalle').click()
  await expect(app.popup).toContainText(/NIS-5503.*L-55031.*papel de seda/)
  await app.pressBack()

  await button(5504, 'Iniciar').click()
  await expect(app.toasts).toContainText('A-5504-1 · Se han iniciado los costes del pedido')
  await button(5504, 'Detener').click()
  await expect(sheetButton('Pausar')).toBeVisible()
  // Leaving the sheet with the back key must not stop the order: its button still reads Detener on
  // the next line.
  await app.pressBack()
  await button(5504, 'Detener').click()
  await sheetButton('Pausar').click()
  await button(5504, 'Reanudar').click()
  await button(5504, 'Detener').click()
  await sheetButton('Finalizar').click()
  await expect(cards).toHaveCount(3)
  // Two stretches, from Iniciar to Pausar and from Reanudar to Finalizar, and both are closed. A
  // pause alone would leave ended false.
  expect(costsOf(erp, 5504)).toEqual({ running: [false, false], ended: true })

  await option('Completos').click()
  await expect(card(5504)).toContainText('Completado')
  // The last call to the device counts, as earlier ones may have asked for another orientation.
  await expect.poll(async () => (await app.deviceCalls('orientation')).at(-1)).toContain('landscape')
  await button(5504, 'Reabrir').click()
  await sheetButton('Continuar').click()
  await expect(app.toasts).toContainText('El pedido se ha reabierto.')
  await expect(card(5504)).toBeHidden()

  // A line chosen among the completed orders is not carried over.
  await searchField(app.screen, LINE).replace('Encajado manual')
  await expect(app.screen).toContainText('Ningún pedido completado')
  // The reopened order comes back as Pausado, not as the Pendiente it was at first, and its being
  // listed shows that the first line is chosen again.
  await option('Pendientes').click()
  await expect(card(5504)).toContainText('Pausado')
})

test('the list stays where it was scrolled to when an order far down is started', async ({
  page,
  app,
  erp,
}) => {
  // So low that the fourth card lies outside the view. The click scrolls down to it, and the list
  // that is redrawn after the start must not jump back up.
  await page.setViewportSize({ width: 412, height: 600 })
  const { card, button } = await openStatus({ page, app, erp })
  await button(5504, 'Iniciar').click()
  await expect(card(5504)).toContainText('En curso')
  await expect(button(5504, 'Detener')).toBeInViewport()
})

test('one more tap after an order was started does not stop it', async ({ page, app, erp }) => {
  await page.clock.install()
  const { card, button, option } = await openStatus({ page, app, erp })
  await page.clock.pauseAt(Date.now() + 60_000) // However late the next tap comes on a busy machine.
  await button(5504, 'Iniciar').click()
  await expect(card(5504)).toContainText('En curso')
  // Half a second on the page's clock between the two taps, whatever the real time between them.
  await page.clock.runFor(500)
  // The tap is forced because Playwright would otherwise wait until the button accepts it, and the
  // test needs it to land right now.
  await button(5504, 'Detener').click({ force: true })
  await page.clock.resume()
  await option('Actualizar').click()
  // The opening, the start and Actualizar make three. Waiting for the third gives a stop that was
  // wrongly begun the time to show up in the requests.
  await expect.poll(() => erp.sent('/PedidosPlanificadosLineaProduccion')).toHaveLength(3)
  // Detener begins with this check, so none sent means that the second tap had no effect.
  expect(erp.sent(CHECK)).toEqual([])
})

test('no order has to wait for the slow reply about another one', async ({ page, app, erp }) => {
  await page.clock.install()
  const { card, button, count, confirm } = await openStatus({ page, app, erp })
  // The tap happens while the reply to the start is kept back; the function returned lets it
  // through. Everything up to answer() therefore runs with order 5504 still undecided.
  const answer = await leaveHanging({ page, app, erp }, { path: '/IniciarCostesPedido' }, () =>
    button(5504, 'Iniciar').click(),
  )
  await button(5503, 'Reanudar').click()
  await expect(card(5503)).toContainText('En curso')
  await button(5501, 'Trabajadores').click()
  await count.fill('8')
  await confirm.click()
  await expect(button(5501, 'Trabajadores')).toContainText('8')
  answer()
  await expect(card(5504)).toContainText('En curso')
})

test('a cancelled check stops nothing, a refused one takes the cards away, and late lists are dropped', async ({
  page,
  app,
  erp,
}) => {
  const { cards, card, button, option, lineaWorkers } = await openStatus({ page, app, erp })
  // The check stays open, so that the back key can cancel it while the preloader stands.
  const answerCheck = erp.hold({ path: CHECK, times: 1 })
  await button(5502, 'Detener').click()
  await expect(app.preloader).toContainText('Consultando reservas....')
  await app.pressBack()
  await expect(app.toasts).toContainText('Proceso cancelado.')
  // Listening begins before the reply is let go, or it could pass unnoticed. finished() then waits
  // for its whole body, so the late approval has reached the page before the test goes on.
  const checked = page.waitForResponse(response => response.url().includes(CHECK))
  answerCheck()
  await (await checked).finished()

  erp.fail({ path: CHECK, refusal: 'Reservas bloqueadas.', times: 1 })
  await button(5502, 'Detener').click()
  await expect(app.toasts).toContainText('Reservas bloqueadas.')
  await expect(cards).toHaveCount(0)
  // Covers both attempts: the one cancelled before its approval came and the one refused.
  expect(erp.sent('/DetenerCostesPedido')).toEqual([])

  const answerList = erp.hold({ path: '/PedidosPlanificadosLineaProduccion', times: 1 })
  await option('Actualizar').click()
  await searchField(app.screen, LINE).replace('Calibrador cítricos')
  await expect(card(2184).first()).toBeVisible()
  const listed = page.waitForResponse(/PedidosPlanificadosLineaProduccion\?idLineaProduccion=55/)
  answerList()
  await (await listed).finished()
  await expect.poll(() => erp.sent('/DatosDeTrabajadoresQueIntervienenEnLineaProduccion')).toHaveLength(1)
  await expect(option('Trabajadores')).toBeHidden()
  await expect(card(5501)).toBeHidden()

  erp.fail({ path: '/PedidosPlanificadosLineaProduccion', refusal: 'No hay pedidos.', times: 1 })
  await option('Actualizar').click()
  await expect(app.toasts).toContainText('No hay pedidos.')
  await expect(app.screen).toContainText('La línea no tiene pedidos planificados')

  await searchField(app.screen, LINE).press('Quitar')
  await expect(cards).toHaveCount(0)
  // A zero with no further digit behind it: the workers of the former line are gone together with
  // its cards.
  await expect(lineaWorkers).toHaveText(/^\s*0\D/)
  await option('Actualizar').click()
  await expect(app.toasts).toContainText('Selecciona una linea de producción.')
})

test('an order gets only the worker count that was entered for it, from the time shown', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  // An ERP may also say when a planned order has begun.
  await page.route('**/PedidosPlanificadosLineaProduccion?*', async route => {
    // The ERP's own reply is fetched and altered on its way. Mensaje holds the orders as JSON
    // text, so it is parsed and stringified a second time. The route must stand before openStatus,
    // which asks for the list.
    const response = await route.fetch()
    const json = (await response.json()) as { Mensaje: string }
    const pedidos = JSON.parse(json.Mensaje) as object[]
    json.Mensaje = JSON.stringify(pedidos.map(pedido => ({ ...pedido, FechaInicio: '2024-05-06T07:00:00' })))
    await route.fulfill({ response, json })
  })
  const { button, count, current, confirm, intervals } = await openStatus({ page, app, erp })

  await button(5501, 'Trabajadores').click()
  await expect(count).toHaveValue('4')
  await expect(intervals.getByLabel('En vigor')).toHaveCount(1)
  await count.fill('')
  await confirm.click()
  await expect(app.toasts).toContainText('Indique el número de trabajadores.')
  // Entered and then cancelled, so the 9 must appear neither at the next order nor among what is
  // saved.
  await count.fill('9')
  await app.popup.getByRole('button', { name: 'Cancelar' }).click()

  const release = erp.hold({ path: '/NumeroDeTrabajadoresLineaPedidoVentaProduccion', times: 1 })
  await button(5502, 'Trabajadores').click()
  // Until the present number is known there is nothing to count up from, so the buttons wait for
  // the held reply.
  await expect(app.popup.getByRole('button', { name: 'Aumentar' })).toBeDisabled()
  release()
  await expect(count).toHaveValue('3')
  await confirm.click()
  await expect(app.popup).toBeHidden()
  // Three ways of saving nothing so far: an empty field, a cancelled 9, and a 3 confirmed although
  // it was 3 already.
  expect(erp.sent(SAVE)).toEqual([])

  // The 3 of the other order must not pass for this one's, nor the page's opening for now.
  const later = dayjs().add(1, 'day').hour(9).minute(5).second(7)
  // Moves the date without firing timers. The popup opened next has to start from this time,
  // tomorrow at 9:05:07.
  await page.clock.setSystemTime(later.toDate())
  erp.fail({ path: '/NumeroDeTrabajadoresLineaPedidoVentaProduccion', refusal: 'Sin datos.', times: 1 })
  await button(5501, 'Trabajadores').click()
  await expect(app.toasts).toContainText('Sin datos.')
  await expect(current).toHaveText('–')
  await count.fill('3')
  await confirm.click()
  await expect(button(5501, 'Trabajadores')).toContainText('3')
  expect(erp.sent(SAVE).map(({ query }) => query)).toEqual([
    {
      idLineaProduccion: '55',
      idLineaPedidoVenta: '55011',
      idParteProduccion: '55011055',
      numeroTrabajadores: '3',
      momento: `${later.format('D/M/YYYY')} 9:05 `,
    },
  ])
  await button(5501, 'Trabajadores').click()
  await expect(intervals.first()).toContainText('Hora de inicio: 09:05')

  // The same number from another day on.
  await expect(count).toHaveValue('3')
  // One day past the page's present, which draws the warning; the day before it is accepted and
  // keeps 9:05. The number is unchanged, so the earlier start alone has to be reason enough to
  // save.
  await pickDay(page, app.popup.getByLabel('Fecha de inicio'), later.add(1, 'day'))
  await expect(app.popup).toContainText('Esa hora aún no ha llegado')
  await pickDay(page, app.popup.getByLabel('Fecha de inicio'), later.subtract(1, 'day'))
  await expect(app.popup).not.toContainText('Esa hora')
  await confirm.click()
  await expect.poll(() => erp.sent(SAVE)).toHaveLength(2)
  expect(erp.sent(SAVE)[1]!.query).toMatchObject({
    numeroTrabajadores: '3',
    momento: `${later.subtract(1, 'day').format('D/M/YYYY')} 9:05 `,
  })
})

test("the line's workers are shared among its orders in progress", async ({ page, app, erp }) => {
  // The preset has to be in place before the screen opens. From then on cards show a share of the
  // line's workers, and the numbers of single orders are not requested for them.
  app.preset(SHARED_WORKERS)
  const { button, option, count, current, confirm } = await openStatus({ page, app, erp })
  // 7 workers over the two orders in progress make 3.5, so the share begins with 3.
  await expect(button(5501, 'Trabajadores')).toContainText('3')
  expect(erp.sent('/NumeroDeTrabajadoresLineaPedidoVentaProduccion')).toEqual([])

  await button(5501, 'Trabajadores').click()
  // The popup still tells the 4 entered for the order itself, but offers no field to change it.
  await expect(current).toHaveText('4')
  await expect(count).toBeHidden()
  await confirm.click()

  // 11 over two orders make 5.5, which begins with 5. With 0 on the line the button carries no
  // digit at all.
  for (const [onLine, each] of [
    ['11', /^\s*5\D/],
    ['0', /^\D+$/],
  ] as const) {
    await option('Trabajadores').click()
    await count.fill(onLine)
    await confirm.click()
    await expect(button(5502, 'Trabajadores')).toHaveText(each)
  }
  expect(countsOf(erp, 0).at(-1)).toBe(0)
})

test('completed orders keep their line when the field is cleared, and never stand under another', async ({
  page,
  app,
  erp,
}) => {
  const { cards, card, button, count, confirm, sheetButton } = await openStatus({ page, app, erp }, COMPLETED)
  const line = searchField(app.screen, LINE)
  await line.press('Quitar')
  await expect(button(5505, 'Trabajadores')).toHaveText(/^\D+$/)
  await button(5505, 'Trabajadores').click()
  await expect(count).toHaveValue('5')
  await count.fill('6')
  await confirm.click()
  // In place of the 5, where the order has begun with a whole minute.
  await expect.poll(() => countsOf(erp, 55051).at(-1)).toBe(6)
  // From the order's beginning, not from now, when it is over.
  const { FechaInicio } = erp.datos.costes.find(({ Id }) => Id === 55051055)!
  const { desde } = erp.datos.dotaciones.at(-1)!
  // The difference is desde minus FechaInicio. A start cut down to its minute lies up to 59
  // seconds earlier and gives a negative number, which passes; the bound catches a later moment
  // such as now.
  expect(dayjs(desde).diff(FechaInicio, 'second')).toBeLessThan(60)
  await button(5505, 'Reabrir').click()
  await sheetButton('Continuar').click()
  await expect(app.screen).toContainText('Ningún pedido completado')

  const yesterday = dayjs().subtract(1, 'day')
  await pickDay(page, app.screen.getByLabel('Jornada'), yesterday)
  await line.pick('Mesas de níspero')
  await expect(card(5506)).toBeVisible()

  const path = '/PedidosCompletadosLineaProduccionXJornada'
  erp.fail({ path, refusal: 'No hay pedidos.', times: 1 })
  // The line changes although its list is refused. Card 5506 belongs to the line before and has to
  // go.
  await line.press('Anterior')
  await expect(app.toasts).toContainText('No hay pedidos.')
  await expect(app.screen).toContainText('Ningún pedido completado')

  // Without a number of times the error stays for every later request, so no repetition can bring
  // the cards back.
  erp.fail({ path, status: 500 })
  await line.press('Siguiente')
  await app.answer()
  await expect(cards).toHaveCount(0)
})

test('a message that names dozens of records leaves the rest of the screen in sight', async ({
  page,
  app,
  erp,
}) => {
  const { button } = await openStatus({ page, app, erp })
  // 60 times 32 characters, 1920 in all, far more than a phone's screen should give to one
  // message.
  erp.fail({ path: '/IniciarCostesPedido', refusal: 'A-5504-1 Northgate Produce Ltd, '.repeat(60) })
  await button(5504, 'Iniciar').click()
  const message = app.toasts.getByText('A-5504-1')
  await expect(message).toBeVisible()
  // boundingBox gives null for an element that is not shown, which is why visibility is awaited
  // first.
  expect((await message.boundingBox())!.height).toBeLessThan(250)
})
