/*
 * Takes one order for two pallets through the processes of the house, from its entry to the
 * printed delivery note. The steps share one browser page and the same ERP data, and each builds
 * on what the ones before it recorded, so they cannot be reordered or run alone. One pallet is
 * made from dumped fruit and the other comes from stock. workIn opens each process from the
 * dashboard and returns there, and the numbers of the order and the new pallet are worked out
 * beforehand. The last lines check the records instead of the screen.
 */
import { mercanciasDe } from '@tillora/demo-erp/packing/mercancias'
import { dumpingPages, READING, UNIT } from './dumping/dumpingPages'
import { expeditionPages } from './expeditions/expeditionPages'
import { expect, test } from './fixtures'
import { boardOf } from './linePlanning/linePlanningPages'
import { locationsPage } from './locations/locationsPage'
import { homePage, pallet } from './palletizing/home/homePage'
import { weighing } from './palletizing/weighingPage'
import { pickingPage, row } from './picking/pickingPage'
import { salesOrders } from './salesOrders/salesOrderPages'
import { searchField } from './support/searchField'

const REFERENCE = 'HOY-1'
const [FIELD_PALLET, BATCH] = ['41501', 4101]
const STOCK_PALLET = '46010'

test('one day through the whole house, from the order to its delivery note', async ({ page, app, erp }) => {
  // Raises the limit to three minutes, as nine processes run within a single test.
  test.setTimeout(180_000)
  await page.clock.setFixedTime(new Date()) // Midnight may pass meanwhile, and lists show one day.
  const scene = { page, app, erp }
  const title = app.screen.getByRole('heading', { level: 1 })
  // The counters hold the last numbers given, so the next order and pallet get one more. They must
  // be read before the first step, and nothing else may create an order or a pallet in between.
  const order = erp.datos.contadores.numeroPedido + 1
  const made = `${erp.datos.contadores.numeroSerie + 1}`
  erp.datos.lineasPorDefecto = [{ usuario: 'demo', idLinea: 41, idPuntoVolcado: 413 }]
  await app.open('/')

  /** Opens a process from the dashboard, works in it, and goes back. */
  const workIn = (process: string, step: string, work: () => Promise<void>) =>
    test.step(step, async () => {
      await app.screen.getByRole('button', { name: process, exact: true }).click()
      // Waits until the dashboard has been left; otherwise the work could start on the old page.
      await expect(page.getByRole('contentinfo')).not.toContainText('Dashboard')
      await work()
      // Lets a request still under way end before the step goes back, as the next process needs
      // its result.
      await expect(app.preloader).toBeHidden()
      await app.pressBack()
      await expect(title).toHaveText('Inicio')
    })

  await workIn('Pedidos de venta', 'two pallets are ordered', async () => {
    const orders = salesOrders(scene)
    await orders.button('Añadir').click()
    await app.screen.getByLabel('Referencia').fill(REFERENCE)
    await orders.field('Cliente *').pick('Albufera')
    // Choosing the customer fills in the address. Waiting for it shows that the customer's data
    // has arrived before the form moves on.
    await expect(orders.field('Dirección de envío *').input).toHaveValue(/Nave de Silla/)
    await orders.next()
    await orders.addLine('Completa')
    await orders.fillFromUsual('Lane Late', '2')
    await orders.saveTo('Nuevo pedido')
    await orders.saveTo('Gestión comercial')
  })

  await workIn('Planificación de líneas', 'the order is planned on a point', async () => {
    const board = boardOf(scene)
    await board.settled()
    await board.tickOrderLines(REFERENCE)
    await board.inPopup('Confirmar').click()
    await board.sheet.getByRole('button', { name: 'Confirmar' }).click()
    await expect(app.popup).toContainText(/PP\W*\d+/)
    await board.inPopup('Cerrar').click()
    await expect(board.pending).toHaveText([new RegExp(`A-${order}-1.*2 palés`)])
    // Dragging works on positions on the screen, so the board has to be at rest before it, and
    // again before the step is left.
    await board.settled()
    await board.drag(board.pending, board.plannedList)
    await expect(board.pending).toHaveCount(0)
    await expect(board.planned).toContainText([`A-${order}-1`])
    await board.settled()
  })

  await workIn('Volcado', 'fruit is dumped on that line', async () => {
    const dumping = dumpingPages(scene)
    // The point comes from the default stored at the start; nothing in this step chooses it.
    await expect(app.screen.getByLabel('Punto de volcado', { exact: true })).not.toHaveValue('')
    await dumping.enter('Volcar')
    await dumping.read(FIELD_PALLET, UNIT)
    await dumping.button('Volcar todo el palé').click()
    await dumping.expectPage(READING)
    await expect(dumping.cards.first()).toContainText(FIELD_PALLET)
    await app.pressBack()
    await expect(dumping.button('Recuperar')).toBeVisible()
  })

  await workIn('Paletizado por pedidos', 'one pallet is made from it', async () => {
    const home = homePage(scene)
    await home.settled()
    await expect(home.cards).toHaveText([new RegExp(`A-${order}-1.*Albufera.*Lane Late.*2palés`)])
    // The batch of the dumped field pallet has to be in use here, since the new pallet's goods are
    // recorded under it.
    await expect(app.screen.getByRole('list', { name: 'Partidas' })).toContainText(
      new RegExp(`${BATCH}.*${FIELD_PALLET}`),
    )
    // No quantity is typed between start and finish: the pallet gets its full 56 containers from
    // the plan.
    await home.start.click()
    await home.finish.click()
    await expect(home.start).toBeVisible()
    await expect(home.latest).toContainText(made)
    // One of two pallets is left. The lookahead rejects the plural, so the text has to be the
    // singular that goes with 1.
    await expect(home.cards).toContainText([/1palé(?!s)/])
    expect(mercanciasDe(pallet(erp, made)!)).toMatchObject([{ Partida: { Numero: BATCH }, envases: 56 }])
    await home.settled()
  })

  await workIn('Pesaje de palés', 'it is weighed', async () => {
    const scales = weighing(scene)
    await scales.read(made)
    await expect(app.screen.getByRole('listitem')).toHaveText([/Lane Late.*56 envases.*916,52 kg/])
    await scales.open()
    // The weight is typed with a decimal comma and replaces nothing in the goods: later steps
    // still count 56 containers.
    await scales.weight.fill('903,5')
    await scales.confirm.click()
    await expect(scales.summary).toContainText('903,5 kg')
  })

  await workIn('Ubicaciones', 'it is moved to the loading bay', async () => {
    const locations = locationsPage(scene)
    await locations.read(made)
    await expect(locations.button(made)).toContainText(new RegExp(`A/${order}.*Albufera.*56 envases.*Playa`))
    await locations.choose('MUE-1')
    await locations.confirm.click()
    await expect(app.popup).toContainText(new RegExp(`${made}.*Muelle de carga 1.*Movido`))
    await app.pressBack()
    await expect(app.popup).toBeHidden()
    // Read a second time, so that the location comes from the stored record and not from the
    // message about the move.
    await locations.read(made)
    await expect(locations.button(made)).toContainText('Muelle de carga 1')
    await locations.button('Eliminar').click()
  })

  await workIn('Picking', 'the order is completed from stock', async () => {
    const picking = pickingPage(scene)
    await app.screen.getByRole('button', { name: `${order}-1` }).click()
    await expect(row(picking.reservas, made)).toContainText('Lane Late')
    // The order needs 2 × 56 = 112 containers. The pallet made for it is already reserved and
    // covers half.
    await expect(picking.reservas).toContainText('56 de 112')
    // The stock pallet brings the other 56, which completes the order.
    await picking.showWhole(STOCK_PALLET)
    await picking.confirmPale()
    await expect(picking.reservas).toContainText('112 de 112')
    await picking.tab('Completas').click()
    await expect(app.screen.locator('.card', { hasText: REFERENCE })).toContainText('112 / 112')
  })

  await workIn('Expediciones', 'both pallets are loaded, and leave with a delivery note', async () => {
    const at = expeditionPages(scene)
    await at.button('Añadir').click()
    await at.choose('Con pedido')
    await searchField(app.screen, 'Línea de pedido').search(`A/${order}`)
    await app.screen.getByText(`A/${order}-1 Comercial Albufera`).click()
    // Names both pallets in advance; below, each still has to be read to count as loaded.
    for (const name of [STOCK_PALLET, made]) await app.screen.getByRole('checkbox', { name }).click()
    await at.button('Continuar').click()
    await at.button('Guardar').click()
    await expect(title).toContainText('OC /')
    for (const serial of [STOCK_PALLET, made]) {
      await at.read(Number(serial))
      await expect(at.outcome).toContainText(`Palé ${serial} cargado`)
    }
    await at.showLines()
    await expect(at.lines).toContainText(/COMPLETA\s*2 de 2/)

    await at.button('Finalizar expedición').click()
    await app.popup.getByLabel('Precinto').fill('P-1')
    await at.inPopup('Confirmar').click()
    // The first tap led to the popup for the seal. With that filled in, the second one leads to
    // the final question.
    await at.button('Finalizar expedición').click()
    await app.answer('Finalizar')
    await expect(title).toContainText('Albaranes')
    await app.screen.getByRole('button', { name: new RegExp(`ALBARÁN.*Albufera.*${REFERENCE}`) }).click()
    await at.button('Finalizar e imprimir').click()
    await expect(title).toContainText('Albaranes')
    await app.pressBack()
    await at.showGroup('Cargas terminadas')
    await expect(at.rows.filter({ hasText: 'Albufera' })).toContainText('2 de 2')
  })

  // Keeps the order in which the pallets were loaded, because the delivery note's list of ids is
  // compared in that order.
  const shipped = [STOCK_PALLET, made].map(serial => pallet(erp, serial)!)
  // Pallets that have left hold no stock any more, so the stock lines of both together must be an
  // empty list.
  expect(shipped.flatMap(({ Existencias }) => Existencias)).toEqual([])
  // The list has one entry, so the order must have led to exactly one delivery note, printed once
  // and with both pallets on its transport document.
  expect(erp.datos.albaranesVenta.filter(({ Referencia }) => Referencia === REFERENCE)).toMatchObject([
    { idsPales: shipped.map(({ Id }) => Id), impresiones: 1, cmr: { TotalPalets: 2 } },
  ])
})
