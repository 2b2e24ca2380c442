/*
 * Checks that finishing a pallet makes it exactly once and leaves the right goods at the point,
 * even when the reply is late, lost or a refusal. The tests fill a point, hold or fail the finish
 * request, go on working or leave the page, and then compare the totals on the card with the ERP's
 * stock. `stockOf` gives a pallet's contents as batch, containers and kilos, and the first two
 * pallets made get serials 38425 and 38426. A hold or failure must be set before "Finalizar" is
 * tapped, and a held reply arrives only when the test releases it.
 */
import { planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { signInForm } from '../support/signInForm'
import { FINISH, MULTIPOINT, multipoint, openMultipoint, stockOf } from './multipointPage'

/**
 * The ten containers are of batch 1192 at 12.5 kg each, which is the 125 kg that `expectOnePallet`
 * looks for.
 */
async function withTenAtP10(scene: Scene) {
  const multi = await openMultipoint(scene)
  await multi.applyTemplates()
  await multi.p10.fillUpTo(10)
  return multi
}

/** The goods are still there, unless the user has signed out. */
async function backAtP10(scene: Scene) {
  const multi = await openMultipoint(scene)
  // `isVisible` answers at once instead of waiting, so the card has to be drawn when
  // `openMultipoint` returns. A point without packaging has lost its state and is filled from the
  // start.
  const isEmpty = await multi.p10.card.getByText('Sin envasado').isVisible()
  return isEmpty ? withTenAtP10(scene) : multi
}

/**
 * Counts the pallets among the first two serials that hold just these ten containers. A pallet
 * sent twice gives 2 and one never made gives 0. It looks once without retrying, so call it after
 * the page has shown the result.
 */
const expectOnePallet = ({ erp }: Pick<Scene, 'erp'>) =>
  expect(
    ['38425', '38426'].filter(serial => stockOf(erp, serial)?.flat().join() === '1192,10,125'),
  ).toHaveLength(1)

testFaults('finish', {
  path: FINISH,
  // Returns the button without tapping it; the goods are in place but nothing has been sent yet.
  prepare: async scene => (await withTenAtP10(scene)).p10.button('Finalizar'),
  comeBack: async scene => (await backAtP10(scene)).p10.button('Finalizar'),
  counts: {
    what: '10 envases y 125 kg en P10',
    sharedByPages: true,
    // Empties the point and enters ten again, so that equal figures belong to goods entered anew.
    async enterAgain(scene) {
      const { p10, empty } = await openMultipoint(scene)
      await empty(p10)
      await p10.fillUpTo(10)
      return p10.button('Finalizar')
    },
    // Raises the total from 10 to 12 rather than adding 12. If the first ten are already on a
    // pallet, the next one may hold only 2 containers of 25 kg.
    enterMore: scene => multipoint(scene).p10.fillUpTo(12),
    expectMore: ({ erp }) => expect(stockOf(erp, '38426')).toEqual([[1192, 2, 25]]),
  },
  expectRecorded: expectOnePallet,
  expectShown: ({ app }) =>
    expect(app.screen.getByRole('group', { name: 'Últimos palés' })).toContainText('38425'),
})

test('goods added while a finish is under way stay for the next pallet', async ({ page, app, erp }) => {
  const { p10, p9 } = await withTenAtP10({ page, app, erp })
  const release = erp.hold({ path: FINISH })
  await p10.button('Finalizar').click()
  await app.pressBack()
  // Goods may be added during a finish, but their popup stays shut, as taking some off could touch
  // what has already been sent.
  await p10.button('Mercancía').click()
  await expect(app.toasts).toContainText('sigue en curso')
  await p10.fillUpTo(12)
  await p10.fillUpTo(15, '1194')
  await p9.enter(4)
  release()

  // Of the 15 containers 10 went with the held finish, which leaves 5 at 12.5 kg: two of 1192 and
  // three of 1194.
  await p10.expectTotals(5, '62,50')
  expectOnePallet({ erp })
  await p9.button('Confirmar').click() // The reply has left this point's typing alone.
  await p9.expectTotals(4, '40,00')
  await p10.button('Finalizar').click()
  await expect
    .poll(() => stockOf(erp, '38426'))
    .toEqual([
      [1192, 2, 25],
      [1194, 3, 37.5],
    ])
})

test('after a finish, latest pallets that did not load are asked for again', async ({ page, app, erp }) => {
  const { p10, latest } = await withTenAtP10({ page, app, erp })
  // Set once the page is open, so it meets only later requests. The point must empty all the same:
  // a list that fails to load does not undo the finish.
  erp.fail({ path: '/UltimosPalesConfeccionadosYEnConfeccion', status: 500, times: 2 })
  await p10.button('Finalizar').click()
  await p10.expectTotals(0, '0,00')
  await latest.getByRole('button', { name: 'Reintentar' }).click()
  await expect(latest).toContainText('38425')
})

test('a finish outlives its page', async ({ page, app, erp }) => {
  const { p10, latest } = await withTenAtP10({ page, app, erp })
  const release = erp.hold({ path: FINISH })
  await p10.button('Finalizar').click()
  await app.pressBack()
  await app.screen.getByRole('navigation').getByRole('button', { name: 'Paletizado', exact: true }).click()
  await expect(app.screen.getByRole('region', { name: 'Ahora' })).toBeVisible()
  await app.open(MULTIPOINT)
  await p10.button('P10').click()
  // The reopened page must know of the finish begun before it was left, or this tap would send the
  // same goods a second time.
  await p10.button('Finalizar').click()
  await expect(app.toasts).toContainText('Sigue en curso')
  release()

  await p10.expectTotals(0, '0,00')
  await expect(latest).toContainText('38425')
  expectOnePallet({ erp })
  await p10.fillUpTo(4) // The next pallet's are not taken for those of the first.
  await p10.button('Finalizar').click()
  await expect(latest).toContainText('38426')
  expect(stockOf(erp, '38426')).toEqual([[1192, 4, 50]])
})

test('a finish that met an expired session is simply sent after the sign-in', async ({ page, app, erp }) => {
  const { p10 } = await withTenAtP10({ page, app, erp })
  // Without sessions the ERP turns the request away before doing any work. That is why the goods
  // are reported as not sent, and why the next finish goes through without a question.
  erp.datos.sesiones = []
  await p10.button('Finalizar').click()
  await app.answer('Volver a entrar')
  await signInForm(page).submit()
  await expect(app.dialog).toContainText('No se ha enviado: Palé de 10 envases')
  await app.answer()
  await openMultipoint({ page, app, erp })
  await expect(p10.card).not.toContainText('sin respuesta')
  await p10.button('Finalizar').click()
  await expect(app.toasts).toContainText('Palé finalizado')
  expectOnePallet({ erp })
})

test('the end of a finish leaves the point of the page in front alone', async ({ page, app, erp }) => {
  const { p10 } = await withTenAtP10({ page, app, erp })
  const release = erp.hold({ path: FINISH })
  await p10.button('Finalizar').click()
  await app.pressBack()
  await app.screen.getByRole('navigation').getByRole('button', { name: 'Paletizado', exact: true }).click()
  await expect(app.screen.getByRole('region', { name: 'Ahora' })).toBeVisible()
  release()
  // The toast shows that the reply has been handled; the stored selection is read only once, so it
  // must not be read earlier.
  await expect(app.toasts).toContainText('Palé finalizado')
  expect(await page.evaluate(() => JSON.parse(localStorage.traceability))).toMatchObject({
    puntoDePaletizadoSeleccionado: { Id: 61 },
  })
})

test('continuing past reserved pallets makes the pallet that was asked about', async ({ page, app, erp }) => {
  const { p9 } = await openMultipoint({ page, app, erp })
  await p9.takeOrder('2190')
  await p9.fillUpTo(3, '1193')
  // Only the first request is held, the one that leads to the question. The request sent after
  // "Continuar" gets through at once.
  const release = erp.hold({ path: FINISH, times: 1 })
  await p9.button('Finalizar').click()
  await app.pressBack()
  await p9.fillUpTo(5, '1193')
  release()
  await app.answer('Continuar')
  // The pallet asked about had 3 containers, so the 2 added meanwhile stay behind: 2 × 10.4 kg is
  // 20,80.
  await p9.expectTotals(2, '20,80')
  expect(stockOf(erp, '38425')).toEqual([[1193, 3, 31.2]])
})

for (const [answer, sent, left, kilosLeft] of [
  ['Enviar solo esos 10 envases', [1192, 10, 125], 2, '25,00'],
  ['No está: enviar', [1192, 12, 150], 0, '0,00'],
] as const)
  test(`with goods added after an unanswered finish: "${answer}"`, async ({ page, app, erp }) => {
    const { p10 } = await withTenAtP10({ page, app, erp })
    // The request fails before any work is done, so there is no pallet yet. Sending only the ten
    // leaves 2 containers and 25 kg; sending everything makes a pallet of 12 with 150 kg.
    erp.fail({ path: FINISH, times: 1, status: 500 })
    await p10.button('Finalizar').click()
    await app.answer()
    await p10.fillUpTo(12)
    await p10.button('Finalizar').click()
    await app.answer(answer)
    await p10.expectTotals(left, kilosLeft)
    expect(stockOf(erp, '38425')).toEqual([sent])
  })

for (const total of [10, 12])
  test(`after a lost reply the next pallet’s goods are entered anew, and sent: ${total}`, async ({
    page,
    app,
    erp,
  }) => {
    const multi = await withTenAtP10({ page, app, erp })
    // With `afterWork` the ERP makes the pallet and only the reply is lost, so 38425 exists
    // although the page cannot know it.
    erp.fail({ path: FINISH, times: 1, afterWork: true })
    await multi.p10.button('Finalizar').click()
    await app.answer()
    await multi.empty(multi.p10)
    await multi.p10.fillUpTo(total)
    await multi.p10.button('Finalizar').click()
    // Ten again could be the very same pallet, so the answer must say that this is another one.
    // Twelve differ, and it is enough to say that the first is done. All twelve are sent, not the
    // 2 above the old total.
    await app.answer(total === 10 ? 'Ya está, y esto es otro' : 'Ya está hecho')
    await multi.p10.expectTotals(0, '0,00')
    expect([stockOf(erp, '38425'), stockOf(erp, '38426')]).toEqual([
      [[1192, 10, 125]],
      [[1192, total, total * 12.5]],
    ])
  })

test('an order that the planner has raised goes on after its last pallet', async ({ page, app, erp }) => {
  const { p9 } = await openMultipoint({ page, app, erp })
  await p9.takeOrder('2190')
  // Raised after the order was taken, so the page still holds the old figure. Five planned less
  // the one made gives 4.
  erp.datos.planificaciones.find(({ idLineaPedido }) => idLineaPedido === 621)!.CantidadPalet = 5
  await p9.fillUpTo(3, '1193')
  await p9.button('Finalizar').click()
  await app.answer('Continuar')
  await expect(p9.card).toContainText('Palés por hacer: 4')
})

test('an order has its pallet to make again once that was deleted', async ({ page, app, erp }) => {
  const multi = await openMultipoint({ page, app, erp })
  const { p9 } = multi
  // Two are planned: the finish takes the count to 1, and deleting that pallet has to bring it
  // back to 2.
  erp.datos.planificaciones.find(({ idLineaPedido }) => idLineaPedido === 621)!.CantidadPalet = 2
  await p9.takeOrder('2190')
  await p9.fillUpTo(3, '1193')
  await p9.button('Finalizar').click()
  await app.answer('Continuar')
  await expect(p9.card).toContainText('Palés por hacer: 1')

  await p9.button('P9').click()
  await multi.latest.getByRole('button', { name: 'Ver más' }).click()
  await multi.inPopup('Eliminar').first().click()
  await app.answer('Confirmar')
  await expect(p9.card).toContainText('Palés por hacer: 2')
})

test('an order that two points share counts down by the pallets of its own point', async ({
  page,
  app,
  erp,
}) => {
  const { p9 } = await openMultipoint({ page, app, erp })
  await p9.takeOrder('2184') // Three pallets of it are planned at P10.
  // Plans two pallets of the same order line at P9, whose id is 62. Its card must then show 2 - 1
  // = 1, whatever is planned at P10.
  planificar(erp.datos, 62, 611, 2)
  await p9.fillUpTo(64)
  await p9.button('Finalizar').click()
  await expect(p9.card).toContainText('Palés por hacer: 1')
})

for (const [answer, wasMade] of [
  ['Ya está hecho', true],
  ['No está: enviar', false],
] as const)
  test(`after a restart in mid-finish the operator says "${answer}"`, async ({ page, app, erp }) => {
    const multi = await withTenAtP10({ page, app, erp })
    const { p10 } = multi
    // Spreading `false` adds nothing, so the 500 is set only for the case in which no pallet was
    // made.
    const release = erp.hold({ path: FINISH, times: 1, ...(!wasMade && { status: 500 }) })
    await p10.button('Finalizar').click()
    // The request must have left before the reload, or there would be no unanswered finish to tell
    // of.
    await expect.poll(() => erp.sent(FINISH)).toHaveLength(1)
    await multi.reload()
    release()
    await expect(app.dialog).toContainText('Sin respuesta: Palé de 10 envases')
    await app.answer()

    await p10.expectTotals(10, '125,00')
    await expect(p10.card).toContainText('sin respuesta')
    await p10.button('Finalizar').click()
    await app.answer(answer)
    await p10.expectTotals(0, '0,00')
    await expect(p10.card).not.toContainText('sin respuesta')
    // One pallet in both cases: either the first request made it and nothing more is sent, or the
    // second one does.
    expectOnePallet({ erp })
  })

test('an accepted finish counts whatever its message holds, and a refused one leaves no doubt', async ({
  page,
  app,
  erp,
}) => {
  const { p10 } = await withTenAtP10({ page, app, erp })
  erp.fail({ path: FINISH, times: 1, body: { Valor: false, Mensaje: 'Línea parada.' } })
  await p10.button('Finalizar').click()
  await expect(app.toasts).toContainText('No se ha podido finalizar el palé. Línea parada.')
  // `Valor` alone decides the outcome; a message that is no serial must not turn an accepted
  // finish into a failed one.
  erp.fail({ path: FINISH, body: { Valor: true, Mensaje: 'Hecho' } })
  await p10.button('Finalizar').click()
  await expect(app.toasts).toContainText('Palé finalizado')
  await p10.expectTotals(0, '0,00')
})

test('asks about reserved pallets, and counts the order down to its end, whatever the ERP still tells', async ({
  page,
  app,
  erp,
}) => {
  const planned = erp.datos.planificaciones.find(({ idLineaPedido }) => idLineaPedido === 621)!
  // The getter makes the ERP report 2 for good. The empty setter matters too: in strict mode an
  // assignment to a property with only a getter throws.
  Object.defineProperty(planned, 'CantidadPalet', { get: () => 2, set() {} })
  erp.hold({ path: '/PedidosPlanificadosPuntoDePaletizado', times: 1 }) // The next goods do not wait for it.
  const { p9 } = await openMultipoint({ page, app, erp })
  await p9.takeOrder('2190')
  await p9.fillUpTo(3, '1193')
  await p9.button('Finalizar').click()
  await app.answer('Cancelar')
  await p9.expectTotals(3, '31,20')

  for (const left of ['Palés por hacer: 2', 'Palés por hacer: 1']) {
    await expect(p9.card).toContainText(left)
    await p9.fillUpTo(5, '1193')
    await p9.button('Finalizar').click()
    await app.answer('Continuar')
    await p9.expectTotals(0, '0,00')
  }
  await expect(p9.card).not.toContainText('2190')
  await expect(p9.card).toContainText('Clemenvilla')
  // `true` asks about reserved pallets and `false` follows "Continuar". The cancelled try leaves a
  // single `true`; the two pallets made add a pair each.
  expect(
    erp
      .sent(FINISH)
      .map(
        ({ query }) =>
          `${query.idLineaPedidoVenta} ${query.verificarReservaDePalesAntesDeGeneraNuevoPaleDePedido}`,
      ),
  ).toEqual(['621 true', '621 true', '621 false', '621 true', '621 false'])
})

test('the next pallet is not counted twice when the ERP counts it before its reply has come', async ({
  page,
  app,
  erp,
}) => {
  const path = '/PedidosPlanificadosPuntoDePaletizado'
  erp.datos.planificaciones.find(({ idLineaPedido }) => idLineaPedido === 621)!.CantidadPalet = 3
  const { p9 } = await openMultipoint({ page, app, erp })
  await p9.takeOrder('2190')
  // Taking the order comes first, so the count held here is one asked for after that.
  const releaseCount = erp.hold({ path, times: 1 })
  let releaseFinish = () => {}
  for (const pale of [1, 2]) {
    await p9.fillUpTo(5, '1193')
    await p9.button('Finalizar').click()
    await app.dialog.waitFor()
    // Set while the question is open, so that the checking request has passed and only the one
    // that makes the second pallet is held. The ERP does the work but its reply waits.
    if (pale === 2) releaseFinish = erp.hold({ path: FINISH, afterWork: true, times: 1 })
    await app.answer('Continuar')
    if (pale === 1) await p9.expectTotals(0, '0,00')
  }
  await expect.poll(() => erp.sent(FINISH)).toHaveLength(4)
  // The count arrives while the second finish is still unanswered. Three planned less two made is
  // 1; taking the second pallet off again when its reply comes would give 0.
  const counted = page.waitForResponse(`**${path}*`)
  releaseCount()
  await counted
  releaseFinish()
  await p9.expectTotals(0, '0,00')
  await expect(p9.card).toContainText('Palés por hacer: 1')
})

test('sends nothing without packaging, without goods, or mixed where the point forbids it', async ({
  page,
  app,
  erp,
}) => {
  const multi = await openMultipoint({ page, app, erp })
  const { p11 } = multi
  await p11.button('Finalizar').click()
  await expect(app.toasts).toContainText('Indique el envasado')
  await multi.inPopup('Cancelar').click()

  await multi.applyTemplates()
  await p11.button('Finalizar').click()
  await expect(app.toasts).toContainText('sin mercancía')

  await p11.fillUpTo(2)
  await p11.takeOrder('2190')
  await p11.fillUpTo(4, '1193')
  await p11.button('Finalizar').click()
  await expect(app.toasts).toContainText('varias familias')
  // Checked once after all three refusals, so a request from any of them would show up here.
  expect(erp.sent(FINISH)).toEqual([])
})
