import { resetParams } from '@tillora/params'
import { resetLocalSettings } from '@tillora/settings'
import { dropDialogs } from '@/js/common/feedback/dialogs'
import { endSession } from '@/js/common/session'
import { dropToasts } from '@/js/common/feedback/toasts'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { useResetStore } from '@/js/stores/domainStores'

export function useLogout() {
  const store = useAppConfigStore()

  /** All in one tick, so that no page is drawn with emptied stores. The pages go with the main view. */
  async function logout() {
    const resetStore = await useResetStore()
    endSession()
    dropDialogs()
    dropToasts()
    resetStore.all()
    resetParams()
    resetLocalSettings()
    store.loginNeeded = true
    store.accessTokenERP = null
  }

  return { logout }
}
