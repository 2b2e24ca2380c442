/*
 * End-to-end tests of the app's update: the check for a newer version, the offer, and the download
 * with its hand-over to the installer. The fake ERP supplies the version list and the package, and
 * either side can be made to fail. On a device the package goes to the installer, while in a plain
 * browser it is saved as a download.
 */
import type { Page } from '@playwright/test'
import { VERSION_NUEVA } from '@tillora/demo-erp/areas/shell/seeds/versiones'
import { expect, test } from '../fixtures'

const CHECK = '/ComprobarNuevaActualicionApp'
const link = (page: Page) => page.getByRole('button', { name: 'Actualizar app' })
const download = (page: Page) => page.getByRole('button', { name: 'Descargar' }).click()

test('only an answer of the ERP says that the version is the latest', async ({ page, app, erp }) => {
  erp.fail({ path: CHECK, status: 500 })
  await page.goto('/')
  await link(page).click()
  await expect(app.popup).toContainText('No se ha podido comprobar')

  erp.mend()
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()
  await link(page).click()
  await expect(app.popup).toContainText('Ya tiene la última versión')
  expect(erp.sent(CHECK)[0]?.query).toMatchObject({ nombreAPP: 'APPTillora' })
})

test('an offer outlasts failures, and is downloaded once and handed to the installer', async ({
  page,
  app,
  erp,
}) => {
  erp.datos.versiones = [VERSION_NUEVA]
  // The clock is replaced before the page loads, so that the wait for the download can be skipped
  // below.
  await page.clock.install()
  await page.goto('/')
  await expect(link(page)).toContainText('1')
  // The check fails only after the badge has shown the offer, so the popup has to rely on what was
  // found before.
  erp.fail({ path: CHECK, status: 500 })
  await link(page).click()
  await expect(app.popup).toContainText('3.1.0')

  erp.fail({ path: '.apk', status: 404, times: 1 })
  // Each round fails one step later: the download by its single 404, then the writing of the file,
  // then the installer.
  for (const failing of [[], ['files'], ['installer']] as const) {
    await app.setDevice({ failing: [...failing] })
    await download(page)
    await expect(app.dialog).toContainText('No se ha podido descargar o instalar')
    await app.answer()
  }

  await app.setDevice({ failing: [] })
  const release = erp.hold({ path: '.apk' })
  await download(page)
  await expect(app.preloader).toBeVisible()
  await page.clock.fastForward(10_000)
  await page.getByRole('button', { name: 'Dejar de esperar' }).click()
  await expect(app.toasts).toContainText('sigue en curso')
  await expect(app.dialog).toBeHidden()
  // The first download is still held, so this press must join it and not start another.
  await download(page)
  release()
  await expect.poll(() => app.deviceCalls('installer')).toEqual(['tillora-3.1.0.apk'])
  // Three failed rounds and the held download make four. The second press adds none.
  expect(erp.sent('/tillora-3.1.0.apk')).toHaveLength(4)
})

test.describe('in a plain browser', () => {
  test.use({ device: null })

  test('the package is saved as a download', async ({ page, erp }) => {
    erp.datos.versiones = [VERSION_NUEVA]
    await page.goto('/')
    await link(page).click()
    // The wait for the event starts together with the click, so a quick download is not missed.
    const [saved] = await Promise.all([page.waitForEvent('download'), download(page)])
    expect(saved.suggestedFilename()).toBe('tillora-3.1.0.apk')
    expect(await saved.failure()).toBeNull()
  })
})
