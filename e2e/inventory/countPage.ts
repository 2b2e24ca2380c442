/*
 * Drives the inventory count screen for the end-to-end tests and reads the demo ERP's data behind
 * it. The functions that countPage returns share one page and app: open goes to the screen and
 * takes a location, after which enter and option work in a folding group of rows and in the sheet
 * that opens from it. choose, enter and option stop short of the last tap and hand back its
 * button, so a test can prepare a fault before it clicks.
 */
import { todasLasExistencias } from '@tillora/demo-erp/packing/almacen'
import { expect, type Erp, type Scene } from '../fixtures'
import { searchField } from '../support/searchField'

export const HOME = '/warehouse/inventoryRegularization/frmInventoryRegularizationHome'

export const stockOf = ({ datos }: Erp, codigo: string) =>
  todasLasExistencias(datos).flatMap(({ linea }) => (linea.Articulo.Codigo === codigo ? linea.Cantidad : []))

export const countsOf = ({ datos }: Erp, codigo: string) =>
  datos.recuentos.filter(({ mercancia }) => mercancia.Articulo.Codigo === codigo)

export function countPage({ page, app }: Scene) {
  const group = (name: string) =>
    app.screen.locator('section', { has: page.getByRole('button', { name, exact: true }) })
  const sheet = page.locator('.actions-modal.modal-in')

  async function openGroup(name: string) {
    const header = group(name).getByRole('button', { name, exact: true })
    // A click on an open header would fold the group again, so only 'false' leads to one.
    if ((await header.getAttribute('aria-expanded')) === 'false') await header.click()
    return group(name)
  }

  return {
    group,
    openGroup,
    sheet,
    /** Up to the tap that opens the location. */
    async choose(location = 'EST-1') {
      await app.open(HOME)
      await page.getByRole('button', { name: 'Elegir qué contar' }).click()
      await searchField(page, 'Ubicación *').search(location)
      // The typed code by itself does not match: a space and more text must follow, as they do
      // once the location is found.
      await expect(searchField(page, 'Ubicación *').input).toHaveValue(new RegExp(`${location} .`))
      return page.getByRole('button', { name: 'Ver recuento' })
    },
    async open(location = 'EST-1') {
      await (await this.choose(location)).click()
      await expect(app.screen).toContainText(`${location} - `)
    },
    /** Up to the sheet's last tap. */
    async enter(text: string, quantity?: string) {
      await (await openGroup('Sin contar')).getByText(text).first().click()
      if (quantity) await sheet.getByRole('textbox').fill(quantity)
      return sheet.getByRole('button', { name: 'Aceptar' })
    },
    async option(groupName: string, tick: string, name: string) {
      const section = await openGroup(groupName)
      await section.getByRole('checkbox', { name: tick }).check()
      await section.getByRole('button', { name: 'Opciones' }).click()
      return sheet.getByRole('button', { name })
    },
  }
}
