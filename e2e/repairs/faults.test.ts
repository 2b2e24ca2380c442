/*
 * Drives the writing actions of the repairs screens while requests fail, hang or come back late,
 * and compares what the ERP's data then hold with what the screen shows. Most cases are
 * descriptions handed to testFaults: prepare walks to the last button and returns its locator
 * unclicked, and retry and comeBack find a button to go on from once an attempt has gone wrong.
 * The small askTo functions are shared by those steps. Cases that need several actions or a
 * special order of replies are written out as tests with erp.fail, erp.hold or leaveHanging. Data
 * set through erp in prepare must be in place before the screen that reads them is opened.
 */
import type { Locator } from '@playwright/test'
import { expect, test, type Erp, type Scene } from '../fixtures'
import { button } from '../support/buttons'
import { testFaults } from '../support/faultTable'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import {
  ANDREU,
  card,
  chooseOption,
  consumedBy,
  fillNewRepair,
  HASSAN,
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
  async prepare({ app }) {
    await app.open(LIST)
    // The locator is returned without a click, which leaves the moment of sending to testFaults.
    // The same holds for the other prepare functions here.
    return button(card(app, 5601), 'Iniciar trayecto')
  },
  expectRecorded: ({ erp }) => expect(workingOn(erp, 5601)).toEqual([ANDREU]),
  // The button on the card has turned from starting to pausing, so the screen agrees with the one
  // worker recorded above.
  expectShown: ({ app }) => expect(button(card(app, 5601), 'Pausar trayecto')).toBeVisible(),
})

/**
 * Needs the list on the screen. It opens the card's menu and returns the entry that sends the
 * request, so it serves the first attempt, the retry and the return to the list alike.
 */
async function askToChangeRoute({ page, app }: Scene) {
  await button(card(app, 5601), 'Más opciones').click()
  return button(page.locator('.actions-modal.modal-in'), 'Cambiar trayecto')
}

testFaults('changing the route', {
  path: '/RegisterRouteChange',
  counts: { what: 'R/5601 · Cambiar trayecto' },
  async prepare(scene) {
    // Worker and state are written before the list is opened, so that the card is loaded as one
    // that is already travelling and its menu can offer the change of route.
    setStarted(scene.erp, 5601, ANDREU)
    parteOf(scene.erp, 5601).estado = 'trayecto'
    await scene.app.open(LIST)
    return askToChangeRoute(scene)
  },
  retry: askToChangeRoute,
  comeBack: scene => scene.app.open(LIST).then(() => askToChangeRoute(scene)),
  // The count is polled because the record may change a moment after the screen does. Exactly two
  // interventions are expected; a change that was recorded once more would make the list longer.
  expectRecorded: ({ erp }) => expect.poll(() => parteOf(erp, 5601).intervenciones).toHaveLength(2),
  expectShown: ({ app }) => expect(button(card(app, 5601), 'Pausar trayecto')).toBeVisible(),
})

/**
 * Pausing asks for a work position first. The button returned is the one that confirms the
 * position, not Pausar itself, and the request waits for it.
 */
async function askToPause({ app }: Scene) {
  await button(app.screen, 'Pausar').click()
  return markPosition(app)
}

testFaults('pausing the work', {
  path: '/RegisterPauseAction',
  async prepare(scene) {
    setStarted(scene.erp, 5603, ANDREU)
    await openDetails(scene.app, 5603)
    return askToPause(scene)
  },
  retry: askToPause,
  // Unlike retry, this stops at the first button of the path: Pausar is found on the reopened
  // details, but the question for the position is not opened yet.
  async comeBack({ app }) {
    await openDetails(app, 5603)
    return button(app.screen, 'Pausar')
  },
  // An empty list means that nobody is at work on the part, so the pause has closed the
  // intervention that setStarted gave to ANDREU.
  expectRecorded: ({ erp }) => expect(workingOn(erp, 5603)).toEqual([]),
  expectShown: ({ app }) => expect(button(app.screen, 'Reanudar')).toBeVisible(),
})

/**
 * Expects the article popup to be open already, from the details or from a card's menu. The search
 * alone selects the article, and waiting for the count of 1 makes sure that the selection is there
 * before the button is handed out.
 */
async function chooseStock({ app }: Scene) {
  await searchField(app.popup, 'Búsqueda de artículos').search('ACE')
  await expect(app.popup).toContainText('Artículos seleccionados (1)')
  return button(app.popup, 'Añadir selección')
}

testFaults('adding an article from a warehouse', {
  path: '/SaveArticles',
  counts: {
    what: '1 × Aceite hidráulico',
    // The line chosen before is removed first, which the app wants confirmed. Otherwise
    // chooseStock might not find the count of exactly 1 that it waits for.
    async enterAgain(scene) {
      await button(scene.app.popup, 'Eliminar').click()
      await scene.app.answer('Eliminar')
      return chooseStock(scene)
    },
    enterMore: ({ app }) => app.popup.getByLabel('Cantidad').fill('3'),
    // Only the difference is booked. One piece was recorded by the first attempt and the quantity
    // was then raised to 3, so the second line holds 3 - 1 = 2 and the first one stays at 1.
    expectMore: ({ erp }) => expect(consumedBy(erp, 5601)[1]).toEqual(['F1', 'ACE-H46', 2]),
    // Reaches the same popup by another way, through the menu of the card in the list instead of
    // the details, for the same part.
    async elsewhere(scene) {
      await scene.app.open(LIST)
      await chooseOption(scene.app, card(scene.app, 5601), 'Almacén')
      return chooseStock(scene)
    },
  },
  async prepare(scene) {
    setStarted(scene.erp, 5601)
    await openDetails(scene.app, 5601)
    await button(scene.app.screen, 'Almacenes').click()
    return chooseStock(scene)
  },
  // Index 0 is the line of the first attempt. What is entered afterwards is looked up at index 1
  // by expectMore.
  expectRecorded: ({ erp }) => expect(consumedBy(erp, 5601)[0]).toEqual(['F1', 'ACE-H46', 1]),
  expectShown: ({ app }) => expect(app.screen.locator('table', { hasText: 'ACE-H46' })).toBeAttached(),
})

// The first save is done by the ERP but its reply is lost, so the app cannot know about ACE. When
// ROD is added it asks, and "Ya está hecho" settles ACE alone: ROD still has to go out, and ACE
// must not go out again.
test('"already done" for an earlier article sends the lines that were entered since', async ({
  app,
  erp,
}) => {
  setStarted(erp, 5601)
  await app.open(LIST)
  async function add(article: string) {
    await chooseOption(app, card(app, 5601), 'Almacén')
    await searchField(app.popup, 'Búsqueda de artículos').search(article)
    await button(app.popup, 'Añadir selección').click()
  }
  // With afterWork the ERP books the article before the reply fails, and times: 1 lets the save of
  // the second article through undisturbed.
  erp.fail({ path: '/SaveArticles', afterWork: true, times: 1 })
  await add('ACE')
  await expect(app.toasts).toContainText('Compruebe la conexión')
  await app.pressBack()
  await add('ROD')
  await app.answer('Ya está hecho')

  await expect(app.screen).toContainText('Detalles del parte')
  // One line for each article, in the order in which they were added. A second ACE-H46 would mean
  // that the lost save had been repeated.
  expect(consumedBy(erp, 5601).map(([, codigo]) => codigo)).toEqual(['ACE-H46', 'ROD-6204'])
})

test('an article chosen anew before the first reply comes is not consumed unasked', async ({
  page,
  app,
  erp,
}) => {
  setStarted(erp, 5601)
  // The clock is installed before the app is opened, so that the page's timers run on it from the
  // start. The tests that use leaveHanging all do this.
  await page.clock.install()
  await app.open(LIST)
  async function choose() {
    await chooseOption(app, card(app, 5601), 'Almacén')
    return chooseStock({ page, app, erp })
  }
  // The first save is sent and stays without a reply until release is called. Everything up to
  // there happens while its outcome is open.
  const release = await leaveHanging({ page, app, erp }, { path: '/SaveArticles', times: 1 }, async () =>
    (await choose()).click(),
  )
  await app.pressBack()
  // Opening and cancelling the menu of another card passes only if the list can be used while the
  // save is still pending.
  await chooseOption(app, card(app, 5602), 'Cancelar')

  // The same article is selected again before the first reply is let in, and its button is pressed
  // only after "Registrado" has appeared. The second choice was thus made without knowing the
  // outcome, and the app has to ask instead of booking it.
  const add = await choose()
  release()
  await expect(app.toasts.getByText('Registrado')).toBeVisible()
  await add.click()
  await app.answer('Ya está hecho')
  // Still one line with quantity 1, because the answer was that the article is already there.
  expect(consumedBy(erp, 5601)).toEqual([['F1', 'ACE-H46', 1]])
})

// Two saves of the same article that differ in their description. The second is declared to be
// another one and overtakes the first, which then arrives late and has to be reported as late, not
// as a duplicate.
test('an article with another description is not told to be there twice', async ({ page, app, erp }) => {
  setStarted(erp, 5603)
  await page.clock.install()
  await openDetails(app, 5603)
  await button(app.screen, 'Artículos').click()
  await searchField(app.popup, 'Búsqueda de artículos').search('VARIOS')
  await app.popup.getByLabel('Precio').fill('10')
  // Only the description is filled in here. The price entered above is expected to stay in the
  // open popup for both saves.
  async function save(description: string) {
    await app.popup.getByLabel('Descripción').fill(description)
    await app.popup.getByRole('button', { name: 'Guardar artículo' }).click()
  }
  const release = await leaveHanging({ page, app, erp }, { path: '/SaveArticles', times: 1 }, () =>
    save('Bridas'),
  )
  await save('Tornillos')
  await app.answer('Es otro: enviar')
  await expect(app.toasts).toContainText('guardado correctamente')
  // The held save is let go only after the newer one has been confirmed, which is what makes it
  // the late one.
  release()
  await expect(app.dialog).toContainText('Ha llegado más tarde que lo último')
  await expect(app.dialog).toContainText('Bridas')
  // Tornillos stands first although Bridas was sent first: the held request did its work only when
  // it was released.
  expect(parteOf(erp, 5603).consumos.map(({ Observaciones }) => Observaciones)).toEqual([
    'Tornillos',
    'Bridas',
  ])
})

/**
 * A locator is looked up anew at each use, so this finds the row also after the table has been
 * drawn again.
 */
const correa = ({ app }: Scene) => app.screen.getByRole('row').filter({ hasText: 'COR-T10' })

/**
 * Needs the details of a part with this article. The filter on modal-in keeps to the sheet that is
 * open, and the new quantity is in the field before the button is returned.
 */
async function askToChangeQuantity(scene: Scene) {
  const sheet = scene.page.locator('.actions-modal.modal-in')
  await button(correa(scene), 'Editar cantidad').click()
  await sheet.getByRole('textbox').fill('3')
  return button(sheet, 'Confirmar')
}

testFaults('changing a quantity', {
  path: '/ModifyQuantityConsumedArticle',
  async prepare(scene) {
    await openDetails(scene.app, 5604)
    // The button for editing the quantity depends on this parameter, so it is set before
    // askToChangeQuantity looks for that button.
    await scene.app.setParams({ PermitirModificarCantidadArticulosConsumidosReparaciones: true })
    return askToChangeQuantity(scene)
  },
  retry: askToChangeQuantity,
  // 3 pieces on the part and 10 in stock make 13, the same sum that deleting the article leaves in
  // stock in the test below. A change that was booked wrongly would upset it.
  expectRecorded: ({ erp }) => expect(stockOf(erp, 'COR-T10')).toEqual([10]),
  expectShown: scene => expect(correa(scene).locator('.quantity')).toHaveText('3'),
})

async function askToDelete(scene: Scene) {
  await button(correa(scene), 'Borrar artículo').click()
  return button(scene.app.dialog, 'Eliminar')
}

testFaults('deleting an article', {
  path: '/DeleteArticle',
  prepare: scene => openDetails(scene.app, 5604).then(() => askToDelete(scene)),
  retry: askToDelete,
  // Coming back ends at the button in the row. The confirmation that askToDelete opens is left for
  // later.
  comeBack: scene => openDetails(scene.app, 5604).then(() => button(correa(scene), 'Borrar artículo')),
  // The consumed pieces are back in stock exactly once; a second return would bring the figure
  // above 13.
  expectRecorded: ({ erp }) => expect(stockOf(erp, 'COR-T10')).toEqual([13]),
  expectShown: scene => expect(correa(scene)).toBeHidden(),
})

async function askToValue({ app }: Scene) {
  await button(app.screen, 'Valorar').click()
  return button(app.dialog, 'Continuar')
}

testFaults('valuing a part', {
  path: '/GenerateRealHoursConsumptions',
  async prepare(scene) {
    // reverse works in place on the ERP's own list, before the details are read, so the valuing
    // has to succeed with the workers in this order too.
    parteOf(scene.erp, 5604).idsTrabajador.reverse()
    await openDetails(scene.app, 5604)
    return askToValue(scene)
  },
  retry: askToValue,
  comeBack: ({ app }) => openDetails(app, 5604).then(() => button(app.screen, 'Valorar')),
  // Valuing puts one MO-HORA line behind the article that was there. The whole list is compared,
  // so a second such line would fail the check.
  expectRecorded: ({ erp }) =>
    expect(consumedBy(erp, 5604).map(([, codigo]) => codigo)).toEqual(['COR-T10', 'MO-HORA']),
  expectShown: ({ page }) => expect(page.locator('td', { hasText: 'MO-HORA' })).toBeAttached(),
})

/**
 * Goes through the questions before the last one. After an earlier attempt with an unknown outcome
 * the app may first ask whether the part is there already; otherwise it starts with the question
 * about valued lines.
 */
async function askToFinish({ app }: Scene) {
  await button(app.screen, 'Finalizar y crear albarán').click()
  // Names match as parts of words and without regard to case, so without exact this would also
  // find the button "No valorados".
  const valued = app.dialog.getByRole('button', { name: 'Valorados', exact: true })
  const unconfirmed = app.dialog.getByRole('button', { name: 'No está: enviar' })
  // isVisible below does not wait, so one of the two buttons must have appeared before the branch
  // is taken. Both at once would fail here, since the expectation allows a single match.
  await expect(valued.or(unconfirmed)).toBeVisible()
  if (await unconfirmed.isVisible()) await unconfirmed.click()
  await valued.click()
  await expect(app.dialog).toContainText('creará un albarán')
  return button(app.dialog, 'Continuar')
}

/**
 * The list is opened first and its card awaited, so that the report lies above a loaded list to
 * which finishing can return. The page is addressed by the part's Id, 56_003, not by its number,
 * 5603.
 */
async function openReport({ app, erp }: Scene) {
  parteOf(erp, 5603).estado = 'valorado'
  await app.open(LIST)
  await expect(card(app, 5603)).toBeVisible()
  await app.open(`${LIST}/finishReport`, { workPartId: 56_003 })
}

testFaults('finishing a part', {
  path: '/FinishPart',
  findsItself: true,
  prepare: scene => openReport(scene).then(() => askToFinish(scene)),
  retry: askToFinish,
  comeBack: scene => openReport(scene).then(() => button(scene.app.screen, 'Finalizar y crear albarán')),
  // valorado: true is the trace of the answer "Valorados" given in askToFinish.
  expectRecorded: ({ erp }) => expect(parteOf(erp, 5603).albaran).toMatchObject({ valorado: true }),
  async expectShown({ app }) {
    // The other card must be seen first: on a list that is still empty, the check that 5603 is
    // hidden would pass without proving anything.
    await expect(card(app, 5601)).toBeVisible()
    await expect(card(app, 5603)).toBeHidden()
  },
})

// In both runs the finish is carried out by the ERP and then answered with 504. With true the part
// can be read but looks unfinished, with false reading it fails as well. Neither may lead to a
// second request without a question.
for (const isReadable of [false, true])
  test(`a finish whose outcome ${isReadable ? 'the part does not show' : 'cannot be read either'} is not sent again unasked`, async ({
    page,
    app,
    erp,
  }) => {
    const scene = { page, app, erp }
    await openReport(scene)
    const release = erp.hold({ path: '/FinishPart', afterWork: true, status: 504 })
    await (await askToFinish(scene)).click()
    // The request has to be with the ERP before its data are changed below, or the finish would
    // write over the change.
    await expect.poll(() => erp.sent('/FinishPart')).toHaveLength(1)
    if (isReadable) Object.assign(parteOf(erp, 5603), { estado: 'valorado', FechaFin: null })
    else erp.fail({ path: '/FetchWorkPartDetail', status: 500 })
    // The error is let out only now, when everything the app might read after it has been
    // prepared.
    release()
    await expect(app.toasts).toContainText('ha respondido con un error (504)')
    await button(app.screen, 'Finalizar y crear albarán').click()
    await app.answer('Ya está hecho')
    await expect(card(app, 5601)).toBeVisible()
    // Pressing the button again and answering that it is done has led back to the list without
    // another request.
    expect(erp.sent('/FinishPart')).toHaveLength(1)
  })

/**
 * Finds the repairs made during a test: their numbers lie above 5609, the first being 5610. The
 * serial number is translated to the Id of its machine and has to exist in the data for the
 * comparison to mean anything.
 */
const newRepairsOf = ({ datos }: Erp, serial: string) =>
  datos.partesReparacion.filter(
    ({ Numero, idMaquina }) =>
      Numero > 5609 && idMaquina === datos.numerosSerie.find(({ NumeroSerie }) => NumeroSerie === serial)?.Id,
  )

testFaults('creating a repair', {
  path: '/CreateOrderAndPartForClient',
  counts: {
    what: 'CE-20417',
    // What the first repair left in both fields is removed before another serial number is picked,
    // so that the second repair is for a different machine and can be counted apart.
    async enterMore({ app }) {
      await searchField(app.screen, 'Número de serie').press('Quitar')
      await searchField(app.screen, 'Artículo').press('Quitar')
      await searchField(app.screen, 'Número de serie').pick('FL-1202')
    },
    expectMore: ({ erp }) => expect(newRepairsOf(erp, 'FL-1202')).toHaveLength(1),
  },
  async prepare({ app }) {
    await app.open(LIST)
    await fillNewRepair(app)
    await searchField(app.screen, 'Número de serie').pick('CE-20417')
    return button(app.screen, 'Crear orden y parte')
  },
  // Exactly one: none would be a lost repair, and two would be one created again after a fault.
  expectRecorded: ({ erp }) => expect(newRepairsOf(erp, 'CE-20417')).toHaveLength(1),
  expectShown: ({ app }) => expect(app.screen.page().getByText('R/5610')).toBeAttached(),
})

async function askToTick({ app }: Scene) {
  await button(app.screen, 'Jornada').click()
  await button(app.screen, 'Tickar').click()
  return markPosition(app, 'Electricista')
}

testFaults('ticking', {
  path: '/RegisterTickAction',
  counts: { what: 'Tickaje en Electricista' },
  prepare: scene => scene.app.open(LIST).then(() => askToTick(scene)),
  retry: askToTick,
  // The positions are compared as a whole and in order, so a tick that was recorded twice would
  // show as a third entry.
  expectRecorded: ({ erp }) =>
    expect.poll(() => erp.datos.tickajes.map(({ idPuesto }) => idPuesto)).toEqual([56_001, 56_002]),
  expectShown: ({ app }) => expect(app.popup).toBeHidden(),
})

test('after a lost reply the end of the day, a start and a resume are not offered again', async ({
  app,
  erp,
}) => {
  // No times is given, so these paths keep losing their replies. The work is done each time, and
  // the screen can show the right buttons only by what the ERP holds. Pausing is not among them
  // and is answered normally.
  for (const path of ['/FinishLatestTickAction', '/StartPart', '/RegisterResumeAction'])
    erp.fail({ path, afterWork: true })
  async function atPosition(action: Locator) {
    await action.click()
    await (await markPosition(app)).click()
  }

  await app.open(LIST)
  await button(app.screen, 'Jornada').click()
  await button(app.screen, 'Finalizar día').click()
  await app.answer('Continuar')
  await expect(app.toasts).toContainText('Compruebe la conexión')
  await button(app.screen, 'Jornada').click()
  // Tickar shows that the menu is open. Only then does the absence of "Finalizar día" say
  // something.
  await expect(button(app.screen, 'Tickar')).toBeVisible()
  await expect(button(app.screen, 'Finalizar día')).toBeHidden()
  await button(app.screen, 'Jornada').click()

  await atPosition(button(card(app, 5603), 'Iniciar el parte'))
  // The card offers access to the part although the start was never confirmed by a reply.
  await button(card(app, 5603), 'Acceder al parte').click()
  await atPosition(button(app.screen, 'Pausar'))
  await atPosition(button(app.screen, 'Reanudar'))
  await expect(button(app.screen, 'Pausar')).toBeVisible()
  // After a start, a pause and a resume there is one open intervention, not one for each attempt.
  expect(workingOn(erp, 5603)).toEqual([ANDREU])
})

testFaults('ending an intervention', {
  path: '/IntervencionTrabajadorXParteProduccionFinalizar',
  async prepare({ app }) {
    await app.open('/repairs/repairsInterventions')
    // No part is chosen here: she works on a single one, which the page fills in by itself. The
    // wait for the preloader lets that happen before the button is returned.
    await searchField(app.screen, 'Trabajador').search('Irene Tormo')
    await expect(app.screen.locator('.worker-card')).toBeVisible()
    await expect(app.preloader).toBeHidden()
    return app.screen.getByRole('button', { name: 'Finalizar parte' })
  },
  // Two people were on the part, and only the intervention of the worker on the screen has ended.
  expectRecorded: ({ erp }) => expect(workingOn(erp, 5606)).toEqual([HASSAN]),
  expectShown: ({ app }) =>
    expect(app.screen.getByRole('button', { name: 'Finalizar parte' })).toBeDisabled(),
})

testFaults('starting an intervention', {
  path: '/IntervencionTrabajadorXParteProduccionIniciar',
  async prepare({ app }) {
    await app.open('/repairs/repairsInterventions')
    await searchField(app.screen, 'Trabajador').search('Quim Ribelles')
    await expect(app.screen.locator('.worker-card')).toBeVisible()
    await expect(app.preloader).toBeHidden()
    await searchField(app.screen, 'Búsqueda de parte de reparación').search('5603')
    // The button becomes usable once both worker and part are known, so this waits for the part
    // that was searched for.
    await expect(app.screen.getByRole('button', { name: 'Iniciar parte' })).toBeEnabled()
    return app.screen.getByRole('button', { name: 'Iniciar parte' })
  },
  expectRecorded: ({ erp }) => expect(workingOn(erp, 5603)).toEqual([QUIM]),
  expectShown: ({ app }) => expect(app.screen.getByRole('button', { name: 'Iniciar parte' })).toBeDisabled(),
})

test('an observation whose save hangs is free again after ten seconds', async ({ page, app, erp }) => {
  await page.clock.install()
  setStarted(erp, 5603)
  await openDetails(app, 5603)
  const field = app.screen.getByLabel('Observaciones del parte')
  async function save(text: string) {
    await field.fill(text)
    await button(app.screen, 'Confirmar').click()
    await app.answer('Continuar')
  }
  // Only the first save is held; the second one, sent while the first is pending, gets its reply
  // at once.
  const release = erp.hold({ path: '/ModifyPartObservations', times: 1 })
  await save('Eje roto')
  await expect.poll(() => erp.sent('/ModifyPartObservations')).toHaveLength(1)
  await page.clock.fastForward(10_000)
  await expect(app.toasts).toContainText('Sigue en curso: R/5603 · Observaciones del parte')

  await field.fill('Eje y correa rotos')
  await button(app.screen, 'Confirmar').click()
  // An additional question comes before the usual one because the first save is still open, which
  // is why save cannot be used here.
  await app.answer('Enviar de todos modos')
  await app.answer('Continuar')
  await expect.poll(() => parteOf(erp, 5603).observacionesParte).toBe('Eje y correa rotos')
  // The older text is let through after the newer one has been stored. The app cannot tell which
  // of them stands now and asks the user to check.
  release()
  await expect(app.dialog).toContainText('Compruebe los datos')
})
