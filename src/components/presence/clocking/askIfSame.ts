/*
 * Asks whether the later clocking `next` is this one with another time or a separate one, and
 * answers in the form that `mayPrecede` of `recordMarcajes` takes: true lets the new clocking be
 * entered, false or undefined stops it.
 */
import type { MarcajeCerco } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import type { ErpSteps } from '@/composables/useErpCall'
import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { fechaHoraOf } from './marcaje'
import { removeFirst } from './removeMarcaje'
import { startTextOf } from './situacion'

/** Only the user knows whether a clocking gets another time, or is a second one. Undefined when it is neither. */
export async function askIfSame(
  steps: ErpSteps,
  trabajador: Trabajador,
  next: MarcajeCerco,
  instant: Date,
): Promise<boolean | undefined> {
  const [time, newTime] = [next.FechaHora, fechaHoraOf(instant)].map(FechaInicio =>
    startTextOf({ FechaInicio }),
  )
  const answer = await steps.ask(() =>
    askDialog({
      text: t('presence.record.sameQuestion', { activity: next.ActividadProduccion?.Nombre, time }),
      vertical: true,
      buttons: [
        { text: t('presence.record.same', { time: newTime }), look: 'main' },
        { text: t('presence.record.another') },
        { text: t('common.cancel') },
      ],
    }),
  )
  // The answer is the button's position, so the order above matters: 0 gives true only once `next`
  // is found to be gone, 1 gives true at once, and cancel gives undefined.
  if (answer === 0) return removeFirst(steps, trabajador, next)
  return answer === 1 || undefined
}
