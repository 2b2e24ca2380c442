/*
 * Follows a pallet through its life at a point: started or made without an order, filled, edited,
 * finished, weighed, labelled, put in a location, reopened and deleted. Each test works through
 * the page and then checks the demo ERP's data or the requests sent, since a right screen alone
 * would not prove that the work was stored. Some set up lost, failed or refused replies first. The
 * order of steps matters within a test, as later ones build on the pallet that earlier ones left.
 */
import {
  cajasDelPale,
  lineaPedidoDe,
  puntoDe,
  registroAbierto,
  ubicacionDe,
} from '@tillora/demo-erp/packing/buscar'
import { existenciasDe, pesoBrutoDe } from '@tillora/demo-erp/packing/existencias'
import { finalizarPale, iniciarPale, reabrirPale } from '@tillora/demo-erp/packing/pales'
import { volcar } from '@tillora/demo-erp/packing/seeds/partidas'
import { expect, test, type Scene } from '../../fixtures'
import { signInForm } from '../../support/signInForm'
import { homePage, isMade, openAt, ordersAt, pallet, palletAt } from './homePage'

test('from the menu: start, change the packaging, finish, weigh, reprint, reopen and delete', async ({
  page,
  app,
  erp,
}) => {
  await app.open('/')
  await app.screen.getByText('Paletizado por pedidos').click()
  const home = homePage({ app })
  await expect(home.line).toContainText('Calibrador cítricos grande')
  await app.screen.getByRole('navigation').getByRole('button', { name: 'Más' }).click()
  // Switches on weighing for the point; the finish further down then opens the scales dialog.
  await app.popup.getByRole('listitem').filter({ hasText: /pesa/i }).locator('.toggle').click()
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()

  // The second order's button can be tapped but must start nothing, so the next tap on the first
  // one still gets serial 38425.
  await home.start.nth(1).click()
  await expect(app.toasts).toContainText('Solo se puede iniciar el primer pedido')
  await home.start.first().click()
  await expect(home.latest).toContainText('38425')
  await expect(home.finish).toBeEnabled()
  await home.tool('Nuevo').click()
  await expect(app.toasts).toContainText('Finalice el palé en curso')

  await home.select(0)
  await home.tool('Editar').click()
  await app.popup
    .getByRole('textbox', { name: /envases/i })
    .last()
    .fill('48')
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  // Awaited before the finish, so that the pallet is closed with the edited packaging.
  await expect(home.inProgress).toContainText('Modificado 48 env./palé')

  await home.finish.click()
  const scales = page.getByRole('dialog', { name: /38425/ })
  await scales.getByRole('textbox').fill('812,5')
  // Typed with a decimal comma, and stored as the number 812.5.
  await scales.getByRole('button', { name: 'Confirmar' }).click()
  await expect.poll(() => pesoBrutoDe(pallet(erp, '38425')!)).toBe(812.5)
  expect(pallet(erp, '38425')).toMatchObject({ idLineaPedido: 111, envasado: { EnvasesPorPale: 48 } })
  // The figure and its word stand in separate elements, so the text has no space between them.
  await expect(home.cards.first()).toContainText('5palés')

  await home.latest.getByRole('button', { name: 'Imprimir' }).first().click()
  const { Id } = pallet(erp, '38425')!
  // Both entries name the same pallet: one for its finish and one for the tap on "Imprimir".
  await expect.poll(() => erp.datos.etiquetas).toEqual([{ idPale: Id }, { idPale: Id }])

  await (await home.madePallet('38425', 'Reabrir')).click()
  await expect(home.inProgress).toContainText('Reabierto')
  // The reopened pallet goes back to its order's card and adds none, so there are still three.
  await expect(home.cards).toHaveCount(3)
  await home.select(0)
  await home.tool('Eliminar').click()
  await app.answer('No eliminar')
  // Answering no must leave the pallet at the point, and the card selected for the next tap.
  expect(palletAt(erp, 11)).toBeDefined()
  await home.tool('Eliminar').click()
  await app.answer('Eliminar palé')
  await expect(home.start).toHaveCount(3)
  await expect(home.latest).not.toContainText('38425')
  expect(pallet(erp, '38425')).toBeUndefined()
})

const GENERATE = '/GenerarPaleSinAsociarAPedidoPlanificado'

/**
 * Fills in a pallet without order and stops just before it is confirmed. The unclicked button is
 * given back so that a test can set up faults first. Point 15 is the usual one, where such a
 * pallet can be made at once.
 */
async function fillNewPallet({ page, app, erp }: Scene, idPunto = 15) {
  const home = await openAt({ app, erp }, idPunto)
  await home.tool('Nuevo').click()
  await app.popup.getByRole('button', { name: 'Confecciones' }).click()
  // The popup of confections opens over the first one, and both have a "Confirmar". Counting the
  // open ones makes sure that the right button is meant before and after.
  await expect(page.locator('.popup.modal-in')).toHaveCount(2)
  await app.popup.getByRole('checkbox').last().click()
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  await expect(page.locator('.popup.modal-in')).toHaveCount(1)
  return { home, confirm: app.popup.getByRole('button', { name: 'Confirmar' }) }
}

for (const reloadFails of [false, true])
  test(`a new pallet whose reply is lost is asked for once (reload fails: ${reloadFails})`, async ({
    page,
    app,
    erp,
  }) => {
    const { home, confirm } = await fillNewPallet({ page, app, erp })
    // The ERP makes the pallet but its reply is lost, so the page cannot tell from the request
    // whether it was made.
    erp.fail({ path: GENERATE, afterWork: true, times: 1 })
    if (reloadFails) erp.fail({ path: '/PaleActivoSinPedidoPlanificado', status: 500, times: 1 })
    await confirm.click()
    await app.answer()
    // If the reload works, the page finds the new pallet and closes the popup by itself. If it
    // fails, the popup stays, and a second confirm must look first and find 38425 instead of
    // asking for another.
    if (reloadFails) {
      await confirm.click()
      await expect(app.dialog).toContainText('En curso: – → 38425')
      await app.answer()
    }

    await expect(app.popup).toBeHidden()
    await expect(home.inProgress).toContainText('Palé sin pedido')
    // One request in both cases; a second would have made a second pallet.
    expect(erp.sent(GENERATE)).toHaveLength(1)
  })

test('what the ERP still calls in progress, though no card shows it, keeps no new pallet from beginning', async ({
  page,
  app,
  erp,
}) => {
  const PalesEnCurso = [{ Id_NumeroSerie: 1, NumeroSerie: '38001' }]
  // Each read of the latest pallets now names 38001 as in progress, while orders and data know
  // nothing of it. Mensaje is itself JSON text, hence the stringify inside the body.
  erp.fail({
    path: '/UltimosPalesConfeccionadosYEnConfeccion',
    body: { Valor: true, Mensaje: JSON.stringify({ PalesEnCurso, PalesFinalizados: [] }) },
  })
  const { home, confirm } = await fillNewPallet({ page, app, erp })
  await confirm.click()
  await expect(home.inProgress).toContainText('Palé sin pedido')
})

test('a pallet in progress that no card shows, since the ERP has not answered, is no such leftover', async ({
  page,
  app,
  erp,
}) => {
  iniciarPale(erp.datos, 11, registroAbierto(erp.datos, 13).envasado, 0)
  // The page learns from the latest pallets that one is in progress, but the request that would
  // give it a card fails. This time it is real, so no new one may begin.
  erp.fail({ path: '/PaleActivoSinPedidoPlanificado', status: 500, times: 1 })
  const { home, confirm } = await fillNewPallet({ page, app, erp }, 11)
  await confirm.click()
  await expect(app.dialog).toContainText('En curso: – → 38425')
  await app.answer()
  await expect(home.inProgress).toContainText('Palé sin pedido')
  // The question took the place of the request, so nothing was sent to the ERP.
  expect(erp.sent(GENERATE)).toEqual([])
})

test("a reopened pallet aims at the order's quantity until that is edited, and a second confirm keeps it", async ({
  app,
  erp,
}) => {
  // The pallet holds 7, unlike the 56 of its order, so the test can tell which of the two the page
  // takes as the aim.
  existenciasDe(pallet(erp, '38404')!, 'Envase')[0]!.Cantidad = 7
  const home = await openAt({ app, erp }, 11)
  await (await home.madePallet('38404', 'Reabrir')).click()
  await expect(home.inProgress).toContainText('Reabierto')
  await expect(home.inProgress).not.toContainText('Modificado')
  const quantity = app.popup.getByRole('textbox', { name: /envases/i }).last()
  await home.select(0)

  // The first round shows the order's 56 and changes it to 48. The second opens with 48 and
  // confirms the same value, which must not be taken for a return to the order's quantity.
  for (const shown of ['56', '48']) {
    await home.tool('Editar').click()
    await expect(quantity).toHaveValue(shown)
    await quantity.fill('48')
    await app.popup.getByRole('button', { name: 'Confirmar' }).click()
    await expect(app.popup).toBeHidden()
    await home.settled() // Until then, the second time, it still stands there from the first.
    await expect(home.inProgress).toContainText('Modificado 48 env./palé')
  }

  // As another tablet does it.
  finalizarPale(erp.datos, 11)
  // Once more a packed quantity that differs from the order's, now on another pallet.
  existenciasDe(pallet(erp, '38405')!, 'Envase')[0]!.Cantidad = 7
  reabrirPale(erp.datos, pallet(erp, '38405')!.Id, 11)
  await home.refresh.click()
  await expect(home.inProgress).toContainText('38405')
  // Neither the 7 packed nor the 48 entered for the earlier pallet may count as a change of this
  // one.
  await expect(home.inProgress).not.toContainText('Modificado')
})

test('what is packed of a composed article is not told as another product', async ({ app, erp }) => {
  const linea = lineaPedidoDe(erp.datos, 121)
  const registro = registroAbierto(erp.datos, 12)
  // The order's own article becomes the only component of a new one, Malla, as a composed article
  // has it.
  const Componente = { ...linea.envasado.Articulo, TipoArticulo: 'Producto' as const }
  const Articulo = { ...Componente, Id: 990, Nombre: 'Malla', Composicion: { Componentes: [{ Componente }] } }
  linea.envasado = { ...linea.envasado, Articulo }
  // Order and pallet share the composed article and differ in the quantity alone, so the card may
  // name nothing else between "Modificado" and "48".
  registro.envasado = { ...linea.envasado, EnvasesPorPale: 48 }
  const home = await openAt({ app, erp }, 12)
  await expect(home.inProgress).toContainText('Modificado 48 env./palé')
})

test('a pallet without order is made from a confection, and deleted', async ({ page, app, erp }) => {
  const body = { Mensaje: 'No hay ninguno.' } // An ERP may also say so by a status.
  // A status of 404 with this body has to be taken as an empty answer, not as a failed load, or
  // the new pallet could not be begun.
  erp.fail({ path: '/PaleActivoSinPedidoPlanificado', status: 404, body, times: 2 })
  const noPedidos = { ...body, Codigo: '214' }
  erp.fail({ path: '/PedidosPlanificadosPuntoDePaletizado', status: 404, body: noPedidos, times: 1 })
  const { home, confirm } = await fillNewPallet({ page, app, erp })
  // Held from here on, so that the page has closed the popup but does not have the new list yet.
  const release = erp.hold({ path: '/PedidosPlanificadosPuntoDePaletizado' })
  await confirm.click()
  await expect(app.popup).toBeHidden()
  // Until the reload ends, saying that there are no orders would be wrong, as the new pallet is
  // about to show.
  await expect(home.now).not.toContainText('No hay pedidos planificados')
  release()

  await expect(home.inProgress).toContainText('Palé sin pedido')
  expect(palletAt(erp, 15)?.idLineaPedido).toBe(0)
  // A new pallet is not selected by itself; deleting it takes a tap on its card first.
  await home.tool('Eliminar').click()
  await expect(app.toasts).toContainText('Toque antes la tarjeta del palé en curso.')
  await home.select(0)
  await home.tool('Eliminar').click()
  await app.answer('Eliminar palé')
  // Once the pallet is gone the point is empty, and only now may the page say so.
  await expect(home.now).toContainText('No hay pedidos planificados')
  expect(palletAt(erp, 15)).toBeUndefined()
  await home.tool('Editar').click()
  await expect(app.toasts).toContainText('No hay ningún palé en curso')
})

test('boxes and worker labels are read into the pallet, and the card counts them', async ({ app, erp }) => {
  const home = await openAt({ app, erp }, 22)
  await expect(home.inProgress).toContainText('0 de 6 cajas')
  await home.tool('Cajas').click()
  await expect(app.toasts).toContainText('Toque antes la tarjeta del palé en curso.')
  // A scan at the wrong moment gets a hint that fits the state: first tap the card, then, with the
  // card selected, tap "Cajas".
  await app.scan('4201000001')
  await expect(app.toasts).toContainText('4201000001. Para leer cajas, toque la tarjeta')
  await home.select(0)
  await app.scan('4201000002')
  await expect(app.toasts).toContainText('4201000002. Toque antes «Cajas».')
  await home.tool('Cajas').click()
  // Waits until the field is ready to read; a scan before that would not go into the pallet.
  await expect(app.popup.locator('.reading-field.selected')).toBeVisible()
  // Box and worker codes come mixed and without a pause. Two end up as boxes of the pallet, the
  // other two as worker registrations.
  for (const code of ['4201000001', '800010000101', '800020000102', '4201000002']) await app.scan(code)
  await expect.poll(() => cajasDelPale(erp.datos, palletAt(erp, 22)!.Id)).toHaveLength(2)
  await expect.poll(() => erp.sent('/AssociateArticleManufacturedWithActivityRegistry')).toHaveLength(2)
  await app.popup.getByRole('button', { name: 'Cerrar' }).first().click()

  await expect(home.inProgress).toContainText('2 de 6 cajas')
  await expect(home.inProgress).toContainText('Envases confeccionados: 2 de 24')
  // Finished with 2 of 6 boxes, so a pallet need not be full. The one started next counts from 0
  // again.
  await home.finish.click()
  await home.start.click()
  await expect(home.inProgress).toContainText('0 de 6 cajas')
  expect(isMade(erp, '38419')).toBe(true)
})

test('reserved pallets and a missing batch are asked about before a start', async ({ app, erp }) => {
  const home = await openAt({ app, erp }, 14)
  await home.start.first().click()
  await expect(app.dialog).toContainText('ya tiene palés reservados')
  await app.answer('Cancelar')
  // Cancelling must leave the point without a pallet, although the start had been tapped.
  expect(palletAt(erp, 14)).toBeUndefined()
  await home.start.first().click()
  await app.answer('Continuar')
  await expect(home.finish).toBeVisible()
  expect(palletAt(erp, 14)?.idLineaPedido).toBe(141)

  await home.finish.click()
  await expect(home.start).toHaveCount(3)
  await home.select(0)
  // The refused end of the order leaves it in the list, and selected, so the same tool works again
  // without a tap on the card.
  erp.fail({ path: '/FinalizarFabricacionLineaPedido', refusal: 'Periodo cerrado.', times: 1 })
  await home.tool('Terminar').click()
  await expect(app.toasts).toContainText('Periodo cerrado')
  await home.settled()
  await home.tool('Terminar').click() // It is still selected.
  await expect(home.cards).toHaveCount(2)
  // Only the ended order is gone; the other two keep their order, and 142 becomes the first to be
  // started.
  expect(ordersAt(erp, 14)).toEqual([142, 143])

  await home.settled()
  await home.start.first().click()
  await expect(app.dialog).toContainText('No hay partida activa')
  await app.answer('Continuar')
  await expect(home.finish).toBeVisible()
  // The last start carries the order after a question was answered with "Continuar". Query values
  // are text, hence "true" in quotes.
  expect(erp.sent('/IniciarPale').at(-1)?.query).toMatchObject({
    idLineaPedidoVenta: '142',
    verificarPalesPlanificadosReservados: 'true',
  })

  await home.finish.click()
  await expect(home.start).toHaveCount(2)
  await home.settled()
  volcar(erp.datos, [11, 1191, '30001', 400, 1]) // Lemons, which the list of batches does not show yet.
  // No question is answered this time, so one about a missing batch would keep the finish button
  // from showing. The start has to go by what the ERP knows now.
  await home.start.first().click()
  await expect(home.finish).toBeVisible()
})

test('pallets go to the location chosen for the point, also after a restart, until one is reopened', async ({
  page,
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 12)
  await app.screen.getByRole('button', { name: 'Opciones del punto' }).click()
  // The location set so far is taken out first, which leaves the field free for the new code.
  await app.popup.getByRole('button', { name: 'Quitar' }).click()
  await app.popup.getByRole('textbox').fill('CAM-1')
  await app.popup.getByRole('textbox').press('Enter')
  // "Quitar" comes back once the typed code has been accepted as a location; confirming earlier
  // could save none.
  await expect(app.popup.getByRole('button', { name: 'Quitar' })).toBeVisible()
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  await expect(home.points.nth(1)).toContainText('Destino:')
  // A reload drops what the page holds in memory, so the location must come from where it was
  // kept. The locators of home go on working after it.
  await page.reload()
  await openAt({ app, erp }, 12)

  await home.finish.click()
  await expect(home.start).toHaveCount(2)
  expect(pallet(erp, '38415')?.Ubicacion?.Codigo).toBe('CAM-1')
  // Reopening the pallet ends the choice, and "Destino:" disappears from the point.
  await (await home.madePallet('38415', 'Reabrir')).click()
  await expect(home.points.nth(1)).not.toContainText('Destino:')
})

test('the default location is the one that the ERP has by now, also after a look at the options and a rework', async ({
  page,
  app,
  erp,
}) => {
  let home = await openAt({ app, erp }, 12)
  // Opened and confirmed without a change: the default shown there must not be kept as if it had
  // been chosen.
  await app.screen.getByRole('button', { name: 'Opciones del punto' }).click()
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  await home.choosePoint(0)
  await (await home.madePallet('38404', 'Reabrir')).click()
  await expect(home.inProgress).toContainText('Reabierto')

  const camara = ubicacionDe(erp.datos, 2)
  // Both points get a new default in the ERP after the page has read the old one, so a value
  // remembered by the page would show up as the wrong location.
  for (const idPunto of [11, 12])
    Object.assign(puntoDe(erp.datos, idPunto), {
      UbicacionDefectoPalesProducidos: camara,
      UbicacionPalesProducidos: camara,
    })
  // Without sessions the next request is turned away, and the page asks to sign in again.
  erp.datos.sesiones = []
  // Unlike click, a dispatched event does not wait for the button to be free, which it would not
  // be under a dialog.
  await home.refresh.dispatchEvent('click') // A load that is still under way may have asked already.
  await app.answer('Volver a entrar')
  await signInForm(page).submit()
  home = await openAt({ app, erp }, 11)
  await home.finish.click()
  // The pallet was reopened under the old default and finished under the new one, and it is the
  // new one that counts.
  await expect.poll(() => pallet(erp, '38404')?.Ubicacion).toEqual(camara)
  await expect(home.points.nth(1)).not.toContainText('Destino:')
})
