/*
 * Checks which search texts the alert criteria yield under each mix of the three settings. The
 * settings are shared refs that the code reads at call time, so each case must set them before it
 * calls.
 */
import { useSettingRef } from '@tillora/settings'
import { expect, it } from 'vitest'
import { alertCriteria, boardAlertCriteria } from './alertCriteria'

/**
 * Without its dot the first becomes 1234 as well, so the Set leaves one text for both.
 */
const two = [{ Pedido: '1.234' }, { Pedido: '1234' }]

// Unfiltered, each text ends after its prefix and so fits any order or point, even with no orders
// given. Filtered without orders, nothing is asked.
it.each([
  [true, true, true, two, ['pedido de venta 1234', 'en el punto de paletizado P1']],
  [true, true, true, [], []],
  [true, false, true, two, ['en el punto de paletizado P1']],
  [false, true, true, [], ['pedido de venta ', 'en el punto de paletizado ']],
  [false, false, false, two, []],
])('filtered %s, of orders %s, of plannings %s, with %j', (isFiltered, modified, planned, pedidos, texts) => {
  useSettingRef('Trazabilidad.Alertas.FiltrarPorLineaYPuntoPaletizadoSeleccionado').value = isFiltered
  useSettingRef('Trazabilidad.Alertas.MostrarAlertasPedidosModificados').value = modified
  useSettingRef('Trazabilidad.Alertas.PlanificacionesYDesplanificaciones').value = planned
  expect(alertCriteria('P1', pedidos).map(({ TextoBusqueda }) => TextoBusqueda)).toEqual(texts)
})

it('the board asks once for orders that differ only in blanks', () => {
  useSettingRef('Trazabilidad.Alertas.FiltrarPorLineaYPuntoPaletizadoSeleccionado').value = true
  useSettingRef('Trazabilidad.Alertas.MostrarAlertasPedidosModificados').value = true
  expect(boardAlertCriteria([{ Pedido: 'A / 12' }, { Pedido: 'A/12' }])).toMatchObject([
    { TextoBusqueda: 'pedido de venta A/12' },
  ])
})
