import { computed, ref } from 'vue'
import { onPageShown } from '@/js/common/pageStack'
import { SyncData } from '@/js/services/contracts/SyncData'
import { logError } from '@/js/utils/log'
import { filterFarmersData } from './farmerGroups'
import { useFarmers } from './useFarmers'

const PAGE = 30

export function useFarmersList() {
  const statusSyncs = ref(false)
  const farmerLastQuery = ref('')
  const shownCount = ref(PAGE)

  async function getStatusSyncs() {
    statusSyncs.value = (await SyncData.GetStatusSync().catch(logError)) ?? statusSyncs.value
  }
  const { farmers, hasFailed, reload } = useFarmers()
  onPageShown(getStatusSyncs)

  const filteredData = computed(() =>
    farmerLastQuery.value ? filterFarmersData(farmers.value ?? [], farmerLastQuery.value) : [],
  )

  return {
    statusSyncs,
    farmerLastQuery,
    hasFailed,
    isLoaded: computed(() => !!farmers.value),
    farmerCount: computed(() => filteredData.value.length),
    /** A common word finds thousands. */
    shown: computed(() => filteredData.value.slice(0, shownCount.value)),
    showMore: () => void (shownCount.value += PAGE),
    search(query: string) {
      farmerLastQuery.value = query.toLowerCase()
      shownCount.value = PAGE
    },
    pageReinit: () => Promise.all([getStatusSyncs(), reload()]),
  }
}
