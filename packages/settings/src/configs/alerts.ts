/*
 * Device settings for alerts; automatic updating starts on, with an interval of 60.
 */
import { defineConfig } from '../defineConfig'

export const alerts = defineConfig({
  'Alertas.ActivarConFiltro': { defaultValue: false },
  'Alertas.ActualizarAutomaticamente': { defaultValue: true },
  'Alertas.TiempoActualizacionAutomatica': { defaultValue: 60 },
})
