import { expect } from '../fixtures'
import { testFaults, type Scene } from '../support/faultTable'
import { auction, BERNAL, labelOf, listinOf, SAVE, soldIn } from './auctionPage'

testFaults('selling a batch', {
  path: SAVE,
  preloader: false,
  ignoresBack: true,
  async prepare(scene) {
    await auction(scene).openPartidas()
    return () => scene.app.scan(labelOf(5003))
  },
  expectRecorded: ({ erp }) => expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10 }),
  expectShown: scene => expect(auction(scene).row(5003)).toBeVisible(),
})

async function askToClose(scene: Scene) {
  await auction(scene).button('Cerrar listines').click()
  await auction(scene).option('Este listín').click()
  return auction(scene).option('Continuar')
}

testFaults('closing a listing', {
  path: '/SalesListingStatus',
  ignoresBack: true,
  async prepare(scene) {
    await auction(scene).openPartidas()
    return askToClose(scene)
  },
  retry: askToClose,
  expectRecorded: ({ erp }) =>
    expect([101, 102].map(numero => listinOf(erp, numero)?.EstadoListin)).toEqual([1, 0]),
  expectShown: scene => expect(auction(scene).row(5002)).toBeVisible(),
})

testFaults('a new order line', {
  path: '/OrderLine',
  afterLostReply: 'asks',
  async prepare(scene) {
    const { openPartidas, button, option } = auction(scene)
    await openPartidas()
    await button('Opciones').click()
    await option('Línea de pedido').click()
    await button('Crear línea nueva').click()
    await expect(scene.app.screen).toContainText('CAJ20')
    await scene.app.screen.getByRole('button', { name: 'Aumentar' }).last().click()
    return button('Guardar')
  },
  expectRecorded: ({ erp }) =>
    expect(erp.datos.pedidos.filter(({ Cliente }) => Cliente.Id === BERNAL)).toHaveLength(2),
  expectShown: scene =>
    expect(
      auction(scene)
        .row(5001)
        .or(scene.app.screen.getByRole('button', { name: 'Pedido - A' }).nth(1)),
    ).toBeVisible(),
})
