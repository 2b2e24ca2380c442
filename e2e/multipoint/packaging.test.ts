/*
 * Checks how a point gets its packaging, by hand, from an order or from a template, and what that
 * means for the goods on it. Goods are counted in containers, and the kilos per container come
 * from a capacity request that the tests let fail, hold back or answer themselves. Several
 * expected weights tell packagings apart: Lane Late has 12.5 kg a container at P10 from its
 * template, but 12.3 from order 2184. Held requests show what the user can do before a reply and
 * which reply counts in the end.
 */
import { lineaPedidoDe } from '@tillora/demo-erp/packing/buscar'
import { expect, test } from '../fixtures'
import { searchField } from '../support/searchField'
import { CAPACITY, FINISH, openMultipoint } from './multipointPage'

const TEMPLATES = '/PlantillasDeTipoEnvasadoParaPuntosDePaletizado'

test('the editor opens for a point without packaging, and wants pallet, product and container', async ({
  page,
  app,
  erp,
}) => {
  const multi = await openMultipoint({ page, app, erp })
  await multi.p10.calculator.click()
  await expect(app.toasts).toContainText('Indique primero qué se envasa')
  // Each round confirms too early, reads which field is wanted and fills it in. The rows must keep
  // this order, because one missing field is named at a time.
  for (const [missing, field, code] of [
    ['un tipo de palé', 'Palé', 'EU-01'],
    ['un producto', 'Producto', 'LAN45'],
    ['un tipo de envase.', 'Envase', 'M11'],
  ] as const) {
    await multi.inPopup('Confirmar').click()
    await expect(app.toasts).toContainText(`Es necesario establecer ${missing}`)
    await searchField(app.popup, field).pick(code)
  }
  await multi.confirmPopup()
  await multi.p10.button('Aumentar').click()
  // One container of LAN45 in M11 at 12.5 kg.
  await multi.p10.expectTotals(1, '12,50')
  await expect(multi.p10.card).not.toContainText('UBICACIÓN MOD')
})

// Runs the same steps with the parameter off and on; it decides whether the packaging goes
// together with the order.
for (const restoring of [false, true])
  test(`an order brings its own kilos; without it the packaging ${restoring ? 'goes' : 'stays'}`, async ({
    page,
    app,
    erp,
  }) => {
    app.preset({ params: { RestaurarTipoEnvasadoPaletizadoMultiple: restoring } })
    const multi = await openMultipoint({ page, app, erp })
    const { p10, p9 } = multi
    await p10.takeOrder('2184')
    await p10.fillUpTo(3)
    // 3 × 12.3 kg from the order. The template's 12.5 kg would have given 37,50.
    await p10.expectTotals(3, '36,90')

    // The neighbouring point must know nothing of P10's order or product.
    await p9.button('Envasado').click()
    await expect(app.popup).toContainText('Sin pedido')
    await expect(searchField(app.popup, 'Producto').input).toHaveValue('')
    await app.pressBack()

    // The first round takes the order off but cancels the editor, so the second still finds 2184
    // on the card. The second round confirms, and then it is gone.
    for (const close of [() => multi.inPopup('Cancelar').click(), multi.confirmPopup]) {
      await expect(p10.card).toContainText('2184')
      await p10.button('Envasado').click()
      await multi.inPopup('Desasociar pedido').click()
      await close()
    }
    await expect(p10.card).not.toContainText('2184')
    await expect(p10.card).toContainText(restoring ? 'Sin envasado' : 'Caja de madera')
    // Goods that are already on the pallet keep their kilos, even if the point has lost its
    // packaging.
    await p10.expectTotals(3, '36,90')
  })

test("an order's composed article names no other product on the card, and an unnamed customer no null", async ({
  page,
  app,
  erp,
}) => {
  const linea = lineaPedidoDe(erp.datos, 611)
  // Builds new objects rather than changing the article in place, as other records may refer to
  // the same one. This has to happen before the page fetches the orders.
  const Componente = { ...linea.envasado.Articulo, Nombre: 'Componente', TipoArticulo: 'Producto' as const }
  const Articulo = { ...Componente, Id: 990, Nombre: 'Malla', Composicion: { Componentes: [{ Componente }] } }
  linea.envasado = { ...linea.envasado, Articulo }
  await page.route('**/PedidosPlanificados*', async route => {
    const response = await route.fetch()
    // The orders arrive as JSON inside a JSON string, hence the escaped quotes in the pattern:
    // \"NombreCliente\":\"X\" becomes \"NombreCliente\":null and the rest of the reply stays real.
    const body = (await response.text()).replace(/(NombreCliente\\":)\\".*?\\"/g, '$1null')
    await route.fulfill({ response, body })
  })
  const { p10 } = await openMultipoint({ page, app, erp })
  await p10.takeOrder('2184')
  await expect(p10.card).toContainText('2184')
  await expect(p10.card).not.toContainText(/null|Componente/)
})

test('without kilos per container the points get no packaging; a refusal counts as 1', async ({
  page,
  app,
  erp,
}) => {
  const multi = await openMultipoint({ page, app, erp })
  // Three failures, one for the capacity request of each point.
  erp.fail({ path: CAPACITY, status: 500, times: 3 })
  await multi.applyTemplates()
  await app.answer()
  // A single answer has to do for the three failures; a second dialog would still be open here.
  await expect(app.dialog).toBeHidden()
  await expect(multi.cards.filter({ hasText: 'Sin envasado' })).toHaveCount(3)

  // The 7 in the message of a refusal must not be read as kilos: two containers weigh 2 × 1 = 2
  // kg, not 14.
  erp.fail({ path: CAPACITY, body: { Valor: false, Mensaje: '7' } })
  await multi.applyTemplates()
  await multi.p10.enter(2)
  await multi.p10.expectTotals(2, '2,00')
})

test('the packaging that was set last wins, whichever reply comes last', async ({ page, app, erp }) => {
  const multi = await openMultipoint({ page, app, erp })
  const release = erp.hold({ path: CAPACITY, times: 3 })
  await multi.showTemplates()
  // With the three templates listed, confirming sends three capacity requests and uses up the
  // three holds. Those for batch 1193 then pass at once.
  await expect(app.popup.getByRole('article')).toHaveCount(3)
  await multi.inPopup('Confirmar').click()
  await expect(app.preloader).toBeVisible()
  // Leaves the wait, so that other packaging can be set while the first replies are still held.
  await app.pressBack()
  await multi.applyTemplates('1193')
  // The replies for batch 1192 now come after those for 1193. Taken over, they would give P9 10 kg
  // a container instead of 10.4.
  release()
  await expect(multi.cards.filter({ hasText: 'Sin envasado' })).toHaveCount(0)
  await multi.p9.enter(1, '1193')
  await multi.p9.expectTotals(1, '10,40')
})

test('templates mark the points that hold goods already', async ({ page, app, erp }) => {
  const multi = await openMultipoint({ page, app, erp })
  await multi.applyTemplates()
  await multi.p10.fillUpTo(10)
  await multi.showTemplates()
  // A list with one pattern also demands that exactly one template is marked, that of P10.
  await expect(app.popup.getByRole('article').filter({ hasText: 'Ya tiene' })).toHaveText([
    /P10.*10 envases/i,
  ])
})

test('goods keep the packaging that they were added with, and the card says so', async ({
  page,
  app,
  erp,
}) => {
  const multi = await openMultipoint({ page, app, erp })
  const { p10 } = multi
  await multi.applyTemplates()
  await p10.fillUpTo(2)
  await expect(p10.card).not.toContainText('otro envasado')
  await p10.button('Envasado').click()
  await searchField(app.popup, 'Envase').replace('C10')
  erp.fail({ path: CAPACITY, body: { Valor: true, Mensaje: '0' } }) // It leaves that to the articles' own weights.
  await multi.confirmPopup()
  await expect(p10.card).toContainText('Mercancía en otro envasado')
  // Raises the total from 2 to 3, so a single container is added in the new packaging and the
  // first two stay as they were.
  await p10.enter(3)
  await p10.expectTotals(3, '35,00') // Two of 12.5 kg and one of 10.
  // Drops the entry of 3 first, so that emptying the point deals with the two recorded containers.
  await p10.button('Cancelar').click()
  await multi.empty(p10)
  await expect(p10.card).not.toContainText('otro envasado')
})

test('while templates or orders load there is nothing to confirm, least of all those of before', async ({
  page,
  app,
  erp,
}) => {
  // The first batch's templates are loaded and closed again, so there is a former list that the
  // next opening could show by mistake.
  const multi = await openMultipoint({ page, app, erp })
  await multi.showTemplates()
  await expect(app.popup.getByRole('article')).toHaveCount(3)
  await multi.inPopup('Cancelar').click()
  erp.hold({ path: TEMPLATES })
  await multi.showTemplates('1193')
  await expect(multi.inPopup('Confirmar')).toBeDisabled()
  // Index 1 is the second request, the one for batch 1193. It names the article family and the
  // three points of the line.
  expect(erp.sent(TEMPLATES)[1]?.query).toMatchObject({
    idFamiliaArticulo: '3',
    idsPuntosPaletizado: '61,62,63',
  })
  await multi.inPopup('Cancelar').click()
  // Neither opening nor cancelling may set packaging; the first capacity request belongs to a
  // confirmation.
  expect(erp.sent(CAPACITY)).toEqual([])

  erp.hold({ path: '/PedidosPlanificadosLineaDeProduccion' })
  await multi.p10.button('Envasado').click()
  await multi.inPopup('Asociar pedido').click()
  await expect(multi.inPopup('Confirmar')).toBeDisabled()
})

test('an order whose packaging could not be set is not taken either, and both are shown again', async ({
  page,
  app,
  erp,
}) => {
  const multi = await openMultipoint({ page, app, erp })
  const { p9 } = multi
  await multi.applyTemplates()
  // Set up after the templates, so that it hits the order's capacity request and not one of
  // theirs. The second confirmation then succeeds.
  erp.fail({ path: CAPACITY, status: 500, times: 1 })
  await p9.enterOrder('2190')
  await searchField(app.popup, 'Ubicación de los palés').replace('CAM-2')
  // confirmPopup would not do here: it expects the popup to stay closed, but after the failure the
  // editor comes back.
  await multi.inPopup('Confirmar').click()
  await app.answer()
  await expect(p9.card).toContainText('Lane Late')
  await expect(p9.card).not.toContainText('2190')

  await expect(app.popup).toContainText('2190')
  // The location typed before the failure is still there, so the user just has to confirm again.
  await expect(searchField(app.popup, 'Ubicación de los palés').input).toHaveValue(/CAM-2/)
  await multi.confirmPopup()
  await expect(p9.card).toContainText('2190')
  await expect(p9.card).toContainText('Clemenvilla')
})

test('a template without product or container is not offered', async ({ page, app, erp }) => {
  const multi = await openMultipoint({ page, app, erp })
  const PuntoPaletizado = { Id: 61, Codigo: 'P10' }
  // Two unusable templates for P10: one without any packaging, one whose packaging lacks both
  // product and container. The reply itself counts as a success.
  const templates = [null, { Articulo: null, Envase: null }].map((TipoEnvasado, Id) => ({
    Id,
    PuntoPaletizado,
    TipoEnvasado,
  }))
  erp.fail({ path: TEMPLATES, body: { Valor: true, Mensaje: JSON.stringify(templates) } })
  await multi.showTemplates()
  await expect(app.popup).toContainText('No hay plantillas disponibles')
})

test('a point that waits for its new order takes no goods and no finish', async ({ page, app, erp }) => {
  const multi = await openMultipoint({ page, app, erp })
  const { p10 } = multi
  await multi.applyTemplates()
  await p10.fillUpTo(2)
  const release = erp.hold({ path: CAPACITY })
  await p10.enterOrder('2184')
  await multi.inPopup('Confirmar').click()
  await expect(app.preloader).toBeVisible()
  // Gets past the preloader, so the card can be tapped while the capacity reply is still held.
  await app.pressBack()

  await p10.button('Finalizar').click()
  await expect(app.toasts).toContainText('aún espera su nuevo envasado')
  await p10.enter(5)
  await p10.button('Confirmar').click()
  release()
  await expect(p10.card).toContainText('2184')
  // Still the two containers of before, at the 12.5 kg they were added with. The five were not
  // taken, and the order's 12.3 kg do not apply to them.
  await p10.expectTotals(2, '25,00')
  expect(erp.sent(FINISH)).toEqual([])
})
