import {
  initConfigurationParams,
  useParamRef,
  type ConfigurationParametersFetchFunction,
} from '@tillora/params'
import { useSettingRef } from '@tillora/settings'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { loadPart } from '@/js/controllers/loadPart'
import { tellIncompleteConfiguration } from '@/js/controllers/tellIncompleteConfiguration'
import { t } from '@/js/i18n'
import { callGetConfigurationParameters } from '@/js/services/shell/parametros'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { useConfigurationStore } from '@/js/stores/configuration'
import { logError } from '@/js/utils/log'

const fetchForThisUser: ConfigurationParametersFetchFunction = async request => {
  const isSameSession = watchSession()
  const reply = await callGetConfigurationParameters(request)
  return isSameSession() ? reply : null
}

async function loadValues() {
  const { availableModuleIds, availableProcessIds } = useAppConfigStore()
  const isSameSession = watchSession()
  const isLoaded = await initConfigurationParams(
    availableModuleIds,
    availableProcessIds,
    fetchForThisUser,
  ).then(() => true, logError)
  if (!isSameSession()) return false
  if (!isLoaded) tellIncompleteConfiguration()
  else if (useParamRef('ForzarVisibilidadBarraInformativa').value)
    useSettingRef('BarraInformacion.MostrarBarra').value = true
  return !!isLoaded
}

/** Never rejects: the app works with the values it has. The user is told, since a check of the ERP's may be off. */
export const loadMissingParameters = () => loadPart('parameters', loadValues)

/** Ends as soon as the user waits no more. The values may still come. */
async function loadConfigurationParameters() {
  const store = useConfigurationStore()
  store.missing = [...new Set([...store.missing, 'parameters' as const])]
  let closePreloader = () => {}
  const isLetGo = new Promise<void>(resolve => {
    closePreloader = openPreloader(t('login.info.loadingConfigurationParameters'), () => resolve())
  })
  await Promise.race([loadMissingParameters(), isLetGo])
  closePreloader()
}

/** Not through `useErpCall`: the loading outlives the sign-in view that starts it. */
export const useLoadConfigurationParameters = () => ({ loadConfigurationParameters })
