import { test as base, expect, type Page } from '@playwright/test'
import type { DataSet } from '@tillora/demo-erp/data'
import { matches, type Fault } from '@tillora/demo-erp/faults'
import { listen } from '@tillora/demo-erp/listen'
import { createDemoErp, type DemoErp } from '@tillora/demo-erp/server'
import type { ParameterValues } from '@tillora/params'
import type { Settings } from '@tillora/settings'
import type { PretendDevice } from '@/js/device/pretend'
import { tagIdOf } from '@/js/utils/tagNumber'
import { enter, setParams, setSettings, type Presets } from './support/enter'
import { scanInParts } from './support/scan'

export { expect }

const withTestTools = (erp: DemoErp, server: Awaited<ReturnType<typeof listen>>) =>
  Object.assign(erp, {
    ...server,
    /** The requests so far whose path ends so, or that ran this procedure. */
    sent: (name: string) =>
      erp.requests.filter(request =>
        matches(name[0] === '/' ? { path: name } : { procedure: name }, request),
      ),
    /** The ERP stays silent on these requests until the function that this gives is called. */
    hold(fault: Fault) {
      let release = () => {}
      erp.fail({ ...fault, until: new Promise<void>(resolve => (release = resolve)) })
      return release
    },
  })

const operate = (page: Page, erp: DemoErp, presets: Presets[]) => ({
  /** The page in front. */
  screen: page.locator('.page-current'),
  popup: page.locator('.popup.modal-in').last(),
  dialog: page.getByRole('alertdialog'),
  preloader: page.locator('.for-preloader'),
  toasts: page.locator('.feedback-toasts'),

  /** Starts the app and signs in as demo, unless somebody is signed in, and opens a page. */
  async open(path: string, props?: Record<string, unknown>) {
    await enter(page, erp, presets)
    if (path === '/') return
    await page.evaluate(([path, props]) => window.mainStack?.open(path, props), [path, props] as const)
  },
  /** Before the first `open`: who signs in, and with which local settings and server parameters. */
  preset: (values: Presets) => void presets.push(values),
  /** While the app runs. */
  setSettings: (values: Partial<Settings>) => setSettings(page, values),
  setParams: (values: Partial<ParameterValues>) => setParams(page, values),
  /** As a hardware scanner does: wherever the focus is. */
  scan: (code: string) => scanInParts(page, `${code}\r`),
  /** Holds a label in front of the pretend camera, once its picture shows. */
  async showToCamera(code: string) {
    await page.locator('html.camera-showing').waitFor({ state: 'attached' })
    await page.evaluate(detail => document.dispatchEvent(new CustomEvent('pretend-code', { detail })), code)
  },
  /** An NFC tag or card: the number that it reads as, or the bytes of its id. */
  holdTag: (tag: number | number[]) =>
    page.evaluate(
      detail => document.dispatchEvent(new CustomEvent('pretend-tag', { detail })),
      Array.isArray(tag) ? tag : tagIdOf(tag),
    ),
  /** Changes the pretend device while the app runs. For its start: `test.use({ device })`. */
  setDevice: (change: Partial<PretendDevice>) =>
    page.evaluate(change => void Object.assign(window.pretendDevice!, change), change),
  /** What "sound", "vibration", "orientation", "analytics", "installer"... has been asked to do. */
  deviceCalls: async (service: string) =>
    (await page.evaluate(() => window.pretendDevice!.calls))
      .filter(([name]) => name === service)
      .map(([, ...details]) => details.map(d => (typeof d === 'object' ? JSON.stringify(d) : d)).join(' ')),
  pressBack: () => page.evaluate(() => document.dispatchEvent(new Event('backbutton'))),
  answer: (name = 'Aceptar') => page.getByRole('alertdialog').getByRole('button', { name }).click(),
})

/** Closing keeps its time, in which it takes the second half of a double tap. */
function openWithoutSliding() {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(
    '@media (prefers-reduced-motion) { .modal-in, .backdrop-in { transition-duration: 1ms !important } }',
  )
  document.adoptedStyleSheets = [sheet]
}

export type Erp = ReturnType<typeof withTestTools>
export type App = ReturnType<typeof operate>
export interface Scene {
  page: Page
  app: App
  erp: Erp
}

/** Nobody restarts the app in the same instant as something ends on it, but a test does: it comes after the app has stored that. */
const untilStored = () =>
  new Promise<void>(resolve => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => resolve()
    port2.postMessage(null)
  })

/** Each test has a stand-in ERP of its own, which also serves the app. */
export const test = base.extend<{
  dataSet: DataSet
  device: Partial<PretendDevice> | null
  preset: Presets
  erp: Erp
  app: App
}>({
  dataSet: ['demo', { option: true }],
  /** Null: a plain browser. */
  device: [{}, { option: true }],
  preset: [{}, { option: true }],

  async erp({ dataSet }, use) {
    const erp = createDemoErp(dataSet)
    const server = await listen(erp, { appFolder: 'dist-test' })
    await use(withTestTools(erp, server))
    server.close()
  },

  baseURL: ({ erp }, use) => use(erp.url),

  async page({ page, device }, use) {
    const pretendDevice: PretendDevice = { nfc: 'ON', failing: [], calls: [], ...device }
    if (device) await page.addInitScript(device => (window.pretendDevice = device), pretendDevice)
    await page.addInitScript(openWithoutSliding)
    const reload = page.reload.bind(page)
    page.reload = options => page.evaluate(untilStored).then(() => reload(options))

    const errors: string[] = []
    page.on('pageerror', error => errors.push(error.stack ?? error.message))
    page.on('console', message => {
      const isFromTheBrowser = message.text().startsWith('Failed to load resource')
      if (message.type() === 'error' && !isFromTheBrowser) errors.push(message.text())
    })
    await use(page)
    expect(errors, 'errors on the console').toEqual([])
  },

  app: ({ page, erp, preset }, use) => use(operate(page, erp, [preset])),
})
