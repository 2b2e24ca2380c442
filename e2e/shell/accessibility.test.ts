/*
 * Runs axe over each route without parameters, then over a workplace page and its popup at small
 * window heights. faultsOf turns the violations into readable lines, and expectAccessible polls it
 * until the list is empty.
 */
import AxeBuilder from '@axe-core/playwright'
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { openAt } from '../palletizing/home/homePage'
import { ON_A_CONTRACTS_RECORD, routes } from '../support/allRoutes'

const RULES = ['label-content-name-mismatch', 'color-contrast', 'scrollable-region-focusable']

async function faultsOf(page: Page, part: string) {
  const { violations } = await new AxeBuilder({ page })
    .include(part)
    .withRules(RULES)
    .setLegacyMode() // Spares a second page; the app has no frames.
    .analyze()
  // One line for each failing element rather than for each rule, so a failed poll names where to
  // look.
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html, target }) => `${id}: ${target} ${html}`))
}

/** Colours are only judged at rest: what loads or slides in is faded. */
const expectAccessible = (page: Page, part: string) =>
  expect.poll(() => faultsOf(page, part), { timeout: 15_000 }).toEqual([])

for (const { path } of routes.filter(({ path }) => !path.includes(':')))
  test(`${path} can be read, and scrolled by keys`, async ({ page, app }) => {
    // One table decides both: its keys turn contracts on, and its values go to app.open, undefined
    // for other paths.
    app.preset({ contracts: path in ON_A_CONTRACTS_RECORD })
    await app.open(path, ON_A_CONTRACTS_RECORD[path])
    await page.waitForLoadState('networkidle')
    await expect(app.screen.locator('.uc-preload:visible').or(app.preloader)).toHaveCount(0)
    // With a popup open the page behind it is left out, and just the popup is judged.
    await expectAccessible(page, (await app.popup.count()) ? '.popup.modal-in' : '.page-current')
  })

test('so can a point at work and its popups, on a low screen', async ({ page, app, erp }) => {
  await page.setViewportSize({ width: 1280, height: 600 })
  const home = await openAt({ app, erp }, 11)
  await expect(home.tool('Editar')).toContainClass('dimmed')
  await expectAccessible(page, '.page-current')

  await home.cards.first().getByRole('button', { name: 'Detalle' }).click()
  await expect(app.popup.locator('.uc-preload')).toHaveCount(0)
  await expectAccessible(page, '.popup.modal-in')
})

test('panels without a button in them can be scrolled by keys too', async ({ page, app, erp }) => {
  // A height this small makes the panels overflow; otherwise scrollable-region-focusable would
  // have nothing to judge.
  await page.setViewportSize({ width: 1280, height: 280 })
  await openAt({ app, erp }, 15)
  await expect(app.screen.getByText('No hay pedidos planificados')).toBeVisible()
  await expectAccessible(page, '.page-current')
})
