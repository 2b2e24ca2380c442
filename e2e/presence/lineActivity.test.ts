/*
 * Drives the screen where the workers of a production line are clocked, against a simulated ERP
 * whose records are open to the tests. A typical test opens the line, ticks workers, adds records
 * behind the screen's back or holds, refuses or loses a reply, then taps. It then compares what
 * the screen shows with what the ERP recorded, mostly through placesOf and clockingsOf. Order
 * matters throughout: a hold or fault has to be set before the tap whose request it should catch,
 * and records pushed after line.open() are ones the screen has not read yet. The last three blocks
 * hand their steps to testFaults, which runs them under its own faults.
 */
import { enHoraLocal, haceMinutos, hoyHaceMinutos } from '@tillora/demo-erp/packing/fechas'
import { trabajadoresEnLinea } from '@tillora/demo-erp/packing/personal'
import type { Locator } from '@playwright/test'
import dayjs from 'dayjs'
import { expect, test, type Scene } from '../fixtures'
import { expectAlert } from '../support/expectAlert'
import { testFaults } from '../support/faultTable'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import { tapWheel } from '../support/tapWheel'
import { clockingsOf, fillLineChange, linePage, placesOf } from './presencePages'

// Follows one worker through the queue, the toilet and back, and then ends the activity for a
// selection that is partly hidden by a filter. The later steps rest on the earlier ones: the leave
// has to be over before the ticks for the end are set.
test('a worker leaves and returns, and then the activity ends for the ticked workers and nobody else', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  const [outside, queue] = ['Trabajadores En Aseos', 'Trabajadores en cola'].map(name =>
    page.getByRole('region', { name }),
  )
  // The first read of both lists is refused with a text that says there is no data. For the screen
  // this has to mean an empty list, hence the check further down that no toast speaks of a failed
  // read.
  const lists = ['/ObtenerTrabajadoresFueraDeLinea', '/ObtenerTrabajadoresEnColaParaSalidaDeLinea']
  for (const path of lists) erp.fail({ path, refusal: 'No hay datos.', times: 1 })
  await line.open()
  await expect(line.selectedCount).toHaveText('6')
  await expect(line.row('Andrei').getByRole('img', { name: 'Incidencia' })).toBeVisible()
  await expect(line.row('Carmen').locator('img')).toBeVisible()
  // Unticking an activity takes its workers out of the selection: of six ticked, three are on
  // Etiquetado, so three remain. Ticking it again brings them back.
  await page.getByRole('checkbox', { name: 'Etiquetado' }).uncheck()
  await expect(line.selectedCount).toHaveText('3')
  await page.getByRole('checkbox', { name: 'Etiquetado' }).check()
  expect(await app.toasts.textContent()).not.toContain('No es posible obtener')

  await line.tickOnly('Carmen')
  await line.button('Aseo').click()
  await expect(queue!.getByRole('listitem')).toBeInViewport()
  await expect(line.selectedCount).toHaveText('0')
  await queue!.getByRole('button', { name: 'Número de aseo' }).click()
  await app.dialog.getByRole('textbox').fill('2')
  // Held so that the preloader stays up long enough to be seen. The hold has to come before the
  // answer in the dialog, which is what sends the request.
  const releaseNumber = erp.hold({ path: '/PeticionesSalidaAseos', times: 1 })
  await app.answer()
  await expect(app.preloader).toBeVisible() // Until then the next tap would be refused.
  releaseNumber()
  await expect.poll(() => erp.datos.salidasAseo).toMatchObject([{ NumeroAseo: '2' }])
  // While the list of workers is held, the counter 1 / 2 and the empty queue have to appear
  // without it. The icon on the worker's row is asserted after the release, because it comes with
  // that list.
  const release = erp.hold({ path: '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha', times: 1 })
  await queue!.getByRole('button', { name: 'Autorizar salida' }).click()
  await expect(app.screen).toContainText('1 / 2')
  await expect(queue!.getByRole('listitem')).toHaveCount(0)
  release()
  await expect(line.row('Carmen').getByRole('img', { name: 'En el aseo' })).toBeVisible()
  // The refusal counts for one request, so the first tap gets it and the same button, tapped
  // again, ends the leave. This shows that a refusal leaves the button usable.
  erp.fail({ path: '/RevocarSalidaDeTrabajadorDeLineaParaAseos', refusal: 'Aún no ha vuelto', times: 1 })
  await outside!.getByRole('button', { name: 'Finalizar salida' }).click()
  await expect(app.toasts).toContainText('Aún no ha vuelto')
  await outside!.getByRole('button', { name: 'Finalizar salida' }).click()
  await expect(line.row('Carmen').getByRole('img', { name: 'En el aseo' })).toBeHidden()
  await expect(app.toasts).not.toContainText('Aún no ha vuelto') // Else it looks like the second answer.
  await line.tickOnly('Carmen')

  await app.scan('54008')
  await expect(app.toasts).toContainText('54008. Nadie de esta línea tiene este número.')
  // Counts photo requests before and after the scan. The card's picture has to show with the count
  // unchanged, so it comes from what was loaded with the line.
  const photosAskedFor = () => erp.sent('/ObtenerFotosPerfilSujetos').length
  const asked = photosAskedFor()
  await app.scan('54001')
  await expect(app.popup).toContainText('Carmen Soler')
  await expect(app.popup.locator('.worker-card img')).toBeVisible()
  expect(photosAskedFor()).toBe(asked)
  await app.pressBack()
  const filter = page.getByRole('textbox', { name: 'Filtrar trabajadores' })
  await filter.fill('zzz')
  await expect(app.screen).toContainText('Ningún trabajador coincide')
  // The ticked worker does not match this filter, so the screen has to say that one selected
  // worker is hidden.
  await filter.fill('ribes')
  await expect(app.screen).toContainText('Seleccionados que el filtro oculta: 1')
  // Ticks the one worker who is visible and leaves the hidden tick alone. The end therefore
  // applies to two people, 54_001 and 54_004, and the other three keep their places in the check
  // below.
  await page.getByRole('checkbox', { name: 'Seleccionar Todos' }).check()
  await line.button('FIN ACTIVIDAD').click()
  await expect(app.toasts).toContainText('ha finalizado correctamente')
  expect(placesOf(erp, 54_001, 54_002, 54_003, 54_004, 54_005)).toEqual([
    '',
    'EMB 54',
    'ETI 54',
    '',
    'EMB 54',
  ])
  // With those of a whole line it would take half a minute on a weak connection.
  expect(JSON.stringify(erp.sent('/Marcajes'))).not.toContain('data:image')
})

test('a card waits for a line, and opens also who has just come to it', async ({ page, app, erp }) => {
  await app.open('/production/productionLines/productiveActivityLine')
  await app.scan('54001')
  await expect(app.toasts).toContainText('54001. Elija una línea')
  await searchField(page, 'Línea de producción').search('L54')
  await expect(linePage({ page, app, erp }).rows).toHaveCount(6)
  // The last clocking of a worker on the line serves as a template: it already has the right
  // activity and line, so that only the Id, the worker and the time need replacing.
  const [packing] = clockingsOf(erp, 54_001).slice(-1)
  // Pushed after the six rows were read, so the popup for this card cannot come from the rows on
  // the screen.
  erp.datos.marcajes.push({ ...packing!, Id: 54_008, idTrabajador: 54_008, FechaHora: haceMinutos(1) })
  await app.scan('54008')
  await expect(app.popup).toContainText('Karim Haddad')
})

test('a toilet’s number shows, also when the queue has been read again meanwhile', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  // A leave that has been asked for but has no number yet. Both workers share these fields and
  // differ in Id and idTrabajador.
  const asking = { idLinea: 54, estado: 'pedida', NumeroAseo: '' } as const
  erp.datos.salidasAseo.push({ Id: 1, idTrabajador: 54_001, ...asking })
  await line.open()
  const queue = page.getByRole('region', { name: 'Trabajadores en cola' }).getByRole('listitem')
  await expect(queue).toHaveCount(1)
  // The order makes the overlap: the new read of the queue is held, the dialog is opened from the
  // old entry, a second worker joins, and then the queue is replaced under the open dialog. The
  // number 7 still has to reach the entry from which the dialog was opened.
  const release = erp.hold({ path: '/ObtenerTrabajadoresEnColaParaSalidaDeLinea', times: 1 })
  await line.button('Actualizar').click()
  await queue.getByRole('button', { name: 'Número de aseo' }).click()
  erp.datos.salidasAseo.push({ Id: 2, idTrabajador: 54_002, ...asking })
  release()
  await expect(queue).toHaveCount(2)
  await app.dialog.getByRole('textbox').fill('7')
  await app.answer()
  await expect(queue.first()).toContainText('7')
})

// Each row gives the state in which both leaves start, the button that moves them on and, in the
// last two, that the reply is lost. Both buttons are covered because either one leaves a second,
// equal button for the other worker, which a hasty further tap could hit.
for (const [estado, action, lost] of [
  ['pedida', 'Autorizar salida'],
  ['fuera', 'Finalizar salida'],
  ['pedida', 'Autorizar salida', 'without a reply'],
  ['fuera', 'Finalizar salida', 'without a reply'],
] as const)
  test(`one more tap after "${action}" ${lost ?? ''} does not reach the next worker`, async ({
    page,
    app,
    erp,
  }) => {
    // This is the common ending of the authorizing and the revoking request, so one fault serves
    // both actions. With afterWork the ERP carries out the request and only the reply is missing.
    if (lost) erp.fail({ path: 'SalidaDeTrabajadorDeLineaParaAseos', afterWork: true, times: 1 })
    const salida = { idLinea: 54, estado, NumeroAseo: '' }
    erp.datos.salidasAseo.push(
      { Id: 1, idTrabajador: 54_001, ...salida },
      { Id: 2, idTrabajador: 54_002, ...salida },
    )
    // Installed before the page opens, so that the page's own timers run on the clock that is
    // paused below.
    await page.clock.install()
    const line = linePage({ page, app, erp })
    await line.open()
    const button = page.getByRole('button', { name: action })
    await expect(button).toHaveCount(2)
    await page.clock.pauseAt(Date.now() + 60_000) // However late the next tap comes on a busy machine.
    await button.last().click()
    await expect(button).toHaveCount(1)
    // With the clock paused, exactly half a second passes for the page between the two taps,
    // however long the machine takes.
    await page.clock.runFor(500)
    // Force skips Playwright's check that the button can receive the click. Without it the click
    // would wait until nothing covers the button, and would no longer be the hasty tap that is
    // meant here.
    await button.click({ force: true })
    await page.clock.resume()
    // Puts in the queue whoever is neither there nor away, which makes a stray tap countable. One
    // worker away leaves five. Had the second tap worked, there would be two away and four queued
    // after authorizing, or nobody away and six queued after ending.
    await line.button('Aseo').click()
    const queue = page.getByRole('region', { name: 'Trabajadores en cola' }).getByRole('listitem')
    await expect(queue).toHaveCount(5) // Of six: one is away.
  })

// Goes through a whole leave and a manual clocking with a failure at each step. Some are refused
// and change nothing; others are carried out although the reply is lost, and then the screen has
// to show the new state and not invite a repetition.
test('a leave or a clocking by hand that fails is told, counts once and ticks nobody else', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  const leaves = () => erp.datos.salidasAseo.map(({ estado }) => estado)
  // At this size the queue is in a popup over the list, which is why the checks below look in
  // app.popup and the popup has to be closed before the manual clocking.
  await page.setViewportSize({ width: 412, height: 640 })
  await line.open()
  await line.tickOnly('Carmen')
  // The request is recorded but unanswered. The screen advises to check the connection, yet the
  // worker has to be in the queue and unticked, or the next tap on Aseo would ask for her again.
  erp.fail({ path: '/PeticionSalidaDeTrabajadorDeLineaParaAseos', afterWork: true, times: 1 })
  await line.button('Aseo').click()
  await expect(app.toasts).toContainText('Compruebe la conexión')
  await expect(app.popup.getByText('Carmen Soler')).toBeInViewport() // In the queue, and no longer ticked.
  await expect(line.selectedCount).toHaveText('0')

  const authorize = '/AutorizarSalidaDeTrabajadorDeLineaParaAseos'
  // Two faults at once: the authorization is refused, and the next read of the workers fails with
  // a 500. The refusal has to be told all the same, and the leave has to be still waiting.
  erp.fail({ path: authorize, refusal: 'Aseos ocupados', times: 1 })
  erp.fail({ path: '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha', status: 500, times: 1 })
  await line.button('Autorizar salida').click()
  await expect(app.toasts).toContainText('Aseos ocupados')
  expect(leaves()).toEqual(['pedida'])
  await line.button('Reintentar').click() // The panel would cover it, and show an empty queue.
  await page.getByRole('button', { name: /^Actividades/ }).click()
  erp.fail({ path: authorize, afterWork: true, times: 1 })
  await line.button('Autorizar salida').click()
  await expect(app.popup).toContainText('1 / 2')
  erp.fail({ path: '/RevocarSalidaDeTrabajadorDeLineaParaAseos', afterWork: true, times: 1 })
  await line.button('Finalizar salida').click()
  await expect(app.popup).toContainText('0 / 2')
  // One entry means that the leave was counted once: the same record went from pedida to terminada
  // although three of its replies were lost on the way. A repeated request would show up as a
  // second entry.
  expect(leaves()).toEqual(['terminada'])
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()

  await line.button('Generar Marcajes').click()
  await line.button('Nuevo marcaje manual').click()
  await searchField(page, 'Trabajador del nuevo marcaje').search('54008')
  await searchField(page, 'Actividad del marcaje').search('EMB')
  // Again recorded without a reply. The new worker has to appear in the list, but unticked, so
  // that the next action for a selection does not include him by accident.
  erp.fail({ path: '/Marcajes', afterWork: true, times: 1 })
  await line.button('Confirmar').click()
  await expect(line.row('Karim')).toContainText('Embolsado')
  await expect(line.selectedCount).toHaveText('0')
})

// Three workers get the same activity in one go, and each meets a different case: one is recorded,
// one is refused, and one is on that activity already. Only the refused one may stay ticked for
// the next try.
test('refused and too early records mark their workers, and another try is for those alone', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  const workers = '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha'
  // A minute ago this worker began activity 54_003, the one that is about to be given to the
  // others. She has to end up on it still, not be clocked out of it.
  const resting = { idActividad: 54_003, FechaHora: haceMinutos(1) }
  erp.datos.marcajes.push({ ...clockingsOf(erp, 54_005).at(-1)!, Id: 54_005, ...resting })
  await line.open()
  await line.tickOnly('Carmen', 'Andrei', 'Inés')
  await searchField(page, 'Buscar actividad').search('DES')
  erp.datos.trabajadoresDeBaja = [54_002]
  const refuse = erp.hold({ path: '/Marcajes', times: 1 })
  await line.button('GENERAR MARCAJES').click()
  await expect.poll(() => erp.sent('/Marcajes')).toHaveLength(1)
  // Set once the clockings are under way and before their reply, so that it catches the read of
  // the list that follows them. The refusal thus has to be told before any new list arrives.
  const showWorkers = erp.hold({ path: workers })
  refuse()
  await expect(app.toasts).toContainText('Andrei Munteanu está de baja')
  showWorkers()
  await expect(line.row('Carmen')).toContainText('Descanso')
  await expect(line.rows.filter({ has: page.getByRole('img', { name: 'no realizado' }) })).toHaveText([
    /Andrei/,
  ])
  await expect(line.selectedCount).toHaveText('1')
  // Now the ERP accepts the worker, and the tap applies to the single tick that is left. 54_003
  // was not ticked and keeps ETI 54.
  erp.datos.trabajadoresDeBaja = []
  await line.button('GENERAR MARCAJES').click()
  await expect(line.selectedCount).toHaveText('0')
  await expect(line.row('Andrei')).toContainText('Descanso') // Else this list's request would get the next answer.
  expect(placesOf(erp, 54_001, 54_002, 54_003, 54_005)).toEqual(['DES 54', 'DES 54', 'ETI 54', 'DES 54'])

  // A made-up list in which the first worker begins ten minutes from now and the others began ten
  // minutes ago. An end at the present time would precede the first one's beginning.
  const crew = erp.datos.trabajadores.map((Trabajador, n) => ({
    Id: n + 1,
    Trabajador,
    ActividadProduccion: erp.datos.actividades[0],
    FechaInicio: enHoraLocal(Date.now() + (n ? -600_000 : 600_000)),
  }))
  // Here the fault is a reply with a body of its own. Recalculating makes the screen read the
  // workers again, and that read receives the made-up crew.
  erp.fail({ path: workers, body: crew, times: 1 })
  await line.button('RECALCULAR JORNADA ANTERIOR Y ACTUAL').click()
  await expect(line.rows).toHaveCount(crew.length)
  await page.getByRole('checkbox', { name: 'Seleccionar Todos' }).check()
  await line.button('FIN ACTIVIDAD').click()
  await expect(page.getByText('El final de la actividad tiene una fecha inferior')).toBeInViewport()
  // The two are the first try and the one for the refused worker. The end was stopped on the
  // screen, so there is no third.
  expect(erp.sent('/Marcajes')).toHaveLength(2)

  await line.button('Reiniciar captura de marcajes').click()
  await app.answer('Confirmar')
  await expect(page.getByText('se reinició con éxito')).toBeVisible()
})

test('who has clocked out at a terminal since the workers were read is not clocked again', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  await line.open()
  await line.tickOnly('Carmen', 'Andrei')
  // Clocking an activity that one is already on ends it. A copy of the worker's last clocking, a
  // minute old, is therefore a clocking out, as the check after the first call shows. The same
  // rule is why sending a record for someone who has left, or who is already on the activity,
  // would do the opposite of what was asked.
  const clockOut = (idTrabajador: number) =>
    erp.datos.marcajes.push({
      ...clockingsOf(erp, idTrabajador).at(-1)!,
      Id: idTrabajador,
      FechaHora: haceMinutos(1),
    })
  clockOut(54_001)
  expect(placesOf(erp, 54_001, 54_002)).toEqual(['', 'EMB 54'])
  await searchField(page, 'Buscar actividad').search('DES')
  await line.button('GENERAR MARCAJES').click()
  await expect(app.toasts).toContainText('ya no están en la línea: Carmen Soler.')
  await expect(line.row('Andrei')).toContainText('Descanso')
  expect(placesOf(erp, 54_001, 54_002)).toEqual(['', 'DES 54'])
  clockingsOf(erp, 54_002).at(-1)!.FechaHora = haceMinutos(1) // An end in the same second would be refused.

  await line.tickOnly('Andrei', 'Inés')
  clockOut(54_005)
  await line.button('FIN ACTIVIDAD').click()
  await expect(app.toasts).toContainText('ya no están en la línea: Inés Cano.')
  await expect(line.row('Andrei')).toHaveCount(0)
  expect(placesOf(erp, 54_002, 54_005)).toEqual(['', ''])

  // In a change of line the worker who has left is the only one chosen, so nothing remains to be
  // sent. The alert names him with the activity the screen still had for him, and he has to drop
  // out of the open form.
  await line.tickOnly('Pau')
  const change = await fillLineChange({ page, app, erp })
  clockOut(54_004)
  await change.click()
  await expectAlert(app, 'Pau Ribes: Etiquetado')
  await expect(app.popup.getByText('Pau')).toHaveCount(0)
  expect(placesOf(erp, 54_004)).toEqual([''])
})

// Five variants share one preparation and are told apart by how their title ends, so changing a
// title's last words also changes which branches run.
for (const what of [
  'work begins for the whole line',
  'work begins for the whole line, without a reply',
  'the whole line changes to another one',
  'work begins for some who were picked out',
  'nothing begins while an activity is unticked',
])
  test(`after a break that the list does not show, ${what}`, async ({ page, app, erp }) => {
    const line = linePage({ page, app, erp })
    const crew = [54_001, 54_002, 54_003, 54_004, 54_005, 54_006]
    // Activities and workers have the same numbers: 54_001 is both packing and the first of the
    // crew. What a number means depends on the argument in which it is passed.
    const [packing, labelling, pause] = [54_001, 54_002, 54_003]
    // The Id is made of worker and minutes to keep the records apart: worker 54_005 gets 5_400_520
    // for the break and 5_400_502 for the second clocking.
    const clock = (idActividad: number, minutes: number, ...ids: number[]) =>
      erp.datos.marcajes.push(
        ...ids.map(idTrabajador => ({
          ...clockingsOf(erp, 54_001).at(-1)!,
          Id: idTrabajador * 100 + minutes,
          idTrabajador,
          idActividad,
          FechaHora: hoyHaceMinutos(minutes),
        })),
      )
    const isLineChange = what.endsWith('another one')
    const isUnticked = what.endsWith('unticked')
    // Puts the three who are on another activity on packing before the list is read, so that the
    // screen shows the whole crew on the very activity that is about to begin. In the other two
    // variants they stay on labelling.
    if (!isLineChange && !isUnticked) clock(packing, 30, 54_003, 54_004, 54_006)
    await line.open()
    // From here on the screen is out of date. Everyone went on a break 20 minutes ago, 54_005
    // ended hers 2 minutes ago and so is on no line, and 54_008 has just come.
    clock(pause, 20, ...crew)
    clock(pause, 2, 54_005)
    clock(labelling, 2, 54_008)
    const isPicked = what.endsWith('picked out')
    if (what.endsWith('reply')) erp.fail({ path: '/Marcajes', afterWork: true, times: 1 })
    if (isPicked) await line.row('Andrei').getByRole('checkbox').uncheck()
    if (isUnticked) await page.getByRole('checkbox', { name: 'Etiquetado' }).uncheck()
    if (!isLineChange) await searchField(page, 'Buscar actividad').search('EMB')
    const button = isLineChange ? await fillLineChange({ page, app, erp }) : line.button('GENERAR MARCAJES')
    await button.click()
    // According to the list the ticked workers are already on this activity. With a selection made
    // by activity, the screen has to say so and send nothing.
    if (isUnticked) {
      await expectAlert(app, 'Carmen Soler: Embolsado')
      return expect(erp.sent('/Marcajes')).toEqual([])
    }
    await expect(app.toasts).toContainText('ya no están en la línea: Inés Cano.')
    // The one who was unticked stays on his break, while those on either side of him go back to
    // work.
    if (isPicked) return expect(placesOf(erp, 54_001, 54_002, 54_003)).toEqual(['EMB 54', 'DES 54', 'EMB 54'])
    await expect(app.toasts).toContainText('han llegado entretanto: Karim Haddad.')
    const place = isLineChange ? 'MON 154' : 'EMB 54'
    expect(placesOf(erp, ...crew)).toEqual(crew.map(id => (id === 54_005 ? '' : place)))
    expect(erp.sent('/Marcajes')[0]?.body).toHaveLength(5) // None that ends what they did before the break.
    // With Karim: the next action is for all.
    if (!isLineChange) await expect(line.selectedCount).toHaveText(what.endsWith('reply') ? '0' : '6')
  })

// The two cases differ in what counts as having come. With every activity ticked, both newcomers
// are named. With Etiquetado unticked, 54_004 is named because he has moved to packing, and 54_009
// is not, because she began on the unticked activity.
for (const [group, unticked, moved, names] of [
  ['all of them', '', [], 'Karim Haddad, Elena Bosch'],
  ['all on one activity', 'Etiquetado', [54_004], 'Pau Ribes, Karim Haddad'],
] as const)
  test(`who has come since the workers were read is not among ${group}, and is named`, async ({
    page,
    app,
    erp,
  }) => {
    const line = linePage({ page, app, erp })
    // The last two clockings of one worker give two templates, the earlier one for the break and
    // the later one for packing.
    const [resting, packing] = clockingsOf(erp, 54_001).slice(-2)
    const [labelling] = clockingsOf(erp, 54_003).slice(-1)
    const begin = (marcaje: typeof packing, idTrabajador: number) =>
      erp.datos.marcajes.push({ ...marcaje!, Id: idTrabajador, idTrabajador, FechaHora: haceMinutos(1) })
    begin(resting, 54_005)
    await line.open()
    await line.row('Inés').getByRole('checkbox').uncheck() // Already on what the others get.
    // These begin after the list was read, so the action must not reach them. The last check finds
    // both newcomers still on what they had begun.
    for (const id of [54_008, ...moved]) begin(packing, id)
    begin(labelling, 54_009)
    if (unticked) await page.getByRole('checkbox', { name: unticked }).uncheck()
    await searchField(page, 'Buscar actividad').search('DES')
    await line.button('GENERAR MARCAJES').click()
    await expect(app.toasts).toContainText(`han llegado entretanto: ${names}.`)
    expect(placesOf(erp, 54_001, 54_008, 54_009)).toEqual(['DES 54', 'EMB 54', 'ETI 54'])
  })

test('nobody on the next line counts as come since, when the list of the one before is late', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  const list = '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha'
  await line.open()
  await searchField(page, 'Buscar actividad').search('DES')
  const releaseClockings = erp.hold({ path: '/Marcajes', times: 1 })
  await line.button('GENERAR MARCAJES').click()
  await expect.poll(() => erp.sent('/Marcajes').length).toBe(1)
  const releaseList = erp.hold({ path: list, times: 1 })
  releaseClockings()
  await expect(app.toasts).toContainText('Marcajes realizados correctamente')
  await searchField(page, 'Línea de producción').press('Siguiente')
  await expect(line.row('Teresa')).toBeVisible()
  // The wait is set up before the release, or the response could pass unnoticed. Waiting for
  // finished() as well makes sure that the late list has arrived completely before the selection
  // is checked.
  const late = page.waitForResponse(response => response.url().includes(list))
  releaseList()
  await (await late).finished()
  await line.tickOnly('Teresa')
  await expect(line.selectedCount).toHaveText('1')
  expect(await app.toasts.innerText()).not.toContain('Teresa')
})

// Four ways in which an action for the whole line does not go smoothly. In each of them someone
// comes after the list was read, and that person must be named, left on his activity and not
// ticked for a second tap.
for (const [outcome, fault, isLineChange] of [
  ['somebody has changed to another activity', undefined, false],
  ['somebody has changed before a change of line', undefined, true],
  ['one clocking is refused', { refusal: 'Está de baja' }, false],
  ['the reply is lost', { afterWork: true }, false],
] as const)
  test(`${outcome}: the next tap is not for those who have come since`, async ({ page, app, erp }) => {
    const line = linePage({ page, app, erp })
    await line.open()
    const button = isLineChange ? await fillLineChange({ page, app, erp }) : line.button('FIN ACTIVIDAD')
    const clock = (idTrabajador: number, idActividad: number) =>
      erp.datos.marcajes.push({
        ...clockingsOf(erp, 54_001).at(-1)!,
        Id: idTrabajador,
        idTrabajador,
        idActividad,
        FechaHora: haceMinutos(1),
      })
    clock(54_008, 54_001)
    // Either the request itself fails, or it succeeds while 54_005 has meanwhile gone over to
    // another activity. One trouble for each case keeps the causes apart.
    if (fault) erp.fail({ path: '/Marcajes', times: 1, ...fault })
    else clock(54_005, 54_002)
    await button.click()
    await expect(line.row('Karim').getByRole('checkbox')).not.toBeChecked()
    await expect(app.toasts).toContainText('No incluidos, porque han llegado entretanto: Karim Haddad.')
    expect(placesOf(erp, 54_008)).toEqual(['EMB 54'])
  })

test('a worker with two activities does not hold up the others', async ({ page, app, erp }) => {
  const line = linePage({ page, app, erp })
  // Takes the list from the ERP's data and adds a second row for its first worker, with another
  // activity.
  const rows = trabajadoresEnLinea(erp.datos, 54)
  const [second] = erp.datos.actividades
  // Time 0 is the beginning of 1970, so this row is far older than the one the worker already has,
  // although it stands last in the reply.
  const again = { ...rows[0]!, Id: 1, ActividadProduccion: second!, FechaInicio: enHoraLocal(0) }
  // The list has the earlier one first.
  erp.fail({
    path: '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha',
    body: [...rows, again],
  })
  await line.open()
  await expect(line.rows).toHaveCount(rows.length + 1)
  await searchField(page, 'Buscar actividad').search('DES')
  await line.button('GENERAR MARCAJES').click()
  await expect(app.toasts).toContainText('Marcajes realizados correctamente')
  // One record for each worker, not for each row: the screen shows one row more than there are
  // records.
  expect(erp.sent('/Marcajes')[0]?.body).toHaveLength(rows.length)
})

test('nobody is clocked out by an activity that they are on already', async ({ page, app, erp }) => {
  const line = linePage({ page, app, erp })
  const crew = [54_001, 54_002, 54_003, 54_004]
  await line.open()
  // Two of the crew start on different activities, so giving everyone ETI has to move one and
  // leave the other. A clocking for the latter would end his activity.
  expect(placesOf(erp, 54_002, 54_003)).toEqual(['EMB 54', 'ETI 54'])
  await searchField(page, 'Buscar actividad').search('ETI')
  await line.button('GENERAR MARCAJES').click()
  await expect(app.toasts).toContainText('Marcajes realizados correctamente')
  await expect(line.row('Carmen')).toContainText('Etiquetado')
  await expect(line.selectedCount).toHaveText('6')
  expect(placesOf(erp, ...crew)).toEqual(Array(4).fill('ETI 54'))

  // The same action again, now with everyone on that activity. Nothing can be sent, the screen
  // says why, and the ticks are cleared.
  await line.button('GENERAR MARCAJES').click()
  await expectAlert(app, 'Ya está en esa actividad')
  await expect(line.selectedCount).toHaveText('0')

  // The same again by way of the line change, with the line they are on as its destination. The
  // last check finds one request in all, the first.
  await page.getByRole('checkbox', { name: 'Seleccionar Todos' }).check()
  await line.button('CAMBIAR LÍNEA').click()
  await searchField(page, 'Línea de destino').search('L54')
  await searchField(page, 'Actividad de destino').search('ETI')
  await line.button('CAMBIAR TRABAJADORES').click()
  await expectAlert(app, 'Ya está en esa actividad')
  expect(placesOf(erp, ...crew)).toEqual(Array(4).fill('ETI 54'))
  expect(erp.sent('/Marcajes')).toHaveLength(1)
})

test('a stop that is entered after the next clocking ends for those who have not clocked its end', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  // The whole story takes place on the following day, after the clockings the ERP starts with, and
  // the page's clock is set to match.
  const tomorrow = dayjs().startOf('day').add(1, 'day')
  const [packing] = clockingsOf(erp, 54_001).slice(-1)
  const clock = (idTrabajador: number, idActividad: number, hour: number) =>
    erp.datos.marcajes.push({
      ...packing!,
      Id: idTrabajador * 100 + hour,
      idTrabajador,
      idActividad,
      FechaHora: enHoraLocal(tomorrow.add(hour, 'hours')),
    })
  const [labelling, pause] = [54_002, 54_003]
  // At 8 two workers go to labelling, and 54_002 returns to packing at 11. 54_005 is on packing
  // from 8. All three have a break at 12 and are back at 13.
  for (const id of [54_001, 54_002]) clock(id, labelling, 8)
  clock(54_002, packing!.idActividad, 11)
  clock(54_005, pause, 7) // Else it would end what she did the day before.
  clock(54_005, packing!.idActividad, 8)
  for (const id of [54_001, 54_002, 54_005]) {
    clock(id, pause, 12)
    clock(id, packing!.idActividad, 13)
  }
  await page.clock.install({ time: tomorrow.add(14.5, 'hours').toDate() })
  await line.open()
  await line.tickOnly('Carmen', 'Andrei', 'Inés')
  await searchField(page, 'Buscar actividad').search('EMB')
  const time = page.getByLabel('Hora', { exact: true })
  await time.click()
  // The clock shows 14:30, and each turn takes the hour back by two: 12:30, then 10:30. Waiting
  // for the field after each turn keeps the second from starting before the first has settled.
  for (const hour of [12, 10]) {
    await tapWheel(page, 0, -2)
    await expect(time).toHaveValue(new RegExp(`^${hour}:30`))
  }
  await page.locator('.popover-backdrop').click()
  await line.button('GENERAR MARCAJES').click()
  await expect(app.toasts).toContainText('Marcajes realizados correctamente')
  // At 10:30 the first worker was still on labelling and had clocked no return before the break at
  // 12, so she needs the record. 54_002 clocked his own at 11, and 54_005 was on packing already.
  // The array has to match in length too, so a record for either of them would fail here.
  expect(erp.sent('/Marcajes')[0]?.body).toMatchObject([{ Trabajador: { Id: 54_001 } }])
})

test('a refused change of line names those who are on no line now', async ({ page, app, erp }) => {
  const line = linePage({ page, app, erp })
  await line.open()
  await line.tickOnly('Carmen', 'Inés', 'Pau')
  erp.datos.marcajes.push({ ...clockingsOf(erp, 54_005).at(-1)!, Id: 54_005, FechaHora: haceMinutos(1) })
  const change = await fillLineChange({ page, app, erp })
  const activity = searchField(page, 'Actividad de destino')
  // fillLineChange has already chosen an activity, which has to be removed before another can be
  // searched for. The new one is refused by the ERP.
  await activity.press('Quitar')
  await activity.search('NOA')
  await expect(activity.input).toHaveValue(/^NOA ./)
  await change.click()
  await expect(app.toasts).toContainText(/no han sido cambiados de linea. No se puede marcar/)
  await expectAlert(app, 'Ahora sin línea: Pau Ribes.') // Inés has gone home.
  // The refused change has left one worker where she was and the other on no line. That is why the
  // alert has to name him and not simply report that nothing changed.
  expect(placesOf(erp, 54_001, 54_004)).toEqual(['EMB 54', ''])
})

test('on a narrow screen, clockings are made by hand and from a worker’s details', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  await page.setViewportSize({ width: 800, height: 1280 })
  await line.open()
  await line.tickOnly('Carmen')
  await line.button('Generar Marcajes').click()
  await line.button('Nuevo marcaje manual').click()
  const worker = searchField(page, 'Trabajador del nuevo marcaje')
  await worker.search('54008')
  await searchField(page, 'Actividad del marcaje').search('EMB')
  await line.button('Confirmar').click()
  await expect(worker.input).toHaveValue('')
  // The form for a manual clocking lies over the panel from which it was opened, so it has to be
  // closed first.
  for (const name of ['Nuevo marcaje para trabajador', 'Generar Marcajes'])
    await page.getByRole('dialog', { name }).getByRole('button', { name: 'Cerrar' }).click()
  await expect(line.row('Karim')).toContainText('Embolsado')

  await line.row('Andrei').getByText('54002').click()
  await expect(app.popup).toContainText('Descanso más largo de lo permitido')
  const activity = searchField(page, 'Actividad del marcaje')
  const workers = { path: '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha' }
  await line.button('Nuevo').click()
  await activity.search('ETI')
  // The list stays out while the first clocking is confirmed and a second one is filled in. When
  // it arrives, the row shows the first activity and the half-filled form has to keep its choice,
  // which the next Confirmar then sends.
  const showWorkers = erp.hold(workers)
  await line.button('Confirmar').click()
  await expect(app.popup).toContainText('Etiquetado')
  await line.button('Nuevo').click()
  await activity.search('DES')
  showWorkers()
  await expect(line.row('Andrei')).toContainText('Etiquetado')
  await line.button('Confirmar').click()
  await expect(app.popup).toBeHidden()
  await expect(line.row('Andrei')).toContainText('Descanso')
  // The panel is opened during a read of the list. Its button has to become usable when the list
  // comes, and count the one tick made at the start.
  const release = erp.hold({ ...workers, times: 1 })
  await line.button('Actualizar').click()
  await line.button('Generar Marcajes').click()
  release()
  await expect(line.button('FIN ACTIVIDAD')).toBeEnabled()
  await expect(line.button('FIN ACTIVIDAD')).toHaveText('FIN ACTIVIDAD · 1 en L54')
  await line.button('RECALCULAR JORNADA ANTERIOR Y ACTUAL').click()
  await expect(app.popup).toBeHidden()
  await expect(line.selectedCount).toHaveText('1')

  await line.row('Carmen').getByText('54001').click()
  await page.getByRole('tab', { name: 'Resumen' }).click()
  await line.button('Otros días').click()
  await expect(app.popup).toBeHidden()
  await expect(app.screen).toContainText(/Resumen Actividad trabajador.*Carmen Soler/)
})

test('on a narrow screen, a late reply leaves the panel open where the next action is entered', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  await page.setViewportSize({ width: 800, height: 1280 })
  await page.clock.install()
  await line.open()
  await line.tickOnly('Carmen')
  await line.button('Generar Marcajes').click()
  // leaveHanging makes the tap with its request held, and returns the function that lets the reply
  // through. The popup closes in the meantime, so it is opened again before the release.
  const release = await leaveHanging({ page, app, erp }, { path: '/Marcajes', times: 1 }, () =>
    line.button('FIN ACTIVIDAD').click(),
  )
  await expect(app.popup).toBeHidden()
  await line.button('Generar Marcajes').click()
  release()
  // The missing row proves that the late reply has been dealt with. Only after that does it mean
  // something that the popup is still open.
  await expect(line.row('Carmen')).toHaveCount(0)
  await expect(app.popup).toBeVisible()
})

test('workers go to the toilets while the working days are recalculated', async ({ page, app, erp }) => {
  const line = linePage({ page, app, erp })
  await page.clock.install()
  await line.open()
  await line.tickOnly('Carmen')
  // The recalculation stays unanswered while a leave is asked for, and the leave has to reach the
  // ERP before the release. A slow recalculation thus must not block other actions.
  const release = await leaveHanging({ page, app, erp }, { path: '/RecalcularProduccionTrabajadores' }, () =>
    line.button('RECALCULAR JORNADA ANTERIOR Y ACTUAL').click(),
  )
  await line.button('Aseo').click()
  await expect.poll(() => erp.datos.salidasAseo).toMatchObject([{ idTrabajador: 54_001 }])
  release()
  await expect(app.toasts).toContainText('Registrado: RECALCULAR JORNADA')

  // A 500 does not tell whether the work was done, so the message has to leave that open and not
  // speak of a failure.
  erp.fail({ path: '/RecalcularProduccionTrabajadores', status: 500 })
  await line.button('RECALCULAR JORNADA ANTERIOR Y ACTUAL').click()
  await expect(app.toasts).toContainText('Sin respuesta, no se sabe si la producción se ha recalculado')
})

test('a clocking has the time of its tap, until another one is chosen', async ({ page, app, erp }) => {
  const line = linePage({ page, app, erp })
  const [day, time] = ['Fecha', 'Hora'].map(name => page.getByLabel(name, { exact: true }))
  // A midnight two days ahead puts the change of date in the middle of the test and after the
  // ERP's existing clockings.
  const midnight = dayjs().startOf('day').add(2, 'days')
  // Ends the activity of one worker, waits until the row has gone, and returns the time in the
  // last request. The wait matters: before it, the last request could be an earlier one.
  async function end(name: string) {
    await line.tickOnly(name)
    await line.button('FIN ACTIVIDAD').click()
    await expect(line.row(name)).toHaveCount(0)
    return (erp.sent('/Marcajes').at(-1)?.body as { FechaHora: string }[])[0]?.FechaHora
  }
  await page.clock.install({ time: midnight.subtract(10, 'minutes').toDate() })
  await line.open()
  await expect(time!).toHaveValue(/^23:5\d$/)
  // Twenty minutes, from 23:50 to 0:10. Time and date have to follow the clock over midnight as
  // long as nobody has chosen a time.
  await page.clock.fastForward('20:00')
  await expect(time!).toHaveValue('0:10')
  await expect(day!).toHaveValue(midnight.format('DD/MM/YYYY'))
  expect(await end('Carmen')).toContain(midnight.format('YYYY-MM-DDT00:10'))

  const mark = page.getByText('Hora elegida, no la del reloj')
  await expect(mark).toBeHidden()
  await line.tickOnly('Inés')
  await time!.click()
  // The second wheel holds the minutes. 0:12 is two minutes ahead of the clock, so the screen
  // warns that this time has not come yet.
  await page.locator('.popover .picker-items').nth(1).getByText('12', { exact: true }).click()
  await expect(time!).toHaveValue(/^0:12/)
  await expect(page.getByText('Esa hora aún no ha llegado')).toBeVisible()
  await page.locator('.popover-backdrop').click()
  await line.button('FIN ACTIVIDAD').click()
  await expect(line.selectedCount).toHaveText('0') // Two minutes ahead: she still shows, but does not go along with others.
  await expect(line.row('Inés')).toBeVisible()
  // Two hours later the chosen 0:12 still applies, and the mark says so. It also has to survive
  // the change to the narrow layout and back, and the next end is sent with 00:12:00.
  await page.clock.fastForward('02:00:00')
  await expect(mark).toBeVisible()
  await page.setViewportSize({ width: 800, height: 1280 })
  await line.button('Generar Marcajes').click()
  await expect(mark).toBeVisible()
  await page.setViewportSize({ width: 1280, height: 800 })
  expect(await end('Pau')).toContain(midnight.format('YYYY-MM-DDT00:12:00'))

  await line.tickOnly('Andrei')
  const nextNight = midnight.add(1, 'day')
  // 134 minutes after midnight is 2:14. Two steps on each wheel lead from the chosen 0:12 to 2:14,
  // which is the clock's own time, so the mark disappears and the date is that of the clock.
  await page.clock.pauseAt(nextNight.add(134, 'minutes').toDate())
  await page.clock.resume()
  await time!.click()
  for (const wheel of [0, 1]) await tapWheel(page, wheel, 2)
  await expect(time!).toHaveValue(/^2:14/)
  await expect(mark).toBeHidden()
  await expect(day!).toHaveValue(nextNight.format('DD/MM/YYYY')) // Nobody has chosen the day before.
})

test('a late reply names its workers and leaves the next form alone', async ({ page, app, erp }) => {
  const line = linePage({ page, app, erp })
  // Taps the button with the reply to its clocking held, and returns the function that lets the
  // reply come later.
  async function stopWaiting(button: Locator) {
    const release = await leaveHanging({ page, app, erp }, { path: '/Marcajes', times: 1 }, () =>
      button.click(),
    )
    return release
  }
  await page.clock.install()
  await line.open()

  await line.button('Nuevo marcaje manual').click()
  const worker = searchField(page, 'Trabajador del nuevo marcaje')
  await worker.search('54008')
  await searchField(page, 'Actividad del marcaje').search('EMB')
  const acceptKarim = await stopWaiting(line.button('Confirmar'))
  await worker.press('Quitar')
  await worker.search('54009')
  await searchField(page, 'Actividad del marcaje').search('EMB')
  // The first reply comes when the form already holds the next worker. The toast has to name the
  // first, and the form has to keep the second, whom the following tap sends. One clocking each
  // shows that neither was lost or sent twice.
  acceptKarim()
  await expect(app.toasts).toContainText('Registrado: Karim Haddad · Embolsado')
  await line.button('Confirmar').click()
  await expect(worker.input).toHaveValue('')
  expect([54_008, 54_009].map(id => clockingsOf(erp, id).length)).toEqual([1, 1])
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()

  await line.tickOnly('Pau')
  const acceptPau = await stopWaiting(await fillLineChange({ page, app, erp }))
  await line.tickOnly('Carmen')
  const change = await fillLineChange({ page, app, erp })
  acceptPau()
  await expect(app.toasts).toContainText('Registrado: CAMBIAR LÍNEA · Pau')
  await change.click()
  await expect.poll(() => clockingsOf(erp, 54_001).at(-1)).toMatchObject({ idLinea: 154 })
})

test('a change on the same line, entered anew before the first reply comes, is not sent again', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  // The destination is the line they are on, so this change amounts to a new activity. It is
  // filled in twice with the same values.
  async function fillChange() {
    await line.button('CAMBIAR LÍNEA').click()
    await searchField(page, 'Línea de destino').search('L54')
    await searchField(page, 'Actividad de destino').search('ETI')
    return line.button('CAMBIAR TRABAJADORES')
  }
  await page.clock.install()
  await line.open()
  await line.tickOnly('Carmen')
  const before = clockingsOf(erp, 54_001).length
  const release = await leaveHanging({ page, app, erp }, { path: '/Marcajes', times: 1 }, async () =>
    (await fillChange()).click(),
  )

  const change = await fillChange()
  release()
  await expect(app.toasts).toContainText('Registrado: CAMBIAR LÍNEA · Carmen')
  const after = clockingsOf(erp, 54_001).length
  // Makes sure that the first change did reach the ERP. Otherwise the equal count at the end would
  // prove nothing.
  expect(after).toBeGreaterThan(before)
  await change.click()
  // The app asks whether this is a repetition, and the answer is that it is another one. Even then
  // nothing may be sent, since a second clocking for the same activity would end it.
  await app.answer('Es otro: enviar')
  await expectAlert(app, 'Ya está en esa actividad')
  expect(clockingsOf(erp, 54_001)).toHaveLength(after)
})

test('workers that the ERP never sends are given up, and can be read again', async ({ page, app, erp }) => {
  const line = linePage({ page, app, erp })
  await page.clock.install()
  await line.open()
  await line.tickOnly('Carmen')
  // This hold is not released, so the request stays without an answer. It covers one request,
  // which lets the later Reintentar through.
  erp.hold({ path: '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha', times: 1 })
  await line.button('Actualizar').click()
  await expect(line.button('Aseo')).toBeDisabled()
  // After a minute on the page's clock the screen has to give up and offer another try. The tick
  // made before has to be there once the workers are read again.
  await page.clock.fastForward(60_000)
  await expect(app.screen).toContainText('No se han podido cargar los trabajadores')
  await line.button('Reintentar').click()
  await expect(line.rows).toHaveCount(6)
  await expect(line.selectedCount).toHaveText('1')
})

test('who is ticked again right after a clocking stays so when the list comes', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  await line.open()
  await line.tickOnly('Carmen', 'Pau')
  await searchField(page, 'Buscar actividad').search('DES')
  const releaseClocking = erp.hold({ path: '/Marcajes', times: 1 })
  await line.button('GENERAR MARCAJES').click()
  await expect.poll(() => erp.sent('/Marcajes')).toHaveLength(1)
  // Separates the reply to the clocking from the list that follows it. The worker is ticked again
  // in between, and the list, which shows his new activity, must not take that tick away. The
  // other one stays unticked, so one is left.
  const releaseList = erp.hold({ path: '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha' })
  releaseClocking()
  await expect(app.toasts).toContainText('Marcajes realizados')
  await line.row('Pau').getByRole('checkbox').check()
  releaseList()
  await expect(line.row('Pau')).toContainText('Descanso')
  await expect(line.selectedCount).toHaveText('1')
})

test('slow photos take one connection, so that the next tap need not wait for them', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  // The length of each request's body is the number of photos asked for, so [6, 1] means two
  // requests, for six and for one.
  const photosAskedFor = () =>
    erp.sent('/ObtenerFotosPerfilSujetos').map(({ body }) => (body as unknown[]).length)
  const release = erp.hold({ path: '/ObtenerFotosPerfilSujetos', times: 1 })
  await line.open()
  await line.tickOnly('Carmen')
  await line.button('Aseo').click()
  await page.getByRole('button', { name: 'Autorizar salida' }).click()
  await expect(line.row('Carmen').getByRole('img', { name: 'En el aseo' })).toBeVisible()
  await searchField(page, 'Línea de producción').press('Quitar')
  await searchField(page, 'Línea de producción').search('L154')
  await expect(line.row('Teresa')).toBeVisible()
  // With the first photos still held, a leave has been authorized and another line opened, but no
  // second photo request has gone out. It follows after the release.
  expect(photosAskedFor()).toEqual([6])
  release()
  await expect.poll(photosAskedFor).toEqual([6, 1])
})

test('after a gap in the connection, who has begun an activity does not go along with the next ones', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  await line.open()
  await line.tickOnly('Pau')
  await searchField(page, 'Buscar actividad').search('DES')
  // The clocking is recorded, but its reply is a 500 and the reads after it fail too, until
  // erp.mend(). The app therefore learns what happened from the list it gets on Reintentar, and
  // has to untick the worker then.
  const release = erp.hold({ path: '/Marcajes', afterWork: true, status: 500, times: 1 })
  await line.button('GENERAR MARCAJES').click()
  await expect.poll(() => erp.sent('/Marcajes')).toHaveLength(1)
  erp.fail({ path: '', status: 500 })
  release()
  await app.answer()
  await expect(line.button('Reintentar')).toBeVisible()
  erp.mend()
  await line.button('Reintentar').click()
  await expect(line.row('Pau')).toContainText('Descanso')
  await expect(line.selectedCount).toHaveText('0')
})

test('a tap aimed at a worker ticks nobody else when the one above was clocked and goes to the end', async ({
  page,
  app,
  erp,
}) => {
  const line = linePage({ page, app, erp })
  await line.open()
  await line.tickOnly('Pau')
  await searchField(page, 'Buscar actividad').search('DES')
  // The delay separates the tap from the new order of the rows, so that the check below can catch
  // the moment in which they change places.
  erp.fail({ path: '/ObtenerTrabajadorElementoProduccionXLineaDeProduccionAFecha', delayMs: 600 })
  await line.button('GENERAR MARCAJES').click()
  // In the instant in which the order changes.
  const hit = await page.waitForFunction(() => {
    // The order and the element under the point are read in the same turn of the page's script, so
    // nothing can change between them. The point lies 20 pixels inside the first row. While the
    // ticked worker is still first, the result is false and Playwright asks again.
    const first = document.querySelector('.page-current .worker-row')!
    const { x, y } = first.getBoundingClientRect()
    return !first.textContent!.includes('Pau') && document.elementFromPoint(x + 20, y + 20)!.className
  })
  expect(await hit.jsonValue()).toContain('feedback-shield')
})

/**
 * Prepares the scene and returns the button without tapping it, because testFaults needs to set
 * its fault before the tap.
 */
async function chooseNewActivity(scene: Scene) {
  await linePage(scene).open()
  await linePage(scene).tickOnly('Carmen')
  const activity = searchField(scene.page, 'Buscar actividad')
  await activity.search('DES')
  // Waits until the field shows the chosen activity and not just the typed letters. A tap before
  // that could find no activity chosen.
  await expect(activity.input).toHaveValue(/^DES ./)
  return linePage(scene).button('GENERAR MARCAJES')
}

testFaults("a new activity for the line's workers", {
  findsItself: true,
  path: '/Marcajes',
  prepare: chooseNewActivity,
  refusalText: 'no se realizó correctamente',
  // The last two activities have to be packing and then the new one. A record sent twice would put
  // 54_003 in both places.
  expectRecorded: ({ erp }) =>
    expect(
      clockingsOf(erp, 54_001)
        .slice(-2)
        .map(({ idActividad }) => idActividad),
    ).toEqual([54_001, 54_003]),
  expectShown: scene => expect(linePage(scene).row('Carmen')).toContainText('Descanso'),
})

testFaults('ending an activity', {
  path: '/Marcajes',
  findsItself: true,
  async prepare(scene) {
    await linePage(scene).open()
    await linePage(scene).tickOnly('Carmen')
    return linePage(scene).button('FIN ACTIVIDAD')
  },
  refusalText: 'no se realizó correctamente',
  // The second worker is there to show that the end reached the ticked one alone.
  expectRecorded: ({ erp }) => expect(placesOf(erp, 54_001, 54_002)).toEqual(['', 'EMB 54']),
  expectShown: scene => expect(linePage(scene).rows).toHaveCount(5),
})

testFaults('a line change', {
  path: '/Marcajes',
  findsItself: true,
  async prepare(scene) {
    await linePage(scene).open()
    await linePage(scene).tickOnly('Pau')
    return fillLineChange(scene)
  },
  async retry(scene) {
    // A refusal closes it. After no reply it stays, with what was chosen.
    const form = scene.page.getByRole('dialog', { name: 'Cambiar trabajadores' })
    // evaluateAll does not wait for a match and accepts an empty one. If the form has closed by
    // itself, there is no button and nothing happens; if it is still open, it is closed so that it
    // can be filled in from the start.
    await form
      .getByRole('button', { name: 'Cerrar' })
      .evaluateAll(([button]) => (button as HTMLElement)?.click())
    await expect(form).toBeHidden()
    return fillLineChange(scene)
  },
  refusalText: 'no han sido cambiados',
  expectRecorded({ erp }) {
    expect(placesOf(erp, 54_003, 54_004)).toEqual(['ETI 54', 'MON 154'])
    expect(clockingsOf(erp, 54_004).slice(4)).toMatchObject([
      { idActividad: 54_002, idLinea: 54 },
      { idActividad: 54_004 },
    ])
  },
  async expectShown(scene) {
    await expect(linePage(scene).rows).toHaveCount(5)
    await expect(linePage(scene).selectedCount).toHaveText('0')
  },
})
