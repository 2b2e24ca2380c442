/*
 * Dumps pallets, parts of them and whole batches through the app's pages, and compares the outcome
 * with the demo ERP's records. dumpingPages() drives the pages; erp.fail() and erp.hold() make
 * chosen requests fail or wait; volcadosOf() and envasesOn() read the ERP's state directly. Many
 * tests turn on a dump whose reply is lost: the app reads the goods again to find out, and where
 * the figures prove nothing it asks the operator before it sends anything twice. erp.sent() shows
 * what did not go out.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { Existencia } from '@tillora/common/traceability/pale'
import { volcarEn } from '@tillora/demo-erp/areas/dumping/volcado'
import { expect, test } from '../fixtures'
import { leaveHanging } from '../support/leaveHanging'
import { pale } from '../support/pale'
import {
  BATCH,
  BATCH_RECOVERY,
  dumpingPages,
  envasesOn,
  READING,
  UNIT,
  UNIT_RECOVERY,
  volcadosOf,
} from './dumpingPages'

test('a unit is dumped after both checks and linked; a failed link leaves the dump standing', async ({
  page,
  app,
  erp,
}) => {
  app.preset({
    params: { ComprobarCompatibilidadVolcadoAPedido: true, ValidarPartidasAnterioresVolcado: true },
  })
  const at = dumpingPages({ page, app, erp })
  await at.openHome(411)
  await at.tie('A / 4101 - 1')
  await at.enter('Volcar')

  // No tied order carries the Navelina on this pallet, so the dump ends at the notice, with no way
  // to go on. 41501 below gets a question that can be answered with Continuar.
  await at.read('41503', UNIT)
  await at.button('Volcar todo el palé').click()
  await expect(app.dialog).toContainText('Ninguno de los pedidos asociados lleva Naranja Navelina')
  await app.answer()
  await at.back(READING)

  await at.read('41501', UNIT)
  await at.button('Volcar todo el palé').click()
  await app.answer('Cancelar')
  await at.button('Volcar todo el palé').click()
  // Two taps so far, one cancelled and one still waiting for its answer: no dump may have gone out
  // yet.
  expect(erp.sent('/VolcarTodaLaMercanciaArticuloNumeroSerie')).toEqual([])
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('Palé 41501 volcado')
  await at.expectPage(READING)
  expect(erp.sent('/VolcarTodaLaMercanciaArticuloNumeroSerie').map(({ query }) => query)).toEqual([
    {
      idLineaProduccion: '41',
      idPuntoVolcado: '411',
      idArticuloNumeroSerie: `${pale(erp, '41501').Id}`,
      idProceso: '6624',
    },
  ])
  await expect(at.cards.first()).toHaveText(/41501.*Lane Late.*A\/4101-1.*36.*Volcado/)

  erp.fail({ path: '/AsociarLineasPedidoVentaVolcadoXUnidadLogistica', refusal: 'Pedido cerrado.' })
  await at.read('41502', UNIT)
  await at.tapCard('P/4101', BATCH)
  // What the ERP does not list by the unit's id goes by the figures on screen.
  erp.fail({ path: '/ArticuloNumeroSerieXId', body: { Valor: true, UnidadContenedora: { Id: 1 } }, times: 1 })
  await at.button('Volcar todo').click()
  await app.answer('Continuar')
  // One dialog tells both that the goods are dumped and why the link failed. The dump of 24 then
  // stands in the ERP without an order.
  await expect(app.dialog).toHaveText(/está volcada.*Pedido cerrado/s)
  await app.answer()
  await at.expectPage(READING)
  expect(volcadosOf(erp, '41502')).toMatchObject([{ envases: 24, pedidos: [] }])
})

test('more orders than a check can carry are told as that, not as a lost connection', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ params: { ComprobarCompatibilidadVolcadoAPedido: true } })
  const at = dumpingPages({ page, app, erp })
  await at.openHome(411)
  await at.tie('Marcar todo')
  await at.enter('Volcar')
  await at.read('41501', UNIT)
  await at.button('Volcar todo el palé').click()
  await expect(app.dialog).toContainText('demasiados pedidos')
  // The app has to read both statuses on this check as too many orders. Each round begins by
  // closing the dialog of the one before.
  for (const status of [400, 404]) {
    await app.answer()
    // The route added last is tried first, so the 404 of the second round comes before the 400 of
    // the first.
    await page.route('**/ComprobarCompatibilidadVolcadoAPedido?*', route => route.fulfill({ status }))
    await at.button('Volcar todo el palé').click()
    await expect(app.dialog).toContainText('demasiados pedidos')
  }
  expect(erp.sent('/VolcarTodaLaMercanciaArticuloNumeroSerie')).toEqual([])
})

test('a part of a stock line comes from the pallet on screen, whatever is read meanwhile', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ settings: { 'Volcado.VolcarPorLecturaNFC': true } })
  const at = dumpingPages({ page, app, erp })
  await at.open('Volcar')

  // The first tag's reading is held back and overtaken by the second one. When it comes at last,
  // 41501 is named in a toast, but 41503 stays on the screen.
  const releaseLateReading = erp.hold({ path: '/ElementoDeProduccionPorCodigoTag', times: 1 })
  await app.holdTag(41001)
  await expect.poll(() => erp.sent('/ElementoDeProduccionPorCodigoTag')).toHaveLength(1)
  await app.holdTag(41002)
  await expect(app.screen).toContainText('Palé 41503')
  releaseLateReading()
  await expect(app.toasts).toContainText('41501')
  await at.expectPage(UNIT)
  await app.holdTag(41001)
  await expect(app.toasts).toContainText('Lectura no atendida: NFC 41001. Termine aquí')

  await at.tapCard('Limón', BATCH)
  await at.button('Volcar una parte').click()
  await at.type('Envases', '')
  await expect(at.sheet.getByRole('button', { name: 'Volcar' })).toBeDisabled()
  await at.type('Envases', '3')
  // At 20 kg a container, 50 kg would be two and a half, so the 3 typed before come down to 2.
  // What is dumped is 2 containers with 40 kg, and 8 of the line are left.
  await at.type('Kilos', '50')
  await expect(app.toasts).toContainText('Envases: 3 → 2')
  await at.sheet.getByRole('button', { name: 'Volcar' }).click()
  await at.expectPage(UNIT)
  await expect(at.cards.last()).toContainText('8 Envases')
  expect(volcadosOf(erp, '41503')).toMatchObject([
    { idPuntoVolcado: 413, idPartida: 3103, envases: 2, kilos: 40 },
  ])
  await at.tapCard('Limón', BATCH)
  await at.button('Volcar todo').click()
  await at.expectPage(UNIT)
  expect(volcadosOf(erp, '41503')).toMatchObject([{}, { idPartida: 3103, envases: 8 }])
  expect(envasesOn(erp, '41501')).toBe(36)
  // Two of the three tags were looked up: the one held while a pallet was open was turned away
  // without asking the ERP.
  expect(erp.sent('/ElementoDeProduccionPorCodigoTag')).toHaveLength(2)
  expect(erp.sent('/ComprobarExistenciaPartidasFechaPrevia')).toEqual([])
})

test('a part dumped without an answer is told as done, or not sent again unasked', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  async function dumpFive() {
    // isVisible() answers at once and does not wait, so the page must have settled before
    // dumpFive() is called. It can start from the pallet or from a batch that is still open.
    if (!(await at.button('Volcar una parte').isVisible())) await at.tapCard('P/4101', BATCH)
    await at.button('Volcar una parte').click()
    await at.type('Envases', '5')
    await at.sheet.getByRole('button', { name: 'Volcar' }).click()
  }
  await at.open('Volcar')
  await at.read('41501', UNIT)
  // The ERP dumps the five, 36 to 31, but the reply is lost and the reading that could prove it
  // fails too. The app is left in doubt, and the next try has to ask first.
  erp.fail({ path: '/VolcarMercancia', afterWork: true, times: 1 })
  erp.fail({ path: '/ArticuloNumeroSerieXId', status: 500, times: 1 })
  await dumpFive()
  await expect.poll(() => erp.sent('/ArticuloNumeroSerieXId').length).toBeGreaterThan(0)
  await app.answer()
  await at.expectPage(BATCH)

  await dumpFive()
  // What the question is about can be seen behind it.
  await expect(app.dialog).toContainText('Sin confirmar')
  await expect(app.screen).toContainText(/31\s*N.º de envases/)
  await app.answer('Ya está hecho')
  await at.expectPage(UNIT)
  await expect(at.cards).toContainText('31 Envases')

  // This time the pallet can be read again: 31 before and 26 now is just the five that were sent,
  // so the dump is told as done without a question.
  erp.fail({ path: '/VolcarMercancia', afterWork: true, times: 1 })
  await dumpFive()
  await expect(app.toasts).toContainText('Mercancia Volcada correctamente · 41501 · 5 envases')
  await expect(app.dialog).toBeHidden()
  expect(envasesOn(erp, '41501')).toBe(26)

  // Another tablet dumps three meanwhile: the figures tell nothing, and only the operator knows.
  await at.expectPage(UNIT)
  await at.tapCard('P/4101', BATCH)
  // Here 26 become 23 by the other tablet, and the app's own five fail. 23 is neither 26 nor the
  // 21 that would prove the dump, so the next try asks, and sending leaves 18.
  volcarEn(erp.datos, 413, pale(erp, '41501'), { envases: 3 })
  erp.fail({ path: '/VolcarMercancia', status: 500, times: 1 })
  await dumpFive()
  await expect(app.dialog).toContainText('ha respondido con un error')
  await app.answer()
  await expect(app.screen).toContainText(/23\s*N.º de envases/)
  await dumpFive()
  await app.answer('No está: enviar')
  await at.expectPage(UNIT)
  expect(envasesOn(erp, '41501')).toBe(18)
})

test('goods without containers are dumped by their kilos, and a unit without lines as a whole', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  // Without containers the count is 0 before and after a dump, so comparing it cannot show whether
  // one went through.
  for (const existencia of pale(erp, '41501').Existencias) existencia.CantidadEnvases = 0
  await at.open('Volcar')
  await at.read('41501', UNIT)
  await at.tapCard('P/4101', BATCH)
  erp.fail({ path: '/VolcarMercancia', status: 500, times: 1 })
  await at.button('Volcar todo').click()
  await app.answer()
  erp.fail({ path: '/VolcarMercancia', body: { Valor: true, Mensaje: null } })
  await at.button('Volcar todo').click()
  await expect(app.dialog).toContainText('Volcar palé 41501 · P/4101') // The containers tell nothing.
  await app.answer('No está: enviar')
  await at.expectPage(UNIT)
  // Two requests: the one that failed and the one sent after the answer. The tap that brought up
  // the question sent nothing by itself.
  expect(erp.sent('/VolcarMercancia').map(({ query }) => query.cantidadEnvases)).toEqual(['0', '0'])

  await at.back(READING)
  // The reply lists no stock lines for the pallet, while the ERP itself still has its 24
  // containers. Dumping it as a whole does not depend on the lines and empties it.
  const UnidadContenedora = { ...pale(erp, '41502'), Existencias: [] }
  const body = { Valor: true, EstaEnExistencias: true, UnidadContenedora }
  erp.fail({ path: '/ArticuloNumeroSerieXNumeroSerie', body })
  await at.read('41502', UNIT)
  await at.button('Volcar todo el palé').click()
  await at.expectPage(READING)
  expect(envasesOn(erp, '41502')).toBe(0)
})

test('after a dump, what cannot be read again shows no figures from before it', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await at.open('Volcar')
  await at.read('41503', UNIT)
  await at.tapCard('Navelina', BATCH)
  await at.button('Volcar una parte').click()
  await at.type('Envases', '7')
  // The dump itself succeeds, but neither the pallet nor the list of dumps can be read afterwards.
  // The app must go back and offer a retry instead of showing the old figures, and may not present
  // the dump as failed.
  for (const path of ['/ArticuloNumeroSerieXId', '/ColaDeVolcadoPorIdPuntoVolcado'])
    erp.fail({ path, status: 500, times: 1 })
  await at.sheet.getByRole('button', { name: 'Volcar' }).click()

  await expect(app.toasts).toContainText('Mercancia Volcada correctamente')
  await at.expectPage(READING)
  await expect(app.dialog).toBeHidden()
  await at.button('Reintentar').click()
  await expect(at.cards.first()).toContainText(/41503.*7\s*Envases/s)
})

test('without a network a batch stays on its page, and the latest dumps in their list', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await at.open('Volcar')
  // The batch's details fail once, and its page opens all the same.
  erp.fail({ path: '/ElementoDeProduccionPorIdPartida', status: 500, times: 1 })
  await app.screen.getByRole('radio', { name: 'Partida' }).click()
  await app.scan('4101')
  await app.answer()
  await at.expectPage(BATCH)
  await page.context().setOffline(true)
  await at.button('Volcar todo').click()
  // Offline it is certain that nothing has left the device, so the notice says so plainly. The
  // list read before the cut still shows 41533.
  await expect(app.dialog).toContainText('No se ha enviado')
  await app.answer()
  await at.back(READING)
  await expect(at.cards.first()).toContainText('41533')
})

test('a unit dumped without an answer is linked all the same, at once or by the next try', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await at.openHome(411)
  await at.tie('A / 4101 - 1')
  await at.enter('Volcar')
  // A pallet that is no longer in stock is the proof that its dump went through. With this reply
  // the app can go on to the link without asking.
  const body = { Valor: true, EstaEnExistencias: false }
  for (const [serie, isTold] of [
    ['41501', true],
    ['41502', false], // That a pallet cannot be read is no proof.
  ] as const) {
    await at.read(serie, UNIT)
    erp.fail({ path: '/VolcarTodaLaMercanciaArticuloNumeroSerie', afterWork: true, times: 1 })
    if (isTold) erp.fail({ path: '/ArticuloNumeroSerieXId', body, times: 1 })
    await at.button('Volcar todo el palé').click()
    if (!isTold) {
      await expect(app.dialog).toContainText('Error') // Not as if only the figures were missing.
      await app.answer()
      // The second try finds the pallet out of stock and asks. Ya está hecho then makes the
      // missing link without dumping again, so both cases end with one dump and one order.
      await at.button('Volcar todo el palé').click()
      await expect(app.dialog).toContainText('no está en existencias')
      await app.answer('Ya está hecho')
    }
    await expect(app.toasts).toContainText(`Palé ${serie} volcado`)
    await at.expectPage(READING)
    expect(volcadosOf(erp, serie)).toMatchObject([{ pedidos: [{}] }])
  }
})

test('after a lost reply, as many containers of another batch of the pallet are dumped too', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  async function dumpTwo(articulo: string) {
    await at.tapCard(articulo, BATCH)
    await at.button('Volcar una parte').click()
    await at.type('Envases', '2')
    await at.sheet.getByRole('button', { name: 'Volcar' }).click()
  }
  await at.open('Volcar')
  await at.read('41503', UNIT)
  // The dump of the Navelina is left in doubt: its reply is lost and the pallet cannot be read.
  erp.fail({ path: '/VolcarMercancia', afterWork: true, times: 1 })
  erp.fail({ path: '/ArticuloNumeroSerieXId', status: 500, times: 1 })
  await dumpTwo('Navelina')
  await app.answer()
  await at.back(UNIT)
  await dumpTwo('Limón')
  // The question is about the earlier dump, although pallet and count are the same. Answering that
  // it is done settles that one, and the two containers of Limón are still sent, hence 2 and 2.
  await expect(app.dialog).toContainText('2 envases del palé 41503 · P/4102')
  await app.answer('Ya está hecho')
  await expect.poll(() => volcadosOf(erp, '41503').map(({ envases }) => envases)).toEqual([2, 2])
})

test('a slow dump is linked to the orders, and a refusal leaves the pallet on the screen', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await page.clock.install()
  await at.openHome(411)
  await at.tie('A / 4101 - 1')
  await at.enter('Volcar')
  await at.read('41502', UNIT)
  // The request is left without its reply until release() is called. The late reply must still
  // lead on to the link, and the toasts tell the dump first and the link after it.
  const release = await leaveHanging(
    { page, app, erp },
    { path: '/VolcarTodaLaMercanciaArticuloNumeroSerie', times: 1 },
    () => at.button('Volcar todo el palé').click(),
  )
  release()
  await expect(app.toasts).toContainText(/Registrado: Volcar palé 41502.*Registrado: Asociar/s)
  expect(volcadosOf(erp, '41502')).toMatchObject([{ envases: 24, pedidos: [{}] }])

  await at.expectPage(READING)
  await at.read('41501', UNIT)
  // The pallet is emptied at another dumping point after it was read here, so the ERP refuses the
  // dump. Unlike after a success, the app stays on the pallet's page.
  volcarEn(erp.datos, 413, pale(erp, '41501'))
  await at.button('Volcar todo el palé').click()
  await expect(app.dialog).toContainText('41501')
  await app.answer()
  await at.expectPage(UNIT)
})

test('an empty pallet holds up no reading: the next one takes its notice away', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await at.open('Volcar')
  await app.scan('41511')
  await expect(at.sheet).toContainText('41511')
  await app.scan('99999')
  await expect(app.dialog).toContainText(/No existe.*elija antes «Código de barras» o «Partida»/s)
  await expect(at.sheet).toBeHidden()
  await app.answer()

  await app.scan('41511')
  await expect(at.sheet).toContainText('41511')
  // Read by the pallet's full barcode instead of its number, which must take the notice away just
  // the same.
  await at.read(pale(erp, '41501').CodigoBarrasPale!, UNIT)
  await expect(at.sheet).toBeHidden()
})

test('each advice for a code that is not taken leads to where it is', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  const expectAdvice = async (codigo: string, advice: string) => {
    await app.scan(codigo)
    // The toast must name the code just scanned. The codes differ from step to step, so the toast
    // of an earlier step cannot satisfy a later one.
    await expect(app.toasts).toContainText(`Lectura no atendida: ${codigo}. ${advice}`)
  }
  await at.openHome()
  await expectAdvice('41501', 'Pulse antes «Volcar».')
  await at.enter('Volcar')
  await at.button('Finalizar el volcado').click()
  await expectAdvice('41502', 'Cierre antes esta ventana.')
  await app.pressBack()
  await at.read('41503', UNIT)
  await at.tapCard('Limón', BATCH)
  await at.button('Volcar una parte').click()
  await at.type('Envases', '3')
  // The cursor is put into the input on purpose: the scan must not leave its digits there, so the
  // value is still 3 afterwards.
  await page.getByRole('textbox', { name: 'Envases' }).filter({ visible: true }).focus()
  await expectAdvice('41504', 'Cierre antes esta ventana.')
  await expect(at.sheet.getByRole('textbox', { name: 'Envases' })).toHaveValue('3')
  await app.pressBack()
  await expectAdvice('41505', 'Termine aquí o vuelva atrás')
  await at.back(UNIT)
  await at.back(READING)
  await at.back('Volcado')

  await at.enter('Recuperar')
  await at.button('Buscar').click()
  await at.sheet.getByRole('textbox').fill('415')
  await expectAdvice('41533', 'Cierre antes esta ventana.')
  await expect(at.sheet.getByRole('textbox')).toHaveValue('415')
  await app.pressBack()
  // With the sheet closed, the code that was turned away above is taken by the same page.
  await at.read('41533', UNIT_RECOVERY)
})

test.describe('without the confirmation', () => {
  test.use({ reducedMotion: 'no-preference' })

  test('a reading dumps once and comes back; a late reply closes no other page', async ({
    page,
    app,
    erp,
  }) => {
    const at = dumpingPages({ page, app, erp })
    // The last argument turns the confirmation off for this group: a scan dumps the goods without
    // a further tap.
    await at.open('Volcar', 413, false)
    await app.scan('41503')
    // One reading gives two cards, as the pallet carries two stock lines, Navelina and Limón.
    await expect(at.cards.filter({ hasText: '41503' })).toHaveCount(2)
    await at.expectPage(READING)

    const release = erp.hold({ path: '/VolcarTodaLaMercanciaArticuloNumeroSerie' })
    await app.scan('41501')
    // Two in total: that of 41503 before, and that of 41501, whose reply is being held.
    await expect.poll(() => erp.sent('/VolcarTodaLaMercanciaArticuloNumeroSerie')).toHaveLength(2)
    await app.pressBack()
    await at.expectPage(UNIT)
    await at.back(READING)
    await app.scan('41531')
    await at.sheet.getByRole('button', { name: 'Ver lo volcado' }).click()
    await at.expectPage(UNIT_RECOVERY)
    release()
    // The list with the new card lies beneath the page now open, so it is looked for in the whole
    // document and need not be visible. The late reply may add to that list but not close the
    // recovery page.
    await expect(page.locator('.dump-card', { hasText: '41501' })).toBeAttached()
    await at.expectPage(UNIT_RECOVERY)
    expect(volcadosOf(erp, '41501')).toHaveLength(1)
  })

  test('a batch is dumped by its code, also when the ERP does not read it by its id', async ({
    page,
    app,
    erp,
  }) => {
    const at = dumpingPages({ page, app, erp })
    await at.open('Volcar', 413, false)
    await app.screen.getByRole('radio', { name: 'Partida' }).click()
    // The details of the batch are refused for good, and the refusal is told. The dump goes by the
    // scanned code and still empties both of its pallets.
    erp.fail({ path: '/ElementoDeProduccionPorIdPartida', refusal: 'Sin datos.' })
    await app.scan('4101')
    await expect(app.dialog).toContainText('Sin datos.')
    await app.answer()
    await at.expectPage(READING)
    expect(envasesOn(erp, '41501') + envasesOn(erp, '41502')).toBe(0)
  })

  test('a reading that was cancelled dumps nothing by itself', async ({ page, app, erp }) => {
    const at = dumpingPages({ page, app, erp })
    await at.open('Volcar', 413, false)
    const release = erp.hold({ path: '/ArticuloNumeroSerieXNumeroSerie' })
    await app.scan('41501')
    await expect(app.preloader).toBeVisible()
    // Going back calls off the dump that would have followed the reading. When the reply comes the
    // pallet is shown, and dumping it is left to a tap.
    await app.pressBack()
    release()
    await at.expectPage(UNIT)
    expect(erp.sent('/VolcarTodaLaMercanciaArticuloNumeroSerie')).toEqual([])
  })
})

test('lotes fold their recoveries and end together; families total what is on the line', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await at.open('Volcar', 419)
  await expect(app.screen).toContainText('Lote actual: LV-419-2')
  await expect(at.cards.filter({ hasText: '41592' })).toHaveText(/30 Envases.*Volcado/)

  await at.button('Finalizar el volcado').click()
  await app.answer('Confirmar')
  // Ending the lotes leaves the heading without a name. The next dump opens a new one, LV-419-3.
  await expect(app.screen.locator('.cabecera')).toHaveText('Lote actual:')
  await at.read('4101', BATCH, 'Partida')
  await at.tapCard('41502', UNIT)
  await at.back(BATCH)
  await at.button('Volcar todo').click()
  await at.expectPage(READING)
  await expect(app.screen).toContainText('Lote actual: LV-419-3')

  await at.button('Por productos').click()
  // The 60 of Lane Late are the two pallets of the batch just dumped, 36 and 24. The pattern takes
  // the kilos with or without a thousands point.
  await expect(at.cards).toHaveText([/Lane Late.*60 Envases.*1\.?170 kg/, /Limón.*62 Envases/])
  await at.tapCard('Lane Late', 'Volcados de la familia')
  await at.tapCard('36 Envases', BATCH_RECOVERY)
  // Recovering adds an entry of -36 instead of removing the dump. The family's total falls from 60
  // to 24, and the 36 containers are back on the pallet.
  await at.button('Recuperar todo').click()
  await at.expectPage('Volcados de la familia')
  await expect(at.cards.filter({ hasText: 'Recuperado' })).toContainText('-36')
  await at.back(READING)
  await expect(at.cards.first()).toContainText('24 Envases')
  expect(envasesOn(erp, '41501')).toBe(36)
})

test('a lote that the ERP does not name takes no other one out of sight', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  // Two lotes with the empty date as their end, the first without a Lote to name it. Both must be
  // listed as current, and the heading takes the name of the one that has it.
  const lotes = [null, { Id: 7, Codigo: 'LV-7' }].map(Lote => ({ Lote, FechaFin: FECHA_VACIA }))
  const path = '/ObtenerLotesVolcadosParaXPuntoVolcado'
  erp.fail({ path, body: lotes })
  await at.open('Volcar', 419)
  await expect(app.screen.getByRole('heading', { level: 2 })).toHaveText([
    /^Lote actual/,
    /^Lote actual LV-7/,
  ])
  await expect(app.screen.locator('.cabecera')).toHaveText('Lote actual: LV-7')

  erp.fail({ path, refusal: 'Sin lotes.' })
  await at.back('Volcado')
  await at.enter('Volcar')
  await expect(app.screen).toContainText('Todavía no hay nada')
})

test('a batch that has got a pallet since is shown, not dumped; one that has lost some is dumped', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await at.open('Volcar')
  await at.read('4101', BATCH, 'Partida')
  await expect(at.cards).toHaveCount(2)
  const [{ Partida }] = pale(erp, '41501').Existencias as [Existencia]
  // Moves the goods of 41504 into the batch after it has been read. The screen does not show that
  // pallet yet, so dumping now would take goods that the operator has not seen.
  for (const existencia of pale(erp, '41504').Existencias)
    if (existencia.Partida) existencia.Partida = Partida
  await at.button('Volcar todo').click()
  await expect(app.dialog).toContainText(/Palé 41504: – → \d+/)
  await app.answer()
  await expect(at.cards.filter({ hasText: '41504' }).first()).toBeVisible()
  expect(erp.sent('/VolcarPartidaCompleta')).toEqual([])
  // Now the batch loses 41501 to another dumping point. Less than what is shown needs no question,
  // and the pallet must end with that one dump and not a second.
  volcarEn(erp.datos, 411, pale(erp, '41501'))
  await at.button('Volcar todo').click()
  await at.expectPage(READING)
  expect(envasesOn(erp, '41504')).toBe(0)
  expect(volcadosOf(erp, '41501')).toMatchObject([{ idPuntoVolcado: 411 }])
})

test('a batch stays on the screen while one of its pallets is still being dumped', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await at.open('Volcar')
  await at.read('4101', BATCH, 'Partida')
  await at.tapCard('41501', UNIT)
  const release = erp.hold({ path: '/VolcarTodaLaMercanciaArticuloNumeroSerie', times: 1 })
  await at.button('Volcar todo el palé').click()
  await expect(app.preloader).toBeVisible()
  // Going back leaves the wait but not the request, which is still held. The batch therefore
  // refuses to be dumped, as the pallet could be counted twice.
  await app.pressBack()
  await at.back(BATCH)
  await at.button('Volcar todo').click()
  await expect(app.toasts).toContainText('Sigue en curso: Volcar palé 41501')
  await at.expectPage(BATCH)
  release()
  // Once the pallet's dump is through, one of the two cards is left, and the batch can go. The
  // refused tap has sent nothing, so a single request is counted.
  await expect(at.cards).toHaveCount(1)
  await at.button('Volcar todo').click()
  await at.expectPage(READING)
  expect(erp.sent('/VolcarPartidaCompleta')).toHaveLength(1)
})

test('lotes whose end gets no answer do not stop the next pallet', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  await page.clock.install()
  await at.open('Volcar', 419)
  // The request to end the lotes never gets its reply in this test. A pallet must be readable all
  // the same.
  await leaveHanging({ page, app, erp }, { path: '/FinalizarLotesActivosPuntoVolcado' }, async () => {
    await at.button('Finalizar el volcado').click()
    await app.answer('Confirmar')
  })
  await at.read('41501', UNIT)
})

test('active batches are finished, and a failure keeps their list open, marks included', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  const finish = app.popup.getByRole('button', { name: 'Finalizar las marcadas' })
  await at.open('Volcar')
  await at.button('Finalizar el volcado').click()
  await expect(finish).toBeDisabled()
  await app.popup.getByRole('checkbox', { name: 'Marcar todo' }).click()
  erp.fail({ procedure: 'APPTILLORA_FinalizarPartidasActivas', status: 500, times: 1 })
  await finish.click()
  await app.answer()
  // Nothing is marked again after the failure, so the marks must still be there. Taking one away
  // leaves P/4105 as the one batch that is still active.
  await app.popup.getByRole('checkbox', { name: 'P/4105' }).uncheck()
  await finish.click()
  await expect(app.popup).toBeHidden()
  await at.button('Finalizar el volcado').click()
  await expect(app.popup.locator('.item-title')).toHaveText(['Marcar todo', 'P/4105'])
})
