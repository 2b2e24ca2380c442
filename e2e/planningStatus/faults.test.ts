/*
 * Feeds one fault table with the changes the status page can send. For each, `prepare` goes as far
 * as the last button and returns it without pressing it, `expectRecorded` checks the ERP's data
 * and `expectShown` checks the page. Where the way to that button has to be walked again, `retry`
 * repeats only that part.
 */
import { expect, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { COMPLETED, costsOf, countsOf, openStatus, statusPage } from './statusPage'

// Pausing and resuming go out by the same code as these two.
testFaults('starting costs', {
  path: '/IniciarCostesPedido',
  refreshMs: 60_000,
  prepare: async scene => (await openStatus(scene)).button(5504, 'Iniciar'),
  expectRecorded: ({ erp }) => expect(costsOf(erp, 5504)).toEqual({ running: [true], ended: false }),
  expectShown: scene => expect(statusPage(scene).card(5504)).toContainText('En curso'),
})

testFaults('ending costs', {
  path: '/DetenerCostesPedido',
  prepare: async scene => (await openStatus(scene)).button(5502, 'Detener'),
  // 5501 is included to show that ending one order leaves its neighbour running.
  expectRecorded: ({ erp }) => expect([5501, 5502].map(n => costsOf(erp, n)?.ended)).toEqual([false, true]),
  expectShown: scene => expect(statusPage(scene).cards).toHaveText([/5501/, /5503/, /5504/]),
})

async function askToReopen(scene: Scene) {
  // Used by both `prepare` and `retry`, so it expects the completed orders to be on screen
  // already.
  await statusPage(scene).button(5505, 'Reabrir').click()
  return statusPage(scene).sheetButton('Continuar')
}

testFaults('reopening', {
  path: '/EliminarFechaFinCostesPedido',
  prepare: scene => openStatus(scene, COMPLETED).then(() => askToReopen(scene)),
  retry: askToReopen,
  expectRecorded: ({ erp }) => expect(costsOf(erp, 5505)?.ended).toBe(false),
  expectShown: ({ app }) => expect(app.screen).toContainText('Ningún pedido completado'),
})

testFaults('saving a worker count', {
  path: '/GuardarNumeroTrabajadoresLineaPedidoVentaProduccion',
  async prepare(scene) {
    const { button, count, confirm } = await openStatus(scene)
    await button(5501, 'Trabajadores').click()
    // Waits for the stored count to load before it is overwritten with 8.
    await expect(count).toHaveValue('4')
    await count.fill('8')
    await count.blur()
    return confirm
  },
  // The new count is added after the earlier 6 and 4, not put in their place.
  expectRecorded: ({ erp }) => expect(countsOf(erp, 55011)).toEqual([6, 4, 8]),
  expectShown: scene => expect(statusPage(scene).button(5501, 'Trabajadores')).toContainText('8'),
})

async function askToDelete(scene: Scene) {
  const { intervals, sheetButton } = statusPage(scene)
  await intervals.first().getByRole('button', { name: 'Eliminar' }).click()
  return sheetButton('Confirmar')
}

testFaults('deleting an interval', {
  path: '/EliminarIntervaloFuerzaTrabajo',
  refusalText: 'No se ha podido eliminar el intervalo',
  async prepare(scene) {
    await (await openStatus(scene)).button(5501, 'Trabajadores').click()
    return askToDelete(scene)
  },
  retry: askToDelete,
  // The first interval listed is the latest, so deleting it removes the 4 and the card falls back
  // to 6.
  expectRecorded: ({ erp }) => expect(countsOf(erp, 55011)).toEqual([6]),
  expectShown: scene => expect(statusPage(scene).button(5501, 'Trabajadores')).toContainText('6'),
})
