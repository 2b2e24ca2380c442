/*
 * Scans three labels while the look-up replies are held back, then checks that two open as buttons
 * and the third is named in a toast.
 */
import { expect, test } from '../fixtures'
import { MOVES } from '../warehouse/warehousePage'

const labelOf = (pale: number) => `003841234500000${pale}`

test('with slow replies each label that is read is looked up, and one that finds nothing is told by its code', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  await app.open(MOVES)
  const release = erp.hold({ procedure: 'APPTRAZABILIDAD_ArticulosNumerosSerie' })
  for (const pale of [52001, 52999, 52002]) await app.scan(labelOf(pale))
  // Fake time, installed before the app opens, passes with no reply released.
  await page.clock.fastForward(15_000)
  release()
  await expect(app.toasts).toContainText(`${labelOf(52999)}: No se han encontrado resultados`)
  for (const pale of [52001, 52002])
    await expect(
      app.screen.getByRole('button', { name: `Unidad logística: ${pale}`, exact: true }),
    ).toBeVisible()
})
