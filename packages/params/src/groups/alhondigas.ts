/*
 * Declares the auction parameters, all defined in the ERP and tied to the process for managing
 * auctions.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { defineConfig, erp, flag, forProcess, number, text } from '../defineConfig'

const { Alhondiga } = ModuleProcessMappings

/**
 * A number that is missing or cannot be parsed becomes null, so whoever reads one must handle null
 * as well as 0.
 */
export const alhondigas = defineConfig(
  {
    PermitirVenderPartidasMultiplesVentas: { ...erp('Alhondigas'), ...flag() },
    LecturaContinuaPartidasEnListinSubasta: { ...erp('Alhondigas'), ...flag() },
    MaximoNumeroListinesAbiertos: { ...erp('Alhondigas'), ...number() },
    PrefijoCodigosClientes: { ...erp('Alhondigas'), ...text() },
    DigitosNivel6: { ...erp('Alhondigas'), ...number() },
  },
  forProcess(Alhondiga.Processes.ManageAuction.Id),
)
