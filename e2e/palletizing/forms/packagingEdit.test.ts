/*
 * Tests the popup that edits the packaging of a pallet or an output, and the confections picker
 * opened from it. openEditor seeds the host with the open record and the order of point 12, so
 * each test starts from CLV1X in C10 with 96 containers. What counts is the agreement of three
 * things: the request sent, the ERP's record and the messages the host hears. The describe block
 * covers how the picker lists, filters and ticks confections before they fill the form.
 */
import type { Page } from '@playwright/test'
import { lineaPedidoDe, registroAbierto } from '@tillora/demo-erp/packing/buscar'
import { expect, test, type App, type Erp } from '../../fixtures'
import { expectHeard } from '../../support/expectHeard'
import { openForm, openFormsPage, popupForm } from './formsPage'

const MODIFICAR = '/ModificarDatosEnvasadoEnElementoDeProduccion'

/** Point 12 packs Clemenvilla for Grünhof. */
async function openEditor(page: Page, app: App, erp: Erp, selections = {}, editor = {}) {
  await openFormsPage(app, erp, 12, {
    editor,
    selections: {
      tipoEnvasadoElementoProduccionSeleccionado: registroAbierto(erp.datos, 12).envasado,
      pedidoPlanificadoSeleccionado: { IdPedidoVenta: lineaPedidoDe(erp.datos, 121).PedidoVenta.Id },
      ...selections,
    },
  })
  await openForm(page, 'Editar')
  return popupForm(page, 'Editar envasado')
}

test('hands over what was sent, once, whatever is typed while the ERP thinks', async ({ page, app, erp }) => {
  const form = await openEditor(page, app, erp)
  await expect(form.field('Familia').input).toHaveValue(/^CLV /)
  await expect(form.quantity).toHaveValue('96')
  await form.field('Producto').press('Quitar')
  await form.field('Producto').press('Buscar')
  await expect(form.field('Producto').rows).toHaveText([/CLV1X/, /CLVC/])
  await form.field('Producto').rows.last().click()
  await form.fill({ Envase: 'M11' })
  // The new container brings its own quantity, 64 in place of 96. Waiting for it here makes sure
  // that 64 is what gets sent.
  await expect(form.quantity).toHaveValue('64')

  const release = erp.hold({ path: MODIFICAR })
  await form.press('Confirmar')
  // dispatchEvent skips Playwright's checks that a button can be clicked, so the second click
  // reaches it even when it is disabled. One request must still be all that is sent.
  await form.popup.getByRole('button', { name: 'Guardando' }).dispatchEvent('click')
  // Changes the form while the request is held. The message below still says 64: it reports what
  // was sent, not what the form shows by then.
  await form.press('Aumentar')
  release()

  await expectHeard(page, 'actualizado CLVC M11 64', 'cerrar')
  expect(erp.sent(MODIFICAR)).toHaveLength(1)
  expect(registroAbierto(erp.datos, 12).envasado).toMatchObject({
    Envase: { Codigo: 'M11' },
    EnvasesPorPale: 64,
  })
  await expect(page.getByLabel('Envasado', { exact: true })).toBeEmpty()
})

test('stays until the ERP has accepted the change, and says why it has not', async ({ page, app, erp }) => {
  const form = await openEditor(page, app, erp)
  await form.field('Palé').press('Quitar')
  await form.press('Confirmar')
  await expect(app.toasts).toContainText('Falta elegir el tipo de palé.')
  await form.fill({ Palé: 'EU-01' })
  // Typed after the pallet type is chosen, and expected to outlive both failures below.
  await form.quantity.fill('48')

  erp.fail({ path: MODIFICAR, times: 1, body: { Valor: false, Mensaje: 'Envase bloqueado' } })
  await form.press('Confirmar')
  await expect(app.toasts).toContainText('Envase bloqueado')
  erp.fail({ path: MODIFICAR, times: 1, status: 500 })
  await form.press('Confirmar')
  await app.answer()

  await form.press('Confirmar')
  // The two failed attempts leave a "reload" each; the third sends the same choices and closes the
  // form.
  await expectHeard(page, 'reload', 'reload', 'actualizado CLV1X C10 48', 'cerrar')
})

test('a change that is accepted after closing makes the host reload', async ({ page, app, erp }) => {
  const form = await openEditor(page, app, erp)
  const release = erp.hold({ path: MODIFICAR })
  await form.press('Confirmar')
  // Here going back does close the form with its request pending, and the form is opened anew
  // before the reply comes.
  await app.pressBack()
  await openForm(page, 'Editar')
  release()

  // The late acceptance belongs to the closed form, so the host hears "reload" and no "cerrar",
  // which would have shut the new popup.
  await expectHeard(page, 'reload')
  await expect(form.popup).toBeVisible()
})

test('edits an output without showing its quantity', async ({ page, app, erp }) => {
  const form = await openEditor(
    page,
    app,
    erp,
    {},
    {
      tipoDeElementoEdicion: 'SalidaProduccion',
      elementoProduccion: { Id: 7 },
      elementosOcultar: ['cantidadEnvasesPorPale'],
    },
  )
  await form.field('Marca').press('Quitar')
  await expect(form.quantity).toHaveCount(0)
  await form.press('Confirmar')

  // Polls because the list is empty until the request is sent. A cleared brand travels as 0, and
  // the hidden quantity is still sent with the record's 96.
  await expect
    .poll(() => erp.sent(MODIFICAR)[0]?.query)
    .toMatchObject({
      idElemento: '7',
      tipoElemento: 'SalidaProduccion',
      idMarca: '0',
      cantidadEnvasesPorPalet: '96',
    })
})

test.describe('the confections', () => {
  const confections = (page: Page) => {
    const picker = popupForm(page, 'Confecciones')
    return {
      ...picker,
      rows: picker.popup.locator('.check-row'),
      ticked: picker.popup.getByRole('checkbox', { checked: true }),
    }
  }

  test("are the order's customer's, can be narrowed, and fill the form", async ({ page, app, erp }) => {
    const form = await openEditor(page, app, erp)
    await form.press('Confecciones')
    const picker = confections(page)
    await expect(picker.field('Cliente').input).toHaveValue('Grünhof Handels GmbH')
    await expect(picker.rows).toHaveText([/4103/])

    await picker.popup.getByText('Incluir genéricas').click()
    // The generic confections come before the customer's 4103, which stays last; the clicks on
    // first() and last() below rely on this order.
    await expect(picker.rows).toHaveText([/4105/, /4106/, /4201/, /4103/])
    const header = picker.popup.getByRole('button', { name: 'Confección Generérica' })
    // The group's header folds its three rows away, and a second click brings them back.
    await header.click()
    await expect(picker.rows).toHaveText([/4103/])
    await header.click()
    await expect(picker.rows).toHaveText([/4105/, /4106/, /4201/, /4103/])
    await picker.rows.first().click()
    // Ticking the last row takes the tick from the first, as the single name below proves.
    await picker.rows.last().getByRole('checkbox').click()
    await expect(picker.ticked).toHaveAccessibleName(/4103/)
    await picker.fill({ Envase: 'C10' })
    await expect(picker.rows).toHaveText([/4105/, /4103/])
    // 4103 is still listed after the filter, yet its tick is gone: a new filter starts the choice
    // afresh.
    await expect(picker.ticked).toHaveCount(0)

    // Without a customer only the generic rows remain, and the container filter is emptied as
    // well, or 4106 and 4201 would stay hidden.
    await picker.field('Cliente').press('Quitar')
    await expect(picker.rows).toHaveText([/4105/, /4106/, /4201/])
    await expect(picker.field('Envase').input).toHaveValue('')
    await picker.rows.last().click()
    await picker.press('Confirmar')
    // The last row is now 4201, which replaces even the family: CLV becomes LAN, and the sent data
    // become LAN45 in M11 with 6.
    await expect(form.field('Familia').input).toHaveValue(/^LAN /)
    await form.press('Confirmar')
    await expectHeard(page, 'actualizado LAN45 M11 6', 'cerrar')
  })

  test("of one customer never stay under another's name", async ({ page, app, erp }) => {
    const form = await openEditor(page, app, erp, { edicionPaleSinPedido: true })
    await form.press('Confecciones')
    const picker = confections(page)
    await expect(picker.rows).toHaveCount(3)
    // Read once, without retries, so it must follow the wait for the three rows. Without an order,
    // no customer is looked up.
    expect(erp.sent('LeerClienteXPedidoVenta')).toEqual([])

    erp.fail({ procedure: 'ConfeccionesXClientes', status: 500 })
    await picker.field('Cliente').pick('Duart')
    await expect(app.toasts).toContainText('ha respondido con un error')
    // The three earlier rows must go although the new list failed to load; left in place, they
    // would pass for those of Duart.
    await expect(picker.rows).toHaveCount(0)
  })
})
