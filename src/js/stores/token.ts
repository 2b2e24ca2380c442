import { resetLocalSettings } from '@tillora/settings'
import { watch } from 'vue'
import { credentialStore } from '@/js/device/credentialStore'
import { logError } from '@/js/utils/log'
import { useAppConfigStore } from './appConfig'

const NAME = 'accessTokenERP'

let lastSave = Promise.resolve()

/** In turn, so that a slow write cannot bring back a token after its removal. */
function save(token: string | null) {
  lastSave = lastSave.then(async () => {
    await credentialStore.remove(NAME).catch(logError)
    if (token) await credentialStore.set(NAME, token).catch(logError)
  })
}

export const tokenSaved = () => lastSave

/** Before the first request: the client reads the token from memory. From then on every change is saved. */
export async function restoreToken() {
  const store = useAppConfigStore()
  const fromPlainRecord = store.accessTokenERP

  if (store.loginNeeded) store.accessTokenERP = null
  else store.accessTokenERP ||= (await credentialStore.get(NAME).catch(logError)) ?? null
  if (!store.accessTokenERP && !store.loginNeeded) {
    store.loginNeeded = true
    resetLocalSettings() // The internal access goes with the token.
  }

  if (fromPlainRecord || store.loginNeeded) save(store.accessTokenERP)
  if (fromPlainRecord) store.$persist()
  watch(() => store.accessTokenERP, save, { flush: 'sync' })
}
