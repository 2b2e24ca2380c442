/*
 * End-to-end tests of who may take over unfinished goods once a token has expired. A palette is
 * filled as demo, the session is dropped on the ERP, and then demo, another user or demo on
 * another server address signs in. Only the same user on the same server finds the goods again,
 * and another user must first agree to their deletion.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { openMultipoint } from '../multipoint/multipointPage'
import { signInForm, stored } from '../support/signInForm'

const INTERNAL_ACCESS = 'ConfiguracionesInternas.AccesoHabilitado'
const ASKS_BEFORE_DUMP = 'Volcado.ConfirmacionAntesDeVolcar'
const goods = async (page: Page) => (await stored(page, 'traceability')).coleccionMercanciaIncluidaEnPale

async function changeServer(page: Page, url: string) {
  await page.getByRole('button', { name: 'Configuración' }).click()
  await page.getByLabel('Dirección del servidor').fill(url)
  await page.getByRole('button', { name: 'GUARDAR' }).click()
  await page.getByRole('button', { name: 'Borrar datos' }).click()
  await expect(page.getByLabel('Dirección del servidor')).toBeHidden()
}

for (const [who, user, kept] of [
  ['demo', 'demo', true],
  ['operario', 'operario', false],
  ['demo of another server', 'demo', false],
] as const)
  test(`after the token of demo has expired, ${who} ${kept ? 'finds' : 'inherits none of'} the unfinished goods`, async ({
    page,
    app,
    erp,
  }) => {
    const multi = await openMultipoint({ page, app, erp })
    // Both users get the same default line, so a difference in the outcome comes from the user and
    // not from the line.
    erp.datos.lineasPorDefecto = ['demo', 'operario'].map(usuario => ({
      usuario,
      idLinea: 6,
      confirmacion: false,
    }))
    await multi.applyTemplates()
    await multi.p10.fillUpTo(8)
    // Two settings moved away from the values expected after a reset: the internal access must go
    // in every case, the other only when the goods go.
    await app.setSettings({ [INTERNAL_ACCESS]: true, [ASKS_BEFORE_DUMP]: false })
    await expect.poll(() => goods(page)).toHaveLength(1)

    erp.datos.sesiones = []
    await multi.p9.button('P9').click()
    await app.answer('Volver a entrar')
    await signInForm(page).user.waitFor()
    // Only the third case has a label that differs from its user name, so it alone changes the
    // address. The other two reload, which shows that the goods outlive a restart.
    if (who === user) await page.reload()
    else await changeServer(page, `${erp.url}/erp/`)
    await signInForm(page).submit(user)
    if (who === 'operario') {
      await expect(app.dialog).toContainText('Queda trabajo de demo sin enviar')
      await expect(app.dialog).toContainText('P10')
      // Cancelling must lose nothing: the goods are still there, and the next sign-in asks again.
      await app.answer('Cancelar')
      await expect.poll(() => goods(page)).toHaveLength(1)
      await signInForm(page).submit(user)
      await app.answer('Eliminar')
    }
    await expect(app.screen).toBeVisible()
    await expect(signInForm(page).user).toBeHidden()

    // Waits until the lines of the new session are stored, so the goods are not counted too early.
    await expect.poll(async () => (await stored(page, 'traceability.lineasDeProduccion'))?.rows).toBeTruthy()
    // After a reset the record may hold no collection at all, which counts as empty.
    expect((await goods(page)) ?? []).toHaveLength(kept ? 1 : 0)
    expect(await stored(page, 'localSettings')).toMatchObject({
      [INTERNAL_ACCESS]: false,
      [ASKS_BEFORE_DUMP]: !kept,
    })
  })
