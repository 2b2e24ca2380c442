/*
 * Reads farmers with their fields and crops, and completes the crops' variety names from the
 * master data before anyone sees the rows. Both reads must succeed, or the whole reload counts as
 * failed.
 */
import { ref, shallowRef } from 'vue'
import { onPageShown } from '@/js/common/pageStack'
import type { FullFarmer } from '@/js/repositories/contracts/rows'
import { Farmers } from '@/js/services/contracts/Farmers'
import { MasterData } from '@/js/services/contracts/MasterData'
import { logError } from '@/js/utils/log'

async function readFarmers(ids?: number[]) {
  const [farmers, varieties] = await Promise.all([
    Farmers.getFarmersFullInfo(ids),
    MasterData.getAllVarieties(),
  ])
  const names = new Map(varieties.map(({ code, name }) => [code, name]))
  // The rows are changed in place, which is fine only before they reach the `shallowRef`. A name
  // that is already there wins.
  for (const { fields } of farmers)
    for (const { crops } of fields)
      for (const crop of crops) crop.varietyName ||= names.get(crop.variety) ?? ''
  return farmers
}

/** Some farmers or all, read anew whenever the page comes to the front. A failed read keeps the last ones. */
export function useFarmers(ids?: number[]) {
  const farmers = shallowRef<FullFarmer[]>()
  const hasFailed = ref(false)

  async function reload() {
    const read = await readFarmers(ids).catch(logError)
    // An empty array is truthy, so finding no farmers is not a failure.
    hasFailed.value = !read
    if (read) farmers.value = read
  }
  onPageShown(reload)

  return { farmers, hasFailed, reload }
}
