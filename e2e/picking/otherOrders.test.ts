/*
 * Checks picking when a pallet belongs to another order, changes hands while the page is open, or
 * is found late. The tests act through pickingPage and change the ERP data directly with reservar
 * and liberar, or delay and break its answers with hold and fail. The outcome is read from the
 * data: lineasOf gives the order lines that hold a pallet, envasesOn the amounts on it.
 */
import { liberar, reservar } from '@tillora/demo-erp/packing/reservas'
import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { expectAlert } from '../support/expectAlert'
import { pale } from '../support/pale'
import { barcodeOf, envasesOn, lineasOf, pickingPage, POSTING, REMOVAL } from './pickingPage'

test('another order loses its pallet only when the movement is posted, and a line of the same one unasked', async ({
  page,
  app,
  erp,
}) => {
  test.slow()
  const ui = pickingPage({ page, app, erp })
  const { reservas } = ui
  await ui.openLinea()
  await ui.prepareOfOther()
  await button(reservas, 'Cancelar').click()
  // Cancelling the prepared movement must leave the other order's reservation in place; it goes in
  // the second round, when the movement is confirmed.
  expect(lineasOf(erp, '47513')).toEqual([47021])

  await app.screen.getByRole('button', { name: '4701-1' }).click()
  await ui.prepareOfOther()
  await button(reservas, 'Confirmar').click()
  await expect(app.toasts).toContainText('El palé 47513 ya no está reservado para el pedido A/4702')
  await expect(app.toasts).toContainText('Movimientos registrados')
  expect(lineasOf(erp, '47513')).toEqual([])
  // Ten have moved: 47511 went from 30 to 40 and 47513 from 40 to 30.
  expect(envasesOn(erp, '47511', '47513')).toEqual([40, 30])

  await ui.showWhole('47512')
  await ui.confirmPale()
  await expect.poll(() => lineasOf(erp, '47512')).toEqual([47011])
})

test('a movement is posted although its pallet lost the other reservation without a reply', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  await ui.openLinea()
  await ui.prepareOfOther()
  // The removal is carried out but its answer is lost, so the page does not know that the
  // reservation is gone. The second Confirmar has to get past that and post.
  erp.fail({ path: REMOVAL, afterWork: true, times: 1 })
  await button(ui.reservas, 'Confirmar').click()
  await app.answer()
  await button(ui.reservas, 'Confirmar').click()
  await expect(app.toasts).toContainText('Movimientos registrados')
  expect(envasesOn(erp, '47511', '47513')).toEqual([40, 30])
  expect(erp.sent(POSTING)[0]?.body).toMatchObject([
    { LineaPedidoVenta: { Id: 47011, Orden: 1, PedidoVenta: { Numero: 4701 } } },
  ])
})

test('a pallet that is found only after another line was tapped is told to be read again', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  await ui.openLinea()
  // Keeps the lookup open while the user goes back and taps another line. The pallet must not land
  // on 4702-1, so the toast repeats its barcode and asks for a new read.
  const release = erp.hold({ path: '/ObtenePalePorCodigoDeBarras' })
  await ui.showWhole('47501')
  await expect(app.preloader).toBeVisible()
  await app.pressBack()
  await app.screen.getByRole('button', { name: '4702-1' }).click()
  release()
  await expect(app.toasts).toContainText(`${barcodeOf('47501')}. Vuelva a leer`)
})

test('pallets are taken in the order of their reading, however slow the first one is', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  const path = '/ObtenePalePorCodigoDeBarras'
  await page.clock.install()
  await ui.openLinea()
  await button(ui.reservas, 'Gestionar').click()
  const release = erp.hold({ path, times: 1 })
  await app.scan(barcodeOf('47511'))
  // Makes sure that the hold has caught the lookup of 47511 before 47502 is scanned; it applies to
  // one request.
  await expect.poll(() => erp.sent(path)).toHaveLength(1)
  await app.scan(barcodeOf('47502'))
  // Twelve seconds pass on the page's clock with the first lookup still open, and 47511 must be
  // offered first even so.
  await page.clock.fastForward(12_000)
  release()
  for (const serie of ['47511', '47502']) {
    await expect(ui.popup('Palé leído')).toContainText(serie)
    await ui.confirmPale()
    await expect(ui.card).toContainText(serie)
  }
})

test('nothing is taken off a pallet that another order has reserved since it was read', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  await ui.openLinea()
  await button(ui.reservas, 'Gestionar').click()
  await ui.transfer(10, '47502', '47511')
  // Reserved in the data after the transfer was entered, when the page had already accepted 47502
  // as a source. The posting must fail and leave 25 and 30.
  reservar(erp.datos, pale(erp, '47502'), 47021)
  await button(ui.reservas, 'Confirmar').click()
  await expectAlert(app, '47502')
  expect(envasesOn(erp, '47502', '47511')).toEqual([25, 30])
})

test('an order that has got the pallet since another one was asked about keeps it', async ({
  page,
  app,
  erp,
}) => {
  const ui = pickingPage({ page, app, erp })
  await ui.openLinea()
  await ui.prepareOfOther()
  // Order 4603 is neither the one being served nor the one that the user was asked about.
  const { Id } = erp.datos.lineasPedido.find(({ PedidoVenta }) => PedidoVenta.Numero === 4603)!
  // Freed first and then given to 4603. The consent covered order 4702 alone, so the new holder
  // keeps the pallet and the amounts stay at 30 and 40.
  liberar(erp.datos, pale(erp, '47513'))
  reservar(erp.datos, pale(erp, '47513'), Id)
  await button(ui.reservas, 'Confirmar').click()
  await expectAlert(app, 'A/4603')
  expect(lineasOf(erp, '47513')).toEqual([Id])
  expect(envasesOn(erp, '47511', '47513')).toEqual([30, 40])
})
