import { computed, ref, watch, type Ref } from 'vue'
import { onResize } from '@/composables/onResize'

const CARDS_AT_A_TIME = 10

/** A day may have hundreds of cards: they are drawn until the list overflows, and then as it is scrolled. */
export function useDrawnCards<Card>(
  cards: Readonly<Ref<Card[]>>,
  list: Readonly<Ref<{ $el: HTMLElement } | null>>,
) {
  const element = computed(() => list.value?.$el ?? null)
  const count = ref(CARDS_AT_A_TIME)
  const drawn = computed(() => cards.value.slice(0, count.value))

  function drawMore() {
    if (!element.value || count.value >= cards.value.length) return
    const { scrollTop, clientHeight, scrollHeight } = element.value
    if (scrollTop + 1.5 * clientHeight > scrollHeight) count.value += CARDS_AT_A_TIME
  }

  watch(drawn, drawMore, { flush: 'post' })
  onResize(element, 'width', drawMore)
  onResize(element, 'height', drawMore)
  return { drawn, drawMore }
}
