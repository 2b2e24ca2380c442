/*
 * Starts the app on web storage filled beforehand and checks what it makes of it: two older
 * layouts, unreadable entries and no room left. A last test covers what sign-in itself stores. The
 * data must be in place before the app's first script runs, so it is written from a picture of the
 * same origin before the app is opened. The results are read back from localStorage, where a long
 * list has a key of its own and sits under rows.
 */
import type { Page } from '@playwright/test'
import { INSTALACION } from '@tillora/demo-erp/areas/shell/seeds/usuarios'
import { abrirSesion } from '@tillora/demo-erp/areas/shell/acceso'
import { expect, test, type Erp } from '../fixtures'

/** Starts the app on a device whose web storage holds this. */
async function startWith(page: Page, entries: Record<string, unknown>) {
  // A picture shares the origin, and so the localStorage, but runs none of the app's code.
  await page.goto('/favicon.svg')
  await page.evaluate(entries => {
    // Strings are stored as they are, which lets a test plant broken JSON; other values are
    // serialised.
    for (const [key, value] of Object.entries(entries))
      localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value))
  }, entries)
  await page.goto('/')
}

/**
 * A key that does not exist reads as null, so a test can check that an entry has gone.
 */
const stored = (page: Page, key: string) => page.evaluate(key => JSON.parse(localStorage[key] ?? 'null'), key)

/** More than half of what web storage holds. */
const ubicacionesAlmacen = Array.from({ length: 3000 }, (_, Id) => ({ Id, Nombre: 'x'.repeat(1000) }))

/**
 * The token belongs to a session really opened in the demo ERP, so requests that carry it can be
 * answered. The process has a name of its own, "Volcado viejo", to tell the stored menu from one
 * fetched anew.
 */
const oldSignIn = (erp: Erp) => ({
  loginNeeded: false,
  accessTokenERP: abrirSesion(erp.datos, 'demo'),
  urlApp: `${erp.url}/erp`,
  userLoginData: { UserName: 'demo', loginDate: '2023-05-02T06:00:00.000Z' },
  userEnviroment: {
    EntornoDeTrabajo: erp.datos.usuarios[0]?.Entorno,
    EntornoAccesible: { Id: 1 },
    Instalacion: INSTALACION,
  },
  userAccesivility: [
    { Id: 7529, Nombre: 'Planta', Procesos: [{ Id: 6624, Nombre: 'Volcado viejo', Formulario: '/volcado' }] },
  ],
})

/** Now and after a restart: the user's menu shows, and the old server is asked with the old token. */
async function expectStillSignedIn(page: Page, erp: Erp, token: string) {
  // The second round empties the request log before reloading; otherwise the token seen in the
  // first round would satisfy the check.
  for (const start of [() => {}, () => ((erp.requests.length = 0), page.reload())]) {
    await start()
    await page.locator('.page-current').getByText('Volcado viejo').click() // The app then asks for an update.
    await expect.poll(() => erp.requests.map(({ headers }) => headers.authorization)).toContain(token)
    // The token must outlive the restart, yet appear nowhere in localStorage, neither under an old
    // key nor under a new one.
    expect(await page.evaluate(() => JSON.stringify({ ...localStorage }))).not.toContain(token)
  }
  expect(await stored(page, 'localSettings')).toMatchObject({ 'App.URLWebService': `${erp.url}/erp` })
}

test('takes over the single store of the first generation, though it fills most of the storage', async ({
  page,
  erp,
}) => {
  const APPConfigStore = oldSignIn(erp)
  const lineaDeProduccionSeleccionada = { Id: 2, Codigo: 'L2' }
  // The list alone takes some 3 million characters, more than half of the room, so a second copy
  // cannot be written while the old store is still there.
  await startWith(page, {
    vuex: {
      APPConfigStore,
      TrazabilityStore: { ubicacionesAlmacen, lineaDeProduccionSeleccionada },
      Expeditions: { itemAcordeonOpen: 1 },
    },
  })

  await expectStillSignedIn(page, erp, APPConfigStore.accessTokenERP)
  const traceability = await stored(page, 'traceability')
  expect((await stored(page, 'traceability.ubicacionesAlmacen')).rows).toHaveLength(3000)
  expect(traceability.lineaDeProduccionSeleccionada).toEqual(lineaDeProduccionSeleccionada)
  expect(await stored(page, 'expeditions')).toMatchObject({ itemAcordeonOpen: 1 })
  expect(await stored(page, 'vuex')).toBe(null)
})

test('takes over the options, the token and a long list that the second generation kept in its stores', async ({
  page,
  erp,
}) => {
  const appConfig = { ...oldSignIn(erp), language: { Name: 'English', Code: 'en-GB' } }
  await startWith(page, {
    appConfig,
    traceability: {
      configuracionFinPaleFrmPaletizado: { PesajeFinPale: true },
      paleEnCurso: { Id: 9 },
      ubicacionesAlmacen,
    },
    warehouse: { campoFormaRecuento: 1 },
  })

  await expectStillSignedIn(page, erp, appConfig.accessTokenERP)
  await expect(page.locator('html')).toHaveAttribute('lang', 'en-GB')
  expect(await stored(page, 'traceability')).toMatchObject({ paleEnCurso: { Id: 9 } })
  expect((await stored(page, 'traceability.ubicacionesAlmacen'))?.rows).toHaveLength(3000)
  // Options leave their old stores for flat keys: PesajeFinPale becomes
  // "Paletizado.FinPale.Pesaje" and campoFormaRecuento becomes
  // "InventarioRegularizacion.FormaRecuento", with their values kept. Work in hand, such as pallet
  // 9, stays in its store.
  expect(await stored(page, 'localSettings')).toMatchObject({
    'Paletizado.FinPale.Pesaje': true,
    'InventarioRegularizacion.FormaRecuento': 1,
  })
})

test('says once that stored data is unreadable, and goes on', async ({ page, app }) => {
  // Three entries are not JSON at all, and "7" parses but is no object. Together they may cause
  // one dialog, and none at the next opening.
  await startWith(page, {
    appConfig: '{"login',
    localSettings: '[',
    configurationParams: 'x',
    expeditions: '7',
  })
  await expect(app.dialog).toContainText('No se han podido leer')
  await app.answer()

  await app.open('/')
  await expect(app.screen).toBeVisible()
  await expect(app.dialog).toBeHidden()
})

test('says once that the storage is full, and goes on', async ({ page, app }) => {
  await page.goto('/favicon.svg')
  await page.evaluate(() => {
    // Tries sizes from 4,194,304 characters down to 1, halving each time and keeping what fits, so
    // hardly a character of room is left for the app.
    for (let size = 2 ** 22; size >= 1; size /= 2)
      try {
        localStorage.setItem(`${size}`, 'x'.repeat(size))
      } catch {
        // Try half as much.
      }
  })
  await page.goto('/')
  await expect(app.dialog).toContainText('está lleno')
  await app.answer()

  await app.open('/')
  await expect(app.screen).toBeVisible()
  await expect(app.dialog).toBeHidden()
})

test("stores the ERP's parameters and the user's lines at sign-in", async ({ page, erp, app }) => {
  // The ERP sends the value as text, "12", and the app has to store the number 12.
  erp.datos.parametros.push({ Codigo: 'MaximoNumeroListinesAbiertos', Valor: '12' })
  await app.open('/')
  expect(await stored(page, 'configurationParams')).toMatchObject({ MaximoNumeroListinesAbiertos: 12 })
  expect(erp.sent('/GetConfigurationParameters')).toHaveLength(1)
  await expect
    .poll(async () => (await stored(page, 'traceability.usuarioLineasProduccion'))?.rows?.length)
    .toBeGreaterThan(0)
})
