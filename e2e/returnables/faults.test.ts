import { expect, test } from '../fixtures'
import { testFaults, type RiskyWrite } from '../support/faultTable'
import { returnables } from './returnablesPage'

test.use({ preset: { settings: { 'Retornables.MostrarFirma': false } } })

const storing = (cantidad: number): Omit<RiskyWrite, 'path' | 'prepare'> => ({
  afterLostReply: 'asks',
  noReplyText: 'Error al crear el movimiento',
  expectRecorded: ({ erp }) =>
    expect(erp.datos.movimientosRetornables.filter(({ Id }) => Id > 22)).toMatchObject([
      { Lineas: [{ Cantidad: cantidad }] },
    ]),
  expectShown: scene =>
    expect(
      returnables(scene).card('Movimiento 23').or(scene.app.toasts.getByText('Se ha creado')).first(),
    ).toBeVisible(),
})

testFaults('a new movement', {
  ...storing(40),
  path: '/SaveReturnableItemMovement',
  async prepare(scene) {
    const { startMovimiento, addLinea, button } = returnables(scene)
    await startMovimiento('R10')
    await addLinea('CAJ20', 40)
    return button('Guardar')
  },
})

testFaults('serving an order', {
  ...storing(144),
  path: '/CreateReturnableItemMovementFromOrder',
  async prepare(scene) {
    const { open, serveAll, button } = returnables(scene)
    await open('Pedido 16')
    await serveAll('CAJ20')
    return button('Crear movimiento')
  },
})
