/*
 * One setting for box readings; workers are not shown by default.
 */
import { defineConfig } from '../defineConfig'

export const boxReadings = defineConfig({
  'RegistroCajas.MostrarTrabajadores': { defaultValue: false },
})
