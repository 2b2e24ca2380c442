import { initConfigurationParams, type ConfigurationParametersFetchFunction } from '@tillora/params'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { callGetConfigurationParameters } from '@/js/services/shell/parametros'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { logError } from '@/js/utils/log'

const fetchForThisUser: ConfigurationParametersFetchFunction = async request => {
  const isSameSession = watchSession()
  const reply = await callGetConfigurationParameters(request)
  return isSameSession() ? reply : null
}

/** Never rejects and tells no failure: the app works with the values it has. */
async function loadConfigurationParameters() {
  const { availableModuleIds, availableProcessIds } = useAppConfigStore()
  const closePreloader = openPreloader(t('login.info.loadingConfigurationParameters'))
  await initConfigurationParams(availableModuleIds, availableProcessIds, fetchForThisUser).catch(logError)
  closePreloader()
}

/** Not through `useErpCall`: the loading outlives the sign-in view that starts it. */
export const useLoadConfigurationParameters = () => ({ loadConfigurationParameters })
