/*
 * Changes the settings on their page as a user would, then reads them back after a reload, from
 * the stored localSettings and from the page itself. drag reorders a list by its grips, with real
 * mouse moves. The second test gives the user a single process and checks which blocks the page
 * shows.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { stored } from '../support/signInForm'

async function drag(page: Page, rows: Locator, from: number, to: number) {
  // Scrolling comes first because the target's box is measured in viewport coordinates and would
  // be stale after a later scroll.
  await rows.nth(to).scrollIntoViewIfNeeded()
  await rows.nth(from).locator('.grip').hover()
  const target = (await rows.nth(to).locator('.grip').boundingBox())!
  const moved = (await rows.nth(from).textContent())!
  await page.mouse.down()
  // The pointer ends 9 pixels past the middle of the target's grip, below it when moving down and
  // above it when moving up. The move is repeated until the row with the remembered text stands at
  // the new place, and the button is released after that.
  await expect(async () => {
    await page.mouse.move(target.x + 10, target.y + target.height / 2 + (to > from ? 9 : -9), { steps: 3 })
    await expect(rows.nth(to)).toHaveText(moved, { timeout: 300 })
  }).toPass()
  await page.mouse.up()
}

test('the bar changes at once, and every setting survives a restart', async ({ page, app, erp }) => {
  // Keeps just the processes that the demo data lacks, which are then added as copies of the first
  // with another Id, so none comes twice.
  const others = [6623, 10900, 9671].filter(id => !erp.datos.procesos.some(({ Id }) => Id === id))
  erp.datos.procesos.push(...others.map(Id => ({ ...erp.datos.procesos[0]!, Id })))
  erp.datos.usuarios[0]!.Procesos = [7633, 6626, 9671, 6623, 10900]
  app.preset({
    params: {
      ReplanificarCantidadPaleTraspasadoOReprocesado: true,
      ForzarVisibilidadBarraInformativa: false,
    },
  })
  await app.open('/')
  await app.setSettings({ 'BarraInformacion.MostrarBarra': false })
  await app.screen.locator('.panel-open').click()
  await page.getByRole('button', { name: 'Ajustes' }).click()
  // Leaves out the copy that the sortable list draws under the pointer, which would otherwise
  // shift the row numbers.
  const rowsOf = (name: string) =>
    app.screen.getByRole('region', { name }).locator('li:not(.sortable-fallback)')

  await app.screen.getByText('Mostrar la barra de información').click()
  await drag(page, rowsOf('Elementos'), 0, 1)
  // A hidden element keeps its place: 'center' stays third in the stored order while MostrarCentro
  // becomes false.
  await rowsOf('Elementos').getByText('Centro').click()
  await expect(page.locator('.information-bar')).toHaveText(/demo\s*3\.\d/)
  // Moves the third screen to second place, which puts manageProductionOutputs ahead of
  // manageProductionLines.
  await drag(page, rowsOf('Pantallas'), 2, 1)
  for (const [button, option] of [
    ['Sin ordenar', 'Por nombre'],
    ['Solo recuento', 'Recuento y regularización'],
  ]) {
    await app.screen.getByRole('button', { name: button }).click()
    await page.locator('.popover.modal-in').getByText(option!).click()
  }
  for (const title of ['nombre delante', 'Volver a planificar', 'Pedir las firmas'])
    await app.screen.getByText(title).click()

  await page.reload()
  expect(await stored(page, 'localSettings')).toMatchObject({
    'BarraInformacion.OrdenElementos': ['route', 'username', 'center', 'appVersion'],
    'BarraInformacion.MostrarCentro': false,
    'BarraNavegacionLateral.OrdenElementos': [
      'palletizing',
      'manageProductionOutputs',
      'manageProductionLines',
      'productionOrdersStatus',
      'multiplePalletizing',
    ],
    'PuntosPaletizado.CampoOrdenacionPuntosPaletizado': 'Nombre',
    'InventarioRegularizacion.FormaRecuento': 1,
    'Expediciones.MostrarNombreDireccion': true,
    'Picking.ReplanificarCantidadPaleTraspasadoOReprocesadoAutomaticamente': true,
    'Retornables.MostrarFirma': false,
  })
  await app.open('/settings/')
  await expect(rowsOf('Elementos')).toHaveText([/Página/, /Usuario/, /Centro/, /Versión/])
  await expect(app.screen.getByRole('button', { name: 'Por nombre' })).toBeVisible()
})

test('the blocks follow what the user may open', async ({ app, erp }) => {
  erp.datos.usuarios[0]!.Procesos = [9667]
  app.preset({ contracts: true, params: { ReplanificarCantidadPaleTraspasadoOReprocesado: false } })
  await app.open('/settings/')
  await expect(app.screen.locator('.narrow > section > .block-title')).toHaveText([
    'Contratos de compra',
    'Barra de información',
    'Puntos de paletizado',
    'Inventario',
    'Información',
  ])
  await expect(app.screen).toContainText(/Última sincronización\s*\d\d\/\d\d\/\d{4} \d\d:\d\d/)
  await app.screen.getByRole('button', { name: 'Sincronizar' }).click()
  await expect(app.screen).toContainText('Sincronización de contratos')
})
