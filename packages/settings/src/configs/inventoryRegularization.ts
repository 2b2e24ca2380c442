/*
 * One setting, the way of counting; the cast admits every member of the enum.
 */
import { FormaRecuento } from '@tillora/common/enums'
import { defineConfig } from '../defineConfig'

export const inventoryRegularization = defineConfig({
  'InventarioRegularizacion.FormaRecuento': { defaultValue: FormaRecuento.Recuento as FormaRecuento },
})
