import { findRecord } from '@tillora/common/entidad'
import type { MarcajeCerco } from '@tillora/common/production/presencia'
import { verdictOf } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import { toastRefusal, type ErpSteps, type ReadOptions } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callRemoveWorkerRecord } from '@/js/services/presence/clockings'
import { formatDate } from '@/js/utils/date'
import { joinNames } from '@/js/utils/joinNames'
import { callMarcajesAround } from './marcajesAround'
import { nameOf } from './workerNames'

const REMOVED_MS = 6000

export const marcajeText = ({ ActividadProduccion, FechaHora }: MarcajeCerco) =>
  joinNames(ActividadProduccion?.Nombre, formatDate(FechaHora, 'DD/MM/YYYY HH:mm'))

export const removalText = (trabajador: Trabajador, marcaje: MarcajeCerco) =>
  joinNames(t('presence.day.removeTitle'), nameOf(trabajador), marcajeText(marcaje))

const removing = () => ({
  preloader: t('presence.day.removing'),
  tellFailure: () => BkNotification.Failure(t('presence.day.removeFailed')),
})

/** Where it is listed unless it is gone. */
const readAround = (steps: ErpSteps, { Id }: Trabajador, { FechaHora }: MarcajeCerco, options: ReadOptions) =>
  steps.read(() => callMarcajesAround(Id, FechaHora), options)

/** Any reply says that it is done, unless it has a reason why not. */
async function callRemove({ Id }: Trabajador, marcaje: MarcajeCerco) {
  const reply = await callRemoveWorkerRecord(Id, marcaje.Id, marcaje.ActividadProduccion!.Id)
  return verdictOf(reply)?.Mensaje ? reply : null
}

export const removeMarcaje = (steps: ErpSteps, trabajador: Trabajador, marcaje: MarcajeCerco) =>
  steps.write(() => callRemove(trabajador, marcaje), {
    ...removing(),
    what: removalText(trabajador, marcaje),
    onRefused: toastRefusal,
    // Told as failed, the next one would be removed as well.
    async look() {
      const marcajes = await readAround(steps, trabajador, marcaje, { background: true })
      return marcajes && !findRecord(marcajes, marcaje)
    },
  })

/** For what may only follow once it is gone, which the ERP's reply does not tell. */
export async function removeFirst(steps: ErpSteps, trabajador: Trabajador, marcaje: MarcajeCerco) {
  if (!(await removeMarcaje(steps, trabajador, marcaje))) return false
  const isGone = await steps.onNow({
    what: removalText(trabajador, marcaje),
    read: () => readAround(steps, trabajador, marcaje, removing()),
    objection: marcajes => !!findRecord(marcajes, marcaje) && t('presence.day.removeFailed'),
  })
  // Should the rest come to nothing, this has to be entered again.
  if (isGone) BkNotification.Toast(t('presence.day.removed', { which: marcajeText(marcaje) }), REMOVED_MS)
  return !!isGone
}
