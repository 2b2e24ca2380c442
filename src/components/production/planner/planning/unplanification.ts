/*
 * Decides which plannings may still be taken off their points, going by whether production has
 * started or finished. The composable gathers the plannings of the shown lines from the store, and
 * isManufacturing judges each one against that same list. Both results follow the store as it
 * changes.
 */
import { TipoEstadoProduccionPuntoPaletizado } from '@tillora/common/enumsProduccion'
import type { Planification } from '@tillora/common/production/planificador'
import { computed } from 'vue'
import { planificationsOf } from '@/js/productionPlanner/views'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'

const { EnProduccion, Producido } = TipoEstadoProduccionPuntoPaletizado

/**
 * Admits undefined so that a planning without a state can be looked up; it is not in the set and
 * so does not block.
 */
export const NOT_ALLOWED_STATUSES_FOR_UNPLANIFICATION = new Set<number | undefined>([EnProduccion, Producido])

export const isInProduction = ({ TipoEstado }: Planification) => TipoEstado === EnProduccion

const isUnderWay = ({ TipoEstado }: Planification) => NOT_ALLOWED_STATUSES_FOR_UNPLANIFICATION.has(TipoEstado)

/** An output part that is spread over several points is under way as soon as it is so at one of them. */
export function isManufacturing(planification: Planification, others: Planification[]) {
  const part = planification.ParteProduccionPrevistoSalida
  if (!part?.PuntosPaletizadoProduccion) return false
  if (part.PuntosPaletizadoProduccion.length === 1) return isUnderWay(planification)
  // The planning's own state is not looked at apart from the list, so `others` must include the
  // planning itself.
  return others.some(other => other.ParteProduccionPrevistoSalida?.Id === part.Id && isUnderWay(other))
}

/** Over the lines as the column shows them, or over one of them. */
export function useProductionPlannerUnplanification(productionLineId?: number) {
  const store = useProductionPlannerStore()
  // Compared with undefined so that an id of 0 would not mean all lines. Given one line, siblings
  // are sought on that line only.
  const planifications = computed(() =>
    store.filteredLinesPlanifications
      .filter(({ Id }) => productionLineId === undefined || Id === productionLineId)
      .flatMap(planificationsOf),
  )
  const hasPlanificationManufacturing = (planification: Planification) =>
    isManufacturing(planification, planifications.value)
  const validPlanificationsForUnplanification = computed(() =>
    planifications.value.filter(planification => !hasPlanificationManufacturing(planification)),
  )
  return { hasPlanificationManufacturing, validPlanificationsForUnplanification }
}
