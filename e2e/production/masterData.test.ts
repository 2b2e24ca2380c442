/*
 * Checks the master data that sign-in loads into the traceability store, read from the browser's
 * localStorage and compared with the ERP data. The user's processes are set before each test,
 * because they decide whether anything is loaded. The other cases cover a logout during a load and
 * a user without the module.
 */
import type { Page } from '@playwright/test'
import type { useTraceabilityStore } from '@/js/stores/traceability'
import { expect, test } from '../fixtures'
import { PALETIZADO, signInForm, signOut } from '../support/signInForm'

const stored = (page: Page): Promise<ReturnType<typeof useTraceabilityStore>['$state']> =>
  page.evaluate(() => {
    // The state is spread over several entries: a main one, and one for each "traceability." key,
    // whose rows are put back under the rest of the key. Without a main entry the result starts
    // empty.
    const state = JSON.parse(localStorage.getItem('traceability') ?? '{}')
    for (const [key, text] of Object.entries(localStorage))
      if (key.startsWith('traceability.')) state[key.replace('traceability.', '')] = JSON.parse(text).rows
    return state
  })

/**
 * Names the fields that hold something. An empty list counts as filled, null does not.
 */
const filledFields = async (page: Page) =>
  Object.entries(await stored(page)).flatMap(([field, value]) => (value ? field : []))

// Only a user of the production-control module gets these data.
test.beforeEach(({ erp }) => {
  erp.datos.procesos = [PALETIZADO]
})

test('after sign-in the store holds lines, points, containers and locations', async ({ page, app, erp }) => {
  await app.open('/')
  await expect
    .poll(() => stored(page))
    .toMatchObject({
      ubicacionesAlmacen: erp.datos.ubicaciones,
      articulosDeTipoEnvase: erp.datos.articulos.filter(({ TipoArticulo }) => TipoArticulo === 'Envase'),
      cantidadesNormalizadasPorEnvaseYProducto: expect.arrayContaining([
        expect.objectContaining({ Cantidad: expect.any(Number) }),
      ]),
      lineasDeProduccion: erp.datos.lineas.map(({ Id }) => ({ Id })),
      lineasDeProduccionDelUsuarioDefinidaEnERP: erp.datos.lineas[0]!,
    })
  const integrada = (await stored(page)).lineasDeProduccion?.find(linea => linea.DispositivoBaseDatos)
  expect(integrada?.PuntosDePaletizado).toMatchObject([{ Nombre: 'Robot paletizador' }])
})

test('a logout empties the store, and a load that answers after it fills nothing', async ({ page, erp }) => {
  const LOCATIONS = '/Ubicaciones/Ubicaciones'
  const release = erp.hold({ path: LOCATIONS })
  await page.goto('/')
  await signInForm(page).submit()
  // Proves that the store was being filled before the logout; otherwise the empty store at the end
  // would show nothing.
  await expect.poll(() => filledFields(page)).toContain('lineasDeProduccion')
  await signOut(page)

  const late = page.waitForEvent('requestfinished', request => request.url().endsWith(LOCATIONS))
  release()
  await late
  // The reply has reached the browser, but the page may not have handled it yet. One frame gives
  // it the chance to write before the single check below.
  await page.evaluate(() => new Promise(requestAnimationFrame))
  expect(await filledFields(page)).toEqual([])
})

test('a user without production control loads none of them', async ({ app, erp }) => {
  erp.datos.procesos = [{ ...PALETIZADO, modulo: 9576 }]
  await app.open('/')
  expect(erp.sent('/LineasDeProduccionAutorizadas')).toEqual([])
})
