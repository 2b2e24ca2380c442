import { createValueSet } from '@tillora/common/storage/valueSet'
import { readOldSettings } from './oldSettings'
import { properties, type Settings } from './registry'

export type { CameraOrientation } from './defineConfig'
export { configsSettings, type Settings, type SettingsKeys } from './registry'

const settingsValues = createValueSet<Settings>('localSettings', properties, 'Local setting')

/** The shared cell of a device setting. Replace a list or record whole: a change in place is not noticed. */
export const useSettingRef = settingsValues.cellOf

export const resetLocalSettings = ({ considerResetOnLogout = true } = {}) =>
  settingsValues.reset(
    settingsValues.names.filter(key => !considerResetOnLogout || properties[key].resetOnLogout),
  )

export const migrateSettingsFromStores = () => settingsValues.migrate(readOldSettings)
