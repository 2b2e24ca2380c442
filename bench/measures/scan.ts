/*
 * Measures how long the page takes to send a request after a scanner's Enter. The boxes are put
 * into the ERP before the sign-in, and the pallet's page is opened at full speed. Each box then
 * gets a fresh watch in the page, is typed key by key, and must settle before the next one. At the
 * end the ERP's own data proves that the boxes reached the pallet.
 */
import { registroAbierto } from '@tillora/demo-erp/packing/buscar'
import { setTimeout as sleep } from 'node:timers/promises'
import type { Tablet } from '../lab'

const READINGS = 100
const KEY_GAP_MS = 5
const OPERATION = '/AssociateAElementsManufacturedWithAPallet'

/** A scanner does not wait for the page between two keys. */
async function scanCode({ cdp }: Tablet, code: string) {
  // For digits the character code equals the virtual key code: "4" is 52 in both.
  for (const key of [...code, 'Enter']) {
    const [text, windowsVirtualKeyCode] = key === 'Enter' ? ['\r', 13] : [key, key.charCodeAt(0)]
    // Not awaited, so a busy page cannot stretch the gap between keys; the session still sends
    // them in order.
    void cdp.send('Input.dispatchKeyEvent', { type: 'keyDown', key, text, windowsVirtualKeyCode })
    void cdp.send('Input.dispatchKeyEvent', { type: 'keyUp', key, windowsVirtualKeyCode })
    await sleep(KEY_GAP_MS)
  }
}

/** A hundred boxes onto one pallet, each once the one before is on the list. */
export async function scan(tablet: Tablet) {
  const { page, erp } = tablet
  const registro = registroAbierto(erp.datos, 21)
  // Room for 200 boxes, so that the 100 readings do not fill the pallet midway.
  registro.envasado = { ...registro.envasado, EnvasesPorPale: 2 * READINGS }
  const model = erp.datos.cajas.find(
    ({ idPale, CodigoBarras }) => !idPale && CodigoBarras.startsWith('4201'),
  )!
  // Copies of a box that is on no pallet, with codes 4201900000 to 4201900099, so no reading
  // repeats another.
  const boxes = Array.from({ length: READINGS }, (_, n) => ({
    ...model,
    Id: 90_000_000 + n,
    CodigoBarras: `${4201900000 + n}`,
  }))
  erp.datos.cajas.push(...boxes)

  await tablet.signIn(2)
  await tablet.menuEntry('Paletizado por pedidos').click()
  await page.locator('.pedidos-list article strong').first().click()
  await page.getByRole('button', { name: 'Cajas', exact: true }).click()
  await page.getByText('cajas leídas').waitFor()
  await tablet.quiet()

  await tablet.slowDown()
  const delays: number[] = []
  for (const { CodigoBarras } of boxes) {
    // Must be in place before the first key, and anew for each box, since next and sent settle
    // once.
    const watch = await page.evaluateHandle(operation => {
      const { next, sent } = window.probe
      return { times: Promise.all([next('keydown', 'Enter'), sent(operation)]) }
    }, OPERATION)
    await scanCode(tablet, CodigoBarras)
    const [entered, sent] = await watch.evaluate(({ times }) => times)
    delays.push(sent - entered)
    // Lets the list take in the box and paint, so that its work does not weigh on the next
    // reading.
    await tablet.quiet(50)
    await page.evaluate(() => window.probe.painted())
  }
  // The ERP holds these same objects, so what it writes to them can be checked here.
  if (boxes.some(({ idPale }) => idPale !== registro.idPale)) throw new Error('A box is not on the pallet')
  // Of 100 sorted delays this is index 94, the 95th smallest; the five slowest are left out.
  return { time: delays.sort((a, b) => a - b)[Math.ceil(0.95 * READINGS) - 1]! }
}
