/*
 * Checks what the planner does while replies are slow, held back or never come: work already begun
 * is finished, waiting data are not mistaken for empty data, and interrupted work is reported by
 * name. Each test sets a hold on an ERP path or procedure before the step that calls it, acts
 * while the reply is outstanding, and in most cases releases it afterwards. Results are read from
 * the ERP's data where the work itself matters, and from toasts or dialogs where the message does.
 */
import { expect, test, type Scene } from '../fixtures'
import { leaveHanging } from '../support/leaveHanging'
import { button } from '../support/buttons'
import {
  cardIn,
  ESTUCHADO,
  handleOf,
  listOf,
  openPlanner,
  plannedAt,
  PLANNER,
  plannerPage,
} from './plannerPage'

const [UNPLANNING, PLANNING] = [
  '/EliminarPedidoPlanificadoEnPuntoPaletizado',
  '/PlanificarPedidoEnPuntoPaletizado',
]

type Planner = Awaited<ReturnType<typeof openPlanner>>

test.use({ viewport: { width: 1280, height: 2000 } })

test.describe('goes on to its end once the first part has been sent, whoever waits:', () => {
  // Each row holds a name, the path of the request to leave hanging, the steps that send it, and a
  // check on the ERP's data. The first three start by unplanning, so they hang with their pallets
  // taken away and not yet placed again or fully cleared. The check must yield exactly `true`,
  // because the poll compares with `toBe(true)`.
  const rows: [
    string,
    string,
    (planner: Planner, scene: Scene) => Promise<unknown>,
    (scene: Scene) => unknown,
  ][] = [
    [
      'a card that is moved',
      UNPLANNING,
      ({ region, drag }) =>
        drag(handleOf(cardIn(region('Salida norte'), 'A/5701-2')), listOf(region('Salida auxiliar'))),
      ({ erp }) => plannedAt(erp, 57012)[573] === 4,
    ],
    [
      'an order that is spread over two points',
      UNPLANNING,
      async (planner, { app }) => {
        // Of the four pallets at point 571, one goes to 573 and three have to be put back.
        // Stopping after the first request would lose them all.
        await planner.openDetails(cardIn(planner.region('Salida norte'), 'A/5701-2'))
        await button(app.popup, 'Distribuir pedido').click()
        await planner.setPallets(1)
        await (await planner.choose(ESTUCHADO, 'Salida auxiliar')).click()
      },
      ({ erp }) => plannedAt(erp, 57012)[573] === 1 && plannedAt(erp, 57012)[571] === 3,
    ],
    [
      'a line whose orders are all unplanned',
      UNPLANNING,
      async ({ region }, { app }) => {
        await button(region(ESTUCHADO), 'Ver más opciones de la línea').click()
        // Three entries remain at points 571 to 573 even when the work is complete, so the check
        // expects that number and not zero.
        await button(app.popup, 'Desplanificar todo').click()
        await app.answer('Continuar')
      },
      ({ erp }) =>
        erp.datos.planificaciones.filter(({ idPunto }) => [571, 572, 573].includes(idPunto)).length === 3,
    ],
    [
      'a proposal for several orders',
      PLANNING,
      async ({ tick, action, region }, { app }) => {
        // Needed for A/5703-3 to be proposed at all; with the stock criterion on it would get no
        // place.
        await region('Criterios de planificación').getByLabel('Disponibilidad Stock por Familia').uncheck()
        await tick('A/5703-1')
        await tick('A/5703-3')
        await action('Proponer planificación').click()
        await action('Confirmar planificación').click()
        await button(app.dialog, 'Confirmar').click()
      },
      ({ erp }) => [57031, 57033].every(id => Object.keys(plannedAt(erp, id)).length),
    ],
  ]
  for (const [name, path, send, isDone] of rows)
    test(name, async ({ page, app, erp }) => {
      const scene = { page, app, erp }
      // Installed before the planner opens, so that the page's timers run on the controlled clock
      // from the start.
      await page.clock.install()
      const planner = await openPlanner(scene)
      await planner.openLine(ESTUCHADO)
      const release = await leaveHanging(scene, { path }, () => send(planner, scene))
      release()
      // Polls the stored data, since the remaining requests are sent only after the first has been
      // answered.
      await expect.poll(() => isDone(scene)).toBe(true)
      await expect(app.toasts).toContainText('Registrado')
    })
})

test('until its data have come, the planner neither asks for a warehouse nor calls a line empty', async ({
  page,
  app,
  erp,
}) => {
  await app.open('/')
  const releaseCounts = erp.hold({ procedure: 'APPTILLORA_CantidadPlanificacionesLineasProduccion' })
  const releaseWarehouses = erp.hold({ procedure: 'APPTILLORA_AlmacenesXIdGrupoEmpresarialXUbicacion' })
  // Never released: the lines have to show their warehouse and counts without waiting for the
  // pending orders.
  erp.hold({ path: '/PlanificacionesPendientes' })
  await app.open(PLANNER)
  const lines = plannerPage({ page, app, erp }).region('Planificación en líneas')
  await expect(lines.locator('.uc-preload')).toBeVisible()
  await expect(lines.getByText('Elija un almacén')).toBeHidden()
  releaseWarehouses()
  // With the warehouses known and the counts still held, a dash stands for the number. A 0 here
  // would call the line empty.
  await expect(lines.getByText('Planificados: —').first()).toBeVisible()
  releaseCounts()
  await expect(lines.getByText('Planificados: 7').first()).toBeVisible()
})

test('an order is planned while the forecasts of many open lines are still awaited', async ({
  page,
  app,
  erp,
}) => {
  // Stays held to the end, so the order below is planned with every one of these forecasts
  // unanswered.
  erp.hold({ procedure: 'APPTILLORA_PrevisionFinPedidosXLineaProduccion' })
  await app.open(PLANNER)
  const planner = plannerPage({ page, app, erp })
  await button(planner.region('Planificación en líneas'), 'Expandir todo').click()
  await expect
    .poll(() => erp.sent('APPTILLORA_PrevisionFinPedidosXLineaProduccion').length)
    .toBeGreaterThan(2)
  await planner.openDetails(cardIn(planner.pending, 'A/2184-2'))
  await button(app.popup, 'Planificar').click()
  await (await planner.choose(ESTUCHADO, 'Salida auxiliar')).click()
  await expect(app.toasts).toContainText('El pedido se ha planificado correctamente')
})

test('costs that are to be stopped are told by name when nobody is there to answer', async ({
  page,
  app,
  erp,
}) => {
  const { region, openLine, openDetails } = await openPlanner({ page, app, erp })
  await openLine(ESTUCHADO)
  const card = cardIn(region('Salida norte'), 'A/5701-2')
  await openDetails(card)
  await button(app.popup, 'Iniciar costes de producción').click()
  await app.answer('Continuar')
  await expect(app.popup).toHaveCount(0)
  // The page comes last because that round leaves the planner, and the card would no longer be
  // there to open.
  for (const wayOut of ['the details', 'the page']) {
    const path = '/ComprobarSiTodosLosPalesYEnvasesDeLaLineaPedidoHanSidoReservadoAlPedido'
    // Holds the check that precedes the stop, so the user is gone by the time a question could be
    // asked.
    const release = erp.hold({ path, times: 1 })
    await openDetails(card)
    await button(app.popup, 'Detener costes de producción').click()
    await app.pressBack()
    await app.pressBack()
    await expect(app.popup).toHaveCount(0)
    if (wayOut === 'the page') await app.pressBack()
    release()
    // On the planner a toast is enough; once the page itself has been left, the message comes as a
    // dialog.
    const told = wayOut === 'the page' ? app.dialog : app.toasts
    await expect(told).toContainText('No se ha enviado: Detener costes de producción · A/5701-2')
  }
})

test('what a restart has cut short is told in words', async ({ page, app, erp }) => {
  const { tick, action } = await openPlanner({ page, app, erp })
  await tick('A/5703-1')
  await action('Proponer planificación').click()
  await action('Confirmar planificación').click()
  erp.hold({ path: PLANNING })
  await button(app.dialog, 'Confirmar').click()
  // The request must be on its way before the reload. Otherwise there would be nothing without a
  // reply to report.
  await expect.poll(() => erp.sent(PLANNING)).toHaveLength(1)
  // Of the texts, the menu has only its own at first.
  let release = () => {}
  // The executor runs at once, so `release` is already the real resolver when the route below is
  // set. Until it is called, the text files wait and the interrupted work has no words to be told
  // in.
  const texts = new Promise<void>(resolve => (release = resolve))
  await page.route(/\/es-ES-/, route => texts.then(() => route.fallback()))
  await page.reload()
  await expect(app.screen).toContainText('Planificador de producción')
  release()
  await expect(app.dialog).toContainText('Sin terminar')
  await expect(app.dialog).toContainText('Sin respuesta: A/5703-1')
})
