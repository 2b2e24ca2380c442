import { isLocked, tellStillWaiting, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido } from '@/js/services/traceability/gestionPedidos/planificacion'
import {
  callCambiarOrdenPedidosPlanificados,
  callFinalizarFabricacionLineaPedido,
} from '@/js/services/traceability/paletizado/pedidos'
import type { Pedido } from '../work'
import { puntoSubject } from '../puntoSubject'
import type { Station } from '../useStation'

const HAS_PALE_EN_CURSO = '214'
const NOT_FINISHED = 'El pedido no pudo ser finalizado'
const NOT_FINISHED_IN_PROGRESS = `${NOT_FINISHED}. El pedido esta en curso y tiene un palé en producción es necesario finalizar el palé en curso antes de finalizar la producción`

const { Failure, Toast } = BkNotification

/** What is done to the planned orders themselves: their sequence, their end, their quantity. */
export function usePlannedPedidos(station: Station) {
  const { punto, pedidos, pedidoSeleccionado, operate, reload } = station
  const subject = () => punto.value && puntoSubject(punto.value)
  const saving = useErpCall({ subject })
  const { isSavingOrder } = station
  let unsaved: string | undefined

  /** Quick moves are saved one after another, and of those that wait only the newest. */
  async function sort(updated: Pedido[]) {
    if (!isSavingOrder.value && isLocked(subject())) return tellStillWaiting()
    station.reorder(updated)
    unsaved = updated.flatMap(pedido => pedido.IdPartesProduccionPrevistoSalidaPuntoPaletizado || []).join()
    if (isSavingOrder.value) return

    isSavingOrder.value = true
    while (unsaved) {
      const ids = unsaved
      unsaved = undefined
      // Each by itself: one that is given up must not keep the next from being sent.
      if (await saving.writeAction(() => callCambiarOrdenPedidosPlanificados(ids), { preloader: false }))
        Toast(t('production.palletizing.info.orderChangedSuccessfully'))
    }
    isSavingOrder.value = false
  }

  function move(step: -1 | 1) {
    const pedido = pedidoSeleccionado.value
    if (!pedido) return Failure(t('production.palletizing.info.needToSelectAnOrder'))
    const position = pedidos.value.indexOf(pedido)
    const neighbour = pedidos.value[position + step]
    if (neighbour) return sort(pedidos.value.with(position, neighbour).with(position + step, pedido))
    Failure(
      step < 0
        ? t('production.palletizing.info.orderAlreadyHasHighestPriority')
        : t('production.palletizing.info.orderAlreadyHasLowestPriority'),
    )
  }

  const end = (pedido: Pedido) =>
    operate(async erp => {
      const { IdPartesProduccionPrevistoSalidaPuntoPaletizado: idPlanificacion, IdLineaPedidoVenta } = pedido
      const done = await erp.writeAction(
        () => callFinalizarFabricacionLineaPedido(idPlanificacion, punto.value!.Id, IdLineaPedidoVenta),
        {
          preloader: 'Finalizando línea de pedido',
          onRefused: ({ Codigo }) =>
            Codigo === HAS_PALE_EN_CURSO ? Failure(NOT_FINISHED_IN_PROGRESS, 6000) : Failure(NOT_FINISHED),
          tellFailure: () => Failure(NOT_FINISHED),
        },
      )
      if (!done) return
      Toast('Línea de pedido finalizada')
      void reload()
    })

  /** Sets the planned pallets to those that the customer still waits for. `onAnswer` runs on a yes and on a no. */
  const adjustQuantity = (pedido: Pedido, onAnswer: () => void) =>
    operate(async erp => {
      const reply = await erp.writeReply(
        () =>
          callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido(
            punto.value!.Id,
            pedido.IdLineaPedidoVenta,
            pedido.IdPartesProduccionPrevistoSalidaPuntoPaletizado,
            pedido.OrdenProduccion?.Id ?? 0,
          ),
        { preloader: t('common.updatingQuantities') },
      )
      if (!reply) return
      onAnswer()
      if (!reply.Valor) return toastRefusal(reply)
      Toast(reply.Mensaje)
      void reload()
    })

  return { sort, move, end, adjustQuantity }
}
