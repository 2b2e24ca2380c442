import type { Page } from '@playwright/test'
import { routes } from '../../e2e/support/allRoutes'
import { dropContracts } from '../../e2e/support/enter'
import type { Tablet } from '../lab'

const PALLETS = 200
const VISITS = 5
const FIRST = 1
const HOME = 'Paletizado por pedidos'

const PAGES = 'main > .page-stack > div'
const AT_REST = 'main > .page-stack:not(.page-stack-changing)'
const ORDERS = '.page-current .pedidos-list'

/** Opened from the menu these take its place, or wait for a subject: another page hands it to them. */
const NEED_A_SUBJECT = [
  '/alhondiga/auctions/frmAuctionsOperations',
  '/alhondiga/auctions/frmAuctionsSalesOrderLine',
  '/alhondiga/auctions/frmAuctionsSalesOrderNewLine',
  '/commercialisation/returnableManagement/frmNewReturnablesMovements',
  '/repairs/repairParts/details',
  '/orderInquiry/',
  '/orderDetail/',
  '/frmOtherOrderInformation',
  '/frmSelectCompleteOrMixt/',
  '/frmOrderCompleteProducto',
  '/newMixtedOrderLine/',
  '/frmNewTextOrderLine/',
]

/** The menu is the only way into the pages of the release build, so the ERP offers them all. */
function offerEveryPage({ erp }: Tablet) {
  dropContracts(erp) // The contracts' page is visited too, without the download at sign-in.
  const { procesos } = erp.datos
  for (const [place, { path }] of routes.entries())
    if (
      path !== '/' &&
      !NEED_A_SUBJECT.includes(path) &&
      !procesos.some(({ Formulario }) => Formulario === path)
    )
      procesos.push({ Id: 90_000 + place, modulo: 7529, Formulario: path, nombres: [path, path, path] })
  return procesos.map(({ nombres }) => nombres[0])
}

/** Waiting out a thousand slides would take most of the run. */
function skipShortWaits() {
  const wait = window.setTimeout
  Object.assign(window, { setTimeout: (run: () => void, ms = 0) => wait(run, ms > 500 ? ms : 0) })
}

const until = (page: Page, selector: string) =>
  page.waitForFunction(selector => !!document.querySelector(selector), selector, { polling: 10 })

/** Presses the first of these buttons to be ready, and gives its name. */
async function press(page: Page, within: string, ...names: string[]) {
  const pressed = await page.waitForFunction(
    ([within, names]) => {
      const button = [...document.querySelectorAll<HTMLElement>(`${within} button:not(.disabled)`)].find(
        ({ textContent }) => names.some(name => textContent.trim().startsWith(name)),
      )
      button?.click()
      return button?.textContent.trim()
    },
    [within, names] as const,
    { polling: 10 },
  )
  return pressed.jsonValue()
}

async function visit({ page, quiet, collectGarbage }: Tablet, entry: string, work?: () => Promise<void>) {
  await press(page, '.dashboard', entry)
  await quiet(30)
  await until(page, AT_REST)
  await work?.()
  // Back closes what the page has opened, then the page. Some pages lead on by themselves.
  const isAway = () =>
    page.evaluate(
      pages => document.querySelectorAll(pages).length > 1 || !document.querySelector('.dashboard'),
      PAGES,
    )
  const giveUpAt = Date.now() + 30_000
  while ((await isAway()) || (await quiet(30).then(isAway))) {
    if (Date.now() > giveUpAt) throw new Error(`Back does not leave "${entry}"`)
    const answer = page.getByRole('alertdialog').getByRole('button').last()
    if (await answer.isVisible()) await answer.click()
    else await page.keyboard.press('Escape')
    await until(page, AT_REST)
  }
  await collectGarbage()
}

async function makePallets({ page, erp, quiet, collectGarbage }: Tablet, count: number) {
  const wanted = erp.datos.pales.length + count
  const places = `:is(${ORDERS}, [role="alertdialog"])`
  for (let made = 0; made < count; made++) {
    await press(page, ORDERS, 'Iniciar')
    while ((await press(page, places, 'Continuar', 'Finalizar palé')) === 'Continuar') await quiet(10)
    await until(page, `${ORDERS}[aria-busy="false"] .start.button-fill`)
    await collectGarbage()
  }
  await quiet()
  if (erp.datos.pales.length !== wanted) throw new Error('The ERP lacks pallets')
}

/**
 * Measured on the palletizing home after the last pallet, before it is left: leaving would clear away what
 * grows while the page stays open. The processor is not slowed, since no time is taken. Hours pass within minutes,
 * so the garbage goes after each step: piled up, it would leave tables of its size behind.
 */
export async function shift(tablet: Tablet) {
  const entries = offerEveryPage(tablet)
  await tablet.page.addInitScript(skipShortWaits)
  await tablet.signIn(1)

  async function work(visits: number, pallets: number) {
    for (let round = 0; round < visits; round++) for (const entry of entries) await visit(tablet, entry)
    let memory = { heap: NaN, nodes: NaN }
    await visit(tablet, HOME, async () => {
      await makePallets(tablet, pallets)
      await tablet.quiet(5000) // The toasts go.
      memory = await tablet.memory()
    })
    return memory
  }
  const first = await work(FIRST, FIRST)
  const last = await work(VISITS - FIRST, PALLETS - FIRST)
  return { firstHeap: first.heap, firstNodes: first.nodes, ...last }
}
