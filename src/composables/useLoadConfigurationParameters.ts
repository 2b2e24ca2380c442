import { initConfigurationParams, type ConfigurationParametersFetchFunction } from '@tillora/params'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { tellIncompleteConfiguration } from '@/js/controllers/tellIncompleteConfiguration'
import { t } from '@/js/i18n'
import { callGetConfigurationParameters } from '@/js/services/shell/parametros'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { logError } from '@/js/utils/log'

const fetchForThisUser: ConfigurationParametersFetchFunction = async request => {
  const isSameSession = watchSession()
  const reply = await callGetConfigurationParameters(request)
  return isSameSession() ? reply : null
}

/** Never rejects: the app works with the values it has. The user is told, since a check of the ERP's may be off. */
async function loadConfigurationParameters() {
  const { availableModuleIds, availableProcessIds } = useAppConfigStore()
  const isSameSession = watchSession()
  const closePreloader = openPreloader(t('login.info.loadingConfigurationParameters'))
  const isLoaded = await initConfigurationParams(
    availableModuleIds,
    availableProcessIds,
    fetchForThisUser,
  ).then(() => true, logError)
  closePreloader()
  if (!isLoaded && isSameSession()) tellIncompleteConfiguration()
}

/** Not through `useErpCall`: the loading outlives the sign-in view that starts it. */
export const useLoadConfigurationParameters = () => ({ loadConfigurationParameters })
