import { readRecord, webStorage } from '@tillora/common/storage/webStorage'
import { createPinia } from 'pinia'
import { createPersistedState } from 'pinia-plugin-persistedstate'

const storage = {
  getItem: (key: string) => JSON.stringify(readRecord(key) ?? {}),
  setItem: webStorage.setItem,
}

/** A store with `persist` is kept under its id. That starts only once the app has installed this. */
export const createStores = () => createPinia().use(createPersistedState({ storage }))

export const pinia = createStores()
