import { toValue, watch, type MaybeRefOrGetter } from 'vue'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { usePage } from '@/js/common/pageStack'
import { isErpCallOpen } from './useErpCall'

/** Every open overlay of the kit, and a card that is being dragged. */
const IN_THE_USERS_HANDS = '.modal-in, .sortable-chosen'

const isUserOccupied = () =>
  !!(shownDialog.value || isErpCallOpen() || document.querySelector(IN_THE_USERS_HANDS))

/** Refreshes every `intervalMs` (0: never) while the page is in front and its user is not in the middle of anything. */
export function usePolling(
  refresh: () => unknown,
  intervalMs: MaybeRefOrGetter<number>,
  /** For a refresh that replaces nothing the user holds, and so has fewer reasons to skip. */
  isOccupied = isUserOccupied,
) {
  const { isActive } = usePage()

  function tick() {
    if (isActive.value && !isOccupied()) refresh()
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
