import type { ListaDeUbicacionesParaRecoleccion } from '@tillora/common/warehouse/listas'
import { expect, test, type App, type Erp, type Scene } from '../fixtures'
import { button } from '../support/buttons'
import { expectAlert } from '../support/expectAlert'
import { testFaults } from '../support/faultTable'
import { searchField } from '../support/searchField'
import {
  articuloRow,
  enterCode,
  lastParameters,
  mainButton,
  PICKING,
  PUT_AWAY,
  readWith,
  stockAt,
} from './warehousePage'

const PICK = '/UbicacionesVentas/ActualizarCantidades'
const LIST = 'APPTILLORA_ListaDeUbicacionesParaRecoleccion'
const ORDER = '1001000032010'
const DELIVERY_NOTE = 'Generar albarán de venta'

const confirm = (app: App) => mainButton(app, 'Confirmar').click()
const destination = (app: App) => searchField(app.popup, 'Seleccione la ubicación destino de la mercancía')
const estadoOf = ({ datos }: Erp) => datos.pedidos.find(({ Numero }) => Numero === 5201)?.EstadoPedido

function pickElsewhere({ datos }: Erp, cantidad: number) {
  const { Id } = datos.existenciasSueltas.find(({ Articulo }) => Articulo.Codigo === 'SANG')!
  datos.recogidas.push({ idLinea: 52201, idExistencia: Id, cantidad })
}

/**
 * Waits for the scan button because the page before has article rows too, and a tap that comes
 * early could land on one of those.
 */
async function openShelf(app: App, barCode: string) {
  await app.open(PICKING, { barCode })
  await app.screen.getByRole('tab', { name: 'Existencias' }).click()
  await button(app.screen, 'Abrir Estantería A').click()
  await expect(button(app.screen, 'Escanear artículo')).toBeVisible()
}

test('an order is picked by location and served', async ({ app, erp }) => {
  test.slow()
  await app.open(PICKING, { barCode: ORDER })
  await expect(app.screen).toContainText(/Pedido de Venta: A\/5201.*Halles du Midi/)
  await expect(articuloRow(app, 'SANG')).toContainText(/Existencias: 28,5 Unidades.*0 de 12,5/)
  await readWith(app, 'Escanear ubicación', '3000052006')
  await expectAlert(app, 'EST-X-Estantería en obras no dispone de existencias')

  await articuloRow(app, 'SANG').click()
  await button(app.screen, 'Abrir Estantería B').click()
  await expect(articuloRow(app, 'SANG')).toContainText('Sobre Stock de mercancía')
  // Hidden does not mean absent: the shelf was opened from the SANG row, and further down the
  // barcode of TERMO still picks it here.
  await expect(articuloRow(app, 'TERMO')).toBeHidden()
  await articuloRow(app, 'SANG').click()
  await expect(app.popup.getByLabel('Cantidad')).toHaveValue('6,0')
  await app.popup.getByLabel('Cantidad').fill('2,5')
  await confirm(app)
  // Of the 6 on this shelf 2.5 are taken, which leaves 3.5.
  await expect(articuloRow(app, 'SANG')).toContainText(/3,5 Unidades.*2,5 de 12,5/)
  // The stock goes along as the page saw it, still 6, beside the 2.5 taken from it. The lengths of
  // arrays are compared too, so the body must hold this one entry and no other.
  expect(erp.sent(PICK)[0]?.body).toMatchObject([
    { Cantidad: 2.5, Existencia: { Cantidad: 6 }, UbicacionDestino: { Codigo: 'N-PREP' } },
  ])

  await readWith(app, 'Escanear artículo', '8400000052001')
  await expectAlert(app, 'Dispones de existencias en otras ubicaciones')
  await readWith(app, 'Escanear artículo', '999')
  await expectAlert(app, 'artículos del pedido de venta A/5201')
  await readWith(app, 'Escanear artículo', '8400000052005')
  // Confirming without a serial number must leave the dialog open, as the search that follows
  // works in the same one.
  await confirm(app)
  await expectAlert(app, 'Debe seleccionar un número de serie')
  await searchField(app.popup, 'Seleccione el número de serie').search('TG-101')
  await confirm(app)
  await expect(articuloRow(app, 'TERMO')).toContainText('1 de 1')
  expect(['SANG', 'TERMO'].map(codigo => stockAt(erp, 'N-PREP', codigo))).toEqual([2.5, 1])

  await button(app.screen, 'Volver').click()
  await expect(app.screen.getByLabel('Buscar por artículo')).toHaveValue('Naranja Sanguinelli')
  await app.screen.getByRole('tab', { name: 'Artículos' }).click()
  // The counterpart of the check on TERMO above: here the location is scanned, and SANG shows
  // although SALU was the article chosen.
  await articuloRow(app, 'SALU').click()
  await readWith(app, 'Escanear ubicación', '3000052003')
  await expect(button(app.screen, 'Escanear artículo')).toBeVisible() // The page before has the row, too.
  await expect(articuloRow(app, 'SANG')).toBeVisible()
  await button(app.screen, 'Volver').click()
  await expect(button(app.screen, DELIVERY_NOTE)).toBeVisible()
  await expect(app.screen.getByLabel('Buscar por artículo')).toHaveValue(/./)
  await button(app.screen, DELIVERY_NOTE).click()
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('Albarán de venta generado correctamente')
  // State 3 is served, and the 2.5 that waited at N-PREP have left the stock with the delivery
  // note.
  expect([estadoOf(erp), stockAt(erp, 'N-PREP', 'SANG')]).toEqual([3, 0])
  await expect(app.screen, 'read again, and not told to be served').toContainText('Sin documento')
  await readWith(app, 'Leer código', ORDER)
  await expectAlert(app, 'A/5201 se encuentra en estado servido')
})

test('lists without an order: the destination is checked, and a refusal shows its reason', async ({
  app,
  erp,
}) => {
  await app.open(PUT_AWAY)
  await readWith(app, 'Leer código', '1000400520310')
  await expect(app.screen).toContainText('Parte de Producción: PP/77')
  await expect(button(app.screen, DELIVERY_NOTE)).toBeHidden()
  // With a list already open, another code is taken only after a question, so the button, the
  // answer and the code are separate steps here.
  await button(app.screen, 'Leer código').click()
  await app.answer('Continuar')
  await enterCode(app, '1001200520210')
  await expect(app.screen).toContainText('Lista de Ubicación: LR/21')
  // The code 1001200520210 without its first six digits and its last one, as text that keeps the
  // leading zero.
  expect(lastParameters(erp, LIST)).toEqual(['052021', 0])

  await readWith(app, 'Escanear ubicación', '3000052002')
  await expect(app.screen).toContainText('EST-A - Estantería A')
  await articuloRow(app, 'CINTA').click()
  await confirm(app)
  await expectAlert(app, 'Debe seleccionar una ubicación de destino')
  // EST-A is the shelf that is open, so it cannot be the destination as well.
  await destination(app).search('EST-A')
  await expect(destination(app).input).toHaveValue('EST-A Estantería A')
  await confirm(app)
  await expectAlert(app, 'La ubicación de origen no puede ser igual')
  await destination(app).press('Quitar')
  await destination(app).press('Leer un código')
  await enterCode(app, '3000052006')
  await expect(destination(app).input).toHaveValue('EST-X Estantería en obras')
  // Counted before the attempt, because the refusal must lead to one more read of the list. That
  // read may come after the message, hence the poll.
  const reads = erp.sent(LIST).length
  await confirm(app)
  await expect(app.toasts).toContainText('La ubicación EST-X está bloqueada')
  expect(stockAt(erp, 'EST-A', 'CINTA')).toBe(30)
  await expect.poll(() => erp.sent(LIST)).toHaveLength(reads + 1)

  // Makes the stock run out before the line does: only EST-A keeps CINTA, with 30, and the line
  // wants 40. The first pick takes 6, which leaves 24 on the shelf and 34 wanted. The second has
  // to empty the shelf, so the article goes from the page and a scan finds nothing to pick, though
  // the line is still short.
  erp.datos.listasARecoger[0]!.lineas[0]!.Cantidad = 40
  erp.datos.existenciasSueltas = erp.datos.existenciasSueltas.filter(
    ({ Articulo, Ubicacion }) => Articulo.Codigo !== 'CINTA' || Ubicacion?.Codigo === 'EST-A',
  )
  await articuloRow(app, 'CINTA').click()
  await destination(app).search('N-PREP')
  await confirm(app)
  await expect(articuloRow(app, 'CINTA')).toContainText('6 de 40')
  await articuloRow(app, 'CINTA').click()
  await destination(app).search('N-PREP')
  await confirm(app)
  await expect(app.screen).toContainText(/LR\/21.*Sin artículos en esta ubicación/)
  await readWith(app, 'Escanear artículo', '8400000052003')
  await expect(app.toasts).toContainText('No hay existencias que recoger')
})

test('the delivery note is for all that has been picked by then, also by a colleague', async ({
  app,
  erp,
}) => {
  await app.open(PICKING, { barCode: ORDER })
  await expect(articuloRow(app, 'SANG')).toContainText('0 de 12,5')
  // Booked after the page was read, so the 2 can show behind the question only if the button reads
  // the list again. The 1.5 booked while the question is open must reach the note as well, which
  // takes another read after the answer: 2 + 1.5 = 3.5.
  pickElsewhere(erp, 2)
  await button(app.screen, DELIVERY_NOTE).click()
  await expect(app.dialog).toContainText('A/5201')
  await expect(articuloRow(app, 'SANG')).toContainText('2 de 12,5')
  pickElsewhere(erp, 1.5)
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('Albarán de venta generado correctamente')
  const { Lineas } = erp.sent('/GenerarAlbaran')[0]!.body as ListaDeUbicacionesParaRecoleccion
  expect(Lineas?.[0]?.CantidadPosicionadaAlmacenDestino).toBe(3.5)
})

test('no delivery note is made of a list that the ERP no longer has', async ({ app, erp }) => {
  await app.open(PICKING, { barCode: ORDER })
  await button(app.screen, DELIVERY_NOTE).click()
  await expect(app.dialog).toContainText('A/5201')
  // Set only once the question is open, so that the empty list meets the read after the answer and
  // not the one before the question.
  erp.fail({ procedure: LIST, body: [], times: 1 })
  await app.answer('Continuar')
  await expectAlert(app, 'Ya no está en el ERP')
  expect(erp.sent('/GenerarAlbaran')).toEqual([])
})

test('a refusal shows that the order has been served elsewhere', async ({ app, erp }) => {
  await openShelf(app, ORDER)
  await articuloRow(app, 'SANG').click()
  const pedido = erp.datos.pedidos.find(({ Numero }) => Numero === 5201)!
  // Changed while the quantity dialog is open, so the page still takes the order for open and
  // learns otherwise from the refusal.
  pedido.EstadoPedido = 3
  await confirm(app)
  await expectAlert(app, 'A/5201 se encuentra en estado servido')
  await button(app.screen, 'Volver').click()
  await expect(app.screen).toContainText('Sin documento seleccionado')

  // Back to 1 so that the code can be read again. The same change then hits the delivery note
  // instead of a pick.
  pedido.EstadoPedido = 1
  await readWith(app, 'Leer código', ORDER)
  await expect(articuloRow(app, 'SANG')).toBeVisible()
  pedido.EstadoPedido = 3
  await button(app.screen, DELIVERY_NOTE).click()
  await app.answer('Continuar')
  await expectAlert(app, 'No se ha podido generar el albarán')
  await expectAlert(app, 'A/5201 se encuentra en estado servido')
})

test("an article's files open without selecting it, and the list is kept behind a PDF", async ({ app }) => {
  await openShelf(app, ORDER)
  await button(articuloRow(app, 'SANG'), 'Imágenes').click()
  await button(app.popup, 'Sanguinelli 5/6').click()
  // The natural width is 0 until a picture has loaded, so this tells a loaded image from a mere
  // element.
  await expect(app.popup.getByAltText('Sanguinelli 5/6')).toHaveJSProperty('naturalWidth', 520)
  await app.pressBack()
  await button(app.popup, 'Ficha de confección').click()
  await expect(app.screen.getByRole('img', { name: 'Página 1 de 1' })).toBeVisible()
  await expect(app.popup).toBeHidden()
  await app.pressBack()
  await expect(articuloRow(app, 'SANG')).toContainText('0 de 12,5')
})

async function retry({ app }: Scene) {
  await articuloRow(app, 'SANG').click()
  await app.popup.getByLabel('Cantidad').fill('4')
  await app.popup.getByLabel('Cantidad').blur()
}

testFaults('picking a part of a line', {
  path: PICK,
  async prepare(scene) {
    await openShelf(scene.app, ORDER)
    await retry(scene)
    return mainButton(scene.app, 'Confirmar')
  },
  retry,
  async comeBack(scene) {
    await openShelf(scene.app, ORDER)
    return async () => {
      await retry(scene)
      await confirm(scene.app)
    }
  },
  counts: { what: 'Sanguinelli: 4 → ' },
  // Exactly 4, as a pick booked twice would give 8.
  expectRecorded: ({ erp }) => expect(stockAt(erp, 'N-PREP', 'SANG')).toBe(4),
  expectShown: ({ app }) => expect(articuloRow(app, 'SANG')).toContainText('4 de 12,5'),
})

async function openOrder({ app }: Scene) {
  await app.open(PICKING)
  await readWith(app, 'Leer código', ORDER)
  await expect(button(app.screen, DELIVERY_NOTE)).toBeVisible()
  return async () => {
    await button(app.screen, DELIVERY_NOTE).click()
    // isVisible does not wait, so the question or the message must be there before the checks
    // below. Both may show at once, and without first() two matches would be an error.
    await expect(app.dialog.or(app.toasts.getByText('sigue en curso')).first()).toBeVisible()
    // One that still runs is asked about first, and without a network nothing is asked.
    if (await app.dialog.filter({ hasText: 'Sin confirmar' }).isVisible()) await app.answer('Cancelar')
    else if (await button(app.dialog, 'Continuar').isVisible()) await app.answer('Continuar')
  }
}

testFaults('the delivery note', {
  path: '/GenerarAlbaran',
  prepare(scene) {
    // Only here and not in openOrder, which also serves as comeBack: there it would book the 4 a
    // second time.
    pickElsewhere(scene.erp, 4)
    return openOrder(scene)
  },
  comeBack: openOrder,
  refusalText: 'No se ha podido generar el albarán de venta',
  expectRecorded: ({ erp }) => expect([estadoOf(erp), stockAt(erp, 'EST-A', 'SANG')]).toEqual([3, 6]),
  expectShown: ({ app }) => expect(app.screen).toContainText('Sin documento seleccionado'),
})
