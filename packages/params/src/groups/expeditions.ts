/*
 * Declares the expedition parameters of the ERP's commercial component under one shared process
 * rule.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, erp, flag, forProcess, number, text } from '../defineConfig'

const { Commercialisation } = ModuleProcessMappings

/**
 * `EliminarReservaAnteriorExpediciones` is the one flag here that defaults to true: when the
 * server sends nothing it stays on, and only a text such as '0' or 'no' turns it off.
 */
export const expeditions = defineConfig(
  {
    EliminarReservaAnteriorExpediciones: { ...erp('Comercializacion'), ...flag(true) },
    LecturaContinuaCargasExpediciones: { ...erp('Comercializacion'), ...flag() },
    IntroduccionManualCBLecturaPalesExpeciones: { ...erp('Comercializacion'), ...flag() },
    PermitirMoverPalesReservadosEnOrdenCarga: { ...erp('Comercializacion'), ...flag() },
    PermitirGenerarOrdenesCargaSinPedidoEnMovilidad: { ...erp('Comercializacion'), ...flag() },
    PaisTipoExpedicionNacional: { ...erp('Comercializacion'), ...text() },
    EliminarReservaClientesInternosExpediciones: { ...erp('Comercializacion'), ...number() },
  },
  forProcess(Commercialisation.Processes.Expeditions.Id),
)
