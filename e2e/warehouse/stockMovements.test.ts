/*
 * Tests the page that moves pallets and loose stock: goods are searched for, ticked or given a
 * quantity, and sent to a destination chosen in a popup. Results are checked on the page and in
 * the demo ERP, whose received calls come from erp.sent and whose stock is in erp.datos. Several
 * tests change that stock halfway, as another tablet would, or hold or fail a reply, to see that
 * goods are not moved twice or lost from the list. The helpers follow the order of the work, and
 * chooseDestination stops just before the move is accepted.
 */
import { poner, tomar } from '@tillora/demo-erp/packing/almacen'
import { expect, test, type App, type Erp, type Scene } from '../fixtures'
import { button } from '../support/buttons'
import { expectAlert } from '../support/expectAlert'
import { testFaults } from '../support/faultTable'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import { tapTwice } from '../support/tapTwice'
import { lastParameters, mainButton, MOVES, readWith, stockAt } from './warehousePage'

const MOVE = '/MovementMerchandiseChangeLocation'

const row = (app: App, codigo: string) => app.screen.locator('.check-row', { hasText: codigo })
const tick = (app: App, codigo: string) => row(app, codigo).getByRole('checkbox').click()
/**
 * Sets what the next search looks for. If goods are already listed the page asks first, and the
 * caller has to answer that dialog.
 */
const searchFor = (app: App, kind: string) => app.screen.getByRole('radio', { name: kind }).click()

/**
 * Keeps the order of the serials passed in. An unknown pallet, or one without a location, gives
 * undefined, so a comparison fails instead of the lookup throwing.
 */
const placesOf = ({ datos }: Erp, ...series: string[]) =>
  series.map(serie => datos.pales.find(({ NumeroSerie }) => NumeroSerie === serie)?.Ubicacion?.Codigo)

async function search(app: App, text: string) {
  await app.screen.getByRole('textbox').fill(text)
  await app.screen.getByRole('textbox').press('Enter')
}

async function enterQuantity(app: App, quantity: string) {
  // Starts from the whole page, so it serves a row of the screen as well as the popup with an
  // article's locations. The modal-in class restricts it to a sheet that is open.
  const sheet = app.screen.page().locator('.actions-modal.modal-in')
  await sheet.getByRole('textbox').fill(quantity)
  await button(sheet, 'Aceptar').click()
}

async function setQuantity(app: App, codigo: string, quantity: string) {
  await button(row(app, codigo), 'Introduzca la cantidad').click()
  await enterQuantity(app, quantity)
}

/**
 * Waits until the field holds the code followed by a space, which typed text alone does not, so
 * the location has really been found. The accept button is returned without a click: tests can
 * then hold replies or alter the stock between choosing and accepting.
 */
async function chooseDestination(app: App, codigo: string) {
  await button(app.screen, 'Mover').click()
  const field = searchField(app.popup, 'Ubicación')
  await field.search(codigo)
  await expect(field.input).toHaveValue(new RegExp(`^${codigo} `))
  return mainButton(app, 'Aceptar')
}

/**
 * For moves that have to succeed. Tests that expect a refusal, a question or a lost reply click
 * the button from chooseDestination themselves.
 */
async function moveTo(app: App, codigo: string) {
  await (await chooseDestination(app, codigo)).click()
  await expect(app.toasts).toContainText('Movimiento realizado con éxito')
}

test('pallets are moved whole and in part', async ({ app, erp }) => {
  await app.open(MOVES)
  await search(app, '52001')
  await tick(app, 'EU-01')
  await expect(app.dialog).toContainText('Mover el palé 52001')
  await app.answer('Cancelar')
  await expect(row(app, 'EU-01').getByRole('checkbox')).not.toBeChecked()
  // The pallet is still listed although its tick was cancelled, so reading it again gives an alert
  // and no second entry.
  await search(app, '52001')
  await expectAlert(app, 'El Número de serie 52001 se ecuentra en la lista')

  await search(app, '52004')
  await expect(app.dialog).toContainText('52004 está reservado')
  await app.answer('Continuar')
  await button(app.screen, 'Quitar Unidad logística: 52004').click()
  await readWith(app, 'Leer un código', '00384123450000052002')
  await expect(row(app, 'SALU')).toContainText('0 de 523,4')
  // What is read by the scanner goes to the ERP as the first parameter, with the full code behind
  // a prefix that names its kind.
  expect(lastParameters(erp, 'APPTRAZABILIDAD_ArticulosNumerosSerie')[0]).toBe(
    'numeroserie:barcode:00384123450000052002',
  )
  // Only SALU is tapped, yet EU-01 shows 1 de 1 afterwards: the tick takes the pallet's other
  // lines along.
  await tick(app, 'SALU')
  await expect(row(app, 'EU-01')).toContainText('1 de 1')

  await button(app.screen, 'Unidad logística: 52001').click()
  await expect(row(app, 'SALU')).toContainText('0 de 500')
  // Pallet 52001 has 500 SALU to 40 CAJ20, or 12.5 for each. 250.5 would need 20.04 of them, so
  // the page settles on 20, which makes 250, and sets the CAJ20 line to match.
  await setQuantity(app, 'SALU', '250,5')
  await expect(app.toasts).toContainText('se ha cambiado a 250')
  await expect(row(app, 'CAJ20')).toContainText('Existencias: 20 de 40')

  await button(app.screen, 'Mover').click()
  // Two of the three lines of 52001, whose EU-01 stays behind, and all three of 52002.
  await expect(app.popup).toContainText('5 líneas marcadas de 6')
  // Fills in text without choosing a result. Accept must refuse it before anything is sent, hence
  // the empty list of calls.
  await searchField(app.popup, 'Ubicación').input.fill('EST-B')
  await mainButton(app, 'Aceptar').click()
  await expect(app.toasts).toContainText('«EST-B» no está elegido')
  expect(erp.sent(MOVE)).toEqual([])
  await button(app.popup, 'Cerrar').click()

  // The ERP refuses this destination. The quantities entered must survive, so that the move can be
  // repeated with another one.
  await (await chooseDestination(app, 'EST-X')).click()
  await expect(app.toasts).toContainText('No se pudo realizar el movimiento')
  await button(app.screen, 'Unidad logística: 52001').click()
  await expect(row(app, 'CAJ20')).toContainText('20 de 40')
  await button(app.screen, 'Mover').click()
  await searchField(app.popup, 'Ubicación').replace('Estantería B')
  // Found by role and accessible name instead of by the helper, which also checks that the popup
  // is announced as a dialog with this title.
  await app.screen
    .page()
    .getByRole('dialog', { name: 'Indique el destino' })
    .getByRole('button', { name: 'Aceptar' })
    .click()
  await expect(app.toasts).toContainText('Movimiento realizado con éxito')

  // The lines follow the order of the pallets: 250 and 20 from 52001, then 523.4, 40 and 1 from
  // 52002. At EST-B they add up to 773.4 SALU and 60 CAJ20. Only 52002 changes its own location,
  // since 52001 was moved in part.
  expect(erp.sent(MOVE).at(-1)).toMatchObject({
    query: { IdLocationDestination: '52003', idContentUnitDestination: '0' },
    body: [250, 20, 523.4, 40, 1].map(Cantidad => ({ Cantidad, CantidadFinal: Cantidad })),
  })
  expect(['SALU', 'CAJ20', 'EU-01'].map(codigo => stockAt(erp, 'EST-B', codigo))).toEqual([773.4, 60, 1])
  expect(placesOf(erp, '52002')).toEqual(['EST-B'])
  await expect(app.toasts).toContainText('52001, 52002, Naranja Salustiana: 773,4, Cajón')
})

test('a double tap on a bin takes one pallet off the list', async ({ app }) => {
  await app.open(MOVES)
  const bins = app.screen.getByRole('button', { name: 'Quitar Unidad logística' })
  for (const [n, serial] of ['52001', '52002', '52003'].entries()) {
    await search(app, serial)
    // Waits for each pallet to be listed before the next search; n starts at 0, so the counts
    // expected are 1, 2 and 3.
    await expect(bins).toHaveCount(n + 1)
  }
  // If the second tap counted too, only one pallet would be left.
  await tapTwice(bins.first())
  await expect(bins).toHaveCount(2)
})

test('a work environment without an enterprise group moves pallets, too', async ({ app, erp }) => {
  // Done before the page opens, for all users, so whoever is signed in has null here. Neither the
  // search nor the move may depend on a group.
  for (const { Entorno } of erp.datos.usuarios) Entorno.GrupoEmpresarial = null
  await app.open(MOVES)
  await search(app, '52001')
  await tick(app, 'SALU')
  await moveTo(app, 'EST-B')
})

test('with slow replies, several pallets are asked about together and not one after another', async ({
  app,
  erp,
}) => {
  await app.open(MOVES)
  for (const [serial, stock] of [
    ['52001', '0 de 500'],
    ['52002', '0 de 523,4'],
  ] as const) {
    await search(app, serial)
    // Both pallets have a SALU row. Waiting for the amount makes sure that the row ticked next
    // belongs to the pallet just read.
    await expect(row(app, 'SALU')).toContainText(stock)
    await tick(app, 'SALU')
  }
  const accept = await chooseDestination(app, 'EST-B')
  const procedure = 'APPTRAZABILIDAD_ReservasXIdUnidadLogistica'
  // Without `times`, each call from here on is held. The count must reach 4 with none of the held
  // calls answered; if one pallet's question waited for another's answer, it would stop short and
  // the poll would fail.
  const answer = erp.hold({ procedure })
  await accept.click()
  await expect.poll(() => erp.sent(procedure).length).toBe(4)
  answer()
  await expect(app.toasts).toContainText('Movimiento realizado con éxito')
})

test('what was ticked before the next pallet was read is moved with it, unless another tablet has changed it', async ({
  app,
  erp,
}) => {
  await app.open(MOVES)
  await search(app, '52001')
  await tick(app, 'SALU')
  await search(app, '52002')
  await tick(app, 'SALU')
  const accept = await chooseDestination(app, 'EST-B')
  const caja = erp.datos.pales
    .find(({ NumeroSerie }) => NumeroSerie === '52002')!
    .Existencias.find(({ Articulo }) => Articulo.Codigo === 'CAJ20')!
  // Changed after the page has read 40 and before the move is accepted. The page has to notice the
  // difference, show both amounts and send nothing.
  caja.Cantidad += 5
  await accept.click()
  await expectAlert(app, ': 40 → 45')
  expect(erp.sent(MOVE)).toEqual([])

  await button(app.popup, 'Cancelar').click()
  // After the alert SALU is ticked afresh. The destination is not chosen again: the popup still
  // has EST-B, where both pallets end up.
  await tick(app, 'SALU')
  await button(app.screen, 'Mover').click()
  await mainButton(app, 'Aceptar').click()
  await expect(app.toasts).toContainText('Movimiento realizado con éxito')
  expect(placesOf(erp, '52001', '52002')).toEqual(['EST-B', 'EST-B'])
})

test('a pallet that another tablet has emptied meanwhile is not moved', async ({ app, erp }) => {
  await app.open(MOVES)
  await search(app, '52001')
  await tick(app, 'SALU')
  const accept = await chooseDestination(app, 'EST-B')
  // With no stock left there is no new amount to show, so the alert has a dash in its place.
  erp.datos.pales.find(({ NumeroSerie }) => NumeroSerie === '52001')!.Existencias = []
  await accept.click()
  await expectAlert(app, ': 500 → –')
  expect(erp.sent(MOVE)).toEqual([])
})

test('loose stock is moved by article and by batch', async ({ app, erp }) => {
  await app.open(MOVES)
  await searchFor(app, 'Artículo')
  await search(app, 'Naranja Salustiana')
  // A search by article lists loose stock only, here 60; what lies on pallets is merely mentioned
  // in a toast.
  await expect(app.toasts).toContainText('El Artículo tiene mercancía en Unidad Logística')
  await expect(row(app, 'SALU')).toContainText('0 de 60')
  await searchFor(app, 'Partida')
  // The switch to Partida has raised a question, and scans are refused while it is open. Cancelar
  // then keeps the search on articles, which the search for JABON relies on.
  await app.scan('5203')
  await expect(app.toasts).toContainText('5203. Cierre antes esta ventana')
  await app.answer('Cancelar')

  await search(app, 'JABON')
  await button(row(app, 'JABON'), 'Ubicaciones de la mercancía').click()
  await button(app.popup, 'Estantería B').click()
  // Takes all that EST-B has, 0.2, and the next steps add 3.5 from the supplier entrance, which
  // makes 3.7 of the 10.4 in total. Afterwards EST-B is at 0 and N-ENT keeps 6.6.
  await app.popup.getByRole('checkbox').click()
  await button(app.popup, 'Entrada de proveedores').click()
  await app.popup.getByRole('button', { name: 'Selección' }).click()
  await enterQuantity(app, '3,5')
  await expect(app.popup.getByRole('status')).toHaveText('3,70')
  await button(app.popup, 'Cerrar').click()
  await expect(row(app, 'JABON')).toContainText('3,7 de 10,4')
  await moveTo(app, 'N-PREP')
  expect(['N-PREP', 'N-ENT', 'EST-B'].map(codigo => stockAt(erp, codigo, 'JABON'))).toEqual([3.7, 6.6, 0])

  await searchFor(app, 'Partida')
  await app.answer('Continuar') // What was not moved is still listed.
  await app.scan('203') // Merely part of a number.
  await expect(app.popup).toContainText('5203')
  await app.pressBack()
  await search(app, '5203')
  await button(app.screen, 'Quitar Camioneta de reparto').click()
  // With one location taken off the list, 16 are left to take from. The 12 empty EST-A first and
  // leave 4 at EST-B, while RPT-1 keeps its 12.5.
  await setQuantity(app, 'SANG', '12')
  await expect(row(app, 'SANG')).toContainText('12 de 16')
  await moveTo(app, 'N-FRIO')
  // The toast may still be that of the move before.
  await expect
    .poll(() => ['N-FRIO', 'EST-A', 'EST-B', 'RPT-1'].map(codigo => stockAt(erp, codigo, 'SANG')))
    .toEqual([12, 0, 4, 12.5])
})

test('after a part of a batch has gone its rest is searched for anew, and another batch stays', async ({
  app,
  erp,
}) => {
  const { articulos, existenciasSueltas, partidas, ubicaciones } = erp.datos
  erp.datos.existenciasSueltas = existenciasSueltas.filter(({ Ubicacion }) => Ubicacion?.Codigo !== 'RPT-1')
  // Gives batch 5203 a second article, 8 CAJ20, and batch 5202 3 SANG. SANG then appears in both
  // batches, and the test can tell the rest of the moved batch from the batch that was not
  // touched.
  for (const [codigo, numero, Cantidad] of [
    ['CAJ20', 5203, 8],
    ['SANG', 5202, 3],
  ] as const)
    poner(
      erp.datos,
      {
        Articulo: articulos.find(({ Codigo }) => Codigo === codigo)!,
        Partida: partidas.find(({ Numero }) => Numero === numero)!,
        Cantidad,
      },
      ubicaciones.find(({ Codigo }) => Codigo === 'EST-A')!,
    )
  await app.open(MOVES)
  await searchFor(app, 'Partida')
  await search(app, '5202')
  await expect(row(app, 'SANG')).toContainText('0 de 3')
  await search(app, '5203')
  // Two SANG rows are listed now, so the amount picks the one of batch 5203.
  await row(app, 'SANG').filter({ hasText: '0 de 16' }).getByRole('checkbox').click()
  await moveTo(app, 'N-FRIO')
  await expect(row(app, 'SANG')).toContainText('0 de 3')
  // The 8 CAJ20 were not moved, yet their row leaves together with the rest of batch 5203.
  // Searching for the batch again brings them back.
  await expect(row(app, 'CAJ20')).toBeHidden()
  await search(app, '5203')
  await expect(row(app, 'CAJ20')).toContainText('0 de 8')
})

test('a shelf is filled up with what lies elsewhere, not with what it has, and whatever a colleague takes', async ({
  app,
  erp,
}) => {
  // A function, so that expect.poll reads the ERP's stock anew on each try.
  const places = () => ['EST-A', 'N-ENT'].map(codigo => stockAt(erp, codigo, 'CINTA'))
  await app.open(MOVES)
  await searchFor(app, 'Artículo')
  await search(app, 'CINTA')
  await setQuantity(app, 'CINTA', '24')
  const accept = await chooseDestination(app, 'EST-A')
  await expect(app.popup).toContainText(/Desde: Entrada de proveedores\s*24/)
  const { Id } = erp.datos.existenciasSueltas.find(
    ({ Articulo, Ubicacion }) => Articulo.Codigo === 'CINTA' && Ubicacion?.Codigo === 'N-ENT',
  )!
  // Takes 4 from N-ENT after the destination was chosen. N-ENT had 54, and 54 − 4 − 24 leaves 26;
  // EST-A goes from 30 to 54. The move has to go through in spite of the change.
  tomar(erp.datos, Id, 4)
  await accept.click()
  await expect.poll(places).toEqual([54, 26])

  await search(app, 'CINTA')
  // Ticks the full 80, but only the 26 from N-ENT have to travel. When the same is tried once more
  // everything is at EST-A already, and the page says so.
  await tick(app, 'CINTA')
  await moveTo(app, 'EST-A')
  await expect.poll(places).toEqual([80, 0])

  await search(app, 'CINTA')
  await tick(app, 'CINTA')
  await (await chooseDestination(app, 'EST-A')).click()
  await expect(app.toasts).toContainText('ya está en Estantería A')
})

test('loose stock whose move got no reply is not moved again unasked, to wherever', async ({ app, erp }) => {
  await app.open(MOVES)
  await searchFor(app, 'Artículo')
  await search(app, 'CINTA')
  await expect(row(app, 'CINTA')).toBeVisible()
  await search(app, 'JABON')
  await setQuantity(app, 'CINTA', '5')
  await setQuantity(app, 'JABON', '1')
  // The ERP carries out the move and only the reply fails, so the page cannot know whether the
  // goods have gone.
  erp.fail({ path: MOVE, afterWork: true, times: 1 })
  await (await chooseDestination(app, 'EST-B')).click()
  await expectAlert(app, 'Compruebe la conexión')
  // The quantity entered is cleared. The total stays at 84, because a move shifts stock between
  // locations without changing its sum.
  await expect(row(app, 'CINTA')).toContainText('0 de 84')

  await setQuantity(app, 'CINTA', '5')
  await button(app.screen, 'Mover').click()
  // Even with another destination the page must ask about the unanswered move, and name the goods
  // and the place they were sent to. The answer that it is done drops them without a new move, so
  // EST-B stays at exactly 5.
  await searchField(app.popup, 'Ubicación').replace('Estantería A')
  await mainButton(app, 'Aceptar').click()
  await expect(app.dialog).toContainText(/Rollo de cinta de embalar: 5.*: 1 → Estantería B/)
  await app.answer('Ya está hecho')
  await expect(button(app.screen, 'Mover')).toBeHidden()
  expect(stockAt(erp, 'EST-B', 'CINTA')).toBe(5)
})

test('pallets that have been moved without a reply do not go along with the next one', async ({
  page,
  app,
  erp,
}) => {
  // So low that the lines of a newly read pallet could end up out of sight; further down, EU-01 is
  // expected within the viewport.
  await page.setViewportSize({ width: 800, height: 500 })
  await app.open(MOVES)
  for (const serial of ['52001', '52002']) {
    await search(app, serial)
    await expect(button(app.screen, `Unidad logística: ${serial}`)).toBeVisible()
    await tick(app, 'SALU')
  }
  erp.fail({ path: MOVE, afterWork: true, times: 1 })
  await (await chooseDestination(app, 'EST-B')).click()
  await expectAlert(app, 'Compruebe la conexión')

  await search(app, '52004')
  await app.answer('Continuar')
  await expect(button(app.screen, 'Unidad logística: 52004')).toBeVisible()
  await expect(row(app, 'EU-01')).toBeInViewport()
  await tick(app, 'SALU')
  await button(app.screen, 'Mover').click()
  await searchField(app.popup, 'Ubicación').replace('Estantería A')
  await mainButton(app, 'Aceptar').click()
  await app.answer('Ya está hecho')
  // Only the lines of 52004 are left. The answer took the two earlier pallets out of the move but
  // sent nothing, so Aceptar is needed once more.
  await expect(app.popup).toContainText('3 líneas marcadas')
  await mainButton(app, 'Aceptar').click()
  await expect(app.toasts).toContainText('éxito · 52004 → Estantería A')
  expect(placesOf(erp, '52001', '52002', '52004')).toEqual(['EST-B', 'EST-B', 'EST-A'])
})

test('a late reply takes only its own goods off the list', async ({ page, app, erp }) => {
  await page.clock.install()
  await app.open(MOVES)
  await search(app, '52001')
  await setQuantity(app, 'CAJ20', '10')
  const release = await leaveHanging({ page, app, erp }, { path: MOVE, times: 1 }, async () => {
    await (await chooseDestination(app, 'EST-B')).click()
    await expect(app.preloader).toContainText('Cambiando movimiento')
  })
  await search(app, '52002')
  await tick(app, 'SALU')
  // The reply for 52001 arrives when 52002 is already ticked. It may remove its own pallet only,
  // and 523,4 has to stay entered.
  release()
  await expect(app.toasts).toContainText('Registrado: 52001')
  await expect(row(app, 'SALU')).toContainText('523,4 de 523,4')
  // Where the one before has gone is not proposed for the next.
  await (await chooseDestination(app, 'EST-A')).click()
  await expect(button(app.screen, 'Mover')).toBeHidden()
  expect(placesOf(erp, '52002')).toEqual(['EST-A'])
})

test('a pallet that comes late leaves what was ticked meanwhile', async ({ app, erp }) => {
  await app.open(MOVES)
  await search(app, '52001')
  await expect(row(app, 'SALU')).toBeVisible()
  const release = erp.hold({ procedure: 'APPTRAZABILIDAD_AcumuladoExistenciasXAnsDetalle', times: 1 })
  await search(app, '52002')
  await expect(app.preloader).toContainText('Cargando datos')
  // Dismisses the preloader but not the loading itself, so 52001 can be ticked before 52002
  // arrives.
  await app.pressBack()
  await tick(app, 'SALU')
  release()
  await expect(button(app.screen, 'Unidad logística: 52002')).toBeVisible()
  await button(app.screen, 'Unidad logística: 52001').click()
  await expect(row(app, 'SALU')).toContainText('500 de 500')
})

test('a pallet that is read while the one before moves is listed afterwards', async ({ app, erp }) => {
  await app.open(MOVES)
  await search(app, '52001')
  await tick(app, 'SALU')
  const accept = await chooseDestination(app, 'EST-B')
  const move = erp.hold({ path: MOVE, times: 1 })
  await accept.click()
  await expect.poll(() => erp.sent(MOVE)).toHaveLength(1)
  const STOCK = 'APPTRAZABILIDAD_AcumuladoExistenciasXAnsDetalle'
  // erp.sent also contains the calls made before, so the scan is recognised by one more than this
  // count. Waiting for it proves that the stock was asked for before the move was answered.
  const count = erp.sent(STOCK).length
  const find = erp.hold({ procedure: STOCK, times: 1 })
  await app.scan('00384123450000052002')
  await expect.poll(() => erp.sent(STOCK)).toHaveLength(count + 1)
  // The move ends first and takes 52001 off the list; only then does the stock of 52002 arrive.
  // Clearing up after the move must not discard the pallet still being loaded.
  move()
  await expect(app.toasts).toContainText('Movimiento realizado con éxito')
  find()
  await expect(button(app.screen, 'Unidad logística: 52002')).toBeVisible()
  await expect(button(app.screen, 'Unidad logística: 52001')).toBeHidden()
})

/**
 * Gets the page back to where the move can be accepted again. Once the popup has closed, the
 * quantity has to be entered anew.
 */
async function retry({ app }: Scene) {
  if (await app.popup.isVisible()) return // Nothing was sent, and the destination can still be accepted.
  await setQuantity(app, 'CAJ20', '10')
  await button(app.screen, 'Mover').click()
}

testFaults('moving part of a pallet', {
  path: MOVE,
  async prepare({ app }) {
    await app.open(MOVES)
    await search(app, '52001')
    await setQuantity(app, 'CAJ20', '10')
    // Hands over the accept button, ready but not pressed, so the fault can be in place before the
    // move starts.
    return chooseDestination(app, 'EST-B')
  },
  retry,
  async comeBack({ app }) {
    await app.open(MOVES)
    await search(app, '52001')
    await expect(row(app, 'CAJ20')).toBeVisible()
    // Returns the whole repetition as a function, because after reopening the page neither
    // quantity nor destination is left.
    return async () => {
      await setQuantity(app, 'CAJ20', '10')
      await (await chooseDestination(app, 'EST-B')).click()
    }
  },
  counts: { what: '52001' },
  refusalText: 'No se pudo realizar el movimiento',
  // 10 of the 40 CAJ20 carry 125 of the 500 SALU. A move done twice would leave 250 here.
  expectRecorded: ({ erp }) => expect(stockAt(erp, 'EST-B', 'SALU')).toBe(125),
  // Accepts either outcome: an empty list that asks for a search, or the pallet still listed with
  // the 30 CAJ20 that remain of 40.
  expectShown: ({ app }) =>
    expect(
      app.screen.getByText('Busque las unidades').or(row(app, 'CAJ20').getByText('0 de 30')),
    ).toBeVisible(),
})
