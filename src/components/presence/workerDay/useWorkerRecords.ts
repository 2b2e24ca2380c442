/*
 * Holds one worker's clockings for a chosen day and removes one on request. The list is keyed by
 * worker and day, and also loads again after a `new-record-done` event or a removal. A removal is
 * one operation: it looks for a following clocking that would be turned round, asks about it, and
 * then removes one or both.
 */
import type { MarcajeCerco } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import { ref } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { useLoadedList } from '@/composables/useLoadedList'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callWorkerRecordsXDate } from '@/js/services/presence/clockings'
import { formatDayToISO } from '@/js/utils/date'
import { isLockedPresence } from '../clocking/marcaje'
import { callTurnedWithout } from '../clocking/nextMarcaje'
import { removalText, removeFirst, removeMarcaje } from '../clocking/removeMarcaje'
import { askIfBoth } from './askIfBoth'

/** The request names the activity, so a clocking without one cannot be removed. */
export const isRemovable = ({ ActividadProduccion }: MarcajeCerco) =>
  !!ActividadProduccion && !isLockedPresence(ActividadProduccion)

/** A worker's clockings of one day. */
export function useWorkerRecords(worker: () => Trabajador | null) {
  const day = ref(formatDayToISO(new Date()))
  const { rows, loadAnew: reload } = useLoadedList(
    ({ read }, options) => {
      // Null stands for nothing to ask, while there is no worker or no day.
      const id = worker()?.Id
      return id && day.value ? read(() => callWorkerRecordsXDate(id, day.value), options) : null
    },
    () => `${worker()?.Id} ${day.value}`,
  )
  const erp = useErpCall({ subject: () => worker() && `trabajador:${worker()?.Id}`, reload })
  useBusEvent('new-record-done', reload)

  /** Whether it is gone. */
  async function remove(marcaje: MarcajeCerco) {
    const trabajador = worker()
    if (!trabajador || !marcaje.ActividadProduccion)
      return void BkNotification.Failure(t('presence.day.needsRecord'))

    async function work(steps: ErpSteps) {
      const turned = await steps.read(() => callTurnedWithout(trabajador!, marcaje), {
        preloader: t('presence.day.removing'),
      })
      const areBoth = turned && (await steps.ask(() => askIfBoth(marcaje, turned)))
      // Undefined comes from the read or from the choice of neither, and ends the work with
      // nothing removed. A null `turned` is not caught here: no question is asked, and the given
      // clocking goes alone.
      if (areBoth === undefined) return
      // The next one goes first, and if that fails this one stays.
      if (areBoth && !(await removeFirst(steps, trabajador!, turned!.next))) return false
      return !!(await removeMarcaje(steps, trabajador!, marcaje))
    }
    const isDone = await erp.operation(work, { what: removalText(trabajador, marcaje) })
    if (isDone) void reload()
    return !!isDone
  }

  /** The day that shows already loads again when somebody has picked it, and not when the field only starts with it. */
  function chooseDay(date: Date | null, isChosen: boolean) {
    const chosen = formatDayToISO(date)
    // Compared before `day` is set: picking the same day leaves the key as it was, so only this
    // call loads again.
    if (isChosen && chosen === day.value) void reload()
    day.value = chosen
  }

  return { day, marcajes: rows, reload, remove, chooseDay }
}
