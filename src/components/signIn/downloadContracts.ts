/*
 * Brings the purchase contracts onto the device for users who have that process. One entry runs
 * the synchronisation behind a dialog that shows its progress; the other quietly fetches what the
 * store still lists as missing.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { ref } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { openDialog } from '@/js/common/feedback/dialogs'
import { watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { useContractsStore } from '@/js/stores/contracts'
import { logError } from '@/js/utils/log'
import { formatNumber } from '@/js/utils/number'

const { Id, Processes } = ModuleProcessMappings.Commercialisation

/** Only who has this process loads the database and its library. */
function hasContracts() {
  const { availableModuleIds, availableProcessIds } = useAppConfigStore()
  return availableModuleIds.includes(Id) && availableProcessIds.includes(Processes.PurchaseContracts.Id)
}

const loadApi = async () => (await import('@/js/services/contracts/ApiContracts')).ApiContracts

/** When the app starts with somebody signed in: their first download may have failed, or been cut short. */
export async function resumeContractsDownload() {
  if (hasContracts() && useContractsStore().missing.length) await (await loadApi()).downloadMissing()
}

export async function initiatePurchaseContractsModule() {
  if (!hasContracts()) return

  // Taken before the first wait, so that it stands for the session that began the download.
  const isSameSession = watchSession()

  const progress = ref('')
  // Stands in until the API module has loaded, since the dialog is open before that.
  let stopWaiting = () => {}
  const close = openDialog({
    kind: 'preloader',
    text: t('commercialization.info.loadingModuleData'),
    progress,
    // Only an answer that carries a button ends the waiting.
    onAnswer: button => button !== undefined && stopWaiting(),
  })
  try {
    const ApiContracts = await loadApi()
    stopWaiting = ApiContracts.stopWaiting
    await ApiContracts.contractsSincronizacion((stored, total) => {
      const figures = { stored: formatNumber(stored), total: formatNumber(total) }
      progress.value = t('commercialization.info.recordsStored', figures)
    })
  } catch (error) {
    // Not passed on, so the sign-in steps that wait for this go on. The user is told below,
    // judging by what is missing and not by the error.
    logError(error)
  }
  close()
  // Contracts may be missing without an error too, so this is asked after either outcome, but only
  // while the same session lasts.
  if (isSameSession() && useContractsStore().missing.length)
    BkNotification.Alert(t('commercialization.info.moduleDataMissing'), t('common.warning'))
}
