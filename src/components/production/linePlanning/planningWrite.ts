import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { t, withColon } from '@/js/i18n'

/** Planning all pallets of an order line at a point. The planner names the same work and place. */
export const planningWrite = (
  pedido: PedidoPlanificadoParaPaletizado,
  productionLineId: number,
  palletizingPointId: number,
) => ({
  subject: `planificacion:${pedido.IdLineaPedidoVenta}` as const,
  planning: {
    as: 'planificar' as const,
    what: [
      pedido.Pedido,
      pedido.Producto?.Nombre,
      `${withColon(t('common.pallets'))} ${pedido.CantidadPalet}`,
    ].join(' · '),
    sent: {
      salesOrderLineId: pedido.IdLineaPedidoVenta,
      palletizingPointId,
      productionLineId,
      quantity: pedido.CantidadPalet,
      productionOrderId: pedido.OrdenProduccion?.Id,
      plannedProductionOutputPartId: pedido.ParteProduccionPrevistoSalida?.Id,
    },
  },
})
