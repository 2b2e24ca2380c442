/*
 * Signs users in and out through the page, reads the browser's localStorage and supplies a
 * one-entry menu.
 */
import type { Page } from '@playwright/test'
import type { FilaProceso } from '@tillora/demo-erp/menu'

export const signInForm = (page: Page) => ({
  user: page.locator('#login-user'),
  password: page.locator('#login-password'),
  /** Shows once the reader listens. */
  cardHint: page.locator('.nfc-reader'),

  // With a user alone, the password is the same text. Call it on the object: taken out of it,
  // `this` is lost.
  async submit(user = 'demo', password = user) {
    await this.user.fill(user)
    await this.password.fill(password)
    await this.password.press('Enter')
  },
})

export async function signOut(page: Page) {
  await page.locator('.page-current .panel-open').click()
  await page.getByRole('button', { name: 'Cerrar sesión' }).click()
  await signInForm(page).user.waitFor()
}

/**
 * A missing key gives null; text that is not JSON throws.
 */
export const stored = (page: Page, key: string) =>
  page.evaluate(key => JSON.parse(localStorage[key] ?? 'null'), key)

/** A menu of one entry, in production control. */
export const PALETIZADO: FilaProceso = {
  Id: 7633,
  modulo: 7529,
  Formulario: '/test/Feedback',
  nombres: ['Paletizar', 'Palletize', 'Palettiser'],
}
