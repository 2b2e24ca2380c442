/*
 * Runs one check over six forms: text typed into a search field but not searched must stop the
 * form from being sent. PLACES is keyed by the request path that sending would call, and each
 * entry opens its screen, fills it in and returns the final tap without making it. The loop at the
 * end makes that tap, then looks for the refusal in a toast and at the field, and for an empty
 * list of requests to the path.
 */
import { FAMILIAS } from '@tillora/demo-erp/packing/seeds/articulos'

import { auction } from '../auctions/auctionPage'
import { expeditionPages } from '../expeditions/expeditionPages'
import { expect, test, type Scene } from '../fixtures'
import { openOutputs } from '../linePlanning/linePlanningPages'
import { openForm, openFormsPage, popupForm } from '../palletizing/forms/formsPage'
import { massPage } from '../presence/presencePages'
import { searchField } from '../support/searchField'

/** Each fills a form in, but types into one field without searching, and gives the tap that would send it. */
const PLACES: Record<string, (scene: Scene) => Promise<() => Promise<void>>> = {
  async '/Guardar'(scene) {
    const at = expeditionPages(scene)
    await at.openOrden(122, 'Cargas pendientes')
    await at.option('Editar orden')
    const carrier = searchField(scene.app.screen, 'Transportista')
    // Whatever was chosen goes first; 'Bellver' then stands as bare text, since fill does not
    // press 'Buscar'.
    await carrier.press('Quitar')
    await carrier.input.fill('Bellver')
    return () => at.button('Guardar').click()
  },
  async '/OrderLine'({ page, app }) {
    const at = auction({ page, app })
    await at.openPartidas('Ortega, S.A. Precio 58')
    await at.button('Opciones').click()
    await at.option('Línea de pedido').click()
    await at.button('Crear línea nueva').click()
    const weight = app.screen.getByRole('textbox', { name: 'Peso neto' })
    // Waits until the form has filled the container in by itself, so that the refusal can be put
    // down to 'Pedido'.
    await expect(searchField(app.screen, 'Envase *').input).toHaveValue(/CAJ20/)
    await weight.fill('2280')
    await searchField(app.screen, 'Pedido').input.fill('5001')
    return () => at.button('Guardar').click()
  },
  async '/LineaProduccionArticuloUtilizado'({ app }) {
    await app.open('/production/traceability/frmKiloRecord')
    await searchField(app.screen, 'Línea de producción').search('Exprimidora')
    await searchField(app.screen, 'Artículo').search('POMG')
    // The article must have arrived as a record before the lot is typed, or two fields would be
    // unresolved at the tap.
    await expect(searchField(app.screen, 'Artículo').input).toHaveValue(/Pomelo/)
    await searchField(app.screen, 'Partida').input.fill('1196')
    return () => app.screen.getByRole('button', { name: 'Crear orden' }).click()
  },
  async '/GenerarPaleSinAsociarAPedidoPlanificado'({ page, app, erp }) {
    await openFormsPage(app, erp, 15, { selections: { familiaArticuloSeleccionada: FAMILIAS.laneLate } })
    await openForm(page, 'Nuevo')
    const form = popupForm(page, 'Nuevo palé sin pedido')
    await form.field('Producto').pick('LAN78')
    await form.fill({ Palé: 'EU-01', Envase: 'C10' })
    // Unlike the product above, which is picked, this goes straight into the input and chooses
    // nothing.
    await form.field('Marca').input.fill('Vega')
    return () => form.press('Confirmar')
  },
  // Emptied, this field still stands for the container before.
  async '/ModificarDatosEnvasadoEnElementoDeProduccion'(scene) {
    const { salida } = await openOutputs(scene)
    await salida(1).getByRole('button', { name: 'Editar' }).click()
    const envase = searchField(scene.app.popup, 'Envase')
    await envase.press('Quitar')
    await envase.input.fill('C10')
    return () => scene.app.popup.getByRole('button', { name: 'Confirmar' }).click()
  },
  async '/Marcajes'(scene) {
    const mass = massPage(scene)
    await mass.open()
    await mass.read('54007')
    // One row shows that 54007 was taken, which leaves 54008 as the unresolved text.
    await expect(mass.rows).toHaveCount(1)
    await mass.chooseActivity('MON')
    await scene.page.getByRole('textbox', { name: 'Buscar trabajador' }).fill('54008')
    return () => mass.generate.click()
  },
}

for (const [path, enter] of Object.entries(PLACES))
  test(`what was typed and not searched is refused at its field, and not left out of ${path}`, async ({
    page,
    app,
    erp,
  }) => {
    const send = await enter({ page, app, erp })
    await send()
    await expect(app.toasts).toContainText('no está elegido')
    await expect(page.locator('.has-error .reason:visible')).toHaveText(/no está elegido/)
    // Read after the refusal has shown, because this expect does not wait and would pass too early
    // on an empty list.
    expect(erp.sent(path)).toEqual([])
  })
