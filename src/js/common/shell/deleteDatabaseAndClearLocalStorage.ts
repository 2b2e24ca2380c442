import { CONTRACTS_DATABASE } from '@/js/common/constants'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { tokenSaved } from '@/js/stores/token'
import { logError } from '@/js/utils/log'

/** Without its library, which most users never load. Where it is loaded, it lets go and opens again when needed. */
const deleteDatabase = () =>
  new Promise((onsuccess, onerror) =>
    Object.assign(indexedDB.deleteDatabase(CONTRACTS_DATABASE), { onsuccess, onerror }),
  )

/** False, and told, when nothing could be wiped. The token goes in either mode: it belongs to the server before. */
export async function deleteDatabaseAndClearLocalStorage({ preserveAppConfig = false } = {}) {
  useAppConfigStore().accessTokenERP = null
  await tokenSaved() // By then the store has also rewritten its record.

  try {
    await deleteDatabase()
    for (const key of Object.keys(localStorage))
      if (!preserveAppConfig || key !== 'appConfig') localStorage.removeItem(key)
    return true
  } catch (error) {
    logError(error)
    BkNotification.Failure(t('appConfiguration.info.dataNotDeleted'))
    return false
  }
}
