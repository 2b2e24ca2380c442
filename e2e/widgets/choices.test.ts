/*
 * Tries out the ticked lists, the sort field and the button grid on the /test/Choices page. Each
 * test taps its way through and checks what is shown; the first two also check with expectHeard
 * what the widgets reported to their page.
 */
import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { expectHeard } from '../support/expectHeard'

test('entities are counted and ticked, and "all" needs every entry', async ({ page, app }) => {
  await app.open('/test/Choices')
  const rows = page.locator('.check-row')
  const all = page.getByRole('checkbox', { name: 'Todas' })
  await expect(rows).toHaveText([/Todas\s*2/, /Tría\s*2/, /Encajado a m\.\.\.\s*1/])

  await page.getByText('Tría').click()
  await page.getByRole('checkbox', { name: 'Encajado' }).click()
  // Ticking both visible entries singly does not yet tick Todas; tapping its own row does.
  await expect(all).not.toBeChecked()
  await rows.first().click()
  await expect(all).toBeChecked()
  await all.click()
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(0)
  await expectHeard(page, '1 true', '2 true', 'all true', 'all false')
})

test('the sort field is told when tapped; only a new list with fields resets it', async ({ page, app }) => {
  await app.open('/test/Choices')
  await button(page, 'Fecha Inicio').click()
  await page.locator('.popover').getByText('Partidas').click()
  await button(page, 'Sin campos').click()
  await expect(button(page, 'Partidas')).toBeVisible()
  await button(page, 'Otros campos').click()
  await expect(button(page, 'Fecha Inicio')).toBeVisible()
  await expectHeard(page, 'Partida.Numero')
})

// With '2', given as text, a third choice pushes out the oldest: A B, then B C, and the second tap
// on B leaves C. 1.5 does not limit: A B C without B leaves A and C.
for (const [maxSelections, left] of [
  ['2', ['C']],
  [1.5, ['A—Norte', 'C']],
] as const)
  test(`a grid with a limit of ${maxSelections} keeps ${left}`, async ({ page, app }) => {
    await app.open('/test/Choices', { maxSelections })
    for (const name of ['A—Norte', 'B', 'C', 'B']) await button(page, name).click()
    await expect(page.getByRole('button', { pressed: true })).toHaveText(left)
    await expect(button(page, 'D')).toBeDisabled()
  })
