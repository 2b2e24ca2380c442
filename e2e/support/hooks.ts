// Runs inside the app, in the build for the browser tests only.
import { useParamRef, type ParameterKeys, type ParameterValues } from '@tillora/params'
import { useSettingRef, type Settings, type SettingsKeys } from '@tillora/settings'
import { handleAuthenticationSuccess } from '@/components/signIn/signInSequence'
import { mainStack } from '@/js/router'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { tokenSaved } from '@/js/stores/token'

const hooks = {
  isSignedIn: () => !useAppConfigStore().loginNeeded,
  signIn: (userName: string, token: string) =>
    handleAuthenticationSuccess({ userName, token }).then(tokenSaved),
  setSettings(values: Partial<Settings>) {
    for (const [key, value] of Object.entries(values)) useSettingRef(key as SettingsKeys).value = value
  },
  setParams(values: Partial<ParameterValues>) {
    for (const [name, value] of Object.entries(values)) useParamRef(name as ParameterKeys).value = value
  },
}

declare global {
  interface Window {
    mainStack?: typeof mainStack
    testHooks: typeof hooks
  }
}

window.mainStack = mainStack
window.testHooks = hooks
