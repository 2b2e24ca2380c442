import { defineConfig, erp, flag } from '../defineConfig'

export const appOrders = defineConfig({
  UnidadesLogisticasEnProducion: { ...erp('Comercializacion'), ...flag() },
  FiltrarPedidosVentaVendedorAPP: { ...erp('Comercializacion'), ...flag() },
})
