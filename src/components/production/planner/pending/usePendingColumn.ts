import type { Planification } from '@tillora/common/production/planificador'
import { computed, onMounted, onUnmounted, ref, watch } from 'vue'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { useProductionPlanner } from '../useProductionPlanner'

export const TABS = ['planner.pending.withoutOrder', 'planner.pending.withOrder'] as const

function usePendingLoads() {
  const store = useProductionPlannerStore()
  const { fetchPendingPlanifications, reloadColumns, forgetRefresh } = useProductionPlanner()

  // The header sets the day twice while the page opens. After a night, the lines that are open have changed too.
  let timer: ReturnType<typeof setTimeout>
  function loadSoon() {
    clearTimeout(timer)
    timer = setTimeout(reloadColumns, 1)
  }

  forgetRefresh()
  onMounted(loadSoon)
  onUnmounted(() => clearTimeout(timer))
  watch(() => store.selectedDate, loadSoon)
  watch(
    () => store.selectedWarehouse?.Id,
    id => id && loadSoon(),
  )
  watch(
    () => store.pendingPlanificationsFilters,
    () => store.unfilteredPendingPlanifications.length || fetchPendingPlanifications(),
    { deep: true },
  )
}

/** The pending orders in their two tabs, and which of them are ticked for a proposal. */
export function usePendingColumn() {
  const store = useProductionPlannerStore()
  usePendingLoads()

  const selectedTab = ref(0)
  const tabsData = computed(() => [
    store.filteredPendingPlanifications.filter(({ OrdenProduccion }) => !OrdenProduccion),
    store.filteredPendingPlanifications.filter(({ OrdenProduccion }) => OrdenProduccion),
  ])
  const filteredDataTabbed = computed(() => tabsData.value[selectedTab.value] ?? [])

  // Proposals empty their tab while they wait, and fill it again when they are refused.
  watch(
    () => store.isLoadingPendingPlanifications || store.isRefreshingPlanifications,
    isLoading => {
      if (isLoading || store.hasProposals) return
      const filled = tabsData.value.flatMap((tab, id) => (tab.length ? id : []))
      if (filled.length === 1) selectedTab.value = filled[0]!
    },
  )

  // At once too: the store still holds the selection of the last visit.
  watch(filteredDataTabbed, () => (store.selectedPendingPlanifications = []), { immediate: true })

  const selectedIds = computed(() => new Set(store.selectedPendingPlanifications.map(({ Id }) => Id)))

  function updateSelectedPlanifications(planification: Planification, isTicked: boolean) {
    const others = store.selectedPendingPlanifications.filter(({ Id }) => Id !== planification.Id)
    store.selectedPendingPlanifications = isTicked ? [...others, planification] : others
  }

  const allItemsChecked = computed({
    get: () => selectedIds.value.size === filteredDataTabbed.value.length,
    set(isTicked) {
      const others = filteredDataTabbed.value.filter(({ Id }) => !selectedIds.value.has(Id))
      store.selectedPendingPlanifications = isTicked ? store.selectedPendingPlanifications.concat(others) : []
    },
  })

  return {
    selectedTab,
    tabsData,
    filteredDataTabbed,
    selectedIds,
    allItemsChecked,
    updateSelectedPlanifications,
  }
}
