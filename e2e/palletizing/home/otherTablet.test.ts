/*
 * Plays two tablets at one point: the page is the first, and direct changes to the demo ERP's data
 * are the second. Most tests let the data change behind the page, then act on what it still shows,
 * and check that the act does not hit a pallet or an order it was not meant for. Refreshes are
 * brought on by moving the page's clock 30 seconds ahead, and held or failed replies fix the order
 * in which things happen.
 */
import { registroAbierto } from '@tillora/demo-erp/packing/buscar'
import { finalizarPale, iniciarPale } from '@tillora/demo-erp/packing/pales'
import { planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test, type Scene } from '../../fixtures'
import { beginNextPallet, isMade, openAt, ordersAt, type homePage } from './homePage'

const READ = '/UltimosPalesConfeccionadosYEnConfeccion'

/**
 * One way to act on the pallet in progress. It is split in two so that the other tablet can step
 * in between: prepare does every tap but the last, and the function it gives does that last one.
 */
interface Way {
  idPunto: number
  /** Up to the last act, which it gives. */
  prepare: (home: ReturnType<typeof homePage>, scene: Scene) => Promise<() => Promise<unknown>>
}

/**
 * The keys go into the test titles, and two of them are looked up again by the slow-reply tests,
 * so a renamed key has to be changed there too.
 */
const WAYS: Record<string, Way> = {
  finished: { idPunto: 12, prepare: async home => () => home.finish.click() },
  deleted: {
    idPunto: 12,
    async prepare(home, { app }) {
      await home.select(0)
      await home.tool('Eliminar').click()
      return () => app.answer('Eliminar palé')
    },
  },
  'packed otherwise': {
    idPunto: 12,
    async prepare(home, { app }) {
      await home.select(0)
      await home.tool('Editar').click()
      await app.popup
        .getByRole('textbox', { name: /envases/i })
        .last()
        .fill('48')
      return () => app.popup.getByRole('button', { name: 'Confirmar' }).click()
    },
  },
  'finished by a last box': {
    idPunto: 23,
    async prepare(_, { app }) {
      await app.screen.getByRole('button', { name: 'Leer última caja' }).click()
      return () => app.scan('4201000001')
    },
  },
  'given a tag': {
    idPunto: 24,
    // The finish tap only opens the request for a tag here; scanning the tag is the last act.
    async prepare(home, { app }) {
      await home.finish.click()
      await expect(app.popup).toContainText('Acerque la etiqueta')
      return () => app.scan('7001')
    },
  },
  'given another variety': {
    idPunto: 16,
    async prepare(home, { page }) {
      await home.finish.click()
      const sheet = page.getByRole('dialog', { name: 'Variedad del palé' })
      await expect(sheet).toBeVisible()
      return () => sheet.getByRole('button', { name: 'Confirmar' }).click()
    },
  },
}

for (const [what, { idPunto, prepare }] of Object.entries(WAYS))
  test(`a pallet that another tablet has begun is not ${what} in place of the one on show`, async ({
    page,
    app,
    erp,
  }) => {
    // The variety sheet is wanted only at point 16, so the parameter is true there and false for
    // the other ways.
    app.preset({ params: { ActualizarConfeccionPrevistaFamiliaGenericaPedido: idPunto === 16 } })
    const home = await openAt({ app, erp }, idPunto)
    const act = await prepare(home, { page, app, erp })
    // It comes after prepare, so the page has opened its popup or question for the old pallet when
    // the new one takes its place.
    beginNextPallet(erp, idPunto)
    // Taken as text, since the ERP's objects are changed in place and a kept reference would
    // change along with them.
    const before = JSON.stringify([registroAbierto(erp.datos, idPunto), erp.datos.pales])
    await act()

    // 38425 is the serial that the demo ERP gives to the next pallet begun, so the dialog names
    // the one that has come.
    await expect(app.dialog).toContainText('→ 38425')
    await app.answer()
    await expect(home.latest).toContainText(/38425.*En curso/s)
    // Equal text means that the act changed neither the open registro nor a single pallet.
    expect(JSON.stringify([registroAbierto(erp.datos, idPunto), erp.datos.pales])).toBe(before)
  })

for (const [what, path] of [
  ['given a tag', '/AsignarTagNFCPorPale'],
  ['given another variety', '/CambiarTipoEnvasadoXPuntoPaletizado'],
] as const)
  test(`a pallet that another tablet begins while the one on show is slowly ${what} is not finished`, async ({
    page,
    app,
    erp,
  }) => {
    // The clock is installed before the page opens, so that the page's timers can be moved ahead
    // later.
    await page.clock.install()
    const { idPunto, prepare } = WAYS[what]!
    app.preset({ params: { ActualizarConfeccionPrevistaFamiliaGenericaPedido: idPunto === 16 } })
    const act = await prepare(await openAt({ app, erp }, idPunto), { page, app, erp })
    // With afterWork the ERP has already done the step and only its reply is held, so the page is
    // caught between this step and the finish.
    const release = erp.hold({ path, afterWork: true })
    await act()
    // Waits until the request has reached the ERP; otherwise the other tablet could act before the
    // first step.
    await expect.poll(() => erp.sent(path)).toHaveLength(1)
    beginNextPallet(erp, idPunto)
    await page.clock.fastForward(8_000)
    release()
    await expect(app.dialog).toContainText('→ 38425')
    // The finish is a request of its own, and it must not go out once the pallet has changed.
    expect(erp.sent('/FinalizarPaleEnUbicacion')).toEqual([])
  })

test('an order is never shown with the pallet of the next one, which then would be finished', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const home = await openAt({ app, erp }, 12)
  const { envasado } = registroAbierto(erp.datos, 12)
  finalizarPale(erp.datos, 12)
  // The next pallet belongs to another order, 122, so a card that mixed the old order with the new
  // pallet would be plainly wrong.
  iniciarPale(erp.datos, 12, envasado, 122)
  // Only the orders stay silent. The list of latest pallets is answered, so the two parts of the
  // page now know different things.
  erp.hold({ path: '/PedidosPlanificadosPuntoDePaletizado' })
  await page.clock.fastForward(30_000)
  await expect(home.latest).toContainText(/38425.*En curso/s)
  // The card keeps its old pair of order and pallet until the orders come, even though the list
  // beside it already names 38425.
  await expect(home.inProgress).toContainText(/A-2190-1.*Palé 38415/s)
  await home.finish.click()
  // The finish compares the card's pallet with the one now in progress and asks, instead of
  // finishing 38425.
  await expect(app.dialog).toContainText('38415 → 38425')
  expect(isMade(erp, '38425')).toBe(false)
})

test('a box that is meant to finish one pallet does not finish the next, which a refresh has brought', async ({
  page,
  app,
  erp,
}) => {
  const PLANNED = '/PedidosPlanificadosPuntoDePaletizado'
  await page.clock.install()
  await openAt({ app, erp }, 23)
  beginNextPallet(erp, 23)
  const release = erp.hold({ path: PLANNED })
  // Set up before the clock moves, so that the refresh request cannot slip by. Awaiting it makes
  // sure the refresh is under way when the reading popup opens.
  const asked = page.waitForRequest(request => request.url().includes(PLANNED))
  await page.clock.fastForward(30_000)
  await asked
  await app.screen.getByRole('button', { name: 'Leer última caja' }).click()
  // The popup opens for the old pallet; the release then brings the new one, which has to close
  // it.
  await expect(app.popup).toContainText('38420')
  release()
  await expect(app.popup).toBeHidden()
  await app.scan('4201000001')
  // The scan must still get an answer on the screen, so the check after it does not run before the
  // page has dealt with the box.
  await expect(app.toasts).toContainText('4201000001')
  expect(isMade(erp, '38425')).toBe(false)
})

test('the next pallet, which a refresh brings into the selected card, is not selected for deletion', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const home = await openAt({ app, erp }, 12)
  await home.select(0)
  // A refresh that merely fails must not cost the selection: "Eliminar" still leads to its
  // question afterwards.
  erp.fail({ path: READ, status: 500 })
  const failed = page.waitForResponse(reply => reply.url().includes(READ) && reply.status() === 500)
  await page.clock.fastForward(30_000)
  await failed
  await home.tool('Eliminar').click()
  await app.answer('No eliminar')

  erp.mend()
  beginNextPallet(erp, 12)
  await page.clock.fastForward(30_000)
  // Waits until the card shows the new pallet. It is the same card as before, but the selection
  // held for 38415, so deleting asks for a new tap.
  await expect(home.inProgress).toContainText('38425')
  await home.tool('Eliminar').click()
  await expect(app.toasts).toContainText('Toque antes la tarjeta del palé en curso.')
})

test('after a refusal the same pallet is still selected, unless the point could not be loaded again', async ({
  page,
  app,
  erp,
}) => {
  const path = '/EliminarPaleEnCursoEnPuntoPaletizado'
  await page.clock.install()
  const home = await openAt({ app, erp }, 12)
  await home.select(0)
  // The second round relies on the first: the card is not tapped again, so "Eliminar" only works
  // there because the first refusal left it selected.
  for (const isLoaded of [true, false]) {
    // The deletion is held and will be answered with a refusal, which gives time to break the
    // reload that follows it.
    const refuse = erp.hold({ path, refusal: 'Palé bloqueado.', times: 1 })
    await home.tool('Eliminar').click()
    await app.answer('Eliminar palé')
    // The count runs over both rounds, one request from each.
    await expect.poll(() => erp.sent(path)).toHaveLength(isLoaded ? 1 : 2)
    if (!isLoaded) erp.fail({ path: READ, status: 500 })
    refuse()
    if (!isLoaded) {
      // With the reload failed there are no cards, and so nothing that could stay selected.
      await expect(home.cards).toHaveCount(0)
      await app.answer()
      erp.mend()
      await page.clock.fastForward(30_000)
    }
    await expect(app.preloader).toBeHidden()
    await home.settled()
    // The template gives "true" for the first round and "false" for the second, just as the
    // attribute is written.
    await expect(home.cards.first()).toHaveAttribute('aria-current', `${isLoaded}`)
  }
})

test('a reopening that is refused, since another tablet has begun a pallet, leaves that one on show', async ({
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 11)
  // Point 11 has no pallet in progress to take the packaging from, so that of point 12 is
  // borrowed. The page is already open and does not know of this pallet.
  iniciarPale(erp.datos, 11, registroAbierto(erp.datos, 12).envasado, 111)
  await (await home.madePallet('38405', 'Reabrir')).click()
  await expect(app.toasts).toContainText('Hay un palé en curso')
  await app.pressBack()
  await expect(home.inProgress).toContainText('38425')
})

test('a finish reads the pallet once, and without a reply it is told and nothing is sent', async ({
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 12)
  // Just one read fails, the one that the finish makes before it sends anything.
  erp.fail({ path: READ, status: 500, times: 1 })
  await home.finish.click()
  await expect(app.dialog).toContainText('ha respondido con un error')
  await app.answer()
  expect(isMade(erp, '38415')).toBe(false)

  await home.settled()
  // The index of the next read: with 3 reads so far, the one made by the second finish is at index
  // 3.
  const count = erp.sent(READ).length
  await home.finish.click()
  await expect.poll(() => isMade(erp, '38415')).toBe(true)
  // findIndex gives the first finish request of the whole test. That it directly follows the new
  // read proves two things: the failed attempt sent none, and the good one read only once.
  expect(erp.requests.findIndex(({ path }) => path.endsWith('/FinalizarPaleEnUbicacion'))).toBe(
    erp.requests.indexOf(erp.sent(READ)[count]!) + 1,
  )
})

test('an edit of the packaging changes what was changed here, and leaves the rest to another tablet', async ({
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 12)
  const registro = registroAbierto(erp.datos, 12)
  const otherMarca = erp.datos.marcas.find(({ Id }) => Id !== registro.envasado.Marca?.Id)!
  await home.select(0)
  await home.tool('Editar').click()
  await app.popup
    .getByRole('textbox', { name: /envases/i })
    .last()
    .fill('48')
  // Changed while the popup is open. The quantity was edited on both sides, the brand only by the
  // other tablet.
  registro.envasado = { ...registro.envasado, Marca: otherMarca, EnvasesPorPale: 50 }
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  await expect(app.popup).toBeHidden()
  // The quantity edited here wins over 50, and the brand, left alone here, is not put back to its
  // old value.
  expect(registro.envasado).toMatchObject({ Marca: otherMarca, EnvasesPorPale: 48 })
})

test('a card that is moved here leaves an order that another tablet has put first where it is', async ({
  app,
  erp,
}) => {
  const home = await openAt({ app, erp }, 11)
  planificar(erp.datos, 11, 141, 1).Orden = 0
  await home.select(2)
  await home.tool('Subir').click()
  await expect(app.toasts).toContainText('Orden de los pedidos guardado')
  // On the page the third card moves up, from 111, 112, 113 to 111, 113, 112. Saving that must
  // leave the unseen 141 at the front.
  expect(ordersAt(erp, 11)).toEqual([141, 111, 113, 112])
})
