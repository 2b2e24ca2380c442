/*
 * Drives the page on which a pallet is filled by scanning boxes, against a demo ERP whose replies
 * can be held back, refused or made to fail. Codes go in through app.scan, and the outcome is read
 * from the status, the toasts, the count on the pallet and the requests that the ERP has received.
 * The order of steps matters: a hold or a fault is set before the scan that is to meet it, and an
 * awaited status or request shows how far the scan has come before release() lets the reply
 * through. Pallet 45500 starts with 2 of its 6 boxes.
 */
import { expect, test } from '../fixtures'

const ASSOCIATE = '/AssociateAElementsManufacturedWithAPallet'

test('a pallet is filled box by box, and no reading waits for another', async ({ page, app, erp }) => {
  const status = app.screen.getByRole('status')
  await app.open('/production/individualProduction/palletizingWithBoxReadings/FrmBoxReadingsPalletizing')
  // With boxes chosen and no pallet open yet, the box has nowhere to go and is turned down.
  await page.getByRole('radio', { name: 'caja' }).click()
  await app.scan('4500000003')
  await expect(status).toContainText('Lea primero un palé')
  await page.getByRole('radio', { name: 'palé' }).click()
  await app.scan('20001')
  await expect(app.dialog).toContainText('no está en existencias')
  await app.answer()
  await app.scan('45500')
  await expect(app.screen).toContainText(/P\. Origen: P\/4501.*2 \/ 6/)

  const release = erp.hold({ path: ASSOCIATE })
  // The second 4500000005 is a duplicate: three requests go out, yet the count rises from 2 to 4,
  // not to 5. Seeing three requests before one reply is let through proves that a reading does not
  // queue behind the one before it.
  for (const codigo of ['4500000003', '4500000005', '4500000005']) await app.scan(codigo)
  await expect.poll(() => erp.sent(ASSOCIATE)).toHaveLength(3)
  release()
  await expect(app.screen).toContainText('4 / 6')

  erp.fail({ path: '/PalePorNumeroDeSerie', times: 1, body: { Valor: true, Mensaje: '{"Id":0}' } }) // Unknown.
  await app.scan('123456')
  await expect(status).toContainText(/No existe ninguna caja.*Rechazada/)
  // With afterWork the ERP does its work and only the reply is lost. The box must still end as
  // read and be counted, 4 + 1 = 5, without a second scan.
  erp.fail({ path: ASSOCIATE, afterWork: true, times: 1 })
  await app.scan('4500000008')
  await expect(status).toContainText(/4500000008.*Leída/)
  await expect(app.screen).toContainText('5 / 6')

  await page.getByRole('button', { name: 'Configuración' }).click()
  await app.popup.getByText('Mostrar Trabajadores').click()
  await app.pressBack()
  const row = app.screen.locator('section .card', { hasText: '4500000008' })
  await expect(row).toContainText('Trabajadores : Lucía Peris(108), Moussa Diallo(107)')

  // Refused once: the first attempt needs two answers, one to confirm and one to close the
  // refusal, and the row must survive it. The second attempt goes through and takes the count from
  // 5 to 4.
  erp.fail({ path: 'UpdateDataOrigen', refusal: 'El palé está cerrado.', times: 1 })
  await row.getByRole('button', { name: 'Eliminar' }).click()
  await expect(app.dialog).toContainText('4500000008')
  await app.answer('Confirmar')
  await app.answer()
  await row.getByRole('button', { name: 'Eliminar' }).click()
  await app.answer('Confirmar')
  await expect(app.screen).toContainText('4 / 6')

  await app.screen.getByRole('button', { name: 'Volver' }).click()
  expect(await app.deviceCalls('orientation')).toContain('unlocked')
})

test('boxes that are read while their pallet is checked wait, and are told when it is refused', async ({
  page,
  app,
  erp,
}) => {
  const status = app.screen.getByRole('status')
  await app.open('/production/individualProduction/palletizingWithBoxReadings/FrmBoxReadingsPalletizing')
  // Holds the reply to one pallet check while the codes are scanned. 4500000005 has to be the last
  // of them, because its waiting status is the sign that they have all arrived and that the pallet
  // may now be answered.
  async function readAtOnce(...codes: string[]) {
    const release = erp.hold({ path: '/PalePorNumeroDeSerie', times: 1 })
    for (const code of codes) await app.scan(code)
    await expect(status).toContainText(/4500000005.*Esperando/)
    release()
  }

  await readAtOnce('20001', '4500000003', '4500000005')
  await expect(app.dialog).toContainText('no está en existencias')
  await expect(app.toasts).toContainText('Lea primero un palé : 4500000003')
  await expect(app.toasts).toContainText('Lea primero un palé : 4500000005')
  await app.answer()

  await page.getByRole('radio', { name: 'caja' }).click()
  await app.scan('45500')
  await expect(status).toContainText('Lea primero un palé')
  await readAtOnce('45500', '4500000003', '4500000005')
  await expect(app.screen).toContainText('4 / 6')
  // One request belongs to 20001 and one to 45500, although 45500 was read twice: the reading that
  // was turned down in box mode never reached the ERP.
  expect(erp.sent('/PalePorNumeroDeSerie')).toHaveLength(2)
})

test('replies of thirteen seconds: each box is taken, and the count goes on', async ({ page, app, erp }) => {
  // Installed before the page opens, so that the timers of the app run on this clock and thirteen
  // seconds can pass at once.
  await page.clock.install()
  await app.open('/production/individualProduction/palletizingWithBoxReadings/FrmBoxReadingsPalletizing')
  await app.scan('45500')
  await expect(app.screen).toContainText('2 / 6')
  const release = erp.hold({ path: ASSOCIATE })
  for (const codigo of ['4500000003', '4500000005']) await app.scan(codigo)
  await expect.poll(() => erp.sent(ASSOCIATE)).toHaveLength(2)
  await page.clock.fastForward(13_000)
  // After thirteen seconds without a reply the box still counts as waiting, neither refused nor
  // lost; the late reply then completes it.
  await expect(app.screen.getByRole('status')).toContainText(/4500000005.*Esperando/)
  release()
  await expect(app.screen).toContainText('4 / 6')
  await expect(app.screen.getByRole('status')).toContainText(/4500000005.*Leída/)
})

// The prefix makes a barcode out of a pallet number: '003841234500000' and '45500' give the twenty
// digits 00384123450000045500. The two kinds are looked up under different paths, so the path to
// hold changes with them.
for (const [kind, prefix, path] of [
  ['number', '', '/PalePorNumeroDeSerie'],
  ['barcode', '003841234500000', '/ObtenePalePorCodigoDeBarras'],
] as const)
  test(`the next pallet’s ${kind} is no box, and no box after it goes onto the pallet before`, async ({
    app,
    erp,
  }) => {
    const next = `${prefix}38412`
    await app.open('/production/individualProduction/palletizingWithBoxReadings/FrmBoxReadingsPalletizing')
    await app.scan(`${prefix}45500`)
    await expect(app.screen).toContainText('2 / 6')
    // Set only now, since the lookup of the first pallet takes the same path and would use up the
    // single hold.
    const release = erp.hold({ path, times: 1 })
    await app.scan(next)
    await app.scan('4500000003')
    release()
    await expect(app.toasts).toContainText(`Es un palé: léalo otra vez para pasar a él : ${next}`)
    await expect(app.toasts).toContainText('Lea primero un palé : 4500000003')
    // The box read after the next pallet went to neither of the two. Only a second reading of that
    // pallet, below, changes over to it.
    expect(erp.sent(ASSOCIATE)).toEqual([])
    await app.scan(next)
    await expect(app.toasts).toContainText('El palé no tiene cajas.')
    await expect(app.screen).toContainText('0 / 39')
  })

test('the next pallet, read while the one before it is still checked, leaves that one alone', async ({
  app,
  erp,
}) => {
  await app.open('/production/individualProduction/palletizingWithBoxReadings/FrmBoxReadingsPalletizing')
  const release = erp.hold({ path: '/PalePorNumeroDeSerie', times: 1 })
  for (const codigo of ['45500', '4500000003', '38412', '4500000005']) await app.scan(codigo)
  await expect(app.screen.getByRole('status')).toContainText(/4500000005.*Esperando/)
  release()
  await expect(app.toasts).toContainText('Lea primero un palé : 4500000005')
  // One request with one box: 4500000003 was read before 38412 and belongs to 45500, while
  // 4500000005 came after it and is turned down.
  expect(erp.sent(ASSOCIATE).map(({ body }) => body)).toEqual([['4500000003']])
})

test('a box without a reply stays in sight, and one that another tablet has taken is not taken off it', async ({
  page,
  app,
  erp,
}) => {
  const row = (codigo: string) => app.screen.locator('section .card', { hasText: codigo })
  await app.open('/production/individualProduction/palletizingWithBoxReadings/FrmBoxReadingsPalletizing')
  await app.scan('45500')
  await expect(app.screen).toContainText('2 / 6')
  erp.fail({ path: ASSOCIATE, status: 503, times: 1 })
  await app.scan('4500000003')
  await app.scan('4500000005')
  await expect(app.screen).toContainText('3 / 6')
  await expect(row('4500000003')).toContainText('Con error')

  // This is the demo ERP's own record, so changing its pallet acts like another tablet, and the
  // same object shows later whether the removal touched it.
  const caja = erp.datos.cajas.find(({ CodigoBarras }) => CodigoBarras === '4500000005')!
  caja.idPale = 44001
  await row('4500000005').getByRole('button', { name: 'Eliminar' }).click()
  await app.answer('Confirmar')
  await expect(app.dialog.filter({ hasText: 'ya no está en este palé' })).toBeVisible()
  await app.answer()
  expect(caja.idPale).toBe(44001)
  await app.scan('4500000003')
  await expect(row('4500000003')).not.toContainText('Con error')
  // Still 3: 4500000005 has gone to another pallet, and 4500000003 has come in on its second scan.
  await expect(app.screen).toContainText('3 / 6')

  await page.context().setOffline(true)
  await app.scan('4500000008')
  await expect(app.screen.getByRole('status')).toContainText(/4500000008.*No se ha enviado.*Rechazada/)
  await expect(row('4500000008')).toContainText('No se ha enviado')
  await expect(app.screen).toContainText('3 / 6')
  await page.context().setOffline(false)
  erp.fail({ path: ASSOCIATE, status: 503, times: 1 })
  await app.scan('4500000008')
  await expect(row('4500000008')).toContainText('(503)')
  await page.context().setOffline(true)
  await app.scan('4500000008')
  await expect(app.screen.getByRole('status')).toContainText('No se ha enviado')
  // An attempt that was never sent says nothing about the earlier one, so the 503, which leaves
  // open what the ERP did, must not be overwritten.
  await expect(row('4500000008')).toContainText('(503)')
  await page.context().setOffline(false)
  await app.scan('4500000008')
  await expect(app.screen).toContainText('4 / 6')
})
