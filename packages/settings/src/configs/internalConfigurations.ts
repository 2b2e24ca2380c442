/*
 * Internal options of the device. Only the access switch carries resetOnLogout, so a reset at
 * sign-out turns it off and leaves the others alone.
 */
import { defineConfig } from '../defineConfig'

export const internalConfigurations = defineConfig({
  'ConfiguracionesInternas.AccesoHabilitado': { defaultValue: false, resetOnLogout: true },
  'ConfiguracionesInternas.MostrarTodasOpcionesMenu': { defaultValue: false },
  'ConfiguracionesInternas.MostrarBaseDatosUsada': { defaultValue: true },
  'ConfiguracionesInternas.TipoAgrupacionParametros': {
    defaultValue: 'none' as 'none' | 'module' | 'process' | 'source',
  },
})
