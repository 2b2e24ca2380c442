/*
 * Puts the planning board through lost, late and refused replies, and checks that work is neither
 * done twice nor wrongly taken for done. For each kind of request a table of faults is run by
 * testFaults, which gets the steps up to the decisive tap or drop, the way to try again, and what
 * the ERP and the page must show at the end. The separate tests cover what needs its own timing,
 * such as work that the ERP completes only after an error, or another tablet changing the same
 * order line meanwhile. A repeat would show in the figures: pallets sent twice leave too few on
 * the line they came from.
 */
import { asignar, planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { boardOf, choosePedido, openOutputs, pendingOf, plannedAt } from './linePlanningPages'
import { leaveHanging } from '../support/leaveHanging'

/** What was planned whole is pending again. */
const orderMore = ({ erp }: Scene, idLineaPedido: number, pales: number) =>
  erp.datos.asignaciones.push({ idLineaPedido, idLinea: 43, pales })

/**
 * Opens the board at the supporting point and returns the drop as a function, so that a fault can
 * be set between preparing and dropping, and the same drop can be tried again.
 */
async function upToDropping(scene: Scene, pedido = 'A-4304-1') {
  const board = boardOf(scene)
  await board.open()
  const card = board.pending.filter({ hasText: pedido })
  await board.button('Paletizador de apoyo').click()
  await board.settled()
  // While it is being planned, or once a reload has shown that it is, the card is no longer there to be dragged.
  return async () => {
    // Counted twice on purpose: while the board settles, a reload may take the card away, and
    // dragging it would then wait for something that no longer comes.
    if (await card.count()) await board.settled()
    if (await card.count()) await board.drag(card, board.plannedList)
  }
}

testFaults('planning a card', {
  path: '/PlanificarPedidoEnPuntoPaletizado',
  preloader: false,
  findsItself: true,
  counts: { what: 'A-4304 · Naranja', shownByReload: true },
  prepare: scene => upToDropping(scene),
  comeBack(scene) {
    if (!pendingOf(scene.erp, 43041)[43]) orderMore(scene, 43041, 5)
    return upToDropping(scene)
  },
  retry: scene => expect(boardOf(scene).pending).toHaveCount(4),
  // Exactly one entry with the five pallets; a second planning would show as a larger number or
  // another entry.
  expectRecorded: ({ erp }) => expect(plannedAt(erp, 433)).toEqual(['43041:5']),
  // The new card has a grip, as the card of an order that is planned but not in progress.
  expectShown: scene => expect(boardOf(scene).planned.locator('.grip')).toHaveCount(1),
})

test('without a network a planned card that is moved or taken back stands where it stood', async ({
  page,
  app,
  erp,
}) => {
  const board = boardOf({ page, app, erp })
  await board.open()
  const before = await board.planned.allTextContents()
  const waiting = await board.pending.count()
  await page.context().setOffline(true)
  // The first target tries a new order, the second taking back. Both changes are shown before the
  // ERP has agreed, so both have to be undone when nothing can be sent.
  for (const onto of [board.planned.first(), board.pending.first()]) {
    await board.drag(board.planned.last(), onto)
    await expect(app.dialog.or(app.toasts).getByText('No se ha enviado')).toBeVisible()
    // The message comes as a dialog or as a toast, and only a dialog has to be closed before the
    // next drag.
    if (await app.dialog.isVisible()) await app.answer()
    await expect(board.planned).toHaveText(before)
    await expect(board.pending).toHaveCount(waiting)
  }
})

test('a card that the ERP plans only after its gateway has given up is not planned again', async ({
  page,
  app,
  erp,
}) => {
  const path = '/PlanificarPedidoEnPuntoPaletizado'
  const dropAgain = await upToDropping({ page, app, erp })
  erp.fail({ path, status: 504, times: 1 })
  await dropAgain()
  await expect(app.toasts).toContainText('ha respondido con un error')
  await boardOf({ page, app, erp }).settled()

  // Does afterwards what the request asked for: the five pallets leave the pending ones and are
  // planned at the point. To the app this is the late success of a request it saw fail.
  asignar(erp.datos, 43041, 43, -5)
  planificar(erp.datos, 433, 43041, 5)
  await dropAgain()
  await expect(boardOf({ page, app, erp }).planned).toHaveText([/A-4304.*5 palés/])
  await boardOf({ page, app, erp }).settled()
  await expect(app.dialog).toBeHidden() // Not told as planned by another tablet.
  // The first request is the only one. The second drop either found the card gone or was
  // recognised as already done.
  expect(erp.sent(path)).toHaveLength(1)
})

test('a card whose first planning arrives late is not taken for planned at the next point', async ({
  page,
  app,
  erp,
}) => {
  const board = boardOf({ page, app, erp })
  const dropAgain = await upToDropping({ page, app, erp })
  erp.fail({ path: '/PlanificarPedidoEnPuntoPaletizado', status: 504, times: 1 })
  await dropAgain()
  await expect(app.toasts).toContainText('ha respondido con un error')
  await board.settled()

  // Moves on to another point before the late planning arrives, so the card is dropped there while
  // the ERP already has it at the first.
  await board.button('Paletizador norte').click()
  await board.settled()
  asignar(erp.datos, 43041, 43, -5)
  planificar(erp.datos, 433, 43041, 5)
  await board.drag(board.pending.first(), board.planned.nth(1))
  // The order is planned, but not at this point. The app must say that nothing was sent rather
  // than report success here.
  await expect(app.toasts).toContainText(/No se ha enviado: A-4304.*Paletizador norte/)
})

async function fillDistribution(scene: Scene) {
  const board = boardOf(scene)
  await board.edit('A-4304-1')
  await board.inPopup('Repartir entre líneas').click()
  const destino = scene.app.popup.getByLabel('Línea de destino', { exact: true })
  // An empty field shows that the popup has started afresh, without a destination from an earlier
  // try.
  await expect(destino).toHaveValue('')
  await board.addDestination('L2', 2)
  // Looked up inside the named dialog, since the popup of the order line beneath has a button of
  // the same name.
  return scene.page
    .getByRole('dialog', { name: 'Repartir el pedido' })
    .getByRole('button', { name: 'Confirmar' })
}

testFaults('distributing an order line', {
  path: '/DistribuirPlanificacionXLineasProduccion',
  findsItself: true,
  counts: { what: 'Encajado manual: 2', shownByReload: true },
  prepare: scene =>
    boardOf(scene)
      .open()
      .then(() => fillDistribution(scene)),
  expectRecorded: ({ erp }) => expect(pendingOf(erp, 43041)).toEqual({ 43: 3, 2: 2 }),
  expectShown: scene => expect(boardOf(scene).pending.first()).toContainText('3 palés'),
})

test('what is added to a distribution after a lost reply is left when the first part is done', async ({
  page,
  app,
  erp,
}) => {
  const path = '/DistribuirPlanificacionXLineasProduccion'
  const board = boardOf({ page, app, erp })
  await board.open()
  const confirm = await fillDistribution({ page, app, erp })
  // The ERP moves the two pallets, but answers with an error once released.
  const release = erp.hold({ path, afterWork: true, status: 500, times: 1 })
  await confirm.click()
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  // Set before release(), and lasting until mend(), so that the app cannot find out from a reload
  // that the work was done.
  erp.fail({ path: '/PedidosPendientesPlanificacionXLineaProduccion', status: 500 })
  release()
  await app.answer()
  await app.popup.getByRole('textbox', { name: 'Palés' }).fill('1')
  await board.inPopup('Añadir').click()
  erp.mend()
  await confirm.click()
  // The ERP has the first 2 of the 3 pallets now entered. Saying that they are done leaves 1 in
  // the list, which the next tap sends.
  await app.answer('Ya está hecho')
  await expect(app.popup.locator('.destination .figure')).toContainText('1')
  await confirm.click()
  await expect(app.popup).toHaveCount(0)
  expect(pendingOf(erp, 43041)).toEqual({ 43: 2, 2: 3 })
})

test('a distribution that a later reload shows is not sent again', async ({ page, app, erp }) => {
  const path = '/DistribuirPlanificacionXLineasProduccion'
  const board = boardOf({ page, app, erp })
  await board.open()
  const confirm = await fillDistribution({ page, app, erp })
  const release = erp.hold({ path, afterWork: true, status: 500, times: 1 })
  await confirm.click()
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  // Fails once only: the reload right after the error tells nothing, but a later one shows the 3
  // pallets that are left.
  erp.fail({ path: '/PedidosPendientesPlanificacionXLineaProduccion', status: 500, times: 1 })
  release()
  await app.answer()
  await expect(board.pending.first()).toContainText('3 palés')
  // The reload has already answered the question, so this tap closes the popup without asking and
  // without moving two more pallets.
  await confirm.click()
  await expect(app.popup).toHaveCount(0)
  expect(pendingOf(erp, 43041)).toEqual({ 43: 3, 2: 2 })
})

test('a distribution that was not done is not taken for done when another tablet plans a pallet', async ({
  page,
  app,
  erp,
}) => {
  const path = '/DistribuirPlanificacionXLineasProduccion'
  await boardOf({ page, app, erp }).open()
  const confirm = await fillDistribution({ page, app, erp })
  erp.fail({ path, status: 504, times: 1 })
  await confirm.click()
  await app.answer()
  // Another tablet takes one pallet, so 4 are pending instead of 5. A smaller number alone must
  // not be read as proof that the distribution went through.
  asignar(erp.datos, 43041, 43, -1)
  planificar(erp.datos, 432, 43041, 1)
  await confirm.click()
  await app.answer('No está: enviar')
  await expect(app.popup).toHaveCount(0)
  expect(pendingOf(erp, 43041)).toEqual({ 43: 2, 2: 2 })
})

test('a distribution entered anew before the first reply comes is not sent unasked', async ({
  page,
  app,
  erp,
}) => {
  const path = '/DistribuirPlanificacionXLineasProduccion'
  const scene = { page, app, erp }
  await page.clock.install()
  await boardOf(scene).open()
  const release = await leaveHanging({ page, app, erp }, { path, times: 1 }, async () =>
    (await fillDistribution(scene)).click(),
  )
  // Leaves the popups one by one while the first request is still open, so that the same
  // distribution can be entered from the start.
  while (await app.popup.count()) await app.pressBack()

  const confirm = await fillDistribution(scene)
  release()
  await expect(app.toasts.getByText('Registrado')).toBeVisible()
  await confirm.click()
  // The same entry could be a repetition or a second wish, so the app has to ask. Answered as
  // done, it leaves 3 and 2; sending it would have left 1 and 4.
  await app.answer('Ya está hecho')
  expect(pendingOf(erp, 43041)).toEqual({ 43: 3, 2: 2 })
})

async function chooseIncident(scene: Scene) {
  const board = boardOf(scene)
  await board.pressIncident('Aumento')
  return board.sheet.getByRole('button', { name: 'Confirmar' })
}

testFaults('settling an incident', {
  path: '/GestionarIncidenciasPlanificacionLineaPedidoVenta',
  findsItself: true,
  prepare: scene =>
    boardOf(scene)
      .open()
      .then(() => chooseIncident(scene)),
  // Only a refusal closes the sheet.
  async retry(scene) {
    // After a refusal the incident is opened again from the list; after other faults the sheet is
    // still there with its button.
    if (await boardOf(scene).sheet.isHidden())
      await scene.app.popup.getByRole('button', { name: 'Aumento' }).click()
  },
  // The 3 pending pallets and the 2 of the increase; settled twice it would be 7.
  expectRecorded: ({ erp }) => expect(pendingOf(erp, 43042)).toEqual({ 43: 5 }),
  expectShown: scene => expect(boardOf(scene).pending.nth(1)).toContainText('5 palés'),
})

async function tickOrderLine(scene: Scene) {
  const board = boardOf(scene)
  await board.tickOrderLines('CDE-3470')
  await board.inPopup('Confirmar').click()
  return board.sheet.getByRole('button', { name: 'Confirmar' })
}

testFaults('creating production orders', {
  path: '/GetOrderAndProductionPartByOrderLine',
  findsItself: true,
  prepare: scene =>
    boardOf(scene)
      .open()
      .then(() => tickOrderLine(scene)),
  // Goes back only as far as the popup's button, because the lines are still ticked; the sheet
  // then asks again.
  retry: scene => boardOf(scene).inPopup('Confirmar').click(),
  expectRecorded: ({ erp }) =>
    expect([43061, 43062].map(id => pendingOf(erp, id))).toEqual([{ 43: 4 }, { 43: 2 }]),
  expectShown: ({ app }) => expect(app.popup.locator('.card').first()).toContainText('Partes'),
})

test('after a lost reply, what the ERP has done is not offered again', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  const confirm = board.sheet.getByRole('button', { name: 'Confirmar' })
  // An order line without a production order: its incident has no part.
  erp.datos.lineasPedido.find(({ Id }) => Id === 43042)!.idOrdenProduccion = 0
  await board.open()

  const path = '/GestionarIncidenciasPlanificacionLineaPedidoVenta'
  await board.pressIncident('Aumento')
  // First an error with nothing done, then a reply lost after the work was done. Only the first
  // brings a dialog to answer; after the second the app has to see for itself that the incident is
  // settled.
  for (const fault of [{ status: 500 }, { afterWork: true }]) {
    erp.fail({ path, ...fault, times: 1 })
    await confirm.click()
    if ('status' in fault) await app.answer()
  }
  await expect(board.sheet).toBeHidden()
  await expect(board.pending.nth(1)).toContainText('5 palés')

  await board.tickOrderLines('CDE-3470')
  for (const fault of [{ status: 500 }, { afterWork: true }]) {
    erp.fail({ path: '/GetOrderAndProductionPartByOrderLine', ...fault, times: 1 })
    await board.inPopup('Confirmar').click()
    await confirm.click()
    if ('status' in fault) await app.answer()
    await expect(app.popup.locator('.card').first()).toBeVisible()
  }
  // The ticks survived the error, or the second round could not have confirmed, but they are gone
  // once the orders exist. Confirming again therefore finds nothing to send.
  await board.inPopup('Confirmar').click()
  await expect(app.toasts).toContainText('Marque alguna línea')
  await board.inPopup('Cerrar').click()
  await expect(board.pending.filter({ hasText: 'A-4306' })).toHaveText([/4 palés/, /2 palés/])
})

testFaults('planning from the outputs', {
  path: '/PlanificarPedidoEnPuntoPaletizado',
  prepare: scene => openOutputs(scene).then(() => choosePedido(scene)),
  retry: choosePedido,
  counts: {
    what: 'A-4303 · Naranja',
    enterAgain: choosePedido,
    elsewhere(scene) {
      // A-4303 is planned in full at the northern point, so two pallets have to be made pending
      // before the board has a card to drop.
      orderMore(scene, 43031, 2)
      return upToDropping(scene, 'A-4303-1')
    },
  },
  expectRecorded: ({ erp }) => expect(plannedAt(erp, 433)).toEqual(['43031:2']),
  async expectShown({ app, erp }) {
    // Waits for the ERP first, so that the point is not opened before there is anything to show in
    // it.
    await expect.poll(() => plannedAt(erp, 433)).toHaveLength(1)
    // Matches the point only while it is folded, so the click opens it and cannot close one that
    // is already open.
    const punto = app.screen.getByRole('button', { name: 'Paletizador de apoyo', expanded: false })
    await punto.click()
    await expect(app.screen.getByRole('region', { name: 'PUNTOS' })).toContainText('A-4303')
  },
})
