/*
 * Opens a settings popup with a key chord, signs in to it and works with what it shows.
 * internalArea gathers the popup's locators, the toggle that both opens and closes it, and the
 * sign-in. The first test follows access through wrong credentials, a late reply and a sign-out;
 * the second edits server parameters, reloads them and switches on further options of the app.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { signInForm, signOut, stored } from '../support/signInForm'

const CHECK = '/ValidateInternalCredentials'

function internalArea(page: Page) {
  const popup = page.getByRole('dialog', { name: 'Configuración interna' })
  const password = popup.getByLabel('Contraseña')
  return {
    popup,
    password,
    toggle: () => page.keyboard.press('Control+Alt+Digit1'),
    param: (name: string) => popup.getByRole('group', { name, exact: true }),
    async signIn(secret = 'soporte') {
      await expect(popup.getByLabel('Usuario')).toBeFocused()
      await popup.getByLabel('Usuario').fill('soporte')
      await password.fill(secret)
      await password.press('Enter')
    },
  }
}

test('it opens with its credentials, before any user has signed in, and for nobody else', async ({
  page,
  app,
  erp,
}) => {
  const area = internalArea(page)
  // Closing is confirmed before the second press, as the same keys open and close the popup.
  const reopen = async () => {
    await area.toggle()
    await expect(area.popup).toBeHidden()
    await area.toggle()
  }
  await page.goto('/')
  await signInForm(page).user.waitFor()
  await area.toggle()
  await area.popup.getByRole('button', { name: 'Aplicar' }).click()
  await expect(page.getByText('Escriba el usuario.')).toBeVisible()
  await reopen()
  await area.signIn('otra')
  await expect.poll(() => erp.sent(CHECK)).toHaveLength(1)
  await expect(page.getByText('Credenciales incorrectas').last()).toBeVisible()
  await expect(app.preloader).toBeHidden()

  await reopen()
  // The check is held while the popup is closed and opened again. Its reply belongs to the earlier
  // opening, so the sign-in form must stay, and the password still in its field shows that it
  // does.
  const release = erp.hold({ path: CHECK, times: 1 })
  await area.signIn()
  await expect.poll(() => erp.sent(CHECK)).toHaveLength(2)
  await reopen()
  release()
  await expect(app.preloader).toBeHidden()
  await expect(area.password).toHaveValue('soporte')

  await area.toggle()
  await app.open('/')
  await signOut(page)
  await area.toggle()
  // What was typed before does not outlast the restart and the sign-out.
  await expect(area.password).toHaveValue('')
  await area.signIn()
  await area.popup.getByRole('button', { name: 'Cerrar sesión' }).click()
  await expect(area.popup).toBeHidden()
  // Signing out here has to withdraw the stored permission too, not just close the popup.
  expect(await stored(page, 'localSettings')).toMatchObject({
    'ConfiguracionesInternas.AccesoHabilitado': false,
  })
})

test('it shows, changes and reloads the server parameters, and switches developer mode', async ({
  page,
  app,
}) => {
  const area = internalArea(page)
  const search = area.popup.getByRole('search').first().getByRole('textbox')
  app.preset({ user: 'operario' })
  await app.open('/')
  await area.toggle()
  await area.signIn()

  await search.fill('entornodetrabajo')
  const mayChange = area.param('PermitirEstablecerEntornoDeTrabajo')
  await expect(mayChange.locator('.highlighted-text')).toHaveText('EntornoDeTrabajo')
  await mayChange.getByRole('button', { name: 'Información' }).click()
  await expect(page.getByRole('tooltip')).toContainText('Valor por defecto: false')
  await search.click()
  await mayChange.locator('.switch').click()
  expect(await stored(page, 'configurationParams')).toMatchObject({
    PermitirEstablecerEntornoDeTrabajo: false,
  })
  // Reloading undoes the local change: false was stored a moment ago, and the switch is on again.
  await area.popup.getByRole('button', { name: 'Recargar' }).click()
  await expect(mayChange.getByRole('switch', { includeHidden: true })).toBeChecked()

  await search.fill('ubicacionjson')
  const entity = area.popup.getByRole('group').first().getByRole('textbox')
  // Unfinished JSON is left as typed. The closing brace makes it parse, and it is then rewritten
  // without blanks: {"Id" : 7} becomes {"Id":7}.
  await entity.fill('{"Id" : 7')
  await expect(entity).toHaveValue('{"Id" : 7')
  await entity.press('}')
  await expect(entity).toHaveValue('{"Id":7}')

  await area.popup.getByRole('button', { name: 'Sin agrupar' }).click()
  await page.locator('.popover.modal-in').getByText('Por origen').click()
  // Choosing another grouping empties the search, so both origins are listed with their counts.
  await expect(search).toHaveValue('')
  await expect(area.popup.locator('summary')).toHaveText([/^ERP \(\d+\)/, /^WS \(\d+\)/])

  await area.popup.getByRole('button', { name: 'Otras opciones' }).click()
  await area.popup.getByText('Mostrar todas las opciones').click()
  await app.pressBack()
  await expect(app.screen.getByRole('button', { name: 'Informes' })).toBeAttached()
  await app.screen.locator('.panel-open').click()
  await page.getByRole('button', { name: 'Componentes' }).click()
  await expect(app.screen).toContainText('UCDatePicker')
})
