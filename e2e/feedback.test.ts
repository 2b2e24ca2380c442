/*
 * Drives a test page of dialogs, toasts and the preloader, and checks that questions wait their
 * turn, outside text stays text, and a long wait can be left.
 */
import { expect, test } from './fixtures'

test('dialogs queue, show outside input as text, and no scanner or double tap answers them', async ({
  page,
  app,
}) => {
  await app.open('/test/Feedback')
  await page.getByRole('button', { name: 'Preguntar' }).dblclick()
  await app.scan('38412')

  await expect(app.dialog.locator('b')).toHaveText('38412')
  await expect(app.dialog).toContainText('<img src=x')
  await app.answer('Eliminar')
  await expect(app.toasts).toContainText(/<img src=x.* true$/)
  await expect(app.dialog).toHaveText(/^<img src=x/)
  await app.answer()
  await expect(app.dialog).toBeHidden()
})

test('a preloader that lasts says so and offers a way out', async ({ page, app }) => {
  // The clock has to be in place before the app starts, so that its timers obey the later jump of
  // ten seconds.
  await page.clock.install()
  await app.open('/test/Feedback')
  await page.getByRole('button', { name: 'Esperar' }).click()
  await expect(app.preloader).toHaveText('Cargando datos...')

  await page.clock.fastForward(10_000)
  await page.getByRole('button', { name: 'Dejar de esperar' }).click()
  await expect(app.preloader).toBeHidden()
})
