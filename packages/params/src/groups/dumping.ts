import { defineConfig, erp, flag, webService } from '../defineConfig'

export const dumping = defineConfig({
  ActualizarLineasNumeroSerieVolcado: { ...erp('TrazabilidadAutomatizada'), ...flag() },
  ComprobarCompatibilidadVolcadoAPedido: { ...webService, ...flag() },
  ImprimirEtiquetaRecuperadoVolcado: { ...webService, ...flag() },
  RegistrarDestrioEnVolcado: { ...erp('TrazabilidadAutomatizada', 'TRAUT900'), ...flag() },
  ValidarPartidasAnterioresVolcado: { ...webService, ...flag() },
})
