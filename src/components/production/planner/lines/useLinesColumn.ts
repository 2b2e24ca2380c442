import { computed, reactive, watch } from 'vue'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { useProductionPlanner } from '../useProductionPlanner'
import { usePlanificationsProgress } from './usePlanificationsProgress'
import { usePlanificationsQuantity } from './usePlanificationsQuantity'

/** The list of lines, which of them are open, and loading each at its first opening. */
export function useLinesColumn() {
  const store = useProductionPlannerStore()
  const planner = useProductionPlanner()
  const { updatePlanificationsQuantity } = usePlanificationsQuantity()
  const { getCompletedPercentageForPlanification, loadMissingProgress } = usePlanificationsProgress()

  const openLines = reactive(new Set<number>())
  const shownIds = computed(() => store.filteredLinesPlanifications.map(({ Id }) => Id))

  async function openLine(lineId: number) {
    if (openLines.has(lineId)) return
    openLines.add(lineId)
    if (planner.isRequested(lineId)) void loadMissingProgress(lineId)
    else await planner.fetchLinesPlanifications([lineId])
  }

  /** Gives true once the cards of a line that it has opened are there. */
  async function toggleLine(lineId: number) {
    if (openLines.delete(lineId)) return false
    await openLine(lineId)
    return openLines.has(lineId)
  }

  watch(
    () => planner.productionsLinesWithPalletizingPoints.value.map(({ Id }) => Id).join(),
    hasLines => {
      planner.resetLines()
      if (hasLines) void updatePlanificationsQuantity()
      void planner.fetchLinesForProposedPlanifications()
    },
    { immediate: true },
  )

  watch(shownIds, ids => openLines.forEach(id => ids.includes(id) || openLines.delete(id)))

  // Closed, the lines show at a glance how many proposals each has got.
  watch(
    () => store.proposedPlanifications,
    () => {
      openLines.clear()
      void planner.fetchLinesForProposedPlanifications()
    },
  )

  return {
    openLines,
    areAllOpen: computed(() => shownIds.value.every(id => openLines.has(id))),
    toggleLine,
    openAll: () => shownIds.value.forEach(id => void openLine(id)),
    getCompletedPercentageForPlanification,
  }
}
