/*
 * Lets a pending card be dropped on a palletizing point and hands the drop to planOrder with the
 * card's full pallet count. The card's place among the others becomes a target first, and the
 * pending column is reloaded together with the line that received it.
 */
import type { Planification } from '@tillora/common/production/planificador'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { usePlannerErp } from '../plannerErp'
import { targetOf, type Place } from '../planning/dragAndDrop'
import { planOrder } from '../planning/planOrder'
import { useProductionPlanner } from '../useProductionPlanner'

/** A pending card that is dropped on a point is planned there whole. */
export function usePendingDragAndDrop() {
  const store = useProductionPlannerStore()
  const { erp } = usePlannerErp()
  const { reloadPendingAndLines } = useProductionPlanner()

  // A card without an assigned line falls back to the line of the place itself, so it may go to
  // any line; one with a line may only go to points of that line.
  const canDrop = (planification: Planification, to: Place) =>
    to !== 'pending' && (assignedLineOf(planification)?.Id ?? to.productionLineId) === to.productionLineId

  function handleDrop(planification: Planification, to: Place, newIndex: number) {
    if (to === 'pending') return
    // The index counts the cards on screen, so the filtered lines must be used to find which
    // plannings come behind.
    const target = targetOf(store.filteredLinesPlanifications, to, planification, newIndex)
    return planOrder(erp, planification, target, planification.CantidadPalet, () =>
      reloadPendingAndLines([to.productionLineId]),
    )
  }

  return { canDrop, handleDrop }
}
