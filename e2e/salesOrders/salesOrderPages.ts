/*
 * Gives the sales order tests their locators and the steps for finding, entering and saving
 * orders. Most steps end by waiting for something that appears or goes away, so the next one does
 * not act on the page before it. Two functions read orders and lines by reference from the test
 * ERP's data.
 */
import { expect, type Erp, type Scene } from '../fixtures'
import { searchField } from '../support/searchField'

export const SEARCH = '/commercialisation/salesOrder/frmSalesOrder'
export const SAVE = '/GuardarPedidoVenta'

export const pedidosOf = ({ datos }: Erp, referencia: string) =>
  datos.pedidos.filter(({ Referencia }) => Referencia === referencia)

/** Product code and pallets of each line. */
export const lineasOf = ({ datos }: Erp, referencia: string) =>
  datos.lineasPedido
    .filter(({ PedidoVenta }) => PedidoVenta.Referencia === referencia)
    .map(({ envasado, pales }) => `${envasado.Articulo.Codigo} ${pales}`)

export function salesOrders({ page, app }: Pick<Scene, 'page' | 'app'>) {
  const button = (name: string) => app.screen.getByRole('button', { name, exact: true })
  const sheet = page.locator('.actions-modal.modal-in')
  const option = (name: string) => sheet.getByRole('button', { name, exact: true })
  // A part of the text is enough, so several rows can match; callers narrow it with first() or
  // last().
  const row = (text: string) => app.screen.getByRole('button', { name: text })
  const expectPage = (title: string) =>
    expect(app.screen.getByRole('heading', { level: 1 })).toContainText(title)
  const field = (title: string) => searchField(app.screen, title)

  async function openOrder(referencia = 'ALB-310') {
    await app.open(SEARCH)
    await app.screen.getByText('Comercial Albufera').last().click()
    await row(referencia).click()
    await expect(button('Copiar el pedido')).toBeVisible()
    // The button can be there while data is still loading, so the preloader has to be gone as
    // well.
    await expect(app.preloader).toBeHidden()
  }

  async function next() {
    await button('Siguiente').click()
    await expect(button('Editar la cabecera')).toBeVisible()
  }

  async function startOrder(referencia: string) {
    await app.open(SEARCH)
    await button('Añadir').click()
    await app.screen.getByLabel('Referencia').fill(referencia)
    await field('Cliente *').pick('Albufera')
    // The delivery address is filled in after the customer is picked. Going on before it has
    // arrived would leave the header without it.
    await expect(field('Dirección de envío *').input).toHaveValue(/Nave de Silla/)
    await next()
  }

  async function addLine(kind: string) {
    await button('Añadir').click()
    await option(kind).click()
    // The header button disappears when the line's own page has opened.
    await expect(button('Editar la cabecera')).toBeHidden()
  }

  async function addText(text: string) {
    await addLine('Texto')
    await app.screen.getByRole('textbox', { name: 'Texto' }).fill(text)
    // This Guardar closes the text line and returns to the order; the order itself still has to be
    // saved with the button of the same name there.
    await button('Guardar').click()
    await expect(row(text).last()).toBeVisible()
  }

  async function onLine(text: string, action: string) {
    await row(text).first().click()
    await option(action).click()
  }

  async function fillFromUsual(producto: string, pales: string) {
    await button('Habituales').click()
    await app.popup.getByRole('button', { name: producto }).click()
    await app.screen.getByLabel('N.º de palés').fill(pales)
  }

  async function saveTo(title: string) {
    await button('Guardar').click()
    await expectPage(title)
    // The new title alone does not mean that loading has finished.
    await expect(app.preloader).toBeHidden()
  }

  const showTab = (name: string) => app.screen.getByRole('tab', { name }).click()

  return {
    button,
    sheet,
    option,
    row,
    field,
    expectPage,
    openOrder,
    next,
    startOrder,
    addLine,
    addText,
    onLine,
    fillFromUsual,
    saveTo,
    showTab,
  }
}
