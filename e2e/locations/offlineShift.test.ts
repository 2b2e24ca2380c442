/*
 * Plays a long shift of moves stored without a connection and checks that none is lost or sent out
 * of order. Each round stores two batches offline, goes online and has one mishap, such as a
 * restart or a failed sync. Every move is also noted in a list of the test's own, which is then
 * compared with the requests sent, the queue that is left and the places in the ERP.
 */
import type { MovimientoPendiente } from '@tillora/common/traceability/ubicacion'
import { expect, test } from '../fixtures'
import { LOCATIONS, locationsPage, SYNC } from './locationsPage'

const PALES = ['44001', '44002', '44003', '44004', '44005', '44006', '99999']
const PLACES = ['TUN-1', 'CAM-1', 'CAM-2', 'MUE-1', 'TUN-2']

function seeded(seed: number) {
  // Each call moves the shared seed on, so a run can be repeated only if the order of calls stays
  // the same. From 20 the first step gives 965420, whose remainder by 5 is 0: the first place is
  // TUN-1.
  return <Item>(items: Item[]) => items[(seed = (seed * 48271) % 2147483647) % items.length]!
}

const textOf = ({ ElementoMover, UbicacionDestino }: MovimientoPendiente) =>
  `${ElementoMover.NumeroSerie} ${UbicacionDestino.Codigo}`

test('200 moves outlast restarts, lost connections and refusals, and each pallet ends where it was read last', async ({
  page,
  context,
  app,
  erp,
}) => {
  test.slow()
  const pick = seeded(20)
  const at = locationsPage({ page, app, erp })
  const read: string[] = []

  async function restart() {
    await page.reload()
    await page.locator('.page-stack > .page-current').first().waitFor({ state: 'attached' })
    await app.open(LOCATIONS)
  }

  async function syncWith(fault?: { status?: number; afterWork?: boolean }) {
    if (fault) erp.fail({ path: SYNC, times: 1, ...fault })
    await at.syncNow()
    // A dialog comes after each sync, at the least because 99999 is refused each time.
    await app.answer()
    await app.popup.getByRole('button', { name: 'Cerrar' }).click()
    await expect(app.popup).toBeHidden()
  }

  async function killWhileSending(afterWork: boolean) {
    const before = erp.sent(SYNC).length
    erp.hold({ path: SYNC, times: 1, afterWork })
    await at.syncNow()
    // The restart must hit a request that has already left, so one more than before is awaited
    // first.
    await expect.poll(() => erp.sent(SYNC)).toHaveLength(before + 1)
    await restart()
    await expect(app.dialog).toContainText('Sin respuesta: Movimientos pendientes')
    await app.answer()
  }

  const mishaps = [
    restart,
    () => syncWith(),
    () => killWhileSending(true),
    () => syncWith({ status: 500 }),
    () => syncWith({ afterWork: true }),
    () => killWhileSending(false),
    () => syncWith(),
    async () => {},
  ]

  await app.open(LOCATIONS)
  while (mishaps.length) {
    await context.setOffline(true)
    await expect(at.mode).toContainText('Sin conexión')
    for (const count of [20, 5]) {
      const place = pick(PLACES)
      await at.choose(place)
      const series = [...Array.from({ length: count - 1 }, () => pick(PALES)), '99999']
      for (const serie of series) await app.scan(serie)
      await expect(at.total).toHaveText(`Palés leídos: ${count}`)
      await at.confirm.click()
      read.push(...series.map(serie => `${serie} ${place}`))
    }
    await context.setOffline(false)
    await expect(at.mode).toContainText('Con conexión')
    // Each round takes one of the eight mishaps out, which ends the loop after 8 rounds of 20 + 5
    // moves, 200 in all.
    await mishaps.splice(mishaps.indexOf(pick(mishaps)), 1)[0]!()
  }
  await syncWith()
  expect(read).toHaveLength(200)

  // Each request is the queue of its moment: what the one before left, and then what was read since.
  const bodies = erp.sent(SYNC).map(({ body }) => (body as MovimientoPendiente[]).map(textOf))
  // Looks for each move behind the one found before it. A move that is not found gives -1 + 1 = 0,
  // which ends the check as false; gaps are allowed, a changed order is not.
  const isInOrder = (body: string[], from = 0) => body.every(move => (from = read.indexOf(move, from) + 1))
  expect(bodies.filter(body => !isInOrder(body))).toEqual([])

  const left = await at.queue()
  expect(left.filter(move => !move.UltimoIntentoSincronizacion?.MensajeError)).toEqual([])
  for (const serie of PALES) {
    const own = read.filter(move => move.startsWith(serie))
    // TUN-2 is closed, so the last move elsewhere is the last that can succeed. For TUN-2, CAM-1,
    // TUN-2 that is index 1: the pallet stands at CAM-1 and only the final move is left. For 99999
    // the -1 keeps all its moves.
    const lastPossible = serie === '99999' ? -1 : own.findLastIndex(move => !move.endsWith('TUN-2'))
    expect(left.map(textOf).filter(move => move.startsWith(serie))).toEqual(own.slice(lastPossible + 1))
    if (lastPossible >= 0) expect(`${serie} ${at.placeOf(serie)}`).toBe(own[lastPossible])
  }

  // With no location closed any more, the moves left for TUN-2 succeed too, and each real pallet
  // ends where it was read last.
  erp.datos.ubicacionesCerradas = []
  await syncWith()
  for (const serie of PALES.slice(0, -1))
    expect(`${serie} ${at.placeOf(serie)}`).toBe(read.findLast(move => move.startsWith(serie)))
})
