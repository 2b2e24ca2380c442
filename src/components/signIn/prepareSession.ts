import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { useParamRef } from '@tillora/params'
import { useSettingRef } from '@tillora/settings'
import named from 'virtual:texts-and-icons/session'
import { useErpCall } from '@/composables/useErpCall'
import { useLoadConfigurationParameters } from '@/composables/useLoadConfigurationParameters'
import { watchSession } from '@/js/common/session'
import { addTextsAndIcons } from '@/js/common/textsAndIcons'
import { CommonController } from '@/js/controllers/CommonController'
import { CustomizationsController } from '@/js/controllers/CustomizationsController'
import { TraceabilityController } from '@/js/controllers/TraceabilityController'
import { t } from '@/js/i18n'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { initiatePurchaseContractsModule } from './downloadContracts'

addTextsAndIcons(named)

const loadCustomizations = () =>
  useErpCall().read(CustomizationsController.Initialize, { preloader: t('login.info.loadingCustomizations') })

function configureAppearance() {
  if (useParamRef('ForzarVisibilidadBarraInformativa').value)
    useSettingRef('BarraInformacion.MostrarBarra').value = true
}

/** Side by side. The user waits only for the contracts, which are needed where there is no network. */
function initializeModules() {
  const { availableModuleIds } = useAppConfigStore()
  return Promise.all([
    CommonController.Initialize(),
    availableModuleIds.includes(ModuleProcessMappings.ProductionControl.Id) &&
      TraceabilityController.Initialize(),
    initiatePurchaseContractsModule(),
  ])
}

/** What follows a sign-in, behind the home page. No failure here keeps the user out. */
export async function prepareSession() {
  const isSameSession = watchSession()
  const { loadConfigurationParameters } = useLoadConfigurationParameters()
  for (const step of [
    loadCustomizations,
    loadConfigurationParameters,
    configureAppearance,
    initializeModules,
  ])
    if (isSameSession()) await step()
}
