/*
 * One setting for expeditions; the address name starts hidden.
 */
import { defineConfig } from '../defineConfig'

export const expeditions = defineConfig({
  'Expediciones.MostrarNombreDireccion': { defaultValue: false },
})
