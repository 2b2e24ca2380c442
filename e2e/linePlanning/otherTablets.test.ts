/*
 * Checks what a tablet does when the ERP's data change behind its open screen. A test typically
 * opens the board or the outputs, alters `erp.datos` as another tablet or the floor would, and
 * then acts on what the screen still shows. The order matters: a change made before opening would
 * simply be loaded, and there would be no difference to notice. Failed or held replies add the
 * cases where the answer is lost or late, and the requests sent show whether anything was planned.
 */
import { lineaPedidoDe } from '@tillora/demo-erp/packing/buscar'
import { asignar, idParteDe, planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test, type Erp } from '../fixtures'
import { signOut } from '../support/signInForm'
import { boardOf, confirmPedido, openOutputs, pendingOf, plannedAt, upToPedidos } from './linePlanningPages'

const PLANNING = '/PlanificarPedidoEnPuntoPaletizado'

function planElsewhere({ datos }: Erp, idLineaPedido: number, pales: number) {
  asignar(datos, idLineaPedido, 43, -pales)
  planificar(datos, 432, idLineaPedido, pales)
}

test('the board plans only what is left of an order line', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  const { planned, pending } = board
  await board.open()
  planElsewhere(erp, 43041, 2)
  await board.drag(pending.first(), planned.nth(1))
  await expect(app.dialog).toContainText('Palés: 5 → 3')
  await app.answer()
  await expect(pending.first()).toHaveText(/A-4304-1.*3 palés/)
  await board.settled()

  // Fails the lookup made on dropping a card, once, so that the next drop gets through again.
  erp.fail({ path: '/PedidosPendientesPlanificacionXLineaProduccion', status: 500, times: 1 })
  await board.drag(pending.first(), planned.nth(1))
  await expect(app.toasts).toContainText('ha respondido con un error')
  // Still the three from the start: the card that could not be checked has not stayed among them.
  await expect(planned).toHaveCount(3)
  await board.settled()
  // Covers both drops so far, the one whose amount had changed and the one whose lookup failed.
  expect(erp.sent(PLANNING)).toEqual([])

  // The page may be left at once.
  const release = erp.hold({ path: '/PedidosPendientesPlanificacionXLineaProduccion', times: 1 })
  await board.drag(pending.first(), planned.nth(1))
  // The lookup is still held here, so the planning itself has to happen after the board is gone.
  await app.pressBack()
  release()
  await expect(app.toasts).toContainText('Pedido planificado')
  expect(plannedAt(erp, 431)).toContain('43041:3')
})

test('pallets that were planned beyond the order are taken back once', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  // Set before opening, so the board shows -2, and dropping the card would take two pallets back
  // from the plan.
  erp.datos.asignaciones.find(fila => fila.idLineaPedido === 43041)!.pales = -2
  await board.open()
  // With its row gone, nothing is left to take back and the amount counts as 0. Going on with -2
  // would take the same two pallets off twice.
  erp.datos.asignaciones = erp.datos.asignaciones.filter(fila => fila.idLineaPedido !== 43041)
  await board.drag(board.pending.first(), board.planned.nth(1))
  await expect(app.dialog).toContainText('Palés: -2 → 0')
  expect(erp.sent(PLANNING)).toEqual([])
})

test('what another tablet plans, takes back or adds changes its list on the open board', async ({
  page,
  app,
  erp,
}) => {
  // Has to come before the page loads, so that the board's timers run on the clock that is moved
  // forward below.
  await page.clock.install()
  app.preset({ settings: { 'Alertas.ActivarConFiltro': true } })
  const board = boardOf({ page, app, erp })
  const labels = erp.datos.personalizaciones.find(({ operacion }) => operacion.Nombre === 'Pedir etiquetas')!
  // Prepared for an order line that is not on the board yet: its card arrives by refresh, and must
  // then bring this button along.
  labels.idsEntidad!.push(idParteDe(lineaPedidoDe(erp.datos, 43073), 43))
  planificar(erp.datos, 432, 43031, 1) // The ERP calls an order at two points divided too.
  await board.open()
  await board.drag(board.planned.nth(2), board.pending.first())
  await expect(board.pending).toHaveText([/A-4303/, /A-4304-1/, /A-4304-2/, /A-4305-1/, /A-4305-2/])
  await board.settled()

  // Four changes at once: 43021 goes from planned back to 3 pending, 43073 is new with 2, all 5 of
  // 43041 are planned at this point, and 1 of the 3 of 43042 goes to the other point, which leaves
  // 2.
  erp.datos.planificaciones = erp.datos.planificaciones.filter(fila => fila.idLineaPedido !== 43021)
  asignar(erp.datos, 43021, 43, 3)
  asignar(erp.datos, 43073, 43, 2)
  asignar(erp.datos, 43041, 43, -5)
  planificar(erp.datos, 431, 43041, 5)
  asignar(erp.datos, 43042, 43, -1)
  planificar(erp.datos, 432, 43042, 1)
  // Nothing is pressed: the board has to fetch the new lists by itself within these thirty
  // seconds.
  await page.clock.fastForward(30_000)
  await expect(board.planned).toHaveText([/A-4301/, /A-4304.*5 palés/])
  // The card that was taken back here keeps its place.
  const ordered = [/A-4303/, /A-4304-2/, /A-4305-1/, /A-4305-2/, /A-4302.*3 palés/, /A-4307/]
  await expect(board.pending).toHaveText(ordered)
  await expect(board.pending.last()).toContainText('Pedir etiquetas')
  await page.clock.fastForward('05:00')
  // A-4307 was not on the board when it opened, so the latest alert request must be built from the
  // list as it is now.
  await expect
    .poll(() => JSON.stringify(erp.sent('/ObtenerAlertasNotificacion').at(-1)))
    .toContain('pedido de venta A-4307')
  await expect(board.pending.nth(1)).toHaveText(/A-4304-2.*2 palés/) // The third is planned at the other point.
})

test('a card that signing out leaves unplanned is named', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  await board.open()
  // Held without a limit of times, so no such lookup is answered before the release, which comes
  // after signing out.
  const release = erp.hold({ path: '/PedidosPendientesPlanificacionXLineaProduccion' })
  await board.drag(board.pending.first(), board.planned.nth(1))
  await app.pressBack()
  await signOut(page)
  release()
  await app.open('/')
  await expect(app.dialog).toContainText(/No se ha enviado: A-4304 · Naranja/)
  // The late reply must not plan anything for a user who has signed out; naming the card is all
  // that is left.
  expect(erp.sent(PLANNING)).toEqual([])
})

test('the outputs ask about an order as it is planned by then', async ({ page, app, erp }) => {
  await openOutputs({ page, app, erp })
  await upToPedidos({ app })
  // The order was picked from a list loaded before this. The question must therefore count both
  // the 2 pallets at the north point and the 3 that have just come to the south one.
  planElsewhere(erp, 43031, 3)
  await confirmPedido({ app })
  // The number after A-4303 appears because the order now stands at two points, which the ERP
  // treats as divided.
  await expect(app.dialog).toContainText(/A-4303-\d ya está planificado/)
  await expect(app.dialog).toContainText(
    'Tiene 2 palés en Paletizador norte · 3 palés en Paletizador sur. ¿Planificar además 2 palés en Paletizador de apoyo?',
  )
  await app.answer('Cancelar')

  await upToPedidos({ app })
  // Set after the list of orders is open, so that it is the lookup on confirming that fails.
  erp.fail({ path: '/PedidosPlanificadosLineaDeProduccion', status: 500, times: 1 })
  await confirmPedido({ app })
  await expect(app.toasts).toContainText('ha respondido con un error')

  // By now the floor has finished it.
  await upToPedidos({ app })
  erp.datos.planificaciones = erp.datos.planificaciones.filter(fila => fila.idLineaPedido !== 43031)
  await confirmPedido({ app })
  await expect(app.dialog).toContainText(/A-4303 · Naranja.*Ya no está en el ERP/s)
  expect(erp.sent(PLANNING)).toEqual([])
})

test('an output that another tablet has put at a point is not moved from there', async ({
  page,
  app,
  erp,
}) => {
  const { salida, record, button } = await openOutputs({ page, app, erp })
  // The point and the tick are toggled by plain clicks, so each call relies on the point being
  // closed and output 4 unticked.
  const assign = async () => {
    await button('Paletizador de apoyo').click()
    await salida(4).getByRole('checkbox').click()
    await button('Asignar').click()
  }
  // Changed in the data alone: the screen still shows no point for output 4, hence the dash in the
  // dialog.
  record(4).idPunto = 432
  await assign()
  await expect(app.dialog).toContainText('Salida 4: – → Paletizador sur')
  await app.answer()
  await expect(salida(4)).toContainText('Paletizador sur')
  expect(record(4).idPunto).toBe(432)

  await assign() // Now it is meant.
  await expect(salida(4)).toContainText('Paletizador de apoyo')
  expect(record(4).idPunto).toBe(433)

  // The screen still shows the spare point, but the ERP already has what unassigning would bring
  // about, so there is no difference to ask about.
  record(4).idPunto = undefined // As is meant here, too.
  await salida(4).getByRole('checkbox').click()
  await button('Desasignar').click()
  await expect(salida(4)).not.toContainText('Paletizador')
  await expect(app.dialog).toBeHidden()
})

test('a card goes to its place among what the point has now', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  const { planned, pending } = board
  await board.open()
  // Another tablet has put an urgent order first, and the floor has finished one.
  const urgent = planificar(erp.datos, 431, 43051, 1)
  urgent.Orden = 0
  // The board still shows 43011, 43021, 43031, while the point now has 43051, 43011, 43031.
  erp.datos.planificaciones = erp.datos.planificaciones.filter(fila => fila.idLineaPedido !== 43021)

  // Drops 43031 before 43021, which no longer exists. Its place then follows from the neighbour
  // that is left: after 43011, and with the urgent 43051 still first.
  await board.drag(planned.nth(2), planned.nth(1))
  await expect(app.toasts).toContainText('Secuencia de pedidos guardada')
  expect(plannedAt(erp, 431)).toEqual(['43051:1', '43011:6', '43031:2'])
  await board.settled()

  // The ERP plans the order and only then fails the reply. The board must find out that it is
  // done: 43041 may stand there just once, with its 5 pallets.
  erp.fail({ path: PLANNING, afterWork: true, times: 1 })
  await board.drag(pending.first(), planned.nth(1))
  await expect(app.toasts).toContainText('Pedido planificado')
  await board.settled()
  await expect(planned).toHaveText([/A-4305/, /A-4304.*5 palés/, /A-4301/, /A-4303/])
  expect(plannedAt(erp, 431)).toEqual(['43051:1', '43041:5', '43011:6', '43031:2'])

  erp.fail({ path: '/CambiarOrdenPedidosPlanificados', status: 504, times: 1 })
  await board.drag(pending.first(), planned.nth(1))
  await expect(app.dialog).toContainText(/Cambiar.*A-43.*504/s)
})

test('an incident that grows while it is open is settled only as it is now', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  const confirm = board.sheet.getByRole('button', { name: 'Confirmar' })
  await board.open()
  await board.pressIncident('Aumento')
  erp.datos.incidenciasPlanificacion.find(({ idLineaPedido }) => idLineaPedido === 43042)!.pales = 4
  await confirm.click()
  await expect(app.dialog).toContainText('Palés: 2 → 4')
  // Nothing has been added yet, neither the 2 that were shown nor the 4 there are now.
  expect(pendingOf(erp, 43042)).toEqual({ 43: 3 })
  await app.answer()
  await app.popup.getByRole('button', { name: 'Aumento' }).click()
  await expect(board.sheet).toContainText('Palés: 4')
  await confirm.click()
  // The 3 that were pending plus the 4 of the incident as it is now.
  await expect.poll(() => pendingOf(erp, 43042)).toEqual({ 43: 7 })
})

test('of two like incidents the one that was pressed is settled, also when its reply is lost', async ({
  page,
  app,
  erp,
}) => {
  const board = boardOf({ page, app, erp })
  const incidents = erp.datos.incidenciasPlanificacion
  const first = incidents.find(({ idLineaPedido }) => idLineaPedido === 43042)!
  // A copy that differs in its pallets alone, so the order line is not enough to tell which one
  // was pressed.
  incidents.push({ ...first, pales: 4 })
  await board.open()
  await board.button('Incidencias').click()
  await app.popup.getByRole('button', { name: 'Aumento' }).last().click()
  await expect(board.sheet).toContainText('Palés: 4')
  erp.fail({ path: '/GestionarIncidenciasPlanificacionLineaPedidoVenta', afterWork: true, times: 1 })
  await board.sheet.getByRole('button', { name: 'Confirmar' }).click()
  await expect(board.sheet).toBeHidden()
  // 3 pending and the 4 of the pressed incident. Settling the other one would give 5, and settling
  // this one again after the lost reply 11.
  await expect(board.pending.nth(1)).toContainText('7 palés')
  // Compared by identity, so it is the untouched first incident itself that must remain, not one
  // that looks like it.
  expect(incidents).toContain(first)
})

test('a distribution that comes too late goes on with what is left', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  await board.open()
  await board.edit('A-4304-1')
  await board.inPopup('Repartir entre líneas').click()
  await board.addDestination('L2', 5)
  planElsewhere(erp, 43041, 2)
  await board.inPopup('Confirmar').click()
  await expect(app.dialog).toContainText('Palés: 5 → 3')
  await app.answer()

  // The figure and its label are read as one text without a space: 3 is the new maximum.
  await expect(app.popup).toContainText('3Máximo de palés')
  // The destination still asks for 5, more than the 3 left, so it is replaced by one of 2.
  await board.inPopup('Eliminar').click()
  await app.popup.getByRole('textbox', { name: 'Palés' }).fill('2')
  await board.inPopup('Añadir').click()
  planElsewhere(erp, 43041, 1) // Enough are left.
  await board.inPopup('Confirmar').click()
  await expect(app.toasts).toContainText('Pedido repartido')
  expect(pendingOf(erp, 43041)).toEqual({ 2: 2 })
})

// Each case gives the test's title, the fields changed on the order line, and the text expected
// for it. That text goes into a regular expression as it is, so special characters would need
// escaping.
for (const [what, change, told] of [
  ['has got its production order elsewhere', { idOrdenProduccion: 77 }, '– → PP / 77'],
  ['has been cancelled', { PedidoVenta: { EstadoPedido: 4 } }, '– → ya no sale ese día'],
] as const)
  test(`an order line that ${what} is named, and the others go on`, async ({ page, app, erp }) => {
    const board = boardOf({ page, app, erp })
    const confirm = board.sheet.getByRole('button', { name: 'Confirmar' })
    await board.open()
    await board.tickOrderLines('CDE-3470')
    // Made between ticking and confirming. The assignment is shallow: in the second case the whole
    // `PedidoVenta` is replaced, not just its state.
    Object.assign(
      erp.datos.lineasPedido.find(({ Id }) => Id === 43061)!,
      change,
    )
    await board.inPopup('Confirmar').click()
    await confirm.click()
    const alert = app.dialog.filter({ hasText: 'Ha cambiado' })
    await expect(alert).toContainText('Crear órdenes de producción')
    await expect(alert).toHaveText(new RegExp(`A / 4306 - 1 .*: ${told}`))
    await app.answer()
    await expect(app.popup.locator('.card').getByRole('checkbox', { checked: true })).toHaveCount(1)
    await board.inPopup('Confirmar').click()
    await expect(board.sheet).toContainText('Líneas marcadas: 1')
    await confirm.click()
    await expect.poll(() => [43061, 43062].map(id => pendingOf(erp, id))).toEqual([{}, { 43: 2 }])
  })
