/*
 * Backs the popup of one order card, in which the user picks either a smaller number of pallets to
 * split off or another production line, never both. Splitting is handed to the caller through
 * `on.divide`, while moving and adjusting the quantity go to the ERP through the host's `erp` and
 * call `on.change` once accepted. `opened` is shared with the caller and gets closed here. The
 * adjustment is not returned, as it starts from a bus event.
 */
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import { ref, shallowRef, watch, type Ref } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { toastRefusal, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { joinNames } from '@/js/utils/joinNames'
import {
  callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido,
  callAsignarPalesDeLineaPedidoEnOtraLineaDeProduccion,
} from '@/js/services/traceability/gestionPedidos/planificacion'
import { parteIdOf, planningIdOf, type Card } from '../board/boardCards'
import { numberOf, readPending } from '../planningWrite'

/**
 * Read afresh at each action. The card may be replaced while the ERP works, so the functions copy
 * what they need before their first await.
 */
interface Host {
  card: Card
  linea: LineaProduccion | null
  punto: PuntoPaletizado | null
  erp: ErpCall
}

export function usePedidoEditing(
  host: Host,
  opened: Ref<boolean>,
  on: { divide: (pales: number) => void; change: () => void },
) {
  const { isActive } = usePage()
  /** What a new part would take. */
  const pales = ref<number | null>(null)
  const targetLinea = shallowRef<LineaProduccion | null>(null)

  // Each opening starts from the full quantity and no target line, so confirming without a change
  // just closes the popup.
  watch(
    opened,
    isOpen => {
      targetLinea.value = null
      if (isOpen) pales.value = host.card.CantidadPalet
    },
    { immediate: true },
  )

  async function moveTo({ Id, Codigo, Nombre }: LineaProduccion) {
    const { card, linea } = host
    const preloader = t('production.manageProductionLines.assignSalesOrderLine.preloaderText', {
      code: Codigo,
    })
    // A falsy `readPending` ends the operation before anything is written, and then `on.change` is
    // not called either.
    const isMoved = await host.erp.operation(
      async steps =>
        (await readPending(steps, card, card.CantidadPalet, linea?.Id ?? 0, preloader)) &&
        steps.writeAction(
          () =>
            callAsignarPalesDeLineaPedidoEnOtraLineaDeProduccion(
              card.ParteProduccion!.Id,
              parteIdOf(card)!,
              card.CantidadPalet,
              Id,
            ),
          { preloader, onRefused: toastRefusal },
        ),
      {
        what: `${t('production.manageProductionLines.orderDetailsPopup.operations.moveOrder')} · ${card.Pedido}`,
        subject: `planificacion:${card.IdLineaPedidoVenta}`,
      },
    )
    if (!isMoved) return
    BkNotification.Toast(
      joinNames(
        t('production.manageProductionLines.assignSalesOrderLine.successToastText'),
        numberOf(card),
        Nombre,
      ),
    )
    on.change()
  }

  function ConfirmarEdicion() {
    if (!opened.value) return // While the popup slides away its buttons still take an Enter.
    // Of 10 pallets, 4 is a split; 10 or more, 0 or an empty field is none.
    const isDivided = pales.value && pales.value < host.card.CantidadPalet
    if (isDivided && targetLinea.value)
      return BkNotification.Failure(
        t('production.manageProductionLines.orderDetailsPopup.operations.onlyOneToastText'),
      )
    // The watcher that clears `targetLinea` runs only after this function has ended, so the line
    // can still be read below.
    opened.value = false
    if (isDivided) on.divide(pales.value!)
    else if (targetLinea.value) return moveTo(targetLinea.value)
  }

  async function adjustToPedido() {
    const { card, punto } = host
    const orden = card.OrdenProduccion
    if (!orden || !punto) return BkNotification.Failure(t('FuncionalidadNoDisponible'))
    const reply = await host.erp.writeReply(
      () =>
        callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido(
          punto.Id,
          card.IdLineaPedidoVenta,
          planningIdOf(card),
          orden.Id,
        ),
      {
        what: `${t('production.manageProductionLines.orderDetailsPopup.operations.adjustOrder')} · ${card.Pedido}`,
        subject: `planificacion:${card.IdLineaPedidoVenta}`,
        preloader: t('common.updatingQuantities'),
      },
    )
    // Without a reply the popup stays open for another try.
    if (!reply) return
    // The popup may show another card by now, which must stay open. A refusal closes it as well,
    // since `Valor` is judged only afterwards.
    if (host.card === card) opened.value = false
    if (!reply.Valor) return toastRefusal(reply)
    BkNotification.Toast(joinNames(numberOf(card), reply.Mensaje))
    on.change()
  }

  // The palletizing page in front of this one announces the same action, for an order of its own.
  useBusEvent('actualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido', () => {
    if (opened.value && isActive.value) void adjustToPedido()
  })

  return { pales, targetLinea, ConfirmarEdicion }
}
