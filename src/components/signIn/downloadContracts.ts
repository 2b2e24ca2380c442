import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { ref } from 'vue'
import { openDialog } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { logError } from '@/js/utils/log'
import { formatNumber } from '@/js/utils/number'

const { Id, Processes } = ModuleProcessMappings.Commercialisation

/** Only who has this process loads the database and its library. */
export async function initiatePurchaseContractsModule() {
  const { availableModuleIds, availableProcessIds } = useAppConfigStore()
  if (!availableModuleIds.includes(Id) || !availableProcessIds.includes(Processes.PurchaseContracts.Id))
    return

  const progress = ref('')
  let stopWaiting = () => {}
  const close = openDialog({
    kind: 'preloader',
    text: t('commercialization.info.loadingModuleData'),
    progress,
    onAnswer: button => button !== undefined && stopWaiting(),
  })
  try {
    const { ApiContracts } = await import('@/js/services/contracts/ApiContracts')
    stopWaiting = ApiContracts.stopWaiting
    await ApiContracts.contractsSincronizacion((stored, total) => {
      const figures = { stored: formatNumber(stored), total: formatNumber(total) }
      progress.value = t('commercialization.info.recordsStored', figures)
    })
  } catch (error) {
    logError(error)
  }
  close()
}
