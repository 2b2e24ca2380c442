import { defineConfig, erp, flag, number, text } from '../defineConfig'

export const expeditions = defineConfig({
  EliminarReservaAnteriorExpediciones: { ...erp('Comercializacion'), ...flag(true) },
  LecturaContinuaCargasExpediciones: { ...erp('Comercializacion'), ...flag() },
  IntroduccionManualCBLecturaPalesExpeciones: { ...erp('Comercializacion'), ...flag() },
  PermitirMoverPalesReservadosEnOrdenCarga: { ...erp('Comercializacion'), ...flag() },
  PermitirGenerarOrdenesCargaSinPedidoEnMovilidad: { ...erp('Comercializacion'), ...flag() },
  PaisTipoExpedicionNacional: { ...erp('Comercializacion'), ...text() },
  EliminarReservaClientesInternosExpediciones: { ...erp('Comercializacion'), ...number() },
})
