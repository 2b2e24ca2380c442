/*
 * Feeds scans to three warehouse pages and checks where each one ends up: in the list, in the
 * search field of an open popup, or in a toast that refuses it. To create overlaps, a test holds
 * an ERP procedure with erp.hold, scans again while the answer is outstanding, and then calls the
 * returned function to let the answer through. The steps of a test build on each other, because
 * list, popup and chosen destination carry over from one scan to the next.
 */
import { expect, test, type App } from '../fixtures'
import { button } from '../support/buttons'
import { searchField } from '../support/searchField'
import { articuloRow, enterCode, mainButton, MOVES, PICKING, PUT_AWAY } from './warehousePage'

const UNITS = 'APPTRAZABILIDAD_ArticulosNumerosSerie'
const LOCATION = 'APPTILLORA_Ubicaciones'
const ORDER = '1001000032010'
const RECEIPT = '1000900520010'
/**
 * Yields a 20-digit code: '52001' becomes 00384123450000052001. The page lists the pallet under
 * the short serial, which is what `listed` looks for.
 */
const labelOf = (serie: string) => `003841234500000${serie}`
const listed = (app: App, serie: string) => button(app.screen, `Unidad logística: ${serie}`)

test('pallets and their destination are scanned without a tap, faster than the ERP answers', async ({
  app,
  erp,
}) => {
  await app.open(MOVES)
  // Holds one call, so the second label arrives while the first pallet is still being looked up.
  // Neither may get lost.
  const release = erp.hold({ procedure: UNITS, times: 1 })
  await app.scan(labelOf('52001'))
  await app.scan(labelOf('52002'))
  release()
  await expect(listed(app, '52001')).toBeVisible()
  await expect(listed(app, '52002')).toBeVisible()
  const pallet = app.screen.locator('.check-row', { hasText: 'EU-01' }).getByRole('checkbox')
  await pallet.click()
  await app.scan(labelOf('52003'))
  await expect(listed(app, '52003')).toBeVisible()
  await app.answer('Continuar')
  // The tick was set before 52003 was read; going back to 52002 has to show it still set.
  await listed(app, '52002').click()
  await expect(pallet).toBeChecked()

  await button(app.screen, 'Leer un código').click()
  await app.popup.getByRole('radio', { name: 'Número de serie' }).click()
  await enterCode(app, '52005')
  await expect(listed(app, '52005')).toBeVisible()
  await button(app.screen, 'Leer un código').click()
  await expect(app.popup.getByRole('radio', { name: 'Código de barras' })).toBeChecked()
  await app.pressBack()

  await button(app.screen, 'Mover').click()
  const destination = searchField(app.popup, 'Ubicación')
  await app.scan('3000052002')
  await expect(destination.input).toHaveValue(/^EST-A/)
  await app.scan('3000052003')
  await expect(destination.input).toHaveValue(/^EST-B/)
  // An unknown code is reported, but it must not clear or replace the location found before.
  await app.scan('3000099999')
  await expect(app.toasts).toContainText('No se han encontrado resultados')
  await expect(destination.input).toHaveValue(/^EST-B/)

  const find = erp.hold({ procedure: 'APPTILLORA_UbicacionesXIdGrupoEmpresarialXAlmacen', times: 1 })
  await app.scan('3000052002')
  await expect(app.preloader).toBeVisible()
  // Back removes the preloader and leaves the popup open, so Aceptar can be pressed with the
  // search still running. It must then refuse the unresolved code instead of accepting the earlier
  // EST-B, and the late answer still fills the field.
  await app.pressBack()
  await mainButton(app, 'Aceptar').click()
  await expect(app.toasts).toContainText('«3000052002» no está elegido')
  find()
  await expect(destination.input).toHaveValue(/^EST-A/)
  await app.pressBack()

  await app.screen.getByRole('radio', { name: 'Artículo' }).click()
  // Cancelling keeps Unidad, so tapping Unidad again is no change and raises no question.
  await app.answer('Cancelar')
  await app.screen.getByRole('radio', { name: 'Unidad' }).click()
  await expect(app.dialog).toBeHidden()
  await app.screen.getByRole('radio', { name: 'Artículo' }).click()
  await app.answer('Continuar')
  await app.scan('8400000052003')
  await expect(app.screen.locator('.check-row', { hasText: 'CINTA' })).toBeVisible()
})

test('a document, its location, an article and the destination are scanned one after the other', async ({
  page,
  app,
  erp,
}) => {
  // Has to come before the page opens, so that the page's timers run on the controlled clock and
  // fastForward can spend eleven seconds at once.
  await page.clock.install()
  await app.open(PICKING)
  const release = erp.hold({ procedure: 'APPTILLORA_PedidosVenta', times: 1 })
  await app.scan(ORDER)
  await app.scan('3000052003')
  await page.clock.fastForward(11_000) // However slow, it is not the location's turn before.
  release()
  await expect(app.screen).toContainText('EST-B - Estantería B')

  await app.scan('8400000052002')
  await expect(app.popup).toContainText('Sanguinelli')
  const destination = searchField(app.popup, 'Seleccione la ubicación destino de la mercancía')
  await expect(destination.input).toHaveValue(/^N-PREP/)
  await app.scan('3000052002')
  await expect(destination.input).toHaveValue(/^EST-A/)
  await app.pressBack()

  await app.scan('8400000052005')
  const serial = searchField(app.popup, 'Seleccione el número de serie')
  // TG-10 is merely the beginning of TG-101. A scan has to match a whole serial number, so this
  // one finds nothing.
  await app.scan('TG-10')
  await expect(app.toasts).toContainText('No se han encontrado resultados')
  await app.scan('TG-101')
  await expect(serial.input).toHaveValue('TG-101')
  // The popup has two search fields; a location code goes to the destination and leaves the serial
  // number alone.
  await app.scan('3000052002')
  await expect(destination.input).toHaveValue(/^EST-A/)
  await expect(serial.input).toHaveValue('TG-101')
  await app.pressBack()

  await button(app.screen, 'Volver').click()
  await app.scan('1001000032020')
  await app.answer('Continuar')
  await expect(app.screen).toContainText('A/5202')
})

test('what is scanned for a page that opens meanwhile is refused aloud, and taken there', async ({
  app,
  erp,
}) => {
  await app.open(PUT_AWAY)
  await app.scan(RECEIPT)
  await expect(app.screen).toContainText('AC/318')
  // Keeps the location's page from opening, so the article is scanned too early. That scan is
  // refused with its code in the toast, not stored for later, and has to be repeated.
  const release = erp.hold({ procedure: LOCATION, times: 1 })
  await app.scan('3000052002')
  await app.scan('8400000052003')
  release()
  await expect(app.toasts).toContainText('8400000052003. Vuelva a leer')
  await app.scan('8400000052003')
  await expect(app.popup).toContainText('Rollo de cinta')
  await app.scan('8400000052004')
  await expect(app.toasts).toContainText('Cierre antes esta ventana')
  await app.pressBack()

  await button(app.screen, 'Volver').click()
  await button(app.screen, 'Abrir Estantería B').click()
  await button(app.screen, 'Añadir').click()
  await app.scan('8400000052003')
  await expect(searchField(app.popup, '¿Qué artículo desea añadir?').input).toHaveValue(/^CINTA/)
  await app.scan('99999999')
  await expect(app.toasts).toContainText('No se han encontrado resultados')
  await expect(searchField(app.popup, '¿Qué artículo desea añadir?').input).toHaveValue(/^CINTA/)
  await expect(articuloRow(app, 'TERMO')).toBeAttached()
  await app.pressBack()

  await app.scan('8400000052005')
  for (const serial of ['TG-201', 'TG-202']) {
    await app.scan(serial)
    await expect(searchField(app.popup, '¿Qué número de serie desea ubicar?').input).toHaveValue(serial)
  }
})
