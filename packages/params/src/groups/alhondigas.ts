import { defineConfig, erp, flag, number, text } from '../defineConfig'

export const alhondigas = defineConfig({
  PermitirVenderPartidasMultiplesVentas: { ...erp('Alhondigas'), ...flag() },
  LecturaContinuaPartidasEnListinSubasta: { ...erp('Alhondigas'), ...flag() },
  MaximoNumeroListinesAbiertos: { ...erp('Alhondigas'), ...number() },
  PrefijoCodigosClientes: { ...erp('Alhondigas'), ...text() },
  DigitosNivel6: { ...erp('Alhondigas'), ...number() },
})
