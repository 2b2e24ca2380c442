import { computed, nextTick, ref, watch, type Ref } from 'vue'
import { BkNotification } from '@/js/common/BKNotificationSupport'
import { t } from '@/js/i18n'

const NEAR_THE_END_PX = 5

/** Draws a long list page by page, as it is scrolled or paged. The rows are the children of `scroller`. */
export function useSearchPaging<T>(
  list: Readonly<Ref<readonly T[]>>,
  pageSize: () => number,
  scroller: Readonly<Ref<HTMLElement | null>>,
) {
  const loadedPages = ref(1)
  const lookedAt = ref(1)
  let jumpedTo: number | undefined

  const pageCount = computed(() => Math.ceil(list.value.length / pageSize()))
  const page = computed(() => Math.min(lookedAt.value, pageCount.value))
  const rows = computed(() => list.value.slice(0, loadedPages.value * pageSize()))

  const topOf = (page: number) =>
    (scroller.value?.children[(page - 1) * pageSize()] as HTMLElement | undefined)?.offsetTop ?? Infinity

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

  function EventScroll() {
    const top = scroller.value?.scrollTop ?? 0
    // A short last page never reaches the top, and would not count as looked at.
    if (top !== jumpedTo) {
      jumpedTo = undefined
      let reached = 1
      while (topOf(reached + 1) <= top + 1) reached++
      lookedAt.value = loadedPages.value >= pageCount.value && isAtTheEnd() ? pageCount.value : reached
    }
    void loadAtTheEnd()
  }

  async function show(wanted: number) {
    lookedAt.value = wanted
    loadedPages.value = Math.max(loadedPages.value, wanted)
    await nextTick()
    scroller.value?.scrollTo(0, wanted > 1 ? topOf(wanted) : 0)
    jumpedTo = scroller.value?.scrollTop
    await loadAtTheEnd()
  }

  function goTo(wanted: number) {
    if (Number.isInteger(wanted) && wanted >= 1 && wanted <= pageCount.value) void show(wanted)
    else BkNotification.Toast(t('searchEntityERP.invalidPageToastText'))
  }

  function rewind() {
    loadedPages.value = 1
    void show(1)
  }
  watch(list, rewind)

  return { rows, page, pageCount, goTo, rewind, EventScroll }
}
