/*
 * Waits until the dialog contains the text, and only then answers.
 */
import { expect, type App } from '../fixtures'

/** Also answers it. */
export async function expectAlert(app: App, text: string | RegExp) {
  await expect(app.dialog).toContainText(text)
  await app.answer()
}
