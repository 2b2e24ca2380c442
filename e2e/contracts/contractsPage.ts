/*
 * Gives the contract tests their `ui` fixture, a set of helpers for the screens, popups and action
 * sheet of the purchase contracts. Most helpers look within app.screen unless another container is
 * passed, which is how the same calls serve popups. The extended test also sets the `contracts`
 * preset, and drawings on the map and the signature canvas share stroke().
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test as base, type App } from '../fixtures'
import { searchField } from '../support/searchField'

export const FARMERS = '/commercialisation/contracts/frmContracts'

/** The screens of the purchase contracts, as a buyer works them. */
function contractsPage(page: Page, app: App) {
  const button = (name: string, within: Locator = app.screen) =>
    within.getByRole('button', { name, exact: true })
  // The label is matched by part of its text, so a short name can fit several fields. Passing more
  // of it, as in 'Nombre *', keeps the match to one.
  const input = (label: string, within: Locator = app.screen) =>
    within.locator('.field > label', { hasText: label }).locator('input, select')
  const sheet = page.locator('.actions-modal.modal-in')
  const map = app.popup.locator('.leaflet-container')
  const expectTitle = (title: string) =>
    expect(app.screen.getByRole('heading', { level: 1 })).toContainText(title)

  /** Playwright scrolls the map to a control that is still covered, the map scrolls back, and the tap may miss. */
  const tapOnMap = (control: Locator) => control.click({ scroll: 'none' })

  async function stroke(on: Locator, points: [x: number, y: number][], how: 'taps' | 'line') {
    // Hovering scrolls the element into view first. The box is measured afterwards because its
    // coordinates depend on the scroll position.
    await on.hover()
    const { x, y } = (await on.boundingBox())!
    for (const [index, point] of points.entries()) {
      await page.mouse.move(x + point[0], y + point[1], { steps: 3 })
      // With 'taps' the button goes down and up at each point. With 'line' it goes down at index 0
      // and up at the last point, so four points make one stroke.
      if (how === 'taps' || !index) await page.mouse.down()
      if (how === 'taps' || index === points.length - 1) await page.mouse.up()
    }
  }

  return {
    button,
    input,
    map,
    sheet,
    expectTitle,
    tap: (name: string, within?: Locator) => button(name, within).click(),
    choose: (action: string) => button(action, sheet).click(),
    tapOnMap,
    pick: (title: string, choice: string, within: Locator = app.screen) =>
      searchField(within, title).pick(choice),
    field: (name: string) => app.screen.getByRole('group', { name }),
    unsent: button('Hay cambios sin enviar'),

    async fill(values: Record<string, string>, within?: Locator) {
      for (const [label, value] of Object.entries(values)) await input(label, within).fill(value)
    },
    async search(text: string) {
      await expectTitle('Agricultores')
      await app.screen.getByRole('textbox').fill(text)
      await page.keyboard.press('Enter')
    },
    async drawOutline() {
      await tapOnMap(app.popup.getByTitle('Dibujar Polígono'))
      await stroke(
        map,
        [
          [300, 200],
          [500, 200],
          [500, 400],
          [300, 400],
          [300, 200],
        ],
        'taps',
      )
    },
    async drawSignature() {
      await stroke(
        app.screen.locator('canvas'),
        [
          [30, 120],
          [90, 40],
          [150, 150],
          [260, 70],
        ],
        'line',
      )
    },
    /** On the synchronisation page. */
    async synchronise() {
      // Returns once the preloader is gone and the four states are shown, so a caller can check
      // the ERP's data straight away.
      await button('Sincronizar').click()
      await expect(app.preloader).toHaveCount(0, { timeout: 30_000 }) // Some ten requests, one after another.
      await expect(app.screen.locator('.state')).toHaveCount(4)
    },
  }
}

export const test = base.extend<{ ui: ReturnType<typeof contractsPage> }>({
  preset: { contracts: true },
  ui: ({ page, app }, use) => use(contractsPage(page, app)),
})
