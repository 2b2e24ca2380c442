import { asignar, planificar } from '@tillora/demo-erp/packing/planificacion'
import { expect, test, type Erp } from '../fixtures'
import { signOut } from '../support/signInForm'
import { boardOf, choosePedido, openOutputs, plannedAt } from './linePlanningPages'

const PLANNING = '/PlanificarPedidoEnPuntoPaletizado'
const CHANGED = 'El pedido ha cambiado'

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
  await expect(app.toasts).toContainText(CHANGED)
  await expect(pending.first()).toHaveText(/A-4304-1.*3 palés/)
  await board.settled()

  erp.fail({ path: '/PedidosPendientesPlanificacionXLineaProduccion', status: 500, times: 1 })
  await board.drag(pending.first(), planned.nth(1))
  await expect(app.toasts).toContainText('Compruebe la conexión')
  await expect(planned).toHaveCount(3)
  await board.settled()
  expect(erp.sent(PLANNING)).toEqual([])

  // The page may be left at once.
  const release = erp.hold({ path: '/PedidosPendientesPlanificacionXLineaProduccion', times: 1 })
  await board.drag(pending.first(), planned.nth(1))
  await app.pressBack()
  release()
  await expect(app.toasts).toContainText('Pedido planificado')
  expect(plannedAt(erp, 431)).toContain('43041:3')
})

test('a card that signing out leaves unplanned is named', async ({ page, app, erp }) => {
  const board = boardOf({ page, app, erp })
  await board.open()
  erp.hold({ path: '/PedidosPendientesPlanificacionXLineaProduccion' })
  await board.drag(board.pending.first(), board.planned.nth(1))
  await app.pressBack()
  await signOut(page)
  await expect(app.dialog).toContainText(/No se ha registrado.*A-4304 · Naranja/)
  expect(erp.sent(PLANNING)).toEqual([])
})

test('the outputs plan an order only as it was when it was chosen', async ({ page, app, erp }) => {
  await openOutputs({ page, app, erp })
  const confirm = await choosePedido({ page, app, erp })
  planElsewhere(erp, 43031, 2)
  await confirm.click()
  await expect(app.toasts).toContainText(CHANGED)

  await choosePedido({ page, app, erp })
  erp.fail({ path: '/PedidosPlanificadosLineaDeProduccion', status: 500, times: 1 })
  await confirm.click()
  await expect(app.toasts).toContainText('Compruebe la conexión')
  expect(erp.sent(PLANNING)).toEqual([])
})
