/*
 * Checks how an open order copes with an ERP that answers late and with changes that others make
 * meanwhile. Late replies are held back and the page's clock is moved on, so the clock is
 * installed before the order is opened. Changes by others are written straight into the object
 * that cargaOf returns, after the page has loaded, so that the page still shows the older state
 * when the user acts. What counts in the end is the ERP's data: nothing lost, doubled or deleted
 * without the user knowing.
 */
import { expect, test } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import {
  barcodeOf,
  cargaOf,
  cargasWith,
  draw,
  expeditionPages,
  LIST,
  palesOf,
  planElsewhere,
  seal,
  sign,
} from './expeditionPages'

/**
 * How far the clock is moved to get past the app's own waiting. It must not be less than the time
 * after which the app lets the next pallet go ahead or offers to stop waiting.
 */
const PATIENCE_MS = 10_000

test('a slow reading holds up no other pallet, and its outcome is told when it comes', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  const path = '/CargarPaleXOrdenCargaSinLineaOrdenCarga'
  await page.clock.install()
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  await at.openOrden(121)
  await at.showLines()
  await at.openScanner()

  // Holds one request, that of 46002. The two pallets after it use the same path and are answered.
  const release = erp.hold({ path, times: 1 })
  await app.scan(barcodeOf(46002))
  // The request must have gone out before the clock is moved, or the time would pass before the
  // app has begun to wait.
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  for (const pale of [46004, 46005]) await app.scan(barcodeOf(pale))
  await page.clock.fastForward(PATIENCE_MS)
  await expect.poll(() => palesOf(erp, 121)[1]).toEqual(['46004:2', '46005:2'])
  const told = at.tells('Palé 46002 cargado')
  release()
  await told
  expect(palesOf(erp, 121)[0]).toEqual(['46001:2', '46002:2'])
})

test('what was begun goes on to its end although nobody waits: a pallet is reserved, and then loaded', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await page.clock.install()
  await at.openOrden(121)
  await at.openLinea(0)
  // Only the reservation hangs. Loading is a second request that follows its reply, so it has yet
  // to be sent when the user leaves the page.
  const release = await leaveHanging({ page, app, erp }, { path: '/ReservarPaleXOrdenCarga' }, async () => {
    await at.readAndConfirm(46010)
    await app.answer('Reservar y cargar')
  })
  await expect(app.toasts).toContainText('Sigue en curso: Palé 46010')
  await app.pressBack()
  release()
  await expect.poll(() => palesOf(erp, 121)[0]).toContain('46010:2')
  await expect(app.toasts).toContainText('Registrado: Cargar palé 46010')
})

test('nothing is deleted that has been loaded or planned elsewhere meanwhile, and the finish counts that', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  // Marks the second pallet of the first line, 46002, as loaded without the page hearing of it.
  const load = () => Object.assign(cargaOf(erp, 121).lineas[0]!.posiciones[1]!, { Estado: 2 })
  seal(erp, 121)
  await at.openOrden(121)
  await at.openLinea(0)
  load()
  await at.button('Eliminar').click()
  await app.answer('Eliminar')
  // The user agreed to delete a line with one loaded pallet, and it now has two. Nothing is
  // deleted; the difference is told and the list brought up to date.
  await expectAlert(app, 'Palés cargados: 46001 → 46001, 46002')
  await expect(at.list('Palés cargados')).toContainText('46002')

  await app.pressBack()
  await expect(at.button('Finalizar expedición')).toBeVisible()
  // Now the other way round: the page knows 46002 as loaded, and the ERP no longer does. The
  // copied position with a new Id also makes 7 pallets out of 6, and the alert has to name both
  // differences.
  cargaOf(erp, 121).lineas[0]!.posiciones[1]!.Estado = 1
  const { posiciones } = cargaOf(erp, 121).lineas[1]!
  posiciones.push({ ...posiciones[0]!, Id: 99_000 })
  await at.option('Eliminar orden')
  await app.answer('Eliminar')
  await expectAlert(app, 'Palés: 6 → 7 Palés cargados: 46001, 46002 → 46001')
  // Loaded once more, so the question before the finish must count 2 of 7 from the ERP's present
  // state.
  load()
  await at.button('Finalizar expedición').click()
  await expect(app.dialog).toContainText('2 de 7 palés')
  await app.answer('Finalizar')
  await expect(at.title).toContainText('Albaranes')
  expect(cargaOf(erp, 121)).toMatchObject({ EstadoOrdenCarga: 2 })
})

test('an order that somebody else has finished leads to its delivery notes, and is not finished twice', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  seal(erp, 121)
  await at.openOrden(121)
  await expect(at.button('Finalizar expedición')).toBeEnabled()
  // Finished only after the page has shown its button as enabled. The press must find that out and
  // send no change of state of its own.
  cargaOf(erp, 121).EstadoOrdenCarga = 2
  await at.button('Finalizar expedición').click()
  await expect(at.title).toContainText('Albaranes')
  expect(erp.sent('/CambiarEstadoExpedicion')).toEqual([])
})

test('an edited order keeps what another tablet has changed, and the dates to come; back asks first', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  // Next year, so that the dates lie ahead whenever the test is run.
  const year = new Date().getFullYear() + 1
  const FechaSalida = `${year}-01-02T09:00:00`
  cargaOf(erp, 121).FechaLlegada = `${year}-01-02T07:00:00`
  await at.openOrden(121)
  await at.option('Editar orden')
  await expect(app.screen.getByLabel('Fecha de llegada')).toHaveValue(`02/01/${year}`)
  // Written once the form has loaded, so the form holds older values for these fields. Saving may
  // send the driver the user typed, but must not put the old values back.
  Object.assign(cargaOf(erp, 121), {
    Conductor: 'Vicent Ferrer',
    Observaciones: 'Precinto doble',
    FechaSalida,
  })
  const driver = app.screen.getByLabel('Conductor', { exact: true })
  await driver.fill('Amparo Ruiz')
  await app.pressBack()
  await app.answer('Cancelar')
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 121')
  // The arrival keeps its hour, 7, although the field that was checked shows just the day. Month 0
  // is January.
  expect(cargaOf(erp, 121)).toMatchObject({
    Conductor: 'Amparo Ruiz',
    Observaciones: 'Precinto doble',
    FechaSalida,
    FechaLlegada: new Date(year, 0, 2, 7).toISOString(),
  })
})

test('pallets that another load has taken meanwhile are not planned twice unasked', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await app.open(`${LIST}EditLines`)
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await app.screen.getByText('A/4603-1 Halles du Midi').click()
  await app.screen.getByRole('textbox', { name: 'Cantidad' }).fill('2')
  await at.button('Continuar').click()
  await expect(at.title).toContainText('Datos del transporte')

  planElsewhere(erp)
  await at.button('Guardar').click()
  // The user wanted 2 of 3 pallets and another load has taken 2, which leaves 1. The first Guardar
  // tells this and saves nothing, so 121 is still the only load with order 4603; the second plans
  // the 1 that is left.
  await expectAlert(app, 'A/4603-1 Palés: 2 → 1')
  expect(cargasWith(erp, 4603)).toEqual([121])
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 124')
  expect(cargaOf(erp, 124).lineas[0]!.posiciones, 'no more than are left').toHaveLength(1)
})

test('an order line that the ERP no longer offers is planned only when the user says so', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await app.open(`${LIST}EditLines`)
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await at.button('Continuar').click()
  await expect(at.title).toContainText('Datos del transporte')
  const body = { Valor: false, Mensaje: 'No hay líneas.' }
  // Without times this answer stays for the rest of the test, so the line is still not on offer at
  // the second Guardar.
  erp.fail({ path: '/LineasPedidoVentaDisponiblesParaExpedicion', body })
  await at.button('Guardar').click()
  await expectAlert(app, 'A/4603-1 Palés: 3 → –')
  expect(cargasWith(erp, 4603)).toEqual([])
  // Fewer pallets are accepted by pressing again, but a line that is gone altogether needs an
  // answer as well. All 3 pallets are then planned as entered.
  await at.button('Guardar').click()
  await app.answer('Enviar de todos modos')
  await expect(at.title).toHaveText('OC / 124')
  expect(cargaOf(erp, 124).lineas[0]!.posiciones).toHaveLength(3)
})

test('a line takes no more pallets once its order has turned out to be finished', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(121)
  await at.openLinea(0)
  cargaOf(erp, 121).EstadoOrdenCarga = 2
  await at.readAndConfirm(46002)
  await expectAlert(app, 'está finalizada')
  await expect(at.button('Leer código')).toBeHidden()
  // The button is hidden, but the device can still scan, so the reading itself has to be refused
  // too.
  await app.scan(barcodeOf(46002))
  await expect(app.toasts).toContainText('finalizada')
})

test('a signature that was closed without accepting is not left, and goes along with the finish as others are now', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  seal(erp, 121)
  await at.openOrden(121)
  await at.option('Firmar')
  await sign(page, 'Recibido por')
  // Closing does not discard the signature. It is kept with the order, so leaving the order asks
  // first.
  await at.inPopup('Cerrar').click()
  await expect(app.popup).toBeHidden()
  await app.pressBack()
  await app.answer('Cancelar')

  await at.openLinea(0)
  // Coming back from the line fails once and the page is loaded again. Neither the signature nor
  // the opened address may be lost by that.
  erp.fail({ path: '/Detalle', status: 502, times: 1 })
  await at.button('Volver').click()
  await app.answer()
  await at.button('Reintentar').click()
  await expect(at.button('Reintentar')).toBeHidden()
  await expect(at.lines.first(), 'the address is open as it was').toBeVisible()
  await at.option('Firmar')
  await draw(page, 'Cargado por')
  await at.inPopup('Cerrar').click()
  await expect(app.popup).toBeHidden()
  // Another tablet has meanwhile stored a signature for the same role as the one just drawn, so
  // the finish has to ask which one counts.
  cargaOf(erp, 121).firmas = [{ Id: 9, Nombre: '#CargadorMercancia', Archivo: 'elsewhere' }]
  await at.button('Finalizar expedición').click()
  await expect(app.dialog).toContainText('Cargado por')
  await app.answer('No guardarla')
  await app.answer('Finalizar')
  await expect(at.title).toContainText('Albaranes')
  // The stored loader's signature stays because the user chose not to save the new one, while the
  // recipient's goes along with the finish.
  expect(cargaOf(erp, 121).firmas).toMatchObject([
    { Nombre: '#CargadorMercancia', Archivo: 'elsewhere' },
    { Nombre: '#ReceptorMercancia' },
  ])
})

test('a pallet that hangs holds up neither the finish nor one that is to be read again', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  const path = '/ReservarYCargarPaleXOrdenCarga'
  const stopWaiting = page.getByRole('button', { name: 'Dejar de esperar' })
  await page.clock.install()
  await at.openOrden(121)
  const release = erp.hold({ path: '/CargarPaleXOrdenCargaSinLineaOrdenCarga' })
  await at.read(46004)
  await expect.poll(() => erp.sent('/CargarPaleXOrdenCargaSinLineaOrdenCarga')).toHaveLength(1)
  await page.clock.fastForward(PATIENCE_MS)
  await stopWaiting.click()
  await expect(at.button('Finalizar expedición')).toBeEnabled()
  release()

  // Changes the parameter in the running app, whereas preset is used before opening.
  await app.setParams({ LecturaContinuaCargasExpediciones: true })
  await at.openLinea(0)
  await at.openScanner()
  const releaseLine = erp.hold({ path })
  // A line sends one pallet at a time: 46002 goes out and hangs, and the other two wait behind it.
  for (const pale of [46002, 46010, 46011]) await app.scan(barcodeOf(pale))
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  await at.inPopup('Cerrar').click()
  await page.clock.fastForward(PATIENCE_MS)
  // Once the patience has run out 46010 is sent as well, and hangs too. 46011 is still unsent when
  // the user stops waiting, so it is the one to be read again.
  await expect.poll(() => erp.sent(path)).toHaveLength(2)
  await stopWaiting.click()
  await expect(app.toasts).toContainText(`${barcodeOf(46011)}. Vuelva a leer`)
  await at.openScanner()
  await app.scan(barcodeOf(46011))
  // Lets all held replies go, after which the second reading of 46011 must have been loaded.
  releaseLine()
  await expect.poll(() => palesOf(erp, 121)[0]).toContain('46011:2')
})
