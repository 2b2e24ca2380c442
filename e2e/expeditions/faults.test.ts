import { expect } from '../fixtures'
import { testFaults, type Scene } from '../support/faultTable'
import { searchField } from '../support/searchField'
import { barcodeOf, cargaOf, expeditionPages, LIST, palesOf, seal } from './expeditionPages'

/** An error reply of the ERP is shown with its own text. */
const noReplyText = /Compruebe la conexión|Error/

/** Leaves the scanner open, and gives the reading of that pallet. */
const continuousReading = (numeroSerie: number, linea?: number) => async (scene: Scene) => {
  const at = expeditionPages(scene)
  scene.app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(121)
  await (linea === undefined ? at.showLines() : at.openLinea(linea))
  await at.openScanner()
  return () => scene.app.scan(barcodeOf(numeroSerie))
}

async function expectCount(scene: Scene, count: string) {
  await expeditionPages(scene).inPopup('Cerrar').click()
  await expect(scene.app.screen).toContainText(count)
}

testFaults('reading a pallet onto the order', {
  path: '/CargarPaleXOrdenCargaSinLineaOrdenCarga',
  prepare: continuousReading(46004),
  preloader: false,
  expectRecorded: ({ erp }) => expect(palesOf(erp, 121)[1]).toEqual(['46004:2']),
  expectShown: scene => expectCount(scene, '1 de 2'),
})

testFaults('reading a pallet onto a line', {
  path: '/ReservarYCargarPaleXOrdenCarga',
  prepare: continuousReading(46005, 1),
  preloader: false,
  expectRecorded: ({ erp }) => expect(palesOf(erp, 121)[1]).toEqual(['46005:2']),
  expectShown: scene => expectCount(scene, '1 de 2'),
})

const tickReserved = async (scene: Scene) => {
  const list = expeditionPages(scene).list('Palés reservados para la carga')
  await list.getByRole('checkbox', { name: '46002' }).click()
  await list.getByRole('button', { name: 'Opciones' }).click()
}

testFaults('loading a reserved pallet', {
  path: '/CambiarEstadoPaleXOrdenCarga',
  async prepare(scene) {
    const at = expeditionPages(scene)
    await at.openOrden(121)
    await at.openLinea(0)
    await tickReserved(scene)
    return at.sheet.getByRole('button', { name: 'Cargar palé' })
  },
  retry: tickReserved,
  expectRecorded: ({ erp }) => expect(palesOf(erp, 121)[0]).toEqual(['46001:2', '46002:2']),
  expectShown: ({ app }) => expect(app.screen).toContainText('2 de 4'),
})

const askToFinish = (scene: Scene) => expeditionPages(scene).button('Finalizar expedición').click()

async function upToFinishing(scene: Scene) {
  await expeditionPages(scene).openOrden(121)
  await askToFinish(scene)
  return scene.app.dialog.getByRole('button', { name: 'Finalizar' })
}

testFaults('finishing an order', {
  path: '/CambiarEstadoExpedicion',
  prepare(scene) {
    seal(scene.erp, 121)
    return upToFinishing(scene)
  },
  comeBack: upToFinishing,
  retry: askToFinish,
  noReplyText,
  expectRecorded: ({ erp }) =>
    expect(
      erp.datos.albaranesVenta.filter(({ idOrdenCarga }) => idOrdenCarga === cargaOf(erp, 121).Id),
    ).toHaveLength(1),
  expectShown: ({ app }) =>
    expect(app.screen.getByText('ALBARÁN AV').or(app.screen.getByLabel('Albaranes'))).toBeVisible(),
})

testFaults('creating an order', {
  path: '/Guardar',
  async prepare(scene) {
    const at = expeditionPages(scene)
    await scene.app.open(`${LIST}EditLines`)
    await searchField(scene.app.screen, 'Línea de pedido').search('A/4603')
    await at.button('Continuar').click()
    await expect(at.title).toContainText('Datos del transporte')
    return at.button('Guardar')
  },
  afterLostReply: 'asks',
  noReplyText,
  expectRecorded: ({ erp }) =>
    expect(erp.datos.ordenesCarga.filter(({ Numero }) => Numero > 123)).toHaveLength(1),
  expectShown: ({ app }) =>
    expect(
      app.screen
        .or(app.toasts)
        .getByText(/OC ?\/ ?124|CARGAS PENDIENTES/)
        .first(),
    ).toBeVisible(),
})
