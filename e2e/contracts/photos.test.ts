/*
 * Puts contracts with photos as data URLs into the device's IndexedDB and checks that the app
 * turns them into files without losing any, even if it is reloaded halfway. storedContracts() both
 * writes the rows and reads them back, turning files into text again so that they compare with the
 * originals. The page's clock is under the test's control, so the wait before the conversion can
 * be skipped.
 */
import type { Page } from '@playwright/test'
import { randomBytes } from 'node:crypto'
import { expect } from '../fixtures'
import { FARMERS, test } from './contractsPage'

const FIRST = 100
const COUNT = 12

/** The rows of the device's database from `FIRST` on, their files as text; after `rows`, if given, were written. */
const storedContracts = (page: Page, rows: object[] = []) =>
  page.evaluate(
    async ([first, rows]) => {
      const ended = <Result>(request: IDBRequest<Result>) =>
        new Promise<Result>(resolve => (request.onsuccess = () => resolve(request.result)))
      const database = await ended(indexedDB.open('Contratos'))
      const contracts = database.transaction('contracts', 'readwrite').objectStore('contracts')
      // Writing and reading share one transaction, which runs its requests in order, so getAll()
      // already sees these rows.
      for (const row of rows) contracts.put(row)
      const stored = await ended(contracts.getAll(IDBKeyRange.lowerBound(first)))
      database.close()
      return Promise.all(
        stored.map(async ({ images: [photo] }) => {
          if (typeof photo === 'string') return { photo, isFile: false }
          const reader = new FileReader()
          // A file cannot be handed from the page to the test as it is, so it is read as a data
          // URL. The promise's resolve function serves as the onload handler.
          await new Promise(onload => Object.assign(reader, { onload }).readAsDataURL(photo))
          return { photo: reader.result as string, isFile: true }
        }),
      )
    },
    [FIRST, rows] as const,
  )

test('photos that were stored as text become files, and none is lost when the app is closed meanwhile', async ({
  page,
  app,
}) => {
  const photos = Array.from(
    { length: COUNT },
    () => `data:image/jpeg;base64,${randomBytes(100_000).toString('base64')}`,
  )
  const contract = { field: 2, startDate: '2030-01-01', endDate: '2030-02-01', lines: [], sync_status: 1 }
  const files = async () => (await storedContracts(page)).filter(({ isFile }) => isFile).length
  const expectAll = async () =>
    expect((await storedContracts(page)).map(({ photo }) => photo)).toEqual(photos)

  await page.clock.install()
  await app.open(FARMERS)
  await storedContracts(
    page,
    photos.map((photo, at) => ({ ...contract, id: FIRST + at, images: [photo] })),
  )
  for (const isClosed of [true, false]) {
    await page.reload()
    await app.open(FARMERS)
    await expect(app.screen.getByRole('button', { name: 'Hay cambios sin enviar' })).toBeVisible()
    await page.clock.fastForward(5000)
    // The first round goes on as soon as one file is seen, polling without a pause, so that the
    // reload can fall amid the conversion. The second waits for more than 11, which is the full
    // 12.
    await expect.poll(files, { intervals: [0] }).toBeGreaterThan(isClosed ? 0 : COUNT - 1)
    await expectAll()
  }
  await app.open('/new-contract/', { contractId: FIRST })
  await expect(app.screen.getByAltText('Fotografía 1')).toHaveAttribute('src', photos[0]!)
})
