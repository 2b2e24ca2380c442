/*
 * Checks that PDF documents really get drawn, by measuring the ink on the canvas instead of
 * trusting that the element exists. The documents arrive as attachments, as raw bytes or by
 * address, and every test ends up at the same check of the single sheet.
 */
import type { Page } from '@playwright/test'
import { pdf } from '@tillora/demo-erp/files/pdf'
import { expect, test } from '../fixtures'
import { press } from '../support/buttons'
import { inkOf } from '../support/inkOf'

const PAGE = '/display-report/'
const sheet = (page: Page) => page.getByRole('img', { name: 'Página 1 de 1' }).locator('canvas')

/**
 * Repeats the whole measurement for up to 15 seconds, as the canvas may exist before it is
 * painted. A blank sheet fails on `dark`, a black one on `white`.
 */
const expectDrawn = (page: Page) =>
  expect(async () => {
    const { dark, white } = await inkOf(sheet(page))
    expect(dark).toBeGreaterThan(0.001)
    expect(white).toBeGreaterThan(0.9)
  }).toPass({ timeout: 15_000 })

for (const [kind, id, line, title] of [
  ['linked', 184, 'Ficha de confección', 'Ficha de confección'],
  ['embedded', 190, 'PDF adjunto 2', 'Documento Adjunto'],
] as const)
  test(`a PDF attachment that is ${kind} is drawn, by a worker of the app's own`, async ({
    page,
    app,
    erp,
  }) => {
    await app.open('/test/EntityData', { widget: 'list', ids: [id] })
    await press(page, 'Abrir')
    await app.popup.getByText(line).click()
    await expect(page.getByRole('heading', { name: title })).toBeVisible()
    await expectDrawn(page)
    // Exactly one worker, loaded from the app's own origin.
    expect(page.workers().map(worker => new URL(worker.url()).origin)).toEqual([erp.url])

    await press(page, 'Volver')
    // Polled because a worker takes a moment to end after the page is left.
    await expect.poll(() => page.workers()).toEqual([])
  })

test('a document given as bytes is drawn, and again sharper when enlarged', async ({ page, app }) => {
  await app.open('/')
  // Arguments reach the page serialised, so the bytes travel as plain numbers and become a buffer
  // there.
  await page.evaluate(
    ([path, bytes]) => window.mainStack?.open(path, { pdf: new Uint8Array(bytes).buffer }),
    [PAGE, [...pdf('Palés del día', ['38412', '38413'])]] as const,
  )
  await expect(page.getByRole('heading', { name: 'Informe' })).toBeVisible()
  await expectDrawn(page)

  // The width attribute counts drawn pixels, so stretching by style alone would not change it.
  // From 800, the new drawing must exceed 1120.
  const pixels = async () => Number(await sheet(page).getAttribute('width'))
  const before = await pixels()
  await press(page, 'Ampliar')
  await expect.poll(pixels).toBeGreaterThan(before * 1.4)
  await expectDrawn(page)
})

test('a document that cannot be read says so, and can be tried again', async ({ page, app, erp }) => {
  // Answers once with a web page in place of the PDF, so the retry gets the real file.
  erp.fail({ path: '/ficha.pdf', body: '<html>Wi-Fi</html>', times: 1 })
  await app.open(PAGE, { pdf: `${erp.url}/files/adjuntos/ficha.pdf` })
  await expect(page.getByRole('alert')).toContainText('No se ha podido abrir el documento')
  await press(page, 'Reintentar')
  await expectDrawn(page)
})
