/*
 * Decides which cards of a line may be dragged and where they may land, and carries out the drop.
 * The place and the card's present point choose among three paths: taking the order off the line,
 * reordering within the point, or moving its pallets to another point. The drop takes the cards as
 * shown from the store, because the new index counts only those.
 */
import type { Planification } from '@tillora/common/production/planificador'
import { savePuntoOrder } from '@/components/common/lineOrders/puntoOrder'
import { t } from '@/js/i18n'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { tellDone, usePlannerErp } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { targetOf, targetWithinPoint, type Place, type Target } from '../planning/dragAndDrop'
import { movePallets } from '../planning/movePallets'
import { nameReordering, reorderingOptions } from '../planning/planOrder'
import { isInProduction, useProductionPlannerUnplanification } from '../planning/unplanification'
import { unplanOrder } from '../planning/unplanOrder'
import { useProductionPlanner } from '../useProductionPlanner'

/** Dragging the cards of one line: within their point, to another point of it, or back to the pending ones. */
export function useLineDragAndDrop(lineId: number) {
  const store = useProductionPlannerStore()
  const { erp } = usePlannerErp()
  const { fetchLinesPlanifications, reloadPendingAndLines } = useProductionPlanner()
  const { hasPlanificationManufacturing } = useProductionPlannerUnplanification()
  const reload = () => reloadPendingAndLines([lineId])

  // Proposals and cards in production or manufacturing stay where they are.
  const canPlanificationBeDragged = (planification: Planification) =>
    !isInProduction(planification) &&
    !planification.PropuestoParaPlanificacion &&
    !hasPlanificationManufacturing(planification)

  // A card can go to a point of its own line only; another line's id refuses the drop.
  const canDrop = (planification: Planification, to: Place) =>
    to === 'pending' ? !hasPlanificationManufacturing(planification) : to.productionLineId === lineId

  function reorder(planification: Planification, to: Target) {
    const { IdPartesProduccionPrevistoSalidaPuntoPaletizado: id = 0 } = planification
    // A target without a `before` becomes an empty list.
    const movement = { id, before: to.before ?? [] }
    const tap = erp.operation(
      steps =>
        savePuntoOrder(steps, to.palletizingPointId, [movement], reorderingOptions(steps, planification, to)),
      { what: nameReordering(planification) },
    )
    // Gets the running operation, not its result, together with the text for success.
    return tellDone(tap, {
      done: t('planner.reorder.done'),
      about: getPlanificationTitle(planification),
      // Reordering leaves the pending orders as they are, so only this line is fetched, unlike the
      // `reload` used for the other two drops.
      reload: () => fetchLinesPlanifications([lineId]),
    })
  }

  function handleDrop(planification: Planification, to: Place, newIndex: number) {
    // Handled first, as 'pending' is a plain string without the point that the lines below read.
    if (to === 'pending') return unplanOrder(erp, planification, t('planner.unplan.unplanning'), reload)
    const { filteredLinesPlanifications: shown, unfilteredLinesPlanifications: all } = store
    // Within the point the hidden cards matter too, so the unfiltered lines go along with the
    // shown ones.
    if (to.palletizingPointId === planification.PuntoPaletizado?.Id)
      return reorder(planification, targetWithinPoint(shown, all, to, planification, newIndex))
    const target = targetOf(shown, to, planification, newIndex)
    // The planning's whole pallet quantity is moved, not a part of it.
    return movePallets(erp, planification, target, planification.CantidadPalet, reload)
  }

  return { canPlanificationBeDragged, canDrop, handleDrop }
}
