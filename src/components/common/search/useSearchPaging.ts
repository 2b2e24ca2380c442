import { computed, nextTick, ref, watch, type Ref } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

const NEAR_THE_END_PX = 5
/** A jump draws the pages in between only if they are this few. */
const NEAR_PAGES = 2

/** Draws a long list page by page, as it is scrolled or paged. The rows are the children of `scroller`. */
export function useSearchPaging<T>(
  list: Readonly<Ref<readonly T[]>>,
  pageSize: () => number,
  scroller: Readonly<Ref<HTMLElement | null>>,
) {
  const firstDrawn = ref(1)
  const loadedPages = ref(1)
  const lookedAt = ref(1)
  let jumpedTo: number | undefined

  const pageCount = computed(() => Math.ceil(list.value.length / pageSize()))
  const page = computed(() => Math.min(lookedAt.value, pageCount.value))
  const loaded = computed(() => list.value.slice(0, loadedPages.value * pageSize()))
  const skipped = computed(() => (firstDrawn.value - 1) * pageSize())
  const rows = computed(() => loaded.value.slice(skipped.value))

  const topOf = (page: number) =>
    (scroller.value?.children[(page - firstDrawn.value) * pageSize()] as HTMLElement | undefined)
      ?.offsetTop ?? Infinity

  function isAtTheEnd() {
    const box = scroller.value
    return !!box?.clientHeight && box.scrollTop + box.clientHeight >= box.scrollHeight - NEAR_THE_END_PX
  }

  /** Also while the rows are too few to scroll, or the rest could not be reached. */
  async function loadAtTheEnd() {
    await nextTick()
    while (loadedPages.value < pageCount.value && isAtTheEnd()) {
      loadedPages.value++
      await nextTick()
    }
  }

  /** After a jump, the pages before it come as the user scrolls back. */
  async function drawAtTheTop() {
    const box = scroller.value
    if (!box?.clientHeight || firstDrawn.value === 1 || box.scrollTop > box.clientHeight) return
    const { scrollTop } = box
    const wasFirst = firstDrawn.value--
    await nextTick()
    const hasJumped = scrollTop === jumpedTo
    box.scrollTop = scrollTop + topOf(wasFirst)
    if (hasJumped) jumpedTo = box.scrollTop
    await drawAtTheTop()
  }

  function EventScroll() {
    const top = scroller.value?.scrollTop ?? 0
    // A short last page never reaches the top, and would not count as looked at.
    if (top !== jumpedTo) {
      jumpedTo = undefined
      let reached = firstDrawn.value
      while (topOf(reached + 1) <= top + 1) reached++
      lookedAt.value = loadedPages.value >= pageCount.value && isAtTheEnd() ? pageCount.value : reached
    }
    void loadAtTheEnd().then(drawAtTheTop)
  }

  async function show(wanted: number) {
    lookedAt.value = wanted
    if (wanted < firstDrawn.value || wanted > loadedPages.value + NEAR_PAGES)
      firstDrawn.value = loadedPages.value = wanted
    loadedPages.value = Math.max(loadedPages.value, wanted)
    await nextTick()
    scroller.value?.scrollTo(0, wanted > 1 ? topOf(wanted) : 0)
    jumpedTo = scroller.value?.scrollTop
    await loadAtTheEnd()
    await drawAtTheTop()
  }

  function goTo(wanted: number) {
    if (Number.isInteger(wanted) && wanted >= 1 && wanted <= pageCount.value) void show(wanted)
    else BkNotification.Failure(t('searchEntityERP.invalidPageToastText'))
  }

  function rewind() {
    firstDrawn.value = loadedPages.value = 1
    void show(1)
  }
  watch(list, rewind)

  return { loaded, skipped, rows, page, pageCount, goTo, rewind, EventScroll }
}
