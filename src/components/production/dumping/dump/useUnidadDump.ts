import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { cargaLegibleDe } from '@tillora/common/respuesta'
import { shallowRef } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { alertRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callObteneElementoDeProduccionPorIdArticuloNumeroSerie } from '@/js/services/traceability/volcado/lectura'
import {
  callAsociarVolcadosXLineasPedidoVenta,
  callVolcarTodaLaMercanciaArticuloNumeroSerie,
} from '@/js/services/traceability/volcado/volcado'
import { announceMovimiento } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { ComprobarVolcadoSinConfirmacion, takeSelection } from '../useDumpNavigation'
import { useDumpChecks } from './useDumpChecks'

const ID_PROCESO = ModuleProcessMappings.ProductionControl.Processes.Dumping.Id

/** `onEmptied`: nothing is left on the unit. */
export function useUnidadDump(onEmptied: () => void) {
  const { punto, requireIds } = takeDumpPlace()
  const { passesChecks, AsociarLineasPedidoVentaVolcado, linkUnidad, tellNotLinked } = useDumpChecks(punto)
  const unidad = shallowRef(takeSelection('unidadLogisticaSeleccionada'))
  const erp: ErpCall = useErpCall({ subject: () => unidad.value && `pale:${unidad.value.Id}`, reload })

  /** Gives whether the unit has turned out empty. */
  async function load(tellFailure?: () => void) {
    if (!unidad.value) return false
    const { Id } = unidad.value
    const reply = await erp.readReply(() => callObteneElementoDeProduccionPorIdArticuloNumeroSerie(Id), {
      preloader: t('production.dump.logisticUnit.get.preloaderText'),
      latest: 'unidad',
      tellFailure,
    })
    if (reply?.Valor === false) alertRefusal(reply)
    if (!reply?.Valor) return false
    unidad.value = reply.UnidadContenedora ?? unidad.value
    return reply.EstaEnExistencias === false
  }

  /** Without new figures the page is left too: those from before a dump would invite a second one. */
  async function reload() {
    const isEmpty = await load(onEmptied)
    if (isEmpty) onEmptied()
    return isEmpty
  }

  /** The ERP has not answered, and may have dumped it all the same. */
  let isInDoubt = false

  async function VolcarTodaLaMercanciaDeUnidadLogistica() {
    const ids = requireIds()
    if (!ids || !unidad.value) return
    const { Id, NumeroSerie, Existencias } = unidad.value
    const isDumped = await erp.operation(
      async steps => {
        if (!(await passesChecks(steps, Existencias?.[0]?.Partida?.Id, Id))) return
        const reply = await steps.writeReply(
          () =>
            callVolcarTodaLaMercanciaArticuloNumeroSerie(ids.idLinea, ids.idPunto, Id, ID_PROCESO).finally(
              announceMovimiento,
            ),
          { preloader: t('production.dump.batchDetails.dump.preloaderText'), reload() {} },
        )
        isInDoubt ||= !reply
        if (!reply?.Valor) {
          // The page stays when another tablet has emptied the unit.
          const isDone = (await load()) && isInDoubt
          // Without its queue entries, only the dump of a single batch can be linked.
          if (isDone && Existencias?.length === 1) await linkUnidad(steps, ids.idPunto, { Id, NumeroSerie })
          else if (isDone) tellNotLinked()
          else if (reply) alertRefusal(reply)
          return isDone
        }
        const colas = cargaLegibleDe(reply)
        if (!Array.isArray(colas)) tellNotLinked()
        else
          await AsociarLineasPedidoVentaVolcado(steps, NumeroSerie, lineas =>
            callAsociarVolcadosXLineasPedidoVenta(lineas, colas),
          )
        return true
      },
      { what: t('production.dump.logisticUnit.dumping', { serialNumber: NumeroSerie }) },
    )
    if (!isDumped) return
    BkNotification.Toast(t('production.dump.logisticUnit.dumped', { serialNumber: NumeroSerie }), 4000)
    onEmptied()
  }

  useBusEvent('PCVistaVolcarPartida_mercanciaVolcada', reload)
  ComprobarVolcadoSinConfirmacion(VolcarTodaLaMercanciaDeUnidadLogistica)

  return { unidad, VolcarTodaLaMercanciaDeUnidadLogistica }
}
