/*
 * Tests the form that starts a pallet without an order, from its proposals and missing parts to
 * the record in the ERP. Most tests open the form on its host page and read the host's messages;
 * those that depend on batches or on the defaults of a line start from the home page. Replies are
 * held or made to fail to control what arrives while the user goes on. The last block hands the
 * same flow to testFaults.
 */
import type { Page } from '@playwright/test'
import { FAMILIAS, PRODUCTOS } from '@tillora/demo-erp/packing/seeds/articulos'
import { registroEn } from '@tillora/demo-erp/packing/buscar'
import { volcar } from '@tillora/demo-erp/packing/seeds/partidas'
import { expect, test } from '../../fixtures'
import { expectHeard } from '../../support/expectHeard'
import { testFaults } from '../../support/faultTable'
import { homePage, openAt } from '../home/homePage'
import { openForm, openFormsPage, popupForm } from './formsPage'

const GENERAR = '/GenerarPaleSinAsociarAPedidoPlanificado'
const newPallet = (page: Page) => popupForm(page, 'Nuevo palé sin pedido')

/**
 * Fills the form from a confection. The picker is a second popup over the form, with a Confirmar
 * of its own, so each press goes through the popup it belongs to.
 */
async function takeConfection(page: Page, code: string) {
  await newPallet(page).press('Confecciones')
  const picker = popupForm(page, 'Confecciones')
  await picker.popup.getByText(`${code} - `).click()
  await picker.press('Confirmar')
}

test('asks for each missing part, and starts the pallet with the family of the active batch', async ({
  page,
  app,
  erp,
}) => {
  await openFormsPage(app, erp, 15, {
    selections: { familiaArticuloSeleccionada: FAMILIAS.laneLate },
    partidasActivas: [{ Id: 1, Articulo: PRODUCTOS.laneLateCampo }],
  })
  await openForm(page, 'Nuevo')
  const form = newPallet(page)

  // The parts are asked for one at a time, in the order product, pallet type, container. Each fill
  // lets the next Confirmar get one step further.
  await form.press('Confirmar')
  await expect(app.toasts).toHaveText('Falta elegir el producto.')
  await form.fill({ Producto: 'LAN78' })
  await form.press('Confirmar')
  await expect(app.toasts).toContainText('Falta elegir el tipo de palé.')
  await form.fill({ Palé: 'EU-01' })
  await form.press('Confirmar')
  await expect(app.toasts).toContainText('Falta elegir el envase.')
  await form.fill({ Envase: 'C10' })
  await expect(form.quantity).toHaveValue('80')

  // Clearing the container and leaving the field without a new choice brings C10 back, so the form
  // is never left without it by accident.
  await form.field('Envase').press('Quitar')
  await expect(form.field('Envase').input).toBeFocused()
  await form.quantity.click()
  await expect(form.field('Envase').input).toHaveValue(/^C10 /)
  // The recorded 1234 shows that typing replaces the 80 and that the fifth digit is dropped.
  await page.keyboard.type('12345')
  await form.press('Confirmar')

  await expectHeard(page, 'generado', 'cerrar')
  // The active batch has a product of the chosen family, so the warning about missing batches must
  // not appear.
  await expect(app.toasts).not.toContainText('ninguna partida')
  expect(registroEn(erp.datos, 15)?.envasado).toMatchObject({
    Articulo: { Codigo: 'LAN78' },
    Pale: { Codigo: 'EU-01' },
    Envase: { Codigo: 'C10' },
    Marca: null,
    EnvasesPorPale: 1234,
  })
})

test('a family that has just been dumped is not said to be missing', async ({ page, app, erp }) => {
  const home = await openAt({ app, erp }, 15)
  // Written straight into the ERP's data after the page has loaded, so the form can learn of it
  // only by asking again.
  volcar(erp.datos, [11, 1191, '30001', 400, 1]) // Lemons, which the list of batches does not show yet.
  await home.tool('Nuevo').click()
  await takeConfection(page, '4105')
  await newPallet(page).press('Confirmar')
  // Anchored at the start: a warning placed before this text would fail the test.
  await expect(app.toasts).toHaveText(/^Nuevo palé de Limón/)
})

test("a harvest line proposes its farm's family and the defaults, and offers its own containers", async ({
  page,
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 41)
  await home.tool('Nuevo').click()
  const form = newPallet(page)

  await expect(form.field('Familia').input).toHaveValue(/^(LIM|NAV) /)
  await expect(form.field('Palé').input).toHaveValue(/^CA-04 /)
  await expect(form.field('Marca').input).toHaveValue(/^VEGA /)
  await form.field('Envase').press('Buscar')
  // A list of patterns fixes both the number and the order of the rows, so a third container would
  // fail.
  await expect(form.field('Envase').rows).toHaveText([/CAJ20/, /PALOT/])
})

test("a container's quantity that comes late overwrites neither a typed one nor a confection's", async ({
  page,
  app,
  erp,
}) => {
  await openFormsPage(app, erp, 15)
  await openForm(page, 'Nuevo')
  const form = newPallet(page)
  // Each key is the quantity that must survive, and its function sets that quantity while the
  // container's reply is held: 7 by hand, 70 through confection 4106.
  const meanwhile = {
    '7': async () => [await form.quantity.fill('7'), await form.quantity.press('Enter')],
    '70': () => takeConfection(page, '4106'),
  }

  for (const [quantity, setQuantity] of Object.entries(meanwhile)) {
    const release = erp.hold({ path: '/DatosComplementariosEntidad', times: 1 })
    await form.fill({ Envase: 'M11' })
    await setQuantity()
    // Starts listening before the release; otherwise the reply could finish unnoticed and the wait
    // would hang.
    const reply = page.waitForEvent('requestfinished', request =>
      request.url().includes('DatosComplementarios'),
    )
    release()
    await reply
    // Another complete field choice after the reply gives the page time to apply a late quantity.
    // Without it, the next check could pass too early.
    await form.fill({ Marca: 'SOL' })
    await expect(form.quantity).toHaveValue(quantity)
  }
})

test("waits for the container's own quantity, or asks again for it", async ({ page, app, erp }) => {
  await openFormsPage(app, erp, 15)
  await openForm(page, 'Nuevo')
  const form = newPallet(page)
  await takeConfection(page, '4105')
  // Only the first request is held, and it will end in a 500. "generado" is heard before
  // release(), so the 64 must come from a second request and not from this one. The confection's
  // 80 must not be recorded for M11.
  const release = erp.hold({ path: '/DatosComplementariosEntidad', status: 500, times: 1 })
  await form.fill({ Envase: 'M11' })
  await form.press('Confirmar')
  await expectHeard(page, 'generado', 'cerrar')
  release()
  expect(registroEn(erp.datos, 15)?.envasado).toMatchObject({
    Envase: { Codigo: 'M11' },
    EnvasesPorPale: 64,
  })
})

test('goes without the data of a container for which the ERP refuses them', async ({ page, app, erp }) => {
  await openFormsPage(app, erp, 15)
  await openForm(page, 'Nuevo')
  const form = newPallet(page)
  await takeConfection(page, '4105')
  // Read before the container changes: with no data for M11, this quantity has to stay and be
  // recorded.
  const EnvasesPorPale = Number(await form.quantity.inputValue())
  // Without times, so asking again at Confirmar is refused too.
  erp.fail({ path: '/DatosComplementariosEntidad', refusal: 'No tiene datos.' })
  await form.fill({ Envase: 'M11' })
  await form.press('Confirmar')
  await expectHeard(page, 'generado', 'cerrar')
  expect(registroEn(erp.datos, 15)?.envasado).toMatchObject({ Envase: { Codigo: 'M11' }, EnvasesPorPale })
})

test('keeps the choices through failures, and never asks for two pallets at once', async ({
  page,
  app,
  erp,
}) => {
  await openFormsPage(app, erp, 15)
  await openForm(page, 'Nuevo')
  const form = newPallet(page)
  await takeConfection(page, '4105')

  erp.fail({ path: GENERAR, times: 1, body: { Valor: false, Mensaje: 'Punto parado' } })
  await form.press('Confirmar')
  // One toast text carries three parts in this order: the missing batch, the ERP's reason and the
  // general failure.
  await expect(app.toasts).toContainText(/ninguna partida.*Punto parado.*No se ha podido generar/)

  erp.fail({ path: GENERAR, times: 1, status: 500 })
  await form.press('Confirmar')
  await app.answer()
  await expectHeard(page, 'reload', 'reload')

  // The read made before sending fails this time, so the pallet is never requested: the count
  // below stays at 2, from the refusal and the 500.
  erp.fail({ path: '/UltimosPalesConfeccionadosYEnConfeccion', times: 1, status: 500 })
  await form.press('Confirmar')
  await expect(app.dialog).toContainText('No se ha enviado')
  await app.answer()
  await expectHeard(page, 'reload')
  expect(erp.sent(GENERAR)).toHaveLength(2)

  const release = erp.hold({ path: GENERAR })
  await form.press('Confirmar')
  await expect.poll(() => erp.sent(GENERAR)).toHaveLength(3) // The check before it has a preloader too.
  await app.pressBack()
  // Going back has not closed the popup while the request is pending, and a second Confirmar gets
  // only a notice. The count stays at 3 after the release.
  await form.press('Confirmar')
  await expect(app.toasts).toContainText('sigue en curso')
  release()

  await expectHeard(page, 'generado', 'cerrar')
  expect(erp.sent(GENERAR)).toHaveLength(3)
  expect(registroEn(erp.datos, 15)?.envasado).toMatchObject({ Marca: { Codigo: 'VEGA' }, EnvasesPorPale: 80 })
})

testFaults('pallet without order', {
  path: GENERAR,
  refreshMs: 30_000,
  // Goes as far as the last step and returns the Confirmar button without pressing it.
  async prepare(scene) {
    await (await openAt(scene, 15)).tool('Nuevo').click()
    await takeConfection(scene.page, '4105')
    return newPallet(scene.page).popup.getByRole('button', { name: 'Confirmar' })
  },
  comeBack: async scene => (await openAt(scene, 15)).tool('Nuevo'),
  // LIM34 is the product that confection 4105 brings. With no open record the value is undefined
  // and the check fails.
  expectRecorded: ({ erp }) => expect(registroEn(erp.datos, 15)?.envasado.Articulo.Codigo).toBe('LIM34'),
  expectShown: scene => expect(homePage(scene).inProgress).toContainText('Limón Verna'),
})
