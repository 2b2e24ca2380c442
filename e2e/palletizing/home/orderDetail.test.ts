import { lineaPedidoDe } from '@tillora/demo-erp/packing/buscar'
import { expect, test } from '../../fixtures'
import { openAt } from './homePage'

const AUXILIARY = '/DatosAuxiliaresXLineaPedidoVenta'
const params = { mostrarDatosAuxiliaresLineaPedidoVenta: true, DatosComplementariosAObtener: 'CERT' }

test('shows the order line and its attachments, and other data only where the ERP is set to', async ({
  app,
  erp,
}) => {
  // The remark is stored as HTML; the popup must show its words without the tags and with a space
  // between the two blocks.
  lineaPedidoDe(erp.datos, 111).observaciones.pedido = '<b>Frágil</b><div>Etiqueta azul</div>'
  const home = await openAt({ app, erp }, 11)
  const open = () => home.cards.first().getByRole('button', { name: 'Detalle' }).click()
  await open()
  // The s flag lets the dots pass line breaks, so this checks the order of the parts as well as
  // their presence.
  await expect(app.popup).toContainText(
    /A-2184.*Ubicación.*77841.*L-0111.*Cantoneras.*Frigorífico.*Ficha de confección/s,
  )
  await expect(app.popup).toContainText('Frágil Etiqueta azul')
  await expect(app.popup).not.toContainText(/Entrega|Tratamiento|Certificación|Solucionar/)
  await app.pressBack()

  // The same page goes on with new parameters, so the detail must heed them at its next opening.
  await app.setParams(params)
  await open()
  await expect(app.popup).toContainText(/TratamientoCera vegetalOrigen.*77841.*Producción integrada/s)
})

test('a PDF attachment is not hidden by the detail, and back leads to the point and its selected order', async ({
  page,
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 11)
  await home.cards.first().getByRole('button', { name: 'Detalle' }).click()
  await app.popup.getByText('Ficha de confección').click()
  await expect(page.getByRole('img', { name: 'Página 1 de 1' })).toBeVisible()
  // A popup or backdrop left open would lie over the PDF although its image counts as visible.
  await expect(page.locator('.popup.modal-in, .popup-backdrop.backdrop-in')).toHaveCount(0)

  await app.pressBack()
  await home.settled()
  await expect(home.cards.first()).toHaveAttribute('aria-current', 'true')
  const ficha = erp.datos.adjuntos.find(({ Texto }) => Texto === 'Ficha de confección')!
  // The second opening must show the new name, which proves that the attachments are not kept from
  // the first.
  ficha.Texto = 'Ficha corregida' // By the office, meanwhile.
  await home.cards.first().getByRole('button', { name: 'Detalle' }).click()
  await expect(app.popup).toContainText('Ficha corregida')
})

test("one order's late data never show under another; a refusal is silent, no reply is told", async ({
  page,
  app,
  erp,
}) => {
  app.preset({ params })
  const home = await openAt({ app, erp }, 11)
  const open = (place: number) => home.cards.nth(place).getByRole('button', { name: 'Detalle' }).click()
  const release = erp.hold({ path: AUXILIARY, times: 1 })
  await open(0)
  await expect(app.popup).toContainText('Ficha de confección')
  await app.pressBack()

  erp.fail({ path: AUXILIARY, times: 1, body: { Valor: false, Mensaje: 'Sin datos' } })
  await open(1)
  await expect(app.popup).toContainText('Convencional')
  // Listened for before the release, or the request could end unnoticed. Without waiting for it,
  // the check below could pass before the late data arrive.
  const late = page.waitForEvent('requestfinished', request =>
    request.url().includes('idLineaPedidoVenta=111'),
  )
  release()
  await late
  await expect(app.popup.getByRole('progressbar')).toHaveCount(0)
  await expect(app.popup).not.toContainText(/Tratamiento|Ficha de confección/)
  await expect(page.getByText('Sin datos', { exact: true })).toBeHidden()
  await app.pressBack()

  // Unlike the refusal above, which stays off the screen, a status of 500 has to be told.
  erp.fail({ path: AUXILIARY, status: 500 })
  await open(1)
  await expect(app.toasts).toContainText('ha respondido con un error')
})
