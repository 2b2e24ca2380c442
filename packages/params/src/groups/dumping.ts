/*
 * Declares the dumping flags, some kept in the ERP and some in the web service, under one shared
 * process rule.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, erp, flag, forProcess, webService } from '../defineConfig'

const { ProductionControl } = ModuleProcessMappings

/**
 * Web service entries name no component; `RegistrarDestrioEnVolcado` needs a use case code besides
 * its component.
 */
export const dumping = defineConfig(
  {
    ActualizarLineasNumeroSerieVolcado: { ...erp('TrazabilidadAutomatizada'), ...flag() },
    ComprobarCompatibilidadVolcadoAPedido: { ...webService, ...flag() },
    ImprimirEtiquetaRecuperadoVolcado: { ...webService, ...flag() },
    RegistrarDestrioEnVolcado: { ...erp('TrazabilidadAutomatizada', 'TRAUT900'), ...flag() },
    ValidarPartidasAnterioresVolcado: { ...webService, ...flag() },
  },
  forProcess(ProductionControl.Processes.Dumping.Id),
)
