import type { Respuesta } from '@tillora/common/respuesta'
import type { PuntoVolcado } from '@tillora/common/traceability/linea'
import type { UnidadSeleccionada } from '@tillora/common/traceability/pale'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { useParamRef } from '@tillora/params'
import { alertConnectionFailed, connectionText, reasonOf, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callAsociarLineasPedidoVentaVolcadoXUnidadLogistica,
  callComprobarCompatibilidadVolcadoAPedido,
  callComprobarExistenciaPartidasAnterioresParaVolcado,
} from '@/js/services/traceability/volcado/volcado'
import { isAxiosError } from '@/js/utils/isAxiosError'
import { announcingEnd } from '../dumpEvents'

/** The check carries whole order lines in its address. Each server has its own limit for that, and its own status. */
const isAddressTooLong = (error: unknown) =>
  isAxiosError(error) && [400, 404, 414, 431].includes(error.response?.status ?? 0)

/** What the dump of a unit and that of a stock line do before and after their request. */
export function useDumpChecks(punto: PuntoVolcado | null) {
  const checksPedidos = useParamRef('ComprobarCompatibilidadVolcadoAPedido')
  const validarPartidasAnterioresVolcadoLocal = useParamRef('ValidarPartidasAnterioresVolcado').value
  const lineasPedido = (punto?.AsociarLineaPedido && punto.LineasPedidoVentaAsociadas) || []

  async function ComprobarCompatibilidadVolcadoAPedido(steps: ErpSteps, idPartida: number) {
    if (!checksPedidos.value || !lineasPedido.length) return true
    const reply = await steps.readReply(
      () => callComprobarCompatibilidadVolcadoAPedido(idPartida, lineasPedido),
      {
        preloader: t('production.dump.batchDetails.validation.family.preloaderText'),
        tellFailure: error =>
          isAddressTooLong(error)
            ? BkNotification.Alert(
                t('production.dump.batchDetails.validation.family.tooMany'),
                t('common.error'),
              )
            : alertConnectionFailed(error),
      },
    )
    if (reply?.Valor === false)
      BkNotification.Alert(
        reasonOf(reply),
        t('production.dump.batchDetails.validation.family.errorAlertTitle'),
      )
    return !!reply?.Valor
  }

  async function ComprobarExistenciaPartidasAnterioresParaVolcado(
    steps: ErpSteps,
    idPartida: number,
    idUnidad: number,
  ) {
    if (!validarPartidasAnterioresVolcadoLocal) return true
    const reply = await steps.readReply(
      () => callComprobarExistenciaPartidasAnterioresParaVolcado(idPartida, idUnidad),
      {
        preloader: t('production.dump.batchDetails.validation.previousBatches.preloaderText'),
      },
    )
    if (!reply || reply.Valor) return !!reply
    return steps.ask(() =>
      confirm({
        title: t('production.dump.batchDetails.validation.previousBatches.confirmationAlert.title'),
        text: t('production.dump.batchDetails.validation.previousBatches.confirmationAlert.text'),
      }),
    )
  }

  /** Without a batch there is nothing to check: the ERP answers the dump. */
  const passesChecks = async (steps: ErpSteps, idPartida: number | undefined, idUnidad: number) =>
    !idPartida ||
    ((await ComprobarCompatibilidadVolcadoAPedido(steps, idPartida)) &&
      ComprobarExistenciaPartidasAnterioresParaVolcado(steps, idPartida, idUnidad))

  /** The text says that the dump stands, or the worker would repeat it. */
  function tellNotLinked(reason?: string) {
    if (!lineasPedido.length) return
    const text = [t('production.dump.batchDetails.associatingSalesOrder.errorAlertText'), reason]
    BkNotification.Alert(text.filter(Boolean).join('\n\n'), t('common.error'))
  }

  async function AsociarLineasPedidoVentaVolcado(
    steps: ErpSteps,
    serialNumber: string,
    call: (lineas: LineaPedidoVenta[]) => Promise<Respuesta>,
  ) {
    if (!lineasPedido.length) return
    // The latest dumps may have been loaded without their orders.
    return steps.writeAction(() => announcingEnd(call(lineasPedido)), {
      what: t('production.dump.batchDetails.associatingSalesOrder.what', { serialNumber }),
      preloader: t('production.dump.batchDetails.associatingSalesOrder.preloaderText'),
      onRefused: refusal => tellNotLinked(reasonOf(refusal)),
      tellFailure: error => tellNotLinked(connectionText(error)),
    })
  }

  /** For a dump whose queue entries are not known: takes the latest of this unit. */
  const linkUnidad = (steps: ErpSteps, idPunto: number, { Id, NumeroSerie }: UnidadSeleccionada) =>
    AsociarLineasPedidoVentaVolcado(steps, NumeroSerie, lineas =>
      callAsociarLineasPedidoVentaVolcadoXUnidadLogistica(idPunto, Id, lineas),
    )

  return { passesChecks, AsociarLineasPedidoVentaVolcado, linkUnidad, tellNotLinked }
}
