import type { Page } from '@playwright/test'
import { createProcesos } from '@tillora/demo-erp/data/procesos'
import type { Fault } from '@tillora/demo-erp/faults'
import { routes } from '@/js/router/routes'
import { expect, test, type App } from '../fixtures'

/** The ERP is well last, so that nothing it has answered before spares a page its failure. */
const ERP_STATES: [string, Fault | 'silent' | 'well'][] = [
  ['refuses', { body: { Valor: false, Mensaje: 'No permitido', valor: false, mensaje: 'No permitido' } }],
  ['answers 500', { status: 500 }],
  ['answers a web page', { body: '<html>Wi-Fi</html>' }],
  ['answers junk', { body: { Valor: true, Mensaje: '{junk' } }],
  ['is silent', 'silent'],
  ['is well', 'well'],
]

/** Waits until no request has been open for a moment. */
function watchRequests(page: Page) {
  let open = 0
  let lastAt = 0
  const count = (step: number) => () => ([open, lastAt] = [open + step, Date.now()])
  page.on('request', count(1)).on('requestfinished', count(-1)).on('requestfailed', count(-1))
  return () => expect.poll(() => open <= 0 && Date.now() - lastAt > 200, { intervals: [100] }).toBe(true)
}

/** Answers what the page has to tell. A preloader is not answered: it has to go by itself. */
const readMessages = (app: App) =>
  expect(async () => {
    if (await app.dialog.isVisible()) await app.pressBack()
    expect(await app.dialog.or(app.preloader).count(), 'dialogs and preloaders left').toBe(0)
  }).toPass({ timeout: 10_000, intervals: [100] })

for (const route of routes)
  test(`${route.path} opens whatever the ERP does`, async ({ page, app, erp }) => {
    const untilQuiet = watchRequests(page)
    await app.open('/')

    for (const [name, state] of ERP_STATES)
      await test.step(`the ERP ${name}`, async () => {
        await untilQuiet()
        erp.mend()
        const release = state === 'silent' ? erp.hold({ status: 504 }) : undefined
        if (typeof state === 'object') erp.fail(state)

        await page.evaluate(path => window.mainStack?.open(path), route.path.replace(/:\w+/g, '1'))
        if (release) {
          if (await app.preloader.isVisible()) await app.pressBack()
          release()
        }
        await untilQuiet()
        await readMessages(app)
        await expect(app.screen.locator('.page').first()).toBeVisible()
        await page.evaluate(() => window.mainStack?.back())
      })
  })

test("the stand-in's menu offers only pages that exist", () => {
  const paths = routes.map(({ path }) => path)
  expect(createProcesos().filter(({ Formulario }) => !paths.includes(Formulario))).toEqual([])
})
