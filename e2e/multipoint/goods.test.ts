/*
 * Checks how goods are entered at a point: the operator sets a new total, and confirming it books
 * the difference on the batch in force and asks for a label. An unconfirmed total holds the page
 * until it is confirmed or cancelled. The tests go through the cards of P9 and P10 and compare the
 * totals shown with the labels the ERP has recorded, so a refused or cancelled entry must leave no
 * label behind.
 */
import { expect, test as base } from '../fixtures'
import { signInForm } from '../support/signInForm'
import { LABEL, openMultipoint, type Multipoint } from './multipointPage'

const test = base.extend<{ multi: Multipoint }>({
  // Runs before the body of each test that asks for `multi`, so holds and failures set there do
  // not touch the opening of the page or the templates.
  async multi({ page, app, erp }, use) {
    const multi = await openMultipoint({ page, app, erp })
    await multi.applyTemplates()
    await use(multi)
  },
})

test('new totals must be greater, and hold the page until they are confirmed or cancelled', async ({
  multi: { p10, p9 },
  app,
  erp,
}) => {
  await p10.fillUpTo(8)
  await p10.calculator.click() // A tap on the disabled calculator selects its point.
  await p10.button('Aumentar').click()
  await expect(p10.card.getByRole('status')).toHaveText('+1 · 12,5 kg Naranja Lane Late')
  // Back at 8, the total equals what is already there, and confirming is refused because nothing
  // would be added.
  await p10.button('Disminuir').click()
  await p10.button('Confirmar').click()
  await expect(app.toasts).toContainText('más envases')

  // The switch uncouples the two figures, so the containers rise to 9 while the kilos stay at 100
  // and are refused in turn.
  await p10.card.getByRole('switch').click()
  await p10.button('Aumentar').click()
  await p10.button('Confirmar').click()
  await expect(app.toasts).toContainText('más kilos')

  await p9.button('P9').click()
  await expect(app.toasts).toContainText('Confirme o cancele')
  await app.pressBack()
  await app.screen.getByRole('navigation').getByRole('button', { name: 'Paletizado', exact: true }).click()
  await p10.button('Cancelar').click()
  await p10.expectTotals(8, '100,00')
  // The single label is that of the first 8; none of the refused or cancelled totals sent one.
  expect(erp.sent(LABEL)).toHaveLength(1)
})

test('from its first digit on a total holds the page, whatever is tapped next', async ({
  multi: { p10, p9 },
  app,
  erp,
}) => {
  await p9.fillUpTo(2)
  await p10.button('P10').click()
  await p10.containers.fill('7')
  await expect(p9.button('Finalizar')).toBeDisabled()
  await expect(p10.button('Finalizar')).toBeHidden()
  await p10.button('Confirmar').click()
  await p10.expectTotals(7, '87,50')

  await p10.button('P10').click()
  await p10.containers.fill('9')
  // "Aumentar" counts on from the typed 9, not from the 7 already booked.
  for (const [envases, kilos] of [
    [10, '125,00'],
    [11, '137,50'],
  ] as const) {
    await p10.button('Aumentar').click()
    await p10.expectTotals(envases, kilos)
  }
  await app.pressBack()
  await p9.button('P9').click()
  await expect(app.toasts).toContainText('Confirme o cancele')
  await p10.button('Cancelar').click()
  await p10.expectTotals(7, '87,50')
  expect(erp.datos.etiquetas).toMatchObject([{ envases: 2 }, { envases: 7 }])
})

test('weighed kilos and counted containers do not change each other without a word', async ({
  multi: { p10 },
  page,
  app,
  erp,
}) => {
  await p10.enter(30)
  // A container weighs 12.5 kg, so 372,5 kg fill 29 whole ones (29.8 rounded down), while 30
  // containers weigh 375. Each confirmation only tells of the change and books nothing, as the
  // single label at the end shows.
  for (const [field, typed, change] of [
    ['Kilos', '372,5', 'Envases: 30 → 29'],
    ['Envases', '30', 'Kilos: 372,5 → 375'],
    ['Kilos', '372,5', 'Envases: 30 → 29'],
  ] as const) {
    await p10.card.getByLabel(field, { exact: true }).click()
    await page.keyboard.type(typed)
    await p10.button('Confirmar').click()
    await expect(app.toasts).toContainText(change)
  }
  // Uncoupled again, the count can go from 29 to 30 and leave the weighed 372.5 kg as they are.
  await p10.card.getByRole('switch').click()
  await p10.button('Aumentar').click()
  await p10.button('Confirmar').click()
  await expect.poll(() => erp.datos.etiquetas).toEqual([{ idPartida: 192, envases: 30, kilos: 372.5 }])
})

test('a batch of another family is marked, and not taken; the quantities wait for the right one', async ({
  multi: { p9, batches },
  app,
  erp,
}) => {
  await p9.enter(3, '1193')
  await expect(p9.card).toContainText('Otra familia')
  await p9.button('Confirmar').click()
  await expect(app.toasts).toContainText('No se ha añadido nada')
  expect(erp.sent(LABEL)).toEqual([])
  // The 3 containers typed earlier are still there; only the batch changes, and they are booked at
  // 10 kg each.
  await batches.getByRole('button').filter({ hasText: '1192' }).click()
  await p9.button('Confirmar').click()
  await expect.poll(() => erp.datos.etiquetas).toEqual([{ idPartida: 192, envases: 3, kilos: 30 }])
})

test('nothing is booked on the batch of the point before, and a double tap books once', async ({
  multi,
  app,
  erp,
}) => {
  const { p10 } = multi
  await multi.batches.getByRole('button').filter({ hasText: '1193' }).click()
  // While P10's batches are held, 1193 from before must not count as its batch.
  const release = erp.hold({
    path: '/UltimasPartidasVolcadasXPuntoPaletizadoConInformacionDeKilosDisponibles',
  })
  await p10.button('P10').click()
  await p10.button('Aumentar').click()
  await expect(p10.button('Confirmar')).toBeDisabled()
  // `click` would wait for the button to be enabled; a dispatched event does not, so it tries the
  // tap while the list is still loading.
  await p10.button('Confirmar').dispatchEvent('click')
  release()

  await p10.button('Confirmar').dblclick({ delay: 40 })
  await expect.poll(() => erp.datos.etiquetas).toEqual([{ idPartida: 192, envases: 1, kilos: 12.5 }])
  await p10.fillUpTo(2) // By now the second tap has opened what it has hit.
  await expect(app.popup).toBeHidden()
})

test('a slow or failed label neither holds up the next goods nor takes them away', async ({
  multi: { p10, line },
  page,
  app,
  erp,
}) => {
  const next = line.getByRole('button', { name: 'Siguiente' })
  const release = erp.hold({ path: LABEL, times: 1, body: { Valor: false, Mensaje: 'Impresora sin papel.' } })
  await p10.fillUpTo(2)
  await p10.fillUpTo(5)
  await expect.poll(() => erp.datos.etiquetas).toHaveLength(1)
  await expect(next).toBeDisabled()
  release()
  await expect(app.toasts).toContainText('Impresora sin papel.')
  await expect(next).toBeEnabled()
  // With no `times` the failure lasts until `mend`. The dialog names 2 containers, the step from 5
  // to 7, and the goods stay although their label failed.
  erp.fail({ path: LABEL, status: 500 })
  await p10.fillUpTo(7)
  await expect(app.dialog).toContainText('Etiqueta de 2 envases en P10')
  await p10.expectTotals(7, '87,50')

  await app.answer()
  erp.mend()
  erp.hold({ path: LABEL })
  // Installed only now, as the earlier steps ran in real time. It has to precede the label whose
  // waiting time is skipped, since that label is never answered.
  await page.clock.install()
  await p10.fillUpTo(8)
  await expect(next).toBeDisabled()
  await page.clock.fastForward(10_000)
  await expect(next).toBeEnabled()
})

test('goods come off only when their popup is confirmed', async ({ multi, app }) => {
  const { p10 } = multi
  await p10.button('Mercancía').click()
  await expect(app.toasts).toContainText('no tiene mercancía')
  await p10.fillUpTo(2)
  // Both passes delete the goods inside the popup and differ only in how it is closed. Going back
  // comes first because it leaves the 2 containers for the second pass. The functions are called
  // detached from their objects, so they must not rely on `this`.
  for (const [close, envases, kilos] of [
    [app.pressBack, 2, '25,00'],
    [multi.confirmPopup, 0, '0,00'],
  ] as const) {
    await p10.button('Mercancía').click()
    await multi.inPopup('Eliminar').click()
    await app.answer('Eliminar')
    await close()
    await p10.expectTotals(envases, kilos)
    await expect(p10.button('Envasado')).toBeVisible()
  }
})

test('a sign-out that would take goods off the device names them first', async ({
  multi: { p10 },
  page,
  app,
}) => {
  await p10.fillUpTo(10)
  await app.pressBack()
  // Stops with the question open, so that either answer can follow; after "Cancelar" the whole way
  // can be walked again.
  const signOut = async () => {
    await page.locator('.page-current .panel-open').click()
    await page.getByRole('navigation').getByRole('button', { name: 'Cerrar sesión' }).click()
    await expect(app.dialog).toContainText('Palé de 10 envases y 125 kg en P10')
  }
  await signOut()
  await app.answer('Cancelar')
  await signOut()
  await app.answer('Cerrar sesión')
  await signInForm(page).user.waitFor()
})

test('tells that goods are not saved, also when the app has told of its storage before', async ({
  multi: { p10 },
  page,
  app,
}) => {
  // Makes every later write to storage fail until the page is reloaded.
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })
  await p10.button('P10').click()
  await app.answer()
  // The general warning has been answered already, yet the first goods must bring their own. The
  // next ones count in the page without a repeated dialog.
  await p10.fillUpTo(2)
  await expect(app.dialog).toContainText('se perderá al cerrar')
  await app.answer()
  await p10.fillUpTo(3)
  await p10.expectTotals(3, '37,50')
  await expect(app.dialog).toBeHidden()
})
