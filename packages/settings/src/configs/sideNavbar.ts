/*
 * Settings of the side bar, in which everything starts visible. Each of the five entries appears
 * twice: as a switch with its own key, and as an id in the order list, where the ids differ from
 * the keys.
 */
import { defineConfig } from '../defineConfig'

export const sideNavbar = defineConfig({
  'BarraNavegacionLateral.MostrarBarra': { defaultValue: true },
  'BarraNavegacionLateral.MostrarPaletizado': { defaultValue: true },
  'BarraNavegacionLateral.MostrarPaletizadoMultiple': { defaultValue: true },
  'BarraNavegacionLateral.MostrarGestionarLineasProduccion': { defaultValue: true },
  'BarraNavegacionLateral.MostrarEstadoPedidosProduccion': { defaultValue: true },
  'BarraNavegacionLateral.MostrarGestionarSalidasProduccion': { defaultValue: true },
  'BarraNavegacionLateral.OrdenElementos': {
    defaultValue: [
      'palletizing',
      'multiplePalletizing',
      'manageProductionLines',
      'productionOrdersStatus',
      'manageProductionOutputs',
    ],
  },
})
