/*
 * Tests the map without its real provider. The deployment settings point to a local script
 * address, whose requests are held back until a test answers them, so that it decides when loading
 * succeeds or fails. The substitute script then reports each map, marker, search and centring, and
 * the tests compare those reports.
 */
import type { Page, Route } from '@playwright/test'
import { expect, test } from '../fixtures'
import { expectHeard } from '../support/expectHeard'

/** Stands in for the provider, and tells what it is asked. */
const SCRIPT = `
  const tell = text => (window.heard ??= []).push(text)
  window.google = { maps: {
    Map: class {
      constructor(area, { center, zoom, mapTypeId }) { tell([mapTypeId, center.lat, center.lng, zoom].join(' ')) }
      setCenter(place) { tell('centre ' + place) }
    },
    Marker: class { constructor({ position }) { tell(['marker', position.lat, position.lng].join(' ')) } },
    places: { PlacesService: class {
      textSearch({ query }, answer) {
        tell('search ' + query)
        answer([{ geometry: { location: query } }], query === 'Alzira' ? 'OK' : 'OVER_QUERY_LIMIT')
      }
    } },
  } }`
/**
 * What one drawn map reports: its type, latitude, longitude and zoom, then its marker. Expecting
 * this list once also proves that no second map was drawn.
 */
const DRAWN = ['roadmap 39.1 -0.4 14', 'marker 39.1 -0.4']

/** Gives the requests for the script, which wait for the test to answer them. */
async function deployMap(page: Page) {
  const requests: Route[] = []
  await page.route('/deployment.json', route =>
    route.fulfill({ json: { map: { scriptUrl: '/maps/api.js', apiKey: 'k&1' } } }),
  )
  // The key "k&1" must arrive encoded as k%261, as a bare ampersand would end the parameter. A
  // request with the key unencoded would not match this route.
  await page.route('/maps/api.js?key=k%261&libraries=places', route => void requests.push(route))
  return requests
}

/**
 * The count is the total of requests so far, not of new ones. Waiting for it first makes sure that
 * the last request is the one meant, and shows that no extra one was sent.
 */
async function answer(requests: Route[], count: number, status = 200) {
  await expect.poll(() => requests.length).toBe(count)
  await requests.at(-1)!.fulfill({ status, contentType: 'text/javascript', body: SCRIPT })
}

const open = (page: Page) => page.getByRole('button', { name: 'Abrir' }).click()

test('the script is loaded once, and each opening that is still wanted gets a map', async ({ page, app }) => {
  const requests = await deployMap(page)
  await app.open('/test/Map')
  await open(page)
  await expect(app.popup).toContainText('Mapa')
  // The first opening is given up while the script is still on its way. The second one shares that
  // request, and when the answer comes a single map is drawn.
  await page.keyboard.press('Escape')
  await open(page)
  await answer(requests, 1)
  await expectHeard(page, ...DRAWN)

  await app.pressBack()
  await open(page)
  await expectHeard(page, ...DRAWN)
  expect(requests).toHaveLength(1)
})

test('after a failed script a retry and the next opening try again', async ({ page, app }) => {
  const requests = await deployMap(page)
  await app.open('/test/Map')
  await open(page)
  // The browser does not run a script that comes with status 503, whatever its body, so the
  // substitute stays undefined and loading counts as failed. A failed attempt must not be
  // remembered, or no second request would follow.
  await answer(requests, 1, 503)
  await app.popup.getByRole('button', { name: 'Reintentar' }).click()
  await answer(requests, 2, 503)
  await expect(app.popup).toContainText('No se ha podido cargar el mapa')
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()
  await open(page)
  await answer(requests, 3)
  await expectHeard(page, ...DRAWN)
})

test('a changed query centres the map on what it finds', async ({ page, app }) => {
  const requests = await deployMap(page)
  await app.open('/test/Map', { searchable: true })
  await answer(requests, 1)
  await expectHeard(page, 'roadmap 0 0 14', 'marker 0 0')
  // The empty query must not be searched. "Nada" is answered with a place but with a status other
  // than OK, so it moves nothing: the status decides, not the presence of results.
  for (const query of ['Nada', '', 'Alzira']) await page.getByLabel('Lugar').fill(query)
  await expectHeard(page, 'search Nada', 'search Alzira', 'centre Alzira')
})
