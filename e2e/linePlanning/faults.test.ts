import { expect, test } from '../fixtures'
import { testFaults, type Scene } from '../support/faultTable'
import { boardOf, openOutputs, pendingOf, plannedAt } from './linePlanningPages'

testFaults('planning a card', {
  path: '/PlanificarPedidoEnPuntoPaletizado',
  preloader: false,
  async prepare(scene) {
    const board = boardOf(scene)
    await board.open()
    const card = board.pending.filter({ hasText: 'A-4304-1' })
    await board.button('Paletizador de apoyo').click()
    await board.settled()
    // While it is being planned, the card is no longer there to be dragged.
    return async () => (await card.count()) && board.settled().then(() => board.drag(card, board.plannedList))
  },
  retry: scene => expect(boardOf(scene).pending).toHaveCount(4),
  expectRecorded: ({ erp }) => expect(plannedAt(erp, 433)).toEqual(['43041:5']),
  expectShown: scene => expect(boardOf(scene).planned.locator('.grip')).toHaveCount(1),
})

async function fillDistribution(scene: Scene) {
  const board = boardOf(scene)
  await board.edit('A-4304-1')
  await board.inPopup('Repartir entre líneas').click()
  const destino = scene.app.popup.getByLabel('Línea de destino', { exact: true })
  await expect(destino).toHaveValue('')
  await board.addDestination('L2', 2)
  return scene.page
    .getByRole('dialog', { name: 'Repartir el pedido' })
    .getByRole('button', { name: 'Confirmar' })
}

testFaults('distributing an order line', {
  path: '/DistribuirPlanificacionXLineasProduccion',
  prepare: scene =>
    boardOf(scene)
      .open()
      .then(() => fillDistribution(scene)),
  // Only a refusal closes the popups.
  async retry(scene) {
    if (scene.erp.sent('/DistribuirPlanificacionXLineasProduccion').length > 2) return
    await boardOf(scene).settled()
    await fillDistribution(scene)
  },
  expectRecorded: ({ erp }) => expect(pendingOf(erp, 43041)).toEqual({ 43: 3, 2: 2 }),
  expectShown: scene => expect(boardOf(scene).pending.first()).toContainText('3 palés'),
})

test('after a lost reply, what the ERP has done is not offered again', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  const confirm = board.sheet.getByRole('button', { name: 'Confirmar' })
  await board.open()

  const path = '/GestionarIncidenciasPlanificacionLineaPedidoVenta'
  await board.pressIncident('Aumento')
  for (const fault of [{ status: 500 }, { afterWork: true }]) {
    erp.fail({ path, ...fault, times: 1 })
    await confirm.click()
    await app.answer()
  }
  await expect(board.sheet).toBeHidden()
  await expect(board.pending.nth(1)).toContainText('5 palés')

  await board.tickOrderLines('CDE-3470')
  for (const fault of [{ status: 500 }, { afterWork: true }]) {
    erp.fail({ path: '/GetOrderAndProductionPartByOrderLine', ...fault, times: 1 })
    await board.inPopup('Confirmar').click()
    await confirm.click()
    await app.answer()
    await expect(app.popup.locator('.card').first()).toBeVisible()
  }
  await board.inPopup('Confirmar').click()
  await expect(app.toasts).toContainText('Marque alguna línea')
  await board.inPopup('Cerrar').click()
  await expect(board.pending.filter({ hasText: 'A-4306' })).toHaveText([/4 palés/, /2 palés/])
})

async function choosePedido({ app }: Scene) {
  await app.screen.getByRole('button', { name: 'Paletizador de apoyo' }).click()
  await app.screen.getByRole('button', { name: 'Planificar un pedido' }).click()
  await app.popup.getByText('A-4303').click()
  return app.popup.getByRole('button', { name: 'Confirmar' })
}

testFaults('planning from the outputs', {
  path: '/PlanificarPedidoEnPuntoPaletizado',
  prepare: scene => openOutputs(scene).then(() => choosePedido(scene)),
  retry: choosePedido,
  expectRecorded: ({ erp }) => expect(plannedAt(erp, 433)).toEqual(['43031:2']),
  async expectShown({ app, erp }) {
    await expect.poll(() => plannedAt(erp, 433)).toHaveLength(1)
    const punto = app.screen.getByRole('button', { name: 'Paletizador de apoyo', expanded: false })
    await punto.click()
    await expect(app.screen.getByRole('region', { name: 'PUNTOS' })).toContainText('A-4303')
  },
})
