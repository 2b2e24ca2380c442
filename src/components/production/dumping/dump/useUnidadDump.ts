import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { cargaLegibleDe } from '@tillora/common/respuesta'
import type { UnidadSeleccionada } from '@tillora/common/traceability/pale'
import { shallowRef } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import {
  alertRefusal,
  forgetUnconfirmed,
  isLocked,
  isUnconfirmed,
  useErpCall,
  type ErpCall,
} from '@/composables/useErpCall'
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

/** A stock line's dump without an answer, until the unit has been read again. */
export const unconfirmedDumpKey = (idUnidad: number) => `volcado:${idUnidad}`

const envasesOn = ({ Existencias }: UnidadSeleccionada) =>
  (Existencias ?? []).reduce((total, { Cajas }) => total + (Cajas ?? 0), 0)

/** `onEmptied`: nothing is left on the unit. */
export function useUnidadDump(onEmptied: () => void) {
  const { punto, requireIds } = takeDumpPlace()
  const { passesChecks, AsociarLineasPedidoVentaVolcado, tellNotLinked, tellDoneAfterAll } =
    useDumpChecks(punto)
  const unidad = shallowRef(takeSelection('unidadLogisticaSeleccionada'))
  const erp: ErpCall = useErpCall({ subject: () => unidad.value && `pale:${unidad.value.Id}`, reload })

  function settleUnconfirmedDump(before: UnidadSeleccionada, now: UnidadSeleccionada) {
    const key = unconfirmedDumpKey(now.Id)
    if (!isUnconfirmed(key) || isLocked(`pale:${now.Id}`)) return
    forgetUnconfirmed(key)
    if (envasesOn(now) < envasesOn(before))
      tellDoneAfterAll(now.Existencias?.length === before.Existencias?.length)
  }

  /** Gives whether the unit has turned out empty. */
  async function reload() {
    if (!unidad.value) return false
    const { Id } = unidad.value
    const reply = await erp.readReply(() => callObteneElementoDeProduccionPorIdArticuloNumeroSerie(Id), {
      preloader: t('production.dump.logisticUnit.get.preloaderText'),
      latest: 'unidad',
    })
    if (reply?.Valor === false) alertRefusal(reply)
    if (!reply?.Valor) return false

    if (reply.UnidadContenedora) {
      settleUnconfirmedDump(unidad.value, reply.UnidadContenedora)
      unidad.value = reply.UnidadContenedora
    }
    const isEmpty = reply.EstaEnExistencias === false
    if (isEmpty) onEmptied()
    return isEmpty
  }

  const VolcarTodaLaMercanciaDeUnidadLogistica = () =>
    erp.operation(async steps => {
      const ids = requireIds()
      if (!ids || !unidad.value) return
      const { Id, Existencias } = unidad.value
      if (!(await passesChecks(steps, Existencias?.[0]?.Partida?.Id, Id))) return

      const reply = await steps.writeReply(
        () => callVolcarTodaLaMercanciaArticuloNumeroSerie(ids.idLinea, ids.idPunto, Id, ID_PROCESO),
        {
          preloader: t('production.dump.batchDetails.dump.preloaderText'),
          reload: async () => (await reload()) && tellNotLinked(),
        },
      )
      if (reply?.Valor === false) return alertRefusal(reply)
      announceMovimiento()
      if (!reply) return

      onEmptied()
      const colas = cargaLegibleDe(reply)
      if (!Array.isArray(colas)) return tellNotLinked()
      const isLinked = await AsociarLineasPedidoVentaVolcado(steps, lineas =>
        callAsociarVolcadosXLineasPedidoVenta(lineas, colas),
      )
      if (isLinked) announceMovimiento() // The latest dumps were loaded without their orders.
    })

  useBusEvent('PCVistaVolcarPartida_mercanciaVolcada', reload)
  ComprobarVolcadoSinConfirmacion(VolcarTodaLaMercanciaDeUnidadLogistica)

  return { unidad, VolcarTodaLaMercanciaDeUnidadLogistica }
}
