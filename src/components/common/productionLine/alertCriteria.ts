import type { BusquedaAlertaNotificacion } from '@tillora/common/alertas'
import { useSettingRef } from '@tillora/settings'
import {
  EliminarCaracteresContenidosEnUnaCadena,
  EliminarEspaciosEnBlancoContenidosEnUnaCadena,
} from '@/js/common/BkChainSupport'

type Pedidos = { Pedido: string }[]

const isFiltered = () =>
  useSettingRef('Trazabilidad.Alertas.FiltrarPorLineaYPuntoPaletizadoSeleccionado').value

const pedidoTexts = (numeros: string[]) =>
  useSettingRef('Trazabilidad.Alertas.MostrarAlertasPedidosModificados').value
    ? (isFiltered() ? numeros : ['']).map(numero => `pedido de venta ${numero}`)
    : []

const asCriteria = (texts: string[]) =>
  [...new Set(texts)].map((TextoBusqueda): BusquedaAlertaNotificacion => ({
    TipoAlertaOrigenBusqueda: 'ControlProduccion',
    TextoBusqueda,
    // The ERP has always been sent these two dates.
    FechaInicioBusqueda: '2022-11-15T09:41:52.330Z',
    FechaFinBusqueda: '2022-11-18T12:41:52.330Z',
  }))

/** The texts that the ERP's alerts must contain to concern these orders at this point. */
export function alertCriteria(codigoPunto: string, pedidos: Pedidos) {
  const texts = pedidoTexts(
    pedidos.map(({ Pedido }) => EliminarCaracteresContenidosEnUnaCadena(`${Pedido}`, '.')),
  )
  if (useSettingRef('Trazabilidad.Alertas.PlanificacionesYDesplanificaciones').value)
    if (!isFiltered() || pedidos.length)
      texts.push(`en el punto de paletizado ${isFiltered() ? codigoPunto : ''}`)
  return asCriteria(texts)
}

/** The same for the orders on a line's planning board. */
export const boardAlertCriteria = (pedidos: Pedidos) =>
  asCriteria(
    pedidoTexts(pedidos.map(({ Pedido }) => EliminarEspaciosEnBlancoContenidosEnUnaCadena(`${Pedido}`))),
  )
