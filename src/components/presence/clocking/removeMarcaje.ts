import { findRecord } from '@tillora/common/entidad'
import type { MarcajeCerco } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import { toastRefusal, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callRemoveWorkerRecord, callWorkerRecordsXDate } from '@/js/services/presence/clockings'
import { formatDate, formatDayToISO } from '@/js/utils/date'
import { joinNames } from '@/js/utils/joinNames'
import { nameOf } from './workerNames'

const REMOVED_MS = 6000

export const marcajeText = ({ ActividadProduccion, FechaHora }: MarcajeCerco) =>
  joinNames(ActividadProduccion?.Nombre, formatDate(FechaHora, 'DD/MM/YYYY HH:mm'))

export const removalText = (trabajador: Trabajador, marcaje: MarcajeCerco) =>
  joinNames(t('presence.day.removeTitle'), nameOf(trabajador), marcajeText(marcaje))

export const removing = () => ({
  preloader: t('presence.day.removing'),
  tellFailure: () => BkNotification.Failure(t('presence.day.removeFailed')),
})

export const removeMarcaje = (steps: ErpSteps, trabajador: Trabajador, marcaje: MarcajeCerco) =>
  steps.write(() => callRemoveWorkerRecord(trabajador.Id, marcaje.Id, marcaje.ActividadProduccion!.Id), {
    ...removing(),
    what: removalText(trabajador, marcaje),
    onRefused: toastRefusal,
  })

/** For what may only follow once it is gone, which the ERP's reply does not tell. */
export async function removeFirst(steps: ErpSteps, trabajador: Trabajador, marcaje: MarcajeCerco) {
  if (!(await removeMarcaje(steps, trabajador, marcaje))) return false
  const call = () => callWorkerRecordsXDate(trabajador.Id, formatDayToISO(marcaje.FechaHora))
  const isGone = await steps.onNow({
    what: removalText(trabajador, marcaje),
    read: () => steps.read(call, removing()),
    objection: marcajes => !!findRecord(marcajes, marcaje) && t('presence.day.removeFailed'),
  })
  // Should the rest come to nothing, this has to be entered again.
  if (isGone) BkNotification.Toast(t('presence.day.removed', { which: marcajeText(marcaje) }), REMOVED_MS)
  return !!isGone
}
