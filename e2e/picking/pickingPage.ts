/*
 * Gives the picking tests two request paths, readers of the ERP's data and a page object bound to
 * one scene. Its locators are resolved at each use, so they can be made before the screen is open,
 * but an opener has to run before the steps. A reading goes from showing a code to confirming the
 * popup; transfer chains two readings, a count and the final confirmation.
 */
import type { Locator } from '@playwright/test'
import { envasesDe } from '@tillora/demo-erp/packing/existencias'
import { expect, type Erp, type Scene } from '../fixtures'
import { button } from '../support/buttons'
import { pale } from '../support/pale'

export const POSTING = '/GuardarTraspasosYReprocesadosPicking'
export const REMOVAL = '/EliminarReservaDePaleLineaPedidoParaPicking'

/**
 * Zeros fill the serie up to ten characters: '47511' gives '00384123450000047511'. A longer serie
 * is not cut, so the code would grow.
 */
export const barcodeOf = (serie: string) => `0038412345${serie.padStart(10, '0')}`
export const envasesOn = (erp: Erp, ...series: string[]) => series.map(serie => envasesDe(pale(erp, serie)))
/**
 * One entry per reservation row, so an order line with two reservations on the pallet appears
 * twice.
 */
export const lineasOf = (erp: Erp, serie: string) =>
  erp.datos.reservas.filter(({ idPale }) => idPale === pale(erp, serie).Id).map(fila => fila.idLineaPedido)

export const row = (within: Locator, text: string) => within.getByRole('listitem').filter({ hasText: text })

export function pickingPage({ page, app }: Scene) {
  const region = (name: string) => app.screen.getByRole('region', { name })
  const popup = (name: string) => page.locator('.popup.modal-in').and(page.getByRole('dialog', { name }))
  const reservas = region('Reservas')
  const sinPedido = region('Unidades logísticas')
  const card = region('Gestionar palé')
  const sheet = page.locator('.actions-modal.modal-in')
  const tab = (name: string) => app.screen.getByRole('tab', { name })
  const open = () => app.open('/production/commercialization/picking/FrmPicking')

  async function openLinea() {
    await open()
    await app.screen.getByRole('button', { name: '4701-1' }).click()
    await expect(row(reservas, '47511').first()).toBeVisible()
  }

  async function openSinPedido() {
    await open()
    await tab('Sin pedido').click()
  }

  /** Until it is taken: the camera ignores for three seconds the code that it has just read. */
  const holdToCamera = (codigo: string) =>
    expect(async () => {
      // An attempt that falls in the pause fails after two seconds and the code is shown again, so
      // a later one lands after the pause.
      await app.showToCamera(codigo)
      await expect(page.locator('html.camera-showing')).toHaveCount(0, { timeout: 2000 })
    }).toPass({ timeout: 15_000 })

  async function show(codigo: string) {
    await button(card, 'Leer palé').click()
    await holdToCamera(codigo)
  }

  const confirmPale = () => button(popup('Palé leído'), 'Confirmar').click()

  async function read(serie: string, codigo = barcodeOf(serie)) {
    await show(codigo)
    // The popup has to name the pallet before it is confirmed, or a wrong reading would go through
    // unnoticed.
    await expect(popup('Palé leído')).toContainText(serie)
    await confirmPale()
  }

  async function count(goods: Locator, cajas: number) {
    await goods.getByRole('textbox').fill(`${cajas}`)
    // Filling leaves the focus in the field; the blur runs whatever waits for the field to be
    // left.
    await goods.getByRole('textbox').blur()
  }

  async function finish() {
    await button(card, 'Confirmar').click()
    await button(sheet, 'Confirmar').click()
    await expect(card).toBeHidden()
  }

  /** In the open card, up to the pending row. */
  async function transfer(cajas: number, from: string, onto: string) {
    await read(onto)
    await expect(card).toContainText(onto)
    await read(from)
    await count(row(card, from), cajas)
    await finish()
  }

  /** Ten boxes of a pallet that is reserved for A/4702. */
  async function prepareOfOther() {
    await button(reservas, 'Gestionar').click()
    await read('47511')
    await expect(card).toContainText('47511')
    await read('47513')
    // This extra confirmation comes before the count; transfer has no such step.
    await button(sheet, 'Confirmar').click()
    await count(row(card, '47513'), 10)
    await finish()
  }

  async function showWhole(serie: string) {
    await button(reservas, 'Palé completo').click()
    await holdToCamera(barcodeOf(serie))
  }

  return {
    reservas,
    sinPedido,
    card,
    sheet,
    tab,
    popup,
    open,
    openLinea,
    openSinPedido,
    show,
    confirmPale,
    read,
    count,
    finish,
    transfer,
    prepareOfOther,
    showWhole,
  }
}
