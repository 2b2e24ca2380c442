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
  const erp: ErpCall = useErpCall({
    subject: () => unidad.value && `pale:${unidad.value.Id}`,
    reload: () => (isRefused ? load() : showRest()),
  })

  /** Gives whether the unit has turned out empty, if the ERP says. */
  async function load(tellFailure?: () => void) {
    if (!unidad.value) return
    const { Id } = unidad.value
    const reply = await erp.readReply(() => callObteneElementoDeProduccionPorIdArticuloNumeroSerie(Id), {
      preloader: t('production.dump.logisticUnit.get.preloaderText'),
      latest: 'unidad',
      tellFailure,
    })
    if (reply?.Valor === false) alertRefusal(reply)
    if (!reply?.Valor) return
    unidad.value = reply.UnidadContenedora ?? unidad.value
    return reply.EstaEnExistencias === false
  }

  /** After a dump. Without new figures the page is left too: those from before would invite a second one. */
  const showRest = async () => (await load(onEmptied)) && onEmptied()

  /** The ERP has not answered, and may have dumped it all the same. */
  let isInDoubt = false
  /** The page stays, also when another tablet has emptied the unit. */
  let isRefused = false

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
          {
            preloader: t('production.dump.batchDetails.dump.preloaderText'),
            look: () => load(() => {}), // Its failure would read as if the dump were done.
          },
        )
        isInDoubt ||= !reply
        if (!reply) return
        isRefused = !reply.Valor && !(isInDoubt && (await load()))
        if (isRefused) return void alertRefusal(reply)

        const colas = cargaLegibleDe(reply)
        if (Array.isArray(colas))
          await AsociarLineasPedidoVentaVolcado(steps, NumeroSerie, lineas =>
            callAsociarVolcadosXLineasPedidoVenta(lineas, colas),
          )
        // Without its queue entries, only the dump of a single batch can be linked.
        else if (Existencias?.length === 1) await linkUnidad(steps, ids.idPunto, { Id, NumeroSerie })
        else tellNotLinked()
        return true
      },
      { what: t('production.dump.logisticUnit.dumping', { serialNumber: NumeroSerie }), reload() {} },
    )
    if (!isDumped) return
    BkNotification.Toast(t('production.dump.logisticUnit.dumped', { serialNumber: NumeroSerie }), 4000)
    onEmptied()
  }

  useBusEvent('PCVistaVolcarPartida_mercanciaVolcada', showRest)
  ComprobarVolcadoSinConfirmacion(VolcarTodaLaMercanciaDeUnidadLogistica)

  return { unidad, VolcarTodaLaMercanciaDeUnidadLogistica }
}
