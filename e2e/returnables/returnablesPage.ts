/*
 * Gives the returnables tests their locators and the longer steps built on them. The locators look
 * in the screen, the open popup or the open sheet, and the steps combine them into opening,
 * adding, serving and signing. Two further functions read from the test ERP's data what has been
 * stored.
 */
import { expect, type Erp, type Scene } from '../fixtures'
import { searchField } from '../support/searchField'

export const LIST = '/commercialisation/returnableManagement/frmReturnableManagement'

/**
 * Hands out the stored object itself, so a test that changes it changes the ERP's data.
 */
export const movimientoOf = ({ datos }: Erp, id: number) =>
  datos.movimientosRetornables.find(({ Id }) => Id === id)

/**
 * Undefined when the movement has no entry for signatures at all.
 */
export const signersOf = ({ datos }: Erp, id: number) =>
  datos.firmasRetornables
    .find(({ idMovimiento }) => idMovimiento === id)
    ?.imagenes.map(({ Nombre }) => Nombre)

export function returnables({ page, app }: Pick<Scene, 'page' | 'app'>) {
  const button = (name: string) => app.screen.getByRole('button', { name, exact: true })
  // Matches a part of the name, since a card's name holds more than its code.
  const card = (name: string) => app.screen.getByRole('button', { name })
  const inPopup = (name: string) => app.popup.getByRole('button', { name, exact: true })
  const sheet = page.locator('.actions-modal.modal-in')
  const inSheet = (name: string) => sheet.getByRole('button', { name, exact: true })
  const pad = (name: string) => sheet.getByRole('group', { name })

  return {
    button,
    card,
    inPopup,
    inSheet,
    sheet,
    pad,
    async open(name: string) {
      await app.open(LIST)
      await card(name).click()
      // The options button shows that the page has loaded.
      await expect(button('Opciones')).toBeVisible()
    },
    async choose(option: string) {
      await button('Opciones').click()
      await inSheet(option).click()
    },
    async addLinea(articulo: string, unidades: number) {
      await button('Añadir').click()
      await searchField(app.popup, 'Artículo').search(articulo)
      // Waits for the article search to finish, so that the units are entered after it.
      await expect(app.preloader).toBeHidden()
      await app.popup.getByRole('textbox', { name: 'Unidades' }).fill(`${unidades}`)
      await inPopup('Confirmar').click()
      await expect(card(articulo)).toBeVisible()
    },
    async startMovimiento(cuenta: string) {
      await app.open(LIST)
      await button('Añadir').click()
      await searchField(app.popup, 'Cuenta').search(cuenta)
      await inPopup('Continuar').click()
      await expect(button('Opciones')).toBeVisible()
    },
    // 'Total' fills in what remains of the line.
    async serveAll(articulo: string) {
      await card(articulo).click()
      await inPopup('Total').click()
      await inPopup('Confirmar').click()
    },
    /** In all, as an order's line tells it. */
    async serve(articulo: string, total: number) {
      await card(articulo).click()
      await app.popup.getByRole('textbox', { name: 'Servidas en total' }).fill(`${total}`)
      await inPopup('Confirmar').click()
    },
    async sign(name: string) {
      // The click on the canvas leaves a stroke, which Firmar then accepts.
      await pad(name).locator('canvas').click()
      await pad(name).getByRole('button', { name: 'Firmar' }).click()
    },
  }
}
