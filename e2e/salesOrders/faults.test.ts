import { expect } from '../fixtures'
import { testFaults, type Scene } from '../support/faultTable'
import { lineasOf, pedidosOf, salesOrders, SAVE } from './salesOrderPages'

/** An error reply's own message is shown. */
const noReplyText = /^Error$|Error(?=Aceptar|\s)|Compruebe la conexión/

testFaults('saving a new order', {
  path: SAVE,
  noReplyText,
  afterLostReply: 'asks',
  async prepare(scene) {
    const orders = salesOrders(scene)
    await orders.startOrder('N-1')
    return orders.button('Guardar')
  },
  expectRecorded: ({ erp }) => expect(pedidosOf(erp, 'N-1')).toHaveLength(1),
  expectShown: ({ app }) => expect(app.toasts).toContainText('Pedido guardado'),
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
  retry: scene => salesOrders(scene).button('Eliminar').click(),
  expectRecorded({ erp }) {
    expect(pedidosOf(erp, 'ALB-310')).toEqual([])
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
    return () => askToDeleteLine(scene) // It does not get as far as its question.
  },
  expectRecorded: ({ erp }) => expect(lineasOf(erp, 'ALB-310')).toEqual(['LAN45 4', 'CLV1X 1', 'POM40 1']),
  expectShown: scene => expect(salesOrders(scene).row('Limón')).toBeHidden(),
})
