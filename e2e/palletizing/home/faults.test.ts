/*
 * Runs four actions on a pallet, namely start, finish, delete and reopen, through one shared table
 * of faults. Each entry names the request concerned, leads the page up to the last button without
 * pressing it, and says how the ERP's data and the page look once the action is done.
 */
import { expect } from '../../fixtures'
import { testFaults } from '../../support/faultTable'
import { homePage, isMade, openAt, pallet, palletAt } from './homePage'

testFaults('start', {
  path: '/IniciarPale',
  refreshMs: 30_000,
  prepare: async scene => (await openAt(scene, 11)).cards.first().getByRole('button', { name: 'Iniciar' }),
  // The new pallet takes serial number 38425. A 38426 would mean that the start had been carried
  // out twice.
  expectRecorded({ erp }) {
    expect(palletAt(erp, 11)).toMatchObject({ NumeroSerie: '38425', idLineaPedido: 111 })
    expect(pallet(erp, '38426')).toBeUndefined()
  },
  expectShown: scene => expect(homePage(scene).inProgress).toContainText('A-2184'),
})

testFaults('finish', {
  slowToo: true,
  findsItself: true,
  path: '/FinalizarPaleEnUbicacion',
  refreshMs: 30_000,
  prepare: async scene => (await openAt(scene, 12)).finish,
  expectRecorded({ erp }) {
    expect(isMade(erp, '38415')).toBe(true)
    expect(palletAt(erp, 12)).toBeUndefined()
    expect(erp.datos.planificaciones.find(({ Id }) => Id === 1121)?.CantidadPalet).toBe(3)
  },
  expectShown: scene => expect(homePage(scene).start).toHaveCount(2),
})

testFaults('delete', {
  path: '/EliminarPaleEnCursoEnPuntoPaletizado',
  refreshMs: 30_000,
  async prepare(scene) {
    const home = await openAt(scene, 12)
    await home.select(0)
    await home.tool('Eliminar').click()
    return scene.app.dialog.getByRole('button', { name: 'Eliminar palé' })
  },
  // The way to the button is gone through again, selection and dialog included, once the page has
  // settled.
  async retry(scene) {
    await homePage(scene).settled()
    await homePage(scene).select(0)
    await homePage(scene).tool('Eliminar').click()
  },
  expectRecorded({ erp }) {
    expect(pallet(erp, '38415')).toBeUndefined()
    // The whole query must match. If no request was sent, the optional access gives undefined and
    // the check fails plainly.
    expect(erp.sent('/EliminarPaleEnCursoEnPuntoPaletizado')[0]?.query).toEqual({
      idPuntoPaletizado: '12',
      idLineaPedido: '121',
      idPartesProduccionPrevistoSalidaPuntoPaletizado: '1121',
      idOrdenProduccion: '7121',
    })
  },
  expectShown: scene => expect(homePage(scene).start).toHaveCount(2),
})

testFaults('reopen', {
  path: '/MoverPalePuntoPaletizadoParaRetrabajarlo',
  refreshMs: 30_000,
  prepare: async scene => (await openAt(scene, 11)).madePallet('38404', 'Reabrir'),
  // The popup may have stayed open after the fault; opening the pallet again is needed only if it
  // has not.
  async retry(scene) {
    if (await scene.app.popup.isHidden()) await homePage(scene).madePallet('38404', 'Reabrir')
  },
  expectRecorded: ({ erp }) => expect(palletAt(erp, 11)?.NumeroSerie).toBe('38404'),
  expectShown: scene => expect(homePage(scene).inProgress).toContainText('Reabierto'),
})
