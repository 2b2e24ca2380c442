/*
 * Goes through what can happen to a pallet on an order: loaded, reserved, moved from another
 * order, released or refused, by reading it or by ticking it in a list. Most tests work on OC/121,
 * whose first line has four positions and starts with 46001 loaded and 46002 reserved; its second
 * line has two. An action is started on the page, its question or alert is answered, and palesOf
 * then tells what the ERP has recorded. Failures are ordered with erp.fail before the action they
 * are meant for. An alert has to be dealt with before the next step, since an open dialog also
 * keeps scans out.
 */
import { expect, test, type Erp } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { pale } from '../support/pale'
import { barcodeOf, cargaOf, expeditionPages, palesOf } from './expeditionPages'

/**
 * The three lists of a line, by the names that the page gives them. A pallet moves from the last
 * to the first as it is reserved and loaded.
 */
const [LOADED, RESERVED, FOR_PEDIDO] = [
  'Palés cargados',
  'Palés reservados para la carga',
  'Palés reservados para el pedido',
]

test('a read pallet is loaded, refused, or moved here after a question', async ({ page, app, erp }) => {
  test.slow()
  const at = expeditionPages({ page, app })
  await at.openOrden(121)
  await at.openLinea(0)

  await at.read(46002)
  await expect(app.popup).toContainText(/46002.*Lane Late.*56/)
  await at.inPopup('Confirmar').click()
  await expect(at.list(LOADED)).toContainText('46002')
  // The same pallet again: it is refused, and the order does not count it twice.
  await at.readAndConfirm(46002)
  await expectAlert(app, 'ya está cargado en esta orden')
  // A pallet that is loaded elsewhere is refused outright, whereas one that is only reserved
  // elsewhere, like 46006 below, can be moved.
  await at.readAndConfirm(46033)
  await expectAlert(app, 'Ya está cargado en la orden de carga OC/120')

  await at.readAndConfirm(46006)
  await expect(app.dialog).toContainText('OC/122')
  // A scan while a question is open must not answer it or start another pallet; the code is only
  // told.
  await app.scan(barcodeOf(46010))
  await expect(app.toasts).toContainText(`${barcodeOf(46010)}. Cierre antes esta ventana`)
  // The back key closes the question like a refusal, and OC/122 keeps its pallet.
  await app.pressBack()
  expect(palesOf(erp, 122)[0]).toEqual(['46006:1'])
  await at.readAndConfirm(46006)
  await expect(app.dialog).toContainText(/OC\/122.*para el pedido A\/4602/)
  // There are two questions, whether to take the pallet from OC/122 and whether to reserve and
  // load it here. Cancelling the second must undo nothing, as nothing has been done yet.
  await app.answer('Confirmar')
  await app.answer('Cancelar')
  expect(palesOf(erp, 122)[0], 'nothing is moved before the last answer').toEqual(['46006:1'])
  await at.readAndConfirm(46006)
  await app.answer('Confirmar')
  await app.answer('Reservar y cargar')
  await expect(at.outcome).toContainText('Palé 46006 cargado')

  // No pallet is ticked, since this option asks for one to be read.
  await at.act(RESERVED, [], 'Reservar otro palé')
  await expect(app.popup.getByRole('textbox')).toBeVisible()
  await app.scan(barcodeOf(46010))
  await expect(app.popup).toContainText('Pedido: Naranja Lane Late')
  await at.inPopup('Confirmar').click()
  await expect(at.list(RESERVED)).toContainText('46010')
  // The four positions are taken by 46001, 46002, 46006 and 46010, so a fifth pallet finds no
  // room.
  await at.readAndConfirm(46011)
  await app.answer('Solo reservar')
  await expectAlert(app, 'No se puede reservar el palé 46011. Todos los palés de la línea')

  expect(palesOf(erp, 121)).toEqual([['46001:2', '46002:2', '46006:2', '46010:1'], []])
  expect(palesOf(erp, 122)).toEqual([[], []])
})

test('ticked pallets are reserved, loaded, given a temperature, unloaded and released; the line is deleted', async ({
  page,
  app,
  erp,
}) => {
  test.slow()
  const at = expeditionPages({ page, app })
  await at.openOrden(121)
  // The first try to load the reservations fails, and the line has to recover with Reintentar.
  erp.fail({ path: '/ReservasPalesXLineaPedidoVenta', status: 500, times: 1 })
  await at.openLinea(1)
  await at.button('Reintentar').click()

  // Pallet 46004 is reserved and loaded in two steps, 46005 in one. Together they fill the line.
  await at.act(FOR_PEDIDO, [46004], 'Reservar palé')
  await at.act(RESERVED, [46004], 'Cargar palé')
  await expect(at.list(LOADED)).toContainText('46004')
  await at.act(FOR_PEDIDO, [46005], 'Reservar y cargar palé')
  await expect(app.screen).toContainText('2 de 2')

  await at.act(LOADED, [46004, 46005], 'Cambiar temperatura')
  await at.choose('Cancelar')
  // The two pallets and one further box of the same list. Cancelling leaves them ticked, so the
  // next call passes no pallets.
  await expect(at.list(LOADED).getByRole('checkbox', { checked: true })).toHaveCount(3)
  await at.act(LOADED, [], 'Cambiar temperatura')
  await at.sheet.getByRole('textbox').pressSequentially('-1,5')
  await at.choose('Guardar')
  await expect(at.list(LOADED).getByText('Temperatura -1,5°C')).toHaveCount(2)
  // Once the temperature has been saved the ticks are gone.
  await expect(at.list(LOADED).getByRole('checkbox', { checked: true })).toHaveCount(0)

  erp.fail({ path: '/CambiarEstadoPaleXOrdenCarga', refusal: 'Ya va precintado.', times: 1 })
  await at.act(LOADED, [46004], 'Descargar palé')
  await expectAlert(app, 'Ya va precintado')
  // A refusal clears the ticks as well, so the next act can tick 46004 again by clicking it.
  await expect(at.list(LOADED).getByRole('checkbox', { checked: true })).toHaveCount(0)
  await at.act(LOADED, [46004], 'Descargar palé')
  await at.act(RESERVED, [46004], 'Eliminar reserva')
  await expect(at.list(FOR_PEDIDO)).toContainText('46004')
  // The released pallet has left the line altogether, unlike an unloaded one, which stays with
  // state 0.
  expect(palesOf(erp, 121)[1]).toEqual(['46005:2'])

  await at.button('Eliminar').click()
  await app.answer('Eliminar')
  await at.showLines()
  await expect(at.lines).toHaveText([/Lane Late/])
  await at.option('Eliminar orden')
  await app.answer('Eliminar')
  await expect(at.title).toHaveText('Central Carcaixent')
  // The deleted order is no longer found, which cargaOf gives as undefined.
  expect(cargaOf(erp, 121)).toBeUndefined()
  // Only the list may be left on the stack. A page of the deleted order that stayed below it would
  // come up with the back key.
  await expect.poll(() => page.evaluate(() => window.mainStack?.pages.value.length)).toBe(1)
  await app.pressBack()
  await expect(at.button('Menú'), 'the back key still leads home').toBeVisible()
})

test('the component of a composed article is no other product', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  const linea = cargaOf(erp, 121).lineas[0]!
  const { Producto: Componente } = linea
  // The line now asks for an article made up of what it asked for before. Its pallets carry the
  // component, so their product has another Id than the line's.
  linea.Producto = { ...Componente, Id: 9000, Composicion: { Componentes: [{ Componente }] } }
  await at.openOrden(121)
  await at.openLinea(0)
  // Pallet 46021 carries neither the article nor its component and is told as another product, but
  // 46010 below is not.
  await at.read(46021)
  await expect(app.popup).toContainText('Otro producto que el del pedido')
  await at.inPopup('Cancelar').click()
  await at.read(46010)
  await expect(app.popup).toContainText('46010')
  await expect(app.popup).not.toContainText('Otro producto')
  await at.inPopup('Cancelar').click()

  await at.readAndConfirm(46006)
  await expect(app.dialog, 'held for another load').toContainText('OC/122')
  await app.answer('Confirmar')
  await app.answer('Reservar y cargar')
  // The ERP is asked repeatedly, as nothing on the page is awaited after the last answer.
  await expect.poll(() => palesOf(erp, 121)[0]).toContain('46006:2')
})

/** Besides 46002. */
function reserveTwoMore(erp: Erp) {
  const { posiciones } = cargaOf(erp, 121).lineas[0]!
  // The first two positions hold 46001 and 46002, so index + 2 puts 46003 into the third and 46010
  // into the fourth. The line is full then.
  for (const [index, NumeroSerie] of ['46003', '46010'].entries())
    Object.assign(posiciones[index + 2]!, { idPale: pale(erp, NumeroSerie).Id, Estado: 1 })
}

test('ticked pallets are all tried, and those that cannot be loaded are told together', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  reserveTwoMore(erp)
  await at.openOrden(121)
  await at.openLinea(0)
  const path = '/CambiarEstadoPaleXOrdenCarga'
  erp.fail({ path, status: 500, times: 1 })
  erp.fail({ path, refusal: 'Ya va precintado.', times: 1 }) // The latest one first.
  // The refusal meets 46002, the error 500 meets 46003, and 46010 gets through. Loading goes on
  // after either failure.
  await at.act(RESERVED, [46002, 46003, 46010], 'Cargar palé')
  // Both failures are in one alert, and no second dialog follows.
  await expectAlert(app, /palé 46002. Ya va precintado.\s*46003: .*error \(500\)/)
  await expect(app.dialog).toBeHidden()
  expect(palesOf(erp, 121)[0]).toEqual(['46001:2', '46002:1', '46003:1', '46010:2'])
})

test('each reservation is deleted for itself, and those not tried without a reply are named', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  reserveTwoMore(erp)
  await at.openOrden(121)
  await at.openLinea(0)

  // Unlike loading, deleting stops at an error of the server: 46002 may or may not be gone, so the
  // other two are not sent and are named as such.
  erp.fail({ path: '/BorrarReservaXOrdenCarga', status: 500, times: 1 })
  await at.act(RESERVED, [46002, 46003, 46010], 'Eliminar reserva')
  await expectAlert(app, /46002: .*No se ha enviado: Eliminar reserva 46003, 46010/s)
  expect(erp.sent('/BorrarReservaXOrdenCarga')).toHaveLength(1)

  // A refusal is a clear answer, so here the others are still tried. 46003 and 46010 are released
  // and only 46002 stays.
  erp.fail({ path: '/BorrarReservaXOrdenCarga', refusal: 'Ya está en el muelle.', times: 1 })
  await at.act(RESERVED, [46002, 46003, 46010], 'Eliminar reserva')
  await expectAlert(app, '46002: Ya está en el muelle.')
  await expect.poll(() => palesOf(erp, 121)[0]).toEqual(['46001:2', '46002:1'])
})

test('without a network the ticks and all lists stay, and the next tap sends', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(121)
  await at.openLinea(0)
  await at.openScanner()
  // Cut off only after the scanner is open, as the order and its line need the network to load.
  await page.context().setOffline(true)
  await app.scan(barcodeOf(46010))
  await expect(at.outcome).toContainText('No se ha enviado')
  await at.inPopup('Cerrar').click()
  // Closing the scanner loads the line again, which fails too. The lists must keep what they
  // showed.
  await expectAlert(app, 'No se han podido cargar los datos')

  await at.act(RESERVED, [46002], 'Eliminar reserva')
  await expectAlert(app, '46002: No se ha enviado')
  await at.act(FOR_PEDIDO, [46003], 'Reservar y cargar palé')
  await expectAlert(app, 'No se ha enviado')
  await expect(app.dialog).toBeHidden()
  // Nothing was sent, so the tick stays for another try.
  await expect(at.list(FOR_PEDIDO).getByRole('checkbox', { name: '46003' })).toBeChecked()

  await page.context().setOffline(false)
  // No pallet is passed: the tick on 46002 from before is still there, and clicking it would take
  // it away.
  await at.act(RESERVED, [], 'Eliminar reserva')
  await expect.poll(() => palesOf(erp, 121)[0]).toEqual(['46001:2'])
})

test('a pallet that another order would lose for nothing is refused unasked', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(121)
  await at.openLinea(0)
  // The pallet cannot be looked up the first time, which has to be told as a failure and not as a
  // wrong product.
  erp.fail({ path: '/EstadoArticuloNumeroSerieParaCargas', status: 500, times: 1 })
  await at.readAndConfirm(46021)
  await expectAlert(app, 'consultar el palé 46021. El servidor ha respondido con un error (500)')
  await at.readAndConfirm(46021)
  await expectAlert(app, 'Lleva Naranja Navelina')

  const linea = cargaOf(erp, 121).lineas[0]!
  // Drops the empty positions, so the line is full with 46001 and 46002.
  linea.posiciones = linea.posiciones.filter(({ idPale }) => idPale)
  // Moving 46006 would take it from OC/122 with no room for it here. It is refused before the
  // question, and no request to reserve it goes out.
  await at.readAndConfirm(46006)
  await expectAlert(app, 'No se puede reservar el palé 46006. Todos los palés de la línea')
  expect(palesOf(erp, 122)[0]).toEqual(['46006:1'])
  expect(erp.sent('/ReservarPaleEnLineaPedido')).toEqual([])
})

test('a reservation that has lost its pallet takes no other one from the list', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  // Two reservations, the first with null for its pallet. The list must pass over it and still
  // show 46003.
  const [lost, other] = [null, { Id: 46003, NumeroSerie: '46003', Existencias: [] }].map(
    UnidadContenedora => ({
      UnidadContenedora,
      ReservaExpedicion: null,
      Cargada: false,
    }),
  )
  erp.fail({ path: '/ReservasPalesXLineaPedidoVenta', status: 200, body: [lost, other] })
  await at.openOrden(121)
  await at.openLinea(0)
  await expect(at.list(FOR_PEDIDO)).toContainText('46003')
})

test('a pallet that is only to be reserved is not loaded, with continuous reading either', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(121)
  await at.openLinea(0)
  await at.act(RESERVED, [], 'Reservar otro palé')
  await expect(app.popup.getByRole('textbox')).toBeVisible()
  await app.scan(barcodeOf(46010))
  // Even with continuous reading a pallet that is only to be reserved has to be confirmed.
  await at.inPopup('Confirmar').click()
  await expect(at.list(RESERVED)).toContainText('46010')
  // The next reading is an ordinary one again: 46011 is loaded at once with state 2, while 46010
  // keeps its 1.
  await at.read(46011)
  await expect.poll(() => palesOf(erp, 121)[0]).toEqual(['46001:2', '46002:1', '46010:1', '46011:2'])
})

test('a refused load of a ticked pallet is told with continuous reading too', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(121)
  await at.openLinea(0)
  erp.fail({ path: '/CambiarEstadoPaleXOrdenCarga', refusal: 'Ya va precintado.', times: 1 })
  // The waiting starts here and is only awaited after the action, because the message may be gone
  // by then.
  const told = at.tells(/No se puede cargar el palé 46002.*Ya va precintado/)
  await at.act(RESERVED, [46002], 'Cargar palé')
  await told
})

test('continuous reading stays on its own of two equal lines, and a failure is heard and seen', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(123, 'Cargas pendientes')
  // The first two lines of OC/123 are equal; the second is opened, and the readings must not slip
  // to the first.
  await at.openLinea(1)

  erp.fail({ path: '/ReservarYCargarPaleXOrdenCarga', status: 500, times: 1 })
  const told = at.tells(`${barcodeOf(46010)}: El servidor ha respondido con un error`)
  await at.read(46010)
  // After an error 500 it is not known whether the ERP has loaded the pallet, so it is marked as
  // unanswered and not as refused.
  await expect(app.popup, 'it may be on the lorry').toContainText('Sin respuesta')
  await app.scan(barcodeOf(46011))
  await told
  // Only 46011 counts. The pallet without a reply is left out of the total until it is read again.
  await expect(app.popup).toContainText('1 de 2')
  await expect(at.outcome).toContainText('Palé 46011 cargado correctamente')
  // The failure of 46010 is heard first, then the success of 46011.
  expect(await app.deviceCalls('sound')).toEqual(['media/ErrorCarga.mp3', 'media/CargaCorrecta.mp3'])

  await at.inPopup('Cerrar').click()
  await at.read(46010)
  await expect(app.popup).toContainText('2 de 2')
  // One more than the line can take: it is not loaded, and the scanner closes by itself.
  await app.scan(barcodeOf(46012))
  await expect(app.toasts).toContainText('Se ha llegado al total de la carga')
  await expect(app.popup).toBeHidden()
  // The first line stays empty. On the second, 46011 stands before 46010, which only got through
  // at its second reading.
  expect(palesOf(erp, 123)).toEqual([[], ['46011:2', '46010:2'], []])
})

test('a line that is gone is told, whoever has deleted it, and its twin is left alone', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  const { lineas } = cargaOf(erp, 123)
  // A fourth line, equal to the first but for its Id. The deep copy gives it positions of its own,
  // so the two do not change together.
  lineas.push(structuredClone({ ...lineas[0]!, Id: 99_001 }))
  await at.openOrden(123, 'Cargas pendientes')
  await at.openLinea(3)
  // Takes the open line away in the ERP, as if it had been deleted elsewhere. The app learns of it
  // when it loads again after the scanner.
  lineas.pop()
  await at.openScanner()
  await at.inPopup('Cerrar').click()
  await expectAlert(app, 'Esta línea ya no está')

  await at.openLinea(1)
  // The ERP deletes the line and fails only afterwards. The app first tells of the failure and
  // then, having loaded again, that the line is gone.
  erp.fail({ path: '/EliminarLineas', afterWork: true, times: 1 })
  await at.button('Eliminar').click()
  await app.answer('Eliminar')
  await expectAlert(app, 'Compruebe la conexión')
  await expectAlert(app, 'Esta línea ya no está')
  await at.showLines()
  // Of the two equal lines the first is still there, along with the third.
  await expect(at.lines).toHaveText([/Lane Late/, /Limón/])
})

test('what can be done with ticked pallets stays at hand on a full lorry', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  const linea = cargaOf(erp, 121).lineas[0]!
  // Copies the first, loaded position for each of the first 26 pallets, with an Id of its own, so
  // the list is far longer than the screen.
  linea.posiciones = erp.datos.pales
    .slice(0, 26)
    .map(({ Id }, index) => ({ ...linea.posiciones[0]!, Id: 9000 + index, idPale: Id }))
  await at.openOrden(121)
  await at.openLinea(0)
  // Tapping the last box scrolls to the end of the list, and the button has to be in sight even
  // there.
  await at.list(LOADED).getByRole('checkbox').last().click()
  await expect(at.list(LOADED).getByRole('button', { name: 'Opciones' })).toBeInViewport()
})
