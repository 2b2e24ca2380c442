/*
 * Describes, for each change that the expedition screens send to the ERP, how to bring it about
 * and how to tell that it has arrived, and hands that to testFaults. A prepare goes through the
 * screens up to the last tap and gives that tap back unmade, as a locator or, for a scan, as a
 * function. After it, expectRecorded looks into the ERP's data and expectShown at the screen. The
 * expected values are exact lists or counts, so a change that was carried out twice fails as
 * surely as one that got lost.
 */
import { expect, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { searchField } from '../support/searchField'
import { barcodeOf, cargaOf, cargasWith, expeditionPages, LIST, palesOf, seal } from './expeditionPages'

/** An error reply of the ERP is shown with its own text. */
const noReplyText = /Compruebe la conexión|error/i

/** Leaves the scanner open, and gives the reading of that pallet. */
const continuousReading = (numeroSerie: number, linea?: number) => async (scene: Scene) => {
  const at = expeditionPages(scene)
  scene.app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(121)
  await (linea === undefined ? at.showLines() : at.openLinea(linea))
  await at.openScanner()
  // Only the function is given back; the scan happens when it is called, with the scanner already
  // open.
  return () => scene.app.scan(barcodeOf(numeroSerie))
}

async function expectCount(scene: Scene, count: string) {
  // The count is looked for on the screen behind the scanner, so the popup is closed first.
  await expeditionPages(scene).inPopup('Cerrar').click()
  await expect(scene.app.screen).toContainText(count)
}

testFaults('reading a pallet onto the order', {
  slowToo: true,
  path: '/CargarPaleXOrdenCargaSinLineaOrdenCarga',
  prepare: continuousReading(46004),
  preloader: false,
  // No line was named, and the pallet has to end up on the second one. Had it been loaded twice,
  // the list would hold 46004:2 twice.
  expectRecorded: ({ erp }) => expect(palesOf(erp, 121)[1]).toEqual(['46004:2']),
  expectShown: scene => expectCount(scene, '1 de 2'),
})

testFaults('reading a pallet onto a line', {
  path: '/ReservarYCargarPaleXOrdenCarga',
  prepare: continuousReading(46005, 1),
  preloader: false,
  // The second line is the open one here, so its own request is used instead of the one for the
  // whole order.
  expectRecorded: ({ erp }) => expect(palesOf(erp, 121)[1]).toEqual(['46005:2']),
  expectShown: scene => expectCount(scene, '1 de 2'),
})

/** An option for a ticked pallet of the first line. */
function onTicked(listName: string, pale: number, option: string) {
  async function retry(scene: Scene) {
    const list = expeditionPages(scene).list(listName)
    // check() leaves a tick that has survived the failure alone, where a click would take it away.
    await list.getByRole('checkbox', { name: `${pale}` }).check()
    await list.getByRole('button', { name: 'Opciones' }).click()
  }
  async function prepare(scene: Scene) {
    const at = expeditionPages(scene)
    await at.openOrden(121)
    await at.openLinea(0)
    await retry(scene)
    // The sheet is open by now, and the option is still to be tapped.
    return at.sheet.getByRole('button', { name: option, exact: true })
  }
  return { prepare, retry }
}

const expectListed = (listName: string, pale: number) => (scene: Scene) =>
  expect(expeditionPages(scene).list(listName)).toContainText(`${pale}`)

const RESERVED = 'Palés reservados para la carga'

testFaults('reserving a pallet', {
  path: '/ReservarPaleXOrdenCarga',
  ...onTicked('Palés reservados para el pedido', 46003, 'Reservar palé'),
  noReplyText,
  // The pallets 46001 and 46002 are there from the start; only 46003 is new, with 1 for reserved.
  expectRecorded: ({ erp }) => expect(palesOf(erp, 121)[0]).toEqual(['46001:2', '46002:1', '46003:1']),
  expectShown: expectListed(RESERVED, 46003),
})

testFaults('unloading a pallet', {
  path: '/CambiarEstadoPaleXOrdenCarga',
  ...onTicked('Palés cargados', 46001, 'Descargar palé'),
  noReplyText,
  // Unloading leaves the pallet in its position with state 0, and it is then listed among the
  // reserved ones.
  expectRecorded: ({ erp }) => expect(palesOf(erp, 121)[0]).toEqual(['46001:0', '46002:1']),
  expectShown: expectListed(RESERVED, 46001),
})

testFaults('loading a reserved pallet', {
  path: '/CambiarEstadoPaleXOrdenCarga',
  ...onTicked(RESERVED, 46002, 'Cargar palé'),
  // Loading uses the same request as unloading; the state tells them apart. Pallet 46002 goes from
  // 1 to 2.
  expectRecorded: ({ erp }) => expect(palesOf(erp, 121)[0]).toEqual(['46001:2', '46002:2']),
  // Two loaded pallets, 46001 and 46002, out of the four positions of the line.
  expectShown: ({ app }) => expect(app.screen).toContainText('2 de 4'),
})

const askToFinish = (scene: Scene) => expeditionPages(scene).button('Finalizar expedición').click()

async function upToFinishing(scene: Scene) {
  await expeditionPages(scene).openOrden(121)
  await askToFinish(scene)
  // Finishing is confirmed in a dialog, and it is this second button that sends the request.
  return scene.app.dialog.getByRole('button', { name: 'Finalizar' })
}

testFaults('finishing an order', {
  path: '/CambiarEstadoExpedicion',
  async prepare(scene) {
    const { page, app, erp } = scene
    // Without the seal the app would ask for it instead of showing the dialog.
    seal(erp, 121)
    // The seal has been saved by then, so the order loads again. Without a network that fails, too.
    const notLoaded = app.dialog.filter({ hasText: 'No se ha podido leer la orden' })
    // Playwright runs the handler when this dialog is in the way of an action, and so the steps
    // below need not expect it.
    await page.addLocatorHandler(notLoaded, () => app.answer())
    return upToFinishing(scene)
  },
  comeBack: upToFinishing,
  retry: askToFinish,
  noReplyText,
  // One delivery note exactly: finishing twice would leave two for the same order.
  expectRecorded: ({ erp }) =>
    expect(
      erp.datos.albaranesVenta.filter(({ idOrdenCarga }) => idOrdenCarga === cargaOf(erp, 121).Id),
    ).toHaveLength(1),
  expectShown: ({ app }) =>
    expect(app.screen.getByText('ALBARÁN AV').or(app.screen.getByLabel('Albaranes'))).toBeVisible(),
})

const askToReopen = (scene: Scene) => expeditionPages(scene).option('Cambiar estado')

testFaults('reopening an order', {
  path: '/CambiarEstadoExpedicion',
  async prepare(scene) {
    const at = expeditionPages(scene)
    // Order 119 is a finished one, so it has to be looked for in another group than the default.
    await at.openOrden(119, 'Cargas terminadas')
    await askToReopen(scene)
    return at.sheet.getByRole('button', { name: 'Confirmar' })
  },
  retry: askToReopen,
  noReplyText,
  // State 1 is that of an order in progress.
  expectRecorded: ({ erp }) =>
    expect(cargaOf(erp, 119)).toMatchObject({ EstadoOrdenCarga: 1, impresiones: 1 }),
  // Either view will do: the list, with three loads in progress, or the order, which can be
  // finished again.
  expectShown: ({ app }) => expect(app.screen).toContainText(/CARGAS EN CURSO\s*3|Finalizar expedición/),
})

/** One of the three pallets of A/4603, so that the same can be entered again. */
async function addLinea({ app }: Scene) {
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await app.screen.getByText('A/4603-1 Halles du Midi').click()
  await app.screen.getByRole('textbox', { name: 'Cantidad' }).fill('1')
}

async function goBackToLines({ app }: Scene) {
  // Going back is confirmed in a dialog whose button has the same name.
  await app.screen.getByRole('button', { name: 'Volver', exact: true }).click()
  await app.answer('Volver')
}

async function goOnToSave(scene: Scene) {
  const at = expeditionPages(scene)
  await at.button('Continuar').click()
  // The title is awaited so that the button given back belongs to the transport page.
  await expect(at.title).toContainText('Datos del transporte')
  return at.button('Guardar')
}

testFaults('creating an order', {
  path: '/Guardar',
  async prepare(scene) {
    await scene.app.open(`${LIST}EditLines`)
    await addLinea(scene)
    return goOnToSave(scene)
  },
  counts: {
    what: '1 × A/4603-1 Halles du Midi',
    // The first line is deleted before the same one is entered, so one line of A/4603 remains.
    async enterAgain(scene) {
      await goBackToLines(scene)
      await expeditionPages(scene).button('Eliminar').click()
      await addLinea(scene)
      return goOnToSave(scene)
    },
    // A/4604 is added beside the line that is already there. The search alone is enough here; no
    // result is tapped.
    async enterMore(scene) {
      await goBackToLines(scene)
      await searchField(scene.app.screen, 'Línea de pedido').search('A/4604')
      await goOnToSave(scene)
    },
    expectMore: ({ erp }) => expect(cargasWith(erp, 4604)).toHaveLength(1),
  },
  noReplyText,
  // Counts lines, not orders: a second order with A/4603, or a second line in the same one, would
  // both make it 2.
  expectRecorded: ({ erp }) => expect(cargasWith(erp, 4603)).toHaveLength(1),
  // The new order is number 124. Its title has spaces around the slash and other texts have none;
  // several may match, hence the first.
  expectShown: ({ app }) =>
    expect(
      app.screen
        .or(app.toasts)
        .getByText(/OC ?\/ ?124|CARGAS PENDIENTES/)
        .first(),
    ).toBeVisible(),
})

testFaults('adding lines to an order', {
  path: '/Guardar',
  findsItself: true,
  async prepare(scene) {
    const at = expeditionPages(scene)
    await at.openOrden(122, 'Cargas pendientes')
    await at.option('Añadir línea')
    await addLinea(scene)
    // Order 122 exists already, so there is no transport page, and this button saves at once.
    return at.button('Añadir líneas')
  },
  noReplyText,
  expectRecorded: ({ erp }) => expect(cargasWith(erp, 4603)).toHaveLength(1),
  expectShown: ({ app }) =>
    expect(
      app.screen
        .or(app.toasts)
        .getByText(/OC ?\/ ?122/)
        .first(),
    ).toBeVisible(),
})
