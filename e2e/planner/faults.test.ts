/*
 * Puts the planner's writes through faults on the way to the ERP and checks both what the ERP
 * holds and what the screen shows. The upTo functions walk to the last button and return it
 * unpressed, so that one path can serve a first attempt and a later one. The calls to testFaults
 * hand over such a path with the two checks. The tests written out in full deal with timing: work
 * done after an error, requests that hang, and replies that arrive when another view is open.
 */
import { planificacionEn, planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test, type Scene } from '../fixtures'
import { leaveHanging } from '../support/leaveHanging'
import { button } from '../support/buttons'
import { testFaults } from '../support/faultTable'
import { searchField } from '../support/searchField'
import {
  CALIBRADOR,
  cardIn,
  ESTUCHADO,
  openPlanner,
  palletsOf,
  plannedAt,
  PLANNER,
  plannerPage,
} from './plannerPage'

/**
 * Expects the planner to be open already, so it can be walked again without a reload. It enters
 * two of the order line's five pallets.
 */
async function upToPlanning(scene: Scene) {
  const planner = plannerPage(scene)
  await planner.openDetails(cardIn(planner.pending, 'A/5703-1'))
  await button(scene.app.popup, 'Planificar').click()
  await planner.setPallets(2)
  return planner.choose(ESTUCHADO, 'Salida auxiliar')
}

testFaults('planning pallets', {
  slowToo: true,
  path: '/PlanificarPedidoEnPuntoPaletizado',
  findsItself: true,
  refreshMs: 60_000,
  counts: {
    what: 'A/5703-1 · Palés: 2',
    shownByReload: true,
    // The refresh comes first, so that the pending cards are asked for again before the form is
    // filled a second time.
    async enterAgain(scene) {
      await plannerPage(scene).action('Refrescar').click()
      return upToPlanning(scene)
    },
  },
  prepare: scene => openPlanner(scene).then(() => upToPlanning(scene)),
  // The whole object is compared, so a request carried out twice would fail, whether it added to
  // the two pallets or planned more elsewhere. Two of five leave the 3 that the card has to show.
  expectRecorded: ({ erp }) => expect(plannedAt(erp, 57031)).toEqual({ 573: 2 }),
  async expectShown(scene) {
    await expect(scene.app.popup).toHaveCount(0)
    await expect(palletsOf(cardIn(plannerPage(scene).pending, 'A/5703-1'))).toHaveText('3')
  },
})

/**
 * Looks for the card in the region 'Salida norte', so the line has to be open; both callers open
 * ESTUCHADO first.
 */
async function upToDistributing(scene: Scene) {
  const planner = plannerPage(scene)
  await planner.openDetails(cardIn(planner.region('Salida norte'), 'A/5701-2'))
  await button(scene.app.popup, 'Distribuir pedido').click()
  await planner.setPallets(1)
  return planner.choose(CALIBRADOR, 'Salida de granel')
}

testFaults('distributing a planned order', {
  path: '/DistribuirPedidoPlanificado',
  findsItself: true,
  counts: { what: 'A/5701-2 · Palés: 1', shownByReload: true },
  async prepare(scene) {
    await (await openPlanner(scene)).openLine(ESTUCHADO)
    return upToDistributing(scene)
  },
  expectRecorded: ({ erp }) => expect(plannedAt(erp, 57012)).toEqual({ 571: 3, 13: 1 }),
  async expectShown(scene) {
    await expect(scene.app.popup).toHaveCount(0)
    await expect(palletsOf(cardIn(plannerPage(scene).region('Salida norte'), 'A/5701-2'))).toHaveText('3')
  },
})

test('what is distributed only after the gateway has given up shows at the next tap, and is not sent again', async ({
  page,
  app,
  erp,
}) => {
  const path = '/DistribuirPedidoPlanificado'
  const planner = await openPlanner({ page, app, erp })
  await planner.openLine(ESTUCHADO)
  const confirm = await upToDistributing({ page, app, erp })
  erp.fail({ path, status: 504, times: 1 })
  await confirm.click()
  await expect(app.toasts).toContainText('ha respondido con un error')
  await planner.settled()

  // Does the work in the ERP's data after the 504: 571 goes from four pallets to three and 13 gets
  // one. The planner has settled before this, so it is the next tap that has to find the change.
  planificacionEn(erp.datos, 571, 57012)!.CantidadPalet--
  planificar(erp.datos, 13, 57012, 1)
  await confirm.click()
  await expect(app.popup).toHaveCount(0)
  await expect(palletsOf(cardIn(planner.region('Salida norte'), 'A/5701-2'))).toHaveText('3')
  // The request answered with 504 is the one counted. A second would mean that the tap had sent
  // the work again instead of finding it done.
  expect(erp.sent(path)).toHaveLength(1)
})

async function upToStartingCosts(scene: Scene) {
  await button(scene.app.popup, 'Iniciar costes de producción').click()
  return button(scene.app.dialog, 'Continuar')
}

testFaults('starting the costs of an order', {
  path: '/IniciarCostesPedido',
  async prepare(scene) {
    const planner = await openPlanner(scene)
    await planner.openLine(ESTUCHADO)
    await planner.openDetails(cardIn(planner.region('Salida norte'), 'A/5701-2'))
    return upToStartingCosts(scene)
  },
  retry: upToStartingCosts,
  expectRecorded: ({ erp }) => expect(erp.datos.costes.filter(({ Id }) => Id === 57012057)).toHaveLength(1),
  expectShown: ({ app }) =>
    expect(
      app.toasts.getByText('Se han iniciado').or(app.popup.getByText('Iniciados')).first(),
    ).toBeVisible(),
})

/**
 * Serves the first attempt and the retry. The count reads the screen as it stands, without
 * waiting; if a proposal is there, ticking and proposing are skipped.
 */
async function upToConfirming(scene: Scene) {
  const planner = plannerPage(scene)
  // What was not sent stays proposed.
  if (!(await scene.app.screen.getByText('Pendiente planificar:').count())) {
    await planner.tick('A/5703-1')
    await planner.action('Proponer planificación').click()
  }
  await planner.action('Confirmar planificación').click()
  return button(scene.app.dialog, 'Confirmar')
}

testFaults('confirming a proposal', {
  path: '/PlanificarPedidoEnPuntoPaletizado',
  findsItself: true,
  prepare: scene => openPlanner(scene).then(() => upToConfirming(scene)),
  retry: upToConfirming,
  // Ends at the action itself, not at the dialog's button as retry does, and makes no new
  // proposal.
  comeBack: async scene => (await openPlanner(scene)).action('Confirmar planificación'),
  // Which point was proposed is not checked, but all five pallets must be at a single one.
  expectRecorded: ({ erp }) => expect(Object.values(plannedAt(erp, 57031))).toEqual([5]),
  async expectShown(scene) {
    await expect(scene.app.screen.getByText('Pendiente planificar:')).toHaveCount(0)
    await expect(plannerPage(scene).pending.getByRole('article')).toHaveText([/5703-2/, /5703-3/])
  },
})

const assigned = ({ erp }: Scene) =>
  erp.datos.asignaciones.flatMap(fila =>
    fila.idLineaPedido === 57041 ? `${fila.pales}@${fila.idLinea}` : [],
  )

/**
 * An open popup is taken to be the details of this order, so a retry goes on from there. Otherwise
 * the card is looked up again, and the first is used because a distributed order line has two.
 */
async function openAssigned(scene: Scene, operation: string) {
  const planner = plannerPage(scene)
  if (!(await scene.app.popup.count())) {
    await planner.tab('Con orden').click()
    await planner.openDetails(cardIn(planner.pending, 'A/5704-1').first())
  }
  await button(scene.app.popup, operation).click()
  return planner
}

async function upToReleasing(scene: Scene) {
  await openAssigned(scene, 'Liberar palés pendientes')
  return button(scene.app.dialog, 'Continuar')
}

testFaults('releasing pending pallets', {
  path: '/LiberarPalesPendientes',
  prepare: scene => openPlanner(scene).then(() => upToReleasing(scene)),
  retry: upToReleasing,
  expectRecorded: scene => expect(assigned(scene)).toEqual([]),
  async expectShown(scene) {
    await expect(scene.app.popup).toHaveCount(0)
    await expect(plannerPage(scene).tab('Sin orden')).toContainText('4')
  },
})

async function upToDistributingPending(scene: Scene) {
  const planner = await openAssigned(scene, 'Distribuir pedido')
  await planner.setPallets(1)
  return planner.choose(CALIBRADOR)
}

testFaults('distributing a pending order', {
  path: '/DistribuirPlanificacionXLineasProduccion',
  findsItself: true,
  counts: { what: 'A/5704-1 · Palés: 1', shownByReload: true },
  prepare: scene => openPlanner(scene).then(() => upToDistributingPending(scene)),
  expectRecorded: scene => expect(assigned(scene)).toEqual(['4@57', '1@1']),
  async expectShown(scene) {
    await expect(scene.app.popup).toHaveCount(0)
    await expect(palletsOf(cardIn(plannerPage(scene).pending, 'A/5704-1'))).toHaveText(['4', '1'])
  },
})

async function upToCreatingStop({ page, app, erp }: Scene) {
  const planner = plannerPage({ page, app, erp })
  await button(planner.region(ESTUCHADO), 'Ver más opciones de la línea').click()
  await button(app.popup, 'Gestionar paradas de la línea').click()
  return upToNewStop({ page, app, erp })
}

/**
 * Kept apart from the walk above because entering the form again starts from the list of stops,
 * which is still open.
 */
async function upToNewStop({ app }: Scene) {
  await button(app.popup, 'Añadir').click()
  return app.popup.getByRole('button', { name: /^Crear parada/ })
}

testFaults('creating a stop', {
  path: '/SaveProductionLineStop',
  async prepare(scene) {
    // Without stops of its own, the line must end with exactly one, which proves a single
    // creation.
    scene.erp.datos.paradas = scene.erp.datos.paradas.filter(({ idLinea }) => idLinea !== 57)
    await openPlanner(scene)
    return upToCreatingStop(scene)
  },
  // Unlike prepare, this leaves the stored stops alone: one already recorded has to be there on
  // the return.
  comeBack: scene => openPlanner(scene).then(() => upToCreatingStop(scene)),
  counts: {
    what: 'Parada desde',
    async enterAgain(scene) {
      await plannerPage(scene).close('Crear parada')
      return upToNewStop(scene)
    },
  },
  expectRecorded: ({ erp }) =>
    expect(erp.datos.paradas.filter(({ idLinea }) => idLinea === 57)).toHaveLength(1),
  // The form of the next one may cover the list.
  expectShown: ({ page }) =>
    expect(page.locator('.popup.modal-in').getByRole('article', { includeHidden: true })).toHaveCount(1),
})

test('a proposal or a refresh that hangs for good leaves the actions free', async ({ page, app, erp }) => {
  await page.clock.install()
  const planner = await openPlanner({ page, app, erp })
  await planner.tick('A/5703-1')
  const propose = planner.action('Proponer planificación')
  await leaveHanging({ page, app, erp }, { path: '/ProponerPlanificaciones' }, () => propose.click())
  await expect(propose).toBeEnabled()

  erp.hold({ path: '/PlanificacionesPendientes', times: 1 })
  await planner.action('Refrescar').click()
  // Seeing the button disabled first proves that the refresh holds it; without this, the checks
  // after it could pass for nothing.
  await expect(propose).toBeDisabled()
  // After a minute with no reply the refresh has to be given up. The clock jumps, so the test does
  // not wait that long.
  await page.clock.fastForward(60_000)
  await expect(planner.action('Refrescar')).toBeEnabled()

  // Nor does the next visit wait for it.
  erp.hold({ path: '/PlanificacionesPendientes', times: 1 })
  await planner.action('Refrescar').click()
  await app.pressBack()
  await app.open(PLANNER)
  await planner.settled()
  await expect(planner.action('Refrescar')).toBeEnabled()
})

test('a late reply to a stop of one line never brings its stops under another', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  erp.datos.paradas = []
  const planner = await openPlanner({ page, app, erp })
  async function openStops(line: string) {
    await button(planner.region(line), 'Ver más opciones de la línea').click()
    await button(app.popup, 'Gestionar paradas de la línea').click()
    await expect(app.popup).toContainText('No hay paradas')
  }

  await openStops(ESTUCHADO)
  await button(app.popup, 'Añadir').click()
  const release = await leaveHanging({ page, app, erp }, { path: '/SaveProductionLineStop' }, () =>
    app.popup.getByRole('button', { name: /^Crear parada/ }).click(),
  )
  for (const title of ['Crear parada', 'Gestionar paradas', 'Detalles de la línea'])
    await planner.close(title)
  await openStops(CALIBRADOR)
  release()
  // The toast shows that the late reply has arrived. Checked before it, the empty list would prove
  // nothing.
  await expect(app.toasts).toContainText('Registrado: Parada desde')
  await expect(app.popup).toContainText('No hay paradas')
  expect(erp.datos.paradas).toMatchObject([{ idLinea: 57 }])
})

test('a priority shows what the ERP holds after a refusal, a lost reply and a late one', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const planner = await openPlanner({ page, app, erp })
  const path = '/SaveProductionPriorityEntity'
  const chip = app.popup.getByRole('listitem').filter({ hasText: 'Francia' }).getByRole('button')
  const change = (priority: string) => chip.click().then(() => planner.answerPrompt(priority))
  async function openCountries() {
    await button(app.popup, 'Gestión de prioridades').click()
    await searchField(app.popup, 'Tipo de entidad').search('País')
    await expect(chip).toHaveText('20')
  }

  await button(planner.region('Criterios de planificación'), 'Configuración').click()
  await openCountries()
  const release = await leaveHanging({ page, app, erp }, { path }, () => change('30'))
  await planner.close('Gestión de prioridades')
  // With the reply still hanging, the reopened list has to show 20, which openCountries waits for;
  // 30 follows after the release.
  await openCountries()
  release()
  await expect(chip).toHaveText('30')

  erp.fail({ path, refusal: 'Está bloqueada.', times: 1 })
  await change('40')
  await expect(app.toasts).toContainText('Está bloqueada.')
  await expect(chip).toHaveText('30')
  // The change to 50 is made but its reply is lost, so the chip has to show the stored value, not
  // go back to 30.
  erp.fail({ path, afterWork: true })
  await change('50')
  await expect(chip).toHaveText('50')
})
