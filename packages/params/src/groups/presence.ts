/*
 * Declares the attendance parameters, which come from both sources and serve different modules, so
 * each has its own loading rule.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, erp, flag, forProcess, number, text, webService } from '../defineConfig'

const { ProductionControl, PresenceControl, ActivityControl } = ModuleProcessMappings

/**
 * Ids within one list are alternatives, while the two lists must both be met. Either module is
 * enough for `NoPermitirModificarMarcajePresencia`, but `HoraInicioJornada` needs the production
 * control module and the planner process together.
 */
export const presence = defineConfig({
  NoPermitirModificarMarcajePresencia: {
    ...erp('ControlPresencia'),
    ...flag(),
    loadingRules: { requiredModuleIds: [PresenceControl.Id, ActivityControl.Id] },
  },
  PermitirReiniciarServicioCapturaMarcajesAPP: {
    ...erp('ControlPresencia'),
    ...flag(),
    ...forProcess(ActivityControl.Processes.ProductiveActivityLine.Id),
  },
  HoraInicioJornada: {
    ...erp('ControlPresencia'),
    ...number(),
    loadingRules: {
      requiredModuleIds: [ProductionControl.Id],
      requiredProcessIds: [ProductionControl.Processes.ProductionPlanner.Id],
    },
  },
  PrefijoTrabajadoresAlmacen: {
    ...webService,
    ...text(''),
    ...forProcess(PresenceControl.Submodules.AttendanceManagement.Processes.MassiveAttendanceRecords.Id),
  },
})
