/*
 * One auction setting, off until someone switches it on.
 */
import { defineConfig } from '../defineConfig'

export const auctions = defineConfig({
  'GestionSubasta.ActivarTecladoEnDatosConLecturaDeCodigosDeBarras': { defaultValue: false },
})
