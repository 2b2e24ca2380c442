/*
 * Puts four picking actions through testFaults: posting a transfer, reserving a whole pallet,
 * deleting a reservation with its transfer, and undoing a transfer without an order. Each entry
 * has a prepare that leads up to the deciding button and returns it unclicked, and two checks, one
 * on the ERP data and one on the screen. The helper functions let the first attempt and the later
 * ones reach that button by the same steps.
 */
import { expect, test, type Scene } from '../fixtures'
import { button } from '../support/buttons'
import { testFaults } from '../support/faultTable'
import { envasesOn, lineasOf, pickingPage, POSTING, REMOVAL, row } from './pickingPage'

async function enterTransfer(scene: Scene) {
  const ui = pickingPage(scene)
  const manage = button(ui.reservas, 'Gestionar')
  await manage.click()
  // Gestionar either opens the card or tells that a posting is still under way, so whichever
  // appears first is awaited. Without the card there is nothing to fill in, and Gestionar itself
  // is returned as the button to press again.
  await expect(ui.card.or(scene.app.toasts.getByText('sigue en curso')).first()).toBeVisible()
  if (!(await ui.card.isVisible())) return manage
  await ui.transfer(10, '47502', '47511')
  return button(ui.reservas, 'Confirmar')
}

async function prepareTransfer(scene: Scene) {
  await pickingPage(scene).openLinea()
  return enterTransfer(scene)
}

testFaults('posting a transfer', {
  path: POSTING,
  prepare: prepareTransfer,
  counts: {
    what: '47502 (10) → 47511',
    // The pending movement has to be dropped before the same transfer can be entered from the
    // start.
    async enterAgain(scene) {
      test.slow() // Each of its four transfers shows two pallets to the camera.
      const ui = pickingPage(scene)
      await button(row(ui.reservas, 'Sin confirmar'), 'Eliminar').click()
      await button(ui.sheet, 'Confirmar').click()
      return enterTransfer(scene)
    },
  },
  noReplyText: 'no ha confirmado los movimientos',
  // The pallets start with 25 and 30, so one posting of 10 gives 15 and 40. A second one would
  // give 5 and 50.
  expectRecorded: ({ erp }) => expect(envasesOn(erp, '47502', '47511')).toEqual([15, 40]),
  async expectShown(scene) {
    const { reservas } = pickingPage(scene)
    await expect(row(reservas, 'Sin confirmar')).toBeHidden()
    await expect(reservas).toContainText('40 de 120')
  },
})

const showFreePale = (scene: Scene) => pickingPage(scene).showWhole('47501')

testFaults('reserving a whole pallet', {
  path: '/ReservarPalesLineaPedido',
  async prepare(scene) {
    const ui = pickingPage(scene)
    await ui.openLinea()
    await showFreePale(scene)
    return button(ui.popup('Palé leído'), 'Confirmar')
  },
  retry: showFreePale,
  expectRecorded: ({ erp }) => expect(lineasOf(erp, '47501')).toEqual([47011]),
  // The 40 on pallet 47501 come on top of the 30 that the line starts with.
  expectShown: scene => expect(pickingPage(scene).reservas).toContainText('70 de 120'),
})

async function askToDeleteReserva(scene: Scene) {
  const { reservas, sheet } = pickingPage(scene)
  // After the transfer 47511 is listed twice, and the second row is the one whose deletion also
  // undoes the transfer.
  await button(row(reservas, '47511').nth(1), 'Eliminar').click()
  return button(sheet, 'Eliminarla y deshacer el traspaso')
}

testFaults('deleting a reservation and its transfer', {
  path: REMOVAL,
  async prepare(scene) {
    await (await prepareTransfer(scene)).click()
    await expect(scene.app.toasts).toContainText('Movimientos registrados')
    return askToDeleteReserva(scene)
  },
  retry: askToDeleteReserva,
  // Once the page has been left, the line must be opened again before its rows can be reached.
  comeBack: scene =>
    pickingPage(scene)
      .openLinea()
      .then(() => askToDeleteReserva(scene)),
  expectRecorded: ({ erp }) => expect(envasesOn(erp, '47502', '47511')).toEqual([25, 30]),
  expectShown: scene => expect(pickingPage(scene).reservas).toContainText('30 de 120'),
})

async function askToUndo(scene: Scene) {
  const { sinPedido, sheet } = pickingPage(scene)
  await button(row(sinPedido, '47501'), 'Eliminar').click()
  return button(sheet, 'Confirmar')
}

testFaults('undoing a transfer without an order', {
  path: '/EliminarMovimientosAlmacenPicking',
  async prepare(scene) {
    const ui = pickingPage(scene)
    await ui.openSinPedido()
    await button(ui.sinPedido, 'Gestionar palé').click()
    await ui.transfer(5, '47502', '47501')
    await button(ui.sinPedido, 'Confirmar').click()
    // 40 plus the 5 transferred; undoing it has to bring back 25 and 40.
    await expect(row(ui.sinPedido, '47501')).toContainText('45')
    return askToUndo(scene)
  },
  retry: askToUndo,
  comeBack: scene =>
    pickingPage(scene)
      .openSinPedido()
      .then(() => askToUndo(scene)),
  expectRecorded: ({ erp }) => expect(envasesOn(erp, '47502', '47501')).toEqual([25, 40]),
  expectShown: scene => expect(pickingPage(scene).sinPedido).toContainText('ningún palé sin pedido'),
})
