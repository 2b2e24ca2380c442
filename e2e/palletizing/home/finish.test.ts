/*
 * Covers finishing the pallet in progress: what may come before it, such as a last box, an NFC
 * tag, the variety or origin data, and the weighing that may follow. Each test opens a point whose
 * demo data bring out its case, finishes, and checks the page against the ERP's data and recorded
 * requests. Presets are made before the page opens, while faults and held replies are placed
 * around the step they should hit. In the middle, a table crosses the requests a finish can wait
 * for with the ways a user can stop waiting.
 */
import { puntoDe, registroAbierto } from '@tillora/demo-erp/packing/buscar'
import { finalizarPale } from '@tillora/demo-erp/packing/pales'
import { expect, test, type Scene } from '../../fixtures'
import { beginNextPallet, isMade, openAt, pallet, palletAt, type homePage } from './homePage'
import { leaveHanging } from '../../support/leaveHanging'

const FINISH = '/FinalizarPaleEnUbicacion'
const TAG = '/AsignarTagNFCPorPale'

test('a pallet without order is finished as one, with no label and no weighing unless they are set', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ settings: { 'Paletizado.FinPale.ImprimirEtiqueta': false } })
  const home = await openAt({ app, erp }, 13)
  await expect(home.inProgress).toContainText('Palé sin pedido')
  await home.finish.click()

  await expect(home.now).toContainText('No hay pedidos planificados')
  expect(isMade(erp, '38416')).toBe(true)
  expect(erp.datos.etiquetas).toEqual([])
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('the last box finishes the pallet; a box on a pallet does not, and one of another make-up asks', async ({
  app,
  erp,
}) => {
  // With continuous reading one press is enough: the later codes are scanned without pressing the
  // button again.
  app.preset({ settings: { 'Paletizado.LecturaCajas.LecturaContinuaCodigosBarras': true } })
  const home = await openAt({ app, erp }, 23)
  const read = app.screen.getByRole('button', { name: 'Leer última caja' })
  await read.click()
  // This box is on a pallet already, so it is turned down outright and no question is asked.
  await app.showToCamera('4201000091')
  await expect(app.toasts).toContainText('Esa caja ya está en un palé.')

  await app.scan('4202000001')
  await expect(app.dialog).toContainText('otra confección')
  // A second box is read while the question about the first is still open. Its code is told in a
  // toast, and the pallet must not be finished by it.
  await app.scan('4201000002')
  await expect(app.toasts).toContainText('4201000002')
  await app.answer('Cancelar')
  expect(palletAt(erp, 23)).toBeDefined()

  await app.scan('4201000001')
  await expect(home.start).toHaveCount(2)
  await expect(app.popup).toBeHidden()
  await expect(read).toBeHidden()
  expect(isMade(erp, '38420')).toBe(true)
  // The complete list of calls: none of the three earlier codes reached the finish.
  expect(erp.sent('/FinalizarPaleConLecturaUltimoBulto').map(({ query }) => query)).toEqual([
    { idPuntoPaletizado: '23', codigoBarrasArticuloElaborado: '4201000001' },
  ])
})

// Once the packaging is edited, the pallet has the make-up of box 4202000001 while the order keeps
// that of 4201000001. Either one must count as fitting.
for (const [whose, codigo] of [
  ['pallet', '4202000001'],
  ['order', '4201000001'],
] as const)
  test(`after the packaging was edited, a last box in that of the ${whose} finishes without a question`, async ({
    app,
    erp,
  }) => {
    const { Producto, Envase, Palet } = erp.datos.cajas.find(
      ({ CodigoBarras }) => CodigoBarras === '4202000001',
    )!
    // A new object is assigned instead of changing the old one in place, so anything else that
    // refers to the former make-up keeps it.
    const registro = registroAbierto(erp.datos, 23)
    registro.envasado = { ...registro.envasado, Articulo: Producto!, Envase: Envase!, Pale: Palet! }
    await openAt({ app, erp }, 23)
    await app.screen.getByRole('button', { name: 'Leer última caja' }).click()
    await app.scan(codigo)
    await expect.poll(() => isMade(erp, '38420')).toBe(true)
  })

test('an NFC point finishes only with a free tag, once however long it is held; a reopened pallet needs none', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const home = await openAt({ app, erp }, 24)
  await home.finish.click()
  await expect(app.popup).toContainText('Acerque la etiqueta')
  // Leaving the popup gives up the finish, and it can be asked for again.
  await app.pressBack()
  await home.finish.click()
  await expect(app.popup).toBeVisible()
  // Two pallet labels and a box label. After each refusal the popup goes on reading, as the next
  // scan comes without another press on finish.
  for (const label of ['00384123450000038410', '38410', '4201000001']) {
    await app.scan(label)
    await expect(app.dialog).toContainText(`${label} es la etiqueta de un palé o de una caja`)
    await app.answer('Cancelar')
  }
  // Two ways in which an ERP may say that it does not know a code.
  erp.fail({ path: '/ObtenePalePorCodigoDeBarras', status: 404, body: '', times: 1 })
  erp.fail({ path: '/PalePorNumeroDeSerie', body: { Valor: true, Mensaje: '{"Id":0}' }, times: 1 })
  // Neither look-up knows 5003, so it is taken for a tag and sent to be assigned. It belongs to
  // pallet 38410, so the assignment fails and no finish may follow.
  await app.scan('5003')
  await expect(app.toasts).toContainText('ya está asignada al palé 38410')
  expect(erp.sent(FINISH)).toEqual([])

  await home.finish.click()
  await expect(app.popup).toBeVisible()
  await page.clock.fastForward(30_000)
  // Two holds at once imitate a tag that is reported repeatedly. The block is tried again until
  // the finish shows, so the number of holds is open, and the counts below must not depend on it.
  await expect(async () => {
    await Promise.all([app.holdTag(7001), app.holdTag(7001)])
    await expect(home.start).toBeVisible({ timeout: 500 })
  }).toPass()
  // Two assignments are the refused 5003 and the accepted 7001; the finish went out once.
  expect(pallet(erp, '38421')?.tag).toBe('7001')
  expect([erp.sent(TAG).length, erp.sent(FINISH).length]).toEqual([2, 1])

  // The reopened pallet still has tag 7001. Finishing it adds a finish but no assignment, so the
  // counts become 2 and 2.
  await (await home.madePallet('38421', 'Reabrir')).click()
  await home.finish.click()
  await expect(home.start).toBeVisible()
  expect([erp.sent(TAG).length, erp.sent(FINISH).length]).toEqual([2, 2])

  // A newly started pallet has no tag, so the popup asks for one again.
  await home.start.click()
  await home.finish.click()
  await expect(app.popup).toContainText('Acerque la etiqueta')
})

test('where the ERP does not tell the pallet in progress, that is said, and the ERP judges the tag', async ({
  app,
  erp,
}) => {
  // No count is given, so the list stays refused for the whole test and the page cannot learn from
  // it which pallet is in progress.
  erp.fail({ path: '/UltimosPalesConfeccionadosYEnConfeccion', refusal: 'El punto aún no tiene palés.' })
  const home = await openAt({ app, erp }, 24)
  await home.finish.click()
  await expect(app.popup).toBeVisible()
  await app.scan('7001')
  await expect(app.dialog).toContainText('No se ha podido consultar el palé en curso')
  // The tag goes out in spite of the message. The exact match shows that the query carries the tag
  // and nothing else.
  await expect.poll(() => erp.sent(TAG).map(({ query }) => query)).toEqual([{ tag: '7001' }])
})

test('a tag that was read for one pallet, and is still looked up, does not go to the next', async ({
  app,
  erp,
}) => {
  const LOOK_UP = '/ObtenePalePorCodigoDeBarras'
  const home = await openAt({ app, erp }, 24)
  await home.finish.click()
  await expect(app.popup).toBeVisible()
  // Holds the answer about 7001, so that the scan is still undecided when its popup is closed.
  const release = erp.hold({ path: LOOK_UP, times: 1 })
  await app.scan('7001')
  // Going back before the look-up is out would test a scan that never got started.
  await expect.poll(() => erp.sent(LOOK_UP)).toHaveLength(1)
  await app.pressBack()
  await app.pressBack()
  await expect(app.popup).toBeHidden()
  // The change of pallet happens in the ERP alone; the page learns of 38425 through the refresh.
  beginNextPallet(erp, 24)
  await home.refresh.click()
  await expect(home.inProgress).toContainText('38425')
  await home.finish.click()
  await expect(app.popup).toBeVisible()
  // Let go while the popup for 38425 is open, the moment at which the late answer could be
  // mistaken for a scan meant for this pallet.
  release()
  await app.scan('7002')
  await expect.poll(() => pallet(erp, '38425')?.tag).toBe('7002')
  // One assignment in all, that of 7002, so 7001 was dropped together with the popup it was read
  // in.
  expect(erp.sent(TAG)).toHaveLength(1)
})

test('no tag goes to a point that has no pallet in progress by now', async ({ app, erp }) => {
  erp.fail({ path: '/UltimosPalesConfeccionadosYEnConfeccion', refusal: 'El punto aún no tiene palés.' })
  const home = await openAt({ app, erp }, 24)
  await home.finish.click()
  await expect(app.popup).toBeVisible()
  // The pallet is finished behind the page while the popup waits for a tag. Mending the list
  // afterwards lets the page find out, and it must do so before any tag is sent.
  finalizarPale(erp.datos, 24)
  erp.mend()
  await app.scan('7001')
  await expect(app.toasts).toContainText('No hay ningún palé en curso')
  expect(erp.sent(TAG)).toEqual([])
})

/** What a finish waits for, with the answer to its question. */
const PARTS: [string, number, string, ((scene: Scene) => Promise<unknown>)?][] = [
  ['38415', 12, '/UltimosPalesConfeccionadosYEnConfeccion'],
  [
    '38417',
    16,
    '/CambiarTipoEnvasadoXPuntoPaletizado',
    ({ page }) =>
      page
        .getByRole('dialog', { name: 'Variedad del palé' })
        .getByRole('button', { name: 'Confirmar' })
        .click(),
  ],
  [
    '38421',
    24,
    TAG,
    async ({ app }) => {
      // The tag has to be read by the open popup, so its appearance is awaited first.
      await expect(app.popup).toBeVisible()
      await app.scan('7002')
    },
  ],
  [
    '38422',
    25,
    '/UpdateOriginDataOfAssignedBoxXSerialNumber',
    async ({ app }) => {
      // Confirming waits until all six are counted.
      await expect(app.popup.getByRole('status')).toHaveText('6 de 6')
      await app.popup.getByRole('button', { name: 'Confirmar' }).click()
    },
  ],
]
/**
 * Both ways are taken while a reply is held. They differ in whether the page remains: the first
 * just stops waiting, the second leaves altogether.
 */
const WAYS_OUT: Record<string, (scene: Scene, home: ReturnType<typeof homePage>) => Promise<unknown>> = {
  'nobody waits': async ({ page }) => {
    // The clock is moved on so that the offer to stop waiting appears without a real delay.
    await page.clock.fastForward(10_000)
    await page.getByRole('button', { name: 'Dejar de esperar' }).click()
  },
  'the page is left': async ({ app }, home) => {
    // Pressed until the page is gone, since the number of presses depends on what is open above
    // it.
    while (await home.line.isVisible()) await app.pressBack()
  },
}
// Four requests and two ways out make eight tests. A part without an answer, like the first, is
// one where the user is asked nothing.
for (const [numero, idPunto, path, answer] of PARTS)
  for (const [way, leave] of Object.entries(WAYS_OUT))
    test(`a finish goes on from ${path.slice(1)} when ${way}`, async ({ page, app, erp }) => {
      // Wanted only at point 16, whose part answers the question about the variety.
      app.preset({ params: { ActualizarConfeccionPrevistaFamiliaGenericaPedido: idPunto === 16 } })
      await page.clock.install()
      const home = await openAt({ app, erp }, idPunto)
      // Opening the page may already have sent the same request, so the finish is recognised by
      // one more than this count. The hold is set after opening for the same reason: it is meant
      // for the request of the finish.
      const count = erp.sent(path).length
      const release = erp.hold({ path, times: 1 })
      await home.finish.click()
      await answer?.({ page, app, erp })
      await expect.poll(() => erp.sent(path)).toHaveLength(count + 1)
      // The user leaves between the request and its reply. All that follows the release, up to the
      // finish itself, has to happen without anyone waiting.
      await leave({ page, app, erp }, home)
      release()
      await expect.poll(() => isMade(erp, numero)).toBe(true)
      // Either wording will do, as the test asks only that the outcome is told. The single finish
      // below shows that going on did not repeat it.
      await expect(app.toasts).toContainText(
        new RegExp(`Registrado: Finalizar palé ${numero}|Palé ${numero} finalizado`),
      )
      await expect(app.dialog).toBeHidden()
      expect(erp.sent(FINISH)).toHaveLength(1)
    })

test('origin data are asked for and saved before the finish, and then no tag is', async ({ app, erp }) => {
  const home = await openAt({ app, erp }, 25)
  await home.finish.click()
  await expect(app.popup).toContainText('38422')
  // Cancelling the origin data cancels the finish with them.
  await app.popup.getByRole('button', { name: 'Cancelar' }).click()
  expect(erp.sent(FINISH)).toEqual([])

  await home.finish.click()
  await expect(app.popup.getByRole('status')).toHaveText('6 de 6')
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()

  await expect(home.start).toBeVisible()
  expect(isMade(erp, '38422')).toBe(true)
  // One save for two openings of the popup: the cancelled one stored nothing.
  expect(erp.sent('/UpdateOriginDataOfAssignedBoxXSerialNumber')).toHaveLength(1)
  expect(erp.sent(TAG)).toEqual([])
})

test('a generic product is finished as the variety chosen, with the count that was edited', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ params: { ActualizarConfeccionPrevistaFamiliaGenericaPedido: true } })
  const registro = registroAbierto(erp.datos, 16)
  // The edited count of 30 is put into the open record before the page reads it, and it has to
  // survive the change of variety.
  registro.envasado = { ...registro.envasado, EnvasesPorPale: 30 }
  const home = await openAt({ app, erp }, 16)
  const sheet = page.getByRole('dialog', { name: 'Variedad del palé' })
  await home.finish.click()
  // With the suggested variety removed there is nothing to confirm. The button is checked by its
  // class.
  await sheet.getByRole('button', { name: 'Quitar' }).click()
  await expect(sheet.getByRole('button', { name: 'Confirmar' })).toContainClass('disabled')
  await sheet.getByRole('button', { name: 'Cancelar' }).click()
  expect(erp.sent(FINISH)).toEqual([])

  await home.finish.click()
  await sheet.getByRole('button', { name: 'Quitar' }).click()
  await sheet.getByRole('button', { name: 'Buscar' }).click()
  await app.popup.getByText('Navelina').click()
  await sheet.getByRole('button', { name: 'Confirmar' }).click()

  await expect(home.start).toBeVisible()
  expect(isMade(erp, '38417')).toBe(true)
  // Only the product changes to the chosen variety; brand and count stay those of the record.
  expect(pallet(erp, '38417')?.envasado).toMatchObject({
    Articulo: { Nombre: expect.stringContaining('Navelina') },
    Marca: registro.envasado.Marca,
    EnvasesPorPale: 30,
  })
})

test('a reopened pallet that is listed only among the planned orders gets its variety, too', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ params: { ActualizarConfeccionPrevistaFamiliaGenericaPedido: true } })
  // An order made up by hand around the order line of pallet 38417 and marked as reopened, with
  // the packaging of the point's open record.
  const reopened = {
    IdPedidoVenta: 1,
    IdLineaPedidoVenta: pallet(erp, '38417')!.idLineaPedido,
    Pedido: 'A-1',
    Orden: 1,
    TipoEstado: 1,
    PaleReabierto: true,
    TipoEnvasadoElementoProduccion: registroAbierto(erp.datos, 16).envasado,
  }
  // The planned orders are replaced by this one entry, and the other source, the active pallet
  // without a planned order, is refused next. The page can thus know the pallet from the planned
  // list alone.
  erp.fail({
    path: '/PedidosPlanificadosPuntoDePaletizado',
    body: { Valor: true, Mensaje: JSON.stringify([reopened]) },
  })
  erp.fail({ path: '/PaleActivoSinPedidoPlanificado', refusal: 'No hay ninguno.' })
  const home = await openAt({ app, erp }, 16)
  await home.finish.click()
  await page
    .getByRole('dialog', { name: 'Variedad del palé' })
    .getByRole('button', { name: 'Confirmar' })
    .click()
  await expect.poll(() => isMade(erp, '38417')).toBe(true)
})

test('the variety that was chosen for the pallet stands first', async ({ page, app, erp }) => {
  app.preset({ params: { ActualizarConfeccionPrevistaFamiliaGenericaPedido: true } })
  const registro = registroAbierto(erp.datos, 16)
  const Articulo = erp.datos.articulos.find(({ Nombre }) => /Navelina/.test(Nombre))!
  // Navelina is already the pallet's product when the page opens. Confirming without a search must
  // keep it, which shows that it was the one suggested.
  registro.envasado = { ...registro.envasado, Articulo }
  const home = await openAt({ app, erp }, 16)
  await home.finish.click()
  await page
    .getByRole('dialog', { name: 'Variedad del palé' })
    .getByRole('button', { name: 'Confirmar' })
    .click()
  // Until the pallet is found with a product the expression gives undefined, which does not match,
  // so the poll goes on.
  await expect
    .poll(() => pallet(erp, '38417')?.envasado?.Articulo)
    .toMatchObject({
      Familia: { Nombre: 'Naranja Navelina' },
    })
})

test('a finish does not wait for the batches', async ({ app, erp }) => {
  const home = await openAt({ app, erp }, 12)
  // Never released, so a finish that waited for this list could not get through.
  erp.hold({ path: '/PartidasRecientesDeLaColaDeVolcadoXPuntoPaletizado' })
  await home.refresh.click()
  await home.finish.click()
  await expect.poll(() => isMade(erp, '38415')).toBe(true)
})

test('the finished pallet is weighed, though nobody can say what it weighs or which was made since', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ settings: { 'Paletizado.FinPale.Pesaje': true } })
  const home = await openAt({ app, erp }, 12)
  // Broken only after the page has opened, so the failure falls on what is asked for around the
  // finish. The sheet must open all the same, under the number of the pallet.
  erp.fail({ procedure: 'UltimosArticuloNumeroSerieConfeccionados', status: 500 })
  await home.finish.click()
  await expect(page.getByRole('dialog', { name: '38415' }).getByRole('textbox')).toHaveValue('')
})

test('the first pallet of a point is finished and weighed, though the ERP lists its pallets only once one is made', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ settings: { 'Paletizado.FinPale.Pesaje': true } })
  // Refused throughout, so the serial number heading the sheet must be known by some other way
  // than this list.
  erp.fail({ path: '/UltimosPalesConfeccionadosYEnConfeccion', refusal: 'El punto aún no tiene palés.' })
  const home = await openAt({ app, erp }, 16)
  await home.finish.click()
  await expect(page.getByRole('dialog', { name: '38417' }).getByRole('textbox')).not.toHaveValue('')
  expect(isMade(erp, '38417')).toBe(true)
})

test('a pallet whose finish had no reply is weighed too; when nobody waits for it, it is told', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ settings: { 'Paletizado.FinPale.Pesaje': true } })
  await page.clock.install()
  const home = await openAt({ app, erp }, 12)
  // The ERP finishes the pallet, but its reply fails. The weighing sheet has to appear
  // nevertheless, because the pallet is made.
  erp.fail({ path: FINISH, afterWork: true, times: 1 })
  await home.finish.click()
  const sheet = page.getByRole('dialog', { name: '38415' })
  await expect(sheet).toBeVisible()
  await app.pressBack()
  await expect(sheet).toBeHidden()

  await home.settled() // Until then the finished order may still stand before the first that can be started.
  await home.start.first().click()
  // The click is handed over as a function so that the helper can run it itself; what it returns
  // lets the held reply go. This second pallet, 38425, is finished with nobody waiting, so a toast
  // takes the place of the sheet.
  const release = await leaveHanging({ page, app, erp }, { path: FINISH, times: 1 }, () =>
    home.finish.click(),
  )
  release()
  await expect(app.toasts).toContainText('El palé 38425 está sin pesar')
})

test('a pallet whose finish has failed is still in progress, and is not told as made but not weighed', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ settings: { 'Paletizado.FinPale.Pesaje': true } })
  await page.clock.install()
  const home = await openAt({ app, erp }, 12)
  // Without afterWork the ERP does nothing, so the pallet is really still in progress and weighing
  // must not be mentioned.
  erp.fail({ path: FINISH, status: 500, times: 1 })
  await home.finish.click()
  await app.answer()
  await home.settled()
  // Read once, without retries, so the page has to be settled beforehand: a text that is absent
  // gives nothing to wait for.
  expect(await app.toasts.textContent()).not.toContain('sin pesar')

  // This time the work is done and only the error reply is held back.
  const release = erp.hold({ path: FINISH, afterWork: true, status: 500, times: 1 })
  await home.finish.click()
  await expect.poll(() => isMade(erp, '38415')).toBe(true)
  // Placed after the pallet is made and before the reply is let go, so that when the page looks
  // after the error, the list no longer names 38415 as in progress.
  erp.fail({ path: '/UltimosPalesConfeccionadosYEnConfeccion', refusal: 'El punto no tiene palés.' })
  release()
  await expect(app.toasts).toContainText('El palé 38415 está sin pesar')
})

// Two reasons for having no variety to offer, an empty answer and a failed one. Each stops the
// finish with a message of its own.
for (const [name, reply, told] of [
  [
    'no variety was dumped',
    { procedure: 'ListaArticulosPrevistosFamiliaGenericaPedido', body: [] },
    'ninguna variedad',
  ],
  [
    'the varieties cannot be read',
    { procedure: 'FamiliaGenericaSinFormulacion', status: 500 },
    'ha respondido con un error',
  ],
] as const)
  test(`the finish stops when ${name}`, async ({ app, erp }) => {
    app.preset({ params: { ActualizarConfeccionPrevistaFamiliaGenericaPedido: true } })
    erp.fail(reply)
    await (await openAt({ app, erp }, 16)).finish.click()
    await expect(app.dialog).toContainText(told)
    // Checked after the message is shown, so the finish had already been given up.
    expect(erp.sent(FINISH)).toEqual([])
  })

test('where origin data are required, a pallet without them is not finished', async ({ app, erp }) => {
  app.preset({ params: { BloquearFinPaletSinDatosOrigen: true } })
  // Only the first question about origin data is denied. The second attempt gets the ERP's real
  // answer and goes through, so the block does not outlast its cause.
  erp.fail({ path: '/DatosOrigenPuntoPaletizadoRegistroActivoTiempos', body: { Valor: false }, times: 1 })
  const home = await openAt({ app, erp }, 12)
  await home.finish.click()
  await expect(app.dialog).toContainText('no tiene datos de origen')
  await app.answer()
  expect(erp.sent(FINISH)).toEqual([])

  await home.finish.click()
  await expect(app.toasts).toContainText('Palé 38415 finalizado.')
})

test('on a line with origin by order, a pallet without origin is finished only on the word of the user', async ({
  app,
  erp,
}) => {
  // With no location for finished pallets, the finish is expected to send 0 as the destination,
  // which the last line checks.
  puntoDe(erp.datos, 52).UbicacionPalesProducidos = null
  const home = await openAt({ app, erp }, 52)
  await home.start.click()
  await home.finish.click()
  await expect(app.dialog).toContainText('Palé sin datos de origen')
  // Going back counts as a no. The single entry in the last check proves that this attempt sent no
  // finish.
  await app.pressBack()
  await home.finish.click()
  await app.answer('Continuar')

  await expect(home.start).toBeVisible()
  // The origin is worked out for the pallet's own order line, 521.
  expect(erp.sent('/CalcularDatosOrigenPorPedidoFinPale')[0]?.query.idLineaPedido).toBe('521')
  expect(erp.sent(FINISH).map(({ query }) => query.idUbicacionDestinoPale)).toEqual(['0'])
})
