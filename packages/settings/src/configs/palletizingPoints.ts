/*
 * One setting, the field that orders palletizing points, limited to three names.
 */
import { defineConfig } from '../defineConfig'

export const palletizingPoints = defineConfig({
  'PuntosPaletizado.CampoOrdenacionPuntosPaletizado': { defaultValue: 'Id' as 'Id' | 'Codigo' | 'Nombre' },
})
