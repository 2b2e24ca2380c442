import { expect, test } from '../fixtures'
import { testFaults, type Scene } from '../support/faultTable'
import { searchField } from '../support/searchField'
import {
  ANDREU,
  button,
  card,
  consumedBy,
  fillNewRepair,
  LIST,
  markPosition,
  openDetails,
  parteOf,
  QUIM,
  setStarted,
  stockOf,
  workingOn,
} from './repairs'

testFaults('starting the travel', {
  path: '/StartRoute',
  noReplyText: 'No se ha podido iniciar el trayecto',
  async prepare({ app }) {
    await app.open(LIST)
    return button(card(app, 5601), 'Iniciar trayecto')
  },
  expectRecorded: ({ erp }) => expect(workingOn(erp, 5601)).toEqual([ANDREU]),
  expectShown: ({ app }) => expect(button(card(app, 5601), 'Pausar trayecto')).toBeVisible(),
})

async function askToPause({ app }: Scene) {
  await button(app.screen, 'Pausar').click()
  return markPosition(app)
}

testFaults('pausing the work', {
  path: '/RegisterPauseAction',
  noReplyText: 'No se ha podido pausar el parte',
  async prepare(scene) {
    setStarted(scene.erp, 5603, ANDREU)
    await openDetails(scene.app, 5603)
    return askToPause(scene)
  },
  retry: askToPause,
  async comeBack({ app }) {
    await openDetails(app, 5603)
    return button(app.screen, 'Pausar')
  },
  expectRecorded: ({ erp }) => expect(workingOn(erp, 5603)).toEqual([]),
  expectShown: ({ app }) => expect(button(app.screen, 'Reanudar')).toBeVisible(),
})

testFaults('adding an article from a warehouse', {
  path: '/SaveArticles',
  noReplyText: 'No se ha podido añadir artículos al parte',
  afterLostReply: 'asks',
  async prepare({ app, erp }) {
    setStarted(erp, 5601)
    await openDetails(app, 5601)
    await button(app.screen, 'Almacenes').click()
    await searchField(app.popup, 'Búsqueda de artículos').search('ACE')
    await expect(app.popup).toContainText('Artículos seleccionados (1)')
    return button(app.popup, 'Añadir selección')
  },
  expectRecorded({ erp }) {
    expect(consumedBy(erp, 5601)).toEqual([['F1', 'ACE-H46', 1]])
    expect(stockOf(erp, 'ACE-H46')).toEqual([17.5])
  },
  expectShown: ({ app }) => expect(app.screen.locator('table', { hasText: 'ACE-H46' })).toBeAttached(),
})

async function askToFinish({ app }: Scene) {
  await button(app.screen, 'Finalizar y crear albarán').click()
  await app.dialog.getByRole('button', { name: 'VALORADOS', exact: true }).click()
  await expect(app.dialog).toContainText('creará un albarán')
  return button(app.dialog, 'Aceptar')
}

async function openReport({ app, erp }: Scene) {
  parteOf(erp, 5603).estado = 'valorado'
  await app.open(LIST)
  await expect(card(app, 5603)).toBeVisible()
  await app.open(`${LIST}/finishReport`, { workPartId: 56_003 })
}

testFaults('finishing a part', {
  path: '/FinishPart',
  noReplyText: 'No se ha podido finalizar el parte',
  prepare: scene => openReport(scene).then(() => askToFinish(scene)),
  retry: askToFinish,
  comeBack: scene => openReport(scene).then(() => button(scene.app.screen, 'Finalizar y crear albarán')),
  expectRecorded: ({ erp }) => expect(parteOf(erp, 5603).albaran).toMatchObject({ valorado: true }),
  async expectShown({ app }) {
    await expect(card(app, 5601)).toBeVisible()
    await expect(card(app, 5603)).toBeHidden()
  },
})

test('a finish whose outcome cannot be read either is not sent again unasked', async ({ page, app, erp }) => {
  const scene = { page, app, erp }
  await openReport(scene)
  erp.fail({ path: '/FinishPart', afterWork: true })
  erp.fail({ path: '/FetchWorkPartDetail', status: 500 })
  await (await askToFinish(scene)).click()
  await expect(app.toasts).toContainText('No se ha podido finalizar el parte')
  await (await askToFinish(scene)).click()
  await app.answer('Ya está hecho')
  await expect(card(app, 5601)).toBeVisible()
  expect(erp.sent('/FinishPart')).toHaveLength(1)
})

testFaults('creating a repair', {
  path: '/CreateOrderAndPartForClient',
  noReplyText: 'No se ha podido crear orden y parte',
  afterLostReply: 'asks',
  async prepare({ app }) {
    await app.open(LIST)
    await fillNewRepair(app)
    await searchField(app.screen, 'Número de serie').pick('CE-20417')
    return button(app.screen, 'Crear orden y parte')
  },
  expectRecorded: ({ erp }) =>
    expect(erp.datos.partesReparacion.filter(({ Numero }) => Numero > 5609)).toHaveLength(1),
  expectShown: ({ app }) => expect(app.screen.page().getByText('R/5610')).toBeAttached(),
})

async function askToTick({ app }: Scene) {
  await button(app.screen, 'Jornada').click()
  await button(app.screen, 'Tickar').click()
  return markPosition(app, 'Electricista')
}

testFaults('ticking', {
  path: '/RegisterTickAction',
  noReplyText: 'No se ha podido registrar el tickaje',
  afterLostReply: 'asks',
  prepare: scene => scene.app.open(LIST).then(() => askToTick(scene)),
  retry: askToTick,
  expectRecorded: ({ erp }) =>
    expect.poll(() => erp.datos.tickajes.map(({ idPuesto }) => idPuesto)).toEqual([56_001, 56_002]),
  expectShown: ({ app }) => expect(app.popup).toBeHidden(),
})

testFaults('starting an intervention', {
  path: '/IntervencionTrabajadorXParteProduccionIniciar',
  noReplyText: 'Ocurrió un error al iniciar el parte de reparación',
  async prepare({ app }) {
    await app.open('/repairs/repairsInterventions')
    await searchField(app.screen, 'Trabajador').search('Quim Ribelles')
    await expect(app.screen.locator('.worker-card')).toBeVisible()
    await expect(app.preloader).toBeHidden()
    await searchField(app.screen, 'Búsqueda de parte de reparación').search('5603')
    await expect(button(app.screen, 'INICIAR PARTE')).toBeEnabled()
    return button(app.screen, 'INICIAR PARTE')
  },
  expectRecorded: ({ erp }) => expect(workingOn(erp, 5603)).toEqual([QUIM]),
  expectShown: ({ app }) => expect(button(app.screen, 'INICIAR PARTE')).toBeDisabled(),
})
