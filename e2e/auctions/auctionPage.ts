import { expect, type Erp, type Scene } from '../fixtures'
import { searchField } from '../support/searchField'

export const VENTA = '/alhondiga/auctions/frmAuctions'
export const SAVE = '/SalesListing'
export const [BERNAL, ORTEGA] = [50001, 50002]

/**
 * The batch number stands between a fixed head and a closing 1: 5003 gives `1002000050031`.
 */
export const labelOf = (numero: number) => `10020000${numero}1`

export const listinOf = ({ datos }: Erp, Numero: number) =>
  datos.listines.find(listin => listin.Numero === Numero)

/** Packages by batch number. */
export function soldIn(erp: Erp, numero: number) {
  // A line's `idPartida` is 1000 below the batch number, so 4003 counts under 5003. Several lines
  // of one batch add up, and a listing that does not exist gives an empty object.
  const sold: Record<number, number> = {}
  for (const { idPartida, bultos } of listinOf(erp, numero)?.lineas ?? [])
    sold[idPartida + 1000] = (sold[idPartida + 1000] ?? 0) + bultos
  return sold
}

export function auction({ page, app }: Pick<Scene, 'page' | 'app'>) {
  /** With or without what the tap applies to: "Nuevo listín · Venta 12". */
  const button = (name: string) => app.screen.getByRole('button', { name: new RegExp(`^${name}( · |$)`) })
  const tab = (name: string) => app.screen.getByRole('tab', { name })
  const option = (name: string) =>
    page.locator('.actions-modal.modal-in').getByRole('button', { name, exact: true })

  async function showTab(name: string) {
    await tab(name).click()
    await expect(tab(name)).toHaveAttribute('aria-selected', 'true')
  }

  // `text` may be a part of the button's name, but has to fit a single listing, as Playwright
  // refuses to click when several match.
  async function openListin(text: string) {
    await app.open(VENTA)
    await app.screen.getByRole('button', { name: text }).click()
    await expect(tab('Partidas')).toBeVisible()
  }

  return {
    button,
    tab,
    option,
    showTab,
    openListin,
    async openPartidas(text = 'Bernal') {
      await openListin(text)
      await showTab('Partidas')
    },
    articulo: searchField(app.screen, 'Artículo *'),
    cliente: searchField(app.screen, 'Cliente *'),
    corredor: searchField(app.screen, 'Corredor *'),
    corte: searchField(app.screen, 'Corte'),
    precio: app.screen.getByRole('textbox', { name: 'Precio' }),
    // Rows are found by the batch number they show, so this works whatever their order.
    row: (numero: number) => app.screen.getByRole('listitem').filter({ hasText: `P/${numero}` }),
    notice: page.locator('.info-sheet.modal-in'),
  }
}
