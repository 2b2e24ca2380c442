import type { Locator, Page } from '@playwright/test'

/** The search field with this title, as a user works it. */
export function searchField(within: Page | Locator, title: string) {
  const page = 'page' in within ? within.page() : within
  const bar = within.locator('.search-bar', { has: page.getByLabel(title, { exact: true }) })
  const input = bar.getByRole('textbox')
  const press = (name: string) => bar.getByRole('button', { name, exact: true }).click()
  const list = page.locator('.popup.modal-in', { has: page.locator('.search-list') })
  const rows = list.getByRole('listitem')

  /** From the whole list. */
  async function pick(text: string) {
    await press('Buscar')
    await rows.filter({ hasText: text }).click()
  }

  return {
    input,
    press,
    list,
    rows,
    async search(text: string) {
      await input.fill(text)
      await input.press('Enter')
    },
    /** From the whole list, in place of what is chosen. */
    async replace(text: string) {
      await press('Quitar')
      await pick(text)
    },
    pick,
  }
}
