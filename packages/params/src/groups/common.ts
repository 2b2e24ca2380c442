/*
 * Declares web service flags that carry no loading rules, so they are asked for whatever modules
 * or processes the user has.
 */
import { defineConfig, flag, webService } from '../defineConfig'

export const common = defineConfig({
  PermitirEstablecerEntornoDeTrabajo: { ...webService, ...flag() },
  ForzarVisibilidadBarraInformativa: {
    ...webService,
    ...flag(),
    info: 'Fuerza la visualización de la barra informativa. Prevalece sobre la configuración del usuario.',
  },
})
