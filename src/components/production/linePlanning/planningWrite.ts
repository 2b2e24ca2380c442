import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { byToast, type ErpSteps } from '@/composables/useErpCall'
import { t, withColon } from '@/js/i18n'
import { callObtenerPedidosPendientesPlanificacionXLineaProduccion } from '@/js/services/traceability/gestionPedidos/pedidosDeLinea'
import { callPlanificarPedidoEnPuntoPaletizado } from '@/js/services/traceability/gestionPedidos/planificacion'
import { joinNames } from '@/js/utils/joinNames'

type Pedidos = PedidoPlanificadoParaPaletizado[]

/** As the cards have it. */
export const numberOf = ({ Pedido, Orden }: PedidoPlanificadoParaPaletizado) => `${Pedido}-${Orden}`

/** "2 palés en P3". */
export const palesAt = (count: number, place: string | null | undefined) =>
  place
    ? t('production.manageProductionLines.info.palletsAt', { place }, count)
    : `${withColon(t('common.pallets'))} ${count}`

const describe = (pedido: PedidoPlanificadoParaPaletizado) =>
  [pedido.Pedido, pedido.Producto?.Nombre, `${withColon(t('common.pallets'))} ${pedido.CantidadPalet}`].join(
    ' · ',
  )

/** Of all cards of its order line together. */
export const palesIn = (pedidos: Pedidos, { IdLineaPedidoVenta }: PedidoPlanificadoParaPaletizado) =>
  pedidos.reduce(
    (sum, pedido) => sum + (pedido.IdLineaPedidoVenta === IdLineaPedidoVenta ? pedido.CantidadPalet : 0),
    0,
  )

/**
 * What the order line has pending on its production line, if that is as much as is `needed`: other tablets plan its
 * pallets too. Undefined when nothing may be sent.
 */
export const readPending = (
  steps: ErpSteps,
  pedido: PedidoPlanificadoParaPaletizado,
  needed: number,
  idLinea: number,
  preloader: string | false,
) =>
  steps.onNow({
    what: describe(pedido),
    async read() {
      const call = () => callObtenerPedidosPendientesPlanificacionXLineaProduccion(idLinea)
      const pedidos = await steps.readAction(call, { preloader, ...byToast(), mayBeNone: true })
      return pedidos === undefined ? undefined : { pales: palesIn(pedidos ?? [], pedido) }
    },
    shown: { pales: needed },
    // Where more is planned than ordered, a negative number is pending.
    judgedBy: ({ pales }) => ({ [t('common.pallets')]: (needed < 0 ? Math.max : Math.min)(pales, needed) }),
  })

/** Planning all pallets of an order line at a point. The planner names the same work and place. */
export function planningWrite(
  pedido: PedidoPlanificadoParaPaletizado,
  productionLineId: number,
  punto: PuntoPaletizado,
) {
  const planificacion = {
    salesOrderLineId: pedido.IdLineaPedidoVenta,
    palletizingPointId: punto.Id,
    productionLineId,
    quantity: pedido.CantidadPalet,
    productionOrderId: pedido.OrdenProduccion?.Id,
    plannedProductionOutputPartId: pedido.ParteProduccionPrevistoSalida?.Id,
  }
  return {
    subject: `planificacion:${pedido.IdLineaPedidoVenta}` as const,
    planning: { as: 'planificar' as const, what: joinNames(describe(pedido), punto.Nombre), sent: null },
    callPlan: () => callPlanificarPedidoEnPuntoPaletizado(planificacion),
  }
}
