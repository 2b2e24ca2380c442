import { todasLasExistencias } from '@tillora/demo-erp/packing/almacen'
import { type App, type Erp } from '../fixtures'
import { button } from '../support/buttons'

export const MOVES = '/warehouse/manageItemLocation/frmManageItemLocationHome'
export const PUT_AWAY = '/warehouse/manageShoppingLocation/frmManageShoppingLocation'
export const PICKING = '/warehouse/manageSalesLocation/frmManageSalesLocation'

/** How much of an article the ERP holds at a location. */
export const stockAt = ({ datos }: Erp, ubicacion: string, articulo: string) =>
  todasLasExistencias(datos)
    .filter(({ linea, Ubicacion }) => Ubicacion?.Codigo === ubicacion && linea.Articulo.Codigo === articulo)
    .reduce((sum, { linea }) => sum + linea.Cantidad, 0)

/** The parameters of a procedure's last call. */
export const lastParameters = (erp: Erp, procedure: string) =>
  (erp.sent(procedure).at(-1)?.body as { Parametros: { Valor: unknown }[] }).Parametros.map(
    ({ Valor }) => Valor,
  )

export async function enterCode(app: App, code: string) {
  const scanner = app.popup.and(app.screen.page().locator('.escanerCodigoBarras-popup'))
  await scanner.getByRole('textbox').fill(code)
  await scanner.getByRole('textbox').press('Enter')
}

/** Opens the scanner by one of the page's buttons, and types a code. */
export async function readWith(app: App, name: string, code: string) {
  await button(app.screen, name).click()
  await enterCode(app, code)
}

export const articuloRow = (app: App, codigo: string) =>
  app.screen.locator('.articulo-row', { hasText: codigo })

/** The popup's main button. What it applies to may follow its text. */
export const mainButton = (app: App, name: string) => app.popup.getByRole('button', { name })
