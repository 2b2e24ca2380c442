import { defineConfig, erp, flag, text } from '../defineConfig'

export const contracts = defineConfig({
  BloquearEnvioContratosNoConfirmados: { ...erp('Comercializacion'), ...flag() },
  PrefijoCodigoFinca: { ...erp('SectorAgricola'), ...text() },
})
