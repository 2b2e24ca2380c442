import type { BusquedaAlertaNotificacion } from '@tillora/common/alertas'
import { useSettingRef } from '@tillora/settings'
import { EliminarCaracteresContenidosEnUnaCadena } from '@/js/common/BkChainSupport'

/** The texts that the ERP's alerts must contain to concern these orders at this point. */
export function criteriosDeAlertas(codigoPunto: string, pedidos: { Pedido: string }[]) {
  const filtrar = useSettingRef('Trazabilidad.Alertas.FiltrarPorLineaYPuntoPaletizadoSeleccionado').value
  const numeros = pedidos.map(({ Pedido }) => EliminarCaracteresContenidosEnUnaCadena(`${Pedido}`, '.'))
  const textos = new Set<string>()

  if (useSettingRef('Trazabilidad.Alertas.MostrarAlertasPedidosModificados').value)
    for (const numero of filtrar ? numeros : ['']) textos.add(`pedido de venta ${numero}`)
  if (useSettingRef('Trazabilidad.Alertas.PlanificacionesYDesplanificaciones').value)
    if (!filtrar || pedidos.length) textos.add(`en el punto de paletizado ${filtrar ? codigoPunto : ''}`)

  return [...textos].map((TextoBusqueda): BusquedaAlertaNotificacion => ({
    TipoAlertaOrigenBusqueda: 'ControlProduccion',
    TextoBusqueda,
    // The ERP has always been sent these two dates.
    FechaInicioBusqueda: '2022-11-15T09:41:52.330Z',
    FechaFinBusqueda: '2022-11-18T12:41:52.330Z',
  }))
}
