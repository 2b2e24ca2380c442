import { migrateSettingsFromStores } from '@tillora/settings'
import { migrateLegacyStoreState } from './legacyState'

/** Takes over what earlier versions stored. To be awaited once Pinia is installed, before any store is written. */
export async function migrateStoredState() {
  await migrateLegacyStoreState()
  migrateSettingsFromStores()
}
