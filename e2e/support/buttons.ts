import type { Locator, Page } from '@playwright/test'

/** The button of exactly this name. */
export const button = (within: Locator | Page, name: string) =>
  within.getByRole('button', { name, exact: true })

/** A part of its name is enough. */
export const press = (page: Page, name: string) => page.getByRole('button', { name }).click()
