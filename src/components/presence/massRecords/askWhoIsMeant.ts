import type { Entidad } from '@tillora/common/entidad'
import type { ActividadProduccion } from '@tillora/common/production/presencia'
import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { joinNames } from '@/js/utils/joinNames'
import { briefNamesOf, briefNamesSince } from '../clocking/workerNames'
import { asignacionOn, withoutLater } from '../clocking/situacion'
import type { LocalTrabajador } from './massFilter'

/**
 * A second clocking ends an activity. Of a crew that is partly on it, only the user knows whether those are going home
 * or the others begin. Undefined when it is neither.
 */
export async function askWhoIsMeant(
  workers: LocalTrabajador[],
  actividad: ActividadProduccion,
  linea: Entidad | null,
  instant: Date,
) {
  const onItOf = (worker: LocalTrabajador) =>
    asignacionOn(withoutLater(worker, instant).TrabajadorElementoProduccion, { actividad, linea })
  const onIt = workers.filter(onItOf)
  const others = workers.filter(worker => !onIt.includes(worker))
  if (!onIt.length || !others.length) return workers
  const answer = await askDialog({
    title: joinNames(actividad.Nombre, linea?.Nombre),
    text: t('presence.mass.partlyOnIt', {
      onIt: briefNamesSince(onIt, onItOf),
      others: briefNamesOf(others),
    }),
    vertical: true,
    buttons: [
      { text: t('presence.mass.end', { count: onIt.length }) },
      { text: t('presence.mass.begin', { count: others.length }) },
      { text: t('common.cancel') },
    ],
  })
  return [onIt, workers][answer ?? -1] // Whoever is on it already gets no clocking that begins it.
}
