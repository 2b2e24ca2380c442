/*
 * Takes movements of returnable articles, and the orders they serve, through the screens and then
 * checks what the ERP has recorded. The steps go through the returnables() helpers, while
 * erp.datos is read and changed directly; a change made there after a page was opened stands for
 * another tablet. erp.fail makes a request fail, with afterWork once its work is recorded, and
 * erp.hold keeps one waiting until the function it returns is called. The first movement stored in
 * a test gets Id 23, and a changed movement is stored under a new Id, which is why the numbers in
 * the expectations climb.
 */
import { expect, test } from '../fixtures'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import { LIST, movimientoOf, returnables, signersOf } from './returnablesPage'

// Playwright's tap() throws in a context without touch, and the popover choices below are tapped.
test.use({ hasTouch: true })

/**
 * The image names under which signatures are stored: signing the pad 'Recibido por' gives the
 * first, 'Cargado por' the second.
 */
const [RECEPTOR, CARGADOR] = ['#ReceptorMercancia', '#CargadorMercancia']

test('a movement is created, signed, printed and deleted', async ({ page, app, erp }) => {
  const { button, card, inPopup, inSheet, pad, choose, startMovimiento, addLinea, sign } = returnables({
    page,
    app,
  })
  await startMovimiento('R10')
  // Confirming the empty line comes first to get its fields marked, so this line is entered step
  // by step instead of with addLinea. The last click goes straight from the filled field to the
  // button, with nothing in between to take the focus away.
  await test.step('the tap that leaves a marked field still meets the button below it', async () => {
    await button('Añadir').click()
    await inPopup('Confirmar').click()
    await searchField(app.popup, 'Artículo').search('CAJ20')
    await expect(app.preloader).toBeHidden()
    await app.popup.getByRole('textbox', { name: 'Unidades' }).fill('40')
    await inPopup('Confirmar').click()
    await expect(card('CAJ20')).toBeVisible()
  })
  await addLinea('PALOT', 2)
  await app.screen.getByRole('tab', { name: 'SALDO' }).click()
  // Label and value are separate elements, so their texts run together without a space.
  await expect(app.screen).toContainText('Saldo220Limite: 800')
  await app.screen.getByRole('tab', { name: 'LINEAS' }).click()
  await card('PALOT').click()
  // PALOT goes again, which leaves one line to be stored. The match on Lineas further down needs
  // exactly one, because toMatchObject also compares the length of arrays.
  await inPopup('Borrar línea').click()

  await test.step('a carrier that is only typed is not lost with its tab', async () => {
    await app.screen.getByRole('tab', { name: 'OTROS' }).click()
    const carrier = searchField(app.screen, 'Transportista')
    // Filling the field chooses nothing yet. The first change of tab is therefore answered with a
    // toast, Enter then turns 112 into the carrier, and the second change of tab goes through.
    await carrier.input.fill('112')
    await app.screen.getByRole('tab', { name: 'LINEAS' }).click()
    await expect(app.toasts).toContainText('«112» no está elegido')
    await carrier.input.press('Enter')
    await expect(carrier.input).toHaveValue(/Levante/)
    await app.screen.getByRole('tab', { name: 'LINEAS' }).click()
  })

  await button('Guardar').click()
  await expect(pad('Cargado por')).toBeVisible()
  await expect(app.toasts).toContainText('Se ha creado el movimiento')
  await sign('Cargado por')
  await expect(button('Guardar')).toBeHidden()
  // Just the first attempt to store the signature fails. The pad must then still show the drawn
  // image, so that confirming again is enough and nobody has to sign twice.
  erp.fail({ path: '/SaveMovementSign', status: 500, times: 1 })
  await inSheet('Confirmar').click()
  await expect(app.toasts).toContainText('Error al guardar la firma')
  await expect(pad('Cargado por').getByRole('img')).toBeVisible()
  await inSheet('Confirmar').click()
  await card('Movimiento 23').click()
  expect(movimientoOf(erp, 23)).toMatchObject({
    Matricula: '.',
    Acreedor: { Codigo: '112' },
    Lineas: [{ Cantidad: 40, Almacen: { Id: 1 } }],
  })
  expect(signersOf(erp, 23)).toEqual([CARGADOR])

  await choose('Imprimir')
  await expect.poll(() => erp.datos.impresosRetornables).toEqual([{ tipo: 'movimiento', id: 23 }])
  // The refusal counts once. Option and line deletion both end in deleting the movement, so the
  // first attempt meets the refusal and the second, by way of the last line, succeeds.
  erp.fail({ path: '/DeleteReturnableMovement', refusal: 'Facturado', times: 1 })
  await choose('Eliminar movimiento')
  await app.answer('Confirmar')
  await expect(app.toasts).toContainText('No se ha podido eliminar')
  await card('CAJ20').click()
  await inPopup('Borrar línea').click() // Its last one.
  await app.answer('Confirmar')
  await expect(app.toasts).toContainText('Se ha eliminado')
  await expect(card('Movimiento 22')).toBeVisible()
  expect(movimientoOf(erp, 23)).toBeUndefined()
})

test("an order is served with its own signatures, never the last delivery's", async ({ page, app, erp }) => {
  const { button, card, inPopup, inSheet, sheet, pad, open, choose, serveAll, sign } = returnables({
    page,
    app,
  })
  // Read anew at every call, since the states change during the test. The later expectations show
  // 3 for RECHAZADO and 0 for PENDIENTE.
  const estados = () => erp.datos.pedidosRetornables[0]?.Lineas?.map(({ EstadoLinea }) => EstadoLinea)
  await open('Pedido 15')
  await choose('Firmar')
  // An image on the pad means a signature is already stored, here the one from the earlier
  // delivery. After the new movement is created the same pad must offer an empty canvas instead.
  await expect(pad('Recibido por').getByRole('img')).toBeVisible()
  await inSheet('Cancelar').click()

  await card('CAJ20').click()
  await expect(app.popup.getByRole('textbox', { name: 'Concepto' }).locator('b')).toHaveText('Navelina')
  await inPopup('Cerrar').click()
  await card('PALOT').click()
  async function rejectLinea() {
    await inPopup('PENDIENTE').click()
    await page.locator('.popover.modal-in').getByText('RECHAZADO').tap()
  }
  // The first change is refused, and the line has to go on showing PENDIENTE rather than a state
  // the ERP did not take. The second attempt is the one that counts in estados().
  erp.fail({ path: '/ChangeOrderStatus', refusal: 'No', times: 1 })
  await rejectLinea()
  await expect(app.toasts).toContainText('Error al cambiar el estado')
  await expect(inPopup('PENDIENTE')).toBeVisible()
  await rejectLinea()
  await expect(inPopup('RECHAZADO')).toBeVisible()
  await inPopup('Cerrar').click()
  expect(estados()).toEqual([1, 3])

  await serveAll('CAJ20')
  await button('Crear movimiento').click()
  await expect(pad('Recibido por').locator('canvas')).toBeVisible()
  await sign('Cargado por')
  await inSheet('Confirmar').click()
  await card('Pedido 15').click()
  expect(movimientoOf(erp, 23)?.Lineas).toMatchObject([{ Cantidad: 200 }])
  // The request carries two entries although one article was served, while the stored movement has
  // a single line of 200.
  expect(erp.sent('/CreateReturnableItemMovementFromOrder')[0]?.body).toMatchObject([
    { Limite: 800 },
    { Saldo: -2, Limite: 20, Concepto: '' }, // Not edited here.
  ])
  // Movement 21 keeps its receiver, and 23 gets the loader who signed now. An image copied over
  // from the earlier delivery would show up as a second name for 23.
  expect([signersOf(erp, 21), signersOf(erp, 23)]).toEqual([[RECEPTOR], [CARGADOR]])

  async function changeEstado(estado: string) {
    await choose('Cambiar estado pedido')
    await sheet.getByRole('radio', { name: estado }).click()
    await inSheet('Confirmar').click()
    // An array makes toHaveText ask for exactly three elements, so it also waits until every state
    // on the screen has followed.
    await expect(app.screen.locator('.state')).toHaveText(Array(3).fill(estado))
  }
  await changeEstado('SERVIDO')
  await serveAll('PALOT')
  await button('Crear movimiento').click()
  // While the order is SERVIDO nothing is created. The quantity entered for PALOT outlives the
  // change back to PENDIENTE, and the next click records its 6.
  await expect(app.toasts).toContainText('elija antes PENDIENTE')
  await changeEstado('PENDIENTE')
  expect(estados()).toEqual([0, 0])
  await button('Crear movimiento').click()
  await expect.poll(() => movimientoOf(erp, 24)?.Lineas).toMatchObject([{ Cantidad: 6 }])
})

test('a movement that is stored again keeps its times, carrier and signatures', async ({
  page,
  app,
  erp,
}) => {
  const { button, card } = returnables({ page, app })
  // This is the ERP's own object, not a copy, so the change to Matricula below is what the page
  // will load.
  const before = movimientoOf(erp, 22)!
  before.Matricula = '.' // It never had one.
  erp.datos.firmasRetornables.push({ idMovimiento: 22, imagenes: [{ Nombre: RECEPTOR, Archivo: 'QUJD' }] })
  // Reading the signatures fails twice, and the first Guardar ends in a dialog with nothing sent.
  // Storing without them would lose them, because the movement gets a new Id and its images have
  // to move along.
  erp.fail({ path: '/GetMovementSign', status: 403, times: 2 })
  app.preset({ settings: { 'Retornables.MostrarFirma': false } })
  erp.fail({ path: '/GetBalanceAndLimitReturnableMovement', status: 500, times: 1 })
  await app.open(LIST)
  await card('Movimiento 22').click()
  await app.answer()
  await button('Reintentar').click()
  await app.screen.getByRole('tab', { name: 'OTROS' }).click()
  await expect(searchField(app.screen, 'Transportista').input).toHaveValue(/Xúquer/)
  // A plate of '.' stands for none: it is shown as an empty field and goes back as '.' when the
  // movement is stored.
  await expect(app.screen.getByLabel('Matrícula')).toHaveValue('')
  // Guardar appears once something has changed, so the driver is filled in before it is used.
  await expect(button('Guardar')).toBeHidden()

  await app.screen.getByLabel('Conductor').fill('Eva Roig')
  await button('Guardar').click()
  await app.answer()
  expect(erp.sent('/SaveReturnableItemMovement')).toEqual([])
  await button('Guardar').click()
  await expect(card('Movimiento 23')).toBeVisible()
  expect(movimientoOf(erp, 23)).toMatchObject({
    NombreConductor: 'Eva Roig',
    Matricula: '.',
    Acreedor: { Id: 12 },
    FechaSalida: `${before.FechaSalida}.000`,
  })
  // The last entry must be the old image under the new Id, although the signing sheet is switched
  // off for this test.
  expect(erp.datos.firmasRetornables.at(-1)).toEqual({
    idMovimiento: 23,
    imagenes: [{ Nombre: RECEPTOR, Archivo: 'QUJD' }],
  })
})

test('what is on the pads is sent, and an earlier lost reply does not take a new movement away', async ({
  page,
  app,
  erp,
}) => {
  const { button, card, inSheet, pad, choose, startMovimiento, addLinea, sign } = returnables({ page, app })
  // With afterWork the movement is recorded as 23 and only the reply is an error. That is why its
  // card is in the list after the page was left.
  erp.fail({ path: '/SaveReturnableItemMovement', status: 500, afterWork: true, times: 1 })
  await startMovimiento('R10')
  await addLinea('CAJ20', 40)
  await button('Guardar').click()
  await expect(app.toasts).toContainText('ha respondido con un error')
  await button('Volver').click()
  await inSheet('Confirmar').click()
  await expect(card('Movimiento 23')).toBeVisible()

  await startMovimiento('R10')
  await addLinea('PALOT', 2)
  await choose('Firmar')
  await sign('Recibido por')
  await inSheet('Confirmar').click()
  await choose('Firmar')
  // The receiver's signature is taken up for editing and not given again, while the loader draws
  // without pressing Firmar. What is stored has to follow the pads as they are at the end: the
  // loader alone.
  await pad('Recibido por').getByRole('button', { name: 'Editar' }).click()
  await pad('Cargado por').locator('canvas').click()
  await inSheet('Confirmar').click()

  await button('Guardar').click()
  // The question is about the earlier movement of 40 CAJ20, not the one on the page. Answering
  // that it is done must not swallow the 2 PALOT, which are stored as 24.
  await expect(app.dialog).toContainText('40 CAJ20')
  await app.answer('Ya está hecho')
  await expect(card('Movimiento 24')).toBeVisible()
  expect(signersOf(erp, 24)).toEqual([CARGADOR])
})

test('a movement that is stored once its page was left gets its signatures', async ({ page, app, erp }) => {
  const { button, inSheet, choose, startMovimiento, addLinea, sign } = returnables({ page, app })
  await startMovimiento('R10')
  await addLinea('CAJ20', 40)
  await choose('Firmar')
  await sign('Recibido por')
  await inSheet('Confirmar').click()
  // The save waits from here until accept() is called, which leaves time to go away while it is
  // still under way. The poll on erp.sent makes sure the request has left the page before Back is
  // pressed.
  const accept = erp.hold({ path: '/SaveReturnableItemMovement' })
  await button('Guardar').click()
  await expect.poll(() => erp.sent('/SaveReturnableItemMovement')).toHaveLength(1)
  await app.pressBack()
  await app.pressBack()
  await expect(app.dialog).toContainText('¿Salir sin respuesta?')
  await inSheet('Confirmar').click()
  await expect(button('Aplicar Filtros')).toBeVisible()
  accept()
  // The signature was given before saving, but it can be stored only when the Id is known. That
  // happens after the page was left, hence the poll.
  await expect.poll(() => signersOf(erp, 23)).toEqual([RECEPTOR])
})

// The same way out as in the test above, but nobody has signed beforehand. With the page gone
// there is no sheet to sign on, so the user is told what was stored and that its signatures are
// missing.
test('signatures that nobody was there to give are told as missing', async ({ page, app, erp }) => {
  const { button, inSheet, startMovimiento, addLinea } = returnables({ page, app })
  await startMovimiento('R10')
  await addLinea('CAJ20', 40)
  const accept = erp.hold({ path: '/SaveReturnableItemMovement' })
  await button('Guardar').click()
  await expect.poll(() => erp.sent('/SaveReturnableItemMovement')).toHaveLength(1)
  await app.pressBack()
  await app.pressBack()
  await inSheet('Confirmar').click()
  await expect(button('Aplicar Filtros')).toBeVisible()
  accept()
  await expect(page.getByRole('alertdialog', { name: 'Sin terminar' })).toContainText(
    '40 CAJ20, y sus firmas',
  )
})

test('the filters come back from the editor, and markup from the ERP runs nothing', async ({
  page,
  app,
  erp,
}) => {
  const { button, card, inPopup } = returnables({ page, app })
  const cuenta = searchField(app.screen, 'Cuenta')
  // Set before the list is opened, so that the page loads it. The text and its <i> may stay,
  // whereas the click handler and the image must be gone from the innerHTML compared below.
  erp.datos.pedidosRetornables[1]!.Lineas![0]!.Concepto = '<i onclick="x()">Ojo</i><img src=x onerror="x()">'
  await app.open(LIST)
  await cuenta.search('R201')
  // R201 belongs to the family code R20, and continuing puts R20 into the filter. On the way back
  // from the order the field shows R201 again, and the list still has its one card.
  await expect(app.dialog).toContainText('Cuenta R201 con código familiar R20')
  await app.answer('Continuar')
  await expect(cuenta.input).toHaveValue('R20-Hermanos Gil, C.B.')
  await button('Aplicar Filtros').click()
  await expect(app.screen.locator('.card')).toHaveCount(1)

  await card('Pedido 16').click()
  await card('CAJ20').click()
  await expect(app.popup.getByRole('textbox', { name: 'Concepto' })).toHaveJSProperty(
    'innerHTML',
    '<i>Ojo</i>',
  )
  await inPopup('Cerrar').click()
  await button('Volver').click()
  await expect(cuenta.input).toHaveValue(/^R201/)
  await expect(app.screen.locator('.card')).toHaveCount(1)

  await cuenta.press('Quitar')
  // R10 is typed but not chosen, so applying the filters is answered with a toast instead of a
  // list for some other account.
  await cuenta.input.fill('R10')
  await button('Aplicar Filtros').click()
  await expect(app.toasts).toContainText('«R10» no está elegido')
  await button('Limpiar datos').click()
  await expect(cuenta.input).toHaveValue('')
  await button('Aplicar Filtros').click()
  await expect(app.screen.locator('.card')).toHaveCount(4)
})

test('the next line is taken back too, from the same warehouse', async ({ page, app, erp }) => {
  const { button, inPopup, startMovimiento, addLinea } = returnables({ page, app })
  await startMovimiento('R10')
  await addLinea('PL12', 1)
  await app.screen.getByRole('button', { name: 'PL12' }).click()
  await inPopup('ENTREGA').click()
  // The first line is turned into a return from warehouse A2. The next one is added without
  // touching either field, and both lines have to be stored with type 1 and one warehouse between
  // them.
  await page.locator('.popover.modal-in').getByText('RETIRA').tap()
  await searchField(app.popup, 'Almacén').replace('A2')
  await inPopup('Confirmar').click()
  await addLinea('CAJ20', 40)
  await button('Guardar').click()
  await expect
    .poll(() => movimientoOf(erp, 23)?.Lineas?.map(linea => linea.TipoMovimientoArticRetornable))
    .toEqual([1, 1])
  expect(new Set(movimientoOf(erp, 23)?.Lineas?.map(({ Almacen }) => Almacen?.Codigo)).size).toBe(1)
})

test('what another tablet has served of an order does not count as a part of this delivery', async ({
  page,
  app,
  erp,
}) => {
  const { button, card, open, inPopup, inSheet, serve, serveAll } = returnables({ page, app })
  // The ERP's own line: assigning CantidadServida later on is how another tablet serves a part of
  // this order.
  const linea = erp.datos.pedidosRetornables[0]!.Lineas![0]!
  await open('Pedido 15')
  await test.step('what was entered on the wrong line is taken back', async () => {
    await serveAll('PALOT')
    await serve('PALOT', 0)
    await expect(card('PALOT')).toContainText('Unidades0')
  })

  // 60 in total is less than the 100 already served, so the popup stays open and says so.
  await serve('CAJ20', 60)
  await expect(app.popup).toContainText('Ya servidas: 100')
  await inPopup('Cerrar').click()

  // The total includes what was served before: 250 - 100 leaves 150 for this movement. When the
  // other tablet then raises the served quantity to 200, the 150 must stay, not shrink to 50.
  await serve('CAJ20', 250)
  await expect(card('CAJ20')).toContainText('En este movimiento: 150')
  linea.CantidadServida = 200
  await button('Crear movimiento').click()
  await inSheet('Confirmar').click()
  await expect(card('Pedido 15')).toBeVisible()
  expect(movimientoOf(erp, 23)?.Lineas).toMatchObject([{ Cantidad: 150 }])

  await test.step('the rest of an order is told when it has become another', async () => {
    linea.CantidadServida = 100
    await open('Pedido 15')
    // With 'Total' the quantity is whatever remains, 200 of 300 at this point. Once 250 are served
    // 50 remain, so the user is told 100 → 250 and nothing is sent; the one request counted below
    // is that of the first delivery.
    await serveAll('CAJ20')
    linea.CantidadServida = 250
    await button('Crear movimiento').click()
    await expect(app.dialog).toContainText('100 → 250')
    await app.answer()
    await expect(card('CAJ20')).toContainText('En este movimiento: 50')
    expect(erp.sent('/CreateReturnableItemMovementFromOrder')).toHaveLength(1)
  })
})

test('a delivery of an order whose reply was lost is named by what it takes, and not sent again', async ({
  page,
  app,
  erp,
}) => {
  // The clock is installed before the page opens, so that the page's timers run on it from the
  // start.
  await page.clock.install()
  app.preset({ settings: { 'Retornables.MostrarFirma': false } })
  const { button, card, inSheet, open, serve } = returnables({ page, app })
  const lost = { path: '/CreateReturnableItemMovementFromOrder', afterWork: true, status: 500, times: 1 }
  const deliver = () => button('Crear movimiento').click()
  // Leaves out the two movements that exist at the start and gives the quantity of each later one,
  // in the order of recording.
  const taken = () => erp.datos.movimientosRetornables.slice(2).map(({ Lineas }) => Lineas?.[0]?.Cantidad)

  await open('Pedido 15')
  // 100 are served already, so a total of 150 takes 50. The ERP records them although the reply is
  // an error, and a second delivery must ask about those 50 instead of sending them again.
  await serve('CAJ20', 150)
  const release = await leaveHanging({ page, app, erp }, lost, deliver)
  release()
  await expect(app.dialog).toContainText('Compruebe si ya consta')
  await app.answer()
  await deliver()
  await expect(app.dialog).toContainText('50 CAJ20 (Servidas en total: 150)')
  await app.answer('Ya está hecho')
  await card('Pedido 15').click()
  expect(taken()).toEqual([50])

  await test.step('the next one is another, although it takes as much', async () => {
    erp.fail(lost)
    // 200 - 150 is 50 once more, and its reply is lost too. The 50 after that, from 200 to 250,
    // equal it in quantity but not in total, so 'Ya está hecho' settles the earlier one and the
    // new one is still sent.
    await serve('CAJ20', 200)
    await deliver()
    await expect(app.toasts).toContainText('ha respondido con un error')
    await button('Volver').click()
    await inSheet('Confirmar').click()
    await card('Pedido 15').click()
    await serve('CAJ20', 250)
    await deliver()
    await app.answer('Ya está hecho')
    await expect.poll(taken).toEqual([50, 50, 50])
  })

  await test.step('one that is recorded after the page was opened anew is not offered on top', async () => {
    const enter = async () => {
      await card('Pedido 15').click()
      await serve('CAJ20', 280)
    }
    // 280 - 250 gives 30, entered twice: the first request hangs while the order is opened anew
    // and filled in the same way. When it arrives after all, the second delivery must be
    // recognised as the same, which leaves a single 30.
    await enter()
    const arrive = await leaveHanging({ page, app, erp }, { path: lost.path, times: 1 }, deliver)
    await button('Volver').click()
    await inSheet('Confirmar').click()
    await enter()
    arrive()
    await expect(app.toasts).toContainText('Registrado')
    await deliver()
    await app.answer('Ya está hecho')
    await expect(card('Pedido 15')).toBeVisible()
    expect(taken()).toEqual([50, 50, 50, 30])
  })
})

test('a movement that was stored while nobody waited is changed on, and keeps its signatures', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  app.preset({ settings: { 'Retornables.MostrarFirma': false } })
  const { button, card, open } = returnables({ page, app })
  // Locators are looked up when they are used, so they can be made before the page is open.
  const [conductor, matricula] = ['Conductor', 'Matrícula'].map(name => app.screen.getByLabel(name))
  erp.datos.firmasRetornables.push({ idMovimiento: 22, imagenes: [{ Nombre: RECEPTOR, Archivo: 'QUJD' }] })
  await open('Movimiento 22')
  await app.screen.getByRole('tab', { name: 'OTROS' }).click()
  await conductor!.fill('Eva Roig')
  const release = await leaveHanging({ page, app, erp }, { path: '/SaveReturnableItemMovement' }, () =>
    button('Guardar').click(),
  )
  // Entered while the save is hanging, so it is not part of that request. Movement 23 is stored
  // without the plate, the page goes on from 23, and the next save replaces it with 24, which has
  // both changes.
  await matricula!.fill('1111BBB')
  release()
  await expect(app.toasts).toContainText('Lo que ha cambiado aquí después, todavía no')
  expect(signersOf(erp, 23)).toEqual([RECEPTOR])
  await button('Guardar').click()
  await expect(card('Movimiento 24')).toBeVisible()
  expect(movimientoOf(erp, 24)).toMatchObject({ NombreConductor: 'Eva Roig', Matricula: '1111BBB' })
  expect(movimientoOf(erp, 23)).toBeUndefined()
})

test('a movement whose reply was lost is signed all the same, and the same again later is another', async ({
  page,
  app,
  erp,
}) => {
  const { button, inSheet, pad, startMovimiento, addLinea, sign } = returnables({ page, app })
  async function enter() {
    await startMovimiento('R10')
    await addLinea('CAJ20', 40)
    await button('Guardar').click()
  }
  erp.fail({ path: '/SaveReturnableItemMovement', afterWork: true, times: 1 })
  await enter()
  await expect(app.toasts).toContainText('Compruebe')
  await button('Guardar').click()
  await app.answer('Ya está hecho')
  await pad('Recibido por').locator('canvas').click()
  // Closes the sheet by a click outside it, in the corner because the default is the middle of the
  // element. The drawn signature must be stored even without Confirmar.
  await page.locator('.actions-backdrop').click({ position: { x: 5, y: 5 } })
  await expect.poll(() => signersOf(erp, 23)).toEqual([RECEPTOR])

  erp.fail({ path: '/SaveReturnableItemMovement', afterWork: true, times: 1 })
  await enter()
  await expect(app.toasts).toContainText('Compruebe')
  await button('Volver').click()
  await inSheet('Confirmar').click()
  await enter()
  // 24 was recorded although its reply was lost, and this answer says the present one comes on top
  // of it. It becomes 25, and the signature must go there and not to 24, which keeps none.
  await app.answer('Ya está, y esto es otro')
  await sign('Cargado por')
  await inSheet('Confirmar').click()
  await expect.poll(() => signersOf(erp, 25)).toEqual([CARGADOR])
  expect(signersOf(erp, 24)).toBeUndefined()
})

test('a stored movement keeps what another tablet has changed in it, unless both have changed the same', async ({
  page,
  app,
  erp,
}) => {
  const { button, card, open, inPopup } = returnables({ page, app })
  app.preset({ settings: { 'Retornables.MostrarFirma': false } })
  const { Lineas } = movimientoOf(erp, 22)!
  async function enter(unidades: string) {
    await card('PL12').click()
    await app.popup.getByRole('textbox', { name: 'Unidades' }).fill(unidades)
    await inPopup('Confirmar').click()
  }
  await open('Movimiento 22')
  await enter('200')
  // Both sides have now changed the first line, from 240 to 200 here and to 230 there, so saving
  // stops to tell it. The second line and the plate were changed only there and are taken over
  // without a question. Saving again lets the 200 win.
  Lineas![0]!.Cantidad = 230
  Lineas![1]!.Cantidad = 9
  movimientoOf(erp, 22)!.Matricula = '1111BBB'
  await button('Guardar').click()
  await expect(app.dialog).toContainText('240 → 230')
  await app.answer()
  await button('Guardar').click()
  await expect(card('Movimiento 23')).toBeVisible()
  expect(movimientoOf(erp, 23)).toMatchObject({
    Matricula: '1111BBB',
    Lineas: [{ Cantidad: 200 }, { Cantidad: 9 }],
  })
})

test('a movement to which another tablet has added a line is not deleted with the only one here', async ({
  page,
  app,
  erp,
}) => {
  const { card, open, inPopup } = returnables({ page, app })
  const stored = movimientoOf(erp, 22)!
  const [first, added] = stored.Lineas!
  // The page is opened while the movement has a single line, and the second comes back right
  // after. Deleting the line shown would then take the whole movement with it, including one the
  // user has not seen.
  stored.Lineas = [first!]
  await open('Movimiento 22')
  stored.Lineas = [first!, added!]
  await card('PL12').click()
  await inPopup('Borrar línea').click()
  await app.answer('Confirmar')
  await expect(app.dialog.filter({ hasText: 'Ha cambiado mientras tanto' })).toBeVisible()
  await app.answer()
  await expect(card(added!.Articulo!.Codigo)).toBeVisible()
  // toBe compares identity: the stored movement is neither deleted nor replaced by a new one.
  expect(movimientoOf(erp, 22)).toBe(stored)
})

test('a line that is being edited stays itself when another tablet takes out the one above it', async ({
  page,
  app,
  erp,
}) => {
  const { button, card, open, inPopup } = returnables({ page, app })
  const stored = movimientoOf(erp, 22)!
  const pale = stored.Lineas![1]!.Articulo!.Codigo
  await open('Movimiento 22')
  await app.screen.getByRole('tab', { name: 'OTROS' }).click()
  await app.screen.getByLabel('Conductor').fill('Eva Roig')
  const refuse = erp.hold({ path: '/SaveReturnableItemMovement', refusal: 'Facturado', times: 1 })
  await button('Guardar').click()
  await expect.poll(() => erp.sent('/SaveReturnableItemMovement')).toHaveLength(1)
  // The reload after the refusal is held as well, so that the line can be opened before the new
  // data arrives.
  const loadAgain = erp.hold({ procedure: 'APPTILLORA_MovimientosArticulosRetornablesXFechaXCuenta' })
  refuse()
  await expect(app.toasts).toContainText('Facturado')
  await app.screen.getByRole('tab', { name: 'LINEAS' }).click()
  await card(pale).click()
  stored.Lineas = stored.Lineas!.slice(1)
  loadAgain()
  // Waits until the reload has taken PL12 off the page behind the open popup. Its removal moves
  // the edited line from second to first place, and a line remembered by position would now be the
  // wrong one.
  await expect(app.screen.locator('.card', { hasText: 'PL12' })).toBeHidden()
  await app.popup.getByRole('textbox', { name: 'Unidades' }).fill('7')
  await inPopup('Confirmar').click()
  await expect(card(pale)).toHaveText(/Unidades7/)
})
