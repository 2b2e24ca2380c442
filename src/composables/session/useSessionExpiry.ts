import { onScopeDispose } from 'vue'
import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { endSession, isSessionLost, watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { unauthorizedHandlers } from '@/js/services/api'
import { callIsTokenRefused } from '@/js/services/shell/signIn'

/** Once the ERP takes the token no more, says so and leads to the sign-in form. */
export function useSessionExpiry(dropToken: () => unknown) {
  async function checkToken() {
    const isSameSession = watchSession()
    // A single operation may be refused in the same way, and that must not lock the user out.
    if (!isSessionLost.value && !((await callIsTokenRefused()) && isSameSession())) return
    endSession() // The screens drop their calls, and so do not blame the connection.
    if (isSessionLost.value) return
    isSessionLost.value = true
    void askDialog({
      title: t('login.info.sessionExpired'),
      text: t('login.info.signInAgainToGoOn'),
      buttons: [{ text: t('login.signInAgain'), look: 'main' }],
    }).then(dropToken)
  }

  unauthorizedHandlers.add(checkToken)
  onScopeDispose(() => {
    unauthorizedHandlers.delete(checkToken)
    isSessionLost.value = false
  })
}
