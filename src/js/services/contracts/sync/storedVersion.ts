import type { Versions } from '@tillora/common/contracts/masterData'
import { webStorage } from '@tillora/common/storage/webStorage'

/**
 * The version of the last download; none where the device holds nothing of the ERP's, as when the browser has dropped
 * the database. It is removed at once: should this download fail, the next one must ask for everything, too.
 */
export function storedVersion(key: 'maxVersion' | 'maxVersionEntities', held: Versions) {
  // Blanks, commas and 0 stand for unsent rows.
  if (!/[^\s,0]/.test(Object.values(held).join())) webStorage.removeItem(key)
  return webStorage.getItem(key) ?? ''
}
