import { resetLocalSettings, useSettingRef } from '@tillora/settings'
import { computed, ref, watch } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { deleteDatabaseAndClearLocalStorage } from '@/js/common/shell/deleteDatabaseAndClearLocalStorage'
import { endSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { callInfoApp } from '@/js/services/shell/app'
import { dropUserWork } from './dropUserWork'

/** An address, or a path on the app's own server. A bare host name would be taken for such a path. */
const SERVER_ADDRESS = /^(https?:\/\/[^/]|\/)/i

const confirmWipe = (title: string) =>
  confirm({
    title,
    text: t('appConfiguration.info.thisActionWillDeleteAllData'),
    ok: t('appConfiguration.common.deleteData'),
    danger: true,
  })

export function useAppConfiguration() {
  const { read, forget } = useErpCall()
  const serverUrl = useSettingRef('App.URLWebService')
  const editedUrl = ref('')
  const databaseText = ref('')
  const mayShowDatabase = computed(
    () =>
      useSettingRef('ConfiguracionesInternas.AccesoHabilitado').value &&
      useSettingRef('ConfiguracionesInternas.MostrarBaseDatosUsada').value,
  )

  async function loadDatabaseText() {
    const url = editedUrl.value.trim()
    forget('database')
    databaseText.value = ''
    if (!url || !mayShowDatabase.value) return
    const row = (await read(() => callInfoApp(url), { background: true, latest: 'database' }))?.Table1?.[0]
    if (row) databaseText.value = `${row['Server Name']} — ${row['Database Name']}`
  }
  watch(mayShowDatabase, loadDatabaseText)

  function showCurrentUrl() {
    editedUrl.value = serverUrl.value ?? ''
    void loadDatabaseText()
  }

  /** Whether the address in the field is the server's now. */
  async function save() {
    const url = editedUrl.value.trim()
    if (!url) {
      BkNotification.Alert(
        t('appConfiguration.info.noWsUrlEntered'),
        t('appConfiguration.info.urlFieldIsEmpty'),
      )
      return false
    }
    if (url === serverUrl.value) return true
    if (!SERVER_ADDRESS.test(url)) {
      BkNotification.Alert(t('appConfiguration.info.urlNeedsScheme'), t('common.error'))
      return false
    }
    if (!(await confirmWipe(t('appConfiguration.info.syncUrlModified')))) {
      showCurrentUrl()
      return false
    }

    endSession() // A sign-in that still waits for the server before must not go on with this one.
    if (!(await dropUserWork())) return false // A lost token has left it in the stores, which would write it back.
    const { dropOpenWrites } = await import('@/js/common/erp/taps')
    dropOpenWrites()
    if (!(await deleteDatabaseAndClearLocalStorage({ preserveAppConfig: true }))) return false
    resetLocalSettings({ considerResetOnLogout: false })
    serverUrl.value = url
    return true
  }

  async function resetAppData() {
    if (!(await confirmWipe(t('appConfiguration.info.resetData')))) return
    if (await deleteDatabaseAndClearLocalStorage()) location.reload()
  }

  return { editedUrl, databaseText, loadDatabaseText, showCurrentUrl, save, resetAppData }
}
