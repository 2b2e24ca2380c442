/*
 * Drives the batch panel of a palletizing point's home page against a demo ERP. Points 11 and 51
 * stand for its two forms: a list by time, whose active batches can be finished together, and a
 * list by order, whose batches or order lines are put out of use and back. A test opens a point,
 * acts as the user, and compares the page with the requests the ERP recorded or with its data.
 * Faults and held replies are set just before the step that should meet them, so the order of
 * those lines is part of each test.
 */
import { volcar } from '@tillora/demo-erp/packing/seeds/partidas'
import { expect, test, type App, type Erp } from '../../fixtures'
import { openAt } from './homePage'

const RECENT = '/PartidasRecientesDeLaColaDeVolcadoXPuntoPaletizado'
const RESET = '/FinalizarPartidasActivasEnLaLineaDeProduccion'
const BY_ORDER = '/ConsultaPartidasVolcadasSegunConsumo'
const USE = '/GestionarFueraUsoColaVolcado'
/**
 * A refusal is told in the body, Valor false with the reason in Mensaje, and no status is set
 * here.
 */
const refusal = (Mensaje: string) => ({ body: { Valor: false, Mensaje } })

const panel = (app: App) => app.screen.getByRole('group', { name: 'Partidas' })
/**
 * Playwright locators are resolved at each use, so this finds the current rows even after a
 * refresh has replaced them.
 */
const rows = (app: App) => panel(app).getByRole('listitem')
const seeMore = (app: App) => panel(app).getByRole('button', { name: 'Ver más' }).click()
/**
 * Batch numbers run 1000 above idPartida, so 1191 finds the dump with idPartida 191. The object is
 * the ERP's own record: a test that writes to it changes what the next reply says. An unknown
 * number gives undefined in spite of the assertion.
 */
const dumpOf = (erp: Erp, numero: number) =>
  erp.datos.volcados.find(({ idPartida }) => idPartida === numero - 1000)!

test.describe('batches by time', () => {
  test('active ones come first, newest first, with lot and custom operations', async ({ page, app, erp }) => {
    // The reply is turned round on its way to the page, so the order expected below cannot simply
    // be the order in which the ERP sent it. Mensaje is JSON inside JSON and has to be parsed and
    // written again by itself.
    await page.route(`**${RECENT}*`, async route => {
      const response = await route.fetch()
      const json = (await response.json()) as { Mensaje: string }
      const rows = JSON.parse(json.Mensaje) as unknown[]
      await route.fulfill({ response, json: { ...json, Mensaje: JSON.stringify(rows.reverse()) } })
    })
    app.preset({ params: { UsoLotesMovilidad: true } })
    await openAt({ app, erp }, 11)

    // An array here checks the number of rows as well as their order. The batch number is not what
    // sorts them: 1187 stands before 1188, and 1180 before 1186.
    await expect(rows(app)).toHaveText([
      /Lane Late.*P\/0001187.*Volcador 1.*20006.*Lote: LV-1187.*Activa/,
      /P\/0001188.*Activa.*Brix/,
      /P\/0001189.*Activa.*Avisar a calidad/,
      /P\/0001180.*Finalizada/,
      /P\/0001186.*Finalizada/,
      /P\/0001179.*Finalizada/,
    ])
  })

  test('a refused list is empty, or keeps its rows, and a late refresh never shows at the next line', async ({
    page,
    app,
    erp,
  }) => {
    // Installed before the page opens, so that the page's timers run on this clock and the minute
    // skipped below reaches them.
    await page.clock.install()
    // With no count given, the refusal lasts until the mend, so both the panel and the popup meet
    // it.
    erp.fail({ path: RECENT, ...refusal('Sin volcados') })
    const home = await openAt({ app, erp }, 11)
    await expect(panel(app)).toContainText('No hay partidas volcadas')
    await seeMore(app)
    await expect(app.popup).toContainText('No hay partidas volcadas')
    await app.pressBack()
    erp.mend()
    await home.refresh.click()
    await expect(rows(app)).toHaveCount(6)
    // This time six rows are already loaded. One refused refresh must report its reason and leave
    // them alone, whereas the refusal at opening had nothing to keep.
    erp.fail({ path: RECENT, times: 1, ...refusal('Cola bloqueada') })
    await home.refresh.click()
    await expect(app.toasts).toContainText('Cola bloqueada')
    await expect(rows(app)).toHaveCount(6)
    await home.settled()

    // Taken once the page has settled, so that the one request added below is that of the timer.
    const asked = erp.sent(RECENT).length
    const release = erp.hold({ path: RECENT, times: 1 })
    await page.clock.fastForward(60_000)
    // The line may change only after the request is out; otherwise no reply would be left to
    // arrive late.
    await expect.poll(() => erp.sent(RECENT)).toHaveLength(asked + 1)
    await home.line.getByRole('button', { name: 'Siguiente' }).click()
    await expect(rows(app)).toHaveCount(5)
    // The listener is set up before the release, since the request could otherwise finish before
    // anybody listens.
    const late = page.waitForEvent('requestfinished', request => request.url().includes(RECENT))
    release()
    await late
    // By now the reply for the former line has come in, and the first row must still be one of the
    // new line.
    await expect(rows(app).first()).toContainText('P/0001185')
  })

  test('the popup loads fifty more at a time, and starts again at fifty', async ({ app, erp }) => {
    // Sixty dumps join the three finished ones of this point, which makes 63 beside the three
    // active. The panel shows ten of them, the popup first 50 and then the remaining 13.
    for (let n = 0; n < 60; n++) volcar(erp.datos, [11, 1186, `${30000 + n}`, 400, 500 + n, 400 + n])
    await openAt({ app, erp }, 11)
    await expect(rows(app)).toHaveCount(3 + 10)
    const listed = app.popup.getByRole('listitem')

    // Only the popup's first load fails, so its retry must bring the usual first fifty.
    erp.fail({ path: RECENT, status: 500, times: 1 })
    await seeMore(app)
    await app.popup.getByRole('button', { name: 'Reintentar' }).click()
    await expect(listed).toHaveCount(3 + 50)
    await app.popup.getByRole('button', { name: 'Cargar más' }).click()
    await expect(listed).toHaveCount(3 + 63)
    // Closing the popup forgets the longer list: it opens with 53 rows again, not 66.
    await app.pressBack()
    await seeMore(app)
    await expect(listed).toHaveCount(3 + 50)
  })

  test("the line's active batches are finished on the user's word, and show so at once", async ({
    app,
    erp,
  }) => {
    await openAt({ app, erp }, 11)
    async function reset(answer: string) {
      await app.screen.getByRole('button', { name: 'Reiniciar' }).click()
      await app.answer(answer)
    }
    await reset('Cancelar')
    erp.fail({ path: RESET, times: 1, ...refusal('Hay un volcado en marcha') })
    await reset('Continuar')
    await expect(app.toasts).toContainText('Hay un volcado en marcha')
    await reset('Continuar')
    await expect(app.toasts).toContainText('Partidas activas finalizadas')
    // Three rounds but two requests: the cancelled one sent nothing, the refused one and the
    // accepted one a call each.
    expect(erp.sent(RESET)).toHaveLength(2)
    await expect(app.dialog).toHaveCount(0)

    // A text given to hasText is matched without regard to case, so a row reading "Inactiva" would
    // be counted too. Finishing changes the state of the batches and removes none, hence still six
    // rows.
    await expect(rows(app).filter({ hasText: 'Activa' })).toHaveCount(0)
    await expect(rows(app)).toHaveCount(6)
  })
})

test.describe('batches by order', () => {
  test('a batch without order lines is taken out of use and put back', async ({ app, erp }) => {
    await openAt({ app, erp }, 51)
    await expect(rows(app)).toHaveText([
      /P\/0001191.*Activa/,
      /P\/0001190.*A\/2184-3; A\/2196-4.*Brix.*6\.120kg volcados/,
    ])
    // This is a position, not a batch. It works because 1191 stays first in either state.
    const batch = rows(app).first()

    // The second round needs the state left by the first: the same click asks to put the batch
    // back once it is out of use.
    for (const [question, state] of [
      ['fuera de uso', 'Inactiva'],
      ['Volver a poner', 'Activa'],
    ] as const) {
      await batch.click()
      await expect(app.dialog).toContainText(question)
      await app.answer('Confirmar')
      // Text is compared with regard to case here, so "Inactiva" does not pass for "Activa".
      // Waiting for the row also lets the ERP's data be read next without polling.
      await expect(batch).toContainText(state)
      expect(dumpOf(erp, 1191).fueraUso).toBe(state === 'Inactiva')
    }
  })

  test('marked order lines change sides, the second call going out though the first is refused', async ({
    app,
    erp,
  }) => {
    await openAt({ app, erp }, 51)
    const press = (name: string) => app.popup.getByRole('button', { name }).click()
    const batch = rows(app).filter({ hasText: 'P/0001190' })

    // Confirming with nothing marked closes the popup and calls nobody.
    await batch.click()
    await press('Confirmar')
    await expect(app.popup).toBeHidden()
    expect(erp.sent(USE)).toEqual([])

    // The popup is opened again without a new tick, and confirming still puts one line out of use,
    // so the tick made before Cancelar has been kept.
    await batch.click()
    await app.popup.getByText('A/2196-4').click()
    await press('Cancelar')
    await batch.click()
    await press('Confirmar')
    await expect(batch).toContainText('Activa en parte')

    erp.fail({ path: USE, times: 1, ...refusal('') })
    await seeMore(app)
    await app.popup.getByText('P/0001190').click()
    await expect(app.popup.getByRole('listitem')).toContainText(['Activa', 'Fuera de uso'])
    await press('Marcar todo')
    await press('Confirmar')
    await expect(app.toasts).toContainText('No se ha podido cambiar el estado')
    await expect(app.popup.getByRole('listitem')).toHaveText([/Activa/, /Activa(?! en parte)/])
    // The first call, made for the single line above, is left out. Each marked line goes to the
    // opposite of its state, so one confirmation needs a call per direction.
    expect(erp.sent(USE).slice(1)).toMatchObject([
      { query: { fueraUso: 'true' }, body: [{ Id: 511 }] },
      { query: { fueraUso: 'false' }, body: [{ Id: 512 }] },
    ])
  })

  test('back stops no change of order lines half way, and its lock outlives the page', async ({
    app,
    erp,
  }) => {
    await openAt({ app, erp }, 51)
    const batch = rows(app).filter({ hasText: 'P/0001190' })
    async function toggle(ticked: string) {
      await batch.click()
      await app.popup.getByText(ticked).click()
      await app.popup.getByRole('button', { name: 'Confirmar' }).click()
    }
    await toggle('A/2196-4')
    await expect(batch).toContainText('Activa en parte')

    // Marking both lines needs two calls. Holding the first keeps the change half done while the
    // user leaves.
    const release = erp.hold({ path: USE, times: 1 })
    await toggle('Marcar todo')
    await expect(app.preloader).toBeVisible()
    await app.pressBack()
    await app.pressBack()
    await expect(app.popup).toBeHidden()
    await app.pressBack()
    await expect(batch).toBeHidden()
    await app.screen.getByText('Paletizado por pedidos').click()
    // The page has been opened anew, yet the same batch is still refused, so the lock cannot live
    // in the page that was left.
    await toggle('Marcar todo')
    await expect(app.toasts).toContainText('Sigue en curso: Uso de la partida P/0001190')

    // The second call goes out only now, from a change whose page is gone. Two entries after the
    // first also show that the refused attempt sent nothing.
    release()
    await expect
      .poll(() => erp.sent(USE).slice(1))
      .toMatchObject([
        { query: { fueraUso: 'true' }, body: [{ Id: 511 }] },
        { query: { fueraUso: 'false' }, body: [{ Id: 512 }] },
      ])
  })

  test('a change whose reply is lost is told, and the list shows what the ERP did', async ({ app, erp }) => {
    await openAt({ app, erp }, 51)
    // With afterWork the ERP makes the change and then answers with an error, so the row can be
    // right only if the page does not take the error for "nothing happened".
    erp.fail({ path: USE, status: 500, afterWork: true })
    await rows(app).first().click()
    await app.answer('Confirmar')
    await expect(app.dialog.filter({ hasText: 'ha respondido con un error' })).toBeVisible()
    await expect(rows(app).first()).toContainText('Inactiva')
  })

  test('a list that is being reloaded does not count as "no active batch"', async ({ app, erp }) => {
    const home = await openAt({ app, erp }, 51)
    await expect(rows(app)).toHaveCount(2)
    // Never released: the list stays in loading for the rest of the test. A refresh by hand
    // empties it at once, and the start must then go through without a question.
    erp.hold({ path: BY_ORDER })
    await home.refresh.click()
    await expect(rows(app)).toHaveCount(0)
    await home.start.first().click()
    await expect(home.inProgress).toBeVisible()
  })

  test('a tick keeps the list until its reply; a failed refresh empties it, and a start still asks', async ({
    page,
    app,
    erp,
  }) => {
    await page.clock.install()
    const home = await openAt({ app, erp }, 51)
    await expect(rows(app)).toHaveCount(2)
    const asked = erp.sent(BY_ORDER).length
    const release = erp.hold({ path: BY_ORDER, times: 1 })
    // Changed in the ERP's data behind the page, so the new state can show only through a reply.
    dumpOf(erp, 1190).fueraUso = dumpOf(erp, 1191).fueraUso = true
    await page.clock.fastForward(60_000)
    await expect.poll(() => erp.sent(BY_ORDER)).toHaveLength(asked + 1)
    // The request is out but unanswered, and the old rows stand; a refresh by hand would have
    // emptied them.
    await expect(rows(app)).toHaveCount(2)
    release()
    await expect(rows(app).first()).toContainText('Inactiva')

    // An empty list after a failure is not the same as one still loading: here the start does ask.
    erp.fail({ path: BY_ORDER, status: 500 })
    await home.refresh.click()
    await expect(app.screen).toContainText('No se han podido cargar las partidas')
    await expect(rows(app)).toHaveCount(0)
    await home.start.first().click()
    await expect(app.dialog).toContainText('No hay partida activa')
  })
})
