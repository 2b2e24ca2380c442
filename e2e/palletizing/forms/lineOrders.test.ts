/*
 * Tests the popup of planned sales orders on the forms host page: which order it hands over when
 * it closes, and how it presents an empty list and a refusal. The host's messages, read with
 * expectHeard, show the result of each closing.
 */
import { expect, test } from '../../fixtures'
import { expectHeard } from '../../support/expectHeard'
import { openForm, openFormsPage, popupForm } from './formsPage'

const TITLE = 'Pedidos de venta disponibles'
const PEDIDOS = '/PedidosPlanificadosLineaDeProduccion'

test('hands over the highlighted order, and none from an earlier opening', async ({ page, app, erp }) => {
  await openFormsPage(app, erp, 51, {
    selections: { pedidoPlanificadoSeleccionado: { IdLineaPedidoVenta: 9 } },
  })
  const form = popupForm(page, TITLE)
  const cards = form.popup.getByRole('article')

  // One page serves all four rounds, so a highlight that survived closing would show in the next.
  // Tapping 0 then 1 hands over 512, from the second card; tapping 0 twice removes the highlight
  // and gives undefined. Cancelar closes without "establecido".
  for (const [taps, button, heard] of [
    [[0, 1], 'Confirmar', ['establecido', 'cerrar 512']],
    [[], 'Confirmar', ['establecido', 'cerrar undefined']],
    [[0, 0], 'Confirmar', ['establecido', 'cerrar undefined']],
    [[0], 'Cancelar', ['cerrar undefined']],
  ] as const) {
    await openForm(page, 'Pedidos')
    await expect(form.popup).toContainText('Punto 1')
    await expect(cards.first()).toContainText(/3\.666,08.*916,52/s) // Four pallets, and one.
    for (const card of taps) await cards.nth(card).click()
    await form.press(button)
    await expectHeard(page, ...heard)
  }
})

test('tells an empty line from a refusal, which can be tried again', async ({ page, app, erp }) => {
  await openFormsPage(app, erp, 51)
  const form = popupForm(page, TITLE)

  // The list travels as JSON text inside Mensaje, so "[]" is a successful reply with no orders.
  erp.fail({ path: PEDIDOS, times: 1, body: { Valor: true, Mensaje: '[]' } })
  await openForm(page, 'Pedidos')
  await expect(form.popup).toContainText('No hay pedidos planificados')
  await app.pressBack()

  // No times limit here: the refusal lasts until erp.mend(), which must therefore come before
  // "Reintentar".
  erp.fail({ path: PEDIDOS, body: { Valor: false, Mensaje: 'Línea parada' } })
  await openForm(page, 'Pedidos')
  await expect(app.toasts).toContainText('Línea parada')
  await expect(form.popup).not.toContainText('No hay pedidos planificados')
  await expect(form.popup.getByRole('progressbar')).toHaveCount(0)
  erp.mend()
  await form.press('Reintentar')
  await expect(form.popup.getByRole('article').first()).toBeVisible()
})
