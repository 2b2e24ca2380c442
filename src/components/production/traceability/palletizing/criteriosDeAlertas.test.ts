/*
 * Checks which search texts come out of the three alert settings and the orders at a point.
 */
import { useSettingRef } from '@tillora/settings'
import { expect, it } from 'vitest'
import { criteriosDeAlertas } from './criteriosDeAlertas'

/**
 * Without the dot both are 1234, so the two orders must yield one text.
 */
const dos = [{ Pedido: '1.234' }, { Pedido: '1234' }]

it.each([
  [true, true, true, dos, ['pedido de venta 1234', 'en el punto de paletizado P1']],
  [true, true, true, [], []],
  [true, false, true, dos, ['en el punto de paletizado P1']],
  [false, true, true, [], ['pedido de venta ', 'en el punto de paletizado ']],
  [false, false, false, dos, []],
])(
  'filtered %s, of orders %s, of plannings %s, with %j',
  (filtrar, modificados, planificados, pedidos, textos) => {
    // Set before the call, because the function reads the settings while it runs; each row sets
    // all three, so none leaks into the next.
    useSettingRef('Trazabilidad.Alertas.FiltrarPorLineaYPuntoPaletizadoSeleccionado').value = filtrar
    useSettingRef('Trazabilidad.Alertas.MostrarAlertasPedidosModificados').value = modificados
    useSettingRef('Trazabilidad.Alertas.PlanificacionesYDesplanificaciones').value = planificados
    expect(criteriosDeAlertas('P1', pedidos).map(({ TextoBusqueda }) => TextoBusqueda)).toEqual(textos)
  },
)
