import { isRecord } from '@tillora/common/objects'
import { readRecord, unreadableKeys, webStorage } from '@tillora/common/storage/webStorage'
import { useSettingRef } from '@tillora/settings'
import type { StoreGeneric } from 'pinia'
import { useAppConfigStore } from '@/js/stores/appConfig'

/** The first generation of the app kept all its state under this key, a member for each module. */
const LEGACY_KEY = 'vuex'

async function storesByOldModule(): Promise<Record<string, StoreGeneric>> {
  const { loadStores } = await import('@/js/stores/domainStores')
  const stores = await loadStores()
  return {
    APPConfigStore: useAppConfigStore(),
    AppOrders: stores.appOrdersStore,
    CommercialisationStore: stores.commercialisationStore,
    Contracts: stores.contractsStore,
    Expeditions: stores.expeditionsStore,
    Gis: stores.gisStore,
    GisEditor: stores.gisEditorStore,
    PresenceStore: stores.presenceStore,
    ProductionStore: stores.productionStore,
    Repairs: stores.repairsStore,
    TrazabilityStore: stores.traceabilityStore,
  }
}

function copyKnownFields(oldModule: unknown, { $state }: StoreGeneric) {
  if (!isRecord(oldModule)) return
  for (const [field, value] of Object.entries(oldModule))
    if (Object.hasOwn($state, field)) $state[field] = value
}

/** A device that stays signed in needs its server, which can be set only when signed out. */
function keepServerUrl(oldConfig: unknown) {
  const url = useSettingRef('App.URLWebService')
  if (!url.value && isRecord(oldConfig) && typeof oldConfig.urlApp === 'string') url.value = oldConfig.urlApp
}

async function moveLegacyState() {
  const legacy = readRecord(LEGACY_KEY)
  if (unreadableKeys.has(LEGACY_KEY)) throw new Error('It is no JSON record')
  if (!legacy) return

  const stores = await storesByOldModule()
  for (const [name, store] of Object.entries(stores)) copyKnownFields(legacy[name], store)
  // First make room: the old record may take more than half of what web storage holds.
  webStorage.removeItem(LEGACY_KEY)
  keepServerUrl(legacy.APPConfigStore)
  for (const store of Object.values(stores)) store.$persist()
}

export async function migrateLegacyStoreState() {
  if (webStorage.getItem('appConfig')) return
  await moveLegacyState().catch(error => console.error('The move of the legacy state failed.', error))
}
