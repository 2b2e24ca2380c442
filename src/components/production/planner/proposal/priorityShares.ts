/*
 * Turns criteria weights into percentages and shares of the accumulated priority: weights 3 and 1
 * with priority 8 give 75% and 6, 25% and 2.
 */
import type { DetallePrioridad } from '@tillora/common/production/planificador'
import { roundTo } from '@/js/utils/number'

/** How a proposal's priority splits over its criteria, heaviest first. */
export function priorityShares(details: DetallePrioridad[], accumulatedPriority: number) {
  const sum = details.reduce((total, { Peso }) => total + Peso, 0)
  return [...details]
    .sort((a, b) => b.Peso - a.Peso)
    .map(({ Nombre, Peso }) => {
      // Weights that add up to 0 give 0, not NaN.
      const percentage = sum ? roundTo((Peso * 100) / sum) : 0
      return { name: Nombre, percentage, priority: roundTo((percentage * accumulatedPriority) / 100, 3) }
    })
}
