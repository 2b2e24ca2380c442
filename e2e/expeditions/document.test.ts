/*
 * Plays the loading orders of the expeditions area through a browser against a demo ERP: adding
 * lines, editing, reading pallets, supplementary data, signatures, printing and finishing. Many
 * tests lose or delay a reply, or change the ERP's data while a form is open, and then check that
 * nothing is booked twice and nobody else's change is overwritten. The expectations therefore look
 * at the stored order or at the requests sent as well as at the screen. Held requests are let go
 * by calling the function that `hold` returns, so a test decides what happens before the reply.
 */
import { TipoDatoComplementario } from '@tillora/common/traceability/datosEntidad'
import type { Fault } from '@tillora/demo-erp/faults'
import { expect, test, type Scene } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { searchField } from '../support/searchField'
import {
  barcodeOf,
  cargaOf,
  cargasWith,
  expeditionPages,
  LIST,
  palesOf,
  planElsewhere,
  seal,
} from './expeditionPages'

/** Nor can the order be read after it. */
async function addWithoutReply(scene: Scene, fault?: Fault) {
  const { erp } = scene
  // Counted beforehand, since a test may call this after other saves and reads, or more than once.
  const [saves, reads] = ['/Guardar', '/Detalle'].map(path => erp.sent(path).length) as [number, number]
  // The caller's fault is spread last and so overrides these values. By default the save is not
  // done; with `afterWork` it is done and only its success goes unreported.
  const release = erp.hold({ path: '/Guardar', status: 500, times: 1, ...fault })
  await expeditionPages(scene).button('Añadir líneas').click()
  await expect.poll(() => erp.sent('/Guardar')).toHaveLength(saves + 1)
  erp.fail({ path: '/Detalle', status: 502, times: 2 }) // To look for the lines, and to show the order.
  release()
  // Three reads since the press, of which the fault covers two. Waiting for them makes sure that
  // no fault is left over for the caller's next step.
  await expect.poll(() => erp.sent('/Detalle')).toHaveLength(reads + 3)
}

test('the header takes a plate typed over the stored one, and added lines go in once', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  Object.assign(cargaOf(erp, 122), { Temperatura: undefined }) // The ERP may leave out what is not set.
  await at.openOrden(122, 'Cargas pendientes')
  await expect(app.screen).toContainText('Pendiente en otro centro')

  await at.option('Editar orden')
  const plate = searchField(app.screen, 'Matrícula').input
  await expect(plate).toHaveValue('9157JTR')
  await plate.fill('1111AAA')
  // A message that comes with a 400 is shown as it is, one with a 500 under the heading "Error".
  // Each fault serves one request, so the third press saves, and the typed plate must have
  // outlived both.
  erp.fail({ path: '/Guardar', status: 400, body: { Mensaje: 'El muelle está ocupado.' }, times: 1 })
  await at.button('Guardar').click()
  await expectAlert(app, 'El muelle está ocupado.')
  erp.fail({ path: '/Guardar', status: 500, body: { Mensaje: 'Tabla bloqueada.' }, times: 1 })
  await at.button('Guardar').click()
  await expectAlert(app, /^Error\s*Tabla bloqueada/)
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 122')
  expect(cargaOf(erp, 122).Matricula).toBe('1111AAA')

  await at.option('Añadir línea')
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await addWithoutReply({ page, app, erp }, { afterWork: true })
  await expectAlert(app, 'No se han podido cargar los datos')
  await expectAlert(app, 'Error')
  // A second line joins one that is already stored without the app knowing. The first press finds
  // A/4603 in the order and takes it off the form; the next one saves A/4604 alone.
  await searchField(app.screen, 'Línea de pedido').search('A/4604')
  await at.button('Añadir líneas').click()
  await expect(app.screen.getByText('A/4603-1'), 'saved by the first press').toBeHidden()
  await expect(app.screen).toContainText('A/4604-1')
  await at.button('Añadir líneas').click()
  await expect(app.screen).toContainText('Halles du Midi')
  await expect(at.title).toHaveText('OC / 122')
  // Four lines, with each of the two added ones in once. Sending A/4603 again would have made a
  // fifth.
  expect(palesOf(erp, 122)).toEqual([['46006:1'], [], [], []])

  await expect(app.preloader).toBeHidden() // Or the key would only take that away.
  await app.pressBack()
  await expect(at.rows.filter({ hasText: 'OC/122' }), 'the back key leads to a fresh list').toHaveCount(4)
})

test('pallets that went into a line of the load are not planned twice unasked', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  planElsewhere(erp)
  await at.openOrden(121)
  await at.option('Añadir línea')
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  // The line is saved before the connection fails, so pressing again would plan the same pallets
  // twice. The app asks first, and the answer leads to the order without another save.
  erp.fail({ path: '/Guardar', afterWork: true, times: 1 })
  await at.button('Añadir líneas').click()
  await expectAlert(app, 'Compruebe la conexión')
  await at.button('Añadir líneas').click()
  await app.answer('Ya está hecho')
  await expect(at.title).toHaveText('OC / 121')
  // Three positions still, as after the first press.
  expect(cargaOf(erp, 121).lineas.at(-1)?.posiciones).toHaveLength(3)
})

test('an added line and a changed temperature leave alone what another tablet has changed', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(122, 'Cargas pendientes')
  await at.option('Añadir línea')
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await app.screen.getByText('A/4603-1 Halles du Midi').click()
  await app.screen.getByRole('textbox', { name: 'Cantidad' }).fill('1')
  // Both changes reach the ERP while the form is open, so what the form has read is out of date.
  // Saving may add its line but must not bring the old driver back.
  planElsewhere(erp)
  cargaOf(erp, 122).Conductor = 'Ana Gil'
  await at.button('Añadir líneas').click()
  await expect(at.title).toHaveText('OC / 122')
  expect(cargaOf(erp, 122)).toMatchObject({ Conductor: 'Ana Gil', lineas: { length: 3 } })

  await at.option('Editar orden')
  // Waits for the form before the driver is changed below. A form that loaded later would have the
  // new name already, and the test would prove nothing.
  await expect(at.title).toContainText('Datos del transporte')
  await app.screen.getByLabel('Temperatura').fill('4,5')
  cargaOf(erp, 122).Conductor = 'Vicent Marí'
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 122')
  // The comma in "4,5" has become the number 4.5, and the driver that was not edited here is kept.
  expect(cargaOf(erp, 122)).toMatchObject({ Conductor: 'Vicent Marí', Temperatura: 4.5 })
})

test('after a pallet read onto the order, back leads to a list with its new count', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(122, 'Cargas pendientes')
  await at.read(46006)
  // Waits until the reading is booked, when the entry goes from 46006:1 to 46006:2. Leaving
  // earlier could fetch a list without it.
  await expect.poll(() => palesOf(erp, 122)[0]).toEqual(['46006:2'])
  await at.button('Volver').click()
  // The order was opened from the pending loads; the pallet has moved it to those in progress.
  await at.showGroup('Cargas en curso')
  await expect(at.rows.filter({ hasText: 'OC/122' }).first()).toContainText('1 de 2')
})

test('an order is not finished while its required data are unknown', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  // Holds back the definition of what is required. Reading pallets need not wait for it, but
  // finishing must: without it the app cannot tell whether something is still missing. After the
  // retry it asks for the seal.
  const fail = erp.hold({ path: '/DatosComplementariosEntidad', status: 500, times: 1 })
  await at.openOrden(121)
  await expect(at.button('Leer código'), 'loading does not wait for them').toBeEnabled()
  fail()
  await expectAlert(app, 'ha respondido con un error')
  await expect(at.button('Opciones')).toBeEnabled()
  await expect(at.button('Finalizar expedición')).toBeDisabled()

  await at.button('Reintentar').click()
  await at.button('Finalizar expedición').click()
  await expect(app.popup.getByLabel('Precinto')).toBeVisible()
})

test('a datum that is only typed is refused, and one typed by mistake can be emptied', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  seal(erp, 121)
  erp.datos.definicionesComplementarias.push({
    Id: 33,
    Codigo: 'FRIO',
    Nombre: 'Equipo de frío',
    TipoDatoComplementario: TipoDatoComplementario.Lista,
    Requerido: false,
    tipoEntidad: 'OrdenCarga',
    ListaValoresParaSeleccion: ['Camión', 'Contenedor'],
  })
  // The last entry is the one of this order. The object itself is kept, so the expectation at the
  // end sees what was saved into it.
  const stored = erp.datos.valoresComplementarios.at(-1)!
  stored.porCodigo = { PREC: 'P-1', TEMP: 9 }
  await at.openOrden(121)
  await at.option('Datos complementarios')
  await app.popup.getByLabel('Temperatura').fill('')
  const equipo = searchField(app.popup, 'Equipo de frío')
  // Only part of a list value and not chosen, so it is refused although a single value matches.
  // Enter then chooses that one, "Contenedor".
  await equipo.input.fill('Cont')
  await at.inPopup('Confirmar').click()
  await expect(app.toasts).toContainText('«Cont» no está elegido')
  await equipo.input.press('Enter')
  await expect(equipo.input).toHaveValue('Contenedor')
  await at.inPopup('Confirmar').click()
  await expect(app.toasts).toContainText('Datos complementarios guardados')
  // The emptied temperature is stored as null, not left out, and the untouched seal stays as it
  // was.
  expect(stored.porCodigo).toEqual({ PREC: 'P-1', TEMP: null, FRIO: 'Contenedor' })
})

test('finishing keeps the seal that another tablet has changed, and saves what was entered here', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  seal(erp, 121)
  await at.openOrden(121)
  await at.option('Datos complementarios')
  await app.popup.getByLabel('Temperatura').fill('4')
  // Cancelling closes the popup, but the 4 typed there is kept on the page and saved on finishing.
  await at.inPopup('Cancelar').click()
  const stored = erp.datos.valoresComplementarios.at(-1)!
  // Set elsewhere after the page has loaded. The seal was not touched here, so P-2 stays; the
  // temperature was, so the 4 replaces the 9.
  stored.porCodigo = { PREC: 'P-2', TEMP: 9 }
  await at.button('Finalizar expedición').click()
  await expect(app.dialog).toContainText('lleva 1 de 6 palés')
  // Fails the change of state once. What was entered must still be there for the second attempt.
  erp.fail({ path: '/CambiarEstadoExpedicion', status: 500, body: { Mensaje: 'Tabla bloqueada.' }, times: 1 })
  await app.answer('Finalizar')
  await expect(app.toasts).toContainText('Tabla bloqueada.')
  await at.button('Finalizar expedición').click()
  await app.answer('Finalizar')
  await expect(at.title).toContainText('Albaranes')
  expect(stored.porCodigo).toEqual({ PREC: 'P-2', TEMP: '4' })
})

test('a new line waits for the pallets that are still being checked', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(123, 'Cargas pendientes')
  await at.option('Añadir línea')
  await searchField(app.screen, 'Cliente').search('43004')
  await searchField(app.screen, 'Dirección').pick('Elche')
  await searchField(app.screen, 'Artículo').search('LAN45')
  await at.button('Añadir línea').click()

  // The check of the pallet is held while its popup is closed. If the line were saved at once, it
  // would go in without pallet 46010.
  const release = erp.hold({ path: '/EstadoArticuloNumeroSerieParaCargas' })
  await at.read(46010)
  await at.inPopup('Cerrar').click()
  await expect(app.preloader).toBeVisible()
  release()
  await at.button('Añadir líneas').click()
  await expect(at.title).toHaveText('OC / 123')
  expect(palesOf(erp, 123).at(-1)).toEqual(['46010:0'])
})

test('a refused reopening is told, and a transport document needs its own addresses', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(118, 'Cargas terminadas')
  await at.option('Cambiar estado')
  await at.choose('Confirmar')
  // No fault is registered here: the refusal comes from the demo ERP itself, and the order keeps
  // its state.
  await expect(app.toasts).toContainText('La aduana')
  await expect(at.title).toHaveText('OC / 118')

  await at.openOrden(120, 'Cargas terminadas')
  await at.button('Albaranes').click()
  await app.screen.getByText('ALBARÁN AV / 8802').click()
  await expect(searchField(app.screen, 'Dirección del remitente *').input).toHaveValue(/Carcaixent/)
  // The sender is filled in, the place of delivery is not. Finishing has to name the gap, and
  // nothing may be printed.
  await expect(searchField(app.screen, 'Lugar de entrega *').input).toHaveValue('')
  await at.button('Finalizar e imprimir').click()
  await expectAlert(app, 'el lugar de entrega')
  expect(erp.sent('/ImprimirDocumentoExpedicionCMR')).toEqual([])

  await searchField(app.screen, 'Lugar de entrega *').pick('Gandia')
  const albaran = erp.datos.albaranesVenta.find(({ Numero }) => Numero === 8802)!
  // Changes a field that was also chosen here and one that was not. The choice made here, 51, wins
  // over the 1, while the new reference survives.
  Object.assign(albaran.cmr, { Id_DireccionLugarEntrega: 1, Referencia: 'R-2' }) // On another tablet.
  await at.button('Finalizar e imprimir').click()
  await expect.poll(() => albaran.impresiones).toBe(1)
  expect(albaran.cmr).toMatchObject({ Id_DireccionLugarEntrega: 51, Referencia: 'R-2' })
})

test('a signature that was erased is not sent, and a stored one keeps its id', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  const stored = { Id: 7, Nombre: '#ReceptorMercancia', Archivo: 'AAAA' }
  cargaOf(erp, 121).firmas = [stored]
  // The popup opens before the stored signature has arrived, so it has to be put in afterwards
  // without being lost or doubled.
  const release = erp.hold({ path: '/ObtenerFirmasExpedicion', times: 1 })
  await at.openOrden(121)
  await at.option('Firmar')
  await expect(page.getByRole('group', { name: 'Recibido por' })).toBeVisible()
  release()
  await expect(app.popup.getByAltText('signature')).toHaveCount(1)

  const pad = page.getByRole('group', { name: 'Cargado por' })
  // Starts a signature on the other pad and goes back without drawing anything.
  for (const name of ['Firmar', 'Editar']) await pad.getByRole('button', { name }).click()
  await at.inPopup('Aceptar').click()
  await expect(app.toasts).toContainText('Firmas guardadas')
  await expect(app.popup).toBeHidden()
  // One request with the stored signature alone, its id unchanged, and no entry for the pad left
  // empty.
  expect(erp.sent('/GuardarFirmasExpedicion').map(({ body }) => body)).toEqual([[stored]])
})

test('lines whose save is in doubt are looked for among those of the order, and not counted', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  async function addLinea() {
    await at.openOrden(122, 'Cargas pendientes')
    await at.option('Añadir línea')
    await searchField(app.screen, 'Línea de pedido').search('A/4603')
    await app.screen.getByText('A/4603-1 Halles du Midi').click()
    await app.screen.getByRole('textbox', { name: 'Cantidad' }).fill('1')
  }
  // How many alerts and presses it takes is not fixed, so each round dismisses what is open,
  // presses if the button is there, and looks for the order page. The short click timeout lets a
  // round end early when the button disappears.
  const addUntilDone = () =>
    expect(async () => {
      while (await app.dialog.isVisible()) await app.answer()
      const add = at.button('Añadir líneas')
      if (await add.isVisible()) await add.click({ timeout: 1000 }) // A slow save may have ended meanwhile.
      await expect(at.title).toHaveText('OC / 122', { timeout: 5000 })
    }).toPass()

  await addLinea()
  await addWithoutReply({ page, app, erp })
  const { lineas } = cargaOf(erp, 122)
  // The save failed, yet the order now has one line more, put there by somebody else. An app that
  // merely counted lines would take its own for saved; it has to look for A/4603 and, not finding
  // it, add it.
  lineas.push({ ...cargaOf(erp, 121).lineas[0]!, Id: 99_001, posiciones: [] })
  await addUntilDone()
  expect(cargasWith(erp, 4603)).toEqual([122])

  // Takes off the line just added for a second round, in which the save is done and only the reply
  // is lost.
  lineas.pop()
  await addLinea()
  await addWithoutReply({ page, app, erp }, { afterWork: true })
  await expectAlert(app, 'No se han podido cargar los datos')
  await expectAlert(app, 'Error')
  // Drops what the app held in memory. Adding the line again must still not put it into the order
  // twice.
  await page.reload()
  await page.locator('.page-stack > .page-current').first().waitFor({ state: 'attached' })
  await addLinea()
  await addUntilDone()
  expect(cargasWith(erp, 4603)).toEqual([122])
})

test('without sales order too, a new order whose reply was lost is asked about; the list shows it', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  async function addLinea(producto: string) {
    await searchField(app.screen, 'Cliente').search('43004')
    await searchField(app.screen, 'Dirección').pick('Elche')
    await searchField(app.screen, 'Artículo').search(producto)
    await at.button('Añadir línea').click()
  }
  // Relies on 123 being the highest number in the demo data, so anything above it was created by
  // this test. Gives one list of product codes for each new order.
  const productsOfNew = () =>
    erp.datos.ordenesCarga
      .filter(({ Numero }) => Numero > 123)
      .map(({ lineas }) => lineas.map(({ Producto }) => Producto.Codigo))

  await app.open(LIST)
  await at.showGroup('Cargas pendientes')
  await expect(at.rows).toHaveCount(5)
  await at.button('Añadir').click()
  await at.choose('Sin pedido')
  await addLinea('LAN45')
  await at.button('Continuar').click()
  erp.fail({ path: '/GuardarSinPedido', afterWork: true, times: 1 })
  await at.button('Guardar').click()
  await expectAlert(app, 'Compruebe la conexión')
  await at.button('Volver').click()
  // The order with LAN45 exists already, though its reply was lost. With another product added,
  // the form no longer equals what was saved, so the app must ask instead of creating a second
  // order.
  await addLinea('LAN78')
  await at.button('Continuar').click()
  await at.button('Guardar').click()
  await app.answer('Ya está hecho')
  await expect(app.toasts).toContainText('creará otra')
  await at.button('Volver').click()
  // LAN45 has left the form as saved; LAN78 remains and would go into an order of its own.
  await expect(app.screen.locator('.card')).toHaveText([/LAN78/])
  expect(productsOfNew()).toEqual([['LAN45']])

  await at.button('Volver').click()
  // LAN78 is still unsaved, hence the question on leaving. The list then has 6 rows instead of 5,
  // with the order whose reply was lost.
  await app.answer('Salir')
  await expect(at.rows).toHaveCount(6)
})

test('the way back from a line is free although the ERP answers no reading', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(121)
  await at.openLinea(1)
  // Never released, so the reading stays unanswered to the end of the test.
  erp.hold({ path: '/ReservarYCargarPaleXOrdenCarga' })
  await at.read(46004)
  await app.scan(barcodeOf(46005))
  // The second pallet is scanned as well, but only one request goes out while the first is
  // unanswered.
  await expect.poll(() => erp.sent('/ReservarYCargarPaleXOrdenCarga')).toHaveLength(1)
  await at.inPopup('Cerrar').click()
  await app.pressBack()
  await at.button('Volver').click()
  await expect(at.button('Finalizar expedición')).toBeVisible()
})

test('an order that the printer refuses is told by its number, also once its page is left', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await page.clock.install()
  await at.openOrden(121)
  // Only the first print is held and refused; the one after the 10 seconds goes through.
  const answer = erp.hold({ path: '/ImprimirOrdenDeCarga', refusal: 'Sin papel.', times: 1 })
  await at.option('Imprimir orden')
  await expect.poll(() => erp.sent('/ImprimirOrdenDeCarga')).toHaveLength(1)
  await page.clock.fastForward(10_000)
  await at.option('Imprimir orden') // Nor does it keep anybody from printing again.
  await expect(app.toasts).toContainText('Enviado a la impresora')
  await app.pressBack()
  // The refusal arrives when the order's page has been left, so the dialog has to say which order
  // it means.
  answer()
  await expect(app.dialog).toContainText('Imprimir orden OC/121')
})
