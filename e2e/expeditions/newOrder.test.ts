/*
 * Leads a user through the making of a new loading order, then compares what the app tells with
 * what the simulated ERP has stored. A test reaches the pages from the list or by an address under
 * LIST, enters lines or a vehicle, and usually goes on through the transport data to Guardar. The
 * ERP's next number is 124, so OC / 124 is the order just saved; that holds only while a test
 * starts from ERP data that no other test has changed. Failures and delays are set on erp before
 * the step that is to meet them.
 */
import { expect, test, type Scene } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import { tapTwice } from '../support/tapTwice'
import { barcodeOf, cargaOf, cargasWith, expeditionPages, LIST, palesOf } from './expeditionPages'

/**
 * Spreads the general page helpers into its result and adds the steps for an order without a sales
 * order. The cards locator is looked up anew at each check, so it can be kept while lines come and
 * go.
 */
const openSinPedido = async (scene: Pick<Scene, 'page' | 'app'>) => {
  const at = expeditionPages(scene)
  const { screen } = scene.app
  await scene.app.open(LIST)
  await at.button('Añadir').click()
  await at.choose('Sin pedido')
  return {
    ...at,
    cards: screen.locator('.card'),
    // The customer comes first; the address is then searched with no text, and the first one found
    // is taken. New lines go to the end, so the first call makes card 0 and the third makes card
    // 2.
    async addLinea(cliente: string, producto: string) {
      await searchField(screen, 'Cliente').search(cliente)
      await searchField(screen, 'Dirección').press('Buscar')
      await searchField(screen, 'Dirección').rows.first().click()
      await searchField(screen, 'Artículo').search(producto)
      await at.button('Añadir línea').click()
    },
    // Cards count from 0. The popup's text box must be there before the scan, or the code would
    // arrive with nothing open to take it for this card.
    async readInto(card: number, numeroSerie: number) {
      await screen.locator('.card').nth(card).getByRole('button', { name: 'Leer código' }).click()
      await expect(scene.app.popup.getByRole('textbox')).toBeVisible()
      await scene.app.scan(barcodeOf(numeroSerie))
    },
  }
}

test('a pallet goes to one customer, and a line counts no fewer than were read into it', async ({
  page,
  app,
  erp,
}) => {
  const at = await openSinPedido({ page, app })
  await at.addLinea('43004', 'LAN45')
  await at.addLinea('43001', 'LAN45')
  await at.addLinea('43004', 'LIM34')

  await at.readInto(0, 46016)
  await expect(at.cards.nth(0)).toContainText('(1)')
  // Card 1 has the same article as card 0 and differs in its customer, so the customer alone is
  // the reason for this refusal. Card 2 has another article but customer 43004 again, and takes
  // the same pallet.
  await at.readInto(1, 46016)
  await expect(at.outcome).toContainText('El palé 46016 ya está en otra línea')
  await at.readInto(2, 46016)
  await expect(at.cards.nth(2), 'a mixed pallet for the same customer').toContainText('(1)')

  await at.readInto(0, 46010)
  await expect(at.cards.nth(0)).toContainText('(2)')
  const count = at.cards.nth(0).getByRole('textbox', { name: 'Cantidad' })
  // Two pallets have been read into this line, 46016 and 46010, so a typed 1 goes back to 2 once
  // Enter commits it.
  await count.fill('1')
  await count.press('Enter')
  await expect(count).toHaveValue('2')
  await at.button('Continuar').click()
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 124')
  // One inner list per line, in the order of the cards. Pallet 46016 stands in the first and
  // third, and its refusal has left the second empty. The 0 after the colon is the state of a
  // pallet that is planned but not loaded; loaded ones have 2.
  expect(palesOf(erp, 124)).toEqual([['46016:0', '46010:0'], [], ['46016:0']])
})

test('a pallet whose state cannot be read is heard with continuous reading', async ({ page, app, erp }) => {
  app.preset({ params: { LecturaContinuaCargasExpediciones: true } })
  const at = await openSinPedido({ page, app })
  await at.addLinea('43004', 'LAN45')
  erp.fail({ path: '/EstadoArticuloNumeroSerieParaCargas', status: 500, times: 1 })
  // Listening starts before the reading, so that a message that is soon gone again is not missed.
  const told = at.tells('consultar el palé 46010')
  await at.readInto(0, 46010)
  await told
  expect(await app.deviceCalls('sound')).toEqual(['media/ErrorCarga.mp3'])
})

test('a pallet that is read while its new order is being saved is told not to be on it', async ({
  page,
  app,
  erp,
}) => {
  // Installed before the app opens, so that the app's timers are set under the test's clock.
  await page.clock.install()
  const at = await openSinPedido({ page, app })
  await at.addLinea('43004', 'LAN45')
  await at.readInto(0, 46010)
  await at.button('Continuar').click()
  // The save has gone out with pallet 46010 alone and stays unanswered until release is called.
  // What is read from here on cannot be part of it.
  const release = await leaveHanging({ page, app, erp }, { path: '/GuardarSinPedido' }, () =>
    at.button('Guardar').click(),
  )
  await app.pressBack()
  await expect(at.cards).toHaveCount(1)
  // The first step back led to the lines; this one would leave the order while its save is still
  // open, hence the question. Cancelar keeps the page, so that another pallet can be read.
  await app.pressBack()
  await expect(app.dialog).toContainText('¿Salir sin respuesta?')
  await app.answer('Cancelar')
  await at.readInto(0, 46011)
  await expect(at.cards.first()).toContainText('(2)')
  release()
  await expectAlert(app, 'no están en ella los palés 46011')
  expect(palesOf(erp, 124)).toEqual([['46010:0']])
})

test('what was entered for a new order outlasts the way back to its lines, and is not dropped unasked', async ({
  page,
  app,
  erp,
}) => {
  const at = await openSinPedido({ page, app })
  await at.addLinea('43004', 'LAN45')
  await at.button('Continuar').click()
  await searchField(app.screen, 'Transportista').pick('Bellver')
  await searchField(app.screen, 'Matrícula').input.fill('7777ZZZ')
  await app.screen.getByLabel('Temperatura').fill('4,5')
  // Refused once, so the first Guardar leaves the form filled in and unsaved, and the second one
  // succeeds.
  erp.fail({ path: '/GuardarSinPedido', status: 400, body: { Mensaje: 'Muelle ocupado.' }, times: 1 })
  await at.button('Guardar').click()
  await expectAlert(app, 'Muelle ocupado.')

  await app.pressBack()
  await expect(at.cards).toHaveCount(1)
  await app.pressBack()
  await app.answer('Cancelar')
  await at.button('Continuar').click()
  await expect(searchField(app.screen, 'Matrícula').input).toHaveValue('7777ZZZ')
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 124')
  // The text 4,5 with its decimal comma is stored as the number 4.5, and the carrier picked by
  // name as its code.
  expect(cargaOf(erp, 124)).toMatchObject({
    Matricula: '7777ZZZ',
    Temperatura: 4.5,
    Transportista: { Codigo: '27' },
  })
})

test('a count below the ticked pallets is refused as such, and none at all tells how to go on', async ({
  page,
  app,
}) => {
  const at = expeditionPages({ page, app })
  await app.open(`${LIST}EditLines`)
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await app.screen.getByText('A/4603-1 Halles du Midi').click()
  const count = app.screen.getByRole('textbox', { name: 'Cantidad' })
  await count.fill('1')
  // Ticks all 3 pallets of the line against a quantity of 1. Unlike pallets that were read, ticks
  // do not raise the quantity: it stays at 1 / 3 and Continuar is refused.
  await app.screen.getByRole('button', { name: 'Marcar todo' }).click()
  await at.button('Continuar').click()
  await expect(app.toasts).toContainText('ha marcado más palés')
  await expect(app.screen).toContainText('1 / 3')
  await count.fill('0')
  await count.press('Enter')
  await expect(at.button('Continuar')).toBeDisabled()
  await expect(app.screen).toContainText('quite la línea para continuar')
})

test('a line that is deleted and taken again has none of its earlier ticks', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  await app.open(`${LIST}EditLines`)
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await app.screen.getByText('A/4603-1 Halles du Midi').click()
  await app.screen.getByRole('checkbox', { name: '46022' }).click()
  await at.button('Eliminar').click()
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await at.button('Continuar').click()
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 124')
  // One line without a named pallet. Had the tick outlasted the deletion, 46022 would be in the
  // inner list.
  expect(palesOf(erp, 124)).toEqual([[]])
})

test("a double tap on a bin takes off one of a new order's lines", async ({ page, app }) => {
  const at = await openSinPedido({ page, app })
  // The first and third lines are alike in customer and article, so a deletion that went by these
  // values would take off two.
  for (const producto of ['LAN45', 'LIM34', 'LAN45']) await at.addLinea('43004', producto)
  // After the first tap the next line moves up under the finger, and its bin must not take the
  // second tap: 3 lines become 2, not 1.
  await tapTwice(at.button('Eliminar').first())
  await expect(at.cards).toHaveCount(2)

  await app.open(`${LIST}EditLines`)
  for (const code of ['A/4603-1', 'A/4604-1']) {
    await app.scan(code)
    await expect(app.screen).toContainText(code)
  }
  await tapTwice(at.button('Eliminar').first())
  await expect(app.screen).toContainText('A/4604-1')
})

test('an order that takes all pallets is asked about too when its reply was lost', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await app.open(LIST)
  await at.button('Añadir').click()
  await at.choose('Con pedido')
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await at.button('Continuar').click()
  // With afterWork the ERP saves the order and the reply alone is lost, so the app cannot know
  // whether order 124 exists.
  erp.fail({ path: '/Guardar', afterWork: true, times: 1 })
  await at.button('Guardar').click()
  await expectAlert(app, 'Compruebe la conexión')
  // The second press asks before it sends anything again. The answer that it is done already
  // leaves a single order with these 3 pallets.
  await at.button('Guardar').click()
  await expect(app.dialog).toContainText('3 × A/4603-1 Halles du Midi')
  await app.answer('Ya está hecho')
  await at.showGroup('Cargas pendientes')
  await expect(at.rows.filter({ hasText: 'A/4603-1' })).toHaveCount(1)
  expect(cargasWith(erp, 4603)).toEqual([124])
})

test('the way back to the lines asks before it drops a changed quantity', async ({ page, app }) => {
  const at = expeditionPages({ page, app })
  const linea = app.screen.getByText('A/4603-1 Halles du Midi')
  const count = app.screen.getByRole('textbox', { name: 'Cantidad' })
  await app.open(`${LIST}EditLines`)
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await linea.click()
  await count.fill('2')
  await at.button('Continuar').click()
  await expect(at.title).toContainText('Datos del transporte')
  // This button drops the changed quantity, so it asks first; Cancelar stays on the transport
  // data. The device's back key, tested below, keeps the quantity and does not ask.
  await at.button('Volver').click()
  await app.answer('Cancelar')
  await expect(app.dialog).toBeHidden()
  await expect(at.title).toContainText('Datos del transporte')

  await at.button('Volver').click()
  await app.answer('Volver')
  await linea.click()
  // The 2 is gone and the line is back at all its 3 pallets. With nothing changed, the next Volver
  // goes back without a question.
  await expect(count).toHaveValue('3')
  await at.button('Continuar').click()
  await expect(at.title).toContainText('Datos del transporte')
  await at.button('Volver').click()
  await expect(linea).toBeVisible()
})

test("the device's back key leaves a new order's lines as they are", async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  const linea = app.screen.getByText('A/4603-1 Halles du Midi')
  await app.open(`${LIST}EditLines`)
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  await linea.click()
  await app.screen.getByRole('textbox', { name: 'Cantidad' }).fill('2')
  await app.screen.getByRole('checkbox', { name: '46022' }).click()
  await at.button('Continuar').click()
  await expect(at.title).toContainText('Datos del transporte')
  await app.pressBack()
  await linea.click()
  await expect(app.screen.getByRole('textbox', { name: 'Cantidad' })).toHaveValue('2')
  await expect(app.screen.getByRole('checkbox', { name: '46022' })).toBeChecked()
  await at.button('Continuar').click()
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 124')
  // Two pallets are planned and one of them is named. palesOf lists the named one, while
  // posiciones counts both.
  expect(palesOf(erp, 124)).toEqual([['46022:0']])
  expect(cargaOf(erp, 124).lineas[0]!.posiciones).toHaveLength(2)
})

test('transport data of an order that repeats one of a vehicle outlast the way back', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  const driver = app.screen.getByLabel('Conductor', { exact: true })
  // Has to be set before the page opens, so that the search by plate finds order 123 to repeat.
  cargaOf(erp, 123).Matricula = '4821KLM'
  await app.open(`${LIST}DocumentNew`)
  await searchField(app.screen, 'Matrícula').search('4821KLM')
  await app.popup.getByText('OC/123').click()
  await at.button('Siguiente').click()
  await driver.fill('Vicent Marí')
  // Going back and forward again must not fill the driver in anew from the repeated order.
  await at.button('Volver').click()
  await at.button('Siguiente').click()
  await expect(driver).toHaveValue('Vicent Marí')
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 124')
  expect(cargaOf(erp, 124).Conductor).toBe('Vicent Marí')
})
