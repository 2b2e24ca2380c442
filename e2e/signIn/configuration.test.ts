/*
 * Tests the configuration popup of the sign-in page: language, server address, reset, database
 * name and the switch for cards. The tests begin at the sign-in form once the app has set up its
 * hooks, change something in the popup, and follow it into localStorage, onto the screen and into
 * the headers that the ERP receives. Several make the user's environment fail to load, which
 * leaves the app holding a token while the form is still showing.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { PALETIZADO, signInForm, stored } from '../support/signInForm'

const LOGO = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='

const openConfiguration = (page: Page) => page.getByRole('button', { name: 'Configuración' }).click()
const address = (page: Page) => page.getByLabel('Dirección del servidor')
const save = (page: Page) => page.getByRole('button', { name: 'GUARDAR' }).click()

test.beforeEach(async ({ page }) => {
  await page.goto('/')
  await page.waitForFunction(() => window.testHooks)
})

for (const [language, signIn, module] of [
  ['English', 'Sign in', 'Production control'],
  ['Français', 'Se connecter', 'Contrôle de production'],
] as const)
  test(`${language} holds at once, after a restart, and for the ERP's menu`, async ({ page, app, erp }) => {
    erp.datos.procesos = [PALETIZADO]
    await openConfiguration(page)
    await app.popup.getByText('Idioma').click()
    await page.getByText(language).click()
    await app.pressBack()
    await expect(app.popup).toBeHidden()
    await expect(page.getByRole('button', { name: signIn })).toBeVisible()

    // After the reload the language can come only from what was stored. The module's name belongs
    // to the ERP's menu, so it shows that those texts follow the language too.
    await page.reload()
    await signInForm(page).submit()
    await expect(app.screen).toContainText(module)
  })

test('a change of server is asked for, wipes the old one’s data and token, and brings its logo', async ({
  page,
  app,
  erp,
}) => {
  erp.datos.logos = [LOGO]
  // Sign-in gets its token and then stops here, so there is one to wipe. The failure happens once.
  erp.fail({ path: '/ObtenerEntornoUsuario', status: 500, times: 1 })
  await signInForm(page).submit()
  await expect(app.toasts).toContainText('entorno')
  // A marker for the old server's data: it has to survive the cancelled change and be gone after
  // the confirmed one.
  await page.evaluate(() => (localStorage.warehouse = '{}'))
  await app.setSettings({ 'App.PermitirLoginNFC': false })

  await openConfiguration(page)
  await save(page)
  await expect(app.dialog).toContainText('Falta la dirección')
  await app.answer()
  await address(page).fill('192.168.1.20/erp')
  await save(page)
  await expect(app.dialog).toContainText('https://')
  await app.answer()
  // This address passes the checks and brings the question. Cancelling puts the stored address,
  // here empty, back in the field and wipes nothing.
  await address(page).fill('http://otro')
  await save(page)
  await app.answer('Cancelar')
  await expect(address(page)).toHaveValue('')
  expect(await stored(page, 'warehouse')).toEqual({})

  // The blank at the end is dropped before storing, while the slash stays.
  await address(page).fill(`${erp.url}/erp/ `)
  await save(page)
  await app.answer('Borrar datos')
  await expect(page.locator('.login img')).toHaveAttribute('src', LOGO)
  expect(erp.sent('/ObtenerLogoCliente')[0]?.headers.authorization).toBe('')
  expect(await stored(page, 'warehouse')).toBeNull()
  // The wipe spares the name of the last user, but the NFC option that was set to false above
  // returns to true.
  expect((await stored(page, 'appConfig')).userLoginData.UserName).toBe('demo')
  expect(await stored(page, 'localSettings')).toMatchObject({
    'App.URLWebService': `${erp.url}/erp/`,
    'App.Logo': LOGO,
    'App.PermitirLoginNFC': true,
  })

  // With no logo in the ERP, saving again has to replace the stored one with the app's own
  // picture.
  erp.datos.logos = []
  await openConfiguration(page)
  await save(page)
  await expect(page.locator('.login img')).toHaveAttribute('src', '/logo_brenvik_tillora.svg')
})

test('a reset starts the app from scratch, or says that it could not', async ({ page, app }) => {
  const reset = () => page.getByRole('button', { name: 'Restablecer' }).click()
  await app.setSettings({ 'App.URLWebService': 'http://127.0.0.1:1' })
  await openConfiguration(page)
  await page.evaluate(() => {
    const { deleteDatabase } = IDBFactory.prototype
    // Fails once and puts the real method back before it throws, so the first reset reports an
    // error and the second goes through.
    IDBFactory.prototype.deleteDatabase = () => {
      IDBFactory.prototype.deleteDatabase = deleteDatabase
      throw new Error('The disk is broken')
    }
  })
  await reset()
  await app.answer('Borrar datos')
  await expect(app.toasts).toContainText('No se han podido borrar')
  await expect(address(page)).toHaveValue('http://127.0.0.1:1')

  await reset()
  // The wait for the load starts before the answer is given, as the reload could otherwise be over
  // before anyone listens.
  await Promise.all([page.waitForEvent('load'), app.answer('Borrar datos')])
  await openConfiguration(page)
  await expect(address(page)).toHaveValue('')
})

test('names the database for internal users, and sends a typed server no token', async ({
  page,
  app,
  erp,
}) => {
  await page.route('/deployment.json', route =>
    route.fulfill({ json: { databaseInfo: { username: 'info', password: 'clave' } } }),
  )
  erp.fail({ path: '/ObtenerEntornoUsuario', status: 500 })
  await signInForm(page).submit()
  await expect(app.toasts).toContainText('entorno')
  await openConfiguration(page)
  // Typed but not saved: leaving the field is enough for this server to be asked for its database.
  await address(page).fill(erp.url)
  await address(page).blur()

  await app.setSettings({ 'ConfiguracionesInternas.AccesoHabilitado': true })
  await expect(app.popup).toContainText('BD: DEMO-ERP — LaVega')
  // The request carries the user name from deployment.json and an empty authorization, although a
  // token is held, since that token belongs to another address. The array must also match in
  // length, so there was one request.
  expect(erp.sent('/InfoApp')).toMatchObject([{ headers: { username: 'info', authorization: '' } }])
  await app.setSettings({ 'ConfiguracionesInternas.MostrarBaseDatosUsada': false })
  await expect(app.popup).not.toContainText('BD:')
})

test.describe('with NFC switched off', () => {
  test.use({ device: { nfc: 'NFC_DISABLED' } })

  test('the switch for cards waits for NFC to be on, which starts the reader, and stops it at once', async ({
    page,
    app,
    erp,
  }) => {
    const { cardHint } = signInForm(page)
    await openConfiguration(page)
    await expect(app.popup).toContainText('El NFC está desactivado')
    await app.setDevice({ nfc: 'ON' })
    await page.getByRole('button', { name: 'Comprobar' }).click()
    await expect(cardHint).toBeVisible()

    // The hint stands for a running reader. Once it has gone, holding a tag must start no sign-in,
    // which the empty list of "/LoginNFC" requests confirms at the end.
    await app.popup.locator('.toggle').click()
    await expect(cardHint).toBeHidden()
    await app.holdTag(1001)

    // From here the reader cannot start, so switching the option on again must show a toast.
    await app.setDevice({ failing: ['nfc'] })
    await app.popup.locator('.toggle').click()
    await expect(app.toasts).toContainText('No se puede usar el lector NFC')
    expect(erp.sent('/LoginNFC')).toEqual([])
  })
})
