/*
 * Puts four writes of sales orders through the shared fault table: a new order, an added line, a
 * deleted order and a deleted line. The entering steps return the button that sends the write and
 * serve both for the first attempt and for coming back after a restart. The recorded data must
 * show the write once, whatever happened to its reply.
 */
import { expect, type Erp, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
import { lineasOf, pedidosOf, salesOrders, SAVE } from './salesOrderPages'

/** An error reply of the ERP is shown with its own text. */
const noReplyText = /Compruebe la conexión|error/i

/** In time, late, or on the user's word. */
const expectSaved = ({ app }: Scene) =>
  expect(
    app.toasts
      .getByText(/Pedido guardado|Registrado/)
      .or(app.screen.getByRole('heading', { name: 'Gestión comercial' }))
      .first(),
  ).toBeVisible()

/** After a restart, from then on. */
const discardInterrupted = ({ page, app }: Scene) =>
  page.addLocatorHandler(app.dialog.filter({ hasText: 'Hay un pedido sin guardar' }), () =>
    app.answer('Descartar'),
  )

async function enterOrder(scene: Scene) {
  const orders = salesOrders(scene)
  await orders.startOrder('N-1')
  await orders.addText('uno')
  return orders.button('Guardar')
}

testFaults('saving a new order', {
  path: SAVE,
  noReplyText,
  counts: {
    what: 'N-1',
    // Leaves the unsaved order first and then enters the same one from the start.
    async enterAgain(scene) {
      await salesOrders(scene).button('Volver').click()
      await salesOrders(scene).option('Confirmar').click()
      return enterOrder(scene)
    },
  },
  // The handler must be in place before the order is entered, because the dialog about an
  // interrupted order would cover the page.
  prepare: scene => discardInterrupted(scene).then(() => enterOrder(scene)),
  comeBack: enterOrder,
  // A second order with the same reference fails this too.
  expectRecorded: ({ erp }) => expect(pedidosOf(erp, 'N-1')).toHaveLength(1),
  expectShown: expectSaved,
})

const textosOf = ({ datos }: Erp, texto: string) =>
  datos.textosDePedido.filter(({ TextoLinea }) => TextoLinea === texto)

async function enterLine(scene: Scene) {
  const orders = salesOrders(scene)
  await orders.openOrder()
  await orders.addText('uno')
  return orders.button('Guardar')
}

testFaults('adding a line to an order', {
  path: SAVE,
  noReplyText,
  counts: {
    what: 'A / 4801',
    enterMore: scene => salesOrders(scene).addText('dos'),
    expectMore: ({ erp }) => expect(textosOf(erp, 'dos')).toHaveLength(1),
  },
  prepare: scene => discardInterrupted(scene).then(() => enterLine(scene)),
  comeBack: enterLine,
  expectRecorded: ({ erp }) => expect(textosOf(erp, 'uno')).toHaveLength(1),
  expectShown: expectSaved,
})

testFaults('deleting an order', {
  path: '/EliminarPedidoVenta',
  noReplyText,
  async prepare(scene) {
    const orders = salesOrders(scene)
    await orders.openOrder()
    await orders.button('Eliminar').click()
    return orders.option('Sí, eliminar el pedido')
  },
  // Begins again at the button on the page, not at the confirmation that prepare returned.
  retry: scene => salesOrders(scene).button('Eliminar').click(),
  expectRecorded({ erp }) {
    expect(pedidosOf(erp, 'ALB-310')).toEqual([])
    // The neighbouring order has to keep its line.
    expect(lineasOf(erp, 'ALB-311')).toEqual(['NAV67 3'])
  },
  async expectShown(scene) {
    await expect(salesOrders(scene).row('ALB-311')).toBeVisible()
    await expect(salesOrders(scene).row('ALB-310')).toBeHidden()
  },
})

const askToDeleteLine = (scene: Scene) => salesOrders(scene).onLine('Limón', 'Eliminar línea')

testFaults('deleting an order line', {
  path: '/LineasPedidoVenta',
  noReplyText,
  async prepare(scene) {
    await salesOrders(scene).openOrder()
    await askToDeleteLine(scene)
    return scene.app.dialog.getByRole('button', { name: 'Eliminar' })
  },
  retry: askToDeleteLine,
  async comeBack(scene) {
    await salesOrders(scene).openOrder()
    // Returns a function, not a button, so the question is asked only when the table calls it.
    return () => askToDeleteLine(scene) // Not as far as its question.
  },
  // Every line but the deleted one, in the same order and with its pallets unchanged.
  expectRecorded: ({ erp }) => expect(lineasOf(erp, 'ALB-310')).toEqual(['LAN45 4', 'CLV1X 1', 'POM40 1']),
  expectShown: scene => expect(salesOrders(scene).row('Limón')).toBeHidden(),
})
