/*
 * Takes screenshots of the production calendar with a failed forecast, of an order's attachments,
 * and of one opened attachment if there is any. Only the calendar's message is asserted; the
 * pictures are meant to be looked at.
 */
import { test, expect } from '../fixtures'
import { button } from '../support/buttons'
import { openPlanner, cardIn, ESTUCHADO } from './plannerPage'

test('look', async ({ page, app, erp }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  const planner = await openPlanner({ page, app, erp })
  erp.fail({ procedure: 'APPTILLORA_PrevisionFinPedidosXLineaProduccion', status: 500, times: 1 })
  await button(app.screen, 'Ver calendario de las líneas de producción').click()
  await expect(app.popup.getByText('Sin rendimiento')).toBeVisible()
  await page.screenshot({ path: 'test-results/look-calendar.png' })
  await button(app.popup, 'Cerrar').click()
  await planner.openDetails(cardIn(planner.pending, 'A/5703-1'))
  await button(app.popup, 'Datos adjuntos').click()
  // Set after the attachments are opened, so images requested from here on fail to load.
  await page.route('**/*.{jpg,png,jpeg}', route => route.abort())
  await page.waitForTimeout(1500)
  await page.screenshot({ path: 'test-results/look-attachments.png' })
  const row = app.popup.locator('.list li a, .list li button, .list .item-link').first()
  if (await row.count()) {
    await row.click()
    await page.waitForTimeout(1500)
    await page.screenshot({ path: 'test-results/look-photo.png' })
  }
  // Counts as a use of the import, which nothing else here needs.
  void ESTUCHADO
})
