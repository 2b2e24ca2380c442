import { defineConfig, erp, flag } from '../defineConfig'

export const picking = defineConfig({
  MantenerReservaPaleOrigenTraspasoMovilidad: { ...erp('Ventas'), ...flag() },
  ReplanificarCantidadPaleTraspasadoOReprocesado: { ...erp('Ventas', 'TRAUT900'), ...flag() },
})
