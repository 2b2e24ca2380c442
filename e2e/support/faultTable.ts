import type { Locator } from '@playwright/test'
import type { Fault } from '@tillora/demo-erp/faults'
import { expect, test, type Erp, type Scene } from '../fixtures'

/** What sends the write: a button, or an act such as reading a code. */
type Trigger = Locator | (() => Promise<unknown>)
type Approach = (scene: Scene) => Promise<Trigger>

interface Counting {
  /** A part of the words in which the question names what was sent. */
  what: string
  /** Takes what was sent off the screen and enters it again, up to the last tap. */
  enterAgain?: Approach
  /** Enters something else beside it. */
  enterMore?: (scene: Scene) => Promise<unknown>
  /** That is known to be something else, and needs no further tap. */
  sendsMoreAtOnce?: boolean
  /** Asserts that the ERP's records hold that too. */
  expectMore?: (scene: Scene) => unknown
  /** From the home page up to the last tap of the same work on another screen. */
  elsewhere?: Approach
  /** The reload shows whether the ERP has it: after one that works, nothing is asked. */
  shownByReload?: boolean
  /** What is entered is kept for all pages, and so the reply takes it off whichever is open. */
  sharedByPages?: boolean
}

/** A write that must never happen twice, or to the wrong thing. */
export interface RiskyWrite {
  /** How the path of its request ends ("/IniciarPale"), or the name of its stored procedure. */
  path: string
  /** Opens the page and goes up to the last tap. */
  prepare: Approach
  /** From a failure that has been told up to the last tap. Default: the same button is still there. */
  retry?: (scene: Scene) => Promise<unknown>
  /** From the home page up to the last tap, while the first write hangs. Default: `prepare`. */
  comeBack?: Approach
  /** Asserts that the ERP's records hold the work, once and on the right thing. */
  expectRecorded: (scene: Scene) => unknown
  /** Asserts that the screen shows the work as done. */
  expectShown: (scene: Scene) => Promise<unknown>
  /** For a write that would count twice: after a lost reply the next one at its place asks first. */
  counts?: Counting
  /** After a lost reply the screen only tells, and does not show what the ERP has. */
  onlyTells?: boolean
  /** Without a network it waits on the device. */
  waitsOffline?: boolean
  /** After a lost reply the ERP is asked, and the work goes on as done: no failure is told. */
  findsItself?: boolean
  /** False when the reply has none, so that the ERP cannot refuse. Default for a stored procedure. */
  envelope?: boolean
  preloader?: boolean
  /** The page cannot be left while it writes. */
  ignoresBack?: boolean
  /** The interval of the screen's periodic refresh, if it has one. */
  refreshMs?: number
  /** What the user is told, where that is not the ERP's reason or the usual text. */
  refusalText?: string
  noReplyText?: string | RegExp
  /** Also with each reply of the whole work after fifteen seconds, and with nobody waiting for it. For one of each kind. */
  slowToo?: boolean
  /** Records that change although the write fails, as by an earlier step of its operation. */
  mayChange?: (keyof Erp['datos'])[]
}

const STRAY_CODE = '00384123450000099999'
const PATIENCE_MS = 10_000
const NOT_SENT = /No se ha enviado|Compruebe la conexión/
const REFUSALS: [string, (reason: string) => Fault][] = [
  ['El ERP no lo permite ahora.', Mensaje => ({ body: { Valor: false, Mensaje } })],
  ['El ERP tampoco lo permite.', mensaje => ({ body: { valor: false, mensaje } })],
]
const REFUSED_BY_STATUS: [string, (reason: string) => Fault] = [
  'No es posible en este estado.',
  Mensaje => ({ status: 400, body: { Mensaje } }),
]

const isButton = (trigger: Trigger): trigger is Locator => typeof trigger !== 'function'

/** Tries to tap while taps are shielded would scroll the app, and the button would move under the tap. */
const unshielded = (button: Locator) => expect(button.page().locator('.feedback-shield')).toBeHidden()

async function tap(trigger: Trigger) {
  if (!isButton(trigger)) return trigger()
  await unshielded(trigger)
  await trigger.click()
}

/** Past whatever covers it. A button that has gone with its question cannot be tapped again. */
const tapAgain = (trigger: Trigger) =>
  isButton(trigger) ? trigger.evaluateAll(found => (found[0] as HTMLElement)?.click()) : trigger()

const told = ({ page, app }: Scene, text: string | RegExp) =>
  app.dialog
    .or(app.toasts)
    .or(app.screen)
    .or(app.popup)
    .or(page.locator('.info-sheet.modal-in'))
    .getByText(text)
    .filter({ visible: true })
    .first()

/** Past the questions about work that is not sent. */
async function goHome({ page, app }: Scene) {
  const leaveAnyway = app.dialog
    .locator('.color-red')
    .or(app.dialog.getByRole('button', { name: 'Continuar' }))
    .filter({ visible: true })
  async function goBack() {
    await ((await leaveAnyway.count()) ? tapAgain(leaveAnyway) : app.pressBack())
    return page.evaluate(() => window.mainStack!.pages.value.length)
  }
  await expect.poll(goBack, { intervals: [50] }).toBe(1)
}

/** The one table of faults that every such write is put through. Faults that leave the screen usable share a page. */
export function testFaults(name: string, write: RiskyWrite) {
  const { path, prepare, comeBack = prepare, counts, refreshMs, mayChange = [] } = write
  const asksAfterReload = !!counts && !counts.shownByReload
  const { envelope = path.startsWith('/'), preloader = true, noReplyText = 'Compruebe la conexión' } = write
  const errorText = write.noReplyText ?? 'ha respondido con un error (500)'
  const target = path.startsWith('/') ? { path } : { procedure: path }
  const refusals = [...(envelope ? REFUSALS : []), REFUSED_BY_STATUS]

  const recordsOf = ({ datos }: Erp) =>
    Object.entries(datos).flatMap(([list, records]) =>
      (mayChange as string[]).includes(list) ? [] : `${list}: ${JSON.stringify(records)}`,
    )

  function row(faults: string, run: (trigger: Trigger, scene: Scene) => Promise<unknown>, requests = 1) {
    test(`${name}: ${faults}`, async ({ page, app, erp }) => {
      const scene = { page, app, erp }
      await page.clock.install()
      await run(await prepare(scene), scene)

      await expect(app.preloader).toBeHidden()
      await write.expectRecorded(scene)
      expect(erp.sent(path)).toHaveLength(requests)
    })
  }

  async function expectTold(scene: Scene, text: string | RegExp) {
    await expect(told(scene, text)).toBeVisible()
    // Not the question that led to the write, which may still be closing.
    if (await scene.app.dialog.filter({ hasText: text }).isVisible()) await scene.app.answer()
    await expect(scene.app.preloader).toBeHidden()
  }

  async function failOnce(trigger: Trigger, scene: Scene, fault: Fault, text: string | RegExp) {
    const { erp } = scene
    const count = erp.sent(path).length
    erp.fail({ ...target, ...fault, times: 1 })
    await tap(trigger)
    await expect.poll(() => erp.sent(path)).toHaveLength(count + 1)
    await expectTold(scene, text)
  }

  async function tapWithoutNetwork(trigger: Trigger, scene: Scene) {
    const network = scene.page.context()
    const count = scene.erp.sent(path).length
    if (isButton(trigger)) await trigger.waitFor() // What leads up to it needs the network.
    await network.setOffline(true)
    await tap(trigger)
    await expectTold(scene, NOT_SENT)
    await network.setOffline(false)
    expect(scene.erp.sent(path)).toHaveLength(count)
  }

  /** Taps, and does something else while the ERP keeps its reply back. */
  async function meanwhile(trigger: Trigger, scene: Scene, disturb: () => Promise<unknown>) {
    const release = scene.erp.hold(target)
    await tap(trigger)
    await expect.poll(() => scene.erp.sent(path)).toHaveLength(1)
    await disturb()
    release()
    await write.expectShown(scene)
  }

  row(
    'refusals, no network and status 500 are told and change nothing; then a double tap counts once',
    async (trigger, scene) => {
      const before = recordsOf(scene.erp)
      const failures = [
        ...refusals.map(
          ([reason, by]) =>
            () =>
              failOnce(trigger, scene, by(reason), write.refusalText ?? reason),
        ),
        ...(write.waitsOffline ? [] : [() => tapWithoutNetwork(trigger, scene)]),
        () => failOnce(trigger, scene, { status: 500 }, errorText),
      ]
      for (const fail of failures) {
        await fail()
        expect(recordsOf(scene.erp)).toEqual(before)
        await write.retry?.(scene)
      }

      if (asksAfterReload) await tap(trigger)
      const last = asksAfterReload
        ? scene.app.dialog.getByRole('button', { name: 'No está: enviar' })
        : trigger
      if (isButton(last)) await unshielded(last)
      await (isButton(last) ? last.dblclick({ delay: 40 }) : last())
      await write.expectShown(scene)
    },
    refusals.length + 2,
  )

  row('the reply is lost after the work was done', async (trigger, scene) => {
    if (write.findsItself) {
      scene.erp.fail({ ...target, afterWork: true, times: 1 })
      await tap(trigger)
      await write.expectShown(scene)
      return expect(told(scene, noReplyText)).toBeHidden()
    }
    await failOnce(trigger, scene, { afterWork: true }, noReplyText)
    if (asksAfterReload) {
      await write.retry?.(scene)
      await tap(trigger)
      await scene.app.answer('Ya está hecho')
    }
    if (!write.onlyTells) await write.expectShown(scene)
  })

  row(
    "neither a scanner's Enter, the refresh nor giving up the wait sends it twice",
    async (trigger, scene) => {
      const { page, app, erp } = scene
      // A reading field in front takes the code, and says that there is no such thing.
      await page.addLocatorHandler(app.dialog.filter({ hasText: 'Error' }), () => app.answer())
      async function disturb() {
        if (isButton(trigger)) await app.scan(STRAY_CODE)
        if (refreshMs) await page.clock.fastForward(refreshMs)
      }

      if (isButton(trigger)) await trigger.focus()
      await disturb()
      expect(erp.sent(path)).toEqual([])
      await meanwhile(trigger, scene, async () => {
        await disturb()
        if (preloader) {
          await page.clock.fastForward(PATIENCE_MS)
          await page.getByRole('button', { name: 'Dejar de esperar' }).click()
        }
        await tapAgain(trigger)
      })
    },
  )

  row('back, back, and the same again on a new page while the write hangs', (trigger, scene) =>
    meanwhile(trigger, scene, async () => {
      if (write.ignoresBack) {
        await scene.app.pressBack()
        await scene.app.pressBack()
        return expect(told(scene, 'sigue en curso')).toBeVisible()
      }
      await goHome(scene)
      await expect(scene.app.preloader).toBeHidden()
      const again = await comeBack(scene)
      // On a busy machine the ten seconds may be over in which it is refused: then the app asks.
      const stillWaiting = told(scene, /sigue en curso|aún no (hay respuesta|ha terminado)/i)
      if (!isButton(again)) return again().then(() => expect(stillWaiting).toBeVisible())

      // The lock may already have stopped the way to the button.
      await expect(stillWaiting.or(again).first()).toBeVisible()
      await tapAgain(again)
      await expect(
        stillWaiting.or(again.and(scene.page.locator(':disabled, .disabled'))).first(),
      ).toBeVisible()
    }),
  )

  if (write.slowToo) {
    row('every reply takes fifteen seconds, and nobody touches the screen', async (trigger, scene) => {
      // Once for all that are sent together, and not for a refresh, which the time itself brings.
      let [times, last] = [0, 0]
      scene.page.on('request', () => {
        if (times === 6 || Date.now() - last < 300) return
        times++
        last = Date.now()
        // The test may be over.
        void scene.page.clock.fastForward(15_000).catch(() => {})
      })
      scene.erp.fail({ path: '', delayMs: 300 })
      await tap(trigger)
      await write.expectShown(scene)
    })
    row('nobody waits from its first request on: it is done to its end', async (trigger, scene) => {
      const { page, app, erp } = scene
      const count = erp.requests.length
      const release = erp.hold({ path: '' }) // Also what the app asks for by itself, which may come first.
      await tap(trigger)
      if (preloader) await expect(app.preloader).toBeVisible()
      await expect.poll(() => erp.requests.length).toBeGreaterThan(count)
      await page.clock.fastForward(PATIENCE_MS)
      if (preloader) await page.getByRole('button', { name: 'Dejar de esperar' }).click()
      release()
      await expect(async () => write.expectRecorded(scene)).toPass()
    })
  }

  if (!counts) return

  const question = ({ app }: Scene) => app.dialog.filter({ hasText: 'Sin confirmar' }).getByText(counts.what)
  async function answerThatItIsDone(trigger: Trigger, scene: Scene) {
    await tap(trigger)
    await expect(question(scene)).toBeVisible()
    await scene.app.answer('Ya está hecho')
    await expect(question(scene)).toBeHidden()
  }

  row(
    'reply and reload are lost; entered again, after a restart and a new sign-in it asks',
    async (trigger, scene) => {
      const { page, app, erp } = scene
      const release = erp.hold({ ...target, afterWork: true, status: 500, times: 1 })
      await tap(trigger)
      // What is read before the write still arrives.
      await expect.poll(() => erp.sent(path)).toHaveLength(1)
      erp.fail({ path: '', status: 500 })
      release()
      await expect(told(scene, errorText)).toBeVisible()
      await expect(app.preloader).toBeHidden() // Else the restart would cut the reload off.
      erp.mend()
      async function expectQuestion(again: Trigger) {
        await tap(again)
        await expect(question(scene)).toBeVisible()
        await app.answer('Cancelar')
      }

      if (counts.enterAgain) {
        while (await app.dialog.isVisible()) await app.answer()
        await expectQuestion(await counts.enterAgain(scene))
      }
      await page.reload()
      await expectQuestion(await comeBack(scene))
      await page.evaluate(() => window.testHooks.signOut())
      await answerThatItIsDone(await comeBack(scene), scene)
    },
  )

  row(
    'left while it hangs: a refusal says what was sent; entered again before the reply, it asks',
    async (trigger, scene) => {
      const { page, app, erp } = scene
      async function leaveWhileItHangs(trigger: Trigger, fault: Fault) {
        const count = erp.sent(path).length
        const release = erp.hold({ ...target, ...fault, times: 1 })
        await tap(trigger)
        await expect.poll(() => erp.sent(path)).toHaveLength(count + 1)
        await goHome(scene)
        await page.clock.fastForward(PATIENCE_MS)
        return release
      }

      const refuse = await leaveWhileItHangs(trigger, REFUSED_BY_STATUS[1]('Ya no es posible.'))
      refuse()
      await expect(app.dialog.filter({ hasText: 'Ya no es posible.' })).toContainText(counts.what)
      await app.answer()

      const accept = await leaveWhileItHangs(await comeBack(scene), {})
      const again = await comeBack(scene)
      accept()
      await expect(app.toasts.getByText('Registrado')).toBeVisible()
      if (counts.shownByReload || counts.sharedByPages) await tapAgain(again)
      else await answerThatItIsDone(again, scene)
    },
    2,
  )

  const { enterMore, expectMore, elsewhere } = counts
  if (enterMore)
    row(
      'what is entered after a lost reply stays, and is sent by the next tap',
      async (trigger, scene) => {
        await failOnce(trigger, scene, { afterWork: true }, noReplyText)
        await write.retry?.(scene)
        await enterMore(scene)
        await answerThatItIsDone(trigger, scene)
        await write.expectRecorded(scene)
        if (!counts.sendsMoreAtOnce) await tap(trigger)
        await expect.poll(() => scene.erp.sent(path)).toHaveLength(2)
        await expect(question(scene)).toBeHidden()
        await expect.poll(async () => (await expectMore?.(scene), true)).toBe(true)
      },
      2,
    )

  if (elsewhere)
    row('another screen asks too after a lost reply', async (trigger, scene) => {
      await failOnce(trigger, scene, { afterWork: true }, noReplyText)
      await goHome(scene)
      await answerThatItIsDone(await elsewhere(scene), scene)
    })
}
