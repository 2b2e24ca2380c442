/*
 * Tests the search field on the app's test screen, whose settings differ from test to test. The
 * helpers below supply numbered customers, queue one reply, read the filters that were requested,
 * and find the screen's log of events. Most tests compare that log and those filters at the end,
 * which shows both what the screen was told and that no search was sent twice. A reply has to be
 * queued before the search that is to get it.
 */
import type { Page } from '@playwright/test'
import { expect, test, type Erp } from '../fixtures'
import { searchField } from '../support/searchField'

const procedure = 'Clientes'
/**
 * Ids count from 1, so `customers(2)` gives C1 Frutas 1 and C2 Frutas 2, and the row at index n
 * has Id n + 1.
 */
const customers = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    Id: index + 1,
    Codigo: `C${index + 1}`,
    Nombre: `Frutas ${index + 1}`,
  }))
/**
 * Uses `fail` without a status to give an ordinary reply with this body. It serves one request, so
 * each search needs its own call.
 */
const answer = (erp: Erp, body: unknown[]) => erp.fail({ procedure, body, times: 1 })
/**
 * The first parameter of each request, in the order sent, such as 'q:C1'. Comparing the whole list
 * also catches a search too many.
 */
const filtersSent = (erp: Erp, name = procedure) =>
  erp.sent(name).map(({ body }) => (body as { Parametros: { Valor: string }[] }).Parametros[0]?.Valor)
const heard = (page: Page) => page.getByLabel('Eventos')

test('one match is chosen, several are offered, and a dismissed list clears', async ({ page, app, erp }) => {
  await app.open('/test/Search')
  const field = searchField(page, 'Cliente')
  await expect(field.input).toBeVisible()
  await expect(page.locator('.search-list')).toHaveCount(0)

  answer(erp, customers(1))
  // The colon must arrive unchanged inside the filter, as 'q:a:b'.
  await field.search('a:b')
  await expect(field.input).toHaveValue('C1 Frutas 1')
  await expect(field.input).toBeDisabled()
  await field.press('Quitar')

  answer(erp, customers(3))
  await field.search('fru ') // As a tablet's keyboard completes a word.
  await expect(field.rows).toHaveText([/Frutas 1/, /Frutas 2.*Bloqueado/, /Frutas 3/])
  await app.pressBack()
  await expect(field.input).toHaveValue('')

  answer(erp, customers(3))
  await field.press('Buscar')
  // The second click of the double click must not choose again: the log below holds a single 2,
  // the Id of the row at index 1.
  await field.rows.nth(1).dblclick()
  await expect(field.list).toBeHidden()
  // The log in order: nothing at the start, customer 1 chosen, removed, the list dismissed,
  // customer 2 chosen.
  await expect(heard(page)).toHaveText('none 1 none none 2')
  expect(filtersSent(erp)).toEqual(['q:a:b', 'q:fru', 'q:'])
})

test('a search that is too short, fails or finds nothing says so', async ({ page, app, erp }) => {
  const settings = { minTextSearch: 2, autoFocusOnEmptySearchResult: true, keepFieldValue: true }
  await app.open('/test/Search', { settings })
  const field = searchField(page, 'Cliente')
  await field.input.fill('a')
  await field.press('Buscar')
  await expect(app.toasts).toContainText('mínimo de caracteres: 2')
  // Typed at the keyboard without clicking the field: 'ab' results only if the field kept both its
  // text and the focus after the warning.
  await page.keyboard.type('b')
  await expect(field.input).toHaveValue('ab')

  erp.fail({ procedure, status: 500, times: 1 })
  await field.search('x')
  await expect(app.toasts).toContainText('ha respondido con un error')
  await expect(field.input).toHaveValue('x')

  answer(erp, [])
  await field.search('y')
  await expect(app.toasts).toContainText('No se han encontrado resultados')
  await expect(field.input).toBeFocused()

  answer(erp, customers(1))
  // The scanned code must replace the 'y' that is still in the field: the filter sent is 'q:C1'.
  await app.scan('C1')
  await expect(heard(page)).toHaveText('none 1')
  expect(filtersSent(erp)).toEqual(['q:x', 'q:y', 'q:C1'])

  await page.getByRole('button', { name: 'Otra vez' }).click()
  await expect(field.input).toBeFocused()
})

for (const olderComesLast of [true, false])
  test(`the newer search wins when it answers ${olderComesLast ? 'first' : 'last'}`, async ({
    page,
    app,
    erp,
  }) => {
    await app.open('/test/Search', { settings: { searchCancellationText: 'Cancelada' } })
    const field = searchField(page, 'Cliente')
    const replies = []
    for (const customer of customers(2)) {
      replies.push(erp.hold({ procedure, body: [customer], times: 1 }))
      await field.search(customer.Codigo)
      // The first request must be out before its preloader is dismissed and the next search
      // begins, so that each hold catches its own customer.
      await expect.poll(() => filtersSent(erp)).toContain(`q:${customer.Codigo}`)
      await app.pressBack()
      await expect(app.toasts).toContainText('Cancelada')
    }
    // `reverse()` releases C2 before C1. In either order C2 has to stay in the field, and C1 must
    // not even appear in the log.
    for (const release of olderComesLast ? replies.reverse() : replies) {
      const reply = page.waitForResponse('**/EjecutarSPERP')
      release()
      await (await reply).finished()
    }
    await expect(field.input).toHaveValue('C2 Frutas 2')
    await expect(heard(page)).toHaveText('none 2')
  })

test('leaving the input, or its button, searches once', async ({ page, app, erp }) => {
  await app.open('/test/Search', { settings: { controlBlur: true } })
  const field = searchField(page, 'Cliente')
  erp.fail({ procedure, body: customers(1) })
  await field.input.fill('uno')
  await field.input.blur()
  await field.press('Quitar')
  await field.input.fill('dos')
  // Pressing the button takes the focus from the input, which by itself starts a search. The click
  // that follows must not send 'dos' a second time.
  await field.press('Buscar')
  await expect(heard(page)).toHaveText('none 1 none 1')
  expect(filtersSent(erp)).toEqual(['q:uno', 'q:dos'])
})

test('who types right after emptying the field keeps the first letter', async ({ page, app, erp }) => {
  await page.clock.install()
  await app.open('/test/Search', { settings: { autofocusOnDeselection: true } })
  const field = searchField(page, 'Cliente')
  answer(erp, customers(1))
  await field.search('uno')
  await expect(field.input).toBeDisabled()
  // Stops the page's time, so that from here on timers fire only through `runFor`. This puts the
  // first letter reliably before anything that the removal has delayed.
  await page.clock.pauseAt(Date.now() + 5000)
  await field.press('Quitar')
  await field.input.click()
  await page.keyboard.type('f')
  // Lets delayed work run between 'f' and 'ru'. If a late focus selected the text, 'ru' would
  // replace the 'f'.
  await page.clock.runFor(200)
  await page.keyboard.type('ru')
  await expect(field.input).toHaveValue('fru')
})

// The expected log and filters for each setting. When the code is searched, it gets the prefix and
// the customer's Id is logged; otherwise the bare code goes to the screen and no request is sent.
for (const [dontQrSelect, events, filters] of [
  [false, 'none qr 1', ['q:cb:C1']],
  [true, 'none qr C1', []],
] as const)
  test(`a code that the camera reads ${dontQrSelect ? 'goes to the screen' : 'is searched'}`, async ({
    page,
    app,
    erp,
  }) => {
    const qrSearchParams = {
      showInputButton: true,
      fabButtonShow: false,
      autoOpenCamera: true,
      barcodeSearchPrefix: 'cb:',
    }
    await app.open('/test/Search', { settings: { qrSearchShow: true, qrSearchParams, dontQrSelect } })
    const field = searchField(page, 'Cliente')
    answer(erp, customers(1))
    await field.press('Leer un código')
    await app.showToCamera('C1')
    await expect(heard(page)).toHaveText(events)
    await expect(field.input).toHaveValue(dontQrSelect ? '' : 'C1 Frutas 1')
    await expect(page.locator('html')).not.toHaveClass(/camera-showing/)
    expect(filtersSent(erp)).toEqual(filters)
  })

test('a code scanned into the field is searched as by its scanner, or as typed if it has none', async ({
  page,
  app,
  erp,
}) => {
  const { input, press } = searchField(page, 'Cliente')
  // The same parameters are given both times, yet the prefix may be used only while the scanner is
  // on: 'q:cb:84001' first, then plain 'q:84001'.
  for (const qrSearchShow of [true, false]) {
    const qrSearchParams = { showInputButton: true, barcodeSearchPrefix: 'cb:', allowManualCodeEntry: true }
    await app.open('/test/Search', { settings: { qrSearchShow, qrSearchParams } })
    answer(erp, customers(1))
    await app.screen.getByLabel('Cliente', { exact: true }).click()
    await app.scan('84001')
    await expect(app.screen.getByLabel('Cliente', { exact: true })).toHaveValue('C1 Frutas 1')
  }
  expect(filtersSent(erp)).toEqual(['q:cb:84001', 'q:84001'])

  // The last round had the scanner off. Back returns to the screen of the round before, which has
  // the button pressed below.
  await app.pressBack()
  await press('Quitar')
  await press('Leer un código')
  await expect(app.popup.getByRole('radio')).toHaveCount(0) // It has no use for serial numbers.
  await expect(input).toHaveValue('')
})

test('a scanner that closes without a reading says so', async ({ page, app }) => {
  await app.open('/test/Search', { settings: { qrSearchShow: true } })
  await searchField(page, 'Cliente').press('Leer un código')
  // The camera has to be showing before it is closed, or the test would not cover closing an open
  // scanner.
  await expect(page.locator('html')).toHaveClass(/camera-showing/)
  await page.getByRole('button', { name: 'Cerrar' }).click()
  await expect(heard(page)).toHaveText('none qr no-qr')
})

test('without its bar it is a list that the screen opens, whole each time', async ({ page, app, erp }) => {
  erp.fail({ procedure, body: customers(3) })
  await app.open('/test/Search', { settings: { showBar: false } })
  const field = searchField(page, 'Cliente')
  // The rows at index 2 and 0 are the customers 3 and 1. Both openings must ask with an empty
  // filter, so the first choice does not narrow the second list.
  for (const row of [2, 0]) {
    await page.getByRole('button', { name: 'Elegir' }).click()
    await field.rows.nth(row).click()
  }
  await expect(heard(page)).toHaveText('none 3 1')
  await expect(field.input).toHaveCount(0)
  expect(filtersSent(erp)).toEqual(['q:', 'q:'])
})

test('the screen marks the field, and takes the mark away', async ({ page, app }) => {
  await app.open('/test/Search')
  const { input } = searchField(page, 'Cliente')
  await page.getByRole('button', { name: 'Avisar' }).click()
  await expect(input).toHaveAttribute('aria-invalid', 'true')
  await page.getByRole('button', { name: 'Calmar' }).click()
  await expect(input).toHaveAttribute('aria-invalid', 'false')
})

test('the arrows go round the list, and the field follows its default', async ({ page, app }) => {
  await app.open('/test/Search')
  const field = searchField(page, 'Línea')
  await expect(field.input).toHaveValue('L2 · Calibrador cítricos grande')
  // From the default L2 the first step goes to L1, the head of the list. After that the arrows
  // follow L1, L2, L3 and wrap at both ends: back from L1 is L3, on from L3 is L1.
  for (const [arrow, line] of [
    ['Siguiente', /L1/],
    ['Anterior', /L3/],
    ['Anterior', /L2/],
    ['Siguiente', /L3/],
    ['Siguiente', /L1/],
  ] as const) {
    await field.press(arrow)
    await expect(field.input).toHaveValue(line)
  }
  await page.getByRole('button', { name: 'Sin línea' }).click()
  await expect(field.input).toHaveValue('')
  await expect(page.getByLabel('Línea comunicada')).toHaveText('none')
  await field.search('MALLA')
  await expect(field.input).toHaveValue('L3 · Mallas')
})

test('the list grows by scrolling and paging, and each opening starts afresh', async ({ page, app }) => {
  // 45 records in steps of 20 make three pages, the last with five rows.
  const settings = { defaultEtitiesList: customers(45), showPaginationBar: true, searchNotFoundText: 'Nadie' }
  await app.open('/test/Search', { settings })
  const field = searchField(page, 'Cliente')
  const { list, rows } = field
  const pageInput = list.getByLabel('Página', { exact: true })
  await field.press('Buscar')
  await expect(list).toContainText('Mostrando 20 de 45')
  await rows.last().scrollIntoViewIfNeeded()
  await expect(list).toContainText('Mostrando 40 de 45')

  await list.getByLabel('Última página').click()
  await expect(rows.nth(44)).toBeInViewport()
  await expect(pageInput).toHaveValue('3')
  // From page 3 back to page 2, which starts at index 20. Page 4 does not exist, so the input must
  // return to 2.
  await list.getByLabel('Atrás').click()
  await expect(rows.nth(20)).toBeInViewport()
  await pageInput.fill('4')
  await pageInput.press('Enter')
  await expect(app.toasts).toContainText('Esa página no existe')
  await expect(pageInput).toHaveValue('2')

  await list.getByRole('searchbox').fill('zz')
  await expect(list).toContainText('Nadie')
  await list.getByRole('searchbox').fill('c44')
  // A click demands a single match, so this also proves that 'c44' has left one row.
  await rows.click()
  await field.press('Quitar')
  await field.press('Buscar')
  // Reopened, the list is back at its first 20 rows, with neither the filter nor the old scroll
  // position.
  await expect(rows).toHaveCount(20)
  await expect(rows.first()).toBeInViewport()
})

test('several are ticked, also those that the filter hides', async ({ page, app }) => {
  const settings = { defaultEtitiesList: customers(45), multiSelection: true, multiSelectionSelectedNum: 3 }
  await app.open('/test/Search', { settings })
  const field = searchField(page, 'Cliente')
  const select = field.list.getByRole('button', { name: 'Seleccionar' })
  await expect(field.input).toHaveValue('3 elementos seleccionados')
  await field.press('Quitar')
  await field.press('Buscar')
  await expect(select).toHaveClass(/disabled/)
  // A double click ticks and unticks, so nothing is selected yet. The exact name is needed because
  // 'Frutas 1' also begins 'Frutas 10' and others.
  await field.list.getByLabel('Frutas 1', { exact: true }).dblclick()
  await expect(select).toHaveClass(/disabled/)
  await field.rows.nth(2).click()
  await field.list.getByRole('searchbox').fill('44')
  await field.list.getByLabel('Frutas 44').dblclick()
  // Customer 44 is unticked again after its double click. The button is enabled through customer 3
  // alone, which the filter hides.
  await expect(select).not.toHaveClass(/disabled/)
  await field.list.getByLabel('Frutas 44').check()
  await select.click()
  await expect(field.input).toHaveValue('2 elementos seleccionados')
  await expect(heard(page)).toHaveText('[] [3,44]')

  await field.press('Quitar')
  await field.press('Buscar')
  await expect(field.list.getByLabel('Frutas 3', { exact: true })).not.toBeChecked()
})

for (const [opener, title] of [
  ['En una hoja', 'En la hoja'],
  ['En una ventana', 'En la ventana'],
] as const)
  test(`the list opens in front of its host: ${title}`, async ({ page, app, erp }) => {
    erp.fail({ procedure, body: customers(8) })
    await app.open('/test/Search')
    await page.getByRole('button', { name: opener }).click()
    const field = searchField(page, title)
    await field.press('Buscar')
    await expect(field.rows).toHaveCount(8)
    // Back must close just the list and leave its host open, or the choice that follows would find
    // no field.
    await app.pressBack()
    await field.pick('Frutas 7')
    await expect(field.input).toHaveValue('C7 Frutas 7')
    await field.press('Quitar')
  })

test('a jump to the last of 250 pages draws only its neighbours, and the way back stays open', async ({
  page,
  app,
}) => {
  await app.open('/test/Search', {
    settings: { defaultEtitiesList: customers(4983), showPaginationBar: true },
  })
  const { list, rows, press } = searchField(page, 'Cliente')
  const pageInput = list.getByLabel('Página', { exact: true })
  const row = (n: number) => rows.filter({ has: page.getByText(`Frutas ${n}`, { exact: true }) })
  await press('Buscar')
  await list.getByLabel('Última página').click()
  // 4983 records at 20 a page make 250 pages, the last with rows 4981 to 4983. The row count below
  // shows that the pages skipped by the jump were not drawn.
  await expect(row(4983)).toBeInViewport()
  await expect(pageInput).toHaveValue('250')
  expect(await rows.count()).toBeLessThan(70)

  // The wheel acts where the pointer is, so the pointer is placed on the list first.
  await rows.first().hover({ position: { x: 5, y: 5 } })
  await expect
    .poll(
      async () => {
        // Each try scrolls up a little further, until the rows above the last page have been drawn
        // as far as 4900.
        await page.mouse.wheel(0, -2000)
        return row(4900).count()
      },
      { intervals: [100], timeout: 30_000 },
    )
    .toBe(1)

  // The list may still glide while a page is typed.
  await pageInput.fill('100')
  await rows.last().scrollIntoViewIfNeeded()
  // Scrolling updates the current page in the placeholder, not in the value, so the typed 100 is
  // still there for Enter.
  await expect(pageInput).toHaveAttribute('placeholder', '250')
  await pageInput.press('Enter')
  // Page 100 begins after 99 × 20 rows, at 1981, and page 99 at 1961.
  await expect(row(1981)).toBeInViewport()
  await list.getByLabel('Atrás').click()
  await expect(row(1961)).toBeInViewport()
  await expect(pageInput).toHaveValue('99')
  await list.getByLabel('Primera página').click()
  await expect(row(1)).toBeInViewport()
})

test('5,000 records open and filter with little work', async ({ page, app, erp }) => {
  answer(erp, customers(5000))
  await app.open('/test/Search')
  const field = searchField(page, 'Cliente')
  await expect(field.input).toBeVisible()
  // Processor time, which a busy machine does not stretch.
  const browser = await page.context().newCDPSession(page)
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' })

  await field.press('Buscar')
  await expect(field.rows).toHaveCount(20)
  // Typed key by key, so the filter has to cope with all 5000 records again and again. The text
  // spans the end of the word and the number.
  await field.list.getByRole('searchbox').pressSequentially('s 4999')
  await expect(field.rows).toHaveText([/Frutas 4999/])

  const { metrics } = await browser.send('Performance.getMetrics')
  const work = metrics.filter(({ name }) => /^(Script|Layout|RecalcStyle)Duration$/.test(name))
  // The sum is in seconds: script, layout and style work together must stay under half a second.
  expect(work.reduce((seconds, { value }) => seconds + value, 0)).toBeLessThan(0.5)
})
