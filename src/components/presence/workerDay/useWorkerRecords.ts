import type { MarcajeCerco } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import { ref } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callRemoveWorkerRecord, callWorkerRecordsXDate } from '@/js/services/presence/clockings'
import { formatDate, formatDayToISO } from '@/js/utils/date'
import { isLockedPresence } from '../clocking/marcaje'
import { nameOf } from '../clocking/recordMarcajes'
import { useLoadedList } from '../useLoadedList'

/** The request names the activity, so a clocking without one cannot be removed. */
export const isRemovable = ({ ActividadProduccion }: MarcajeCerco) =>
  !!ActividadProduccion && !isLockedPresence(ActividadProduccion)

/** A worker's clockings of one day. */
export function useWorkerRecords(worker: () => Trabajador | null) {
  const day = ref(formatDayToISO(new Date()))
  const { rows, hasFailed, reload } = useLoadedList(
    () => `${worker()?.Id} ${day.value}`,
    () => {
      const id = worker()?.Id
      return id && day.value ? callWorkerRecordsXDate(id, day.value) : null
    },
  )
  const erp = useErpCall({ subject: () => worker() && `trabajador:${worker()?.Id}`, reload })
  useBusEvent('new-record-done', reload)

  /** Whether it is gone. */
  async function remove({ Id, ActividadProduccion, FechaHora }: MarcajeCerco) {
    const trabajador = worker()
    if (!trabajador || !ActividadProduccion) return void BkNotification.Failure(t('presence.day.needsRecord'))
    const at = formatDate(FechaHora, 'DD/MM/YYYY HH:mm')
    const done = await erp.write(() => callRemoveWorkerRecord(trabajador.Id, Id, ActividadProduccion.Id), {
      what: [t('presence.day.removeTitle'), nameOf(trabajador), ActividadProduccion.Nombre, at].join(' · '),
      preloader: t('presence.day.removing'),
      tellFailure: () => BkNotification.Failure(t('presence.day.removeFailed')),
      onRefused: toastRefusal,
    })
    if (done) void reload()
    return !!done
  }

  return {
    marcajes: rows,
    hasFailed,
    reload,
    remove,
    chooseDay: (chosen: Date | null) => (day.value = formatDayToISO(chosen)),
  }
}
