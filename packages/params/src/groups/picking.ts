/*
 * Declares two ERP flags for picking under its process; they share a component, but only the
 * second is defined for a use case.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, erp, flag, forProcess } from '../defineConfig'

const { ProductionControl } = ModuleProcessMappings

export const picking = defineConfig(
  {
    MantenerReservaPaleOrigenTraspasoMovilidad: { ...erp('Ventas'), ...flag() },
    ReplanificarCantidadPaleTraspasadoOReprocesado: { ...erp('Ventas', 'TRAUT900'), ...flag() },
  },
  forProcess(ProductionControl.Submodules.Palletized.Processes.Picking.Id),
)
