import { toValue, watch, type MaybeRefOrGetter } from 'vue'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { usePage } from '@/js/common/pageStack'
import { isErpCallOpen } from './useErpCall'

/** Every open overlay of the kit, and a card that is being dragged. */
const IN_THE_USERS_HANDS = '.modal-in, .sortable-chosen'

/** Refreshes every `intervalMs` (0: never) while the page is in front and its user is not in the middle of anything. */
export function usePolling(refresh: () => unknown, intervalMs: MaybeRefOrGetter<number>) {
  const { isActive } = usePage()

  function tick() {
    const isOccupied = shownDialog.value || isErpCallOpen() || document.querySelector(IN_THE_USERS_HANDS)
    if (isActive.value && !isOccupied) refresh()
  }

  watch(
    () => toValue(intervalMs),
    (ms, _, onCleanup) => {
      if (!ms) return
      const timer = setInterval(tick, ms)
      onCleanup(() => clearInterval(timer))
    },
    { immediate: true },
  )
}
