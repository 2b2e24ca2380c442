/*
 * Times the last of three taps, which shows a count.
 */
import type { Screen } from '../screen'

export default {
  taps: ['Recuento y regularización de inventario', 'Elegir qué contar', 'Ver recuento'],
  // Runs after the first two taps; the text proves that the location was accepted.
  async prepare({ page }) {
    const location = page.getByRole('textbox', { name: 'Ubicación' })
    await location.fill('PAS-9')
    await location.press('Enter')
    await page.getByText('Pasillo de etiquetas').waitFor()
  },
  // The groups start closed.
  rows: ['.uc-acordeon section'],
  limit: 1,
} satisfies Screen
