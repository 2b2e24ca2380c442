/*
 * Opens the test page that hosts the pallet forms and drives the popups on it. openFormsPage puts
 * the store in place first, openForm then presses the host's button, and popupForm gives the
 * locators and actions for the popup with a given title.
 */
import type { Page } from '@playwright/test'
import { lineaDelPunto, puntoDe } from '@tillora/demo-erp/packing/buscar'
import { expect, type App, type Erp } from '../../fixtures'
import { searchField } from '../../support/searchField'

interface Host {
  selections?: object
  partidasActivas?: object[]
  editor?: object
}

/** Opens the page that hosts the forms, with this point and its line in the store. */
export const openFormsPage = (app: App, erp: Erp, idPunto: number, { selections, ...props }: Host = {}) =>
  app.open('/test/PalletizingForms', {
    ...props,
    selections: {
      puntoDePaletizadoSeleccionado: puntoDe(erp.datos, idPunto),
      lineaDeProduccionSeleccionada: lineaDelPunto(erp.datos, idPunto),
      ...selections,
    },
  })

export function popupForm(page: Page, title: string) {
  // Matches only while the popup has the modal-in class. Locators are resolved on use, so
  // popupForm may be called before the popup opens.
  const popup = page.locator(`.popup.modal-in[aria-label="${title}"]`)
  const field = (name: string) => searchField(popup, name)
  return {
    popup,
    field,
    quantity: popup.getByRole('textbox', { name: 'Envases por palé' }),
    press: (name: string) => popup.getByRole('button', { name, exact: true }).click(),
    /** Types a code into each field, in place of what it holds. */
    async fill(codes: Record<string, string>) {
      for (const [name, code] of Object.entries(codes)) {
        // "Quitar" is pressed only on a field with a value; an empty one goes straight to the
        // search.
        if (await field(name).input.inputValue()) await field(name).press('Quitar')
        await field(name).search(code)
        // Waits for the code and a space, as in "C10 ", which shows that an article was chosen and
        // not merely typed.
        await expect(field(name).input).toHaveValue(new RegExp(`^${code} `))
      }
    },
  }
}

export const openForm = (page: Page, name: 'Nuevo' | 'Editar' | 'Pedidos') =>
  page.getByRole('button', { name, exact: true }).click()
