import { toValue, watch, type MaybeRefOrGetter } from 'vue'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { usePage } from '@/js/common/pageStack'
import { isErpCallOpen } from '@/js/common/erp/attempt'

/** Every open overlay of the kit, and a card that is being dragged. */
const IN_THE_USERS_HANDS = '.modal-in, .sortable-chosen'

/** `field`: what it stands in is open for its sake. */
export const isUserOccupied = (field?: Node | null) =>
  !!(shownDialog.value || isErpCallOpen()) ||
  [...document.querySelectorAll(IN_THE_USERS_HANDS)].some(open => !(field && open.contains(field)))

/** Refreshes every `intervalMs` (0: never) while the page is in front and its user is not in the middle of anything. */
export function usePolling(
  refresh: () => unknown,
  intervalMs: MaybeRefOrGetter<number>,
  /** For a refresh that replaces nothing the user holds, and so has fewer reasons to skip. */
  isOccupied = () => isUserOccupied(),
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
