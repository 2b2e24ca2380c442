/*
 * Tests which settings take effect at once and which wait for Confirmar, in the general settings
 * popup and in the options of each point. The first test compares the switches on screen with the
 * localSettings entry of localStorage. The other two work from the home page, where the point
 * cards show the effect of a change. Steps build on each other: a later opening of a popup checks
 * what the earlier one left behind.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { searchField } from '../support/searchField'
import { HOME, homePage } from './home/homePage'

/**
 * Returns a polling expectation, so the caller adds the matcher and a late write is still seen.
 * The key is passed as an argument because the inner function runs in the browser, out of reach of
 * this scope. With nothing stored yet, the value is undefined.
 */
const stored = (page: Page, key: string) =>
  expect.poll(() => page.evaluate(key => JSON.parse(localStorage.localSettings ?? '{}')[key], key))

test('switches are saved at once, the scanners only by Confirm', async ({ page, app }) => {
  const popup = page.getByRole('dialog', { name: 'Configuración' })
  const open = () => page.getByRole('button', { name: 'Más', exact: true }).click()
  const toggle = (name: string) => popup.getByRole('switch', { name })
  const scanner = (group: string, name: string) =>
    popup.getByRole('group', { name: group }).getByRole('switch', { name })
  await app.open(HOME)
  await open()
  // This switch can be changed only after "Recibir alertas" is on, hence the order of the next two
  // steps.
  await expect(toggle('Cuando se modifica un pedido')).toBeDisabled()
  await toggle('Recibir alertas').check()
  await toggle('Cuando se modifica un pedido').uncheck()
  await toggle('Pesarlo').check()
  await expect(toggle('Imprimir su etiqueta')).toBeChecked()
  await scanner('Lectura de cajas', 'continua manual').check()
  // Cancelar drops the scanner switch but not the others: both values below are stored although
  // nothing was confirmed.
  await popup.getByRole('button', { name: 'Cancelar' }).click()
  await stored(page, 'Paletizado.FinPale.Pesaje').toBe(true)
  await stored(page, 'Trazabilidad.Alertas.MostrarAlertasPedidosModificados').toBe(false)

  await open()
  await expect(scanner('Lectura de cajas', 'continua manual')).not.toBeChecked()
  await scanner('Lectura de cajas', 'luz').uncheck()
  await scanner('etiquetas de trabajador', 'con la cámara').check()
  await scanner('Lectura de palés', 'luz').uncheck()
  await popup.getByRole('button', { name: 'Confirmar' }).click()
  await expect(popup).toBeHidden()
  await stored(page, 'Paletizado.LecturaCajas.UtilizarFlash').toBe(false)
  await stored(page, 'Paletizado.LecturaPale.UtilizarFlash').toBe(false)
  await stored(page, 'Paletizado.LecturaRegistroActividad.LecturaContinuaCodigosBarras').toBe(true)
  // Accepts undefined as well as false, since a cancelled scanner setting may never have been
  // written.
  await stored(page, 'Paletizado.LecturaCajas.LecturaContinuaCodigosBarrasManual').toBeFalsy()
})

test('a location goes to its own point only, and only by Confirm', async ({ page, app }) => {
  const popup = page.getByRole('dialog', { name: 'Opciones del punto' })
  const location = searchField(popup, 'Ubicación')
  const { points, settled, choosePoint } = homePage({ app })
  // Runs edit between opening the popup and pressing the button, then waits until the popup is
  // hidden so that the next point can be chosen.
  async function options(place: number, button: string, edit?: () => Promise<unknown>) {
    await choosePoint(place)
    await page.getByRole('button', { name: 'Opciones del punto' }).click()
    await edit?.()
    await popup.getByRole('button', { name: button }).click()
    await expect(popup).toBeHidden()
  }
  async function choose() {
    await location.press('Quitar')
    await location.search('CAM-2')
    // Wants some text after the code, so a field that holds just the typed CAM-2 does not pass.
    await expect(location.input).toHaveValue(/CAM-2 ./)
  }
  // Returns a function because the check must run later, when options has opened the popup. The
  // pattern ^$ stands for an empty field.
  const shows = (code: string) => () => expect(location.input).toHaveValue(new RegExp(code))

  await app.open(HOME)
  await settled()
  await options(0, 'Cancelar', choose)
  // Finding PLAYA again proves that the cancelled CAM-2 was dropped. The next call makes the same
  // choice and confirms it.
  await options(0, 'Confirmar', shows('PLAYA'))
  await options(0, 'Confirmar', choose)
  await expect(points.first()).toContainText('Cámara 2')

  await options(3, 'Confirmar', () => expect(location.input).toBeDisabled())
  // Places 3 and 4 are read after place 0 has changed, to show that CAM-2 did not spread to them.
  await options(3, 'Cancelar', shows('PLAYA'))
  await options(4, 'Cancelar', shows('^$'))
})

test("shows the chosen details of each point's pallet on its card", async ({ page, app }) => {
  const card = homePage({ app }).points.nth(1)
  await app.open(HOME)
  await page.getByRole('button', { name: 'Opciones del punto' }).click()
  await expect(app.popup).toContainText('no tiene acciones')
  // A single switch at first, so the locator without a name is unambiguous. Later steps need a
  // name, as more details may be listed.
  await expect(app.popup.getByRole('switch')).toHaveCount(1)
  await app.popup.getByRole('switch').check()
  // Confirmar is not pressed in this test: the card follows the switches while the popup is open.
  await expect(card).toContainText('38415')
  await app.popup.getByRole('switch', { name: 'Número de serie' }).uncheck()
  await expect(card).not.toContainText('38415')
})
