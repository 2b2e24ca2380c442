/*
 * Runs a stock count in the browser, from choosing a location through counting and regularizing to
 * undoing, against a demo ERP that belongs to each test alone. A test sets its stage in
 * `erp.datos` or with `erp.fail`, acts through `countPage` and the `app` tools, and compares the
 * screen with what the ERP has stored. Where another device interferes, the test first gets the
 * button ready, then changes the ERP's data, and clicks last, so that order must stay. The
 * `testFaults` calls at the end describe one action each and leave the faults to a shared helper.
 */
import { eliminar, regularizar } from '@tillora/demo-erp/areas/inventory/recuentos'
import { sembrarPasillo } from '@tillora/demo-erp/areas/inventory/seeds'
import { poner } from '@tillora/demo-erp/packing/almacen'
import { ubicacion } from '@tillora/demo-erp/packing/seeds/ubicaciones'
import { expect, test } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { testFaults } from '../support/faultTable'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import { countPage, countsOf, HOME, stockOf } from './countPage'

test('a location with 500 lines is counted and regularized, and the regularization is taken back', async ({
  page,
  app,
  erp,
}) => {
  // The aisle has to be in the ERP's data before the page opens, as the group is expected to show
  // all 500 lines at once.
  sembrarPasillo(erp.datos)
  const count = countPage({ page, app, erp })
  await count.open('PAS-9')
  const notCounted = await count.openGroup('Sin contar')
  await expect(notCounted).toContainText('Todos (500)')
  // Of 500 lines fewer than 80 may have a checkbox in the page: the list renders a part of its
  // rows, and a change that renders them all fails here.
  expect(await notCounted.getByRole('checkbox').count()).toBeLessThan(80)
  await notCounted.getByRole('button', { name: 'Opciones' }).click()
  await expect(app.toasts).toContainText('No hay recuentos seleccionados')

  await (await count.enter('modelo 002', '90')).click()
  await expect(notCounted).toContainText('Todos (499)')

  await app.scan('ET480')
  await expect(app.screen.getByRole('search').getByRole('textbox')).toHaveValue('Etiqueta modelo 480')
  // The first request of this procedure is the one that the scan caused. It has to carry the id of
  // the open location, so that the article is looked up there. Comparing the body as text leaves
  // the place of the parameter open.
  const [search] = erp.sent('APPTILLORA_ArticuloXIdGrupoEmpresarialXUbicacion')
  expect(JSON.stringify(search?.body)).toContain('{"NombreParametro":"idsUbicacion","Valor":530000}')
  await (await count.enter('modelo 480', '7')).click()
  await expect(notCounted).toContainText('Todos (498)')
  // Counting the one line that the scan had found ends the search without a tap.
  await expect(app.screen.getByRole('search')).toBeHidden()

  await (await count.option('Contados', 'modelo 002', 'Imágenes')).click()
  await expect(app.popup).toContainText(/Archivos.*modelo 002/)
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()
  await (await count.option('Contados', 'Todos (2)', 'Regularizar')).click()
  await expect(count.group('Contados')).toContainText('Todos (0)')
  expect([...stockOf(erp, 'ET2'), ...stockOf(erp, 'ET480')]).toEqual([90, 7])

  // One of the two regularizations now lies in a closed period, so the deletion succeeds in part.
  // ET2 goes back from 90 to the 102 it had before, while ET480 stays at 7, and the toast has to
  // report both outcomes.
  countsOf(erp, 'ET480')[0]!.cerrado = true
  const remove = await count.option('Regularizados', 'Todos (2)', 'Eliminar regularización')
  erp.datos.recuentos.reverse() // Another order is no change.
  await remove.click()
  await expect(app.toasts).toContainText(/Eliminado correctamente.*periodo cerrado/)
  expect([...stockOf(erp, 'ET2'), ...stockOf(erp, 'ET480')]).toEqual([102, 7])
})

test('the search for a pallet stays until all of it is counted, and then hides no other count', async ({
  page,
  app,
  erp,
}) => {
  const count = countPage({ page, app, erp })
  await count.open('RECEP')
  await app.scan('00384123450000021001')
  const notCounted = await count.openGroup('Sin contar')
  // Each round waits for the number of lines left before it counts the next. Without that wait,
  // `enter` could meet the list as it was before the previous count. After 3, 2 and 1 nothing of
  // the pallet is left and the search closes itself.
  for (const left of [3, 2, 1]) {
    await expect(notCounted).toContainText(`Todos (${left})`)
    await (await count.enter('21001')).click()
  }
  await expect(app.screen.getByRole('search')).toBeHidden()
  await app.scan('00384123450000021002')
  await (await count.enter('21002')).click()
  await expect(notCounted).toContainText('Todos (2)')
  // Two lines are still to be counted, so this search stays and has to be hidden by hand. The
  // group then shows the counts of both pallets: 3 + 1 = 4.
  await app.screen.getByRole('button', { name: 'Ocultar la búsqueda' }).click()
  await (await count.option('Contados', 'Todos (4)', 'Regularizar')).click()
  await expect(await count.openGroup('Regularizados')).toContainText('Todos (4)')
})

test('a count goes out only on a stock that was read and has not changed', async ({ page, app, erp }) => {
  const count = countPage({ page, app, erp })
  await count.open()
  const accept = await count.enter('Fleje', '45')

  // The stock is read again when the count is accepted. If that fails, nothing is sent and the
  // sheet stays open, which is why the same button can be clicked again below.
  erp.fail({ procedure: 'APPTILLORA_ExistenciasAFechaParaRecuento', status: 500, times: 1 })
  await accept.click()
  await expect(app.toasts).toContainText('No se ha podido leer')

  erp.datos.existenciasSueltas.find(({ Articulo }) => Articulo.Codigo === 'FLEJE')!.Cantidad = 50
  await accept.click()
  await expectAlert(app, 'Las existencias han cambiado')
  // Covers both attempts so far: neither the unreadable stock nor the changed one may have led to
  // a count.
  expect(erp.sent('/Recuento')).toEqual([])
  await expect(count.sheet).toBeHidden()
  // The number and its caption are neighbouring elements, whose texts are joined without a space.
  // The 50 shows that the list has taken over the new stock.
  await expect(count.group('Sin contar')).toContainText('50Existencias')
  await app.setSettings({ 'InventarioRegularizacion.FormaRecuento': 1 })
  // Both values change while the app runs, without a new start. From here the sheet must not give
  // away the stock: it begins at 0 instead of proposing 50, and the word for stock is gone from
  // the screen.
  await app.setParams({ RecuentoACiegasAPP: true })
  await count.enter('Fleje')
  await expect(count.sheet.getByRole('textbox')).toHaveValue('0')
  await expect(app.screen).not.toContainText('Existencias')
  await count.sheet.getByRole('textbox').fill('45')
  await accept.click()
  // With these settings the accepted count becomes the stock at once, with no separate step to
  // regularize it. The ERP's data is read outside the browser, where nothing waits by itself,
  // hence the poll. The older count of GUANTE must stay as it was.
  await expect.poll(() => stockOf(erp, 'FLEJE')).toEqual([45])
  expect(countsOf(erp, 'GUANTE')).toMatchObject([{ contado: 34 }])
})

for (const [how, reason] of [
  ['counted', 'ya tiene un recuento'],
  ['regularized', 'no se puede cambiar'],
] as const)
  test(`goods that another device has ${how} meanwhile are not counted a second time`, async ({
    page,
    app,
    erp,
  }) => {
    const count = countPage({ page, app, erp })
    await count.open()
    await (await count.enter('Fleje', '45')).click()
    // The count has to be stored before the next line takes the last entry away, or `pop` would
    // remove a different count.
    await expect(count.group('Sin contar')).toContainText('Todos (6)')
    // Plays the other device: the count is hidden while the page opens anew, so that the app
    // offers Fleje as uncounted, and is put back once the sheet is filled in.
    const other = erp.datos.recuentos.pop()!
    await count.open()
    const accept = await count.enter('Fleje', '40')
    erp.datos.recuentos.push(other)
    if (how === 'regularized') regularizar(erp.datos, other)
    await accept.click()
    await expectAlert(app, reason)
    await expect(count.sheet).toBeHidden()
    await expect(count.group('Sin contar')).toContainText('Todos (6)')
    // One entry with 45: the 40 from this device has neither replaced it nor been added beside it.
    expect(countsOf(erp, 'FLEJE')).toMatchObject([{ contado: 45 }])
  })

test('the filter fills itself in, and goods that the stock lacks are added with a new lot', async ({
  page,
  app,
  erp,
}) => {
  test.slow()
  await app.open(HOME)
  await page.getByRole('button', { name: 'Filtro' }).click()
  const [warehouse, location, unit] = ['Almacén *', 'Ubicación *', 'Unidad logística'].map(title =>
    searchField(page, title),
  )
  await expect(warehouse!.input).toHaveValue(/^A1/)
  await unit!.press('Leer un código')
  await app.popup.getByRole('radio', { name: 'Número de serie' }).click()
  await app.popup.getByRole('textbox').fill('53001')
  await page.keyboard.press('Enter')
  await expect(location!.input).toHaveValue(/^EST-1/)
  // A code that finds nothing must leave the earlier choice untouched.
  await app.scan('NINGUNA')
  await expect(app.toasts).toContainText('No se han encontrado resultados')
  await expect(unit!.input).toHaveValue(/53001/)
  // This label belongs to CAM-1, as the loop below shows, whereas unit 53001 lies in EST-1. The
  // two cannot stand together, so the newer choice of a location clears the unit.
  await app.scan('3000000002')
  await expect(unit!.input).toHaveValue('')
  await unit!.search('53001')
  await expect(location!.input).toHaveValue(/^EST-1/)
  // Removing the unit also takes away what it had filled in, up to the warehouse, so the page then
  // complains about required fields.
  await unit!.press('Quitar')
  await expect(unit!.input).toBeFocused()
  await expect(warehouse!.input).toHaveValue('')
  await page.getByRole('button', { name: 'Ver recuento' }).click()
  await expect(app.toasts).toContainText('campos obligatorios')
  // The second label has to replace the location of the first one, without anything being removed
  // in between.
  for (const [label, name] of [
    ['3000000002', 'CAM-1'],
    ['3000053001', 'EST-1'],
  ] as const) {
    await app.scan(label)
    await expect(location!.input).toHaveValue(new RegExp(`^${name}`))
  }
  await expect(warehouse!.input).toHaveValue(/^A1/)
  await page.getByRole('button', { name: 'Ver recuento' }).click()

  await page.getByRole('button', { name: 'Añadir' }).click()
  // A locator is looked up at each use, so this one also serves when the form is opened a second
  // time.
  const accept = app.popup.getByRole('button', { name: 'Aceptar' })
  await app.scan('CERA')
  await expect(searchField(app.popup, 'Familia de artículos').input).toHaveValue(/^AUX/)
  await accept.click()
  await expect(app.toasts).toContainText('necesita un lote')
  erp.fail({ path: '/Lotes', refusal: 'Lote bloqueado', times: 1 })
  await searchField(app.popup, 'Lote').search('CE-2500')
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('Lote bloqueado')
  // Here the ERP creates the lot but its answer is lost. The repeated search therefore finds
  // CE-2499 and fills it in without asking again whether to continue, unlike the refused CE-2500,
  // which has to be confirmed once more.
  erp.fail({ path: '/Lotes', afterWork: true, times: 1 })
  await searchField(app.popup, 'Lote').search('CE-2499')
  await app.answer('Continuar')
  await expect(app.dialog).toContainText('conexión')
  await app.answer()
  await searchField(app.popup, 'Lote').search('CE-2499')
  await expect(searchField(app.popup, 'Lote').input).toHaveValue(/^CE-2499 \d/)
  await searchField(app.popup, 'Lote').press('Quitar')
  await searchField(app.popup, 'Lote').search('CE-2500')
  await app.answer('Continuar')
  await expect(searchField(app.popup, 'Lote').input).toHaveValue(/^CE-2500/)
  // The comma is the decimal sign: the ERP has to store 2.75.
  await app.popup.getByRole('textbox', { name: 'Cantidad' }).fill('2,75')
  const unidad = searchField(app.popup, 'Unidad logística')
  // Text that was typed but not chosen from the results blocks the form, so that the count is not
  // stored without the unit somebody meant to give.
  await unidad.input.fill('53001')
  await accept.click()
  await expect(app.popup).toContainText('«53001» no está elegido')
  await unidad.input.fill('')
  await accept.click()
  await expect(app.popup).toBeHidden()
  // This 53_001 is the id of the location EST-1, not the logistic unit 53001 that was typed and
  // cleared above.
  expect(countsOf(erp, 'CERA')).toMatchObject([
    { contado: 2.75, idUbicacion: 53_001, mercancia: { Lote: { Codigo: 'CE-2500' } } },
  ])

  // The form opens again with the goods of the last count still chosen. Accepting at once
  // therefore meets the count just stored, and a scan of another article is turned down until the
  // old one is removed.
  await page.getByRole('button', { name: 'Añadir' }).click()
  await accept.click()
  await expect(app.toasts).toContainText('ya tiene un recuento')
  await app.scan('LECTOR')
  await expect(app.toasts).toContainText('Quite antes lo elegido')
  await searchField(app.popup, 'Artículo').press('Quitar')
  await expect(searchField(app.popup, 'Artículo').input).toBeFocused()
  await expect(searchField(app.popup, 'Lote').input).toHaveValue('')
  await app.scan('8400000052002')
  await expect(searchField(app.popup, 'Artículo').input).toHaveValue(/Sanguinelli/)
  // The lookahead rules out AUX, the family of the previous article, and the dot rules out an
  // empty field: the scan has to bring a family of its own.
  await expect(searchField(app.popup, 'Familia de artículos').input).toHaveValue(/^(?!AUX)./)
  await unidad.pick('21001')
  await expect(unidad.input).toHaveValue(/21001/)
  await searchField(app.popup, 'Artículo').press('Quitar')
  await expect(unidad.input).toHaveValue('')
  await app.scan('LECTOR')
  const serial = app.popup.getByPlaceholder('número de serie')
  // The scan goes to the serial number only once the article is known to need one, so the test
  // waits for the field to open.
  await expect(serial).toBeEnabled()
  await app.scan('LM-0098')
  await expect(serial).toHaveValue('LM-0098')
  // With the cursor in the field, a scanner's keys could be typed behind the old number. The new
  // code has to replace it whole.
  await serial.click()
  await app.scan('LM-0099')
  await expect(serial).toHaveValue('LM-0099')
})

test('a location has to be looked up, and a stored count is corrected after its stock has changed', async ({
  page,
  app,
  erp,
}) => {
  const count = countPage({ page, app, erp })
  erp.datos.opcionesRecuento[0]!.listarContadas = true
  // The stock moves to 40 after the seeded count of 34 was made. The app must still let that count
  // be corrected.
  erp.datos.existenciasSueltas.find(({ Articulo }) => Articulo.Codigo === 'GUANTE')!.Cantidad = 40
  await app.open(HOME)
  await page.getByRole('button', { name: 'Elegir qué contar' }).click()
  // Typing alone chooses nothing, even if the text is an exact code. Enter looks it up, and the
  // field then shows the code followed by more text.
  await searchField(page, 'Ubicación *').input.fill('EST-1')
  await page.getByRole('button', { name: 'Ver recuento' }).click()
  await expect(app.toasts).toContainText('«EST-1» no está elegido')

  await searchField(page, 'Ubicación *').input.press('Enter')
  await expect(searchField(page, 'Ubicación *').input).toHaveValue(/^EST-1 ./)
  await page.getByRole('button', { name: 'Ver recuento' }).click()
  await (await count.openGroup('Contados')).getByText('Guantes').click()
  // The point separates thousands, so 1.200 is stored as 1200 and not as 1.2.
  await count.sheet.getByRole('textbox').fill('1.200')
  await count.sheet.getByRole('button', { name: 'Aceptar' }).click()
  await expect.poll(() => countsOf(erp, 'GUANTE')).toMatchObject([{ contado: 1200 }])
})

test('a count that was refused keeps its quantity, and one regularized elsewhere is not deleted', async ({
  page,
  app,
  erp,
}) => {
  const count = countPage({ page, app, erp })
  await count.open()
  const accept = await count.enter('Fleje', '45')
  erp.fail({ path: '/Recuento', status: 400, body: { Mensaje: 'Almacén cerrado.' }, times: 1 })
  await accept.click()
  await expect(app.toasts).toContainText('Almacén cerrado.')
  await expect(count.sheet.getByRole('textbox')).toHaveValue('45')
  await count.sheet.getByRole('button', { name: 'Cancelar' }).click()

  await (await count.openGroup('Contados')).getByText('Guantes').click()
  await count.sheet.getByRole('textbox').fill('30')
  // Another device corrects the same count while the sheet is open. The 30 entered here wins over
  // the 33, and there is still one count.
  countsOf(erp, 'GUANTE')[0]!.contado = 33
  await accept.click()
  await expect.poll(() => countsOf(erp, 'GUANTE')).toMatchObject([{ contado: 30 }])

  const remove = await count.option('Contados', 'Guantes', 'Eliminar recuento')
  // The count turns into a regularization between opening the menu and choosing to delete. The app
  // has to notice, tell where Guantes has moved, and leave the stock at the 30 that was counted.
  regularizar(erp.datos, countsOf(erp, 'GUANTE')[0]!)
  await remove.click()
  await expectAlert(app, 'Regularizados: – → Guantes')
  expect(stockOf(erp, 'GUANTE')).toEqual([30])
  await expect(await count.openGroup('Regularizados')).toContainText('Todos (1)')
})

test('counts are regularized as they are by then, none a second time, and without those that are gone', async ({
  page,
  app,
  erp,
}) => {
  const count = countPage({ page, app, erp })
  await count.open()
  await (await count.enter('Fleje', '45')).click()
  await expect(count.group('Sin contar')).toContainText('Todos (6)')
  await (await count.enter('Grapas', '7')).click()
  await expect(count.group('Sin contar')).toContainText('Todos (5)')
  // All three counts are selected here, then each changes in its own way: GUANTE gets another
  // quantity, GRAPA disappears and FLEJE is regularized elsewhere. Just GUANTE may be sent, with
  // 33 instead of 34, while the group ends with two entries, Fleje and Guantes.
  const regularize = await count.option('Contados', 'Todos (3)', 'Regularizar')
  countsOf(erp, 'GUANTE')[0]!.contado = 33
  eliminar(erp.datos, countsOf(erp, 'GRAPA')[0]!.Id)
  regularizar(erp.datos, countsOf(erp, 'FLEJE')[0]!)
  await regularize.click()
  await expect(await count.openGroup('Regularizados')).toContainText('Todos (2)')
  expect(stockOf(erp, 'GUANTE')).toEqual([33])
  expect(erp.sent('/Regularizacion')[0]?.body).toHaveLength(1)
})

test('a new article that was refused stays in its form, also where nothing else lies', async ({
  page,
  app,
  erp,
}) => {
  erp.datos.ubicaciones.push(ubicacion(53_900, 'NICHO', 'Nicho de paso'))
  const count = countPage({ page, app, erp })
  await count.open('NICHO')
  await page.getByRole('button', { name: 'Añadir' }).click()
  await searchField(app.popup, 'Familia de artículos').search('AUX')
  await expect(searchField(app.popup, 'Familia de artículos').input).toHaveValue(/^AUX ./)
  // The first lookup of the scanned article comes back empty, and the scan must still end at
  // Grapas.
  erp.fail({ procedure: 'APPTILLORA_ArticuloXIdGrupoEmpresarialXUbicacion', body: [], times: 1 })
  await app.scan('GRAPA')
  await expect(searchField(app.popup, 'Artículo').input).toHaveValue(/Grapas/)
  erp.fail({ path: '/Recuento', refusal: 'Almacén cerrado.', times: 1 })
  const accept = app.popup.getByRole('button', { name: 'Aceptar' })
  await accept.click()
  await expect(app.toasts).toContainText('Almacén cerrado.')
  // A second tap must not fall on the preloader of the first attempt, so the test waits until it
  // is gone.
  await expect(app.preloader).toBeHidden()
  await accept.click()
  await expect(app.popup).toBeHidden()
  expect(countsOf(erp, 'GRAPA')).toHaveLength(1)
})

test('a count that did not arrive is not taken for the same one of another batch', async ({
  page,
  app,
  erp,
}) => {
  const { articulos, partidas, ubicaciones } = erp.datos
  const Articulo = articulos.find(({ Codigo }) => Codigo === 'SANG')!
  const shelf = ubicaciones.find(({ Codigo }) => Codigo === 'EST-1')!
  // Two lines that differ in nothing but their batch: same article, same shelf, same quantity of
  // 20.
  for (const Partida of partidas.slice(0, 2)) poner(erp.datos, { Articulo, Partida, Cantidad: 20 }, shelf)
  const count = countPage({ page, app, erp })
  await count.open()
  await (await count.enter('Sanguinelli')).click()
  await expect(count.group('Sin contar')).toContainText('Todos (8)')
  // The second count fails. When the app checks whether it arrived, the first count looks the same
  // apart from its batch and must not pass for it. Accepting again then has to give two counts.
  erp.fail({ path: '/Recuento', status: 500, times: 1 })
  await (await count.enter('Sanguinelli')).click()
  await expectAlert(app, 'ha respondido con un error')
  await count.sheet.getByRole('button', { name: 'Aceptar' }).click()
  await expect.poll(() => countsOf(erp, 'SANG')).toHaveLength(2)
})

test('a late reply leaves the sheet of another line alone', async ({ page, app, erp }) => {
  const count = countPage({ page, app, erp })
  await page.clock.install()
  await count.open()
  // The reply to the count of Fleje is held back, so that the user can leave the wait and go on to
  // another line.
  const release = await leaveHanging({ page, app, erp }, { path: '/Recuento', times: 1 }, async () => {
    await (await count.enter('Fleje', '45')).click()
    await expect(app.preloader).toContainText('recuento')
  })
  await count.sheet.getByRole('button', { name: 'Cancelar' }).click()
  const accept = await count.enter('Grapas', '7')
  // The reply for Fleje arrives while the sheet of Grapas is open. It may report its success and
  // shorten the list to 6, but the sheet with the 7 has to stay, as the next click accepts it.
  release()
  await expect(app.toasts).toContainText(/Registrado: .*Fleje.*45/)
  await expect(count.group('Sin contar')).toContainText('Todos (6)')
  await accept.click()
  await expect(count.group('Sin contar')).toContainText('Todos (5)')
  expect(countsOf(erp, 'FLEJE')).toMatchObject([{ contado: 45 }])
})

testFaults('counting a line', {
  path: '/Recuento',
  findsItself: true,
  // Gives back the button that would send the count, without clicking it, so that the fault can be
  // set up before the action begins.
  async prepare(scene) {
    await countPage(scene).open()
    return countPage(scene).enter('Fleje', '45')
  },
  async comeBack(scene) {
    // After a restart the app tells what it has left without an answer.
    await scene.page.addLocatorHandler(scene.app.dialog.filter({ hasText: 'Sin terminar' }), () =>
      scene.app.answer(),
    )
    // Else the list would lack what the earlier try has counted.
    scene.erp.datos.opcionesRecuento[0]!.listarContadas = countsOf(scene.erp, 'FLEJE').length > 0
    await countPage(scene).open()
    return countPage(scene).enter('Fleje', '45')
  },
  counts: { what: 'Fleje', shownByReload: true },
  // Matching an array also compares its length, so a repeated attempt that stored Fleje twice
  // would fail here.
  expectRecorded: ({ erp }) => expect(countsOf(erp, 'FLEJE')).toMatchObject([{ contado: 45 }]),
  expectShown: scene => expect(countPage(scene).group('Sin contar')).toContainText('Todos (6)'),
})

testFaults('regularizing a count', {
  path: '/Regularizacion',
  async prepare(scene) {
    await countPage(scene).open()
    return countPage(scene).option('Contados', 'Guantes', 'Regularizar')
  },
  // The page is not opened again for another try: the menu is reached from the screen as the fault
  // has left it.
  retry: scene => countPage(scene).option('Contados', 'Guantes', 'Regularizar'),
  expectRecorded: ({ erp }) => expect(stockOf(erp, 'GUANTE')).toEqual([34]),
  expectShown: scene => expect(countPage(scene).group('Contados')).toContainText('Todos (0)'),
})

testFaults('deleting a regularization', {
  path: '/Recuento',
  async prepare(scene) {
    // The regularization is made directly in the ERP's data before the app opens, which takes the
    // stock from 36 to the counted 34. Deleting it has to bring back the 36 expected below.
    regularizar(scene.erp.datos, countsOf(scene.erp, 'GUANTE')[0]!)
    await countPage(scene).open()
    return countPage(scene).option('Regularizados', 'Guantes', 'Eliminar')
  },
  retry: scene => countPage(scene).option('Regularizados', 'Guantes', 'Eliminar'),
  expectRecorded: ({ erp }) => expect(stockOf(erp, 'GUANTE')).toEqual([36]),
  expectShown: scene => expect(countPage(scene).group('Regularizados')).toContainText('Todos (0)'),
})
