/*
 * Drives the sales order screens in a browser, from header and lines to saving, copying and
 * finding orders, while the `erp` fixture plays the server. Each test takes its page helpers from
 * `salesOrders`, works through the interface, and then compares the fixture's records or the
 * requests it received. Those records are live: a test changes them in place to act as the server
 * or as another tablet. Failures and holds have to be set before the tap that sends the request.
 * Orders are looked up by their reference, so a test that edits the reference checks under the new
 * one.
 */
import { expect, test } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { leaveHanging } from '../support/leaveHanging'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { lineasOf, pedidosOf, salesOrders, SAVE, SEARCH } from './salesOrderPages'

/**
 * Page names for `saveTo` and `expectPage`. ORDER belongs to the order that `openOrder` opens when
 * it gets no reference, ALB-310; it stays the same when that reference changes.
 */
const [LIST, NEW, ORDER, MIXED] = ['Gestión comercial', 'Nuevo pedido', 'A / 4801', 'palé mixto']

test('an order is entered with lines of all kinds, and the next one starts empty', async ({
  page,
  app,
  erp,
}) => {
  test.slow()
  const { button, row, field, ...orders } = salesOrders({ page, app })
  await app.open(SEARCH)
  await button('Añadir').click()
  await button('Siguiente').click()
  await expect(app.toasts).toContainText('Faltan datos: Cliente, Dirección')
  // This customer is refused: the sheet names the risk limit and the field must end up empty, so
  // the order cannot go on with him.
  await field('Cliente *').pick('Polder')
  await expect(page.locator('.info-sheet.modal-in')).toContainText('límite de riesgo')
  await expect(field('Cliente *').input).toHaveValue('')
  await app.screen.getByLabel('Referencia').click()
  await app.screen.getByLabel('Referencia').fill('N-1')
  await field('Cliente *').pick('Albufera')
  // No address is typed anywhere in this test. It has to come with the customer, or the step to
  // the next page would stop at the missing address again.
  await expect(field('Dirección de envío *').input).toHaveValue(/Nave de Silla/)
  await orders.next()
  await orders.showTab('Otros')
  await app.screen.getByRole('textbox', { name: 'Observaciones' }).fill('Llamar antes')

  await orders.addLine('Completa')
  await button('Guardar').click()
  await expect(app.toasts).toContainText('Faltan datos: Producto, Envase, Tipo de palé')
  // Only the product is entered, although the toast also asked for Envase and Tipo de palé. The
  // later save passes because both come with the product.
  await field('Producto *').search('SALF')
  await expect(app.screen.getByLabel('Envases por palé')).toBeDisabled()
  await app.screen.getByLabel('N.º de palés').fill('3')
  await app.screen.getByLabel('Precio (€)').fill('12,34')
  await orders.showTab('Otros')
  // The warehouse is emptied on one tab and the save is tapped on another, so the check must also
  // cover fields that are not in front. No `showTab` follows the toast: the field has to be within
  // reach right after the refused save.
  await field('Almacén de origen *').press('Quitar')
  await orders.showTab('Detalles')
  await button('Guardar').click()
  await expect(app.toasts).toContainText('Faltan datos: Almacén')
  await field('Almacén de origen *').pick('Almacén central')
  // A lot that does not exist yet: the order is sent with Id 0 and the typed code. The poll waits
  // until the lookup has gone out, so the line is not saved ahead of it.
  await field('Lote').search('NUEVO-9')
  await expect.poll(() => erp.sent('APPTILLORA_LoteLineaXIdGrupoEmpresarial')).toHaveLength(1)
  await orders.saveTo(NEW)
  await expect(row('Salustiana')).toContainText(/3\s*palés.*60.*12,34\s*€\/kg.*0%/)

  await orders.addLine('Mixta')
  // Each product is saved back to the pallet page, and only the save after the loop brings the
  // whole pallet into the order. Both lines then share PaleMixto 1.
  for (const producto of ['Limón', 'Clemenvilla']) {
    await button('Añadir').click()
    await orders.fillFromUsual(producto, '1')
    await orders.saveTo(MIXED)
  }
  await orders.saveTo(NEW)
  await orders.addLine('Texto')
  await button('Guardar').click()
  await expect(app.toasts).toContainText('Escriba un texto')
  await app.screen.getByRole('textbox', { name: 'Texto' }).fill('Sin flejes')
  await orders.saveTo(NEW)

  // Going back to the header and on again must not lose the lines entered so far.
  await app.pressBack()
  await orders.next()
  await expect(row('Sin flejes')).toBeVisible()
  await orders.saveTo(LIST)
  // Entries are product code and number of pallets. The text line has neither and is absent here;
  // the request body below covers it.
  expect(lineasOf(erp, 'N-1')).toEqual(['SALF 3', 'LIM34 1', 'CLV1X 1'])
  expect(erp.sent(SAVE)[0]?.body).toMatchObject({
    Id: 0,
    Observaciones: { Texto: 'Llamar antes' },
    lineasPedidoVenta: [
      { IdTemporal: 0, Precio: 12.34, Lote: { Id: 0, Codigo: 'NUEVO-9' }, AlmacenOrigen: { Id: 1 } },
      { IdTemporal: 1, PaleMixto: 1 },
      { IdTemporal: 2, PaleMixto: 1 },
      { IdTemporal: 3, TipoLinea: 1, TextoLinea: 'Sin flejes' },
    ],
  })

  // The second order starts in the same session, so anything left over from N-1 would show here.
  // It is then abandoned with a confirmation, and nothing of it may reach the records.
  await orders.startOrder('N-2')
  await expect(app.screen).toContainText('El pedido no tiene líneas')
  await button('Volver').click()
  await orders.option('Confirmar').click()
  await orders.expectPage(LIST)
  expect(pedidosOf(erp, 'N-2')).toEqual([])
})

test('changes to a saved order outlast its refreshes, and leaving them asks', async ({ page, app, erp }) => {
  test.slow()
  const { button, row, ...orders } = salesOrders({ page, app })
  // The text carries markup. The page must keep the bold type but drop its handler, and the
  // image's `onerror` would write to the console if it ran.
  erp.datos.textosDePedido[0]!.TextoLinea =
    '<b onclick="x()">Pronto</b><img src=x onerror="console.error(1)">'
  const [pedido] = pedidosOf(erp, 'ALB-310')
  // Two dates with different fates: the time 14:30 must survive the save, whereas the year 1900
  // must be replaced by the date that the page shows.
  pedido!.FechaEntrega = pedido!.FechaEntrega.replace('T00:00', 'T14:30')
  pedido!.FechaSalida = '1900-01-01T00:00:00'
  const { Id } = erp.datos.lineasPedido.find(
    ({ PedidoVenta, envasado }) => PedidoVenta.Id === pedido!.Id && envasado.Articulo.Codigo === 'LIM34',
  )!
  const venta = erp.datos.ventasDeLinea.find(venta => venta.Id === Id)!
  // Four decimals, of which the page shows two. Only the pallets of this line are edited, so the
  // save must leave 0.0375 alone and not write back a rounded 0.04.
  venta.Precio = 0.0375
  await orders.openOrder()
  await expect(row('Pronto').locator('b:not([onclick])')).toBeVisible()

  // The supplementary data fails once while the line opens. After the alert is answered, the line
  // must still be editable and saved.
  erp.fail({ path: '/DatosComplementariosEntidad', status: 500, times: 1 })
  await orders.onLine('Limón', 'Editar')
  await app.answer()
  await app.screen.getByLabel('N.º de palés').fill('7')
  await orders.saveTo(ORDER)
  await app.pressBack()
  await expect(orders.sheet).toContainText('¿Salir sin guardar?')
  await orders.option('Cancelar').click()

  // Repeating the pallet opens the copy; once saved, the order holds two pallets with Pomelo and
  // Clemenvilla.
  await orders.onLine('Pomelo', 'Repetir palé')
  await orders.expectPage(MIXED)
  await orders.saveTo(ORDER)
  await button('Editar la cabecera').click()
  await app.screen.getByLabel('Referencia').fill('ALB-999')
  await orders.next()

  // The refusal is used up by the first deletion, so after round one both rows with Pomelo are
  // still there. Round two gets through and leaves one, which gives the expected counts 2 and 1.
  erp.fail({ path: '/LineasPedidoVenta', refusal: 'Ya está en el camión.', times: 1 })
  for (const left of [2, 1]) {
    await orders.onLine('Pomelo', 'Editar')
    await orders.expectPage(MIXED)
    await orders.onLine('Pomelo', 'Eliminar línea')
    await app.answer('Eliminar')
    // Another line of the same pallet is opened and saved between the deletion and the pallet's
    // own save, so the deletion has to come through that as well.
    await orders.onLine('Clemenvilla', 'Editar')
    await orders.expectPage('Línea de pedido')
    await orders.saveTo(MIXED)
    await orders.saveTo(ORDER)
    await expect(row('Pomelo')).toHaveCount(left)
  }

  await orders.onLine('Lane Late', 'Eliminar línea')
  await app.answer('Eliminar')
  await expect(row('Lane Late')).toBeHidden()
  // The row can vanish while the page is still loading, so the preloader is awaited too before the
  // next save is tapped.
  await expect(app.preloader).toBeHidden()
  await orders.saveTo(LIST)
  // LAN45 is deleted, LIM34 went from 2 to 7, and of the two pallets one has lost its POM40 while
  // both keep CLV1X.
  expect(lineasOf(erp, 'ALB-999')).toEqual(['LIM34 7', 'CLV1X 1', 'CLV1X 1', 'POM40 1'])
  expect(venta.Precio, 'of which the product shows two decimals').toBe(0.0375)
  expect(pedidosOf(erp, 'ALB-999')[0]?.FechaEntrega).toContain('T14:30')
  expect(pedidosOf(erp, 'ALB-999')[0]?.FechaSalida, 'as the page has shown it').not.toContain('1900')
})

test('a new order goes on as the saved one with what is added after a lost reply', async ({
  page,
  app,
  erp,
}) => {
  const { button, row, ...orders } = salesOrders({ page, app })
  await orders.startOrder('N-1')
  await orders.addText('uno')
  // With `afterWork` the ERP stores the order and only then fails the reply. The app sees an error
  // and does not know that N-1 exists.
  erp.fail({ path: SAVE, afterWork: true, times: 1 })
  await button('Guardar').click()
  await app.answer()
  // This line is added while the app still takes the order for new. The second save must find the
  // stored order and add to it; sending everything again would leave two orders N-1.
  await orders.addText('dos')
  await button('Guardar').click()
  await app.answer('Ya está hecho')
  await expect(app.toasts).toContainText('Lo enviado está guardado')
  await expect(row('uno')).toHaveCount(1)
  await orders.saveTo(LIST)
  expect(pedidosOf(erp, 'N-1')).toHaveLength(1)
  // The last two texts in the records: 'uno' from the save whose reply was lost, 'dos' from the
  // one after it, neither doubled.
  expect(erp.datos.textosDePedido.slice(-2).map(({ TextoLinea }) => TextoLinea)).toEqual(['uno', 'dos'])
})

test('after a lost reply a new line shows once, also when another one is edited', async ({
  page,
  app,
  erp,
}) => {
  const { button, row, ...orders } = salesOrders({ page, app })
  await orders.openOrder()
  await orders.addText('uno')
  erp.fail({ path: SAVE, afterWork: true, times: 1 })
  await button('Guardar').click()
  await app.answer()
  // At this point 'uno' is both stored in the ERP and still held by the app as unsaved. Editing a
  // different line must not make the order show it twice.
  await orders.onLine('Limón', 'Editar')
  await app.screen.getByLabel('N.º de palés').fill('7')
  await orders.saveTo(ORDER)
  await expect(row('uno')).toHaveCount(1)
  await button('Guardar').click()
  await app.answer('Ya está hecho')
  await expect(app.toasts).toContainText('Lo enviado está guardado')
  await orders.saveTo(LIST)
  expect(lineasOf(erp, 'ALB-310')).toContain('LIM34 7')
  expect(erp.datos.textosDePedido.filter(({ TextoLinea }) => TextoLinea === 'uno')).toHaveLength(1)
})

test('a line that is edited while a new order hangs changes the saved one', async ({ page, app, erp }) => {
  // The fake clock has to be in place before the app sets its timers, so it comes ahead of opening
  // the order.
  await page.clock.install()
  const { button, row, ...orders } = salesOrders({ page, app })
  await orders.startOrder('N-1')
  await orders.addText('uno')
  // The tap is handed over as a callback because the hold must exist before the save is sent. What
  // comes back is the function that lets the ERP accept it.
  const accept = await leaveHanging({ page, app, erp }, { path: SAVE }, () => button('Guardar').click())
  await orders.onLine('uno', 'Editar')
  await app.screen.getByRole('textbox', { name: 'Texto' }).fill('uno bis')
  // The reply arrives while the text form is open with 'uno bis' not yet saved. From then on the
  // line belongs to a stored order, and the edit has to change that line, not add another.
  accept()
  await expect(app.toasts).toContainText('Registrado')
  await button('Guardar').click()
  await expect(row('uno bis')).toBeVisible()
  await orders.saveTo(LIST)
  expect(pedidosOf(erp, 'N-1')).toHaveLength(1)
  const texts = erp.datos.textosDePedido.map(({ TextoLinea }) => TextoLinea)
  // 'uno bis' contains 'uno' too, so this filter would also catch a leftover of the old text.
  expect(texts.filter(text => text.includes('uno'))).toEqual(['uno bis'])
})

test('an order is neither left unasked while its save hangs nor forgotten after a restart', async ({
  page,
  app,
  erp,
}) => {
  const { button, row, ...orders } = salesOrders({ page, app })
  await orders.startOrder('N-1')
  await orders.addText('uno')
  // The save hangs until `refuse()` is called, and is then turned down with this message.
  const refuse = erp.hold({ path: SAVE, refusal: 'Sin crédito.' })
  await button('Guardar').click()
  // Going back before the request is out would test leaving an unsaved order, which asks a
  // different question.
  await expect.poll(() => erp.sent(SAVE)).toHaveLength(1)
  // Two presses must not get out of the order. The third asks, and it asks about the missing
  // reply, not about unsaved changes.
  await app.pressBack()
  await app.pressBack()
  await orders.expectPage(NEW)
  await app.pressBack()
  await expect(orders.sheet).toContainText('¿Salir sin respuesta?')
  await orders.option('Cancelar').click()
  refuse()
  // The refusal may show as a toast or in a dialog. `first()` is needed because a locator that
  // matches both would fail.
  await expect(app.toasts.or(app.dialog).getByText('Sin crédito.').first()).toBeVisible()

  erp.mend()
  // The reload stands for a restart of the app. A page has to be attached before the test
  // navigates on, and then the app must offer the unfinished order by its reference and bring back
  // its line.
  await page.reload()
  await page.locator('.page-stack > .page-current').first().waitFor({ state: 'attached' })
  await app.open(SEARCH)
  await expect(app.dialog).toContainText('N-1')
  await app.answer('Seguir con él')
  await expect(row('uno')).toBeVisible()
  await orders.saveTo(LIST)
  expect(pedidosOf(erp, 'N-1')).toHaveLength(1)
})

test('a price that cannot be taken as typed is told, and that tap saves nothing', async ({ page, app }) => {
  const { button, row, ...orders } = salesOrders({ page, app })
  await orders.openOrder()
  await orders.onLine('Limón', 'Editar')
  await app.screen.getByLabel('Precio (€)').fill(',5')
  // The 50 ms between press and release give the page time to react to the price field losing
  // focus. The rest of the same tap must still not save the line.
  await button('Guardar').click({ delay: 50 })
  await expect(app.toasts).toContainText('Escriba el precio')
  await app.screen.getByLabel('Precio (€)').fill('0,5')
  await orders.saveTo(ORDER)
  await expect(row('Limón')).toContainText('0,50')
})

test('an edited header outlasts the back key to the first header page', async ({ page, app, erp }) => {
  const { button, ...orders } = salesOrders({ page, app })
  await orders.startOrder('N-1')
  await button('Editar la cabecera').click()
  await app.screen.getByLabel('Referencia').fill('N-2')
  await orders.next()
  // Back from the edited header to its first page and forward again: the reference must still be
  // N-2, not the N-1 with which the order was started.
  await app.pressBack()
  await orders.next()
  await button('Guardar').click()
  // The order has no lines, so saving it takes an extra confirmation.
  await app.answer('Continuar')
  await orders.expectPage(LIST)
  expect(pedidosOf(erp, 'N-2')).toHaveLength(1)
})

test('after a lost reply the order shows what the ERP has left of a mixed pallet', async ({
  page,
  app,
  erp,
}) => {
  const { button, row, ...orders } = salesOrders({ page, app })
  await orders.openOrder()
  await button('Editar la cabecera').click()
  await app.screen.getByLabel('Referencia').fill('ALB-999')
  await orders.next()
  await orders.onLine('Pomelo', 'Editar')
  await orders.expectPage(MIXED)
  await orders.onLine('Pomelo', 'Eliminar línea')
  await app.answer('Eliminar')
  const body = { Mensaje: 'Tabla bloqueada.' }
  // The ERP removes the line but answers with an error. The order must then show the ERP's state,
  // without Pomelo, and still keep the reference ALB-999 that has not been saved.
  erp.fail({ path: '/LineasPedidoVenta', status: 500, body, afterWork: true, times: 1 })
  await button('Guardar').click()
  await expectAlert(app, 'Tabla bloqueada.')
  await orders.expectPage(ORDER)
  await expect(row('Pomelo')).toBeHidden()
  await expect(row('Clemenvilla')).toBeVisible()
  await expect(app.screen).toContainText('ALB-999')
})

test('a copy leaves its original alone', async ({ page, app, erp }) => {
  test.slow()
  const { button, ...orders } = salesOrders({ page, app })
  await orders.openOrder()
  await button('Copiar el pedido').click()
  await orders.expectPage(NEW)
  // The copy is dropped at once. Saving afterwards must act on the original again, so that exactly
  // one ALB-310 remains.
  await app.pressBack()
  await orders.expectPage(ORDER)
  await orders.saveTo(LIST)
  expect(pedidosOf(erp, 'ALB-310')).toHaveLength(1)

  await orders.openOrder()
  await button('Copiar el pedido').click()
  await app.screen.getByLabel('Referencia').fill('COPIA')
  await orders.next()
  await orders.saveTo(LIST)
  // The copy has the same four lines as its original, which must keep its own four.
  expect(lineasOf(erp, 'COPIA')).toEqual(['LAN45 4', 'LIM34 2', 'CLV1X 1', 'POM40 1'])
  expect(lineasOf(erp, 'ALB-310')).toHaveLength(4)

  // After a copy, the next new order must start without the copied lines.
  await orders.startOrder('N-3')
  await expect(app.screen).toContainText('El pedido no tiene líneas')

  // The page is opened by its path in the middle of an order. It has to go on with N-3, since the
  // carrier chosen here is expected in that record.
  await app.open('/frmSelectCompleteOrMixt/')
  await orders.showTab('Otros')
  await orders.field('Transportista').pick('Bellver')
  await button('Guardar y finalizar').click()
  await app.answer('Continuar')
  await orders.expectPage(LIST)
  expect(pedidosOf(erp, 'N-3')).toMatchObject([{ NombreTransportista: 'Transportes Bellver, S.A.' }])
})

test('an order is not left for its copy without what is not saved', async ({ page, app, erp }) => {
  const { button, ...orders } = salesOrders({ page, app })
  await orders.openOrder()
  await orders.onLine('Limón', 'Editar')
  await app.screen.getByLabel('N.º de palés').fill('7')
  await orders.saveTo(ORDER)
  // Starting a copy counts as leaving the order, so the unsaved 7 pallets lead to the same
  // question as the back key. After Cancelar they can still be saved.
  await button('Copiar el pedido').click()
  await expect(orders.sheet).toContainText('¿Salir sin guardar?')
  await orders.option('Cancelar').click()
  await orders.saveTo(LIST)
  expect(lineasOf(erp, 'ALB-310')).toContain('LIM34 7')
})

test('orders are found and show how far they are', async ({ page, app, erp }) => {
  const { button, row, expectPage } = salesOrders({ page, app })
  // The list fails to load once, so the retry button gets the real reply.
  erp.fail({ procedure: 'APPTILLORA_ObtenerPedidoVentaFecha', status: 500, times: 1 })
  await app.open(SEARCH)
  await app.answer()
  await button('Reintentar').click()
  await expect(app.screen.getByRole('listitem').filter({ hasText: 'Albufera' })).toContainText('2 pedido(s)')

  await button('Buscador').click()
  // An empty filter cannot be searched.
  await expect(app.popup.getByRole('button', { name: 'Buscar ahora' })).toBeDisabled()
  await searchField(app.popup, 'Cliente').pick('Frutas del Llano')
  const referencia = page.getByRole('dialog', { name: 'Filtro' }).getByLabel('Referencia')
  await referencia.fill('77842')
  await page.getByRole('button', { name: 'Buscar ahora' }).click()
  await expect(app.screen).toContainText('No hay pedidos')
  await button('Buscador').click()
  await referencia.fill('77841')
  await page.getByRole('button', { name: 'Buscar ahora' }).click()
  await expect(app.screen.getByRole('listitem')).toHaveCount(1)
  await app.screen.getByRole('listitem').click()
  // The pattern takes 1% to 99%: neither 0% nor 100% matches, so the order has to be partly done.
  await expect(row('Ref.77841 - A / 2184')).toContainText(/En firme.*En proceso\s*[1-9]\d?%/)

  await row('2184').click()
  await expect(row('Lane Late').first()).toContainText('En proceso')
  await button('Volver').click()
  await expectPage('Mis pedidos')
  await button('Volver').click()
  await expectPage(LIST)
})

test('an order is found by its number on any day, and the next search looks at the chosen days again', async ({
  page,
  app,
  erp,
}) => {
  const { button, expectPage } = salesOrders({ page, app })
  const found = app.screen.getByRole('listitem')
  const search = () => page.getByRole('button', { name: 'Buscar ahora' }).click()
  const [pedido] = pedidosOf(erp, 'ALB-311')
  // The first of March next year is at least two months away, whatever day the test runs, and so
  // lies outside the days that the list shows by itself.
  pedido!.FechaEntrega = `${new Date().getFullYear() + 1}-03-01T00:00:00`
  await app.open(SEARCH)
  await button('Buscador').click()
  await searchField(app.popup, 'Pedido').search(`A/${pedido!.Numero}`)
  await search()
  await expect(found).toHaveCount(1)
  await found.click()
  await expectPage('Mis pedidos')
  await button('Volver').click()
  await expectPage(LIST)

  await button('Buscador').click()
  await searchField(app.popup, 'Cliente').pick('Albufera')
  await search()
  // The customer had 2 orders in the test above. With ALB-311 moved to next year 1 is left,
  // provided that the search by number has not left all days open.
  await expect(found).toContainText('1 pedido(s)')

  await button('Buscador').click()
  await pickDay(page.getByLabel('Fechas del pedido'), 1)
  await app.pressBack()
  await search()
  await button('Buscador').click()
  // A range was chosen and searched first, so clearing it has to bring back the default days and
  // not keep the old range.
  await app.popup.getByRole('button', { name: 'Borrar' }).click()
  await search()
  await expect(found, 'without a range it is the days again').toContainText('1 pedido(s)')
})

test('back leads to the orders of the same day', async ({ page, app }) => {
  const { button, row } = salesOrders({ page, app })
  // Anchored at both ends, so it finds only elements whose whole text is a date.
  const day = app.screen.getByText(/^\d+\/\d+\/\d{4}$/)
  await app.open(SEARCH)
  const ofZumos = app.screen.getByRole('listitem').filter({ hasText: 'Zumos' })
  // The customer appears twice in the list. Back must therefore return to the entry that was
  // opened, which the remembered date tells apart from the other.
  await expect(ofZumos).toHaveCount(2)
  await ofZumos.first().click()
  await expect(day).toHaveCount(1)
  const shown = await day.innerText()
  await row('Ref.').click()
  await expect(button('Copiar el pedido')).toBeVisible()
  await expect(app.preloader).toBeHidden()
  await button('Volver').click()
  await expect(day).toHaveText(shown)
})

test('what another tablet changes while an order is open stays when the order is saved', async ({
  page,
  app,
  erp,
}) => {
  test.slow()
  const { button, row, ...orders } = salesOrders({ page, app })
  const [pedido] = pedidosOf(erp, 'ALB-310')
  async function changePales(linea: string, pales: string) {
    await orders.onLine(linea, 'Editar')
    await app.screen.getByLabel('N.º de palés').fill(pales)
    await orders.saveTo(ORDER)
  }
  await orders.openOrder()
  await changePales('Limón', '7')
  // Acts as the other tablet, after the order was opened here. The save must send the new pallets
  // without putting the old reference back.
  pedido!.Referencia = 'ALB-777'
  await button('Guardar').click()
  await orders.expectPage(LIST)
  expect(lineasOf(erp, 'ALB-777')).toContain('LIM34 7')

  await test.step('nor does a line lose what was changed in it while it was open here', async () => {
    await orders.openOrder('ALB-777')
    await orders.onLine('Limón', 'Editar')
    await app.screen.getByLabel('N.º de palés').fill('6')
    const linea = erp.datos.lineasPedido.find(
      ({ PedidoVenta, envasado }) => PedidoVenta.Id === pedido!.Id && envasado.Articulo.Codigo === 'LIM34',
    )!
    // The price changes in the ERP after the pallets are typed but before the line is saved, so
    // the line must end up with both: 6 pallets and 1.25.
    erp.datos.ventasDeLinea.find(({ Id }) => Id === linea.Id)!.Precio = 1.25
    await orders.saveTo(ORDER)
    await expect(row('Limón')).toContainText(/6\s*palés.*1,25/)
    await orders.saveTo(LIST)
    expect(lineasOf(erp, 'ALB-777')).toContain('LIM34 6')
    expect(erp.datos.ventasDeLinea.find(({ Id }) => Id === linea.Id)?.Precio).toBe(1.25)
  })

  await test.step('a changed line that is gone is told, and nothing is sent', async () => {
    await orders.openOrder('ALB-777')
    await changePales('Limón', '8')
    // Removes just this order's LIM34: a line stays if it belongs to another order or has another
    // product.
    erp.datos.lineasPedido = erp.datos.lineasPedido.filter(
      ({ PedidoVenta, envasado }) => PedidoVenta.Id !== pedido!.Id || envasado.Articulo.Codigo !== 'LIM34',
    )
    await button('Guardar').click()
    await expect(app.dialog).toContainText('8 × Limón')
    await app.answer()
    await expect(row('Limón')).toBeHidden()
    // The two saves are those of the earlier parts of this test. The third attempt must stop at
    // the dialog without a request.
    expect(erp.sent(SAVE)).toHaveLength(2)
  })
})

test('an order is saved although it loads again meanwhile', async ({ page, app, erp }) => {
  const { button, ...orders } = salesOrders({ page, app })
  const LOAD = 'APPTILLORA_ObtenerPedidoVentaFecha'
  await orders.openOrder()
  await orders.onLine('Limón', 'Editar')
  await app.screen.getByLabel('N.º de palés').fill('7')
  // Set after the order is open, so what hangs is the load that the save starts, not the first
  // one.
  const release = erp.hold({ procedure: LOAD })
  await button('Guardar').click()
  await orders.expectPage(ORDER)
  await expect(app.preloader).toBeVisible()
  const loads = erp.sent(LOAD).length
  // Dismisses the preloader whenever it covers the page and taps again, until a tap gets through
  // within half a second. The poll below then proves that this tap started another load while the
  // first was still held.
  await expect(async () => {
    if (await app.preloader.isVisible()) await app.pressBack()
    await button('Guardar').click({ timeout: 500 })
  }).toPass()
  await expect.poll(() => erp.sent(LOAD).length).toBeGreaterThan(loads)
  release()
  await orders.expectPage(LIST)
  expect(lineasOf(erp, 'ALB-310')).toContain('LIM34 7')
})

test('orders without lines or customer leave the others in sight', async ({ page, app }) => {
  await page.route('**/*', async route => {
    // The procedure's name is in the request body, not in the address, so every request is caught
    // and the others are passed on to the remaining handlers.
    if (!route.request().postData()?.includes('ObtenerPedidoVentaFecha')) return route.fallback()
    const response = await route.fetch()
    const pedidos = await response.json()
    // Takes the lines from the first order and the customer from the second, and leaves the rest
    // of the real reply as it is.
    pedidos[0].lineasPedidoVenta = pedidos[1].Cliente = null
    return route.fulfill({ response, json: pedidos })
  })
  await app.open(SEARCH)
  await expect(app.screen.getByRole('listitem').filter({ hasText: 'Albufera' })).toBeVisible()
  // An entry whose text begins with the count has no customer's name in front of it: that is the
  // second order, still listed.
  await expect(app.screen.getByRole('listitem').filter({ hasText: /^\s*1 pedido/ })).toHaveCount(1)
})

test('a new line waits for the unit of its price and its supplementary data, which may fail', async ({
  page,
  app,
  erp,
}) => {
  const orders = salesOrders({ page, app })
  await orders.startOrder('N-2')
  const release = erp.hold({ path: '/DatosComplementariosEntidad' })
  await orders.addLine('Completa')
  // Without `times` this failure lasts until `mend()`. The first tap is held up by the
  // supplementary data, the second by the missing unit, and the third succeeds.
  erp.fail({ path: '/ObtenerUnidadesMedidaPorArticulos', status: 500 })
  await orders.fillFromUsual('Limón', '1')
  await orders.button('Guardar').click()
  await expect(app.toasts).toContainText('no han llegado todavía')
  release()
  await orders.button('Guardar').click()
  await expectAlert(app, 'ha respondido con un error')
  erp.mend()
  await orders.saveTo(NEW)

  // This time the supplementary data fails for good. The line can be saved all the same and is
  // sent with null, whereas the first line has its four entries.
  erp.fail({ path: '/DatosComplementariosEntidad', status: 500 })
  await orders.addLine('Completa')
  await expectAlert(app, 'ha respondido con un error')
  await orders.fillFromUsual('Limón', '2')
  await orders.saveTo(NEW)
  await orders.saveTo(LIST)
  expect(erp.sent(SAVE)[0]?.body).toMatchObject({
    lineasPedidoVenta: [
      { PrecioPor: { Codigo: 'KG' }, DatosComplementarios: [{}, {}, {}, {}] },
      { CantidadPales: 2, DatosComplementarios: null },
    ],
  })
})
