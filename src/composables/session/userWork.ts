import { resetParams } from '@tillora/params'
import { resetLocalSettings } from '@tillora/settings'
import { useResetStore } from '@/js/stores/domainStores'

/** Gives the function that takes one user's work, selections and parameters off the device, in one tick. */
export async function loadUserWorkReset() {
  const resetStore = await useResetStore()
  return () => {
    resetStore.all()
    resetParams()
    resetLocalSettings()
  }
}
