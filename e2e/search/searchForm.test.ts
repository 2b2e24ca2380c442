/*
 * Works four search fields of one test page in a browser, a different label in each test. Every
 * test reaches its field through searchField and reads the text in the input, and in places the
 * page's own labelled outputs too. The page can set the field by itself, refuse a choice or ask
 * before it searches, and the tests follow each of these.
 */
import { expect, test } from '../fixtures'
import { searchField } from '../support/searchField'

test.beforeEach(({ app }) => app.open('/test/SearchForm'))

test('the screen hears only what the user changes, and the field follows the screen', async ({
  page,
  app,
}) => {
  const field = searchField(page, 'Fruta')
  await expect(field.input).toHaveValue('F2 Naranja')
  await field.press('Siguiente')
  await expect(field.input).toHaveValue('F3 Pomelo')
  // 'Vaciar' is a button of the page and not of the field, so this change comes from outside and
  // must not be reported as the user's.
  await page.getByRole('button', { name: 'Vaciar' }).click()
  await expect(field.input).toHaveValue('')
  await expect(field.input).toHaveAttribute('aria-invalid', 'true')
  await field.press('Buscar')
  await expect(field.rows).toHaveCount(3)
  await app.pressBack()
  await field.search('lim')
  await expect(field.input).toHaveAttribute('aria-invalid', 'false')
  await field.press('Quitar')
  // Three entries for four changes: 'Siguiente' gave F3, 'lim' gave F1 and 'Quitar' gave none,
  // while the emptying by the page added nothing.
  await expect(page.getByLabel('Eventos')).toHaveText('F3 F1 none')
})

test('what the screen does not take is taken back', async ({ page, app }) => {
  const field = searchField(page, 'Fija')
  await field.replace('Naranja')
  await expect(field.input).toHaveValue('F2 Naranja')
  await field.replace('Pomelo')
  await expect(field.input).toHaveValue('F2 Naranja')

  for (const giveUp of [
    () => field.input.blur(),
    () => field.input.fill('kiwi').then(() => field.press('Buscar')),
    () =>
      field
        .press('Buscar')
        .then(() => expect(field.rows).toHaveCount(3))
        .then(() => app.pressBack()),
  ]) {
    // Each round starts by clearing the field, and the refused clearing has to be undone once the
    // user leaves by blur, by a search for 'kiwi' or by closing the list.
    await field.press('Quitar')
    await expect(field.input).toBeFocused()
    await giveUp()
    await expect(field.input).toHaveValue('F2 Naranja')
  }
})

test('a source may ask a question and give up, which leaves the free text', async ({ page, app }) => {
  const field = searchField(page, 'Con pregunta')
  const question = page.getByRole('alertdialog')
  await expect(field.input).toHaveValue('a mano')
  await field.search('kiwi')
  await expect(question).toContainText('¿Buscar q:kiwi?')
  await question.getByRole('button', { name: 'Cancelar' }).click()
  await expect(page.locator('.feedback-backdrop')).toBeHidden()
  await expect(page.getByLabel('Texto', { exact: true })).toHaveText('kiwi')
  // allTextContents reads once without waiting, so the backdrop has to be gone first. Toasts that
  // hold nothing but blanks are allowed.
  expect(await app.toasts.allTextContents()).not.toContainEqual(expect.stringMatching(/\S/))

  await field.press('Leer un código')
  await page.locator('.manual-entry input').fill('841')
  await page.keyboard.press('Enter')
  await expect(question).toContainText('¿Buscar barcode:841?')
  await question.getByRole('button', { name: 'Continuar' }).click()
  await expect(field.input).toHaveValue('F1 Limón')
  await expect(page.getByLabel('Texto', { exact: true })).toHaveText('')
})

test('several records: ticked, typed, and emptied by the screen', async ({ page }) => {
  const field = searchField(page, 'Varias')
  const chosen = page.getByLabel('Elegidas')
  await expect(field.input).toHaveValue('2 elementos seleccionados')
  await field.press('Quitar')
  await field.press('Buscar')
  for (const code of ['F1', 'F3']) await field.list.getByLabel(code).check()
  await field.list.getByRole('button', { name: 'Seleccionar' }).click()
  await expect(chosen).toHaveText('F1 F3')
  await page.getByRole('button', { name: 'Vaciar' }).click()
  // Waits for the page's emptying to reach the field, so that 'nar' adds to nothing and F2 stands
  // alone.
  await expect(field.input).toHaveValue('')
  await field.search('nar')
  await expect(chosen).toHaveText('F2')
  await field.press('Quitar')
  await expect(chosen).toHaveText('')
})
