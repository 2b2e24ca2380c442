/*
 * Checks which batch a point's goods are booked on when the batch lists load, refresh, fail or
 * come from an earlier load. Each test opens the multipoint page, changes what the ERP holds or
 * how it replies, and reads the outcome from the highlighted row, the selection kept in
 * localStorage or the labels in `erp.datos.etiquetas`. Rows show a batch's number while labels
 * hold its id, so 1194 on the page is `idPartida` 194 in a label. Replies are failed, held or
 * awaited by path, which must be arranged before the tap that sends the request.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { PartidaEnPuntoDevolcado } from '@tillora/common/traceability/partida'
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { openMultipoint } from './multipointPage'

const OF_POINT = '/UltimasPartidasVolcadasXPuntoPaletizadoConInformacionDeKilosDisponibles'
const OF_LINE = '/UltimasPartidasVolcadasConInformacionDeKilosDisponibles'

/** The number of the batch that goods would be booked on. */
const batchInForce = (page: Page) =>
  page.evaluate(() => {
    // Reads the stored selection once, without the retries of `expect(locator)`, so the page must
    // have written it by the time of the call. With no batch the result is undefined, which fails
    // against any expected number.
    const stored = JSON.parse(localStorage.traceability) as { partidaSeleccionada: PartidaEnPuntoDevolcado }
    return stored.partidaSeleccionada.Partida?.Numero
  })

test('the first batch of each point is selected, and only the selected row shows its kilos', async ({
  page,
  app,
  erp,
}) => {
  const { batches, p9 } = await openMultipoint({ page, app, erp })
  const rows = batches.getByRole('listitem')
  // An array fixes both the count and the order of the rows. Only the first pattern goes on to
  // kilos: 1.630 packed less 5.850 dumped gives -4.220. The `$` after the state shows that nothing
  // follows it in the other rows.
  await expect(rows).toHaveText([
    /1192.*5\.850kg volcados1\.630kg envasados-4\.220/,
    /1192.*Activa$/,
    /1193.*Activa$/,
    /1194→ Volcador 1.*Finalizada$/,
  ])

  await rows.last().click()
  await expect(batches.locator('[aria-current]')).toContainText('1194')
  await expect(rows.filter({ hasText: 'kg envasados' })).toHaveText([/1194.*3\.480/])
  expect(await batchInForce(page)).toBe(1194)

  await p9.button('P9').click()
  await expect(rows).toHaveText([/1192.*Volcador 2.*kg envasados/, /1193/])
  expect(await batchInForce(page)).toBe(1192)
  // Matching against an array also checks its length, so a second request for the point's batches
  // would fail here.
  expect(erp.sent(OF_POINT)).toMatchObject([
    { query: { idPuntoPaletizado: '62', cantidadPartidasFinalizadasRecuperar: '20' } },
  ])
})

test('of the batches of a point, the first one in use is selected', async ({ page, app, erp }) => {
  // `Mensaje` is JSON inside JSON, hence the two rounds of parsing and stringifying. The route has
  // to stand before P11 is tapped, or the rows would arrive in their usual order.
  await page.route(`**${OF_POINT}*`, async route => {
    const response = await route.fetch()
    const json = (await response.json()) as { Mensaje: string }
    const rows = JSON.parse(json.Mensaje) as PartidaEnPuntoDevolcado[]
    await route.fulfill({ response, json: { ...json, Mensaje: JSON.stringify(rows.reverse()) } })
  })
  const { p11, batches } = await openMultipoint({ page, app, erp })
  await p11.button('P11').click()
  await expect(batches.locator('[aria-current]')).toContainText('Activa')
})

test('a batch chosen in the popup is in force without a highlight; a failed load keeps the popup list', async ({
  page,
  app,
  erp,
}) => {
  const ofTheLine = erp.datos.volcados.filter(({ idPuntoVolcado }) => [61, 62].includes(idPuntoVolcado))
  // The copies get negated Ids so that they stay distinct from the dumps they were made from.
  erp.datos.volcados.push(...ofTheLine.map(volcado => ({ ...volcado, Id: -volcado.Id })))
  const { batches, inPopup } = await openMultipoint({ page, app, erp })
  await batches.getByRole('button', { name: 'Ver más' }).click()
  await app.popup.getByText('P/0001193').first().click()
  expect(await batchInForce(page)).toBe(1193)
  await expect(batches.locator('[aria-current]')).toHaveCount(0)

  erp.fail({ path: OF_LINE, status: 500 })
  await inPopup('Cargar más').click()
  await expect(app.toasts).toContainText('Compruebe la conexión')
  await expect(app.popup.getByRole('listitem')).toHaveCount(8)
  // The failed request counts as sent too: 100 is what "Cargar más" asked for, while the popup
  // kept the rows it had.
  expect(erp.sent(OF_LINE).map(({ query }) => query.cantidadPartidasFinalizadasRecuperar)).toEqual([
    '20',
    '50',
    '100',
  ])
})

test("a refresh keeps the operator's batch, and otherwise takes the one in use now", async ({
  page,
  app,
  erp,
}) => {
  const multi = await openMultipoint({ page, app, erp })
  const { p10, batches } = multi
  const refresh = app.screen.getByRole('button', { name: 'Actualizar' })
  await multi.applyTemplates()
  await p10.enter(4, '1194')
  // The wait is set up together with the tap, because a reply that came before it would be missed.
  await Promise.all([page.waitForResponse(`**${OF_POINT}*`), refresh.click()])
  await p10.button('Confirmar').click()
  await expect.poll(() => erp.datos.etiquetas).toEqual([{ idPartida: 194, envases: 4, kilos: 50 }])

  // Confirming ends the hold of the operator's choice, so the highlight is back on 1192 although
  // 1194 was just booked.
  await expect(batches.locator('[aria-current]')).toContainText('1192')
  for (const volcado of erp.datos.volcados)
    if (volcado.idPartida === 192) volcado.FechaFin = volcado.FechaInicio
  await refresh.click()
  await expect(batches.locator('[aria-current]')).toContainText('1193')
})

test('while a point stays selected its batch follows the dump, though not under a typed total or in place of a chosen one', async ({
  page,
  app,
  erp,
}) => {
  // The clock goes in before the page opens, so that the timers the page sets can be moved on by
  // the test.
  await page.clock.install()
  const multi = await openMultipoint({ page, app, erp })
  const { p10, batches } = multi
  const current = batches.locator('[aria-current]')
  const { volcados } = erp.datos
  const [of1192, of1194] = [192, 194].map(id => volcados.find(({ idPartida }) => idPartida === id)!)
  // Ends every dump by setting its end to its start, then adds at most one that is still open,
  // marked by `FECHA_VACIA`. The growing array length gives each addition a new Id. The minute
  // that passes at the end makes the page load the batches again.
  async function dumpOnly(volcado?: typeof of1192) {
    for (const other of volcados) other.FechaFin = other.FechaInicio
    if (volcado) volcados.push({ ...volcado, Id: volcados.length + 90_000, FechaFin: FECHA_VACIA })
    await page.clock.fastForward(60_000)
  }
  async function refreshAfter(change: () => unknown) {
    // Started before the change and awaited after it, since the reply may arrive while `change` is
    // still running.
    const loaded = page.waitForResponse(`**${OF_POINT}*`)
    await change()
    await loaded
  }
  await multi.applyTemplates()
  await p10.button('P10').click()
  await expect(current).toContainText('1192')

  await dumpOnly(of1194!)
  await expect(current).toContainText('1194')
  await refreshAfter(() => dumpOnly()) // What has been dumped last is still being packed.
  // The total is typed on 1194 without Enter. The dump then moves to 1192 once before Enter and
  // once after it, and the label must still say 194.
  await p10.containers.fill('4')
  await refreshAfter(() => dumpOnly(of1192))
  await p10.containers.press('Enter')
  await refreshAfter(() => dumpOnly(of1192))
  await p10.button('Confirmar').click()
  await expect.poll(() => erp.datos.etiquetas).toEqual([{ idPartida: 194, envases: 4, kilos: 50 }])

  await p10.enter(5, '1194')
  await p10.button('Cancelar').click()
  await p10.button('P10').click()
  await expect(current).toContainText('1192')
  // 1192 is still being dumped, so only the operator's tap can explain that 1194 outlasts the next
  // load.
  await batches.getByRole('button').filter({ hasText: '1194' }).first().click()
  await refreshAfter(() => page.clock.fastForward(60_000))
  await p10.enter(6)
  await expect(p10.button('Confirmar')).toContainText('1194')
})

test('when the batches of a point cannot be loaded, nothing is booked on the one before', async ({
  page,
  app,
  erp,
}) => {
  const multi = await openMultipoint({ page, app, erp })
  const { p10, batches } = multi
  await multi.applyTemplates('1194')
  // Only one request fails, which lets "Reintentar" succeed. Until then 1194, in force before the
  // tap, must not receive the goods.
  erp.fail({ path: OF_POINT, times: 1, status: 500 })
  await p10.button('P10').click()
  await expect(batches).toContainText('No se han podido cargar')
  await expect(app.toasts.filter({ hasText: 'conexión' })).toHaveCount(0)
  await p10.button('Aumentar').click()
  await p10.button('Confirmar').click()
  await expect(app.toasts).toContainText('Elija primero una partida')

  // The total raised before the retry is kept: one container of 12.5 kg goes to 1192 without being
  // entered again.
  await batches.getByRole('button', { name: 'Reintentar' }).click()
  await p10.button('Confirmar').click()
  await expect.poll(() => erp.datos.etiquetas).toEqual([{ idPartida: 192, envases: 1, kilos: 12.5 }])
})

test("without Wi-Fi a point's last list shows again, and the operator alone chooses in it", async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const multi = await openMultipoint({ page, app, erp })
  const { p9, p10, batches } = multi
  const rows = batches.getByRole('listitem')
  await multi.applyTemplates()
  await p10.button('P10').click()
  await expect(rows).toHaveText([/1192/, /1194/])
  await p9.button('P9').click()
  await expect(rows).toHaveText([/1192/, /1193/])
  // Both lists have loaded by now. An error from the server still shows as a failure; the earlier
  // list returns only once the device is offline.
  erp.fail({ path: OF_POINT, times: 1, status: 500 })
  await p10.button('P10').click()
  await expect(batches).toContainText('No se han podido cargar')

  await page.context().setOffline(true)
  await batches.getByRole('button', { name: 'Reintentar' }).click()
  await expect(rows).toHaveText([/1192/, /1194/])
  await p9.button('P9').click()
  await expect(rows).toHaveText([/1192/, /1193/])
  await p10.button('P10').click()
  await expect(rows).toHaveText([/1192/, /1194/])
  await p10.button('Aumentar').click()
  await p10.button('Confirmar').click()
  await expect(app.toasts).toContainText('Elija primero una partida')

  await rows.last().click()
  await page.clock.fastForward(60_000)
  await page.context().setOffline(false)
  const count = erp.sent(OF_POINT).length
  // Each poll moves the clock a minute and returns the number of requests so far, so polling
  // itself drives the refreshes.
  const refresh = async () => (await page.clock.fastForward(60_000), erp.sent(OF_POINT).length)
  await expect.poll(refresh).toBeGreaterThan(count + 1) // The second one waits for the reply to the first.
  await p10.button('Confirmar').click()
  await expect.poll(() => erp.datos.etiquetas).toEqual([{ idPartida: 194, envases: 1, kilos: 12.5 }])
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 412, height: 915 }, hasTouch: true })

  test('the batch in force stays in sight and its panel is one tap away; a typed total counts without Enter', async ({
    page,
    app,
    erp,
  }) => {
    const multi = await openMultipoint({ page, app, erp })
    const { p10 } = multi
    await multi.applyTemplates()
    // Holding the list keeps the panel loading while a total is raised, and the note must already
    // name the batch in force.
    const release = erp.hold({ path: OF_POINT, times: 1 })
    await p10.button('P10').tap()
    await p10.button('Aumentar').tap()
    await expect(p10.card.getByRole('status')).toContainText('Cargando')
    const inForce = multi.points.getByRole('note', { name: 'Partida' })
    await expect(inForce).toBeInViewport()
    await expect(inForce).toContainText('P/0001192')
    await multi.tool('Partidas').tap()
    release()
    await expect(multi.batches.locator('[aria-current]')).toContainText('P/0001192')
    await expect(p10.button('Confirmar')).not.toBeInViewport()
    // Choosing a batch brings the card back into view, so that "Confirmar" can be tapped without
    // scrolling by hand.
    await multi.batches.getByText('P/0001194').tap()
    await expect(p10.button('Confirmar')).toBeInViewport()
    await expect(inForce).toBeInViewport()
    await expect(inForce).toContainText('P/0001194')

    await p10.card.getByLabel('Envases', { exact: true }).fill('7')
    await p10.button('Confirmar').tap()
    await expect.poll(() => erp.datos.etiquetas).toEqual([{ idPartida: 194, envases: 7, kilos: 87.5 }])
  })
})
