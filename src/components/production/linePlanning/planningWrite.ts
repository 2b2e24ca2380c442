import type { Respuesta } from '@tillora/common/respuesta'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { toastConnectionFailed, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { t, withColon } from '@/js/i18n'

// It belongs to no page: a card that was dropped is planned also when its page is left at once.
const { readAction } = useErpCall()

const describe = (pedido: PedidoPlanificadoParaPaletizado) =>
  [pedido.Pedido, pedido.Producto?.Nombre, `${withColon(t('common.pallets'))} ${pedido.CantidadPalet}`].join(
    ' · ',
  )

/** Planning all pallets of an order line at a point. The planner names the same work and place. */
export const planningWrite = (
  pedido: PedidoPlanificadoParaPaletizado,
  productionLineId: number,
  palletizingPointId: number,
) => ({
  subject: `planificacion:${pedido.IdLineaPedidoVenta}` as const,
  planning: {
    as: 'planificar' as const,
    what: describe(pedido),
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

type Pedidos = PedidoPlanificadoParaPaletizado[]

/** Of all cards of its order line together. */
export const palesIn = (pedidos: Pedidos, { IdLineaPedidoVenta }: PedidoPlanificadoParaPaletizado) =>
  pedidos.reduce(
    (sum, pedido) => sum + (pedido.IdLineaPedidoVenta === IdLineaPedidoVenta ? pedido.CantidadPalet : 0),
    0,
  )

/**
 * The floor and other tablets go on working while an order line is shown. Unless this gives true, nothing may be
 * planned, and the user has been told why: it has changed, or (undefined) the ERP has not said.
 */
export async function isStillAsShown(
  pedido: PedidoPlanificadoParaPaletizado,
  shown: Pedidos,
  callCurrent: () => Promise<Respuesta<Pedidos>>,
  preloader: string | false,
) {
  const isSameSession = watchSession()
  const current = await readAction(callCurrent, {
    preloader,
    tellFailure: toastConnectionFailed,
    onRefused: toastRefusal,
  })
  // A dropped card looks planned already.
  if (!isSameSession()) return BkNotification.Alert(describe(pedido), t('common.unconfirmed.lateRefusal'))
  if (current === undefined) return
  const isSame = palesIn(current ?? [], pedido) === palesIn(shown, pedido)
  if (!isSame) BkNotification.Failure(t('planner.plan.changed'))
  return isSame
}
