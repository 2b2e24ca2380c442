import { ref, watch } from 'vue'

/**
 * Before a list says that it has no such record, it is loaded once more: another tablet may have made it a minute ago.
 * Gives whether that is under way.
 */
export function useLookAgain(isMissing: () => boolean, loadAgain: () => unknown) {
  const isLooking = ref(false)
  watch(isMissing, async isNow => {
    isLooking.value = isNow
    if (isNow) await loadAgain()
    isLooking.value = false
  })
  return isLooking
}
