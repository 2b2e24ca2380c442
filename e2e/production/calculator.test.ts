/*
 * Checks the calculator that ties a number of containers to kilos, by typing into its fields and
 * reading the list of reports it sends out. A report holds the containers and then the kilos, and
 * the whole list is compared, so a missing or doubled report fails the test.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { press } from '../support/buttons'

const PAGE = '/test/Calculator'
const field = (page: Page, name: string) => page.getByRole('textbox', { name })

/**
 * Leaving the field completes the change: fill alone updates the other field but sends no report
 * yet.
 */
async function type(page: Page, name: string, text: string) {
  await field(page, name).fill(text)
  await field(page, name).blur()
}

test('each field drives the other, with one report for each change', async ({ page, app }) => {
  await app.open(PAGE, { options: { plantilla: 'P2', capacidadProductoPorEnvase: 11.3 } })
  // At 11.3 kilos each, 33.9 kilos make 3 containers, and one more gives 45.2. Emptying the
  // containers counts as 0, so the next increase reports 1 and 11.3.
  await type(page, 'Kilos', '33,9')
  await expect(field(page, 'Envases')).toHaveValue('3')
  await press(page, 'Aumentar')
  await expect(field(page, 'Kilos')).toHaveValue('45,20')
  await type(page, 'Envases', '')
  await expect(page.getByRole('button', { name: 'Disminuir' })).toBeDisabled()
  await press(page, 'Aumentar')
  await expect(page.getByRole('status', { name: 'Informes' })).toHaveText(
    'P1 3 33.9,P1 4 45.2,P1 0 0,P1 1 11.3',
  )
})

test('the proportion of the defaults wins over a capacity, and shows while typing', async ({ page, app }) => {
  const options = { defaultEnvases: 40, defaultKilos: 500, capacidadProductoPorEnvase: 7 }
  await app.open(PAGE, { options: { ...options, modoAutoCalculo: 'PROPORCIONES' } })
  // The defaults give 500 / 40 = 12.5 kilos each, so 490 makes 39.2, shown as 39; the capacity of
  // 7 would give 70. No report has 490, as the field was not left in between. Later 120 / 12.5 =
  // 9.6 is cut to 9, not rounded up.
  await field(page, 'Kilos').fill('490')
  await expect(field(page, 'Envases')).toHaveValue('39')
  await field(page, 'Kilos').fill('500')
  await expect(field(page, 'Envases')).toHaveValue('40')
  await type(page, 'Envases', '10')
  await type(page, 'Kilos', '120')
  await expect(page.getByRole('status', { name: 'Informes' })).toHaveText('P1 40 500,P1 10 125,P1 9 120')
})

test('without a weight per container the other field stays', async ({ page, app }) => {
  await app.open(PAGE, { options: {} })
  await type(page, 'Envases', '3')
  await type(page, 'Kilos', '20')
  await expect(page.getByRole('status', { name: 'Informes' })).toHaveText('P1 3 0,P1 3 20')
})

test('switched off, the two go apart; disabled, it starts again and hands taps on', async ({ page, app }) => {
  const articulos = { envase: { Id: 204 }, producto: { Id: 101 } }
  await app.open(PAGE, { options: { plantilla: 'P2', defaultEnvases: 39.2, defaultKilos: 9, ...articulos } })
  await page.getByRole('switch').click()
  await expect(field(page, 'Envases')).toBeDisabled()
  await press(page, 'Aumentar')
  await press(page, 'Recalcular')
  await press(page, 'Deshabilitar')
  // Forced, because a normal click would wait for the disabled button to become enabled. The tap
  // adds no report.
  await page.getByRole('button', { name: 'Aumentar' }).click({ force: true })
  await expect(page.getByLabel('Toques')).toHaveText('3')
  await expect(page.getByRole('status', { name: 'Informes' })).toHaveText(
    'P1 39.2 9,P1 40 9,P1 40 500,P1 39.2 9',
  )
})
