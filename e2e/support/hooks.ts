// Runs inside the app, in the build for the browser tests only.
import { useParamRef, type ParameterKeys, type ParameterValues } from '@tillora/params'
import { useSettingRef, type Settings, type SettingsKeys } from '@tillora/settings'
import { getActivePinia } from 'pinia'
import { handleAuthenticationSuccess } from '@/components/signIn/signInSequence'
import { useLogout } from '@/composables/session/useLogout'
import { mainStack } from '@/js/router'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { tokenSaved } from '@/js/stores/token'
import { deepToRaw } from '@/js/utils/deepToRaw'

/**
 * A function, so that each use reads the state of the Pinia that is active then.
 */
const storeStates = () => getActivePinia()!.state.value
let lastOpening: { path: string; props?: Record<string, unknown>; states: ReturnType<typeof storeStates> }

const hooks = {
  isSignedIn: () => !useAppConfigStore().loginNeeded,
  // Resolves after tokenSaved too, so a test that awaits it goes on with both steps done.
  signIn: (userName: string, token: string) =>
    handleAuthenticationSuccess({ userName, token }).then(tokenSaved),
  signOut: () => useLogout().logout(),
  setSettings(values: Partial<Settings>) {
    for (const [key, value] of Object.entries(values)) useSettingRef(key as SettingsKeys).value = value
  },
  setParams(values: Partial<ParameterValues>) {
    for (const [name, value] of Object.entries(values)) useParamRef(name as ParameterKeys).value = value
  },
  /** From now on, what the last page to be opened was handed is kept: its props and the stores' state. */
  keepOpenings() {
    // Kept apart before it is replaced, or the new function would call itself.
    const { open } = mainStack
    mainStack.open = (path, props) => {
      // Taken before the page opens, and so without what the page itself then changes in the
      // stores.
      lastOpening = deepToRaw({ path, props, states: storeStates() })
      return open(path, props)
    }
  },
  repeatOpening() {
    // Needs an opening recorded since keepOpenings(), else there is nothing to take apart.
    const { path, props, states } = deepToRaw(lastOpening)
    // Only values whose JSON differs are written back, which leaves refs with equal content
    // untouched.
    for (const [id, state] of Object.entries(states))
      for (const [key, value] of Object.entries(state))
        if (JSON.stringify(storeStates()[id]![key]) !== JSON.stringify(value)) storeStates()[id]![key] = value
    // Goes through the replaced open, and so is recorded as the last opening in its turn.
    return mainStack.open(path, props)
  },
}

declare global {
  interface Window {
    mainStack?: typeof mainStack
    testHooks: typeof hooks
  }
}

// enter() waits for testHooks before it calls any of them.
window.mainStack = mainStack
window.testHooks = hooks
