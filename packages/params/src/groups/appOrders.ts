/*
 * Declares two ERP flags for sales orders, both off by default and both loaded under the sales
 * orders process given as the shared rule.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, erp, flag, forProcess } from '../defineConfig'

const { Commercialisation } = ModuleProcessMappings

export const appOrders = defineConfig(
  {
    UnidadesLogisticasEnProducion: { ...erp('Comercializacion'), ...flag() },
    FiltrarPedidosVentaVendedorAPP: { ...erp('Comercializacion'), ...flag() },
  },
  forProcess(Commercialisation.Processes.SalesOrders.Id),
)
