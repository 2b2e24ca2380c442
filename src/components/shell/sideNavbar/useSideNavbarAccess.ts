/*
 * Answers two separate questions about an item: whether its setting shows it, and whether the
 * user's processes allow it.
 */
import type { Ref } from 'vue'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { useSideNavbar, type SideNavbarItem } from './useSideNavbar'

export function useSideNavbarAccess() {
  const appConfig = useAppConfigStore()
  const isShown: Record<string, Ref<boolean>> = useSideNavbar().sideNavbarRefs

  return {
    // A key without a ref, such as `back`, counts as visible.
    isItemVisible: ({ key }: SideNavbarItem) => isShown[key]?.value ?? true,
    isItemAccessible: ({ skipAccesibilityCheck, processId }: SideNavbarItem) =>
      !!skipAccesibilityCheck || appConfig.availableProcessIds.some(id => id === processId),
  }
}
