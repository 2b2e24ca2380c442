/*
 * Follows one load from its creation to its reopening, once for a sales order and once without.
 * The steps of a test share a single order, number 124, and each needs the state that the one
 * before has left, so they cannot be reordered or run alone. After most steps the screen is
 * checked first and then erp.datos: the expectations on the page wait by themselves, whereas the
 * data is read once and has to be settled by then. Where the app offers no way, as for removing a
 * delivery note, the test changes the ERP's data itself.
 */
import { expect, test } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { searchField } from '../support/searchField'
import { barcodeOf, cargaOf, draw, expeditionPages, LIST, palesOf, seal, sign } from './expeditionPages'

test('a load for a sales order: created, loaded, signed, finished, printed and reopened', async ({
  page,
  app,
  erp,
}) => {
  // Triples the time limit, as one test goes through the whole life of an order.
  test.slow()
  const at = expeditionPages({ page, app })
  // With continuous reading a scanned pallet is loaded without being confirmed, and the scanner
  // stays open for the next.
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await app.open(LIST)

  await test.step('lines and header', async () => {
    await at.button('Añadir').click()
    await at.choose('Con pedido')
    await searchField(app.screen, 'Línea de pedido').search('A/4603')
    const linea = app.screen.getByText('A/4603-1 Halles du Midi')
    await linea.click()
    await app.screen.getByRole('checkbox', { name: '46022' }).click()
    // Two more taps on the line must not lose the pallet that was ticked under it.
    await linea.click()
    await linea.click()
    await expect(app.screen.getByRole('checkbox', { name: '46022' })).toBeChecked()
    await at.button('Continuar').click()

    await searchField(app.screen, 'Transportista').pick('Bellver')
    await searchField(app.screen, 'Matrícula').input.fill('7777ZZZ')
    await app.screen.getByLabel('Conductor', { exact: true }).fill('Ana Gil')
    // Typed key by key, with a decimal comma; the ERP has to receive the number 4.5.
    await app.screen.getByLabel('Temperatura').pressSequentially('4,5')
    await at.button('Guardar').click()
    await expect(at.title).toHaveText('OC / 124')
    await expect(app.screen).toContainText('27 - Transportes Bellver')
    expect(cargaOf(erp, 124)).toMatchObject({ Matricula: '7777ZZZ', Conductor: 'Ana Gil', Temperatura: 4.5 })
    // The ticked pallet is planned with state 0, which is not loaded yet.
    expect(palesOf(erp, 124)).toEqual([['46022:0']])
  })

  await test.step('pallets come faster than the ERP answers', async () => {
    await at.openScanner()
    // The answer to the first pallet is kept back until release() is called, so the following ones
    // are read while it is still open.
    const release = erp.hold({ path: '/CargarPaleXOrdenCargaSinLineaOrdenCarga', times: 1 })
    for (const pale of [46021, 46022]) await app.scan(barcodeOf(pale))
    // From here the scanner takes the bare serial number, so 46023 is given without the digits
    // that barcodeOf puts before it.
    await app.popup.getByRole('radio', { name: 'Número de serie' }).click()
    await app.scan('46023')
    await at.inPopup('Cerrar').click()
    // Closing the popup does not drop the readings that still wait, and the order cannot be
    // finished before they are through. This has to be checked before the release.
    await expect(at.button('Finalizar expedición')).toBeDisabled()
    release()

    await at.showLines()
    await expect(at.lines).toContainText(/COMPLETA\s*3 de 3/)
    // 46022 comes first although it was read second: it had its position since the order was
    // created. The other two follow in the order of reading.
    expect(palesOf(erp, 124)).toEqual([['46022:2', '46021:2', '46023:2']])
    // One sound of success for each of the three pallets, and none of failure.
    expect(await app.deviceCalls('sound')).toEqual(Array(3).fill('media/CargaCorrecta.mp3'))
  })

  await test.step('signatures', async () => {
    await at.option('Firmar')
    await sign(page, 'Recibido por')
    // This one is only drawn, without the tap on Firmar that sign adds. Accepting has to store it
    // all the same.
    await draw(page, 'Cargado por')
    await at.inPopup('Aceptar').click()
    await expect(app.popup).toBeHidden()
    // The loader comes before the receiver, although the receiver signed first. An array in
    // toMatchObject must also match in length, so there are exactly two signatures.
    expect(cargaOf(erp, 124).firmas).toMatchObject([
      { Nombre: '#CargadorMercancia', Archivo: expect.stringMatching(/^\/9j\//) },
      { Nombre: '#ReceptorMercancia' },
    ])
  })

  await test.step('finishing asks for the seal first', async () => {
    await at.button('Finalizar expedición').click()
    await expect(app.toasts).toContainText('campos obligatorios')
    await expect(app.popup).toContainText('Falta este dato')
    // No field has been touched yet, so the code has nowhere to go: it is told in a toast and not
    // filled in.
    await app.scan('P-881')
    await expect(app.toasts).toContainText('P-881. Toque antes su campo')
    await app.popup.getByLabel('Precinto').click()
    await app.scan('P-881')
    await expect(app.popup.getByLabel('Precinto')).toHaveValue('P-881')
    await at.inPopup('Confirmar').click()
    // Confirming the seal does not finish the order; the button has to be tapped again.
    await at.button('Finalizar expedición').click()
    await app.answer('Finalizar')
    await expect(at.title).toContainText('Albaranes')
    expect(erp.datos.valoresComplementarios.at(-1)?.porCodigo).toEqual({ PREC: 'P-881' })
  })

  await test.step('the transport document', async () => {
    const albaran = erp.datos.albaranesVenta.at(-1)!
    // Read before the document is saved, to compare with what comes back. The date and time are
    // then parted by a space, so 'YYYY-MM-DDT15:00:00' is expected as 'YYYY-MM-DD 15:00:00'.
    const { FechaCarga } = albaran.cmr
    await app.screen.getByText('Halles du Midi').click()
    await app.screen.getByLabel('Observaciones adicionales').fill('A 4 °C')
    await at.button('Finalizar e imprimir').click()
    await expect(at.title).toContainText('Albaranes')
    // The same object as before is looked at, now with the three loaded pallets counted and the
    // typed remark stored with Id 0.
    expect(albaran).toMatchObject({
      impresiones: 1,
      cmr: {
        TotalPalets: 3,
        ObservacionesAdicionales: { Id: 0, Texto: 'A 4 °C' },
        FechaCarga: FechaCarga?.replace('T', ' '),
      },
    })
  })

  await test.step('it reopens only without its delivery note', async () => {
    await app.pressBack()
    await at.showGroup('Cargas terminadas')
    await at.rows.filter({ hasText: 'OC/124' }).click()
    await expect(at.title).toHaveText('OC / 124')
    // A finished order cannot be finished again.
    await expect(at.button('Finalizar expedición')).toBeHidden()
    await at.option('Imprimir orden')
    await expect(app.toasts).toContainText('Enviado a la impresora')
    await at.option('Cambiar estado')
    await at.choose('Confirmar')
    await expect(app.toasts).toContainText('No se puede reabrir')

    // The ERP refuses to reopen while there is a delivery note, so it is taken out of its data
    // before the second try.
    erp.datos.albaranesVenta = []
    await at.option('Cambiar estado')
    await at.choose('Confirmar')
    // State and group go together: the order has moved from the finished loads to those in
    // progress, with its three pallets still loaded.
    await at.showGroup('Cargas en curso')
    await expect(at.rows.filter({ hasText: 'OC/124' })).toContainText('3 de 3')
    expect(cargaOf(erp, 124).impresiones).toBe(2)
  })
})

test('a load without sales order, with a pallet taken from another load', async ({ page, app, erp }) => {
  test.slow()
  const at = expeditionPages({ page, app })
  const cliente = searchField(app.screen, 'Cliente')
  await app.open(LIST)
  await at.button('Añadir').click()
  await at.choose('Sin pedido')

  await test.step('a blocked customer is refused', async () => {
    await cliente.search('43007')
    await expect(at.outcome).toContainText(/Cliente: Bloqueo.*límite de riesgo/)
    // A refused customer must not stay in the field, or the line could be entered for it.
    await expect(cliente.input).toHaveValue('')
  })

  await test.step('the next block shows although the last one is still sliding away', async () => {
    // Stretches the closing animation to a minute, so the first sheet is still there when the
    // second one has to open. The outcome locator asks for modal-in and does not see the one that
    // is closing.
    await page.addStyleTag({ content: '.info-sheet.modal-out { transition-duration: 60s !important }' })
    await cliente.input.click()
    await expect(at.outcome).toBeHidden()
    await cliente.search('43008')
    await expect(at.outcome).toContainText('Cliente: Fuera de uso')
    // The later rule wins over the earlier one, and the steps below no longer have a slow sheet
    // about.
    await page.addStyleTag({ content: '.info-sheet.modal-out { transition-duration: 1ms !important }' })
  })

  await test.step('the line and its pallets', async () => {
    await cliente.search('43004')
    await searchField(app.screen, 'Dirección').pick('Elche')
    await searchField(app.screen, 'Artículo').search('LAN45')
    await at.button('Continuar').click()
    await expect(at.title).toContainText('Datos del transporte')
    await at.button('Volver').click()
    // After the way to the transport page and back, the line that has no pallets yet does not
    // allow another one.
    await expect(at.button('Añadir línea')).toBeDisabled()

    await at.read(46015)
    await expect(at.outcome).toContainText('El palé 46015 debe llevar el producto de la línea')
    await at.read(46006)
    // The pallet is held by OC/122, so the app asks before taking it.
    await expect(app.dialog).toContainText('reservado en la orden de carga OC/122')
    await app.answer('Confirmar')
    await expect(app.screen).toContainText('Palés leídos (1)')

    const count = app.screen.getByRole('textbox', { name: 'Cantidad' })
    // The amount is changed after having been to the next page with 5; the order must be saved
    // with 2.
    await count.fill('5')
    await at.button('Continuar').click()
    await expect(at.title).toContainText('Datos del transporte')
    await at.button('Volver').click()
    await count.fill('2')
    await at.button('Continuar').click()
    await at.button('Guardar').click()
    await expect(at.lines).toContainText('0 de 2')
    // Saving has taken 46006 out of OC/122, and neither of its two lines holds a pallet now.
    expect(palesOf(erp, 122)).toEqual([[], []])
  })

  await test.step('loading and signing', async () => {
    // Read on the order and not on a line, so there is nothing to confirm; 46010 below is read on
    // the line and has to be.
    await at.read(46006)
    await expect(at.outcome).toContainText('Palé 46006 cargado correctamente')
    await at.read(46999)
    await expectAlert(app, 'No existe')
    await at.openLinea(0)
    await at.readAndConfirm(46010)
    await app.answer('Reservar y Cargar')
    await expect(at.list('Palets cargados')).toContainText('46010')
    expect(palesOf(erp, 124)).toEqual([['46006:2', '46010:2']])

    // Put into the ERP directly, so that finishing does not ask for the seal here.
    seal(erp, 124)
    await at.button('Volver').click()
    await expect(at.list('Palets cargados')).toBeHidden()
    await at.option('Firmar')
    await sign(page, 'Cargado por')
    await at.inPopup('Aceptar').click()
    // The popup's closing is not awaited here, so the data is polled until the signature is in.
    // One signature is enough for this order.
    await expect.poll(() => cargaOf(erp, 124).firmas).toHaveLength(1)
  })

  await test.step('its header is edited without leaving its kind', async () => {
    await at.option('Editar orden')
    await app.screen.getByLabel('Segunda matrícula').fill('R1234')
    await at.button('Guardar').click()
    await expect(at.lines).toContainText('2 de 2')
    // One request for creating and one for editing: the edited order is still saved as one without
    // sales order.
    expect(erp.sent('/GuardarSinPedido')).toHaveLength(2)
    // No plate was ever entered, and filling in the second one leaves the first at null.
    expect(cargaOf(erp, 124)).toMatchObject({ Matricula: null, Matricula2: 'R1234' })
  })

  await test.step('finished and reopened', async () => {
    await at.button('Finalizar expedición').click()
    await app.answer('Finalizar')
    await expect(app.screen).toContainText('Mercados Duart')
    await expect(at.title).toContainText('Albaranes')
    await at.button('Volver').click()
    await at.showGroup('Cargas terminadas')
    await at.rows.filter({ hasText: 'OC/124' }).click()
    await at.button('Albaranes').click()
    await expect(at.title).toContainText('Albaranes')
    await at.button('Volver').click()

    // As above, the order reopens only once its delivery note is gone.
    erp.datos.albaranesVenta = []
    await at.button('Cambiar estado').click()
    await at.choose('Confirmar')
    await expect(at.title).toHaveText('Central Carcaixent')
    expect(cargaOf(erp, 124).EstadoOrdenCarga).toBe(1)
  })
})
