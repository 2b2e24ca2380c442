/*
 * Checks the rework of a finished pallet: a point takes it over by its number, goods may be added,
 * and finishing changes the same pallet instead of making a new one. Most tests use pallet 38412
 * with 490 kg, which are 39.2 containers of 12.5 kg and are shown as 40. Because the count is
 * rounded, the records are kept right by kilos. Before sending, the page compares the stock it
 * took over with the ERP's, which the tests change in between. testFaults runs the same finish
 * under failures and uses the callbacks to prepare, return and check.
 */
import { expect, test, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { CAPACITY, FINISH, FINISH_REWORK, openMultipoint, pallet, stockOf } from './multipointPage'

const STOCK = '/ExistenciasDeUnPaleParaRetrabajo'

/** The pallet is in rework still, unless the user has signed out. */
async function reworkAtP10(scene: Scene) {
  const { p10 } = await openMultipoint(scene)
  // isVisible does not wait, so this relies on openMultipoint having waited for the cards. A point
  // without packaging means that the rework is gone and has to be opened again.
  if (await p10.card.getByText('Sin envasado').isVisible()) {
    await p10.reopen('38412')
    await expect(p10.card).toContainText('REABIERTO')
  }
  return p10
}

testFaults('rework', {
  path: FINISH_REWORK,
  async prepare(scene) {
    const p10 = await reworkAtP10(scene)
    await p10.expectTotals(40, '490,00')
    // Two more containers: 42 × 12.5 = 525 kg, the weight that must be recorded in the end.
    await p10.fillUpTo(42)
    return p10.button('Finalizar')
  },
  // After an interruption the button is looked for on a freshly opened page, with the pallet
  // reopened if necessary.
  comeBack: async scene => (await reworkAtP10(scene)).button('Finalizar'),
  counts: { what: '42 envases y 525 kg en P10', sharedByPages: true },
  expectRecorded({ erp }) {
    expect(stockOf(erp, '38412')).toEqual([[1192, 42, 525]])
    // 38425 is the next number for a new pallet, so its absence shows that nothing was made
    // besides the reworked one.
    expect(pallet(erp, '38425')).toBeUndefined()
  },
  expectShown: ({ app }) =>
    expect(app.screen.getByRole('group', { name: 'Últimos palés' })).toContainText('42 env'),
})

test('takes over a pallet at one point only, and gives it up again; one without all its containers stays as it is', async ({
  page,
  app,
  erp,
}) => {
  const multi = await openMultipoint({ page, app, erp })
  const { p10, p9 } = multi
  await multi.tool('Buscar Palé').click()
  await expect(app.toasts).toContainText('Elija primero una línea y un punto')

  // The refused pallet must leave the point free, as the next one is reopened at the same place.
  await p9.reopen('38413')
  await expect(app.toasts).toContainText('no contienen un envase válido')
  await expect(p9.card).not.toContainText('REABIERTO')
  await p9.expectTotals(0, '0,00')

  await p9.reopen('38412')
  await p9.expectTotals(40, '490,00')
  // Two different refusals follow: P9 is occupied by a pallet, and 38412 is already in rework at
  // another point.
  await p9.reopen('38413')
  await expect(app.toasts).toContainText('ya tiene un palé en curso')
  await p10.reopen('38412')
  await expect(app.toasts).toContainText('ya hay un retrabajo')
  await p10.expectTotals(0, '0,00')

  await p9.button('Envasado').click()
  await multi.inPopup('Cancelar retrabajo').click()
  await p9.expectTotals(0, '0,00')
  await expect(p9.card).not.toContainText('REABIERTO')
  await expect(p9.card).toContainText('cal. 4/5')
  // One request for 38413 and one for 38412. The last two attempts were turned down before any
  // stock was asked for.
  expect(erp.sent(STOCK)).toHaveLength(2)
})

test('goes by kilos when they do not match, and may take the packaging along', async ({ page, app, erp }) => {
  app.preset({ params: { RestaurarTipoEnvasadoPaletizadoMultiple: true } })
  const { p10 } = await openMultipoint({ page, app, erp })
  await p10.reopen('38412')
  await p10.expectTotals(40, '490,00')
  await p10.button('Finalizar').click()
  await expect(p10.card).toContainText('Sin envasado')
  // 40 containers of 12.5 kg would be 500 kg, but the pallet holds 490, so the finish is sent in
  // the mode that goes by kilos.
  expect(erp.sent(FINISH_REWORK)).toMatchObject([
    {
      query: { modoRetrabajoPorKilos: 'true' },
      body: [{ Partida: { Numero: 1192 }, MovimientoDeRetrabajo: true }],
    },
  ])
})

test("after a rework the point's order is packed as before", async ({ page, app, erp }) => {
  const { p10 } = await openMultipoint({ page, app, erp })
  await p10.takeOrder('2184')
  await p10.reopen('38412')
  await expect(p10.card).toContainText('Caja de madera')
  await p10.button('Finalizar').click()
  await expect(app.toasts).toContainText('Palé retrabajado 38412')
  await p10.fillUpTo(2)
  // 2 × 12.3 = 24.6 kg proves that the order's packaging is back; with that of the reworked pallet
  // it would be 25.
  await p10.expectTotals(2, '24,60')
  await p10.button('Finalizar').click()
  await expect(app.toasts).toContainText('Palé finalizado 38425')
  expect(erp.sent(FINISH)).toMatchObject([
    { query: { idLineaPedidoVenta: '611' }, body: [{ TipoEnvasado: { Articulo: { Codigo: 'LAN45' } } }] },
  ])
})

test('a reopened pallet that has changed elsewhere is made again from what is left, and what was added', async ({
  page,
  app,
  erp,
}) => {
  const { p10 } = await openMultipoint({ page, app, erp })
  await p10.reopen('38412')
  await p10.fillUpTo(42)
  // Halves the stock behind the page's back, from 39.2 to 19.6 containers and from 490 to 245 kg,
  // after the page has taken it over.
  for (const linea of pallet(erp, '38412')!.Existencias) linea.Cantidad /= 2
  await p10.button('Finalizar').click()
  await expect(app.dialog).toContainText(/38412.*Envases: 39,2 → 19,6/s)
  await app.answer()
  expect(erp.sent(FINISH_REWORK)).toEqual([])
  await expect(p10.card).toContainText('REABIERTO')
  // What is left plus what was added: 19.6 containers, shown as 20, and 2 make 22; 245 kg and 35
  // kg make 280. The added 35 kg are the step from 490 to 525.
  await p10.expectTotals(22, '280,00')
  await p10.button('Finalizar').click()
  // Polls, because the tap returns before the ERP has recorded the pallet.
  await expect.poll(() => stockOf(erp, '38412')).toEqual([[1192, 22, 280]])
})

test('a reopened pallet whose goods are all elsewhere now is never sent', async ({ page, app, erp }) => {
  const { p10 } = await openMultipoint({ page, app, erp })
  await p10.reopen('38412')
  await p10.expectTotals(40, '490,00')
  for (const linea of pallet(erp, '38412')!.Existencias) linea.Cantidad = 0
  // Repeated, since accepting the message must not make a later attempt go through. With no stock
  // left, each one ends at the same dialog.
  for (let n = 0; n < 3; n++) {
    await p10.button('Finalizar').click()
    await expect(app.dialog).toContainText('Envases: 39,2 → 0')
    await expect(app.dialog.getByRole('button')).toHaveText(['Aceptar'])
    await app.answer()
  }
  expect(erp.sent(FINISH_REWORK)).toEqual([])
})

// Taking over a pallet needs both its stock and the kilos per container, so either failure has to
// leave the point untouched.
for (const path of [STOCK, CAPACITY])
  test(`without a reply to ${path} nothing is taken over`, async ({ page, app, erp }) => {
    const { p10 } = await openMultipoint({ page, app, erp })
    erp.fail({ path, status: 500 })
    await p10.reopen('38412')
    await app.answer()
    await expect(p10.card).toContainText('Sin envasado')
    await p10.expectTotals(0, '0,00')
  })

test('a reopened pallet cannot be deleted', async ({ page, app, erp }) => {
  const multi = await openMultipoint({ page, app, erp })
  await multi.p10.reopen('38412')
  await multi.p10.expectTotals(40, '490,00')
  // A scan outside the search does not open the pallet; it is answered with a hint to tap «Buscar
  // Palé» first.
  await app.scan('38412')
  await expect(app.toasts).toContainText('38412. Toque antes «Buscar Palé».')
  await multi.tool('Buscar Palé').click()
  await multi.inPopup('Eliminar').click()
  await expect(app.toasts).toContainText('reabierto')
})
