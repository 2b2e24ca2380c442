/*
 * Plays the recovery and discard screens through a browser against a demo ERP, whose data the
 * tests can read and change directly. A test builds its page helper from the shared fixtures,
 * works through the interface, and then compares what is shown with what the demo ERP has stored
 * or been sent. Faults and held replies are registered before the request they are meant for, and
 * often only after an earlier request to the same path has gone through. Changing the ERP's data
 * in mid-test stands for somebody else working at the same time.
 */
import { recuperar } from '@tillora/demo-erp/areas/dumping/recuperacion'
import { volcarEn } from '@tillora/demo-erp/areas/dumping/volcado'
import { expect, test } from '../fixtures'
import { pale } from '../support/pale'
import { searchField } from '../support/searchField'
import { BATCH_RECOVERY, dumpingPages, envasesOn, RECOVERY, UNIT_RECOVERY, volcadosOf } from './dumpingPages'

test('the dump that was tapped comes back, in part or with its whole pallet', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  const recoverPart = at.sheet.getByRole('button', { name: 'Recuperar' })
  await at.open('Recuperar')

  await at.tapCard('41531', BATCH_RECOVERY)
  await at.button('Datos de origen').click()
  await expect(app.popup).toHaveText(/Palé 41531.*Partida P\/4104/)
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()
  await at.back(RECOVERY)
  await at.tapCard(/Lane Late\s*12 Envases/, BATCH_RECOVERY)
  await expect(app.screen.locator('.figures')).toHaveText(/^12Envases/)
  await at.back(RECOVERY)

  await at.button('Buscar').click()
  await at.sheet.getByRole('textbox').fill('41533')
  await at.sheet.getByRole('textbox').press('Enter')
  await expect(at.cards).toHaveCount(4)
  await at.tapCard('25 Envases', BATCH_RECOVERY)
  await at.button('Solo una parte').click()
  // One more than the 25 on the card, so it must be refused before anything is booked.
  await at.type('Envases', '26')
  await recoverPart.click()
  await expect(app.toasts).toContainText('No puede recuperar más envases')
  await at.button('Solo una parte').click()
  // Typed and then cancelled. If this were booked too, the dump would end at 15 envases instead of
  // the 20 expected below.
  await at.type('Envases', '5')
  await at.sheet.getByRole('button', { name: 'Cancelar' }).click()
  // Refuses a single request, so the dump is still whole when a part of it is recovered next.
  erp.fail({ path: '/RecuperarMercanciaVolcada', refusal: 'Ahora no.', times: 1 })
  await at.button('Recuperar todo').click()
  await app.answer()
  await at.button('Solo una parte').click()
  await expect(at.sheet).toContainText('toque la cadena antes de escribir los kilos')
  // Until this switch is tapped the kilos follow the envases; the sheet's hint says so. Afterwards
  // 96 can be typed for 5 envases.
  await at.sheet.getByRole('switch').click()
  await at.type('Kilos', '96')
  await recoverPart.click()
  await at.expectPage(RECOVERY)
  // One card more than the four found before: the recovery is listed as an entry of its own, first
  // and with a negative quantity.
  await expect(at.cards).toHaveCount(5)
  await expect(at.cards.first()).toHaveText(/-5 Envases.*Recuperado/)
  // At 19.5 kg an envase, the dump of 25 weighed 487.5 kg. Less the 96 typed, 391.5 remain; kilos
  // worked out from the 5 envases would have left 390.
  expect(volcadosOf(erp, '41533').map(({ envases, kilos }) => [envases, kilos])).toEqual([
    [0, 0],
    [20, 391.5],
    [15, 292.5],
  ])
  expect(envasesOn(erp, '41533')).toBe(5)
  // Polled, because the label may reach the ERP only after the page has changed.
  await expect.poll(() => erp.datos.etiquetas).toContainEqual({ idPale: pale(erp, '41533').Id })

  // The 5 envases recovered above are on the pallet again, hence the message that it still has
  // stock. The page opens all the same.
  await at.read('41533', UNIT_RECOVERY)
  await expect(app.toasts).toContainText('Todavía tiene existencias')
  await at.tapCard('20 Envases', BATCH_RECOVERY)
  await app.screen.getByRole('checkbox', { name: 'Imprimir etiqueta' }).click()
  await at.button('Recuperar todo').click()
  await at.expectPage(UNIT_RECOVERY)
  // A list with one pattern also demands that there is just one card: the dump of 20 has gone, the
  // one of 15 is left.
  await expect(at.cards).toHaveText([/Partida P\/4105.*15 Envases/])
  await at.button('Recuperar todo el palé').click()
  await at.expectPage(RECOVERY)
  // 5, 20 and 15 envases from the three recoveries. Only one print request belongs to them, as the
  // checkbox was tapped in between.
  expect(envasesOn(erp, '41533')).toBe(40)
  expect(erp.sent('/ImprimirRecuperacionVolcadoUL')).toHaveLength(1)
})

test('lists that are refused because there is none are empty; that is no proof of a recovery without a reply', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  const refusal = 'No hay datos.'
  for (const path of ['/ColaDeVolcadoPorIdPuntoVolcado', '/ResumenDeVolcadosPorFamilia'])
    erp.fail({ path, refusal })
  await at.open('Volcar')
  await expect(app.toasts).toContainText(refusal)
  // One empty text for each of the two refused lists; the refusal itself is told in a toast.
  await expect(app.screen.getByText('Todavía no hay nada')).toHaveCount(2)
  await at.back('Volcado')

  await at.enter('Recuperar')
  await at.read('41533', UNIT_RECOVERY)
  const path = '/RecuperarMercanciaVolcadaArticuloNumeroSerie'
  const release = erp.hold({ path, status: 504 })
  await at.button('Recuperar todo el palé').click()
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  // Registered only once the recovery is on its way, or it would strike the list that the page
  // loads on opening. After the 504 the app finds nothing recoverable, which looks like success,
  // but a refusal proves nothing, so the error must still be told.
  erp.fail({ path: '/ElementosRecuperablesArticuloNumeroSerie', refusal })
  release()
  await expect(app.dialog).toContainText('ha respondido con un error')
  await app.answer()
  await at.expectPage(UNIT_RECOVERY)
  await expect(app.screen).toContainText('No queda nada que recuperar en este punto')
})

test('a tapped recovery opens no other dump than its own, and back during a load leaves a way on', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  const path = '/ElementosRecuperablesDeUnaPartida'
  // Installed before the app opens, so that its timers run on the clock that is moved forward
  // below.
  await page.clock.install()
  await at.open('Recuperar')
  // Only the first load hangs; the retry gets its answer.
  const release = erp.hold({ path, times: 1 })
  await at.cards
    .filter({ hasText: /Lane Late\s*12 Envases/ })
    .getByRole('button')
    .first()
    .click()
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  await app.pressBack()
  await expect(app.screen.getByRole('progressbar', { name: 'Cargando' })).toBeVisible()
  await page.clock.fastForward(10_000)
  await at.button('Reintentar').click()
  await at.button('Recuperar todo').click()
  // The reply to the abandoned load arrives after the recovery was tapped, and must not disturb
  // it.
  release()
  await at.expectPage(RECOVERY)
  expect(erp.sent('/RecuperarMercanciaVolcada')[0]?.query).not.toHaveProperty('numeroSerie')
  // The first is the recovery just made, the second is in the demo data. Both are recoveries
  // themselves, so neither offers anything to take back.
  for (const recovery of ['-12 Envases', /41533.*-4 Envases/]) {
    await at.tapCard(recovery, BATCH_RECOVERY)
    await expect(app.screen).toContainText('De este volcado no queda nada que recuperar')
    await expect(at.button('Recuperar todo')).toBeHidden()
    await at.back(RECOVERY)
  }
})

test('a whole pallet is taken back as it is by then, and what has been dumped since stays', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  const [, first, second] = volcadosOf(erp, '41533')
  // Recovers the full quantity directly in the ERP's data. The default also applies to an
  // undefined argument, so `first` and `.at(-1)` can be passed without an assertion.
  const takeBack = (volcado = second!) => recuperar(erp.datos, volcado, volcado.envases, volcado.kilos)
  await at.open('Recuperar')
  await at.read('41533', UNIT_RECOVERY)
  // The page has already loaded both dumps. One is now taken back elsewhere and 7 envases are
  // dumped anew, so the button has to recover only the other one: the result is 0, 0, 0 and 7.
  takeBack(first)
  volcarEn(erp.datos, 413, pale(erp, '41533'), { envases: 7 })
  await at.button('Recuperar todo el palé').click()
  await at.expectPage(RECOVERY)
  expect(volcadosOf(erp, '41533').map(({ envases }) => envases)).toEqual([0, 0, 0, 7])

  await at.read('41533', UNIT_RECOVERY)
  // Takes the 7 away while they are on screen. The app has to notice before it sends, which is why
  // the count of requests stays at the one from the first round.
  takeBack(volcadosOf(erp, '41533').at(-1))
  await at.button('Recuperar todo el palé').click()
  await expect(app.dialog).toContainText('No queda nada que recuperar en este punto')
  await app.answer()
  await expect(at.button('Recuperar todo el palé')).toBeHidden()
  expect(erp.sent('/RecuperarMercanciaVolcadaArticuloNumeroSerie')).toHaveLength(1)
})

test('a part recovered without an answer is told as done and gets its label', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  await at.open('Recuperar')
  await at.tapCard('41532', BATCH_RECOVERY)
  await at.button('Solo una parte').click()
  await at.type('Envases', '5')
  // The ERP does the work and only the reply is lost, so the app has to find out by itself that
  // the 5 envases are back.
  erp.fail({ path: '/RecuperarMercanciaVolcada', afterWork: true, times: 1 })
  await at.sheet.getByRole('button', { name: 'Recuperar' }).click()
  await expect(app.toasts).toContainText('Mercancía recuperada · 41532 · 5 envases')
  await expect(app.dialog).toBeHidden()
  await expect.poll(() => erp.datos.etiquetas).toContainEqual({ idPale: pale(erp, '41532').Id })
})

test('discards are booked on the dump on screen, and deleted only on purpose', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  const kilos = app.screen.getByRole('textbox', { name: 'Kilos' })
  // Gives the query values as numbers in the order they were sent, so the expectations below also
  // depend on that order.
  const sent = () => erp.sent('/RegistrarDestrio').map(({ query }) => Object.values(query).map(Number))
  async function openDiscards() {
    await at.button('Registrar destrío').click()
    await at.expectPage('Destrío')
  }
  await at.open('Recuperar')
  await at.tapCard('41533', BATCH_RECOVERY)
  await openDiscards()
  await expect(at.button('Registrar el palé')).toBeDisabled()
  await searchField(app.screen, 'Envase').pick('PALOT')
  await expect(kilos).toHaveValue('300,00')
  await app.screen.getByRole('switch').click()
  await at.type('Kilos', '187,5')
  await expect(app.screen.getByRole('textbox', { name: 'Envases' })).toHaveValue('1')
  // Leaves without registering; the first request found later belongs to the other dump.
  await at.back(BATCH_RECOVERY)
  await at.back(RECOVERY)

  await at.read('4104', BATCH_RECOVERY, 'Partida')
  await expect(app.screen).toContainText('41532')
  const idVolcado = volcadosOf(erp, '41532')[0]!.Id
  await openDiscards()
  pale(erp, '41532').NumeroSerie = '41539' // The ERP lists the dump for its batch, and no longer for that pallet.
  await expect(kilos).toHaveValue('20,00')
  // Two envases at 20 kg each make the 40 kg that are registered.
  await app.screen.getByRole('button', { name: 'Aumentar' }).click()
  await at.button('Registrar el palé').click()
  await at.expectPage(BATCH_RECOVERY)
  await expect(app.screen).toContainText(/Palé de destrío\d+ · Cantidad 40/)

  await openDiscards()
  const register = app.screen.getByRole('button', { name: 'Registrar el palé · Ya registrado: 40 kg' })
  await at.type('Kilos', '')
  await expect(register).toBeDisabled()
  await at.type('Kilos', '40')
  await app.screen.getByRole('switch').click()
  // Empty kilos disable the button, but zero is accepted and leads to a separate delete button.
  // Nothing is sent until that one is pressed, and then the same path gets zeros.
  await kilos.fill('0')
  await register.click()
  const remove = app.screen.getByRole('button', { name: 'Eliminar el destrío' })
  await expect(remove).toBeEnabled()
  expect(sent()).toEqual([[idVolcado, 205, 2, 40]])
  await remove.click()
  await at.expectPage(BATCH_RECOVERY)
  expect(sent()[1]).toEqual([idVolcado, 205, 0, 0])
  await expect(app.screen).not.toContainText('Palé de destrío')
})

test('one more tap after discards were registered does not take the dump back', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await page.clock.install()
  await at.open('Recuperar')
  await at.read('4104', BATCH_RECOVERY, 'Partida')
  await at.button('Registrar destrío').click()
  await at.expectPage('Destrío')
  const register = at.button('Registrar el palé')
  await expect(register).toBeEnabled()
  // The spot is remembered, because a locator would follow its button, while a finger hits
  // whatever has taken its place.
  const { x, y, width, height } = (await register.boundingBox())!
  const tap = () => page.mouse.click(x + width / 2, y + height / 2)

  await page.clock.pauseAt(Date.now() + 60_000) // However late the next tap comes on a busy machine.
  await tap()
  // The clock stands still, so page time passes only in these steps of 20 ms. The second tap thus
  // falls about 400 ms after the recovery button has appeared, and must do nothing.
  await expect(async () => {
    await page.clock.runFor(20)
    expect(await at.button('Recuperar todo').isVisible()).toBe(true)
  }).toPass()
  await page.clock.runFor(400)
  await tap()
  await page.clock.resume()
  await at.button('Recuperar todo').click()
  await at.expectPage(RECOVERY)
  expect(erp.sent('/RecuperarMercanciaVolcada')).toHaveLength(1)
})

test('discards that another tablet has registered are not replaced unseen', async ({ page, app, erp }) => {
  const at = dumpingPages({ page, app, erp })
  const [volcado] = volcadosOf(erp, '41532')
  await at.open('Recuperar')
  await at.tapCard('41532', BATCH_RECOVERY)
  await at.button('Registrar destrío').click()
  await at.expectPage('Destrío')
  // Added after the page has loaded without it. The app must ask before sending, then show the
  // registered amount and wait for another press.
  erp.datos.destrios.push({ idVolcado: volcado!.Id, idPale: pale(erp, '41501').Id })
  await at.button('Registrar el palé').click()
  await expect(app.dialog).toContainText(/Destrío · 41532.*Kilos: 0 → \d+/s)
  expect(erp.sent('/RegistrarDestrio')).toEqual([])
  await app.answer()
  await app.screen.getByRole('button', { name: /Registrar el palé · Ya registrado: \d+ kg/ }).click()
  await at.expectPage(BATCH_RECOVERY)
  await expect(app.screen).toContainText('· Cantidad 20')
})
