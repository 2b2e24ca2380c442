import type { Planification } from '@tillora/common/production/planificador'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { usePlannerErp } from '../plannerErp'
import type { Place } from '../planning/dragAndDrop'
import { planOrder } from '../planning/planningCalls'
import { useProductionPlanner } from '../useProductionPlanner'

/** A pending card that is dropped on a point is planned there whole. */
export function usePendingDragAndDrop() {
  const { erp } = usePlannerErp()
  const { reloadPendingAndLines } = useProductionPlanner()

  const canDrop = (planification: Planification, to: Place) =>
    to !== 'pending' && (assignedLineOf(planification)?.Id ?? to.productionLineId) === to.productionLineId

  const handleDrop = (planification: Planification, to: Place) =>
    to !== 'pending' &&
    erp.operation(async steps => {
      const outcome = await planOrder(steps, planification, to, planification.CantidadPalet)
      if (outcome !== 'unsent') await reloadPendingAndLines([to.productionLineId])
    })

  return { canDrop, handleDrop }
}
