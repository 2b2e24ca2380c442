/*
 * Declares the parameters of purchase contracts; they come from two ERP components but share one
 * rule, the purchase contracts process.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, erp, flag, forProcess, text } from '../defineConfig'

const { Commercialisation } = ModuleProcessMappings

export const contracts = defineConfig(
  {
    BloquearEnvioContratosNoConfirmados: { ...erp('Comercializacion'), ...flag() },
    PrefijoCodigoFinca: { ...erp('SectorAgricola'), ...text() },
  },
  forProcess(Commercialisation.Processes.PurchaseContracts.Id),
)
