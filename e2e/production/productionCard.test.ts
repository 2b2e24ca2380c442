/*
 * Checks three production cards on a test page: what they show, and what they report when tapped
 * or ticked. The reports build up in one "Eventos" text, so its final value also proves that
 * nothing else was reported.
 */
import { expect, test } from '../fixtures'

test('shows an order, an output and an unassigned one, and reports taps and ticks', async ({ page, app }) => {
  await app.open('/test/ProductionCards')
  const cards = page.getByRole('article')
  await expect(cards.nth(0)).toContainText('En curso')
  await expect(cards.nth(0).getByRole('definition')).toHaveText(['56', '42', '336', '916', '840'])
  await expect(cards.nth(1)).toContainText('REF. Referencia del cliente con ...')
  const [text, counts] = await Promise.all(
    ['footer .lines', 'footer .counts'].map(part => cards.nth(1).locator(part).boundingBox()),
  )
  // A reference that ends in digits must not run into the pallets.
  expect(counts!.x - text!.x - text!.width).toBeGreaterThan(8)
  await expect(cards.nth(2)).toHaveText(/^\s*S2\s*Sin asignar\s*$/)

  const tick = cards.nth(1).getByRole('checkbox')
  await cards.nth(0).click()
  await page.getByRole('button', { name: 'Editar' }).click()
  await page.getByRole('button', { name: 'Imprimir' }).click()
  await page.getByRole('button', { name: 'Todas' }).click()
  await expect(tick).toBeChecked()
  await tick.click()
  await expect(tick).not.toBeChecked()
  // "card" stands there once, so the edit and print buttons do not count as taps on the card.
  // Ticking through "Todas" reports nothing; only the direct untick does.
  await expect(page.getByLabel('Eventos')).toHaveText('card edit print {"Id":7,"Seleccionada":false}')
})
