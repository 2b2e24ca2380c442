/*
 * Three alert settings of traceability, all on by default and separate from the general ones under
 * 'Alertas'.
 */
import { defineConfig } from '../defineConfig'

export const traceability = defineConfig({
  'Trazabilidad.Alertas.FiltrarPorLineaYPuntoPaletizadoSeleccionado': { defaultValue: true },
  'Trazabilidad.Alertas.MostrarAlertasPedidosModificados': { defaultValue: true },
  'Trazabilidad.Alertas.PlanificacionesYDesplanificaciones': { defaultValue: true },
})
