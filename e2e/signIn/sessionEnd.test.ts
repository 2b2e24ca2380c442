/*
 * End-to-end tests of how a session stops, through an expired token or a sign-out, run against a
 * fake ERP whose faults and data each test sets. The tests for 401 and 403 come in pairs: in one
 * the status meets every request, in the other the environment request is spared, and only the
 * first may end in the expiry dialog. The last two tests follow what is left over: barcodes read
 * after the expiry, and messages still waiting when the user leaves.
 */
import { dumpingPages } from '../dumping/dumpingPages'
import { expect, test } from '../fixtures'
import { signInForm, signOut } from '../support/signInForm'

const PALLETIZING = { name: 'Paletizado por pedidos' }

for (const status of [401, 403]) {
  test(`an expired token, answered with ${status}, is told once, without blaming the connection, and leads to the form`, async ({
    page,
    app,
    erp,
  }) => {
    await app.open('/')
    // The fault names no path and no number of times, so it goes on until mend(), which therefore
    // has to come before the form is submitted again.
    erp.fail({ status })
    await app.screen.getByRole('button', PALLETIZING).click()
    await expect(app.dialog).toContainText('Su sesión ha caducado')
    expect(await app.toasts.textContent()).toBe('')

    await app.answer('Volver a entrar')
    await signInForm(page).user.waitFor()
    await expect(page.locator('.feedback-backdrop')).toBeHidden()
    erp.mend()
    await signInForm(page).submit()
    await app.screen.getByRole('button', PALLETIZING).click()
    await expect(app.screen).toContainText('A-2184')
  })

  test(`a ${status} of a single operation fails that operation only`, async ({ app, erp }) => {
    await app.open('/')
    erp.fail({ status, body: {} })
    // This request gets a fault of its own, with a delay but no status, while the others answer
    // with the status and an empty body.
    erp.fail({ path: '/ObtenerEntornoUsuario', delayMs: 1 })
    await app.screen.getByRole('button', PALLETIZING).click()
    // The message may come as a dialog or as a toast, so either will do, for example one with
    // "error (401)".
    const told = app.dialog.or(app.toasts).filter({ hasText: `error (${status})` })
    await expect(told.first()).toBeVisible()
    await expect(app.dialog.filter({ hasText: 'caducado' })).toBeHidden()
  })
}

test('what is read after the token has expired is refused by its code, until somebody signs in', async ({
  page,
  app,
  erp,
}) => {
  const at = dumpingPages({ page, app, erp })
  await at.open('Volcar', 413, false)
  // The ERP forgets the session while the page still holds its token, so the reading of 41502 is
  // what brings the expiry to light.
  erp.datos.sesiones = []
  await app.scan('41502')
  await expect(app.dialog).toContainText('Su sesión ha caducado')
  // The dialog is still open here. This reading is turned away with its code in a toast, and the
  // same 41503 is dumped after the sign-in, which shows that it was not handled before.
  await app.scan('41503')
  await expect(app.toasts).toContainText('Lectura no atendida: 41503')

  await app.answer('Volver a entrar')
  await signInForm(page).submit()
  await expect(app.screen).toBeVisible()
  await at.open('Volcar', 413, false)
  await app.scan('41503')
  await expect(app.toasts).toContainText('Palé 41503 volcado')
})

test('no message or question of a user outlives the sign-out', async ({ page, app, erp }) => {
  erp.datos.versiones = [{ VersionApp: { Major: 9, Minor: 0, Revision: 0 }, RutaDescarga: 'app.apk' }]
  await app.open('/')
  await app.screen.getByRole('button', PALLETIZING).click()
  await expect(app.toasts).toContainText('nueva versión')
  await app.pressBack()

  // A write to storage fails under the preloader of the sign-out, so its alert waits behind that.
  await page.evaluate(() =>
    new MutationObserver((_, observer) => {
      if (!document.querySelector('.for-preloader')?.textContent.includes('Cerrando')) return
      // Disconnecting first keeps the changes that the alert itself makes in the page from running
      // this a second time.
      observer.disconnect()
      const { setItem } = Storage.prototype
      // Calling undefined throws, so the write inside setSettings fails. The method is put back in
      // the same turn, before other code can store anything.
      Storage.prototype.setItem = undefined!
      window.testHooks.setSettings({ 'App.Logo': null })
      Storage.prototype.setItem = setItem
    }).observe(document.body, { childList: true, subtree: true }),
  )
  await signOut(page)
  await expect(page.locator('.feedback-backdrop')).toBeHidden()
  await expect(app.toasts).toBeEmpty()
})
