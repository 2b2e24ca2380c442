/*
 * Works out which items the bar shows, and keeps that up to date: the stored order is narrowed to
 * configurable items that are visible and accessible, then cut into pages.
 */
import { useSettingRef } from '@tillora/settings'
import { computed, ref } from 'vue'
import { useBarOrder } from '@/composables/useBarOrder'
import { useSideNavbar } from './useSideNavbar'
import { useSideNavbarAccess } from './useSideNavbarAccess'

const PER_PAGE = 4

/** The items that one bar shows now. */
export function useSideNavbarPages(showsMore: () => boolean) {
  const { items, configurableItems } = useSideNavbar()
  const { isItemVisible, isItemAccessible } = useSideNavbarAccess()
  const showBar = useSettingRef('BarraNavegacionLateral.MostrarBarra')
  const order = useBarOrder('BarraNavegacionLateral.OrdenElementos')

  const offered = computed(() =>
    (showBar.value ? order.value : [])
      .flatMap(key => configurableItems.filter(item => item.key === key))
      .filter(item => isItemVisible(item) && isItemAccessible(item)),
  )
  // Five items give ceil(5 / 4) = 2. With none it is still 1, or the clamp below would give -1 and
  // `turnPage` would take a remainder by zero.
  const pageCount = computed(() => Math.ceil(offered.value.length / PER_PAGE) || 1)
  const turnedTo = ref(0)
  // `turnedTo` may point past the end once items have gone, so it is clamped at each reading.
  const page = computed(() => Math.min(turnedTo.value, pageCount.value - 1))

  return {
    showBar,
    topItems: computed(() => offered.value.slice(page.value * PER_PAGE, (page.value + 1) * PER_PAGE)),
    bottomItems: computed(() => {
      const isWanted: Record<string, boolean> = {
        next: pageCount.value > 1,
        more: showBar.value && showsMore(),
        back: true,
      }
      return items.filter(({ key }) => isWanted[key])
    }),
    // Counts from the clamped page, not from `turnedTo`; on the last of two pages, (1 + 1) % 2 = 0
    // leads back to the first.
    turnPage: () => (turnedTo.value = (page.value + 1) % pageCount.value),
  }
}
