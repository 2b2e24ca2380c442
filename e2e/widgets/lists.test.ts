/*
 * Exercises the lists of /test/Lists: ticking rows, opening and closing options, searching, long
 * virtual lists and grouping by day. Reports are compared in order, because ticks, unticks and
 * openings have to reach the owner in a fixed sequence.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { press } from '../support/buttons'
import { expectHeard } from '../support/expectHeard'

/**
 * The name must match exactly, or "Palé 1" would also find rows such as "Palé 10" in the long
 * list.
 */
const box = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true })

test('rows are ticked singly or all at once, and unticked when their option closes', async ({
  page,
  app,
}) => {
  await app.open('/test/Lists')
  await expect(page.getByRole('button', { name: 'Opciones' })).toBeDisabled()
  await box(page, 'Palé 1').dblclick()
  await page.getByText('Palé 2').click()
  await page.getByText('L-1', { exact: true }).click() // A row's details do not tick it.
  // The 2 reported with the options names the row and is no count, as Palé 2 is the one row
  // ticked. The double click on Palé 1 has ticked and unticked it, with a report for each.
  await press(page, 'Opciones')
  await expectHeard(page, '1 true', '1 false', '2 true', 'options 2')

  // Ticking all reports Palé 2 again although it was ticked already, and gives the total last.
  await box(page, 'Todos (3)').click()
  await expect(box(page, 'Palé 3')).toBeChecked()
  await expectHeard(page, '1 true', '2 true', '3 true', 'all 3')

  await press(page, 'Terminadas')
  await press(page, 'Consultar')
  await expect(box(page, 'Palé 1')).toBeHidden()
  // The three rows are unticked before the opening is reported, so the owner does not keep ticks
  // of rows that are no longer shown.
  await expectHeard(page, '1 false', '2 false', '3 false', 'open', 'true')
})

test('the owner opens another option in silence', async ({ page, app }) => {
  await app.open('/test/Lists')
  await press(page, 'Consultar')
  await press(page, 'Siguiente')
  await expect(box(page, 'Palé 9000')).toBeVisible()
  await expect(box(page, 'Palé 1')).toBeHidden()
  // No "open" is heard here, unlike in the test above, because the change comes from the owner
  // itself.
  await expectHeard(page, 'false')
})

test('during a search only the matching rows count', async ({ page, app }) => {
  await app.open('/test/Lists')
  await box(page, 'Palé 1').click()
  await page.getByPlaceholder('Buscar').fill('l-2')
  // The search for "l-2" leaves one row, so ticking all adds Palé 2 alone. Palé 1 keeps its tick
  // but is hidden, and counts neither in the options nor in the badge.
  await box(page, 'Todos (1)').click()
  await press(page, 'Opciones')
  await expectHeard(page, '1 true', '2 true', 'all 1', 'options 2')
  await expect(page.locator('.uc-acordeon .badge')).toHaveText(['1'])
})

test('5,000 rows open, scroll and filter on a slow processor', async ({ page, app }) => {
  // The app starts at full speed, and the processor is slowed to a quarter just before the long
  // list opens.
  await app.open('/')
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await app.open('/test/Lists', { count: 5000, settings: { virtualList: true, searchWithCheckbox: true } })
  await expect(box(page, 'Palé 1')).toBeVisible()

  await page.getByRole('button', { name: 'Consultar' }).scrollIntoViewIfNeeded()
  await box(page, 'Palé 5000').click()
  // Far fewer checkboxes than rows exist even at the end of the list, which shows that rows out of
  // view are not kept in the document.
  expect(await page.getByRole('checkbox').count()).toBeLessThan(60)

  // Typing key by key makes the list filter for each of the six characters, where filling the
  // field would do it once.
  await page.getByPlaceholder('Buscar').pressSequentially('L-4321')
  await expect(box(page, 'Palé 4321')).toBeVisible()
  await expect(box(page, 'Todos (1)')).toBeDisabled()
  await press(page, 'Borrar')
  await expect(box(page, 'Todos (5000)')).toBeEnabled()
})

test('entities stand under their day, in time order', async ({ page, app }) => {
  // A fixed clock decides which days are called HOY and MAÑANA. C4, at 09:00, is already past at
  // 09:05 and still stands under today.
  await page.clock.setFixedTime('2026-03-10T09:05:00')
  const fechas = ['2026-03-13', 'pronto', '2026-03-10T23:30', '2026-03-11T00:10', '2026-03-10T09:00']
  await app.open('/test/Lists', {
    pedidos: fechas.map((Fecha, index) => ({ Fecha, Cliente: { Nombre: `C${index}` } })),
  })
  // C2 at 23:30 and C3 at 00:10 are forty minutes apart but fall under different days. C1, whose
  // date cannot be read, comes last and gets no heading of its own.
  await expect(app.screen.locator('h2, .media-list .item-title')).toHaveText([
    ...['HOY 10/3/2026', 'C4', 'C2'],
    ...['MAÑANA 11/3/2026', 'C3'],
    ...['VIERNES 13/3/2026', 'C0', 'C1'],
  ])
  await page.getByText('C3').click()
  await expectHeard(page, '2026-03-11T00:10')
})
