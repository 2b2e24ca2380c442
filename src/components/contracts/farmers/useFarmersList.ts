/*
 * Drives a searchable list of farmers that shows its matches in portions. The rows come from
 * `useFarmers`, the query narrows them, and a growing count cuts off what is displayed. Each time
 * the page is shown it also reads the synchronisation status and fetches missing contract data,
 * after which the rows are read again.
 */
import { computed, ref } from 'vue'
import { onPageShown } from '@/js/common/pageStack'
import { ApiContracts } from '@/js/services/contracts/ApiContracts'
import { SyncData } from '@/js/services/contracts/SyncData'
import { useContractsStore } from '@/js/stores/contracts'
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

  const contracts = useContractsStore()
  const isDownloading = ref(false)
  async function downloadMissing() {
    // The flag is set before the first await, so a second call during a download returns at once.
    if (!contracts.missing.length || isDownloading.value) return
    isDownloading.value = true
    await ApiContracts.downloadMissing().catch(logError)
    await reload()
    isDownloading.value = false
  }
  onPageShown(downloadMissing)

  // Without a query nothing is listed; passing an empty one on would match every farmer.
  const filteredData = computed(() =>
    farmerLastQuery.value ? filterFarmersData(farmers.value ?? [], farmerLastQuery.value) : [],
  )

  return {
    statusSyncs,
    farmerLastQuery,
    hasFailed,
    isIncomplete: computed(() => contracts.missing.length > 0),
    isDownloading,
    downloadMissing,
    isLoaded: computed(() => !!farmers.value),
    farmerCount: computed(() => filteredData.value.length),
    /** A common word finds thousands. */
    shown: computed(() => filteredData.value.slice(0, shownCount.value)),
    showMore: () => void (shownCount.value += PAGE),
    search(query: string) {
      // `filterFarmersData` lowers only the texts it searches, so the query has to arrive in lower
      // case.
      farmerLastQuery.value = query.toLowerCase()
      shownCount.value = PAGE
    },
    pageReinit: () => Promise.all([getStatusSyncs(), reload()]),
  }
}
