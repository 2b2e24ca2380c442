/*
 * Checks the screen that counts boxes per worker, from registering them to assigning them to
 * pallets and deleting them. enterCajas and askToAssign each lead up to a last button and return
 * it, so the tests and the fault tables can choose what goes wrong when it is tapped. The outcome
 * is read from the screen and, through pendingOf, from the demo ERP's own boxes. The expected
 * numbers build on its starting data: eight boxes without a pallet, three of them Vicent's and
 * four Amparo's.
 */
import { expect, test, type Erp, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { searchField } from '../support/searchField'

/**
 * Counts a box for its first worker only, and leaves it out as soon as it has a pallet.
 */
const pendingOf = ({ datos }: Erp, idTrabajador: number) =>
  datos.cajas.filter(
    caja => caja.idLinea === 45 && !caja.idPale && caja.Trabajadores?.[0]?.Id === idTrabajador,
  )

async function openLinea({ app }: Scene) {
  await app.open('/production/individualProduction/countBoxPerWorker/FrmCountBoxPerWorkerHome')
  await searchField(app.screen, 'Línea de producción').search('La Coma')
  // A digit on the tab means that the boxes have been loaded and counted.
  await expect(app.screen.getByRole('button', { name: 'Sin Asignar' })).toContainText(/\d/)
}

async function enterCajas(scene: Scene) {
  const { page, app } = scene
  await openLinea(scene)
  await app.screen.getByRole('button', { name: 'Añadir' }).click()
  const popup = page.getByRole('dialog', { name: 'Nuevas cajas' })
  for (const [field, text, shown] of [
    ['Trabajador', '7106', /Rosa/],
    ['Producto', 'NAVC', /Navelina/],
    ['Envase', 'Palot', /Palot/],
  ] as const) {
    await searchField(popup, field).search(text)
    // Each field has to show the name it found before the next is filled; the typed text, such as
    // 7106, is not yet a choice.
    await expect(searchField(popup, field).input).toHaveValue(shown)
  }
  await popup.getByRole('textbox', { name: 'Cantidad' }).fill('5')
  // Takes the focus out of the quantity, as a user would who goes on. The first test expects one
  // /GenerarRegistrosProduccion request before Aceptar is tapped.
  await page.keyboard.press('Tab')
  return popup.getByRole('button', { name: 'Aceptar' })
}

async function askToAssign({ app }: Scene, name: string) {
  await app.screen.getByRole('checkbox', { name }).first().check()
  await app.screen.getByRole('button', { name: 'Asignar a los palés' }).click()
  return app.dialog.getByRole('button', { name: 'Confirmar' })
}

test('boxes are registered for a worker, assigned to their pallets and deleted', async ({
  page,
  app,
  erp,
}) => {
  const scene = { page, app, erp }
  const accept = await enterCajas(scene)
  expect(erp.sent('/GenerarRegistrosProduccion')).toHaveLength(1)
  await accept.click()
  await expect(app.toasts).toContainText('registrados correctamente')
  // A quantity of 5 becomes five records of one box each, because boxes are assigned and deleted
  // one by one.
  expect(erp.sent('/ElaboratedArticles')[0]?.body).toMatchObject(
    [1, 2, 3, 4, 5].map(Id => ({ Id, Cantidad: 1, LineaProduccion: { Id: 45 } })),
  )
  await expect(searchField(app.popup, 'Trabajador').input).toHaveValue(/Rosa/)
  await app.scan('7102')
  await expect(searchField(app.popup, 'Trabajador').input).toHaveValue(/Vicent/)
  await searchField(app.popup, 'Trabajador').replace('ferrer')
  await expect(searchField(app.popup, 'Trabajador').input).toHaveValue(/Amparo/)
  await accept.click()
  // The worker stays after registering but the product does not, so a second tap cannot register
  // the same boxes again.
  await expect(app.toasts).toContainText('Elija un producto')
  await app.pressBack()
  // Eight boxes at the start and Rosa's five new ones.
  await expect(app.screen.getByRole('button', { name: 'Sin Asignar' })).toContainText('13')

  await (await askToAssign(scene, 'Rosa Gimeno')).click()
  await expect(app.toasts).toContainText('Se han asignado 2 artículos elaborados de los 5')
  await expect(app.screen.getByRole('button', { name: 'Añadir' })).toBeHidden()

  /** For boxes without a pallet 0, for those on pallets 1. */
  const loads = () =>
    erp
      .sent('APPTILLORA_ArticulosElaboradosXLineaProduccion')
      .map(({ body }) => (body as { Parametros: { Valor: unknown }[] }).Parametros[1]?.Valor)
  // The boxes on pallets are not asked for until their tab is opened.
  expect(loads()).not.toContain(1)
  await app.screen.getByRole('button', { name: 'Asignadas' }).click()
  await expect(app.screen.locator('#tab-2')).toContainText(/45003.*2 de 2.*45001.*4 de 12.*45002.*4 de 4/)
  await app.screen.getByRole('button', { name: '45003' }).click()
  await expect(app.screen.locator('#tab-2')).toContainText('Rosa Gimeno')
  await expect(app.screen.getByRole('checkbox')).toHaveCount(0)
  await app.screen.getByRole('button', { name: 'Asignar a los palés' }).click()
  await expect(app.toasts).toContainText('No existen cajas seleccionadas')

  await app.screen.getByRole('button', { name: 'Sin Asignar' }).click()
  await app.screen.getByRole('checkbox', { name: 'Vicent Sanchis' }).click()
  await app.screen.getByRole('button', { name: 'Opciones' }).first().click()
  await page.getByRole('button', { name: 'Eliminar' }).click()
  await expect(app.dialog).toContainText('Eliminar 3 cajas')
  await app.answer('Confirmar')
  await expect(app.toasts).toContainText('Se han eliminado las 3 cajas')
  // Request 0 registered the boxes, this one deletes them. toMatchObject also compares the length,
  // so exactly Vicent's three are sent.
  expect(erp.sent('/ElaboratedArticles')[1]?.body).toMatchObject([
    { Cantidad: 1 },
    { Cantidad: 1 },
    { Cantidad: 1 },
  ])
  expect(pendingOf(erp, 2)).toEqual([])
  // Across the whole test the boxes on pallets were loaded once: going back to the other tab and
  // deleting there did not ask for them again.
  expect(loads().filter(Boolean)).toHaveLength(1)
})

test("after a card that is not found, nothing goes to the last one's worker", async ({ page, app, erp }) => {
  const accept = await enterCajas({ page, app, erp })
  const trabajador = searchField(app.popup, 'Trabajador')
  await accept.click()
  await expect(app.toasts).toContainText('registrados correctamente')
  // Rosa is still in the field from the boxes just registered. An unknown card must clear her, or
  // the next boxes would be counted as hers.
  await app.scan('7199')
  await expect(app.toasts).toContainText('7199')
  await expect(trabajador.input).toHaveValue('')
  await trabajador.pick('Rosa')
  await expect(trabajador.input).toHaveValue(/Rosa/)
})

test("a colleague's boxes in a ticked row stay, and that is told", async ({ page, app, erp }) => {
  const scene = { page, app, erp }
  await openLinea(scene)
  // Two of Vicent's three boxes can be assigned and one belongs to a colleague. The second round
  // finds just that one, so it assigns 0 and again reports 1.
  for (const assigned of [2, 0]) {
    await (await askToAssign(scene, 'Vicent Sanchis')).click()
    const told = `Asignadas: ${assigned}. Sin asignar, por ser de otros usuarios: 1`
    await expect(app.dialog.filter({ hasText: told })).toBeVisible()
    await app.answer()
  }
  expect(pendingOf(erp, 2)).toHaveLength(1)
})

test('boxes that were registered are not missing from an old list when a new one does not come', async ({
  page,
  app,
  erp,
}) => {
  const accept = await enterCajas({ page, app, erp })
  // Set after the screen has loaded its first list, so it strikes the reload that follows the
  // registration.
  erp.fail({ procedure: 'APPTILLORA_ArticulosElaboradosXLineaProduccion', status: 500, times: 1 })
  await accept.click()
  await expect(app.toasts).toHaveText(/^Articulos registrados correctamente · Rosa .* · 5 × Palot/)
  await app.pressBack()
  await app.screen.getByRole('button', { name: 'Reintentar' }).click()
  await expect(app.screen.getByRole('button', { name: 'Sin Asignar' })).toContainText('13')
})

test('a deletion that fails is told, and the list shows what the ERP holds', async ({ page, app, erp }) => {
  const row = app.screen.getByRole('checkbox', { name: 'Vicent Sanchis' })
  await openLinea({ page, app, erp })
  // The refused deletion leaves the boxes for the second round, which does delete them and loses
  // only the reply.
  for (const [fault, text, rows] of [
    [{ refusal: 'Periodo cerrado.' }, 'Periodo cerrado', 1],
    [{ afterWork: true }, 'conexión', 0],
  ] as const) {
    erp.fail({ path: '/ElaboratedArticles', times: 1, ...fault })
    await row.click()
    await app.screen.getByRole('button', { name: 'Opciones' }).first().click()
    await page.getByRole('button', { name: 'Eliminar' }).click()
    await app.answer('Confirmar')
    await expect(app.dialog.filter({ hasText: 'Error' })).toContainText(text)
    await app.answer()
    // Amparo's row shows that the list is back, so a count of 0 is not just an empty screen.
    await expect(app.screen.locator('#tab-1')).toContainText('Amparo Ferrer')
    await expect(row).toHaveCount(rows)
  }
})

testFaults('registering boxes', {
  path: '/ElaboratedArticles',
  prepare: enterCajas,
  counts: {
    what: 'Rosa Gimeno',
    enterMore: ({ page }) =>
      searchField(page.getByRole('dialog', { name: 'Nuevas cajas' }), 'Trabajador').replace('Vicent'),
    // The three that Vicent had and five more.
    expectMore: ({ erp }) => expect(pendingOf(erp, 2)).toHaveLength(8),
  },
  expectRecorded: ({ erp }) => expect(pendingOf(erp, 6)).toHaveLength(5),
  expectShown: ({ app }) => expect(app.screen).toContainText('Rosa Gimeno'),
})

testFaults('assigning boxes', {
  path: '/ExecuteAllocationOfTheElementsManufactured',
  prepare: scene => openLinea(scene).then(() => askToAssign(scene, 'Amparo Ferrer')),
  // Ticks the row and asks again on the page that is already open, without going through
  // openLinea.
  retry: scene => askToAssign(scene, 'Amparo Ferrer'),
  refusalText: 'No se asigno ningun artículo elaborado de los 4',
  // Amparo's four boxes all get a pallet, which leaves four of the eight on the tab.
  expectRecorded: ({ erp }) => expect(pendingOf(erp, 1)).toEqual([]),
  expectShown: ({ app }) =>
    expect(app.screen.getByRole('button', { name: 'Sin Asignar' })).toContainText('4'),
})
