/*
 * Declares the defaults and permissions for repair work, all from the ERP's production component.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, erp, flag, forProcess, number, text } from '../defineConfig'

const { Repairs } = ModuleProcessMappings

/**
 * The shared rule lists two processes and either is enough, so a user with only repair
 * interventions still gets the whole group. Numbers are read as whole ones: '7' gives 7, '7,5'
 * also gives 7, and text without leading digits gives null. A state or article that is not set is
 * null too.
 */
export const repairParts = defineConfig(
  {
    EstadoDefectoPartesReparacion: { ...erp('Produccion'), ...text() },
    EstadoDefectoPartesReparacionCalle: { ...erp('Produccion'), ...text() },
    EstadoParteReapracionInicioDesplazamiento: { ...erp('Produccion'), ...text() },
    EstadoParteReparacionEnCliente: { ...erp('Produccion'), ...text() },
    EstadoValoracionDefectoParteReparacion: { ...erp('Produccion'), ...text() },
    EstadoFinalizacionDefectoParteReparacion: { ...erp('Produccion'), ...text() },
    ActividadProduccionDefectoReparaciones: { ...erp('Produccion'), ...number() },
    TipoLugarReparacionPorDefecto: { ...erp('Produccion'), ...number() },
    LineaProduccionDefectoReparaciones: { ...erp('Produccion'), ...number() },
    ArticuloConsumoReparacion: { ...erp('Produccion'), ...text() },
    ArticuloConsumoDesplazamiento: { ...erp('Produccion'), ...text() },
    PermitirModificarCantidadArticulosConsumidosReparaciones: { ...erp('Produccion'), ...flag() },
    PermitirTrayectosMultiplesDiasParteReparacion: { ...erp('Produccion'), ...flag() },
  },
  forProcess(Repairs.Processes.RepairParts.Id, Repairs.Processes.RepairInterventions.Id),
)
