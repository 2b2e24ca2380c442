import type { Respuesta } from '@tillora/common/respuesta'
import type { PuntoVolcado } from '@tillora/common/traceability/linea'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { reasonOf, useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callObtenerColaDeVolcadoPorIdPuntoVolcado } from '@/js/services/traceability/volcado/cola'
import { callAsociarVolcadosXLineasPedidoVenta } from '@/js/services/traceability/volcado/volcado'
import { announceMovimiento } from '../dumpEvents'
import { lineasPedidoOf } from '../dumpPlace'
import { lineasPedidoText } from '../dumpTexts'
import { lastDumpIn, type Dumped } from './lastDump'

/** Other pallets may have been dumped since. */
const ENTRIES_TO_SEARCH = 50

/** After a dump it is linked to the order lines that are tied to the point. */
export function useDumpLink(punto: PuntoVolcado | null) {
  const lineasPedido = lineasPedidoOf(punto)

  /** The dump stands whatever comes of the link. */
  const linkOptions = (dumped: Dumped) => ({
    preloader: t('production.dump.batchDetails.associatingSalesOrder.preloaderText'),
    onRefused: (refusal: Respuesta) => void offerLink(dumped, reasonOf(refusal)),
    tellFailure: () => void offerLink(dumped, t('common.checkYourConnection')),
  })

  async function AsociarLineasPedidoVentaVolcado(
    steps: ErpSteps,
    dumped: Dumped,
    call: (lineas: LineaPedidoVenta[]) => Promise<Respuesta>,
  ) {
    if (!lineasPedido.length) return
    return steps.writeAction(() => call(lineasPedido), { ...linkOptions(dumped), reload() {} })
  }

  /** Says that the dump stands, or the worker would repeat it. No later screen can link it, so this is the moment. */
  async function offerLink(dumped: Dumped, reason?: string) {
    if (!lineasPedido.length) return
    const text = [
      t('production.dump.batchDetails.associatingSalesOrder.errorAlertText'),
      reason,
      `${t('production.productionLineInfo.salesOrderLine')} ${lineasPedidoText(lineasPedido)}`,
    ]
    const isAccepted = await confirm({
      title: t('common.error'),
      text: text.filter(Boolean).join('\n\n'),
      cancel: t('common.close'),
      ok: t('production.dump.batchDetails.associatingSalesOrder.linkButtonText'),
    })
    if (isAccepted) await linkAfterwards(dumped)
  }

  function linkAfterwards(dumped: Dumped) {
    const erp = useErpCall() // Of no page: the dump's own may have been left.
    return erp.operation(async steps => {
      const cola = await steps.readAction(
        () => callObtenerColaDeVolcadoPorIdPuntoVolcado(punto!.Id, ENTRIES_TO_SEARCH),
        linkOptions(dumped),
      )
      if (cola === undefined) return
      const volcados = lastDumpIn(cola ?? [], dumped)
      if (!volcados.length)
        return BkNotification.Alert(
          t('production.dump.batchDetails.associatingSalesOrder.notFoundAlertText'),
          t('common.error'),
        )

      // The link itself may have lost its reply.
      const isLinked =
        volcados.every(({ LineasPedidoVentaRelacionadas }) => LineasPedidoVentaRelacionadas) ||
        (await AsociarLineasPedidoVentaVolcado(steps, dumped, lineas =>
          callAsociarVolcadosXLineasPedidoVenta(lineas, volcados),
        ))
      if (!isLinked) return
      BkNotification.Toast(t('production.dump.batchDetails.associatingSalesOrder.successToastText'))
      announceMovimiento()
    })
  }

  /** A dump that got no answer has turned out done. The connection alert alone would invite a second one. */
  function tellDoneAfterAll(dumped: Dumped, isStillOffered: boolean) {
    if (lineasPedido.length) void offerLink(dumped)
    else if (isStillOffered)
      BkNotification.Alert(t('production.dump.batchDetails.dump.doneAfterAll'), t('common.warning'))
  }

  return { AsociarLineasPedidoVentaVolcado, offerLink, tellDoneAfterAll }
}
