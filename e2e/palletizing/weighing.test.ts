/*
 * Runs the pallet weighing screen end to end: a pallet is read, its sheet opened, a gross weight
 * typed and confirmed, and the result checked on the screen and in what the demo ERP recorded or
 * received. The steps come from weighing(), and read has to precede open, because the sheet
 * belongs to the pallet read last. Failures and delays are set up with erp before the request they
 * are meant for. The closing testFaults block reuses the same steps for saving under faults.
 */
import { pesar, pesoBrutoDe } from '@tillora/demo-erp/packing/existencias'
import { expect, test } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { openAt, pallet } from './home/homePage'
import { barcode, weighing } from './weighingPage'
import { leaveHanging } from '../support/leaveHanging'

const PAGE = '/production/traceability/palletizing/FrmWeighingSystem'
const SAVE = '/UpdatePalletWeight'

test('from the menu: reads a pallet by camera, weighs it and prints its label', async ({
  page,
  app,
  erp,
}) => {
  const { summary, read, open, weight, confirm } = weighing({ page, app })
  await app.open('/')
  await app.screen.getByText('Pesaje de palés').click()
  await page.getByRole('button', { name: 'ESCANEAR' }).click()
  await app.showToCamera(barcode('38405'))
  await expect(summary).toContainText(/38405.*916,52 kg.*56/)
  await expect(app.screen.getByRole('listitem')).toHaveText([/Lane Late.*Caja.*56 envases.*916,52 kg brutos/])

  await open()
  await expect(weight).toBeFocused()
  await page.keyboard.type('1812,5')
  // Set after the camera read, so it catches the read that follows the save. Until release() the
  // old 916,52 kg stays on the screen, marked busy, and then gives way to 1.812,5 kg.
  const release = erp.hold({ path: '/ObtenePalePorCodigoDeBarras', times: 1 })
  await confirm.click()
  await expect(app.toasts).toContainText('Peso guardado')
  await expect(app.preloader).toBeHidden() // The next pallet need not wait until this one is read again.
  await expect(app.screen.locator('[aria-busy=true]')).toContainText('916,52 kg')
  release()
  await expect(summary).toContainText('1.812,5 kg')
  await expect(app.screen.locator('[aria-busy=true]')).toHaveCount(0)

  // Both clicks hit the same button, yet a single idPale may reach etiquetas.
  await page.getByRole('button', { name: 'Imprimir' }).dblclick({ delay: 40 })
  const printed = [{ idPale: pallet(erp, '38405')!.Id }]
  await expect.poll(() => erp.datos.etiquetas).toEqual(printed)
  await read('38404') // A second label would have been printed by now.
  expect(erp.datos.etiquetas).toEqual(printed)
})

test('every opening shows the weight of its own pallet, and only a number is saved', async ({
  page,
  app,
  erp,
}) => {
  const { sheet, read, open, weight, confirm } = weighing({ page, app })
  pesar(pallet(erp, '38404')!, 812.5)
  await app.open(PAGE)
  await read('38405')
  await open()
  // Three digits after the point could be thousands or decimals, so the sheet asks which is meant
  // instead of saving. One digit is unambiguous: the fault block below types 812.5 and expects
  // 812.5 recorded.
  await weight.fill('1.020')
  await confirm.click()
  await expect(sheet).toContainText('Escriba 1020 o 1,020')
  // Nothing, a unit, a negative number and a whole pallet barcode: each has to raise an alert, and
  // the check at the end of the test proves that no save went out.
  for (const typed of ['', '12 kg', '-5', barcode('38404')]) {
    await weight.fill(typed)
    await confirm.click()
    await expect(sheet.getByRole('alert')).toBeVisible()
  }
  // The sheet has to survive this click, since its weight field is filled right after it.
  await page.mouse.click(20, 300)
  await weight.fill('')
  await app.scan('38404')
  await app.pressBack()
  await expect(sheet).toBeHidden()

  await read('38404')
  await open()
  await expect(sheet).toContainText('38404')
  // This is the weight that pesar gave 38404 at the start. Neither the stored weight of 38405 nor
  // anything typed for it may show up here.
  await expect(weight).toHaveValue('812,5')
  expect(erp.sent(SAVE)).toEqual([])
})

test('a weight that is tapped is replaced by the next one typed, not added to it', async ({ page, app }) => {
  const { read, open, weight } = weighing({ page, app })
  await app.open(PAGE)
  await read('38405')
  await open()
  await weight.click()
  await page.keyboard.type('752,5')
  // Tapping the field again makes the next typing replace its content; otherwise 749 would be
  // added to the 752,5 already there.
  await weight.click()
  await page.keyboard.type('749')
  await expect(weight).toHaveValue('749')
})

test('a weight that was not accepted is offered again, once, and for no other pallet', async ({
  page,
  app,
  erp,
}) => {
  const { sheet, read, open, weight, confirm } = weighing({ page, app })
  await app.open(PAGE)
  await read('38405')
  erp.fail({ path: SAVE, body: { Valor: false, Mensaje: 'Palé bloqueado' } })
  await open()
  await weight.fill('812,5')
  await confirm.click()
  await app.answer()

  // The order matters. 38404 must show its own weight although 812,5 was just refused for 38405,
  // then 38405 offers the refused weight, and cancelling that drops it, so the third opening is
  // back at 916,52.
  for (const [numeroSerie, offered] of [
    ['38404', '916,52'],
    ['38405', '812,5'],
    ['38405', '916,52'],
  ] as const) {
    await read(numeroSerie)
    await open()
    await expect(weight).toHaveValue(offered)
    // The note is expected with 812,5 and expected to be absent in the other two rounds.
    await expect(sheet.getByText('aún no está guardado')).toBeVisible({ visible: offered === '812,5' })
    await sheet.getByRole('button', { name: 'Cancelar' }).click()
  }
})

test('a weight without an answer is asked about wherever the pallet is weighed next', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ settings: { 'Paletizado.FinPale.Pesaje': true } })
  const { summary, read, open, weight, confirm } = weighing({ page, app })
  // Installed before the first page is opened, so that the page's timers run on the test's clock
  // from the start.
  await page.clock.install()
  await (await (await openAt({ app, erp }, 11)).madePallet('38404', 'Pesar')).click()
  await weight.fill('812')
  // The save of 812 is left without an answer, and times: 1 lets the next save through. Weighing
  // the same pallet at 912 from another page therefore asks about the 812 kg first; after
  // release() the 912 is sent too, which makes two saves.
  const release = await leaveHanging({ page, app, erp }, { path: SAVE, times: 1 }, () => confirm.click())
  await app.pressBack()

  await app.open(PAGE)
  await read('38404')
  await open()
  await weight.fill('912')
  await confirm.click()
  await expect(app.dialog).toContainText('Peso del palé 38404: 812 kg')
  release()
  await expect(summary).toContainText('912 kg')
  expect(erp.sent(SAVE)).toHaveLength(2)
})

test('a read that fails is told and leaves the pallet shown', async ({ page, app, erp }) => {
  const { read, summary } = weighing({ page, app })
  await app.open(PAGE)
  await read('38405')
  await page.getByRole('radio', { name: 'Número de serie' }).click()
  for (const [code, text] of [
    ['38401', 'no está en existencias'],
    ['99999', 'No existe ningún palé'],
    ['38404', 'ha respondido con un error'],
  ] as const) {
    if (code === '38404') erp.fail({ path: '/PalePorNumeroDeSerie', status: 500 })
    await app.scan(code)
    await expect(app.dialog).toContainText(text)
    await app.answer()
  }
  // None of the three failed reads may have cleared or replaced the pallet that was read before
  // them.
  await expect(summary).toContainText('38405')
})

test('a number typed as a barcode names the switch, and the label after it is read as one', async ({
  page,
  app,
}) => {
  const { summary, read } = weighing({ page, app })
  await app.open(PAGE)
  // Enters the same five digits in whichever field is named: as a barcode they match no pallet, as
  // a serial number they find 38404.
  const type = async (name: string) => {
    await page.getByRole('textbox', { name }).fill('38404')
    await page.getByRole('textbox', { name }).press('Enter')
  }
  await type('Código de barras')
  await expect(app.dialog).toContainText(/No existe.*elija antes «Número de serie»/s)
  await app.answer()
  await page.getByRole('radio', { name: 'Número de serie' }).click()
  await type('Número de serie')
  await expect(summary).toContainText('38404')
  await expect(page.getByRole('textbox')).not.toBeFocused() // The on-screen keyboard would cover the weight.
  // The switch still stands on serial number, but this scans a full barcode, which has to be
  // recognised all the same.
  await read('38405')
})

testFaults('weighing', {
  path: SAVE,
  // Stops short of the save and returns the button unclicked, which leaves the click to
  // testFaults.
  async prepare(scene) {
    const { read, open, weight, confirm } = weighing(scene)
    await scene.app.open(PAGE)
    await read('38405')
    await open()
    await weight.fill('812.5')
    return confirm
  },
  // Opens the sheet without typing again, because a weight that was not accepted is offered anew.
  retry: scene => weighing(scene).open(),
  expectRecorded: ({ erp }) => expect(pesoBrutoDe(pallet(erp, '38405')!)).toBe(812.5),
  expectShown: scene => expect(weighing(scene).summary).toContainText(/38405.*812,5 kg/),
})
