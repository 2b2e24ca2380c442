import type { PuntoVolcado } from '@tillora/common/traceability/linea'
import { useParamRef } from '@tillora/params'
import { reasonOf, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callComprobarCompatibilidadVolcadoAPedido,
  callComprobarExistenciaPartidasAnterioresParaVolcado,
} from '@/js/services/traceability/volcado/volcado'
import { lineasPedidoOf } from '../dumpPlace'

/** What is asked before the dump of a unit or of a stock line. */
export function useDumpChecks(punto: PuntoVolcado | null) {
  const checksPedidos = useParamRef('ComprobarCompatibilidadVolcadoAPedido')
  const validarPartidasAnterioresVolcadoLocal = useParamRef('ValidarPartidasAnterioresVolcado').value
  const lineasPedido = lineasPedidoOf(punto)

  async function ComprobarCompatibilidadVolcadoAPedido(steps: ErpSteps, idPartida: number) {
    if (!checksPedidos.value || !lineasPedido.length) return true
    const reply = await steps.readReply(
      () => callComprobarCompatibilidadVolcadoAPedido(idPartida, lineasPedido),
      {
        preloader: t('production.dump.batchDetails.validation.family.preloaderText'),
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
    return confirm({
      title: t('production.dump.batchDetails.validation.previousBatches.confirmationAlert.title'),
      text: t('production.dump.batchDetails.validation.previousBatches.confirmationAlert.text'),
    })
  }

  /** Without a batch there is nothing to check: the ERP answers the dump. */
  return async (steps: ErpSteps, idPartida: number | undefined, idUnidad: number) =>
    !idPartida ||
    ((await ComprobarCompatibilidadVolcadoAPedido(steps, idPartida)) &&
      ComprobarExistenciaPartidasAnterioresParaVolcado(steps, idPartida, idUnidad))
}
