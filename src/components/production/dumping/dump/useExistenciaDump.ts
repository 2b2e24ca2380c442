import { sameRecord } from '@tillora/common/entidad'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { shallowRef } from 'vue'
import { newEntry, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { callObteneElementoDeProduccionPorIdArticuloNumeroSerie } from '@/js/services/traceability/volcado/lectura'
import { callVolcarMercancia } from '@/js/services/traceability/volcado/volcado'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { joinNames } from '@/js/utils/joinNames'
import { announcingEnd } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { envasesText, numberOf } from '../dumpTexts'
import { hasGone } from '../partOutcome'
import { useDumpChecks } from './useDumpChecks'

/** `onDumped`: the unit has changed, and is to be shown. */
export function useExistenciaDump(
  given: Existencia | null | undefined,
  partida: Partida | null | undefined,
  onDumped: () => void,
) {
  const { punto, requireIds } = takeDumpPlace()
  const { unidadLogisticaSeleccionada: unidad } = useTraceabilityStore()
  const { passesChecks, linkUnidad, tellNotLinked } = useDumpChecks(punto)
  const existencia = shallowRef(given)
  const erp = useErpCall({ subject: unidad && `pale:${unidad.Id}`, reload: load })

  function backToUnidad() {
    eventBus.emit('PCVistaVolcarPartida_mercanciaVolcada')
    onDumped()
  }

  /** Only of a line that the ERP has listed here does it tell anything when it is listed no more. */
  let isListed = false

  /** Gives the containers that are left, if the ERP says. Else the figures stay. */
  async function load() {
    const shown = existencia.value
    if (!unidad || !shown) return
    const reply = await erp.readReply(
      () => callObteneElementoDeProduccionPorIdArticuloNumeroSerie(unidad.Id),
      { preloader: t('production.dump.logisticUnit.get.preloaderText'), tellFailure() {}, latest: 'unidad' },
    )
    if (!reply?.UnidadContenedora) return
    // By its goods, as the dump names them: its `Id` may be another one in each reply.
    const [left, ...others] = (reply.UnidadContenedora.Existencias ?? []).filter(
      ({ Articulo, Partida }) => Articulo?.Id === shown.Articulo?.Id && sameRecord(Partida, partida),
    )
    if (others.length || !(left || isListed)) return
    isListed = true
    existencia.value = left ?? { ...shown, Cajas: 0, Cantidad: 0, PesoNeto: 0 }
    return existencia.value.Cajas ?? 0
  }

  /** A part, or all that is there by then: an earlier dump in doubt may have taken some. */
  async function dump(part?: number) {
    const ids = requireIds()
    if (!ids || !partida) return
    if (!unidad)
      return BkNotification.Failure(
        t('production.dump.batchDetails.dump.serialNumberRequired.errorToastText'),
      )
    const left = () => existencia.value?.Cajas ?? 0
    const wanted = part ?? left()
    const goods = joinNames(unidad.NumeroSerie, numberOf(partida))

    const dumped = await erp.operation(
      async steps => {
        if (part === undefined) await load()
        const before = left()
        const envases = part ?? before
        if (!envases && !existencia.value?.Cantidad && !existencia.value?.PesoNeto)
          return void BkNotification.Failure(t('production.dump.logisticUnit.reading.retrieveActions.label'))
        if (!(await passesChecks(steps, partida.Id, unidad.Id))) return
        const reply = await steps.writeAction(
          () => announcingEnd(callVolcarMercancia(ids.idLinea, ids.idPunto, partida.Id, unidad.Id, envases)),
          {
            preloader: t('production.dump.batchDetails.dump.preloaderText'),
            look: async () => hasGone(envases, before, await load()),
          },
        )
        if (!reply) return
        await linkUnidad(steps, ids.idPunto, unidad)
        return { envases }
      },
      {
        counts: {
          as: 'volcado',
          what: wanted
            ? t('production.dump.batchDetails.dump.unconfirmed', { envases: wanted, goods })
            : t('production.dump.logisticUnit.dumping', { serialNumber: goods }),
          sent: null,
          entries: [newEntry()],
          onDone(_, isAnswered) {
            // The operator has said it of an earlier one, perhaps for other orders.
            if (!isAnswered) tellNotLinked()
            backToUnidad()
          },
        },
      },
    )
    if (dumped)
      BkNotification.Toast(
        joinNames(
          t('production.dump.batchDetails.dump.goods'),
          unidad.NumeroSerie,
          dumped.envases > 0 && envasesText(dumped.envases),
        ),
        4000,
      )
  }

  return { existencia, dump }
}
