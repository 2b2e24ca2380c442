/*
 * Declares the parameters for production lines, palletizing, dumping, picking and locations, with
 * the ERP or the web service as their source. No rule is shared: each entry names the processes
 * that need it, because one parameter often serves several screens and another just one. The
 * server's value is later converted to the declared type, and the default stands in when there is
 * none.
 */
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, entity, erp, flag, forProcess, text, webService } from '../defineConfig'

const { ProductionControl, ActivityControl } = ModuleProcessMappings
/**
 * The process ids used below are named here because several of them recur in the rules, and their
 * paths through the submodules are long.
 */
const PALLETIZED_ID = ProductionControl.Submodules.Palletized.Processes.Palletized.Id
const MULTIPLE_PALLETIZED_ID = ProductionControl.Submodules.Palletized.Processes.MultiplePalletized.Id
const BOX_READINGS_ID = ProductionControl.Submodules.IndividualProduction.Processes.BoxReadings.Id
const MANAGE_PRODUCTION_LINES_ID = ProductionControl.Processes.ManageProductionLines.Id
const DUMPING_ID = ProductionControl.Processes.Dumping.Id
const PICKING_ID = ProductionControl.Submodules.Palletized.Processes.Picking.Id

/**
 * With no shared rule to fall back on, an entry added without its own would have two empty lists
 * and be requested for every user. An entry with several processes, such as `UsoLotesMovilidad`,
 * is loaded when the user has any one of them, while `MostrarTurnosPresencia` asks for both the
 * module and the process. `UbicacionDefectoEntrada` differs from the rest: the server looks the
 * location up by its `Id` and sends the object, which passes through conversion unchanged, or null
 * when there is none.
 */
export const traceability = defineConfig({
  PermitirCrearOrdenYParteDeProduccionPorPedidoEnMovilidad: {
    ...erp('TrazabilidadAutomatizada'),
    ...flag(),
    ...forProcess(MANAGE_PRODUCTION_LINES_ID),
  },
  BloquearFinPaletSinDatosOrigen: {
    ...erp('TrazabilidadAutomatizada'),
    ...flag(),
    ...forProcess(PALLETIZED_ID),
  },
  UsoLotesMovilidad: {
    ...erp('TrazabilidadAutomatizada', 'TRAUT900'),
    ...flag(),
    ...forProcess(PALLETIZED_ID, MULTIPLE_PALLETIZED_ID, DUMPING_ID),
  },
  RestaurarTipoEnvasadoPaletizadoMultiple: {
    ...erp('TrazabilidadAutomatizada'),
    ...flag(),
    ...forProcess(MULTIPLE_PALLETIZED_ID),
  },
  NumeroTrabajadoresManualLineasProduccionLineaPedido: {
    ...erp('Produccion'),
    ...flag(),
    ...forProcess(ProductionControl.Processes.ProductionPlanningStatus.Id),
  },
  ActualizarConfeccionPrevistaFamiliaGenericaPedido: {
    ...erp('TrazabilidadAutomatizada'),
    ...flag(),
    ...forProcess(PALLETIZED_ID),
  },
  LecturaContinuaUbicacionesAPP: {
    ...erp('TrazabilidadAutomatizada', 'TRAUT900'),
    ...flag(),
    ...forProcess(ProductionControl.Processes.Locations.Id),
  },
  UbicacionDefectoEntrada: {
    ...erp('Ventas'),
    ...entity<Ubicacion>('Almacen.UbicacionJSON', 'Id'),
    ...forProcess(PICKING_ID),
  },
  ComprobarConfeccionCajaEnMovilidad: {
    ...erp('TrazabilidadAutomatizada'),
    ...flag(),
    ...forProcess(PALLETIZED_ID),
    info: 'Comprueba que la confección de la línea está incluida en el código de barras de la caja leída',
  },
  EnvasadoPorDefectoMarca: {
    ...erp('TrazabilidadAutomatizada', 'TRAUT900'),
    ...text(),
    ...forProcess(PALLETIZED_ID),
  },
  EnvasadoPorDefectoPaletRecoleccion: {
    ...erp('TrazabilidadAutomatizada', 'TRAUT900'),
    ...text(),
    ...forProcess(PALLETIZED_ID),
  },
  MostrarTurnosPresencia: {
    ...webService,
    ...flag(),
    loadingRules: {
      requiredModuleIds: [ActivityControl.Id],
      requiredProcessIds: [ActivityControl.Processes.ProductiveActivityLine.Id],
    },
  },
  trabajarConNumerosDeSerie: { ...webService, ...flag(), ...forProcess(DUMPING_ID) },
  mostrarDatosAuxiliaresLineaPedidoVenta: { ...webService, ...flag(), ...forProcess(PALLETIZED_ID) },
  DatosComplementariosAObtener: {
    ...webService,
    ...text(),
    ...forProcess(MANAGE_PRODUCTION_LINES_ID, PALLETIZED_ID),
  },
  NoMostrarEnvasesConfeccionadosUIC: {
    ...webService,
    ...flag(),
    ...forProcess(PALLETIZED_ID),
    info: 'Controla la visibilidad del texto "Envases confeccionados" en la opción de menú "Paletizado".',
  },
  AlertaSonoraVibracionLecturaCodigoBarras: {
    ...erp('TrazabilidadAutomatizada', 'TRAUT900'),
    ...flag(),
    ...forProcess(PALLETIZED_ID, BOX_READINGS_ID),
  },
})
