/*
 * Checks that auction saves survive lost replies, refused reads and requests that hang, without
 * anything being stored twice or dropped. Three actions go through the shared `testFaults` table:
 * each gives it a `prepare` that brings the page up to the last tap, and two checks, one of the
 * ERP's data and one of the screen. The other tests play out longer sequences by hand. In them a
 * fault has to be set before the tap that is to meet it, and `afterWork` marks those where the ERP
 * has stored the change although the app gets no good reply.
 */
import { crearListin } from '@tillora/demo-erp/areas/auctions/listines'
import { expect, test, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { auction, BERNAL, labelOf, listinOf, SAVE, soldIn, VENTA } from './auctionPage'

testFaults('selling a batch', {
  path: SAVE,
  preloader: false,
  ignoresBack: true,
  findsItself: true,
  // The listing is opened here, but the scan is only handed back, so that the caller decides when
  // the sale goes out.
  async prepare(scene) {
    await auction(scene).openPartidas()
    return () => scene.app.scan(labelOf(5003))
  },
  // Listing 101 holds 12 of batch 5001 from the start. `soldIn` adds up lines, so a second sale of
  // 5003 would show as more than 10.
  expectRecorded: ({ erp }) => expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10 }),
  expectShown: scene => expect(auction(scene).row(5003)).toBeVisible(),
})

// The sale is stored, its reply fails, and the list cannot be read either, so the app cannot tell
// what became of it.
test('a batch whose sale got no answer shows once its label is read again', async ({ page, app, erp }) => {
  const { openPartidas, row } = auction({ page, app })
  await openPartidas()
  const release = erp.hold({ path: SAVE, afterWork: true, status: 500, times: 1 })
  await app.scan(labelOf(5003))
  await expect.poll(() => erp.sent(SAVE)).toHaveLength(1)
  // Set between the sale's going out and the release of its reply, so that the failures meet the
  // reads that follow the lost reply.
  erp.fail({ path: '/OpenSalesListings', status: 500, times: 2 })
  release()
  await app.answer()
  await expect(app.screen).toContainText('Sin respuesta')
  await expect(row(5003)).toBeHidden()
  // The second reading has to bring up the stored sale, not make another: the row appears without
  // a question, and the count is still 10.
  await app.scan(labelOf(5003))
  await expect(row(5003)).toBeVisible()
  await expect(app.dialog).toBeHidden()
  expect(soldIn(erp, 101)).toEqual({ 5001: 12, 5003: 10 })
})

/**
 * Stops short of the confirming tap and returns its button. The same steps serve as the retry,
 * since the question has to be called up again.
 */
async function askToClose(scene: Scene) {
  await auction(scene).button('Cerrar listines').click()
  await auction(scene).option('Este listín').click()
  return auction(scene).option('Continuar')
}

testFaults('closing a listing', {
  path: '/SalesListingStatus',
  ignoresBack: true,
  findsItself: true,
  async prepare(scene) {
    await auction(scene).openPartidas()
    return askToClose(scene)
  },
  retry: askToClose,
  // Listing 102 is checked as well, to show that closing one leaves its neighbour open.
  expectRecorded: ({ erp }) =>
    expect([101, 102].map(numero => listinOf(erp, numero)?.EstadoListin)).toEqual([1, 0]),
  expectShown: scene => expect(auction(scene).row(5002)).toBeVisible(),
})

/**
 * One tap adds 1 kg. The last such button is taken because the form may show several.
 */
const addKilo = ({ app }: Pick<Scene, 'app'>) =>
  app.screen.getByRole('button', { name: 'Aumentar' }).last().click()

testFaults('a new order line', {
  path: '/OrderLine',
  counts: { what: '1 kg' },
  async prepare(scene) {
    const { openPartidas, button, option } = auction(scene)
    await openPartidas()
    await button('Opciones').click()
    await option('Línea de pedido').click()
    await button('Crear línea nueva').click()
    // The form is filled in by then, so the kilo is not added to one that is still loading.
    await expect(scene.app.screen).toContainText('CAJ20')
    await addKilo(scene)
    return button('Guardar')
  },
  // A new line brings an order of its own, so a repeated save would make a third.
  expectRecorded: ({ erp }) =>
    expect(erp.datos.pedidos.filter(({ Cliente }) => Cliente.Id === BERNAL)).toHaveLength(2),
  // The list below the form, when the form has been opened again.
  expectShown: scene =>
    expect(
      auction(scene)
        .row(5001)
        .or(scene.page.locator('.card', { hasText: 'Pedido - A' }).nth(1))
        .first(),
    ).toBeAttached(),
})

test('an order line that was changed after a lost reply stays, and is sent by the next tap', async ({
  page,
  app,
  erp,
}) => {
  const { openPartidas, button, option } = auction({ page, app })
  await openPartidas()
  await button('Opciones').click()
  await option('Línea de pedido').click()
  await button('Crear línea nueva').click()
  await expect(app.screen).toContainText('CAJ20')
  await addKilo({ app })
  // The ERP keeps the line with 1 kg, but the app does not learn of it.
  erp.fail({ path: '/OrderLine', afterWork: true, times: 1 })
  await button('Guardar').click()
  await app.answer()
  // Now the form says 2 kg and no longer matches what was sent.
  await addKilo({ app })
  // This tap leads to the question about the lost save, not to a new one. Even after the clerk
  // says that it is done, the form stays open because of the changed weight.
  await button('Guardar').click()
  await app.answer('Ya está hecho')
  await expect(app.toasts).toContainText('El formulario ha cambiado')
  await button('Guardar').click()
  // Exactly two requests for three taps: 1 kg first, then 2 kg.
  await expect
    .poll(() => erp.sent('/OrderLine'))
    .toMatchObject([{ body: { PesoNeto: 1 } }, { body: { PesoNeto: 2 } }])
})

/** For Bernal, at 1.15. */
async function enterListin(scene: Scene) {
  const { button, articulo, cliente, corredor } = auction(scene)
  await scene.app.open(VENTA)
  await button('Nuevo listín').click()
  await articulo.search('PIM')
  await expect(cliente.input).toBeFocused()
  await cliente.search('93001')
  await expect(corredor.input).toHaveValue(/Amat/)
  // The article is proposed at 125 cents, and one step down is 115. The waits before it make sure
  // that article, buyer and broker have all come.
  await button('Bajar al precio siguiente').click()
}

// Both rounds lose the reply to the first save. They differ in whether the app can then find the
// new listing by reading the list.
for (const [mishap, isRead] of [
  ['its reply is lost', true],
  ['the list cannot be read either', false],
] as const)
  test(`a new listing is not made twice when ${mishap} and its price is changed`, async ({
    page,
    app,
    erp,
  }) => {
    const { button, tab } = auction({ page, app })
    await enterListin({ page, app, erp })
    const before = erp.datos.listines.length

    erp.fail({ path: SAVE, afterWork: true, times: 1 })
    if (!isRead) erp.fail({ path: '/OpenSalesListings', status: 500, times: 2 })
    await tab('Partidas').click()
    // If the list is readable, the app recognises its listing and goes on to the batches.
    // Otherwise it reports the failure, and the form stays.
    if (isRead) await expect(tab('Partidas')).toHaveAttribute('aria-selected', 'true')
    else await app.answer()
    await tab('Datos generales').click()
    await button('Bajar al precio siguiente').click()
    await tab('Partidas').click()
    await expect(tab('Partidas')).toHaveAttribute('aria-selected', 'true')
    // Two saves but one more listing: the second save changed the first one's listing, and its
    // price is the one that is stored.
    const prices = erp.sent(SAVE).map(({ body }) => (body as { Precio: number }).Precio)
    expect(erp.datos.listines).toHaveLength(before + 1)
    expect(erp.datos.listines.at(-1)!.Precio).toBe(prices.at(-1))
    expect(prices).toHaveLength(2)
  })

test("a new listing that was not saved is not taken for another seller's equal one", async ({
  page,
  app,
  erp,
}) => {
  const { tab } = auction({ page, app })
  const { idVenta, idArticulo } = listinOf(erp, 103)!
  // Agrees with what `enterListin` enters in sale, article, buyer and price. Just the seller
  // differs, 50009 instead of 50001.
  crearListin(erp.datos, { idVenta, idArticulo, idCliente: BERNAL, Precio: 1.15, idVendedor: 50009 })
  await enterListin({ page, app, erp })
  // Without `afterWork` nothing is stored, so the equal listing in the data can only be the other
  // seller's.
  erp.fail({ path: SAVE, status: 500, times: 1 })
  await tab('Partidas').click()
  await app.answer()
  await tab('Partidas').click()
  await expect(tab('Partidas')).toHaveAttribute('aria-selected', 'true')
  // The second tap has to add a listing after the other seller's, not open that one.
  expect(erp.datos.listines.slice(-2).map(({ idVendedor }) => idVendedor)).toEqual([50009, 50001])
})

test('a save that hangs frees the listing, and back drops the tap that waited for it', async ({
  page,
  app,
  erp,
}) => {
  // Has to come before the page is opened, so that the app's timers run on the clock that is moved
  // forward below.
  await page.clock.install()
  const { button, tab, openListin, precio } = auction({ page, app })
  await openListin('Bernal')
  // Never released: the save stays open until the end of the test.
  erp.hold({ path: SAVE })
  await button('Bajar al precio siguiente').click()
  await expect.poll(() => erp.sent(SAVE)).toHaveLength(1)
  await tab('Partidas').click()
  // This first back does not leave the page. It takes away the waiting change of tab and tells
  // that the save is still going on.
  await app.pressBack()
  await expect(app.toasts).toContainText('sigue en curso')
  await page.clock.fastForward(10_000)
  await expect(app.toasts).toContainText('Sigue en curso: Listín LV/101')
  // After ten seconds the listing can be used again although the save is still open, so the field
  // takes a tap and the next back leaves.
  await precio.click()
  await app.pressBack()
  await expect(button('Nuevo listín · Venta 12')).toBeVisible()
})

test('a price that could not be saved stays, and goes out before the listing is left', async ({
  page,
  app,
  erp,
}) => {
  const { button, openListin, precio, articulo, cliente } = auction({ page, app })
  await openListin('Bernal')
  erp.fail({ path: '/OpenSalesListings', status: 500, times: 4 }) // Each time also as the page loads again.
  await button('Bajar al precio siguiente').click()
  await app.answer()
  await expect(precio).toHaveValue('50')
  await expect(app.screen).toContainText('Sin guardar')
  // Moving on saves first. This attempt uses up the last two of the four failures, hence the
  // question, and the next tap gets through.
  await button('Siguiente').click()
  await app.answer()
  await expect(app.dialog).toContainText('¿Salir sin guardar?')
  await app.answer('Cancelar')
  await button('Siguiente').click()
  // 58 is the price of listing 102, so the page has moved on, and 101 was stored at 50 cents
  // before that.
  await expect(precio).toHaveValue('58')
  expect(listinOf(erp, 101)?.Precio).toBe(0.5)

  await test.step('no arrow drops the goods of a new listing unasked, and one without goods is just left', async () => {
    await app.open(VENTA)
    await button('Nuevo listín').click()
    await articulo.search('PIM')
    await cliente.search('93001')
    await expect(cliente.input).toHaveValue(/Bernal/)
    // Article and buyer alone are not worth a question. The arrow leads back to listing 101, which
    // shows its 50.
    await button('Siguiente').click()
    await expect(button('Nuevo listín')).toBeHidden()
    await expect(precio).toHaveValue('50')
    await app.pressBack()

    await button('Nuevo listín').click()
    // With a batch read into it, the same new listing is no longer left without asking.
    await app.scan(labelOf(5003))
    await expect(app.screen).toContainText('Partida P/5003')
    await button('Siguiente').click()
    await expect(app.dialog).toContainText('¿Salir sin guardar?')
    await app.answer('Cancelar')
    await expect(app.screen).toContainText('Partida P/5003')
  })
})
