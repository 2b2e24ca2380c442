/*
 * Changes a point's planned orders in the ERP: their sequence, the end of an order line and the
 * planned quantity. A new sequence is shown at once and saved behind it by a loop with its own
 * call object, while `porGuardar` holds the one still to be sent. Ending and adjusting go through
 * the `operar` of `puesto` and reload the orders after a success.
 */
import { toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido } from '@/js/services/traceability/gestionPedidos/planificacion'
import {
  callCambiarOrdenPedidosPlanificados,
  callFinalizarFabricacionLineaPedido,
} from '@/js/services/traceability/paletizado/pedidos'
import type { Pedido } from '../trabajo'
import type { Puesto } from '../usePuestoDePaletizado'

/**
 * A string, because it is compared strictly with the reply's `Codigo`.
 */
const CON_PALE_EN_CURSO = '214'
const NO_FINALIZADO = 'El pedido no pudo ser finalizado'
const NO_FINALIZADO_EN_CURSO = `${NO_FINALIZADO}. El pedido esta en curso y tiene un palé en producción es necesario finalizar el palé en curso antes de finalizar la producción`

const { Failure, Toast } = BkNotification

/** What is done to the planned orders themselves: their sequence, their end, their quantity. */
export function usePedidosPlanificados(puesto: Puesto) {
  const { punto, pedidos, pedidoSeleccionado, operar, recargar } = puesto
  const guardado = useErpCall()
  let porGuardar: string | undefined

  /** Quick moves are saved one after another, and of those that wait only the newest. */
  async function ordenar(nuevos: Pedido[]) {
    puesto.reordenar(nuevos)
    // Orders without an id are left out by the empty array: ids 7, null and 9 become "7,9".
    porGuardar = nuevos.flatMap(pedido => pedido.IdPartesProduccionPrevistoSalidaPuntoPaletizado || []).join()
    // Leaving is enough here, because the running loop looks at `porGuardar` again after each
    // write. If B and then C arrive while A is being saved, C replaces B and is sent next.
    if (guardado.busy.value) return

    puesto.guardandoOrden.value = true
    await guardado.operation(async erp => {
      while (porGuardar) {
        const ids = porGuardar
        // Cleared before the write, not after it, or a move made during the write would be lost.
        porGuardar = undefined
        if (await erp.writeAction(() => callCambiarOrdenPedidosPlanificados(ids), { preloader: false }))
          Toast(t('production.palletizing.info.orderChangedSuccessfully'))
      }
    })
    puesto.guardandoOrden.value = false
  }

  function mover(paso: -1 | 1) {
    const pedido = pedidoSeleccionado.value
    if (!pedido) return Toast(t('production.palletizing.info.needToSelectAnOrder'))
    const lugar = pedidos.value.indexOf(pedido)
    // Beyond either end there is no neighbour: from place 0 with -1 the index is -1, which gives
    // undefined and leads to the toast below.
    const vecino = pedidos.value[lugar + paso]
    // Each `with` returns a copy, so the current list stays intact. With B selected in [A, B, C]
    // and -1, the first gives [A, A, C] and the second [B, A, C].
    if (vecino) return ordenar(pedidos.value.with(lugar, vecino).with(lugar + paso, pedido))
    Toast(
      paso < 0
        ? t('production.palletizing.info.orderAlreadyHasHighestPriority')
        : t('production.palletizing.info.orderAlreadyHasLowestPriority'),
    )
  }

  const terminar = (pedido: Pedido) =>
    operar(async erp => {
      const { IdPartesProduccionPrevistoSalidaPuntoPaletizado: idPlanificacion, IdLineaPedidoVenta } = pedido
      const hecho = await erp.writeAction(
        () => callFinalizarFabricacionLineaPedido(idPlanificacion, punto.value!.Id, IdLineaPedidoVenta),
        {
          preloader: 'Finalizando línea de pedido',
          // The refusal code only chooses the message; either way `hecho` is falsy and the orders
          // are not reloaded.
          onRefused: ({ Codigo }) =>
            Codigo === CON_PALE_EN_CURSO ? Failure(NO_FINALIZADO_EN_CURSO, 6000) : Failure(NO_FINALIZADO),
          tellFailure: () => Failure(NO_FINALIZADO),
        },
      )
      if (!hecho) return
      Toast('Línea de pedido finalizada')
      void recargar()
    })

  /** Sets the planned pallets to those that the customer still waits for. `alResponder` runs on a yes and on a no. */
  const ajustarCantidad = (pedido: Pedido, alResponder: () => void) =>
    operar(async erp => {
      // The whole reply is needed here, since a refusal must also reach `alResponder` and show its
      // own message.
      const respuesta = await erp.writeReply(
        () =>
          callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido(
            punto.value!.Id,
            pedido.IdLineaPedidoVenta,
            pedido.IdPartesProduccionPrevistoSalidaPuntoPaletizado,
            pedido.OrdenProduccion?.Id ?? 0,
          ),
        { preloader: t('common.updatingQuantities') },
      )
      if (!respuesta) return
      // Runs before `Valor` is looked at, so that a refusal counts as an answer too. Without a
      // reply it is not called.
      alResponder()
      if (!respuesta.Valor) return toastRefusal(respuesta)
      Toast(respuesta.Mensaje)
      void recargar()
    })

  return { ordenar, mover, terminar, ajustarCantidad }
}
