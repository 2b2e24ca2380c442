/*
 * Drives the home page's list of latest pallets and the popup behind it, where a pallet can be
 * printed, weighed, reopened, deleted or searched for. The tests act through the locators and
 * helpers of latestPallets, then compare the screen with what the demo ERP stored or received.
 * Faults and held replies are set up just before the action they are meant for, so the test, not
 * chance, decides which reply comes first. Where the page clock is used, it is installed before
 * the app opens, so that timers started on loading are under control too.
 */
import { paleDe } from '@tillora/demo-erp/packing/buscar'
import { pesoBrutoDe } from '@tillora/demo-erp/packing/existencias'
import { expect, test, type Erp, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { HOME, homePage, pallet } from './home/homePage'
import { leaveHanging } from '../support/leaveHanging'

const LATEST = '/UltimosPalesConfeccionadosYEnConfeccion'
const DELETE = '/EliminarPaleConfeccionado'
const REOPEN = '/MoverPalePuntoPaletizadoParaRetrabajarlo'
const WEIGH = '/UpdatePalletWeight'

test.use({ preset: { settings: { 'Paletizado.FinPale.Pesaje': true } } })

/**
 * A label without idPale becomes false instead of being dropped, so comparing with a list of
 * serial numbers also fails when a label of another kind was sent.
 */
const printed = ({ datos }: Erp) =>
  datos.etiquetas.map(label => 'idPale' in label && paleDe(datos, label.idPale).NumeroSerie)

/**
 * Locators are looked up anew at each use, so this can be called before the page is open. The same
 * pallet may stand in both the panel and the popup; summary and rows keep the two lists apart.
 */
function latestPallets({ page, app }: Omit<Scene, 'erp'>) {
  const panel = homePage({ app }).latest
  const popup = page.getByRole('dialog', { name: 'Palés Generados' })
  const summary = panel.getByRole('listitem')
  const rows = popup.getByRole('listitem')
  const sheet = page.getByRole('dialog', { name: 'Peso bruto del palé' })
  const seeMore = () => panel.getByRole('button', { name: 'Ver más' }).click()
  return {
    panel,
    popup,
    summary,
    rows,
    sheet,
    seeMore,
    // Leaves the popup open with its five rows loaded, so a caller can tap a row at once.
    async open() {
      await app.open(HOME)
      await expect(summary).toHaveCount(5)
      await seeMore()
      await expect(rows).toHaveCount(5)
    },
    // The click needs exactly one match: it fails if two rows with this text both offer the
    // button.
    tap: (numeroSerie: string, name: string) =>
      rows.filter({ hasText: numeroSerie }).getByRole('button', { name }).click(),
  }
}

test("lists the point's pallets and reprints one label for a double tap", async ({ page, app, erp }) => {
  const { panel, summary } = latestPallets({ page, app })
  await page.clock.install()
  await app.open(HOME)
  // An array given to toHaveText fixes both the number of rows and their order, here newest first.
  await expect(summary).toHaveText([/38405 P1 · \d.*Lane Late.*56/, /38404/, /38403/, /38402/, /38401/])

  await page.clock.pauseAt(Date.now() + 60_000) // On a busy machine the second tap may come late.
  // The delay spreads the double tap over real time, while on the paused page clock both taps fall
  // at the same instant.
  await summary.nth(1).getByRole('button', { name: 'Imprimir' }).dblclick({ delay: 80 })
  await expect(app.toasts).toContainText('Etiqueta enviada')
  await page.clock.resume()
  await homePage({ app }).choosePoint(1)
  await expect(summary.first()).toHaveText(/38415.*En curso/)
  await homePage({ app }).choosePoint(4)
  await expect(panel).toContainText('aún no tiene palés')
  await expect(app.toasts.locator('.is-stop')).toHaveCount(0)
  // Read after two changes of point, which gives a second label time to turn up.
  expect(printed(erp)).toEqual(['38404'])
})

test('the refresh never blanks the list; a load that was asked for tells its failure', async ({
  page,
  app,
  erp,
}) => {
  const { panel, summary } = latestPallets({ page, app })
  await page.clock.install()
  await app.open(HOME)
  await expect(summary).toHaveCount(5)
  await homePage({ app }).settled()

  // Set only after settled(), so that the single failure meets the timed refresh and not a load
  // from the opening. The wait for the response starts together with the clock jump, or a quick
  // reply could be missed.
  erp.fail({ path: LATEST, status: 500, times: 1 })
  await Promise.all([page.waitForResponse(`**${LATEST}?*`), page.clock.fastForward(30_000)])
  await expect(summary).toHaveCount(5)
  await expect(app.toasts).toBeEmpty()
  await expect(panel.locator('[aria-busy=true]')).toHaveCount(0)

  // Here the failing reply is also held back, which leaves time to see that the old rows stay
  // readable while the list is busy. Once released, the failure empties the list and offers a
  // retry, which succeeds because the fault counts once.
  const release = erp.hold({ path: LATEST, status: 500, times: 1 })
  await page.getByRole('button', { name: 'Actualizar' }).click()
  await expect(panel.locator('[aria-busy=true]')).toContainText('38405')
  release()
  await expect(summary).toHaveCount(0)
  await expect(app.toasts).toBeEmpty()
  await panel.getByRole('button', { name: 'Reintentar' }).click()
  await expect(summary).toHaveCount(5)
})

test('finds a pallet of another point, by number or camera, and goes back to the list', async ({
  page,
  app,
  erp,
}) => {
  const { open, popup, rows, tap, seeMore } = latestPallets({ page, app })
  await open()
  await expect(rows.first()).toContainText(/Frutas del Llano.*Pedido: A\/2184-1/)
  await app.scan('38410')
  await expect(rows).toHaveText([/38410/])
  // Cuts the stock entries down to the first one, so this search is refused. The row of 38410 has
  // to survive that, as the next step prints from it.
  pallet(erp, '38413')!.Existencias.length = 1
  await app.scan('38413')
  await expect(app.toasts).toContainText('le faltan existencias')
  await tap('38410', 'Imprimir')
  await expect.poll(() => printed(erp)).toEqual(['38410'])
  await popup.getByRole('button', { name: 'Quitar' }).click()
  await expect(rows).toHaveCount(5)

  await popup.getByRole('button', { name: 'ESCANEAR' }).click()
  // The camera delivers a longer code that ends in 38410, and it must find the same pallet as the
  // bare number did. Closing the popup afterwards drops the filter, so five rows are back.
  await app.showToCamera('00384123450000038410')
  await expect(rows).toHaveText([/38410/])
  await popup.getByRole('button', { name: 'Cerrar' }).click()
  await seeMore()
  await expect(rows).toHaveCount(5)
})

test('weight and label go to the pallet tapped last, whichever reply comes last', async ({
  page,
  app,
  erp,
}) => {
  const { open, tap, sheet } = latestPallets({ page, app })
  await open()
  await tap('38401', 'Pesar')
  await expect(app.toasts).toContainText('El palé 38401 no está en existencias')

  // Holds what the first weighing asks for. Back then clears the preloader, and 38404 is weighed
  // while the request for 38405 is still open.
  const release = erp.hold({ procedure: 'ArticulosNumerosSerie', times: 1 })
  await tap('38405', 'Pesar')
  await expect(app.preloader).toBeVisible()
  await app.pressBack()
  await tap('38404', 'Pesar')
  await sheet.getByRole('textbox').fill('800')
  // The late reply has to arrive before the confirmation. If it took over the sheet, the 800 would
  // be saved on 38405, which must keep its 916.52.
  await Promise.all([page.waitForResponse('**/EjecutarSPERP*'), release()])
  await sheet.getByRole('button', { name: 'Confirmar' }).click()

  await expect.poll(() => printed(erp)).toEqual(['38404'])
  expect(['38404', '38405'].map(numero => pesoBrutoDe(pallet(erp, numero)!))).toEqual([800, 916.52])
})

test('the label follows the weight, however late that is saved', async ({ page, app, erp }) => {
  await page.clock.install()
  const { open, tap, sheet } = latestPallets({ page, app })
  await open()
  // No weight is typed, so the one the sheet proposes is saved. Its request is the one left open,
  // and both the message and the label are awaited only after the release.
  const release = await leaveHanging({ page, app, erp }, { path: WEIGH }, async () => {
    await tap('38405', 'Pesar')
    await sheet.getByRole('button', { name: 'Confirmar' }).click()
  })
  release()
  await expect(app.toasts).toContainText('Registrado: Peso del palé 38405: 916,52 kg')
  await expect.poll(() => printed(erp)).toEqual(['38405'])
})

test('a reopened pallet cannot be deleted, not even by a search, nor another reopened', async ({
  page,
  app,
  erp,
}) => {
  const { open, popup, summary, rows, tap, seeMore } = latestPallets({ page, app })
  await open()
  await tap('38401', 'Reabrir')
  await expect(app.toasts).toContainText('ya no está en existencias')
  await tap('38404', 'Reabrir')
  await expect(popup).toBeHidden()
  await expect(summary.first()).toHaveText(/38404.*En curso/)

  await seeMore()
  await tap('38405', 'Reabrir')
  await expect(app.toasts).toContainText('Finalícelo antes de reabrir otro')
  await app.scan('38404')
  // The search leaves two rows, yet the tap below works only if a single delete button belongs to
  // 38404.
  await expect(rows).toHaveCount(2)
  await tap('38404', 'Eliminar')
  await expect(app.toasts).toContainText('está reabierto')
  await expect(app.dialog).toBeHidden()
  // One record for the point shows that the refused reopening of 38405 began nothing.
  expect(erp.datos.registros.filter(({ idPunto }) => idPunto === 11)).toHaveLength(1)
})

test('while one write on a pallet is under way no other starts, though back took its preloader', async ({
  page,
  app,
  erp,
}) => {
  const { open, popup, sheet, tap, seeMore } = latestPallets({ page, app })
  // Each entry carries its write through the screen up to the last tap. Reopening closes the
  // popup, so its entry opens the list again for the next step.
  const writes = {
    [WEIGH]: () => tap('38404', 'Pesar').then(() => sheet.getByRole('button', { name: 'Confirmar' }).click()),
    [DELETE]: () => tap('38404', 'Eliminar').then(() => app.answer('Confirmar')),
    [REOPEN]: () =>
      tap('38404', 'Reabrir')
        .then(() => expect(popup).toBeHidden())
        .then(seeMoreOnceFree),
  }
  // While a reply is held the preloader may cover the page, and back takes it away without ending
  // the request.
  async function seeMoreOnceFree() {
    if (await app.preloader.isVisible()) await app.pressBack()
    await seeMore()
  }
  const sent = () => [WEIGH, DELETE, REOPEN].map(path => erp.sent(path).length)
  await open()

  const releaseWeight = erp.hold({ path: WEIGH })
  await writes[WEIGH]()
  await app.pressBack()
  await writes[DELETE]()
  await expect(app.toasts).toContainText(/sigue en curso/i)
  await writes[REOPEN]()
  releaseWeight()
  await expect(app.toasts).toContainText('Peso guardado')
  expect(sent()).toEqual([1, 0, 0])

  const releaseReopening = erp.hold({ path: REOPEN })
  await writes[REOPEN]()
  await writes[WEIGH]()
  await app.pressBack()
  await writes[DELETE]()
  // This question is opened while the reopening is still under way and answered only after it is
  // done. The answer must therefore be judged by the pallet's new state, not by the one it had
  // when the question appeared.
  await tap('38404', 'Eliminar')
  releaseReopening()
  await expect(popup.getByRole('listitem').first()).toHaveText(/38404.*En curso/)
  await app.answer('Confirmar')
  await expect(app.toasts).toContainText('está reabierto')
  // The counts run on from the first half: the 1 for the weight is the earlier one, and only the
  // reopening is new.
  expect(sent()).toEqual([1, 0, 1])
})

test('a late search does not replace the pallet searched after it', async ({ page, app, erp }) => {
  const { open, rows, tap } = latestPallets({ page, app })
  await open()
  const release = erp.hold({ path: '/PalePorNumeroDeSerie', times: 1 })
  await app.scan('38403')
  await app.pressBack()
  await app.scan('38404')
  await expect(rows).toHaveText([/38404/])
  // Lets the held search for 38403 finish after the one for 38404 is already shown. The list is
  // checked again after the tap, when a late replacement would show.
  await Promise.all([page.waitForEvent('requestfinished'), release()])
  await tap('38404', 'Imprimir')
  await expect(rows).toHaveText([/38404/])
})

test('deleting asks first, and ends the filter once it is done', async ({ page, app, erp }) => {
  const { open, rows, tap } = latestPallets({ page, app })
  await open()
  await app.scan('38403')
  await expect(rows).toHaveCount(1)
  await tap('38403', 'Eliminar')
  await app.answer('Cancelar')
  await tap('38403', 'Eliminar')
  await expect(app.dialog).toContainText('38403')
  expect(erp.sent(DELETE)).toEqual([])
  // A refusal must leave the filtered row in place for another try. Only the successful deletion
  // ends the filter, which brings back the four other pallets.
  erp.fail({ path: DELETE, refusal: 'Palé reservado.', times: 1 })
  await app.answer('Confirmar')
  await expect(app.toasts).toContainText('Palé reservado.')
  await expect(app.preloader).toBeHidden()
  await expect(rows).toHaveText([/38403/])
  await tap('38403', 'Eliminar')
  await app.answer('Confirmar')
  await expect(rows).toHaveText([/38405/, /38404/, /38402/, /38401/])
})

testFaults('deleting a made pallet', {
  path: DELETE,
  refreshMs: 30_000,
  // Stops with the question open and hands back the button whose click sends the deletion, so the
  // shared fault cases can set their fault before it is pressed.
  async prepare(scene) {
    const { open, tap } = latestPallets(scene)
    await open()
    await tap('38404', 'Eliminar')
    return scene.app.dialog.getByRole('button', { name: 'Confirmar' })
  },
  retry: scene => latestPallets(scene).tap('38404', 'Eliminar'),
  expectRecorded: ({ erp }) =>
    expect(erp.datos.pales.filter(({ idPunto }) => idPunto === 11).map(pale => pale.NumeroSerie)).toEqual([
      '38401',
      '38402',
      '38403',
      '38405',
    ]),
  // The panel and the popup must both have lost 38404, newest first, whereas the stored pallets
  // above are compared in ascending order.
  async expectShown(scene) {
    const { summary, rows } = latestPallets(scene)
    for (const list of [summary, rows]) await expect(list).toHaveText([/38405/, /38403/, /38402/, /38401/])
  },
})
