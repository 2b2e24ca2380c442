/*
 * Gives the repair tests their shared lookups and steps. One group works on the ERP data directly
 * and at once, without waiting for the page; the other finds elements or clicks through the app,
 * where Playwright waits for them. A test therefore prepares data before it opens the list, and
 * lets the screen show a result before it reads the data back.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, type App, type Erp } from '../fixtures'
import { button } from '../support/buttons'
import { searchField } from '../support/searchField'

export const LIST = '/repairs/repairParts'
export const [ANDREU, MARTA, QUIM, IRENE, HASSAN] = [56_001, 56_002, 56_003, 56_004, 56_005]

/**
 * Returns the object itself, so writing to it changes what the ERP answers next. The `!` only
 * quiets the compiler: an unknown number gives undefined and fails at the first property read.
 */
export const parteOf = (erp: Erp, numero: number) =>
  erp.datos.partesReparacion.find(({ Numero }) => Numero === numero)!

/**
 * Ids in stored order of those whose entry has no end yet. With Quim's `fin` set and Andreu's null
 * the result is [ANDREU].
 */
export const workingOn = (erp: Erp, numero: number) =>
  parteOf(erp, numero).intervenciones.flatMap(({ fin, idTrabajador }) => (fin ? [] : idTrabajador))

export const consumedBy = (erp: Erp, numero: number) =>
  parteOf(erp, numero).consumos.map(({ Almacen, Articulo, Cantidad }) => [
    Almacen?.Codigo,
    Articulo.Codigo,
    Cantidad,
  ])

/**
 * One quantity for each matching entry, not their sum; an unknown code gives an empty list.
 */
export const stockOf = (erp: Erp, codigo: string) =>
  erp.datos.existenciasSueltas
    .filter(({ Articulo }) => Articulo.Codigo === codigo)
    .map(({ Cantidad }) => Cantidad)

/**
 * Matches part of the text, so the number must be complete: 560 would also find R/5601.
 */
export const card = (app: App, numero: number) =>
  app.screen.getByRole('listitem').filter({ hasText: `R/${numero}` })

export async function chooseOption(app: App, from: Locator, option: string) {
  await button(from, 'Más opciones').click()
  // The menu is looked up on the page, not inside `from`, and `modal-in` limits it to the one that
  // is open.
  await app.screen.page().locator('.actions-modal.modal-in').getByRole('button', { name: option }).click()
}

/** Gives the button that applies it. */
export async function markPosition(app: App, name = 'Mecánico') {
  // Leaves the choice unapplied, so that a test can check the button or abandon the popup.
  await app.popup.getByRole('radio', { name }).click()
  return button(app.popup, 'Aplicar')
}

/**
 * Clicks one after another, since the order of picking can matter. A click toggles, so a name
 * already ticked would be unticked.
 */
export async function applyWorkers(app: App, ...names: string[]) {
  for (const name of names) await app.popup.getByRole('checkbox', { name }).click()
  await button(app.popup, 'Aplicar').click()
}

/** Puts a part in progress, with these workers at it. */
export function setStarted(erp: Erp, numero: number, ...idsTrabajador: number[]) {
  const parte = parteOf(erp, numero)
  parte.estado = 'enCurso'
  parte.FechaInicio = '2025-02-14T09:05:30'
  // Replaces all earlier entries. Without ids the part is in progress with nobody at it.
  parte.intervenciones = idsTrabajador.map(idTrabajador => ({
    Id: idTrabajador,
    idTrabajador,
    idPuesto: null,
    idLinea: 56,
    tipo: 'trabajo',
    inicio: parte.Fecha,
    fin: null,
  }))
}

/**
 * The part must have been started beforehand, as with `setStarted`, for this button to be offered.
 */
export async function openDetails(app: App, numero: number) {
  await app.open(LIST)
  await button(card(app, numero), 'Acceder al parte').click()
  await expect(app.screen).toContainText(`Parte de producción R/${numero}`)
}

export const popupNamed = (app: App, name: string) => app.screen.page().getByRole('dialog', { name })

/**
 * Starts from the list and leaves article and serial number to the caller.
 */
export async function fillNewRepair(app: App) {
  await button(app.screen, 'Nueva orden y parte').click()
  await searchField(app.screen, 'Cliente').search('Llano')
  await searchField(app.screen, 'Dirección del cliente').pick('Mercado central')
}

export async function draw(page: Page, pad: Locator, x: number) {
  // Draws from this point to the centre of the pad, where a hover without a position goes.
  await pad.hover({ position: { x, y: 20 } })
  await page.mouse.down()
  await pad.hover()
  await page.mouse.up()
}

export async function sign(page: Page, app: App, title: string) {
  const popup = popupNamed(app, title)
  await popup.getByLabel('NIF del firmante').fill('12345678Z')
  await button(popup, 'Firmar').click()
  await expect(popup.getByAltText('signature')).toBeVisible()
  // Confirming stays disabled until something has been drawn.
  await expect(button(popup, 'Confirmar firma')).toBeDisabled()
  await button(popup, 'Editar').click()
  await draw(page, popup.locator('canvas'), 20)
  await button(popup, 'Confirmar firma').click()
}
