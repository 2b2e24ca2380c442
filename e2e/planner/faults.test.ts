import { expect } from '../fixtures'
import { testFaults, type Scene } from '../support/faultTable'
import { button, cardIn, ESTUCHADO, openPlanner, palletsOf, plannedAt, plannerPage } from './plannerPage'

async function upToPlanning(scene: Scene) {
  const planner = plannerPage(scene)
  await planner.openDetails(cardIn(planner.pending, 'A/5703-1'))
  await button(scene.app.popup, 'Planificar').click()
  await planner.setPallets(2)
  return planner.choose(ESTUCHADO, 'Salida auxiliar')
}

testFaults('planning pallets', {
  path: '/PlanificarPedidoEnPuntoPaletizado',
  refreshMs: 60_000,
  noReplyText: 'El pedido no ha podido ser planificado',
  prepare: scene => openPlanner(scene).then(() => upToPlanning(scene)),
  // A refusal leaves the popup open; without a reply all close.
  retry: scene =>
    scene.erp.sent('/PlanificarPedidoEnPuntoPaletizado').length > 2 ? upToPlanning(scene) : Promise.resolve(),
  expectRecorded: ({ erp }) => expect(plannedAt(erp, 57031)).toEqual({ 573: 2 }),
  async expectShown(scene) {
    await expect(scene.app.popup).toHaveCount(0)
    await expect(palletsOf(cardIn(plannerPage(scene).pending, 'A/5703-1'))).toHaveText('3')
  },
})

async function upToDistributing(scene: Scene) {
  const planner = plannerPage(scene)
  await planner.openDetails(cardIn(planner.region('Salida norte'), 'A/5701-2'))
  await button(scene.app.popup, 'Distribuir pedido').click()
  await planner.setPallets(1)
  return planner.choose('Calibrador cítricos grande', 'Salida de granel')
}

testFaults('distributing a planned order', {
  path: '/DistribuirPedidoPlanificado',
  noReplyText: 'No se ha podido distribuir el pedido',
  async prepare(scene) {
    await (await openPlanner(scene)).openLine(ESTUCHADO)
    return upToDistributing(scene)
  },
  retry: upToDistributing,
  expectRecorded: ({ erp }) => expect(plannedAt(erp, 57012)).toEqual({ 571: 3, 13: 1 }),
  async expectShown(scene) {
    await expect(scene.app.popup).toHaveCount(0)
    await expect(palletsOf(cardIn(plannerPage(scene).region('Salida norte'), 'A/5701-2'))).toHaveText('3')
  },
})

async function upToStartingCosts(scene: Scene) {
  await button(scene.app.popup, 'Iniciar costes de producción').click()
  return button(scene.app.dialog, 'Aceptar')
}

testFaults('starting the costs of an order', {
  path: '/IniciarCostesPedido',
  noReplyText: 'No se han podido iniciar los costes del pedido',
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
