import { expect, test, type App, type Scene } from '../fixtures'
import { button } from '../support/buttons'
import { expectAlert } from '../support/expectAlert'
import { testFaults } from '../support/faultTable'
import { searchField } from '../support/searchField'
import { articuloRow, lastParameters, PICKING, PUT_AWAY, readWith, stockAt } from './warehousePage'

const UPDATE = '/ActualizarCantidadMercanciaListaUbicaciones'
const LIST = 'APPTILLORA_ListaDeUbicaciones'
const RECEIPT = '1000900520010'

const confirm = (app: App) => button(app.popup, 'Confirmar').click()

async function openShelf(app: App, name = 'Estantería A') {
  await app.open(PUT_AWAY, { barCode: RECEIPT })
  await button(app.screen, `Abrir ${name}`).click()
  await expect(button(app.screen, 'Escanear artículo')).toBeVisible()
}

test('a receipt is put away by row, by barcode and as an added article', async ({ app, erp }) => {
  await app.open(PICKING)
  await readWith(app, 'Leer código', '123')
  await expect(app.toasts).toContainText('El código de barras no es correcto')
  await readWith(app, 'Leer código', RECEIPT)
  await expect(app.screen).toContainText(
    /Albarán Compra: AC\/318.*Suministros del Júcar.*Pendiente de Ubicar/,
  )
  // The receipt is looked up with the digits 052001 out of its code 1000900520010, leading zero
  // kept, and the list with the number 52001.
  expect(lastParameters(erp, 'APPTILLORA_AlbaranesCompra')).toEqual(['Ids:052001'])
  expect(lastParameters(erp, LIST)).toEqual([52001, 1])

  await readWith(app, 'Escanear ubicación', '3000052002')
  await expect(app.screen).toContainText('EST-A - Estantería A')
  await articuloRow(app, 'JABON').click()
  await app.popup.getByRole('textbox').fill('10')
  await confirm(app)
  await expect(articuloRow(app, 'JABON')).toContainText('10 de 10,1')
  await readWith(app, 'Escanear artículo', '8400000052004')
  await confirm(app)
  await expect(articuloRow(app, 'JABON')).toContainText('10,1 de 10,1')
  // The second quantity is the rest that the dialog offered. Plain subtraction of 10.1 - 10 gives
  // 0.09999999999999964, so the text '0.1' shows that the rest is rounded before it is sent.
  expect(erp.sent(UPDATE).map(({ query }) => query.cantidad)).toEqual(['10', '0.1'])
  await readWith(app, 'Escanear artículo', '8400000052004')
  await expectAlert(app, 'Se ha ubicado toda la cantidad')
  await readWith(app, 'Escanear artículo', '8400000052005')
  await expectAlert(app, 'no se encuentra predefinido')

  await button(app.screen, 'Volver').click()
  await button(app.screen, 'Abrir Estantería B').click()
  await expect(app.screen).toContainText('EST-B - Estantería B')
  // JABON was placed in full on the other shelf, and the message must come here too: what is left
  // counts for the receipt, not for each shelf.
  await readWith(app, 'Escanear artículo', '8400000052004')
  await expectAlert(app, 'Se ha ubicado toda la cantidad')
  // The index counts the units placed before, so the first round expects 1 of 2 and the second 2
  // of 2. Each unit is refused first without its serial number.
  for (const [placed, serial] of ['TG-202', 'TG-201'].entries()) {
    await articuloRow(app, 'TERMO').click()
    await confirm(app)
    await expect(app.toasts).toContainText('Debe seleccionar un número de serie')
    const field = searchField(app.popup, '¿Qué número de serie desea ubicar?')
    await field.search(serial)
    await confirm(app)
    await expect(articuloRow(app, 'TERMO')).toContainText(`${placed + 1} de 2`)
    expect(erp.sent(UPDATE).at(-1)?.query).toMatchObject({ cantidad: '1', numeroSerie: serial })
  }

  await button(app.screen, 'Añadir').click()
  await searchField(app.popup, '¿Qué artículo desea añadir?').search('CINTA')
  // Refuses the first attempt only. The dialog must stay open with its entries, since the second
  // confirm sends them again, and the overstock message may not come before the booking has
  // worked.
  erp.fail({ path: UPDATE, refusal: 'No cabe.', times: 1 })
  await confirm(app)
  await expect(app.toasts).toContainText('No cabe.')
  await expect(app.toasts).not.toContainText('sobrestock')
  await confirm(app)
  const overstock = app.toasts.getByText('Se imprimirá el documento de sobrestock').first()
  await expect(overstock).not.toHaveClass(/is-stop/)
  await expect(articuloRow(app, 'CINTA')).toContainText(/ubicación por defecto.*24 de 24/)
  // The goods go to the open shelf, EST-B, while their default location, EST-A, is sent along.
  expect(erp.sent(UPDATE).at(-1)?.query).toMatchObject({
    idUbicacionDestino: '52003',
    idUbicacionPorDefecto: '52002',
  })
  expect([stockAt(erp, 'EST-B', 'CINTA'), stockAt(erp, 'EST-A', 'JABON')]).toEqual([24, 10.2])

  await button(app.screen, 'Volver').click()
  await expect(app.screen).toContainText('Completado')
  await button(app.screen, 'Volver').click()
  await expect(app.dialog).toContainText('¿Quieres salir del proceso?')
  await app.answer('Continuar')
  await app.open(PUT_AWAY, { barCode: RECEIPT })
  await expect(app.toasts).toContainText('está en estado completado')
  await readWith(app, 'Leer código', '1000952000020')
  await expect(app.screen).toContainText('AC/319')
})

test('no quantity is offered on old figures, nor by a tap where articles must be scanned', async ({
  app,
  erp,
}) => {
  await openShelf(app)
  await articuloRow(app, 'CINTA').click()
  await app.popup.getByRole('textbox').fill('20')
  // The first failure hits the read after the booking, the second the read that the tap on the row
  // starts. Only the third read works, and it offers 24 - 20 = 4. The booking itself was recorded,
  // so offering the old 24 would be wrong.
  erp.fail({ procedure: LIST, status: 500, times: 2 })
  await confirm(app)
  await expectAlert(app, 'ha respondido con un error')
  await articuloRow(app, 'CINTA').click()
  await expectAlert(app, 'ha respondido con un error')
  await expect(app.popup).toBeHidden()
  await articuloRow(app, 'CINTA').click()
  await expect(app.popup.getByRole('textbox')).toHaveValue('4')
  await button(app.popup, 'Cancelar').click()

  await app.setParams({ NoPermitirAvanzarEnGestionUbicacionesAPP: true })
  // This tap must open nothing: the dialog that comes next is for CINTA, the scanned article, not
  // for JABON.
  await articuloRow(app, 'JABON').click()
  await readWith(app, 'Escanear artículo', '8400000052003')
  await expect(app.popup).toContainText('"CINTA - Rollo de cinta de embalar"')
  await button(app.popup, 'Cancelar').click()
  await button(app.screen, 'Volver').click()
  await expect(button(app.screen, 'Estantería A')).toBeVisible()
  await expect(button(app.screen, 'Abrir Estantería A')).toBeHidden()
})

test('an added article is booked as it was seen, and once', async ({ app, erp }) => {
  await openShelf(app, 'Estantería B')
  await button(app.screen, 'Añadir').click()
  await searchField(app.popup, '¿Qué artículo desea añadir?').search('CINTA')
  await app.popup.getByLabel('Cantidad').fill('2,5')
  await confirm(app)
  await expect(app.toasts).toContainText('se ha cambiado a 3')
  // The first confirm only rounds 2.5 up to 3 and says so. Nothing is sent until the user has seen
  // the new figure and confirms again.
  expect(erp.sent(UPDATE)).toEqual([])

  // The booking is done but its reply fails, and so does the read that could have told. The next
  // confirm must find the 3 in the list and close the dialog without a second request.
  erp.fail({ path: UPDATE, afterWork: true, times: 1 })
  erp.fail({ procedure: LIST, status: 500, times: 1 })
  await confirm(app)
  await expectAlert(app, 'ha respondido con un error')
  await confirm(app)
  await expect(app.popup).toBeHidden()
  await expect(articuloRow(app, 'CINTA')).toContainText('3 de 3')
  expect(erp.sent(UPDATE)).toHaveLength(1)

  await app.scan('8400000052003')
  await expectAlert(app, 'puedes añadirlo')
  await button(app.screen, 'Añadir').click()
  await app.scan('8400000052003')
  // What the receipt still has to place: 24 - 3 = 21.
  await expect(app.popup.getByLabel('Cantidad')).toHaveValue('21')
  await app.popup.getByLabel('Cantidad').fill('5')
  await confirm(app)
  // The answer is about the earlier 3, whose outcome was in doubt. The 5 are still sent, which
  // makes 8.
  await app.answer('Ya está hecho')
  await expect(articuloRow(app, 'CINTA')).toContainText('8 de 8')
  expect(stockAt(erp, 'EST-B', 'CINTA')).toBe(8)
})

test('an article that is read again while its first part is recorded is asked about with what is left', async ({
  app,
  erp,
}) => {
  await openShelf(app)
  await articuloRow(app, 'CINTA').click()
  await app.popup.getByRole('textbox').fill('4')
  // Keeps the booking waiting until release() is called, so that the scan falls in between. The
  // poll makes sure that the request is out before the scan.
  const release = erp.hold({ path: UPDATE })
  await confirm(app)
  await expect.poll(() => erp.sent(UPDATE)).toHaveLength(1)
  await app.scan('8400000052003')
  release()
  // The dialog for the scan has to wait for the booking: 24 - 4 = 20, where the old figures would
  // give 24.
  await expect(app.popup.getByRole('textbox')).toHaveValue('20')
  await confirm(app)
  await expect(articuloRow(app, 'CINTA')).toContainText('24 de 24')
  expect(erp.sent(UPDATE).map(({ query }) => query.cantidad)).toEqual(['4', '20'])
})

test('two units with serial numbers go to a shelf that was not planned for them', async ({ app, erp }) => {
  await openShelf(app)
  for (const [placed, serial] of ['TG-201', 'TG-202'].entries()) {
    await button(app.screen, 'Añadir').click()
    await app.scan('8400000052005')
    await searchField(app.popup, '¿Qué número de serie desea añadir?').search(serial)
    await confirm(app)
    // The shelf had no units planned, so the planned figure grows with each one added: 1 of 1,
    // then 2 of 2.
    await expect(articuloRow(app, 'TERMO')).toContainText(`${placed + 1} de ${placed + 1}`)
    expect(erp.sent(UPDATE).at(-1)?.query).toMatchObject({ idUbicacionDestino: '52002', numeroSerie: serial })
  }
})

test('the place that is open stays open when a reload puts another one before it, and one whose page was opened is open', async ({
  app,
}) => {
  await app.open(PUT_AWAY, { barCode: RECEIPT })
  await readWith(app, 'Escanear ubicación', '3000052001')
  await expect(app.screen).toContainText('Entrada de proveedores')
  // Adding an article here makes this place part of the list, before Estantería A. If the open
  // place were kept by its position, the newcomer would now be the open one.
  await button(app.screen, 'Añadir').click()
  await app.scan('8400000052003')
  await confirm(app)
  await expect(articuloRow(app, 'CINTA')).toBeVisible()
  await button(app.screen, 'Volver').click()
  await expect(button(app.screen, 'Entrada de proveedores')).toBeVisible()
  await expect(button(app.screen, 'Estantería A')).toHaveAttribute('aria-expanded', 'true')

  await button(app.screen, 'Abrir Entrada de proveedores').click()
  await expect(button(app.screen, 'Escanear artículo')).toBeVisible()
  await button(app.screen, 'Volver').click()
  await expect(button(app.screen, 'Entrada de proveedores')).toHaveAttribute('aria-expanded', 'true')
  await expect(button(app.screen, 'Estantería A')).toHaveAttribute('aria-expanded', 'false')
})

async function retry({ app }: Scene) {
  await articuloRow(app, 'CINTA').click()
  await app.popup.getByRole('textbox').fill('5')
  await app.popup.getByRole('textbox').blur()
}

testFaults('putting away', {
  path: UPDATE,
  async comeBack(scene) {
    await openShelf(scene.app)
    return async () => {
      await retry(scene)
      await confirm(scene.app)
    }
  },
  counts: {
    what: 'Rollo de cinta de embalar: 5 → Estantería A',
    // Gives up the CINTA entry and goes on with another article, so that the table can check a
    // second booking beside the one in doubt.
    async enterMore({ app }) {
      await button(app.popup, 'Cancelar').click()
      await articuloRow(app, 'JABON').click()
    },
    sendsMoreAtOnce: true,
    // Compared loosely because the sum of decimal fractions may be off in its last digits.
    expectMore: ({ erp }) => expect(stockAt(erp, 'EST-A', 'JABON')).toBeCloseTo(10.2),
  },
  async prepare(scene) {
    await openShelf(scene.app)
    await retry(scene)
    return button(scene.app.popup, 'Confirmar')
  },
  retry,
  // The stock after one booking of 5; a second one would make it 40.
  expectRecorded: ({ erp }) => expect(stockAt(erp, 'EST-A', 'CINTA')).toBe(35),
  async expectShown({ app }) {
    await expect(articuloRow(app, 'CINTA')).toContainText('5 de 24')
    await expect(app.popup).toBeHidden()
  },
})
