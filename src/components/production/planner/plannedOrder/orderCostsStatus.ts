/*
 * Derives the costs status of a planned order from its dates, and maps each status to a text key
 * and a visual state for display.
 */
import type { ValueOf } from '@tillora/common/enums'
import type { Planification } from '@tillora/common/production/planificador'
import { isDateNull } from '@/js/utils/date'

export const ORDER_COSTS_STATUSES = Object.freeze({ PENDING: 1, STARTED: 2, PAUSED: 3, FINISHED: 4 })
const { PENDING, STARTED, PAUSED, FINISHED } = ORDER_COSTS_STATUSES

export const ORDER_COSTS_LABEL_BY_STATUS = {
  [PENDING]: { text: 'planner.costs.status.pending', state: 'wait' },
  [STARTED]: { text: 'planner.costs.status.started', state: 'now' },
  [PAUSED]: { text: 'planner.costs.status.paused', state: 'stop' },
  [FINISHED]: { text: 'planner.costs.status.finished', state: 'done' },
} as const

export function orderCostsStatusOf({ ParteProduccion }: Planification): ValueOf<typeof ORDER_COSTS_STATUSES> {
  const real = ParteProduccion?.ParteProduccionReal
  // Only the last entry counts; an empty list gives undefined and so PENDING.
  const last = ParteProduccion?.LineasProduccion?.at(-1)
  if (!real || !last) return PENDING
  const isLastOpen = isDateNull(last.FechaFinReal)
  // This goes before the final date: an open last line without a start is PENDING even if a final
  // date is set.
  if (isLastOpen && isDateNull(real.FechaInicio)) return PENDING
  if (!isDateNull(real.FechaFinal)) return FINISHED
  return isLastOpen ? STARTED : PAUSED
}
