import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import named from 'virtual:texts-and-icons/session'
import { useErpReads } from '@/composables/useErpReads'
import {
  loadMissingParameters,
  useLoadConfigurationParameters,
} from '@/composables/useLoadConfigurationParameters'
import { watchSession } from '@/js/common/session'
import { addTextsAndIcons } from '@/js/common/textsAndIcons'
import { CommonController } from '@/js/controllers/CommonController'
import { CustomizationsController } from '@/js/controllers/CustomizationsController'
import { TraceabilityController } from '@/js/controllers/TraceabilityController'
import { t } from '@/js/i18n'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { useConfigurationStore } from '@/js/stores/configuration'
import { initiatePurchaseContractsModule } from './downloadContracts'

addTextsAndIcons(named)

const loadCustomizations = () =>
  useErpReads().read(CustomizationsController.Initialize, {
    preloader: t('login.info.loadingCustomizations'),
  })

const loadMasterData = () =>
  Promise.all([
    CommonController.Initialize(),
    useAppConfigStore().availableModuleIds.includes(ModuleProcessMappings.ProductionControl.Id) &&
      TraceabilityController.Initialize(),
  ])

/** Side by side. The user waits only for the contracts, which are needed where there is no network. */
const initializeModules = () => Promise.all([loadMasterData(), initiatePurchaseContractsModule()])

/** Nobody waits for what did not come at the sign-in. */
export const loadMissingConfiguration = () =>
  Promise.all([CustomizationsController.Initialize(), loadMissingParameters(), loadMasterData()])

/** What follows a sign-in, behind the home page. No failure here keeps the user out. */
export async function prepareSession() {
  const isSameSession = watchSession()
  const { loadConfigurationParameters } = useLoadConfigurationParameters()
  useConfigurationStore().expectAll()
  for (const step of [loadCustomizations, loadConfigurationParameters, initializeModules])
    if (isSameSession()) await step()
}
