import type { BusquedaAlertaNotificacion } from '@tillora/common/alertas'
import { useSettingRef } from '@tillora/settings'
import { EliminarCaracteresContenidosEnUnaCadena } from '@/js/common/BkChainSupport'

/** The texts that the ERP's alerts must contain to concern these orders at this point. */
export function alertCriteria(codigoPunto: string, pedidos: { Pedido: string }[]) {
  const isFiltered = useSettingRef('Trazabilidad.Alertas.FiltrarPorLineaYPuntoPaletizadoSeleccionado').value
  const numeros = pedidos.map(({ Pedido }) => EliminarCaracteresContenidosEnUnaCadena(`${Pedido}`, '.'))
  const texts = new Set<string>()

  if (useSettingRef('Trazabilidad.Alertas.MostrarAlertasPedidosModificados').value)
    for (const numero of isFiltered ? numeros : ['']) texts.add(`pedido de venta ${numero}`)
  if (useSettingRef('Trazabilidad.Alertas.PlanificacionesYDesplanificaciones').value)
    if (!isFiltered || pedidos.length) texts.add(`en el punto de paletizado ${isFiltered ? codigoPunto : ''}`)

  return [...texts].map((TextoBusqueda): BusquedaAlertaNotificacion => ({
    TipoAlertaOrigenBusqueda: 'ControlProduccion',
    TextoBusqueda,
    // The ERP has always been sent these two dates.
    FechaInicioBusqueda: '2022-11-15T09:41:52.330Z',
    FechaFinBusqueda: '2022-11-18T12:41:52.330Z',
  }))
}
