/*
 * End-to-end tests of how the app starts: how much it downloads before the form and the menu are
 * usable, what it makes of records already in storage, and how its service worker copes when the
 * server is gone, silent or half updated. The size tests withhold files by name and add up the
 * compressed size of the rest, so a screen that needs a withheld file fails. The service worker
 * tests load the app until the worker is in control, then close the fake ERP and put another
 * server on the same port, which keeps the origin and its cache.
 */
import type { Page } from '@playwright/test'
import { abrirSesion } from '@tillora/demo-erp/areas/shell/acceso'
import { readFileSync } from 'node:fs'
import { createServer as createWebServer } from 'node:http'
import { createServer } from 'node:net'
import { gzipSync } from 'node:zlib'
import { expect, test } from '../fixtures'
import { dropContracts } from '../support/enter'
import { signInForm, stored } from '../support/signInForm'

async function startWith(page: Page, records: Record<string, unknown>) {
  // The icon has the same origin but does not run the app, so the records are in storage before
  // the app first reads them.
  await page.goto('/favicon.svg')
  await page.evaluate(records => {
    for (const [key, record] of Object.entries(records)) localStorage[key] = JSON.stringify(record)
  }, records)
  await page.goto('/')
}

/** What shows in place of a text that has not come. */
const KEY = /[a-z]\.[a-z]/

/** The compressed size of the scripts and styles fetched so far. Nothing is fetched ahead, as on a busy tablet. */
async function weighFiles(page: Page, withheld: RegExp) {
  const sizes = { js: 0, css: 0 }
  // The replacement never runs its callback, so work put off until the browser is idle does not
  // happen.
  await page.addInitScript(() => (window.requestIdleCallback = () => 0))
  await page.route(/\.(js|css)$/, route => {
    const { pathname } = new URL(route.request().url())
    // The request is left without an answer: it neither fails nor counts, and whatever needs the
    // file keeps waiting.
    if (withheld.test(pathname)) return
    // The built file is compressed here, so the figure does not depend on how the server sends it.
    sizes[pathname.endsWith('.js') ? 'js' : 'css'] += gzipSync(readFileSync(`dist-test${pathname}`)).length
    return route.fallback()
  })
  return sizes
}

async function expectTextsAndIcons(page: Page) {
  // Waiting for one drawn icon comes first, as a page without any icons would pass the next check.
  await expect(page.locator('.uc-svg-icon path[d]').first()).toBeAttached()
  await expect(page.locator('.uc-svg-icon path:not([d])')).toHaveCount(0)
  await expect(page.locator('#app')).not.toContainText(KEY)
}

test('the form is whole after 135 kB of compressed script, texts and icons included', async ({ page }) => {
  // Withholds each script unless its name starts with one of the three listed. For example,
  // /assets/index-abc.js passes and /assets/menu-abc.js does not. Styles are not withheld.
  const sizes = await weighFiles(page, /^(?!.*\/(index|start|rolldown-runtime)-).*\.js$/)
  // Returns as soon as the page begins to arrive, since a withheld file could keep the load event
  // from coming.
  await page.goto('/', { waitUntil: 'commit' })
  await signInForm(page).user.fill('demo')
  await expectTextsAndIcons(page)
  expect(sizes.js).toBeLessThan(135_000)
  expect(sizes.css).toBeLessThan(46_000)
})

test('the menu is whole after twice that, without the texts and icons of the areas', async ({
  page,
  app,
  erp,
}) => {
  dropContracts(erp) // Whoever has them also loads their database.
  const sizes = await weighFiles(page, /\/(hooks|es-ES|iconDrawings)-/)
  await page.goto('/', { waitUntil: 'commit' })
  // Holding the parameters keeps the preloader on screen long enough to check that its text is a
  // real one and not a key.
  const release = erp.hold({ path: '/GetConfigurationParameters' })
  await signInForm(page).submit()
  await expect.poll(() => erp.sent('/GetConfigurationParameters')).toHaveLength(1)
  await expect(app.preloader).not.toContainText(KEY)
  release()
  await expect(app.screen.locator('.dashboard')).toContainText('Paletizado por pedidos')
  await expectTextsAndIcons(page)
  // Twice the 135,000 bytes of the form. This total includes the form's own scripts.
  expect(sizes.js).toBeLessThan(270_000)
})

test('the form signs in while the ERP is silent about updates', async ({ page, erp }) => {
  // An empty fault matches every request, so the one made at the start gets no answer and must not
  // block the form.
  erp.hold({})
  await page.goto('/')
  await expect.poll(() => erp.requests).toHaveLength(1)
  await signInForm(page).submit()
  await expect.poll(() => erp.sent('/Authenticate')).toHaveLength(1)
})

test('takes the token of an earlier version out of its plain record', async ({ page, app, erp }) => {
  // The session is opened directly on the ERP, so the token planted in the record is a valid one.
  const accessTokenERP = abrirSesion(erp.datos, 'demo')
  await startWith(page, { appConfig: { loginNeeded: false, accessTokenERP } })
  await app.open('/')
  expect(await stored(page, 'appConfig')).not.toHaveProperty('accessTokenERP')

  await page.reload()
  await expect(app.screen).toBeVisible()
  // Still one session after the reload: the token was moved and used again, not replaced by a new
  // sign-in.
  expect(erp.datos.sesiones).toHaveLength(1)
})

test('without its token or a language, it asks for a sign-in in Spanish', async ({ page }) => {
  await startWith(page, { appConfig: { loginNeeded: false }, localSettings: { 'App.Idioma': null } })
  await expect(page.getByRole('button', { name: 'Entrar' })).toBeVisible()
  expect((await stored(page, 'localSettings'))['App.Idioma'].Code).toBe('es-ES')
})

test.describe('in a plain browser', () => {
  test.use({ device: null })

  test('pretend cards come only when the address asks for them, and with the stand-in', async ({
    page,
    app,
    erp,
  }) => {
    const panel = page.getByRole('button', { name: 'Tarjeta NFC simulada' })
    await page.goto('/')
    await page.getByRole('button', { name: 'Configuración' }).click()
    await expect(app.popup).toContainText('Este dispositivo no tiene NFC')
    await expect(panel).toBeHidden()

    await page.goto('/?pretend')
    // The first pretend card meets an ERP that does not know this path and is refused. The fault
    // is then used up, so the second card signs in.
    erp.fail({ path: '/EsErpDePrueba', status: 404, times: 1 })
    await panel.click()
    await page.getByRole('button', { name: 'Acercar' }).click()
    await expect(app.toasts).toContainText('Solo funciona con el ERP de prueba')
    await panel.click()
    await page.getByRole('button', { name: 'Acercar' }).click()
    await expect(app.screen).toBeVisible()
  })
})

test.describe('with its service worker', () => {
  test.use({ serviceWorkers: 'allow' })

  for (const server of ['gone', 'silent'])
    test(`the web build starts again while the server is ${server}`, async ({ page, erp }) => {
      await page.goto('/')
      await page.evaluate(() => navigator.serviceWorker.ready)
      // The worker takes hold of a page when it loads, so the first load may have passed it by.
      // The reload sends the requests through it.
      await page.reload()
      await signInForm(page).cardHint.waitFor()
      await page.waitForLoadState('networkidle')

      erp.close()
      const silent = createServer()
      // A bare TCP server accepts connections and never answers. If it does not listen,
      // connections are refused, which is the "gone" case.
      if (server === 'silent') silent.listen(Number(new URL(erp.url).port), '127.0.0.1')
      await page.reload()
      await expect(signInForm(page).user).toBeVisible()
      silent.close()
    })

  test('an update whose script has not come leaves the app as it was', async ({ page, erp }) => {
    await page.goto('/')
    await page.evaluate(() => navigator.serviceWorker.ready)
    await page.reload()
    await signInForm(page).cardHint.waitFor()
    await page.waitForLoadState('networkidle')

    erp.close()
    // The new page arrives, but its script gets a 404.
    const updated = createWebServer(({ url }, response) =>
      url === '/'
        ? response.end('<title>3.1</title><script type="module" src="/assets/index-new.js"></script>')
        : response.writeHead(404).end(),
    ).listen(Number(new URL(erp.url).port), '127.0.0.1')
    await page.reload()
    await expect(page).toHaveTitle('3.1')
    // Open connections are ended too, so the next reload cannot reuse one. It must then show the
    // old form, not the page titled 3.1 that was seen once.
    updated.close().closeAllConnections()
    await page.reload()
    await expect(signInForm(page).user).toBeVisible()
  })

  test('a script is asked for once, and a web page in its place is not kept', async ({ page, erp }) => {
    await page.goto('/')
    await page.evaluate(() => navigator.serviceWorker.ready)
    // Leaves the app for a plain image that is still under the worker, so that only the requests
    // made below are measured.
    await page.goto('/favicon.svg')

    erp.close()
    const PAGE = { status: 200, type: 'text/html; charset=utf-8', text: '<title>3.1</title>' }
    const SCRIPT = { status: 200, type: 'text/javascript', text: 'export {}' }
    const GONE = { status: 404, type: 'text/plain', text: 'Not found' }
    // The server reads this variable at each request, so assigning it changes what is served from
    // then on.
    let answer = PAGE
    const server = createWebServer((_, response) => {
      // With no-store the browser's own HTTP cache stays out of it, and a repeated answer can only
      // come from the worker.
      response.writeHead(answer.status, { 'Content-Type': answer.type, 'Cache-Control': 'no-store' })
      response.end(answer.text)
    }).listen(Number(new URL(erp.url).port), '127.0.0.1')
    const ask = (path: string, options?: RequestInit) =>
      page.evaluate(async ([path, options]) => (await fetch(path, options)).text(), [path, options] as const)

    // Plants a web page under the name of a script, to see that the worker replaces it as well.
    await page.evaluate(async ({ type, text }) => {
      const files = await caches.open('app')
      await files.put('/assets/old.js', new Response(text, { headers: { 'Content-Type': type } }))
    }, PAGE)
    expect(await ask('/assets/new.js')).toBe(PAGE.text)
    answer = SCRIPT
    // Both must now fetch the script: new.js because the page it got was not kept, old.js because
    // the one it had is not accepted.
    for (const file of ['/assets/new.js', '/assets/old.js']) expect(await ask(file)).toBe(SCRIPT.text)
    answer = GONE
    // The server answers 404 by now, so the script text proves that both were kept.
    for (const file of ['/assets/new.js', '/assets/old.js']) expect(await ask(file)).toBe(SCRIPT.text)

    server.close().closeAllConnections()
    expect(await ask('/favicon.svg')).toContain('<svg')
    // A request with no-store must reach the network, and fails as the server is closed. The same
    // icon without it came from the cache.
    await expect(ask('/favicon.svg', { cache: 'no-store' })).rejects.toThrow('Failed to fetch')
  })
})
