import type { UnidadSeleccionada } from '@tillora/common/traceability/pale'
import { alertRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { callObteneElementoDeProduccionPorIdArticuloNumeroSerie } from '@/js/services/traceability/volcado/lectura'
import {
  callAsociarLineasPedidoVentaVolcadoXUnidadLogistica,
  callVolcarMercancia,
} from '@/js/services/traceability/volcado/volcado'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { announceMovimiento } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { useDumpChecks } from './useDumpChecks'

const envasesOn = ({ Existencias }: UnidadSeleccionada) =>
  (Existencias ?? []).reduce((total, { Cajas }) => total + (Cajas ?? 0), 0)

/** `onOutdated`: the figures that the view was given no longer hold, or may not. It cannot load them itself. */
export function useExistenciaDump(idPartida: number | undefined, onOutdated: () => void) {
  const { punto, requireIds } = takeDumpPlace()
  const { unidadLogisticaSeleccionada: unidad } = useTraceabilityStore()
  const { passesChecks, AsociarLineasPedidoVentaVolcado, tellNotLinked, tellDoneAfterAll } =
    useDumpChecks(punto)
  const erp = useErpCall({ subject: unidad && `pale:${unidad.Id}`, reload: backToUnidad })

  function backToUnidad() {
    eventBus.emit('PCVistaVolcarPartida_mercanciaVolcada')
    onOutdated()
  }

  /** What is left on the unit tells whether a dump without an answer was done. */
  async function showOutcome(before: UnidadSeleccionada) {
    const reply = await erp.readReply(
      () => callObteneElementoDeProduccionPorIdArticuloNumeroSerie(before.Id),
      {
        preloader: t('production.dump.logisticUnit.get.preloaderText'),
        tellFailure() {},
      },
    )
    backToUnidad()
    const now = reply?.UnidadContenedora
    if (now && envasesOn(now) < envasesOn(before))
      tellDoneAfterAll(now.Existencias?.length === before.Existencias?.length)
    return !!now
  }

  return (envases: number) =>
    erp.operation(async steps => {
      const ids = requireIds()
      if (!ids || !idPartida || !(await passesChecks(steps, idPartida, unidad?.Id ?? 0))) return
      if (!unidad)
        return BkNotification.Failure(
          t('production.dump.batchDetails.dump.serialNumberRequired.errorToastText'),
        )

      const sent: Parameters<typeof callVolcarMercancia> = [
        ids.idLinea,
        ids.idPunto,
        idPartida,
        unidad.Id,
        envases,
      ]
      const reply = await steps.writeReply(
        (args: typeof sent) => callVolcarMercancia(...args).finally(announceMovimiento),
        {
          preloader: t('production.dump.batchDetails.dump.preloaderText'),
          reload: () => showOutcome(unidad),
          counts: {
            as: 'volcado',
            what: t('production.dump.batchDetails.dump.unconfirmed', {
              envases,
              serialNumber: unidad.NumeroSerie,
            }),
            sent,
            shownByReload: true,
            async onDone(_, reply) {
              if (reply && !steps.isCancelled())
                await AsociarLineasPedidoVentaVolcado(steps, lineas =>
                  callAsociarLineasPedidoVentaVolcadoXUnidadLogistica(ids.idPunto, unidad.Id, lineas).finally(
                    announceMovimiento,
                  ),
                )
              else tellNotLinked()
              backToUnidad()
            },
          },
        },
      )
      if (reply?.Valor === false) return alertRefusal(reply)
      if (reply) BkNotification.Toast('Mercancia Volcada correctamente', 4000)
    })
}
