import type { Tablet } from '../lab'

const POINTS = '.page-current [aria-label^="Puntos"] article'
const ORDERS = '.page-current .lista-de-pedidos article'
const BATCHES = '.page-current [aria-label="Partidas"] li'
const PALLETS = '.page-current [aria-label="Últimos palés"] li'

/** The first visit after a sign-in, until the picture that has a row in each of the page's lists. */
async function openPage(tablet: Tablet, idLinea: number, entry: string, lists: string[]) {
  const { page } = tablet
  await tablet.signIn(idLinea)
  const { x, y } = (await tablet.menuEntry(entry).boundingBox())!
  await page.mouse.move(x + 40, y + 40)

  await tablet.slowDown()
  const watch = await page.evaluateHandle(lists => {
    const { next, present, painted } = window.probe
    return { times: Promise.all([next('pointerup'), present(lists).then(painted)]) }
  }, lists)
  await page.mouse.click(x + 40, y + 40)
  const [tapped, shown] = await watch.evaluate(({ times }) => times)
  return { time: shown - tapped }
}

export const openPalletizingHome = (tablet: Tablet) =>
  openPage(tablet, 1, 'Paletizado por pedidos', [POINTS, ORDERS, BATCHES, PALLETS])

/** It shows no pallets until a point is chosen. */
export const openMultipoint = (tablet: Tablet) =>
  openPage(tablet, 6, 'Paletizado múltiple', [POINTS, BATCHES])
