import type { Locator, Page } from '@playwright/test'
import { expect, test, type App, type Erp } from '../fixtures'

export interface Scene {
  page: Page
  app: App
  erp: Erp
}

/** A write that must never happen twice, or to the wrong thing. */
export interface RiskyWrite {
  /** How the path of its request ends. */
  path: string
  /** Opens the app and goes up to the last tap. Gives the button for that tap. */
  prepare: (scene: Scene) => Promise<Locator>
  /** Asserts that the ERP's records hold the work, once and on the right thing. */
  expectRecorded: (scene: Scene) => unknown
  /** Asserts that the screen shows the work as done; also after a lost reply, unless `reloads` is false. */
  expectShown: (scene: Scene) => Promise<unknown>
  reloads?: boolean
  /** What the user is told when no reply comes. */
  noReplyText?: string
}

const REFUSAL = 'El ERP no lo permite ahora.'
const REFRESH_MS = 30_000

const recordsOf = ({ datos: { pales, registros, planificaciones } }: Erp) =>
  JSON.stringify({ pales, registros, planificaciones })

/** The one table of faults that every such write is put through. */
export function testFaults(name: string, write: RiskyWrite) {
  const { path, noReplyText = 'Compruebe la conexión', reloads = true } = write

  function row(
    fault: string,
    outcome: 'done' | 'untouched',
    run: (button: Locator, scene: Scene) => unknown,
  ) {
    test(`${name}: ${fault}`, async ({ page, app, erp }) => {
      const scene = { page, app, erp }
      await page.clock.install()
      const button = await write.prepare(scene)
      const before = recordsOf(erp)
      await run(button, scene)

      await expect(app.preloader).toBeHidden()
      if (outcome === 'done') await write.expectRecorded(scene)
      else expect(recordsOf(erp)).toBe(before)
      expect(erp.sent(path)).toHaveLength(1)
    })
  }

  const expectTold = ({ app }: Scene, text: string) =>
    expect(app.dialog.or(app.toasts).filter({ hasText: text }).first()).toBeVisible()

  /** Taps, and does something else while the ERP keeps its reply back. */
  async function meanwhile(button: Locator, scene: Scene, disturb: () => Promise<unknown>) {
    const release = scene.erp.hold({ path })
    await button.click()
    await expect.poll(() => scene.erp.sent(path)).toHaveLength(1)
    await disturb()
    release()
    await write.expectShown(scene)
  }

  /** Past whatever covers it. A button that has gone with its question cannot be tapped again. */
  const tapAgain = (button: Locator) => button.evaluateAll(found => (found[0] as HTMLElement)?.click())

  row('a refusal is told', 'untouched', async (button, scene) => {
    scene.erp.fail({ path, body: { Valor: false, Mensaje: REFUSAL } })
    await button.click()
    await expectTold(scene, REFUSAL)
  })

  row('status 500 is told', 'untouched', async (button, scene) => {
    scene.erp.fail({ path, status: 500 })
    await button.click()
    await expectTold(scene, noReplyText)
  })

  row('silence gets a word and a way out, but no second try', 'done', (button, scene) =>
    meanwhile(button, scene, async () => {
      await scene.page.clock.fastForward(10_000)
      await scene.page.getByRole('button', { name: 'Dejar de esperar' }).click()
      await tapAgain(button)
    }),
  )

  row('the reply is lost after the work was done', 'done', async (button, scene) => {
    scene.erp.fail({ path, afterWork: true })
    await button.click()
    await expectTold(scene, noReplyText)
    if (reloads) await write.expectShown(scene)
  })

  row('a double tap counts once', 'done', async (button, scene) => {
    await button.dblclick({ delay: 40 })
    await write.expectShown(scene)
  })

  row("a scanner's Enter presses nothing", 'done', async (button, scene) => {
    // A reading field in front takes the code, and says that there is no such pallet.
    const notFound = scene.app.dialog.filter({ hasText: 'Error' })
    await scene.page.addLocatorHandler(notFound, () => scene.app.answer())
    await button.focus()
    await scene.app.scan('00384123450000099999')
    expect(scene.erp.sent(path)).toEqual([])
    await meanwhile(button, scene, () => scene.app.scan('00384123450000099999'))
  })

  row('the back key takes the preloader, but allows no second try', 'done', (button, scene) =>
    meanwhile(button, scene, async () => {
      await scene.app.pressBack()
      await expect(scene.app.preloader).toBeHidden()
      await tapAgain(button)
    }),
  )

  row('the refresh falls in between', 'done', async (button, scene) => {
    await scene.page.clock.fastForward(REFRESH_MS)
    await meanwhile(button, scene, () => scene.page.clock.fastForward(REFRESH_MS))
  })
}
