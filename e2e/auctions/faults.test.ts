import { expect } from '../fixtures'
import { testFaults, type Scene } from '../support/faultTable'
import { auction, labelOf, listinOf, SAVE, soldIn } from './auctionPage'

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
