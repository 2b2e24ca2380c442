import { findRecord } from '@tillora/common/entidad'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { shallowRef } from 'vue'
import { alertRefusal, newEntry, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { callObteneElementoDeProduccionPorIdArticuloNumeroSerie } from '@/js/services/traceability/volcado/lectura'
import { callVolcarMercancia } from '@/js/services/traceability/volcado/volcado'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { joinNames } from '@/js/utils/joinNames'
import { announceMovimiento } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { envasesText, numberOf } from '../dumpTexts'
import { askAfter, hasGone } from '../partOutcome'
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

  /** Gives the containers that are left, if the ERP says. */
  async function load() {
    if (!unidad || !existencia.value) return
    const reply = await erp.readReply(
      () => callObteneElementoDeProduccionPorIdArticuloNumeroSerie(unidad.Id),
      { preloader: t('production.dump.logisticUnit.get.preloaderText'), tellFailure() {}, latest: 'unidad' },
    )
    if (!reply?.UnidadContenedora) return
    const left = findRecord(reply.UnidadContenedora.Existencias ?? [], existencia.value)
    existencia.value = left ?? { ...existencia.value, Cajas: 0, Cantidad: 0, PesoNeto: 0 }
    return existencia.value.Cajas ?? 0
  }

  async function dump(envases: number) {
    const ids = requireIds()
    if (!ids || !partida) return
    if (!unidad)
      return BkNotification.Failure(
        t('production.dump.batchDetails.dump.serialNumberRequired.errorToastText'),
      )
    let before = 0
    const sent: Parameters<typeof callVolcarMercancia> = [
      ids.idLinea,
      ids.idPunto,
      partida.Id,
      unidad.Id,
      envases,
    ]
    const what = t('production.dump.batchDetails.dump.unconfirmed', {
      envases,
      goods: `${unidad.NumeroSerie} · ${numberOf(partida)}`,
    })

    const isDumped = await erp.operation(
      async steps => {
        if (!(await passesChecks(steps, partida.Id, unidad.Id))) return
        const reply = await steps.writeReply(
          (args: typeof sent) => {
            before = existencia.value?.Cajas ?? 0
            return callVolcarMercancia(...args).finally(announceMovimiento)
          },
          {
            preloader: t('production.dump.batchDetails.dump.preloaderText'),
            reload: async () => hasGone(envases, before, await load()) !== undefined,
            counts: {
              as: 'volcado',
              what,
              sent,
              entries: [newEntry()],
              shownByReload: true,
              decide: askAfter(load),
              async onDone(_, reply) {
                // The operator has said it of an earlier one, perhaps for other orders.
                if (reply) await linkUnidad(steps, ids.idPunto, unidad)
                else tellNotLinked()
                backToUnidad()
              },
            },
          },
        )
        if (reply?.Valor) return true
        if (reply) {
          alertRefusal(reply)
          return void load()
        }
        // The line has been read again, and shows whether the part is gone.
        const left = existencia.value?.Cajas
        if (!hasGone(envases, before, left)) return
        await linkUnidad(steps, ids.idPunto, unidad)
        backToUnidad()
        // The connection alert alone would invite a second one.
        if (left)
          BkNotification.Alert(t('production.dump.batchDetails.dump.doneAfterAll'), t('common.warning'))
      },
      { what },
    )
    if (isDumped)
      BkNotification.Toast(
        joinNames(t('production.dump.batchDetails.dump.goods'), unidad.NumeroSerie, envasesText(envases)),
        4000,
      )
  }

  return { existencia, dump }
}
