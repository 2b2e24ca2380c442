/*
 * One setting for returnables; the signature is shown by default.
 */
import { defineConfig } from '../defineConfig'

export const returnables = defineConfig({
  'Retornables.MostrarFirma': { defaultValue: true },
})
