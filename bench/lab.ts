/*
 * Builds the app and the bare page, and gives each measurement a page, a server and an ERP that no
 * other measurement shares. buildBoth has to run before onTablet, whose server is given the built
 * folders. onTablet hands its work a tablet, which counts the page's open requests so that quiet
 * can tell when loading is over. Page and server are closed after the work, whether it succeeds or
 * throws.
 */
import { chromium, type CDPSession, type Page } from '@playwright/test'
import { listen } from '@tillora/demo-erp/listen'
import { createDemoErp, type DemoErp } from '@tillora/demo-erp/server'
import vue from '@vitejs/plugin-vue'
import { resolve } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { build } from 'vite'
import { findBrowser } from '../e2e/support/findBrowser'
import { dropContracts } from '../e2e/support/enter'
import { signInForm } from '../e2e/support/signInForm'
import { createProbe } from './probe'

const FOLDERS = { app: '.cache/bench-app', bare: '.cache/bench-bare' }
const SLOWDOWN = 4
const QUIET_MS = 1000

export type Subject = keyof typeof FOLDERS
export type Tablet = ReturnType<typeof operate>
export type Lab = Awaited<ReturnType<typeof openLab>>

export async function buildBoth() {
  // The paths are made absolute because Vite resolves outDir against its root, which is bench/bare
  // in the second build. That also puts the folder outside the root, where Vite empties it only
  // when told to.
  const into = (folder: string) => ({ outDir: resolve(folder), emptyOutDir: true })
  await build({ logLevel: 'error', build: into(FOLDERS.app) })
  // Without configFile: false Vite could pick up a config file from the root, so the one plugin
  // needed is named here.
  await build({
    logLevel: 'error',
    configFile: false,
    root: 'bench/bare',
    plugins: [vue()],
    build: into(FOLDERS.bare),
  })
}

function operate(page: Page, cdp: CDPSession, erp: DemoErp) {
  // The requests under way, and when one last began or ended.
  let open = 0
  let lastAt = 0
  const count = (step: number) => () => ([open, lastAt] = [open + step, Date.now()])
  page.on('request', count(1)).on('requestfinished', count(-1)).on('requestfailed', count(-1))

  /** Until no request has been open for a while. */
  async function quiet(ms = QUIET_MS) {
    // Sleeping first leaves time for the requests of the step just taken to begin. With 1000 ms
    // and a last event at 300, the first check finds 700 and sleeps again; the second, at 2000,
    // finds 1700 and ends.
    do await sleep(ms)
    while (open > 0 || Date.now() - lastAt < ms)
  }

  /** As the browser does by itself in a quiet minute. */
  const collectGarbage = () => cdp.send('HeapProfiler.collectGarbage')

  return {
    page,
    cdp,
    erp,
    quiet,
    collectGarbage,
    // Stays in force on this page, so a measure calls it after its preparations and right before
    // what it times.
    slowDown: () => cdp.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN }),
    menuEntry: (name: string) => page.locator('.dashboard').getByRole('button', { name, exact: true }),

    async signIn(idLinea: number, contracts = false) {
      // Data and default line must be settled before the form is submitted, since the sign-in is
      // what loads them.
      if (!contracts) dropContracts(erp)
      erp.datos.lineasPorDefecto = [{ usuario: 'demo', idLinea }]
      await page.goto('/')
      await signInForm(page).submit()
      await page.locator('.dashboard').waitFor()
      await quiet()
      // A preloader that is absent counts as detached at once, so the quiet above must come first.
      // The requests after the download are waited out as well.
      if (contracts)
        await page
          .locator('.for-preloader')
          .waitFor({ state: 'detached', timeout: 120_000 })
          .then(() => quiet())
    },

    /** What is left when the garbage is gone. Nodes outside the document count too. */
    async memory() {
      // Several passes, since what one pass frees can release more for the next.
      for (let pass = 0; pass < 3; pass++) await collectGarbage()
      const { usedSize } = await cdp.send('Runtime.getHeapUsage')
      const { nodes } = await cdp.send('Memory.getDOMCounters')
      // Bytes become kB of 1000.
      return { heap: usedSize / 1000, nodes }
    },
  }
}

export async function openLab() {
  const browser = await chromium.launch({ executablePath: await findBrowser() })

  /** A tablet with nothing in its cache or storage, and an ERP of its own. */
  async function onTablet<Result>(subject: Subject, work: (tablet: Tablet) => Promise<Result>) {
    const erp = createDemoErp('large')
    const server = await listen(erp, { appFolder: FOLDERS[subject] })
    // A page made by the browser itself gets a context of its own, which closes with it.
    const page = await browser.newPage({
      baseURL: server.url,
      viewport: { width: 1280, height: 800 },
      locale: 'es-ES',
    })
    // tsx wraps named functions in a helper, which the page lacks.
    await page.addInitScript(`window.__name = named => named; window.probe = (${createProbe})()`)
    // An uncaught error in the page fails the measurement at once, instead of leaving it to wait
    // for something that no longer comes.
    const failed = new Promise<never>((_, reject) => page.on('pageerror', reject))
    try {
      return await Promise.race([work(operate(page, await page.context().newCDPSession(page), erp)), failed])
    } finally {
      await page.close()
      server.close()
    }
  }

  return { onTablet, close: () => browser.close() }
}
