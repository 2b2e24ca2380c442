import 'virtual:kit-palette.css'
import '@/static/styles/kit.less'
import '@fontsource-variable/archivo/wdth.css'
import '@/static/styles/new-styles.css'
import '@/static/styles/old-styles.css'
import '@/static/styles/old-styles-classes.css'
import '@/static/styles/app.css'
import { DEFAULT_LANGUAGE } from '@tillora/common/languages'
import { useSettingRef } from '@tillora/settings'
import { createApp, watch } from 'vue'
import App from '@/App.vue'
import { IS_DEVELOPMENT, IS_WEB } from '@/js/common/constants'
import { toastConnectionFailed } from '@/js/common/erp/failures'
import { installKit } from '@/js/common/kit'
import { setLanguage } from '@/js/i18n'
import { migrateStoredState } from '@/js/storage/migrateStoredState'
import { tellStorageProblems } from '@/js/storage/tellStorageProblems'
import { pinia } from '@/js/stores/pinia'
import { restoreToken } from '@/js/stores/token'
import { logError } from '@/js/utils/log'
import { logUncaughtErrors } from '@/js/utils/logUncaughtErrors'
import { sleep } from '@/js/utils/sleep'

function followLanguageSetting() {
  const language = useSettingRef('App.Idioma')
  if (!language.value?.Code) language.value = DEFAULT_LANGUAGE
  const follow = () => setLanguage(language.value?.Code)
  watch(language, () => follow().catch(toastConnectionFailed)) // Its texts may have to be fetched.
  return follow().catch(logError)
}

async function start() {
  await sleep(0) // Reading the script and building the first view are too long for one task.
  installKit()
  const app = createApp(App).use(pinia)
  logUncaughtErrors(app)

  // Before any view exists: the first write of a store would hide what an earlier version left.
  await migrateStoredState()
  await Promise.all([restoreToken(), followLanguageSetting()])
  tellStorageProblems()
  await sleep(0)
  app.mount('#app')

  if (IS_WEB && !IS_DEVELOPMENT) navigator.serviceWorker?.register('/service-worker.js').catch(logError)
  if (import.meta.env.MODE === 'test') await import('../e2e/support/hooks')
}

void start()
