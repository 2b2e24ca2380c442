import type { Planification } from '@tillora/common/production/planificador'
import type { ErpSteps } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callCambiarOrdenPedidosPlanificados } from '@/js/services/traceability/paletizado/pedidos'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { usePlannerErp, writeAndTell } from '../plannerErp'
import type { Place } from '../planning/dragAndDrop'
import { deletePlanification, moveWithinLine } from '../planning/planningCalls'
import { isInProduction, useProductionPlannerUnplanification } from '../planning/unplanification'
import { useProductionPlanner } from '../useProductionPlanner'
import { reorderedIds } from './pointOrder'

/** Dragging the cards of one line: within their point, to another point of it, or back to the pending ones. */
export function useLineDragAndDrop(lineId: number) {
  const store = useProductionPlannerStore()
  const { erp } = usePlannerErp()
  const { fetchLinesPlanifications, reloadPendingAndLines } = useProductionPlanner()
  const { hasPlanificationManufacturing } = useProductionPlannerUnplanification()

  const canPlanificationBeDragged = (planification: Planification) =>
    !isInProduction(planification) &&
    !planification.PropuestoParaPlanificacion &&
    !hasPlanificationManufacturing(planification)

  const canDrop = (planification: Planification, to: Place) =>
    to === 'pending' ? !hasPlanificationManufacturing(planification) : to.productionLineId === lineId

  async function updatePlanificationsOrder(steps: ErpSteps, moved: Planification, newIndex: number) {
    const [all = [], shown = []] = [
      store.unfilteredLinesPlanifications,
      store.filteredLinesPlanifications,
    ].map(
      lines =>
        lines
          .flatMap(line => line.PuntosDePaletizado ?? [])
          .find(({ Id }) => Id === moved.PuntoPaletizado?.Id)?.Planificaciones,
    )
    const ids = reorderedIds(all, shown, moved, newIndex).join()
    await writeAndTell(steps, () => callCambiarOrdenPedidosPlanificados(ids), {
      preloader: t('planner.reorder.reordering'),
      done: t('planner.reorder.done'),
      failed: t('planner.reorder.failed'),
    })
    await fetchLinesPlanifications([lineId])
  }

  const handleDrop = (planification: Planification, to: Place, newIndex: number) =>
    erp.operation(async steps => {
      if (to !== 'pending' && to.palletizingPointId === planification.PuntoPaletizado?.Id)
        return updatePlanificationsOrder(steps, planification, newIndex)
      const outcome = await (to === 'pending'
        ? deletePlanification(steps, planification)
        : moveWithinLine(steps, planification, to, planification.CantidadPalet))
      if (outcome !== 'unsent') await reloadPendingAndLines([lineId])
    })

  return { canPlanificationBeDragged, canDrop, handleDrop }
}
