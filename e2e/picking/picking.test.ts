import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { pale } from '../support/pale'
import { searchField } from '../support/searchField'
import { barcodeOf, envasesOn, lineasOf, pickingPage, POSTING, REMOVAL, row } from './pickingPage'

test('a line is served by reservation, by a transfer of ticked and read boxes, and by repacking', async ({
  page,
  app,
  erp,
}) => {
  test.slow()
  const ui = pickingPage({ page, app, erp })
  const { reservas, card } = ui
  await ui.openLinea()
  // The starting point of the sum this test follows: 30, plus 40 from the reserved 47501, plus 3
  // boxes from 47503, plus a repacked pallet of 47, makes 120.
  await expect(reservas).toContainText('30 de 120')

  await ui.showWhole('47501')
  await expect(ui.popup('Palé leído')).toContainText('Pedido: Naranja Lane Late')
  await ui.confirmPale()
  await expect(reservas).toContainText('70 de 120')
  await expect(app.screen.locator('.card', { hasText: '4701-1' }).first()).toContainText('70 / 120')
  await button(row(reservas, '47501'), 'Imprimir').click()
  await expect.poll(() => erp.datos.etiquetas).toContainEqual({ idPale: pale(erp, '47501').Id })

  await app.screen.getByRole('button', { name: 'Más' }).click()
  await ui.popup('Configuración').getByText('Leer las cajas en los traspasos').click()
  await button(ui.popup('Configuración'), 'Confirmar').click()
  await button(reservas, 'Gestionar').click()
  // With box reading switched on, Traspasos is the sole tab of the card. Reprocesados can be
  // chosen further down, after the setting has been switched off.
  await expect(card.getByRole('tab')).toHaveText(['Traspasos'])
  await ui.read('47511')
  await expect(card).toContainText('47511')
  // The pallet is found here by the code of one of its boxes, and that box counts at once, hence 1
  // de 12.
  await ui.read('47503', '4701000002')
  const cajas = ui.popup('Lectura de cajas')
  await expect(cajas.getByRole('status')).toHaveText('1 de 12')
  // Ticking a box counts like reading it. This makes two, the box from elsewhere is refused
  // without counting, and 4701000009 makes three.
  await cajas.getByRole('checkbox', { name: '4701000005' }).click()
  await button(cajas, 'Leer caja').click()
  await app.showToCamera('4201000001')
  await expect(app.toasts).toContainText(/La caja no está en este palé.*4201000001/)
  await button(cajas, 'Leer caja').click()
  await app.showToCamera('4701000009')
  await expect(cajas.getByRole('status')).toHaveText('3 de 12')
  await app.pressBack()
  // Changed while the card is open: the three boxes already read must stay counted.
  await app.setSettings({ 'Picking.LecturaCajas.LecturaEnTraspaso': false })
  await expect(card).toContainText('3 / 40')
  await ui.finish()
  await expect(reservas).toContainText('73 de 120')
  await button(reservas, 'Confirmar').click()
  await expect(app.toasts).toContainText('Movimientos registrados')
  // Three boxes moved, so 47511 goes from 30 to 33 and 47503 from 12 to 9. The check after it
  // makes sure that they are the very boxes that were read or ticked.
  expect(envasesOn(erp, '47511', '47503')).toEqual([33, 9])
  const moved = erp.datos.cajas.filter(({ idPale }) => idPale === pale(erp, '47511').Id)
  expect(moved.map(caja => caja.CodigoBarras)).toEqual(['4701000002', '4701000005', '4701000009'])

  await button(reservas, 'Gestionar').click()
  await ui.tab('Reprocesados').click()
  await button(card, 'Nuevo palé').click()
  const confeccion = ui.popup('Confección del reprocesado')
  // 47 is what the line still lacks after 73 of 120.
  await confeccion.getByRole('textbox', { name: 'Envases por palé' }).fill('47')
  await button(confeccion, 'Confirmar').click()
  await button(card, 'Confección').click()
  // Closing with Cerrar must discard this 9; the pending row further down still shows 47.
  await confeccion.getByRole('textbox', { name: 'Envases por palé' }).fill('9')
  await button(confeccion, 'Cerrar').click()
  await ui.read('47504')
  // One read gives two rows for this pallet, and each gets its own count. The card cannot be
  // confirmed before they are filled in.
  await expect(row(card, '47504')).toHaveCount(2)
  await expect(button(card, 'Confirmar')).toBeDisabled()
  await ui.count(row(card, '47504').first(), 18)
  // 99 is more than can be taken. The new pallet holds 47 and 18 come from the first row, so 29
  // are left for this one.
  await ui.count(row(card, '47504').last(), 99)
  await ui.finish()
  await expect(row(reservas, 'Nuevo Palé')).toContainText('47')
  // The new pallet exists only as a pending row so far, so there is no label to print yet.
  await expect(button(row(reservas, 'Nuevo Palé'), 'Imprimir')).toBeDisabled()
  await button(reservas, 'Confirmar').click()
  await expect(row(reservas, 'Nuevo Palé')).toBeHidden()
  await expect(reservas).toContainText(/120 de 120.*3 de 3/)
  // The serial number is not known in advance, so the new pallet is taken as the last one in the
  // data.
  expect(envasesOn(erp, '47504', erp.datos.pales.at(-1)!.NumeroSerie)).toEqual([2, 47])

  await ui.tab('Completas').click()
  await expect(reservas).toBeHidden()
  await expect(app.screen.locator('.card', { hasText: '4701-1' })).toContainText('120 / 120')
})

test('the list shows what both search fields say, also when it has been loaded anew', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  const lineas = app.screen.locator('.lineas .card')
  await ui.open()
  await app.screen.getByLabel('Referencia').fill('pk')
  await expect(lineas).toHaveText([/4701-1/, /4702-1/])
  await app.screen.getByLabel('Cliente').fill('hallès')
  // Both fields apply together: pk leaves two lines and hallès one of them. They also stay in
  // force when the tab changes, so Completas shows 4701-2 alone.
  await expect(lineas).toHaveText([/4701-1/])
  await ui.tab('Completas').click()
  await expect(lineas).toHaveText([/4701-2/])

  await ui.tab('Pendientes').click()
  await expect(lineas).toHaveText([/4701-1/])
  const linea = erp.datos.lineasPedido.find(({ PedidoVenta }) => PedidoVenta.Numero === 4701)!
  erp.datos.lineasPedido.push({ ...linea, Id: 47019, Orden: 9 })
  // Tapping the tab that is already chosen loads the list again. The added line has to appear,
  // still filtered by both fields.
  await ui.tab('Pendientes').click()
  await expect(lineas, 'with what the office has added').toHaveText([/4701-1/, /4701-9/])
})

test('lists that the ERP refuses because there are none are empty, and unread ones have no count', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  // Here the ERP answers, but with Valor false. The page tells the message and treats the list as
  // empty, whereas a failed request leaves the list unread and offers Reintentar.
  const refuse = (path: string, Mensaje: string) => erp.fail({ path, body: { Valor: false, Mensaje } })
  refuse('/ReservasLineasPedidoVentaParaPicking', 'Sin reservas.')
  // Applies to one request and is met before the lasting refusal set above. The first load
  // therefore shows dashes for unknown counts, and the retry gets the refusal and shows 0.
  erp.fail({ path: '/ReservasLineasPedidoVentaParaPicking', status: 500, times: 1 })
  refuse('/UltimosPalesTraspasadosReprocesadosSinPedido', 'Sin palés.')
  await ui.open()
  await app.screen.getByRole('button', { name: '4701-1' }).click()
  await expect(ui.reservas).toContainText(/– de 120.*– de 3/)
  await button(ui.reservas, 'Reintentar').click()
  await expect(app.toasts).toContainText('Sin reservas.')
  await expect(ui.reservas).toContainText('0 de 120')
  await expect(app.screen).not.toContainText('Reintentar')

  // Set this late because the first part of the test needs the list to show 4701-1.
  refuse('/LineasPedidoVentaParaPicking', 'Sin líneas.')
  await ui.tab('Completas').click()
  await expect(app.toasts).toContainText('Sin líneas.')
  await expect(app.screen).toContainText('No hay líneas')
  await ui.tab('Sin pedido').click()
  await expect(app.toasts).toContainText('Sin palés.')
  await expect(app.screen).not.toContainText('Reintentar')
})

test('the packaging is found through its family, and the one that the card shows is posted', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  const { reservas, card } = ui
  await ui.openLinea()
  await button(reservas, 'Gestionar').click()
  await ui.tab('Reprocesados').click()
  await button(card, 'Nuevo palé').click()
  const confeccion = ui.popup('Confección del reprocesado')
  const familia = searchField(confeccion, 'Familia de producto')
  const producto = searchField(confeccion, 'Producto')
  // Family and product depend on each other: the family is locked while a product is chosen, and
  // once that is removed the product is locked until a family is picked.
  await expect(familia.input).toBeDisabled()
  await producto.press('Quitar')
  await expect(producto.input).toBeDisabled()
  await familia.pick('Lane Late')
  await producto.press('Buscar')
  // Awaited first, because a count of zero for NAV67 would also be met by a list that has not
  // loaded yet.
  await expect(producto.rows.filter({ hasText: 'LAN78' })).toBeVisible()
  await expect(producto.rows.filter({ hasText: 'NAV67' })).toHaveCount(0)
  await producto.rows.filter({ hasText: 'LAN78' }).click()
  await button(confeccion, 'Confirmar').click()

  await button(card, 'Confección').click()
  // Cancelar puts the form back to LAN45 without a family, but does not touch the card. The
  // confirmed LAN78 stays in force and is what the posting at the end must contain.
  await button(confeccion, 'Cancelar').click()
  await button(card, 'Confección').click()
  await expect(producto.input).toHaveValue(/LAN45/)
  await expect(familia.input).toHaveValue('')
  await button(confeccion, 'Cerrar').click()
  await expect(card).toContainText(/40 × .*7\/8/)

  await ui.read('47502')
  await ui.count(row(card, '47502'), 25)
  await button(card, 'Confirmar').click()
  // 25 boxes counted for a pallet of 40 envases do not match, so the card asks. Cancelling keeps
  // the movement, and finish() carries on from there.
  await expect(ui.sheet).toContainText('De 25 cajas salen 40 envases')
  await button(ui.sheet, 'Cancelar').click()
  await ui.finish()
  await button(reservas, 'Confirmar').click()
  await expect(app.toasts).toContainText('Movimientos registrados')
  expect(erp.sent(POSTING)[0]?.body).toMatchObject([
    { ConfeccionReprocesado: { Producto: { Codigo: 'LAN78' }, EnvasesPorPale: 40 } },
  ])
})

test('boxes that are read faster than the ERP answers all count', async ({ page, app, erp }) => {
  test.slow()
  app.preset({
    settings: {
      'Picking.LecturaCajas.LecturaEnTraspaso': true,
      'Picking.LecturaCajas.LecturaContinuaCodigosBarrasManual': true,
    },
  })
  const ui = pickingPage({ page, app, erp })
  await ui.openLinea()
  await button(ui.reservas, 'Gestionar').click()
  await ui.read('47511')
  await expect(ui.card).toContainText('47511')
  await ui.read('47503')
  const counted = ui.popup('Lectura de cajas').getByRole('status')
  await expect(counted).toHaveText('0 de 12')
  await app.scan('4701000004')
  // A scan counts although Leer caja has not been tapped yet.
  await expect(counted).toHaveText('1 de 12')
  await button(ui.popup('Lectura de cajas'), 'Leer caja').click()
  await expect(app.popup.getByRole('textbox')).toBeFocused()

  // Half a second of delay on one lookup lets the following codes arrive while it is open.
  // 4701000002 is scanned twice but counts once, so the box read before and three new ones make 4.
  erp.fail({ path: '/ElaboratedItemXCode', delayMs: 500, times: 1 })
  for (const caja of ['4701000001', '4701000002', '4701000002', '4701000003']) await app.scan(caja)
  await expect(app.popup).toContainText('4 / 12')
  // The field must keep the focus, or the next code would have nowhere to go.
  await expect(app.popup.getByRole('textbox')).toBeFocused()
  await expect(ui.card).toContainText('4 / 40')

  // Two layers are open, the entry of codes and the list of boxes, and each takes one press.
  await app.pressBack()
  await app.pressBack()
  await ui.read('47502')
  await expect(ui.popup('Lectura de cajas')).toContainText('no tiene cajas con código')
  await app.pressBack()
  // This press is about leaving the card, whose four boxes are not confirmed, so the page asks
  // before it discards them.
  await app.pressBack()
  await app.answer('Descartar')
  await expect(ui.card).toBeHidden()
})

test('pallets are scanned without a tap, or the page says what to do first', async ({ page, app, erp }) => {
  const { reservas, card, popup, confirmPale, open, openLinea, tab } = pickingPage({ page, app, erp })
  // Scans a pallet at a moment when the page has no use for it. The toast must repeat the barcode,
  // so that the user knows which read was lost, and name the step to take first.
  async function expectAdvice(advice: string) {
    await app.scan(barcodeOf('47501'))
    await expect(app.toasts).toContainText(`${barcodeOf('47501')}. ${advice}`)
  }
  await open()
  await expectAdvice('Toque una línea de pedido')
  await tab('Sin pedido').click()
  await expectAdvice('Pulse antes «Gestionar palé»')
  await app.pressBack()

  await openLinea()
  await expectAdvice('Pulse antes «Palé completo»')
  await button(reservas, 'Palé completo').click()
  await app.scan(barcodeOf('47502'))
  await expect(popup('Palé leído')).toContainText('47502')
  // Pallet 47502 is still waiting in the popup, and a second read must not replace it.
  await expectAdvice('Confirme o cancele antes este palé')
  // Clicks the backdrop near its corner, beside the popup. That closes it without a decision, so
  // the waiting pallet is reported as not attended to.
  await page.locator('.popup-backdrop').click({ position: { x: 5, y: 5 } })
  await expect(app.toasts).toContainText('Lectura no atendida: 47502. Vuelva a leer')

  await button(reservas, 'Gestionar').click()
  // Holds the first lookup so that the second scan comes in while it is open. Both pallets are
  // then offered one after the other: 47511 becomes the destination and 47502 a row to take from.
  const release = erp.hold({ path: '/ObtenePalePorCodigoDeBarras', times: 1 })
  await app.scan(barcodeOf('47511'))
  await app.scan(barcodeOf('47502'))
  release()
  await expect(popup('Palé leído')).toContainText('47511')
  await confirmPale()
  await expect(popup('Palé leído')).toContainText('47502')
  await confirmPale()
  await expect(card.locator('header').first()).toContainText('47511')
  await expect(row(card, '47502')).toBeVisible()
})

test('pallets are checked against their reservations', async ({ page, app, erp }) => {
  test.slow()
  const ui = pickingPage({ page, app, erp })
  const { reservas, card, sheet } = ui
  // Relies on the state of the card: the same read can be refused for another reason, or accepted,
  // depending on what was read before it.
  async function expectRefused(serie: string, reason: string) {
    await ui.read(serie)
    await expect(app.toasts).toContainText(reason)
  }
  await ui.openLinea()
  await button(reservas, 'Gestionar').click()

  await ui.show(barcodeOf('47506'))
  await expect(app.dialog).toContainText('no está en existencias')
  await app.answer()
  // The first pallet read becomes the destination and has to be reserved for this order. 47501 has
  // no reservation, and 47513 has one for another order.
  await expectRefused('47501', 'debe estar reservado para este pedido')
  await expectRefused('47513', 'reservado para el pedido A/4702')
  // The code carries 0414 in front of the usual barcode and must still lead to the same pallet.
  // From here on, reads are for pallets to take from.
  await ui.read('47511', `0414${barcodeOf('47511')}`)
  await expect(card).toContainText('47511')
  await expectRefused('47511', 'es el de destino')
  await expectRefused('47512', 'ya está reservado para este pedido')

  await ui.read('47513')
  await button(sheet, 'Cancelar').click()
  expect(lineasOf(erp, '47513')).toEqual([47021])
  await ui.read('47513')
  await button(sheet, 'Confirmar').click()
  await expect(row(card, '47513')).toBeVisible()
  expect(lineasOf(erp, '47513'), 'until the movement is posted').toEqual([47021])
  await expectRefused('47513', 'ya está en la lista')

  // Reads the next pallet by serial number instead of barcode; it has to join the same list as the
  // second entry.
  await button(card, 'Leer palé').click()
  await app.popup.getByRole('radio', { name: /serie/i }).click()
  await app.scan('47514')
  await ui.confirmPale()
  await expect(card.getByRole('listitem')).toHaveCount(2)

  // The card holds two unconfirmed pallets, so leaving it asks first, and Cancelar keeps
  // everything as it is.
  await ui.tab('Con pedido').click()
  await app.answer('Cancelar')
  await ui.tab('Reprocesados').click()
  await expect(sheet).toContainText('Movimiento sin guardar')
  // Agreeing drops the movement. Traspasos is empty afterwards, and the last change of tab goes
  // through without a question.
  await button(sheet, 'Confirmar').click()
  await ui.tab('Traspasos').click()
  await expect(card.getByRole('listitem')).toHaveCount(0)
  await ui.tab('Con pedido').click()
  await expect(card).toBeHidden()
})

test('a pending movement outlasts reloads and other taps, and is not posted once it is deleted', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  const { reservas, sheet } = ui
  await ui.openLinea()
  await button(reservas, 'Gestionar').click()
  await ui.transfer(10, '47502', '47511')
  const pending = row(reservas, 'Sin confirmar')
  // The other order lines are inert while a movement is pending, so a tap cannot move the page to
  // 4702-1.
  await expect(app.screen.locator('[inert]')).toContainText('4702-1')
  // Three ways to leave follow: a tab, the back button and the navigation bar. Each has to ask,
  // and each Cancelar has to keep the movement.
  await ui.tab('Sin pedido').click()
  await app.answer('Cancelar')
  await app.pressBack()
  await app.answer('Cancelar')
  await app.screen.getByRole('navigation').getByRole('button').last().click()
  await app.answer('Cancelar')

  await button(reservas.getByRole('listitem').first(), 'Eliminar').click()
  await expect(sheet).toContainText('¿Quitar 47511?')
  await button(sheet, 'Confirmar').click()
  // The line had 30 reserved and 10 pending. With the reservation of 47511 gone, the pending 10
  // are what remains, and their row must outlast the change.
  await expect(reservas).toContainText('10 de 120')
  await expect(pending).toBeVisible()

  await button(pending, 'Eliminar').click()
  await button(sheet, 'Confirmar').click()
  await expect(button(reservas, 'Gestionar')).toBeVisible()
  await expect(button(reservas, 'Confirmar')).toBeHidden()
  // The one removal belongs to the reservation of 47511. The pending row was known to the page
  // alone, so dropping it sends nothing, and no posting may follow.
  expect([erp.sent(REMOVAL).length, erp.sent(POSTING).length]).toEqual([1, 0])
})

test('movements on their way are not left unasked, and stay when the ERP refuses them', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  await ui.openLinea()
  await button(ui.reservas, 'Gestionar').click()
  await ui.transfer(10, '47502', '47511')
  // Holds the posting and has it refused once refuse() is called, which leaves time to try to
  // leave the page in between.
  const refuse = erp.hold({ path: POSTING, body: { Valor: false, Mensaje: '["Cámara cerrada"]' } })
  await button(ui.reservas, 'Confirmar').click()
  // The page may be left only after the posting has really gone out; before that there would be
  // nothing unanswered to ask about.
  await expect.poll(() => erp.sent(POSTING)).toHaveLength(1)
  await expect(app.preloader).toBeVisible()
  await app.pressBack()
  await app.pressBack()
  await expect(app.dialog).toContainText('Lo enviado aún no tiene respuesta')
  await app.answer('Cancelar')
  refuse()
  await expect(app.toasts).toContainText('Cámara cerrada')
  // A refused posting has moved nothing, so the movement must still be there to be confirmed
  // again.
  await expect(row(ui.reservas, 'Sin confirmar')).toBeVisible()
})

test('a pallet that was made for the line has no reservation to delete, and that is told', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  await ui.open()
  await app.screen.getByRole('button', { name: '2184-1' }).click()
  await button(ui.reservas.getByRole('listitem').first(), 'Eliminar').click()
  await button(ui.sheet, 'Confirmar').click()
  await expect(app.toasts).toContainText('no tiene una reserva que eliminar')
  // The page has to notice this by itself, without sending a removal.
  expect(erp.sent(REMOVAL)).toEqual([])
})

test('without an order, goods of an order go onto a new pallet and are replanned', async ({
  page,
  app,
  erp,
}) => {
  // With this parameter the page asks about replanning before it posts, which the two answers
  // further down rely on.
  app.preset({ params: { ReplanificarCantidadPaleTraspasadoOReprocesado: true } })
  const ui = pickingPage({ page, app, erp })
  const { sinPedido, card, sheet } = ui
  await ui.openSinPedido()
  await button(sinPedido, 'Gestionar palé').click()
  await button(card, 'Nuevo palé').click()
  const nuevo = ui.popup('Datos del nuevo palé')
  // Tried without a pallet type on purpose: the form must stay open and say what is missing.
  await button(nuevo, 'Confirmar').click()
  await expect(app.toasts).toContainText('Elija el tipo de palé')
  await searchField(nuevo, 'Palé').pick('Europalé')
  // While this form is open, a scanned location code fills in the location field.
  await app.scan(erp.datos.ubicaciones[1]!.CodigoBarras)
  await expect(searchField(nuevo, 'Ubicación de los palés').input).toHaveValue(
    erp.datos.ubicaciones[1]!.Nombre,
  )
  await button(nuevo, 'Confirmar').click()
  await ui.read('47513')
  // 47513 is reserved for another order, so taking goods from it needs this consent.
  await button(sheet, 'Confirmar').click()
  await ui.count(row(card, '47513'), 15)
  // No count is entered for this pallet, so all of its 25 are taken.
  await ui.read('47502')
  await expect(row(card, '47502')).toBeVisible()
  await ui.finish()

  // Mensaje is a JSON list written as text, and the toast has to show its entry in plain words.
  // The refusal applies once, so the second posting goes through.
  erp.fail({ path: POSTING, body: { Valor: false, Mensaje: '["Cámara cerrada","Otro"]' }, times: 1 })
  await button(sinPedido, 'Confirmar').click()
  await app.answer('No')
  await expect(app.toasts).toContainText('No se han registrado los movimientos: Cámara cerrada')
  await button(sinPedido, 'Confirmar').click()
  await app.answer('Sí')
  await expect(app.toasts).toContainText('Palés generados')

  const { NumeroSerie } = erp.datos.pales.at(-1)!
  // The new pallet is listed once for each of the two pallets it was filled from.
  await expect(row(sinPedido, NumeroSerie)).toHaveCount(2)
  await expect(row(sinPedido, 'Del palé 47513')).toContainText(NumeroSerie)
  // 15 of the 40 on 47513 and all 25 of 47502 were taken, which leaves 25 and 0 and puts 40 on the
  // new pallet.
  expect(envasesOn(erp, '47513', '47502', NumeroSerie)).toEqual([25, 0, 40])
  // 47513 keeps its reservation although goods were taken from it, and the new pallet has none.
  expect([lineasOf(erp, '47513'), lineasOf(erp, NumeroSerie)]).toEqual([[47021], []])
  // One posting per answer: No was sent as false, Sí as true.
  expect(erp.sent(POSTING).map(({ query }) => query.replanQuantity)).toEqual(['false', 'true'])
})

test('a movement whose posting is still open is not offered to be dropped', async ({ page, app, erp }) => {
  const ui = pickingPage({ page, app, erp })
  await ui.openLinea()
  await button(ui.reservas, 'Gestionar').click()
  await ui.transfer(10, '47502', '47511')
  // Keeps the posting unanswered until release(), so that the page is asked to move on while the
  // outcome is still unknown.
  const release = erp.hold({ path: POSTING })
  await button(ui.reservas, 'Confirmar').click()
  await expect.poll(() => erp.sent(POSTING)).toHaveLength(1)
  await expect(app.preloader).toBeVisible()
  await app.pressBack()
  await ui.tab('Sin pedido').click()
  // The page tells that the posting is under way instead of offering to drop the movement, which
  // the ERP may already have carried out.
  await expect(app.toasts).toContainText('sigue en curso')
  release()
  await expect(row(ui.reservas, 'Sin confirmar')).toBeHidden()
})

test('a label that the printer refuses is told by its pallet, also once the page is left', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  await ui.openLinea()
  // The refusal is held back until the user has gone back, so it arrives when the row of the
  // pallet is no longer in view.
  const answer = erp.hold({ path: '/ImprimirEtiquetaPalePicking', refusal: 'Sin papel.' })
  await button(row(ui.reservas, '47511').first(), 'Imprimir').click()
  await expect(app.toasts).toContainText('Imprimiendo')
  await app.pressBack()
  answer()
  // The message has to name the pallet, because nothing else tells by then which label failed.
  await expect(app.dialog).toContainText('Etiqueta del palé 47511')
})
