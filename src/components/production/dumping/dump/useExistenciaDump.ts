import { alertRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import {
  callAsociarLineasPedidoVentaVolcadoXUnidadLogistica,
  callVolcarMercancia,
} from '@/js/services/traceability/volcado/volcado'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { announceMovimiento } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { useDumpChecks } from './useDumpChecks'
import { unconfirmedDumpKey } from './useUnidadDump'

/** `onOutdated`: the figures that the view was given no longer hold, or may not. It cannot load them itself. */
export function useExistenciaDump(idPartida: number | undefined, onOutdated: () => void) {
  const { punto, requireIds } = takeDumpPlace()
  const { unidadLogisticaSeleccionada: unidad } = useTraceabilityStore()
  const { passesChecks, AsociarLineasPedidoVentaVolcado, tellNotLinked } = useDumpChecks(punto)
  const erp = useErpCall({ subject: unidad && `pale:${unidad.Id}`, reload: backToUnidad })

  function backToUnidad() {
    eventBus.emit('PCVistaVolcarPartida_mercanciaVolcada')
    onOutdated()
  }

  return (envases: number) =>
    erp.operation(async steps => {
      const ids = requireIds()
      if (!ids || !idPartida || !(await passesChecks(steps, idPartida, unidad?.Id ?? 0))) return
      if (!unidad)
        return BkNotification.Failure(
          t('production.dump.batchDetails.dump.serialNumberRequired.errorToastText'),
        )

      const reply = await steps.writeReply(
        () => callVolcarMercancia(ids.idLinea, ids.idPunto, idPartida, unidad.Id, envases),
        {
          preloader: t('production.dump.batchDetails.dump.preloaderText'),
          askBeforeRepeat: {
            key: unconfirmedDumpKey(unidad.Id),
            what: t('production.dump.batchDetails.dump.unconfirmed', {
              envases,
              serialNumber: unidad.NumeroSerie,
            }),
            onAlreadyDone() {
              backToUnidad()
              tellNotLinked()
            },
          },
        },
      )
      if (reply?.Valor === false) return alertRefusal(reply)
      if (reply) {
        await AsociarLineasPedidoVentaVolcado(steps, lineas =>
          callAsociarLineasPedidoVentaVolcadoXUnidadLogistica(ids.idPunto, unidad.Id, lineas),
        )
        BkNotification.Toast('Mercancia Volcada correctamente', 4000)
        backToUnidad()
      }
      announceMovimiento()
    })
}
