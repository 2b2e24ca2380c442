/*
 * Asks in a dialog what to remove when the clocking after the given one would be turned round. It
 * gives true for both, false for the given one alone and undefined for neither, so callers must
 * tell false from undefined.
 */
import type { MarcajeCerco } from '@tillora/common/production/presencia'
import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { isLockedPresence } from '../clocking/marcaje'
import type { callTurnedWithout } from '../clocking/nextMarcaje'
import { marcajeText } from '../clocking/removeMarcaje'
import { startTextOf } from '../clocking/situacion'

type Turned = NonNullable<Awaited<ReturnType<typeof callTurnedWithout>>>

/** Whether the next clocking, which would be turned round, goes with this one. Undefined when neither is to go. */
export async function askIfBoth(marcaje: MarcajeCerco, { next, into }: Turned) {
  const names = {
    activity: next.ActividadProduccion?.Nombre,
    time: startTextOf({ FechaInicio: next.FechaHora }),
  }
  const both = isLockedPresence(next.ActividadProduccion) ? [] : [{ text: t('presence.day.removeBoth') }]
  // In the order of the buttons: when the next activity is locked, both lists lose their first
  // entry and button 0 means false.
  const answers = [...both.map(() => true), false, undefined]
  const answer = await askDialog({
    title: marcajeText(marcaje),
    text: into === 'end' ? t('presence.day.wouldEnd', names) : t('presence.day.wouldBegin', names),
    vertical: true,
    buttons: [...both, { text: t('presence.day.removeOne') }, { text: t('common.cancel') }],
  })
  // Without an answer, index -1 gives undefined, the same as cancel.
  return answers[answer ?? -1]
}
