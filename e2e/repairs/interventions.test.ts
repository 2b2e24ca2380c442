/*
 * Exercises the page on which workers start and end interventions, by typing and by scanning cards
 * and part numbers. A worker is chosen first, then a part and, where needed, a line; a successful
 * action empties the page for the next worker. The tests press the buttons or scan codes and then
 * compare the interventions in the ERP's data. Several of them hold or refuse a lookup to show
 * that answers arriving late, or not at all, neither mix up two workers nor block the next scan.
 * The steps of the first test build on each other's data and must keep their order.
 */
import type { Locator } from '@playwright/test'
import { expect, test } from '../fixtures'
import { press } from '../support/buttons'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import { HASSAN, IRENE, MARTA, parteOf, QUIM, workingOn } from './repairs'

test('work on a part is started and ended, always for the worker on the screen', async ({ app, erp }) => {
  await app.open('/repairs/repairsInterventions')
  const worker = searchField(app.screen, 'Trabajador')
  const part = searchField(app.screen, 'Búsqueda de parte de reparación')
  const line = searchField(app.screen, 'Línea de producción')
  // map gives a list of unknown length, so the cast tells the compiler that there are exactly two
  // locators.
  const [start, finish] = ['Iniciar parte', 'Finalizar parte'].map(name =>
    app.screen.getByRole('button', { name }),
  ) as [Locator, Locator]

  await worker.press('Buscar')
  await expect(app.toasts).toContainText('Escriba algo más')
  expect(erp.sent('/Trabajadores')).toEqual([]) // A whole house's.

  await test.step("a late answer for one worker does not fill another's page", async () => {
    // The lookup of Irene's active part is held while she is dropped and Quim is chosen. It is
    // released last, so her part arrives on his page. If it were taken over, the next step would
    // not get to the part it searches for.
    const release = erp.hold({ path: '/ParteProduccionXTrabajadorActivo', times: 1 })
    await worker.search('Irene Tormo')
    await expect(app.preloader).toContainText('Consultando intervenciones')
    await app.pressBack()
    await worker.press('Quitar')
    await worker.search('Quim Ribelles')
    await expect(app.screen.locator('.worker-card')).toContainText('Quim Ribelles')
    release()
  })

  await test.step('with two lines one must be chosen', async () => {
    await part.search('5604')
    await expect(app.screen.getByLabel('Descripción del parte')).toHaveValue('Cambio de la grapadora.')
    // Worker and part are not enough here. The button stays disabled until the line is picked.
    await expect(start).toBeDisabled()
    await line.pick('Taller')
    await start.click()
    // The emptied field is the sign that the start went through, so the ERP's data are read after
    // it.
    await expect(worker.input).toHaveValue('')
    expect(parteOf(erp, 5604).intervenciones.at(-1)).toMatchObject({
      idTrabajador: QUIM,
      idLinea: 56,
      fin: null,
    })
  })

  await test.step('a worker on two parts ends the one that is chosen', async () => {
    await worker.search('Hassan Idrissi')
    // With two open parts the page cannot choose by itself and leaves the field open, unlike in
    // the last step, where a single part is filled in and locked.
    await expect(part.input).toBeEnabled()
    await expect(app.preloader).toBeHidden()
    await part.search('5606')
    await finish.click()
    await expect(worker.input).toHaveValue('')
    // Hassan has left 5606, where Irene goes on, and is still at work on 5607.
    expect([workingOn(erp, 5606), workingOn(erp, 5607)]).toEqual([[IRENE], [HASSAN]])
  })

  await test.step('the only part of a worker is found by itself', async () => {
    await worker.search('Irene Tormo')
    await expect(part.input).toHaveValue('R / 5606')
    await expect(part.input).toBeDisabled()
    await expect(finish).toBeEnabled()
  })
})

test('cards and parts are read without a tap, also after an intervention', async ({ page, app, erp }) => {
  const worker = searchField(app.screen, 'Trabajador').input
  await page.clock.install()
  await app.open('/repairs/repairsInterventions')
  // The second turn begins on the page as the first intervention left it, so it also shows that
  // the focus has returned to the worker's field without a tap.
  for (const id of [QUIM, MARTA]) {
    await expect(worker).toBeFocused()
    // The part is read before the ERP has answered for the card, however slow it is.
    const release = erp.hold({ path: '/Trabajadores', times: 1 })
    // With the clock standing still, no time passes in the page between the keys of both scans.
    // pauseAt cannot go backwards, so the moment is set a second ahead of the page's own time.
    await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 1000) // Keys have the clock's times.
    await app.scan(erp.datos.trabajadores.find(({ Id }) => Id === id)!.Codigo!)
    await app.scan('5603')
    // Fifteen seconds go by in the page with the card still unanswered. The part read meanwhile
    // must survive that wait.
    await page.clock.fastForward(15_000)
    await page.clock.resume()
    release()
    await press(page, 'Iniciar parte')
  }
  await expect(worker).toBeFocused()
  expect(workingOn(erp, 5603)).toEqual([QUIM, MARTA])
})

test("a card whose number is part of another worker's is its own worker's", async ({ app, erp }) => {
  await app.open('/repairs/repairsInterventions')
  await expect(searchField(app.screen, 'Trabajador').input).toBeFocused()
  const { Id, Codigo } = erp.datos.trabajadores[0]!
  // Guards the data the test rests on. The filter also finds the worker himself, so more than 1
  // means that another code contains his, and a search for it brings several workers.
  expect(erp.datos.trabajadores.filter(other => other.Codigo.includes(Codigo)).length).toBeGreaterThan(1)
  await app.scan(Codigo)
  await expect(app.screen.locator('.worker-card')).toBeVisible()
  erp.fail({ path: '/Trabajadores', refusal: 'No hay datos.', times: 1 }) // Nobody has the part's number.
  // With a worker chosen, the number must be taken as a part although the lookup among the workers
  // is refused.
  await app.scan('5603')
  await app.screen.getByRole('button', { name: 'Iniciar parte' }).click()
  await expect(app.toasts).toContainText('Intervención iniciada')
  expect(workingOn(erp, 5603)).toEqual([Id])
})

test("the next worker's card is refused while another one is chosen, and a restart begins without one", async ({
  page,
  app,
  erp,
}) => {
  const codeOf = (id: number) => erp.datos.trabajadores.find(({ Id }) => Id === id)!.Codigo!
  const worker = searchField(app.screen, 'Trabajador')
  await app.open('/repairs/repairsInterventions')
  await expect(worker.input).toBeFocused()
  await app.scan(codeOf(QUIM))
  await expect(app.screen.locator('.worker-card')).toContainText('Quim Ribelles')
  await expect(app.preloader).toBeHidden()
  // A second card does not replace the worker who is chosen. The message names the scanned code
  // and asks for the choice to be removed first.
  await app.scan(codeOf(MARTA))
  await expect(app.toasts).toContainText(`${codeOf(MARTA)}. Quite antes lo elegido.`)

  // The reload throws away the state held in the page, so a worker found afterwards would have to
  // come from something stored.
  await page.reload()
  await app.open('/repairs/repairsInterventions')
  await expect(worker.input).toBeFocused()
  await expect(worker.input).toHaveValue('')
  await expect(app.screen.locator('.worker-card')).toBeHidden()
})

test('a card that is never found does not hold up the next one once nobody waits for it', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  await app.open('/repairs/repairsInterventions')
  await expect(searchField(app.screen, 'Trabajador').input).toBeFocused()
  // The function that would release the lookup is not kept, so this card stays unanswered to the
  // end of the test.
  await leaveHanging({ page, app, erp }, { path: '/Trabajadores', times: 1 }, () => app.scan('56103'))
  // Card and part are scanned directly after one another, without waiting for the worker in
  // between. Both have to be worked off in order behind the card that hangs.
  for (const code of ['56102', '5603']) await app.scan(code)
  await expect(app.screen.locator('.worker-card')).toContainText('Marta')
  await expect(searchField(app.screen, 'Búsqueda de parte de reparación').input).toHaveValue('R / 5603')
})
