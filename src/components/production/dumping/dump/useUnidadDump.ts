import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { cargaLegibleDe, type Respuesta } from '@tillora/common/respuesta'
import { computed, shallowRef } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import {
  alertConnectionFailed,
  alertRefusal,
  reasonOf,
  Unsent,
  useErpCall,
  type ErpCall,
  type ErpSteps,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callObteneElementoDeProduccionPorIdArticuloNumeroSerie } from '@/js/services/traceability/volcado/lectura'
import {
  callAsociarVolcadosXLineasPedidoVenta,
  callVolcarTodaLaMercanciaArticuloNumeroSerie,
} from '@/js/services/traceability/volcado/volcado'
import { announcingEnd } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { ComprobarVolcadoSinConfirmacion, takeSelection } from '../useDumpNavigation'
import { useDumpChecks } from './useDumpChecks'

const ID_PROCESO = ModuleProcessMappings.ProductionControl.Processes.Dumping.Id

/** `onEmptied`: nothing is left on the unit. */
export function useUnidadDump(onEmptied: () => void) {
  const { punto, requireIds } = takeDumpPlace()
  const { passesChecks, AsociarLineasPedidoVentaVolcado, linkUnidad, tellNotLinked } = useDumpChecks(punto)
  const unidad = shallowRef(takeSelection('unidadLogisticaSeleccionada'))
  /** The ERP may leave the lines out: only where there were some does none mean that all is dumped. */
  const hadExistencias = !!unidad.value?.Existencias?.length
  const isEmptied = computed(() => hadExistencias && unidad.value?.Existencias?.length === 0)
  const erp: ErpCall = useErpCall({
    subject: () => unidad.value && `pale:${unidad.value.Id}`,
    reload: () => (isRefused ? load() : showRest()),
  })

  /** Gives whether the unit has turned out empty, if the ERP says: once it `isDumped`, a refusal means that, too. */
  async function load(tellFailure?: () => void, isDumped = false) {
    if (!unidad.value) return
    const { Id } = unidad.value
    const reply = await erp.readReply(() => callObteneElementoDeProduccionPorIdArticuloNumeroSerie(Id), {
      preloader: t('production.dump.logisticUnit.get.preloaderText'),
      latest: 'unidad',
      tellFailure,
    })
    if (!reply || !(reply.Valor || isDumped)) return
    const isEmpty = !reply.Valor || reply.EstaEnExistencias === false
    if (reply.UnidadContenedora) unidad.value = reply.UnidadContenedora
    else if (isEmpty) unidad.value = { ...unidad.value, Existencias: [] }
    return isEmpty
  }

  /** After a dump. Without new figures the page is left too: those from before would invite a second one. */
  const showRest = async () => (await load(onEmptied, true)) && onEmptied()

  /** The ERP has not answered, and may have dumped it all the same. */
  let isInDoubt = false
  /** The page stays, also when another tablet has emptied the unit. */
  let isRefused = false

  /** Refused, because an earlier try has dumped it? Where the ERP does not say, only the operator can. */
  async function wasDumpedBefore(steps: ErpSteps, refusal: Respuesta, what: string) {
    const isEmpty = isInDoubt ? await load(() => {}) : false
    if (isEmpty === false) alertRefusal(refusal)
    const title = t('common.unconfirmed.title')
    const question = { title, text: `${what}\n\n${reasonOf(refusal)}`, ok: t('common.unconfirmed.done') }
    return isEmpty ?? steps.ask(() => confirm(question))
  }

  async function VolcarTodaLaMercanciaDeUnidadLogistica() {
    const ids = requireIds()
    if (!ids || !unidad.value) return
    const { Id, NumeroSerie, Existencias } = unidad.value
    const what = t('production.dump.logisticUnit.dumping', { serialNumber: NumeroSerie })

    const isDumped = await erp.operation(
      async steps => {
        if (!(await passesChecks(steps, Existencias?.[0]?.Partida?.Id, Id))) return
        let isUnsent = false
        const reply = await steps.writeReply(
          () =>
            announcingEnd(
              callVolcarTodaLaMercanciaArticuloNumeroSerie(ids.idLinea, ids.idPunto, Id, ID_PROCESO),
            ),
          {
            preloader: t('production.dump.batchDetails.dump.preloaderText'),
            look: () => load(() => {}), // Its failure would read as if the dump were done.
            tellFailure(error) {
              isUnsent = error instanceof Unsent
              alertConnectionFailed(error)
            },
          },
        )
        isInDoubt ||= !reply && !isUnsent
        if (!reply) return
        isRefused = !reply.Valor && !(await wasDumpedBefore(steps, reply, what))
        if (isRefused) return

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
      { what, reload() {} },
    )
    if (!isDumped) return
    BkNotification.Toast(t('production.dump.logisticUnit.dumped', { serialNumber: NumeroSerie }), 4000)
    onEmptied()
  }

  useBusEvent('PCVistaVolcarPartida_mercanciaVolcada', showRest)
  ComprobarVolcadoSinConfirmacion(VolcarTodaLaMercanciaDeUnidadLogistica)

  return { unidad, isEmptied, VolcarTodaLaMercanciaDeUnidadLogistica }
}
