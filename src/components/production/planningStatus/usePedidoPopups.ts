import type { PedidoDeLinea } from '@tillora/common/traceability/planificacion'
import { reactive } from 'vue'

export type DetalleLineaPedidoEnProduccion = ReturnType<typeof detalleOf>

const detalleOf = (pedido: PedidoDeLinea) => ({
  ParteProduccion: {
    Id: pedido.Id_ParteProduccion,
    Serie: pedido.SerieParteProduccion,
    Numero: pedido.NumeroParteProduccion,
    ParteProduccionReal: { Id: pedido.IdParteProduccionReal },
  },
  LineaPedidoVenta: { Id: pedido.IdLineaPedidoVenta, PedidoVenta: { Id: pedido.Id_PedidoVenta } },
  DireccionDeEnvio: pedido.DireccionEnvio,
  Lote: { Codigo: pedido.CodigoLote ?? '' },
  ReferenciaPedidoVenta: pedido.Referencia,
  ObservacionesPedidoVenta: { Texto: pedido.ObservacionesCabecera ?? '' },
  ObservacionesLineaPedidoVenta: { Texto: pedido.ObservacionesLinea ?? '' },
})

/** The two popups of a card, and the order line that they show. */
export function usePedidoPopups() {
  const popups = reactive({
    detalle: undefined as DetalleLineaPedidoEnProduccion | undefined,
    subtitle: '',
    fechaInicio: undefined as string | null | undefined,
    detail: false,
    workers: false,
  })

  function openPopup(popup: 'detail' | 'workers', pedido: PedidoDeLinea, fechaInicio?: string | null) {
    popups.detalle = detalleOf(pedido)
    popups.subtitle = `${pedido.Pedido} · ${pedido.Producto}`
    popups.fechaInicio = fechaInicio
    popups[popup] = true
  }

  return { popups, openPopup }
}
