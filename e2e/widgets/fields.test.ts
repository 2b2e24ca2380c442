/*
 * Drives the page at /test/Fields, opened afresh before each test, through its quantities,
 * switches, text area, search, choices and questions. Two things are compared: what a widget
 * shows, and what the page has reported, which expectHeard checks. An expectation lists just the
 * reports since the previous one, so the order of steps within a test matters, and a call without
 * values means that nothing new was reported.
 */
import { expect, test } from '../fixtures'
import { expectHeard } from '../support/expectHeard'

test.beforeEach(({ app }) => app.open('/test/Fields'))

test('a typed quantity is read, rounded and kept within its bounds', async ({ page }) => {
  // The values after the shown text are the expected reports, and a row without them expects
  // silence. The rows share one page, so their order counts: 7.1261 is rounded to 7,13, and typing
  // 7,13 next changes nothing and reports nothing. Text that is no number empties Kilos (null) but
  // turns Cajas into 0. In 1.020,5 the dot groups thousands and the comma marks decimals, giving
  // 1020.5.
  for (const [name, typed, shown, ...heard] of [
    ['Kilos', '12,5', '12,5', '12.5'],
    ['Kilos', '7.1261', '7,13', '7.13'],
    ['Kilos', '7,13', '7,13'],
    ['Kilos', '1.020,5', '1020,5', '1020.5'],
    ['Kilos', '9999', '2000', '2000'],
    ['Kilos', '-3', '0', '0'],
    ['Kilos', 'x', '', 'null'],
    ['Cajas', '9', '4'],
    ['Cajas', '', '0', '0'],
    ['Cajas', 'x', '0'],
  ] as const) {
    const field = page.getByRole('textbox', { name })
    await field.fill(typed)
    await field.press('Enter')
    await expect(field).toHaveValue(shown)
    await expectHeard(page, ...heard)
  }
})

test('after a tap typing replaces the quantity, also one that the user has just typed', async ({ page }) => {
  const field = page.getByRole('textbox', { name: 'Kilos' })
  await field.fill('1234')
  await field.press('Enter')
  await field.focus()
  // The field already has the focus here, so the selection has to come from the tap itself and not
  // from gaining focus.
  await field.click()
  await page.keyboard.press('7')
  await expect(field).toHaveValue('7')
  // The 7 has not been confirmed with Enter. Without a new selection the next key would be added
  // to it instead of leaving a lone 8.
  await field.click()
  await page.keyboard.press('8')
  await expect(field).toHaveValue('8')
})

test('a label read into a quantity is refused aloud, and the quantity stays', async ({ page, app }) => {
  const field = page.getByRole('textbox', { name: 'Kilos' })
  await field.fill('12,5')
  // The scan comes while the field is focused and its 12,5 is still unconfirmed, which is when the
  // digits of a label could end up in the quantity.
  await app.scan('4201000001')
  await expect(app.toasts).toContainText('4201000001')
  await expect(field).toHaveValue('12,5')
  // Leaving the field confirms it. The single report of 12.5 shows that neither the scan nor the
  // refusal reported anything before.
  await field.blur()
  await expectHeard(page, '12.5')
})

test('a quantity that reads both ways is refused, and so is the tap that would save it', async ({
  page,
  app,
}) => {
  const field = page.getByRole('textbox', { name: 'Kilos' })
  // With three digits after a lone dot this can be 1020 or 1,02, unlike 7.1261 above, which can
  // only be a decimal.
  await field.fill('1.020')
  // This button sets Kilos to 1234,5 when it works, as a later test shows. The field staying empty
  // therefore proves that the tap was refused together with the text.
  await page.getByRole('button', { name: 'Poner' }).click()
  await expect(app.toasts).toContainText('Escriba 1020 o 1,020')
  await expect(field).toHaveValue('')
  await expectHeard(page, 'null')
})

test('a step goes on from what was just typed, and the cursor stays, also at the maximum', async ({
  page,
}) => {
  const [kilos, cajas] = ['Kilos', 'Cajas'].map(name => page.getByRole('textbox', { name }))
  const increase = page.getByRole('button', { name: 'Aumentar' })
  await kilos!.fill('0,2')
  await increase.first().click()
  // The typed value is reported before the step, which adds 0.1 to it. Plain floating point would
  // give 0.30000000000000004, so the sum must be rounded too.
  await expectHeard(page, '0.2', '0.3')
  await expect(kilos!).toBeFocused()

  await cajas!.click()
  await expect(increase.last()).toBeDisabled()
  // A normal click would wait for the button to become enabled and time out. Forcing it checks
  // that a tap on the disabled button does not take the cursor out of the field.
  await increase.last().click({ force: true })
  await expect(cajas!).toBeFocused()
})

test('what code sets is shown and not reported; a refused switch goes back', async ({ page }) => {
  const area = page.getByLabel('Observaciones')
  // The height is between 100 and 199 pixels at first and has two digits once the button has set
  // another text, so the area also follows its content when code changes it.
  await expect(area).toHaveCSS('height', /^1\d\dpx/)
  await page.getByRole('button', { name: 'Poner' }).click()
  await expect(page.getByRole('textbox', { name: 'Kilos' })).toHaveValue('1234,5')
  await expect(page.getByRole('textbox', { name: 'Cajas' })).toHaveValue('2')
  await expect(page.getByRole('switch', { name: 'Reservar' })).toBeChecked()
  await expect(area).toHaveCSS('height', /^\d\dpx/)

  await page.getByText('Reservar').click()
  await page.getByText('Negado').click()
  // The values set by the button are absent from the reports. Reservar had been switched on by it,
  // so the tap reports false; Negado reports true and yet ends up off, because the change is
  // refused.
  await expectHeard(page, 'false', 'true')
  await expect(page.getByRole('switch', { name: 'Negado' })).not.toBeChecked()
})

test('a search needs its least length, and its button then clears', async ({ page, app }) => {
  const field = page.getByLabel('Agricultor')
  // Two characters are refused but stay in the field, so the next two complete "Vega".
  await field.pressSequentially('Ve\n')
  await expect(app.toasts).toContainText('3 caracteres')
  await field.pressSequentially('ga\n')
  await page.getByRole('button', { name: 'Borrar' }).click()
  await expect(field).toHaveValue('')
  await page.getByRole('button', { name: 'Buscar' }).click()
  await expect(field).toBeFocused()
  // The refused search and the press on the empty field leave no report. Clearing reports a change
  // to an empty text.
  await expectHeard(page, 'change Vega', 'change ')
})

test('a choice is reported and shown; dismissing chooses nothing', async ({ page, app }) => {
  await page.getByRole('button', { name: 'Elegir' }).click()
  await page.getByText('TODOS').click()
  await page.getByRole('button', { name: 'TODOS' }).click()
  await app.pressBack()
  await page.getByRole('button', { name: 'Buscador' }).click()
  await page.getByRole('button', { name: 'Añada uno' }).click()
  await expectHeard(page, 'TODOS', 'true', 'icon')
})

test('a double tap answers one question, and dismissing answers none', async ({ page, app }) => {
  const ask = page.getByRole('button', { name: 'Preguntar' })
  await ask.click()
  // Confirming the first question brings up the one for Palé 2, where the second click could land.
  // That question must still be open and unanswered afterwards.
  await app.dialog.getByRole('button', { name: 'Confirmar' }).dblclick()
  await expect(page.locator('.actions-modal.modal-in')).toContainText('Palé 2')
  await app.answer('Cancelar')
  await expectHeard(page, 'ok', 'eliminado 1', 'cancel', 'conservado 2')

  for (const dismiss of [app.pressBack, () => page.locator('.actions-backdrop').click()]) {
    await ask.click()
    // Hovering waits until the dialog has stopped moving, so that the dismissal meets a fully
    // opened one.
    await app.dialog.hover()
    await dismiss()
    await expect(app.dialog).toBeHidden()
  }
  await expectHeard(page)
})

test('a question asked as a promise is false however it is closed', async ({ page, app }) => {
  for (const [close, ...heard] of [
    [() => app.answer('Confirmar'), 'ok', 'respuesta true'],
    [() => app.answer('Cancelar'), 'cancel', 'respuesta false'],
    [app.pressBack, 'respuesta false'],
    [() => page.getByText('Preguntar').dispatchEvent('click'), 'respuesta false'],
  ] as const) {
    await page.getByRole('button', { name: 'Consultar' }).click()
    await page.locator('.actions-modal.modal-in').hover()
    await close()
    await expectHeard(page, ...heard)
  }
})
