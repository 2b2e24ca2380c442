/*
 * Runs two writes through the shared fault table: storing a movement entered by hand, and creating
 * one from an order. The prepare steps bring the page to the point of sending and return the
 * button that does it, while the expectations compare what the ERP has recorded with what the user
 * sees. Signatures are switched off, so no signing sheet comes between the button and the result.
 */
import { expect, test, type Erp, type Scene } from '../fixtures'
import { testFaults, type RiskyWrite } from '../support/faultTable'
import { returnables } from './returnablesPage'

test.use({ preset: { settings: { 'Retornables.MostrarFirma': false } } })

/** What has been recorded of an article since the start. */
const recordedOf = ({ datos }: Erp, articulo: string) =>
  datos.movimientosRetornables
    .flatMap(({ Id, Lineas }) => (Id > 22 ? (Lineas ?? []) : []))
    .filter(({ Articulo }) => Articulo?.Codigo === articulo)
    .map(({ Cantidad }) => Cantidad)

/**
 * The whole list is compared, so a write recorded twice fails as surely as a missing one: [40, 40]
 * is not [40].
 */
const storing = (cantidad: number): Pick<RiskyWrite, 'expectRecorded' | 'expectShown'> => ({
  expectRecorded: ({ erp }) => expect(recordedOf(erp, 'CAJ20')).toEqual([cantidad]),
  expectShown: scene =>
    expect(
      returnables(scene)
        .card('Movimiento 23')
        .or(scene.app.toasts.getByText(/Se ha creado|Registrado/))
        .first(),
    ).toBeVisible(),
})

async function enterMovimiento(scene: Scene) {
  const { startMovimiento, addLinea, button } = returnables(scene)
  await startMovimiento('R10')
  await addLinea('CAJ20', 40)
  return button('Guardar')
}

testFaults('a new movement', {
  slowToo: true,
  ...storing(40),
  path: '/SaveReturnableItemMovement',
  prepare: enterMovimiento,
  counts: {
    what: '40 CAJ20',
    async enterAgain(scene) {
      const { button, inSheet } = returnables(scene)
      await button('Volver').click()
      await inSheet('Confirmar').click()
      return enterMovimiento(scene)
    },
    enterMore: scene => returnables(scene).addLinea('PALOT', 2),
    expectMore: ({ erp }) => expect(recordedOf(erp, 'PALOT')).toEqual([2]),
  },
})

testFaults('serving an order', {
  ...storing(200),
  path: '/CreateReturnableItemMovementFromOrder',
  counts: {
    what: '200 CAJ20',
    // A total of 6 is recorded as 6, since nothing of this line was served before.
    enterMore: scene => returnables(scene).serve('PALOT', 6),
    expectMore: ({ erp }) => expect(recordedOf(erp, 'PALOT')).toEqual([6]),
  },
  async prepare(scene) {
    const { open, serveAll, button } = returnables(scene)
    await open('Pedido 15')
    await serveAll('CAJ20')
    return button('Crear movimiento')
  },
})
