/*
 * Runs the scanner popup against Chromium's fake camera, which plays a picture of a label from a
 * file, so that the real decoder and the browser's camera calls are exercised. The `film` fixture
 * owns that file and each test that needs a code overwrites it before opening the camera.
 * `watchCameras` wraps `getUserMedia` to keep the tracks that were handed out, and can hold the
 * permission back until `answer` is called. It must be installed before the page is opened.
 */
import type { Page } from '@playwright/test'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test as base } from '../fixtures'
import { writeCameraPicture } from '../support/cameraPicture'

/** Chromium reads the file each time its fake camera starts. */
const test = base.extend<object, { film: string }>({
  film: [
    // eslint-disable-next-line no-empty-pattern
    async ({}, use) => {
      const folder = mkdtempSync(join(tmpdir(), 'camera-'))
      // The browser is launched with this path, so a valid picture is put there first. The fixture
      // has worker scope because `launchOptions`, which uses it, has too.
      await writeCameraPicture(join(folder, 'label.y4m'), 'A', 'QRCode')
      await use(join(folder, 'label.y4m'))
      rmSync(folder, { recursive: true })
    },
    { scope: 'worker' },
  ],
  // The fake permission dialog accepts by itself, so refusals and late answers have to come from
  // `watchCameras`.
  launchOptions: ({ launchOptions, film }, use) =>
    use({
      ...launchOptions,
      args: [
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        `--use-file-for-fake-video-capture=${film}`,
      ],
    }),
})
test.use({ device: null })

type Watched = Window & { tracks?: MediaStreamTrack[]; answer?: (allowed: boolean) => void }

/** Keeps the cameras that the app is given; with `ask`, the browser's question waits for `answer`. */
const watchCameras = (page: Page, ask = false) =>
  page.addInitScript(ask => {
    const watched: Watched = window
    // Bound, because the browser rejects a `getUserMedia` that is called without its
    // `mediaDevices`.
    const getUserMedia = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    navigator.mediaDevices.getUserMedia = async wanted => {
      // Waits until the test calls `answer`; false becomes the same error that a browser gives for
      // a refusal.
      if (ask && !(await new Promise(answer => (watched.answer = answer))))
        throw new DOMException('Permission denied', 'NotAllowedError')
      const stream = await getUserMedia(wanted)
      ;(watched.tracks ??= []).push(...stream.getTracks())
      return stream
    }
  }, ask)
/**
 * Gives `ended` for a stopped track and `live` for a running one, or undefined if no camera was
 * handed out.
 */
const cameras = (page: Page) => page.evaluate(() => (window as Watched).tracks?.map(t => t.readyState))
/**
 * Usable only after the app has asked for a camera, since until then there is no `answer` to call.
 */
const answer = (page: Page, allowed: boolean) =>
  page.evaluate(yes => (window as Watched).answer!(yes), allowed)
const openCamera = (page: Page) => page.getByRole('button', { name: 'Abrir el escáner', exact: true }).click()
const scanner = { autoOpenCamera: true, allowManualCodeEntry: true }

for (const [format, code] of [
  ['QRCode', 'Palé 38412'],
  ['Code128', '00384123450000000017'],
] as const)
  test(`reads a ${format} label with a decoder that the app serves when it is needed`, async ({
    page,
    app,
    erp,
    film,
  }) => {
    await writeCameraPicture(film, code, format)
    await watchCameras(page)
    const requests: string[] = []
    page.on('request', request => requests.push(request.url()))
    await app.open('/test/Reading', { scanner })
    // Opening the page must not load the decoder yet.
    expect(requests.filter(url => /decoder|wasm/.test(url))).toEqual([])

    await openCamera(page)
    await expect(page.locator('.events li')).toHaveText([`code-reading ${code}`, 'popup-close'])
    await expect(page.getByLabel('Código del palé')).toBeVisible()
    await expect(page.locator('video')).toHaveCount(0)
    // Hiding the video is not enough: the single track has to be stopped, or the camera would stay
    // on.
    expect(await cameras(page)).toEqual(['ended'])
    // Nothing may be fetched from another host, the decoder included.
    expect(requests.filter(url => !url.startsWith(erp.url))).toEqual([])
  })

test('a decoder that did not arrive is told, and fetched again', async ({ page, app, film }) => {
  await writeCameraPicture(film, '38412', 'QRCode')
  await page.route('**/*.wasm', route => route.abort())
  await app.open('/test/Reading', { scanner })
  await openCamera(page)
  await expect(app.dialog).toContainText('No se puede usar la cámara')
  await app.answer()

  // With the route open again the same popup must retry the download, not hold on to the failed
  // one.
  await page.unroute('**/*.wasm')
  await page.getByRole('button', { name: 'Cámara' }).click()
  await expect(page.locator('.events li').first()).toHaveText('code-reading 38412')
})

test('a refused camera says so, and the code can be typed', async ({ page, app }) => {
  await watchCameras(page, true)
  await app.open('/test/Reading', { scanner })
  await openCamera(page)
  await answer(page, false)
  await expect(app.dialog).toContainText('permita su uso')
  await app.answer()
  await app.scan('38412')
  await expect(page.locator('.events li')).toHaveText(['codigo-barras 38412', 'popup-close'])
})

test('a camera that is allowed after its popup has closed is switched off again', async ({ page, app }) => {
  await watchCameras(page, true)
  await app.open('/test/Reading', { scanner })
  await openCamera(page)
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()
  // The stream arrives when no popup is left to show it. It must be stopped, and a popup opened
  // later must not contain its video.
  await answer(page, true)

  await expect.poll(() => cameras(page)).toEqual(['ended'])
  await page.getByRole('button', { name: 'Ayuda' }).click()
  await expect(page.getByRole('dialog', { name: 'Ayuda' })).toBeVisible()
  await expect(page.locator('video')).toHaveCount(0)
})
