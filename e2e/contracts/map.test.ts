/*
 * Takes a field's outline from the land register shown on the map, changes and redraws another by
 * hand, and opens the map with no network and with a silent register. The first test handles two
 * fields in a row and synchronises after both, so the ERP's record shows what the first one kept
 * although the second was left without saving. The register is answered by the same erp object as
 * the rest, whose sent() tells which requests went out and with what query.
 */
import { expect } from '../fixtures'
import { test } from './contractsPage'

test('a parcel is found in the register, and goes to the one field that it was taken for', async ({
  page,
  app,
  erp,
  ui,
}) => {
  test.slow()
  const save = ui.button('Guardar', app.popup)
  const balloon = app.popup.locator('.SIGPACPopup')
  await app.open('/new-field/', { farmerId: 3, fieldId: 4 })
  await ui.tap('Mapa')
  await expect(ui.map.locator('.leaflet-tile-loaded').first()).toBeVisible({ timeout: 30_000 })
  await expect(ui.map.locator('.leaflet-marker-icon')).toHaveCount(1)
  await ui.map.click()

  await app.popup.getByLabel('SIGPAC', { exact: true }).check()
  await expect(ui.map.locator('.leaflet-image-layer')).toHaveAttribute('src', /\/imagen\?LowerCorner=/)
  // The click above came before the SIGPAC layer was switched on, so it may not have asked for a
  // parcel.
  expect(erp.sent('/getfeatureinfo/')).toEqual([])
  async function search(parcela: string) {
    await ui.tapOnMap(ui.button('SIGPAC search', app.popup))
    await ui.fill(
      {
        Provincia: '46',
        Municipio: '17',
        Agregado: '0',
        Zona: '0',
        Polígono: '35',
        Parcela: parcela,
        Recinto: '1',
      },
      app.popup,
    )
    await ui.tap('Buscar', app.popup)
  }
  await search('999')
  await expect(app.dialog).toContainText('ninguna parcela')
  await app.answer()
  await search('28')
  // Waits until the map has moved to the parcel that was found. A click in its middle before that
  // would hit another place.
  await expect.poll(() => erp.sent('/getmap/').at(-1)?.query.LowerCorner).toMatch(/^-0\.419[3-9]/)
  await ui.map.click()
  await expect(balloon).toBeVisible()
  // A new search has to take away the balloon of the last click. The map is clicked again once the
  // preloader is gone too.
  await search('28')
  await expect(balloon).toBeHidden()
  await expect(app.preloader).toBeHidden()
  await ui.map.click()
  await expect(balloon).toContainText('Referencia SIGPAC: 46170035281')
  await expect(balloon).toContainText('paraje: La Barraca')
  await expect(balloon).not.toContainText(/dn_surface|incidencias/)
  await ui.tap('Tomar este contorno', balloon)

  await expect(balloon).toBeHidden()
  await expect(app.popup.getByTitle('Editar Capas')).toBeHidden()
  const taken = (await ui.map.locator('path.leaflet-interactive').last().boundingBox())!
  await ui.map.hover()
  // Half the outline's width to the left of its left edge lies the neighbouring parcel: with x 600
  // and width 200 the click goes to 500. That parcel can be looked at, but with one outline taken
  // it is not offered.
  await page.mouse.click(taken.x - taken.width / 2, taken.y + taken.height / 2)
  await expect(balloon).toContainText('parcela: 27')
  await expect(ui.button('Tomar este contorno', balloon)).toBeHidden()
  await save.click()
  await app.answer('Cancelar')
  // Cancelar in the dialog does not throw the outline away: the ERP gets parcel 28 at the end,
  // with these 2,84 ha as 28 400 m².
  await expect(ui.input('Superficie')).toHaveValue('2,84')
  await ui.tap('Guardar')
  await ui.expectTitle('Inicio')

  // Another field, without a position: its own outline shows, and nothing is there to save.
  await app.setDevice({ position: null })
  await app.open('/new-field/', { farmerId: 1, fieldId: 1 })
  await ui.tap('Mapa')
  await expect(app.dialog).toContainText('Ubicación no disponible')
  await app.answer()
  await expect(ui.map.locator('path.leaflet-interactive')).toHaveCount(1)
  await expect(save).toBeDisabled()
  await ui.tapOnMap(app.popup.getByTitle('Editar Capas'))
  await ui.map
    .locator('.marker-icon')
    .first()
    .dragTo(ui.map, { targetPosition: { x: 500, y: 300 } })
  await expect(save).toBeEnabled()
  // Dashes mark an outline that another one replaces. Dragging a corner changes the same outline,
  // so there is none yet; drawing a new one leaves the old one dashed.
  const replaced = ui.map.locator('path.leaflet-interactive[stroke-dasharray]')
  await expect(replaced).toHaveCount(0)
  await ui.drawOutline()
  await expect(save).toBeEnabled()
  await expect(replaced).toHaveCount(1)
  await app.popup.getByTitle('Eliminar Capas').click()
  await ui.map.click({ position: { x: 400, y: 300 } })
  // With the outline deleted there is nothing to save, and drawing is offered again.
  await expect(save).toBeDisabled()
  await expect(app.popup.getByTitle('Dibujar Polígono')).toBeVisible()
  await ui.tap('Cerrar', app.popup)

  await app.open('/settings/syncContracts/')
  await ui.synchronise()
  expect(erp.datos.fincas[3]).toMatchObject({
    SuperficieCultivable: 28_400,
    GeoJson: {
      features: [
        { properties: { parcela: 28 }, geometry: { type: 'MultiPolygon', coordinates: [{ length: 5 }] } },
      ],
    },
  })
})

test('the map opens without a connection, as its script is there since the menu', async ({
  page,
  app,
  ui,
}) => {
  await app.open('/')
  // The map's script has to arrive while there is still a connection, so the test waits for the
  // network to fall quiet before it cuts it.
  await page.waitForLoadState('networkidle')
  await page.context().setOffline(true)
  await app.open('/new-field/', { farmerId: 3, fieldId: 4 })
  await ui.tap('Mapa')
  await expect(ui.map).toBeVisible()
})

test('without coverage the register is told to be silent once, and not at each move of the map', async ({
  page,
  app,
  ui,
}) => {
  await page.route(/\/getmap\//, route => route.abort())
  await app.open('/new-field/', { farmerId: 3, fieldId: 4 })
  await ui.tap('Mapa')
  await expect(app.dialog).toContainText('SIGPAC no responde')
  await app.answer()
  await ui.tapOnMap(app.popup.getByLabel('SIGPAC', { exact: true }))
  for (const name of ['Zoom out', 'Zoom in']) {
    // The wait is set up before the click, as a request that failed at once would otherwise be
    // missed. After both zooms the register has failed twice more, and the popup can still be
    // closed.
    const failure = page.waitForEvent('requestfailed')
    await app.popup.getByRole('button', { name }).click()
    await failure
  }
  await ui.tap('Cerrar', app.popup)
  await expect(app.popup).toHaveCount(0)
})
