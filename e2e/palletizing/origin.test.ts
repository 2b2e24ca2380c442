/*
 * Checks the step between tapping finish and the pallet being finished, in which its boxes are
 * assigned to the batches they came from. The form starts with a proposal, and origins can be
 * added from the dumped pallets or by reading a serial number. Confirming saves the origins first
 * and finishes the pallet only after that, so many tests count both requests to see how far the
 * step got. The demo ERP's data is also changed directly, to stand for work done elsewhere while
 * the form is in use.
 */
import type { Page } from '@playwright/test'
import { cajasDelPale, partidaDe, registroAbierto } from '@tillora/demo-erp/packing/buscar'
import { asociarCaja } from '@tillora/demo-erp/packing/cajas'
import { finalizarPale, iniciarPale } from '@tillora/demo-erp/packing/pales'
import { expect, test, type Erp, type Scene } from '../fixtures'
import { isMade, openAt, pallet } from './home/homePage'

const LOAD = 'NumeroSerieOrigenXArticuloElaborado'
const READ = 'ExistenciasXPaleParaJSON'
const DUMPED = 'VolcadosXPuntoPaletXArtConfSegunTiposFamilia'
const SAVE = '/UpdateOriginDataOfAssignedBoxXSerialNumber'
const FINISH = '/FinalizarPaleEnUbicacion'

/**
 * Everything is looked up inside the dialog of that name, because several popups can be open at
 * once and share button names such as Confirmar. The type helper replaces the quantity in the row
 * that contains the text; it does not add to it.
 */
function popup(page: Page, name: string) {
  const root = page.getByRole('dialog', { name })
  const rows = root.getByRole('listitem')
  return {
    root,
    rows,
    count: root.getByRole('status'),
    button: (name: string) => root.getByRole('button', { name }),
    type: (hasText: string, quantity: string) =>
      rows.filter({ hasText }).getByLabel('Envases').fill(quantity),
  }
}

/** Point 25 packs national fruit into pallet 38422, point 26 imported fruit into 38423; six boxes each. */
async function finishAt({ page, app, erp }: Scene, idPunto: 25 | 26) {
  // The wait for the box count makes sure the pallet in progress has loaded before finish is
  // tapped. The later wait for the preloader means callers start with the proposal in place. The
  // other two popups are only described here, not opened.
  const home = await openAt({ app, erp }, idPunto)
  await expect(home.inProgress).toContainText('de 6')
  await home.finish.click()
  const origin = popup(page, 'Origen del palé')
  await expect(origin.root).toContainText(idPunto === 25 ? '38422' : '38423')
  await expect(app.preloader).toBeHidden()
  return {
    home,
    origin,
    dumped: popup(page, 'Últimos palés volcados'),
    scanner: popup(page, 'Lectura de códigos'),
  }
}

/** The containers of a made pallet, by batch. */
const contents = (erp: Erp, serial: string) =>
  Object.fromEntries(
    pallet(erp, serial)!.Existencias.flatMap(({ Partida, CantidadEnvases }) =>
      Partida && CantidadEnvases ? [[partidaDe(erp.datos, Partida.Id).Numero, CantidadEnvases]] : [],
    ),
  )

test('the boxes are shared between the proposed pallet and a dumped one', async ({ page, app, erp }) => {
  const { home, origin, dumped } = await finishAt({ page, app, erp }, 25)
  await expect(origin.rows).toHaveText([/20013.*Partida de origen: P \/ 1182/])
  await expect(origin.count).toHaveText('6 de 6')
  await origin.type('20013', '4')

  await origin.button('Últimos palés volcados').click()
  // This 5 is cancelled and must be forgotten. Two taps on increase then give 2, and 4 + 2 fills
  // the six boxes; had the 5 been kept, the result would be 7 and the count 11.
  await dumped.type('20011', '5')
  await dumped.button('Cancelar').click()
  await origin.button('Últimos palés volcados').click()
  await expect(dumped.rows).toHaveText([/20011/])
  await dumped.button('Aumentar').click({ clickCount: 2 })
  // Below this button lies the one that would end the step.
  await dumped.button('Confirmar').dblclick({ delay: 40 })
  await expect(origin.count).toHaveText('6 de 6')
  await expect(page.locator('.popup-backdrop')).toBeVisible()
  // The second click of the double tap may land on the form's own button, so nothing may have been
  // saved yet.
  expect(erp.sent(SAVE)).toEqual([])

  await origin.button('Confirmar').dblclick({ delay: 40 })
  await expect(home.start).toBeVisible()
  expect(contents(erp, '38422')).toEqual({ 1182: 4, 1181: 2 })
  // The outer array has one element, so the double tap sent a single save, and that save carries
  // both batches, 4 and then 2.
  expect(erp.sent(SAVE).map(({ body }) => body)).toMatchObject([
    [4, 2].map(CantidadEnvases => ({ ArticuloNumeroSerie: { CantidadEnvases } })),
  ])
})

test('a pallet without order gets its own origins, though the refresh missed that it had begun', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  const home = await openAt({ app, erp }, 25)
  const { envasado } = registroAbierto(erp.datos, 25)
  // Behind the app's back the shown pallet is finished and another begun with the same packaging
  // and six boxes, but without an order. The one failed list load keeps the app from learning of
  // it through the refresh, so finish has to find the new pallet by itself.
  finalizarPale(erp.datos, 25)
  const { Id, NumeroSerie } = iniciarPale(erp.datos, 25, envasado)
  for (let n = 1; n <= 6; n++) asociarCaja(erp.datos, `420100000${n}`, Id)
  erp.fail({ path: '/UltimosPalesConfeccionadosYEnConfeccion', status: 500, times: 1 })
  await page.clock.fastForward(30_000)
  await expect(home.inProgress).not.toContainText('A-2')
  await home.finish.click()

  const origin = popup(page, 'Origen del palé')
  await expect(origin.root).toContainText(`${NumeroSerie}`)
  await expect(origin.root).toContainText(envasado.Envase!.Nombre)
  // Replacing the proposal by pallet 20011 gives the result a batch of its own: 1181 for all six
  // boxes.
  await origin.button('Eliminar').click()
  await origin.button('Leer código').click()
  await app.scan('20011')
  await origin.type('20011', '6')
  await origin.button('Confirmar').click()
  await expect.poll(() => isMade(erp, NumeroSerie)).toBe(true)
  expect(contents(erp, NumeroSerie)).toEqual({ 1181: 6 })
})

test('imported fruit is counted, offered and removed batch by batch', async ({ page, app, erp }) => {
  const { home, origin, dumped, scanner } = await finishAt({ page, app, erp }, 26)
  await origin.button('Últimos palés volcados').click()
  // Pallet 20012 holds batches 1183 and 1184. The form already has 1184, so only 1183 is offered.
  // Adding 1 to the proposed 6 gives 7 of 6, which the form shows and does not cut down.
  await expect(dumped.rows).toHaveText([/20012.*1183/])
  await dumped.type('1183', '1')
  await dumped.button('Confirmar').click()
  await expect(origin.count).toHaveText('7 de 6')
  // Removes only the row just added; the other batch of the same dumped pallet stays.
  await origin.button('Eliminar').last().click()
  await expect(origin.rows).toHaveText([/1184/])
  await origin.button('Eliminar').click()
  await expect(origin.root).toContainText('Aún no hay palés de origen')

  await origin.button('Leer código').click()
  await expect(scanner.root.getByLabel('Número de serie')).toBeFocused()
  await app.scan('20012')
  // One reading of 20012 brings in both batches, each with its own quantity: 1 + 5 makes the six
  // boxes.
  await origin.type('1183', '1')
  await origin.type('1184', '5')
  await origin.button('Confirmar').click()
  await expect(home.start).toBeVisible()
  expect(contents(erp, '38423')).toEqual({ 1183: 1, 1184: 5 })
})

test('no reading is dropped in silence, and no pallet is listed twice', async ({ page, app, erp }) => {
  const { origin, scanner } = await finishAt({ page, app, erp }, 25)
  // The reader popup is not open yet, so this reading must be answered with a hint and not
  // swallowed.
  await app.scan('20013')
  await expect(app.toasts).toContainText('Pulse antes el icono del lector')
  await origin.button('Leer código').click()
  await app.scan('20013')
  await expect(app.toasts).toContainText('El palé 20013 ya está en la lista.')
  erp.fail({ procedure: READ, status: 500, times: 1 })
  await app.scan('20011')
  await expect(app.toasts).toContainText('ha respondido con un error')
  await scanner.button('Cámara').click()
  // The code ends in 20011 but is longer than the bare serial number, and this form refuses it.
  await app.showToCamera('00384123450000020011')
  await expect(app.toasts).toContainText('solo vale el número de serie')
  await origin.button('Leer código').click()
  // The message must show the tags as plain text. Were they taken as markup, the text would read
  // just 9 and the check would fail.
  await app.scan('<b>9</b>')
  await expect(app.toasts).toContainText('No se ha encontrado el palé <b>9</b>.')
  await expect(scanner.root).toBeHidden()

  await origin.button('Leer código').click()
  // Both readings are sent before either reply is in, so the list cannot yet show the duplicate
  // when the second one starts. It has to be caught when the replies arrive: one adds the row, the
  // other is told.
  const release = erp.hold({ procedure: READ })
  await app.scan('20011')
  await app.scan('20011')
  release()
  await expect(app.toasts).toContainText('El palé 20011 ya está en la lista.')
  await expect(origin.rows).toHaveText([/20013/, /20011/])
})

type Spoil = (origin: ReturnType<typeof popup>, erp: Erp) => unknown
/**
 * The last value is the number of save requests expected. With 0 the form stops by itself; with 1
 * the request goes out and fails. The finish request must not follow in any of the four cases.
 */
const stops: [name: string, spoil: Spoil, told: string, saves: number][] = [
  ['no origin', origin => origin.button('Eliminar').click(), 'al menos una partida', 0],
  ['a box without origin', origin => origin.button('Disminuir').click(), 'no coinciden con las cajas', 0],
  ['a refusal', (_, erp) => erp.fail({ path: SAVE, body: { Valor: false } }), 'No se ha podido guardar', 1],
  ['a lost reply', (_, erp) => erp.fail({ path: SAVE, afterWork: true }), 'Compruebe la conexión', 1],
]
for (const [name, spoil, told, saves] of stops)
  test(`${name} is told, and the form stays to be put right`, async ({ page, app, erp }) => {
    const { origin } = await finishAt({ page, app, erp }, 25)
    await spoil(origin, erp)
    await origin.button('Confirmar').click()
    await expect(app.toasts).toContainText(told)
    expect([erp.sent(SAVE).length, erp.sent(FINISH).length]).toEqual([saves, 0])
    // The faults are set without a limit, so they have to be lifted before the second try can
    // succeed.
    erp.mend()

    // Only the cases stopped by the form need a correction. If the origin was removed, 20011 is
    // read in again; if one box was taken off, the 5 goes back to 6. After a failed save the same
    // form is simply confirmed once more.
    if (!saves) {
      if (!(await origin.rows.count())) {
        await origin.button('Leer código').click()
        await app.scan('20011')
      }
      await origin.rows.getByLabel('Envases').fill('6')
    }
    await origin.button('Confirmar').click()
    await expect.poll(() => isMade(erp, '38422')).toBe(true)
  })

test('a pallet that lacks boxes says so at once, and is not saved', async ({ page, app, erp }) => {
  // Unties one box from the pallet in the ERP before the form opens, so the proposal covers five
  // boxes where six are due.
  cajasDelPale(erp.datos, registroAbierto(erp.datos, 25).idPale)[0]!.idPale = 0
  const { origin } = await finishAt({ page, app, erp }, 25)
  await expect(origin.count).toHaveText('5 de 6')
  await expect(origin.root).toContainText('no son las que debe llevar')
  await origin.button('Confirmar').click()
  await expect(app.toasts).toContainText('no son las que debe llevar')
  expect(erp.sent(SAVE)).toEqual([])
})

test('a box that another device reads meanwhile counts, and what was typed stays', async ({
  page,
  app,
  erp,
}) => {
  // The box itself is kept at hand so that it can be put back on the pallet while the form is
  // open.
  const [missing] = cajasDelPale(erp.datos, registroAbierto(erp.datos, 25).idPale)
  missing!.idPale = 0
  const { origin } = await finishAt({ page, app, erp }, 25)
  await expect(origin.count).toHaveText('5 de 6')
  // Typed while the form knows of five boxes. Confirming has to ask for the boxes again, because
  // against the old number the 6 would be stopped as a mismatch, and it must not overwrite the 6
  // with a new proposal.
  await origin.type('20013', '6')
  missing!.idPale = registroAbierto(erp.datos, 25).idPale
  await origin.button('Confirmar').click()
  await expect.poll(() => isMade(erp, '38422')).toBe(true)
  expect(contents(erp, '38422')).toEqual({ 1182: 6 })
})

test("failed loads show no other pallet's origins, and can be repeated", async ({ page, app, erp }) => {
  const { home, origin, dumped } = await finishAt({ page, app, erp }, 25)
  await expect(origin.rows).toHaveText([/20013/])
  await app.pressBack()
  await home.choosePoint(5)
  // The form was just showing 20013 for point 25. When the load for point 5 fails it must be
  // empty, or the origins of one pallet could be saved on another. The failure is told in the form
  // with a retry, not in a toast.
  erp.fail({ procedure: LOAD, status: 500, times: 1 })
  await home.finish.click()
  await expect(origin.button('Reintentar')).toBeVisible()
  await expect(app.toasts).toBeEmpty()
  await expect(origin.rows).toHaveCount(0)
  await origin.button('Reintentar').click()
  await expect(origin.rows).toHaveText([/20012/])

  erp.fail({ procedure: DUMPED, status: 500, times: 1 })
  await origin.button('Últimos palés volcados').click()
  await dumped.button('Reintentar').click()
  await expect(dumped.rows).toHaveText([/1183/])
})

test('nothing is refreshed while the quantities are being typed', async ({ page, app, erp }) => {
  await page.clock.install()
  const { origin } = await finishAt({ page, app, erp }, 25)
  await origin.button('Disminuir').click()
  // Long enough for a periodic refresh to fall due. A reload would bring the proposed 6 back, and
  // the next tap would give 5; the 4 and the single load request show there was none.
  await page.clock.fastForward(60_000)
  await origin.button('Disminuir').click()
  await expect(origin.count).toHaveText('4 de 6')
  expect(erp.sent(LOAD)).toHaveLength(1)
})

test('while the origins are being saved, a second tap sends nothing, and closing the form does not stop the finish', async ({
  page,
  app,
  erp,
}) => {
  const { origin } = await finishAt({ page, app, erp }, 25)
  const release = erp.hold({ path: SAVE })
  await origin.button('Confirmar').click()
  await expect(app.preloader).toBeVisible()
  // Back removes the preloader but not the save behind it, so the form can be tapped again. The
  // second confirmation is turned down, and cancelling only closes the form: after the release the
  // finish still follows, once.
  await app.pressBack()
  await origin.button('Confirmar').click()
  await expect(app.toasts).toContainText('sigue en curso')
  await origin.button('Cancelar').click()
  release()
  await expect.poll(() => isMade(erp, '38422')).toBe(true)
  expect([erp.sent(SAVE).length, erp.sent(FINISH).length]).toEqual([1, 1])
})

test('a composed product without packaging type is looked up as itself', async ({ page, app, erp }) => {
  // Set before the point is opened, so that its first load of planned orders is already changed.
  // The real reply is fetched and altered: the first order gets a product 9001 that has the former
  // product as its component, and no packaging type.
  await page.route('**/*PedidosPlanificadosPuntoDePaletizado*', async route => {
    const response = await route.fetch()
    const reply = await response.json()
    // Mensaje holds JSON as a string inside the JSON reply, so it has to be parsed here and turned
    // back into a string below.
    const [pedido] = JSON.parse(reply.Mensaje)
    const Producto = { Id: 9001, Composicion: { Componentes: [{ Componente: pedido.Producto }] } }
    const Mensaje = JSON.stringify([{ ...pedido, Producto, TipoEnvasadoElementoProduccion: null }])
    await route.fulfill({ response, json: { ...reply, Mensaje } })
  })
  const { origin } = await finishAt({ page, app, erp }, 25)
  await origin.button('Últimos palés volcados').click()
  // Looks for 9001 anywhere in the requests sent, which shows that the composed product was asked
  // for and not merely its component.
  await expect.poll(() => JSON.stringify(erp.sent(DUMPED))).toContain('9001')
})
