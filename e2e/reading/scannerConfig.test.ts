/*
 * Edits a scanner configuration on its test page and reads the result back from the dialog that
 * Confirmar opens, as JSON. One editor is changed, confirmed, then cancelled and confirmed again,
 * to tell the edited copy from the given configuration.
 */
import { expect, test } from '../fixtures'

test('edits a copy in which the continuous readings exclude each other', async ({ page, app }) => {
  const config = {
    LecturaEnTraspaso: false,
    LecturaContinuaCodigosBarras: true,
    LecturaContinuaCodigosBarrasManual: false,
    OrientacionCamaraLecturaCodigos: 'portrait',
  }
  const editor = page.getByRole('group', { name: 'Cajas' })
  async function confirmed() {
    await page.getByRole('button', { name: 'Confirmar' }).click()
    const text = await app.dialog.locator('.text').innerText()
    await app.answer()
    return JSON.parse(text)
  }
  await app.open('/test/ScannerConfig', { config })
  await expect(page.getByRole('group', { name: 'Palés' }).getByRole('switch')).toHaveCount(1)

  await editor.getByLabel('traspasos').check()
  // The given configuration has the camera's continuous reading on; checking the manual one has to
  // switch it off.
  await editor.getByLabel('continua manual').check()
  await expect(editor.getByLabel('continua con la cámara')).not.toBeChecked()
  await editor.getByText('Orientación de la cámara').click()
  await page.locator('.popover.modal-in').getByText('Horizontal').click()
  expect(await confirmed()).toEqual({
    LecturaEnTraspaso: true,
    LecturaContinuaCodigosBarras: false,
    LecturaContinuaCodigosBarrasManual: true,
    OrientacionCamaraLecturaCodigos: 'landscape',
  })

  await page.getByRole('button', { name: 'Cancelar' }).click()
  // Even after a confirmation, cancelling goes back to the given values, so the edits cannot have
  // altered `config` itself.
  expect(await confirmed()).toEqual(config)
})
