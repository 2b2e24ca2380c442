import { unreadableKeys, unsavedKeys } from '@tillora/common/storage/webStorage'
import { watch } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { logError } from '@/js/utils/log'

function tellOnce(keys: Set<string>, message: () => string) {
  let told = false
  watch(
    () => keys.size,
    size => {
      if (!size) return
      logError(`${message()} (${[...keys]})`)
      if (!told) BkNotification.Alert(message(), t('storage.title'))
      told = true
    },
    { immediate: true },
  )
}

/** Each kind of problem is told once in a run, also when it arose before this call. */
export function tellStorageProblems() {
  tellOnce(unreadableKeys, () => t('storage.unreadable'))
  tellOnce(unsavedKeys, () => t('storage.notSaved'))
}
