import type { Page } from '@playwright/test'
import { abrirSesion } from '@tillora/demo-erp/areas/shell/acceso'
import { gzipSync } from 'node:zlib'
import { expect, test } from '../fixtures'
import { signInForm, stored } from '../support/signInForm'

async function startWith(page: Page, records: Record<string, unknown>) {
  await page.goto('/favicon.svg')
  await page.evaluate(records => {
    for (const [key, record] of Object.entries(records)) localStorage[key] = JSON.stringify(record)
  }, records)
  await page.goto('/')
}

test('the form is usable after 216 kB of compressed script, with a silent ERP', async ({ page, erp }) => {
  erp.hold({})
  const scripts: Promise<Buffer>[] = []
  await page.route('**/assets/*.js', async route => {
    // What the form does not wait for stays away, so it cannot be needed.
    if (/\/(hooks|iconDrawings)-/.test(route.request().url())) return
    const response = await route.fetch()
    scripts.push(response.body())
    await route.fulfill({ response })
  })
  const beforeHooks = page.waitForRequest(/\/hooks-/).then(() => [...scripts])
  await page.goto('/', { waitUntil: 'commit' })
  await signInForm(page).submit()
  await expect.poll(() => erp.sent('/Authenticate')).toHaveLength(1)

  const sizes = (await Promise.all(await beforeHooks)).map(script => gzipSync(script).length)
  expect(sizes.reduce((sum, size) => sum + size)).toBeLessThan(216_000)
})

test('takes the token of an earlier version out of its plain record', async ({ page, app, erp }) => {
  const accessTokenERP = abrirSesion(erp.datos, 'demo')
  await startWith(page, { appConfig: { loginNeeded: false, accessTokenERP } })
  await app.open('/')
  expect(await stored(page, 'appConfig')).not.toHaveProperty('accessTokenERP')

  await page.reload()
  await expect(app.screen).toBeVisible()
  expect(erp.datos.sesiones).toHaveLength(1)
})

test('without its token or a language, it asks for a sign-in in Spanish', async ({ page }) => {
  await startWith(page, { appConfig: { loginNeeded: false }, localSettings: { 'App.Idioma': null } })
  await expect(page.getByRole('button', { name: 'Entrar' })).toBeVisible()
  expect((await stored(page, 'localSettings'))['App.Idioma'].Code).toBe('es-ES')
})

test.describe('in a plain browser', () => {
  test.use({ device: null })

  test('pretend cards come only when the address asks for them', async ({ page, app }) => {
    const panel = page.getByRole('button', { name: 'Tarjeta NFC simulada' })
    await page.goto('/')
    await page.getByRole('button', { name: 'Configuración' }).click()
    await expect(app.popup).toContainText('Este dispositivo no tiene NFC')
    await expect(panel).toBeHidden()

    await page.goto('/?pretend')
    await panel.click()
    await page.getByRole('button', { name: 'Acercar' }).click()
    await expect(app.screen).toBeVisible()
  })
})

test.describe('with its service worker', () => {
  test.use({ serviceWorkers: 'allow' })

  test('the web build starts again while the server is gone', async ({ page, erp }) => {
    await page.goto('/')
    await page.evaluate(() => navigator.serviceWorker.ready)
    await page.reload()
    await signInForm(page).cardHint.waitFor()
    await page.waitForLoadState('networkidle')

    erp.close()
    await page.reload()
    await expect(signInForm(page).user).toBeVisible()
  })
})
