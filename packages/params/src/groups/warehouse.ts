/*
 * Ties two warehouse parameters to the processes that need them. The second lists two processes,
 * and having either one is enough for it to be asked for.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, erp, flag, forProcess } from '../defineConfig'

const { Warehouse } = ModuleProcessMappings

export const warehouse = defineConfig({
  RecuentoACiegasAPP: {
    ...erp('Almacen'),
    ...flag(),
    ...forProcess(Warehouse.Processes.InventoryRegularization.Id),
  },
  NoPermitirAvanzarEnGestionUbicacionesAPP: {
    ...erp('Almacen'),
    ...flag(),
    ...forProcess(Warehouse.Processes.ManageSalesLocation.Id, Warehouse.Processes.ManageShoppingLocation.Id),
  },
})
