import { resetLocalSettings } from '@tillora/settings'
import { dropDialogs } from '@/js/common/feedback/dialogs'
import { endSession } from '@/js/common/session'
import { dropToasts } from '@/js/common/feedback/toasts'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { loadUserWorkReset } from './userWork'

export function useLogout() {
  const store = useAppConfigStore()

  /** The work on the device stays, for its user to sign in again. The pages go with the main view. */
  function dropToken() {
    endSession()
    dropDialogs()
    dropToasts()
    resetLocalSettings()
    store.loginNeeded = true
    store.accessTokenERP = null
  }

  /** All in one tick, so that no page is drawn with emptied stores. */
  async function logout() {
    const resetUserWork = await loadUserWorkReset()
    dropToken()
    resetUserWork()
  }

  return { logout, dropToken }
}
