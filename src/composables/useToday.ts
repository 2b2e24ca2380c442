import { ref } from 'vue'
import { usePolling } from './usePolling'

/** For a text that tells another day from today, on a page that may stay open overnight. */
export function useToday() {
  const today = ref(new Date())
  usePolling(
    () => (today.value = new Date()),
    1000,
    () => false,
  )
  return today
}
