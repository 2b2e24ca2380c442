import { sameRecord } from '@tillora/common/entidad'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { InfoDistribucionPlanificacion } from '@tillora/common/traceability/planificacion'
import { computed, ref, shallowRef } from 'vue'
import { reasonOf, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { callDistribuirPlanificacionXLineasProduccion } from '@/js/services/traceability/gestionPedidos/planificacion'
import type { Card } from '../board/boardCards'

export interface DistributionProps {
  productionLine: LineaProduccion | null
  salesOrderLine: Card
  erp: ErpCall
  /** Reloads the board. */
  reload: () => Promise<unknown>
  /** What the board has pending of the order line; undefined while it does not know. */
  pendingPales: (card: Card) => number | undefined
}

/** `onChange`: the ERP has answered, or has been found to have done it, and nothing else is left to send. */
export function useDistribution(props: DistributionProps, onChange: () => void) {
  const rows = shallowRef<InfoDistribucionPlanificacion[]>([])
  const destination = shallowRef<LineaProduccion | null>(null)
  /** Since the order line was opened. */
  const alreadySent = ref(0)
  const cantidadMaxima = computed(() => (props.salesOrderLine.CantidadPalet ?? 0) - alreadySent.value)
  const cantidadDistribuida = computed(() => rows.value.reduce((sum, row) => sum + row.Cantidad, 0))
  const cantidadDisponible = computed(() => cantidadMaxima.value - cantidadDistribuida.value)

  function chooseDestination(linea: LineaProduccion | null) {
    const isOrigin = sameRecord(linea, props.productionLine)
    if (isOrigin)
      BkNotification.Failure(
        t('production.manageProductionLines.distributeOrderPopup.validation.sameLineToastText'),
      )
    destination.value = isOrigin ? null : linea
  }

  function add(Cantidad: number) {
    const LineaProduccionDestino = destination.value
    if (!LineaProduccionDestino)
      return BkNotification.Failure(
        t('production.manageProductionLines.distributeOrderPopup.validation.noLineSelectedToastText'),
      )
    if (!Cantidad)
      return BkNotification.Failure(
        t('production.manageProductionLines.distributeOrderPopup.validation.minQuantityToastText'),
      )
    const { IdLineaPedidoVenta: Id, ParteProduccionPrevistoSalida } = props.salesOrderLine
    const listed = rows.value.find(row => sameRecord(row.LineaProduccionDestino, LineaProduccionDestino))
    rows.value = listed
      ? rows.value.map(row => (row === listed ? { ...row, Cantidad: row.Cantidad + Cantidad } : row))
      : [
          ...rows.value,
          { LineaPedidoVenta: { Id }, ParteProduccionPrevistoSalida, Cantidad, LineaProduccionDestino },
        ]
  }

  function remove(removed: InfoDistribucionPlanificacion) {
    rows.value = rows.value.filter(row => row !== removed)
  }

  /** What has been added since stays. */
  function takeOff(sent: InfoDistribucionPlanificacion[]) {
    const before = cantidadDistribuida.value
    rows.value = rows.value.flatMap(row => {
      const done = sent.find(other => sameRecord(other.LineaProduccionDestino, row.LineaProduccionDestino))
      const Cantidad = row.Cantidad - (done?.Cantidad ?? 0)
      return Cantidad > 0 ? { ...row, Cantidad } : []
    })
    alreadySent.value += before - cantidadDistribuida.value
    if (rows.value.length) void props.reload()
    else onChange()
  }

  async function send() {
    const card = props.salesOrderLine
    if (!rows.value.length)
      return BkNotification.Failure(
        t('production.manageProductionLines.distributeOrderPopup.validation.minMovementsToastText'),
      )
    const before = props.pendingPales(card)
    const reply = await props.erp.writeReply(callDistribuirPlanificacionXLineasProduccion, {
      preloader: t('production.manageProductionLines.distributeOrderPopup.action.preloaderText'),
      subject: `planificacion:${card.IdLineaPedidoVenta}`,
      counts: {
        as: 'distribuir',
        what: [
          `${card.Pedido}-${card.Orden}`,
          ...rows.value.map(row => `${withColon(row.LineaProduccionDestino.Nombre)} ${row.Cantidad}`),
        ].join(' · '),
        sent: rows.value,
        onDone: takeOff,
        shownByReload: true,
      },
      async reload() {
        await props.reload()
        const after = props.pendingPales(card)
        if (before === undefined || after === undefined) return false
        if (after !== before) onChange()
        return true
      },
    })
    if (!reply) return
    if (reply.Valor)
      return BkNotification.Toast(
        t('production.manageProductionLines.distributeOrderPopup.action.successToastText'),
      )
    BkNotification.Failure(
      t('production.manageProductionLines.distributeOrderPopup.action.errorToastText', {
        error: reasonOf(reply),
      }),
    )
    onChange()
  }

  return {
    rows,
    destination,
    cantidadMaxima,
    cantidadDistribuida,
    cantidadDisponible,
    chooseDestination,
    add,
    remove,
    send,
  }
}
