/*
 * Drives the expedition screens for the tests and looks into what the test ERP has stored. Helpers
 * that take erp read or change erp.datos directly, behind the app's back, while those from
 * expeditionPages click through the page as a user would. The page helpers build on one another:
 * openOrden leads to an order, showLines and openLinea go down to a line, openScanner and read
 * hand over a barcode, and option and act end in a choice on the action sheet. Each one expects
 * the view that the step before has left open.
 */
import type { Page } from '@playwright/test'
import { expect, type Erp, type Scene } from '../fixtures'

export const LIST = '/commercialisation/expedition/frmExpedition'

/**
 * The number is appended without padding, so 46001 becomes the 20 digits 00384123450000046001.
 */
export const barcodeOf = (numeroSerie: number) => `003841234500000${numeroSerie}`

/**
 * Gives the ERP's own object, so a test that writes to it changes what the ERP holds. Once the
 * order has been deleted the result is undefined, although the type denies it.
 */
export const cargaOf = (erp: Erp, numero: number) =>
  erp.datos.ordenesCarga.find(({ Numero }) => Numero === numero)!

/** The number of the loading order of each line that was made for that sales order. */
export const cargasWith = ({ datos }: Erp, pedido: number) =>
  datos.ordenesCarga.flatMap(({ Numero, lineas }) =>
    lineas.flatMap(({ idLineaPedido }) =>
      datos.lineasPedido.find(({ Id }) => Id === idLineaPedido)?.PedidoVenta.Numero === pedido ? Numero : [],
    ),
  )

/** Another load plans two of the three pallets of A/4603. */
export function planElsewhere(erp: Erp) {
  const { Id } = erp.datos.lineasPedido.find(({ PedidoVenta }) => PedidoVenta.Numero === 4603)!
  const { lineas } = cargaOf(erp, 121)
  const posiciones = [1, 2].map(n => ({ Id: 99_000 + n, Estado: 0, idPale: 0, TemperaturaPale: 0 }))
  // It goes last, so the indexes of the other lines stay as they are. Its positions have idPale 0,
  // which palesOf leaves out.
  lineas.push({ ...lineas[0]!, Id: 99_000, idLineaPedido: Id, posiciones })
}

/** For each line of the order, its pallets: "46001:2" is loaded, "46002:1" reserved. */
export const palesOf = (erp: Erp, numero: number) =>
  cargaOf(erp, numero).lineas.map(({ posiciones }) =>
    posiciones.flatMap(({ idPale, Estado }) =>
      idPale ? `${erp.datos.pales.find(({ Id }) => Id === idPale)!.NumeroSerie}:${Estado}` : [],
    ),
  )

export const expeditionPages = ({ page, app }: Pick<Scene, 'page' | 'app'>) => {
  const button = (name: string) => app.screen.getByRole('button', { name, exact: true })
  const outcome = page.locator('.info-sheet.modal-in')
  const sheet = page.locator('.actions-modal.modal-in')
  const list = (name: string) => app.screen.getByRole('region', { name })

  async function showGroup(name: string) {
    const header = app.screen.getByRole('button', { name })
    // A click on an open group would close it.
    if ((await header.getAttribute('aria-expanded')) === 'false') await header.click()
  }

  const pages = {
    button,
    sheet,
    list,
    showGroup,
    title: app.screen.getByRole('heading', { level: 1 }),
    rows: app.screen.locator('.expedition-row'),
    lines: app.screen.locator('.document-line'),
    outcome,
    /** For an outcome that goes by itself: to be called before what brings it. */
    tells: (text: string | RegExp) => outcome.filter({ hasText: text }).waitFor(),
    inPopup: (name: string) => app.popup.getByRole('button', { name, exact: true }),
    choose: (name: string) => sheet.getByRole('button', { name, exact: true }).click(),

    async openOrden(numero: number, group = 'Cargas en curso') {
      await app.open(LIST)
      await showGroup(group)
      // An order has a row for each of its lines, hence the first one.
      await pages.rows
        .filter({ hasText: `OC/${numero}` })
        .first()
        .click()
      await expect(pages.title).toHaveText(`OC / ${numero}`)
    },

    /** Of an order with one address. */
    async showLines() {
      // With several addresses this would match several headers, and Playwright refuses to read an
      // attribute from more than one element.
      const header = app.screen.locator('.direcciones header > button')
      if ((await header.getAttribute('aria-expanded')) === 'false') await header.click()
    },

    async openLinea(index: number) {
      await pages.showLines()
      await pages.lines.nth(index).click()
      await expect(app.screen.getByRole('region').first()).toBeVisible()
    },

    async option(name: string) {
      await button('Opciones').click()
      await pages.choose(name)
    },

    async openScanner() {
      await button('Leer código').click()
      await expect(app.popup.getByRole('textbox')).toBeVisible()
    },

    async read(numeroSerie: number) {
      await pages.openScanner()
      await app.scan(barcodeOf(numeroSerie))
    },

    /** On a line, where a read pallet is shown first. */
    async readAndConfirm(numeroSerie: number) {
      await pages.read(numeroSerie)
      await pages.inPopup('Confirmar').click()
    },

    // The boxes are clicked, not set, so a pallet that is already ticked would lose its tick. With
    // an empty array the action goes to whatever is still ticked.
    async act(listName: string, pales: number[], action: string) {
      for (const pale of pales)
        await list(listName)
          .getByRole('checkbox', { name: `${pale}` })
          .click()
      await list(listName).getByRole('button', { name: 'Opciones' }).click()
      await pages.choose(action)
    },
  }
  return pages
}

/** The seal is required before finishing. */
export const seal = (erp: Erp, numero: number) =>
  erp.datos.valoresComplementarios.push({
    tipoEntidad: 'OrdenCarga',
    idEntidad: cargaOf(erp, numero).Id,
    porCodigo: { PREC: 'P-1' },
  })

export async function draw(page: Page, name: string) {
  const pad = page.getByRole('group', { name })
  // Both positions count from the top left corner of the canvas, which has to reach beyond 200 ×
  // 120 pixels.
  await pad
    .locator('canvas')
    .dragTo(pad.locator('canvas'), { sourcePosition: { x: 30, y: 60 }, targetPosition: { x: 200, y: 120 } })
  return pad
}

export const sign = async (page: Page, name: string) =>
  (await draw(page, name)).getByRole('button', { name: 'Firmar' }).click()
