import type { Page } from '@playwright/test'
import type { Fault } from '@tillora/demo-erp/faults'
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test, type App, type Scene } from '../fixtures'
import { LEAVE_ON_FAILURE, LEAVE_WHEN_ALONE, ON_A_CONTRACTS_RECORD, routes } from '../support/allRoutes'
import { PAGE_SAMPLES } from '../support/pageSamples'

/** The ERP is well last, so that nothing it has answered before spares a page its failure. */
const ERP_STATES: [string, Fault | 'silent' | 'well'][] = [
  ['refuses', { body: { Valor: false, Mensaje: 'No permitido', valor: false, mensaje: 'No permitido' } }],
  ['answers 500', { status: 500 }],
  ['answers a web page', { body: '<html>Wi-Fi</html>' }],
  ['answers junk', { body: { Valor: true, Mensaje: '{junk' } }],
  ['answers nothing', { body: null }],
  ['answers an empty payload', { body: { Valor: true, Mensaje: null } }],
  ['is silent', 'silent'],
  ['is well', 'well'],
]

const TEXTS = 'src/static/locales/es-ES'
const KEY_ROOTS = readdirSync(TEXTS).flatMap(file =>
  Object.keys(JSON.parse(readFileSync(`${TEXTS}/${file}`, 'utf8'))),
)
const RAW_KEY = new RegExp(`\\b(${KEY_ROOTS.join('|')})\\.[a-zA-Z]\\w+`)

/** Slides, searches that wait for the next key, the guard against a double tap: nobody types or taps here. */
function skipShortWaits() {
  const { setTimeout } = window
  window.setTimeout = ((run: TimerHandler, ms = 0, ...args: unknown[]) =>
    setTimeout(run, ms > 300 ? ms : 0, ...args)) as typeof setTimeout
}
test.beforeEach(({ page }) => page.addInitScript(skipShortWaits))

/**
 * Waits until the app has nothing to do, and unless they are `held` no request is open. One that the page has sent may
 * be heard of a moment later.
 */
function watchRequests(page: Page) {
  let open = 0
  let lastAt = 0
  const count = (step: number) => () => ([open, lastAt] = [open + step, Date.now()])
  page.on('request', count(1)).on('requestfinished', count(-1)).on('requestfailed', count(-1))
  const isQuiet = async (held: boolean) => {
    await page.evaluate(() => new Promise(done => setTimeout(done))) // What a reply has set off comes first.
    return (held || open <= 0) && Date.now() - lastAt > 100
  }
  return ({ held = false, isJustOpened = false } = {}) => {
    if (isJustOpened) lastAt = Date.now()
    return expect.poll(() => isQuiet(held), { intervals: [30] }).toBe(true)
  }
}

type UntilQuiet = ReturnType<typeof watchRequests>

/** Answers what the page has to tell. Preloaders and placeholders are not answered: they have to go by themselves. */
function readMessages({ screen, popup, dialog, preloader, pressBack }: App) {
  const placeholder = screen.or(popup).locator('.uc-preload').filter({ visible: true })
  return expect(async () => {
    if (await dialog.isVisible()) await pressBack()
    expect(await dialog.or(preloader).or(placeholder).count(), 'dialogs and preloaders left').toBe(0)
  }).toPass({ timeout: 10_000, intervals: [100] })
}

/** On no page a code that nobody knows may end in nothing: something is asked, or a text comes. One may also go. */
async function expectReadingHeard({ page, app, erp }: Scene) {
  const linesNow = async () => (await page.locator('body').innerText()).split('\n')
  const [asked, before] = [erp.requests.length, await linesNow()]
  const isHeard = async () =>
    erp.requests.length > asked || (await linesNow()).some(line => !before.includes(line))
  await app.scan('99999999')
  await expect.poll(isHeard, 'a reading is heard').toBe(true)
}

const openRoutes = (page: Page) =>
  page.evaluate(() => window.mainStack?.pages.value.map(({ route }) => route.path))

/** With the values of its fields and the names of its pictures. A page may be all popup. */
async function contentOf({ popup, screen }: App) {
  const shown = (await popup.count()) ? popup : screen
  return `${await shown.textContent()}\n${await shown.ariaSnapshot()}`
}

/** At once, as one that goes by itself would leave the key to the page. */
const backFromPreloader = () =>
  !!document.querySelector('.for-preloader') && document.dispatchEvent(new Event('backbutton'))

interface Walk {
  path: string
  open: () => Promise<unknown>
  begin?: (scene: Scene) => Promise<unknown>
  mayLeave: (isWell: boolean) => boolean
  /** What the page has to show while the ERP is well. */
  shows?: string | RegExp
}

/** From the home page, once for each state of the ERP. */
async function walk(scene: Scene, untilQuiet: UntilQuiet, { path, open, begin, mayLeave, shows }: Walk) {
  const { page, app, erp } = scene
  const asked: string[] = []

  for (const [name, state] of ERP_STATES)
    await test.step(`the ERP ${name}`, async () => {
      await untilQuiet()
      erp.mend()
      erp.requests = []
      const release = state === 'silent' ? erp.hold({ status: 504 }) : undefined
      if (typeof state === 'object') erp.fail(state)

      await open()
      await begin?.(scene)
      await untilQuiet({ held: !!release, isJustOpened: true })
      if (release) {
        while (await page.evaluate(backFromPreloader));
        release()
        await untilQuiet()
      }
      await readMessages(app)
      const hasLeft = mayLeave(state === 'well') && (await openRoutes(page))?.length === 1
      if (!hasLeft) expect(await openRoutes(page)).toEqual(['/', path])
      await expect(app.screen.locator('.page').first()).toBeVisible()
      if (shows && state === 'well') await expect.poll(() => contentOf(app)).toMatch(shows)
      expect(await page.locator('body').innerText()).not.toMatch(RAW_KEY)
      if (erp.requests.length) asked.push(name)
      if (state === 'well') await expectReadingHeard(scene)

      await page.evaluate(() => window.mainStack?.back())
      await expect(app.popup).toBeHidden()
    })

  if (asked.length)
    expect(asked, 'the states that the page has met').toEqual(ERP_STATES.map(([name]) => name))
}

for (const { path } of routes)
  test(`${path} opens whatever the ERP does`, async ({ page, app, erp }) => {
    test.slow()
    const untilQuiet = watchRequests(page)
    const props = ON_A_CONTRACTS_RECORD[path]
    app.preset({ contracts: !!props })
    await app.open('/')

    await walk({ page, app, erp }, untilQuiet, {
      path,
      open: () =>
        page.evaluate(([path, props]) => window.mainStack?.open(path, props), [
          path.replace(/:\w+/g, '1'),
          props,
        ] as const),
      mayLeave: isWell => LEAVE_WHEN_ALONE.includes(path) || (!isWell && LEAVE_ON_FAILURE.includes(path)),
    })
  })

for (const [ending, { reach, begin, shows, leavesOnFailure, contracts }] of Object.entries(PAGE_SAMPLES))
  test(`${ending} opens with a sample whatever the ERP does`, async ({ page, app, erp }) => {
    test.slow()
    const untilQuiet = watchRequests(page)
    const { path } = routes.find(({ path }) => path.endsWith(ending))!
    app.preset({ contracts })
    await app.open('/')
    await page.evaluate(() => window.testHooks.keepOpenings())
    await reach({ page, app, erp })
    await expect.poll(async () => (await openRoutes(page))?.at(-1)).toBe(path)
    await untilQuiet()
    await page.evaluate(() => window.mainStack?.returnTo('/'))

    await walk({ page, app, erp }, untilQuiet, {
      path,
      open: () => page.evaluate(() => window.testHooks.repeatOpening()),
      begin,
      mayLeave: isWell => !isWell && !!leavesOnFailure,
      shows,
    })
  })
