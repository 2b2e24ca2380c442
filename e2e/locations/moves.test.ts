/*
 * Checks how pallets are read and moved to another location, with a connection, without one, and
 * when a reply fails or comes late. The usual path is to open the page, read pallets, choose a
 * destination and confirm; then the test compares what the page tells, what was sent and where the
 * pallets stand in the ERP's data. Replies are failed or held back before the step that asks for
 * them, so that scans and keys can fall in between. Tests that move the time on install the page's
 * clock before they open the page.
 */
import { ubicacion } from '@tillora/demo-erp/packing/seeds/ubicaciones'
import { expect, test } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { leaveHanging } from '../support/leaveHanging'
import { signOut } from '../support/signInForm'
import { tapTwice } from '../support/tapTwice'
import { LOCATIONS, locationsPage, SYNC } from './locationsPage'

test('connected: pallets are read once, shown, and moved in one request', async ({ page, app, erp }) => {
  const at = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  // Only the first search fails. The scan of 44003 right behind it goes through, and 44001 can be
  // read again once the error is answered.
  erp.fail({ path: '/PalePorNumeroDeSerie', status: 500, times: 1 })
  await app.scan('44001')
  await app.scan('44003')
  await expect(app.dialog).toContainText('número de serie 44001')
  await app.answer()
  await at.read('44001', '44004', '44005')
  await app.scan('44001')
  await expect(app.toasts).toContainText('ya está leído')
  // Four pallets are listed by now: 44003, 44001, 44004 and 44005. The second scan of 44001 added
  // nothing. The last bin takes 44005 off, which is why it is still at ANTE after the move.
  await at.button('Eliminar').last().click()
  await expect(at.total).toContainText('3')
  await expect(at.button('44001')).toContainText(/Pedido: .*4401.*80 envases.*Antesala/)
  await at.button('44003').click()
  await expect(app.popup).toContainText(/Lote Z-4402.*Antesala de frío.*70/)
  await app.pressBack()

  await at.confirm.click()
  await expect(app.toasts).toContainText('Elija la ubicación de destino')
  // Typed text is not a choice, even when it is the exact code of a location. The first try had no
  // text at all and gets another message.
  await at.destino.input.fill('TUN-1')
  await at.confirm.click()
  await expect(app.toasts).toContainText('«TUN-1» no está elegido')
  await at.destino.input.fill('')
  await at.choose('TUN-1')
  // The stock is emptied after the pallet was read, so the refusal can come only from the move.
  // The screen is then made 300 px high to see that the refused row is in sight without scrolling.
  at.paleOf('44004').Existencias = []
  await page.setViewportSize({ width: 412, height: 300 })
  await at.confirm.click()
  await expect(app.toasts).toContainText('No se han movido todos')
  await expect(app.popup.getByText('Rechazado')).toBeInViewport()
  await expect(app.popup).toContainText(
    /44001.*Túnel de frío 1.*Movido.*44004 : .*no está en existencias.*Rechazado/,
  )
  expect(['44001', '44003', '44004', '44005'].map(at.placeOf)).toEqual(['TUN-1', 'TUN-1', 'ANTE', 'ANTE'])
  // Three pallets were confirmed, and two moved while one was refused, all within a single
  // request.
  expect(erp.sent('/CambiarUbicacion')).toHaveLength(1)
  await app.scan('44005')
  await expect(app.toasts).toContainText('44005. Cierre antes esta ventana')
  await app.pressBack()
  await expect(at.destino.input).toHaveValue('')
  await expect(at.confirm).toBeHidden()

  await app.screen.getByText('Individual').click()
  await at.read('44001', '44005')
  // In this mode a new pallet replaces the one before it, so only 44005 is left to be moved.
  await expect(app.screen.locator('.lecturas')).not.toContainText('44001')
  await at.choose('TUN-2')
  await at.confirm.click()
  await expect(app.dialog).toContainText('cerrada por limpieza')
  await app.answer()
  await expect(app.popup).toContainText('No se ha movido ningún palé')
  await app.pressBack()
  await app.screen.getByText('Múltiple').click()
  // The refused pallet is still listed, so the change of mode asks first, and Cancelar must keep
  // the pallet.
  await app.answer('Cancelar')
  await expect(app.screen.locator('.lecturas')).toContainText('44005')
})

test("the next pallet's label takes the summary of a move away", async ({ page, app, erp }) => {
  const at = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  await at.read('44001')
  await at.choose('TUN-1')
  await at.confirm.click()
  await expect(app.popup).toContainText('Movido')
  // Here nothing was refused, and the scan closes the summary by itself. In the test above, with a
  // refused pallet in the summary, the scan was turned away until the popup was closed. The total
  // of 1 shows that 44001 is not carried over.
  await at.read('44003')
  await expect(app.popup).toBeHidden()
  await expect(at.total).toContainText('1')
})

test('a late reply takes only its own pallets, and a deleted row can be scanned again', async ({
  page,
  app,
  erp,
}) => {
  const at = locationsPage({ page, app, erp })
  app.preset({ params: { LecturaContinuaUbicacionesAPP: true } })
  await app.open(LOCATIONS)
  await expect(at.destino.input).toBeFocused()
  await app.scan('TUN-1')
  await expect(app.screen.getByRole('textbox', { name: 'Código de barras' })).toBeFocused()
  // The first round reads the pallet and deletes it, the second reads the same one and keeps it.
  // If the page still remembered the deleted row, the second round would be told that the pallet
  // is already read.
  for (const isKept of [false, true]) {
    await at.button('Escanear').click()
    // The camera passes the same label again only after a while.
    await expect(async () => {
      // The label is shown again only while no total is visible. Without this check a repeated
      // attempt could show a pallet that is already listed. The short timeout below lets an
      // attempt end soon, so that the next one can show the label again.
      if (!(await at.total.isVisible())) await app.showToCamera(at.paleOf('44001').CodigoBarrasPale)
      await expect(at.total).toContainText('1', { timeout: 1000 })
    }).toPass()
    if (!isKept) await at.button('Eliminar').click()
  }
  await at.button('Escanear').click()
  await expect(async () => {
    if (await app.popup.isVisible()) await app.showToCamera(at.paleOf('44001').CodigoBarrasPale)
    await expect(app.toasts).toContainText('ya está leído', { timeout: 1000 })
  }).toPass()

  // The reply stays away until release, so 44002 is read while the move of 44001 is under way.
  // When the reply comes, only 44001 may leave the list: the total falls from 2 to 1, and the
  // destination stays for the pallet that remains.
  const release = erp.hold({ path: '/CambiarUbicacion' })
  await at.confirm.click()
  await expect(app.preloader).toBeVisible()
  await app.pressBack()
  await expect(app.toasts).toContainText(/sigue en curso/i)
  await app.scan(at.paleOf('44002').CodigoBarrasPale)
  await expect(at.total).toContainText('2')
  release()
  await expect(app.popup).toContainText('Movido')
  await app.pressBack()
  await expect(app.screen.locator('.lecturas')).toContainText(/leídos: 1.*44002/)
  await expect(at.destino.input).toHaveValue(/TUN-1/)
})

test('a pallet that is found late leaves the next number, half typed, in the field', async ({
  page,
  app,
  erp,
}) => {
  const at = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  const release = erp.hold({ path: '/PalePorNumeroDeSerie' })
  await app.scan('44001')
  // The keys fall on both sides of the late reply: 440 before it and 03 after it, together 44003.
  // If the reply emptied the field, only 03 would be read and the last check would fail.
  await page.keyboard.type('440', { delay: 150 })
  release()
  await expect(at.total).toContainText('1')
  await page.keyboard.type('03\n', { delay: 150 })
  await expect(app.screen.locator('.lecturas')).toContainText('44003')
})

test('one by one, the pallet read last is shown, however late the one before it is found', async ({
  page,
  app,
  erp,
}) => {
  const at = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  await app.screen.getByText('Individual').click()
  // Only the first search is held, so 44002 is found before 44001 although it was scanned later.
  // Once the preloader is gone the late reply has been dealt with, and it must not have put 44001
  // in the place of 44002.
  const release = erp.hold({ path: '/PalePorNumeroDeSerie', times: 1 })
  await app.scan('44001')
  await at.read('44002')
  release()
  await expect(app.preloader).toBeHidden()
  await expect(app.screen.locator('.lecturas')).toContainText('44002')
})

test('the page follows the connection, keeps what it cannot store, and sends after it was left', async ({
  page,
  context,
  app,
  erp,
}) => {
  const at = locationsPage({ page, app, erp })
  await page.clock.install()
  await app.open(LOCATIONS)
  await at.choose('CAM-1')
  await context.setOffline(true)
  await expect(at.mode).toContainText('Sin conexión')
  await expect(at.destino.input).toHaveValue(/CAM-1/)
  await at.choose('TUN-1')
  await page.keyboard.press('Enter')
  // Without a connection nobody can tell that 99999 does not exist, so it is taken like the
  // others. The refusal comes only when the queue is sent.
  await at.read('44001', '99999', '44002')
  // The connection is back, but the three pallets stay listed and the page stays in its mode
  // without connection until they are stored. That is why the mode changes only after the second
  // confirmation below.
  await context.setOffline(false)
  await expect(at.total).toContainText('3')

  await page.evaluate(() => {
    const { setItem } = Storage.prototype
    Storage.prototype.setItem = function (key, text) {
      if (key !== 'movimientosDeAlmacen') return setItem.call(this, key, text)
      // The real setItem is put back before the error is thrown, so only one write of the queue
      // fails and the next confirmation can store it. Writes under other keys go through all the
      // time.
      Storage.prototype.setItem = setItem
      throw new DOMException('', 'QuotaExceededError')
    }
  })
  await at.confirm.click()
  await expect(app.dialog).toContainText('no queda espacio')
  await app.answer()
  await expect(at.mode).toContainText('Sin conexión')
  await at.confirm.click()
  await expect(at.mode).toContainText('Con conexión')
  await at.button('Movimientos pendientes').click()
  // Takes the move of 44002 out of the queue; it is therefore still at ANTE when 44001 has been
  // moved.
  await app.popup.getByRole('button', { name: 'Eliminar el movimiento' }).last().click()
  await app.pressBack()

  await at.button('Volver').click()
  await app.answer('Más tarde')
  await expect.poll(() => app.deviceCalls('orientation')).toContain('unlocked')
  expect(erp.sent(SYNC)).toEqual([])
  // Nothing was sent on leaving, as the answer was to do it later. A minute on, the queue goes out
  // from outside the page: 44001 is moved and drops out, and the refused 99999 is the one entry
  // that remains.
  await page.clock.fastForward(60_000)
  await expect.poll(at.queue).toHaveLength(1)
  expect(['44001', '44002'].map(at.placeOf)).toEqual(['TUN-1', 'ANTE'])
  await app.answer() // The refusal is told.

  await app.open(LOCATIONS)
  await at.button('Volver').click()
  await app.answer('Sincronizar ahora')
  await expect(app.dialog.filter({ hasText: 'Error' })).toContainText('No se han podido sincronizar todos')
  await expect(app.popup).toContainText(/99999.*\d+\/\d+\/\d{4} - \d+:\d\d.*El palé no existe/)
})

test("a location's label chooses that location or none, with a connection and without", async ({
  page,
  app,
  erp,
}) => {
  // CAM-10 and PAS-10 begin with the codes that are scanned below. PAS-1 must find nothing rather
  // than PAS-10, and CAM-1 must choose itself and not CAM-10.
  erp.datos.ubicaciones.push(
    ubicacion(44010, 'CAM-10', 'Cámara 10'),
    ubicacion(44011, 'PAS-10', 'Pasillo 10'),
  )
  const { button, destino } = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  for (const isOffline of [false, true]) {
    if (isOffline) await button('Cambiar a: Sin conexión').click()
    await destino.input.click()
    await app.scan('PAS-1')
    await expect(app.toasts).toContainText('No se han encontrado resultados')
    await expect(destino.input).toBeFocused()
    // The code and the barcode of the same location must lead to the same choice. Focus has to
    // return to the field after each removal, as the next scan goes there.
    for (const label of ['CAM-1', '3000000002']) {
      await app.scan(label)
      await expect(destino.input).toHaveValue(/^CAM-1 /)
      await destino.press('Quitar')
      await expect(destino.input).toBeFocused()
    }
  }
})

test("where locations come without their barcodes, the ERP is asked for one, and a pallet's label stays one", async ({
  page,
  app,
  erp,
}) => {
  const Mensaje = JSON.stringify(erp.datos.ubicaciones.map(({ CodigoBarras, ...rest }) => rest))
  // The fault used here is a reply that succeeds: Valor is true, and Mensaje carries the list as
  // JSON text within the JSON body, without the barcodes. The page cannot find 3000000002 in such
  // a list by itself.
  erp.fail({ path: '/Ubicaciones/Ubicaciones', body: { Valor: true, Mensaje } })
  const { destino, total, paleOf } = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  await destino.input.click()
  await app.scan('3000000002')
  await expect(destino.input).toHaveValue(/^CAM-1 /)
  await destino.press('Quitar')
  await expect(destino.input).toBeFocused()
  // The destination field has the focus, yet a pallet's label must go to the list of pallets and
  // not be taken as a location.
  await app.scan(paleOf('44003').CodigoBarrasPale)
  await expect(total).toContainText('1')
})

test("a location's label read after a pallet is the destination, and a pallet's label stays one", async ({
  page,
  app,
  erp,
}) => {
  // Its code is a pallet's number.
  erp.datos.ubicaciones.push(ubicacion(44010, '44001', 'Hueco 44001'))
  const at = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  await at.destino.press('Leer un código')
  await app.showToCamera('TUN-1')
  // The number 44001 now fits both a pallet and a location. Read as a plain number it means the
  // pallet, while the location is reached by its own barcode further down.
  await at.read('44001')
  await at.destino.press('Quitar')
  await expect(at.destino.input).toBeFocused()
  await app.scan(at.paleOf('44003').CodigoBarrasPale)
  await expect(at.total).toContainText('2')
  await at.destino.input.click()
  await at.read('44004')
  await app.scan('CAM-1')
  await app.answer('Sí, todo')
  await expect(at.destino.input).toHaveValue(/^CAM-1 /)

  await at.button('Cambiar a: Sin conexión').click()
  // No pallet was read since CAM-1 was chosen, so the new place replaces it without a question.
  // The barcode ends in 44010, the number the location was added with, and the field then shows
  // its code, 44001.
  await app.scan('3000044010')
  await expect(at.destino.input).toHaveValue(/^44001 /)
  await app.scan(at.paleOf('44002').CodigoBarrasPale)
  await expect(at.total).toContainText('4')
  await at.confirm.click()
  await at.syncNow()
  await expect(app.toasts).toContainText('sincronizados')
  // All four pallets end at the location whose code is 44001, also the three that were read while
  // another destination, or none, was set.
  expect(['44001', '44002', '44003', '44004'].map(at.placeOf)).toEqual(['44001', '44001', '44001', '44001'])
})

// The same question must come in three states: pallets not yet sent, pallets to be queued, and a
// first move whose reply was an error. In the last case 44001 has been confirmed once and still
// has to keep its place.
for (const [way, isFirstLost, isOffline] of [
  ['with a connection', false, false],
  ['without one', false, true],
  ['after a lost reply', true, false],
] as const)
  test(`a second place, read after further pallets, asks for which it is, ${way}`, async ({
    page,
    app,
    erp,
  }) => {
    const at = locationsPage({ page, app, erp })
    await app.open(LOCATIONS)
    if (isOffline) await at.button('Cambiar a: Sin conexión').click()
    await at.read('44001')
    await app.scan('TUN-1')
    await expect(at.destino.input).toHaveValue(/^TUN-1 /)
    if (isFirstLost) {
      erp.fail({ path: '/CambiarUbicacion', status: 503, times: 1 })
      await at.confirm.click()
      await expect(app.toasts).toContainText('error (503). Confirme otra vez')
    }
    await at.read('44002')
    await app.scan('CAM-2')
    await expect(app.dialog).toContainText(/¿Todo a Cámara 2.*44001 → Túnel de frío 1/s)
    // From here on 44001 carries its own destination in its row, while 44002 takes the place just
    // scanned. One confirmation sends both, to TUN-1 and to CAM-2.
    await app.answer('Cada uno a su sitio')
    await expect(app.screen.locator('.lecturas')).toContainText('44001→ Túnel de frío 1')
    await at.confirm.click()
    if (isOffline) await at.syncNow()
    await expect.poll(() => ['44001', '44002'].map(at.placeOf)).toEqual(['TUN-1', 'CAM-2'])
  })

test('a second place asks also after a pallet that was refused', async ({ page, app, erp }) => {
  const at = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  // 44999 is refused and never listed. It must not upset the count of what was read since the last
  // place, so TUN-1 still asks about 44001 and names Cámara 1 for it.
  await app.scan('44999')
  await app.answer()
  await app.scan('CAM-1')
  await at.read('44001')
  await app.scan('TUN-1')
  await expect(app.dialog).toContainText('44001 → Cámara 1')
})

test('pallets whose move nobody has waited for do not go along with the next ones', async ({
  page,
  app,
  erp,
}) => {
  const at = locationsPage({ page, app, erp })
  await page.clock.install()
  await app.open(LOCATIONS)
  await at.read('44001', '44002')
  await at.choose('TUN-1')
  const release = await leaveHanging({ page, app, erp }, { path: '/CambiarUbicacion', times: 1 }, () =>
    at.confirm.click(),
  )
  // The first two pallets are still without a reply when 44003 is read. CAM-1 is accepted without
  // a question, since they no longer belong to the list being filled, and the late reply must
  // leave 44003 in it.
  await at.read('44003')
  await at.destino.press('Quitar')
  await app.scan('CAM-1')
  await expect(at.destino.input).toHaveValue(/^CAM-1 /)
  release()
  await expect(app.toasts).toContainText('Registrado')
  await expect(at.total).toContainText('1')
  await at.confirm.click()
  await expect.poll(() => ['44001', '44002', '44003'].map(at.placeOf)).toEqual(['TUN-1', 'TUN-1', 'CAM-1'])
})

// TUN-1 is tried as well because a finished move can empty the destination: a place scanned again
// during the move must count as new and outlive the reply.
for (const next of ['CAM-1', 'TUN-1'])
  test(`${next}, read while a move to TUN-1 is under way, is for the next pallets`, async ({
    page,
    app,
    erp,
  }) => {
    const at = locationsPage({ page, app, erp })
    await app.open(LOCATIONS)
    await app.scan('TUN-1')
    await at.read('44001')
    const release = erp.hold({ path: '/CambiarUbicacion', times: 1 })
    await at.confirm.click()
    // The scan must come after the request has left, else it would change the destination of 44001
    // instead of setting the one for 44002.
    await expect.poll(() => erp.sent('/CambiarUbicacion')).toHaveLength(1)
    await app.scan(next)
    await expect(app.toasts).toContainText('Destino: ')
    release()
    await expect(app.popup).toContainText('Movido')
    await at.read('44002')
    await expect(app.popup).toBeHidden()
    await at.confirm.click()
    await expect.poll(() => ['44001', '44002'].map(at.placeOf)).toEqual(['TUN-1', next])
  })

test('a second place asks also while pallets are still searched for, and for those of the first', async ({
  page,
  app,
  erp,
}) => {
  const at = locationsPage({ page, app, erp })
  const places = ['TUN-1', 'CAM-1', 'CAM-2']
  await app.open(LOCATIONS)
  for (const [n, serie] of ['44001', '44002', '44003'].entries()) {
    const release = erp.hold({ path: '/PalePorNumeroDeSerie', times: 1 })
    await app.scan(serie)
    // Waits until the search of this pallet is under way, so the place is scanned before the
    // pallet is found. In the first round there is no earlier place and no question; in the next
    // two, the pallets before keep theirs, which gives TUN-1, CAM-1 and CAM-2 in turn.
    await expect.poll(() => erp.sent('/PalePorNumeroDeSerie')).toHaveLength(n + 1)
    await app.scan(places[n]!)
    release()
    if (n) await app.answer('Cada uno a su sitio')
    await expect(at.total).toContainText(`${n + 1}`)
  }
  await at.confirm.click()
  await expect.poll(() => ['44001', '44002', '44003'].map(at.placeOf)).toEqual(places)
})

test('several pallets, nobody waits, and some are refused: each is named', async ({ page, app, erp }) => {
  const at = locationsPage({ page, app, erp })
  await page.clock.install()
  await app.open(LOCATIONS)
  await at.read('44001', '44004')
  await at.choose('TUN-1')
  at.paleOf('44004').Existencias = []
  const release = erp.hold({ path: '/CambiarUbicacion', times: 1 })
  await at.confirm.click()
  await expect.poll(() => erp.sent('/CambiarUbicacion')).toHaveLength(1)
  // The first step back is only answered with the notice that the move is still under way; it
  // takes the second to go. The reply then has nobody waiting on the page, so a dialog must name
  // each pallet with its result.
  await app.pressBack()
  await app.pressBack()
  await page.clock.fastForward(10_000)
  release()
  await expect(app.dialog).toContainText(/44001: Movido.*44004: .*no está en existencias/s)
})

for (const [width, height] of [
  [412, 915],
  [1280, 800],
] as const)
  test(`the pallet read last is in sight at ${width} x ${height}`, async ({ page, app, erp }) => {
    await page.setViewportSize({ width, height })
    const at = locationsPage({ page, app, erp })
    await app.open(LOCATIONS)
    await at.read('44001', '44002', '44003', '44004', '44005', '44006', '38408', '38402')
    const boxOf = async (name: string) => (await at.button(name).boundingBox())!
    await expect
      .poll(async () => {
        const row = await boxOf('38402')
        // The lower edge of the last row must lie above the upper edge of the Escanear button, or
        // the button would cover it. Polled, because the list may still be scrolling.
        return row.y + row.height < (await boxOf('Escanear')).y
      })
      .toBe(true)
  })

test('when the connection goes, what was read goes into the queue', async ({ page, app, erp }) => {
  const at = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  await at.read('44001', '44002', '44003')
  // Two clicks in quick succession may delete just 44001. If the second hit the row that moves up,
  // 44002 would be missing from the queue below.
  await at.button('Eliminar').first().dblclick({ delay: 40 })
  await expect(at.total).toContainText('2')
  await at.choose('TUN-1')
  erp.fail({ path: '/CambiarUbicacion', status: 503, times: 1 })
  await at.confirm.click()
  await expect(app.toasts).toContainText('error (503). Confirme otra vez')
  // After the failed request the pallets and the destination are still there. Changing the mode
  // must keep both, so that the same confirmation now stores them instead of sending them.
  await at.button('Cambiar a: Sin conexión').click()
  await expect(at.destino.input).toHaveValue(/TUN-1/)
  await at.confirm.click()
  expect(await at.queue()).toMatchObject([
    { ElementoMover: { NumeroSerie: '44002' }, UbicacionDestino: { Codigo: 'TUN-1' } },
    { ElementoMover: { NumeroSerie: '44003' } },
  ])
})

test('a double tap on a bin takes off one pallet, and one move that waits', async ({ page, app, erp }) => {
  const at = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  await at.button('Cambiar a: Sin conexión').click()
  await at.read('44001', '44002', '44003', '44004')
  await at.choose('TUN-1')
  // Of the four pallets the double tap removes 44001 and three moves are stored. In the popup the
  // next double tap removes 44002 and the single click 44003, so 44004 alone is left.
  await tapTwice(at.button('Eliminar').first())
  await at.confirm.click()
  await at.button('Movimientos pendientes').click()
  const bins = app.popup.getByRole('button', { name: 'Eliminar el movimiento' })
  await tapTwice(bins.first())
  await expect(bins).toHaveCount(2)
  await bins.first().click()
  expect(await at.queue()).toMatchObject([{ ElementoMover: { NumeroSerie: '44004' } }])
})

test('pallets whose move was never confirmed are named when they go', async ({ page, app, erp }) => {
  const at = locationsPage({ page, app, erp })
  await app.open(LOCATIONS)
  await at.read('44001')
  await at.choose('TUN-1')
  const release = erp.hold({ path: '/CambiarUbicacion' })
  await at.confirm.click()
  await expect(app.preloader).toBeVisible()
  await app.pressBack()
  await at.read('44002')
  await app.pressBack()
  // Only 44002 is named as not sent: the request for 44001 had already left, and its result is
  // told when the reply comes.
  await expect(app.toasts).toContainText('No se ha enviado: 44002 → Túnel de frío 1')
  release()
  await expect(app.toasts).toContainText('Ubicación cambiada')

  await app.open(LOCATIONS)
  await app.screen.getByText('Individual').click()
  // Reading 44003 twice is harmless, but 44004 replaces it before it was confirmed, and that has
  // to be told too.
  await at.read('44003', '44003')
  await at.choose('TUN-1')
  await at.read('44004')
  await expect(app.toasts).toContainText('No se ha enviado: 44003 →')
})

test('queued moves go on being sent after a sign-in and after a start, and a refusal is told', async ({
  page,
  app,
  erp,
}) => {
  const at = locationsPage({ page, app, erp })
  await page.clock.install()
  await app.open(LOCATIONS)
  await at.choose('CAM-1')
  await at.button('Cambiar a: Sin conexión').click()
  await at.choose('TUN-1')
  await at.read('44001', '99999')
  await at.confirm.click()
  await app.pressBack()
  await app.answer('Más tarde')
  await signOut(page)
  await page.clock.fastForward(60_000)
  await expect.poll(() => erp.sent(SYNC)).toHaveLength(1)
  // One request goes out after the sign-out, but it moves nothing. The queue must outlast it, as
  // 44001 is moved only after the sign-in below.
  expect(at.placeOf('44001')).toBe('ANTE')

  app.preset({ user: 'operario' })
  await app.open('/')
  await page.clock.fastForward(60_000)
  await expect(app.dialog).toContainText(/Movimientos pendientes.*99999: El palé no existe/s)
  expect(at.placeOf('44001')).toBe('TUN-1')
  await app.answer()

  await app.open(LOCATIONS)
  await at.button('Cambiar a: Sin conexión').click()
  await at.choose('TUN-1')
  await at.read('44002')
  await at.confirm.click()
  // The reload comes right after the move was stored, and the app is then opened at its start and
  // not at this page. The queue must be picked up from storage and sent all the same.
  await page.reload()
  await app.open('/')
  await page.clock.fastForward(60_000)
  await expect.poll(() => at.placeOf('44002')).toBe('TUN-1')
})

testFaults('moving pallets', {
  path: '/CambiarUbicacion',
  async prepare(scene) {
    const at = locationsPage(scene)
    await scene.app.open(LOCATIONS)
    await at.read('44001')
    await at.choose('TUN-1')
    return at.confirm
  },
  async retry({ app }) {
    // A summary that is still open would lie over the page, so it is closed before the move is
    // confirmed again.
    if (await app.popup.isVisible()) await app.popup.getByRole('button', { name: 'Cerrar' }).click()
  },
  onlyTells: true,
  waitsOffline: true,
  expectRecorded: scene => expect(locationsPage(scene).placeOf('44001')).toBe('TUN-1'),
  expectShown: ({ app }) => expect(app.toasts).toContainText(/Ubicación cambiada|Registrado/),
})
