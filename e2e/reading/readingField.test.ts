/*
 * Checks which field on /test/Reading gets a code that arrives as keystrokes, and that those keys
 * press no button and answer no alert on their way. `app.scan` sends a whole code at once,
 * `scanAtPace` sets the milliseconds between keys, and `scanInParts` runs a step in the middle of
 * a code. The events list shows the field that took each reading, and toasts show the ones
 * refused. Focus matters throughout, so many tests place it on purpose before they scan.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { scanAtPace, scanInParts } from '../support/scan'

const events = (page: Page) => page.locator('.events li')
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

test.beforeEach(({ app }) => app.open('/test/Reading'))

test('thirty codes at a scanner’s pace are taken in order, and none answers an alert', async ({
  page,
  app,
  erp,
}) => {
  // The slow reply makes readings pile up, so their order depends on the page and not on the speed
  // of the answers.
  erp.fail({ procedure: 'LECTURA', body: [], delayMs: 150 })
  // The prefix goes to multiples of 3 and the `!` to 4, 14 and 24. So n = 0 gives `ERP 84000`, n =
  // 4 gives `84004!` and n = 24 gives `ERP 840024!`. Codes with `!` raise an alert.
  const codes = Array.from(
    { length: 30 },
    (_, n) => `${n % 3 ? '' : 'ERP '}8400${n}${n % 10 === 4 ? '!' : ''}`,
  )
  // Enter on this focused button would open the help popup; the count of popups at the end shows
  // that no code did that.
  await page.getByRole('button', { name: 'Ayuda' }).focus()
  for (const code of codes) await app.scan(code)

  // The alerts must wait for `answer`, in reading order. An Enter from a later code that closed
  // one would make this loop miss it.
  for (const code of codes.filter(code => code.endsWith('!'))) {
    await expect(events(page)).toContainText([code])
    await expect(app.dialog).toContainText(`No existe ${code}`)
    await app.answer()
  }
  await expect(events(page)).toHaveText(codes.map(code => `pale ${code}`))
  await expect(app.popup).toHaveCount(0)
})

test('exactly one field listens: the one used last, of the top popup or the page in front', async ({
  page,
  app,
}) => {
  const listening = page.locator('.reading-field.selected')
  await expect(listening).toHaveText('Código del palé')
  await page.getByLabel('Caja', { exact: true }).click()
  // `listening` has to match a single element, or the expectation fails, so this also proves that
  // the first field has stopped.
  await expect(listening).toContainText('Otro palé')

  await tap(page, 'Cajas')
  await expect(listening).toHaveText('Código de la caja')
  await app.scan('1')
  await app.pressBack()
  await expect(listening).toContainText('Otro palé')
  await app.scan('2')
  await expect(events(page)).toHaveText(['caja 1', 'validateInput 2'])

  await app.open('/test/Reading')
  await app.scan('3')
  await expect(app.screen.locator('.events li')).toHaveText(['pale 3'])
  // The page in front took 3 in its own first field; going back must restore the choice made on
  // the page behind.
  await app.pressBack()
  await expect(listening).toContainText('Otro palé')
})

test('another text field keeps its keys until a popup covers it', async ({ page, app }) => {
  async function takeNotes() {
    await page.getByLabel('Notas').click()
    await expect(page.locator('.reading-field.selected')).toHaveCount(0)
    await page.getByLabel('Notas').fill('golpe')
  }
  // The focus moves to the notes between the 4 and its Enter. This reading yields no event, and
  // the text stays as it was typed.
  await scanAtPace(page, 200, '4', takeNotes, '\r')
  // A dispatched click does not move the focus, so the notes still hold it when the popup opens.
  await page.getByRole('button', { name: 'Cajas' }).dispatchEvent('click')
  await app.scan('7')
  await expect(events(page)).toHaveText(['caja 7'])
  await expect(page.getByLabel('Notas')).toHaveValue('golpe')
})

test('a reading that no field can take is refused aloud', async ({ page, app }) => {
  await tap(page, 'Ayuda')
  await scanInParts(page, '38412\r')
  // The advice differs by cause: close the window, read again when the field is disabled, or no
  // codes are read here.
  await expect(app.toasts).toContainText('Lectura no atendida: 38412. Cierre antes esta ventana.')
  await app.pressBack()

  await app.open('/test/Reading', { scanner: { allowManualCodeEntry: true, disabled: true } })
  await app.screen.getByRole('button', { name: 'Abrir el escáner', exact: true }).click()
  await expect(app.popup.getByLabel('Código de barras')).toBeDisabled()
  await app.scan('38413')
  await expect(app.toasts).toContainText('Lectura no atendida: 38413. Vuelva a leer.')
  await expect(events(page)).toHaveCount(0)
  await app.pressBack()

  // Nor does the page behind this popup take any.
  await app.open('/test/Overlays', { kind: 'popup' })
  await app.screen.getByRole('button', { name: 'Abrir' }).click()
  await expect(app.popup).toBeVisible()
  await app.scan('38414')
  await expect(app.toasts).toContainText('38414. Aquí no se leen códigos.')
})

test('a slow reading presses no button either, and is taken or refused whole', async ({ page, app }) => {
  await page.getByRole('button', { name: 'Ayuda' }).focus()
  // Both the space and the Enter would press the focused button if they reached it.
  await scanAtPace(page, 150, '84 10\r')
  await expect(events(page)).toHaveText(['pale 84 10'])

  await tap(page, 'Ayuda')
  await app.popup.getByRole('button', { name: 'Cerrar' }).focus()
  async function expectRefused() {
    await expect(app.toasts).toContainText('Lectura no atendida: 38 41')
    await expect(app.popup).toBeVisible()
  }
  // The Enter that belongs to the refused code must leave the popup open, but a later Enter on its
  // own is an ordinary key and presses Cerrar.
  await scanAtPace(page, 150, '38 41\r', expectRefused, '\r')
  await expect(app.popup).toBeHidden()
})

test('a code stays whole when a popup opens, or the host empties the field, between two keys', async ({
  page,
  app,
}) => {
  // The popup opens after 384, yet its field gets all of 38412 and the field behind keeps nothing.
  await scanInParts(page, '384', () => tap(page, 'Cajas'), '12\r')
  await app.pressBack()
  await expect(page.getByLabel('Código del palé')).toHaveValue('')

  await page.getByLabel('Caja', { exact: true }).click()
  await scanInParts(
    page,
    '80E',
    () => app.screen.locator('.page').first().dispatchEvent('empty-selector'),
    'MB1\r',
  )
  await expect(events(page)).toHaveText(['caja 38412', 'validateInput 80EMB1'])
})

test('the selector switches between its modes, and hands on typed and camera codes', async ({
  page,
  app,
}) => {
  await page.getByLabel('Caja', { exact: true }).fill('half')
  await app.screen.getByRole('radio', { name: 'Otro palé' }).click()
  // The text `half` was dropped with the change of mode, so Enter validates an empty value.
  await page.getByLabel('Otro palé').press('Enter')
  await app.screen.getByRole('radio', { name: 'Caja' }).click()
  await tap(page, 'Escanear')
  await app.showToCamera('C1')
  await expect(events(page)).toHaveText([
    'change PALET',
    'validateInput',
    'change BOX',
    'openReadCode',
    'codeScannerRead C1',
    'validateInput C1',
    'codeScannerClose',
  ])
})

test('a code that is kept in the field is replaced by the next one', async ({ page, app }) => {
  await app.open('/test/Reading', { selector: { clearOnValidate: false } })
  const field = app.screen.getByLabel('Caja', { exact: true })
  await field.click()
  await app.scan('11')
  await app.scan('22')
  await app.screen.getByRole('button', { name: 'Bloquear' }).click()
  // The previous code is still in the field, and a button was tapped in between; 33 must replace
  // 22, not follow it.
  await app.scan('33')
  await expect(events(page)).toHaveText(['validateInput 11', 'validateInput 22', 'validateInput 33'])
  await expect(field).toHaveValue('33')
})

test('so it is after a tap that takes its selection away, but a hand can add to it', async ({
  page,
  app,
}) => {
  await app.open('/test/Reading', { selector: { clearOnValidate: false } })
  const field = app.screen.getByLabel('Caja', { exact: true })
  for (const code of ['38412', '38413']) {
    await field.click()
    await app.scan(code)
  }
  await field.click()
  await field.press('End')
  // At 120 ms a key this counts as typing by hand, so the 7 is added at the end: 38413 becomes
  // 384137.
  await page.keyboard.type('7\n', { delay: 120 })
  await expect(events(page)).toHaveText([
    'validateInput 38412',
    'validateInput 38413',
    'validateInput 384137',
  ])
})

test('a fast hand corrects in the middle of a code', async ({ page }) => {
  await page.getByLabel('Código del palé').click()
  await page.keyboard.type('84009')
  // Removes the 9. The cursor then goes to just after the 8, where 512 turns 8400 into 8512400.
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Home')
  await page.keyboard.press('ArrowRight')
  await page.keyboard.type('512')
  await page.keyboard.press('Enter')
  await expect(events(page)).toHaveText(['pale 8512400'])
})

test('no text keeps a code: the field in front takes it', async ({ page, app }) => {
  const notes = page.getByLabel('Notas')
  await notes.fill('golpe')
  for (const code of ['38412', '7102']) await app.scan(code) // The second is a worker's card.
  await expect(events(page)).toHaveText(['pale 38412', 'pale 7102'])
  await expect(notes).toHaveValue('golpe')
  // Slow keys belong to the notes, and so does the quick pair after them: a 7 and an Enter alone
  // are not a reading, so the events stay at two.
  await notes.pressSequentially('12\n', { delay: 60 })
  await scanAtPace(page, 40, '7\r') // On a keypad, two fingers are as fast once.
  await expect(notes).toHaveValue(/7\s*$/)
  await expect(events(page)).toHaveCount(2)
})
