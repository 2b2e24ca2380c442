/*
 * Runs the app in a browser that poses as its Android shell, and judges it by the calls that the
 * shell's plugins received. The shell fixture stores the ERP's address and sets the plugins up
 * before a test opens the app, so a test that needs them has to ask for it.
 */
import { VERSION_NUEVA } from '@tillora/demo-erp/areas/shell/seeds/versiones'
import manifest from '../../package.json' with { type: 'json' }
import { test as base, expect } from '../fixtures'
import { ANDROID_AGENT, androidShell, ERP_ON_LAN } from '../support/androidShell'
import { signInForm, signOut } from '../support/signInForm'

const test = base.extend<{ shell: Awaited<ReturnType<typeof androidShell>> }>({
  async shell({ page, erp }, use) {
    // localStorage belongs to an origin, so a page of that origin must be open first. An image
    // does for this without starting the app before its settings are there.
    await page.goto('/favicon.svg')
    await page.evaluate(
      url => (localStorage.localSettings = JSON.stringify({ 'App.URLWebService': url })),
      ERP_ON_LAN,
    )
    await use(await androidShell(page, erp.url))
  },
})
test.use({ device: null, userAgent: ANDROID_AGENT })

test('signs in through the shell, and keeps the token only in its protected storage', async ({
  page,
  app,
  shell,
}) => {
  await page.goto('/')
  await signInForm(page).submit()
  await expect(app.screen.locator('.panel-open')).toBeVisible()
  await expect.poll(() => shell.called('SplashScreen', 'hide')).toHaveLength(1)
  expect(shell.called('StatusBar', 'setOverlaysWebView')).toEqual([{ overlay: false }])
  expect(shell.called('StatusBar', 'setStyle'), 'the configured light symbols stay').toEqual([])
  expect(shell.called('App', 'addListener')).toEqual([{ eventName: 'backButton' }])

  const [token] = shell.secrets.values()
  expect(shell.called('CapacitorHttp', 'request').at(-1)?.headers.authorization).toBe(token)
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(token)

  // Signing out works straight after a reload, so the session has outlived the page. It must then
  // leave no secret behind.
  await page.reload()
  await signOut(page)
  await expect.poll(() => shell.secrets.size).toBe(0)
})

test('sends the number of a card', async ({ page, erp, shell }) => {
  await page.goto('/')
  await signInForm(page).cardHint.waitFor()
  await shell.emit('CapacitorNfc', 'nfcEvent', { tag: { id: [208, 147, 246, 32] } })
  // The bytes count from the lowest up: 208 + 147 × 256 + 246 × 65 536 + 32 × 16 777 216 =
  // 553030608.
  await expect.poll(() => erp.sent('/LoginNFC')[0]?.query).toEqual({ codigo: '553030608' })
})

test('downloads a package, and tells that its installation was refused', async ({
  page,
  app,
  erp,
  shell,
}) => {
  erp.datos.versiones = [VERSION_NUEVA]
  await page.goto('/')
  await page.getByRole('button', { name: 'Actualizar app' }).click()
  await page.getByRole('button', { name: 'Descargar' }).click()
  await expect(app.dialog).toContainText('No se ha podido descargar o instalar')

  expect(erp.sent('/ComprobarNuevaActualicionApp')[0]?.query.versionInstalada).toBe(manifest.version)
  // Fetched outside the app, to compare the whole package with the base64 text that the shell was
  // given to write.
  const served = await fetch(`${erp.url}/${VERSION_NUEVA.RutaDescarga}`)
  expect(shell.called('Filesystem', 'writeFile')).toMatchObject([
    { path: 'packages/tillora-3.1.0.apk', data: Buffer.from(await served.arrayBuffer()).toString('base64') },
  ])
  expect(shell.called('UpdateInstaller', 'install')).toEqual([{ fileName: 'tillora-3.1.0.apk' }])
})
