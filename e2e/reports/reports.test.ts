/*
 * Runs reports from the list or straight from given parameters, and follows each one to its drawn
 * canvas or its message. The tests look at three things: how typed values are checked, kept and
 * sent, how failures are told, and what becomes of an answer that arrives after the user has
 * stopped waiting. Requests are held or made to fail before the run button is pressed.
 */
import type { ImpresoAplicacion } from '@tillora/common/informes'
import { expect, test } from '../fixtures'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'

const LIST = '/common/reports/frmReports'
const RUN = '/EjecutarImpresoAplicacion/'

test('a report with each kind of parameter is run and read, and keeps its values', async ({
  page,
  app,
  erp,
}) => {
  // Has to come before the page is opened.
  app.preset({ contracts: true })
  await app.open(LIST)
  // An array checks number and order as well: exactly two sections, these two.
  await expect(app.screen.locator('.uc-acordeon section')).toHaveText([
    /Contratos.*Solicitud.*Clientes/,
    'Agricultores',
  ])
  await app.screen.getByText('Solicitud de compras').click()
  const run = app.screen.getByRole('button', { name: 'Continuar' })
  await expect(page.getByLabel('Desde')).toHaveValue('05/03/2024')
  await expect(page.getByLabel('Solo contratos')).toHaveValue('true')

  await page.getByLabel('Precio').fill('1.020')
  await page.getByLabel('Copias').fill('2,5')
  await searchField(page, 'Familias').input.fill('Cítricos')
  await run.click()
  await expect(app.toasts).toContainText('«Cítricos» no está elegido')
  // One visible reason for each bad field, in the order of the form: the missing farmer, the text
  // not chosen from the list, the price 1.020, and 2,5 copies, which is not a whole number.
  await expect(app.screen.locator('.reason:visible')).toHaveText([/Falta/, /Cítricos/, /1\.020/, /entero/])
  await searchField(page, 'Familias').input.fill('')
  await run.click()
  await expect(app.dialog).toContainText('Existen parámetros requeridos')
  await app.answer()
  // Neither of the two attempts may have sent anything.
  expect(erp.sent(RUN)).toEqual([])

  await app.pressBack()
  await app.screen.getByText('Solicitud de compras').click()
  // Even values that were refused are still there after leaving the report and coming back.
  await expect(page.getByLabel('Precio')).toHaveValue('1.020')
  await expect(page.getByLabel('Copias')).toHaveValue('2,5')

  const proveedor = erp.datos.proveedores.find(({ Codigo }) => Codigo === 'P003') // Of two companies.
  const farmer = searchField(page, 'Agricultores *')
  await farmer.search('P003')
  await searchField(page, 'Paises').pick('España')
  await page.getByLabel('Precio').fill('12,5')
  await page.getByLabel('Copias').fill('2')
  await run.click()
  await expect(app.screen.locator('canvas')).toBeVisible()
  const { Parametros } = erp.sent(RUN)[0]!.body as ImpresoAplicacion
  // The values go out in the order of the parameters and in the server's notation: 05/03/2024
  // becomes 2024-03-05T00:00:00, 12,5 becomes '12.5' and true becomes 'True'. Fields left empty
  // are sent as null. The fourth only has to be some text that is not empty.
  expect(Parametros!.map(({ Valor }) => Valor)).toEqual([
    proveedor!.Codigo,
    null,
    null,
    expect.stringMatching(/./),
    '2024-03-05T00:00:00',
    '12.5',
    '2',
    'True',
    null,
    1,
    'b7e1',
  ])

  // The first step back leads from the drawn report to its parameters, the second to the list.
  await app.pressBack()
  await expect(run).toBeVisible()
  await app.pressBack()
  await app.screen.getByText('Solicitud de compras').click()
  await expect(farmer.input).toHaveValue(`${proveedor!.Nombre} ${proveedor!.Codigo}`)
  await expect(page.getByLabel('Precio')).toHaveValue('12,5')
})

test('a report that fails says why, and a list that fails leads back', async ({ app, erp }) => {
  await app.open('/report-complete-params/', { report: { Nombre: 'Vacío' } })
  // Only a refusal shows its own text. `valor: false` means that nothing was found, while `valor:
  // true` without a document is told as an error, just like status 500.
  for (const [fault, text] of [
    [{ refusal: 'Sin permiso' }, 'Sin permiso'],
    [{ body: { valor: false } }, 'No se han encontrado datos'],
    [{ body: { valor: true } }, 'Ocurrio un error'],
    [{ status: 500 }, 'Ocurrio un error'],
  ] as const) {
    erp.fail({ path: RUN, times: 1, ...fault })
    await app.screen.getByRole('button', { name: 'Continuar' }).click()
    await expect(app.dialog).toContainText(text)
    await app.answer()
  }

  erp.fail({ status: 500 })
  await app.open(LIST)
  await expect(app.dialog).toContainText('No es posible obtener los informes')
  await app.answer()
  // This is the name of the report opened before, so closing the dialog has led back to it.
  await expect(app.screen).toContainText('Vacío')
})

test('a slow report that was cancelled does not open over what is changed next', async ({
  page,
  app,
  erp,
}) => {
  // Its description is null, and the form must not print that word.
  const name = { Id: 1, Nombre: 'Texto', Descripcion: null, TipoParametro: 'String', Visible: true }
  const day = { Id: 2, Nombre: 'Desde', Descripcion: 'Desde', TipoParametro: 'DateTime', Visible: true }
  await app.open('/report-complete-params/', { report: { Nombre: 'Compras', Parametros: [name, day] } })
  const answer = erp.hold({ path: RUN, times: 1 })
  const run = app.screen.getByRole('button', { name: 'Continuar' })
  await expect(run).toBeVisible()
  await expect(app.screen).not.toContainText('null')
  await run.click()
  await app.preloader.waitFor()
  await app.pressBack()
  await expect(app.toasts).toContainText('Proceso cancelado')
  // Set up before the answer is let go, or the response could pass unnoticed. Waiting for it to
  // finish ensures that it has arrived in full before the date is changed.
  const late = page.waitForResponse(response => response.url().includes(RUN))
  answer()
  await (await late).finished()
  await pickDay(page.getByLabel('Desde'), 15)

  // The hold covered one request only, so this run is answered at once and must reach its report.
  await run.click()
  await app.screen.locator('canvas').waitFor()
})

test('a slow report that nobody waits for any longer is not told as failed', async ({ page, app, erp }) => {
  // Installed before opening, so that the ten seconds below pass on the page's own timers and the
  // button to stop waiting is there.
  await page.clock.install()
  await app.open('/report-complete-params/', { report: { Nombre: 'Compras' } })
  const answer = erp.hold({ path: RUN, times: 1 })
  const run = app.screen.getByRole('button', { name: 'Continuar' })
  await run.click()
  await app.preloader.waitFor()
  await page.clock.fastForward(10_000)
  await app.preloader.getByRole('button', { name: 'Dejar de esperar' }).click()
  answer()

  // Goes on with no dialog to answer in between: the abandoned run must not have reported a
  // failure.
  await run.click()
  await app.screen.locator('canvas').waitFor()
})

test('where the device knows no farmers, none is required', async ({ page, app, erp }) => {
  const farmer = {
    Id: 1,
    Nombre: 'CodigoProveedor',
    TipoParametro: 'String',
    Visible: true,
    SolicitarSiempre: true,
  }
  // Both parameters are always asked for and start empty. Filling in Lote alone is enough to send
  // the report, so the complaint before it was not about the farmer.
  const Parametros = [farmer, { ...farmer, Id: 2, Nombre: 'Lote', Descripcion: 'Lote' }]
  await app.open('/report-complete-params/', { report: { Nombre: 'Compras', Parametros } })
  await app.screen.getByRole('button', { name: 'Continuar' }).click()
  await expect(app.dialog).toContainText('Existen parámetros requeridos')
  await app.answer()
  await page.getByLabel('Lote').fill('7')
  await app.screen.getByRole('button', { name: 'Continuar' }).click()
  // Exactly one, so the first press sent nothing.
  await expect.poll(() => erp.sent(RUN)).toHaveLength(1)
})
