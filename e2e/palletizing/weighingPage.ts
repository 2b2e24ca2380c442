/*
 * Holds the barcode builder, locators and steps that the weighing tests share.
 */
import { expect, type Scene } from '../fixtures'

/**
 * For example, 38405 becomes 00384123450000038405.
 */
export const barcode = (numeroSerie: string) => `003841234500000${numeroSerie}`

export function weighing({ page, app }: Omit<Scene, 'erp'>) {
  const sheet = page.getByRole('dialog', { name: 'Peso bruto del palé' })
  return {
    sheet,
    weight: sheet.getByRole('textbox'),
    confirm: sheet.getByRole('button', { name: 'Confirmar' }),
    summary: app.screen.locator('dl'),
    async read(numeroSerie: string) {
      await app.scan(barcode(numeroSerie))
      // Waits for the summary, so that a following open() weighs this pallet.
      await expect(app.screen.locator('dl')).toContainText(numeroSerie)
    },
    open: () => page.getByRole('button', { name: 'Pesar palé' }).click(),
  }
}
